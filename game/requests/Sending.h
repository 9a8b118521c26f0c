/// What senders and handlers share. Only the sources of this folder include it.
///
/// A sender hands the request to the offline server or queues its message:
///
///	Request Send_ReqUnitWeaponCreate(int weaponID)
///	{
///		if (IsOffline())
///			return Request::Ended(Local().Proc_ReqUnitWeaponCreate(weaponID));
///		return Enqueue(&PacketLobby::ReqUnitWeaponCreate, weaponID);
///	}
///
/// A handler, `RecvAck...` or `RecvNoti...`, is declared by the generated header of its service. It only applies its record:
/// MessageStubs ends the request afterwards. What an answer names and the player does not own is skipped.
#pragma once

#include "game/base/FLocalizeString.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/ports/ScreenPort.h"
#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/requests/RequestQueue.h"
#include "game/state/GameInfo.h"

#include <algorithm>
#include <string>
#include <type_traits>
#include <vector>

inline GameInfo& Info() { return GameInfo::Mutable(); }
inline SchoolData& School() { return *Info().SchoolData; }
inline NetLocalSvr& Local() { return NetLocalSvr::Instance(); }
inline bool IsOffline() { return !Info().NetFlag; }

/// Keeps the message that a generated sender writes, in place of sending it.
class MessageCapture : public RmiConnection
{
public:
	OutgoingMessage captured;

	bool Send(std::span<const HostId> to, const SendContext& context, const MessageBuffer& message) override;
};

/// The generated sender alone knows the id of its message and how it must travel.
template <class Service, class... Parameters>
OutgoingMessage Serialize(void (Service::*send)(Parameters...), std::type_identity_t<Parameters>... arguments)
{
	MessageCapture capture;
	Service service;
	service.DoAttach(capture);
	(service.*send)(arguments...);
	return std::move(capture.captured);
}

RequestQueue& Queue();

template <class Service, class... Parameters>
Request Enqueue(void (Service::*send)(Parameters...), std::type_identity_t<Parameters>... arguments)
{
	return Queue().AddProtocolData(Serialize(send, arguments...));
}

/// Ends a request that the server completes with a notice. False if it is not in flight.
bool CompleteByNotice(uint16_t requestId);

/// For a notice that refuses the sign-in, and has told the player: a time-out would put its own message over that.
void EndRefusedLogin();

inline PktMsgTIDList TIDsOf(const std::vector<int>& ids) { return { { ids.begin(), ids.end() } }; }
inline PktMsgUIDList UIDsOf(const std::vector<int64_t>& uids) { return { { uids.begin(), uids.end() } }; }

inline PktMsgComGetCntReq ChangesSince(int counter, bool force) { return { static_cast<uint32_t>(counter), force }; }
inline PktMsgItemReq ItemRequest(int itemId, int count, int value)
{
	return { { static_cast<uint32_t>(itemId), static_cast<uint16_t>(count) }, static_cast<uint64_t>(value) };
}

/// Of units or artifacts.
template <class Owned>
PktMsgUIDList UIDsOf(const std::vector<std::shared_ptr<Owned>>& list)
{
	PktMsgUIDList uids;
	for (const auto& owned : list)
		uids.uids_.push_back(owned->Key());
	return uids;
}

/// Asks for the opposite of each one's lock.
template <class Owned>
PktMsgUIDVals ToggledLocks(const std::vector<std::shared_ptr<Owned>>& list)
{
	PktMsgUIDVals states;
	for (const auto& owned : list)
		states.infos_.push_back({ static_cast<uint64_t>(owned->Key()), owned->IsLock ? 0u : 1u });
	return states;
}

template <class Owned>
void ApplyLocks(RecordList<Owned>& list, const PktMsgUIDVals& states)
{
	for (const PktMsgUIDVals::Piece& state : states.infos_)
		if (Owned* owned = list.Look(state.uid_))
			owned->IsLock = state.val_ & 1;
}

template <class T, class Key>
void EraseFirst(std::vector<T>& list, Key key, Key T::*field)
{
	if (const auto found = std::ranges::find(list, key, field); found != list.end())
		list.erase(found);
}

/// Resets the result for the battle that has just ended.
BattleResultData& BeginBattleResult(GameInfo& info, int stageId);

bool IsScene(eSceneType scene);
void ConfirmAndMoveToTitle(const std::string& text);
