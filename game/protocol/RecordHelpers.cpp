// What records can tell about themselves beyond their fields: parts of packed numbers, flags, and lines for logs.
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/PktMsgType.h"

#include <stdexcept>

// Times: the digits of the number read YYYYMMDDhhmmssfff --------------------------------------------------------------

static int Digits(uint64_t time, uint64_t unit, uint64_t count) { return static_cast<int>(time / unit % count); }

// Takes no remainder, so a number of more than 17 digits gives a year above 9999, which GetTime
// refuses.
int PktMsgTime::Year() const { return static_cast<int>(tm_ / 10'000'000'000'000); }
// For 20240131235959123 the division leaves 202401, and the remainder by 100 is month 1. The other
// parts differ only in how many digits they drop.
int PktMsgTime::Month() const { return Digits(tm_, 100'000'000'000, 100); }
int PktMsgTime::MDay() const { return Digits(tm_, 1'000'000'000, 100); }
int PktMsgTime::Hour() const { return Digits(tm_, 10'000'000, 100); }
int PktMsgTime::Minute() const { return Digits(tm_, 100'000, 100); }
int PktMsgTime::Second() const { return Digits(tm_, 1'000, 100); }
int PktMsgTime::MilliSec() const { return Digits(tm_, 1, 1'000); }

// Gives the default DateTime for 0, and throws std::out_of_range for digits that cannot be a date
// and time. The result is marked as local time.
DateTime PktMsgTime::GetTime() const
{
	if (tm_ == 0)
		return {};
	// The parts come from an unsigned number and cannot be negative, so hour, minute and second
	// need only an upper limit. Month and day may read as 00 and need a lower one.
	const bool possible = Year() >= 1 && Year() <= 9999 && Month() >= 1 && Month() <= 12 && MDay() >= 1 && Hour() <= 23 &&
		Minute() <= 59 && Second() <= 59;
	if (!possible)
		throw std::out_of_range(std::to_string(tm_) + " is no date and time.");
	return DateTime(Year(), Month(), MDay(), Hour(), Minute(), Second(), MilliSec(), eDateTimeKind::Local);
}

// The date form goes through GetTime and throws as it does. The other form prints the raw digits,
// so even an impossible time can be logged.
std::string PktMsgTime::GetStr(bool asDate) const
{
	return asDate ? "TM:" + GetTime().ToText("D") + GetTime().ToText("T") : "TM:" + std::to_string(tm_);
}

// Uses the raw form, so a season with impossible times still gives a line.
std::string PktMsgSeasonTM::GetStr() const { return Format("SetTime:{0} {1}", endTM_.GetStr(false), nextTM_.GetStr(false)); }

// Bytes and bits ------------------------------------------------------------------------------------------------------

std::string PktMsgStr8::GetStr() const { return ToValidUtf8({ reinterpret_cast<const char*>(str_.data()), str_.size() }); }

void PktMsgStream::DoAdd(std::span<const uint8_t> bytes) { stm_.insert(stm_.end(), bytes.begin(), bytes.end()); }
bool PktMsgStream::IsEmpty() const { return stm_.empty(); }

// Eight bits to a byte, lowest first: index 13 is bit 5 of byte 1. An index outside the bytes
// reads as off.
bool PktMsgBitStm::IsOnBit(int index) const
{
	// A negative index turns into a huge byte number here, but it is refused by its sign before
	// anything is read.
	const size_t byte = static_cast<size_t>(index) / 8;
	return index >= 0 && byte < bits_.size() && PktMsgType::IsOnBitIdx_Func(bits_[byte], index % 8);
}

// An index outside the bytes is ignored: the list never grows here, so it must have its size
// before bits are set.
void PktMsgBitStm::DoOnBit(int index)
{
	const size_t byte = static_cast<size_t>(index) / 8;
	if (index >= 0 && byte < bits_.size())
		bits_[byte] = static_cast<uint8_t>(PktMsgType::DoOnBitIdx_Func(bits_[byte], index % 8));
}

// Asks for bytes, not for set bits: a list of zero bytes is not empty.
bool PktMsgBitStm::IsEmpty() const { return bits_.empty(); }

bool PktMsgFlag128::IsOnBit(int index) const
{
	// The index goes on whole because bit indexes count modulo 64: 70 is bit 6 of the second
	// number.
	return index >= 0 && index < 128 && PktMsgType::IsOnBitIdx_Func(bits_[static_cast<size_t>(index) / 64], index);
}

// Products, items and accounts ----------------------------------------------------------------------------------------

uint8_t PktMsgProductOne::GetGrade() const { return val_ >> 4 & 15; }
// The low four bits are the rarity and the four above them the grade: a val_ of 0x53 is grade 5
// and rarity 3.
uint8_t PktMsgProductOne::GetRarity() const { return val_ & 15; }
std::string PktMsgProductOne::GetStr() const { return Format("[Product-TP:{0}, Idx:{1}, Val:{2}]", tp_, idx_, val_); }

std::string PktMsgItemCnt::Piece::GetStr() const { return Format("TID:{0} cnt:{1} ", tid_, cnt_); }
std::string PktMsgItemCnt::GetStr() const
{
	// Each piece ends with a blank, so one piece reads "[ TID:7 cnt:2 ]" and an empty list "[ ]".
	std::string text = "[ ";
	for (const Piece& piece : infos_)
		text += piece.GetStr();
	return text + "]";
}

std::string PktMsgFlagUpdate::GetExpLvStr() const { return Format("[FlagIdx:{0},On:{1}]", flagIdx_, onFlag_); }
std::string PktMsgExpLv::GetExpLvStr() const { return Format("[Lv:{0},Exp:{1}]", lv_, exp_); }

void PktMsgVersion::DoSet(uint32_t main, uint32_t sub)
{
	verMain_ = main;
	verSub_ = sub;
}
std::string PktMsgVersion::GetStr() const { return Format("Ver[{0}.{1}]", verMain_, verSub_); }

std::string PktMsgServerSimple::GetAddr() const { return std::string(addr_.begin(), addr_.end()); }

// Two 16-bit numbers share one mark: 0x00020005 gives 5 here and 2 from GetMark2. These static
// forms hold the layout for the other records that carry the same number.
uint16_t PktMsgUser::GetMark1(uint32_t mark) { return PktMsgType::Part<uint16_t>(mark, 0); }
uint16_t PktMsgUser::GetMark2(uint32_t mark) { return PktMsgType::Part<uint16_t>(mark, 1); }
// Four 16-bit numbers share the info, the lowest first. 0x0003001E00040002 holds ID 2, step 4, a
// total count of 30, and 3 for GetConLgnCnt.
uint16_t PktMsgUser::GetLgnRwdID(uint64_t info) { return PktMsgType::Part<uint16_t>(info, 0); }
uint16_t PktMsgUser::GetLgnRwdStep(uint64_t info) { return PktMsgType::Part<uint16_t>(info, 1); }
uint16_t PktMsgUser::GetTotalLgnCnt(uint64_t info) { return PktMsgType::Part<uint16_t>(info, 2); }
uint16_t PktMsgUser::GetConLgnCnt(uint64_t info) { return PktMsgType::Part<uint16_t>(info, 3); }

uint16_t PktMsgUser::GetMark1() const { return GetMark1(mark_); }
uint16_t PktMsgUser::GetMark2() const { return GetMark2(mark_); }
uint16_t PktMsgUser::GetLgnRwdID() const { return GetLgnRwdID(lgnRwdInfo_); }
uint16_t PktMsgUser::GetLgnRwdStep() const { return GetLgnRwdStep(lgnRwdInfo_); }
uint16_t PktMsgUser::GetTotalLgnCnt() const { return GetTotalLgnCnt(lgnRwdInfo_); }
uint16_t PktMsgUser::GetConLgnCnt() const { return GetConLgnCnt(lgnRwdInfo_); }

// PktMsgLoginBonus carries the same packed number as PktMsgUser and borrows its layout, so a
// change there reaches both.
uint16_t PktMsgLoginBonus::GetLgnRwdID() const { return PktMsgUser::GetLgnRwdID(lgnRwdInfo_); }
uint16_t PktMsgLoginBonus::GetLgnRwdStep() const { return PktMsgUser::GetLgnRwdStep(lgnRwdInfo_); }
uint16_t PktMsgLoginBonus::GetTotalLgnCnt() const { return PktMsgUser::GetTotalLgnCnt(lgnRwdInfo_); }
uint16_t PktMsgLoginBonus::GetConLgnCnt() const { return PktMsgUser::GetConLgnCnt(lgnRwdInfo_); }

uint16_t PktMsgComUser::Base::GetMark1() const { return PktMsgUser::GetMark1(mark_); }
uint16_t PktMsgComUser::Base::GetMark2() const { return PktMsgUser::GetMark2(mark_); }
uint16_t PktMsgSchRaidRec::Piece::GetMark1() const { return PktMsgUser::GetMark1(mark_); }
uint16_t PktMsgSchRaidRec::Piece::GetMark2() const { return PktMsgUser::GetMark2(mark_); }
uint16_t PktMsgComChat::Piece::GetMark1() const { return PktMsgUser::GetMark1(mark_); }
uint16_t PktMsgComChat::Piece::GetMark2() const { return PktMsgUser::GetMark2(mark_); }

// The lowest 16 bits count the unit slots, the next 16 those of GetAtftSlotCnt: 0x00640032 is 50
// and 100.
uint16_t PktMsgUserSlotCntAck::GetUnitSlotCnt() const { return PktMsgType::Part<uint16_t>(slotCnt_, 0); }
uint16_t PktMsgUserSlotCntAck::GetAtftSlotCnt() const { return PktMsgType::Part<uint16_t>(slotCnt_, 1); }

// Levels, one byte or two for each ------------------------------------------------------------------------------------

static uint8_t SkillLevel(uint64_t levels, uint64_t index) { return index > 3 ? 0 : PktMsgType::Part<uint8_t>(levels, index); }
// One byte for each level: index 2 of 0x04030201 gives 3. SkillLevel answers 0 for an index above
// 3, so callers need no check of their own.
uint8_t PktMsgUnit::Piece::GetSkillLv(uint64_t index) const { return SkillLevel(sklLVs_, index); }
uint8_t PktMsgUnitStat::Piece::GetSkillLv(uint64_t index) const { return SkillLevel(sklLVs_, index); }
uint8_t PktMsgUnitGrowAck::GetSkillLv(uint64_t index) const { return SkillLevel(sklLVs_, index); }

// Sixteen levels of one byte fit into two numbers, eight in each: type 10 is byte 2 of statLv2_. A
// type from _MAX_ on has level 0.
uint8_t PktMsgEffect::AttrStat::GetStatLv(eArtifactsOptType type) const
{
	// Unsigned, so that the one comparison below also turns away a negative value.
	const auto index = static_cast<uint32_t>(type);
	if (index >= static_cast<uint32_t>(eArtifactsOptType::_MAX_))
		return 0;
	return PktMsgType::Part<uint8_t>(index < 8 ? statLv1_ : statLv2_, index % 8);
}
// The limit matters because Part wraps around: slot 8 would shift by 64, which counts as 0, and
// give the level of slot 0.
uint8_t PktMsgEffect::DispoStat::GetStatLv(uint8_t slot) const { return slot > 7 ? 0 : PktMsgType::Part<uint8_t>(statLv_, slot); }

// Packed like val_ in PktMsgProductOne, with the rarity in the low four bits and the grade above
// them.
uint8_t PktMsgArtifact::Piece::GetGrade() const { return worth_ >> 4; }
uint8_t PktMsgArtifact::Piece::GetRarity() const { return worth_ & 15; }

uint8_t PktMsgComSch::Club::Dtmt::GetDtmtTopLv(uint64_t index) const
{
	return index > 7 ? 0 : PktMsgType::Part<uint8_t>(tops_, index);
}
// Totals take two bytes each, so eight of them need two numbers: index 5 is item 1 of lvs2_, its
// bits 16 to 31. An index above 7 gives 0.
uint16_t PktMsgComSch::Club::Dtmt::GetDtmtTotalLvs(uint64_t index) const
{
	return index > 7 ? 0 : PktMsgType::Part<uint16_t>(index < 4 ? lvs1_ : lvs2_, index % 4);
}
uint8_t PktMsgComSch::Mem::GetDtmtLv(uint64_t index) const { return index > 7 ? 0 : PktMsgType::Part<uint8_t>(dtmtLvs_, index); }

// Options and rewards taken -------------------------------------------------------------------------------------------

void PktMsgStageGameStartReq::DoOnOptFlag(OPT_IDX option)
{
	// The option is the index of a bit, not a mask: option 3 sets the value 8. Only options 0 to 7
	// survive the cast to one byte.
	optFlag_ = static_cast<uint8_t>(PktMsgType::DoOnBitIdx_Func(optFlag_, option));
}
// The answer numbers its bits by the options of the request, so both records must keep the same
// OPT_IDX.
bool PktMsgStageGameStartAck::IsOnOptFlag(PktMsgStageGameStartReq::OPT_IDX option) const
{
	return PktMsgType::IsOnBitIdx_Func(optFlag_, option);
}

static bool IsRewardTaken(uint64_t flags, int index)
{
	// Any index outside 0 to 19 counts as not taken. Without the limits, 64 would wrap around to
	// the flag of reward 0, and -1 to bit 63.
	return index >= 0 && index <= 19 && PktMsgType::IsOnBitIdx_Func(flags, index);
}
bool PktMsgAchieve::Group::Piece::IsOnRwd(int index) const { return IsRewardTaken(rwd_, index); }
bool PktMsgSchAchv::Group::IsOnRwd(int index) const { return IsRewardTaken(rwd_, index); }

// The lowest byte is the base level and the next one the premium level: 0x0305 gives 5 and 3.
uint8_t PktMsgAchieve::Pass::Piece::GetRwdBaseLv() const { return PktMsgType::Part<uint8_t>(rwds_, 0); }
uint8_t PktMsgAchieve::Pass::Piece::GetRwdPremiumLv() const { return PktMsgType::Part<uint8_t>(rwds_, 1); }
bool PktMsgAchieve::Pass::Piece::IsOnEx(int index) const { return PktMsgType::IsOnBitIdx_Func(exFlag_, index); }

// Chat lines ----------------------------------------------------------------------------------------------------------

uint32_t PktMsgComChat::GetStartPos() const { return infos_.empty() ? 0 : infos_.front().pos_; }
// Takes the last entry, not the highest position, so start and end span the lines only while these
// stand in order. An empty list gives 0 for both.
uint32_t PktMsgComChat::GetEndPos() const { return infos_.empty() ? 0 : infos_.back().pos_; }
// Same rules as for PktMsgComChat, with the position inside the com_ part of each event.
uint32_t PktMsgChatClub::GetStartPos() const { return evts_.empty() ? 0 : evts_.front().com_.pos_; }
uint32_t PktMsgChatClub::GetEndPos() const { return evts_.empty() ? 0 : evts_.back().com_.pos_; }
