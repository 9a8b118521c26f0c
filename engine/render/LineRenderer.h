#pragma once

#include "engine/core/Curve.h"
#include "engine/render/Drawable.h"

/// A line through points, drawn as a billboard ribbon.
class LineRenderer : public Drawable
{
public:
	FIELDS(LineRenderer, points, startWidth, endWidth, startColor, endColor, inWorld, isClosed)

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;

	std::vector<Vec3> points;
	float startWidth = 0.1f;
	float endWidth = 0.1f;
	Color startColor;
	Color endColor;
	bool inWorld = true; // else the points move with the object
	bool isClosed = false;

protected:
	MaterialPtr MakeMaterial() const override;
};

/// A trail: leaves a ribbon behind while its object moves: sword strokes and shooting stars.
class TrailRenderer : public Drawable
{
public:
	FIELDS(TrailRenderer, seconds, startWidth, endWidth, startColor, endColor, shortestStep, isEmitting)

	Bounds WorldBounds() const override;
	void Draw(DrawList& list) override;
	void Clear() { _marks.clear(); }

	float seconds = 0.5f;
	float startWidth = 0.2f;
	float endWidth = 0;
	Color startColor;
	Color endColor{ 1, 1, 1, 0 };
	float shortestStep = 0.05f;
	bool isEmitting = true;

protected:
	void OnActivated() override;
	void OnLateFrame() override;
	MaterialPtr MakeMaterial() const override;

private:
	struct Mark
	{
		Vec3 position;
		float age;
	};
	std::vector<Mark> _marks; // the newest first
};
