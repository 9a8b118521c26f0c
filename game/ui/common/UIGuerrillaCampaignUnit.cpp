/*
 * Chooses the one badge to show for a set of account options. SetUnit walks through the bits of
 * the set, asks IsCheckOpenType about each and stops at the first that is running; the result
 * decides both the sprite and whether the unit is visible.
 */
#include "game/ui/common/UIGuerrillaCampaignUnit.h"

#include "game/rules/AccountOptions.h"
#include "game/state/GameInfo.h"

using enum eAccountOptionType;

int UIGuerrillaCampaignUnit::IsCheckOpenType(int type, int condi)
{
	const GameInfo& info = GameInfo::Instance();
	const auto option = static_cast<eAccountOptionType>(type);
	// The value for the condition and the value for condition 0 are added, so an option set for
	// condition 0 counts for every specific condition as well. With -1 the first call stands
	// alone.
	float value = GetAccountOptionValue_Guerrilla(info, option, condi);
	if (condi != -1)
		value += GetAccountOptionValue_Guerrilla(info, option, 0);
	return value > 0 ? type : 0;
}

void UIGuerrillaCampaignUnit::SetUnit(int type, int condi)
{
	int found = 0;
	// The lowest bit that runs wins: for 6, bit 2 is asked first, and 4 only if 2 gives 0. `bit >
	// 0` ends the loop once the shift reaches the sign bit; a type of 0 or less asks nothing and
	// hides the unit.
	for (int bit = 1; bit > 0 && bit <= type && !found; bit <<= 1)
		if (type & bit)
			found = IsCheckOpenType(bit, condi);
	SetGuerrillaCampaignSpriteName(found);
	SetActive(found != 0);
}

void UIGuerrillaCampaignUnit::SetStageUnit(int condi)
{
	SetUnit(static_cast<int>(AOUp_Stage_UnitExp) | static_cast<int>(AOUp_Stage_Gold) | static_cast<int>(AOUp_Stage_RewardValue) |
			static_cast<int>(AODn_Stage_APCost),
		condi);
}

void UIGuerrillaCampaignUnit::SetGuerrillaCampaignSpriteName(int type)
{
	const auto spriteOf = [](eAccountOptionType option) {
		switch (option)
		{
		case AOUp_Stage_UnitExp:
			return "GC_ExpUP";
		case AOUp_Stage_Gold:
			return "GC_GoldUP";
		case AOUp_Stage_RewardValue:
			return "GC_RewardValue";
		case AODn_Equip_UnEquipPrice:
			return "GC_UnequipCost";
		case AODn_Equip_LvUpCost:
			return "GC_UpgradeCost";
		// Also reached with 0, when nothing runs; SetUnit hides the badge right after.
		default:
			return "GC_EnergyCost";
		}
	};
	kCampaignSpr->SetSprite(spriteOf(static_cast<eAccountOptionType>(type)));
}
