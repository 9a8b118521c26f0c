/// The three panels of the preparation screen beside its deck picker. Each draws the shared BattlePlan.
#pragma once

#include "game/rules/BattlePlan.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/UIGoodsUnit.h"
#include "game/ui/common/UIGuerrillaCampaignUnit.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/stages/ChallengeEmblems.h"
#include "game/ui/team/TeamSlots.h"

/// The player's team with its bonuses, and how each member fares against the enemies.
class AllyTeamPanel : public FUnit
{
	FIELDS(AllyTeamPanel, kAllyTeamPowerLabel, kAllyCharSlotList, kAllyDispSlotList, kAllySpdLabelList, kUnSelectEffList,
		kRelationSkillList, kStrongLabelList, kWeakLabelList, kAuraSpr, kAuraEff, kEffUnit, kEffUnitSpr, kRecommendBtn)
	OPERATIONS(AllyTeamPanel, OnClick_AuraBtn, OnClick_AutoSetting, OnClick_AttrInfoBtn)

public:
	// Comes with each SetAllyTeamInfo, unlike the events of BattleStartPanel, which are handed
	// over in Connect.
	struct Events
	{
		std::function<void(int slot)> remove; // the one that was tapped
		std::function<void(int from, int to)> move;
	};
	void SetAllyTeamInfo(PlanRef plan, const Events& events);
	void PlayAdded(int slot);

private:
	void ShowSlot(int slot, const std::vector<eUnitAttributeType>& enemies, const Events& events);
	/// The place of the team at that pixel, or kNoSlot.
	int PlaceAt(const Vec2& pixel) const;
	void SetUnitTypeBuff();
	void OnClick_AuraBtn();
	void OnClick_AutoSetting();
	void OnClick_AttrInfoBtn();

	Label* kAllyTeamPowerLabel = nullptr;
	std::vector<UICharListSlot*> kAllyCharSlotList;
	std::vector<UIBattleDetailDispositionSlot*> kAllyDispSlotList;
	std::vector<Label*> kAllySpdLabelList, kStrongLabelList, kWeakLabelList;
	std::vector<Object*> kUnSelectEffList;
	std::vector<UIBattleDetailRelationSkillSlot*> kRelationSkillList;
	Sprite *kAuraSpr = nullptr, *kEffUnitSpr = nullptr;
	Object *kAuraEff = nullptr, *kRecommendBtn = nullptr;
	UIUnitTypeEffUnit* kEffUnit = nullptr;
	PlanRef _plan;
};

/// Two pages: the stage's enemies or the arena's opponent, and the goals and rewards.
class EnemyTeamPanel : public FUnit
{
	FIELDS(EnemyTeamPanel, kEnemyRewardToggle, kStage_EnemyInfoRoot, kReward_MissionInfoRoot, kStageLabel, kEnemyTeamPowerLabel,
		kEnemyCharSlotList, kEnemyNumObjList, kCounterSprList, kEnemyFigureTex, kEnemyArenaRoot, kEnemyArenaTierSpr,
		kEnemyArenaTierLabel, kEnemyArenaNameLabel, kEnemyArenaScoreLabel, kArenaWinPointLabel, kArenaLosePointLabel,
		kRewardFList, kMissionRoot, kMissionTitleLabel, kMissionSlotList, kChallangeObj, kChallengeUnit, kTowerInfoBtn)
	OPERATIONS(EnemyTeamPanel, OnClick_TowerInfoBtn)

public:
	// Ties the page toggle and the reward list to this panel. Has to come before the first
	// SetEnemyTeamInfo, which refreshes that list.
	void Connect();
	// Tab 0 is the page with the enemies, tab 1 the one with goals and rewards.
	void ShowFirstPage() { kEnemyRewardToggle->SetTab(0); }
	/// Hidden for the arena's defence team.
	void SetEnemyTeamInfo(PlanRef plan);

private:
	// Expects a plan with a stage row, and slots that SetEnemyTeamInfo has already hidden.
	void ShowStageEnemies();
	// Uses the reference for drawing only; what the popups need later is copied.
	void ShowOpponent(const ArenaMatchUserInfoData& opponent);
	// Picks title and goals by mode, and hides the block if there are none.
	void ShowMissions();
	// A row marked as a boss opens the boss popup, any other the unit popup, which is also told
	// whether this is a tower battle.
	void OnClick_Monster(const StageMonsterRow& monster) const;
	void OnClick_TowerInfoBtn();

	FTab* kEnemyRewardToggle = nullptr;
	Object *kStage_EnemyInfoRoot = nullptr, *kReward_MissionInfoRoot = nullptr, *kEnemyArenaRoot = nullptr;
	Object *kMissionRoot = nullptr, *kChallangeObj = nullptr, *kTowerInfoBtn = nullptr;
	Label *kStageLabel = nullptr, *kEnemyTeamPowerLabel = nullptr, *kMissionTitleLabel = nullptr;
	Label *kEnemyArenaTierLabel = nullptr, *kEnemyArenaNameLabel = nullptr, *kEnemyArenaScoreLabel = nullptr;
	Label *kArenaWinPointLabel = nullptr, *kArenaLosePointLabel = nullptr;
	std::vector<UICharListSlot*> kEnemyCharSlotList;
	// Shares its index with the slots. Only an arena opponent switches these on.
	std::vector<Object*> kEnemyNumObjList;
	std::vector<Sprite*> kCounterSprList; // the attribute to bring against each enemy
	Picture* kEnemyFigureTex = nullptr;
	Sprite* kEnemyArenaTierSpr = nullptr;
	FList* kRewardFList = nullptr;
	std::vector<UIBattleDetailMissionSlot*> kMissionSlotList;
	UIBattleDetailDungeonChallengeUnit* kChallengeUnit = nullptr;
	PlanRef _plan;
	// Kept as a member because the list asks for its size and rows whenever it redraws, long after
	// SetEnemyTeamInfo has returned.
	std::vector<RewardInfoData> _rewardDataList;
};

/// The start buttons of every mode with their costs, the multiple, repeated battles, the instant clear and the arena's rematch.
class BattleStartPanel : public FUnit
{
	FIELDS(BattleStartPanel, kStageStartBtn, kNoCostStartBtn, kArenaStartBtn, kArenaRematchingBtn, kArenaSaveBtn, kTowerBtnRoot,
		kTowerStartLabel, kMultipleSetRoot, kMultiplePlusBtn, kMultipleMinusBtn, kCostGoodsUnit, kTotalCostGoodsUnit,
		kArenaRematchGoodsUnit, kArenaStartGoodsUnit, kMaxRankSearchToggle, kMaxRankSearchDesc, kMaxRankSearchDescLabel,
		kAutoBattleBtn, kAutoBattleLabel, kBattleSkipBtn, kBattleSkipLabel, kMonthlyShopBtn, kGuerrillaCampaignUnit,
		kTodayDungeonObj)
	OPERATIONS(BattleStartPanel, OnClick_StartBtn, OnClick_StageCostPlusBtn, OnClick_StageCostMinusBtn, OnClick_AutoBattleBtn,
		OnClick_BattleSkipBtn, OnClick_RematchBtn, OnClick_MonthlyShopBtn, OnClick_ArenaSaveBtn)

public:
	// Both are called without a test for an empty function, so the owner has to fill both.
	struct Events
	{
		std::function<void()> cleared;   // the result of an instant clear has been closed
		std::function<void()> rematched; // the arena has found another opponent
	};
	void Connect(Events events);
	// Sets the rankers toggle but draws no buttons or costs; SetStartButton has to follow.
	void SetData(PlanRef plan);
	// Sets every button anew from the plan and GameInfo, so it may be called again after any
	// change to them.
	void SetStartButton();
	// Public, unlike the other click handlers, so the owner can begin a start with the same checks
	// as the button.
	void OnClick_StartBtn();

private:
	void OnFrame() override;
	// Restarts the short delay in which OnFrame keeps the rematch button disabled.
	void OnActivated() override { _shownAt = GetWorld().RealTime(); }
	// ShowMaxRankDesc hides the hint only after its wait, so leaving earlier would otherwise have
	// it still showing on return.
	void OnDeactivated() override { kMaxRankSearchDesc->SetActive(false); }
	void ShowStageStart(const StageRow& stage);
	void ShowArenaStart(const ArenaPvPRow& tier);
	int64_t HeldTickets() const;
	// Steps by one in either direction; ClampMultiple keeps the result within the stage's range.
	void ChangeMultiple(int step);
	void OnClick_StageCostPlusBtn() { ChangeMultiple(1); }
	void OnClick_StageCostMinusBtn() { ChangeMultiple(-1); }
	void OnClick_AutoBattleBtn();
	void OnClick_BattleSkipBtn() { BattleSkip(false); }
	void OnClick_RematchBtn();
	void OnClick_MonthlyShopBtn();
	void OnClick_ArenaSaveBtn();
	// The flag is true only from the auto battle button, which has compared the held AUTO_BATTLE
	// tickets with the multiple. The instant clear button passes false. It goes on unchanged to
	// SendInstantClear.
	void BattleSkip(bool usesAutoTicket);
	// The second step of BattleSkip, reached once the check has passed or its warning has been
	// accepted.
	void AskInstantClear(bool usesAutoTicket);
	/// Ignored while another runs.
	void Run(Task requests);
	// Shows the result popup only after a successful request, and raises cleared when that popup
	// closes. A failed request does neither.
	Task InstantClear(bool usesAutoTicket);
	// Raises rematched only if the search has been answered with success; otherwise the present
	// opponent stays on screen.
	Task Rematch();
	Task SaveDefence();
	Task ShowMaxRankDesc();

	Object *kStageStartBtn = nullptr, *kNoCostStartBtn = nullptr, *kArenaStartBtn = nullptr, *kArenaRematchingBtn = nullptr;
	Object *kArenaSaveBtn = nullptr, *kTowerBtnRoot = nullptr, *kMultipleSetRoot = nullptr, *kMaxRankSearchDesc = nullptr;
	Object *kAutoBattleBtn = nullptr, *kBattleSkipBtn = nullptr, *kMonthlyShopBtn = nullptr, *kTodayDungeonObj = nullptr;
	Label *kTowerStartLabel = nullptr, *kMaxRankSearchDescLabel = nullptr, *kAutoBattleLabel = nullptr,
		  *kBattleSkipLabel = nullptr;
	Button *kMultiplePlusBtn = nullptr, *kMultipleMinusBtn = nullptr;
	UIGoodsUnit *kCostGoodsUnit = nullptr, *kTotalCostGoodsUnit = nullptr;
	UIGoodsUnit *kArenaRematchGoodsUnit = nullptr, *kArenaStartGoodsUnit = nullptr;
	FToggle* kMaxRankSearchToggle = nullptr;
	UIGuerrillaCampaignUnit* kGuerrillaCampaignUnit = nullptr;
	PlanRef _plan;
	Events _events;
	// Picks both the kind of arena search and its price. ShowArenaStart clears it when the
	// player's tier is too low or the ranking list too short.
	bool _maxRankSearchFlag = false;
	int64_t _shownTickets = 0; // that the costs were coloured for
	// As last drawn; a different answer in OnFrame causes a redraw.
	bool _isCheapToday = false;
	// World time of the last activation, in seconds.
	double _shownAt = 0;
	// The hint has a slot of its own, so its wait does not make Run drop a request.
	TaskSlot _requests, _maxRankDesc;
};
