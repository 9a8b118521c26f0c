/// On the result screen of a lost lesson: what the team lacks, and the way to train it.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

struct BattlePlan;
class GameInfo;

/// Home to the pupils, where most of the advice can be followed.
void GoToTraining();

/// Of the guide's pages on defeats, the one that helps this team most: 1 for levels, 2 for cores, 3 for elements.
int GetDefeatPage(const GameInfo& info, const BattlePlan& plan);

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
