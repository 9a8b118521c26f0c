/*
 * Converts a team of four between the record in memory, the piece that travels in messages and the
 * numbered entries of a SaveForm. The skill settings pass through the same bytes on both ways out,
 * so SaveToByte and LoadFromByte must stay mirror images, and a change of the layout touches
 * messages and saved accounts alike.
 */
#include "game/state/DeckData.h"

#include "game/protocol/PktMsgType.h"
#include "game/protocol/UnitRecords.h"
#include "game/state/SaveForm.h"

#include <algorithm>

// The byte of a place: bits 0 to 2 name the skill of the first turn, bits 3 and 4 the one to be tried first, and bits 5
// and 6 keep the second and the third skill from being used.

void UnitAutoSkillData::Reset() { *this = {}; }

bool UnitAutoSkillData::Compare(const UnitAutoSkillData& other) const { return *this == other; }

// A skill number out of range sets no bit and so comes back as 0. The first entry of
// SkillEnableList has no bit and is not written. Start skill 3, first skill 2 and a barred third
// skill give 4 + 8 + 64 = 76.
uint8_t UnitAutoSkillData::SaveToByte() const
{
	int byte = 0;
	if (RoundStartSkillNum >= 1 && RoundStartSkillNum <= 3)
		byte |= 1 << (RoundStartSkillNum - 1);
	if (FirstSkillNum == 2 || FirstSkillNum == 3)
		byte |= 8 << (FirstSkillNum - 2);
	if (SkillEnableList[1])
		byte |= 32;
	if (SkillEnableList[2])
		byte |= 64;
	return static_cast<uint8_t>(byte);
}

void UnitAutoSkillData::LoadFromByte(uint8_t byte)
{
	static constexpr int kRoundStart[] = { 0, 1, 2, 0, 3, 0, 0, 0 }; // two bits at once mean nothing
	static constexpr int kFirst[] = { 0, 2, 3, 0 };
	// For the byte 76, 76 & 7 is 4, which stands for skill 3, and 76 >> 3 & 3 is 1, which stands
	// for skill 2 below.
	RoundStartSkillNum = kRoundStart[byte & 7];
	FirstSkillNum = kFirst[byte >> 3 & 3];
	SkillEnableList = { false, (byte & 32) != 0, (byte & 64) != 0 };
}

bool DeckAutoSkillData::Compare(const DeckAutoSkillData& other) const { return *this == other; }

std::vector<uint8_t> DeckAutoSkillData::GetAutoData() const
{
	std::vector<uint8_t> bytes;
	for (const UnitAutoSkillData& unit : UnitAutoSkillList)
		bytes.push_back(unit.SaveToByte());
	bytes.push_back(static_cast<uint8_t>(FirstTarget));
	bytes.push_back(static_cast<uint8_t>(SecondTarget));
	return bytes;
}

void DeckAutoSkillData::SetAutoData(std::span<const uint8_t> bytes)
{
	const auto byteAt = [bytes](size_t index) { return index < bytes.size() ? bytes[index] : uint8_t(0); };
	for (size_t i = 0; i < UnitAutoSkillList.size(); i++)
		UnitAutoSkillList[i].LoadFromByte(byteAt(i));
	// The targets come after the four places, in the order in which GetAutoData pushes them.
	FirstTarget = static_cast<eAutoBattleTargetType>(byteAt(4));
	SecondTarget = static_cast<eAutoBattleTargetType>(byteAt(5));
}

bool DeckData::Compare(const DeckData& other) const { return *this == other; }

void DeckData::Copy(const DeckData& other) { *this = other; }

// Asking for 0 therefore tells whether a place is empty.
bool DeckData::IsEquipUnitCheck(int64_t unitUid) const
{
	return std::find(UnitUIDList.begin(), UnitUIDList.end(), unitUid) != UnitUIDList.end();
}

// Choosing the unit that already stands there returns early, so its settings survive. The unit 0
// empties the place and clears its settings too.
void DeckData::ChangeUnit(int place, int64_t unitUid)
{
	if (place < 0 || place >= kPlaces || UnitUIDList[static_cast<size_t>(place)] == unitUid)
		return;
	UnitUIDList[static_cast<size_t>(place)] = unitUid;
	DeckAutoSkill.UnitAutoSkillList[static_cast<size_t>(place)].Reset();
}

void DeckData::SetPktData(const PktMsgUnitDeck::Piece& piece)
{
	DeckID = piece.id_;
	for (size_t i = 0; i < UnitUIDList.size(); i++)
		UnitUIDList[i] = static_cast<int64_t>(piece.units_[i]);
	DeckAutoSkill.SetAutoData(piece.optVal_.bits_);
}

PktMsgUnitDeck::Piece DeckData::GetPktData() const
{
	PktMsgUnitDeck::Piece piece;
	piece.id_ = static_cast<uint16_t>(DeckID);
	for (size_t i = 0; i < UnitUIDList.size(); i++)
		piece.units_[i] = static_cast<uint64_t>(UnitUIDList[i]);
	piece.optVal_.bits_ = DeckAutoSkill.GetAutoData();
	return piece;
}

void DeckData::Keep(SaveForm& form, int index)
{
	form.Number(Format("DeckData_DeckIndex_{0}", index), DeckID);
	for (size_t i = 0; i < UnitUIDList.size(); i++)
		form.Number(Format("DeckData_EquipUnit_{0}_{1}", index, i), UnitUIDList[i]);
	// A working copy that goes through the form when saving and when loading; only loading unpacks
	// it into DeckAutoSkill.
	std::vector<uint8_t> bytes = DeckAutoSkill.GetAutoData();
	form.Count(Format("DeckData_SaveBytesCount_{0}", index), bytes);
	for (size_t i = 0; i < bytes.size(); i++)
		form.Number(Format("DeckData_SaveBytes_{0}_{1}", index, i), bytes[i]);
	if (form.IsLoading())
		DeckAutoSkill.SetAutoData(bytes);
}
