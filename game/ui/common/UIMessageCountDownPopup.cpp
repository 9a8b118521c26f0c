/*
 * Lists what was deducted and keeps the OK button locked for a few seconds. The type given to
 * SetData selects one of two lists in the shared notes, and the rows, the text and the clearing at
 * the end all follow it. SetData therefore has to come before InitComponent, which refreshes the
 * list and starts the countdown.
 */
#include "game/ui/common/UIMessageCountDownPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Names.h"
#include "game/screens/Widgets.h"
#include "game/state/GameInfo.h"

static constexpr int kWaitSeconds = 5;

void UIMessageCountDownListSlot::UpdateSlot(const RewardData& data)
{
	kItemLabel->SetText(Text("Popup_GoodsDeduct", GetRewardName(GameInfo::Instance(), data.Type, data.Index)));
	// Deductions are stored as negative values, so -500 is shown as 500.
	kValueLabel->SetText(ToCount(-data.Value));
}

void UIMessageCountDownPopup::OnAwake()
{
	kList->Connect([this] { return Items().size(); },
		[this](UIMessageCountDownListSlot& row, int index) { row.UpdateSlot(Items()[static_cast<size_t>(index)]); });
}

std::vector<RewardData>& UIMessageCountDownPopup::Items()
{
	static std::vector<RewardData> none;
	ScreenNotes& notes = GameInfo::Notes();
	// A reference to the list in the notes itself, so that CloseUI can empty it there. Without a
	// reason it is a shared list that stays empty.
	return _type == eType::REFUND ? notes.RefundReductionList : _type == eType::CHEAT ? notes.CheatingReductionList : none;
}

void UIMessageCountDownPopup::SetData(eType type)
{
	// Indexed by the value of eType, so the order here has to match the enum.
	static constexpr const char* kTexts[] = { "", "Popup_GoodsDeduct_Msg_1000", "Popup_GoodsDeduct_Msg_2000" };
	_type = type;
	kDescLabel->SetText(Text(kTexts[static_cast<int>(type)]));
}

void UIMessageCountDownPopup::InitComponent()
{
	kList->RefreshAllItem();
	_countDown.Start(EnableButton());
}

Task UIMessageCountDownPopup::EnableButton()
{
	kOkBtn->SetEnabled(false);
	// The button shows 5, 4, 3, 2, 1 for a second each, and gets its normal text before it can be
	// pressed.
	for (int left = kWaitSeconds; left > 0; left--)
	{
		SetButtonText(*kOkBtn, ToCount(left));
		co_await Seconds(1);
	}
	SetButtonText(*kOkBtn, Text("Confirm"));
	kOkBtn->SetEnabled(true);
}

void UIMessageCountDownPopup::OnDeactivated() { _countDown.Cancel(); }

/// Not when it has slid out: by then it may have been opened for the other reason.
void UIMessageCountDownPopup::CloseUI()
{
	Items().clear();
	FComponent::CloseUI();
}
