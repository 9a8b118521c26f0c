/*
 * Shows one member and offers what the player's grade allows to be done with that member.
 * GetMemberActions is the single source of these rules: Renewal turns its result into the buttons
 * of the drop-down list, and Send asks it again before a request leaves. A tap on a button goes
 * through a question, either Confirm or AskDisband, and then to Send, which picks the request and
 * what follows its answer. The position in _actions is what ties a button to its action.
 */
#include "game/ui/school/members/UISchoolMemberDetailPopup.h"

#include "game/base/Formats.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Names.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/widgets/Fill.h"

using enum eMemberAction;
using enum eSchoolMemberType;

// The player's own entry is handled first, so no rule below can let players expel or demote
// themselves. Pairs that no rule names, such as a vice president looking at the president, give an
// empty list, and so does a member who has left.
std::vector<eMemberAction> GetMemberActions(const GameInfo& info, int64_t memberUID)
{
	const eSchoolMemberType mine = MySchoolGrade(info);
	const SchoolMemberData* member = info.SchoolData->FindMember(memberUID);
	if (!member || mine == None)
		return {};
	if (memberUID == info.UserData.UUID)
		return { mine == President ? SchoolDisband : SchoolQuit };
	if (mine == VicePresident && member->MemberType == Member)
		return { SchoolExile };
	if (mine == President && member->MemberType == Member)
		return { ClassChangePresident, ClassChangeVicePresident, SchoolExile };
	if (mine == President && member->MemberType == VicePresident)
		return { ClassChangePresident, ClassChangeMember, SchoolExile };
	return {};
}

void UISchoolMemberDetailPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// A member who has left keeps the last known name and points, but gets the grade None. The
	// grade's label then tells of it, and GetMemberActions finds nothing to offer.
	if (const SchoolMemberData* member = info.SchoolData->FindMember(_data.UserUID))
		_data = *member;
	else
		_data.MemberType = None;
	ShowTexture(kFigureTex, GetMemberFigureTexture(info, _data.UserMainCharID));
	kProfileIcon->UpdateSlot(0, _data.UserMainCharID, _data.UserMarkID);
	kNickNameLabel->SetText(ToPrintable(_data.UserName));
	kRankLabel->SetText(Text("RankNow", _data.UserLevel));
	kDonationExpLabel->SetText(Text("School_SchoolPoint") + " : " + ToCount(_data.SchoolExp));
	kLastLoginTimeLabel->SetText(
		Text("School_Access") + " : " + GetElapseTime(info, eTimeFormatStyle::MaxMinute, _data.LastLoginTime, true));
	ShowDepartmentLevels(kDepartmentLabelList, _data);
	kMemberTypeListLabel->SetText(
		_data.MemberType == None ? Text("School_MembershipExitedMember") : GetSchoolJoinCondiName(info, _data.MemberType));

	// Buttons must not change their meaning under the player's finger.
	if (std::exchange(_actions, GetMemberActions(info, _data.UserUID)) != _actions)
		kMemberTypeListObj->Reset();
	kMemberTypeListArrowObj->SetActive(!_actions.empty());
	FillRows(kMemberButtonSlotList, _actions.size(),
		[this](Button& button, size_t i) { SetButtonText(button, Text("School_" + EnumText(_actions[i]))); });
}

void UISchoolMemberDetailPopup::OnClick_DropdownBtn()
{
	if (!_actions.empty())
		kMemberTypeListObj->Toggle();
}

void UISchoolMemberDetailPopup::OnClick_MemberListBtn(int index)
{
	kMemberTypeListObj->Close();
	// There can be more buttons than actions, so an index past the end is ignored.
	if (index >= std::ssize(_actions))
		return;
	const eMemberAction action = _actions[static_cast<size_t>(index)];
	if (action == SchoolDisband)
		AskDisband();
	else if (action == SchoolQuit)
		Confirm(action, Text("School_QuitDesc"));
	else
		Confirm(action,
			Text("School_OptionEditDesc", ToArgument(_data.UserName),
				action == SchoolExile ? Text("School_UserExileKey")
									  : Text("School_UserEditKey", Text("School_" + EnumText(action)))));
}

void UISchoolMemberDetailPopup::Confirm(eMemberAction action, const std::string& question)
{
	const auto send = [self = Ref(this), action] {
		if (self)
			self->Send(action);
	};
	// Leaving, expelling and handing over the presidency can't be taken back by the player, so
	// they get the sterner question. Disbanding doesn't come this way; it has its own in
	// AskDisband.
	const bool canBeUndone = action != SchoolQuit && action != SchoolExile && action != ClassChangePresident;
	canBeUndone ? AskConfirm(Text("NoticeTitle"), question, send) : AskLoss(Text("NoticeTitle"), question, send);
}

// Asked before the disband question and again after its answer, since somebody may join in
// between.
static bool CheckIsAlone()
{
	const bool isAlone = GameInfo::Instance().SchoolData->NowMember <= 1;
	if (!isAlone)
		ShowSchoolToast("OnAck_SchoolTestMessage_09");
	return isAlone;
}

void UISchoolMemberDetailPopup::AskDisband()
{
	constexpr int kLongestAnswer = 30;
	if (!CheckIsAlone())
		return;
	const UIInputFieldPopup::Question question{ Text("NoticeTitle"), Text("School_SchoolDisbandPopup"),
		Text("School_SchoolDisbandDesc"), ToArgument(GameInfo::Instance().SchoolData->SchoolName), kLongestAnswer, {}, true };
	const auto answered = [self = Ref(this)](const std::string& text) {
		// The text must match the name exactly, including upper and lower case. The comparison
		// uses the name held at the time of the answer, not the one from when the question was
		// asked.
		if (text != GameInfo::Instance().SchoolData->SchoolName)
			ShowSchoolToast("OnAck_SchoolTestMessage_10");
		else if (self && CheckIsAlone())
			self->Send(SchoolDisband);
	};
	Manager().ShowUI<UIInputFieldPopup>([question, answered](UIInputFieldPopup& popup) { popup.SetData(question, answered); });
}

void UISchoolMemberDetailPopup::Send(eMemberAction action)
{
	// Either grade may have changed while the question was open.
	if (std::ranges::count(GetMemberActions(GameInfo::Instance(), _data.UserUID), action) == 0)
		return ShowSchoolToast("OnAck_SchoolTestMessage_18");
	// Quitting, disbanding and expelling share one request, which names the member who goes. They
	// differ in what happens after the answer.
	switch (action)
	{
	case SchoolQuit:
	case SchoolDisband:
		return Send_ReqSchoolClubOut(_data.UserUID).Then(*this, [action](const Reply& reply) {
			if (!reply)
				return;
			ReturnToSchoolMap();
			ShowSchoolToast(action == SchoolQuit ? "OnAck_SchoolTestMessage_11" : "OnAck_SchoolTestMessage_12");
		});
	case SchoolExile:
		return Send_ReqSchoolClubOut(_data.UserUID).Then(*this, [this](const Reply& reply) {
			// The notice of the player's own expulsion ends this request, too.
			if (const GameInfo& info = GameInfo::Instance(); !info.UserData.IsJoin())
			{
				GameInfo::Notes().IsDropClup = true;
				ReturnToSchoolMap();
			}
			else if (reply)
				CloseWithToast("OnAck_SchoolTestMessage_17");
		});
	case ClassChangePresident:
		return ChangeGrade(President);
	case ClassChangeVicePresident:
		return ChangeGrade(VicePresident);
	case ClassChangeMember:
		return ChangeGrade(Member);
	}
}

void UISchoolMemberDetailPopup::ChangeGrade(eSchoolMemberType grade)
{
	Send_ReqSchoolClubMemberGradeSet(_data.UserUID, grade).Then(*this, [this](const Reply& reply) {
		// The toast follows the grade that the stored record has after the answer, not the one
		// that was asked for. A member who has meanwhile left gets the same toast as a failed
		// request.
		const SchoolMemberData* member = GameInfo::Instance().SchoolData->FindMember(_data.UserUID);
		if (!reply || !member)
			return ShowSchoolToast("OnAck_SchoolTestMessage_18");
		CloseWithToast(member->MemberType == President ? "OnAck_SchoolTestMessage_14"
				: member->MemberType == VicePresident  ? "OnAck_SchoolTestMessage_15"
													   : "OnAck_SchoolTestMessage_16");
	});
}

void UISchoolMemberDetailPopup::CloseWithToast(std::string_view key)
{
	// The name is read from _data after the popup is closed, so closing must not destroy it on the
	// spot.
	CloseUI();
	ShowToast(Text(key, ToArgument(_data.UserName)));
}
