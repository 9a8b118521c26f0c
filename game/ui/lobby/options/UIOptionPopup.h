/// The settings screen. Its tabs edit a working copy, which OK stores and applies; any other way out discards it.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FTab.h"
#include "game/ui/common/TakesPreset.h"
#include "schema/AppEnums.h"
#include "schema/ScreenEnums.h"

#include "game/ui/lobby/options/UIOptionCrossGameUnit.h"
#include "game/ui/lobby/options/UIOptionGraphicsUnit.h"
#include "game/ui/lobby/options/UIOptionNotiUnit.h"
#include "game/ui/lobby/options/UIOptionSoundUnit.h"

// _selOptType decides which tab is open. It can be set before the popup is shown, and
// InitComponent replaces it with Graphics if that tab isn't available. The edits themselves live
// in the units and in kLanguageTab, so a new tab with settings has to join LoadLocalData,
// HasChanges and SaveLocalData.
class UIOptionPopup : public FComponent, public TakesPreset
{
	FIELDS(UIOptionPopup, kOptionMainTab, kAccountBtn, kCrossGameBtn, kBaseOKBtn, kBaseCancelBtn, kGraphicsRoot, kSoundRoot,
		kSoundList, kNotiRoot, kLanguageRoot, kLanguageTab, kAccountRoot, kCrossRoot)
	OPERATIONS(UIOptionPopup, OnClick_OkBtn, OnClick_CancelBtn)

public:
	// Only notes the tab, without checking or redrawing; InitComponent does the check.
	void SetData(eOptionTabType tab) { _selOptType = tab; }
	void SetPreset(int tab) override { SetData(static_cast<eOptionTabType>(tab)); }

	void InitData() override { _selOptType = eOptionTabType::Graphics; }
	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	/// Asks first if something would be lost.
	void CloseUI() override;

protected:
	void OnAwake() override;
	void OnDeactivated() override;

private:
	// Not a plain query: for the store tab it fills the link list of kCrossRoot.
	bool HasTab(eOptionTabType tab) const;
	bool HasChanges() const;
	void LoadLocalData();
	// Shared by both ways of saving, which differ in what follows: a message or the return to the
	// title.
	Task SaveLocalData();
	Task SaveAndTell();
	Task SaveAndGoToTitle();
	void OnClick_OkBtn();
	void OnClick_CancelBtn();

	FTab* kOptionMainTab = nullptr;
	Object* kAccountBtn = nullptr;
	Object* kCrossGameBtn = nullptr;
	Object* kBaseOKBtn = nullptr;
	Object* kBaseCancelBtn = nullptr;
	UIOptionGraphicsUnit* kGraphicsRoot = nullptr;
	Object* kSoundRoot = nullptr;
	std::vector<UIOptionSoundUnit*> kSoundList;
	UIOptionNotiUnit* kNotiRoot = nullptr;
	Object* kLanguageRoot = nullptr;
	FTab* kLanguageTab = nullptr; // a tab for each eLANGUAGE
	// May be missing, in which case the account tab's button is hidden.
	Optional<OptionPage> kAccountRoot;
	UIOptionCrossGameUnit* kCrossRoot = nullptr;
	eOptionTabType _selOptType = eOptionTabType::Graphics;
	TaskSlot _saving;
};
