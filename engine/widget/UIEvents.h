#pragma once

#include "engine/device/Input.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "engine/widget/Signal.h"

#include <memory>
#include <string_view>
#include <vector>

class Camera;
class Panel;
class Widget;

/// One finger, or one button of the mouse, on the screen's widgets.
struct UITouch
{
	int id = 0;         // as in Input: -2 is the right button, -3 the middle one
	Vec2 position{ 0 }; // in pixels, (0, 0) at the bottom left
	Vec2 delta{ 0 };    // since the last frame
	Vec2 start{ 0 };
	Ref<Object> pressed;  // what it went down on
	Ref<Object> under;    // what it is on now
	Ref<Object> dragged;  // what it drags
	bool canClick = true; // letting go on the same object is a click
	float seconds = 0;    // since it went down
	bool IsMainButton() const { return id >= 0; }
};

/// The event handlers of components that want touches on their object, or on what lies below it in the case of drags.
class TouchListener
{
public:
	virtual void OnHover(bool /*isOver*/) {}
	/// Also let go: on another object, or because something above took over the drag.
	virtual void OnPress(const UITouch& /*touch*/, bool /*isDown*/) {}
	virtual void OnClick(const UITouch& /*touch*/) {}
	virtual void OnDoubleClick(const UITouch& /*touch*/) {}
	/// While pressed, the finger leaves the object or comes back.
	virtual void OnDragOut(const UITouch& /*touch*/) {}
	virtual void OnDragOver(const UITouch& /*touch*/) {}

	/// Asked from the pressed object upwards when the finger has moved far enough; the first that wants it gets the drag.
	virtual bool WantsDrag(const UITouch& /*touch*/) { return false; }
	virtual void OnDragStart(const UITouch& /*touch*/) {}
	virtual void OnDrag(const UITouch& /*touch*/) {}
	virtual void OnDragEnd(const UITouch& /*touch*/) {}
	/// Something was dragged here and let go.
	virtual void OnDrop(const UITouch& /*touch*/, Object& /*dropped*/) {}

	/// Notches; false leaves them to whoever stands above.
	virtual bool OnWheel(const Vec2& /*notches*/) { return false; }
	/// Gets the keys, or loses them.
	virtual void OnSelect(bool /*isSelected*/) {}

protected:
	~TouchListener() = default;
};

enum class eControlScheme
{
	Touch,
	Mouse,
	Controller, // keys only
};

/// The input events of the UI: hit-tests touches, the mouse and its wheel, and tells the widgets under them.
class UIEvents : public Service
{
public:
	explicit UIEvents(World& world);

	/// Hit test: the topmost touchable object at a pixel, the last camera first, then panels and widgets from above. Null
	/// over the 3D world.
	Object* ObjectAt(const Vec2& pixel) const;
	bool IsOverUI(const Vec2& pixel) const { return ObjectAt(pixel) != nullptr; }
	/// Raycasts through a pixel onto the plane of an object, and gives the point in the object's space.
	Vec2 PointOn(const Object& object, const Vec2& pixel) const;
	/// What a widget covers on the screen, in pixels from the bottom left.
	Rect PixelsOf(const Widget& widget) const;
	/// The same for a part of it, in its object's own space.
	Rect PixelsOf(const Widget& widget, const Rect& part) const;

	/// The one whose event is being told; null otherwise.
	const UITouch* Current() const { return _current; }
	/// The object's touch will not be a click, however it ends: a long press has used it up.
	void SpendClick(const Object& pressed);
	/// Under the mouse.
	Object* Hovered() const { return _hovered.Get(); }
	Object* Selected() const { return _selected.Get(); }
	void Select(Object* object);

	/// Something was clicked, and is about to hear of it.
	Signal<Object&> onClicked;

	/// An input block: while any of these lives, the screens get no input.
	[[nodiscard]] std::shared_ptr<void> Block();
	bool IsBlocked() const;

	// By name, for tests and for the tutorial

	/// The first active object of that path: "MainPopup/CloseBtn". Others may stand in between, and "(Clone)" is left out.
	Object* Find(std::string_view path) const;
	/// Clicks it as a finger would. Throws a std::runtime_error that says why that is impossible: not there, switched off,
	/// or covered by what.
	void Press(std::string_view path);

	void Run(ePhase phase) override;

private:
	struct Click
	{
		Ref<Object> object;
		double time = -1;
	};

	void Begin(UITouch& touch);
	void Move(UITouch& touch);
	void End(UITouch& touch, bool isCancelled);
	void StartDrag(UITouch& touch);
	void Tell(UITouch& touch, const Ref<Object>& object, void (*what)(TouchListener&, const UITouch&));
	void UpdateHover();
	void ReadWheel();
	std::vector<Camera*> Eyes() const;
	Widget* WidgetAt(const Vec2& pixel) const;
	Object* ObjectUnder(const UITouch& touch) const;

	World& _world;
	Input& _input;
	std::vector<std::unique_ptr<UITouch>> _touches;
	const UITouch* _current = nullptr;
	Ref<Object> _hovered;
	Ref<Object> _selected;
	Click _lastClick;
	std::weak_ptr<void> _block;
	eControlScheme _scheme = eControlScheme::Touch;
	Vec2 _hoverPosition{ -1 };
};
