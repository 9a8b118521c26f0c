/// The living picture behind the title: a place of the academy in evening light, with pupils who stand about.
#pragma once

#include "engine/animation/Figure.h"
#include "engine/task/Task.h"
#include "game/core/Scenery.h"

#include <string>
#include <vector>

/// Somebody or something that stands here. It comes from the files of the game, because nothing has been downloaded yet.
class TitleFigure : public Component
{
	FIELDS(TitleFigure, model, clip, startsAt, isPlace)

public:
	void Build();

private:
	std::string model;    // path without ending
	std::string clip;     // that it plays again and again; none for places
	float startsAt = 0;   // share of the clip, so that nobody moves in step
	bool isPlace = false; // and lit by the sunset
	std::shared_ptr<Figure> _figure;
};

class TitleStage : public Scenery
{
	FIELDS(TitleStage, kFigures, kCamera, kCurtain)

protected:
	void OnCreated() override { ShowSky(); }
	void OnSceneStart() override { StartTask(Build()); }
	void OnTeardown() override { RestoreSky(); }

private:
	/// One after the other, and only when the logo is to be seen: that is there at once.
	Task Build();

	std::vector<TitleFigure*> kFigures;
	Object* kCamera = nullptr;  // off while the curtain hides everything: drawing takes time that the start needs
	Object* kCurtain = nullptr; // goes up once everybody is there
};

/// Moves its object gently to and fro, and keeps looking at one point. Where a CPU draws, it stands still.
class Sway : public Component
{
	FIELDS(Sway, distance, seconds, target)

	void OnActivated() override { _start = Owner().LocalPosition(); }
	void OnLateFrame() override;

	Vec3 distance{ 0.5f, 0.1f, 0 };
	float seconds = 20; // there and back
	Vec3 target{ 0 };
	Vec3 _start{ 0 };
	float _time = 0;
};
