/*
 * Works out from the account and the server's clock what the main screen shows and says: which
 * event runs, which dots are lit, how a pupil reacts to a touch and which lines he has. The
 * red-dot functions look for one sufficient reason and stop there. TellOfClub and TakeNewYearLine
 * also use up what they report: they change a stored mark, so that a repeated call stays silent.
 * Whoever takes a New Year line must therefore have it spoken.
 */
#include "game/ui/lobby/main/MainRules.h"

#include "engine/core/Settings.h"
#include "game/base/Formats.h"
#include "game/rules/Arena.h"
#include "game/rules/Flags.h"
#include "game/rules/Goods.h"
#include "game/rules/LobbyPlaces.h"
#include "game/rules/Notices.h"
#include "game/rules/Portal.h"
#include "game/rules/School.h"
#include "game/rules/Store.h"
#include "game/rules/UnLock.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/ClubAcceptance.h"
#include "game/state/ItemData.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/shop/Products.h"

std::shared_ptr<const EventData> FindRunningEvent(const GameInfo& info)
{
	// The first match in the list's order wins. An event must end later than now, have its table
	// row and lie within that row's time range. The row is tested before its CkTimeID is read.
	for (const auto& event : info.EventList)
		if (event->EndTime > GetCurrentServerTime(info) && event->TableData &&
			IsServerTimeInRange(info, event->TableData->CkTimeID))
			return event;
	return nullptr;
}

void ShowRunningEvent(const GameInfo& info)
{
	// Looked up again at the tap, because the event may have ended since its button was shown.
	if (const auto event = FindRunningEvent(info))
		FManager::Instance().ShowUI<UIEventPopup>(
			[event](UIEventPopup& hub) { hub.SetData(event, UIEventPopup::eTabType::Gacha); });
	else
		ShowTimeOutMessage(info);
}

void TellOfClub(const GameInfo& info)
{
	const std::string& club = info.SchoolData->SchoolName;
	// Without a name the acceptance stays untold, so a later call can still announce it. The main
	// screen's timer calls this about once a second.
	if (!IsClubAcceptanceUntold(info) || club.empty()) // a server names it when the lobby next asks
		return;
	// Forgotten before the message opens, or the timer's next call would open it again.
	ForgetClubAcceptance(info);
	ShowMessage(Text("NoticeTitle"), Text("School_JoinApproved_Lobby_Desc", ToArgument(club)));
}

// Cuts off after two decimals instead of rounding: 0.12345 becomes 1234 and then 12.34. A gauge of
// 0.99999 gives 99.99, not a full 100 before the level is reached.
std::string GetExpPercentText(float gauge) { return ToPercent(static_cast<float>(TruncateToInt(gauge * 100 * 100)) / 100); }

bool IsReviewDue(const GameInfo& info)
{
	// ReviewEnable is the number of a bit in AccountRwdFlag, not a mask.
	return !IsOnBitIdx(static_cast<uint32_t>(info.UserData.AccountRwdFlag), static_cast<int>(eAccountRwdFlag::ReviewEnable)) &&
		info.StageClearList.Look(info.GameConfig.AccountRwdReviewStageID);
}

eAnimation GetTouchReaction(const GameInfo& info, int unitId, eAnimation idle)
{
	const cLobbyUnitTouchInfo* own = info.LobbyUnitTouchInfo.FindUnit(unitId);
	// A unit's own list replaces the common one as a whole. Gaps in it are not filled from there.
	const std::vector<eAnimation>& reactions = own ? own->TouchAniList : info.BattleConfig.LobbyTouchAniList;
	const auto index = static_cast<size_t>(std::ranges::find(kLobbyIdles, idle) - kLobbyIdles.begin());
	// Reactions stand in the same order as kLobbyIdles. An idle that is not among them gets the
	// index kLobbyIdles.size() and falls back to TurnStart, and so does the third idle if the list
	// has only two reactions.
	return index < std::min(reactions.size(), kLobbyIdles.size()) ? reactions[index] : eAnimation::TurnStart;
}

static bool HasText(const std::string& key) { return !FLocalizeString::Instance().GetText_Label(key).empty(); }

std::vector<std::string> GetTopicalLines(const GameInfo& info, int unitId)
{
	const int hour = GetCurrentServerTime(info).Hour();
	const BattleResultData& lesson = info.BattleResultData;
	std::vector<std::string> lines;
	// At most two keys come back, the hour's before the lesson's. By the server's clock, 22 to 4
	// is Night and 5 to 9 is Morning. A topic without a text for this pupil is left out.
	for (const std::string_view topic : { hour < 5 || hour >= 22 ? "Night"
				 : hour < 10                                     ? "Morning"
																 : "",
			 lesson.StageID == 0      ? ""
				 : lesson.bStageClear ? "Won"
									  : "Lost" })
		if (std::string key = Format("lobby_{0}_{1}", topic, unitId); HasText(key))
			lines.push_back(std::move(key));
	return lines;
}

std::string TakeNewYearLine(const GameInfo& info, int unitId)
{
	const DateTime now = GetCurrentServerTime(info);
	std::string line = Format("lobby_NewYear_{0}", unitId);
	const std::string year = std::to_string(now.Year()), key = Format("NewYearWish.{0}.{1}", info.UserData.UUID, unitId);
	Settings& store = info.Settings.Store();
	// Holds from January 1 to 3. A pupil without such a line returns here before anything is
	// stored. The year is kept for each account and pupil, so a stored 2030 silences him for that
	// year and not in 2031.
	if (now.Month() != 1 || now.Day() > 3 || !HasText(line) || store.GetText(key) == year)
		return {};
	store.SetText(key, year);
	return line;
}

// Red dots -----------------------------------------------------------------------------------------------------------

bool IsShowBookNotice(const GameInfo& info)
{
	const auto isMaxLvDue = [&info](const auto& unit) { return unit->State(info) == UnitMaxLvData::CanGetReward; };
	// A relation without a table row, or whose book entry is not enabled, lights no dot even if
	// its reward could be taken.
	const auto isRelationDue = [&info](const auto& relation) {
		return relation->TableData && info.IsEnableBookIndex(relation->TableData->Order) && relation->IsCanGetReward();
	};
	return std::ranges::any_of(info.UnitMaxLvList, isMaxLvDue) || std::ranges::any_of(info.RelationList, isRelationDue);
}

const StoreRow* FindFreeProduct(const GameInfo& info)
{
	const auto free = GetEnableStoreTableList(info, info.GameTable->FindAllStore([](const StoreRow& row) {
		return row.StoreMainType == eStoreMainType{} && row.PurchaseValue == 0;
	}));
	// Being free and on offer is not enough: what the player has already used up is skipped, and
	// the first one left is returned.
	const auto left = std::ranges::find_if(free, [&info](const StoreRow* row) { return !IsSoldOut(info, *row); });
	return left == free.end() ? nullptr : *left;
}

bool IsShowPortalNotice(const GameInfo& info)
{
	return std::ranges::any_of(info.GameTable->PortalSummons, [&info](const PortalSummonRow& portal) {
		// Both must hold for the same gate, so a reward at a gate outside its time range lights
		// nothing.
		return IsServerTimeInRange(info, portal.CkTimeID) && IsPityRewardDue(info, portal);
	});
}

bool IsShowRecruitNotice(const GameInfo& info)
{
	return std::ranges::any_of(
		info.UnitPieceList, [&info](const auto& piece) { return piece->Count >= info.GameConfig.PortalFragmentReqCnt; });
}

bool IsShowArenaNotice(const GameInfo& info)
{
	const ArenaInfoData& arena = *info.ArenaInfoData;
	const eArenaState state = arena.GetArenaState(info);
	const auto isPaid = [&info](const ArenaBattleLogInfoData& record) { return !MayAskForRematch(info, record); };
	// ARRANGE rules out the dot whatever the log holds. MainLocks relies on this to keep its
	// arrange and reward marks apart.
	return IsCheckContentOpen(info, EnumName(eScreen::ArenaPopup), false) && state != eArenaState::ARRANGE &&
		(state == eArenaState::REWARD || std::ranges::any_of(arena.ArenaLogDataList, isPaid));
}

bool IsShowBattleNotice(const GameInfo& info)
{
	return IsShowCampaignNotice(info, 0) || IsShowDungeonNotice(info, 0) || IsShowDispositionNotice(info) ||
		IsShowTacticsAnalysisNotice(info) || IsShowTowerNotice(info);
}

bool IsShowSchoolNotice(const GameInfo& info)
{
	const auto isComplete = [&info](
								const auto& slot) { return GetDepartmentState(info, slot.get()) == eDepartmentState::Complete; };
	// Lit for anyone without a club once the school is open, until he joins. MainNotices takes
	// this away from beginners again.
	if (!info.UserData.IsJoin() && IsCheckContentOpen(info, EnumName(eScreen::SchoolPopup), false))
		return true; // others would like to play with him
	return std::ranges::any_of(info.DepartmentSlotList, isComplete) || IsShowClubNotice(info);
}
