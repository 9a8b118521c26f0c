/*
 * Fills the enemy side of the preparation screen from the shared plan, either with a stage's
 * monsters or boss, or with the arena opponent held in GameInfo. SetEnemyTeamInfo leads: it hides
 * what an earlier plan may have left, lets ShowStageEnemies or ShowOpponent switch on the slots in
 * use, and then adds counters, goals and rewards. Connect has to come first, as it ties the pages
 * to their toggle and the reward list to _rewardDataList. Taps on the slots open detail popups and
 * leave the plan alone.
 */
#include "game/base/Formats.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/StageNames.h"
#include "game/rules/UnitSkills.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/team/TeamPanels.h"
#include "game/ui/tower/TowerPopups.h"

using enum eBattleType;

static constexpr int kEnemyPage = 0, kRewardPage = 1;
static constexpr size_t kSlotsBesideFigure = 3;

static void ShowBoss(int bossId)
{
	FManager::Instance().ShowUI<UIBossDetailPopup>([bossId](UIBossDetailPopup& popup) { popup.SetData(bossId); });
}

void EnemyTeamPanel::Connect()
{
	kEnemyRewardToggle->EventCallBack = [this](int page, SelectEvent) {
		kStage_EnemyInfoRoot->SetActive(page == kEnemyPage);
		kReward_MissionInfoRoot->SetActive(page == kRewardPage);
		// SetEnemyTeamInfo may have filled the list while this page was hidden, so it is refreshed
		// as the page opens.
		if (page == kRewardPage)
			kRewardFList->RefreshAllItem();
		return true;
	};
	// Both callbacks read the member when called, so a replaced _rewardDataList takes effect with
	// the next refresh.
	kRewardFList->Connect([this] { return _rewardDataList.size(); },
		[this](UIItemListSlot& row, int index) {
			row.UpdateSlot_RewardInfo(index, _rewardDataList[static_cast<size_t>(index)], false);
		});
}

void EnemyTeamPanel::SetEnemyTeamInfo(PlanRef plan)
{
	_plan = std::move(plan);
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	_rewardDataList = GetPlanRewards(info, *_plan);
	// Without a stage row there has to be an opponent, and the defence team has none to show. The
	// return below then skips the drawing, which would dereference a missing MatchTeamInfo.
	SetActive(_plan->Row() || (_plan->setting != eBattleSettingType::ARENA_DEFENCE && info.ArenaInfoData->MatchTeamInfo));
	if (!Owner().IsActiveSelf())
		return;

	// Only picks the first tab's label: arena, school raid and tactics analysis get
	// BattleDetail_EnemyInfo, the other modes BattleDetail_StageInfo.
	const bool isLesson = !_plan->IsArena() && type != QUEST_SCHOOL_RAID && type != QUEST_TACTICS_ANALYSIS;
	kEnemyRewardToggle->SetTabLabel(kEnemyPage, Text(isLesson ? "BattleDetail_StageInfo" : "BattleDetail_EnemyInfo"));
	kEnemyRewardToggle->SetTabLabel(kRewardPage, Text(_plan->IsArena() ? "BattleDetail_ArenaInfo" : "BattleDetail_RewardInfo"));
	::SetActive(kEnemyRewardToggle, type != QUEST_ARENA_TOWER);
	kTowerInfoBtn->SetActive(type == QUEST_ARENA_TOWER && !_plan->Limits().empty());
	kChallangeObj->SetActive(
		type == QUEST_CHAL_CAM || type == QUEST_CHAL_DUN || _plan->setting == eBattleSettingType::ARENA_REVENGE);
	kEnemyArenaRoot->SetActive(_plan->IsArena());
	// The steps below only switch on what they need, so a team of three after one of five would
	// otherwise keep two old slots. One index serves all three lists, so the numbers and counters
	// must be at least as many as the slots.
	for (size_t i = 0; i < kEnemyCharSlotList.size(); i++)
		Hide(kEnemyCharSlotList[i], kEnemyNumObjList[i], kCounterSprList[i]);
	Hide(kStageLabel, kEnemyFigureTex);
	_plan->IsArena() ? ShowOpponent(*info.ArenaInfoData->MatchTeamInfo) : ShowStageEnemies();

	const std::vector<eUnitAttributeType> attributes = GetEnemyAttributes(info, *_plan);
	// An attribute without a counter leaves its place empty and does not move the next one up: if
	// only the second of three has none, sprites 0 and 2 show.
	for (size_t i = 0; i < std::min(attributes.size(), kCounterSprList.size()); i++)
		if (const eUnitAttributeType counter = GetWeakAttributeType(attributes[i]); counter != eUnitAttributeType::NONE)
			ShowSprite(kCounterSprList[i], GetUnitAttributeTypeSprName_Slot(static_cast<int>(counter)));
	ShowMissions();
	kRewardFList->RefreshNotMoveAllItem();
}

void EnemyTeamPanel::ShowStageEnemies()
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _plan->battleType;
	ShowText(kStageLabel,
		type == QUEST_SCHOOL_RAID            ? Text("LobbySubMenu_SchoolRaid")
			: type == QUEST_TACTICS_ANALYSIS ? Text("QUEST_TACTICE")
											 : GetStageName(info, *_plan->stage, static_cast<int>(_plan->challenges.size())));
	// Appends to the label set just above, so it has to come after it.
	if (type == QUEST_CAMPAIGN)
		kStageLabel->SetText(kStageLabel->Text() + " · " + GetLessonName(info, *_plan->Row()));
	const StageEnemies enemies = GetStageEnemies(info, *_plan);
	kEnemyTeamPowerLabel->SetText(type == QUEST_ARENA_TOWER ? Text("Tower_BossHP_Incalculable") : ToCount(enemies.power));
	// A boss replaces the whole list: one slot is drawn, whatever monsters holds. Without one,
	// each monster asks for a slot.
	FillRows(kEnemyCharSlotList, enemies.boss ? 1 : enemies.monsters.size(), [&](UICharListSlot& slot, size_t i) {
		if (enemies.boss)
		{
			slot.UpdateSlot_Boss(0, enemies.boss);
			return slot.SetCallBack([id = enemies.boss->ID](UICharListSlot&) { ShowBoss(id); });
		}
		slot.UpdateSlot_StageMonster(static_cast<int>(i), *enemies.monsters[i]);
		// Captures the row's pointer and not the local enemies, which is gone by the time of a
		// tap.
		slot.SetCallBack([this, monster = enemies.monsters[i]](UICharListSlot&) { OnClick_Monster(*monster); });
	});

	const UICharListSlot& first = *kEnemyCharSlotList.front();
	// The figure is the first slot's picture and needs the space of the further slots: three
	// monsters leave room for it, four do not. With no enemies the first slot is inactive and the
	// figure stays hidden.
	const bool hasRoom = enemies.monsters.size() <= kSlotsBesideFigure;
	if (first.Owner().IsActiveSelf() && hasRoom && (first.BossTableData || first.TableData))
		ShowTexture(kEnemyFigureTex, GetUnitFullTexture(first.BossTableData ? first.BossTableData->Icon : first.TableData->Icon));
}

void EnemyTeamPanel::OnClick_Monster(const StageMonsterRow& monster) const
{
	// A boss may also stand among the monsters; it opens the same popup as the single boss slot,
	// by its MonsterID.
	if (monster.IsBoss >= 1)
		return ShowBoss(monster.MonsterID);
	FManager::Instance().ShowUI<UIUnitInfoPopup>(
		[&monster, isTower = _plan->battleType == QUEST_ARENA_TOWER](UIUnitInfoPopup& popup) {
			popup.SetData_Monster(monster);
			popup.SetBattlePowerType(isTower);
		});
}

void EnemyTeamPanel::ShowOpponent(const ArenaMatchUserInfoData& opponent)
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaPvPRow* tier = GetArenaTierOrByScore(info, opponent.UserArenaTierID, opponent.UserArenaScore);
	// A tier that is not found leaves the badge without a sprite name, and the label falls back to
	// the opponent's own tier ID.
	ShowSprite(kEnemyArenaTierSpr, tier ? tier->Icon.View() : "");
	kEnemyArenaTierLabel->SetText(GetArenaTierName(info, tier ? tier->TierID : opponent.UserArenaTierID));
	kEnemyArenaNameLabel->SetText(opponent.UserNickName);
	kEnemyArenaScoreLabel->SetText(ToCount(opponent.UserArenaScore));
	const auto score = static_cast<float>(opponent.UserArenaScore);
	const int loss = GetArenaResultScore(info, false, score);
	kArenaWinPointLabel->SetText(Format("+{0}", GetArenaResultScore(info, true, score)));
	// The loss comes as a positive amount and gets its sign here: 12 shows as -12, while 0 shows
	// without a sign.
	kArenaLosePointLabel->SetText(loss > 0 ? Format("-{0}", loss) : "0");
	kEnemyTeamPowerLabel->SetText(ToCount(opponent.MatchTeamPow));

	// Ban marks go by the tier that belongs to the score alone, which is looked up apart from the
	// tier of the badge above.
	const ArenaPvPRow* scoreTier = GetCurrentArenaTierData(info, opponent.UserArenaScore);
	const bool hasBans = scoreTier && scoreTier->TierID >= info.GameConfig.ArenaBanUnitTierMin;
	const bool hasBonus = GetArenaMatchDispositionFlag(info, opponent.EnemyInfoList) != 0;
	FillRows(kEnemyCharSlotList, opponent.EnemyInfoList.size(), [&](UICharListSlot& slot, size_t i) {
		const ArenaUnitInfoData& unit = opponent.EnemyInfoList[i];
		slot.UpdateSlot_Arena(static_cast<int>(i), unit);
		kEnemyNumObjList[i]->SetActive(true);
		// A unit without table data keeps its slot and number, but gets no popup, colour or ban
		// mark; the colour is read from that data.
		if (!slot.TableData)
			return;
		// Copied into both callbacks, since a rematch may replace the opponent in GameInfo before
		// the tap.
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
		// A stage without clear data counts as zero stars.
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

	// Modes that set no goals above, such as the tower, leave the list empty and hide the whole
	// block.
	kMissionRoot->SetActive(!goals.empty());
	kMissionTitleLabel->SetText(Text(title));
	// Stars are only a count, so the first rows are ticked: StarCnt 2 of three goals marks rows 0
	// and 1, whichever goals were met.
	FillRows(kMissionSlotList, goals.size(),
		[&](UIBattleDetailMissionSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i) < achieved, goals[i]); });
	// This mode shows its chosen challenges in a unit of its own instead of goal rows.
	if (type == QUEST_CHAL_DUN)
		kChallengeUnit->InitUnit(stage->ID, _plan->challenges);
	else
		kChallengeUnit->SetActive(false);
}

void EnemyTeamPanel::OnClick_TowerInfoBtn() { ShowTowerBattleInfo(_plan->Row()->ID); }
