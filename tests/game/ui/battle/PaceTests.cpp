// The time in which nothing happens: from the last number of a blow until the next pupil may choose or the next enemy acts.
#include "tests/support/game/BattlePlayer.h"

#include "game/battle/scene/widgets/FloatingTexts.h"
#include "game/rules/BattleRules.h"
#include "game/ui/battle/hud/UIDravixPlayPopup.h"

namespace
{
struct Pace
{
	const char* name;
	int stage;
	int speed;
	float longestPause; // in the player's seconds
	std::vector<int> team = { 7, 21, 19, 2 };
};

/// Chooses as soon as he may.
class QuickPlayer : public BattlePlayer
{
public:
	/// Of each turn that follows a number, with who struck.
	std::vector<std::pair<float, std::string>> Pauses(const Pace& pace)
	{
		Start(pace.stage,
			{ .team = pace.team, .level = 34, .autoType = eBattleAutoType::NONE, .speed = pace.speed, .skipsCutScenes = true });
		std::vector<std::pair<float, std::string>> pauses;
		std::optional<float> pause;
		std::string actor;
		bool hasActed = false;
		Battle().OnStep = [&](eBOCheckTimingType timing, const BattleStep&) {
			if (timing == eBOCheckTimingType::eBOTiming_TurnEnded && !std::exchange(hasActed, false) && pause)
				pause = 0; // a turn that is lost is something to see, too
			if (timing != eBOCheckTimingType::eBOTiming_ActionBefore)
				return;
			if (pause && !Battle().CurrentUnit()->IsPlayer())
				pauses.emplace_back(*pause, actor + ", before " + Battle().CurrentUnit()->Owner().Name());
			pause.reset();
			hasActed = true;
			actor = Battle().CurrentUnit()->Owner().Name() + ", " + EnumText(Battle().Model().CommittedAction());
		};
		FightToTheEnd([&] {
			if (pause)
				*pause += kFrame;
			if (HasNewNumber() || IsAnybodyReeling() || IsAnybodyFalling() || Sees("kCutSceneShield")) // a scene has no numbers
				pause = 0;
			if (Battle().GetQuestState() == eBattleState::NextRound)
				pause.reset();
			if (!Battle().IsWaitingForChoice())
				return;
			if (pause)
				pauses.emplace_back(*pause, actor);
			const eBattleAction action = GetUseAction(Battle().Model().Field(), Battle().CurrentUnit()->GetFighter());
			for (int taps = 0; taps < 2 && Battle().IsWaitingForChoice(); taps++) // the first only aims
				Screen<UIDravixPlayPopup>()->SetActionBtn(action);
		});
		return pauses;
	}

private:
	static bool IsAnybodyFalling()
	{
		return std::ranges::any_of(
			Battle().Units().AllyUnitList(), [](const BattleUnit* pupil) { return IsBefore(*pupil, eAnimation::Die, 0.8f); });
	}

	/// A second blow that misses adds no number.
	static bool IsAnybodyReeling()
	{
		return std::ranges::any_of(Battle().Units().ActiveUnitList(),
			[](const BattleUnit* unit) { return IsBefore(*unit, eAnimation::KnockBackStart, 0.5f); });
	}

	static bool IsBefore(const BattleUnit& unit, eAnimation animation, float time)
	{
		return unit.IsActive() && unit.CurrentAni() == animation && unit.GetAniEvent()->normalizedTime() < time;
	}

	/// Or one to which a further blow has been added.
	bool HasNewNumber()
	{
		bool isNew = false;
		for (const UIDamageText* text : Battle().GetWorld().FindAll<UIDamageText>())
		{
			std::string number;
			if (!text->IsHide())
				for (const Label* label : text->Owner().FindAllInTree<Label>())
					number += label->Text();
			isNew |= std::exchange(_numbers[text], number) != number && !number.empty();
		}
		return isNew;
	}

	std::map<const UIDamageText*, std::string> _numbers;
};
} // namespace

class Pause : public testing::TestWithParam<Pace>
{
};

TEST_P(Pause, BetweenHitAndChoiceIsShort)
{
	QuickPlayer player;
	const auto pauses = player.Pauses(GetParam());
	EXPECT_GE(pauses.size(), 5);
	for (const auto& [seconds, actor] : pauses)
		EXPECT_LE(seconds, GetParam().longestPause) << "after " << actor;
}

INSTANTIATE_TEST_SUITE_P(Battle, Pause,
	testing::Values(Pace{ "Campaign", 101006, 0, 1.5f }, Pace{ "CampaignAtDoubleSpeed", 101006, 1, 0.75f },
		Pace{ "JoinAttacks", 603001, 0, 1.5f, { 54, 18, 19, 7 } }, Pace{ "Raid", 900001, 0, 1.5f },
		Pace{ "SecondChapter", 102006, 0, 1.5f }, Pace{ "FourthChapter", 104004, 0, 1.5f }, Pace{ "Tower", 501020, 0, 1.5f },
		Pace{ "Tactics", 1000001, 0, 1.65f }),
	[](const auto& row) { return row.param.name; });
