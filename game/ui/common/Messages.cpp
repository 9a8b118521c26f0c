/*
 * Opens toasts and message popups through FManager. The setup lambdas copy their arguments, since
 * they may run after the caller has returned. The three kinds of message share UIMessagePopup and
 * differ in their buttons and callbacks.
 */
#include "game/ui/common/Messages.h"

#include "game/screens/FManager.h"
#include "game/screens/Widgets.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"

void ShowToast(const std::string& text)
{
	FManager::Instance().ShowUI<UIMessageToastPopup>([text](UIMessageToastPopup& toast) { toast.SetData(text); });
}

void ShowMessage(const std::string& title, const std::string& text, std::function<void()> closed)
{
	FManager::Instance().ShowUI<UIMessagePopup>([=](UIMessagePopup& popup) {
		// Given both here and to the button, so that it covers leaving the popup as well as
		// confirming.
		popup.SetData(title, text, closed);
		popup.SetConfirmButton(Text("Confirm"), closed);
	});
}

void AskConfirm(const std::string& title, const std::string& text, std::function<void()> yes, std::function<void()> no)
{
	FManager::Instance().ShowUI<UIMessagePopup>([=](UIMessagePopup& popup) {
		popup.SetData(title, text, no);
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), yes, no);
	});
}

void AskLoss(const std::string& title, const std::string& text, std::function<void()> yes)
{
	FManager::Instance().ShowUI<UIMessagePopup>([=](UIMessagePopup& popup) {
		// No callback for leaving: a caller learns of a yes and hears nothing of a refusal.
		popup.SetData(title, text);
		popup.SetLossButton(Text("Confirm"), Text("Cancel"), yes);
	});
}
