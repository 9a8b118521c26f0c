/// A team of four, and how it fights by itself.
#pragma once

#include "schema/BattleEnums.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class SaveForm;
struct PktMsgUnitDeck_Piece;

/// How one place of the deck uses its skills. Travels as one byte.
struct UnitAutoSkillData
{
	int RoundStartSkillNum = 0;            // 1 to 3: used at the first turn; 0 for none
	int FirstSkillNum = 0;                 // 2 or 3: tried before any other
	std::array<bool, 3> SkillEnableList{}; // true keeps a skill from being used

	void Reset();
	uint8_t SaveToByte() const;
	void LoadFromByte(uint8_t byte);
	bool Compare(const UnitAutoSkillData& other) const;
	bool operator==(const UnitAutoSkillData&) const = default;
};

/// Travels as six bytes, one for each place and one for each target.
struct DeckAutoSkillData
{
	std::array<UnitAutoSkillData, 4> UnitAutoSkillList;
	eAutoBattleTargetType FirstTarget = eAutoBattleTargetType::Default;
	eAutoBattleTargetType SecondTarget = eAutoBattleTargetType::Default;

	std::vector<uint8_t> GetAutoData() const;
	/// Bytes that are missing count as 0.
	void SetAutoData(std::span<const uint8_t> bytes);
	bool Compare(const DeckAutoSkillData& other) const;
	bool operator==(const DeckAutoSkillData&) const = default;
};

class DeckData
{
public:
	static constexpr int kPlaces = 4;

	int DeckID = -1;
	std::array<int64_t, kPlaces> UnitUIDList{}; // 0 for an empty place
	DeckAutoSkillData DeckAutoSkill;

	int64_t Key() const { return DeckID; }
	void Copy(const DeckData& other);
	bool Compare(const DeckData& other) const;
	bool operator==(const DeckData&) const = default;
	/// An empty place holds the unit 0.
	bool IsEquipUnitCheck(int64_t unitUid) const;
	/// Another unit starts with fresh settings. A place that the deck does not have changes nothing.
	void ChangeUnit(int place, int64_t unitUid);
	void SetPktData(const PktMsgUnitDeck_Piece& piece);
	/// As the requests send it.
	PktMsgUnitDeck_Piece GetPktData() const;
	void Keep(SaveForm& form, int index);
};

using DeckRef = std::shared_ptr<const DeckData>;
