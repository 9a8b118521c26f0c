/*
 * Turns fingers, mouse and wheel into calls on the TouchListeners of the objects beneath them. In
 * each input phase Run matches the fingers with its own touches and takes each touch through
 * Begin, Move and End, then sees to hovering and the wheel. WidgetAt decides what is hit, and
 * TellAll delivers every call, so listeners may destroy objects on the way. While somebody holds
 * the token from Block, no touch begins and running ones are cancelled. Press sends a touch down
 * the same path for an object found by name.
 */
#include "engine/widget/UIEvents.h"

#include "engine/render/Renderer.h"
#include "engine/task/Fault.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Pose.h"
#include "engine/widget/Toggle.h"
#include "engine/widget/UIKit.h"

#include <algorithm>
#include <stdexcept>

constexpr float kDragDistance = 10;   // units of the design: fingers are never quite still
constexpr float kGrip = 8;            // likewise
constexpr double kDoubleClick = 0.35; // seconds

UIEvents::UIEvents(World& world) : _world(world), _input(world.Get<Input>()) { world.Enter(ePhase::Input, *this); }

bool UIEvents::IsBlocked() const { return !_block.expired(); }

void UIEvents::Run(ePhase /*phase*/)
{
	for (const Touch& finger : _input.Touches())
	{
		// Touches are held by pointer, so a reference to one stays good while the vector grows.
		auto place = std::find_if(_touches.begin(), _touches.end(), [&](const auto& touch) { return touch->id == finger.id; });
		if (place == _touches.end())
		{
			// A finger put down during a block stays unheard until it is lifted and put down
			// again, since only Began opens a touch.
			if (finger.phase != eTouchPhase::Began || IsBlocked())
				continue;
			_touches.push_back(std::make_unique<UITouch>());
			place = _touches.end() - 1;
			(*place)->id = finger.id;
			(*place)->position = finger.position;
			Begin(**place);
		}
		UITouch& touch = **place;
		touch.seconds += _world.RealFrameTime();
		// Zero in the frame in which a touch begins, as its position was set just above; Move then
		// returns at once.
		touch.delta = finger.position - touch.position;
		touch.position = finger.position;
		const bool isCancelled = finger.phase == eTouchPhase::Cancelled || IsBlocked();
		if (!isCancelled)
			Move(touch);
		if (finger.IsDown() && !isCancelled)
			continue;
		// A lift without cancelling has gone through Move first, so `under` is up to date when End
		// decides about the click.
		End(touch, isCancelled);
		std::erase_if(_touches, [&](const auto& ended) { return ended.get() == &touch; });
	}
	UpdateHover();
	ReadWheel();
}

// Hit tests ----------------------------------------------------------------------------------------------------------

/// The cameras that draw on the screen, the last first.
std::vector<Camera*> UIEvents::Eyes() const
{
	std::vector<Camera*> eyes;
	for (Camera* camera : _world.Get<UIKit>().GetRenderer().Cameras())
		if (camera->Target() == nullptr)
			eyes.push_back(camera);
	// Overlay cameras come before all others, then the higher order first. The sort is stable, so
	// equal cameras keep the renderer's order from one call to the next.
	std::stable_sort(eyes.begin(), eyes.end(),
		[](const Camera* a, const Camera* b) { return a->isOverlay != b->isOverlay ? a->isOverlay : a->order > b->order; });
	return eyes;
}

static Vec2 MeetPlane(const ViewRay& ray, const Mat4& plane)
{
	// In the plane's own space the plane is z = 0. A ray from (0, 0, -10) along (0, 0.5, 1) meets
	// it at (0, 5).
	const Mat4 inward = InverseOf(plane);
	const Vec3 origin(inward * Vec4(ray.origin, 1));
	const Vec3 direction(inward * Vec4(ray.direction, 0));
	// Seen exactly edge-on there is nothing to hit.
	return std::abs(direction.z) < 1e-12f ? Vec2(1e9f) : Vec2(origin - direction * (origin.z / direction.z));
}

static bool Reaches(const ViewRay& ray, const Widget& widget, const Rect& area, float margin)
{
	return Rect{ area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin }.Contains(
		MeetPlane(ray, widget.Owner().WorldMatrix()));
}

static bool Reaches(const ViewRay& ray, const Widget& widget, float margin)
{
	return Reaches(ray, widget, widget.LocalRect(), margin);
}

/// The words beside a check box switch it, too: the toggle right above such a label. Null for all other widgets.
static Widget* BoxOfWords(const ViewRay& ray, const Widget& widget)
{
	const auto* words = dynamic_cast<const Label*>(&widget);
	const Object* parent = words != nullptr ? widget.Owner().Parent() : nullptr;
	if (parent == nullptr || parent->Find<Toggle>() == nullptr)
		return nullptr;
	Widget* box = parent->Find<Widget>();
	// Measured by the printed words, not the label's whole rectangle, so the empty rest of a wide
	// label does not switch the box. The margin is the box's.
	const bool isHit = box != nullptr && box->IsTouchable() && Reaches(ray, widget, words->PrintedRect(), box->TouchMargin());
	return isHit ? box : nullptr;
}

Widget* UIEvents::WidgetAt(const Vec2& pixel) const
{
	// Cameras are taken from the front; panels and widgets are walked from the end of their lists,
	// as the later ones lie on top. The first hit wins. A panel that does not show the point hides
	// all its widgets from the test.
	const std::vector<Panel*>& panels = _world.Get<UIKit>().Panels();
	for (const Camera* eye : Eyes())
	{
		const ViewRay ray = eye->RayThroughScreen(pixel);
		for (std::size_t i = panels.size(); i-- > 0;)
		{
			Panel& panel = *panels[i];
			if (!eye->Draws(panel.Owner().Layer()) || !panel.Shows(MeetPlane(ray, panel.Owner().WorldMatrix())))
				continue;
			const std::vector<Widget*>& widgets = panel.Widgets();
			for (std::size_t k = widgets.size(); k-- > 0;)
			{
				Widget& widget = *widgets[k];
				if (widget.IsTouchable() && Reaches(ray, widget, widget.TouchMargin()))
					return &widget;
				if (Widget* box = BoxOfWords(ray, widget))
					return box;
			}
		}
	}
	return nullptr;
}

Object* UIEvents::ObjectAt(const Vec2& pixel) const
{
	const Widget* widget = WidgetAt(pixel);
	return widget != nullptr ? &widget->Owner() : nullptr;
}

Vec2 UIEvents::PointOn(const Object& object, const Vec2& pixel) const
{
	// The first camera that draws the object's layer decides. The result is in the object's own
	// space, or zero when no camera draws it.
	for (const Camera* eye : Eyes())
		if (eye->Draws(object.Layer()))
			return MeetPlane(eye->RayThroughScreen(pixel), object.WorldMatrix());
	return Vec2(0);
}

Rect UIEvents::PixelsOf(const Widget& widget) const { return PixelsOf(widget, widget.LocalRect()); }

Rect UIEvents::PixelsOf(const Widget& widget, const Rect& part) const
{
	for (const Camera* eye : Eyes())
	{
		if (!eye->Draws(widget.Owner().Layer()))
			continue;
		Bounds bounds;
		// All four corners are needed, because a turned or tilted widget has its extremes at any
		// of them. The result is the upright box around them.
		for (const Vec2& corner :
			{ Vec2(part.x, part.y), Vec2(part.Right(), part.y), Vec2(part.x, part.Top()), Vec2(part.Right(), part.Top()) })
			bounds.Add(eye->WorldToScreen(widget.Owner().ToWorld(Vec3(corner, 0))));
		return RectOf(bounds);
	}
	return {};
}

// Telling ------------------------------------------------------------------------------------------------------------

/// Calls the active listeners on an object. Each may change or destroy it, and an error in one does not keep the others
/// from hearing.
template <class Function>
static void TellAll(Object* object, const Function& function)
{
	if (object == nullptr)
		return;
	// Listeners are gathered before the first call, since a call may change the component list.
	// The Ref tells afterwards whether a component still exists, and activity is asked just before
	// its turn.
	std::vector<std::pair<Ref<Component>, TouchListener*>> listeners;
	for (const auto& component : object->Components())
		if (auto* listener = dynamic_cast<TouchListener*>(component.get()))
			listeners.emplace_back(*component, listener);
	for (const auto& [component, listener] : listeners)
		if (component && component->IsActive())
		{
			try
			{
				function(*listener);
			}
			catch (...)
			{
				LogFault("A touch", component.Get(), std::current_exception());
			}
		}
}

void UIEvents::Tell(UITouch& touch, const Ref<Object>& object, void (*what)(TouchListener&, const UITouch&))
{
	// Calls can nest, as when a listener uses Press, so the outer touch is put back rather than
	// null. TellAll catches what listeners throw, so this is reached even after an error.
	const UITouch* outer = std::exchange(_current, &touch);
	TellAll(object.Get(), [&](TouchListener& listener) { what(listener, touch); });
	_current = outer;
}

void UIEvents::Begin(UITouch& touch)
{
	touch.start = touch.position;
	touch.pressed = touch.under = ObjectAt(touch.position);
	// Pressing empty space selects null and so takes the selection away. A change of selection is
	// told before the press.
	if (touch.IsMainButton() && touch.pressed != _selected)
		Select(touch.pressed.Get());
	Tell(touch, touch.pressed, [](TouchListener& listener, const UITouch& press) { listener.OnPress(press, true); });
}

/// What is pressed keeps the finger a little longer: buttons shrink under it.
Object* UIEvents::ObjectUnder(const UITouch& touch) const
{
	const Widget* pressed = touch.pressed ? touch.pressed->Find<Widget>() : nullptr;
	// The wider rectangle is tested before all else, so within it the pressed widget counts as hit
	// even where another lies on top.
	if (pressed != nullptr && pressed->IsActive())
		for (const Camera* eye : Eyes())
			if (eye->Draws(pressed->Owner().Layer()) &&
				Reaches(eye->RayThroughScreen(touch.position), *pressed, pressed->TouchMargin() + kGrip))
				return &pressed->Owner();
	return ObjectAt(touch.position);
}

void UIEvents::Move(UITouch& touch)
{
	if (touch.delta == Vec2(0))
		return;
	const bool wasOver = touch.under == touch.pressed;
	// During a drag the grip is dropped: `under` must name what really lies below, for End to drop
	// on it.
	touch.under = touch.dragged ? ObjectAt(touch.position) : ObjectUnder(touch);
	const bool isOver = touch.under == touch.pressed;
	if (touch.dragged)
	{
		Tell(touch, touch.dragged, [](TouchListener& listener, const UITouch& drag) { listener.OnDrag(drag); });
		return;
	}
	if (wasOver && !isOver)
		Tell(touch, touch.pressed, [](TouchListener& listener, const UITouch& drag) { listener.OnDragOut(drag); });
	else if (!wasOver && isOver)
		Tell(touch, touch.pressed, [](TouchListener& listener, const UITouch& drag) { listener.OnDragOver(drag); });

	// Measured from where the touch began, not from the last frame, so slow drags count too. At
	// 1.5 pixels per unit, 10 units are 15 pixels.
	const float far = kDragDistance * _world.Get<UIKit>().PixelsPerUnit();
	if (touch.IsMainButton() && glm::length(touch.position - touch.start) >= far)
		StartDrag(touch);
}

void UIEvents::StartDrag(UITouch& touch)
{
	// Climbs from the pressed object to the nearest one that wants the drag, so a button in a list
	// leaves it to the list. If nobody wants it, the touch can still click, and later movement
	// asks again.
	for (Object* object = touch.pressed.Get(); object != nullptr; object = object->Parent())
	{
		bool wants = false;
		TellAll(object, [&](TouchListener& listener) { wants |= listener.WantsDrag(touch); });
		if (!wants)
			continue;
		// Set before anyone is told, so listeners already find the drag in the touch.
		touch.dragged = object;
		touch.canClick = false;
		// A list that scrolls away under a finger has not been clicked.
		if (touch.dragged != touch.pressed)
			Tell(touch, touch.pressed, [](TouchListener& listener, const UITouch& drag) { listener.OnPress(drag, false); });
		Tell(touch, touch.dragged, [](TouchListener& listener, const UITouch& drag) { listener.OnDragStart(drag); });
		Tell(touch, touch.dragged, [](TouchListener& listener, const UITouch& drag) { listener.OnDrag(drag); });
		return;
	}
}

void UIEvents::End(UITouch& touch, bool isCancelled)
{
	const Ref<Object> pressed = touch.pressed;
	if (touch.dragged)
	{
		// A copy, as the touch is open to change while listeners run. It turns null if OnDragEnd
		// destroys the object, and then nothing is dropped; the test inside the lambda covers a
		// listener that destroys it during the drop.
		const Ref<Object> dropped = touch.dragged;
		Tell(touch, touch.dragged, [](TouchListener& listener, const UITouch& drag) { listener.OnDragEnd(drag); });
		if (!isCancelled && dropped && touch.under && touch.under != dropped)
			TellAll(touch.under.Get(), [&](TouchListener& listener) {
				if (dropped)
					listener.OnDrop(touch, *dropped);
			});
	}
	// When an object further up took the drag, StartDrag has already told the pressed one of its
	// release.
	if (!touch.dragged || touch.dragged == pressed)
		Tell(touch, pressed, [](TouchListener& listener, const UITouch& release) { listener.OnPress(release, false); });
	// A click needs the finger to end on the object it pressed, with nothing having spent the
	// click.
	if (isCancelled || !touch.canClick || !pressed || touch.under != pressed)
		return;

	const double now = _world.RealTime();
	const bool isDouble = _lastClick.object == pressed && now - _lastClick.time < kDoubleClick;
	// The -1 keeps a third click from making another pair: of clicks at 10.0, 10.2 and 10.4
	// seconds only the second is double, and the third begins anew.
	_lastClick = { pressed, isDouble ? -1 : now };
	if (touch.IsMainButton())
		onClicked.Raise(*pressed);
	Tell(touch, pressed, [](TouchListener& listener, const UITouch& click) { listener.OnClick(click); });
	if (isDouble)
		Tell(touch, pressed, [](TouchListener& listener, const UITouch& click) { listener.OnDoubleClick(click); });
}

void UIEvents::SpendClick(const Object& pressed)
{
	// Lets the touch run on to its release, but End will then raise no click for it.
	for (const auto& touch : _touches)
		if (touch->pressed == &pressed)
			touch->canClick = false;
}

void UIEvents::UpdateHover()
{
	// Only a mouse moves without touching.
	const Vec2& position = _input.PointerPosition();
	// A pointer that moves while nothing touches must be a mouse. A last position of (-1, -1)
	// counts as none known, so the first reading does not switch the scheme.
	if (_input.Touches().empty() && position != _hoverPosition)
		_scheme = _hoverPosition == Vec2(-1) ? _scheme : eControlScheme::Mouse;
	else if (!_input.Touches().empty() && _scheme == eControlScheme::Controller)
		_scheme = eControlScheme::Touch;
	_hoverPosition = position;
	if (_scheme != eControlScheme::Mouse)
		return;

	// While a touch runs or the screens are blocked, the hovered object stays as it was and hears
	// nothing.
	Object* under = _touches.empty() && !IsBlocked() ? ObjectAt(position) : _hovered.Get();
	if (_hovered == under)
		return;
	TellAll(_hovered.Get(), [](TouchListener& listener) { listener.OnHover(false); });
	_hovered = under;
	TellAll(_hovered.Get(), [](TouchListener& listener) { listener.OnHover(true); });
}

void UIEvents::ReadWheel()
{
	if (_input.Wheel() == Vec2(0) || IsBlocked())
		return;
	bool isUsed = false;
	// Goes up from the object under the pointer until one uses the wheel. All listeners on that
	// object still hear it, as `|=` does not cut the calls short.
	for (Object* object = ObjectAt(_input.PointerPosition()); object != nullptr && !isUsed; object = object->Parent())
		TellAll(object, [&](TouchListener& listener) { isUsed |= listener.OnWheel(_input.Wheel()); });
}

void UIEvents::Select(Object* object)
{
	if (_selected == object)
		return;
	// Changed before anyone is told, so a listener that selects the same object again gets no
	// second round of calls.
	const Ref<Object> before = std::exchange(_selected, Ref<Object>(object));
	TellAll(before.Get(), [](TouchListener& listener) { listener.OnSelect(false); });
	TellAll(_selected.Get(), [](TouchListener& listener) { listener.OnSelect(true); });
}

std::shared_ptr<void> UIEvents::Block()
{
	// All callers share one token, and only a weak pointer stays here. With two holders the block
	// lasts until both have let go.
	std::shared_ptr<void> block = _block.lock();
	if (block == nullptr)
		_block = block = std::make_shared<char>();
	return block;
}

// By name ------------------------------------------------------------------------------------------------------------

static std::string_view PlainName(const Object& object)
{
	std::string_view name = object.Name();
	// Copies of copies carry the suffix more than once: "Gate(Clone)(Clone)" is found as "Gate".
	while (name.ends_with("(Clone)"))
		name.remove_suffix(7);
	return name;
}

static Object* FindActive(Object& from, std::string_view path)
{
	// An inactive object ends the search in its whole branch.
	if (!from.IsActive())
		return nullptr;
	const std::size_t slash = path.find('/');
	const bool isMatch = PlainName(from) == path.substr(0, slash);
	if (isMatch && slash == std::string_view::npos)
		return &from;
	// The rest of the path may lie at any depth below: "Shop/Buy" also finds Shop/List/Buy. If
	// that fails, the whole path is tried further down.
	if (isMatch)
		for (Object* child : from.Children())
			if (Object* found = FindActive(*child, path.substr(slash + 1)))
				return found;
	for (Object* child : from.Children())
		if (Object* found = FindActive(*child, path))
			return found;
	return nullptr;
}

Object* UIEvents::Find(std::string_view path) const
{
	// Begins with the children of the roots, so a root's own name never matches. The first match
	// in depth-first order is taken.
	for (Object* root : _world.Roots())
		for (Object* object : root->Children())
			if (Object* found = FindActive(*object, path))
				return found;
	return nullptr;
}

void UIEvents::Press(std::string_view path)
{
	const std::string name(path);
	Object* object = Find(path);
	if (object == nullptr)
		throw std::runtime_error("'" + name + "' is not on the screen.");
	// Asked here because Begin and End do not look at the block themselves.
	if (IsBlocked())
		throw std::runtime_error("'" + name + "' cannot be pressed now: the screens are blocked.");
	const std::vector<Widget*> widgets = object->FindAllInTree<Widget>();
	// The named object may be a mere parent; the first touchable widget in its tree is pressed.
	const auto touchable =
		std::find_if(widgets.begin(), widgets.end(), [](const Widget* widget) { return widget->IsTouchable(); });
	if (touchable == widgets.end())
		throw std::runtime_error("'" + name + "' has nothing to touch.");

	UITouch touch;
	touch.position = PixelsOf(**touchable).Center();
	const Object* above = ObjectAt(touch.position);
	// The same hit test as for a finger must arrive at this very object, so a press by name cannot
	// go through a popup that covers it.
	if (above != &(*touchable)->Owner())
		throw std::runtime_error("'" + name +
			"' cannot be reached: " + (above != nullptr ? "'" + above->Path() + "' covers it." : "it is out of view."));
	// Begin sets `under` to the pressed object and no Move follows, so End finds the finger still
	// on it.
	Begin(touch);
	End(touch, false);
}
