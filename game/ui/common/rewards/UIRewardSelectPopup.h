/// The player picks one reward. It sends nothing: the opener takes or buys the choice.
#pragma once

#include "game/screens/FList.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/slots/UIItemListSlot.h"

class UIRewardSelectListSlot : public FSlot
{
	FIELDS(UIRewardSelectListSlot, kItemSlot, kNameLabel)
	OPERATIONS(UIRewardSelectListSlot, OnClick_Name)

public:
	/// A long press explains the reward.
	void UpdateSlot(const RewardData& reward, bool isSelect, std::function<void()> callback);

private:
	void OnClick_Name() { Notify(_callback); }

	UIItemListSlot* kItemSlot = nullptr;
	Label* kNameLabel = nullptr;
	std::function<void()> _callback;
};

class UIRewardSelectPopup : public FComponent
{
	FIELDS(UIRewardSelectPopup, kRewardFList, kLockObj, kGetBtn, kBuyBtn, kPriceUnit)
	OPERATIONS(UIRewardSelectPopup, OnClick_OKBtn)

public:
	/// The UID of a choice from a Random group is its row's Value: the key that the server wants.
	using Callback = std::function<void(const RewardData& choice)>;

	void SetData(int randomGroup, Callback callback);
	/// The legendary units of a portal.
	void SetData_PortalID(int portalId, Callback callback);
	void SetData_Shop(const StoreRow& product, Callback callback);

	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void OnClick_OKBtn();

	FList* kRewardFList = nullptr;
	Object* kLockObj = nullptr; // sold out
	Button *kGetBtn = nullptr, *kBuyBtn = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	Callback _callBack;
	std::vector<RewardData> _rewardList;
	std::optional<size_t> _selected;
	const StoreRow* _shopTableData = nullptr;
};
