/*
 * Shows a price either in goods or in words, one hiding the other, and a ticket cost whose colour
 * can tell whether it is covered. UpdateSlot_Store picks the way for a store row. InitTicketUnit
 * stores the type and count that SetCount reads, so it comes first.
 */
#include "game/ui/common/widgets/PriceUnits.h"

#include "game/base/Formats.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/shop/Shopping.h"

void UIPriceUnit::ShowVerb(bool isFree)
{
	if (!kVerbLabel)
		return;
	// Saved before the first SetKey, or "UI_Claim" would be taken for the button's own verb.
	if (_verb.empty())
		_verb = kVerbLabel->Key();
	kVerbLabel->SetKey(isFree ? "UI_Claim" : _verb);
}

void UIPriceUnit::ShowWords(std::string_view text, bool isFree)
{
	ShowVerb(isFree);
	ShowText(kRealMoneyLabel, text);
	kGoodsUnit->SetActive(false);
}

void UIPriceUnit::UpdateSlot(eREWARDTYPE type, int index, int64_t value)
{
	// Zero and below count as free, whatever the type.
	if (value <= 0)
		return ShowWords(Text("ChargeFree"), true);
	ShowVerb(false);
	kGoodsUnit->InitUnit(static_cast<int>(type), index, value, true, false);
	kGoodsUnit->Center();
	kGoodsUnit->SetActive(true);
	Hide(kRealMoneyLabel);
}

void UIPriceUnit::UpdateSlot_Store(const StoreRow& row)
{
	// A row with an AOS_ID is priced in real money.
	if (row.AOS_ID.empty())
		UpdateSlot(row.PurchaseType, row.PurchaseIndex, row.PurchaseValue);
	else
		ShowWords(GetStoreRealMoneyPrice(row));
}

void UITicketUnit::InitTicketUnit(eTICKETTYPE type, int needCnt, bool isCheck)
{
	_ticketType = type;
	_needCnt = needCnt;
	Hide(kIconTexture.Get());
	ShowSprite(kIconSpr, GetTicketIconName(type));
	SetCount(isCheck);
}

void UITicketUnit::SetCount(bool isCheck)
{
	const GameInfo& info = GameInfo::Instance();
	eTextColor color = eTextColor::NONE;
	if (isCheck)
		color = IsCheckTicket(info, _ticketType, _needCnt, false) ? eTextColor::Text_Green : eTextColor::Text_Red;
	ShowText(kTextLabel, info.Texts.GetColoredText(color, ToCount(_needCnt)));
}
