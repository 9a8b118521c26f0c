/*
 * Redraws the main screen's account summary, red dots, locks and arena marks from the current
 * GameInfo. Each Renewal works everything out afresh and keeps no result between calls, so it has
 * to run again whenever the account changes. The dots are set from the rules first, and some of a
 * beginner's are put out afterwards. The research button gathers several screens, and its dot and
 * its lock go by the same list. The arena's marks lean on the rule behind the arena's dot, so the
 * two agree.
 */
#include "game/ui/lobby/main/MainPanels.h"

#include "game/rules/ArtifactPlans.h"
#include "game/rules/Growth.h"
#include "game/rules/Levels.h"
#include "game/rules/Notices.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnLock.h"
#include "game/state/ArenaData.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/lobby/ContentNews.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/shop/UIPassPopup.h"

void MainAccountPanel::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const UserData& user = info.UserData;
	const UserMarkRow* mark = info.GameTable->FindUserMark(user.UserMainCharID);
	kPortraitTex->SetPath(mark ? GetUnitIconTexture(mark->Image) : "");
	kNameLabel->SetText(user.NickName);
	kLevelLabel->SetText(std::to_string(user.Level));
	// At the highest level the gauge is simply full, and Exp is not looked at.
	if (user.Level >= info.GameConfig.AccountMaxLevel)
		return kGaugeUnit->InitGaugeUnit(1, Text("ArtifactsCreate_BtnCntMax"));
	const float gauge = Clamp01(GetAccountLevelExpGauge(info, user.Level, user.Exp));
	kGaugeUnit->InitGaugeUnit(gauge, GetExpPercentText(gauge));
}

static constexpr std::initializer_list<eScreen> kResearchScreens = { eScreen::ForgePopup, eScreen::WeaponForgePopup,
	eScreen::AttributeLevelUpPopup, eScreen::DispositionLevelUpPopup };

/// Whether a spare core would fit an empty place of whoever fights in the story, or one of them can awaken.
static bool CanEquipOrAwakenTheTeam(const GameInfo& info)
{
	// The story's team is found through the deck of a campaign stage. Without such a stage or
	// deck, the answer is no.
	const StageRow* lesson =
		info.GameTable->FindStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_CAMPAIGN; });
	const DeckRef team = lesson ? info.GetDeckData(lesson->DeckID) : nullptr;
	return team && std::ranges::any_of(team->UnitUIDList, [&info](int64_t uid) {
		const UnitRef unit = info.GetUnitData(uid);
		// An id without a unit, as in an empty place, is passed over. One member who qualifies is
		// enough.
		return unit && (FindPartToFill(info, *unit) != eArtifactType::NONE || CanAwaken(info, unit));
	});
}

void MainNotices::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	ClearMarksOfUsedThings();
	// A new unit lights this dot and the inventory's as well.
	kUnitNoticeObj->SetActive(HasNews(info.NewUnitList) || CanEquipOrAwakenTheTeam(info));
	kInventoryNoticeObj->SetActive(HasNews(info.NewCoreList) || HasNews(info.NewUnitList) || HasNews(info.NewItemList));
	kBookNoticeObj->SetActive(IsShowBookNotice(info));
	kBookNewObj->SetActive(HasNews(info.NewBookWeaponList) || HasNews(info.NewBookUnitList));
	kUserInfoNoticeObj->SetActive(HasNews(info.NewBookUserMarkList) || HasNews(info.NewBookUserMarkCharList));
	kShopNoticeObj->SetActive(FindFreeProduct(info) != nullptr);
	kMarketNoticeObj->SetActive(IsShowMarketNotice(info));
	kRecruitNoticeObj->SetActive(IsShowRecruitNotice(info));
	kPortalNoticeObj->SetActive(IsShowPortalNotice(info));
	kArenaNoticeObj->SetActive(IsShowArenaNotice(info));
	kMissionNoticeObj->SetActive(IsShowMissionNotice(info, 0));
	kQuestNoticeObj->SetActive(IsShowQuestNotice(info));
	kBattleNoticeObj->SetActive(IsShowBattleNotice(info));
	kSchoolNoticeObj->SetActive(IsShowSchoolNotice(info));
	const auto isUnvisited = [&info](eScreen screen) { return IsUnvisited(info, EnumName(screen)); };
	constexpr int kBeginner = 10;
	const bool isBeginner = info.UserData.Level < kBeginner;
	// An unvisited screen lights the dot at any level, the other two reasons only from level 10.
	// At level 9 they are not even asked.
	kResearchNoticeObj->SetActive(std::ranges::any_of(kResearchScreens, isUnvisited) ||
		(!isBeginner && (IsShowElementNotice(info) || IsShowRoadNotice(info))));
	const HotTimeNotice hotTime = IsShowHotTimeNotice(info);
	kHotTimeNoticeObj->SetActive(hotTime.isActive);
	kHotTimeClearNoticeObj->SetActive(hotTime.isClaimable);
	kEventNoticeObj->SetActive(IsShowEventNotice(info) != EventNotice());
	kPassNoticeObj->SetActive(IsShowPassNotice(info));
	// Has to follow the lines that set the dots, or they would light the hidden ones again.
	if (isBeginner)
		HideInvitations();

	// Two options joined into one mask, because SetUnit takes them as a single number.
	constexpr int kCoreCampaigns =
		static_cast<int>(eAccountOptionType::AODn_Equip_UnEquipPrice) | static_cast<int>(eAccountOptionType::AODn_Equip_LvUpCost);
	kBattleGuerrillaCampaignUnit->SetStageUnit(-1);
	kInvenGuerrillaCampaignUnit->SetUnit(kCoreCampaigns, -1);
	if (kNewStageEff)
		kNewStageEff->SetActive(info.GameConfig.IsNewCampaign);
}

void MainNotices::HideInvitations()
{
	for (Object* dot : { kBookNoticeObj, kMarketNoticeObj })
		dot->SetActive(false);
	// For a member the dot means a finished department or news of the club, so it stays even for a
	// beginner.
	if (!GameInfo::Instance().UserData.IsJoin())
		kSchoolNoticeObj->SetActive(false);
}

/// Open as soon as one of the screens is.
static bool ShowLock(std::initializer_list<eScreen> screens, Object& open, Object& locked)
{
	const bool isOpen = std::ranges::any_of(
		screens, [](eScreen screen) { return IsCheckContentOpen(GameInfo::Instance(), EnumName(screen), false); });
	open.SetActive(isOpen);
	// The exact opposite of the open object, so that one of the two shows and never both.
	locked.SetActive(!isOpen);
	return isOpen;
}

void MainLocks::Renewal()
{
	using enum eScreen;
	ShowLock({ SchoolPopup }, *kSchoolObj, *kSchoolLockObj);
	ShowLock(kResearchScreens, *kResearchObj, *kResearchLockObj);
	const bool isArenaOpen = ShowLock({ ArenaPopup }, *kArenaObj, *kArenaLockObj);
	const GameInfo& info = GameInfo::Instance();
	const eArenaState state = info.ArenaInfoData->GetArenaState(info);
	// True only if the arena is open and its state is not ARRANGE. That is why the arrange mark
	// need not test for a reward, nor the reward mark for the lock. At most one of the four marks
	// shows: in state NOW with a reward due, it is the reward alone.
	const bool isReward = IsShowArenaNotice(info);
	kArenaFirstStart->SetActive(isArenaOpen && !isReward && state == eArenaState::NONE);
	kArenaIng->SetActive(isArenaOpen && !isReward && state == eArenaState::NOW);
	kArenaArrange->SetActive(isArenaOpen && state == eArenaState::ARRANGE);
	kArenaReward->SetActive(isReward);
}
