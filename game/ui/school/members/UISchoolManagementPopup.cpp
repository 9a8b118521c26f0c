/*
 * Shows a school as three tabs: its members, its settings and the applicants waiting to get in. A
 * tap on a tab goes through OnMainTab, which checks the grade and sets _selTab; Renewal then fills
 * that tab's page from the SchoolData in GameInfo. The two lists read their rows from the copies
 * _memberList and _joinList, so a copy has to be renewed before its list is refreshed. Since the
 * grade can change while the popup is open, both Renewal and the handlers that send a change ask
 * for it again.
 */
#include "game/ui/school/members/UISchoolManagementPopup.h"

#include "game/base/Formats.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Portal.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/Words.h"
#include "game/screens/Screen.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/school/members/UISchoolMemberDetailPopup.h"

using eTab = UISchoolManagementPopup::eTabType;

// Everybody may see the members, officers may also see the applicants, and the settings need
// exactly the grade of president. Renewal asks this silently; CheckMayUse adds the toast for the
// player's own taps.
static bool MayUse(eTab tab)
{
	const eSchoolMemberType grade = MySchoolGrade(GameInfo::Instance());
	return tab == eTab::Member || (tab == eTab::Join ? IsOfficer(grade) : grade == eSchoolMemberType::President);
}

/// Also asked before every request: a notice can take the grade away at any moment.
static bool CheckMayUse(eTab tab)
{
	const bool mayUse = MayUse(tab);
	if (!mayUse)
		ShowSchoolToast(tab == eTab::Join ? "OnAck_SchoolSignupNotClick" : "OnAck_SchoolOptionNotClick");
	return mayUse;
}

// The rows ------------------------------------------------------------------------------------------------------------

void UISchoolPersonSlot::Show(const SchoolMemberData& person)
{
	// The row keeps a copy, because its buttons act on _data long after this call.
	_data = person;
	kProfileIcon->UpdateSlot(0, person.UserMainCharID, person.UserMarkID);
	kNickNameLabel->SetText(ToPrintable(person.UserName));
	kRankLabel->SetText(Text("RankNow", person.UserLevel));
	ShowDepartmentLevels(kDepartmentLabelList, person);
}

void UISchoolMemberListSlot::UpdateSlot(const SchoolMemberData& member)
{
	const GameInfo& info = GameInfo::Instance();
	Show(member);
	kMeObj->SetActive(member.UserUID == info.UserData.UUID);
	// The list starts at the grade with the value 1, hence the i + 1: a grade of 2 lights element
	// 1 and turns the others off. A grade of 0, or one beyond the list, lights nothing.
	for (size_t i = 0; i < kMemberTypeList.size(); i++)
		kMemberTypeList[i]->SetActive(static_cast<size_t>(member.MemberType) == i + 1);
	kDonationExpLabel->SetText(ToCount(member.SchoolExp));
	kLastLoginTimeLabel->SetText(GetElapseTime(info, eTimeFormatStyle::MaxMinute, member.LastLoginTime, true));
}

void UISchoolMemberListSlot::OnClick_ManageBtn()
{
	// The lambda owns a copy of the member, so the popup shows the right one even if this row is
	// given another member first.
	FManager::Instance().ShowUI<UISchoolMemberDetailPopup>(
		[member = _data](UISchoolMemberDetailPopup& popup) { popup.SetData(member); });
}

void UISchoolApplyListSlot::UpdateSlot(const SchoolMemberData& applicant, std::function<void()> callBack)
{
	Show(applicant);
	_callBack = std::move(callBack);
}

void UISchoolApplyListSlot::OnClick_Apply()
{
	const GameInfo& info = GameInfo::Instance();
	// A full school is reported before the grade is looked at. Refusing needs no free place, so
	// OnClick_Refuse has no such test.
	if (info.SchoolData->NowMember >= info.SchoolData->MaxMember(info))
		ShowSchoolToast("OnAck_SchoolTestMessage_08");
	else if (CheckMayUse(eTab::Join))
		AwaitAnswer(Send_ReqSchoolClubJoinAccept(_data.UserUID));
}

void UISchoolApplyListSlot::OnClick_Refuse()
{
	if (CheckMayUse(eTab::Join))
		AwaitAnswer(Send_ReqSchoolJoinRefuse(GameInfo::Instance().SchoolData->SchoolUID, _data.UserUID));
}

void UISchoolApplyListSlot::AwaitAnswer(const Request& request)
{
	// The ID and the callback are captured by value, since the row may show another applicant by
	// the time the answer comes. The callback runs after every reply, good or bad. An applicant
	// who is no longer valid must be forgotten before that, because the callback renews the list
	// from the school's data.
	request.Then(*this, [uid = _data.UserUID, callBack = _callBack](const Reply& reply) {
		if (reply.result == static_cast<int>(eZAVErr::SVR_CLUB_JOIN_ERR_CANT_CANCEL_NOT_IN_CLUB_JOIN))
		{
			ForgetApplicant(uid);
			ShowMessage(Text("NoticeTitle"), Text("OnAck_School_RequestInvalid"));
		}
		callBack();
	});
}

// The tabs ------------------------------------------------------------------------------------------------------------

void UISchoolManagementPopup::OnAwake()
{
	kMainTab->EventCallBack = [this](int index, SelectEvent cause) { return OnMainTab(static_cast<eTab>(index), cause); };
	kMemberFList->Connect([this] { return _memberList.size(); },
		[this](UISchoolMemberListSlot& row, int index) { row.UpdateSlot(_memberList[static_cast<size_t>(index)]); });
	kJoinFList->Connect([this] { return _joinList.size(); },
		[this](UISchoolApplyListSlot& row, int index) {
			// Runs after either answer. The rows may have moved up by then, so a quick second tap
			// could otherwise hit the next applicant.
			row.UpdateSlot(_joinList[static_cast<size_t>(index)], [this] {
				RenewalFromStart();
				StartTask(IgnoreSecondTap());
			});
		});
}

void UISchoolManagementPopup::InitComponent()
{
	// Renewal calls this as well when the grade is lost. Clearing the flag makes the next look at
	// the settings load the form anew.
	_isFormLoaded = false;
	kMainTab->SetTab(static_cast<int>(eTab::Member), SelectEvent::Enable);
}

void UISchoolManagementPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolData& school = *info.SchoolData;
	// InitComponent sets _selTab back to Member by way of OnMainTab, so the rest of this method
	// already draws a tab that the player may see.
	if (!MayUse(_selTab)) // the player's grade has changed
		InitComponent();
	kMainTab->SetTabLabel(static_cast<int>(eTab::Member), Text("School_UserList", school.NowMember, school.MaxMember(info)));
	kManagementLockObj->SetActive(!MayUse(eTab::Management));
	kJoinLockObj->SetActive(!MayUse(eTab::Join));
	kMemberRoot->SetActive(_selTab == eTab::Member);
	kManagementRoot->SetActive(_selTab == eTab::Management);
	kJoinRoot->SetActive(_selTab == eTab::Join);
	switch (_selTab)
	{
	case eTab::Member:
		return ShowMembers();
	case eTab::Management:
		kNameLabel->SetText(ToPrintable(school.SchoolName));
		kTagLabel->SetText(ToPrintable(school.SchoolTag));
		// std::exchange returns the old flag and leaves it true: the first look at the settings
		// finds false and loads the form, and later ones find true and leave the player's input
		// alone.
		return std::exchange(_isFormLoaded, true) ? void() : kForm->Load(school);
	case eTab::Join:
		_joinList = school.JoinWaitMemberList;
		kEmptyObj->SetActive(_joinList.empty());
		return Refresh(*kJoinFList);
	}
}

void UISchoolManagementPopup::ShowMembers()
{
	const GameInfo& info = GameInfo::Instance();
	// Has to come before the copy in the next line, or the list would show the player's old
	// record.
	GameInfo::Mutable().SchoolData->MyMemberData(info); // brings the player's own record up to date
	_memberList = info.SchoolData->MemberList;
	// With a and b swapped in the ties, the order is descending: 500 points come before 300, and
	// of two members with 500 the later login comes first. Full ties keep their order from the
	// school's list.
	std::ranges::stable_sort(_memberList, [](const SchoolMemberData& a, const SchoolMemberData& b) {
		return std::tie(b.SchoolExp, b.LastLoginTime) < std::tie(a.SchoolExp, a.LastLoginTime);
	});
	Refresh(*kMemberFList);
	// The list moves to the player's own row on a fresh start only; a renewal in between leaves it
	// where the player has scrolled.
	if (!IsFromStart())
		return;
	if (const auto me = std::ranges::find(_memberList, info.UserData.UUID, &SchoolMemberData::UserUID); me != _memberList.end())
		kMemberFList->SpringSetFocus(static_cast<int>(me - _memberList.begin()), 0, true);
}

bool UISchoolManagementPopup::OnMainTab(eTab tab, SelectEvent cause)
{
	// Only taps can be turned down here. CheckMayUse stands last because it shows a toast, which a
	// tap on the current tab or during the animation shouldn't cause.
	if (cause == SelectEvent::Click && (tab == _selTab || IsPlayAnimtion() || !CheckMayUse(tab)))
		return false;
	_selTab = tab;
	// A tab set by code stops here. InitComponent can be called from within Renewal, so renewing
	// at this point would nest one renewal in another.
	if (cause != SelectEvent::Click)
		return true;
	// The applicants known so far are shown at once below, and shown again when the fresh list
	// arrives. If the gate doesn't let the request pass, the known list stays.
	if (tab == eTab::Join && PassSchoolRequestGate(GameInfo::Instance()))
		Send_ReqGetSchoolClubJoinTryList().Then(*this, [this](const Reply& reply) {
			if (reply)
				RenewalFromStart();
		});
	RenewalFromStart();
	PlayAnimtion("TAP_SchoolPopupTab");
	return true;
}

// The settings --------------------------------------------------------------------------------------------------------

struct UISchoolManagementPopup::Rename
{
	bool isTag;
	int maxLength;
	// Plain pointers are enough, as they point to string literals; copies of this struct in the
	// lambdas stay valid.
	const char *desc, *hint, *refusal; // keys
};

void UISchoolManagementPopup::OnClick_ChangeName()
{
	AskNewName({ false, GameInfo::Instance().GameConfig.SchoolNameMaxLength, "School_NameChangeMsg", "School_SchoolNameChange",
		"SVR_CLUB_CRE_ERR_EXIST_CLUB_NAME" });
}

void UISchoolManagementPopup::OnClick_ChangeTag()
{
	AskNewName({ true, GameInfo::Instance().GameConfig.SchoolTagMaxLength, "School_TagChangeMsg", "School_SchoolTagChange",
		"SVR_CLUB_CRE_ERR_EXIST_CLUB_TAG" });
}

void UISchoolManagementPopup::AskNewName(const Rename& rename)
{
	const GameInfo& info = GameInfo::Instance();
	// Without a price the question isn't asked at all, for both the name and the tag.
	const SelectCostRow* price = info.GameTable->FindSelectCost(info.GameConfig.SchoolNameEditSelectGroup);
	if (!price)
		return Log::Error("There is no SelectCost row for renaming a school.");
	int costIndex = 0;
	const UIInputFieldPopup::Question question{ Text("NoticeTitle"), Text(rename.desc), Text(rename.hint), "", rename.maxLength,
		GetHaveSelectCostData(info, *price, costIndex, 1) };
	// costIndex is copied here, so the question, whose making is handed that variable, must be
	// built first. The Ref covers the case that this popup is gone when the player answers.
	const auto answered = [self = Ref(this), rename, costIndex](const std::string& text) {
		if (self)
			self->SendNewName(rename, text, costIndex);
	};
	Manager().ShowUI<UIInputFieldPopup>([question, answered](UIInputFieldPopup& popup) { popup.SetData(question, answered); });
}

void UISchoolManagementPopup::SendNewName(const Rename& rename, const std::string& text, int costIndex)
{
	if (!CheckMayUse(eTab::Management) || !IsCheckInputWord(GameInfo::Instance(), text, rename.maxLength, true, true))
		return;
	// One request serves both changes, and the part that stays is sent empty: a new tag "ABC" goes
	// out as "", "ABC".
	const Request request = Send_ReqSchoolClubNameChange(rename.isTag ? "" : text, rename.isTag ? text : "", costIndex);
	request.Then(*this, [this, refusal = rename.refusal](const Reply& reply) {
		// The input popup is hidden on success only, so after a failure the player can try another
		// text. The toast about a name or tag in use belongs to a refusal; other failures show
		// nothing here.
		if (!reply)
			return reply.end == eRequestEnd::Refused ? ShowSchoolToast(refusal) : void();
		Manager().HideUI<UIInputFieldPopup>();
		ShowSchoolToast("OnAck_SchoolTestMessage_19");
	});
}

void UISchoolManagementPopup::OnClick_EditInfo()
{
	if (!CheckMayUse(eTab::Management) || !kForm->CheckTexts())
		return;
	// The gate comes after the other checks, so a text that fails CheckTexts doesn't get as far as
	// the gate.
	if (!PassSchoolRequestGate(GameInfo::Instance()))
		return ShowSchoolToast("OnAck_RefreshTimeError");
	const Request request = Send_ReqSchoolClubInfoUpdate(
		kForm->Mark, kForm->Language, kForm->JoinType, kForm->RankLimit, kForm->Intro(), kForm->Notice());
	request.Then(*this, [this](const Reply& reply) {
		if (!reply)
			return;
		// Done on success only: after a failure the form still counts as edited when CloseUI asks.
		kForm->MarkSaved();
		ShowSchoolToast("OnAck_SchoolTestMessage_19");
	});
}
