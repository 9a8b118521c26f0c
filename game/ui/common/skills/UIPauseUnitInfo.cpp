/*
 * Copies a fighter's state into the panel at the time of the call; later changes in battle show
 * only after another UpdateSlot. The index is kept so that a tap can tell the callback which panel
 * it was.
 */
#include "game/ui/common/skills/UIPauseUnitInfo.h"

#include "engine/widget/UIKit.h"
#include "game/base/Formats.h"
#include "game/battle/model/Fighter.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/MaskTextureData.h"
#include "game/ui/slots/HoldableSlot.h"

void UIPauseUnitInfo::UpdateSlot(int index, const Fighter& unit, int selIdx, OnClickPauseUnitInfo callback)
{
	_index = index;
	_callback = std::move(callback);
	kUnitTypeSpr->SetSprite(unit.IsPlayer() ? "frm_TurnAlly" : "frm_TurnEnemy");
	const auto& buffs = unit.BuffMgr.BuffList();
	FillRows(kBuffIconList, buffs.size(),
		[&](UIBuffIconBoss& icon, size_t i) { icon.UpdateSlot(buffs[i].buffType, buffs[i].buffTurn); });
	// Bosses have their own table, for the name here and the portrait below.
	ShowText(kUnitNameLabel, Text(unit.IsBoss ? unit.BossTableData->Name : unit.UnitTableData->Name));
	// Never below 0: -30 of 200 shows as 0 with an empty gauge.
	const int hp = std::max(unit.GetHP(), 0);
	// 50 of 200 fill a quarter; a maximum of 0 is divided as 1.
	kHpGauge->SetFillAmount(static_cast<float>(hp) / static_cast<float>(std::max(unit.GetMaxHp(), 1)));
	kHpGauge->SetColor(GetWorld().Get<UIKit>().ThemeColor(unit.IsPlayer() ? "good" : "bad"));
	kHpLabel->SetText(ToCount(hp) + " / " + ToCount(unit.GetMaxHp()));
	kSelRoot->SetActive(selIdx == index);
	ShowMasked(*kUnitIconTex, unit.IsBoss ? GetBossIconTexture(unit.BossTableData) : GetUnitIconTexture(unit.UnitTableData),
		"Mask_Pause_Dia");
}

void UIPauseUnitInfo::OnClick_Slot() { Notify(_callback, _index); }
