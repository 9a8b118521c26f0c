#include "engine/widget/UIKit.h"
#include "game/base/Formats.h"
#include "game/battle/model/Odds.h"
#include "game/battle/model/TeamAdvice.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Decks.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/StageNames.h"
#include "game/rules/UnLock.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/team/TeamPanels.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/unit/UIUnitPopup.h"

using enum eBattleType;

static constexpr int kEnemyPage = 0, kRewardPage = 1;
static constexpr size_t kSlotsBesideFigure = 3;

static void ShowBoss(int bossId)
{
	FManager::Instance().ShowUI<UIBossDetailPopup>([bossId](UIBossDetailPopup& popup) { popup.SetData(bossId); });
}

void EnemyTeamPanel::Connect(std::function<void()> chooseBest)
{
	_chooseBest = std::move(chooseBest);
	kEnemyRewardToggle->EventCallBack = [this](int page, SelectEvent) {
		kStage_EnemyInfoRoot->SetActive(page == kEnemyPage);
		kReward_MissionInfoRoot->SetActive(page == kRewardPage);
		if (page == kRewardPage)
			kRewardFList->RefreshAllItem();
		return true;
	};
	kRewardFList->Connect([this] { return _rewardDataList.size(); },
		[this](UIItemListSlot& row, int index) { row.UpdateSlot_Drop(index, _rewardDataList[static_cast<size_t>(index)]); });
}

void EnemyTeamPanel::SetEnemyTeamInfo(PlanRef plan)
{
	_plan = std::move(plan);
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	_rewardDataList = GetPlanRewards(info, *_plan);
	SetActive(_plan->Row() || (_plan->setting != eBattleSettingType::ARENA_DEFENCE && info.ArenaInfoData->MatchTeamInfo));
	if (!Owner().IsActiveSelf())
		return;

	const bool isLesson = !_plan->IsArena() && type != QUEST_SCHOOL_RAID && type != QUEST_TACTICS_ANALYSIS;
	kEnemyRewardToggle->SetTabLabel(kEnemyPage, Text(isLesson ? "BattleDetail_StageInfo" : "BattleDetail_EnemyInfo"));
	kEnemyRewardToggle->SetTabLabel(kRewardPage, Text(_plan->IsArena() ? "BattleDetail_ArenaInfo" : "BattleDetail_RewardInfo"));
	::SetActive(kEnemyRewardToggle, type != QUEST_ARENA_TOWER);
	kTowerInfoBtn->SetActive(type == QUEST_ARENA_TOWER && !_plan->Limits().empty());
	kChallangeObj->SetActive(
		type == QUEST_CHAL_CAM || type == QUEST_CHAL_DUN || _plan->setting == eBattleSettingType::ARENA_REVENGE);
	kEnemyArenaRoot->SetActive(_plan->IsArena());
	for (size_t i = 0; i < kEnemyCharSlotList.size(); i++)
		Hide(kEnemyCharSlotList[i], kEnemyNumObjList[i], kCounterSprList[i]);
	Hide(kStageLabel, kEnemyFigureTex);
	ShowTeamLimit();
	_plan->IsArena() ? ShowOpponent(*info.ArenaInfoData->MatchTeamInfo) : ShowStageEnemies();

	const std::vector<eUnitAttributeType> attributes = GetEnemyAttributes(info, *_plan);
	for (size_t i = 0; i < std::min(attributes.size(), kCounterSprList.size()); i++)
		if (const eUnitAttributeType counter = GetWeakAttributeType(attributes[i]); counter != eUnitAttributeType::NONE)
			ShowSprite(kCounterSprList[i], GetUnitAttributeTypeSprName_Slot(static_cast<int>(counter)));
	ShowMissions();
	kRewardFList->RefreshNotMoveAllItem();
}

void EnemyTeamPanel::ShowOdds()
{
	if (!Owner().IsActiveSelf())
		return;
	const GameInfo& info = GameInfo::Instance();
	const int ours = GetDeckPower(info, &_plan->deck);
	const bool isDone = _plan->Row() && IsStageSkip(info, *_plan->Row()); // nobody has to fight there again
	// The chance, if there is one: power alone often says something else, and nobody would know which to trust.
	const bool isRated = ours > 0 && _power > 0 && !isDone;
	const Forecast forecast = isRated ? GetForecast(info, *_plan) : Forecast{};
	const bool isGood = forecast.odds == eOdds::Good, isDoubtful = !IsSafe(forecast);
	const OddsLook look = GetOddsLook(isGood && isDoubtful ? eOdds::Costly : forecast.odds);
	const Color color = GetWorld().Get<UIKit>().ThemeColor(look.color);
	const Color victoryColor = IsVictorySafe(forecast) ? GetWorld().Get<UIKit>().ThemeColor("text") : color;
	kEnemyTeamPowerLabel->SetColor(victoryColor);
	kOddsLabel->SetColor(color);
	const bool isTower = _plan->battleType == QUEST_ARENA_TOWER; // where the power tells how far he can climb
	const std::string power = isTower ? " · " + Text("UnitPower", ToCount(_power)) : "";
	ShowText(kOddsLabel, isRated ? DescribeOdds(forecast) + power : "");
	kPowerSpr->SetSprite(isRated ? "icon_medal" : "icon_power");
	kPowerSpr->SetColor(victoryColor);
	if (_power > 0)
		kEnemyTeamPowerLabel->SetText(isRated ? ToPercent0(forecast.wins) : ToCount(_power));
	kAdviceBtn->SetActive(isDoubtful && !IsTutorial(info));
	const int size = GetDeckUnitCnt(_plan->deck);
	const bool canWait = !_isStarWithinReach && (size == 0 || size > _starLimit);
	kTeamLimit->UpdateSlot(false, Text(canWait ? "Team_StarForLater" : "StageMission_SmallTeam", _starLimit));
	kTeamLimit->SetMissed(!canWait && size > _starLimit);
}

void EnemyTeamPanel::ShowTeamLimit()
{
	const GameInfo& info = GameInfo::Instance();
	_starLimit = GetOpenStarLimit(info, _plan->Row());
	_isStarWithinReach = _starLimit > 0 && IsStarWithinReach(info, *_plan);
	kTeamLimit->SetActive(_starLimit > 0);
}

void EnemyTeamPanel::ShowStageEnemies()
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	ShowText(kStageLabel,
		type == QUEST_SCHOOL_RAID            ? Text("LobbySubMenu_SchoolRaid")
			: type == QUEST_TACTICS_ANALYSIS ? Text("QUEST_TACTICE")
											 : GetStageName(info, *_plan->stage, static_cast<int>(_plan->challenges.size())));
	if (type == QUEST_CAMPAIGN && _starLimit == 0) // which stands in the name's place
		kStageLabel->SetText(kStageLabel->Text() + " · " + GetLessonName(info, *_plan->Row()));
	const StageEnemies enemies = GetStageEnemies(info, *_plan);
	// Giants that count damage have power by the table, and far more HP than it counts.
	const bool isKnown = !enemies.boss;
	_power = isKnown ? enemies.power : 0;
	kEnemyTeamPowerLabel->SetText(isKnown ? ToCount(_power) : Text("Tower_BossHP_Incalculable"));
	FillRows(kEnemyCharSlotList, enemies.boss ? 1 : enemies.monsters.size(), [&](UICharListSlot& slot, size_t i) {
		if (enemies.boss)
		{
			slot.UpdateSlot_Boss(0, enemies.boss);
			return slot.SetCallBack([id = enemies.boss->ID](UICharListSlot&) { ShowBoss(id); });
		}
		slot.UpdateSlot_StageMonster(static_cast<int>(i), *enemies.monsters[i]);
		slot.SetCallBack([this, monster = enemies.monsters[i]](UICharListSlot&) { OnClick_Monster(*monster); });
	});

	const UICharListSlot& first = *kEnemyCharSlotList.front();
	const bool hasRoom = _starLimit == 0 && enemies.monsters.size() <= kSlotsBesideFigure;
	if (first.Owner().IsActiveSelf() && hasRoom && (first.BossTableData || first.TableData))
		ShowTexture(kEnemyFigureTex, GetUnitFullTexture(first.BossTableData ? first.BossTableData->Icon : first.TableData->Icon));
}

void EnemyTeamPanel::OnClick_Monster(const StageMonsterRow& monster) const
{
	if (monster.IsBoss >= 1)
		return ShowBoss(monster.MonsterID);
	FManager::Instance().ShowUI<UIUnitInfoPopup>([&monster](UIUnitInfoPopup& popup) { popup.SetData_Monster(monster); });
}

void EnemyTeamPanel::ShowOpponent(const ArenaMatchUserInfoData& opponent)
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaPvPRow* tier = GetArenaTierOrByScore(info, opponent.UserArenaTierID, opponent.UserArenaScore);
	ShowSprite(kEnemyArenaTierSpr, tier ? tier->Icon.View() : "");
	kEnemyArenaTierLabel->SetText(GetArenaTierName(info, tier ? tier->TierID : opponent.UserArenaTierID));
	kEnemyArenaNameLabel->SetText(opponent.UserNickName);
	kEnemyArenaScoreLabel->SetText(ToCount(opponent.UserArenaScore));
	const auto score = static_cast<float>(opponent.UserArenaScore);
	const int loss = GetArenaResultScore(info, false, score);
	kArenaWinPointLabel->SetText(Format("+{0}", GetArenaResultScore(info, true, score)));
	kArenaLosePointLabel->SetText(loss > 0 ? Format("-{0}", loss) : "0");
	_power = opponent.MatchTeamPow;
	kEnemyTeamPowerLabel->SetText(ToCount(_power));

	const ArenaPvPRow* scoreTier = GetCurrentArenaTierData(info, opponent.UserArenaScore);
	const bool hasBans = scoreTier && scoreTier->TierID >= info.GameConfig.ArenaBanUnitTierMin;
	const bool hasBonus = GetArenaMatchDispositionFlag(info, opponent.EnemyInfoList) != 0;
	FillRows(kEnemyCharSlotList, opponent.EnemyInfoList.size(), [&](UICharListSlot& slot, size_t i) {
		const ArenaUnitInfoData& unit = opponent.EnemyInfoList[i];
		slot.UpdateSlot_Arena(static_cast<int>(i), unit);
		kEnemyNumObjList[i]->SetActive(true);
		if (!slot.TableData)
			return;
		slot.SetCallBack([unit](UICharListSlot&) {
			FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Arena(unit); });
		});
		slot.SetDispositionColor(GetDispositionColor(info, hasBonus ? static_cast<int>(slot.TableData->Disposition) : 0));
		slot.SetBan(hasBans && IsArenaBanUnit(info, unit.UnitTableID));
	});
}

void EnemyTeamPanel::ShowMissions()
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	const StageRow* stage = _plan->Row();
	std::string_view title = "BattleDetail_StarMissionList";
	std::vector<std::string> goals;
	int achieved = 0;
	if (type == QUEST_CAMPAIGN || type == QUEST_DUNGEON || type == QUEST_DISPOSITION)
	{
		goals = GetStarGoals(info, *stage);
		const StageClearData* clear = info.StageClearList.Look(stage->ID);
		achieved = clear ? clear->StarCnt : 0;
	}
	else if (type == QUEST_CHAL_CAM)
	{
		title = "BattleDetail_ChallengeDifficult";
		goals = { Text("Challenge_Step", _plan->challenges.size()) };
	}
	else if (_plan->IsArena())
		goals = { Text("BattleDetail_NoMission") };
	else if (type == QUEST_SCHOOL_RAID)
	{
		title = "School_Raid_EachBattle";
		goals = { Text("School_Raid_ByDamage", ToCount(GetFullRaidDamage(info))) };
	}

	kMissionRoot->SetActive(!goals.empty());
	kMissionTitleLabel->SetText(Text(title));
	FillRows(kMissionSlotList, goals.size(),
		[&](UIBattleDetailMissionSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i) < achieved, goals[i]); });
	if (type == QUEST_CHAL_DUN)
		kChallengeUnit->InitUnit(stage->ID, _plan->challenges);
	else
		kChallengeUnit->SetActive(false);
}

void EnemyTeamPanel::OnClick_TowerInfoBtn() { ShowTowerBattleInfo(_plan->Row()->ID); }

/// Gives whether he is at home and the team would do better with him.
bool EnemyTeamPanel::OfferToTakeAlong(const UnitRef& trained)
{
	const GameInfo& info = GameInfo::Instance();
	if (_plan->SlotOf(_plan->KeyOf(*trained)) != kNoSlot)
		return false;
	BattlePlan joined = *_plan;
	TakeAlong(info, joined, trained);
	const Forecast now = GetForecast(info, *_plan), later = GetForecast(info, joined);
	constexpr int kWorthAQuestion = 5; // victories and stars of a hundred battles
	if (later.odds > now.odds || later.wins + later.stars < now.wins + now.stars + kWorthAQuestion)
		return false;
	const std::string question = Text("Team_TakeTrained", Text(trained->TableData->Name));
	AskConfirm(Text("NoticeTitle"), question + "\n" + DescribeGain(info, now, later), [plan = _plan, deck = joined.deck] {
		plan->deck = deck;
		FManager::Instance().Renewal();
	});
	return true;
}

/// Whoever comes back from it hears who is next, if that still helps.
Task EnemyTeamPanel::FollowTraining(UnitRef pupil, TaskHandle opening)
{
	const GameInfo& info = GameInfo::Instance();
	const int64_t uid = pupil->UnitUID;
	const int before = pupil->Level;
	co_await opening;
	co_await Until([] { return !FManager::Find() || !FManager::Find()->IsActiveUI<UIUnitPopup>(); });
	const UnitRef trained = info.GetUnitData(uid);
	if (!FManager::Find() || !FManager::Find()->IsActiveUI<UIBattleDetailPopup>() || !trained || trained->Level == before)
		co_return;
	co_await Until([this] { return Owner().IsActive(); });
	if (!kAdviceBtn->IsActiveSelf()) // the odds leave no doubt
		co_return;
	if (OfferToTakeAlong(trained))
		co_return;
	if (const TeamAdvice next = GetTeamAdvice(info, *_plan); next.cure == TeamAdvice::eCure::Levels)
		ShowToast(DescribeTraining(info, *_plan, *next.pupils.front()));
}

TaskHandle EnemyTeamPanel::Train(const TeamAdvice& advice)
{
	TaskHandle opening = ShowTraining(advice);
	if (advice.cure == TeamAdvice::eCure::Levels)
		StartTask(FollowTraining(advice.pupils.front(), opening));
	return opening;
}

void EnemyTeamPanel::OnClick_AdviceBtn() { ShowAdvice(GetTeamAdvice(GameInfo::Instance(), *_plan)); }

void EnemyTeamPanel::ShowAdvice(const TeamAdvice& advice)
{
	std::string text = advice.text;
	if (std::ranges::count(text, '\n') < 2) // more would shrink it all. Without this, more power with worse odds would puzzle.
		text += "\n" + (advice.gain.empty() ? Text("Team_OddsSource") : advice.gain);
	const bool wantsOthers = advice.cure == TeamAdvice::eCure::Team;
	if (wantsOthers && !advice.pupils.empty()) // nobody at home would do better
		return ShowMessage(Text("Team_WhatHelps"), text);
	const auto help = [self = Ref<EnemyTeamPanel>(this), advice, wantsOthers] {
		if (self && wantsOthers)
			self->_chooseBest();
		else if (self)
			self->Train(advice);
	};
	const char* const name = wantsOthers          ? "Deck_Strongest"
		: advice.cure == TeamAdvice::eCure::Cores ? "UI_Cores"
												  : "UnitTab_Upgrade";
	FManager::Instance().ShowUI<UIMessagePopup>([text, name, help](UIMessagePopup& popup) {
		popup.SetData(Text("Team_WhatHelps"), text);
		popup.SetYesNoButton(Text(name), Text("Cancel"), help);
	});
}
