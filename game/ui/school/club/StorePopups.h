/// What members buy for their school: donations, the membership and the department boosts.
#pragma once

#include "engine/widget/Button.h"
#include "game/screens/FComponent.h"
#include "game/screens/FSlot.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "schema/ItemEnums.h"

/// One boost on sale, with its sponsors. The membership is a boost, too. Template: Slot/School/BoostSlot.
class UISchoolDepartmentBoostListSlot : public FSlot
{
	FIELDS(UISchoolDepartmentBoostListSlot, kIconTex, kNameLabel, kDescLabel, kPriceUnit, kSponsorObj, kNowSponsorLabel,
		kNextSponsorLabel, kNoneSponsorLabel, kPurchasedLabel)
	OPERATIONS(UISchoolDepartmentBoostListSlot, OnClick_Buy)

public:
	void UpdateSlot(const StoreRow& row);

private:
	void OnClick_Buy();

	Picture* kIconTex = nullptr;
	Label *kNameLabel = nullptr, *kDescLabel = nullptr, *kPurchasedLabel = nullptr;
	Label *kNowSponsorLabel = nullptr, *kNextSponsorLabel = nullptr;
	Object *kSponsorObj = nullptr, *kNoneSponsorLabel = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	const StoreRow* _tableData = nullptr;
};

class UISchoolDepartmentBoostPopup : public FComponent
{
	FIELDS(UISchoolDepartmentBoostPopup, kBoostSlotList)

public:
	void Renewal() override;

private:
	std::vector<UISchoolDepartmentBoostListSlot*> kBoostSlotList;
};

class UISchoolMembershipPopup : public FComponent
{
	FIELDS(UISchoolMembershipPopup, kBoostSlot)

public:
	void Renewal() override;

private:
	UISchoolDepartmentBoostListSlot* kBoostSlot = nullptr;
};

struct SchoolRewardSlot
{
	FIELDS(SchoolRewardSlot, kRewardName, kRewardGoodsUnit)

	Label* kRewardName = nullptr;
	UIGoodsUnit* kRewardGoodsUnit = nullptr;
};

/// The donations of one kind: a short series of store rows, bought one after the other. Template: Slot/School/Donation.
class UISchoolDonationUnit : public FUnit
{
	FIELDS(UISchoolDonationUnit, kRewardSlotList, kRemainLabel, kPriceUnit, kDonationBtn, kDonateLabel, kDonationCompleteObj)
	OPERATIONS(UISchoolDonationUnit, OnClick_Donation)

public:
	void SetDonationUnit(eStoreSubType kind);

private:
	void OnClick_Donation() { StartTask(Donate()); }
	Task Donate();

	std::vector<SchoolRewardSlot> kRewardSlotList;
	Label *kRemainLabel = nullptr, *kDonateLabel = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	Object *kDonationBtn = nullptr, *kDonationCompleteObj = nullptr;
	std::vector<const StoreRow*> _gifts; // that the next tap gives
};

class UISchoolDonationPopup : public FComponent
{
	FIELDS(UISchoolDonationPopup, kGoldUnit, kCashUnit)

public:
	void Renewal() override;

private:
	UISchoolDonationUnit *kGoldUnit = nullptr, *kCashUnit = nullptr;
};
