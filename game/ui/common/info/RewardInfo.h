/// Opens the popup that explains a reward, and what those popups share.
#pragma once

#include "engine/widget/Label.h"
#include "game/rules/Places.h"
#include "game/ui/slots/HoldableSlot.h"

/// Does nothing if nothing explains it.
TaskHandle ShowRewardInfo(const RewardData& reward);
/// Whether such a popup offers to use what it explains.
bool OffersUse(const FComponent& popup);
/// Whether it leads to where that can be had.
bool OffersPlaces(const FComponent& popup);

/// Only in the lobby. `preset` replaces the row's own tab or id.
void MoveToPlace(const AcquisitionPlace& place, std::string_view preset = {});

/// One place where a thing can be had. Template: Slot/PlaceQuickMoveSlot.
class UIPlaceQuickMoveSlot : public FSlot
{
	FIELDS(UIPlaceQuickMoveSlot, kPlaceName, kAcquisitionObj, kPlateObj)
	OPERATIONS(UIPlaceQuickMoveSlot, OnClick_MoveBtn)

public:
	/// Without `isAcquisition` it only names the place.
	void UpdateSlot(AcquisitionPlace place, bool isAcquisition, std::function<void(const AcquisitionPlace&)> callback);
	void ShowNotToday();

private:
	void OnClick_MoveBtn();

	Label* kPlaceName = nullptr;
	Object *kAcquisitionObj = nullptr, *kPlateObj = nullptr;
	AcquisitionPlace _place{};
	std::function<void(const AcquisitionPlace&)> _callBack;
};
