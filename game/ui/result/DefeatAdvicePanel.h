/// On the result screen of a lost lesson: what the team lacks, and the way to train it.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

struct BattlePlan;

/// Home to the pupils, where most of the advice can be followed.
void GoToTraining();

class DefeatAdvicePanel : public FUnit
{
	FIELDS(DefeatAdvicePanel, kSuggestedLabel, kOwnLabel, kElementLabel)
	OPERATIONS(DefeatAdvicePanel, OnClick_TrainBtn)

public:
	void Show(const BattlePlan& plan);

private:
	void OnClick_TrainBtn() { GoToTraining(); }

	Label *kSuggestedLabel = nullptr, *kOwnLabel = nullptr, *kElementLabel = nullptr;
};
