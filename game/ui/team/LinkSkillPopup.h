/// Lists the relations, and hands the members of one to the deck picker. It leaves the team's slots uncovered, so the deck may
/// change while it is open.
#pragma once

#include "game/rules/DeckEditing.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UISkillSlot.h"

class UIUnitLinkSkillListSlot : public FSlot
{
	FIELDS(UIUnitLinkSkillListSlot, kSkillSlot, kCharListSlotArr, kNotHeldObjArr, kLockObj, kAutoSetBtn)
	OPERATIONS(UIUnitLinkSkillListSlot, OnClick_AutoBtn)

public:
	void SetSlot(const RelationChoice& relation, bool isEnableSelect, std::function<void()> callback);

private:
	void OnClick_AutoBtn() { Notify(_autoSelectCallback); }

	UISkillSlot* kSkillSlot = nullptr;
	std::vector<UICharListSlot*> kCharListSlotArr;
	std::vector<Object*> kNotHeldObjArr;
	Object* kLockObj = nullptr;
	Button* kAutoSetBtn = nullptr;
	std::function<void()> _autoSelectCallback;
};

class UIUnitLinkSkillSelectPopup : public FComponent
{
	FIELDS(UIUnitLinkSkillSelectPopup, kRelationFList, kCheckSpr, kEmpty)
	OPERATIONS(UIUnitLinkSkillSelectPopup, OnClick_CanUseBtn)

public:
	void SetData(PlanRef plan, std::function<void(const std::vector<UnitRef>&)> setRelationCallback);
	void RefreshScrollNotMove() { kRelationFList->RefreshNotMoveAllItem(); }

	void InitComponent() override { ShowList(false); }
	void Renewal() override { RefreshScrollNotMove(); }

protected:
	void OnAwake() override;

private:
	void ShowList(bool isCanUse);
	void OnClick_CanUseBtn() { ShowList(!_isCanUse); }

	FList* kRelationFList = nullptr;
	Object *kCheckSpr = nullptr, *kEmpty = nullptr;
	PlanRef _plan;
	std::function<void(const std::vector<UnitRef>&)> _setRelationCallback;
	std::vector<RelationChoice> _relationDataList;
	bool _isCanUse = false; // lists only those whose members may all fight
};
