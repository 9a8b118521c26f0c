/*
 * Lets result rows pop up in time with the opening clip. OnLateFrame derives each row's size and
 * alpha from the clip until OnOpenAniEnd marks them revealed, and CloseUI either skips the clip or
 * really closes.
 */
#include "game/ui/common/rewards/RevealPopup.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Curve.h"
#include "game/rules/ByIndex.h"

static constexpr size_t kRowsInView = 10;
static constexpr size_t kFewRows = 7; // are shown larger

void RevealPopup::InitData()
{
	_callBack = nullptr;
	_isRevealed = false;
	kCloseLabel->SetActive(false);
}

void RevealPopup::ArrangeRows()
{
	const size_t count = kGrid->ShownChildren().size();
	_isScroll = static_cast<int>(count) >= kRewardScrollCount;
	kGrid->Owner().SetLocalScale(Vec3(count <= kFewRows ? 1.3f : 1));
	kGrid->Reposition();
	kScrollView->contentPivot = _isScroll ? ePivot::Left : ePivot::Center;
	kScrollView->InvalidateBounds();
	if (IsFromStart())
		kScrollView->ResetPosition();
}

bool RevealPopup::IsOpening() const { return IsPlayAnimtion(ValueAt(AniNameList(), kOpenAnimIndex)); }

/// The rows follow the clip's time, so that skipping the clip shows them all.
void RevealPopup::OnLateFrame()
{
	kScrollArrow->SetActive(_isScroll && kScrollView->DragAmount().x <= 0.98f);
	if (_isRevealed)
		return;
	const float time = IsOpening() ? UIAni->NormalizedTime() : 1;
	const std::vector<Object*> rows = kGrid->ShownChildren();
	for (size_t i = 0; i < rows.size(); i++)
		if (Widget* row = rows[i]->Find<Widget>())
		{
			// Row 0 starts at 0.2 of the clip and row 4 at 0.4. From row 10 on they start together
			// at 0.7 and are full size at 0.95, before the clip ends.
			const float start = 0.2f + 0.05f * static_cast<float>(std::min(i, kRowsInView));
			row->SetAlpha(Clamp01((time - start) / 0.08f));
			rows[i]->SetLocalScale(Vec3(Ease(eEasing::EaseOutBack, 0.4f, 1, Clamp01((time - start) / 0.25f))));
		}
}

void RevealPopup::OnOpenAniEnd()
{
	// One last pass before _isRevealed stops them, so that the rows reach their final size.
	OnLateFrame();
	_isRevealed = true;
	kScrollView->InvalidateBounds(); // they were measured while the rows were still small
	kScrollView->ResetPosition();
	kCloseLabel->SetActive(true);
}

void RevealPopup::CloseUI()
{
	if (IsOpening() && UIAni->NormalizedTime() > 0.25f)
		return UIAni->SetNormalizedTime(1);
	// Ignores the request while a clip runs, which covers the early part of the opening.
	if (IsPlayAnimtion())
		return;
	// Taken out before closing, so that it can't run twice.
	const auto callBack = std::exchange(_callBack, nullptr);
	FComponent::CloseUI();
	if (callBack)
		callBack();
}
