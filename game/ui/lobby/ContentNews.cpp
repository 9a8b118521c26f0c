#include "game/ui/lobby/ContentNews.h"

#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/ui/lobby/LobbyEntry.h"

bool CanEnter(const GameInfo& info, const ContentOpenCondRow& content)
{
	const bool isServed = content.Prefab != EnumName(eScreen::TowerPopup) || !IsTowerUnserved(info);
	return isServed && IsCheckContentOpen(info, content.Prefab, false);
}
