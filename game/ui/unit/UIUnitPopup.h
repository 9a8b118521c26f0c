/// The unit screen: the list of owned units, the selected one as a figure, and five tabs. It owns the selection and the tabs;
/// each tab's content is a panel of its own.
#pragma once

#include "game/characters/stage/LobbyUnitManager.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/state/SelectionData.h"
#include "game/ui/common/SeenMarks.h"
#include "game/ui/common/TakesPreset.h"
#include "game/ui/common/filter/UIFilterUnit.h"
#include "schema/ScreenEnums.h"

class Sprite;
class UICharListSlot;
class UIRareUnit;
class UIStatsChangeUnit;
class UIUnitEquipPanel;
class UIUnitGrowthUnit;
class UIUnitInfoPanel;
class UIUnitRelationPanel;
class UIUnitWeaponPanel;
struct GrowthStep;

class UIUnitPopup : public FComponent, public TakesPreset
{
	FIELDS(UIUnitPopup, kMenuTab, kUpgradeTab, kUpgradeNoticeObj, kEvoUpNoticeObj, kUnitFList, kWideUnitFList, kWideUnitAni,
		kWideOpenSpr, kUnitCountLabel, kOrderToggle, kFilterToggle, kRecSortFilterRoot, kRecLevelSortToggle, kRecRaritySortToggle,
		kRecFilterUnit, kLobbyUnit, kTopRoot, kBottomRoot, kNameLabel, kWideNameLabel, kRareUnit, kUnitLockSpr, kBulkGradeUpBtn,
		kStatsChangeUnit, kNoUnitObj, kEquipmentCoreObj, kUnitInfoRoot, kGrowthUnit, kWeaponRoot, kRelationRoot)
	OPERATIONS(UIUnitPopup, OnClick_AddUnitSlot, OnClick_WideUnitOpen, OnClick_UnitLock, OnClick_UnitSell, OnClick_ZoomIn,
		OnClick_ZoomOut, OnClick_LeftBtn, OnClick_RightBtn, OnClick_BulkGradeUp, OnClick_IcreaseBtn, OnClick_Summon)

public:
	enum class eTabType
	{
		Information,
		Upgrade,
		Skill,
		Weapon,
		Relation,
	};

	void SetData(int64_t unitUID, eTabType tab);
	/// The page on which the unit takes that step.
	void SetData(const GrowthStep& step);
	/// The data, a level, a grade, an awakening or the skills.
	void SetPreset(int page) override;

	void InitData() override;
	void InitComponent() override;
	void Renewal() override;
	bool IsRevealing() const override;
	void ReEnable() override;
	/// The back key closes an open list of materials first.
	bool IsBackButton() override;
	void CloseUI() override;
	Task ShowAnimation(bool isOpen, bool isPlayAnim) override;

	// The tutorial drives the screen through these.
	void OnClick_TutorialTraining();
	void OnClick_TutorialUnitMatSlot();
	void OnClick_TutorialSelectMatSlot();
	void OnClick_TutorialHomeBtn();
	void OnClick_IcreaseBtn();

private:
	void ClearNewMarks();
	void OnAwake() override;
	void OnFrame() override;
	void OnDeactivated() override;
	void ConnectUnitList();
	void ConnectPanels();

	/// The teams first.
	void SetUnitList();
	void SetSelectUnit_UID(int64_t uid);
	void SetSelectUnit_Index(int index);
	/// Somebody for whom the linked page has a use, if there is one.
	int64_t SelectedUID() const { return _selUnitData ? _selUnitData->UnitUID : 0; }
	/// After the list or the selection has changed: the figure, and a redraw that scrolls to the selection.
	void ShowSelection();
	void ChangeUnitModel();
	/// Text key of why the tab has nothing for that unit; empty if it has.
	static std::string_view GetTabRefusal(eTabType tab, const UnitData& unit);
	static bool IsCheckTabUnit(eTabType tab, const UnitData& unit);
	GrowthStep CurrentStep() const;

	void ShowUnitList();
	void ShowQuickFilter();
	void ShowFigureControls();
	void ShowTab();
	void UpdateUnitFList(UICharListSlot& row, int index);
	void PlayWideListAnimation(bool isOpen);

	bool OnCallBack_MainTab(eTabType tab);
	bool OnCallBack_UpgradeTab(eUpgradeTabType tab);
	void OnCallBack_CharListSlot(const UICharListSlot& slot);
	void OnCallBack_ApplyFilter(const FilterData& filter);
	void OnCallBack_SkillSlot(int index);
	void OnCallBack_Grown(const GrowthStep& step);
	void OnCallBack_SellResult();
	void OpenFilter();
	void StepSelection(int direction);

	void OnClick_AddUnitSlot();
	void OnClick_WideUnitOpen();
	Task OnClick_UnitLock();
	void OnClick_UnitSell();
	void OnClick_ZoomIn();
	void OnClick_ZoomOut();
	void OnClick_LeftBtn() { StepSelection(-1); }
	void OnClick_RightBtn() { StepSelection(1); }
	void OnClick_BulkGradeUp();
	void OnClick_Summon();

	FTab *kMenuTab = nullptr, *kUpgradeTab = nullptr;
	FList *kUnitFList = nullptr, *kWideUnitFList = nullptr;
	ClipPlayer* kWideUnitAni = nullptr;
	Sprite *kWideOpenSpr = nullptr, *kUnitLockSpr = nullptr;
	Label *kUnitCountLabel = nullptr, *kNameLabel = nullptr, *kWideNameLabel = nullptr;
	FToggle *kOrderToggle = nullptr, *kFilterToggle = nullptr, *kRecLevelSortToggle = nullptr, *kRecRaritySortToggle = nullptr;
	UIFilterUnit* kRecFilterUnit = nullptr; // grades on the upgrade tab, rarities on the skill tab
	LobbyUnitController* kLobbyUnit = nullptr;
	Object *kUpgradeNoticeObj = nullptr, *kEvoUpNoticeObj = nullptr;
	Object *kRecSortFilterRoot = nullptr, *kTopRoot = nullptr, *kBottomRoot = nullptr;
	Object *kBulkGradeUpBtn = nullptr, *kNoUnitObj = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	UIStatsChangeUnit* kStatsChangeUnit = nullptr;
	UIUnitEquipPanel* kEquipmentCoreObj = nullptr;
	UIUnitInfoPanel* kUnitInfoRoot = nullptr;
	UIUnitGrowthUnit* kGrowthUnit = nullptr;
	UIUnitWeaponPanel* kWeaponRoot = nullptr;
	UIUnitRelationPanel* kRelationRoot = nullptr;

	eTabType _selectTab = eTabType::Information;
	eUpgradeTabType _upgradeTab = eUpgradeTabType::LevelUp;
	std::vector<UnitRef> _filteredUnitList;
	SeenMarks _seen;
	UnitRef _selUnitData; // null only for an account without units
	int _selIndex = 0;
	int _selSkillIndex = 0;
	int64_t _focusUnitUID = 0;
	FilterData _filterData;
	bool _isDescending = true;
	bool _isUnitWideShow = false;
	bool _isRefreshScroll = false; // the next redraw scrolls to the selection
};
