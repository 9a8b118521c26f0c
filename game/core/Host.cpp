/*
 * Tells the game about its device and passes the game's wishes on to the screen. Host works from
 * the device record, while WindowHost puts a real window behind the same calls. SetResolution and
 * a resized window both end in FitScreen, so that the renderer and the safe margins change
 * together. OpenAddress sorts out addresses before the virtual Browse sees them.
 */
#include "game/core/Host.h"

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Window.h"
#include "engine/render/Renderer.h"
#include "engine/widget/UIKit.h"

#include <filesystem>
#include <fstream>

Host::Host(World& world, Device device, std::shared_ptr<const Clock> clock)
	: _world(world), _device(std::move(device)), _clock(std::move(clock))
{
}

Battery Host::ReadBattery() const
{
	// The colons are needed: inside the class the plain name would find this method, not the
	// function that reads the folder.
	return ::ReadBattery("/sys/class/power_supply", { _device.batteryLevel, _device.isCharging });
}

void Host::SetResolution(int width, int height) { FitScreen(width, height); }

void Host::FitScreen(int width, int height)
{
	_world.Get<Renderer>().SetScreenSize(width, height);
	// The notch is measured in the device's own pixels. If a screen 2000 wide is drawn 1000 wide,
	// a notch of 80 across becomes 40.
	const Vec2 scale = Vec2(width, height) / Vec2(_device.screenWidth, _device.screenHeight);
	_world.Get<UIKit>().SetSafeMargins(_device.notch * Vec4(scale, scale));
}

bool Host::OpenAddress(const std::string& address)
{
	for (const char* start : { "https://", "http://", "samsungapps://", "market://", "itms-apps://" })
		if (address.starts_with(start))
			return Browse(address);
	// Without its query, which could attach one of the player's files.
	if (address.starts_with("mailto:"))
		return Browse(address.substr(0, address.find('?')));
	// An empty address is refused as well, but without a warning.
	if (!address.empty())
		Log::Warning("An address that is neither a web page nor a store was not opened: " + address);
	return false;
}

static std::string ReadLine(const std::filesystem::path& file)
{
	// Stays empty when the file is missing or cannot be read.
	std::string line;
	std::ifstream in(file);
	std::getline(in, line);
	return line;
}

Battery ReadBattery(const std::string& supplies, const Battery& missing)
{
	// With an error code, a folder that does not exist gives an empty loop instead of an
	// exception, and the result is `missing`.
	std::error_code ignored;
	for (const auto& supply : std::filesystem::directory_iterator(supplies, ignored))
	{
		int percent = 0;
		// Many supplies have no "scope" file. It then reads as empty, which passes; only "Device"
		// is turned away.
		if (ReadLine(supply.path() / "type") != "Battery" || ReadLine(supply.path() / "scope") == "Device" ||
			!TryParseInt(ReadLine(supply.path() / "capacity"), percent))
			continue;
		const std::string status = ReadLine(supply.path() / "status");
		// A full battery counts as charging too. A capacity of 57 gives 0.57, and more than 100 is
		// cut to 1.
		return { Clamp01(static_cast<float>(percent) / 100), status == "Charging" || status == "Full" };
	}
	return missing;
}

WindowHost::WindowHost(World& world, Window& window, const Device& device, std::shared_ptr<const Clock> clock)
	: Host(world, device, std::move(clock)), _window(window)
{
	_device.screenWidth = window.Width();
	_device.screenHeight = window.Height();
	window.onResized = [this](int width, int height) {
		// The record is changed before FitScreen divides by it. The scale is then 1, and the notch
		// keeps its size in pixels.
		_device.screenWidth = width;
		_device.screenHeight = height;
		FitScreen(width, height);
		if (onResized)
			onResized();
	};
}

// The window outlives this host, and its callback holds a pointer to it.
WindowHost::~WindowHost() { _window.onResized = nullptr; }

void WindowHost::SetFrameRate(int framesPerSecond)
{
	Host::SetFrameRate(framesPerSecond);
	_window.SetFrameRate(framesPerSecond);
}

// A phone lowers its resolution to save power. A window is as large as the player wants it, and only tells its size.
void WindowHost::SetResolution(int /*width*/, int /*height*/) { Host::SetResolution(_window.Width(), _window.Height()); }
void WindowHost::SetRunsInBackground(bool runs) { _window.SetRunsInBackground(runs); }
void WindowHost::SetStaysAwake(bool awake) { _window.SetStaysAwake(awake); }
void WindowHost::SetClipboard(const std::string& text)
{
	Host::SetClipboard(text);
	Window::SetClipboard(text);
}

bool WindowHost::Browse(const std::string& address) { return Window::OpenAddress(address); }
