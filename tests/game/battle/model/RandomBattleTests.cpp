// Battles of every mode between random teams whose skills are made of random option rows. Whatever the rows say, a battle
// must stay sane. DRAVIX_BATTLES sets how many are fought, DRAVIX_FIRST_BATTLE the number of the first.
#include "game/battle/model/BattleLog.h"
#include "tests/support/Errors.h"
#include "tests/support/model/BattleGame.h"

#include <gtest/gtest.h>

namespace
{
// The world's seed is the battle's number divided by this, so battle 437 is fought in world 2.
// Changing it gives the old battle numbers other tables.
constexpr int kBattlesPerWorld = 200; // then the tables are made anew
// A battle cut off at this turn counts as undecided and not as a fault. One that stops undecided
// at another turn is a fault.
constexpr int kMaxTurns = 40;
constexpr int kOptions = 150;
constexpr int kSkills = 40;
constexpr int kUnits = 12;
constexpr int kStages = 24;

// An unset variable gives the default; one that doesn't begin with a number counts as 0, as atoi
// has it.
int FromEnvironment(const char* name, int otherwise)
{
	const char* text = std::getenv(name);
	return text ? std::atoi(text) : otherwise;
}

/// Tables that the packer would accept, and that no designer would write.
class RandomWorld
{
public:
	// Fills both tables and hands them to info, which keeps them alive after this object is gone.
	// All rolls come from one generator, so their order is part of what a seed means: one more
	// roll in the middle changes the rows made after it.
	RandomWorld(GameInfo& info, int seed) : _dice(static_cast<uint64_t>(seed))
	{
		for (int id = 1; id <= kOptions; id++)
			AddOption(id);
		for (int id = 1; id <= kSkills; id++)
			AddSkill(id);
		for (int id = 1; id <= kUnits; id++)
			AddUnitAndBoss(id);
		for (int id = 1; id <= kStages; id++)
			AddStage(id);
		// One counter serves several tables: it is an attribute, a relation's ID, a reward rank
		// and a raid boss's level. The inner loop gives each of the 16 pairs of attributes its
		// row.
		for (int mine = 1; mine <= 4; mine++)
		{
			for (int other = 1; other <= 4; other++)
				_table->UnitAttributes.Add(
					{ eUnitAttributeType(mine), eUnitAttributeType(other), Of({ 0.0f, 0.85f, 1.15f }), Of({ 0.8f, 1.3f }) });
			_table->UnitRelations.Add(
				{ .ID = mine, .UnitList = Ids(2, kUnits), .Order = 1, .RelationSkill = Roll(1, kSkills), .ChargeSPD = 3 });
			_table->TacticsRewards.Add({ .RwdRank = mine, .BossHP = mine * 2000 });
			_client->SchoolRaidBossLvs.Add({ mine, 0.5f * static_cast<float>(mine), 0.1f, Ids(1, kOptions) });
		}
		_table->ArenaPvPs.Add({ .TierID = 1 });
		// This fixed row lies just behind the random ones, at 151. Random lists stop at kOptions,
		// so no skill draws it; the config alone refers to it.
		_table->BattleOptions.Add(
			{ kOptions + 1, "eBOTiming_OnHit", "eBOFunc_RelationGaugeUp", "eBOTarget_Self", "", "", 1, 0, 0, 0, 15 });
		info.BattleConfig.RelationGaugeBOList = { kOptions + 1 };
		info.BattleConfig.Attr_Equal_All_BoList = { Roll(1, kOptions) };
		info.GameTable = _table;
		info.GameClientTable = _client;
	}

private:
	int Roll(int low, int high) { return _dice.IntInclusive(low, high); }
	// Each place in the list is equally likely, so a value is favoured by writing it several
	// times: "atk" stands three times among the seven entries for DmgBase. The list must not be
	// empty.
	template <class T>
	T Of(std::initializer_list<T> values)
	{
		return values.begin()[Roll(0, static_cast<int>(values.size()) - 1)];
	}
	template <NamedEnum E>
	std::string Name()
	{
		return std::string(MembersOf<E>()[static_cast<size_t>(Roll(0, static_cast<int>(MembersOf<E>().size()) - 1))].name);
	}
	// Calls itself once for each further id. The draws are independent, so Ids(3, 40) may give
	// "7/31/7", and users must cope with repeated ids.
	std::string Ids(int count, int highest)
	{
		return std::to_string(Roll(1, highest)) + (count > 1 ? "/" + Ids(count - 1, highest) : "");
	}

	/// A random name in one cell of the row, and then random values behind it until the packer would take the row.
	template <NamedEnum E>
	void FillCall(BattleOptionRow& row, TableText& cell)
	{
		// The cell must belong to the row, because the check judges the whole row with the trial
		// value in it. For the same reason the other cells must already be acceptable: a fault
		// elsewhere that this cell can't cure would keep the loop going forever.
		for (;;)
		{
			const std::string name = Name<E>() + "/";
			// One candidate of each kind, drawn anew for each name, so a name that fits nothing
			// costs at most 15 checks. Shuffling keeps one kind from winning whenever several
			// would pass.
			std::vector<std::string> values{ Name<eBuffType>(), Name<eBOHealType>(), Name<eBODmgRateType>(), Name<eBattleStats>(),
				Name<eBOCoolTime>(), Name<eBOTargetType>(), Name<eBOFuncType>(), Name<eBattleType>(), Name<eBattleDmgCondiType>(),
				Name<eUnitAttributeType>(), Name<eClassType>(), Name<eUnitDispositionType>(), Name<eBattleActionType>(),
				std::to_string(Of({ -1, 0, 1, 1, 2, 3, 4, 50 })), "all" };
			_dice.Shuffle(values);
			for (const std::string& value : values)
			{
				cell = name + value;
				const std::vector<std::string> faults = CheckBattleOptionRow(row);
				if (faults.empty())
					return;
				// The timing isn't changed here, so the way out is another name. Only the first
				// fault is looked at.
				if (faults[0].starts_with("CheckTimingType")) // no value will help
					break;
			}
		}
	}

	void AddOption(int id)
	{
		// Each row begins as an attack on an enemy during the action. The steps below replace one
		// cell at a time, each checked against the cells settled before it.
		BattleOptionRow row{ id, "eBOTiming_Action", "eBOFunc_Attack", "eBOTarget_Enemy", "", "", Roll(0, 1),
			Of({ 0, 0, -50, 50, 100 }), Roll(-1, 3), Of({ -1, 0, 1, 2, 2, 3, 9999 }),
			Of({ -50.0f, 0.0f, 1.0f, 2.0f, 12.5f, 40.0f, 40.0f, 100.0f, 300.0f }) };
		// Two rows of three get a new timing, the others stay at the action. Nothing limits the
		// redrawing, so the condition passed in must accept at least one of the 25 timings.
		const auto rollTiming = [&](const auto& fits) {
			if (Roll(0, 2) > 0)
				do
					row.CheckTimingType = EnumName(eBOCheckTimingType(Roll(1, 25)));
				while (!fits());
		};
		// The first rows are plain attacks and buffs, so that something happens to react to.
		if (id <= 10)
			row.BOFuncValue3 = 100;
		else if (id <= 50)
		{
			row.BOFuncType = (id <= 30 ? "eBOFunc_AddBuff/" : "eBOFunc_AddDeBuff/") +
				std::string(EnumName(eBuffType(id <= 30 ? Roll(4, 27) : Roll(29, 59))));
			// Here the function is settled and the timing must suit it. In the branch below it is
			// the other way round: first the timing, then a function that goes with it.
			rollTiming([&] { return CheckBattleOptionRow(row).empty(); });
		}
		else
		{
			// If this timing came through, FillCall would draw names without end.
			rollTiming([&] { return row.CheckTimingType != "eBOTiming_TurnEnded"; }); // when no function works
			FillCall<eBOFuncType>(row, row.BOFuncType);
		}
		// Rows 1 to 6 keep the enemy as their target. AddSkill opens each skill with one of rows 1
		// to 10, so a good part of the skills surely strike at the other side.
		if (id > 6)
			FillCall<eBOTargetType>(row, row.BOTarType);
		// Each of the two conditions is filled in one case of four, so 9 of 16 rows beyond the
		// tenth have none.
		for (TableText* conditions : { &row.BOSelfCondType, &row.BOTarCondType })
			if (id > 10 && Roll(0, 3) == 0)
				FillCall<eBOConditionType>(row, *conditions);
		_table->BattleOptions.Add(row);
	}

	void AddSkill(int id)
	{
		_table->UnitSkills.Add({ .ID = id,
			.Turn = Roll(0, 3),
			.SkillBtnType = Roll(0, 5) == 0 ? eActionBtnType::Passive : eActionBtnType::Active,
			.SkillAtkCnt = Roll(0, 3),
			.SkillAddAtkCnt = Roll(0, 2),
			.ChgTarFlag = Roll(0, 3) == 0,
			.SkillLevel = "d:10/p:10/b:10/h:10/t:1",
			.DmgBase = Of({ "atk", "atk", "atk", "def/spd", "hp", "costhp/nowhp", "" }),
			.BOList = Ids(1, 10) + "/" + Ids(Roll(1, 4), kOptions) });
	}

	// Units and bosses have these fields in common. A skill of 0 leaves the slot without a row,
	// since skill ids begin at 1.
	template <class Row>
	Row MakeFighterRow(int id)
	{
		Row row{ .ID = id };
		row.Disposition = eUnitDispositionType(Roll(1, 3));
		row.AttributeType = eUnitAttributeType(Roll(1, 4));
		row.ClassType = eClassType(Roll(1, 3));
		for (int* stat : { &row.ATK, &row.DEF })
			*stat = Roll(0, 3000);
		for (int* stat : { &row.CRATE, &row.CDMG, &row.CRES, &row.ACC, &row.EVD })
			*stat = Roll(0, 500);
		row.HP = Roll(100, 9000);
		// One fighter in 31 has no speed at all. FindFault still asks for a finite gauge.
		row.SPD = Roll(0, 30) == 0 ? 0 : Roll(60, 160);
		for (int* skill : { &row.SkillID1, &row.SkillID2, &row.SkillID3, &row.SkillID4 })
			*skill = Roll(0, kSkills);
		return row;
	}

	// Both tables use the ids 1 to 12, so a stage's MonsterID has a row in either, whether or not
	// the monster is a boss. The two rows are rolled separately and share little but the id.
	void AddUnitAndBoss(int id)
	{
		auto unit = MakeFighterRow<UnitRow>(id);
		unit.SkillAuraID = Roll(0, kSkills);
		_table->Units.Add(unit);
		auto boss = MakeFighterRow<BossRow>(id);
		boss.Icon = "boss_" + std::to_string(id);
		boss.WeakDebuff = "Poison/DefDown/Stun";
		_table->Bosss.Add(boss);
	}

	void AddStage(int id)
	{
		using enum eBattleType;
		const eBattleType mode = Of({ QUEST_CAMPAIGN, QUEST_CAMPAIGN, QUEST_DUNGEON, QUEST_ARENA_TOWER, QUEST_ROGUELITE,
			QUEST_SCHOOL_RAID, QUEST_TACTICS_ANALYSIS, QUEST_PREVIEW });
		const int rounds = Roll(1, 3);
		_table->Stages.Add({ .ID = id, .Type = mode, .Round = rounds, .MaxTurn = Roll(3, 30), .MaxNum = 4, .DeckID = 11 });
		// The key is unique within the stage: place 3 of round 2 gets 203. A boss can only stand
		// at place 1 of the last round, surely in the two modes named below and in half the cases
		// otherwise.
		for (int round = 1; round <= rounds; round++)
			for (int place = Roll(1, 4); place > 0; place--)
				_table->StageMonsters.Add({ .StageID = id,
					.IsRoguelite = 1,
					.MonKeyID = round * 100 + place,
					.Round = round,
					.MonsterID = Roll(1, kUnits),
					.IsBoss = round == rounds && place == 1 &&
						(mode == QUEST_SCHOOL_RAID || mode == QUEST_TACTICS_ANALYSIS || Roll(0, 1)),
					.Grade = 6,
					.Level = Roll(1, 60) });
	}

	Random _dice;
	std::shared_ptr<GameTable> _table = std::make_shared<GameTable>();
	std::shared_ptr<GameClientTable> _client = std::make_shared<GameClientTable>();
};

// Draws from the battle's own dice and not from the world's, so each battle of a world gets teams
// that depend on its number.
BattleSetup MakeRandomSetup(BattleGame& game, Random& dice)
{
	const auto team = [&] {
		std::vector<Pupil> pupils(static_cast<size_t>(dice.IntInclusive(1, 4)));
		for (Pupil& pupil : pupils)
			pupil = { dice.IntInclusive(1, kUnits), dice.IntInclusive(1, 60), 6, 0, dice.IntInclusive(1, 6) };
		return pupils;
	};
	const std::vector<Pupil> allies = team();
	// Four of the 28 possible draws, -3 to 0, lead to the arena; the rest name a stage.
	if (const int stage = dice.IntInclusive(-3, kStages); stage > 0)
		game.PrepareStage(stage, allies);
	else
		game.PrepareArena(allies, team());
	game.info.SkillPreviewTIDList = { allies[0].tableId };
	return MakeBattleSetup(game.info);
}

/// Whatever the engine has recorded must reach its receiver, once. The scene shows the same records.
class Bookkeeping
{
public:
	/// Names a record that was lost or counted twice; empty while there is none.
	std::string Check(const BattleModel& model, eBOCheckTimingType timing, const BattleStep& step)
	{
		using enum eBOCheckTimingType;
		// Collects what the steps have applied during a turn and compares it with what the engine
		// wrote down: at a start with the groups of that very step, at the turn's end with the
		// last turn of the replay data. A turn that ends the battle isn't compared.
		std::string fault;
		// Has to come before the collecting, or the records of the starting step itself would be
		// thrown away.
		if (timing == eBOTiming_RoundStart || timing == eBOTiming_TurnStart)
			_applied.clear();
		for (const AppliedGroup& group : step.groups)
			for (const auto* records : { &group.before, &group.hits, &group.after })
				for (const AppliedRecord& applied : *records)
					_applied.push_back(KeyOf(applied.record));
		if (timing == eBOTiming_RoundStart || timing == eBOTiming_TurnStart)
		{
			for (const AppliedGroup& group : step.groups)
				fault += Compare(model, group.data);
			if (step.groups.size() > 1)
				_applied.clear(); // the turn goes on with an answer of its own
		}
		else if (timing == eBOTiming_TurnEnded &&
			(step.endFlag == eBattleEndFlag::NextTurn || step.endFlag == eBattleEndFlag::NextRound))
			for (const ActionData& group : model.BattleReplayData().listBattleActionData.back()->ActionList)
				fault += Compare(model, group);
		return fault;
	}

private:
	using Key = std::tuple<int, int64_t, eBattleActionType, eBOCheckTimingType>;
	// The key tells which record it was and not what it did; amounts are left out.
	static Key KeyOf(const QuestUnitActionData& record)
	{
		return { record.Index, record.ReceiverID, record.ActionType, record.CheckTimingType };
	}

	std::string Compare(const BattleModel& model, const ActionData& group) const
	{
		using enum eBattleActionType;
		// A count of 0 means lost, 2 or more means applied again. Kinds that needn't show up as
		// applied are passed over, and so are receivers who aren't on the field. The first
		// mismatch ends the search.
		for (const QuestUnitActionData& record : group.QuestUnitActionList)
			if (record.ActionType != NONE && record.ActionType != UseSkillFlag && record.ActionType != JoinSkill &&
				!(record.ActionType == AddDebuff_RES && record.CheckTimingType == eBOCheckTimingType::eBOTiming_JoinSkill) &&
				model.Field().GetActiveUnit(record.ReceiverID) && std::ranges::count(_applied, KeyOf(record)) != 1)
				return EnumText(record.ActionType) + " at " + EnumText(record.CheckTimingType) + " reached " +
					std::to_string(record.ReceiverID) + " " + std::to_string(std::ranges::count(_applied, KeyOf(record))) +
					" times. ";
		return {};
	}

	// Carries over from step to step, so each battle needs a Bookkeeping of its own that sees the
	// steps in order.
	std::vector<Key> _applied;
};

/// Empty while all is well.
std::string FindFault(const BattleModel& model, eBOCheckTimingType timing, const BattleStep& step)
{
	const BattleField& field = model.Field();
	const Fighter* current = field.CurrentUnit;
	if (timing == eBOCheckTimingType::eBOTiming_TurnStart && current && !current->IsActive())
		return "A buried unit has the turn.";
	// A group without hits doesn't count as acting, so a fallen unit may still own one.
	if (timing == eBOCheckTimingType::eBOTiming_ActionAfter || timing == eBOCheckTimingType::eBOTiming_Action)
		for (const AppliedGroup& group : step.groups)
			if (const Fighter* actor = field.GetActiveUnit(group.data.CurActionUnitID);
				!group.hits.empty() && actor && !actor->IsActive())
				return "A buried unit acts.";
	if (timing != eBOCheckTimingType::eBOTiming_TurnStart)
		return {};
	// HP is judged only as a turn starts, not between the blows of an action. A TacticsRaidBoss
	// may stand at 0 HP without being dead.
	for (const Fighter* unit : field.ActiveUnitList)
	{
		const std::string name = "Unit " + std::to_string(unit->BattleUnitID) + " with " + std::to_string(unit->GetHP()) + " HP ";
		if (unit->GetHP() < 0 || unit->GetHP() > unit->MaxHp)
			return name + "is out of bounds.";
		if (!unit->IsDead && unit->GetHP() == 0 && unit->UnitType != eBattleUnitType::TacticsRaidBoss)
			return name + "is alive.";
		if (!std::isfinite(unit->CurrentSpd))
			return name + "has lost its gauge.";
	}
	return {};
}
} // namespace

TEST(RandomBattles, StaySane)
{
	AllowErrors("without end");
	AllowErrors("nobody is left"); // both sides may fall before the first turn
	const int first = FromEnvironment("DRAVIX_FIRST_BATTLE", 0);
	const int count = FromEnvironment("DRAVIX_BATTLES", 2000);
	BattleGame game;
	int decided = 0;
	for (int number = first; number < first + count; number++)
	{
		// A run that begins inside a world needs its tables, too: from battle 437 on, world 2 is
		// made at once and world 3 at battle 600.
		if (number == first || number % kBattlesPerWorld == 0)
			RandomWorld(game.info, number / kBattlesPerWorld);
		const auto seed = static_cast<uint64_t>(number);
		Random dice(seed);
		const BattleSetup setup = MakeRandomSetup(game, dice);
		const FightOptions plain{ .autoType = number % 5 == 0 ? eBattleAutoType::SEMI : eBattleAutoType::FULL,
			.maxTurns = kMaxTurns };

		BattleModel model(setup, seed);
		std::string fault;
		Bookkeeping books;
		// The watcher goes into a copy, so the descriptions below are made with the plain options
		// and don't call back into this model and its books.
		FightOptions watched = plain;
		watched.onStep = [&](eBOCheckTimingType timing, const BattleStep& step) {
			// Once a fault is found nothing more is checked, so the message names the earliest one
			// and its turn.
			if (fault.empty() && !(fault = FindFault(model, timing, step) + books.Check(model, timing, step)).empty())
				fault += " Turn " + std::to_string(model.Field().BattleTurn);
		};
		const eBattleEndFlag end = FightBattle(model, watched);
		decided += end != eBattleEndFlag::NONE;
		if (end == eBattleEndFlag::NONE && model.Field().BattleTurn != kMaxTurns)
			fault = "It stopped without an end.";
		// Fights the battle twice more, which is why only every twentieth is tested this way.
		if (number % 20 == 0 && DescribeBattle(setup, seed, plain) != DescribeBattle(setup, seed, plain))
			fault = "The same seed gives another battle.";
		ASSERT_TRUE(fault.empty() && CheckErrors()) << "Battle " << number << ": " << fault << "\n"
													<< DescribeBattle(setup, seed, plain);
	}
	if (count >= 1000)
	{
		// Of 2000 battles more than 400 must be decided. Short runs are exempt, as chance weighs
		// too much in them.
		EXPECT_GT(decided, count / 5) << "These battles are too tame to show anything.";
	}
}
