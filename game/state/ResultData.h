/// What the last battle or summon brought, for the screen that shows it.
#pragma once

#include "game/state/RewardData.h"
#include "game/state/UserData.h"
#include "schema/UnitEnums.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class GameInfo;
class PortalData;

/// Experience that somebody gained, for the screens that show it grow.
struct ExpData
{
	eEXPType ExpType = eEXPType::NONE;
	int64_t UID = 0; // of the unit or school; 0 for the player
	int BeforeLv = 0;
	int BeforeExp = 0;
	int AfterLv = 0;
	int AfterExp = 0;
};

class BattleResultData
{
public:
	int StageID = 0;
	bool bStageClear = false;
	int ClearTime = 0;
	ExpData UserExpData;
	std::vector<ExpData> UnitExpDataList;
	int StarCount = 0;
	bool IsFirstClear = false;

	/// The player's experience stays: the screen goes on from it.
	void Init();
};

struct TowerResultData
{
	bool bWinLose = false;
	int ClearTurn = 0;
	int ClearFloor = 0;
	int StageID = 0;

	void Init() { *this = {}; }
};

struct PortalResultData
{
	std::shared_ptr<const PortalData> LastPortalData;
	int LastPortalCount = 0;
	std::vector<RewardData> RewardList;
	/// One for each reward: the weapon that turned into these goods, or none.
	std::vector<std::optional<RewardData>> RandomWeaponRewardList;
	int FixMileage = 0;

	void Init(std::shared_ptr<const PortalData> portal, int count);
	void SetRandomWeaponRewardList(const GameInfo& info, int portalId);
	static std::optional<RewardData> GetRandomWeaponRewardData(const GameInfo& info, int portalId, const RewardData& reward);
};
