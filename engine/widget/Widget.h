#pragma once

#include "engine/render/Bounds.h"
#include "engine/scene/Class.h"
#include "engine/scene/Object.h"
#include "engine/widget/Geometry.h"

class Panel;
class UIKit;

/// Nine points of a rectangle. On a widget: which of them stands at the object's position.
enum class ePivot
{
	TopLeft,
	Top,
	TopRight,
	Left,
	Center,
	Right,
	BottomLeft,
	Bottom,
	BottomRight,
};
ENUM_NAMES(ePivot, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// (0, 0) for the bottom left to (1, 1) for the top right.
Vec2 PlaceOf(ePivot pivot);

/// Base of everything visible on a screen: a rectangle in a panel, with a depth, a colour and an opacity that those below
/// it share. Its geometry is rebuilt only after a change.
class Widget : public Component
{
public:
	FIELDS(Widget, size, pivot, depth, color, alpha, grey, touchable, touchMargin)

	// Size, always whole

	int Width() const { return static_cast<int>(Size().x); }
	int Height() const { return static_cast<int>(Size().y); }
	/// As it is now, also right after a change.
	virtual Vec2 Size() const { return size; }
	void SetWidth(int width) { SetSize(width, static_cast<int>(size.y)); }
	void SetHeight(int height) { SetSize(static_cast<int>(size.x), height); }
	void SetSize(int width, int height);
	ePivot Pivot() const { return pivot; }
	void SetPivot(ePivot newPivot);
	/// In its object's own space.
	Rect LocalRect() const;

	// Looks

	int Depth() const { return depth; }
	void SetDepth(int newDepth);
	const Color& GetColor() const { return color; }
	/// Its alpha becomes the widget's.
	void SetColor(const Color& newColor);
	float Alpha() const { return alpha; }
	void SetAlpha(float newAlpha);
	/// With that of the widgets and panels above.
	float FinalAlpha() const;
	/// Without colour, like everything that is switched off.
	void SetGrey(bool isGrey);
	/// Multiplied with everything for a passing state: hovered, pressed, switched off. Its alpha reaches those below, too.
	const Color& Tint() const { return _tint; }
	void SetTint(const Color& tint);
	/// Clips fade by `alpha`; the opacity of their colours is left alone.
	void OnFieldsAnimated() override;
	/// Marks it as dirty, for a change that it cannot know itself.
	void MarkChanged();

	// Touches

	/// Takes part in hit tests: it can be clicked, and covers what lies below it.
	bool IsTouchable() const { return touchable; }
	void SetTouchable(bool isTouchable) { touchable = isTouchable; }
	/// How far around it a hit test still finds it: fingers are wide.
	float TouchMargin() const { return touchMargin; }
	void SetTouchMargin(float margin) { touchMargin = margin; }

	// Its place on the screen

	/// Null while it is inactive.
	Panel* GetPanel() const { return _panel; }
	/// Render queue of the draw call that shows it; 3000 without one. 3D renderers with that number come right after it.
	int DrawQueue() const { return _queue; }
	bool IsVisible() const { return _panel != nullptr && _queue != kNoQueue; }
	static constexpr int kNoQueue = 3000;

	/// Around all widgets on an object and below it, in the space of any other object.
	static Bounds BoundsOf(const Object& tree, const Object& relativeTo, bool withInactive = false);
	Bounds BoundsIn(const Object& relativeTo) const;

protected:
	/// Says what it looks like, in its own space. The geometry is empty at the start; `tint` is its colour with its alpha.
	virtual void Fill(WidgetGeometry& geometry, const Color& tint) = 0;
	/// Only takes up a place in the drawing order: nothing behind it may be drawn together with anything before it.
	virtual bool IsBarrier() const { return false; }
	/// Once a frame for barriers, when DrawQueue() is known.
	virtual void OnDrawn() {}
	/// Pixels for one unit of this widget, for those that paint sharp glyphs.
	float PixelScale() const { return _pixelScale; }
	virtual bool NeedsPixelScale() const { return false; }
	UIKit& Kit() const;

	void OnLoaded() override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnMoved() override;
	void OnCloned(const Component& original) override;

	Vec2 size{ 100, 100 };
	ePivot pivot = ePivot::Center;
	int depth = 0;
	Color color;
	float alpha = 1;
	bool grey = false;
	bool touchable = false;
	float touchMargin = 0;

private:
	friend class Panel;

	void UpdatePose();
	void MarkAlphaChanged();
	void NewVersion();

	WidgetGeometry _geometry;
	Color _tint;
	Mat4 _pose{ 1 };
	Panel* _panel = nullptr;
	float _pixelScale = 1;
	float _sharedAlpha = 1; // of the widgets above, up to the panel
	int _queue = kNoQueue;
	std::uint32_t _version = 0; // of what the panel's draw calls hold of it; never given twice, not even to another widget
	bool _isOld = true;         // dirty: must be filled again
	bool _isMoving = false;     // glyphs stand on whole pixels only at rest: else they would tremble
	std::uint64_t _movedInFrame = 0;
};
