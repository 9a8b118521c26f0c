/// The mailbox: one page of mails, each with a reward to take before it expires.
#pragma once

#include "engine/widget/Button.h"
#include "game/requests/Request.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/ui/slots/UIItemListSlot.h"

class UIMailListSlot : public FSlot
{
	FIELDS(UIMailListSlot, kMailTypeSpr, kDescLabel, kRewardItemSlot, kValueLabel, kTimeLabel)
	OPERATIONS(UIMailListSlot, OnClick_GetBtn)

public:
	void UpdateSlot(int index, const MailData& mail, std::function<void()> onTake);

private:
	void OnClick_GetBtn() { Notify(_onTake); }

	Sprite* kMailTypeSpr = nullptr;
	Label* kDescLabel = nullptr;
	UIItemListSlot* kRewardItemSlot = nullptr;
	Label* kValueLabel = nullptr;
	Label* kTimeLabel = nullptr;
	std::function<void()> _onTake;
};

class UIMailPopup : public FComponent
{
	FIELDS(UIMailPopup, kMailListInstance, kMailCountLabel, kHintLabel, kEmptyObj, kGetAllBtn)
	OPERATIONS(UIMailPopup, OnClick_AllGet)

public:
	Task WaitShowCheck() override;
	void InitComponent() override { _selectIndex = 0; }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	void OnClickSlot(int index);
	void OnClick_AllGet();
	void Take(Request request) { _taking.Start(CheckReciveMail(std::move(request))); }
	Task CheckReciveMail(Request request);
	/// Page after page, since the client holds only one.
	Task TakeAll();
	/// `leavesSome`: for lack of room, which the player is told after his rewards.
	Task ShowRewards(bool leavesSome);

	FList* kMailListInstance = nullptr;
	Label *kMailCountLabel = nullptr, *kHintLabel = nullptr;
	Object* kEmptyObj = nullptr;
	Button* kGetAllBtn = nullptr;
	std::vector<MailData> _mailDataList;
	int _selectIndex = 0; // the row to keep in view
	TaskSlot _taking;
};
