#include "game/ui/common/rewards/UIRewardUnitExpPopup.h"

#include "game/rules/ByIndex.h"
#include "game/rules/Levels.h"
#include "game/ui/common/widgets/Fill.h"

void UIBattleResultUnitSlot::UpdateSlot(int index, const ExpData& gain, bool isShowLevelUp)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRef unit = info.GetUnitData(gain.UID);
	SetActive(unit != nullptr);
	if (!unit)
		return;
	const LevelUpTbLRow* level =
		GetLevelUpTblParam(info, ValueAt(info.GameConfig.UnitLevelUpIDByGrade, unit->Grade), gain.AfterLv);
	if (unit->Level >= ValueAt(info.GameConfig.UnitMaxLevelByGrade, unit->Grade) || !level || level->ReqExp <= 0 ||
		level->AccumExp < 0)
		kExpGaugeUnit->InitGaugeUnit(1, Text("XP_Limit"));
	else
		kExpGaugeUnit->InitGaugeUnit(static_cast<float>(GetCurrentUnitEXP(info, *unit)) / static_cast<float>(level->ReqExp),
			Format("+{0}", gain.AfterExp - gain.BeforeExp));
	kCharListSlot->UpdateSlot_TID(index, unit->TableID, unit->Level, unit->Grade, unit->Evolution);
	kLevelUpOb->SetActive(isShowLevelUp && gain.BeforeLv != gain.AfterLv);
}

void UIRewardUnitExpPopup::SetData(std::string_view titleKey, std::function<void()> callBack)
{
	kTitleLabel->SetKey(titleKey);
	_expList = GameInfo::Instance().ExpList;
	SetCallBack([callBack = std::move(callBack)] {
		GameInfo::Instance().ExpList.clear();
		Notify(callBack);
	});
}

void UIRewardUnitExpPopup::Renewal()
{
	GrowRows(kUnitSlot, _expList.size(),
		[this](UIBattleResultUnitSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i), _expList[i], true); });
	ArrangeRows();
}
