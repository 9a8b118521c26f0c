// Thirty days of a player's life, with nights, midnights and restarts. The books hold what screens have named, and at each visit
// he must own just that. DRAVIX_VISITS=60 looks in twice a day; the usual few leave days out, as people do.
#include "Monkey.h"

#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/TowerRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/Goods.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/SchoolData.h"
#include "game/state/TowerData.h"
#include "game/ui/arena/ArenaPopups.h"
#include "game/ui/arena/UIArenaPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/rewards/UIRewardUnitExpPopup.h"
#include "game/ui/event/UIEventPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/mail/UIMailPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "game/ui/mission/UIQuestPopup.h"
#include "game/ui/school/departments/DepartmentPopups.h"
#include "game/ui/school/raid/RaidPopups.h"
#include "game/ui/shop/UIPassPopup.h"
#include "game/ui/stages/UITacticsAnalysisPopup.h"
#include "game/ui/team/UIBattleDetailPopup.h"
#include "game/ui/tower/TowerPopups.h"
#include "game/ui/tower/UITowerPopup.h"

namespace
{

using enum eREWARDTYPE;

// What he owns, by type and index, to be compared as a whole. Only goods and items are read from
// the account, so a promise of any other type would make the next audit fail.
struct Holdings : std::map<std::pair<eREWARDTYPE, int>, int64_t>
{
	explicit Holdings(const GameInfo& info)
	{
		// Each kind gets an entry even at zero, because the comparison tells a zero from a missing
		// entry.
		for (int kind = 0; kind < UserData::kGoods; kind++)
			Add(GOODS, kind, GetHaveCount(info, GOODS, kind));
		for (const auto& item : info.ItemList)
			Add(ITEM, item->TableID, item->Count);
	}
	// Adds to what is there, so several stacks of one item count as one sum. A price goes in as a
	// negative amount.
	void Add(eREWARDTYPE type, int index, int64_t amount) { (*this)[{ type, index }] += amount; }
};

// Each stop of a visit enters in the books what a screen or table names, lets the game pay it,
// goes home and compares the books with the account. After the constructor the books are not read
// from the account again, so a reward that is missing or paid twice stays visible in later audits.
class Resident : public Player
{
public:
	/// The event and the pass of this account end with the year, and the thirty days in the next one.
	Resident()
		: Player({ .account = Account::Seasoned(), .scene = "Lobby", .now = DateTime(2099, 12, 10, 20), .isGreeted = true })
	{
		Send_ReqSchoolCreate({}, "Bells", "B", eLANGUAGE::ENG, eJoinCondiType::Public, 1, "", "");
		// Read again after the founding, so that whatever it cost is already in the opening
		// balance.
		books = Holdings(Info());
	}

	void Visit()
	{
		EnterLobby(2.5f); // a day that began while he stood here greets him within seconds
		// Has to come before the mail is opened, since the steps he left untaken arrive there. On
		// the first visit nothing is left over, and this promises nothing.
		if (const PassData* pass = Info().PassList.Look(1); !pass || pass->Exp == 0)
			PromisePass(); // it has ended
		TakeMail();
		DoHomework();
		ClimbPass();
		PlayEvent();
		FightInArena();
		FightInRaid();
		LookAfterSports();
		LookIntoTheLab();
		ClimbTower();
	}

	Holdings books{ Info() };
	std::map<std::string, int> came; // how often, by what it was

private:
	// Counts rewards, not visits or amounts: five pieces of one item are one more. The homework
	// relies on this to count its missions.
	void Promise(const std::string& what, eREWARDTYPE type, int index, int64_t amount)
	{
		came[what]++;
		books.Add(type, index, amount);
	}
	/// Once it has been paid.
	void Audit(const char* what) { EXPECT_EQ(Holdings(Info()), books) << what << ", " << Info().Clock.LocalNow().ToText(); }
	// The label's "12,500" becomes 12500. Text that does not begin with a number throws.
	int64_t Amount(std::string_view path)
	{
		std::string text = Read(path);
		std::erase(text, ',');
		return std::stoll(text);
	}

	void CloseRewards()
	{
		// The popup may take some frames to appear. Without this flag the wait would end at once,
		// before any reward had been shown.
		bool isSeen = false;
		const auto isClosed = [&] {
			if (CanTap("DirectorCommonUnit/kSkipBtn")) // a pupil introduces himself first
				Tap("DirectorCommonUnit/kSkipBtn");
			if (Screen<UIRewardGetPopup>())
			{
				isSeen = true;
				PressBack();
			}
			return isSeen && !Screen<UIRewardGetPopup>();
		};
		WaitUntil(isClosed, "the rewards to come and go");
		Settle();
	}
	void GoHome()
	{
		FManager::Instance().HideAll(eScreen::MainPopup);
		EnterLobby(0.5f);
	}

	/// Closes what greets him, after a look at the stamp of the day, until nothing has come for so long.
	void EnterLobby(float seconds)
	{
		// Remembers that the stamps have been seen, as the popup stays up for several frames and
		// would otherwise be promised in each. One call promises one day's stamp.
		const UIDailyLoginBonusPopup* seen = nullptr;
		float quiet = 0;
		const auto isFree = [&] {
			const auto* stamps = Screen<UIDailyLoginBonusPopup>();
			if (stamps && !std::exchange(seen, stamps))
				for (const LoginRewardRow& row : Info().GameTable->LoginRewards)
					if (row.LoginGroupID == Info().UserData.LoginBonusGroupID &&
						row.LoginCnt == Info().UserData.LoginBonusGroupCnt)
						Promise("login bonus", row.RewardType, row.RewardIndex, row.RewardValue);
			// The main screen can be on top while its buttons are still covered, so the battle
			// button must be free as well. Before the main screen exists, nothing is pressed.
			const bool isBare = FManager::Instance().GetLastActiveUI() == Screen<UIMainPopup>() && CanTap("BattleBtn");
			if (Screen<UIMainPopup>() && !isBare)
				PressBack();
			// Anything that covers the lobby starts the count anew: with 2.5 seconds asked for, a
			// greeting after two of them means another full 2.5.
			quiet = isBare ? quiet + kFrame : 0;
			return quiet > seconds;
		};
		WaitUntil(isFree, "the lobby");
	}

	void TakeMail()
	{
		Tap("kMailBtn");
		WaitFor<UIMailPopup>();
		// With nothing to take there is no popup to wait for. Nothing is promised here either:
		// what the letters bring must already be in the books, as the leftovers of a pass are.
		if (CanTap("MailPopup/kGetAllBtn"))
		{
			Tap("MailPopup/kGetAllBtn");
			CloseRewards();
		}
		GoHome();
		Audit("mail");
	}

	/// All that is open in a group is done, and its rows name what that is worth.
	void Finish(const std::string& what, int groupId)
	{
		// The missions are set to done in the account itself, not played. A failed assertion
		// leaves only this method, and its caller goes on.
		AchieveGroupInfo* group = Info().AchieveGroupInfoList.Look(groupId);
		ASSERT_TRUE(group);
		for (AchieveGroupData& mission : group->AchieveGroupList)
			if (mission.CurrentValue != AchieveGroupData::kClosed && !mission.bReward &&
				mission.TableData->LevelLimit <= Info().UserData.Level)
			{
				mission.CurrentValue = mission.TableData->ClearValue;
				Promise(what, mission.TableData->RewardType, mission.TableData->RewardIndex, mission.TableData->RewardValue);
			}
	}

	void Claim(std::string_view button)
	{
		// No button is no failure here. If something had been promised, the audit that follows
		// reports it as missing.
		if (!CanTap(button))
			return;
		Tap(button);
		CloseRewards();
	}

	void DoHomework()
	{
		const auto stamps =
			Info().GameTable->FindAllAchieve(eAchieveType::Quest, static_cast<int>(eAchieveSubType::Quest_Progress));
		AchieveStepData& card = Info().AddAchieveStepData(stamps.front()->GroupID);
		card = AchieveStepData(Info(), stamps.front()->GroupID, 1); // a fresh one
		// The difference is the number of missions done today: 12 before and 17 after are five,
		// which earns the stamps that ask for one to five.
		const int before = came["homework"];
		Finish("homework", Info().GetAchieveGroupInfo(eAchieveType::Quest, eAchieveSubType::Quest_Daily)->GroupID);
		for (const AchieveRow* stamp : stamps)
			if (stamp->ClearValue <= came["homework"] - before)
				Promise("stamps", stamp->RewardType, stamp->RewardIndex, stamp->RewardValue);
		Tap("QuestBtn");
		WaitFor<UIQuestPopup>();
		Claim("QuestPopup/kAllGetBtn");
		GoHome();
		Audit("homework");
	}

	/// Takes each second step himself. The rest comes by mail, when the pass has ended.
	void ClimbPass()
	{
		if (!CanTap("kPassBtn"))
			return;
		PassData& pass = *Info().PassList.Look(1);
		if (pass.Exp >= pass.GetMaxExp(Info()))
			return;
		// Exactly one level a visit, so one step is added to what is left. Level 3 has its reward
		// in row 2, as the rows count from zero.
		pass.Exp += Info().GameConfig.PassLvExpGap;
		const RandomRow& step =
			*Info().GameTable->FindAllRandom(pass.TableData->BaseRewardID)[static_cast<size_t>(pass.GetPassLevel(Info()) - 1)];
		_passLeft.emplace_back(step.ProductType, step.ProductIndex, step.ProductValue);
		Tap("kPassBtn");
		WaitFor<UIPassPopup>();
		// The button pays all open steps at once: at level 4 he is promised those of levels 3 and
		// 4, and at level 5 the new one waits.
		if (pass.GetPassLevel(Info()) % 2 == 0)
		{
			PromisePass();
			Claim("PassPopup/kAllGetBtn");
		}
		GoHome();
		Audit("pass");
	}
	void PromisePass()
	{
		// Empties the list while promising, so that a step taken by button is not promised again
		// when the pass ends.
		for (const RewardData& reward : std::exchange(_passLeft, {}))
			Promise("pass", reward.Type, reward.Index, reward.Value);
	}

	void PlayEvent()
	{
		if (!CanTap("kEventBtn"))
			return;
		// Done before the popup opens, so that it finds the missions ready to claim.
		Finish("event", Info().EventList[0]->TableData->AchieveID1);
		Tap("kEventBtn");
		WaitFor<UIEventPopup>();
		Tap("MissionTab");
		Wait(0.5f);
		Claim("EventPopup/kAllGetBtn");
		GoHome();
		Audit("event");
	}

	void FightInArena()
	{
		Tap("ArenaBtn");
		WaitUntil([this] { return Screen<UIArenaPopup>() || Screen<UIArenaNewSeasonPopup>(); }, "the arena");
		Settle();
		if (Screen<UIArenaNewSeasonPopup>())
		{
			// Read before the tap, which closes the popup that names the amount.
			Promise("arena season", GOODS, static_cast<int>(eGOODSTYPE::CASH), Amount("kSeasonRewardSlot/kCountLabel"));
			Tap("ArenaNewSeasonPopup/RewardBtn");
			WaitUntilGone<UIArenaNewSeasonPopup>();
		}
		ArenaInfoData& arena = *Info().ArenaInfoData;
		arena.WinCount++;
		arena.Score += 25;
		// No battle is fought, so the tier has to be brought in line with the new score by hand.
		arena.Tier = GetCurrentArenaTierData(Info(), arena.Score)->TierID;
		GoHome();
		Audit("arena");
	}

	void FightInRaid()
	{
		Open<UISchoolRaidInfoPopup>();
		if (Screen<UISchoolRaidNewSeasonPopup>())
		{
			Promise("raid season", GOODS, static_cast<int>(eGOODSTYPE::SCHOOL), Amount("kRewardSlot/kCountLabel"));
			// The popup may close after this, or stay to present the next boss with a button of
			// its own.
			Tap("GetRewardBtn");
			Wait(0.5f);
			if (Screen<UISchoolRaidNewSeasonPopup>()) // a new boss
				Tap("StartSeasonBtn");
			WaitUntilGone<UISchoolRaidNewSeasonPopup>();
		}
		for (const RandomRow* reward : Info().GameTable->FindAllRandom(Info().GameConfig.SchoolRaidUserRwd))
			Promise("raid", reward->ProductType, reward->ProductIndex, reward->ProductValue);
		Send_ReqRaidGameEnd(700'000);
		GoHome();
		Audit("raid");
	}

	/// Two pupils run laps from each visit to the next.
	void LookAfterSports()
	{
		Open<UISchoolDepartmentPopup>([](UISchoolDepartmentPopup& page) { page.SetData(eDepartmentType::Physical); });
		if (Info().DepartmentSlotList.empty())
		{
			// Only the first visit finds no slot and pays for one; the price is read off the
			// button before it is tapped. The work started below is paid at the next visit.
			books.Add(GOODS, static_cast<int>(eGOODSTYPE::GOLD), -Amount("kOpenBtn/kOpenGoodsUnit"));
			Tap("kOpenBtn");
			Tap("BuyConfirmPopup/OkBtn");
		}
		else
		{
			// Looked up before the reward is taken, while the slot still tells which work was
			// done.
			const auto& work = *Info().GameTable->FindSchoolDepartmentPlay(Info().DepartmentSlotList[0]->DepartmentPlayID);
			Promise("club work", work.RewardType, work.RewardIndex, work.RewardValue);
			Tap("kReciveBtn");
			WaitFor<UIRewardUnitExpPopup>();
			PressBack();
			CloseRewards();
		}
		Tap("kTeamSetBtn");
		if (Info().DepartmentSlotList[0]->UIDList.empty())
			Tap("kAutoSetBtn");
		Tap("SchoolDepartmentDetailPopup/kStartBtn");
		WaitFor("kCancelBtn");
		GoHome();
		Audit("club work");
	}

	void LookIntoTheLab()
	{
		Open<UITacticsAnalysisPopup>();
		Tap("TacticsAnalysisPopup/ReadyBtn");
		WaitFor<UIBattleDetailPopup>();
		// The lab pays nothing that is promised, so there is no audit, and the visit is counted by
		// hand for the check at the end of the month.
		came["study"]++;
		GoHome();
	}

	void ClimbTower()
	{
		Tap("BattleBtn");
		TapText(Text("QUEST_ARENA_TOWER"));
		WaitFor<UITowerPopup>();
		if (Screen<UITowerNewSeasonPopup>())
		{
			// The grid names the cash first and the medals second. Any other number of labels ends
			// the climb here.
			const std::vector<std::string> amounts = ReadAll(*Find("kRewardGrid"));
			ASSERT_EQ(amounts.size(), 2u);
			Promise("tower season", GOODS, static_cast<int>(eGOODSTYPE::CASH), std::stoi(amounts[0]));
			Promise("tower medals", ITEM, kHonourMedal, std::stoi(amounts[1]));
			Tap("TowerNewSeasonPopup/RewardBtn");
			WaitUntilGone<UITowerNewSeasonPopup>();
		}
		// The next floor is won by request, without a battle: after floor 3 it is 4, with stage
		// 501004. Its first-time reward is promised, as each floor is passed once.
		const int floor = Info().TowerData->Floor + 1;
		const StageRow& stage = *Info().GameTable->FindStage(501000 + floor);
		for (const RandomRow* reward : Info().GameTable->FindAllRandom(stage.FirstDropID))
			Promise("tower floor", reward->ProductType, reward->ProductIndex, reward->ProductValue);
		Send_ReqTowerStageEnd({}, floor, 9);
		GoHome();
		Audit("tower");
	}

	static constexpr int kHonourMedal = 116001;
	// Steps climbed but not yet promised. They are kept from visit to visit until the button or
	// the end of the pass pays them.
	std::vector<RewardData> _passLeft;
};

} // namespace

TEST(Month, BringsOnceWhateverTheScreensHaveNamed)
{
	Resident player;
	const int visits = Setting("DRAVIX_VISITS", 8);
	// One visit more than the setting, so that the last falls after the full thirty days: 8 gives
	// nine visits, 3.75 days apart. The setting must be at least 1, as it divides the month. It
	// stops at the first failure, since books that are wrong once would fail each later audit,
	// too.
	for (int visit = 0; visit <= visits && !testing::Test::HasFailure(); visit++)
	{
		player.Visit();
		player.Sleep(TimeSpan::FromDays(30.0 / visits));
		// Books and counts live in this object, so they outlast the restart and show whether the
		// saved account does.
		if (visit % 2 == 0)
			player.Restart();
	}
	// An audit also passes when nothing was promised and nothing paid. This makes sure that each
	// source has come up at least once.
	for (const char* what : { "login bonus", "homework", "pass", "event", "arena season", "raid", "raid season", "club work",
			 "study", "tower floor", "tower season" })
		EXPECT_GT(player.came[what], 0) << what;
}
