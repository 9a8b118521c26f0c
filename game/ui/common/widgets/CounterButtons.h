/// The buttons of Widget/Counter, beside a number that its owner chooses.
#pragma once

#include "engine/widget/Button.h"
#include "game/screens/FUnit.h"

class CounterButtons : public FUnit
{
	FIELDS(CounterButtons, kMinusTenBtn, kMinusBtn, kPlusBtn, kPlusTenBtn, kMaxBtn)

public:
	void SetRange(int count, int most);

private:
	Button *kMinusTenBtn = nullptr, *kMinusBtn = nullptr, *kPlusBtn = nullptr, *kPlusTenBtn = nullptr, *kMaxBtn = nullptr;
};
