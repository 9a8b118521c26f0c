/// The battle options that change a number while a hit or a heal is worked out, instead of writing records.
#pragma once

#include "game/battle/model/engine/BOContext.h"

/// Asks both parties of one hit or heal. Each call gives the sum of the options with one of `functions`, for the amount `base`.
struct BOModifiers
{
	using Functions = std::initializer_list<eBOFuncType>;

	BOContext& context;
	const Fighter& sender;
	const Fighter& receiver;
	const QuestUnitActionData& record;
	int skillId;

	/// The sender's options of this skill.
	float OnAction(float base, Functions functions) const;
	/// The sender's options of any skill.
	float OnAttack(float base, Functions functions) const;
	/// The receiver's options.
	float OnHit(float base, Functions functions) const;
};
