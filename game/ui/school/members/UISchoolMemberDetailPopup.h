/// One member of the school, and what the player's grade allows to be done with that member.
#pragma once

#include "engine/widget/Button.h"
#include "game/screens/FComponent.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/slots/UIUserIconListSlot.h"

/// Each is also its button's text: "School_SchoolQuit".
enum class eMemberAction
{
	SchoolQuit,
	SchoolDisband,
	SchoolExile,
	ClassChangePresident,
	ClassChangeVicePresident,
	ClassChangeMember,
};
// Renewal puts "School_" before these names to find a button's text: ClassChangeMember becomes
// "School_ClassChangeMember". A new action therefore needs its name here and a text to match.
ENUM_NAMES(
	eMemberAction, SchoolQuit, SchoolDisband, SchoolExile, ClassChangePresident, ClassChangeVicePresident, ClassChangeMember)

/// In the order of their buttons.
std::vector<eMemberAction> GetMemberActions(const GameInfo& info, int64_t memberUID);

// SetData must come before the first Renewal, which looks the member up by the ID in _data.
class UISchoolMemberDetailPopup : public FComponent
{
	FIELDS(UISchoolMemberDetailPopup, kFigureTex, kProfileIcon, kNickNameLabel, kRankLabel, kDonationExpLabel,
		kLastLoginTimeLabel, kMemberTypeListObj, kMemberTypeListLabel, kMemberTypeListArrowObj, kMemberButtonSlotList,
		kDepartmentLabelList)
	OPERATIONS(UISchoolMemberDetailPopup, OnClick_DropdownBtn, OnClick_MemberListBtn)

public:
	void SetData(const SchoolMemberData& member) { _data = member; }

	// The drop-down list starts afresh at each showing, whatever the last member left behind.
	void InitComponent() override { kMemberTypeListObj->Reset(); }
	void Renewal() override;

private:
	void OnClick_DropdownBtn();
	// The index is a position in _actions, not a value of eMemberAction.
	void OnClick_MemberListBtn(int index);
	/// Asks first.
	void Confirm(eMemberAction action, const std::string& question);
	void AskDisband();
	void Send(eMemberAction action);
	void ChangeGrade(eSchoolMemberType grade);
	void CloseWithToast(std::string_view key);

	Picture* kFigureTex = nullptr;
	UIUserIconListSlot* kProfileIcon = nullptr;
	Label *kNickNameLabel = nullptr, *kRankLabel = nullptr, *kDonationExpLabel = nullptr, *kLastLoginTimeLabel = nullptr;
	UIDropListUnit* kMemberTypeListObj = nullptr;
	Label* kMemberTypeListLabel = nullptr;
	Object* kMemberTypeListArrowObj = nullptr;
	// GetMemberActions returns at most three actions; a longer answer would need more buttons
	// here.
	std::vector<Button*> kMemberButtonSlotList;
	std::vector<Label*> kDepartmentLabelList;
	// The last known record. It stays when the member leaves, so that the page still has something
	// to show.
	SchoolMemberData _data;
	// What the buttons mean now. Renewal compares it with the new actions, and resets the list if
	// they differ.
	std::vector<eMemberAction> _actions;
};
