#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Signal.h"
#include "engine/widget/Slider.h"
#include "engine/widget/UIEvents.h"

enum class eMovement
{
	Horizontal,
	Vertical,
	Free,
};
ENUM_NAMES(eMovement, Horizontal, Vertical, Free)

/// Scrolls what a clipping panel shows. It runs on after a quick drag, gives way a little at the ends and
/// springs back. Stands on the panel's object.
class ScrollView : public Component, public TouchListener
{
	FIELDS(ScrollView, movement, contentPivot, hasMomentum, isElastic, dragsWhenFitting, horizontalBar, verticalBar, hidesBars)

public:
	eMovement movement = eMovement::Vertical;
	/// Where content stands that is smaller than the view, and where ResetPosition goes.
	ePivot contentPivot = ePivot::TopLeft;
	bool hasMomentum = true;
	bool isElastic = true;         // may be dragged a little beyond its ends
	bool dragsWhenFitting = false; // also when all of the content is visible
	ScrollBar* horizontalBar = nullptr;
	ScrollBar* verticalBar = nullptr;
	bool hidesBars = true; // while all is visible

	Panel& GetPanel() const { return *Owner().Find<Panel>(); }

	/// To the start, at rest.
	void ResetPosition();
	/// 0 to 1 from the left and from the top.
	void SetDragAmount(float x, float y);
	Vec2 DragAmount() const;
	/// Moves the content; beyond its ends it comes back by itself.
	void MoveBy(const Vec2& distance);
	void StopMomentum();
	const Vec2& Momentum() const { return _speed; }
	/// Brings content that left its ends back: at once, or by a spring.
	void RestrictWithinBounds(bool isInstant);

	/// Around all widgets of the panel, in its space. Kept until the panel is drawn anew or this is called.
	const Bounds& ContentBounds() const;
	/// For whoever knows them: measuring all widgets takes its time.
	void SetContentBounds(const Bounds& bounds);
	void InvalidateBounds() { _boundsVersion = 0; }
	/// Whether there is more than fits.
	bool CanMoveHorizontally() const;
	bool CanMoveVertically() const;
	bool IsDragging() const { return _isDragging; }
	void UpdateBars();

	Signal<> onDragStarted;
	Signal<> onDragFinished;
	Signal<> onStopped;

private:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;
	void OnPress(const UITouch& touch, bool isDown) override;
	bool WantsDrag(const UITouch& touch) override;
	void OnDragStart(const UITouch& touch) override;
	void OnDrag(const UITouch& touch) override;
	void OnDragEnd(const UITouch& touch) override;
	bool OnWheel(const Vec2& notches) override;
	friend class DragSurface;

	/// What lies between the soft edges, in the panel's space.
	Rect View() const;
	/// How far the content must move to fill the view again.
	Vec2 Overshoot() const;
	Vec2 Allowed(const Vec2& distance) const;
	void BarMoved();

	mutable Bounds _bounds;
	mutable std::uint32_t _boundsVersion = 0;
	bool _hasGivenBounds = false;
	Vec2 _speed{ 0 };   // units a second
	Vec2 _dragged{ 0 }; // since the last frame
	bool _isDragging = false;
	bool _isMoving = false;
	bool _isUpdatingBars = false;
};

/// Drags a list from outside it: a frame or a backdrop beside the rows. Things inside need none.
class DragSurface : public Component, public TouchListener
{
	FIELDS(DragSurface, view)

public:
	ScrollView* view = nullptr;

private:
	void OnLoaded() override;
	bool WantsDrag(const UITouch& touch) override { return view != nullptr && view->WantsDrag(touch); }
	void OnDragStart(const UITouch& touch) override { view->OnDragStart(touch); }
	void OnDrag(const UITouch& touch) override { view->OnDrag(touch); }
	void OnDragEnd(const UITouch& touch) override { view->OnDragEnd(touch); }
	bool OnWheel(const Vec2& notches) override { return view != nullptr && view->OnWheel(notches); }
};

/// Moves a panel to a place as if a spring pulled it, and its clip offset the other way.
class SpringPanel : public Component
{
	COMPONENT(SpringPanel)

public:
	/// A local position of the panel's object. An earlier spring of the panel ends.
	static SpringPanel& Begin(Panel& panel, const Vec2& position, float strength = 8);
	static void Stop(Panel& panel);
	CallList finished;

private:
	void OnFrame() override;
	void OnDeactivated() override { _isMoving = false; }

	Vec2 _goal{ 0 };
	float _strength = 8;
	bool _isMoving = false;
};
