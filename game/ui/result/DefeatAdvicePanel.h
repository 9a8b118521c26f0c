/// On the result screen of a lost lesson: what the team lacks, and the way to train it.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

struct BattlePlan;
struct StageRow;
struct TeamAdvice;

/// Home to the pupils, where most of the advice can be followed. The way back leads to the preparation for the next try.
void GoToTraining(const StageRow& stage);
/// Home to the list of lessons, with the preparation for this one above it.
void GoToPreparation(const StageRow& stage);

class DefeatAdvicePanel : public FUnit
{
	FIELDS(DefeatAdvicePanel, kSuggestedLabel, kOwnLabel, kElementLabel, kTrainBtn, kTeamBtn)
	OPERATIONS(DefeatAdvicePanel, OnClick_TrainBtn, OnClick_TeamBtn)

public:
	void Show(const BattlePlan& plan, const TeamAdvice& advice);

private:
	void OnClick_TrainBtn() { GoToTraining(*_stage); }
	void OnClick_TeamBtn() { GoToPreparation(*_stage); }

	Label *kSuggestedLabel = nullptr, *kOwnLabel = nullptr, *kElementLabel = nullptr;
	Object *kTrainBtn = nullptr, *kTeamBtn = nullptr;
	const StageRow* _stage = nullptr;
};
