/*
 * Keeps the outcome of a request and passes it to whoever waits. Copies point to one state, so the
 * queue can end its copy while a screen awaits another. `End` stores the reply, hands it to the
 * awaiting side and then runs the callbacks in the order they were added; a callback that is added
 * later runs at once.
 */
#include "game/requests/Request.h"

#include "game/base/FSaveData.h"
#include "game/requests/Sending.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

struct Request::State
{
	std::optional<Reply> outcome;
	Answer<Reply> awaited;
	bool isAwaited = false;
	std::vector<std::pair<Ref<Referable>, OnReceiveCallBack>> callbacks;
};

Request::Request() : _state(std::make_shared<State>()) {}

/// Nothing that the offline server grants counts before it is on the disk.
Request Request::Ended(int result)
{
	const Reply reply{ .end = result == 0 ? eRequestEnd::Answered : eRequestEnd::Refused, .result = result };
	// Only a success has something to save. A refusal ends at once, even while the disk is behind.
	if (reply && FSaveData::Instance().Store().IsBehind())
		return Queue().AddUnsaved(reply);
	Request request;
	request.End(reply);
	return request;
}

Request Request::Ended(eRequestEnd end)
{
	Request request;
	request.End({ .end = end });
	return request;
}

void Request::Then(Referable& owner, OnReceiveCallBack callback) const
{
	if (_state->outcome)
		callback(*_state->outcome);
	else
		_state->callbacks.emplace_back(&owner, std::move(callback));
}

Answer<Reply>::Awaiter Request::operator co_await() const
{
	_state->isAwaited = true;
	return _state->awaited.operator co_await();
}

bool Request::HasListener() const
{
	return _state->isAwaited || std::ranges::any_of(_state->callbacks, [](const auto& each) { return bool(each.first); });
}

const Reply* Request::Outcome() const { return _state->outcome ? &*_state->outcome : nullptr; }

void Request::End(Reply reply) const
{
	// A callback may destroy whoever holds this request.
	const std::shared_ptr<State> state = _state;
	if (state->outcome)
		return;
	state->outcome = std::move(reply);
	state->awaited.Set(*state->outcome);
	// The outcome is set by now, so `Then` calls directly and nothing joins the list during the
	// loop.
	for (const auto& [owner, callback] : std::exchange(state->callbacks, {}))
	{
		if (owner)
			callback(*state->outcome);
	}
}
