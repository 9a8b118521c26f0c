/*
 * Drives three portal popups: the rates of a portal's rewards, the choice of units whose rate is
 * raised, and the log of past summons. Their lists are connected once in OnAwake, with callbacks
 * that read a member vector by index, so that vector has to be filled before its list is
 * refreshed. The choice of units is edited on a copy, and each toggle redraws it. Only Confirm
 * sends it to the server, and the portal's own list stays as the measure of what was changed.
 */
#include "game/ui/summon/PortalInfoPopups.h"

#include "engine/scene/Tween.h"
#include "game/requests/PortalRequests.h"
#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/CloseEdited.h"
#include "game/ui/common/widgets/Fill.h"

// Rates --------------------------------------------------------------------------------------------------------------

static eRarityType RarityOfFilter(int index)
{
	// The buttons run from the highest rarity down: index 1 gives Rarity_Legend, index 2 the value
	// one below it, and index kLegend the value 1. Index 0 and whatever lies outside that range
	// give NONE, which stands for no filter.
	constexpr int kLegend = static_cast<int>(eRarityType::Rarity_Legend);
	return 1 <= index && index <= kLegend ? static_cast<eRarityType>(kLegend + 1 - index) : eRarityType::NONE;
}

void UIPortalRateListSlot::UpdateSlot(int index, const PortalRateEntry& entry)
{
	const GameInfo& info = GameInfo::Instance();
	kItemSlot->UpdateSlot_RewardData(index, entry.reward);
	kNameLabel->SetText(GetRewardName(info, entry.reward.Type, entry.reward.Index));
	kRateLabel->SetText(ToRateText(entry.Rate()));
	kPickUpObj->SetActive(entry.IsPickUp);
	kNotOwnedObj->SetActive(!info.CheckBook(entry.reward.Type, entry.reward.Index));
}

void UIPortalRatePopup::OnAwake()
{
	kPortalRateListSlot->Connect([this] { return _slotDataList.size(); },
		[this](UIPortalRateListSlot& row, int index) { row.UpdateSlot(index, _slotDataList[static_cast<size_t>(index)]); });
}

void UIPortalRatePopup::InitComponent()
{
	kFilterListObj->SetActive(false);
	_selectFilterRarType = eRarityType::NONE;
}

void UIPortalRatePopup::Renewal()
{
	kTitleLabel->SetText(Text(_portalData->ClientTableData->SummonTabName));
	kFilterTitle->SetFilter(_selectFilterRarType, _portalData->GetRarityRate(_selectFilterRarType));
	for (size_t i = 0; i < kFilterBtnArr.size(); i++)
	{
		const eRarityType rarity = RarityOfFilter(static_cast<int>(i));
		const int rate = _portalData->GetRarityRate(rarity);
		// The first button takes the filter off, so it stays even at a rate of 0. The others
		// vanish if the portal has nothing of their rarity, and the grid is laid out again after
		// the loop to close the gaps.
		kFilterBtnArr[i]->SetActive(i == 0 || rate > 0);
		kFilterBtnArr[i]->SetFilter(rarity, rate);
	}
	kFilterGrid->Reposition();
	_slotDataList = GetRateEntries(GameInfo::Instance(), *_portalData, _selectFilterRarType);
	const bool hasPickUps = !_portalData->PickUpUnitList.empty(); // whose rates are fixed
	// The plain hint unless missing rewards are favoured. If they are, the text depends on whether
	// pick-ups stand apart from that.
	kHintLabel->SetKey(!FavoursMissing(GameInfo::Instance(), *_portalData) ? "Portal_Rates_Hint"
			: hasPickUps                                                   ? "Portal_Rates_MissingOthers"
																		   : "Portal_Rates_Missing");
	Refresh(*kPortalRateListSlot);
}

void UIPortalRatePopup::OnClick_FilterListBtn(int index)
{
	kFilterListObj->SetActive(false);
	if (std::exchange(_selectFilterRarType, RarityOfFilter(index)) != _selectFilterRarType)
		RenewalFromStart();
}

// Rate-up units ------------------------------------------------------------------------------------------------------

void UIPortalRateUpSelectPopup::SetData(std::shared_ptr<const PortalData> portal, std::function<void()> confirmCallback)
{
	_portalData = std::move(portal);
	// Read through the member, since `portal` is empty after the move. It is a copy: CloseUI
	// compares it with the portal's list to detect edits.
	_selectUnitList = _portalData->PickUpUnitList;
	_selectTabType = ePortalRateUpSelectPopupTab::Legend;
	_confirmCallback = std::move(confirmCallback);
}

void UIPortalRateUpSelectPopup::OnAwake()
{
	kRarityTab->EventCallBack = [this](int index, SelectEvent cause) { return OnTab(index, cause); };
	kUnitList->Connect([this] { return _poolList.size(); },
		[this](UIItemListSlot& slot, int index) {
			const UnitRow* unit = _poolList[static_cast<size_t>(index)];
			slot.UpdateSlot(index, eREWARDTYPE::UNIT, unit->ID, 1);
			slot.SetSelect(std::ranges::count(_selectUnitList, unit) > 0);
			slot.SetNotHave(!GameInfo::Instance().CheckBook(eREWARDTYPE::UNIT, unit->ID));
			slot.SetCallBack([this, unit](UIItemListSlot&) { ToggleUnit(unit); });
		});
}

void UIPortalRateUpSelectPopup::InitComponent() { kRarityTab->SetTab(0, SelectEvent::Enable); }

// Gives false for a click on the tab that is already open, which changes nothing. Only a click
// redraws from here; other causes just store the tab.
bool UIPortalRateUpSelectPopup::OnTab(int index, SelectEvent cause)
{
	const auto tab = static_cast<ePortalRateUpSelectPopupTab>(index);
	if (cause == SelectEvent::Click && tab == _selectTabType)
		return false;
	_selectTabType = tab;
	if (cause == SelectEvent::Click)
		Renewal();
	return true;
}

void UIPortalRateUpSelectPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const auto rarity =
		_selectTabType == ePortalRateUpSelectPopupTab::Legend ? eRarityType::Rarity_Legend : eRarityType::Rarity_Epic;
	_poolList = GetPortalUnitList(info, _portalData->PortalID, static_cast<int>(rarity));
	kUnitList->RefreshNotMoveAllItem();
	// All slots are set again, because a unit's rate is worked out from the whole selection. Those
	// past its end are emptied and lose their callback.
	for (size_t i = 0; i < kSelectSlotArr.size(); i++)
		if (const UnitRow* unit = i < _selectUnitList.size() ? _selectUnitList[i] : nullptr)
			kSelectSlotArr[i]->SetSlot(
				unit, GetRateUpRate(info, *_portalData, _selectUnitList, *unit), [this, unit] { ToggleUnit(unit); });
		else
			kSelectSlotArr[i]->SetSlot(nullptr, 0, {});
}

void UIPortalRateUpSelectPopup::ToggleUnit(const UnitRow* unit)
{
	// A chosen unit is removed, and those behind it move up one slot. Another is added only while
	// a slot is free; with all slots taken the tap changes nothing.
	if (std::erase(_selectUnitList, unit) == 0 && _selectUnitList.size() < kSelectSlotArr.size())
	{
		// Before the push the size is the index of the slot about to be filled: with one unit
		// chosen, slot 1 is animated.
		RestartTweens(kSelectSlotArr[_selectUnitList.size()]->Owner());
		_selectUnitList.push_back(unit);
	}
	Renewal();
}

// The order counts too: taking the first of two units out and choosing it again turns A, B into B,
// A, which is an edit.
void UIPortalRateUpSelectPopup::CloseUI() { CloseEdited(*this, _selectUnitList != _portalData->PickUpUnitList); }

Task UIPortalRateUpSelectPopup::Confirm()
{
	std::vector<int> ids;
	for (const UnitRow* unit : _selectUnitList)
		ids.push_back(unit->ID);
	// Pads with zeros to one ID for each slot, so that with three slots a single unit 7 becomes 7,
	// 0, 0. The comparison with the saved list relies on this length.
	ids.resize(kSelectSlotArr.size());
	const PortalPityData* saved = GameInfo::Instance().PortalPityList.Look(_portalData->PortalID);
	if (!saved || saved->SelectIdList != ids)
	{
		// Held across the request and let go at the end of this scope, before the popup closes.
		const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
		co_await Send_ReqSetPityUnitList(_portalData->PortalID, ids);
	}
	// The base's version, as this class's own CloseUI would still see the selection as edited.
	FComponent::CloseUI();
	// The member is emptied before the call, so the callback runs once and may itself set a new
	// one.
	Notify(std::exchange(_confirmCallback, nullptr));
}

// History ------------------------------------------------------------------------------------------------------------

void UIPortalReportListSlot::UpdateSlot(const PortalLogData& log)
{
	const GameInfo& info = GameInfo::Instance();
	const ClientPortalSummonRow* portal = info.GameClientTable->FindPortalSummon(log.PortalID);
	// A portal that is no longer in the client table leaves its name blank, and the entry is still
	// listed.
	kLogLabel->SetText(Text("Portal_SummonLogMessage", portal ? Text(portal->SummonName) : ""));
	kDateLabel->SetText(GetElapseTime(info, eTimeFormatStyle::MaxMinute, log.LogTime, true));
	FillRows(kRewardSlots, log.RewardList.size(), [&](UIItemListSlot& slot, size_t i) {
		const RewardData& reward = log.RewardList[i];
		slot.UpdateSlot(static_cast<int>(i), reward.Type, reward.Index, reward.Value);
		slot.SetButtonEnable(false);
	});
}

void UIPortalReportPopup::OnAwake()
{
	kLogList->Connect([this] { return _logList.size(); },
		[this](UIPortalReportListSlot& row, int index) { row.UpdateSlot(_logList[static_cast<size_t>(index)]); });
}

void UIPortalReportPopup::InitComponent() { _logList = LoadPortalLogs(GameInfo::Instance()); }

void UIPortalReportPopup::Renewal()
{
	Refresh(*kLogList);
	kNoDataObj->SetActive(_logList.empty());
}
