/// Icons of buffs and debuffs, and the popup that explains one.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/TextRenderer.h"
#include "game/ui/framework/FComponent.h"
#include "game/ui/framework/FSlot.h"
#include "schema/BattleEnums.h"

#include <span>

std::string GetBuffIconTexture(eBuffType type);

/// In world space, above a unit's HP bar, with the turns that are left. Template: Widget/BuffIcon.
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

/// A buff's icon that explains it when tapped. Template: Widget/Buff, 44 x 44.
class UIBuffUnit : public FUnit
{
	FIELDS(UIBuffUnit, kIconTex)
	OPERATIONS(UIBuffUnit, OnClick_Btn)

public:
	void UpdateSlot(eBuffType type);

private:
	void OnClick_Btn();

	Picture* kIconTex = nullptr;
	eBuffType _buffType{};
};

/// One icon for each buff, as far as there are icons; the rest are hidden.
void ShowBuffs(const std::vector<UIBuffUnit*>& icons, std::span<const eBuffType> buffs);

/// Icon, name and description. Template: Slot/BuffInfoListSlot.
class UIBuffInfoListSlot : public FSlot
{
	FIELDS(UIBuffInfoListSlot, kBuffTexture, kBuffName, kBuffDesc)

public:
	void UpdateSlot(eBuffType type);

private:
	Picture* kBuffTexture = nullptr;
	Label *kBuffName = nullptr, *kBuffDesc = nullptr;
};

class UIBuffInfoPopup : public FComponent
{
	FIELDS(UIBuffInfoPopup, kBuffSlot)

public:
	void SetData(eBuffType type) { _type = type; }
	void Renewal() override { kBuffSlot->UpdateSlot(_type); }

private:
	UIBuffInfoListSlot* kBuffSlot = nullptr;
	eBuffType _type{};
};
