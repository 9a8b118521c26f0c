#include "game/ui/common/UIMessageToastPopup.h"

#include "game/state/GameInfo.h"

Task UIMessageToastPopup::AutoHide()
{
	co_await RealSeconds(GameInfo::Instance().GameConfig.MessageToastDuration);
	CloseUI();
}
