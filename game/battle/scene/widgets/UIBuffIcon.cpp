/*
 * Picks a buff's picture by the name of its enum value and writes the turns left, which stay
 * hidden for a buff without end.
 */
#include "game/battle/scene/widgets/UIBuffIcon.h"

#include "game/screens/UIAssets.h"
#include "game/screens/Widgets.h"

std::string GetBuffIconTexture(eBuffType type) { return "Icon/BuffDebuff/" + EnumText(type) + ".png"; }

void UIBuffIcon::UpdateSlot(eBuffType type, int turn)
{
	if (kBuffIcon)
		kBuffIcon->SetTexture(LoadTexture(GetBuffIconTexture(type)));
	SetActive(kBuffTurnTx.Get(), turn < kEndlessBuffTurns);
	if (kBuffTurnTx)
		kBuffTurnTx->SetText(std::to_string(turn));
}

void UIBuffIconBoss::UpdateSlot(eBuffType type, int turn)
{
	kBuffIconTex->SetTexture(LoadTexture(GetBuffIconTexture(type)));
	SetActive(kBuffTurnLb, turn < kEndlessBuffTurns);
	kBuffTurnLb->SetText(std::to_string(turn));
	// At 9998 turns the number shows; from 9999 this object takes its place.
	kBuffUnableObj->SetActive(turn >= kEndlessBuffTurns);
}
