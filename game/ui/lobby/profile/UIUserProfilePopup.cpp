/*
 * Fills the player's profile from GameInfo and drives the paid change of nickname. Renewal redraws
 * the popup and leaves level and records to two helpers; it keeps no copy of the data, so another
 * call is enough after a change. A rename runs through OnClick_EditName, the input popup, the
 * checks in OnCallBack_NameChange, a confirmation and then ChangeName, which sends the request.
 * The input popup is hidden here only after a successful reply.
 */
#include "game/ui/lobby/profile/UIUserProfilePopup.h"

#include "game/core/Host.h"
#include "game/requests/UserRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/Levels.h"
#include "game/rules/Portal.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnLock.h"
#include "game/rules/Words.h"
#include "game/screens/Screen.h"
#include "game/state/ArenaData.h"
#include "game/state/SchoolData.h"
#include "game/state/TowerData.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/lobby/main/MainRules.h"
#include "game/ui/lobby/profile/UIUserProfileEditPopup.h"
#include "game/ui/lobby/profile/UserMarks.h"

void UIUserProfilePopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const UserData& user = info.UserData;
	kProfileIcon->UpdateSlot(0, user.UserMainCharID, user.UserMarkID, {});
	kPortraitTex->SetPath(GetUserMarkPortrait(info, user.UserMainCharID, ePupilPose::Greet));
	kNickNameLabel->SetText(user.NickName);
	kUIDLabel->SetText(Text("Option_UserID", user.UUID));
	for (Object* part : { &kUIDLabel->Owner(), kCopyBtn })
		part->SetActive(user.UUID != 0); // only a server gives one
	// One notice stands for both lists; the editor splits it again into one for each tab.
	kUserMarkNotice->SetActive(HasNews(info.NewBookUserMarkList) || HasNews(info.NewBookUserMarkCharList));
	ShowLevel();
	ShowRecords();
}

void UIUserProfilePopup::ShowLevel()
{
	const GameInfo& info = GameInfo::Instance();
	const UserData& user = info.UserData;
	kRankLabel->SetText(Text("RankNow", user.Level));
	// At or above the top level the experience is not consulted: the gauge is full and a fixed
	// text replaces the percentage.
	if (user.Level >= info.GameConfig.AccountMaxLevel)
		return kRankGaugeUnit->InitGaugeUnit(1, Text("ArtifactsCreate_BtnCntMax"));
	// Clamped before both uses, so bar and text agree: a share of 1.2 fills the bar and is worded
	// as 1.
	const float share = Clamp01(GetAccountLevelExpGauge(info, user.Level, user.Exp));
	kRankGaugeUnit->InitGaugeUnit(share, GetExpPercentText(share));
}

void UIUserProfilePopup::ShowRecords()
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow* last = GetLastClearStageTable(info, eBattleType::QUEST_CAMPAIGN, -1);
	// A player who has cleared no such stage is shown chapter 1, section 1.
	kCampaignNormalLabel->SetText(Text("ChapterStageName_Tag", last ? last->Chapter : 1, last ? last->Section : 1));
	kArenaObj->SetActive(IsCheckContentOpen(info, "ArenaPopup", false));
	kArenaRankLabel->SetText(GetArenaTierName(info, info.ArenaInfoData->Tier));
	kBookScoreLabel->SetText(std::to_string(info.GetBookLevel()));
	// The school's data is read only for a member.
	kSchoolNameLabel->SetText(info.UserData.IsJoin() ? info.SchoolData->SchoolName : Text("Option_School_None"));
	kTopRankCountObj->SetActive(info.ArenaInfoData->TopRankCount > 0);
	kTopRankCountLabel->SetText(Text("DailyQuest_ClearCnt", info.ArenaInfoData->TopRankCount));
	kTowerObj->SetActive(info.TowerData->Floor > 0);
	kTowerLabel->SetText(Text("Option_TowerDesc", info.TowerData->Floor));
	// Comes after kTowerObj has been switched on or off, so the grid is laid out for its final
	// state. The grid is searched upwards from kTowerObj, which must therefore stay beneath one.
	kTowerObj->FindAbove<Grid>()->Reposition();
}

void UIUserProfilePopup::OnClick_UUID_Copy()
{
	const GameInfo& info = GameInfo::Instance();
	// Copies the bare number, without the wording that Option_UserID puts around it in the label.
	GetWorld().Get<Host>().SetClipboard(std::to_string(info.UserData.UUID));
	ShowToast(Text("Option_ClipboardCopyDone"));
}

void UIUserProfilePopup::OnClickEditUserMarkBtn() { Manager().ShowUI<UIUserProfileEditPopup>(); }

void UIUserProfilePopup::OnClick_AccountEffect() { Manager().ShowUI(eScreen::AccountEffectInfoPopup); }

// The nickname --------------------------------------------------------------------------------------------------------

void UIUserProfilePopup::OnClick_EditName()
{
	const GameInfo& info = GameInfo::Instance();
	// Without a price row the input popup is not opened at all, so no name can be typed that has
	// no cost to show.
	const SelectCostRow* prices = info.GameTable->FindSelectCost(info.GameConfig.UserNameEditSelectGroup);
	if (!prices)
		return Log::Error("The sheet SelectCost has no price for a change of name.");
	// _selectCostIndex goes into the cost here and into the request in ChangeName. It must not
	// change in between, or the price shown and the one requested would differ.
	const UIInputFieldPopup::Question question{ .title = Text("NameChange"),
		.desc = Text("NameChangeDesc"),
		.placeholder = info.UserData.NickName,
		.showText = {},
		.maxLength = info.GameConfig.NameMaxLength,
		.cost = GetHaveSelectCostData(info, *prices, _selectCostIndex, 1) };
	// The question is captured by value, so the setup does not depend on this method's locals.
	Manager().ShowUI<UIInputFieldPopup>([this, question](UIInputFieldPopup& popup) {
		popup.SetData(question, [this](const std::string& name) { OnCallBack_NameChange(name); });
	});
}

void UIUserProfilePopup::OnCallBack_NameChange(const std::string& name)
{
	const GameInfo& info = GameInfo::Instance();
	// An unchanged name is refused first, before the player is asked to confirm a payment for
	// nothing. Both refusals return without hiding the input popup, so another name can be tried.
	if (name == info.UserData.NickName)
		return ShowToast(Text("NameChange_Error_Equals"));
	if (!IsCheckInputWord(info, name, info.GameConfig.NameMaxLength, true, true))
		return;
	// The answer comes after this method may have returned, so the lambda holds its own copy of
	// the name.
	AskConfirm(Text("NoticeTitle"), "[c][DE436FFF][ " + name + " ][-][/c]\n\n" + Text("NameChangeAskMsg"),
		[this, name] { _renaming.Start(ChangeName(name)); }, {});
}

// Takes the name by value: the coroutine outlives the call that starts it, and a reference could
// dangle while it waits for the reply.
Task UIUserProfilePopup::ChangeName(std::string name)
{
	const Reply reply = co_await Send_ReqUserSetNick(name, _selectCostIndex);
	if (reply) // else he may mend what he has typed
		Manager().HideUI<UIInputFieldPopup>();
}
