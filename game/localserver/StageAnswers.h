/// Offline answers about decks, stages and the tactics analysis.
#pragma once

#include "engine/core/DateTime.h"
#include "game/localserver/Answers.h"

class DeckData;
struct StageRow;

class StageAnswers : protected Answers
{
public:
	explicit StageAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqSetUnitDeck(const DeckData& deck);
	int Proc_ReqStageStart(int stageId, int multiple, const DeckData& deck);
	/// Counts GameInfo::SelectMultipleIndex times. A defeat costs nothing.
	int Proc_ReqStageEnd(int stageId, bool isClear, int clearTime, int starCount);

	int Proc_ReqTacticsStageStart();
	/// Damage below the first rank ends as a battle without rewards.
	int Proc_ReqRTacticsStageEnd(int totalDamage);

private:
	/// Whether the battle outlasted the day whose ticket it was begun with.
	bool IsPaidByYesterday(const StageRow& stage) const;
	void GrantExp(const StageRow& stage, const DeckData& deck, int multiple);
	void GrantDrops(const StageRow& stage, int multiple);
	void RecordClear(const StageRow& stage, int starCount, int multiple);
	void GrantTacticsDraws(int groupId, int draws);

	DateTime _startTime; // of the battle that is being fought
};
