/// The book of relations: groups of units that earn a bonus, a joint skill, a story and a reward once all are registered.
#pragma once

#include "engine/widget/Grid.h"
#include "game/rules/BookLists.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/slots/UISkillSlot.h"
#include "game/ui/slots/UnitSlots.h"

/// A relation's reward, its account option, or a unit that it needs. Template: Slot/BookRelationRewardSlot.
class UIBookRelationRewardSlot : public FSlot
{
	FIELDS(UIBookRelationRewardSlot, kItemSlot, kDimdSpr, kCheckSpr, kLockSpr)

public:
	void UpdateSlot(const RelationData& relation, bool isDimd);
	void UpdateSlot_Option(const RelationData& relation, bool isDimd);
	void UpdateSlot_NeedUnit(int unitId);

private:
	UIItemListSlot* kItemSlot = nullptr;
	Object *kDimdSpr = nullptr, *kCheckSpr = nullptr, *kLockSpr = nullptr;
};

class UIBookRelationListSlot : public FSlot
{
	FIELDS(UIBookRelationListSlot, kCharSlotArr, kNameLabel, kNotice, kLockObj, kRewardSlot)
	OPERATIONS(UIBookRelationListSlot, OnClick_Slot, OnClick_SkillPreviewBtn)

public:
	void UpdateSlot(RelationRef relation);

private:
	void OnClick_Slot();
	void OnClick_SkillPreviewBtn();

	std::vector<UIUnitLinkListSlot*> kCharSlotArr;
	Label* kNameLabel = nullptr;
	Object *kNotice = nullptr, *kLockObj = nullptr;
	UIBookRelationRewardSlot* kRewardSlot = nullptr;

	RelationRef _data;
};

class UIBookRelationPopup : public FComponent
{
	FIELDS(UIBookRelationPopup, kRelaitonFList, kCountLabel, kEmptyObj)

public:
	void InitComponent() override { kRelaitonFList->RefreshAllItem(); }
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	FList* kRelaitonFList = nullptr;
	Label* kCountLabel = nullptr;
	Object* kEmptyObj = nullptr;

	std::vector<RelationRef> _relationList;
};

/// One member on a relation's page: the portrait, the icon, and the link to the member before.
class UIBookRelationMemberUnit : public FUnit
{
	FIELDS(UIBookRelationMemberUnit, kPortraitTex, kUnitSlot, kLinkObj, kLinkOnObj)

public:
	void SetUnit(int unitId, bool isFirst, bool isComplete);

private:
	Picture* kPortraitTex = nullptr;
	UIUnitLinkListSlot* kUnitSlot = nullptr;
	Object *kLinkObj = nullptr, *kLinkOnObj = nullptr;
};

class UIBookRelationDetailPopup : public FComponent
{
	FIELDS(UIBookRelationDetailPopup, kRelationAnim, kRelationTable, kRelationUnitSlotList, kBonusStatArr, kRelationSkillSlot,
		kSkillNameLabel, kRewardOptionSlot, kRewardSlot, kStoryOnBtn)
	OPERATIONS(UIBookRelationDetailPopup, OnClick_Story, OnClick_SkillPreviewBtn)

public:
	void SetData(RelationRef relation) { _data = std::move(relation); }
	void Renewal() override;

private:
	void OnClick_Story();
	void OnClick_SkillPreviewBtn();
	/// For a relation without a story; after a story, the story player takes the reward.
	Task FinishStoryCallback();

	Object* kRelationAnim = nullptr;
	Grid* kRelationTable = nullptr;
	std::vector<UIBookRelationMemberUnit*> kRelationUnitSlotList;
	std::vector<UIStatsUnit*> kBonusStatArr;
	UISkillSlot* kRelationSkillSlot = nullptr;
	Label* kSkillNameLabel = nullptr;
	UIBookRelationRewardSlot *kRewardOptionSlot = nullptr, *kRewardSlot = nullptr;
	Button* kStoryOnBtn = nullptr;

	RelationRef _data;
};
