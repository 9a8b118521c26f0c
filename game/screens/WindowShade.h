/// The dimmed screen around a window. A tap on it closes the window as the back key does, unless that could cost the player
/// something: a text that he has typed, or a choice or a result for which the template says so.
#pragma once

#include "engine/scene/Class.h"
#include "engine/scene/Object.h"
#include "engine/widget/UIEvents.h"

class FComponent;

class WindowShade : public Component, public TouchListener
{
	FIELDS(WindowShade, closeBtn, closes)

public:
	void SetCloses(bool isOn) { closes = isOn; }

private:
	void OnFrame() override;
	void OnPress(const UITouch& touch, bool isDown) override;
	void OnClick(const UITouch& touch) override;
	/// Null unless it is the topmost screen and stands still.
	const FComponent* ReadyWindow() const;

	Object* closeBtn = nullptr; // a window without this button stays
	bool closes = true;
	float _readySeconds = 0;
	bool _isMeant = false; // the tap began when the window had been there for a moment
};
