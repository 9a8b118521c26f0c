/// What the game runs on in a test: a clock that is stepped by hand, a record instead of a sound card, and either no
/// renderer or one that draws only the frames that a picture needs.
#pragma once

#include "engine/audio/RecordingOutput.h"
#include "engine/core/Device.h"
#include "game/app/Game.h"

class Window;

class TestMachine : public Machine
{
public:
	TestMachine(const Device& device, const DateTime& now, bool draws);
	~TestMachine();

	const std::shared_ptr<const Clock>& GetClock() const override { return _readClock; }
	void Equip(World& world) override;

	bool Draws() const { return _window != nullptr; }
	/// Swaps the buffers, which waits for the frame to be drawn.
	void Show();
	/// As when the player drags the corner of the window.
	void Resize(World& world, int width, int height);

	const std::shared_ptr<ManualClock> clock;
	RecordingOutput::Record heard;
	bool isFrameWanted = false;

private:
	std::shared_ptr<const Clock> _readClock;
	Device _device;
	std::unique_ptr<Window> _window;
};
