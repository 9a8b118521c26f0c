/*
 * Lists the goods of one type, a slot for each table row, and resizes the background to fit.
 * UpdateSlot does the full fill; RefreshTimer can then be called repeatedly to renew just the
 * times.
 */
#include "game/ui/common/UIGoodsGridUnit.h"

#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/TimeTexts.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

void UIGoodsSlot::UpdateSlot(int /*index*/, const ClientGoodsRow& data)
{
	const GameInfo& info = GameInfo::Instance();
	const auto type = data.ProductType;
	kGoodsUnit->InitUnit(static_cast<int>(data.ProductType), data.ProductIndex, GetHaveCount(info, type, data.ProductIndex));
	kGoodsName->SetText(GetRewardName(info, type, data.ProductIndex));
	// Must be set before RefreshTimer, which reads from it whether and how the goods come back.
	_goodsTable = info.GameTable->FindGoods(data.ProductType, data.ProductIndex);
	RefreshTimer();
}

void UIGoodsSlot::RefreshTimer()
{
	const bool comesBack = _goodsTable && _goodsTable->ChargeType != eTicketChargeType{};
	kTimerLabel->Owner().SetActive(comesBack);
	if (!comesBack)
		return;
	const GameInfo& info = GameInfo::Instance();
	const auto ticket = static_cast<size_t>(_goodsTable->ProductIndex);
	const auto& times = info.UserData.TicketRemainTime;
	// REGEN tickets each have their own time, found by ProductIndex; other kinds that come back
	// share the time of the next day. An index beyond the list leaves the label as it was.
	if (_goodsTable->ChargeType != eTicketChargeType::REGEN)
		kTimerLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, GetTomorrowTime(info), false));
	else if (ticket < times.size())
		kTimerLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxSeconds, times[ticket], false));
}

void UIGoodsGridUnit::UpdateSlot(int type)
{
	const auto rows = GameInfo::Instance().GameClientTable->FindAllGoods(
		[type](const ClientGoodsRow& row) { return static_cast<int>(row.ProductType) == type; });
	SetActive(!rows.empty());
	// Clones the first slot, so the template must hold one.
	while (kSlotList.size() < rows.size())
		kSlotList.push_back(kSlotList.front()->Owner().Clone().Find<UIGoodsSlot>());
	for (size_t i = 0; i < kSlotList.size(); i++)
	{
		kSlotList[i]->SetActive(i < rows.size());
		if (i < rows.size())
			kSlotList[i]->UpdateSlot(static_cast<int>(i), *rows[i]);
	}
	// With a baseHeight of 30 and cells 40 high, three rows give 150.
	kBG->SetHeight(baseHeight + static_cast<int>(rows.size()) * static_cast<int>(kGrid->cell.y));
	kGrid->Reposition();
}

void UIGoodsGridUnit::RefreshTimer()
{
	// Skips the spare slots that UpdateSlot has switched off.
	for (UIGoodsSlot* slot : kSlotList)
		if (slot->Owner().IsActiveSelf())
			slot->RefreshTimer();
}
