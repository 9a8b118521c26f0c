/// The machine that the game runs on, as everything in one world sees it: what it can do, what time it is, and the few
/// things that the game asks of its screen. Without a window it only remembers what it was told.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Device.h"
#include "engine/scene/World.h"

#include <functional>
#include <memory>
#include <string>

class Window;

struct Battery
{
	float level = 1; // 0 to 1
	bool isCharging = false;
};

class Host : public Service
{
public:
	explicit Host(World& world, Device device = {}, std::shared_ptr<const Clock> clock = std::make_shared<Clock>());

	const Device& GetDevice() const { return _device; }
	const Clock& GetClock() const { return *_clock; }
	/// The machine's own battery, or that of the device record where there is none.
	Battery ReadBattery() const;
	/// At present: the player may find his cable while the game waits.
	virtual eReachability Reachability() const { return _device.reachability; }

	virtual void SetFrameRate(int framesPerSecond) { _frameRate = framesPerSecond; }
	int FrameRate() const { return _frameRate; }
	/// From then on all sizes and places on the screen are in these pixels.
	virtual void SetResolution(int width, int height);
	virtual void SetRunsInBackground(bool /*runs*/) {}
	virtual void SetStaysAwake(bool /*awake*/) {}
	virtual void SetClipboard(const std::string& text) { _clipboard = text; }
	const std::string& LastCopied() const { return _clipboard; }
	/// In the player's browser or store. Such addresses come from servers, so anything else is refused. False when nothing
	/// was opened.
	bool OpenAddress(const std::string& address);

	/// After the player has changed the size of the window.
	std::function<void()> onResized;

protected:
	virtual bool Browse(const std::string& /*address*/) { return true; }
	/// All screens are drawn for this size from now on, and keep clear of the notch that the device record tells of.
	void FitScreen(int width, int height);

	World& _world;
	Device _device;

private:
	std::shared_ptr<const Clock> _clock;
	int _frameRate = 60;
	std::string _clipboard;
};

/// The host of a game that is played in a window, which must live longer than the world.
class WindowHost : public Host
{
public:
	WindowHost(World& world, Window& window, const Device& device, std::shared_ptr<const Clock> clock);
	~WindowHost() override;

	eReachability Reachability() const override { return ReadReachability(); }
	void SetFrameRate(int framesPerSecond) override;
	void SetResolution(int width, int height) override;
	void SetRunsInBackground(bool runs) override;
	void SetStaysAwake(bool awake) override;
	void SetClipboard(const std::string& text) override;

protected:
	bool Browse(const std::string& address) override;

private:
	Window& _window;
};

/// Reads the first battery that supplies the machine itself, not a mouse or a pen; `missing` when there is none.
Battery ReadBattery(const std::string& supplies, const Battery& missing);
