/// The speech box of a 3D character: name, line, and a mark while the line is voiced.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

class UICharTalkUnit : public FUnit
{
	FIELDS(UICharTalkUnit, kCharVoiceNameLabel, kCharVoiceDescLabel, kCharVoiceSpr)

public:
	/// Both are text keys, so that the box follows a change of language.
	void Show(std::string_view name, std::string_view line, float audioLength);
	void Hide() { SetActive(false); }

private:
	Label* kCharVoiceNameLabel = nullptr;
	Label* kCharVoiceDescLabel = nullptr;
	Object* kCharVoiceSpr = nullptr;
};
