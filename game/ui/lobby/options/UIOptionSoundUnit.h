/// One channel of the options' sound tab: a switch and a volume slider, both heard at once.
#pragma once

#include "engine/widget/Slider.h"
#include "game/screens/FTab.h"
#include "game/screens/FUnit.h"
#include "schema/AppEnums.h"

class UIOptionSoundUnit : public FUnit
{
	FIELDS(UIOptionSoundUnit, kToggle, kSlider, kValueLabel)
	OPERATIONS(UIOptionSoundUnit, OnSliderChange)

public:
	struct Channel
	{
		eSndType type;
		eSAVETYPE flag;
		eSAVETYPE volume;
	};

	void Connect(const Channel& channel);
	/// Resets the widgets and the mixer to what is stored.
	void Load();
	/// A channel that is off keeps its stored volume.
	void Save();
	bool HasChanges() const;

private:
	void Switch(bool isOn);
	void OnSliderChange();

	FToggle* kToggle = nullptr;
	Slider* kSlider = nullptr;
	Label* kValueLabel = nullptr;
	Channel _channel{};
	bool _isOn = true;
	float _volume = 1; // the slider returns to it when the channel is switched on
};
