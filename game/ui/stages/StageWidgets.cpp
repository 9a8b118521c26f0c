/*
 * Opens the windows that lead into a battle, and draws the widgets the mode pages have in common:
 * enemy model and card, star rewards, stage stars and mode tabs. A page calls the Show functions
 * from its redraw, and they read the current game state. BossStagePopup also remembers which enemy
 * is on its stage, from the setup in WaitShowCheck to the removal in CloseUI. The tabs may refuse
 * the mode they are asked for, so a page has to go on with the mode that Show returns.
 */
#include "game/ui/stages/StageWidgets.h"

#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/rules/Achievements.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageChoice.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnLock.h"
#include "game/rules/UnitSkills.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/stages/UIDungeonChallengeDetailPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"

TaskHandle PrepareStage(int stageId, std::vector<int> challengeSteps)
{
	// The lambda owns copies of its values, so the popup can be filled after this function has
	// returned.
	return OpenPreparation(
		[stageId, challengeSteps](UIBattleDetailPopup& popup) { popup.SetStageData(stageId, challengeSteps); });
}

void PrepareChallenge(const StageRow& stage, std::vector<int> firstChoice)
{
	// try_emplace never overwrites. If steps 1 and 2 are stored for this stage, they win over
	// `firstChoice`; for a stage not seen before, `firstChoice` is stored and used.
	const auto stored = GameInfo::Notes().LastChallengeMissionDic.try_emplace(stage.ID, std::move(firstChoice)).first;
	FManager::Instance().ShowUI<UIDungeonChallengeDetailPopup>(
		[id = stage.ID, steps = stored->second](UIDungeonChallengeDetailPopup& popup) { popup.SetData(id, steps); });
}

// `enter` may run at once or only after the player's answer, so it should hold values and not
// references to locals of the caller.
void EnterOnBonusDay(FComponent& asker, const StageChapterRow& chapter, std::function<void()> enter)
{
	asker.Renewal(); // midnight may have passed
	if (IsTodayOnDayOFWeek(GameInfo::Instance(), chapter.DayBitFlag))
		enter();
	else
		AskConfirm(Text("NoticeTitle"), Text("Msg_Ask_BonusDayOfWeek"), std::move(enter), [] { FManager::Instance().Renewal(); });
}

std::string GetBonusTimeLeft()
{
	const GameInfo& info = GameInfo::Instance();
	return GetRemainTime(info, eTimeFormatStyle::MaxMinute, GetTomorrowTime(info), true);
}

// The boss -----------------------------------------------------------------------------------------------------------------

Task BossStagePopup::WaitShowCheck()
{
	// Sets up the unit that ShowBoss and ShowMonster later fill, so an override has to call this
	// one too.
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	co_return;
}

// Redraws by itself, so a derived page needs no second Renewal; whatever that redraw depends on
// has to be set before calling this.
void BossStagePopup::ReEnable()
{
	FComponent::ReEnable();
	LobbyUnitManager::Instance().ReEnableUnit(*kLobbyUnit);
	Renewal();
}

void BossStagePopup::CloseUI()
{
	FComponent::CloseUI();
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
}

void BossStagePopup::ShowBoss(const BossRow* boss, const ShownBoss& how)
{
	SetActive(kLobbyUnit, boss != nullptr);
	// Stores the new boss and compares it with the old one in one step. Showing A twice loads it
	// once. Null is remembered as well, so A, null, A loads it twice. A redraw from the start
	// loads the model even if the boss is the same.
	const bool isOther = std::exchange(_shownEnemy, boss) != boss;
	if (boss && (isOther || IsFromStart()))
		LobbyUnitManager::Instance().InitBossUnit(*kLobbyUnit, *boss, how);
}

void BossStagePopup::ShowMonster(const UnitRow& monster)
{
	SetActive(kLobbyUnit, true);
	// Shares _shownEnemy with ShowBoss. It is an untyped address, so a change from a boss to a
	// monster counts as a new enemy.
	if (std::exchange(_shownEnemy, &monster) != &monster || IsFromStart())
		LobbyUnitManager::Instance().InitLobbyUnit(*kLobbyUnit, monster);
}

// One template serves BossRow and UnitRow, so each field read from `enemy` has to exist under the
// same name in both.
void UIBossInfoUnit::Fill(const auto& enemy, const std::vector<UnitSkillData>& skills, const std::vector<eBuffType>& weaknesses)
{
	kBossNameLabel->SetText(Text(enemy.Name));
	kDescLabel->SetText(Text(enemy.Desc));
	kBossAttriSpr->SetSprite(GetUnitAttributeTypeSprName2(static_cast<int>(enemy.AttributeType)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(enemy.Disposition)));
	kDispositionLabel->SetText(Text(EnumText(enemy.Disposition)));
	kClassSpr->SetSprite(GetUnitClassTypeSprName(enemy.ClassType));
	kClassLabel->SetText(Text(EnumText(enemy.ClassType)));

	FillRows(kBossSkillSlotArr, skills.size(), [&](UISkillSlot& slot, size_t i) { slot.UpdateSlot(skills[i]); });
	kWeakDebuffObj->SetActive(!weaknesses.empty());
	ShowBuffs(kWeakDebuffSlotList, weaknesses);
}

void UIBossInfoUnit::Show(const BossRow* boss)
{
	SetActive(boss != nullptr);
	if (boss)
		Fill(*boss, GetBossSkillList(GameInfo::Instance(), *boss, 1), GetBossWeakDebuffList(*boss));
}

void UIBossInfoUnit::Show(const UnitRow& monster)
{
	SetActive(true);
	// Passes no weaknesses, which makes Fill hide the weakness block.
	Fill(monster, GetUnitSkillList(GameInfo::Instance(), monster, 0, {}), {});
}

// Stars --------------------------------------------------------------------------------------------------------------------

void UIStarRewardsUnit::Show(int stars, int maxStars, const std::vector<const AchieveRow*>& boxes)
{
	// A negative maximum is treated as 0, so neither the label nor the gauge gets a negative
	// total.
	maxStars = std::max(maxStars, 0);
	kStarLabel->SetText(GetCurrentMaxString(GameInfo::Instance(), stars, maxStars));
	// The casts keep the fraction: 5 of 20 stars fill the gauge to 0.25, where whole numbers would
	// give 0.
	kGaugeUnit->InitGaugeUnit(Division(static_cast<float>(stars), static_cast<float>(maxStars)));
	GrowRows(kBoxList, boxes.size(), [&](UIProgressRewardListSlot& slot, size_t i) {
		// Reads the group from the tapped slot and not from `boxes`, which belongs to the caller
		// and may be gone by then.
		slot.UpdateSlot(*boxes[i], [this](UIProgressRewardListSlot& tapped) { StartTask(Claim(tapped.AchiveData->GroupID)); });
	});
	kBoxGrid->Reposition();
}

void UIStarRewardsUnit::ShowChapter(eBattleType type, eAchieveType boxKind, int chapter)
{
	const GameInfo& info = GameInfo::Instance();
	Show(GetStageStarCount(info, type, chapter), GetMaxStageStarCount(info, type, chapter),
		info.GameTable->FindAllAchieve(boxKind, chapter));
}

Task UIStarRewardsUnit::Claim(int boxGroup)
{
	const std::vector<int> ids = GetAchieveRewardIdList(GameInfo::Instance(), boxGroup);
	// With nothing to collect, a tap sends no request. After a failed request the reward popup
	// stays closed.
	if (ids.empty())
		co_return;
	const Reply reply = co_await Send_ReqAchieveRwdTake(ids);
	if (!reply)
		co_return;
	FManager::Instance().ShowUI(eScreen::RewardGetPopup);
}

void UIStageStarsUnit::Show(const StageRow& stage)
{
	// The stars light up from the first: 2 lights two of them, and a challenge with 3 or more
	// lights all three.
	const int stars = GetStageStars(GameInfo::Instance(), stage);
	kMissionClear01->SetActive(stars >= 1);
	kMissionClear02->SetActive(stars >= 2);
	kMissionClear03->SetActive(stars >= 3);
}

// Modes --------------------------------------------------------------------------------------------------------------------

void UIModeTabsUnit::Connect(std::function<void(bool isChallenge)> onChange)
{
	kModeTab->EventCallBack = [onChange = std::move(onChange)](int index, SelectEvent cause) {
		// Only a click is the player's choice. Show also sets the tab, and if that reached
		// `onChange`, which redraws the page, the redraw would set itself off again.
		if (cause == SelectEvent::Click)
			onChange(index > 0);
		return true;
	};
}

static bool HasWonChallenge(const GameInfo& info)
{
	// Campaign and dungeon challenges count alike, so one win in either ends the "new" mark for
	// both.
	return std::ranges::any_of(info.GameTable->Stages, [&info](const StageRow& stage) {
		return (stage.Type == eBattleType::QUEST_CHAL_CAM || stage.Type == eBattleType::QUEST_CHAL_DUN) &&
			IsStageClear(info, &stage);
	});
}

bool IsChallengeNew(const GameInfo& info, const StageRow* gate)
{
	return !gate && IsCheckContentOpen(info, "ChallengeContentsOpen", false) && !HasWonChallenge(info);
}

bool UIModeTabsUnit::Show(const StageRow* gate, bool isChallenge, bool isRewardDue)
{
	const GameInfo& info = GameInfo::Instance();
	const bool isOpen = IsCheckContentOpen(info, "ChallengeContentsOpen", false);
	// Settled first, because the mark, the tab and the return value all depend on it. If a
	// challenge is wanted but a gate remains, it becomes false: the lock shows and tab 0 is set.
	isChallenge = isChallenge && isOpen && !gate;
	// The member hides the whole widget. The next call needs the `::` to reach the free function
	// of the same name, which takes the object to switch.
	SetActive(isOpen);
	::SetActive(kModeTab, !gate);
	// Rewards that are due light the mark even behind a gate, while the "new" reason needs the
	// gate gone. In challenge mode the mark stays off.
	kNewObj->SetActive(!isChallenge && (isRewardDue || IsChallengeNew(info, gate)));
	kLockObj->SetActive(gate != nullptr);
	if (gate)
		kLockLabel->SetText(Text("Stage_Mode_Locked", GetStageName(info, StageInfoData(info, gate->ID), 0)));
	kModeTab->SetTab(isChallenge ? 1 : 0);
	return isChallenge;
}
