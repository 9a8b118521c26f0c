/// The book's page of one unit and of one weapon, each with its 3D model and arrows to its neighbours.
#pragma once

#include "engine/widget/ScrollView.h"
#include "game/characters/stage/LobbyUnitManager.h"
#include "game/characters/stage/WeaponPrefabManager.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/StatUnits.h"
#include "game/ui/slots/UIItemListSlot.h"
#include "game/ui/slots/UISkillSlot.h"

/// Where both pages show their models.
inline LobbyUnitManager& UnitStage() { return LobbyUnitManager::Instance(); }

/// Rows to page through, round and round.
template <class Row>
class Pages
{
public:
	/// A row that the list lacks, as a filter may cause, stands alone.
	void Set(const Row& shown, std::vector<const Row*> rows)
	{
		// The rows are moved in before the search, because TurnTo looks in _rows. The reference
		// shown points at a row and not at the vector, so the move leaves it valid.
		_rows = std::move(rows);
		// If the id is found, TurnTo has already set _index. Otherwise the list becomes that one
		// row at index 0, so after Set the list has at least one row and Count is not zero.
		if (!TurnTo(shown.ID))
			_rows = { &shown }, _index = 0;
	}

	// Returns false and keeps the current page when the id is not in the list. With a repeated id
	// the first match wins.
	bool TurnTo(int id)
	{
		// Rows are matched by ID and not by address.
		const auto found = std::ranges::find(_rows, id, &Row::ID);
		if (found != _rows.end())
			_index = static_cast<int>(found - _rows.begin());
		return found != _rows.end();
	}

	// Count is added before the remainder because a negative sum would give a negative index. With
	// 5 rows, stepping -1 from 0 gives (0 - 1 + 5) % 5 = 4, and stepping 1 from 4 gives 10 % 5 =
	// 0. The step must not go below -Count, and Set must have run, since an empty list would
	// divide by zero.
	void Turn(int step) { _index = (_index + step + Count()) % Count(); }
	// Needs an earlier Set: until then _rows is empty and index 0 points at nothing.
	const Row& Shown() const { return *_rows[static_cast<size_t>(_index)]; }
	const std::vector<const Row*>& Rows() const { return _rows; }
	int Count() const { return static_cast<int>(_rows.size()); }

private:
	// Plain pointers that own nothing, so the rows must outlive the pages.
	std::vector<const Row*> _rows;
	int _index = 0;
};

/// Asks first; then the book is left for a battle in which these units show their skills.
void AskForSkillPreview(const std::string& question, std::vector<int> unitIds);

class UIBookUnitDetailPopup : public FComponent
{
	FIELDS(UIBookUnitDetailPopup, kNameLabel, kRareUnit, kRareSpr, kRareLabel, kUnitAttributeSpr, kUnitAttributeLabel, kClassSpr,
		kClassLabel, kDispositionSpr, kDispositionLabel, kStoryScrollView, kStoryScrollViewArrow, kDescText, kWeaponFList,
		kWeaponNoneLabel, kArrowLeft, kArrowRight, kLobbyUnit, kLvMaxObj, kLvMaxRewardSlot, kLvMaxNeedList, kLvMaxEffectObj,
		kLvMaxCheckObj, kLvMaxClassLabel, kLvMaxClassSpr, kDetailLabel)
	OPERATIONS(UIBookUnitDetailPopup, OnClick_Turn, OnClick_UnitViewPopup, OnClick_UnitDetailPopup, OnClick_LvMaxInfo,
		OnClick_GoToPreView)

public:
	/// Nothing for an unknown unit.
	static TaskHandle Open(int unitId, std::vector<const UnitRow*> units);

	// The list comes by value and is moved on, so the page has its own copy: a new tab or filter
	// in the list that opened it does not change the neighbours here.
	void SetData(const UnitRow& unit, std::vector<const UnitRow*> units) { _pages.Set(unit, std::move(units)); }
	Task WaitShowCheck() override;
	void ReEnable() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;
	void OnFrame() override;

private:
	void ShowProfile(const UnitRow& unit);
	void ShowMaxLevelReward(const UnitRow& unit);
	void OpenWeapon(const UnitWeaponRow& weapon);
	Task TakeMaxLevelReward();

	void OnClick_Turn(int step);
	void OnClick_UnitViewPopup();
	void OnClick_UnitDetailPopup();
	void OnClick_LvMaxInfo();
	void OnClick_GoToPreView();

	Label *kNameLabel = nullptr, *kRareLabel = nullptr, *kUnitAttributeLabel = nullptr, *kClassLabel = nullptr;
	Label *kDispositionLabel = nullptr, *kDescText = nullptr, *kLvMaxClassLabel = nullptr, *kDetailLabel = nullptr;
	UIRareUnit* kRareUnit = nullptr;
	Sprite *kRareSpr = nullptr, *kUnitAttributeSpr = nullptr, *kClassSpr = nullptr, *kDispositionSpr = nullptr,
		   *kLvMaxClassSpr = nullptr;
	ScrollView* kStoryScrollView = nullptr;
	FList* kWeaponFList = nullptr;
	Object *kStoryScrollViewArrow = nullptr, *kWeaponNoneLabel = nullptr, *kArrowLeft = nullptr, *kArrowRight = nullptr;
	Object *kLvMaxObj = nullptr, *kLvMaxEffectObj = nullptr, *kLvMaxCheckObj = nullptr;
	LobbyUnitController* kLobbyUnit = nullptr;
	UIItemListSlot* kLvMaxRewardSlot = nullptr;
	std::vector<Label*> kLvMaxNeedList;

	// Empty until SetData, so Shown and Turn must wait for it.
	Pages<UnitRow> _pages;
	std::vector<const UnitWeaponRow*> _weaponList;
};

class UIBookWeaponDetailPopup : public FComponent
{
	FIELDS(UIBookWeaponDetailPopup, kUnitNameLabel, kUnitIconTex, kLobbyUnit, kWeaponPrefab, kWeaponSwitchToggle, kArrowLeft,
		kArrowRight, kWeaponNameLabel, kWeaponInfoTex, kWeaponFrameSpr, kWeaponEffectStatsUnit, kBeforeSkillSlot, kAfterSkillSlot,
		kWeaponSkillNameLabel, kWeaponSkillDescLabel)
	OPERATIONS(UIBookWeaponDetailPopup, OnClick_Turn)

public:
	/// Nothing for an unknown weapon.
	static TaskHandle Open(int weaponId, std::vector<const UnitWeaponRow*> weapons);

	// As for units, the list is the page's own copy, and a weapon that it lacks is shown as the
	// one page.
	void SetData(const UnitWeaponRow& weapon, std::vector<const UnitWeaponRow*> weapons)
	{
		_pages.Set(weapon, std::move(weapons));
	}
	Task WaitShowCheck() override;
	// Sets the view of the weapon alone, whatever was chosen before.
	void InitComponent() override { kWeaponSwitchToggle->SetToggle(true); }
	void ReEnable() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	void SelectSkill(int skillId);
	void ShowModel(const UnitWeaponRow& weapon, const UnitRow* owner);
	void OnClick_Turn(int step);

	Label *kUnitNameLabel = nullptr, *kWeaponNameLabel = nullptr, *kWeaponSkillNameLabel = nullptr,
		  *kWeaponSkillDescLabel = nullptr;
	Picture *kUnitIconTex = nullptr, *kWeaponInfoTex = nullptr;
	LobbyUnitController* kLobbyUnit = nullptr;
	WeaponPrefabController* kWeaponPrefab = nullptr;
	FToggle* kWeaponSwitchToggle = nullptr; // on: the weapon alone
	Object *kArrowLeft = nullptr, *kArrowRight = nullptr;
	Sprite* kWeaponFrameSpr = nullptr;
	UIStatsUnit* kWeaponEffectStatsUnit = nullptr;
	UISkillSlot *kBeforeSkillSlot = nullptr, *kAfterSkillSlot = nullptr;

	// Needs SetData before Shown or Turn, like the unit page.
	Pages<UnitWeaponRow> _pages;
	int _selSkillID = 0;
};
