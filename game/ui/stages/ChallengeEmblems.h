/// The emblems of a dungeon challenge's steps.
#pragma once

#include "engine/widget/WidgetTweens.h"
#include "game/screens/Screen.h"
#include "game/ui/slots/HoldableSlot.h"

/// Template: Widget/ChallengeEmblem, 48 x 48.
class UIChallengeEmblemUnit : public FUnit
{
	FIELDS(UIChallengeEmblemUnit, kIconSpr, kSelectSpr)
	OPERATIONS(UIChallengeEmblemUnit, OnClick_Slot)

public:
	int SlotIndex = 0; // the step, from 1

	void UpdateUnit(int slotIdx, bool isSelect, std::function<void(int step)> callBack);
	/// Fades the chosen mark in.
	void StartTween();
	void CloseSpr() { ShowMark(false); }

private:
	void OnClick_Slot() { Notify(_callBack, SlotIndex); }
	void ShowMark(bool isShown);
	TweenAlpha& Fade() const { return *kSelectSpr->Find<TweenAlpha>(); }

	Sprite* kIconSpr = nullptr;
	Object* kSelectSpr = nullptr;
	std::function<void(int)> _callBack;
};

/// The chosen steps on the battle preparation; a tap opens the choice. Template: Widget/DungeonChallenge.
class UIBattleDetailDungeonChallengeUnit : public FUnit
{
	FIELDS(UIBattleDetailDungeonChallengeUnit, kEmblemUnitList)

public:
	void InitUnit(int stageID, std::vector<int> selectedIndexList);

private:
	void OnCallback_EmblemUnit();

	std::vector<UIChallengeEmblemUnit*> kEmblemUnitList;
	int _stageID = 0;
	std::vector<int> _selList;
};
