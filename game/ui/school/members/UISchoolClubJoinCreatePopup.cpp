#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"

#include "engine/widget/UIKit.h"
#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/ServerTime.h"
#include "game/rules/Words.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/framework/CommonUIManager.h"
#include "game/ui/framework/Screen.h"
#include "game/ui/school/club/ClubPopups.h"

// The rows ------------------------------------------------------------------------------------------------------------

std::string_view WhyNotJoin(const GameInfo& info, const SchoolData& school)
{
	if (info.UserData.IsJoin())
		return "OnAck_SchoolTestMessage_06";
	if (info.UserData.Level < school.RankLimit)
		return "OnAck_SchoolTestMessage_04";
	if (school.NowMember >= school.MaxMember(info))
		return "OnAck_SchoolTestMessage_08";
	if (school.JoinType == eJoinCondiType::Public)
		return {};
	if (std::ssize(info.JoinReqSchoolUIDList) >= info.GameConfig.InvUserToSchoolMaxCnt)
		return "OnAck_SchoolTestMessage_02";
	return school.JoinWaitMemberCount >= info.GameConfig.InvSchoolFromUserMaxCnt ? "OnAck_SchoolTestMessage_13" : "";
}

void UISchoolJoinListSlot::UpdateSlot(FComponent& parent, const SchoolData& school)
{
	const GameInfo& info = GameInfo::Instance();
	_parent = &parent;
	_data = school;
	kSchoolMarkSlot->UpdateSlot(school.SchoolMark);
	kNameLabel->SetText(ToPrintable(school.SchoolName));
	kTagLabel->SetText(ToPrintable(school.SchoolTag));
	kRankLabel->SetText(Text("Lv", school.SchoolLevel));
	kMemberLabel->SetText(GetCurrentMaxString(info, school.NowMember, school.MaxMember(info)));
	kLanguageLabel->SetText(SchoolLanguageName(school.Language));
	kRankLimitLabel->SetText(Text("School_CondiRank", school.RankLimit));
	const bool isPublic = school.JoinType == eJoinCondiType::Public,
			   takesApplications = school.JoinType == eJoinCondiType::Invite;
	const bool hasApplied = std::ranges::count(info.JoinReqSchoolUIDList, school.SchoolUID) > 0;
	kJoinNowBtn->SetActive(isPublic);
	kJoinBtn->SetActive(takesApplications && !hasApplied);
	kJoinCancelBtn->SetActive(takesApplications && hasApplied);
	kClosedObj->SetActive(!isPublic && !takesApplications);
}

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
	GameInfo& info = GameInfo::Instance();
	if (const double seconds = (info.SchoolInfoUpdateTime - GetCurrentServerTime(info)).TotalSeconds(); seconds > 0)
	{
		const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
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
		ShowSchoolToast("School_JoinApproved_Desc");
	}
}

void UISchoolJoinListSlot::OnClick_JoinNow()
{
	if (MayJoin())
		_parent->StartTask(JoinNow(*_parent, _data.SchoolUID));
}

void UISchoolJoinListSlot::OnClick_Join()
{
	if (MayJoin())
		Send_ReqSchoolJoin(_data.SchoolUID).Then(*_parent, [parent = _parent](const Reply& reply) {
			if (!reply)
				return;
			ShowSchoolToast("OnAck_SchoolSignupDesc");
			parent->Renewal();
		});
}

void UISchoolJoinListSlot::OnClick_JoinCancel()
{
	Send_ReqSchoolJoinCancel(_data.SchoolUID).Then(*_parent, [parent = _parent, uid = _data.SchoolUID](const Reply& reply) {
		GameInfo& info = GameInfo::Instance();
		if (reply)
			ShowSchoolToast("OnAck_SchoolTestMessage_05");
		else if (reply.result == static_cast<int>(eZAVErr::SVR_CLUB_JOIN_ERR_CANT_CANCEL_NOT_IN_CLUB_JOIN))
		{
			std::erase(info.JoinReqSchoolUIDList, uid);
			info.Ports.ShowMessage(Text("NoticeTitle"), Text("OnAck_School_RequestRejected"));
		}
		parent->Renewal();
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
	LimitToOneLine(*kInputField, maxLength, [this] { HideMarks(); });
}

void UISchoolNameUnit::Clear()
{
	kInputField->SetValue("", true);
	HideMarks();
}

void UISchoolNameUnit::HideMarks() { Hide(kRedDot, kCheckLabel); }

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

void UISchoolNameUnit::ShowRefused(std::string_view key, bool showRedDot)
{
	ShowText(kCheckLabel, Text(key));
	kCheckLabel->SetColor(GetWorld().Get<UIKit>().ThemeColor("bad"));
	kRedDot->SetActive(showRedDot);
}

// The screen ----------------------------------------------------------------------------------------------------------

void UISchoolClubJoinCreatePopup::OnAwake()
{
	const GameConfig& config = GameInfo::Instance().GameConfig;
	kMainTab->EventCallBack = [this](int index, SelectEvent cause) { return OnMainTab(static_cast<eTabType>(index), cause); };
	kClubNameUnit->Connect(config.SchoolNameMaxLength);
	kTagNameUnit->Connect(config.SchoolTagMaxLength);
	LimitToOneLine(*kSearchInputField, config.SchoolNameMaxLength);
	kJoinFList->Connect([this] { return _searchList.size(); },
		[this](UISchoolJoinListSlot& row, int index) { row.UpdateSlot(*this, _searchList[static_cast<size_t>(index)]); });
}

/// The personal reward track starts over in the next school.
Task UISchoolClubJoinCreatePopup::WaitShowCheck()
{
	const AchieveStepData track =
		GameInfo::Instance().GetAchieveStepData(eAchieveType::School, eAchieveSubType::School_CooperationRwd);
	if (track.Step >= 2)
		co_await Send_ReqAchieveReset(track.GroupID);
}

void UISchoolClubJoinCreatePopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	SchoolData blank;
	blank.SchoolMark.SetDefaultMark(info);
	blank.Language = _searchLanguageType = info.Texts.Language();
	blank.JoinType = eJoinCondiType::Public;
	kForm->Load(blank);
	kClubNameUnit->Clear();
	kTagNameUnit->Clear();
	kSearchInputField->SetValue("", true);
	kMainTab->SetTab(static_cast<int>(eTabType::Create), SelectEvent::Enable);
	_searchList = info.SearchSchoolList;
	_isRefreshScroll = true;
}

void UISchoolClubJoinCreatePopup::Renewal()
{
	kCreateRoot->SetActive(_selTab == eTabType::Create);
	kJoinRoot->SetActive(_selTab == eTabType::Join);
	kCreateGoodsUnit->UpdateSlot(
		eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH), GameInfo::Instance().GameConfig.SchoolFoundGemValue);
	kSearchLanguageLabel->SetText(SchoolLanguageName(_searchLanguageType));
	kEmptyObj->SetActive(_searchList.empty());
	const bool fromStart = std::exchange(_isRefreshScroll, false);
	if (_selTab == eTabType::Join)
		fromStart ? kJoinFList->RefreshAllItem() : kJoinFList->RefreshNotMoveAllItem();
}

bool UISchoolClubJoinCreatePopup::OnMainTab(eTabType tab, SelectEvent cause)
{
	if (cause == SelectEvent::Click && (tab == _selTab || IsPlayAnimtion()))
		return false;
	_selTab = tab;
	if (cause != SelectEvent::Click)
		return true;
	if (tab == eTabType::Join && GameInfo::Instance().SearchSchoolList.empty())
		SearchJoinList("", false);
	_isRefreshScroll = true;
	Renewal();
	PlayAnimtion("TAP_SchoolPopupTab");
	return true;
}

// Founding ------------------------------------------------------------------------------------------------------------

void UISchoolClubJoinCreatePopup::CheckAvailable(UISchoolNameUnit& unit)
{
	if (!unit.Check(false))
		return;
	const bool isName = &unit == kClubNameUnit;
	const std::string asked = unit.Value();
	Send_ReqSchoolClubNameSameChk(isName ? asked : "", isName ? "" : asked, 0)
		.Then(*this, [this, &unit, asked](const Reply& reply) {
			if (unit.Value() != asked)
				return;
			reply ? unit.ShowUsable() : ShowTaken(reply.result, false);
		});
}

void UISchoolClubJoinCreatePopup::ShowTaken(int result, bool showRedDot)
{
	const bool isName = result == static_cast<int>(eZAVErr::SVR_CLUB_CRE_ERR_EXIST_CLUB_NAME);
	if (!isName && result != static_cast<int>(eZAVErr::SVR_CLUB_CRE_ERR_EXIST_CLUB_TAG))
		return;
	(isName ? kClubNameUnit : kTagNameUnit)->ShowRefused("NameChange_DuplicateCheck", showRedDot);
	ShowSchoolToast(isName ? "SVR_CLUB_CRE_ERR_EXIST_CLUB_NAME" : "SVR_CLUB_CRE_ERR_EXIST_CLUB_TAG");
}

void UISchoolClubJoinCreatePopup::OnClick_CreateClub()
{
	const GameInfo& info = GameInfo::Instance();
	if (info.UserData.IsJoin())
		return ShowSchoolToast("OnAck_SchoolTestMessage_06");
	if (_founding.IsRunning() || !IsCheckGoods(info, eGOODSTYPE::CASH, info.GameConfig.SchoolFoundGemValue, true))
		return;
	kClubNameUnit->HideMarks();
	kTagNameUnit->HideMarks();
	kForm->HideWrongMarks();
	if (kClubNameUnit->Check(true) && kTagNameUnit->Check(true) && kForm->CheckTexts())
		_founding.Start(Found());
}

Task UISchoolClubJoinCreatePopup::Found()
{
	// Copies: the keyboard still types while the check is under way, and only these have been validated.
	const std::string name = kClubNameUnit->Value(), tag = kTagNameUnit->Value(), intro = kForm->Intro(),
					  notice = kForm->Notice();
	Reply reply = co_await Send_ReqSchoolClubNameSameChk(name, tag, 0);
	if (reply)
		reply = co_await Send_ReqSchoolCreate(
			kForm->Mark, name, tag, kForm->Language, kForm->JoinType, kForm->RankLimit, intro, notice);
	if (!reply)
		co_return ShowTaken(reply.result, true);
	CloseUI();
	ShowSchoolToast("OnAck_SchoolTestMessage_07");
	Manager().RenewalTopUI();
	Manager().Renewal();
}

// Searching -----------------------------------------------------------------------------------------------------------

void UISchoolClubJoinCreatePopup::OnClick_SearchLanguage()
{
	AskSchoolLanguage(*this, _searchLanguageType, [this](eLANGUAGE chosen) {
		_searchLanguageType = chosen;
		Renewal();
	});
}

void UISchoolClubJoinCreatePopup::SearchJoinList(const std::string& text, bool showToast)
{
	GameInfo& info = GameInfo::Instance();
	if (!IsStringLengthCheck(text, info.GameConfig.SchoolNameMaxLength))
		return info.Ports.ShowToast(Text("Search_Error_Length", info.GameConfig.SchoolNameMaxLength));
	if (!PassSchoolRequestGate(info))
		return showToast ? ShowSchoolToast("OnAck_RefreshTimeError") : void();
	Send_ReqSchoolClubSearch(_searchLanguageType, text).Then(*this, [this](const Reply& reply) {
		if (!reply)
			return;
		_searchList = GameInfo::Instance().SearchSchoolList;
		_isRefreshScroll = true;
		Renewal();
	});
}
