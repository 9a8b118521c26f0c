/*
 * Fills the rows of a character viewer and keeps the caller's callback for when one is chosen.
 */
#include "game/ui/lobby/edit/ViewerSlots.h"

void UIUnitViewAnimationSlot::SetSlot(const CharViewModeRow& data, std::function<void(const CharViewModeRow&)> chosen)
{
	// The row is held by reference, so it has to outlive this callback.
	_callBack = [&data, chosen = std::move(chosen)] { chosen(data); };
	kTitleLabel->SetKey(data.AnimationName);
}

void UIColorListSlot::UpdateSlot(const Color& color, bool isSelect, std::function<void()> chosen)
{
	_callBack = std::move(chosen);
	kColorSpr->SetColor(color);
	kSelObj->SetActive(isSelect);
}

void UISelectAnimationUnit::OnActivated()
{
	kSelectSpr->SetActive(true);
	kDiaSpr->SetActive(true);
	kPressSpr->SetActive(false);
}
