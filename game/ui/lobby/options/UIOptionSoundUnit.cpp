/*
 * Ties one channel's toggle and slider to its sound and its stored settings. Changes are heard at
 * once but stored only by Save, so Load must run to take back a trial. While muted the slider
 * stands at 0, and _volume keeps the level to return to.
 */
#include "game/ui/lobby/options/UIOptionSoundUnit.h"

#include "game/base/FSaveData.h"
#include "game/services/SoundManager.h"

void UIOptionSoundUnit::Connect(const Channel& channel)
{
	_channel = channel;
	kToggle->EventCallBack = [this](int state, SelectEvent cause) {
		// _isOn still holds the state before the click. Muting at 0.6 keeps 0.6 here before Switch
		// sets the slider to 0.
		if (_isOn && cause == SelectEvent::Click)
			_volume = kSlider->Value(); // to come back to
		// Enable comes each time the tab opens, and would undo a drag.
		if (cause != SelectEvent::Enable)
			Switch(state == FToggle::ON);
		return true;
	};
}

void UIOptionSoundUnit::Load()
{
	FSaveData& saved = FSaveData::Instance();
	// Set before the toggle, whose callback moves the slider to this volume.
	_volume = saved.GetValueToFloat(_channel.volume, 1);
	kToggle->SetToggle(saved.GetValueToBoolean(_channel.flag, true));
}

void UIOptionSoundUnit::Save()
{
	if (_isOn)
		_volume = kSlider->Value();
	FSaveData::Instance().SetValue(_channel.flag, _isOn);
	FSaveData::Instance().SetValue(_channel.volume, _volume);
}

bool UIOptionSoundUnit::HasChanges() const
{
	constexpr float kVisible = 0.005f; // half of a percent
	FSaveData& saved = FSaveData::Instance();
	const bool isMoved = std::abs(kSlider->Value() - saved.GetValueToFloat(_channel.volume, 1)) > kVisible;
	// While muted, the slider's 0 is no change of volume.
	return _isOn != saved.GetValueToBoolean(_channel.flag, true) || (_isOn && isMoved);
}

void UIOptionSoundUnit::Switch(bool isOn)
{
	_isOn = isOn;
	Widget& track = *kSlider->Owner().Find<Widget>();
	track.SetTouchable(isOn);
	track.SetAlpha(isOn ? 1 : 0.4f);
	kSlider->SetEnabled(isOn);
	kSlider->SetValue(isOn ? _volume : 0, true);
	OnSliderChange();
}

void UIOptionSoundUnit::OnSliderChange()
{
	kValueLabel->SetText(std::to_string(RoundToInt(kSlider->Value() * 100)));
	SoundManager::Instance().SetAudioVolume(_channel.type, kSlider->Value(), _isOn);
}
