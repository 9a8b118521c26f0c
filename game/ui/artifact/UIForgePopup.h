/// The forge: makes artifacts of a chosen part and set, or modules of a weekday, from materials. A charm raises their grades.
#pragma once

#include "engine/widget/Slider.h"
#include "game/rules/ArtifactPlans.h"
#include "game/screens/Screen.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/common/widgets/UIFlashUnit.h"
#include "game/ui/slots/UIItemListSlot.h"

/// A part to choose, or the header above the cores or the modules.
class UIForgeItemListSlot : public FSlot
{
	FIELDS(UIForgeItemListSlot, kHeadObj, kHeadLabel, kSelectSpr, kSelObjectNameLabel, kUnSelObj, kUnSelObjectNameLabel, kPartSpr)
	OPERATIONS(UIForgeItemListSlot, OnClick_Slot)

public:
	void UpdateSlot(eArtifactType type, eArtifactType nowType, std::function<void(eArtifactType)> callback);
	std::string GetTitleName() const;

private:
	void OnClick_Slot() { Notify(_callback, _type); }

	Object *kHeadObj = nullptr, *kSelectSpr = nullptr, *kUnSelObj = nullptr;
	Label *kHeadLabel = nullptr, *kSelObjectNameLabel = nullptr, *kUnSelObjectNameLabel = nullptr;
	Sprite* kPartSpr = nullptr;

	eArtifactType _type = eArtifactType::NONE;
	std::function<void(eArtifactType)> _callback;
};

/// A set or weekday to choose: its emblem, on its material if it has one of its own.
class UIForgeOptionSlot : public FSlot
{
	FIELDS(UIForgeOptionSlot, kMaterialSlot, kMarkSpr, kEmblemSpr)

public:
	void UpdateSlot(const ForgeCreateRow& option, bool isSelect, std::function<void()> callback);

private:
	UIItemListSlot* kMaterialSlot = nullptr;
	Sprite *kMarkSpr = nullptr, *kEmblemSpr = nullptr; // on a material; alone
};

class UIForgePopup : public FComponent, public TakesPreset
{
	FIELDS(UIForgePopup, kForgeFList, kOptionFList, kDetailObj, kProductSlot, kProductNameLabel, kBasicStatLabel,
		kOptionNameLabel, kOptionDescLabel, kGradeLabel, kSelectEffectSpr, kCharmToggle, kCharmSlot, kCharmEffectObj,
		kMaterialSlotList, kPriceUnit, kCountLabel, kCountSlider, kMinBtn, kMinusBtn, kPlusBtn, kMaxBtn, kCreateEffect,
		kSetCoreOpTextColor, kSetModuleOpTextColor)
	OPERATIONS(UIForgePopup, OnClick_Count, OnCallBack_Slide, OnClick_Create)

public:
	/// What to open it with for this part, and for this weekday's module.
	static int GetPreset(eArtifactType part, eUnitDispositionType weekday)
	{
		return static_cast<int>(part) + (IsModule(part) ? kWeekdayStep * (static_cast<int>(weekday) - 1) : 0);
	}
	void SetPreset(int preset) override { _preset = preset; }
	void InitComponent() override;
	void Renewal() override;

protected:
	void OnAwake() override;

private:
	/// False if the tables lack the recipe.
	bool SetItemData();
	void SetItemUI();
	std::string WhenWorn(int disposition) const;
	void SetUINeedMultiple();
	ItemNeed CharmNeed() const;

	void SelectPart(eArtifactType part);
	void SelectOption(int index);
	bool SwitchCharm(bool isOn);
	void OnClick_Count(int step);
	void OnCallBack_Slide(float share);
	void OnClick_Create();
	Task Create();

	FList *kForgeFList = nullptr, *kOptionFList = nullptr;
	Object *kDetailObj = nullptr, *kCharmEffectObj = nullptr;
	UIItemListSlot *kProductSlot = nullptr, *kCharmSlot = nullptr;
	std::vector<UIItemListSlot*> kMaterialSlotList;
	Label *kProductNameLabel = nullptr, *kBasicStatLabel = nullptr, *kOptionNameLabel = nullptr, *kOptionDescLabel = nullptr;
	Label *kGradeLabel = nullptr, *kCountLabel = nullptr;
	std::vector<Widget*> kSelectEffectSpr;
	FToggle* kCharmToggle = nullptr;
	UIPriceUnit* kPriceUnit = nullptr;
	Slider* kCountSlider = nullptr;
	Button *kMinBtn = nullptr, *kMinusBtn = nullptr, *kPlusBtn = nullptr, *kMaxBtn = nullptr;
	UIFlashUnit* kCreateEffect = nullptr;
	std::vector<Color> kSetCoreOpTextColor, kSetModuleOpTextColor;

	std::vector<const ForgeCreateRow*> _currentDataList;
	const ForgeRow* _recipe = nullptr;
	const ItemReqListRow* _materials = nullptr;
	const ArtifactsCreateRow* _product = nullptr;
	const ItemTbLRow* _charm = nullptr;
	static constexpr int kWeekdayStep = 100;

	int _preset = static_cast<int>(eArtifactType::Weapon);
	eArtifactType _selectArtifactType = eArtifactType::Weapon;
	int _selectOptionIndex = 0;
	int _multipleCount = 1;
	int _maxCount = 1;
	bool _isRefreshScroll = true;
	bool _isCharmCheck = false;
};
