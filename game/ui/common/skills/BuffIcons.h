/// Icons of buffs and debuffs, and the popup that explains one.
#pragma once

#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/screens/FComponent.h"
#include "game/screens/FSlot.h"
#include "schema/BattleEnums.h"

#include <span>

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
