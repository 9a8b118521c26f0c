/*
 * Disables the minus buttons from 1 down and the plus buttons from `most` up.
 */
#include "game/ui/common/widgets/CounterButtons.h"

void CounterButtons::SetRange(int count, int most)
{
	for (Button* button : { kMinusTenBtn, kMinusBtn })
		button->SetEnabled(count > 1);
	for (Button* button : { kPlusBtn, kPlusTenBtn, kMaxBtn })
		button->SetEnabled(count < most);
}
