/// Offline answers about decks, stages and the tactics analysis.
#pragma once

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
	void GrantExp(const StageRow& stage, const DeckData& deck, int multiple);
	void GrantDrops(const StageRow& stage, int multiple);
	void RecordClear(const StageRow& stage, int starCount, int multiple);
	void GrantTacticsDraws(int groupId, int draws);
};
