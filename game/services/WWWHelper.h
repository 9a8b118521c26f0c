/// Plain web requests for whoever has no server connection of its own: send, go on, and hear of the answer.
#pragma once

#include "engine/core/Http.h"
#include "engine/scene/Singleton.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

class WWWHelper : public MonoSingleton<WWWHelper>
{
public:
	enum class RequestState
	{
		Waiting, // for the first request
		Reading,
		Done,
	};

	/// Called with each answer, and whether it is a good one.
	std::function<void(const HttpAnswer&, bool isGood)> OnHttpRequest;

	void get(const std::string& url);
	/// Sends a form.
	void post(const std::string& url, const std::vector<std::pair<std::string, std::string>>& data);
	/// Of the latest request. Earlier ones run to their end beside it.
	RequestState GetState() const { return _state; }

protected:
	void OnCreated() override;
	void OnFrame() override { _http.Poll(); }

private:
	void Send(HttpRequest request);

	Http _http;
	int _latest = 0;
	RequestState _state = RequestState::Waiting;
};
