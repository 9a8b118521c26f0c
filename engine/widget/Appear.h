#pragma once

#include "engine/widget/Panel.h"
#include "engine/widget/Spring.h"
#include "engine/widget/Widget.h"

/// Fades its widget or panel in whenever it is shown, and lets it grow to its size with a little spring.
class Appear : public Component
{
	FIELDS(Appear, from, after)

public:
	float from = 0.92f; // scale at the start
	float after = 0;    // seconds; rows come one after the other

private:
	void OnActivated() override
	{
		_time = -after;
		_scale = { from };
		_restScale = Owner().LocalScale();
		_isMoving = true;
		Show();
	}
	void OnDeactivated() override
	{
		if (std::exchange(_isMoving, false))
			Finish();
	}
	void OnFrame() override;
	void Show();
	void Finish();

	float _time = 0;
	Spring _scale;
	Vec3 _restScale{ 1 };
	bool _isMoving = false;
};
