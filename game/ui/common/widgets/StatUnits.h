/// Lines of names and values: stats, their changes, and the notice that a unit's power has changed.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/SchoolEnums.h"
#include "schema/UnitEnums.h"

#include <optional>

/// A name and a value. Template: Widget/TwoLabel.
class UITwoLabelUnit : public FUnit
{
	FIELDS(UITwoLabelUnit, kName, kValue)

public:
	void SetLabel(std::string_view name, std::string_view value);
	void OnOffLabel(bool isEnable);

private:
	Label* kName = nullptr;
	Label* kValue = nullptr;
};

/// One stat line: name, base value and bonus. Template: Widget/Stats.
class UIStatsUnit : public FUnit
{
	FIELDS(UIStatsUnit, kStatsLabel, kNormalValueLabel, kAddValueLabel)

public:
	void SetText(std::string_view stats, std::string_view before, std::string_view after);
	/// An option of an artifact or a weapon. The bonus label is left alone.
	void UpdateAddStatsUnit(eArtifactsOptType type, int value);
	void UpdateStatsUnit(eBattleStats stat, int normalValue, int addValue);
	/// For a value that includes its bonus: it takes the bonus's colour if there is any.
	void UpdateStatsUnitColor(eBattleStats stat, int normalValue, int addValue);
	void UpdateBeforeAfterStats(eBattleStats stat, int beforeValue, int afterValue);
	/// `addValue` is in percent, not per mille.
	void UpdateStatsDepartment(eDepartmentOptStatsType type, float addValue);
	void UpdateLevel(std::string_view text);

private:
	Label* kStatsLabel = nullptr;
	Label* kNormalValueLabel = nullptr;
	Label* kAddValueLabel = nullptr;
	std::optional<Color> _originColor;
};

/// A change with an arrow up or down; "-" for none. Template: Widget/UpDown.
class UIUpDownLabelUnit : public FUnit
{
	FIELDS(UIUpDownLabelUnit, kLabel, kArrow, equalsColor, upColor, downColor)

public:
	void SetArrow(int value);
	void SetData() { SetData(0, ""); }
	void SetData(int value, std::string_view text);
	void SetData(eArtifactsOptType type, int value);

private:
	Label* kLabel = nullptr;
	Sprite* kArrow = nullptr;
	Color equalsColor, upColor, downColor;
};

/// Power before and after; hides itself. Template: Widget/StatsChange.
class UIStatsChangeUnit : public FUnit
{
	FIELDS(UIStatsChangeUnit, kStatsUnit, kUpDownLabelUnit, kBGSpr)

public:
	void SetUnit(int beforePower, int afterPower);

private:
	Task AutoHide();

	UIStatsUnit* kStatsUnit = nullptr;
	UIUpDownLabelUnit* kUpDownLabelUnit = nullptr;
	Sprite* kBGSpr = nullptr;
	TaskSlot _hide;
};
