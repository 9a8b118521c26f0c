/// The speech box of a 3D character: name, line, and a mark while the line is voiced.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"

class UICharTalkUnit : public FUnit
{
	FIELDS(UICharTalkUnit, kCharVoiceNameLabel, kCharVoiceDescLabel, kCharVoiceSpr)

public:
	/// `name` is a text key, `desc` the line itself.
	void Show(std::string_view name, std::string_view desc, float audioLength);
	void Hide() { SetActive(false); }

private:
	Label* kCharVoiceNameLabel = nullptr;
	Label* kCharVoiceDescLabel = nullptr;
	Object* kCharVoiceSpr = nullptr;
};
