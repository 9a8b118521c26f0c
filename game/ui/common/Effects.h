/// Small components that templates put on effects and name plates.
#pragma once

#include "engine/scene/Tween.h"
#include "engine/widget/Label.h"

#include <string>

/// Switches its object off after some seconds of game time, each time that it appears.
class UIEffectActive : public Component
{
	FIELDS(UIEffectActive, effectObject, Duration)
	OPERATIONS(UIEffectActive, SetEffectActive)

public:
	/// Shows the effect from its start.
	void SetEffectActive();

private:
	void OnActivated() override { StartRoutine(Hide()); }
	Task Hide();

	Optional<Object> effectObject;
	float Duration = 0;
};

/// Destroys its object some seconds after it has appeared.
class UIObjectDestroy : public Component
{
	FIELDS(UIObjectDestroy, duration)

private:
	void OnActivated() override { StartRoutine(Destroy()); }
	Task Destroy();

	float duration = 0;
};

/// Name of a boss, with its title above.
class UIBossName : public Component
{
	FIELDS(UIBossName, LbMidName, LbName)

public:
	void Show(const std::string& midName, const std::string& name);
	void Hide() { Owner().SetActive(false); }

private:
	Label* LbMidName = nullptr;
	Label* LbName = nullptr;
};
