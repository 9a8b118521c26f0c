/// Runs battle options at their timings: the steps of an action, the numbering of hits, and reactions. Re-entrant: a function
/// that an option applies may start reactions or a whole action again.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// Why a unit acts outside its own turn.
struct BOActionCause
{
	bool isCounter = false;
	bool isJoin = false;
	int64_t joinSenderID = 0; // whose skill called the join
	bool ignoreCoolTime = false;
};

/// One unit's use of one skill. The steps may come in separate requests.
struct ActionCycle
{
	BOContext& context;
	eBattleAction action;
	Fighter& unit;
	Fighter* pickUnit;
	BOActionCause cause{};

	/// Opens the action's group, makes the skill the current one and starts its cool-time.
	void Before() const;
	/// The hits, and what follows the last of them.
	void Action() const;
	void JoinSkill() const;
};

/// Runs one option on the targets that it chooses.
void Execute(BOContext& context, const BattleOptionData& option, Fighter& sender, Fighter* pickUnit, BOActionCause cause = {});
/// Runs the options of a timing, in the order of the unit's list. A `skillId` of 0 stands for any skill.
void Execute(BOContext& context, eBOCheckTimingType timing, int skillId, Fighter& sender, Fighter* pickUnit);
/// Runs one option on given targets, and numbers its hits. Its records carry `timing`.
void SetExecute(BOContext& context, eBOCheckTimingType timing, const BattleOptionData& option, Fighter& sender,
	std::span<Fighter* const> targets, BOActionCause cause);

/// The owner's reactions to one record; `other` is that record's other party. Their records carry its timing and hit number.
void PostSkillBOExecute(BOContext& context, eBOCheckTimingType timing, Fighter& owner, Fighter& other,
	const QuestUnitActionData& trigger, int skillId = 0);
/// The unit's options of a timing that needs no record, as far as cool-times and blocks let them fire.
void PostSkillBOExecute(BOContext& context, eBOCheckTimingType timing, eBOCheckTimingType recordTiming, Fighter& unit);
