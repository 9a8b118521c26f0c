/// A bar that fills from 0 to 1, with a text and a mark at its end where the screen wants them.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

#include <string>

class UIGaugeUnit : public FUnit
{
public:
	FIELDS(UIGaugeUnit, kGaugeSpr, kTextLabel, kFocusObj)

	void InitGaugeUnit(float value);
	void InitGaugeUnit(float value, const std::string& text);
	void SetText(const std::string& text);
	void SetGaugeValue(float value);

	ImageWidget* kGaugeSpr = nullptr;

private:
	Optional<Label> kTextLabel;
	Optional<Object> kFocusObj;
};
