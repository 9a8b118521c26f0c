/*
 * Copies a Card into the template's widgets and keeps its action, which OnClick_Card passes to
 * Notify.
 */
#include "game/ui/common/widgets/UICardUnit.h"

#include "game/ui/common/widgets/Fill.h"

void UICardUnit::UpdateSlot(const Card& card)
{
	ShowTexture(kPictureTex, card.picture);
	kNameLabel->SetText(card.name);
	kLineLabel->SetText(card.line);
	kLockObj->SetActive(!card.lock.empty());
	kLockLabel->SetText(card.lock);
	kNoticeObj->SetActive(card.hasNotice);
	_onClick = card.onClick;
}
