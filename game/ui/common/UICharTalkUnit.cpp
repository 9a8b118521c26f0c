#include "game/ui/common/UICharTalkUnit.h"

void UICharTalkUnit::Show(std::string_view name, std::string_view desc, float audioLength)
{
	kCharVoiceNameLabel->SetKey(name);
	kCharVoiceDescLabel->SetText(desc);
	kCharVoiceSpr->SetActive(audioLength > 0);
	SetActive(true);
}
