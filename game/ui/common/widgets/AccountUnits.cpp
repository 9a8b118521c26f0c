/*
 * Shows account bonuses, attribute level marks and record tabs. The level marks follow the lowest
 * slot of an attribute, measured against the limits in the configuration.
 */
#include "game/ui/common/widgets/AccountUnits.h"

#include "engine/core/Text.h"
#include "game/rules/AccountOptions.h"

#include <climits>

// Counts limits from the front and stops at the first one not reached, so they must ascend. The
// last is never counted: with limits 10, 20, 30, level 25 gives 2 and so does 35. No limits give
// 0.
int CountReachedLimits(int lowestLevel, std::span<const int> limits)
{
	int count = 0;
	while (count + 1 < std::ssize(limits) && lowestLevel >= limits[static_cast<size_t>(count)])
		count++;
	return count;
}

void UIAttributeLevelUpBtnUnit::SetUnit(eUnitAttributeType type, bool isSelect)
{
	const GameInfo& info = GameInfo::Instance();
	int lowest = INT_MAX;
	for (int slot = 0; slot < static_cast<int>(eAttributeOptSlot::_MAX_); slot++)
		lowest = std::min(lowest, info.GetAttrLevel(type, static_cast<eAttributeOptSlot>(slot)));
	int left = CountReachedLimits(lowest, info.GameConfig.AttributeLevelUpLimitList);
	// With 2 left, the first two marks light up and the rest go out; the other array is not
	// touched.
	for (Object* mark : isSelect ? kSelectLevelObjArr : kDeselectLevelObjArr)
		mark->SetActive(left-- > 0);
}

void UIAccountOptionUnit::ShowOptionValue(eAccountOptionType type, int cond, bool autoBattle)
{
	const GameInfo& info = GameInfo::Instance();
	float value = GetAccountOptionValue(info, type, cond);
	const std::string_view rates = info.GameConfig.AutoBattleAOValueList;
	// Uses the text before the first slash, or all of it without one: 0.5/1 adds 0.5. Text that
	// can't be parsed adds nothing.
	if (float rate = 0; autoBattle && TryParseFloat(rates.substr(0, rates.find('/')), rate))
		value += rate;
	kLabel->SetText("+" + GetAccountOptionValueString(EnumText(type), value));
	SetActive(value > 0);
}

void UIRecordTabUnit::UpdateUnit(int index, std::string_view name, std::function<void(int)> callback, bool select, bool isOpen)
{
	for (Label* label : Owner().FindAllInTree<Label>(true))
		label->SetText(name);
	_index = index;
	_callback = std::move(callback);
	kSprRoot->SetActive(!select);
	kSelectSprRoot->SetActive(select);
	kLockSprRoot->SetActive(!isOpen);
}

void UIRecordTabUnit::OnClick_Btn()
{
	// Called through a copy, because it may lead to UpdateUnit, which replaces _callback.
	if (const auto callback = _callback)
		callback(_index);
}
