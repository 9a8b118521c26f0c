/*
 * Runs the school's raid page and the page that closes one season and opens the next. The raid
 * page first requests the state of the raid, then shows the boss, the school's common damage as a
 * level, and the ranking or the rewards, depending on _tabType. If a reward is waiting, it opens
 * the season page on top, which shows the result of the last season and then, if the boss is new
 * to the player, presents him. The end of the season is remembered when the raid page opens, so
 * that the start button notices if another season has begun since.
 */
#include "game/ui/school/raid/RaidPopups.h"

#include "engine/core/Settings.h"
#include "game/base/FSaveData.h"
#include "game/base/Formats.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/BattleOptions.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnitSkills.h"
#include "game/screens/Screen.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/ReadyButton.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/team/UIBattleDetailPopup.h"

// Goes from the raid's stage to a monster placed in it, and from that monster to its boss row. The
// result is null if either step finds nothing, and the callers then leave out what concerns the
// boss.
static const BossRow* FindRaidBoss(const GameInfo& info)
{
	const StageMonsterRow* monster = info.GameTable->FindStageMonster(
		[&info](const StageMonsterRow& row) { return row.StageID == info.ServerData.SchoolRaidStageTableID; });
	return monster ? info.GameTable->FindBoss(monster->MonsterID) : nullptr;
}

static int RaidLevelOf(int damage)
{
	const int perLevel = GameInfo::Instance().GameConfig.SchoolRaidRewardMaxEXP;
	// Rounds down: with 1000 points for each level, 2500 damage is level 2. A config value of zero
	// or less gives level 0 instead of a division by zero.
	return perLevel > 0 ? damage / perLevel : 0;
}

static void ShowRankObject(const std::vector<Object*>& objects, int index)
{
	for (size_t i = 0; i < objects.size(); i++)
		objects[i]->SetActive(i == std::min(static_cast<size_t>(index), objects.size() - 1));
}

static void ShowReward(UIItemListSlot& slot, const SchoolRaidRwdRow& row)
{
	slot.UpdateSlot_RewardBox(
		row.SchoolRwdType, row.SchoolRwdIdx, row.SchoolRwdVal, static_cast<int>(row.SchoolRwdRarity), row.SchoolRwdIcon);
}

void UIRaidDamageRankListSlot::UpdateSlot(int index, const SchoolRaidUserData& record)
{
	const SchoolMemberData* member = GameInfo::Instance().SchoolData->FindMember(record.UserUID);
	// The name and picture come from the member's current data. Somebody who has left the school
	// still appears, as the ranking recorded them. The damage is taken from the ranking in both
	// cases.
	const SchoolRaidUserData shown = member ? SchoolRaidUserData(*member) : record;
	ShowRankObject(kRankObjArr, index);
	kDamageRankLabel->SetText(ToCount(index + 1));
	kDmgLabel->SetText(Text("School_ContriPointCnt", ToCount(record.RaidDmg)));
	kUserIconSlot->UpdateSlot(index + 1, shown.UserMainCharID, shown.UserMarkID);
	kNameLabel->SetText(ToPrintable(shown.UserName));
}

void UISchoolRaidRewardListSlot::UpdateSlot(const SchoolRaidRwdRow& row, int nowRank)
{
	kLevelLabel->SetText(std::to_string(RaidLevelOf(row.SchoolReqScore)));
	ShowReward(*kRewardSlot, row);
	// A nowRank of -1 means that no reward has been reached yet.
	kSelectMark->SetActive(row.RwdRank == nowRank);
}

// The raid ------------------------------------------------------------------------------------------------------------

void UISchoolRaidInfoPopup::OnAwake()
{
	kSelectTab->EventCallBack = [this](int index, SelectEvent cause) {
		return OnCallBack_MainTab(static_cast<eTabType>(index), cause);
	};
	kBossSkillFList->Connect([this] { return _bossSkills.size(); },
		[this](UISkillSlot& slot, int index) { slot.UpdateSlot(_bossSkills[static_cast<size_t>(index)]); });
	kWeakDebuffFList->Connect([this] { return _bossWeaknesses.size(); },
		[this](UIBuffUnit& icon, int index) { icon.UpdateSlot(_bossWeaknesses[static_cast<size_t>(index)]); });
	kRankingFList->Connect([this] { return _raidRankingList.size(); },
		[this](
			UIRaidDamageRankListSlot& row, int index) { row.UpdateSlot(index, _raidRankingList[static_cast<size_t>(index)]); });
	kRewardFList->Connect([this] { return _rewardList.size(); },
		[this](UISchoolRaidRewardListSlot& row, int index) {
			row.UpdateSlot(*_rewardList[static_cast<size_t>(index)], _nowRewardRank);
		});
	// Takes every row of the table, as pointers, and turns the order round so that the table's
	// last row is on top. Once is enough: the rows don't change with the damage, only the mark
	// does.
	_rewardList = GameInfo::Instance().GameTable->FindAllSchoolRaidRwd([](const SchoolRaidRwdRow&) { return true; });
	std::ranges::reverse(_rewardList);
}

Task UISchoolRaidInfoPopup::WaitShowCheck()
{
	// Must stay before the request, because InitComponent opens the season page if it finds
	// anything in this list.
	GameInfo::Notes().RewardList.clear(); // what a battle left there would pass for the reward of a season
	const Reply reply = co_await Send_ReqSchoolRaidInfo(true);
	if (!reply)
		Manager().HideUI(*this, false);
}

void UISchoolRaidInfoPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// Kept for OnClick_StartBtn, which compares it with the end time known at the moment of the
	// tap.
	_seasonEnd = info.ServerData.SchoolRaidEndTime;
	kSelectTab->SetTab(static_cast<int>(eTabType::Rank), SelectEvent::Enable);
	// Without a boss _stage stays null, which ReEnable and OnDeactivated both test before they
	// touch the model.
	if (const BossRow* boss = FindRaidBoss(info))
	{
		_stage = &LobbyUnitManager::Instance();
		_stage->Init(*kLobbyUnit);
		_stage->InitBossUnit(*kLobbyUnit, *boss);
	}
	if (!info.RewardList.empty())
		Manager().ShowUI(eScreen::SchoolRaidNewSeasonPopup);
}

void UISchoolRaidInfoPopup::ReEnable()
{
	FComponent::ReEnable();
	if (_stage)
		_stage->ReEnableUnit(*kLobbyUnit);
}

/// Not in CloseUI: a notice may close the screen without it. Under another page the model stays.
void UISchoolRaidInfoPopup::OnDeactivated()
{
	const FManager* manager = FManager::Find();
	// If this page is merely covered, it still counts as active and the model is kept.
	// std::exchange clears _stage first, so a second deactivation can't destroy the model again.
	if (_stage && manager && !manager->IsActiveUI<UISchoolRaidInfoPopup>())
		std::exchange(_stage, nullptr)->DestroyUnit(*kLobbyUnit);
}

void UISchoolRaidInfoPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	if (const BossRow* boss = FindRaidBoss(info))
		SetBossInfo(*boss);
	const int damage = info.SchoolData->RaidNowTotalDmg, perLevel = info.GameConfig.SchoolRaidRewardMaxEXP;
	kNowLevelLabel->SetText(ToCount(RaidLevelOf(damage)));
	kNextLevelLabel->SetText(ToCount(RaidLevelOf(damage) + 1));
	// The gauge shows the part of the current level: 2500 damage at 1000 for each level leaves
	// 500, which fills half of it.
	kTotalDamgeGauge->InitGaugeUnit(perLevel > 0 ? static_cast<float>(damage % perLevel) / static_cast<float>(perLevel) : 0);
	kTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, info.ServerData.SchoolRaidEndTime, true));
	ShowReady(*kStartBtn, IsCheckTicket(info, eTICKETTYPE::SCHOOL_RAID, 1, false));
	ShowLists(); // other members fight, too
	kRankingRoot->SetActive(_tabType == eTabType::Rank);
	kRewardRoot->SetActive(_tabType == eTabType::Reward);
	// Concerns the ranking alone; the reward tab doesn't use this notice.
	kEmptyObj->SetActive(_tabType == eTabType::Rank && _raidRankingList.empty());
}

void UISchoolRaidInfoPopup::ShowLists()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolRaidRwdRow* reached = GetRaidRewardData(info, static_cast<float>(info.SchoolData->RaidNowTotalDmg));
	// The row handler reads _nowRewardRank while it draws, so it must be set before the reward
	// list is refreshed below.
	_nowRewardRank = reached ? reached->RwdRank : -1;
	_raidRankingList = info.SchoolData->RankingList;
	Refresh(*kRankingFList);
	Refresh(*kRewardFList);
	// Jumps to the reached reward on a fresh start only, so that a renewal doesn't pull the list
	// away from the player.
	if (IsFromStart())
		kRewardFList->SpringSetFocus(static_cast<int>(std::ranges::find(_rewardList, reached) - _rewardList.begin()), 0, true);
}

void UISchoolRaidInfoPopup::SetBossInfo(const BossRow& boss)
{
	const GameInfo& info = GameInfo::Instance();
	if (const StageRow* stage = info.GameTable->FindStage(info.ServerData.SchoolRaidStageTableID))
		ShowTexture(kBGTex, GetStageBGTexture(*stage));
	kBossName->SetText(Text(boss.Name));
	kBossDesc->SetText(Text(boss.Desc));
	kBossPower->SetText(Text("Tower_BossHP_Incalculable")); // the whole club wears him down
	kBossAttributeLabel->SetText(Text(EnumName(boss.AttributeType)));
	kBossAttributeSpr->SetSprite(GetUnitAttributeTypeSprName2(static_cast<int>(boss.AttributeType)));
	kBossDispositionLabel->SetText(Text(EnumName(boss.Disposition)));
	kBossDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(boss.Disposition)));

	const auto rewards = info.GameTable->FindAllRandom(info.GameConfig.SchoolRaidUserRwd);
	FillRows(kBaseReward, rewards.size(),
		[&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot_RandomTable(static_cast<int>(i), *rewards[i]); });
	kFullRewardLabel->SetText(Text("School_Raid_ByDamage", ToCount(GetFullRaidDamage(info))));
	_bossSkills = GetBossSkillList(info, boss, 1);
	Refresh(*kBossSkillFList);
	// The icons read _bossWeaknesses by index, so the vector is replaced before its list is
	// refreshed. A boss without weaknesses hides the whole block.
	_bossWeaknesses = GetBossWeakDebuffList(boss);
	kWeakDebuffObj->SetActive(!_bossWeaknesses.empty());
	Refresh(*kWeakDebuffFList);
}

bool UISchoolRaidInfoPopup::OnCallBack_MainTab(eTabType tab, SelectEvent cause)
{
	// Enable passes even for the tab that is already set, since InitComponent relies on it to fill
	// the page. Other causes are turned down for the current tab, and a tap also during the
	// animation.
	if (cause != SelectEvent::Enable && (tab == _tabType || (cause == SelectEvent::Click && IsPlayAnimtion())))
		return false;
	_tabType = tab;
	// Safe from endless calls because Renewal reads _tabType but doesn't set the tab.
	Renewal();
	if (cause == SelectEvent::Click)
		PlayAnimtion("TAP_SchoolRaidInfoPopup");
	return true;
}

static void ShowBattleDetailPopup()
{
	OpenPreparation([](UIBattleDetailPopup& page) { page.SetStageData(GameInfo::Instance().ServerData.SchoolRaidStageTableID); });
}

void UISchoolRaidInfoPopup::OnClick_StartBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const DateTime now = GetCurrentServerTime(info), end = info.ServerData.SchoolRaidEndTime;
	// Either the season is over, or another one has replaced it while the page was open. Both send
	// the player back to the map, from where the page can be opened with fresh data.
	if (end < now || end != _seasonEnd) // the next season begins where the last one's reward is taken
		ShowMessage(Text("NoticeTitle"), Text("School_BattleTimeOverDesc"), ReturnToSchoolMap);
	else if (!IsCheckTicket(info, eTICKETTYPE::SCHOOL_RAID, 1, true))
		return;
	else if (end.AddMinutes(-info.GameConfig.SchoolRaidEndWarningMinute) < now)
		AskConfirm(Text("NoticeTitle"), Text("School_BattleLimitTimeDesc"), ShowBattleDetailPopup);
	else
		ShowBattleDetailPopup();
}

// A new season --------------------------------------------------------------------------------------------------------

void UISchoolRaidNewSeasonPopup::ShowPage(bool isNewSeason)
{
	// The two pages share one popup, and exactly one of them is visible after this.
	kPreviousSeasonRoot->SetActive(!isNewSeason);
	kStartSeasonRoot->SetActive(isNewSeason);
}

void UISchoolRaidNewSeasonPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// The result is that of the finished season, while the boss further down belongs to the stage
	// that is set now.
	const int damage = info.SchoolData->RaidPrevTotalDmg;
	const SchoolRaidRwdRow* reward = GetRaidRewardData(info, static_cast<float>(damage));
	kRewardSlot->SetActive(reward != nullptr);
	if (reward)
		ShowReward(*kRewardSlot, *reward);
	kScoreLabel->SetText(ToCount(damage));
	kLevelLabel->SetText(ToCount(RaidLevelOf(damage)));

	const BossRow* boss = FindRaidBoss(info);
	// The score and the reward are already in place here, so a missing boss costs only his own
	// part of the page.
	if (!boss)
		return;
	ShowTexture(kBossTex, GetUnitFullTexture(boss->Icon));
	kBossName->SetText(Text(boss->Name));
	kAttributeLabel->SetText(Text(EnumName(boss->AttributeType)));
	kAttributeSpr->SetSprite(GetUnitAttributeTypeSprName(static_cast<int>(boss->AttributeType)));
	kDispositionLabel->SetText(Text(EnumName(boss->Disposition)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName(static_cast<int>(boss->Disposition)));
}

/// Whether another boss has been shown last. From now on it is this one. A guest for a day isn't announced: the raid's page says
/// enough of him.
static bool IsNewBoss(const GameInfo& info)
{
	// Returns before anything is stored, so a boss who is passed over for this reason can still be
	// announced later.
	if (info.ServerData.SchoolRaidEndTime - GetCurrentServerTime(info) <= TimeSpan::FromDays(1))
		return false;
	Settings& store = info.Settings.Store();
	// The key contains the player's ID, so two accounts on one device don't hide a boss from each
	// other. What is stored is the stage, so the same boss on another stage counts as new.
	const std::string key = Format("SeenRaidBoss.{0}", info.UserData.UUID),
					  boss = std::to_string(info.ServerData.SchoolRaidStageTableID);
	const bool isNew = store.GetText(key) != boss;
	// Written on each call that gets here, which makes a second call for the same stage return
	// false. Ask once and keep the answer.
	store.SetText(key, boss);
	return isNew;
}

void UISchoolRaidNewSeasonPopup::Onclick_GetReward()
{
	// What follows the reward, either at once or when the reward popup calls back. By then this
	// page may be gone, hence the Ref. It closes through FComponent, because the CloseUI of this
	// class closes only under a condition.
	const auto goOn = [self = Ref(this)] {
		if (self)
			IsNewBoss(GameInfo::Instance()) ? self->SetStartSeasonAnimation() : self->FComponent::CloseUI();
	};
	const GameInfo& info = GameInfo::Instance();
	const SchoolRaidRwdRow* promised = GetRaidRewardData(info, static_cast<float>(info.SchoolData->RaidPrevTotalDmg));
	// True if the list holds just the reward that this page has shown. Anything else, such as a
	// different amount, gets a popup of its own, so that the player sees what really came. With an
	// empty list there is nothing to show, and the page goes straight on.
	const bool isPromised =
		promised && IsOnly(info.RewardList, promised->SchoolRwdType, promised->SchoolRwdIdx, promised->SchoolRwdVal);
	if (!info.RewardList.empty() && !isPromised)
		return static_cast<void>(Manager().ShowUI<UIRewardGetPopup>([goOn](UIRewardGetPopup& popup) {
			popup.SetData("GetReward_Desc");
			popup.SetCallBack(goOn);
		}));
	GameInfo::Notes().RewardList.clear(); // this page has just shown it
	goOn();
}

void UISchoolRaidNewSeasonPopup::SetStartSeasonAnimation()
{
	ShowPage(true);
	PlayAnimtion("TAP_ArenaNewSeasonPopup");
}

void UISchoolRaidNewSeasonPopup::OnClick_StartSeasonBtn()
{
	// A tap while the new boss is still being presented does nothing.
	if (!IsPlayAnimtion())
		CloseUI();
}

void UISchoolRaidNewSeasonPopup::CloseUI()
{
	// A request to close is ignored unless IsBackButton agrees. The way through goOn doesn't pass
	// here.
	if (IsBackButton())
		FComponent::CloseUI();
}
