/*
 * Collects what the devices report and turns it into a state that holds for one frame. Press,
 * KeyDown, Type and their siblings only put events in a queue; Run first clears what belonged to
 * the last frame and then applies the queue in order. An event that would hide an earlier one in
 * the same frame is refused by Apply and waits for the next, so a quick press and release are both
 * seen. Fingers gives the system's finger ids small, reusable numbers.
 */
#include "engine/device/Input.h"

#include <algorithm>

// A finger keeps its number while it is down, and a new one takes the lowest free place. With 7
// and 9 down as 0 and 1, lifting 7 lets the next finger become 0, and 9 remains 1.
int Fingers::NumberOf(std::int64_t finger)
{
	auto place = std::find(_fingers.begin(), _fingers.end(), finger);
	if (place == _fingers.end())
		place = std::find(_fingers.begin(), _fingers.end(), kNobody);
	if (place == _fingers.end())
		place = _fingers.insert(place, finger);
	*place = finger;
	return static_cast<int>(place - _fingers.begin());
}

void Fingers::Lift(std::int64_t finger) { std::replace(_fingers.begin(), _fingers.end(), finger, kNobody); }

Input::Input(World& world) : _world(world) { world.Enter(ePhase::Input, *this); }

const Touch* Input::FindTouch(int id) const
{
	for (const Touch& touch : _touches)
		if (touch.id == id)
			return &touch;
	return nullptr;
}

bool Input::IsPointerDown() const
{
	const Touch* touch = FindTouch(kMouse);
	return touch != nullptr && touch->IsDown();
}

bool Input::PointerWentDown() const
{
	const Touch* touch = FindTouch(kMouse);
	return touch != nullptr && touch->phase == eTouchPhase::Began;
}

bool Input::PointerWentUp() const
{
	const Touch* touch = FindTouch(kMouse);
	return touch != nullptr && touch->phase == eTouchPhase::Ended;
}

void Input::StartText(const Rect& area)
{
	_wantsText = true;
	_textArea = area;
}

void Input::StopText()
{
	_wantsText = false;
	_composition.clear();
}

// Takes two frames to play out, since the release waits until the press has been seen.
void Input::Tap(const Vec2& position)
{
	Press(kMouse, position);
	Release(kMouse, position);
}

void Input::SetFocus(bool focus)
{
	_hasFocus = focus;
	if (focus)
		return;
	// Cancel and KeyUp only queue events, so `_touches` does not change during this loop; the
	// state follows at the next Run.
	for (const Touch& touch : _touches)
		if (touch.IsDown())
			Cancel(touch.id);
	for (int key = 0; key < kKeys; ++key)
		if (_down[key])
			KeyUp(static_cast<eKey>(key));
}

/// Backspace, Enter, the arrows and the like: text typed after them must not overtake them.
static bool EditsText(int key) { return key < static_cast<int>(eKey::Shift) && key != static_cast<int>(eKey::Space); }

void Input::Run(ePhase)
{
	BeginFrame();
	// What has to wait keeps its place in the line, and so does whatever follows for the same finger or key.
	std::deque<Event> waiting;
	const auto mustWait = [&](const Event& event) {
		return std::any_of(waiting.begin(), waiting.end(), [&](const Event& other) {
			const bool isKey = event.kind == eEvent::KeyDown || event.kind == eEvent::KeyUp;
			const bool otherIsKey = other.kind == eEvent::KeyDown || other.kind == eEvent::KeyUp;
			// Between a key and anything else, order matters only for text and an editing key:
			// after Backspace and "a" in one frame, the release of Backspace waits behind the "a".
			if (isKey != otherIsKey)
				return (isKey ? other : event).kind == eEvent::Text && EditsText(isKey ? event.id : other.id);
			return event.id == other.id;
		});
	};
	for (Event& event : std::exchange(_events, {}))
		if (mustWait(event) || !Apply(event))
			waiting.push_back(std::move(event));
	// Put in front, so that they are applied before whatever is reported later.
	_events.insert(_events.begin(), waiting.begin(), waiting.end());

	_rotation = _gyroscope;
	if (IsDown(eKey::Alt))
	{
		constexpr float speed = 1;
		_rotation.x += speed * static_cast<float>(IsDown(eKey::Up) - IsDown(eKey::Down));
		_rotation.y += speed * static_cast<float>(IsDown(eKey::Right) - IsDown(eKey::Left));
	}
}

void Input::BeginFrame()
{
	// Ended touches stayed for one frame to be read. They have to go before the loop, which would
	// turn them into Stationary ones.
	std::erase_if(_touches, [](const Touch& touch) { return !touch.IsDown(); });
	for (Touch& touch : _touches)
	{
		touch.phase = eTouchPhase::Stationary;
		touch.delta = Vec2(0);
		touch.seconds += _world.RealFrameTime();
	}
	std::fill(std::begin(_wentDown), std::end(_wentDown), false);
	std::fill(std::begin(_wentUp), std::end(_wentUp), false);
	std::fill(std::begin(_repeated), std::end(_repeated), false);
	_wheel = Vec2(0);
	_typed.clear();
}

bool Input::Apply(const Event& event)
{
	switch (event.kind)
	{
	case eEvent::Press:
	case eEvent::Move:
	case eEvent::Release:
	case eEvent::Cancel:
		return ApplyTouch(event);
	case eEvent::KeyDown:
	case eEvent::KeyUp:
		return ApplyKey(event);
	case eEvent::Scroll:
		_wheel += event.position;
		return true;
	case eEvent::Text:
		// Readers get keys and text of a frame separately and could not tell that the key came
		// first, so the text waits a frame.
		for (int key = 0; key < kKeys; ++key)
			if (EditsText(key) && (_wentDown[key] || _repeated[key]))
				return false;
		_typed += event.text;
		_composition.clear();
		return true;
	case eEvent::Composition:
		_composition = event.text;
		return true;
	}
	return true;
}

bool Input::ApplyTouch(const Event& event)
{
	Touch* touch = const_cast<Touch*>(FindTouch(event.id));
	if (event.kind == eEvent::Press)
	{
		// A touch that ended in this frame still holds the id, so the new press waits until
		// BeginFrame has removed it.
		if (touch != nullptr)
			return touch->IsDown(); // a second press without a release is no news
		const bool isFinger = event.id >= 0;
		const bool another =
			std::any_of(_touches.begin(), _touches.end(), [](const Touch& other) { return other.id >= 0 && other.IsDown(); });
		// The extra finger is dropped for good: without a touch of its own, its later moves and
		// release find nothing to change.
		if (isFinger && another && !_multiTouch)
			return true;
		_touches.push_back({ event.id, eTouchPhase::Began, event.position });
	}
	else if (touch != nullptr && event.kind == eEvent::Move)
	{
		touch->delta += event.position - touch->position;
		touch->position = event.position;
		// Began must last the whole frame, even if the finger already moves; the movement still
		// adds up in `delta`.
		if (touch->phase == eTouchPhase::Stationary)
			touch->phase = eTouchPhase::Moved;
	}
	else if (touch != nullptr && touch->IsDown())
	{
		if (touch->phase == eTouchPhase::Began)
			return false;
		const bool cancelled = event.kind == eEvent::Cancel;
		touch->phase = cancelled ? eTouchPhase::Cancelled : eTouchPhase::Ended;
		if (!cancelled)
		{
			touch->delta += event.position - touch->position;
			touch->position = event.position;
		}
	}
	// A Cancel carries no real position and would throw the pointer to zero.
	if ((event.id == kMouse || event.id == kHover) && event.kind != eEvent::Cancel)
		_pointer = event.position;
	return true;
}

bool Input::ApplyKey(const Event& event)
{
	const bool down = event.kind == eEvent::KeyDown;
	if (_down[event.id] == down)
	{
		_repeated[event.id] |= down;
		return true;
	}
	// One change per key and frame: down, up and down again in one go are spread over three
	// frames.
	if (_wentDown[event.id] || _wentUp[event.id])
		return false;
	_down[event.id] = down;
	(down ? _wentDown : _wentUp)[event.id] = true;
	return true;
}

void Input::Press(int id, const Vec2& position) { _events.push_back({ eEvent::Press, id, position, {} }); }

void Input::Move(int id, const Vec2& position) { _events.push_back({ eEvent::Move, id, position, {} }); }

void Input::Release(int id, const Vec2& position) { _events.push_back({ eEvent::Release, id, position, {} }); }

void Input::Cancel(int id) { _events.push_back({ eEvent::Cancel, id, Vec2(0), {} }); }

void Input::Scroll(const Vec2& notches) { _events.push_back({ eEvent::Scroll, 0, notches, {} }); }

void Input::KeyDown(eKey key) { _events.push_back({ eEvent::KeyDown, static_cast<int>(key), Vec2(0), {} }); }

void Input::KeyUp(eKey key) { _events.push_back({ eEvent::KeyUp, static_cast<int>(key), Vec2(0), {} }); }

void Input::Type(std::string text) { _events.push_back({ eEvent::Text, 0, Vec2(0), std::move(text) }); }

void Input::Compose(std::string text) { _events.push_back({ eEvent::Composition, 0, Vec2(0), std::move(text) }); }
