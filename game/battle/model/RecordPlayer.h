/// Applies an answer's records to the fighters in the order in which they are shown: by group, timing and hit, not by Index.
/// It decides which record is a unit's last, and keeps the active list sorted as the turn bar shows it.
#pragma once

#include "game/battle/model/ApplyRecord.h"

#include <vector>

class RecordPlayer
{
public:
	RecordPlayer(const GameInfo& info, BattleField& field) : _info(info), _field(field) {}

	BattleStep PlayBattleStart(const BattleActionData& answer);
	/// The first group's records of one timing, all at once, without the first `skip` of them.
	BattleStep PlayTiming(const BattleActionData& answer, eBOCheckTimingType timing, size_t skip = 0);
	/// That, and then the skills that were triggered at this start.
	BattleStep PlayStart(const BattleActionData& answer, eBOCheckTimingType timing);
	/// All records on one unit, whomever they name.
	BattleStep PlayOn(const BattleActionData& answer, Fighter& receiver);
	/// The first group's hits, and those of units that join in at once.
	BattleStep PlayAction(const BattleActionData& answer);
	/// What follows the action, and all groups that PlayAction has left.
	BattleStep PlayActionAfter(const BattleActionData& answer);

	void ResetJoinData();
	/// Fighters forget the records that their last-hit pass would go through.
	void AllClearApplyData();
	void SortActiveUnits();

private:
	using Records = std::vector<AppliedRecord>;

	/// While several units attack one target, only the last blow of them all is its last.
	struct Join
	{
		eJoinAttackType type = eJoinAttackType::NONE;
		int64_t targetId = 0;
		int blowsLeft = 0;
		std::vector<size_t> playedGroups;
	};

	void Apply(const QuestUnitActionData& record, HitFlags flags, Records& out);
	void ApplyTimings(const ActionData& group, eBOCheckTimingType first, eBOCheckTimingType last, Records& out);
	void ApplyHits(const ActionData& group, Records& out);
	AppliedGroup ApplyAction(const ActionData& group);
	void SpendRelationGauge(const ActionData& group);
	void OpenJoin(const BattleActionData& answer);

	const GameInfo& _info;
	BattleField& _field;
	Join _join;
};
