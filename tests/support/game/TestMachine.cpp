/*
 * Equips a world with a clock moved by hand, a host of fixed size, recorded sound and, when
 * drawing, a hidden window with a renderer. Clock and window belong to the machine, while Equip
 * makes the parts that belong to one world. Equip has to come before Resize, which casts the
 * world's Host to TestHost.
 */
#include "tests/support/game/TestMachine.h"

#include "engine/audio/Audio.h"
#include "engine/device/Window.h"
#include "engine/render/OgreRenderer.h"
#include "game/core/Host.h"

namespace
{

class FrugalRenderer : public OgreRenderer
{
public:
	FrugalRenderer(World& world, const Device& device, const bool& isFrameWanted)
		: OgreRenderer(world, device.screenWidth, device.screenHeight), _isFrameWanted(isFrameWanted)
	{
	}
	void WarmUp(const std::vector<MaterialPtr>& materials) override
	{
		if (_isFrameWanted) // a single picture compiles the few shaders that it needs
			OgreRenderer::WarmUp(materials);
	}

private:
	void DrawFrame() override
	{
		if (_isFrameWanted)
			OgreRenderer::DrawFrame();
	}

	// A reference, so a change of the flag counts from the next frame on. What it refers to must
	// outlive the renderer.
	const bool& _isFrameWanted;
};

/// Like a window, it keeps its size whatever resolution the game asks for.
class TestHost : public Host
{
public:
	using Host::Host;
	void SetResolution(int, int) override { FitScreen(_device.screenWidth, _device.screenHeight); }
	void Resize(int width, int height)
	{
		_device.screenWidth = width;
		_device.screenHeight = height;
		// The new size is in place before the listener hears of it.
		FitScreen(width, height);
		if (onResized)
			onResized();
	}
};

} // namespace

TestMachine::TestMachine(const Device& device, const DateTime& now, bool draws)
	: clock(std::make_shared<ManualClock>(now)), _readClock(clock), _device(device)
{
	if (draws)
		_window = std::make_unique<Window>(WindowSettings{
			.width = device.screenWidth, .height = device.screenHeight, .isVisible = false, .waitsForScreen = false });
}

TestMachine::~TestMachine() = default;

void TestMachine::Equip(World& world)
{
	if (_window)
		world.Put<Renderer>(std::make_unique<FrugalRenderer>(world, _device, isFrameWanted));
	world.Put<Host>(std::make_unique<TestHost>(world, _device, _readClock));
	world.Get<Audio>().SetOutput(std::make_unique<RecordingOutput>(heard));
}

void TestMachine::Show()
{
	if (_window)
		_window->Show();
}

void TestMachine::Resize(World& world, int width, int height)
{
	// Kept here too, so that a later Equip starts with the new size.
	_device.screenWidth = width;
	_device.screenHeight = height;
	if (_window)
		_window->SetSize(width, height, false);
	static_cast<TestHost&>(world.Get<Host>()).Resize(width, height);
}
