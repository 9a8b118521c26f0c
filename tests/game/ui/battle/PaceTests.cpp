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

/// Enemies act a little later than a pupil may choose: when the last attacker is back in his place.
constexpr float kWayBack = 1.2f;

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
		std::set<const UIDamageText*> shown;
		std::optional<float> pause;
		std::string actor;
		Battle().OnStep = [&](eBOCheckTimingType timing, const BattleStep&) {
			if (timing != eBOCheckTimingType::eBOTiming_ActionBefore)
				return;
			if (pause && !Battle().CurrentUnit()->IsPlayer())
				pauses.emplace_back(*pause / kWayBack, actor + ", before " + Battle().CurrentUnit()->Owner().Name());
			pause.reset();
			actor = Battle().CurrentUnit()->Owner().Name() + ", " + EnumText(Battle().Model().CommittedAction());
		};
		FightToTheEnd([&] {
			if (pause)
				*pause += kFrame;
			for (const UIDamageText* text : Battle().GetWorld().FindAll<UIDamageText>())
				if (text->IsHide())
					shown.erase(text);
				else if (shown.insert(text).second)
					pause = 0;
			if (Battle().GetQuestState() == eBattleState::NextRound)
				pause.reset();
			if (!Battle().IsWaitingForChoice())
				return;
			if (pause)
				pauses.emplace_back(*pause, actor);
			AimAtOneAfterTheOther();
			const eBattleAction action = GetUseAction(Battle().Model().Field(), Battle().CurrentUnit()->GetFighter());
			for (int taps = 0; taps < 2 && Battle().IsWaitingForChoice(); taps++) // the first only aims
				Screen<UIDravixPlayPopup>()->SetActionBtn(action);
		});
		return pauses;
	}

private:
	void AimAtOneAfterTheOther()
	{
		if (_target && !_target->IsDead())
			return;
		for (BattleUnit* unit : Battle().Units().ActiveUnitList())
			if (!unit->IsPlayer() && !unit->IsDead())
			{
				_target = *unit;
				return Battle().Picker().SetEnemyMarkerByUnit(*unit);
			}
	}

	Ref<BattleUnit> _target;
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
		Pace{ "SecondChapter", 102006, 0, 1.5f }, Pace{ "Tactics", 1000001, 0, 1.5f }),
	[](const auto& row) { return row.param.name; });
