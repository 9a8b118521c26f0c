#pragma once

#include "engine/scene/Tween.h"
#include "engine/widget/Widget.h"

class ImageWidget;
class Label;
class Table;

/// Opacity of a widget, else of a panel, else of a picture in the world.
class TweenAlpha : public Tween
{
	FIELDS(TweenAlpha, from, to)

public:
	float from = 1;
	float to = 1;

	static TweenAlpha& Begin(Object& object, float duration, float to);
	void SetStartToCurrent() override { from = Current(); }

private:
	float Current() const;
	void Apply(float factor) override;
};

/// Of a widget, else of a picture in the world.
class TweenColor : public Tween
{
	FIELDS(TweenColor, from, to)

public:
	Color from;
	Color to;

	static TweenColor& Begin(Object& object, float duration, const Color& to);
	void SetStartToCurrent() override { from = Current(); }

private:
	Color Current() const;
	void Apply(float factor) override;
};

/// Fill amount of an image.
class TweenFill : public Tween
{
	FIELDS(TweenFill, from, to)

public:
	float from = 0;
	float to = 1;

	void SetStartToCurrent() override;

private:
	void Apply(float factor) override;
};

/// The two colours of an image's or a label's gradient.
class TweenGradient : public Tween
{
	FIELDS(TweenGradient, fromTop, fromBottom, toTop, toBottom)

public:
	Color fromTop;
	Color fromBottom;
	Color toTop;
	Color toBottom;

private:
	void Apply(float factor) override;
};

/// Width and height of a widget.
class TweenSize : public Tween
{
	FIELDS(TweenSize, from, to, updateTable)

public:
	Vec2 from{ 100 };
	Vec2 to{ 100 };
	bool updateTable = false; // the arrangement above makes room

	void SetStartToCurrent() override;

private:
	void Apply(float factor) override;
};

class TweenFontSize : public Tween
{
	FIELDS(TweenFontSize, from, to, updateTable)

public:
	int from = 20;
	int to = 20;
	bool updateTable = false; // the table above makes room

	/// From the label's present size; without a duration it has the new one at once.
	static TweenFontSize& Begin(Object& object, float duration, int size);
	static void SetTweenFontSize(
		TweenFontSize& tween, eTweenStyle style, int start, int end, float duration, float delay, const Curve& curve);
	void SetStartToCurrent() override { from = Value(); }
	void SetCurrentValueToStart() { SetValue(from); }
	void SetCurrentValueToEnd() { SetValue(to); }
	int Value() const;
	void SetValue(int size);

private:
	void Apply(float factor) override;
	Ref<Table> _table;
};
