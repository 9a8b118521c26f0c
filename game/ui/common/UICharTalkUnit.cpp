/*
 * Fills both labels and sets the voice mark before showing the box.
 */
#include "game/ui/common/UICharTalkUnit.h"

void UICharTalkUnit::Show(std::string_view name, std::string_view line, float audioLength)
{
	kCharVoiceNameLabel->SetKey(name);
	kCharVoiceDescLabel->SetKey(line);
	kCharVoiceSpr->SetActive(audioLength > 0);
	SetActive(true);
}
