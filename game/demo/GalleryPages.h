/// The pages of the gallery scene: every figure in every state, the effects, and a short timeline.
#pragma once

#include "engine/animation/TimelinePlayer.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Slider.h"
#include "engine/widget/Toggle.h"
#include "game/demo/GalleryStage.h"

#include <functional>
#include <string>
#include <vector>

/// Names to choose one from.
class GalleryChoice : public Component
{
	FIELDS(GalleryChoice, kGrid, kRow)

public:
	/// Keeps the choice if its name is among them, else takes the first.
	void Fill(const std::vector<std::string>& names);
	const std::string& Chosen() const { return _chosen; }
	std::function<void(const std::string& name)> onChosen;

private:
	void OnSceneStart() override { ToStart(); } // only now the rows have their places
	void ToStart() const;
	void Add(const std::string& name);

	Grid* kGrid = nullptr;
	Toggle* kRow = nullptr; // what all others are copies of
	std::string _chosen;
};

/// The widgets cover all of the screen, the tabs included: this leads back.
class GalleryScreen : public Component
{
	FIELDS(GalleryScreen, kFiguresTab)
	OPERATIONS(GalleryScreen, OnClick_Back)

	void OnClick_Back() { kFiguresTab->Set(true); }
	Toggle* kFiguresTab = nullptr;
};

class GalleryFigures : public Component
{
	FIELDS(GalleryFigures, kFigures, kStates, kZoom, kSlow, models)
	OPERATIONS(GalleryFigures, OnChange_Zoom, OnChange_Slow)

public:
	/// "101_akane" is shown as "Akane".
	std::vector<std::string> models;

private:
	void OnActivated() override;
	void OnFrame() override;
	void ShowFigure(const std::string& name);
	void OnChange_Zoom(float zoom);
	void OnChange_Slow(bool slow);
	GalleryStage& Stage() const;

	GalleryChoice* kFigures = nullptr;
	GalleryChoice* kStates = nullptr;
	Slider* kZoom = nullptr;
	Toggle* kSlow = nullptr;
};

/// Where an effect stands on a figure.
enum class eGalleryPlace
{
	Ground,
	Front, // on the ground before it
	Body,
	Head,
};
ENUM_NAMES(eGalleryPlace, Ground, Front, Body, Head)

struct GalleryEffect
{
	FIELDS(GalleryEffect, name, place, state)

	std::string name; // of "Effect/Common/NAME"
	eGalleryPlace place = eGalleryPlace::Body;
	std::string state; // that the figure plays with it
};

class GalleryEffects : public Component
{
	FIELDS(GalleryEffects, kEffects, effects)

public:
	std::vector<GalleryEffect> effects;

private:
	void OnActivated() override;
	void OnLateFrame() override;
	void OnDeactivated() override;
	Task Repeat(GalleryEffect effect);
	Vec3 PlaceOnFigure() const;

	GalleryChoice* kEffects = nullptr;
	Ref<Object> _shown;
	eGalleryPlace _place = eGalleryPlace::Body;
	TaskSlot _repeat;
};

/// Plays the timeline on the stage of its own, with the figures and captions that the timeline names.
class GalleryTimeline : public Component
{
	FIELDS(GalleryTimeline, kTime, kPlaySpr)
	OPERATIONS(GalleryTimeline, OnClick_Play, OnChange_Time)

private:
	void OnActivated() override;
	void OnDeactivated() override;
	void OnFrame() override;
	void OnClick_Play();
	void OnChange_Time(float share);
	TimelinePlayer& Player() const;
	void Bind() const;
	bool IsRunning() const;

	Slider* kTime = nullptr;
	Sprite* kPlaySpr = nullptr;
};
