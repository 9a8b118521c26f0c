/// A request to a game server, as its sender hands it back: await it, give it a callback, or let it go.
///
/// Senders are free functions, `Send_Req...`, in one header for each family (`UnitRequests.h`). A request is under way when its
/// sender returns, and offline it has usually ended by then. It ends exactly once, whatever happens. When it ends, the answer
/// has been applied to GameInfo and most failures have been shown, so a screen only shows what is special about it:
///
///	Task UIUnitPopup::LevelUp()
///	{
///		const Reply reply = co_await Send_ReqUnitGrowExpLv(_uid, _materials, _price);
///		if (reply)
///			ShowResult();
///	}
#pragma once

#include "engine/task/Ref.h"
#include "engine/task/Task.h"
#include "game/protocol/AnyRecord.h"

#include <functional>
#include <memory>

enum class eRequestEnd
{
	Answered,
	Refused,   // by a server error or by the offline server: `result` has the code, for the requester to act on
	TimedOut,  // the player has been told, and is on the way to the title
	Duplicate, // the same message was queued already, so this one was not sent
	Dropped,   // by an error that has been dealt with in full, or on the way to the title
	Unserved,  // it needs a server, and the game plays offline
	Broken,    // the answer could not be used, and the player has been told
};

/// How a request ended. True if it succeeded.
struct Reply
{
	eRequestEnd end = eRequestEnd::Answered;
	int result = 0;
	std::shared_ptr<AnyRecord> record;

	explicit operator bool() const { return end == eRequestEnd::Answered; }

	/// The answer's record. Null offline, on failure, and for answers whose handler passes none.
	template <class T>
	const T* Record() const
	{
		return record ? record->As<T>() : nullptr;
	}
};

using OnReceiveCallBack = std::function<void(const Reply& reply)>;

/// Copies share one outcome.
class Request
{
public:
	Request();
	/// One that has ended already. Result 0 is success, any other a refusal.
	static Request Ended(int result = 0);
	static Request Ended(eRequestEnd end);

	/// Calls back when the request ends, at once if it has, unless `owner` is destroyed by then.
	void Then(Referable& owner, OnReceiveCallBack callback) const;
	Answer<Reply>::Awaiter operator co_await() const;
	/// Null while the request is under way.
	const Reply* Outcome() const;

	/// Whether anybody has awaited it, or has a callback whose owner is alive.
	bool HasListener() const;
	/// For the queue. Only the first call counts.
	void End(Reply reply) const;

private:
	struct State;
	std::shared_ptr<State> _state;
};
