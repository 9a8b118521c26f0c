/// Offline answers about decks, stages and the tactics analysis.
#pragma once

#include "engine/core/DateTime.h"
#include "game/localserver/Answers.h"
#include "schema/ItemEnums.h"

class DeckData;
struct StageRow;

class StageAnswers : protected Answers
{
public:
	explicit StageAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqSetUnitDeck(const DeckData& deck);
	/// Self-study and instant clears may use slips: one for each clear, taken with the victory.
	int Proc_ReqStageStart(int stageId, int multiple, const DeckData& deck, bool usesSlips = false);
	/// Counts GameInfo::SelectMultipleIndex times. A defeat costs nothing.
	int Proc_ReqStageEnd(int stageId, bool isClear, int clearTime, int starCount);

	int Proc_ReqTacticsStageStart();
	/// Damage below the first rank ends as a battle without rewards.
	int Proc_ReqRTacticsStageEnd(int totalDamage);

private:
	void Pay(eTICKETTYPE kind, int64_t amount);
	/// A battle that outlasts midnight keeps the bonuses under which it was entered.
	DateTime BattleDay() const;
	int WithBonus(const StageRow& stage, eAccountOptionType type, int amount) const;
	void GrantExp(const StageRow& stage, const DeckData& deck, int multiple);
	void GrantDrops(const StageRow& stage, int multiple);
	void RecordClear(const StageRow& stage, int starCount, int multiple);

	DateTime _startTime; // of the battle that is being fought
	int _cost = 0;       // in its own tickets, as the start button has named it
	int _slips = 0;      // that it costs
};
