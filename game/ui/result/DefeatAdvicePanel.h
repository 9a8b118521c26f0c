/// On the result screen of a lost lesson: what the team lacks, and the way to train it.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

struct BattlePlan;
class GameInfo;
struct StageRow;
class UnitData;

struct DefeatAdvice
{
	enum class eCure
	{
		Team,   // others should go
		Skills, // automatic play kept them back, and does so no more
		Training,
		Levels,
		Cores,
	};

	eCure cure = eCure::Training;
	std::string text;
	std::vector<const UnitData*> pupils = {}; // whom it trains, the most urgent first
};

/// What would have helped a team that has lost.
DefeatAdvice GetDefeatAdvice(const GameInfo& info, const BattlePlan& plan);

/// Home to the pupils, where most of the advice can be followed. The way back leads to the preparation for the next try.
void GoToTraining(const StageRow& stage);
/// Home to the list of lessons, with the preparation for this one above it.
void GoToPreparation(const StageRow& stage);

/// Of the guide's pages on defeats, the one that helps this team most: 1 for levels, 2 for cores, 3 for elements. 0 if none
/// does, because others should have come along or the skills should have been used.
int GetDefeatPage(const GameInfo& info, const BattlePlan& plan);

/// Whoever has hardly learnt anything beside these enemies, though he could.
bool IsBeginner(const GameInfo& info, const BattlePlan& plan, const UnitData& unit);
/// Whether there is one in the team.
bool HasBeginners(const GameInfo& info, const BattlePlan& plan);

class DefeatAdvicePanel : public FUnit
{
	FIELDS(DefeatAdvicePanel, kSuggestedLabel, kOwnLabel, kElementLabel, kTrainBtn, kTeamBtn)
	OPERATIONS(DefeatAdvicePanel, OnClick_TrainBtn, OnClick_TeamBtn)

public:
	void Show(const BattlePlan& plan);

private:
	void OnClick_TrainBtn() { GoToTraining(*_stage); }
	void OnClick_TeamBtn() { GoToPreparation(*_stage); }

	Label *kSuggestedLabel = nullptr, *kOwnLabel = nullptr, *kElementLabel = nullptr;
	Object *kTrainBtn = nullptr, *kTeamBtn = nullptr;
	const StageRow* _stage = nullptr;
};
