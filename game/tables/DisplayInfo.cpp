// The first entry that fits counts. Who is not listed gets what the asker thinks usual.
#include "game/tables/DisplayInfo.h"

// Walks the list from the front; the field to compare is a pointer to member, so lists of
// different entries can share the loop. The result points into the vector and holds only while
// that stays unchanged. No match gives null.
template <class Entry, class Key>
static const Entry* FindEntry(const std::vector<Entry>& entries, Key Entry::*field, const auto& key)
{
	for (const Entry& entry : entries)
		if (entry.*field == key)
			return &entry;
	return nullptr;
}

const cLobbyUnitInfo* LobbyUnitInfo::FindUnit(std::string_view aniEvent) const
{
	return FindEntry(kUnitList, &cLobbyUnitInfo::AniEvent, aniEvent);
}

const cLobbyUnitInfo* LobbyUnitInfo::FindBoss(std::string_view aniEvent) const
{
	return FindEntry(kBossList, &cLobbyUnitInfo::AniEvent, aniEvent);
}

const cGachaUnitInfo* GachaUnitInfo::FindUnit(int32_t unit) const
{
	return FindEntry(kGachaUnitList, &cGachaUnitInfo::UnitTID, unit);
}

const cGachaInfoData* cGachaUnitInfo::GetInfoData(int num) const
{
	// 0 picks the high data and 1 the middle; any other number gives null, which callers have to
	// expect.
	return num == 0 ? &HighData : num == 1 ? &MiddleData : nullptr;
}

const cWeaponPrefabInfo* WeaponPrefabInfo::FindWeapon(int32_t weaponType) const
{
	return FindEntry(kWeaponList, &cWeaponPrefabInfo::WeaponType, weaponType);
}

const cWeaponModelInfo* cWeaponPrefabInfo::FindModel(eWeaponModel model) const
{
	return FindEntry(ModelInfoList, &cWeaponModelInfo::ModelType, model);
}

const cUnitSkillColorInfo* UnitSkillColorInfo::FindUnit(int32_t unit, bool isBoss) const
{
	// Two fields have to agree, while FindEntry compares one. The same unit can thus have one
	// entry as a boss and another as none.
	for (const cUnitSkillColorInfo& colors : UnitSkillColors)
		if (colors.UnitTID == unit && colors.IsBoss == isBoss)
			return &colors;
	return nullptr;
}

const cLobbyUnitTouchInfo* LobbyUnitTouchInfo::FindUnit(int32_t unit) const
{
	return FindEntry(kInfoList, &cLobbyUnitTouchInfo::UnitTID, unit);
}

const cTowerTouchInfo* TowerTouchInfo::FindBoss(int32_t boss) const
{
	return FindEntry(kInfoList, &cTowerTouchInfo::UnitTID, boss);
}
