/// The machine of the real program: a window, the GPU, the sound card, the desktop's notifications and the real clock.
#pragma once

#include "engine/audio/SoundRecorder.h"
#include "engine/core/Device.h"
#include "engine/device/Window.h"
#include "game/app/Game.h"
#include "game/app/program/Options.h"

class Desktop : public Machine
{
public:
	/// Throws a WindowError where there is no display.
	Desktop(const Device& device, const Options& options);

	const std::shared_ptr<const Clock>& GetClock() const override { return _clock; }
	void Equip(World& world) override;
	/// Until the player ends the game, or as the options say.
	void Run(Game& game);

private:
	const Options& _options;
	Window _window;
	Device _device;
	std::unique_ptr<SoundRecorder> _recorder;
	std::shared_ptr<const Clock> _clock = std::make_shared<Clock>();
};
