/*
 * Sends GET and form POST requests without waiting and hands each answer to one shared callback,
 * while the state follows the newest request alone.
 */
#include "game/services/WWWHelper.h"

void WWWHelper::OnCreated()
{
	MonoSingleton::OnCreated();
	KeepAcrossScenes();
}

void WWWHelper::get(const std::string& url)
{
	HttpRequest request;
	request.url = url;
	Send(std::move(request));
}

void WWWHelper::post(const std::string& url, const std::vector<std::pair<std::string, std::string>>& data)
{
	HttpRequest request;
	request.url = url;
	request.body = Http::FormBody(data);
	request.contentType = "application/x-www-form-urlencoded";
	Send(std::move(request));
}

void WWWHelper::Send(HttpRequest request)
{
	const int number = ++_latest;
	_state = RequestState::Reading;
	HttpHandle handle = _http.Send(std::move(request), [this, number](const HttpAnswer& answer) {
		// With requests 1 and 2 under way, an answer to 1 leaves the state at Reading; the
		// callback still hears of it.
		if (number == _latest)
			_state = RequestState::Done;
		if (OnHttpRequest)
			OnHttpRequest(answer, answer.IsSuccess());
	});
	handle.Detach();
}
