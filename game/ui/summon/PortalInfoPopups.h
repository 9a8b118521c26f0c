/// The windows of the portal screen: rates, the choice of rate-up units, and the summon history.
#pragma once

#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/summon/PortalSlots.h"
#include "game/ui/summon/RarityUnits.h"

// Keeps widgets only. The entry arrives with each UpdateSlot, so the same row can be filled again
// for another place in the list.
class UIPortalRateListSlot : public FSlot
{
	FIELDS(UIPortalRateListSlot, kItemSlot, kNameLabel, kRateLabel, kPickUpObj, kNotOwnedObj)

public:
	void UpdateSlot(int index, const PortalRateEntry& entry);

private:
	UIItemListSlot* kItemSlot = nullptr;
	Label *kNameLabel = nullptr, *kRateLabel = nullptr;
	Object *kPickUpObj = nullptr, *kNotOwnedObj = nullptr;
};

// Works on the portal given to SetData, which only stores it and draws nothing. UIPortalPopup
// therefore passes it in the setup callback of ShowUI.
class UIPortalRatePopup : public FComponent
{
	FIELDS(UIPortalRatePopup, kHintLabel, kPortalRateListSlot, kFilterTitle, kFilterListObj, kFilterGrid, kFilterBtnArr)
	OPERATIONS(UIPortalRatePopup, OnClick_FilterBtn, OnClick_FilterListBtn)

public:
	void SetData(std::shared_ptr<const PortalData> portal) { _portalData = std::move(portal); }

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	// One button both opens and closes the list, so the state lives in the object itself and needs
	// no flag here.
	void OnClick_FilterBtn() { kFilterListObj->SetActive(!kFilterListObj->IsActiveSelf()); }
	void OnClick_FilterListBtn(int index);

	Label* kHintLabel = nullptr;
	FList* kPortalRateListSlot = nullptr;
	UIPortalRateFilterBtnUnit* kFilterTitle = nullptr;
	Object* kFilterListObj = nullptr;
	Grid* kFilterGrid = nullptr;
	std::vector<UIPortalRateFilterBtnUnit*> kFilterBtnArr; // all, then the rarities from 5 down

	// Shared with the gacha screen, so the data stays alive here even after a closed portal has
	// left that screen's list.
	std::shared_ptr<const PortalData> _portalData;
	// NONE means no filter, the same meaning that the filter buttons give it.
	eRarityType _selectFilterRarType = eRarityType::NONE;
	std::vector<PortalRateEntry> _slotDataList;
};

/// The player chooses up to four units of a premium portal that come more often.
class UIPortalRateUpSelectPopup : public FComponent
{
	FIELDS(UIPortalRateUpSelectPopup, kUnitList, kRarityTab, kSelectSlotArr)
	OPERATIONS(UIPortalRateUpSelectPopup, OnClick_ConfirmBtn)

public:
	// The callback is for the opener: UIPortalPopup uses it to read the pick-ups into the portal
	// again and to redraw itself.
	void SetData(std::shared_ptr<const PortalData> portal, std::function<void()> confirmCallback);

	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	bool OnTab(int index, SelectEvent cause);
	void ToggleUnit(const UnitRow* unit);
	// Confirm is a coroutine, so the tap starts it as a task of this popup and returns at once.
	void OnClick_ConfirmBtn() { StartTask(Confirm()); }
	Task Confirm();

	FList* kUnitList = nullptr;
	FTab* kRarityTab = nullptr;
	std::vector<UIPortalRateUpSelectUnitSlot*> kSelectSlotArr;

	std::shared_ptr<const PortalData> _portalData;
	// Both lists point at unit rows that the popup does not own.
	std::vector<const UnitRow*> _poolList;       // of the tab's rarity
	std::vector<const UnitRow*> _selectUnitList; // in the order of choice
	ePortalRateUpSelectPopupTab _selectTabType = ePortalRateUpSelectPopupTab::Legend;
	std::function<void()> _confirmCallback;
};

class UIPortalReportListSlot : public FSlot
{
	FIELDS(UIPortalReportListSlot, kLogLabel, kDateLabel, kRewardSlots)

public:
	void UpdateSlot(const PortalLogData& log);

private:
	Label *kLogLabel = nullptr, *kDateLabel = nullptr;
	std::vector<UIItemListSlot*> kRewardSlots;
};

// Holds the log entries by value and hands them to the rows one at a time through
// UIPortalReportListSlot::UpdateSlot.
class UIPortalReportPopup : public FComponent
{
	FIELDS(UIPortalReportPopup, kLogList, kNoDataObj)

public:
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FList* kLogList = nullptr;
	Object* kNoDataObj = nullptr;
	std::vector<PortalLogData> _logList;
};
