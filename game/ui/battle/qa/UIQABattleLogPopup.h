/// The testers' log of a battle: every recorded action so far, with its effects and totals.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/screens/FComponent.h"

class ActionData;
class BattleModel;

/// The lines of one action, with colour markup.
std::string DescribeActionForQA(const BattleModel& model, const ActionData& action);

class UIQABattleLogPopup : public FComponent
{
	FIELDS(UIQABattleLogPopup, kLogLabel, kScrollView)

public:
	void Renewal() override;

private:
	Label* kLogLabel = nullptr;
	ScrollView* kScrollView = nullptr;
};
