#pragma once

#include "engine/core/Math.h"

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>

class Input;
class World;

/// No window can open. The text says what to do about it.
class WindowError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

struct WindowSettings
{
	std::string title = "Dravix";
	int width = 1280;
	int height = 720;
	bool isFullScreen = false;
	bool isResizable = true;
	bool isVisible = true;      // tests draw without showing anything
	bool waitsForScreen = true; // no more frames than the screen shows
};

/// The game's window with everything that hangs on it: the graphics context that the renderer draws into, the player's
/// input, the clipboard and the beat of the frames.
class Window
{
public:
	/// Throws a WindowError where there is no display.
	explicit Window(const WindowSettings& settings);
	~Window();
	Window(const Window&) = delete;
	Window& operator=(const Window&) = delete;

	/// In pixels, which on dense screens are more than the settings asked for.
	int Width() const;
	int Height() const;
	void SetSize(int width, int height, bool fullScreen);

	bool IsMinimized() const;
	/// Brings what was drawn to the screen.
	void Show();
	/// Hands what has happened since the last call to the input. False when the player closes the window.
	bool ReadEvents(Input& input);

	/// Steps the world until it quits or the player closes the window, in a steady beat.
	void Run(World& world, const std::function<void()>& afterFrame = {});
	/// 30 or 60; 0: as fast as it goes.
	void SetFrameRate(int framesPerSecond) { _frameRate = framesPerSecond; }
	int FrameRate() const { return _frameRate; }
	/// Every frame counts as one beat, however long it took: for recordings on a slow or busy machine.
	void SetSteady(bool steady) { _isSteady = steady; }
	/// Else the game stands still while another window is in front.
	void SetRunsInBackground(bool runs) { _runsInBackground = runs; }
	/// The screen does not go dark while the game runs.
	void SetStaysAwake(bool awake);
	/// Called with the new size in pixels.
	std::function<void(int, int)> onResized;

	static std::string Clipboard();
	static void SetClipboard(const std::string& text);
	/// In the player's browser. False when there is none.
	static bool OpenAddress(const std::string& address);
	/// The system's own, which needs no window. Returns when it is closed, and at once without a display.
	static void ShowMessageBox(const std::string& title, const std::string& text);
	/// The same with two buttons. False also if it is closed or cannot be shown.
	static bool AskInMessageBox(const std::string& title, const std::string& text, const std::string& yes, const std::string& no);

private:
	struct Handles;

	void FollowTextInput(const Input& input);
	/// Sleeps until the next frame is due, and gives the seconds since the last one.
	float WaitForFrame();

	std::unique_ptr<Handles> _handles;
	int _frameRate = 60;
	double _lastFrame = 0;
	double _nextFrame = 0;
	bool _isSteady = false;
	bool _runsInBackground = false;
	bool _isTyping = false;
};
