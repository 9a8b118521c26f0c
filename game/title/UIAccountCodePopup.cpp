/*
 * Takes what the player typed, or the user id of an outside provider, and asks the server whose
 * account that is. Both ways pass through Leave, which warns first where the present account could
 * not be reached again, and then FindAccount, whose answer saves the login and touches the start
 * of the title for the player. A new account needs no such question and is handed straight to the
 * title. The popup works only while the title is the running scene.
 */
#include "game/title/UIAccountCodePopup.h"

#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/core/AuthManager.h"
#include "game/requests/AccountRequests.h"
#include "game/rules/Words.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Screen.h"
#include "game/services/AnalyticsManager.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/account/AccountTexts.h"
#include "game/ui/common/Messages.h"

static constexpr int kCodeLength = 9;

// Throws std::bad_cast in any other scene, where TitleUIManager::Instance() would give null.
static TitleUIManager& Title() { return dynamic_cast<TitleUIManager&>(FManager::Instance()); }

void UIAccountCodePopup::InitComponent()
{
	Title().PlaySound(eTitleSoundType::UI_OPEN);
	const std::optional<AccountLink> saved = Load_AutoLoginData();
	const auto isSaved = [&saved](eAccountType type) { return saved && saved->type == type; };
	// A provider's link carries its user id in linkId, so the type has to be checked before that
	// field is shown as a code.
	const bool hasCode = isSaved(eAccountType::DEFAULT) && !saved->linkId.empty();
	kAccountInput->SetValue(hasCode ? saved->linkId : "", true);
	kPasswordInput->SetValue(hasCode ? saved->password : "", true);
	kAutoLoginBtn->Set(saved.has_value(), true);
	kGoogleSprObj->SetActive(isSaved(eAccountType::GOOGLE));
	kAppleSprObj->SetActive(isSaved(eAccountType::APPLE));
}

void UIAccountCodePopup::CloseUI()
{
	FComponent::CloseUI();
	Title().PlaySound(eTitleSoundType::UI_CLOSE);
}

// Gives the text of the first fault, or an empty string if the entry may be sent. The length of
// the code is judged first: with 8 characters the player hears of that, even if the password is
// wrong as well.
static std::string FaultOf(const AccountLink& entry)
{
	if (Utf16Length(entry.linkId) != kCodeLength)
		return Text("Msg_MainOption_LinkCodeCharNumber");
	if (std::string fault = PasswordFault(entry.password); !fault.empty())
		return fault;
	return CheckRegularExpressions(entry.linkId) ? std::string() : Text("Msg_MainOption_CanNotPassward");
}

/// A guest's account has no way back but this device.
static bool WouldLoseAccount() { return GameInfo::Instance().HasAccount() && !Load_AutoLoginData(); }

// Runs the step at once if there is no account here or its login is saved. Otherwise the step
// waits for the player's consent, and by then the popup may be gone: callers pass steps that hold
// a bare this, so the test of self must stay.
void UIAccountCodePopup::Leave(std::function<void()> leave)
{
	if (!WouldLoseAccount())
		return leave();
	AskLoss(Text("NoticeTitle"), Text("ManageAccount_Leave_Desc"), [self = Ref(this), leave = std::move(leave)] {
		if (self)
			leave();
	});
}

void UIAccountCodePopup::OnClick_ApplyBtn()
{
	if (RefuseOffline()) // before he looks for a better code
		return;
	// Spaces around a pasted code would count as characters: nine and a trailing space make ten,
	// which FaultOf refuses.
	const AccountLink entry{ eAccountType::DEFAULT, std::string(Trim(kAccountInput->Value())),
		std::string(Trim(kPasswordInput->Value())) };
	if (const std::string fault = FaultOf(entry); !fault.empty())
		return CommonUIManager::Instance().ShowSystemToast(fault);
	// The entry is captured by value, because the player may answer the warning long after this
	// method has returned.
	Leave([this, entry] {
		FindAccount(entry);
		CloseUI();
	});
}

void UIAccountCodePopup::SignInWith(eAccountType provider)
{
	if (RefuseOffline())
		return;
	// Serves both as a direct call and as the callback of the sign-in. The block is hidden before
	// self is tested, or it would stay on the screen when the popup has gone. The user id is read
	// only here, since it may be empty until the sign-in is done.
	const auto find = [self = Ref<UIAccountCodePopup>(this), provider] {
		CommonUIManager::Instance().HideBlock();
		if (self)
			self->FindAccount({ provider, AuthManager::Instance().UserID(provider), {} });
	};
	Leave([find, provider] {
		// A provider that already has a user id is not asked to sign in again.
		if (!AuthManager::Instance().UserID(provider).empty())
			return find();
		CommonUIManager::Instance().ShowBlock(eBlockType::Wait); // a failed sign-in hides it, too
		AuthManager::Instance().ManualSignIn(find, provider);
	});
}

/// The answer may come after this popup has closed.
void UIAccountCodePopup::FindAccount(const AccountLink& link)
{
	// The answer needs the link again to save it as the login, so the callback keeps a copy.
	Send_ReqGetUserInfoFromAccountLink(link.type, link.linkId, link.password).Then(*this, [this, link](const Reply& reply) {
		OnAck_NetGetUserInfoFromAccountLink(reply, link);
	});
}

static Task ProceedToLoginAfterLink()
{
	{
		// Held until the end of this scope, so that nothing can be touched during the wait, and
		// released before the start is touched.
		const auto block = CommonUIManager::Instance().HoldBlock();
		co_await Seconds(0.5f); // for the popup to close
		co_await NextFrame();
	}
	Title().OnClick_Start();
}

void UIAccountCodePopup::OnAck_NetGetUserInfoFromAccountLink(const Reply& reply, const AccountLink& link)
{
	CommonUIManager& overlays = CommonUIManager::Instance();
	if (!reply)
	{
		AuthManager::Instance().Clear(); // so that the next tap offers another account
		// Only a refusal has a result to explain; after any other failure this method shows
		// nothing.
		if (reply.end == eRequestEnd::Refused)
			overlays.ShowSystemConfirm(LoginErrorText(reply.result));
		return;
	}
	overlays.ShowSystemToast(ProviderText(link.type, "ManageAccount_ConnectingComplete"));
	FSaveData::Instance().ChangeAccount();
	Save_AutoLoginData(link, kAutoLoginBtn->Value());
	// With a code, OnClick_ApplyBtn has closed the popup already. With a provider it stays open
	// until the answer is good, so that after a failure the player can choose again.
	if (link.type != eAccountType::DEFAULT)
		CloseUI();
	// The task belongs to the title, not to this popup, which is closing.
	Title().StartTask(ProceedToLoginAfterLink());
	AnalyticsManager::Instance().LogEvent(eAnalyticsLogEvent::ACCOUNT_TRANSFER, {}, true);
}

void UIAccountCodePopup::OnClick_NewUser()
{
	if (RefuseOffline())
		return;
	const auto start = [this] {
		CloseUI();
		Title().StartLoginWithNewAccount();
	};
	// The player is asked either way; a guest without a saved login is warned of the loss instead.
	WouldLoseAccount() ? AskLoss(Text("NoticeTitle"), Text("ManageAccount_NewAccount_Loss"), start)
					   : AskConfirm(Text("NoticeTitle"), Text("ManageAccount_NewAccount_Desc"), start);
}
