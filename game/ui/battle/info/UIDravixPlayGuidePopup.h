/// The guide over the battle HUD: bright copies of HP bars, turn bar and skill buttons on a dimmed battle, with a note at each.
#pragma once

#include "engine/widget/Grid.h"
#include "game/screens/FComponent.h"
#include "game/ui/battle/hud/HudHpBars.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"

class UIDravixPlayGuidePopup : public FComponent
{
	FIELDS(UIDravixPlayGuidePopup, kAllyHpGrid, kAllyHpBarList, kTurnOrderList, kActionBtnGrid, kActionBtnUnitList,
		kWeakPointNote, kSwitchesObj)

public:
	/// The tutorial shows it before anybody has the turn.
	void SetTutorial(bool isTutorial) { _isTutorial = isTutorial; }
	/// Runs once, after closing.
	void SetData(std::function<void()> callBack) { _callBack = std::move(callBack); }

	void InitData() override { _isTutorial = false; }
	void InitComponent() override;
	bool IsBackButton() override { return false; }
	void CloseUI() override;

private:
	Grid *kAllyHpGrid = nullptr, *kActionBtnGrid = nullptr;
	std::vector<UIAllyHpBar*> kAllyHpBarList;
	std::vector<UITurnUnit*> kTurnOrderList;
	std::vector<UIActionBtnUnit*> kActionBtnUnitList;
	Object *kWeakPointNote = nullptr, *kSwitchesObj = nullptr;
	std::function<void()> _callBack;
	bool _isTutorial = false;
};
