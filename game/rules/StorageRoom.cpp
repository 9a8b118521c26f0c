/*
 * Compares the free room with what is about to arrive, and either runs the callback at once or
 * hands it to a confirm dialog.
 */
#include "game/rules/StorageRoom.h"

#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Goods.h"
#include "game/state/GameInfo.h"

void AskForRoom(const GameInfo& info, eREWARDTYPE type, int count, std::function<void()> goOn)
{
	// Negative in an overfull storage, which is why the text shows 0 at least.
	const int64_t room = GetLimitCount(info, type, 0) - GetHaveCount(info, type, 0);
	if (count <= room)
		return goOn();
	const char* text = type == eREWARDTYPE::UNIT ? "Popup_CharOverfull" : "Popup_ArtifactOverfull";
	Screens().AskConfirm(
		info.Texts.GetText("NoticeTitle"), info.Texts.GetText(text, std::max<int64_t>(room, 0), count), std::move(goOn));
}
