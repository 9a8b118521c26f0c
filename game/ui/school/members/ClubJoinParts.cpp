// The rows of clubs that a player may join, and the fields for the name and tag of a new one.
#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"

#include "engine/widget/UIKit.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Names.h"
#include "game/rules/Words.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/DoubleTap.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/club/ClubPopups.h"

// The rows ------------------------------------------------------------------------------------------------------------

std::string_view WhyNotJoin(const GameInfo& info, const SchoolData& school)
{
	// The first reason that applies wins, and its text key is returned; an empty result means
	// there is no objection. The tests go from the player's own state to the club's.
	if (info.UserData.IsJoin())
		return "OnAck_SchoolTestMessage_06";
	if (info.UserData.Level < school.RankLimit)
		return "OnAck_SchoolTestMessage_04";
	if (school.NowMember >= school.MaxMember(info))
		return "OnAck_SchoolTestMessage_08";
	// The limits below concern pending applications, which a public club doesn't need.
	if (school.JoinType == eJoinCondiType::Public)
		return {};
	// Two separate limits: how many applications the player may have open, then how many the club
	// may have waiting. With a limit of 5, the fifth open application already blocks a sixth.
	if (std::ssize(info.JoinReqSchoolUIDList) >= info.GameConfig.InvUserToSchoolMaxCnt)
		return "OnAck_SchoolTestMessage_02";
	return school.JoinWaitMemberCount >= info.GameConfig.InvSchoolFromUserMaxCnt ? "OnAck_SchoolTestMessage_13" : "";
}

void UISchoolJoinListSlot::UpdateSlot(FComponent& parent, const SchoolData& school)
{
	const GameInfo& info = GameInfo::Instance();
	// Requests and tasks are bound to the screen rather than to this row, which may be given
	// another club while they run.
	_parent = &parent;
	_data = school;
	kSchoolMarkSlot->UpdateSlot(school.SchoolMark);
	kNameLabel->SetText(ToPrintable(school.SchoolName));
	kTagLabel->SetText(ToPrintable(school.SchoolTag));
	kRankLabel->SetText(Text("Lv", school.SchoolLevel));
	kMemberLabel->SetText(GetCurrentMaxString(info, school.NowMember, school.MaxMember(info)));
	kLanguageLabel->SetText(SchoolLanguageName(school.Language));
	kRankLimitLabel->SetText(Text("School_CondiRank", school.RankLimit));
	// The same comparison as in WhyNotJoin, so the colour agrees with the refusal.
	kRankLimitLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor(info.UserData.Level < school.RankLimit ? "bad" : "soft"));
	// Exactly one of the four objects below is shown: join at once for a public club, apply or
	// withdraw for one that takes applications, and the closed sign for any other policy.
	const bool isPublic = school.JoinType == eJoinCondiType::Public,
			   takesApplications = school.JoinType == eJoinCondiType::Invite;
	const bool hasApplied = std::ranges::count(info.JoinReqSchoolUIDList, school.SchoolUID) > 0;
	kJoinNowBtn->SetActive(isPublic);
	kJoinBtn->SetActive(takesApplications && !hasApplied);
	kJoinCancelBtn->SetActive(takesApplications && hasApplied);
	kClosedObj->SetActive(!isPublic && !takesApplications);
}

// Asks again at the moment of the tap, since the player's state or the counts may have changed
// after the row was drawn. The refusal is shown here, so callers just stop.
bool UISchoolJoinListSlot::MayJoin() const
{
	const std::string_view refusal = WhyNotJoin(GameInfo::Instance(), _data);
	if (!refusal.empty())
		ShowSchoolToast(refusal);
	return refusal.empty();
}

/// Waits behind the input block until the request gate is open, and closes it again.
static Task JoinNow(FComponent& screen, int64_t schoolUID)
{
	const GameInfo& info = GameInfo::Instance();
	if (const double seconds = (info.SchoolInfoUpdateTime - GetCurrentServerTime(info)).TotalSeconds(); seconds > 0)
	{
		// Held until the end of this branch, so it covers the wait but not the request.
		const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
		// The configured search interval caps the wait, so a clock that is off can't block the
		// screen for long. With 3 seconds left and an interval of 5 it waits 3; with 60 left it
		// waits 5.
		co_await Seconds(std::min(static_cast<float>(seconds), static_cast<float>(info.GameConfig.SchoolSearchTimeSec)));
	}
	if (info.UserData.IsJoin()) // an application was accepted meanwhile
		co_return;
	PassSchoolRequestGate(info);
	co_await Send_ReqSchoolJoinNow(schoolUID);
	// Online a notice follows, and leads on from there.
	if (!info.NetFlag && info.UserData.IsJoin())
	{
		screen.CloseUI();
		ShowMessage(Text("NoticeTitle"), Text("School_JoinApproved_Desc")); // as online
	}
}

void UISchoolJoinListSlot::OnClick_JoinNow()
{
	if (MayJoin())
		_parent->StartTask(JoinNow(*_parent, _data.SchoolUID));
}

void UISchoolJoinListSlot::OnClick_Join()
{
	// The callback captures the screen and not `this`, so it doesn't depend on what the row shows
	// when the reply comes.
	if (MayJoin())
		Send_ReqSchoolJoin(_data.SchoolUID).Then(*_parent, [parent = _parent](const Reply& reply) {
			if (!reply)
				return;
			ShowSchoolToast("OnAck_SchoolSignupDesc");
			parent->StartTask(IgnoreSecondTap()); // which would withdraw the application
		});
}

void UISchoolJoinListSlot::OnClick_JoinCancel()
{
	// The id is copied for the same reason: by the time of the reply, _data may describe another
	// club.
	Send_ReqSchoolJoinCancel(_data.SchoolUID).Then(*_parent, [uid = _data.SchoolUID](const Reply& reply) {
		if (reply)
			ShowSchoolToast("OnAck_SchoolTestMessage_05");
		else if (reply.result == static_cast<int>(eZAVErr::SVR_CLUB_JOIN_ERR_CANT_CANCEL_NOT_IN_CLUB_JOIN))
		{
			// The server no longer knows the application, so the local record has to go too, or
			// the row would keep offering to withdraw it. Other failures show nothing here.
			ForgetApplication(uid);
			ShowMessage(Text("NoticeTitle"), Text("OnAck_School_RequestRejected"));
		}
	});
}

void UISchoolJoinListSlot::OnClick_Info()
{
	FManager::Instance().ShowUI<UISchoolInfoPopup>([school = _data](UISchoolInfoPopup& card) { card.SetData(school); });
}

// Name and tag --------------------------------------------------------------------------------------------------------

void UISchoolNameUnit::Connect(int maxLength)
{
	_maxLength = maxLength;
	// Typing clears the verdict, because it applied to the former text.
	LimitToOneLine(*kInputField, maxLength, [this] { HideMarks(); });
}

void UISchoolNameUnit::Clear()
{
	kInputField->SetValue("", true);
	HideMarks();
}

void UISchoolNameUnit::HideMarks() { Hide(kRedDot, kCheckLabel); }

// Applies the local word rules alone. Whether the name or tag is already taken is for the server
// to tell, through CheckAvailable or Found. Founding asks for the red dot, the mere availability
// check doesn't.
bool UISchoolNameUnit::Check(bool showRedDot)
{
	const bool isFine = IsCheckInputWord(GameInfo::Instance(), Value(), _maxLength, true, true);
	if (isFine)
		Hide(kCheckLabel);
	else
		ShowRefused("TextChange_Erroe_ReviseInput", showRedDot);
	return isFine;
}

void UISchoolNameUnit::ShowUsable()
{
	ShowText(kCheckLabel, Text("NameChange_UsableWords"));
	kCheckLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor("good"));
}

// Serves both refusals, by the local rules and for a name or tag already taken; `key` selects the
// text.
void UISchoolNameUnit::ShowRefused(std::string_view key, bool showRedDot)
{
	ShowText(kCheckLabel, Text(key));
	kCheckLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor("bad"));
	kRedDot->SetActive(showRedDot);
}
