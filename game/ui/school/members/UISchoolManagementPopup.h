/// The member list for everybody, the settings for the president, and the applicants for the officers.
#pragma once

#include "game/requests/Request.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/school/members/SchoolForm.h"
#include "game/ui/slots/UIUserIconListSlot.h"

/// What the rows of members and applicants share. Template: Slot/School/Person.
class UISchoolPersonSlot : public FSlot
{
	FIELDS(UISchoolPersonSlot, kProfileIcon, kNickNameLabel, kRankLabel, kDepartmentLabelList)

protected:
	void Show(const SchoolMemberData& person);

	SchoolMemberData _data;

private:
	UIUserIconListSlot* kProfileIcon = nullptr;
	Label *kNickNameLabel = nullptr, *kRankLabel = nullptr;
	std::vector<Label*> kDepartmentLabelList;
};

class UISchoolMemberListSlot : public UISchoolPersonSlot
{
	FIELDS(UISchoolMemberListSlot, kMeObj, kMemberTypeList, kDonationExpLabel, kLastLoginTimeLabel)
	OPERATIONS(UISchoolMemberListSlot, OnClick_ManageBtn)

public:
	void UpdateSlot(const SchoolMemberData& member);

private:
	void OnClick_ManageBtn();

	Object* kMeObj = nullptr;
	std::vector<Object*> kMemberTypeList; // from eSchoolMemberType::Member on
	Label *kDonationExpLabel = nullptr, *kLastLoginTimeLabel = nullptr;
};

/// It accepts and refuses by itself, and calls back after either answer.
class UISchoolApplyListSlot : public UISchoolPersonSlot
{
	COMPONENT(UISchoolApplyListSlot)
	OPERATIONS(UISchoolApplyListSlot, OnClick_Apply, OnClick_Refuse)

public:
	void UpdateSlot(const SchoolMemberData& applicant, std::function<void()> callBack);

private:
	void OnClick_Apply();
	void OnClick_Refuse();
	void AwaitAnswer(const Request& request);

	std::function<void()> _callBack;
};

class UISchoolManagementPopup : public FComponent
{
	FIELDS(UISchoolManagementPopup, kMainTab, kManagementLockObj, kJoinLockObj, kMemberRoot, kMemberFList, kManagementRoot, kForm,
		kNameLabel, kTagLabel, kJoinRoot, kJoinFList, kEmptyObj)
	OPERATIONS(UISchoolManagementPopup, OnClick_ChangeName, OnClick_ChangeTag, OnClick_EditInfo)

public:
	enum class eTabType
	{
		Member,
		Management,
		Join,
	};

	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override { CloseEdited(*this, _isFormLoaded && kForm->IsEdited()); }

protected:
	void OnAwake() override;

private:
	struct Rename;

	bool OnMainTab(eTabType tab, SelectEvent cause);
	void ShowMembers();
	void OnClick_ChangeName();
	void OnClick_ChangeTag();
	void AskNewName(const Rename& rename);
	void SendNewName(const Rename& rename, const std::string& text, int costIndex);
	void OnClick_EditInfo();

	FTab* kMainTab = nullptr;
	Object *kManagementLockObj = nullptr, *kJoinLockObj = nullptr;
	Object *kMemberRoot = nullptr, *kManagementRoot = nullptr, *kJoinRoot = nullptr, *kEmptyObj = nullptr;
	FList *kMemberFList = nullptr, *kJoinFList = nullptr;
	UISchoolFormUnit* kForm = nullptr;
	Label *kNameLabel = nullptr, *kTagLabel = nullptr;

	eTabType _selTab = eTabType::Member;
	bool _isFormLoaded = false; // once for each visit, so that no look at another tab costs what was written
	std::vector<SchoolMemberData> _memberList, _joinList;
};
