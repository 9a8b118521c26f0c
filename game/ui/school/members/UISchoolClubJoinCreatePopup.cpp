/*
 * Runs a screen with two tabs, one for founding a school and one for finding and joining one. A
 * search leaves its result in GameInfo's SearchSchoolList; ListClubs copies and sorts that into
 * _searchList, from which the rows are filled. Founding passes through local checks of the texts,
 * the server's check of name and tag, and then the creation itself. Renewal draws whichever tab
 * _selTab names.
 */
#include "game/ui/school/members/UISchoolClubJoinCreatePopup.h"

#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/rules/Goods.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/club/ClubPopups.h"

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
	// A track that hasn't reached step 2 is still at its start and needs no request.
	if (track.Step >= 2)
		co_await Send_ReqAchieveReset(track.GroupID);
}

void UISchoolClubJoinCreatePopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	SchoolData blank;
	blank.SchoolMark.SetDefaultMark(info);
	// The game's language is the default both for the new school and for the search.
	blank.Language = _searchLanguageType = info.Texts.Language();
	blank.JoinType = eJoinCondiType::Public;
	kForm->Load(blank);
	kClubNameUnit->Clear();
	kTagNameUnit->Clear();
	kSearchInputField->SetValue("", true);
	// _firstTab holds for one opening and falls back to Create. The tab has to be set before
	// _selTab is tested below.
	kMainTab->SetTab(static_cast<int>(std::exchange(_firstTab, eTabType::Create)), SelectEvent::Enable);
	ListClubs();
	// Clubs from an earlier search are shown again without asking the server.
	if (_selTab == eTabType::Join && _searchList.empty())
		SearchJoinList("", false);
}

void UISchoolClubJoinCreatePopup::CloseUI()
{
	// Name and tag start out empty, so any text in them is an edit. The search text doesn't count.
	CloseEdited(*this, kForm->IsEdited() || !kClubNameUnit->Value().empty() || !kTagNameUnit->Value().empty());
}

void UISchoolClubJoinCreatePopup::Renewal()
{
	kCreateRoot->SetActive(_selTab == eTabType::Create);
	kJoinRoot->SetActive(_selTab == eTabType::Join);
	kCreateGoodsUnit->UpdateSlot(
		eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::CASH), GameInfo::Instance().GameConfig.SchoolFoundGemValue);
	kSearchLanguageLabel->SetText(SchoolLanguageName(_searchLanguageType));
	kEmptyObj->SetActive(_searchList.empty());
	if (_selTab == eTabType::Join)
		Refresh(*kJoinFList);
}

bool UISchoolClubJoinCreatePopup::OnMainTab(eTabType tab, SelectEvent cause)
{
	// Refuses a click on the tab already open, and any click while the animation still plays.
	if (cause == SelectEvent::Click && (tab == _selTab || IsPlayAnimtion()))
		return false;
	_selTab = tab;
	// When the tab is set from code, InitComponent does the searching itself.
	if (cause != SelectEvent::Click)
		return true;
	if (tab == eTabType::Join && GameInfo::Instance().SearchSchoolList.empty())
		SearchJoinList("", false);
	RenewalFromStart();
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
	// Asks about one field alone and leaves the other blank, so an unfinished tag doesn't disturb
	// the check of a name.
	Send_ReqSchoolClubNameSameChk(isName ? asked : "", isName ? "" : asked, 0)
		.Then(*this, [this, &unit, asked](const Reply& reply) {
			// The verdict holds only for the text that was sent. If "Red" was asked and the field
			// now reads "Reds", the reply is dropped.
			if (unit.Value() != asked)
				return;
			reply ? unit.ShowUsable() : ShowTaken(reply.result, false);
		});
}

// Handles just the two results for a taken name or tag. The code itself tells which field to mark,
// and other failures leave no mark here.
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
	// A second tap while the requests are under way would otherwise start another founding.
	if (_founding.IsRunning() || !IsCheckGoods(info, eGOODSTYPE::CASH, info.GameConfig.SchoolFoundGemValue, true))
		return;
	kClubNameUnit->HideMarks();
	kTagNameUnit->HideMarks();
	kForm->HideWrongMarks();
	// The chain stops at the first refusal, so marks from the last attempt are hidden beforehand;
	// fields after the failing one are not checked again.
	if (kClubNameUnit->Check(true) && kTagNameUnit->Check(true) && kForm->CheckTexts())
		_founding.Start(Found());
}

Task UISchoolClubJoinCreatePopup::Found()
{
	// Copies: the keyboard still types while the check is under way, and only these have been validated.
	const std::string name = kClubNameUnit->Value(), tag = kTagNameUnit->Value(), intro = kForm->Intro(),
					  notice = kForm->Notice();
	Reply reply = co_await Send_ReqSchoolClubNameSameChk(name, tag, 0);
	// Creation is tried only if name and tag are free. Either way `reply` ends up with the result
	// of the last request made, so the test below covers both.
	if (reply)
		reply = co_await Send_ReqSchoolCreate(
			kForm->Mark, name, tag, kForm->Language, kForm->JoinType, kForm->RankLimit, intro, notice);
	if (!reply)
		co_return ShowTaken(reply.result, true);
	// Not CloseUI, which would take the name and tag still in their fields for unsaved edits.
	Manager().HideUI(*this);
	ShowSchoolToast("OnAck_SchoolTestMessage_07");
}

// Searching -----------------------------------------------------------------------------------------------------------

void UISchoolClubJoinCreatePopup::OnClick_SearchLanguage()
{
	// Choosing a language starts no search; it applies from the next one.
	AskSchoolLanguage(*this, _searchLanguageType, [this](eLANGUAGE chosen) {
		_searchLanguageType = chosen;
		Renewal();
	});
}

/// Those that take the player come first.
void UISchoolClubJoinCreatePopup::ListClubs()
{
	const GameInfo& info = GameInfo::Instance();
	// Works on a copy, so sorting leaves the shared list in its order.
	_searchList = info.SearchSchoolList;
	// Stable, so each half keeps the order of the search result: with A full and B and C open, A,
	// B, C becomes B, C, A.
	std::ranges::stable_partition(_searchList, [&info](const SchoolData& club) { return WhyNotJoin(info, club).empty(); });
}

void UISchoolClubJoinCreatePopup::SearchJoinList(const std::string& text, bool showToast)
{
	const GameInfo& info = GameInfo::Instance();
	// Comes before the gate, so a text of the wrong length doesn't use up the player's turn to
	// search.
	if (!IsStringLengthCheck(text, info.GameConfig.SchoolNameMaxLength))
		return ShowToast(Text("Search_Error_Length", info.GameConfig.SchoolNameMaxLength));
	// Searches that the screen starts by itself pass false and give up silently.
	if (!PassSchoolRequestGate(info))
		return showToast ? ShowSchoolToast("OnAck_RefreshTimeError") : void();
	Send_ReqSchoolClubSearch(_searchLanguageType, text).Then(*this, [this](const Reply& reply) {
		// A failed search leaves the clubs already listed in place.
		if (!reply)
			return;
		ListClubs();
		RenewalFromStart();
	});
}
