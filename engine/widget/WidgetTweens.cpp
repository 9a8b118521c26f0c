/*
 * Moves values of widgets, panels, pictures and labels from a start to an end. Apply turns a
 * factor, 0 for `from` and 1 for `to`, into a value and hands it to a component found on the same
 * object; without one the value goes nowhere. Curves may overshoot, so the factor can leave that
 * range. SetStartToCurrent reads the present value into `from`, so that a tween can go on from
 * there.
 */
#include "engine/widget/WidgetTweens.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/Panel.h"

/// Between two colours, also beyond them: springy curves overshoot.
static Color Between(const Color& from, const Color& to, float factor)
{
	// From 0.2 to 0.8, a factor of 1.5 gives 1.1, which is cut to 1.
	const auto part = [&](float a, float b) { return Clamp01(a + (b - a) * factor); };
	return { part(from.r, to.r), part(from.g, to.g), part(from.b, to.b), part(from.a, to.a) };
}

float TweenAlpha::Current() const
{
	if (const Widget* widget = Owner().Find<Widget>())
		return widget->Alpha();
	if (const Panel* panel = Owner().Find<Panel>())
		return panel->Alpha();
	const SpriteRenderer* picture = Owner().Find<SpriteRenderer>();
	return picture != nullptr ? picture->color.a : 1;
}

void TweenAlpha::Apply(float factor)
{
	const float value = Clamp01(from + (to - from) * factor);
	if (Widget* widget = Owner().Find<Widget>())
		widget->SetAlpha(value);
	else if (Panel* panel = Owner().Find<Panel>())
		panel->SetAlpha(value);
	else if (SpriteRenderer* picture = Owner().Find<SpriteRenderer>())
		picture->color.a = value;
}

Color TweenColor::Current() const
{
	if (const Widget* widget = Owner().Find<Widget>())
	{
		const Color& color = widget->GetColor();
		// A widget keeps its opacity apart from its colour, so the two are joined here, and
		// SetColor takes them apart again in Apply. With the colour's own alpha, a faded widget
		// would start as if it were opaque.
		return { color.r, color.g, color.b, widget->Alpha() };
	}
	const SpriteRenderer* picture = Owner().Find<SpriteRenderer>();
	return picture != nullptr ? picture->color : Color();
}

void TweenColor::Apply(float factor)
{
	if (Widget* widget = Owner().Find<Widget>())
		widget->SetColor(Between(from, to, factor));
	else if (SpriteRenderer* picture = Owner().Find<SpriteRenderer>())
		picture->color = Between(from, to, factor);
}

void TweenFill::SetStartToCurrent()
{
	if (const ImageWidget* image = Owner().Find<ImageWidget>())
		from = image->FillAmount();
}

void TweenFill::Apply(float factor)
{
	if (ImageWidget* image = Owner().Find<ImageWidget>())
		image->SetFillAmount(from + (to - from) * factor);
}

void TweenGradient::Apply(float factor)
{
	const Color top = Between(fromTop, toTop, factor);
	const Color bottom = Between(fromBottom, toBottom, factor);
	if (ImageWidget* image = Owner().Find<ImageWidget>())
		image->SetGradient(top, bottom);
	else if (Label* label = Owner().Find<Label>())
		label->SetGradient(top, bottom);
}

void TweenSize::SetStartToCurrent()
{
	if (const Widget* widget = Owner().Find<Widget>())
		from = widget->Size();
}

void TweenSize::Apply(float factor)
{
	Widget* widget = Owner().Find<Widget>();
	if (widget == nullptr)
		return;
	// An overshoot can pass below zero: from 100 to 0, a factor of 1.1 gives -10, which SetSize
	// turns into 0.
	const Vec2 now = from + (to - from) * factor;
	widget->SetSize(RoundToInt(now.x), RoundToInt(now.y));
	if (Arrangement* above = updateTable ? Owner().FindAbove<Arrangement>() : nullptr)
		above->RepositionLater();
}

void TweenFontSize::SetTweenFontSize(
	TweenFontSize& tween, eTweenStyle style, int start, int end, float duration, float delay, const Curve& curve)
{
	tween.style = style;
	tween.from = start;
	tween.to = end;
	tween.duration = duration;
	tween.delay = delay;
	// An empty curve leaves the tween the one it has.
	if (!curve.IsEmpty())
		tween.curve = curve;
	tween.ResetToBeginning();
	tween.SetEnabled(true);
}

int TweenFontSize::Value() const
{
	const Label* label = Owner().Find<Label>();
	return label != nullptr ? label->FontSize() : 0;
}

void TweenFontSize::SetValue(int size)
{
	if (Label* label = Owner().Find<Label>())
		label->SetFontSize(size);
}

void TweenFontSize::Apply(float factor)
{
	// The fraction is cut off: from 20 to 30, a factor of 0.99 gives 29.9 and so 29. The full 30
	// needs a factor of 1.
	SetValue(TruncateToInt((1 - factor) * static_cast<float>(from) + factor * static_cast<float>(to)));
	if (!updateTable)
		return;
	if (!_table)
		_table = Owner().FindAbove<Table>();
	// Without a table above, the flag goes off, so later steps do not search again. A table put
	// there afterwards is found only once the flag is set anew.
	updateTable = static_cast<bool>(_table);
	if (_table)
		_table->RepositionLater();
}

TweenAlpha& TweenAlpha::Begin(Object& object, float duration, float to) { return BeginOn<TweenAlpha>(object, duration, to); }

TweenColor& TweenColor::Begin(Object& object, float duration, const Color& to)
{
	return BeginOn<TweenColor>(object, duration, to);
}

TweenFontSize& TweenFontSize::Begin(Object& object, float duration, int size)
{
	return BeginOn<TweenFontSize>(object, duration, size);
}
