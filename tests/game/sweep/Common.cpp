/*
 * Lists visits to the general popups, from error messages and text input to toasts. The callback
 * handed to Visit fills the popup, mostly with localized texts, and handlers for the player's
 * answer are left empty. Where a type comes twice, As gives the second visit a name of its own.
 */
#include "Sweep.h"

#include "game/ui/common/UIErrorMessagePopup.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/UILanguageSelectPopup.h"
#include "game/ui/common/UIMessageCountDownPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"

static const std::string& LongText() { return Text("Msg_Patch_NoConnection"); }

static void Ask(UIMessagePopup& popup)
{
	// Title and body have to be set apart from the buttons, whose texts and empty handler follow
	// in a second call.
	popup.SetData(Text("NoticeTitle"), LongText());
	popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), {});
}

// The popup is told only that it is a REFUND, so what is owed must stand in the account before it
// opens. The assignment replaces any older entries.
static void OweRefund(Player& player) { player.Info().RefundReductionList = { RewardData(eREWARDTYPE::GOODS, 1, 1200) }; }

static const Visits visits = {
	Visit<UIErrorMessagePopup>([](auto& popup) { popup.SetData(LongText()); }),
	Visit<UIInputFieldPopup>([](auto& popup) {
		popup.SetData({ Text("NameChange"), Text("NameChangeDesc"), "Marigold" }, {});
	}),
	Visit<UIInputFieldPopup>([](auto& popup) {
		// Naming the fields skips the sample name given above, which keeps its default here, and
		// sets a cost instead.
		popup.SetData(
			{ .title = Text("NoticeTitle"), .desc = Text("NameChangeDesc"), .cost = RewardData(eREWARDTYPE::GOODS, 1, 100) }, {});
	}).As("Priced"),
	Visit<UILanguageSelectPopup>([](auto& popup) { popup.SetData(FLocalizeString::Instance().Language(), {}); }),
	Visit<UIMessageCountDownPopup>([](auto& popup) { popup.SetData(UIMessageCountDownPopup::eType::REFUND); }).Given(OweRefund),
	Visit<UIMessagePopup>(Ask),
	Visit<UIMessageToastPopup>([](auto& toast) { toast.SetData(Text("UnLock_OpenCond_Lock")); }),
	Visit<UIMessageToastWarningPopup>([](auto& toast) { toast.SetData(Text("UnLock_OpenCond_Lock")); }),
};
