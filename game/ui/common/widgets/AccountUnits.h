/// Small widgets that show the account's progress: element training, a bonus, a tab of story records.
#pragma once

#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/ItemEnums.h"
#include "schema/ProgressEnums.h"
#include "schema/UnitEnums.h"

#include <functional>
#include <span>

/// How many level limits the lowest of an element's slots has reached; the last limit earns no mark.
int CountReachedLimits(int lowestLevel, std::span<const int> limits);

/// An element's button on the training screen, with its progress marks. Template: Widget/AttributeLevelUpBtn.
class UIAttributeLevelUpBtnUnit : public FUnit
{
	FIELDS(UIAttributeLevelUpBtnUnit, kDeselectLevelObjArr, kSelectLevelObjArr, kSelectObj)

public:
	void SetUnit(eUnitAttributeType type, bool isSelect);

	Optional<Object> kSelectObj; // the screen shows it

private:
	std::vector<Object*> kDeselectLevelObjArr;
	std::vector<Object*> kSelectLevelObjArr;
};

/// The current bonus of one account option; hidden while there is none. Template: Widget/AccountOption.
class UIAccountOptionUnit : public FUnit
{
	FIELDS(UIAccountOptionUnit, kLabel)

public:
	void ShowOptionValue(eAccountOptionType type, int cond, bool autoBattle);

private:
	Label* kLabel = nullptr;
};

/// A tab with a normal, a selected and a locked look. A locked one still reports its click. Template: Widget/RecordTab.
class UIRecordTabUnit : public FUnit
{
	FIELDS(UIRecordTabUnit, kSprRoot, kSelectSprRoot, kLockSprRoot)
	OPERATIONS(UIRecordTabUnit, OnClick_Btn)

public:
	void UpdateUnit(int index, std::string_view name, std::function<void(int)> callback, bool select, bool isOpen);

private:
	void OnClick_Btn();

	Object* kSprRoot = nullptr;
	Object* kSelectSprRoot = nullptr;
	Object* kLockSprRoot = nullptr;
	int _index = 0;
	std::function<void(int)> _callback;
};
