// The first three chapters as many newcomers live through them, by the real rules but without a screen: five in a second.
// DRAVIX_NEWCOMERS=200 plays that many. The report tells how each lesson went, and how many pupils they had met by then.
#include "Monkey.h"

#include "game/battle/model/BattleDriver.h"
#include "game/battle/model/BattleModel.h"
#include "game/battle/model/BattleSetup.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/StageEnemies.h"
#include "game/rules/StageProgress.h"
#include "game/rules/Stages.h"
#include "game/rules/SummonRules.h"
#include "game/state/BookData.h"
#include "game/state/ScreenNotes.h"
#include "tests/support/model/OfflineTest.h"
#include "tests/support/model/StrongestTeam.h"

#include <iomanip>
#include <iostream>
#include <map>

static constexpr int kStart = 101001, kThirdGuardian = 103006;

namespace
{

/// How a lesson went for all who came to it.
struct LessonReport
{
	int players = 0, wonAtOnce = 0, stars = 0, defeats = 0, pupils = 0;
	int64_t power = 0, suggested = 0;
};
using Report = std::map<int, LessonReport>;

/// Fights on automatic play with his four strongest pupils, and trains them by "Fill for me".
class Newcomer : public OfflineTest
{
public:
	explicit Newcomer(uint64_t seed) : _battle(seed * 1000) { random = Random(seed); }

	/// `isCareful`: trains before every third lesson, not only after a defeat. Gives his defeats.
	int PlayTo(int last, bool isCareful, Report& report)
	{
		SummonAsInTheTutorial();
		int defeats = 0;
		for (const StageRow* lesson = Tables().FindStage(kStart); lesson && lesson->ID <= last;)
		{
			if (lesson->Section % 3 == 1)
			{
				TakeGifts();
				if (isCareful)
					Train(*lesson);
			}
			LessonReport& line = report[lesson->ID];
			line.players++;
			line.pupils += Info().GetBookCount(eREWARDTYPE::UNIT);
			line.suggested += GetStageBattlePower(Info(), *lesson);
			const DeckData deck = TeamFor(*lesson);
			line.power += GetDeckPower(Info(), &deck);
			const int lost = Win(*lesson, line);
			line.defeats += lost;
			defeats += lost;
			if (lost > kPatience)
				break;
			lesson = Tables().FindStage(lesson->NextStage);
		}
		return defeats;
	}

	static constexpr int kPatience = 5; // defeats at one lesson

private:
	void TestBody() override {}

	void SummonAsInTheTutorial()
	{
		StartTutorialGacha(Info());
		std::vector<int> picks;
		for (const RewardData& drawn : Info().PortalResultData.RewardList)
			picks.push_back(static_cast<int>(drawn.UID));
		EXPECT_EQ(Server().Proc_Purchase(*Tables().FindStore(eStoreMainType::Etc, eStoreSubType::Etc_TutoReGacha), 1, picks), 0);
		Server().Proc_ReqReflashLoginBonus();
	}

	/// Mail, missions and bonds, and at once new pupils for what they bring.
	void TakeGifts()
	{
		constexpr int kGate = 2, kLetter = 117001, kTen = 10, kGems = 1500;
		for (const AchieveRow& row : Tables().Achieves)
			if (AchieveClearData(Info(), row).Status == AchieveClearData::eStatus::CanGetReward)
				Server().Proc_ReqAchieveRwdTake(std::array{ row.ID });
		for (const auto& bond : Info().RelationList)
			if (!bond->Flag && bond->IsCanGetReward())
				Server().Proc_GetRelationReward(bond->TableData->ID);
		Server().Proc_ReqGetMailList();
		std::vector<uint64_t> letters;
		for (const auto& mail : Info().MailList)
			if (mail->ProductType != eREWARDTYPE::SELECT)
				letters.push_back(mail->MailUID);
		Server().Proc_ReqMailTakeProductList(letters);
		while (Items(kLetter) >= kTen || Goods(eGOODSTYPE::CASH) >= kGems)
			if (Server().Proc_ReqPortalSummon(kGate, kTen, Items(kLetter) >= kTen ? 0 : 1) != 0)
				break;
	}

	DeckData TeamFor(const StageRow& lesson)
	{
		DeckData deck{ .DeckID = lesson.DeckID };
		for (int place = 0; const UnitRef& unit : FindStrongestTeam(Info(), lesson))
			deck.ChangeUnit(place++, unit->UnitUID);
		return deck;
	}

	void Train(const StageRow& lesson)
	{
		constexpr size_t kSlots = 5;
		for (const UnitRef& unit : FindStrongestTeam(Info(), lesson))
		{
			const GrowthStep step{ eGrowth::Level, unit };
			MaterialChoice choice;
			choice.Rebuild(Info(), step, {}, kSlots);
			if (!choice.AutoFill(Info(), true))
				continue;
			const GrowthPreview growth = PreviewGrowth(Info(), step, choice.Chosen());
			if (growth.isOpen && growth.isReady)
				Server().Proc_ReqUnitGrowExpLv(unit->UnitUID, growth.materials, growth.gold);
		}
	}

	/// Until it is won or his patience ends. Gives the defeats.
	int Win(const StageRow& lesson, LessonReport& line)
	{
		for (int defeats = 0;; defeats++)
		{
			if (Tickets(eTICKETTYPE::AP) < GetStageCost(Info(), lesson))
				clock.Advance(kDay);
			const int stars = Fight(lesson);
			if (defeats == 0 && stars > 0)
			{
				line.wonAtOnce++;
				line.stars += stars;
			}
			if (stars > 0 || defeats == kPatience)
				return stars > 0 ? defeats : defeats + 1;
			if (const StageRow* before = Tables().FindStage(lesson.LimitStage))
				Fight(*before);
			TakeGifts();
			Train(lesson);
		}
	}

	/// Gives the stars; 0 for a defeat.
	int Fight(const StageRow& lesson)
	{
		EXPECT_EQ(Server().Proc_ReqStageStart(lesson.ID, 1, TeamFor(lesson)), 0);
		GameInfo::Notes().BattleOrder = { .BattleType = lesson.Type, .SelectStageTableId = lesson.ID };
		BattleModel model(MakeBattleSetup(Info()), _battle++);
		const bool isWon = FightBattle(model) == eBattleEndFlag::BattleWin;
		const int stars = isWon ? model.GetStars() : 0;
		EXPECT_EQ(Server().Proc_ReqStageEnd(lesson.ID, isWon, 100, stars), 0);
		return stars;
	}

	uint64_t _battle;
};

} // namespace

TEST(Newcomers, AreWalledInNowhere)
{
	constexpr int kMostDefeats = 6; // more would be a grind
	Report report;
	for (int player = 1; player <= Setting("DRAVIX_NEWCOMERS", 12); player++)
	{
		Newcomer newcomer(static_cast<uint64_t>(player + 1000 * Setting("DRAVIX_SEED", 0)));
		EXPECT_LE(newcomer.PlayTo(kThirdGuardian, player % 2 == 0, report), kMostDefeats) << "player " << player;
	}
	std::cout << "lesson  players  won at once  stars  defeats  power/suggested  pupils\n" << std::fixed << std::setprecision(2);
	for (const auto& [lesson, line] : report)
	{
		const double players = line.players;
		std::cout << lesson << std::setw(9) << line.players << std::setw(13) << line.wonAtOnce / players << std::setw(7)
				  << line.stars / std::max<double>(line.wonAtOnce, 1) << std::setw(9) << line.defeats / players << std::setw(17)
				  << static_cast<double>(line.power) / static_cast<double>(line.suggested) << std::setw(8)
				  << line.pupils / players << "\n";
	}
}
