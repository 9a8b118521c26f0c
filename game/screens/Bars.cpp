/*
 * Fills the bar and sends its clicks on: back to the stored callback, home to the FManager, the
 * question mark to the guide for the screen above it in the tree.
 */
#include "game/screens/Bars.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/screens/FManager.h"

void UIBackHomeUnit::UpdateSlot(int depth, const std::string& strName, bool bTitleActive, bool bhomeActive, bool binfo)
{
	RootPanel().SetDepth(depth);
	// A name without a text of its own is shown as it stands.
	if (FLocalizeString::Instance().GetText_Label(strName).empty())
		kNameLabel->SetText(strName);
	else
		kNameLabel->SetKey(strName);
	kNameLabel->Owner().SetActive(bTitleActive);
	kTitleBGObj->SetActive(bTitleActive);
	kHomeBtnObj->SetActive(bhomeActive);
	kInfoBtnObj->SetActive(binfo);
}

void UIBackHomeUnit::OnClick_BackBtn()
{
	if (_backBtnCallback)
		_backBtnCallback();
}

void UIBackHomeUnit::OnClick_LobbyBtn() { FManager::Instance().ReturnToLobby(); }

// The bar has to hang below an FComponent, whose Screen() chooses the guide.
void UIBackHomeUnit::OnClick_InfomationBtn() { Screens().ShowGuide(Owner().FindAbove<FComponent>()->Screen()); }
