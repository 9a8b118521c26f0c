#include "TestGame.h"
#include "game/rules/BattleRules.h"
#include "game/rules/RandomPicks.h"

#include <set>

// Turns ---------------------------------------------------------------------------------------------------------------

struct FakeUnit
{
	// The order of the fields matters, because OrderOfTheTurnBar fills type, position and gauge by
	// place.
	eBattleUnitType UnitType = eBattleUnitType::Player;
	int PosIndex = 0;
	float CurrentSpd = 0;
	float speed = 100;
	bool IsDead = false;
	bool isShown = true;

	bool IsActive() const { return isShown; }
	// The time until the gauge reaches 1000. It is negative for a gauge beyond 1000 and infinite
	// at speed 0, and tests below use both.
	float GetCalcSPD() const { return (1000 - CurrentSpd) / speed; }
	void FallCurrentSPD(float time) { CurrentSpd += speed * time; }
};

TEST(Turns, TheFastestFillsItsGauge)
{
	const BattleConfig config;
	// Time to a full gauge: 2 for a, 3.5 for b and 100 for the slow one. The dead unit would need
	// 3 and is ignored, as is the null entry.
	FakeUnit a{ .CurrentSpd = 800 }, b{ .CurrentSpd = 650 }, dead{ .CurrentSpd = 700, .IsDead = true },
		slow{ .CurrentSpd = 0, .speed = 10 };
	const std::vector<FakeUnit*> units{ &b, nullptr, &a, &dead, &slow };
	EXPECT_EQ(GetFastUnitSPD(config, units), 2);
	// Moves the living on by the shortest time, 2, so b gains 200 and the slow unit 20.
	SortUnitWithSpeed(config, units);
	EXPECT_EQ(a.CurrentSpd, 1000);
	EXPECT_EQ(b.CurrentSpd, 850);
	EXPECT_EQ(slow.CurrentSpd, 20);
	EXPECT_EQ(dead.CurrentSpd, 700);
	// a now needs -1. Applied as it is, that would take b back to 750.
	a.CurrentSpd = 1100; // nobody goes back in time
	SortUnitWithSpeed(config, units);
	EXPECT_EQ(b.CurrentSpd, 850);

	FakeUnit stuck{ .speed = 0 };
	// A unit that never gets there leaves the answer at 1000 instead of infinity.
	EXPECT_EQ(GetFastUnitSPD(config, std::vector{ &stuck }), 1000);
}

TEST(Turns, OrderOfTheTurnBar)
{
	using enum eBattleUnitType;
	// The fuller gauge goes first. At equal gauges the monster comes before the players, even
	// before one with a lower position, and among the players the lower position wins.
	const FakeUnit enemy{ Monster, 1, 500 }, first{ Player, 0, 500 }, second{ Player, 1, 500 }, fast{ Player, 3, 501 };
	const FakeUnit* order[] = { &fast, &enemy, &first, &second };
	for (size_t i = 1; i < std::size(order); i++)
	{
		EXPECT_TRUE(SortBattleInfo(*order[i - 1], *order[i])) << i;
		EXPECT_FALSE(SortBattleInfo(*order[i], *order[i - 1])) << i;
	}
	// A sort needs a comparison that is false for a unit and itself.
	EXPECT_FALSE(SortBattleInfo(first, first));
}

TEST(Turns, Enemies)
{
	using enum eBattleUnitType;
	FakeUnit ally, boss{ .UnitType = Boss }, dead{ .UnitType = Monster, .IsDead = true },
		hidden{ .UnitType = Monster, .isShown = false };
	const std::vector<FakeUnit*> all{ &ally, &boss, &dead, &hidden };
	// Dead and hidden units are no targets. Seen from NetPlayer the enemy is the player's unit,
	// not the boss.
	EXPECT_EQ(GetActiveEnemyList(Player, all), std::vector{ &boss });
	EXPECT_EQ(GetActiveEnemyList(NetPlayer, all), std::vector{ &ally });
}

// Recorded actions ----------------------------------------------------------------------------------------------------

/// The kinds that a test accepts, as numbers.
template <class Test>
static std::set<int> Accepted(const Test& test)
{
	std::set<int> kinds;
	// Kinds numbered 60 or higher are not tried, so the bound has to grow with the enums.
	for (int kind = 0; kind < 60; kind++)
		if (test(kind))
			kinds.insert(kind);
	return kinds;
}

TEST(Actions, Kinds)
{
	using Kinds = std::set<int>;
	const auto kind = [](int number) { return static_cast<eBattleActionType>(number); };
	// The rule reads these two members by name.
	struct Record
	{
		eBattleActionType ActionType;
		int64_t ReceiverID;
	};
	EXPECT_EQ(Accepted([&](int n) { return IsDamageActionData(kind(n), false); }), (Kinds{ 10, 11, 12, 13 }));
	EXPECT_EQ(Accepted([&](int n) { return IsDamageActionData(kind(n), true); }), (Kinds{ 10, 11, 12, 13, 14 }));
	EXPECT_EQ(Accepted([&](int n) {
		return IsDamageActionDataWithUnitID(Record{ kind(n), 5 }, 5);
	}),
		(Kinds{ 10, 11, 12, 13, 14, 33 }));
	// With another receiver no kind is accepted, whatever its number.
	EXPECT_EQ(Accepted([&](int n) { return IsDamageActionDataWithUnitID(Record{ kind(n), 5 }, 6); }), Kinds());
	EXPECT_EQ(Accepted([&](int n) { return IsHPVariation(kind(n)); }), (Kinds{ 10, 11, 12, 13, 15, 17, 19, 20, 35, 36 }));
	EXPECT_EQ(Accepted([&](int n) { return IsTurnGaugeVariation(kind(n)); }), (Kinds{ 21, 22 }));
	EXPECT_EQ(Accepted([&](int n) { return IsOnlyDamageActionType(kind(n)); }), (Kinds{ 14, 15, 16, 17, 18 }));
	EXPECT_EQ(Accepted([&](int n) { return IsShieldDamage(kind(n)); }), (Kinds{ 14, 16, 18 }));
	// The three results, 14, 16 and 18, are just the kinds that IsShieldDamage accepts.
	for (const auto& [damage, shielded] : { std::pair(17, 18), { 15, 16 }, { 10, 14 } })
		EXPECT_EQ(GetConvertShieldDamageType(kind(damage)), kind(shielded));
	EXPECT_EQ(GetBattleActionStrID(eBattleActionType::WeakDamage), "BattleAction_WeakDamage");
	EXPECT_EQ(GetBattleDmgTypeStrID(eBattleActionDmgType::DotDmg_Burn), "BattleDmgType_DotDmg_Burn");
	EXPECT_EQ(GetBattleHealTypeStrID(eBattleActionHealType::DrainHeal), "BattleHealType_DrainHeal");
}

// Conditions and buffs ------------------------------------------------------------------------------------------------

TEST(Conditions, Comparisons)
{
	// The columns stand for 1 against 2, 2.5 against 2.5 and 3 against 2. A comparison outside the
	// enum passes like None.
	const struct
	{
		eCompareType compare;
		bool below, equal, above;
	} cases[] = {
		{ eCompareType::None, true, true, true },
		{ eCompareType::Equal, false, true, false },
		{ eCompareType::NotEqual, true, false, true },
		{ eCompareType::Less, true, false, false },
		{ eCompareType::LessEqual, true, true, false },
		{ eCompareType::More, false, false, true },
		{ eCompareType::MoreEqual, false, true, true },
		{ static_cast<eCompareType>(9), true, true, true },
	};
	for (const auto& c : cases)
	{
		EXPECT_EQ(CompareCheckWithValue(c.compare, 1, 2), c.below) << static_cast<int>(c.compare);
		EXPECT_EQ(CompareCheckWithValue(c.compare, 2.5f, 2.5f), c.equal) << static_cast<int>(c.compare);
		EXPECT_EQ(CompareCheckWithValue(c.compare, 3, 2), c.above) << static_cast<int>(c.compare);
	}
}

TEST(Conditions, TheDeadAreCountedOneByOne)
{
	FakeUnit alive, dead{ .IsDead = true };
	using Units = std::vector<FakeUnit*>;
	// The count is compared after each dead unit, not at the end. The first one makes it 1, which
	// already fails "at least 2".
	EXPECT_FALSE(CheckUnitDieCount(2, eCompareType::GreaterEqual, Units{ &dead, &dead }));
	EXPECT_FALSE(CheckUnitDieCount(1, eCompareType::LessEqual, Units{ &dead, &alive, &dead }));
	EXPECT_TRUE(CheckUnitDieCount(1, eCompareType::LessEqual, Units{ &alive, &dead }));
	// With no units the answer is false, even though 0 equals 0.
	EXPECT_FALSE(CheckUnitDieCount(0, eCompareType::Equal, Units{}));
}

TEST(Conditions, Buffs)
{
	// Offers the two calls that the buff rules make. A buff that is present is worth half the
	// value, one that is missing 0.
	struct Buffs
	{
		std::set<eBuffType> kinds;
		bool HasBuff(eBuffType kind) const { return kinds.contains(kind); }
		float CalcBuff(int value, eBuffType kind) const { return HasBuff(kind) ? static_cast<float>(value) * 0.5f : 0; }
	};
	using enum eBuffType;
	EXPECT_TRUE(IsUnitNotControl(Buffs{ { Sleep } }));
	EXPECT_FALSE(IsUnitNotControl(Buffs{ { Confuse } }));
	EXPECT_TRUE(IsForcedTargetChange(Buffs{ { Provocation } }));
	EXPECT_FALSE(IsUnitBaseCamState(Buffs{ { Provocation } }));
	const Buffs buffs{ { AtkUp, AtkDown } };
	const eBuffType asked[] = { AtkUp, AtkDown, DefUp };
	// AtkUp and AtkDown add 5 each and DefUp adds nothing. The rule only sums up, so any sign must
	// come from CalcBuff.
	EXPECT_EQ(CalcStats(10, &buffs, asked), 10);
	EXPECT_EQ(CalcStats(10, &buffs, {}), 0);
	// A null pointer does not tell the template its type, so it is named here.
	EXPECT_EQ(CalcStats<Buffs>(10, nullptr, asked), 0);
	EXPECT_TRUE(IsDescValFloorTypeBuff(DmgBlockCount));
}

// Targets -------------------------------------------------------------------------------------------------------------

struct Targets : TestGame
{
};

TEST_F(Targets, Cursors)
{
	const auto target = [](int number) { return static_cast<eBOTargetType>(number); };
	EXPECT_EQ(Accepted([&](int n) { return IsFixTargetType(target(n)); }), (std::set{ 1, 30, 31, 32, 33, 34 }));
	EXPECT_EQ(Accepted([&](int n) { return IsEnemyTargetType(target(n)); }), (std::set{ 7, 8, 11, 15, 18, 22, 29 }));

	// A damage base makes the first skill an attack. The second has none and counts as help.
	tables->UnitSkills.Add({ .ID = 1, .DmgBase = "ATK" });
	tables->UnitSkills.Add({ .ID = 2 });
	const UnitSkillData attack(info, 1, 0, 1), help(info, 2, 0, 1);
	// A count of 100 means all targets, as 99 against 100 shows. Target 12 depends on the skill:
	// an attack gets 6 or 7, help gets 3.
	const struct
	{
		const UnitSkillData& skill;
		int target;
		int count;
		int expected;
	} cases[] = {
		{ attack, 1, 1, 1 },
		{ attack, 2, 1, 4 },
		{ attack, 3, 99, 2 },
		{ attack, 3, 100, 3 },
		{ attack, 4, 1, 4 },
		{ attack, 5, 1, 5 },
		{ help, 6, 1, 2 },
		{ help, 7, 1, 6 },
		{ help, 8, 100, 7 },
		{ attack, 12, 100, 7 },
		{ attack, 12, 1, 6 },
		{ help, 12, 1, 3 },
	};
	for (const auto& c : cases)
	{
		// The option that matters is the second, so the rule has to search by timing and not take
		// the first.
		std::vector<BattleOptionData> options(2); // the first works at another time
		options[1].BOCheckTimingType = eBOCheckTimingType::eBOTiming_Action;
		options[1].BOTargetType = target(c.target);
		options[1].BOTargetValue = c.count;
		EXPECT_EQ(static_cast<int>(GetActionCursorType(&c.skill, options)), c.expected) << c.target << " x" << c.count;
	}
	EXPECT_EQ(GetActionCursorType(nullptr, {}), eActionCursorType::NONE);
}

// Chance --------------------------------------------------------------------------------------------------------------

TEST(Chance, FollowsTheWeights)
{
	// Weights 1, 0 and 2 should split 3000 draws into about 1000, none and 2000. The standard
	// deviation is near 26, so a margin of 130 is five times that.
	const RandomRow rows[] = { { .Prob = 1 }, { .Prob = 0 }, { .Prob = 2 } };
	const std::vector<const RandomRow*> list{ &rows[0], &rows[1], &rows[2] };
	// The fixed seed makes the draws the same in each run.
	Random random(3);
	std::map<const RandomRow*, int> wins;
	for (int i = 0; i < 3000; i++)
		wins[GetRandomDrop(random, list)]++;
	EXPECT_NEAR(wins[&rows[0]], 1000, 130);
	EXPECT_EQ(wins[&rows[1]], 0);
	EXPECT_NEAR(wins[&rows[2]], 2000, 130);
	// A single row is returned even though its weight is 0.
	EXPECT_EQ(GetRandomDrop(random, std::span(list).subspan(1, 1)), &rows[1]) << "the only row";
	EXPECT_EQ(GetRandomDrop(random, {}), nullptr);
}

TEST_F(Targets, CameraMoves)
{
	const auto move = [this](int unit) {
		// The nines show whether the vectors were written, and the 7 passed below is the time
		// returned when no row fits.
		Vec3 start{ 9, 9, 9 }, end = start;
		const float time = GetCameraRndData(info, eSkillCameraType::LOOK_ROUND, unit, start, end, 7);
		return std::tuple(time, start, end);
	};
	EXPECT_EQ(move(5), std::tuple(7.0f, Vec3(9, 9, 9), Vec3(9, 9, 9)));
	// This row names no unit and serves unit 5, which has no row of its own for this camera type.
	clientTables->CameraRnds.Add({ .ID = 1, .Type = eSkillCameraType::LOOK_ROUND, .OffSetX = 1, .OffSetY2 = 2, .Time = 0.5f });
	// Unit 6 has its own row, which is taken instead of the general one, so the time is 3.
	clientTables->CameraRnds.Add({ .ID = 2, .Type = eSkillCameraType::LOOK_ROUND, .TableID = 6, .Time = 3 });
	// Fits unit 5 but belongs to another camera type, so it must not be picked.
	clientTables->CameraRnds.Add({ .ID = 3, .Type = eSkillCameraType::LOOK_FRONT, .TableID = 5, .Time = 4 });
	EXPECT_EQ(move(5), std::tuple(0.5f, Vec3(1, 0, 0), Vec3(0, 2, 0)));
	EXPECT_EQ(std::get<0>(move(6)), 3);
}
