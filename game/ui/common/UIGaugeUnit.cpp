/*
 * Sets the bar's fill and, where the template has them, its text and end mark.
 */
#include "game/ui/common/UIGaugeUnit.h"

#include "game/screens/Widgets.h"

void UIGaugeUnit::InitGaugeUnit(float value)
{
	SetGaugeValue(value);
	::SetActive(kTextLabel.Get(), false);
}

void UIGaugeUnit::InitGaugeUnit(float value, const std::string& text)
{
	SetGaugeValue(value);
	SetText(text);
}

void UIGaugeUnit::SetText(const std::string& text)
{
	::SetActive(kTextLabel.Get(), true);
	if (kTextLabel)
		kTextLabel->SetText(text);
}

void UIGaugeUnit::SetGaugeValue(float value)
{
	const float share = Clamp01(value);
	kGaugeSpr->SetFillAmount(share);
	if (!kFocusObj)
		return;
	const Vec3 place = kFocusObj->LocalPosition();
	// On a bar 200 wide, a share of 0.25 puts the mark at x = 50. An empty bar hides it.
	kFocusObj->SetLocalPosition({ share * static_cast<float>(kGaugeSpr->Width()), place.y, place.z });
	kFocusObj->SetActive(share > 0);
}
