/// The reveal banner over the introduction of a summoned unit or weapon. An overlay: CommonUIManager holds it.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/characters/stage/WeaponPrefabManager.h"
#include "game/screens/PortalEffect.h"
#include "schema/UnitEnums.h"

// One widget with two banners, of which Open shows one at a time. The tap area, tints, rarity
// labels, callback and timer are shared by both, so a new Show call replaces what the last one
// set.
class UIPortalEffectUnit : public PortalEffect
{
	FIELDS(UIPortalEffectUnit, kTouchBGBtn, kRarityTints, kGachaEffectRoot, kUnitNameLabel, kUnitLineLabel, kUnitRareEffList,
		kUnitAttriSpr, kUnitAttriLabel, kUnitClassSpr, kUnitClassLabel, kUnitDispositionTex, kUnitDispositionLabel, kNew_LeftObj,
		kWeaponEffectRoot, kWeaponNameLabel, kWeaponRareEffList, kWeaponUnitTex, kWeaponUnitNameLabel, kWeapon_NewObj,
		kWeaponPrefabController, kRareLabels, kTapToGoOnObj)
	OPERATIONS(UIPortalEffectUnit, OnClick_TouchBG)

public:
	void ShowGachaEffect(const UnitRow& unit, bool bNew, std::function<void()> callBack) override;
	void ShowWeaponEffect(const UnitWeaponRow& weapon, bool bNew, std::function<void()> callBack) override;
	// Comes before ShowWeaponEffect, which builds no model itself and only moves the controller's
	// object to the overlay layer.
	TaskHandle CreateWeapon(const UnitWeaponRow& weapon) override;
	// Ends the banner without running the callback.
	void Hide() override;

private:
	void Open(Object& banner, std::string_view clip, eRarityType rarity, bool bNew, std::function<void()> callBack);
	Task ContinueAfter(float clipLength, float untouchableShare, bool waitsForTap);
	void OnClick_TouchBG();

	// Doubles as the lock on taps: it is active only from the moment when the player may go on.
	Object* kTouchBGBtn = nullptr;
	// Shown for new units and weapons only, since their banner waits for a tap.
	Object* kTapToGoOnObj = nullptr;
	std::vector<Widget*> kRarityTints; // of both banners
	std::vector<Label*> kRareLabels;

	Object* kGachaEffectRoot = nullptr;
	Label *kUnitNameLabel = nullptr, *kUnitLineLabel = nullptr, *kUnitAttriLabel = nullptr, *kUnitClassLabel = nullptr;
	Label* kUnitDispositionLabel = nullptr;
	std::vector<Object*> kUnitRareEffList; // one for each star
	Sprite *kUnitAttriSpr = nullptr, *kUnitClassSpr = nullptr;
	Picture* kUnitDispositionTex = nullptr;
	Object* kNew_LeftObj = nullptr;

	Object* kWeaponEffectRoot = nullptr;
	Label *kWeaponNameLabel = nullptr, *kWeaponUnitNameLabel = nullptr;
	std::vector<Object*> kWeaponRareEffList;
	Picture* kWeaponUnitTex = nullptr;
	Object* kWeapon_NewObj = nullptr;
	WeaponPrefabController* kWeaponPrefabController = nullptr;

	// Runs at most once for each Show call, as OnClick_TouchBG takes it out first.
	std::function<void()> _callBack;
	// Holds the wait of the banner on show, so that Hide can cancel it.
	TaskSlot _animCr;
};
