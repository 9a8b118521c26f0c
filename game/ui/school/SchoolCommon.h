/// What the school screens share: the player's standing, other players' text, the request gate and a few widgets.
#pragma once

#include "game/rules/Words.h" // ToPrintable
#include "game/screens/FUnit.h"
#include "game/state/SchoolData.h"

#include <span>

class FComponent;
class InputField;
class Label;
class UIGaugeUnit;

/// None outside of a school.
eSchoolMemberType MySchoolGrade(const GameInfo& info);
/// The president and the vice presidents.
inline bool IsOfficer(eSchoolMemberType grade)
{
	return grade == eSchoolMemberType::President || grade == eSchoolMemberType::VicePresident;
}

/// Searches, the applicant list and saved settings share one rate limit. True if a request may go now; that closes the gate.
bool PassSchoolRequestGate(const GameInfo& info);

/// What another player wrote as a format argument, whose label reads markup.
std::string ToArgument(std::string_view text);
/// Line breaks and typed "\n" or "\r" become spaces; the result is cut to `maxUnits` UTF-16 units.
std::string ToOneLine(std::string_view text, int maxUnits);
/// Keeps the field to one line of `maxLength` and the slack that may be typed beyond it. `changed` runs after every edit.
void LimitToOneLine(InputField& field, int maxLength, std::function<void()> changed = {});

void ShowSchoolToast(std::string_view key);
/// For WaitShowCheck: reads the school again if it is stale. If that fails, the screen does not open.
Task ReadSchoolOrClose(FComponent& screen);
/// Closes everything above the school map.
void ReturnToSchoolMap();
/// Shows GameInfo::RewardList, unless it is empty.
void ShowGrantedRewards();

std::string SchoolLanguageName(eLANGUAGE language);
/// The experience within a level as a percentage, or "Max".
void ShowLevelGauge(UIGaugeUnit& gauge, int group, int level, int exp);
void ShowDepartmentLevels(std::span<Label* const> labels, const SchoolMemberData& member);
/// The whole figure of the unit that a member chose for a portrait.
std::string GetMemberFigureTexture(const GameInfo& info, int mainCharId);
std::string GetDepartmentIconName(eDepartmentType type);

/// A drop-down list that the template lays out itself. Template: Slot/School/DropList.
class UIDropListUnit : public FUnit
{
	COMPONENT(UIDropListUnit)

public:
	/// Ignored while it moves.
	void Toggle();
	void Close() { SetOpen(false); }
	/// Closed at once.
	void Reset();

private:
	void SetOpen(bool isOpen);
	Task Play(bool isOpen);

	bool _isOpen = false;
	TaskSlot _moving;
};
