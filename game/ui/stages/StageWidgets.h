/// What the screens of the battle modes share: the boss on its stage, its card, star rewards, and the ways into a battle.
#pragma once

#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/Screen.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "game/ui/mission/UIProgressRewardListSlot.h"
#include "game/ui/slots/UISkillSlot.h"

/// Opens the battle preparation.
TaskHandle PrepareStage(int stageId, std::vector<int> challengeSteps = {});
/// Opens the choice of challenge steps at the player's last one, or at `firstChoice`.
void PrepareChallenge(const StageRow& stage, std::vector<int> firstChoice);
/// Opens a chapter at once on its bonus days, and asks first on other days.
void EnterOnBonusDay(FComponent& asker, const StageChapterRow& chapter, std::function<void()> enter);
/// Until the server's midnight.
std::string GetBonusTimeLeft();

/// Base of the pages that show a boss's 3D model.
class BossStagePopup : public FComponent
{
	FIELDS(BossStagePopup, kLobbyUnit)

public:
	Task WaitShowCheck() override;
	void ReEnable() override;
	void CloseUI() override;

protected:
	/// Null empties the stage.
	void ShowBoss(const BossRow* boss, const ShownBoss& how);
	void ShowMonster(const UnitRow& monster);

private:
	LobbyUnitController* kLobbyUnit = nullptr;
	const void* _shownEnemy = nullptr; // its row: a redraw must not turn the model back
};

/// A boss's name, kinds, skills and weaknesses. Template: Widget/BossInfo, 528 x 300 from its top left.
class UIBossInfoUnit : public FUnit
{
	FIELDS(UIBossInfoUnit, kBossNameLabel, kBossAttriSpr, kClassSpr, kClassLabel, kDispositionSpr, kDispositionLabel, kDescLabel,
		kBossSkillSlotArr, kWeakDebuffObj, kWeakDebuffSlotList)

public:
	/// Null hides it.
	void Show(const BossRow* boss);
	/// For a stage that has no boss.
	void Show(const UnitRow& monster);

private:
	void Fill(const auto& enemy, const std::vector<UnitSkillData>& skills, const std::vector<eBuffType>& weaknesses);

	Label *kBossNameLabel = nullptr, *kClassLabel = nullptr, *kDispositionLabel = nullptr, *kDescLabel = nullptr;
	Sprite *kBossAttriSpr = nullptr, *kClassSpr = nullptr, *kDispositionSpr = nullptr;
	std::vector<UISkillSlot*> kBossSkillSlotArr;
	Object* kWeakDebuffObj = nullptr;
	std::vector<UIBuffUnit*> kWeakDebuffSlotList;
};

/// A star total with its gauge and reward boxes. A tap on any takes all that wait. Template: Widget/StarRewards.
class UIStarRewardsUnit : public FUnit
{
	FIELDS(UIStarRewardsUnit, kStarLabel, kGaugeUnit, kBoxGrid, kBoxList)

public:
	void Show(int stars, int maxStars, const std::vector<const AchieveRow*>& boxes);
	void ShowChapter(eBattleType type, eAchieveType boxKind, int chapter);

private:
	Task Claim(int boxGroup);

	Label* kStarLabel = nullptr;
	UIGaugeUnit* kGaugeUnit = nullptr;
	Grid* kBoxGrid = nullptr;
	std::vector<UIProgressRewardListSlot*> kBoxList;
};

/// Whether a coach could try the challenge behind this gate, and has never won any.
bool IsChallengeNew(const GameInfo& info, const StageRow* gate);

/// The normal and challenge tabs of a stage list. Template: Widget/ModeTabs.
class UIModeTabsUnit : public FUnit
{
	FIELDS(UIModeTabsUnit, kModeTab, kNewObj, kLockObj, kLockLabel)

public:
	/// `onChange` gets whether the player has chosen the challenge.
	void Connect(std::function<void(bool isChallenge)> onChange);
	/// Hidden until challenges are open to the account. `gate` is the stage that still has to be cleared for this one, or null.
	/// Returns the mode in force: normal, if the challenge cannot be had.
	/// `isRewardDue`: whether the challenge has rewards to take.
	bool Show(const StageRow* gate, bool isChallenge, bool isRewardDue);

private:
	FTab* kModeTab = nullptr;
	Object *kNewObj = nullptr, *kLockObj = nullptr;
	Label* kLockLabel = nullptr;
};

/// The three stars of a stage. Template: Widget/StageStars.
class UIStageStarsUnit : public FUnit
{
	FIELDS(UIStageStarsUnit, kMissionClear01, kMissionClear02, kMissionClear03)

public:
	void Show(const StageRow& stage);

private:
	Object *kMissionClear01 = nullptr, *kMissionClear02 = nullptr, *kMissionClear03 = nullptr;
};
