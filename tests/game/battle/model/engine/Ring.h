/// A small battle put together by hand, for tests of the engine: the allies A, B, C against the monsters X, Y, Z.
///
/// All six have 1000 HP, 400 ATK, 100 SPD and no other stats, and three skills with cool-times 0, 3 and 4. Nothing is critical
/// and damage has no spread, so a plain attack deals 400. It is A's turn.
#pragma once

#include "game/battle/model/engine/BOContext.h"
#include "game/battle/model/engine/BOExecuteManager.h"
#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"

#include <deque>
#include <gtest/gtest.h>

/// An option as a table writes it, without the prefixes of the names.
struct Option
{
	std::string function;
	float v3 = 0;
	std::string target = "Enemy";
	int v1 = 0;
	int v2 = 0;
	int rate = 0;
	std::string timing = "Action";
	std::string self{};  // one condition, or several with "&&eBOCond_" between them
	std::string other{}; // the same for the target
	int skill = 1;
	bool ignoresCoolTime = false;

	BattleOptionData Data() const;
};

inline const Option kAttack{ "Attack", 100 };

/// Draws the given shares of each range first.
struct LoadedDice : Random
{
	LoadedDice() : Random(1) {}
	uint32_t Next() override;

	std::deque<double> next;
};

struct Ring
{
	Ring();

	GameTable table;
	GameConfig gameConfig;
	BattleConfig config;
	LoadedDice dice;
	StageRow stage;
	BattleField field{ table, gameConfig, config, dice };
	Fighter A{ config }, B{ config }, C{ config }, X{ config }, Y{ config }, Z{ config };
	BOExecuteManager engine{ field };
	BOContext& context = engine.Context();

	static int& Stat(Fighter& unit, eBattleStats stat) { return unit.OriginStats[static_cast<size_t>(stat)]; }
	static void Give(Fighter& unit, const Option& option) { unit.BattleOption.BattleOptionList.push_back(option.Data()); }
	/// An option without a skill.
	static void Give(Fighter& unit, const char* timing, Option option);
	static void Bury(Fighter& unit);
	static void MakeBoss(Fighter& unit, eBattleUnitType type = eBattleUnitType::Boss);
	static void SetSkillLevel(Fighter& unit, const SkillLevelUpData& step);
	/// Puts a buff on the display list; its own unless a caster is named.
	void Hold(Fighter& unit, eBuffType type, float value = 0, int turns = 2, const Fighter* caster = nullptr);
	/// As if the engine had recorded it in this action.
	void Note(
		eBattleActionType type, const Fighter& sender, const Fighter& receiver, int v1 = 0, int v2 = 0, float v3 = 0, int v4 = 0);
	/// The unit uses the relation skill, which has the id 9, with these members.
	static void Relate(Fighter& unit, std::vector<int> members);

	/// A's action up to its last hit, with X picked.
	const BattleActionData& Act(eBattleAction action = eBattleAction::Skill_1);

private:
	int _nextBuffId = 100;
};

using Preparation = void (*)(Ring&);
inline void AsItIs(Ring&) {}

/// "A" for the id 1.
std::string NameOf(int64_t id);
/// "Damage X 1000 600 400, AddBuffDebuff X Stun 2": type, receiver, and the first three values without zeros at the end. A bar
/// stands between groups.
std::string Describe(const BattleActionData& answer);
