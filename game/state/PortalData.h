/// The portals that summon units and weapons: their chances, and what was summoned before.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/RewardData.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameTable.h"
#include "schema/UnitEnums.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GameInfo;
class SaveForm;
struct PktMsgPityUnitList_Piece;

/// The chance of each unit or weapon of one rarity, in percent.
struct PortalRate
{
	float BaseRate = 0;
	float PickUpRate = 0; // of each one that the portal prefers
};

class PortalData
{
public:
	PortalData(const GameInfo& info, const PortalSummonRow& row);

	int PortalID = 0;
	int SelectCostID = 0;
	int OrderID = 0;
	std::vector<const UnitRow*> PickUpUnitList; // the rarest first
	std::map<eRarityType, std::vector<const UnitRow*>> PickUpUnitDic;
	std::map<eRarityType, PortalRate> SummonRateUnitDic;
	std::vector<const UnitWeaponRow*> PickUpWeaponList;
	std::map<eRarityType, std::vector<const UnitWeaponRow*>> PickUpWeaponDic;
	std::map<eRarityType, PortalRate> SummonRateWeaponDic;
	const PortalSummonRow* TableData = nullptr;
	const ClientPortalSummonRow* ClientTableData = nullptr;

	/// Anew, after the player chose other units.
	void SetPickUpData(const GameInfo& info);
	int GetRarityRate(eRarityType rarity) const;

private:
	void SetPickUpList(const GameInfo& info);
	void SetPickUpDic();
	void SetSummonRateDic(const GameInfo& info);
	void AddPickUp(const GameInfo& info, int id);
	int RateIncrease(eRarityType rarity) const;
};

/// Which units or weapons the player wants a portal to prefer.
struct PortalPityData
{
	int PortalID = 0;
	std::vector<int> SelectIdList; // 0 for a place not chosen yet

	int64_t Key() const { return PortalID; }
	void SetPktPity(const PktMsgPityUnitList_Piece& pity);
	void Keep(SaveForm& form, int index);
};

/// The summons that this device remembers, oldest first. Kept as JSON.
struct PortalLogSaveListData
{
	struct PortalLogSaveData
	{
		int PortalID = 0;
		std::string LogTime;
		std::vector<std::string> RewardList; // each as RewardData writes itself
	};
	std::vector<PortalLogSaveData> LogList;

	std::string ToJson() const;
	/// Damaged text gives an empty list.
	static PortalLogSaveListData FromJson(std::string_view json);
};

/// One of them, ready to be shown.
struct PortalLogData
{
	explicit PortalLogData(const PortalLogSaveListData::PortalLogSaveData& saved);

	int PortalID = 0;
	DateTime LogTime;
	std::vector<RewardData> RewardList;
};
