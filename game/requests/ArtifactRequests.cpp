/*
 * Sends the requests that equip, level, lock and sell artifacts, and applies the answers to
 * `ArtifactList`. Offline the local server does the work at once. Online, equipping, swapping and
 * taking off all go through `PlaceArtifact`, and one handler moves the artifacts according to the
 * places in the answer. Handlers that change who wears what, or remove artifacts, finish with
 * `UpdateEquipArtifacts`.
 */
#include "game/requests/ArtifactRequests.h"

#include "game/protocol/ProductMessages.h"
#include "game/protocol/RewardRecords.h"
#include "game/requests/Sending.h"

/// The holder 0 takes it off.
static Request PlaceArtifact(int64_t artifactUID, int64_t holderUID)
{
	PktMsgContentsSlotPos::Piece place;
	place.uid_ = artifactUID;
	place.posVal_ = holderUID;
	// The kind has to agree with the holder: 42 is sent as `UNIT` with the value 42, and 0 as
	// `_NONE_` with the value 0.
	place.posTP_ = holderUID == 0 ? eContentsPosKind::_NONE_ : eContentsPosKind::UNIT;
	return Enqueue(&PacketProduct::ReqArtifactEquip, { .infos_ = { place } });
}

Request Send_ReqArtifactEquip(int64_t unitUID, int64_t artifactUID)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArtifactEquip(unitUID, artifactUID));
	return PlaceArtifact(artifactUID, unitUID);
}

Request Send_ReqChangeArtifact(int64_t unitUID, int64_t artifactUID, int goodsType, int goodsCnt)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqChangeArtifact(unitUID, artifactUID, static_cast<eGOODSTYPE>(goodsType), goodsCnt));
	// The message does not mention the artifact being replaced. `PutOn` frees it when the answer
	// arrives.
	return PlaceArtifact(artifactUID, unitUID);
}

Request Send_ReqClearArtifact(int64_t unitUID, int64_t artifactUID, int goodsType, int goodsCnt)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqClearArtifact(unitUID, artifactUID, static_cast<eGOODSTYPE>(goodsType), goodsCnt));
	// The artifact alone identifies what is taken off, so the unit is not sent.
	return PlaceArtifact(artifactUID, 0);
}

/// A unit wears one artifact of each part, so the new one pushes off the old, whether the answer names that or not.
static void PutOn(GameInfo& info, ArtifactData& artifact, int64_t wearer)
{
	// If unit 7 wears an artifact of one part and gets another of that part, the first goes to
	// holder 0 and the second to 7, while its other parts stay. Wearer 0 pushes nothing off, or
	// all unworn artifacts would match. Artifacts without table data have no part to compare and
	// are passed over. The loop may also clear the artifact itself, which the last line makes
	// good.
	for (ArtifactData& other : info.ArtifactList.Mutable())
		if (wearer != 0 && other.EquipUnitUID == wearer && other.TableData && artifact.TableData &&
			other.TableData->Parts == artifact.TableData->Parts)
			other.EquipUnitUID = 0;
	artifact.EquipUnitUID = wearer;
}

void RecvAckArtifactEquip(const PktMsgArtifactApplyPosAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	for (const PktMsgContentsSlotPos::Piece& place : pkt.ret_.infos_)
	{
		// A place is skipped if its artifact is unknown here, or if it names a unit that the
		// player does not have. Holder 0 needs no unit.
		ArtifactData* artifact = info.ArtifactList.Look(place.uid_);
		if (artifact && (place.posVal_ == 0 || info.UnitList.Look(place.posVal_)))
			PutOn(info, *artifact, static_cast<int64_t>(place.posVal_));
	}
	// Once after the loop, when the places are final.
	info.UpdateEquipArtifacts();
}

Request Send_ReqArtifactLvUp(int64_t artifactUID, bool isFixGrow)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArtifactLvUp(artifactUID, isFixGrow));
	return Enqueue(&PacketProduct::ReqArtifactLvUp, { .tgtUID_ = static_cast<uint64_t>(artifactUID), .isFixGrow_ = isFixGrow });
}

void RecvAckArtifactLvUp(const PktMsgArtifactGrowAck& pkt)
{
	GameInfo& info = Info();
	info.ApplyPktMsgMaterItemGoods(pkt.consume_);
	// The server's record replaces the local one whole, so no level is reckoned here. An artifact
	// that has gone in the meantime is ignored, but its cost has still been applied.
	if (ArtifactData* artifact = info.ArtifactList.Look(pkt.ret_.uid_))
		artifact->SetPktData(info, pkt.ret_);
}

Request Send_ReqArtifactSetState(const std::vector<ArtifactRef>& artifactList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArtifactSetState(artifactList));
	return Enqueue(&PacketProduct::ReqArtifactSetState, ToggledLocks(artifactList));
}

void RecvAckArtifactSetState(const PktMsgUIDVals& pkt) { ApplyLocks(Info().ArtifactList, pkt); }

Request Send_ReqArtifactDispose(const std::vector<ArtifactRef>& artiList)
{
	if (IsOffline())
		return Request::Ended(Local().Proc_ReqArtifactDispose(artiList));
	return Enqueue(&PacketProduct::ReqArtifactDispose, UIDsOf(artiList));
}

Request Send_ReqRemoveArtifact(int64_t artifactUID)
{
	// An unknown artifact ends the request as missing before anything is sent. A known one goes
	// through the ordinary sale as a list of one, which covers the offline case, too.
	const ArtifactRef artifact = Info().GetArtifactData(artifactUID);
	return artifact ? Send_ReqArtifactDispose({ artifact }) : Request::Ended(LocalResult::kMissing);
}

void RecvAckArtifactDispose(const PktMsgDisposeAck& pkt)
{
	GameInfo& info = Info();
	info.SetPktMsgProductPack(pkt.product_, true);
	for (const uint64_t uid : pkt.dels_.uids_)
		info.ArtifactList.Remove(uid);
	// A sold artifact may have been worn, so the equipment is worked out anew after the removals.
	info.UpdateEquipArtifacts();
}
