// The emblem travels as 13 bytes: a flag, then six 16-bit numbers, the lower byte first. What does not fit loses its upper
// bits, as it does for every player who sees the emblem.
#include "engine/core/Math.h"
#include "game/protocol/ValueRecords.h"
#include "game/state/GameInfo.h"
#include "game/state/SchoolData.h"

static constexpr size_t kEmblemBytes = 13;

void SchoolMarkData::SetDefaultMark(const GameInfo& info)
{
	*this = {};
	const SchoolEmblemRow* frame = info.GameClientTable->FindSchoolEmblem(1);
	FrameID = frame ? frame->TableID : 0;
}

PktMsgStream SchoolMarkData::GetPktData() const
{
	PktMsgStream emblem;
	const auto put = [&emblem](int number) {
		emblem.stm_.push_back(static_cast<uint8_t>(number));
		emblem.stm_.push_back(static_cast<uint8_t>(number >> 8));
	};
	emblem.stm_.push_back(ShowCustom ? 1 : 0);
	put(FrameID);
	put(CustomImageID);
	put(TruncateToInt(CustomPosX * 1000));
	put(TruncateToInt(CustomPosY * 1000));
	put(TruncateToInt(CustomRot * 1000));
	put(TruncateToInt(CustomScale * 100));
	return emblem;
}

void SchoolMarkData::SetPktData(const GameInfo& info, const PktMsgStream& emblem)
{
	if (emblem.stm_.size() < kEmblemBytes)
		return SetDefaultMark(info);
	const auto numberAt = [&emblem](
							  size_t place) { return static_cast<int16_t>(emblem.stm_[place] | emblem.stm_[place + 1] << 8); };
	ShowCustom = emblem.stm_[0] != 0;
	FrameID = numberAt(1);
	CustomImageID = numberAt(3);
	CustomPosX = static_cast<float>(numberAt(5)) * 0.001f;
	CustomPosY = static_cast<float>(numberAt(7)) * 0.001f;
	CustomRot = static_cast<float>(numberAt(9)) * 0.001f;
	CustomScale = static_cast<float>(numberAt(11)) * 0.01f;
}
