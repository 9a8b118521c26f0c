/*
 * Lists the relations available to the plan's deck and passes the members of the chosen one to the
 * callback from SetData. ShowList rebuilds _relationDataList, and the rows read it by index.
 * SetData has to come before ShowList, which dereferences _plan.
 */
#include "game/ui/team/LinkSkillPopup.h"

#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"

void UIUnitLinkSkillListSlot::SetSlot(const RelationChoice& relation, bool isEnableSelect, std::function<void()> callback)
{
	_autoSelectCallback = std::move(callback);
	kSkillSlot->UpdateSlot_SkillID(relation.skillID);
	// FillRows below sets marks only for the current members, so a relation of two shown after one
	// of three would otherwise keep the third mark.
	for (Object* mark : kNotHeldObjArr)
		mark->SetActive(false);
	FillRows(kCharListSlotArr, relation.unitList.size(), [&](UICharListSlot& slot, size_t i) {
		slot.UpdateSlot_UnitData(static_cast<int>(i), relation.unitList[i]);
		slot.SetCallBack([unit = relation.unitList[i]](UICharListSlot&) {
			FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Unit(unit); });
		});
		slot.SetBan(relation.unitActiveTypeList[i] == eRelationActiveType::DeActive);
		kNotHeldObjArr[i]->SetActive(relation.unitActiveTypeList[i] == eRelationActiveType::NotHeld);
	});
	::SetActive(kAutoSetBtn, relation.IsUsable());
	kAutoSetBtn->SetEnabled(isEnableSelect);
	kLockObj->SetActive(!relation.IsUsable());
}

void UIUnitLinkSkillSelectPopup::OnAwake()
{
	kRelationFList->Connect([this] { return _relationDataList.size(); },
		[this](UIUnitLinkSkillListSlot& row, int index) {
			const RelationChoice& relation = _relationDataList[static_cast<size_t>(index)];
			// The members are copied into the callback, since ShowList may replace the list before
			// the tap. Whether the button is enabled depends on the plan, so the rows are redrawn
			// after the callback has run.
			row.SetSlot(
				relation, CheckEnableSelectBtn(GameInfo::Instance(), *_plan, relation), [this, members = relation.unitList] {
					Notify(_setRelationCallback, members);
					RefreshScrollNotMove();
				});
		});
}

void UIUnitLinkSkillSelectPopup::SetData(PlanRef plan, std::function<void(const std::vector<UnitRef>&)> setRelationCallback)
{
	_plan = std::move(plan);
	_setRelationCallback = std::move(setRelationCallback);
}

void UIUnitLinkSkillSelectPopup::ShowList(bool isCanUse)
{
	_isCanUse = isCanUse;
	_relationDataList = ListRelationChoices(GameInfo::Instance(), *_plan);
	if (isCanUse)
		std::erase_if(_relationDataList, [](const RelationChoice& relation) { return !relation.IsUsable(); });
	kCheckSpr->SetActive(isCanUse);
	kEmpty->SetActive(_relationDataList.empty());
	kRelationFList->RefreshAllItem();
}
