/*
 * Sends queued requests from the head of a list and ends each one when its answer comes. `Insert`
 * starts the pump if it is idle; the pump waits for a usable line, sends the head and sleeps until
 * that entry is gone or overtaken. Successes of the offline server take a separate path, where
 * they are held until the save is on the disk.
 */
#include "game/requests/RequestQueue.h"

#include "game/base/FSaveData.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/MessageInfo.h"

#include <algorithm>
#include <string>

/// Every other ReqX is answered by AckX.
static constexpr std::pair<std::string_view, std::string_view> kOtherAnswers[] = {
	{ "ReqAccountAuthLogin", "AckLoginAndUserInfo" },
	{ "ReqGetPityUnitList", "AckSetPityUnitList" },
	{ "ReqItemUse", "AckItemUseProduct" },
	{ "ReqMailTakeProduct", "AckMailTakeProductList" },
	{ "ReqStorePurchaseInAppDMM", "AckStorePurchaseInApp" },
};

uint16_t AnswerOf(uint16_t requestId)
{
	const MessageInfo* request = FindMessage(requestId);
	if (!request)
		return 0;
	// Swaps the first three letters: `ReqEventReset` becomes `AckEventReset`. The table above
	// overrides this, as for `ReqItemUse`. A name that no message has gives 0.
	std::string name = "Ack" + std::string(request->name.substr(3));
	for (const auto& [asked, answer] : kOtherAnswers)
		if (asked == request->name)
			name = answer;
	const auto all = AllMessages();
	const auto answer = std::ranges::find(all, std::string_view(name), &MessageInfo::name);
	return answer == all.end() ? 0 : answer->id;
}

Request RequestQueue::AddProtocolData(OutgoingMessage message)
{
	// Only the id is compared, not the contents, and an entry in flight counts as well.
	if (std::ranges::any_of(_protocallist, [&](const ProtocolData& queued) { return queued.message.id == message.id; }))
		return Request::Ended(eRequestEnd::Duplicate);
	return Insert(_protocallist.end(), std::move(message));
}

Request RequestQueue::AddFirst(OutgoingMessage message) { return Insert(_protocallist.begin(), std::move(message)); }

Request RequestQueue::Insert(std::deque<ProtocolData>::iterator place, OutgoingMessage message)
{
	const Request request;
	const uint16_t answerId = AnswerOf(message.id);
	_protocallist.insert(place, { std::move(message), answerId, request });
	// Only the first entry starts the pump. Later ones are found by its loop.
	if (!std::exchange(_isPacketProcessing, true))
		_pump.Start(CheckSendProtocol());
	return request;
}

Task RequestQueue::CheckSendProtocol()
{
	Screens().ShowNetworkWait();
	while (!_protocallist.empty())
	{
		if (!_protocallist.front().IsSend)
		{
			if (!_line.IsUsable())
			{
				co_await _line.Restore();
				// Start over, because the list may have been emptied or given a new head during
				// the wait.
				continue;
			}
			SendProtocolData();
		}
		// Also wakes when `AddFirst` has put an unsent entry before the one in flight, which is
		// then sent although the older answer is still due.
		co_await Until([this] { return _protocallist.empty() || !_protocallist.front().IsSend; });
		// Whoever awaited the answer may queue the next request now, without the indicator flickering in between.
		co_await NextFrame();
	}
	_isPacketProcessing = false;
	Screens().HideNetworkWait();
}

void RequestQueue::SendProtocolData()
{
	ProtocolData& head = _protocallist.front();
	// Must be set before sending: `RecvProtocolData` matches only sent entries, and would ignore
	// an answer that comes during `Send`.
	head.IsSend = true;
	_timeOut.Start(TimeoutCheckSend());
	// The answer may come before Send returns, and the entry goes with it.
	const OutgoingMessage message = std::move(head.message);
	// The move leaves `id` and `target`, plain numbers, readable in the entry, where the duplicate
	// check and `AwaitedTarget` still need them.
	_line.Send(message);
}

Task RequestQueue::TimeoutCheckSend()
{
	co_await Seconds(_line.TimeOutSeconds());
	_line.OnSendTimeOut();
}

bool RequestQueue::IsAwaited(uint16_t answerId) const { return AwaitedTarget(answerId).has_value(); }

std::optional<uint64_t> RequestQueue::AwaitedTarget(uint16_t answerId) const
{
	for (const ProtocolData& each : _protocallist)
		if (each.IsSend && each.answerId == answerId)
			return each.message.target;
	return std::nullopt;
}

void RequestQueue::RecvProtocolData(uint16_t answerId, Reply reply)
{
	const auto answered =
		std::ranges::find_if(_protocallist, [&](const ProtocolData& each) { return each.IsSend && each.answerId == answerId; });
	if (answered == _protocallist.end())
		return;
	// Copied before the entry is erased, and ended last, since its callbacks may queue new
	// requests and change the list.
	const Request request = answered->request;
	_protocallist.erase(answered);
	// A request that was overtaken by AddFirst still needs its time-out.
	if (std::ranges::none_of(_protocallist, &ProtocolData::IsSend))
		_timeOut.Cancel();
	request.End(std::move(reply));
}

std::optional<Request> RequestQueue::TakeInFlight()
{
	const auto sent = std::ranges::find_if(_protocallist, &ProtocolData::IsSend);
	if (sent == _protocallist.end())
		return std::nullopt;
	const Request request = sent->request;
	_protocallist.erase(sent);
	return request;
}

std::vector<Request> RequestQueue::TakeAll()
{
	std::vector<Request> all;
	for (const ProtocolData& entry : std::exchange(_protocallist, {}))
		all.push_back(entry.request);
	return all;
}

Request RequestQueue::AddUnsaved(Reply reply)
{
	const Request request;
	_unsaved.emplace_back(request, std::move(reply));
	if (!_saving.IsRunning())
		_saving.Start(EndSaved());
	return request;
}

Task RequestQueue::EndSaved()
{
	while (!_unsaved.empty()) // whoever gets an answer may ask for the next thing
	{
		co_await Until([] { return !FSaveData::Instance().Store().IsBehind(); });
		// Taken out as a batch. A grant that is added while these end goes into the emptied list
		// and waits for its own save in the next round.
		const std::vector<std::pair<Request, Reply>> saved = std::exchange(_unsaved, {});
		for (const auto& [request, reply] : saved)
			request.End(reply);
	}
}

void RequestQueue::ClearProtocolData()
{
	const std::vector<std::pair<Request, Reply>> unsaved = std::exchange(_unsaved, {});
	_saving.Cancel();
	const std::deque<ProtocolData> dropped = std::exchange(_protocallist, {});
	_timeOut.Cancel();
	_pump.Cancel();
	// The cancelled pump cannot reset this itself. If it stayed true, `Insert` would never start a
	// pump again.
	_isPacketProcessing = false;
	Screens().HideNetworkWait();
	// Last, because a callback may queue a new request.
	for (const ProtocolData& entry : dropped)
		entry.request.End({ .end = eRequestEnd::Dropped });
	for (const auto& [request, reply] : unsaved)
		request.End({ .end = eRequestEnd::Dropped });
}
