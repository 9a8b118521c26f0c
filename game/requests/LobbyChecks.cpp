/*
 * Compares the account with the tables and the server time, and asks the server for whatever is
 * missing or out of date. The post-login sync runs first: it loads the account part by part and
 * sets flags that the school and server-mail checks use up later. The other checks are coroutines
 * that read GameInfo, collect the ids that need work, and wait for one request. The answers change
 * GameInfo through their handlers, so a check must look at it again after each wait.
 */
#include "game/requests/LobbyChecks.h"

#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/base/Utility.h"
#include "game/ports/ScreenPort.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/MailRequests.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/StoreRequests.h"
#include "game/requests/UserRequests.h"
#include "game/rules/Names.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/Store.h"
#include "game/rules/TakeAll.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"

// Takes the request by value, so that it lives in the coroutine's frame for as long as the wait
// lasts.
static TaskOf<bool> Succeeds(Request request)
{
	const Reply reply = co_await request;
	co_return static_cast<bool>(reply);
}

// A group counts as held as soon as either list knows it.
static bool HoldsAchieveGroup(const GameInfo& info, int groupId)
{
	return info.AchieveStepList.Look(groupId) || info.AchieveGroupInfoList.Look(groupId);
}

/// The groups of passes and events come with these.
static std::vector<int> MissingAchieveGroups(const GameInfo& info)
{
	std::vector<int> groups;
	// Many rows share a group, so AddUnique keeps each id once. For a new user the lists are not
	// consulted and every group that passes the type test is asked for.
	for (const AchieveRow& row : info.GameTable->Achieves)
		if (row.MainType != eAchieveType::Pass && row.MainType != eAchieveType::Event &&
			(info.IsNewUser || !HoldsAchieveGroup(info, row.GroupID)))
			AddUnique(groups, row.GroupID);
	return groups;
}

// The steps run one after another, and the login is tested again before each of them because any
// wait may end with the account gone. IsNewUser must stay set until the missing groups have been
// chosen.
Task CheckRecvNotiUserLoginChangeData()
{
	GameInfo& info = GameInfo::Mutable();
	if (info.IsNewUser)
		info.Settings.ChangeAccount();

	// A failure may have gone back to the title and dropped the account. Any other only leaves that part out.
	if (const std::vector<int> groups = MissingAchieveGroups(info); !groups.empty())
		co_await Send_ReqGetAchieveInfo(groups);
	if (info.IsLoggedIn())
		co_await Send_ReqGetStageInfo();
	if (info.IsLoggedIn() && info.ArenaInfoData->GetArenaState(info) != eArenaState::ARRANGE)
		co_await Send_ReqGetArenaUserInfo();
	if (info.IsLoggedIn())
		co_await Send_ReqGetPityUnitList();
	// Without this mark SchoolInfoCheck would return at once and the school would not be read.
	info.IsRefreshSchoolData = true;
	co_await SchoolInfoCheck();
	// Reading the school may have ended the login too. Then the flags below stay as they are and
	// the title is not left.
	if (!info.IsLoggedIn())
		co_return;

	// ServerTableChangeCheck uses this up, which gives one request for server mails after each
	// completed sync.
	info.IsServerTableChange = true;
	info.IsNewUser = false;
	if (Application::Instance().SceneType == eSceneType::Title)
		Screens().OnPost_LoginSuccess();
}

static TaskOf<bool> ReadSchool(const GameInfo& info)
{
	constexpr float kPause = 0.3f; // spaces out the three large answers
	// Each request is sent only after the one before it has ended well. The first failure ends the
	// whole read.
	for (Request (*const send)(bool) :
		std::array{ Send_ReqGetSchoolClubInfo, Send_ReqGetSchoolClubMemberInfo, Send_ReqSchoolAchiveInfo })
	{
		const bool isRead = co_await Succeeds(send(false));
		if (!isRead)
			co_return false;
		co_await Seconds(kPause);
		// Membership can end during the wait or through the answer itself, and the remaining
		// requests make sense only for a member.
		if (!info.UserData.IsJoin())
			co_return false;
	}
	const bool hasOptions = co_await Succeeds(Send_ReqGetSchoolClubActOptInfo(false));
	if (!hasOptions)
		co_return false;
	co_return co_await Succeeds(Send_ReqGetSchoolChatInfos());
}

Task SchoolInfoCheck()
{
	// The flag is cleared before the wait, so a second call during the read returns instead of
	// reading twice. A failed read sets it again. Because the membership test comes first, a
	// player without a school keeps the flag until joining one.
	GameInfo& info = GameInfo::Mutable();
	if (!info.UserData.IsJoin() || !std::exchange(info.IsRefreshSchoolData, false))
		co_return;
	const bool isRead = co_await ReadSchool(info);
	if (!isRead)
		info.IsRefreshSchoolData = true;
}

static int UsableMark(const GameInfo& info, int markId, eREWARDTYPE group)
{
	const UserMarkRow* mark = info.GameTable->FindUserMark(markId);
	// An id that is missing from the table is treated like a locked one: both fall back to the
	// mark that GetUserMarkID gives for the group.
	return mark && IsCheckUnLock(info, mark->UnLockType, mark->UnLockValue) ? markId : GetUserMarkID(info, group, 0);
}

TaskOf<bool> UserMarkCheck()
{
	const GameInfo& info = GameInfo::Instance();
	const int portrait = UsableMark(info, info.UserData.UserMainCharID, eREWARDTYPE::UNIT);
	const int frame = UsableMark(info, info.UserData.UserMarkID, eREWARDTYPE::USERMARK);
	if (portrait == info.UserData.UserMainCharID && frame == info.UserData.UserMarkID)
		co_return false;
	// Both ids travel together, so the one that was fine is sent again unchanged.
	co_await Send_ReqUserSetMark(portrait, frame);
	co_return true;
}

TaskOf<bool> PassCheck()
{
	const GameInfo& info = GameInfo::Instance();
	const auto running = info.GameTable->FindAllPass(
		[&info](const PassRow& row) { return CheckTime(info, TimeParse_Min(row.StartTime), TimeParse_Min(row.EndTime)); });
	// A pass is stale if the account has no record of it or its recorded season is over. A season
	// that ends exactly now is not stale yet, while EventCheck already counts an event that ends
	// now.
	std::vector<int> stale;
	for (const PassRow* row : running)
		if (const PassData* pass = info.PassList.Look(row->PassID); !pass || pass->SeasonEndTime < GetCurrentServerTime(info))
			stale.push_back(row->PassID);
	if (!stale.empty())
		co_await Send_ReqPassReset(stale);
	// The result tells whether a pass runs, not whether a reset was needed or succeeded.
	co_return !running.empty();
}

TaskOf<bool> LoginBonusCheck()
{
	constexpr double kMargin = 2; // seconds, so that the server's day has begun as well
	const GameInfo& info = GameInfo::Instance();
	// If GetTomorrowTime gives 00:00:00, a check at 00:00:01 still returns false and one at
	// 00:00:02 sends the request.
	if (GetCurrentServerTime(info) < GetTomorrowTime(info.UserData.LoginBonusRecentDate).AddSeconds(kMargin))
		co_return false;
	co_return co_await Succeeds(Send_ReqReflashLoginBonus());
}

TaskOf<bool> EventCheck()
{
	const GameInfo& info = GameInfo::Instance();
	const auto running =
		info.GameTable->FindAllEventSet([&info](const EventSetRow& row) { return IsServerTimeInRange(info, row.CkTimeID); });
	// An event needs a reset if the account has no record of it or the recorded end has been
	// reached, although the table says that it runs now.
	std::vector<int> stale;
	for (const EventSetRow* row : running)
		if (const EventData* event = info.EventList.Look(row->EventID); !event || event->EndTime <= GetCurrentServerTime(info))
			stale.push_back(row->EventID);
	if (!stale.empty())
		co_await Send_ReqEventReset(stale);
	co_return !running.empty();
}

static bool AreGiftsWithheld(const GameInfo& info)
{
	// One limit that still lies ahead is enough to hold back every gift.
	return std::ranges::any_of(
		info.GuerrilaLimitList, [&info](const DateTime& until) { return until > GetCurrentServerTime(info); });
}

static bool IsDue(const GameInfo& info, const GuerrillaMailRow& gift)
{
	// A gift is due once per account, since GllaMails keeps the ids already delivered. A
	// RewardCkDate other than "0" admits only accounts made before that date. A platform up to
	// _NONE_ means no restriction.
	return std::ranges::count(info.UserData.GllaMails, gift.ID) == 0 && IsServerTimeInRange(info, gift.CkTimeID) &&
		(gift.RewardCkDate == "0" || ParseTableTime(gift.RewardCkDate, true) > info.UserData.MakeTime) &&
		(gift.CkPlatform <= ePlatformKind::_NONE_ || gift.CkPlatform == ePlatformKind::ANDROID);
}

TaskOf<bool> GuerrillaMailCheck()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<int> due;
	for (const GuerrillaMailRow& gift : info.GameTable->GuerrillaMails)
		if (IsDue(info, gift))
			due.push_back(gift.ID);
	if (due.empty() || AreGiftsWithheld(info))
		co_return false;
	co_return co_await Succeeds(Send_ReqGuerrillaMailReflash(due));
}

TaskOf<bool> ServerTableChangeCheck()
{
	GameInfo& info = GameInfo::Mutable();
	// The flag is taken before the limits are looked at, so a call while gifts are withheld uses
	// it up as well.
	if (!std::exchange(info.IsServerTableChange, false) || AreGiftsWithheld(info))
		co_return false;
	co_await Send_ReqSvrRwdMailReflash();
	co_return true;
}

TaskOf<bool> ServerHotTimeMissionCheck()
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<int> groups;
	// Only missions enabled at this moment count, and those whose group is already held are passed
	// over, so a loaded group is not asked for again.
	for (const HotTimeData& mission : info.ServerData.HotTimeList)
		if (mission.IsEnable(GetCurrentServerTime(info)) && !HoldsAchieveGroup(info, mission.GroupID))
			AddUnique(groups, mission.GroupID);
	if (groups.empty())
		co_return false;
	co_return co_await Succeeds(Send_ReqGetAchieveInfo(groups));
}

/// The server may go on counting them, and a single one would stop "take all" for good.
static void ForgetExpiredMails(GameInfo& info)
{
	// The total drops by as many mails as were removed, but not below zero: with 30 held, 4 of
	// them expired and a total of 50, it becomes 46.
	const size_t held = info.MailList.size();
	info.MailList.RemoveAll([&info](const MailData& mail) { return IsExpired(info, mail); });
	info.MailMaxCount = std::max(0, info.MailMaxCount - static_cast<int>(held - info.MailList.size()));
}

TaskOf<bool> MailCheck()
{
	GameInfo& info = GameInfo::Mutable();
	if (info.NetFlag)
		ForgetExpiredMails(info);
	// Counted after the expired mails are gone, so that their places are free for the next page.
	const int held = static_cast<int>(info.MailList.size());
	// With a page limit of 100 and 92 mails held there is room for 8. With a limit of 400 and 10
	// held, the 390 are cut to 255. A mailbox over the limit gives 0.
	const int room = std::clamp(info.GameConfig.PageMaxMailCnt - held, 0, 255); // travels as one byte
	// Offline it costs nothing to ask, and the clock may have moved on.
	const bool isForced = std::exchange(info.IsMailForceRefresh, false) || !info.NetFlag;
	// Unless forced, nothing is asked when the list is full or already holds as many mails as the
	// server has counted.
	if (!isForced && (room < 1 || info.MailMaxCount <= held))
		co_return false;
	co_await Send_ReqGetMailList(room, isForced);
	co_return true;
}

TaskOf<bool> SurprisePackageCheck()
{
	const GameInfo& info = GameInfo::Instance();
	const UserData& user = info.UserData;
	// Both times must have passed before a number is drawn at all. With a rate of 2500, the draws
	// from 0 to 2500 go on and those from 2501 to 10000 end here.
	if (GetCurrentServerTime(info) <= std::max(user.SuddenPackageBuyEndTime, user.SuddenPackageNextTime) ||
		info.GameConfig.StoreSuddenRate < info.Random.IntInclusive(0, 10000))
		co_return false;
	// Leaves out the package offered last, so that the same one does not come twice in a row.
	const auto others = info.GameTable->FindAllStore([&user](const StoreRow& row) {
		return row.StoreMainType == eStoreMainType::Surprise && row.ID != user.SuddenPackageTID;
	});
	// No offer comes out if none of the other packages can be sold now.
	const StoreRow* offer = PickOne(info.Random, GetEnableStoreTableList(info, others));
	if (!offer)
		co_return false;
	co_return co_await Succeeds(ReqStoreSuddenOpen(offer->ID));
}
