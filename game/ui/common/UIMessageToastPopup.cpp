#include "game/ui/common/UIMessageToastPopup.h"

#include "game/screens/MessageBar.h"
#include "game/state/GameInfo.h"

void UIMessageToastPopup::SetData(const std::string& text) { ShowOnBar(*kTextLabel, text); }

/// Once: it must not start to go again while it is going.
void UIMessageToastPopup::CloseUI()
{
	_hide.Cancel();
	FComponent::CloseUI();
}

Task UIMessageToastPopup::AutoHide()
{
	co_await RealSeconds(GameInfo::Instance().GameConfig.MessageToastDuration);
	CloseUI();
}
