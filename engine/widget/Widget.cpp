/*
 * Keeps a widget's place, looks and opacity, and tells its panel what is out of date. A setter
 * that finds a new value only raises flags: the widget's own `_isOld`, and on the panel separate
 * ones for content, drawing order and opacity. Activation and movement both lead to UpdatePose,
 * where the widget gets its panel and its pose. Opacity lives in `alpha`, apart from the colour,
 * whose own alpha SetColor and OnLoaded hold at 1.
 */
#include "engine/widget/Widget.h"

#include "engine/widget/Panel.h"
#include "engine/widget/Pose.h"
#include "engine/widget/UIKit.h"

Vec2 PlaceOf(ePivot pivot)
{
	// Counts on the order of ePivot, three to a row from the top left. Right is 5: 5 % 3 = 2 gives
	// x = 1, and 5 / 3 = 1 gives y = 0.5.
	const int index = static_cast<int>(pivot);
	return { static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2 };
}

UIKit& Widget::Kit() const { return GetWorld().Get<UIKit>(); }

void Widget::SetSize(int width, int height)
{
	const Vec2 next(std::max(width, 0), std::max(height, 0));
	if (size == next)
		return;
	size = next;
	MarkChanged();
}

void Widget::SetPivot(ePivot newPivot)
{
	if (pivot == newPivot)
		return;
	pivot = newPivot;
	MarkChanged();
}

Rect Widget::LocalRect() const
{
	const Vec2 now = Size();
	const Vec2 place = PlaceOf(pivot);
	return { -now.x * place.x, -now.y * place.y, now.x, now.y };
}

void Widget::SetDepth(int newDepth)
{
	if (depth == newDepth)
		return;
	depth = newDepth;
	if (_panel != nullptr)
		_panel->_orderIsOld = true;
}

void Widget::SetColor(const Color& newColor)
{
	SetAlpha(newColor.a);
	const Color opaque{ newColor.r, newColor.g, newColor.b, 1 };
	if (color == opaque)
		return;
	color = opaque;
	MarkChanged();
}

void Widget::SetAlpha(float newAlpha)
{
	if (alpha == newAlpha)
		return;
	alpha = newAlpha;
	MarkAlphaChanged();
}

void Widget::SetGrey(bool isGrey)
{
	if (grey == isGrey)
		return;
	grey = isGrey;
	MarkChanged();
}

void Widget::SetTint(const Color& tint)
{
	if (_tint == tint)
		return;
	const bool fades = _tint.a != tint.a;
	_tint = tint;
	fades ? MarkAlphaChanged() : MarkChanged();
}

float Widget::FinalAlpha() const
{
	float final = alpha * _tint.a;
	// Stops at the nearest object with a panel, whose FinalAlpha covers the rest. An alpha of 0.5
	// below a widget with 0.5, in a panel with 0.8, gives 0.2.
	const Object* object = &Owner();
	for (; object != nullptr && Kit().PanelOn(*object) == nullptr; object = object->Parent())
		if (const Widget* above = object->Find<Widget>(); above != nullptr && above != this)
			final *= above->alpha * above->_tint.a;
	return object != nullptr ? final * Kit().PanelOn(*object)->FinalAlpha() : final;
}

void Widget::MarkChanged()
{
	_isOld = true;
	if (_panel != nullptr)
		_panel->_isOld = true;
}

void Widget::NewVersion()
{
	static std::uint32_t last = 0;
	_version = ++last;
}

void Widget::MarkAlphaChanged()
{
	MarkChanged();
	if (_panel != nullptr)
		_panel->_alphaIsOld = true;
}

void Widget::OnLoaded()
{
	size = glm::round(size);
	// A loaded colour may bring an alpha of its own. It is folded into `alpha` and then set to 1,
	// so that it counts once: 0.5 in both becomes 0.25 and 1.
	alpha *= color.a;
	color.a = 1;
	MarkAlphaChanged();
	if (_panel != nullptr)
		_panel->_orderIsOld = true;
}

void Widget::OnFieldsAnimated()
{
	size = glm::round(size);
	MarkAlphaChanged();
	if (_panel != nullptr)
		_panel->_orderIsOld = true;
}

void Widget::OnCloned(const Component& /*original*/) { MarkChanged(); }

void Widget::OnActivated()
{
	_isMoving = false;
	_queue = kNoQueue;
	_isOld = true;
	Kit().PanelFor(Owner());
	UpdatePose();
}

void Widget::OnDeactivated()
{
	if (_panel != nullptr)
		_panel->_orderIsOld = true;
	_panel = nullptr;
	_queue = kNoQueue;
}

void Widget::OnMoved()
{
	const Mat4 before = _pose;
	UpdatePose();
	// What nobody has seen yet appears at rest.
	if (before == _pose || _queue == kNoQueue || IsBarrier())
		return;
	_isMoving = true;
	_movedInFrame = GetWorld().FrameCount();
}

void Widget::UpdatePose()
{
	const UIKit& kit = Kit();
	Mat4 pose(1);
	const Object* object = &Owner();
	while (object != nullptr && kit.PanelOn(*object) == nullptr)
	{
		// The pose of the panel's own object is left out, so moving a panel as a whole leaves this
		// pose as it was.
		pose = LocalPose(*object) * pose;
		object = object->Parent();
	}
	Panel* panel = object != nullptr ? kit.PanelOn(*object) : nullptr;
	if (panel != _panel)
	{
		// One panel loses the widget and the other gains it, so the order of both is out of date.
		for (Panel* changed : { panel, _panel })
			if (changed != nullptr)
				changed->_orderIsOld = true;
		_panel = panel;
	}
	if (pose == _pose)
		return;
	_pose = pose;
	if (IsBarrier())
		return; // a swinging sword must not have the whole panel put together anew
	// The geometry is in the widget's own space and stays valid, so `_isOld` is not set. Only what
	// the panel made of it at the former pose has to be replaced.
	NewVersion();
	if (_panel != nullptr)
		_panel->_isOld = true;
}

Bounds Widget::BoundsIn(const Object& relativeTo) const
{
	const Mat4 pose = PoseIn(Owner(), relativeTo);
	const Rect rect = LocalRect();
	Bounds bounds;
	for (const Vec2& corner :
		{ Vec2(rect.x, rect.y), Vec2(rect.Right(), rect.y), Vec2(rect.x, rect.Top()), Vec2(rect.Right(), rect.Top()) })
		bounds.Add(Vec3(pose * Vec4(corner, 0, 1)));
	return bounds;
}

Bounds Widget::BoundsOf(const Object& tree, const Object& relativeTo, bool withInactive)
{
	Bounds bounds;
	tree.Visit([&](const Object& object) {
		if (!withInactive && !object.IsActive())
			return false;
		if (const Widget* widget = object.Find<Widget>(); widget != nullptr && (withInactive || widget->IsActive()))
			bounds.Add(widget->BoundsIn(relativeTo));
		return true;
	});
	return bounds;
}
