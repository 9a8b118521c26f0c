/*
 * Draws the account tab and acts on its buttons at once. Renewal reads everything from the shared
 * GameInfo and passes on to one UIAccountLinkUnit per provider, which links or unlinks through the
 * AuthManager and a server request. Requests are answered in callbacks, which change local sign-in
 * data only after a good reply. Log-out and deletion both end in MoveToTitleRemoveAccount, and
 * typing the id guards whatever could lose the account.
 */
#include "game/ui/account/UIOptionAccountUnit.h"

#include "game/base/Application.h"
#include "game/base/AutoLogin.h"
#include "game/core/AuthManager.h"
#include "game/core/Host.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/ServerErrors.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/ui/account/AccountTexts.h"
#include "game/ui/account/UIContinueCodePopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/lobby/LobbyEntry.h"

static const GameInfo& Info() { return GameInfo::Instance(); }
static std::string UserID() { return std::to_string(Info().UserData.UUID); }

// Looks into the current list at every call, so a check repeated after a wait sees links that
// changed in the meantime.
static bool IsLinked(eAccountType type)
{
	return std::ranges::count(Info().UserData.AccountLinkList, type, &AccountLinkData::Type) > 0;
}

// Linking ------------------------------------------------------------------------------------------------------------

void UIAccountLinkUnit::Renewal()
{
	const bool isLinked = IsLinked(kType);
	kLinkSpr->SetSprite(isLinked ? "icoAccountLink" : "icoAccountUnLink");
	kAccountLabel->SetText(ProviderText(kType, isLinked ? "ManageAccount_ConnectingComplete" : "ManageAccount_Connecting"));
}

// One button does both jobs, and the order of the checks decides which. A linked provider is
// unlinked after a question. An unlinked one is linked at once if the AuthManager already has a
// user id for it, and otherwise only after a manual sign-in.
void UIAccountLinkUnit::Process_LinkAccount()
{
	if (RefuseOffline())
		return;
	// The last link cannot be removed, even if the account also has a password. With two links
	// either may go, and the one that remains is then refused.
	if (IsLinked(kType) && Info().UserData.AccountLinkList.size() == 1)
		return ShowMessage(Text("NoticeTitle"), Text("ManageAccount_DisconnectNotAvailable"));
	if (IsLinked(kType))
		return AskConfirm(Text("NoticeTitle"), Text("ManageAccount_DisconnectConfirm"), [this] { Unlink(); });
	if (!AuthManager::Instance().UserID(kType).empty())
		return Link();
	CommonUIManager::Instance().ShowBlock(eBlockType::Wait); // a failed sign-in hides it, too
	// The sign-in can outlast this unit, so the callback holds a Ref and tests it before use. The
	// block is hidden first and in either case, or it would stay over the screen when the unit is
	// gone. The link is tested again because it may have been made during the wait.
	const auto signedIn = [self = Ref<UIAccountLinkUnit>(this)] {
		CommonUIManager::Instance().HideBlock();
		if (self && !IsLinked(self->kType))
			self->Link();
	};
	AuthManager::Instance().ManualSignIn(signedIn, kType);
}

void UIAccountLinkUnit::Link()
{
	Send_ReqAddLinkAccountAuth(kType, AuthManager::Instance().UserID(kType), false).Then(*this, [this](const Reply& reply) {
		OnAck_Link(reply);
	});
}

void UIAccountLinkUnit::OnAck_Link(const Reply& reply)
{
	if (reply)
		return ShowToast(ProviderText(kType, "ManageAccount_ConnectingComplete"));
	AuthManager::Instance().ClearUserID(kType); // so that the next tap offers another account
	// Only a refusal by the server carries a result worth explaining. For any other end this unit
	// shows nothing of its own.
	if (reply.end != eRequestEnd::Refused)
		return;
	const bool isTaken = static_cast<eZAVErr>(reply.result) == eZAVErr::SVR_DB_FUNC_ERR_ALREADY_EXIST_ACCOUNT_LINK;
	ShowMessage(Text("NoticeTitle"),
		isTaken ? Text("MainOption_Already_Linked_Desc", EnumText(kType))
				: GetServerErrorText(static_cast<uint64_t>(reply.result)));
}

void UIAccountLinkUnit::Unlink()
{
	// The type is copied into the callback, which therefore needs nothing from the unit when the
	// reply arrives.
	Send_ReqDelLinkAccountAuth(kType).Then(*this, [type = kType](const Reply& reply) {
		if (!reply)
			return;
		ForgetAccountLink(type);
		AuthManager::Instance().ClearUserID(type);
		// The server would refuse it at every start. The saved uuid signs in without it.
		if (const std::optional<AccountLink> saved = Load_AutoLoginData(); saved && saved->type == type)
			Save_AutoLoginData({}, false);
		ShowToast(ProviderText(type, "ManageAccount_DisconnectSuccess_msg"));
	});
}

// The tab ------------------------------------------------------------------------------------------------------------

void UIOptionAccountUnit::Renewal()
{
	const UserData& user = Info().UserData;
	const Application& app = Application::Instance();
	kUserIconSlot->UpdateSlot(0, user.UserMainCharID, user.UserMarkID);
	kNickNameLabel->SetText(user.NickName);
	kUIDLabel->SetText(Text("Option_UserID", UserID()));
	for (Object* part : { &kUIDLabel->Owner(), kCopyBtn })
		part->SetActive(user.UUID != 0); // only a server gives one
	const std::string& revision = app.ConfigData._svnRevision;
	kVersionLabel->SetText("ver " + app.ConfigData._version + (revision.empty() ? "" : " - " + revision));

	// Each reward owns one bit of the flags, at the position given by its enum value. With flags
	// 2, binary 10, a reward of value 1 gives 2 >> 1 & 1 = 1 and is taken, while one of value 0
	// gives 0 and is still open.
	const auto isTaken = [&user](eAccountRwdFlag reward) { return (user.AccountRwdFlag >> static_cast<int>(reward) & 1) != 0; };
	// A reward button shows only between earning and taking: the password or a first link earns
	// it, and the flag bit then hides it for good, even if another provider is linked later.
	kAccountCodeRwdBtn->SetActive(user.PasswordSet && !isTaken(eAccountRwdFlag::AccountCodeEnable));
	kAccountLinkRwdBtn->SetActive(!user.AccountLinkList.empty() && !isTaken(eAccountRwdFlag::AccountLinkEnable));
	kCouponRoot->SetActive(app.ServerType != eDravixServerType::REVIEW);
	for (UIAccountLinkUnit* provider : kAccountBtnList)
		provider->Renewal();
}

void UIOptionAccountUnit::TakeReward(eAccountRwdFlag reward)
{
	// A good reply can still leave the reward list empty, and then no popup opens.
	Send_ReqAccountRwdTake(reward).Then(*this, [](const Reply& reply) {
		if (reply && !Info().RewardList.empty())
			FManager::Instance().ShowUI<UIRewardGetPopup>();
	});
}

void UIOptionAccountUnit::OnClick_CodeBtn()
{
	if (!RefuseOffline())
		FManager::Instance().ShowUI<UIContinueCodePopup>();
}

void UIOptionAccountUnit::OnClick_CopyBtn()
{
	GetWorld().Get<Host>().SetClipboard(UserID());
	ShowToast(Text("Option_ClipboardCopyDone"));
}

void UIOptionAccountUnit::OnClick_NoticeBtn() { ShowWebViewPopup(eWebURLType::Notice); }
void UIOptionAccountUnit::OnClick_CSBtn() { ShowWebViewPopup(eWebURLType::Questions); }
void UIOptionAccountUnit::OnClick_TermsOfUseBtn() { ShowWebViewPopup(eWebURLType::Terms); }

void UIOptionAccountUnit::OnClick_CouponBtn()
{
	GameInfo::Notes().IsMailForceRefresh = true; // its reward comes by mail
	const std::string address = Info().GetWebURL(eWebURLType::Coupon);
	if (address.find("://") == std::string::npos)
		ShowWebViewPopup(eWebURLType::Coupon);
	else
		GetWorld().Get<Host>().OpenAddress(address); // a server's page has a field for the code, and pages in the game have none
}

// Leaving ------------------------------------------------------------------------------------------------------------

/// Before something that cannot be undone, the player has to type his id.
static void AskForUserID(std::string_view descKey, std::function<void()> confirmed)
{
	// The id to be typed is shown in the popup itself. Thirty characters are enough for any 64-bit
	// number, which needs 20 at most.
	const UIInputFieldPopup::Question question{ .title = Text("NoticeTitle"),
		.desc = Text(descKey),
		.placeholder = Text("MainOption_AccountDelectCode_Desc"),
		.showText = UserID(),
		.maxLength = 30,
		.isLoss = true };
	FManager::Instance().ShowUI<UIInputFieldPopup>([question, confirmed](UIInputFieldPopup& popup) {
		popup.SetData(question, [&popup, confirmed](const std::string& typed) {
			// The text must match exactly. A wrong one leaves the popup open for another try.
			if (typed != UserID())
				return ShowToast(Text("Msg_MainOption_AccountDelectCode_Failed"));
			// The popup closes before the action runs, since both actions asked for here can lead
			// away to the title.
			popup.CloseUI();
			confirmed();
		});
	});
}

void UIOptionAccountUnit::OnClick_LogoutBtn()
{
	if (RefuseOffline())
		return;
	AskConfirm(Text("NoticeTitle"), Text("MainOption_LogOut_Msg"), [] {
		const auto logOut = [] { GameInfo::Mutable().MoveToTitleRemoveAccount(); };
		// With a link or a password the player can sign in to this account again, so one question
		// is enough. With neither, logging out would lose the account, and he has to type his id
		// as for a deletion.
		const bool canComeBack = !Info().UserData.AccountLinkList.empty() || Info().UserData.PasswordSet;
		canComeBack ? logOut() : AskForUserID("MainOption_LogOut", logOut);
	});
}

static void DeleteAccount()
{
	// The reply is tied to the FManager and not to the tab, so that closing the options does not
	// decide whether the deletion is followed up here.
	Send_ReqAccountDelete().Then(FManager::Instance(), [](const Reply& reply) {
		if (!reply)
			return;
		// The providers' sign-ins are forgotten only once the account is really deleted. After a
		// failed request everything stays as it was.
		AuthManager::Instance().Clear();
		GameInfo::Mutable().MoveToTitleRemoveAccount();
	});
}

void UIOptionAccountUnit::OnClick_DeleteAccountBtn()
{
	if (RefuseOffline())
		return;
	// Two hurdles come before the request: the warning about the loss, then the typed id.
	AskLoss(Text("MainOption_AccountDelete"), Text("MainOption_AccountDelete_Desc"),
		[] { AskForUserID("MainOption_AccountDeleteCode", DeleteAccount); });
}

void UIOptionAccountUnit::OnClick_GameExit()
{
	AskConfirm(Text("LobbyPopupMenu_Btn_GoDesktop"), Text("Popup_GameExit"), [] { World::Current().Quit(); });
}
