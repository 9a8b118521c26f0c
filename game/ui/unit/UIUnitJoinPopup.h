/// A rare new character introduces itself, and is only seen against the light. It closes by itself; the back key does not close
/// it.
#pragma once

#include "engine/audio/AudioClip.h"
#include "game/screens/FComponent.h"

struct UnitRow;

class UIUnitJoinPopup : public FComponent
{
	FIELDS(UIUnitJoinPopup, kUnitJoinLabel, kStarList, kStarGrid, kEpicObjs, kLegendObjs)

public:
	void SetData(int unitTableID);

	Task WaitShowCheck() override;
	void InitComponent() override;
	void OnOpenAniEnd() override;
	bool IsBackButton() override { return false; }

private:
	void OnDeactivated() override;
	Task DelayClosePopup(float seconds);

	Label* kUnitJoinLabel = nullptr;
	std::vector<Object*> kStarList, kEpicObjs, kLegendObjs;
	Grid* kStarGrid = nullptr;
	const UnitRow* _tableData = nullptr;
	AudioClipPtr _clip;
	TaskSlot _closing;
};
