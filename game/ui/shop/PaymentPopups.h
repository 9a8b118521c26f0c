/// What the PC store asks for before a payment: the player's date of birth, and its legal notices.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/widget/InputField.h"
#include "game/screens/FComponent.h"
#include "game/screens/FUnit.h"

#include <optional>

/// Null unless it is a day of the calendar, from 1900 until `now`.
std::optional<DateTime> ParseBirthDate(std::string_view year, std::string_view month, std::string_view day, const DateTime& now);

class UIAgeVerificationPopup : public FComponent
{
	FIELDS(UIAgeVerificationPopup, kYear_Input, kMonth_Input, kDay_Input)
	OPERATIONS(UIAgeVerificationPopup, OnClick_Ok)

public:
	void SetCallback(std::function<void()> onSuccess, std::function<void()> onCancel);

	void InitData() override { SetCallback({}, {}); }
	/// Cancels.
	void CloseUI() override;

private:
	void OnClick_Ok();
	Task SendBirthDateToServer(uint64_t birthday);

	InputField *kYear_Input = nullptr, *kMonth_Input = nullptr, *kDay_Input = nullptr;
	std::function<void()> _onSuccess, _onCancel;
};

/// Two notices behind two tabs. A window inside the shop's template, not a screen of its own.
class DMMLawPopup : public FUnit
{
	FIELDS(DMMLawPopup, kLaw1_Lbl, kLaw2_Lbl, kLaw1Sel_Spr, kLaw2Sel_Spr, kLawDesc_Lbl)
	OPERATIONS(DMMLawPopup, OnClick_Law1, OnClick_Law2, OnClick_Close)

protected:
	void OnActivated() override { Select(_curLaw); }

private:
	enum class eLaw
	{
		Law1,
		Law2
	};

	void Select(eLaw law);
	void OnClick_Law1() { Select(eLaw::Law1); }
	void OnClick_Law2() { Select(eLaw::Law2); }
	void OnClick_Close() { SetActive(false); }

	Label *kLaw1_Lbl = nullptr, *kLaw2_Lbl = nullptr, *kLawDesc_Lbl = nullptr;
	Object *kLaw1Sel_Spr = nullptr, *kLaw2Sel_Spr = nullptr;
	eLaw _curLaw = eLaw::Law1;
};
