#pragma once

#include "engine/scene/Call.h"
#include "engine/widget/Spring.h"
#include "engine/widget/UIEvents.h"
#include "engine/widget/Widget.h"

/// A toggle, check box or, with a group number, radio button: of one group only one is on. Labels right below it are its
/// words, and take taps for it.
class Toggle : public Component, public TouchListener
{
	FIELDS(Toggle, value, group, canBeNone, mark, unmark, page, knob, travel, changed)

public:
	bool Value() const { return value; }
	/// Refused changes leave everything as it is. Setting from code tells the others, too, unless it is to be silent.
	void Set(bool on, bool silently = false);
	/// Asked before each change; false refuses it.
	std::function<bool(bool on)> mayChange;

	CallList changed;       // gets 1 or 0
	int group = 0;          // 0: on its own
	bool canBeNone = false; // clicking the one that is on switches it off

	Widget* mark = nullptr;   // seen while it is on
	Widget* unmark = nullptr; // seen while it is off
	Object* page = nullptr;   // active while it is on: what a tab opens
	Object* knob = nullptr;   // moves by `travel` when it is switched on
	float travel = 0;

private:
	void OnLoaded() override;
	void OnCreated() override;
	void OnActivated() override;
	void OnFrame() override;
	void OnClick(const UITouch& touch) override;
	void Show(float share);
	void ShowPage();

	bool value = false;
	Spring _shown; // 0 to 1
	float _knobStart = 0;
	bool _hasStart = false;
};
