/// Small rows for screens that show one character: its animations, colours and expressions.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "game/ui/lobby/edit/EditSlots.h"

struct CharViewModeRow;

class UIUnitViewAnimationSlot : public UIChoiceSlot
{
	FIELDS(UIUnitViewAnimationSlot, kTitleLabel)

public:
	void SetSlot(const CharViewModeRow& data, std::function<void(const CharViewModeRow&)> chosen);

private:
	Label* kTitleLabel = nullptr;
};

class UIColorListSlot : public UIChoiceSlot
{
	FIELDS(UIColorListSlot, kColorSpr, kSelObj)

public:
	void UpdateSlot(const Color& color, bool isSelect, std::function<void()> chosen);

private:
	Sprite* kColorSpr = nullptr;
	Object* kSelObj = nullptr;
};

/// Its owner fills it. A FLocalizeSprite on the emotion's sprite gives that the atlas of the player's language.
class UICharViewerListSlot : public FSlot
{
public:
	FIELDS(UICharViewerListSlot, kEmotionSpr, kLockSpr, kNameLabel)

	Sprite* kEmotionSpr = nullptr;
	Object* kLockSpr = nullptr;
	Label* kNameLabel = nullptr;
};

class UISelectAnimationUnit : public FUnit
{
	FIELDS(UISelectAnimationUnit, kAnimation, kSelectSpr, kDiaSpr, kPressSpr)

public:
	ClipPlayer& GetAnimation() const { return *kAnimation; }

protected:
	void OnActivated() override;

private:
	ClipPlayer* kAnimation = nullptr;
	Object* kSelectSpr = nullptr;
	Object* kDiaSpr = nullptr;
	Object* kPressSpr = nullptr;
};
