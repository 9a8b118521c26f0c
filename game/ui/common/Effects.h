/// Small components that templates put on effects and name plates.
#pragma once

#include "engine/scene/Tween.h"
#include "engine/widget/Image.h"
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

/// One bubble of the gauge of skill points: it fills, and shines when a skill can be used.
class UIPlayerSpBubble : public Component
{
	FIELDS(UIPlayerSpBubble, sprNormal, psOn, psPossibleSkill)

public:
	void Init() { Off(); }
	void Off();
	/// With `checkFillAmount` a full one stays as it is.
	void Fill(float amount, bool checkFillAmount);
	/// Full. `full` says that the whole gauge is: then nothing shines any more.
	void On(bool possibleSkill, bool full);
	void FullSp();
	bool OnPossibleSkill() const { return _onPossibleSkill; }

private:
	Task Flash();

	ImageWidget* sprNormal = nullptr;
	Object* psOn = nullptr;            // once, when it has filled
	Object* psPossibleSkill = nullptr; // for as long as a skill can be used
	bool _on = false;
	bool _onPossibleSkill = false;
	TaskSlot _flash;
};
