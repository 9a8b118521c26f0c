/// Tells what the server has taken back. Its button waits a little, so that nobody taps it away unread.
#pragma once

#include "engine/widget/Button.h"
#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/state/RewardData.h"

#include <vector>

class UIMessageCountDownListSlot : public FSlot
{
	FIELDS(UIMessageCountDownListSlot, kItemLabel, kValueLabel)

public:
	void UpdateSlot(const RewardData& data);

private:
	Label* kItemLabel = nullptr;
	Label* kValueLabel = nullptr;
};

class UIMessageCountDownPopup : public FComponent
{
	FIELDS(UIMessageCountDownPopup, kDescLabel, kList, kOkBtn)

public:
	enum class eType
	{
		None,
		REFUND,
		CHEAT,
	};
	void SetData(eType type);

	void InitComponent() override;
	bool IsBackButton() override { return false; }
	void CloseUI() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override;

private:
	/// What was taken back for this reason; it is told only once.
	std::vector<RewardData>& Items();
	Task EnableButton();

	Label* kDescLabel = nullptr;
	FList* kList = nullptr;
	Button* kOkBtn = nullptr;
	eType _type = eType::None;
	TaskSlot _countDown;
};
