/// The choice of challenge steps before a story or dungeon challenge. Saving hands them to the battle preparation.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/Slider.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/stages/ChallengeEmblems.h"

// A row of the step list. It keeps just the step number and a callback, so the popup decides what
// a tap means.
class UIChallengeListSlot : public FSlot
{
	FIELDS(UIChallengeListSlot, kIconSpr, kDescLabel, kSelectObjList)
	OPERATIONS(UIChallengeListSlot, OnClick_Slot)

public:
	// Sets the whole row anew, step and callback included, so a row can be used again for another
	// step.
	void UpdateSlot(const ChallengeMissionRow& step, bool isSelected, std::function<void(int step)> callback);

private:
	void OnClick_Slot() { Notify(_callBack, _step); }

	Sprite* kIconSpr = nullptr;
	Label* kDescLabel = nullptr;
	std::vector<Object*> kSelectObjList;
	int _step = 0;
	std::function<void(int)> _callBack;
};

// The chosen steps are its one source of truth, and the widgets are redrawn from them. IsStory
// reads _tableData unchecked, so nothing that needs it may run before InitComponent has succeeded.
class UIDungeonChallengeDetailPopup : public FComponent
{
	FIELDS(UIDungeonChallengeDetailPopup, kChallengeFList, kBossTex, kBonusGrid, kExpSlot, kGoldSlot, kCampaignObj, kFillSpr,
		kSlider, kThumbSpr, kWarningLabel, kDungeonObj, kCountLabel, kEmblemList, kEffectList, kAllSelectObj)
	OPERATIONS(UIDungeonChallengeDetailPopup, OnCallBack_CampaginSlider, OnClick_ResetStep, OnClick_AllStep, OnClick_Save)

public:
	// The steps given here are the choice the screen starts with.
	void SetData(int stageId, std::vector<int> steps);
	/// Throws, which closes it, for a stage that does not exist.
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	bool IsStory() const { return _tableData->Type == eBattleType::QUEST_CHAL_CAM; }
	bool IsChosen(int step) const { return std::ranges::count(_selChallList, step) > 0; }
	// Compares sizes alone, so it relies on no step being in the list twice. It is also true for a
	// stage without steps.
	bool IsAllChosen() const { return _selChallList.size() >= _challengeList.size(); }
	int StepCount() const { return static_cast<int>(_challengeList.size()); }
	void ShowBonus();
	void ShowEffects();
	// Call it after the choice has changed: a step now chosen starts its emblem and bar, a dropped
	// one closes its emblem.
	void PlayEffect(int step);

	void OnCallBack_ChallengeListSlot(int step);
	void OnCallBack_CampaginSlider(float value);
	void OnClick_ResetStep();
	void OnClick_AllStep();
	void OnClick_Save();

	FList* kChallengeFList = nullptr;
	Picture* kBossTex = nullptr;
	Grid* kBonusGrid = nullptr;
	UIItemListSlot *kExpSlot = nullptr, *kGoldSlot = nullptr;
	Object *kCampaignObj = nullptr, *kDungeonObj = nullptr, *kAllSelectObj = nullptr, *kWarningLabel = nullptr;
	Sprite *kFillSpr = nullptr, *kThumbSpr = nullptr;
	Slider* kSlider = nullptr;
	Label* kCountLabel = nullptr;
	std::vector<UIChallengeEmblemUnit*> kEmblemList;
	std::vector<TweenFill*> kEffectList; // a bar below each emblem, which also has an alpha tween

	// Is -1 until SetData has run.
	int _stageTableId = -1;
	const StageRow* _tableData = nullptr;
	// Its index is shared with kEmblemList and kEffectList; the step number itself is SlotIdx.
	std::vector<const ChallengeMissionRow*> _challengeList;
	std::vector<int> _selChallList; // in the order chosen
};
