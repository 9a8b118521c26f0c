/// A battle without a window. Each step asks the engine, applies its records to the fighters at once, and returns what it
/// did; the scene then shows that step and only afterwards asks for the next. The model has no clock, so the same setup,
/// seed and choices give the same battle whether it is shown, skipped or fought by a test.
///
///     NextRound(); AddActiveUnit(); BattleStart() in the first round; RoundStart();
///     for each turn:
///         TurnStart()               its endFlag is set: UnitActionAfter(), and on to TurnEnd()
///         Choose()                  Pass: on to TurnEnd();  Ask: wait for the player
///         UnitActionBefore(); UnitAction(); UnitActionAfter();
///         TurnEnd()                 its endFlag: NextTurn, NextRound (from the top), BattleWin or BattleLose
///
/// FightBattle in BattleDriver.h is that loop. The model insists on no order, for the tutorial leaves steps out.
///
/// A replay is driven by the very same calls: they take the stored answers instead of asking the engine, and Choose gives
/// what was done then. It promises the same blows and verdict, not the same gauges or cool-times.
#pragma once

#include "engine/core/Random.h"
#include "game/battle/model/BattleField.h"
#include "game/battle/model/BattleSetup.h"
#include "game/battle/model/BattleStep.h"
#include "game/battle/model/RecordPlayer.h"
#include "game/battle/model/TurnChoice.h"
#include "game/state/ReplayData.h"

#include <memory>
#include <span>
#include <vector>

class BOExecuteManager;

class BattleModel
{
public:
	BattleModel(BattleSetup setup, uint64_t seed);
	BattleModel(const BattleModel&) = delete;
	BattleModel& operator=(const BattleModel&) = delete;
	~BattleModel();

	/// Unit lists, current unit, round, turn and raid total. The active list is re-sorted by every step: copy it to keep it.
	const BattleField& Field() const { return _field; }
	/// Its `allies` and `enemies` are the live fighters, also those that have left the lists. They never move.
	const BattleSetup& Setup() const { return _setup; }
	/// Of any round, dead or alive; null for an unknown id.
	const Fighter* FindFighter(int64_t battleUnitId) const;

	// Rounds -----------------------------------------------------------------------------------------------------------

	/// Clears the field and lets the round's wave enter (those enemies are IsActive then). Also before the first round.
	void NextRound();
	/// Fills the active list and starts the gauges.
	void AddActiveUnit();
	/// Auras and line-up bonuses.
	BattleStep BattleStart();
	BattleStep RoundStart();

	// Turns ------------------------------------------------------------------------------------------------------------

	/// The fastest unit becomes the current one. That is null if nobody stands, and in a replay for a turn that was passed.
	BattleStep TurnStart();
	/// Draws random numbers: call it once at the hand-over, and again only when auto is switched on during an Ask.
	/// `focusId` is the enemy that the player tapped during automatic play, or 0.
	TurnChoice Choose(eBattleAutoType autoType, int64_t focusId = 0);
	/// Whom the current unit's action will reach if only their rank decides, as in "the ally with the highest ATK". Else empty.
	FighterList GetRankedTargets(eBattleAction action) const;
	/// NONE until the turn's action is committed.
	eBattleAction CommittedAction() const { return _questAction; }
	/// Commits the action; a second one in the same turn gives an empty step. With an `actorId` that unit takes the turn.
	BattleStep UnitActionBefore(eBattleAction action, int64_t pickId = 0, int64_t actorId = 0);
	/// The first group is the actor's; further ones are of units that join in at once.
	BattleStep UnitAction();
	/// The first group has only `after`; further ones are counters, triggered skills and joins, to be played one by one.
	BattleStep UnitActionAfter();
	/// Buries the dead: they are no longer IsActive. The endFlag is NONE only when a replay has run out.
	BattleStep TurnEnd();

	// The end ----------------------------------------------------------------------------------------------------------

	/// What a win earns by the stage's star type.
	int GetStars() const;
	/// The answers so far, and nothing else filled in. Of a replay: the stored one.
	const ReplayData& BattleReplayData() const { return _setup.replay ? *_setup.replay : _recording; }
	/// The recording of a won tower battle with stage, turn and team, ready for ToBytes.
	ReplayData GetTowerReplay() const;

	bool IsRePlay() const { return _setup.replay != nullptr; }
	/// How many of the stored answers have been taken.
	int ReplayPosition() const { return static_cast<int>(_replayed); }

	// Tutorial and QA --------------------------------------------------------------------------------------------------

	void SetTurnGauge(int64_t battleUnitId, float gauge);
	/// Advances all gauges until one is full.
	void SortUnitWithSpeed();
	/// For the listed Unit rows of one side, except `senderTableId`. The preview always fills them, the sender's too.
	void SetUnitRelationSkillGauge(bool isAlly, std::span<const int> tableIds, int senderTableId, float gauge);
	QASwitches& QA() { return _field.QA; }
	/// These two work only while a player's unit waits for a choice.
	BattleStep QATestAddBuff(int64_t targetId, int64_t casterId, eBuffType type, float value, int turns);
	BattleStep QATestClearBuff(int64_t targetId, bool isDeBuff);

private:
	/// The replay's next stored answer; an empty one when it has run out.
	const BattleActionData& NextStored();
	/// `earlier` are records of the same turn that the engine has handed over before.
	void Record(const BattleActionData& answer, std::span<const QuestUnitActionData> earlier = {});
	BattleStep PlayStart(const BattleActionData& answer, eBOCheckTimingType timing);
	Fighter* GetFastUnit() const;
	TurnChoice ChooseAsStored() const;
	bool IsDecided() const;
	bool IsTacticsTurnLimit() const;
	bool WaitsForPlayer() const;

	BattleSetup _setup;
	Random _random;
	BattleField _field;
	std::unique_ptr<BOExecuteManager> _engine;
	RecordPlayer _player;
	eBattleAction _questAction = eBattleAction::NONE;
	std::vector<QuestUnitActionData> _turnStartRecords; // burns and the like, for the recording of the turn
	size_t _turnEndRecords = 0;                         // of this answer, applied already: the tutorial ends a turn twice
	ReplayData _recording;
	size_t _replayed = 0;
	const BattleActionData* _stored = nullptr; // the replay's answer for this turn
};
