#include "game/localserver/Calendar.h"

#include "game/base/FLocalizeString.h"
#include "game/localserver/ArenaRivals.h"
#include "game/localserver/ClubLife.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/MadeUpClubs.h"
#include "game/localserver/MissionAnswers.h"
#include "game/localserver/Recharge.h"
#include "game/localserver/Rows.h"
#include "game/rules/ByIndex.h"
#include "game/rules/RandomPicks.h"
#include "game/rules/Rewards.h"
#include "game/rules/TakeAll.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/DepartmentData.h"
#include "game/state/MailData.h"
#include "game/state/SchoolData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

/// A season of each player's own, so that nobody who begins late in a month gets less of it.
static DateTime PassSeasonEnd(const GameInfo& info, const PassRow& row)
{
	constexpr double kDays = 30;
	return std::min(TimeParse_Min(row.EndTime), GetTomorrowTime(GetCurrentServerTime(info).AddDays(kDays - 1)));
}

static auto PremiumProducts(const GameInfo& info, const PassRow& row)
{
	return info.GameTable->FindAllStore([&row](const StoreRow& each) {
		return each.StoreMainType == eStoreMainType::Pass && static_cast<int>(each.StoreSubType) == row.PassID;
	});
}

// The clock was wrong -------------------------------------------------------------------------------------------------

/// Whatever ran out too early comes back.
static void BringBack(GameInfo& info, LocalAccount& account)
{
	const DateTime now = GetCurrentServerTime(info);
	const auto isValid = [&now](const MailData& mail) { return mail.RemainTime >= now; };
	for (const auto& mail : account.ExpiredMails)
		if (isValid(*mail))
			info.MailList.Add(MailData(*mail));
	account.ExpiredMails.RemoveAll(isValid);

	const auto goesOn = [&now](const PassData& pass) { return pass.TableData && pass.SeasonEndTime > now; };
	for (const auto& ended : account.EndedPasses)
		if (goesOn(*ended))
		{
			PassData& pass = info.PassList.FindOrAdd(ended->TableID);
			const int earned = pass.Exp; // in the season that had not begun
			const bool isPremiumOpen = pass.IsPremiumOpen || ended->IsPremiumOpen;
			pass = *ended;
			pass.Exp += earned;
			pass.IsPremiumOpen = isPremiumOpen;
			for (const StoreRow* premium : PremiumProducts(info, *pass.TableData))
				if (isPremiumOpen)
				{
					StoreData& bought = info.StoreList.FindOrAdd(premium->ID);
					bought.TableID = premium->ID;
					bought.TypeVal = 1;
				}
		}
	account.EndedPasses.RemoveAll(goesOn);
}

/// What was begun while the clock was ahead would wait for that date. It ends when it would if it began now.
static void PullBack(GameInfo& info, LocalAccount& account)
{
	const DateTime now = GetCurrentServerTime(info), midnight = GetTomorrowTime(now);
	const auto limit = [](DateTime& time, const DateTime& latest) { time = std::min(time, latest); };
	limit(account.QuestResetTime, midnight);
	limit(info.ServerData.TacticsAnalysisEndTime, midnight);
	limit(info.TacticsAnalysisData->EndTime, midnight);
	limit(info.ServerData.SchoolRaidEndTime, midnight);
	for (SchoolMemberData& member : info.SchoolData->MemberList)
	{
		limit(member.JoinTime, now);
		limit(member.LastLoginTime, now);
	}
	for (SchoolChatData& line : info.SchoolData->SchoolChatList)
		limit(line.SendTime, now);
	limit(info.SchoolInfoUpdateTime, now);
	for (DepartmentSlotData& slot : info.DepartmentSlotList.Mutable())
		if (const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(slot.DepartmentPlayID))
			limit(slot.EndTime, now.AddMinutes(play->Time));
	for (PassData& pass : info.PassList.Mutable())
		if (pass.TableData)
			limit(pass.SeasonEndTime, PassSeasonEnd(info, *pass.TableData));

	for (StoreData& bought : info.StoreList.Mutable())
		if (const StoreRow* row = info.GameTable->FindStore(bought.TableID))
			limit(bought.ResetTime, GetSaleKindEndTime(info, row->SaleType));
	for (MarketSlotData& slot : info.ServerData.RandomMarketList.Mutable())
		if (slot.TableData)
			limit(slot.ResetTime, GetSaleKindEndTime(info, slot.TableData->SaleType));
	UserData& user = info.UserData;
	if (const StoreRow* offer = info.GameTable->FindStore(user.SuddenPackageTID))
	{
		const auto kind = static_cast<int>(offer->StoreSubType);
		limit(user.SuddenPackageBuyEndTime, now.AddMinutes(ValueAt(info.GameConfig.StoreSuddenBuyTime, kind)));
		limit(user.SuddenPackageNextTime, now.AddHours(ValueAt(info.GameConfig.StoreSuddenNextTimeMax, kind)));
	}
	if (user.LoginBonusRecentDate >= midnight)
		user.LoginBonusRecentDate = now.AddDays(-1);
}

/// Earlier versions let pupils vanish from the mailbox after a few days.
static void KeepPupils(GameInfo& info)
{
	for (MailData& mail : info.MailList.Mutable())
		if (mail.ProductType == eREWARDTYPE::UNIT)
			mail.RemainTime = GetMailEndTime(info, eREWARDTYPE::UNIT);
}

// Every day -----------------------------------------------------------------------------------------------------------

/// The number of its text, Mail_Reward_Msg_SN_4 and so on.
static int TextOfUnclaimed(eAchieveType kind) { return kind == eAchieveType::Pass ? 5 : kind == eAchieveType::Event ? 6 : 4; }

/// What was done and not collected before midnight. A pass's experience and the homework's stamps need no mail.
static void MailUnclaimed(GameInfo& info, const AchieveGroupInfo& group, Ledger& ledger)
{
	std::vector<RewardData> left;
	for (const AchieveGroupData& mission : info.GetAchieveGroupDataList(&group))
	{
		const AchieveRow* row = mission.TableData;
		if (mission.bReward || mission.CurrentValue < row->ClearValue)
			continue;
		if (row->RewardType != eREWARDTYPE::NONE)
			left.emplace_back(row->RewardType, row->RewardIndex, row->RewardValue);
		if (PassData* pass = row->PassExp > 0 ? info.PassList.Look(row->SubType / 10) : nullptr)
			AddPassExp(info, *pass, row->PassExp);
		if (row->MainType == eAchieveType::Quest) // stamps beyond a full card are for the next one
			ledger.CheckAchieveClear(eAchieve_CON_TYPE::Ach_RwdCntByGroupID, 1, row->GroupID);
	}
	const int text = TextOfUnclaimed(group.AchieveGroupList.front().TableData->MainType);
	for (const RewardData& reward : GetMergeRewardList(left))
		ledger.AddMailData(eMailType::StringNumber, text, reward.Type, reward.Index, reward.Value);
}

/// Another of those that share a slot, so that no two days are the same. What opens only later is nothing for today.
static void ChangeMissions(const GameInfo& info, AchieveGroupInfo& group)
{
	const auto day = static_cast<size_t>((GetTomorrowTime(info) - DateTime()).Days());
	std::map<int, std::vector<AchieveGroupData*>> slots;
	for (AchieveGroupData& mission : group.AchieveGroupList)
		if (mission.TableData && mission.TableData->LevelLimit <= info.UserData.Level)
			slots[mission.TableData->AchieveSlot].push_back(&mission);
	for (const auto& [slot, missions] : slots)
	{
		const AchieveGroupData* chosen = missions[(day + static_cast<size_t>(slot)) % missions.size()];
		for (AchieveGroupData& mission : group.AchieveGroupList)
			if (mission.TableData && mission.TableData->AchieveSlot == slot)
				mission.CurrentValue = &mission == chosen ? 0 : AchieveGroupData::kClosed;
	}
}

static bool RenewHomework(GameInfo& info, LocalAccount& account, Ledger& ledger)
{
	if (account.QuestResetTime > GetCurrentServerTime(info))
		return false;
	account.QuestResetTime = GetTomorrowTime(info);
	for (AchieveGroupInfo& group : info.AchieveGroupInfoList.Mutable()) // also of passes and events
		if (const AchieveRow* first = group.AchieveGroupList.empty() ? nullptr : group.AchieveGroupList.front().TableData;
			first && first->ResetType == eAchieveResetType::ResetDaily)
		{
			MailUnclaimed(info, group, ledger);
			group.Init(info, group.GroupID);
			ChangeMissions(info, group);
		}
	if (const AchieveRow* daily = FindAchieve(info, eAchieveType::Quest, eAchieveSubType::Quest_Daily))
		if (AchieveGroupInfo& homework = info.AchieveGroupInfoList.FindOrAdd(daily->GroupID); homework.AchieveGroupList.empty())
			homework.Init(info, daily->GroupID);
	return true;
}

/// The id of a random stage, another than the last unless there is no other. 0 without any.
static int DrawTacticsStage(const GameInfo& info, int last)
{
	auto stages =
		info.GameTable->FindAllStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_TACTICS_ANALYSIS; });
	if (stages.size() > 1)
		std::erase_if(stages, [last](const StageRow* row) { return row->ID == last; });
	const StageRow* stage = PickOne(info.Random, stages);
	return stage ? stage->ID : 0;
}

/// A day long, as one period gives up to 60 of the rarest materials for nothing but the time that its battles take.
static bool RenewTactics(GameInfo& info)
{
	ServerData& server = info.ServerData;
	if (server.TacticsAnalysisEndTime > GetCurrentServerTime(info))
		return false;
	server.TacticsAnalysisEndTime = GetTomorrowTime(info);
	server.TacticsAnalysisStageTableID = DrawTacticsStage(info, server.TacticsAnalysisStageTableID);
	*info.TacticsAnalysisData = { .EndTime = server.TacticsAnalysisEndTime, .RwdCnt = 0, .MaxRank = 1, .RwdRank = 1 };
	return true;
}

/// The guardians take turns, in the order of the table.
static int NextRaid(const GameInfo& info)
{
	const auto raids =
		info.GameTable->FindAllStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_SCHOOL_RAID; });
	const auto last = std::ranges::find(raids, info.ServerData.SchoolRaidStageTableID, &StageRow::ID);
	if (raids.empty())
		return 0;
	return last == raids.end() || last + 1 == raids.end() ? raids.front()->ID : last[1]->ID;
}

void BeginSchoolRaid(GameInfo& info)
{
	info.ServerData.SchoolRaidStageTableID = NextRaid(info);
	info.ServerData.SchoolRaidEndTime = GetTomorrowTime(info);
}

/// A member's next raid begins on its page, which first shows how the last one ended.
static bool RenewSchoolRaid(GameInfo& info)
{
	if (info.UserData.IsJoin() || info.ServerData.SchoolRaidEndTime > GetCurrentServerTime(info))
		return false;
	BeginSchoolRaid(info);
	return true;
}

// Every week ----------------------------------------------------------------------------------------------------------

/// The last second of the season in which `time` lies.
static DateTime ArenaSeasonEnd(const GameConfig& config, const DateTime& time)
{
	const int days = GetRemainDayOfWeek(time.DayOfWeek(), config.ArenaPvPEndDay);
	const DateTime end = time.Date().AddDays(days).AddHours(config.ArenaPvPEndTime).AddSeconds(-1);
	return time <= end ? end : end.AddDays(7);
}

static std::vector<int> DrawArenaBans(const GameInfo& info)
{
	std::vector<int> pupils;
	for (const UnitRow& unit : info.GameTable->Units)
		if (unit.BookIdx > 0) // no monsters
			pupils.push_back(unit.ID);
	info.Random.Shuffle(pupils);
	pupils.resize(std::min(pupils.size(), static_cast<size_t>(std::max(info.GameConfig.ArenaBanUnitCnt, 0))));
	return pupils;
}

/// The end follows from the clock alone. The player's own end stays behind until he opens the arena, and is paid for there.
static bool RenewArena(GameInfo& info)
{
	const GameConfig& config = info.GameConfig;
	ServerData& server = info.ServerData;
	const DateTime now = GetCurrentServerTime(info);
	const DateTime end = ArenaSeasonEnd(config, now.AddHours(-config.ArenaPvPEndResultHour)); // the last one while it is settled
	if (server.ArenaSeasonEndTime == end)
		return false;
	server.ArenaSeasonEndTime = end;
	server.ArenaNextSeasonStartTime = end.AddHours(config.ArenaPvPEndResultHour);
	server.BanUnitIDList = DrawArenaBans(info);
	if (info.ArenaInfoData->UserEndTime > now) // only the date has changed, not the season
		info.ArenaInfoData->UserEndTime = end;
	return true;
}

// Every month ---------------------------------------------------------------------------------------------------------

/// The player's own end stays behind until he opens the tower, and is paid for there.
static bool RenewTower(GameInfo& info)
{
	ServerData& server = info.ServerData;
	const DateTime end = GetSaleKindEndTime(info, eStoreSaleKind::ResetMonthly);
	const StageRow* floor =
		info.GameTable->FindStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_ARENA_TOWER; });
	if (!floor || server.TowerSeasonEndTime == end)
		return false;
	server.TowerSeasonEndTime = server.TowerNextSeasonStartTime = end;
	server.TowerChapter = floor->Chapter;
	DateTime& own = info.TowerData->UserEndTime;
	own = std::min(own, end); // when the clock goes back, the climb goes on
	return true;
}

void BeginPass(GameInfo& info, const PassRow& row)
{
	info.PassList.Remove(row.PassID);
	info.PassList.Add(PassData(info, row.PassID, PassSeasonEnd(info, row)));
	for (const int group : { row.DailyAchieveID, row.SeasonAchieveID })
		info.AchieveGroupInfoList.FindOrAdd(group).Init(info, group);
	for (const StoreRow* premium : PremiumProducts(info, row))
		info.StoreList.Remove(premium->ID); // each season has its own
}

/// What was reached and not taken, in as few mails as possible. The pass counts it as taken.
static void MailPassRewards(const GameInfo& info, PassData& pass, Ledger& ledger)
{
	constexpr int kText = 3; // Mail_Reward_Msg_SN_3
	std::vector<RewardData> left;
	const auto collect = [&](int group, int& taken) {
		const auto track = info.GameTable->FindAllRandom(group);
		const int reached = std::min(pass.GetPassLevel(info), static_cast<int>(track.size()));
		for (int step = std::max(taken, 0); step < reached; step++)
		{
			const RandomRow& row = *track[static_cast<size_t>(step)];
			const auto same = std::ranges::find_if(left,
				[&row](const RewardData& other) { return other.Type == row.ProductType && other.Index == row.ProductIndex; });
			const bool isAmount = row.ProductType == eREWARDTYPE::GOODS || row.ProductType == eREWARDTYPE::ITEM;
			if (isAmount && same != left.end())
				same->Value += row.ProductValue;
			else
				left.emplace_back(row.ProductType, row.ProductIndex, row.ProductValue);
		}
		taken = std::max(taken, reached);
	};
	collect(pass.TableData->BaseRewardID, pass.NormalRewardStep);
	if (pass.IsPremiumOpen)
		collect(pass.TableData->PremiumRewardID, pass.PremiumRewardStep);
	for (const RewardData& reward : left)
		ledger.AddMailData(eMailType::StringNumber, kText, reward.Type, reward.Index, reward.Value);
}

/// They also leave a mailbox that is open.
static bool ExpireMails(GameInfo& info, LocalAccount& account)
{
	constexpr size_t kMostExpired = 1000;
	const size_t before = info.MailList.size();
	for (const auto& mail : info.MailList)
		if (IsExpired(info, *mail))
			account.ExpiredMails.Add({ *mail });
	while (account.ExpiredMails.size() > kMostExpired)
		account.ExpiredMails.Remove(account.ExpiredMails[0]->Key());
	info.MailList.RemoveAll([&info](const MailData& mail) { return IsExpired(info, mail); });
	info.MailMaxCount = static_cast<int>(info.MailList.size());
	return info.MailList.size() != before;
}

static bool RenewPasses(GameInfo& info, LocalAccount& account, Ledger& ledger)
{
	bool isAnyOver = false;
	for (const PassRow& row : info.GameTable->Passs)
	{
		const DateTime now = GetCurrentServerTime(info);
		const auto pass = info.PassList.Find(row.PassID);
		if (!pass || pass->SeasonEndTime > now)
			continue;
		isAnyOver = true;
		MailPassRewards(info, *pass, ledger);
		account.EndedPasses.FindOrAdd(row.PassID) = { *pass };
		if (TimeParse_Min(row.EndTime) > now)
			BeginPass(info, row);
		else
			info.PassList.Remove(row.PassID);
	}
	return isAnyOver;
}

/// The first passes and events begin with the account, so that they count what is done before the lobby is seen.
static bool BeginWhatRuns(GameInfo& info)
{
	bool hasBegun = false;
	for (const PassRow& row : info.GameTable->Passs)
		if (!info.PassList.Look(row.PassID) && CheckTime(info, TimeParse_Min(row.StartTime), TimeParse_Min(row.EndTime)))
		{
			BeginPass(info, row);
			hasBegun = true;
		}
	for (const EventSetRow& row : info.GameTable->EventSets)
		if (!info.AchieveGroupInfoList.Look(row.AchieveID1) && IsServerTimeInRange(info, row.CkTimeID))
		{
			info.AchieveGroupInfoList.Add().Init(info, row.AchieveID1);
			hasBegun = true;
		}
	return hasBegun;
}

// All of it -----------------------------------------------------------------------------------------------------------

bool RenewWhatIsDue(GameInfo& info, LocalAccount& account, Ledger& ledger)
{
	const DateTime now = GetCurrentServerTime(info);
	if (now < account.LastRenewal || !account.LastRenewal.IsSet())
	{
		BringBack(info, account);
		PullBack(info, account);
		KeepPupils(info);
	}
	account.LastRenewal = now;

	bool isChanged = RechargeTickets(info);
	if (RenewHomework(info, account, ledger))
	{
		ReceiveRivals(info, ledger);
		isChanged = true;
	}
	isChanged |= RenewTactics(info);
	isChanged |= RenewSchoolRaid(info);
	isChanged |= RenewArena(info);
	isChanged |= RenewTower(info);
	isChanged |= RenewPasses(info, account, ledger);
	isChanged |= BeginWhatRuns(info);
	isChanged |= ExpireMails(info, account);
	isChanged |= LetClubLive(info, ledger, account.LastClubDeed);
	if (account.ClubLanguage != info.Texts.Language())
	{
		account.ClubLanguage = info.Texts.Language();
		isChanged |= TranslateClub(info);
	}
	return isChanged;
}
