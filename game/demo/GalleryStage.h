/// Where the gallery shows its figures: one at a time, turned by the player's finger, from head to toe or face to face.
#pragma once

#include "engine/animation/FigureView.h"
#include "engine/widget/UIEvents.h"
#include "game/tables/UnitRows.h"

#include <string>

class AnimationController;
class DravixUnit;

class GalleryStage : public Component
{
	FIELDS(GalleryStage, kFigure, kEye, sideView)

public:
	/// Spawns the character of the bundle with that name, with its first weapon, effects and sounds.
	void ShowFigure(const std::string& name);
	/// From its start, and again and again: what ends by itself repeats after a short rest.
	void Play(const std::string& state);
	AnimationController* Controller() const { return Figure().Controller(); }
	void SetSpeed(float speed);
	FigureView& Figure() const;
	/// Of the figure on the stage, in metres.
	float Height() const { return _height; }

	void Turn(float degrees) { _turn += degrees; }
	/// 0: all of it, 1: the face.
	void SetZoom(float zoom) { _zoom = Clamp01(zoom); }
	float Zoom() const { return _zoom; }
	/// At once where the player wants it to be, without the glide.
	void Settle();

protected:
	void OnFrame() override;
	void OnLateFrame() override;

private:
	Object* kFigure = nullptr; // the turntable
	Object* kEye = nullptr;
	float sideView = 0; // degrees that the camera stands beside the figure's front

	DravixUnit* Unit() const;

	UnitRow _row; // the gallery opens without the tables
	float _speed = 1;
	std::string _state;
	float _rest = 0; // seconds since the state has ended
	float _height = 1.5f;
	float _wholeSize = 2; // of the picture, so that some air is left around
	float _faceHeight = 1.2f;
	float _faceSize = 0.8f; // with the shoulders
	float _turn = 0;
	float _zoom = 0;
	float _shownTurn = 0;
	float _shownZoom = 0;
};

/// A finger that moves here turns the figure, and the wheel brings it closer.
class GalleryHandle : public Component, public TouchListener
{
	COMPONENT(GalleryHandle)

	bool WantsDrag(const UITouch& /*touch*/) override { return true; }
	void OnDrag(const UITouch& touch) override;
	bool OnWheel(const Vec2& notches) override;
};
