/*
 * Asks for the player's date of birth and shows two legal notices for payments in the PC store. A
 * click on OK parses the three inputs, has the player confirm the date and only then sends it.
 * Success is reported through _onSuccess, while closing the popup is reported through _onCancel.
 */
#include "game/ui/shop/PaymentPopups.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "game/protocol/AccountRecords.h"
#include "game/requests/AccountRequests.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/Messages.h"
#include "game/ui/slots/HoldableSlot.h"

std::optional<DateTime> ParseBirthDate(std::string_view year, std::string_view month, std::string_view day, const DateTime& now)
{
	int y = 0, m = 0, d = 0;
	// The order matters: year and month are checked before DaysInMonth uses them, and the day
	// before a DateTime is built. 29 February 2023 fails because that month has 28 days, and a
	// later day of the current year fails the last test.
	if (!TryParseInt(year, y) || !TryParseInt(month, m) || !TryParseInt(day, d) || y < 1900 || y > now.Year() || m < 1 ||
		m > 12 || d < 1 || d > DateTime::DaysInMonth(y, m) || DateTime(y, m, d) > now)
		return std::nullopt;
	return DateTime(y, m, d);
}

void UIAgeVerificationPopup::SetCallback(std::function<void()> onSuccess, std::function<void()> onCancel)
{
	_onSuccess = std::move(onSuccess);
	_onCancel = std::move(onCancel);
}

void UIAgeVerificationPopup::CloseUI()
{
	Notify(_onCancel);
	FComponent::CloseUI();
}

void UIAgeVerificationPopup::OnClick_Ok()
{
	const GameInfo& info = GameInfo::Instance();
	const auto date = ParseBirthDate(kYear_Input->Value(), kMonth_Input->Value(), kDay_Input->Value(), info.Clock.LocalNow());
	if (!date)
		return ShowMessage(Text("NoticeTitle"), Text("Store_DMM_Payment_Birth_Invalid"));
	const std::string written = Format("{0}{1} {2}{3} {4}{5}", date->Year(), Text("Store_DMM_Payment_Year"), date->Month(),
		Text("Store_DMM_Payment_Month"), date->Day(), Text("Store_DMM_Payment_Day"));
	// Packs the date into decimal digits as year, month, day: 5 July 1990 becomes 19900000 + 700 +
	// 5 = 19900705.
	const auto birthday = static_cast<uint64_t>(date->Year() * 10000 + date->Month() * 100 + date->Day());
	AskConfirm(Text("NoticeTitle"),
		Text("Store_DMM_Payment_Birth_Confirm") + "\n\n" + written + "\n\n" + Text("DMM_Payment_Birth_Lock_Notice"),
		[popup = Ref<UIAgeVerificationPopup>(this), birthday] {
			if (popup)
				popup->StartTask(popup->SendBirthDateToServer(birthday));
		});
}

/// A refusal is told by the request pipeline, and the popup stays for another try.
Task UIAgeVerificationPopup::SendBirthDateToServer(uint64_t birthday)
{
	const PktMsgUserPlatformInfo::Piece platform{ .birthday_ = birthday };
	const Reply reply = co_await Send_ReqUserPlatformInfoSet(platform);
	if (!reply)
		co_return;
	// Reached only once the server has accepted the date, so a refused one is never kept.
	KeepBirthday(birthday);
	Notify(_onSuccess);
	// Calls the base directly, since this class's CloseUI would also run the cancel callback after
	// a success.
	FComponent::CloseUI();
}

void DMMLawPopup::Select(eLaw law)
{
	// Remembered because closing only deactivates the window; OnActivated then selects the same
	// tab again.
	_curLaw = law;
	const bool isFirst = law == eLaw::Law1;
	const Color selected = GetHexColor("05D0FF"), plain = GetHexColor("FFFFFF");
	kLaw1_Lbl->SetColor(isFirst ? selected : plain);
	kLaw2_Lbl->SetColor(isFirst ? plain : selected);
	kLaw1Sel_Spr->SetActive(isFirst);
	kLaw2Sel_Spr->SetActive(!isFirst);
	kLawDesc_Lbl->SetKey(isFirst ? "Store_Law1_Desc" : "Store_Law2_Desc");
}
