/// A buff's icon with the turns that are left, on HP bars and on the pause screen.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "engine/widget/TextRenderer.h"
#include "schema/BattleEnums.h"

/// A buff with this many turns never ends.
inline constexpr int kEndlessBuffTurns = 9999;

std::string GetBuffIconTexture(eBuffType type);

/// In world space. Template: Widget/BuffIcon.
class UIBuffIcon : public Component
{
	FIELDS(UIBuffIcon, kBuffIcon, kBuffTurnTx)

public:
	virtual void UpdateSlot(eBuffType type, int turn);

private:
	Optional<SpriteRenderer> kBuffIcon; // the screen-space variant has neither
	Optional<TextRenderer> kBuffTurnTx;
};

/// The same in screen space. Template: Widget/BuffIconBoss, 32 x 32.
class UIBuffIconBoss : public UIBuffIcon
{
	FIELDS(UIBuffIconBoss, kBuffIconTex, kBuffTurnLb, kBuffUnableObj)

public:
	void UpdateSlot(eBuffType type, int turn) override;

private:
	Picture* kBuffIconTex = nullptr;
	Label* kBuffTurnLb = nullptr;
	Object* kBuffUnableObj = nullptr; // for a buff without end
};
