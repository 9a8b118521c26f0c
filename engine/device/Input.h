#pragma once

#include "engine/core/EnumNames.h"
#include "engine/core/Math.h"
#include "engine/scene/World.h"

#include <cstdint>
#include <deque>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

enum class eTouchPhase
{
	Began,
	Moved,
	Stationary,
	Ended,
	Cancelled,
};
ENUM_NAMES(eTouchPhase, Began, Moved, Stationary, Ended, Cancelled)

struct Touch
{
	int id = 0;
	eTouchPhase phase = eTouchPhase::Began;
	Vec2 position{ 0 }; // in pixels, (0, 0) at the bottom left
	Vec2 delta{ 0 };    // since the last frame
	float seconds = 0;  // real time since it began
	bool IsDown() const { return phase != eTouchPhase::Ended && phase != eTouchPhase::Cancelled; }
};

enum class eKey
{
	Back, // escape, the back key of a phone, the fourth mouse button
	Enter,
	Tab,
	Space,
	Backspace,
	Delete,
	Left,
	Right,
	Up,
	Down,
	Home,
	End,
	PageUp,
	PageDown,
	Shift,
	Control,
	Alt,
	A,
	B,
	C,
	D,
	E,
	F,
	G,
	H,
	I,
	J,
	K,
	L,
	M,
	N,
	O,
	P,
	Q,
	R,
	S,
	T,
	U,
	V,
	W,
	X,
	Y,
	Z,
	Digit0,
	Digit1,
	Digit2,
	Digit3,
	Digit4,
	Digit5,
	Digit6,
	Digit7,
	Digit8,
	Digit9,
	F1,
	F2,
	F3,
	F4,
	F5,
	F6,
	F7,
	F8,
	F9,
	F10,
	F11,
	F12,
	Count,
};
ENUM_NAMES(eKey, Back, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control,
	Alt, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Digit0, Digit1, Digit2, Digit3, Digit4,
	Digit5, Digit6, Digit7, Digit8, Digit9, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, Count)

/// Numbers the fingers on the glass from 0. Some touch screens never give a number twice, but the game wants to know which
/// finger was the first.
class Fingers
{
public:
	/// One that has not been seen before gets the lowest free number.
	int NumberOf(std::int64_t finger);
	void Lift(std::int64_t finger);

private:
	static constexpr std::int64_t kNobody = std::numeric_limits<std::int64_t>::min();
	std::vector<std::int64_t> _fingers;
};

/// What the player's hands do, frame by frame: fingers, mouse, keys, text and the turning of the device. The window feeds
/// it; a test does so by hand with the same calls, and sees the result after the next World::Step.
class Input : public Service
{
public:
	explicit Input(World& world);

	// Ids of touches that are none: the mouse hovers, or presses another button than the left one.
	static constexpr int kHover = -100;
	static constexpr int kMouse = 0; // the left button counts as the first finger
	static constexpr int kRightButton = -2;
	static constexpr int kMiddleButton = -3;

	// Touches

	/// Fingers and pressed mouse buttons; those that ended in this frame are still listed.
	const std::vector<Touch>& Touches() const { return _touches; }
	const Touch* FindTouch(int id) const;
	/// Without it a second finger is not noticed.
	void SetMultiTouch(bool allowed) { _multiTouch = allowed; }
	bool HasMultiTouch() const { return _multiTouch; }

	/// The first finger or the left button.
	bool IsPointerDown() const;
	bool PointerWentDown() const;
	bool PointerWentUp() const;
	/// Where it is, or was last.
	const Vec2& PointerPosition() const { return _pointer; }
	/// Notches of the wheel in this frame; upwards is positive.
	const Vec2& Wheel() const { return _wheel; }

	// Keys

	bool IsDown(eKey key) const { return _down[static_cast<int>(key)]; }
	/// In this frame. Held keys repeat, which counts for text fields only.
	bool WentDown(eKey key) const { return _wentDown[static_cast<int>(key)]; }
	bool WentUp(eKey key) const { return _wentUp[static_cast<int>(key)]; }
	bool Repeated(eKey key) const { return _repeated[static_cast<int>(key)]; }

	// Text

	/// Typed in this frame, as UTF-8.
	const std::string& Typed() const { return _typed; }
	/// What an input method has not decided yet; shown underlined at the cursor.
	const std::string& Composition() const { return _composition; }
	/// Text arrives only while somebody wants it. The area, in pixels from the bottom left, is where a list of candidates
	/// should not cover anything.
	void StartText(const Rect& area);
	void StopText();
	bool WantsText() const { return _wantsText; }
	const Rect& TextArea() const { return _textArea; }

	// The device

	/// Turning around the device's axes in radians a second. Where there is no gyroscope, the arrow keys with Alt stand in.
	const Vec3& Rotation() const { return _rotation; }
	bool HasFocus() const { return _hasFocus; }

	// Feeding, by the window or a test

	void Press(int id, const Vec2& position);
	void Move(int id, const Vec2& position);
	void Release(int id, const Vec2& position);
	void Cancel(int id);
	/// Down and up again at once; shows in two frames.
	void Tap(const Vec2& position);
	void Scroll(const Vec2& notches);
	void KeyDown(eKey key);
	void KeyUp(eKey key);
	void Type(std::string text);
	void Compose(std::string text);
	void SetGyroscope(const Vec3& rotation) { _gyroscope = rotation; }
	/// Losing it lets go of everything that was held.
	void SetFocus(bool focus);

	void Run(ePhase phase) override;

private:
	enum class eEvent
	{
		Press,
		Move,
		Release,
		Cancel,
		Scroll,
		KeyDown,
		KeyUp,
		Text,
		Composition,
	};
	struct Event
	{
		eEvent kind;
		int id;
		Vec2 position;
		std::string text;
	};

	void BeginFrame();
	/// False when the same finger or key has already changed in this frame: then it is the next frame's turn.
	bool Apply(const Event& event);
	bool ApplyTouch(const Event& event);
	bool ApplyKey(const Event& event);

	static constexpr int kKeys = static_cast<int>(eKey::Count);

	World& _world;
	std::deque<Event> _events;
	std::vector<Touch> _touches;
	Vec2 _pointer{ 0 };
	Vec2 _wheel{ 0 };
	bool _down[kKeys] = {};
	bool _wentDown[kKeys] = {};
	bool _wentUp[kKeys] = {};
	bool _repeated[kKeys] = {};
	std::string _typed;
	std::string _composition;
	Rect _textArea;
	Vec3 _gyroscope{ 0 };
	Vec3 _rotation{ 0 };
	bool _wantsText = false;
	bool _multiTouch = true;
	bool _hasFocus = true;
};
