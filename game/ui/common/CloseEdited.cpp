/*
 * Closes a form at once, or after the player accepts losing the edits; the Ref covers a form that
 * vanished before the answer.
 */
#include "game/ui/common/CloseEdited.h"

#include "engine/core/Text.h"
#include "game/screens/FManager.h"
#include "game/ui/common/Messages.h"

void CloseEdited(FComponent& form, bool isEdited)
{
	const auto close = [self = Ref(&form)] {
		if (self)
			FManager::Instance().HideUI(*self);
	};
	isEdited ? AskLoss(Text("NoticeTitle"), Text("Popup_LeaveEdited"), close) : close();
}
