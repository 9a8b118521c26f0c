/*
 * Fills the showcase page and opens a dialog, toast, cover or guide for each of its buttons. The
 * two managers come first: they load the tables if those are still empty, make up a player, and
 * then show the page. The list asks for its length through a callback that reads the selected tab,
 * so a click on a tab needs no more than a refresh. Several dialogs answer with the toast or the
 * cover, which makes it visible that their callback ran.
 */
#include "game/demo/UIShowcasePopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/core/Languages.h"
#include "game/demo/LayoutSamples.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/ContentPorts.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"
#include "game/ui/common/UIErrorMessagePopup.h"
#include "game/ui/common/UIInputFieldPopup.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/UIMessageToastPopup.h"
#include "schema/ProgressEnums.h"

#include <iterator>

// Indexed by the selected tab, so there must be an entry for each tab. The last one shows the list
// without rows.
static constexpr int kCounts[] = { 10'000, 100, 3, 0 }; // by tab
static constexpr const char* kRarities[] = { "Common", "Uncommon", "Rare", "Epic", "Legend" };
static constexpr const char* kIcons[] = { "attack", "bow", "wand", "shield", "hammer", "potion", "key", "book" };

// The sound, the tables and the player are ready before the base class starts.
Task TestStageUIManager::Init()
{
	SoundManager::Instance().Init();
	// Opened without the title, which loads them.
	if (GameInfo::Instance().GameClientTable->TopStates.empty())
	{
		co_await ResourceMgr::Instance().LoadManifestAsync();
		co_await LoadGameData();
		// Made up only in this branch: when the tables are already there, the player's data stays
		// as it is.
		UserData& player = GameInfo::Mutable().UserData; // nobody has logged in
		player.TutorialStep = eTutorialStep::FirstTutorial_End;
		player.Level = 12;
		player.Goods = { 128'400, 3'250, 640, 75, 12 };
		player.Ticket = { 0, 58, 3, 10, 0, 10, 3, 5 };
	}
	co_await FManager::Init();
}

Task TestUIManager::Init()
{
	// Awaited first, since the page reads tables and the language as soon as it is renewed.
	co_await TestStageUIManager::Init();
	ShowUI<UIShowcasePopup>();
}

void UIShowcaseListSlot::UpdateSlot(int index)
{
	// Neighbouring rows differ in rarity: rows 0 to 4 get 0, 2, 4, 1 and 3, and then it starts
	// again.
	const int rarity = index * 7 % 5;
	kFrameSpr->SetSprite(std::string("slot_") + kRarities[rarity]);
	kIconSpr->SetSprite(std::string("icon_") + kIcons[index % std::size(kIcons)]);
	kNameLabel->SetText(Text("Showcase_Item", ToCount(index + 1)));
	kDescLabel->SetText(Text("Showcase_Item_Desc"));
	// Rarity counts from 0 and stars from 1, so rows show one to five stars. The second number
	// runs through 0, 1 and 2.
	kStars->UpdateSlot_Small(rarity + 1, index % 3, true);
}

void UIShowcasePopup::OnAwake()
{
	// The length is a callback and not a number, so that it follows the tab without connecting the
	// list again.
	kItemList->Connect([this] { return static_cast<size_t>(kCounts[kTab->kSelectTab]); },
		[](UIShowcaseListSlot& row, int index) { row.UpdateSlot(index); });
	kTab->EventCallBack = [this](int, SelectEvent cause) {
		// Selections with another cause are accepted too, but refresh nothing.
		if (cause == SelectEvent::Click)
		{
			InitComponent();
			Renewal();
		}
		return true;
	};
}

void UIShowcasePopup::InitComponent() { kItemList->RefreshAllItem(); }

void UIShowcasePopup::Renewal()
{
	kItemList->RefreshNotMoveAllItem();
	// The entries of the drop-down stand in the order of eLANGUAGE: the value is cast to an index
	// here, and back in OnChange_Language.
	kLanguageList->SetValue(static_cast<int>(FLocalizeString::Instance().Language()), true);
	kBanners->Init(GameInfo::Instance().GameClientTable->FindAllBanner(
		[](const BannerRow& row) { return row.Type == eBannerType::Lobby_Rolling; }));
	// Read after the list was refreshed, so that it is the count of the present tab.
	kCountLabel->SetText(Text("Showcase_Count", ToCount(kItemList->TotalItemCount())));
}

void UIShowcasePopup::CloseUI() { Application::Instance().LoadScene(eSceneType::Title); }

void UIShowcasePopup::OnClick_Notice()
{
	Manager().ShowUI<UIMessagePopup>([](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), Text("Showcase_Notice"));
		popup.SetConfirmButton(Text("Confirm"));
	});
}

void UIShowcasePopup::OnClick_Question()
{
	Manager().ShowUI<UIMessagePopup>([this](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), Text("Showcase_Question"));
		// Confirming shows the toast; no action is given for cancelling.
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), [this] { OnClick_Toast(); });
	});
}

void UIShowcasePopup::OnClick_Timer()
{
	Manager().ShowUI<UIMessagePopup>([this](UIMessagePopup& popup) {
		// The toast is the action handed over with the 5 of the timer.
		popup.SetDataTimer(Text("NoticeTitle"), Text("Showcase_Timer"), 5, [this] { OnClick_Toast(); });
		popup.SetConfirmButton(Text("Confirm"));
	});
}

void UIShowcasePopup::OnClick_Toast()
{
	Manager().ShowUI<UIMessageToastPopup>([](UIMessageToastPopup& toast) { toast.SetData(Text("Showcase_Toast")); });
}

void UIShowcasePopup::OnClick_Warning()
{
	Manager().ShowUI<UIMessageToastWarningPopup>(
		[](UIMessageToastWarningPopup& toast) { toast.SetData(Text("Showcase_Warning")); });
}

void UIShowcasePopup::OnClick_Input()
{
	Manager().ShowUI<UIInputFieldPopup>([this](UIInputFieldPopup& popup) {
		popup.SetData(
			{ .title = Text("Showcase_Input"), .desc = Text("Showcase_Input_Desc"), .placeholder = "Mira", .maxLength = 16 },
			[this](const std::string& name) {
				// The callback closes the dialog itself, and then shows what was typed.
				Manager().HideUI<UIInputFieldPopup>();
				CommonUIManager::Instance().ShowSystemToast(name);
			});
	});
}

void UIShowcasePopup::OnClick_Error()
{
	std::string text;
	// Forty numbered lines make a text far longer than the other samples have, and the numbers
	// show where it is cut or scrolled.
	for (int i = 1; i <= 40; i++)
		text += std::to_string(i) + ". " + Text("Showcase_Notice") + "\n";
	Manager().ShowUI<UIErrorMessagePopup>([text](UIErrorMessagePopup& popup) { popup.SetData(text); });
}

void UIShowcasePopup::OnClick_System()
{
	CommonUIManager::Instance().ShowSystemYesNo(Text("NoticeTitle"), Text("Showcase_Question"), {}, {});
}

void UIShowcasePopup::OnClick_Cover()
{
	// Static, so the count goes on when the page is opened again. The presses give 0, 1, 2, 3 and
	// then 0 again. The guide's callback moves it on as well.
	static int next = 0;
	CommonUIManager::Instance().ShowTrans(static_cast<eTransitionType>(next++ % 4));
}

void UIShowcasePopup::OnClick_Guide()
{
	// Static, so the row still exists after this method has returned and the guide is on the
	// screen. It points at CoverBtn, and the callback then runs OnClick_Cover.
	static const TutorialRow step{ .TouchType = eTutorialTouchType::Mask_Click,
		.Mask = eTutorialMaskType::Circle,
		.Prep = "ShowcasePopup",
		.PrepObject = "CoverBtn",
		.MaskWidth = 190,
		.MaskHeight = 190,
		.CharShow = true,
		.CharAni = "Idle",
		.CharPosX = -420,
		.Desc = "Showcase_Guide",
		.DescPosX = 10,
		.DescPosY = -240 };
	CommonUIManager::Instance().ShowTutorial(step, [this] { OnClick_Cover(); });
}

void UIShowcasePopup::OnClick_Layout(int index) { OpenLayoutSample(index); }

Task UIShowcasePopup::OnChange_Language(int index) { co_await InitLocalize(static_cast<eLANGUAGE>(index), true); }
