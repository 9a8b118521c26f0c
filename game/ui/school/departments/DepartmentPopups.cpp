/*
 * Draws a department's page, the popup that sets the work time for idle slots, and the overview of
 * the cheering decks. The department page rebuilds its rows on a redraw, while a separate task
 * refreshes only their timers each second. In the time popup, buttons and slider both go through
 * one selection step, which redraws and thereby corrects the level. The overview puts three lists
 * side by side from one sorted set of decks.
 */
#include "game/ui/school/departments/DepartmentPopups.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Levels.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"

static int LevelUpGroupOf(const DepartmentData& department)
{
	// Group 0 is used for a department without a table row.
	return department.TableData ? department.TableData->LevelUpGroup : 0;
}

void UISchoolDepartmentPopup::ReEnable()
{
	FComponent::ReEnable();
	_timer.Start(RefreshEverySecond()); // without a redraw, which would forget the chosen work levels
}

void UISchoolDepartmentPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const DepartmentData department = GetDepartment(info, _type);
	const auto slots = info.GameTable->FindAllSchoolDepartmentSlot(
		[this](const SchoolDepartmentSlotRow& row) { return row.Type == static_cast<int>(_type); });
	ShowTexture(kBGTex, GetBackGroundTexture(Format("BGUnit_School{0}", EnumName(_type))));
	ShowTexture(kBuildingTex, Format("UI/School/building_{0}.png", EnumName(_type)));
	kIconSpr->SetSprite(GetDepartmentIconName(_type));
	kNameLabel->SetText(GetDepartmentSlotName(info, _type));
	kLevelLabel->SetText(std::to_string(department.Level));
	ShowLevelGauge(*kDepartmentGauge, LevelUpGroupOf(department), department.Level, department.Exp);
	ShowBoost();
	ShowGrowth(department, slots);
	const std::string& mayFight = Text("School_WorkHint");
	// Physical gets only the work hint; the other departments have the grade hint on a line above
	// it.
	kDescLabel->SetText(_type == eDepartmentType::Physical ? mayFight : Text("School_GradeHint") + "\n" + mayFight);
	GrowRows(kSlotList, slots.size(), [&](UISchoolDepartmentSlot& row, size_t i) {
		row.UpdateSlot(static_cast<int>(i), department, *slots[i], IsFromStart());
	});
	// A redraw can also reach a page that is not active, and there the timer must not start, as it
	// is deactivation that cancels it.
	if (IsActive())
		_timer.Start(RefreshEverySecond());
	// Runs after the rows exist, because the grid has to be laid out before the scroll view
	// returns to its start. Later redraws skip it and keep the player's scroll position.
	if (std::exchange(_isRefreshScroll, false))
	{
		kGrid->Reposition();
		kScrollView->ResetPosition();
	}
}

void UISchoolDepartmentPopup::ShowBoost()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolAccountOptionData* boost = GetSchoolAccountOption(info, GetSchoolBoostOptionID(info, _type));
	kBoostObj->SetActive(boost || (info.UserData.IsJoin() && info.NetFlag)); // offline nobody can buy one
	kBoostSpr->SetSprite(boost ? "icoDepartmentBoostOn" : "icoDepartmentBoostOff");
	kBoostOnObj->SetActive(boost != nullptr);
	kBoostOffObj->SetActive(!boost);
	// The end time below is read from the boost, so nothing past this point may run without one.
	if (!boost)
		return;
	kBoostTimeLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, boost->EndTime, true));
	kBoostSponsorLabel->SetText(ToPrintable(GetSponsorName(info, boost, true)));
}

void UISchoolDepartmentPopup::ShowGrowth(const DepartmentData& department, std::span<const SchoolDepartmentSlotRow* const> slots)
{
	const GameInfo& info = GameInfo::Instance();
	// Counts the slots open at a level. With required levels 1, 1, 5 and 10, level 4 has 2 and
	// level 5 has 3.
	const auto slotsAt = [slots](int level) {
		return ToCount(std::ranges::count_if(slots, [level](const auto* row) { return row->ReqDepartmentLv <= level; }));
	};
	const auto timeAt = [&](int level) {
		const SchoolDepartmentPlayRow* play = FindDepartmentPlay(info, _type, 1, level);
		// A level without a row in the table, as may happen past the last one, shows a dash.
		return play ? GetFixTimeString(info, play->Time) : "-";
	};
	const int now = department.Level, next = now + 1;
	// At the highest level the preview is hidden, though its labels are still filled in below.
	kNextLevelObj->SetActive(now < GetMaxLevel(info, LevelUpGroupOf(department)));
	kLevelInfoUnit->SetLabel(ToCount(now), ToCount(next));
	const std::string slotsNow = slotsAt(now), slotsNext = slotsAt(next);
	// The slot line appears only if the next level opens another slot: with the levels above it
	// shows at 4, but not at 5, where 6 brings nothing new.
	kMaxSlotInfoUnit->SetActive(slotsNext != slotsNow);
	kMaxSlotInfoUnit->SetLabel(slotsNow, slotsNext);
	kMaxTimeInfoUnit->SetLabel(timeAt(now), timeAt(next));
}

Task UISchoolDepartmentPopup::RefreshEverySecond()
{
	// Never ends by itself; it stops when the timer slot is cancelled. The rows are looked up
	// afresh each round, so those added by a redraw are included, and the first refresh comes
	// without a wait.
	for (;;)
	{
		for (UISchoolDepartmentSlot* row : kSlotList)
			row->RefreshTimer();
		co_await RealSeconds(1);
	}
}

void UISchoolDepartmentPopup::OnClick_Boost() { Manager().ShowUI(eScreen::SchoolDepartmentBoostPopup); }

// Work time -----------------------------------------------------------------------------------------------------------

void UISchoolDepartmentTimeSetPopup::InitComponent()
{
	const int highest =
		GetMaxIntValue(GameInfo::Instance().DepartmentList, [](const auto& department) { return department->Level; });
	// Opens at the highest level that any department has. The floor of 1 keeps the range valid for
	// the clamp and keeps the slider from dividing by 0.
	_selLevel = _maxLevel = std::max(highest, 1);
}

void UISchoolDepartmentTimeSetPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	// The buttons and the slider may ask for a level outside the range, and this is where it is
	// brought back.
	_selLevel = std::clamp(_selLevel, 1, _maxLevel);
	// Only the level picks the row, since the chosen time is meant for no particular department.
	const SchoolDepartmentPlayRow* play = info.GameTable->FindSchoolDepartmentPlay(
		[this](const SchoolDepartmentPlayRow& row) { return row.DepartmentLv == _selLevel; });
	kTimeLabel->SetText(play ? GetFixTimeString(info, play->Time) : "-");
	kMinusBtn->SetEnabled(_selLevel > 1);
	kMinBtn->SetEnabled(_selLevel > 1);
	kPlusBtn->SetEnabled(_selLevel < _maxLevel);
	kMaxBtn->SetEnabled(_selLevel < _maxLevel);
	// Level 1 is the lowest position of the slider, not 0: with a maximum of 5, its positions are
	// 0.2, 0.4 and so on up to 1.
	kLevelSlider->SetLeast(1 / static_cast<float>(_maxLevel));
	kLevelSlider->SetValue(static_cast<float>(_selLevel) / static_cast<float>(_maxLevel), true);
}

void UISchoolDepartmentTimeSetPopup::OnCallBack_Slide()
{
	// Selecting redraws, which snaps the slider to the level. With a maximum of 20, a value of
	// 0.33 gives 6.6, so level 7, and the slider goes to 0.35.
	Select(static_cast<int>(std::nearbyint(kLevelSlider->Value() * static_cast<float>(_maxLevel)))); // halves go to the even
}

void UISchoolDepartmentTimeSetPopup::OnClick_TimeSet()
{
	CloseUI();
	const bool isAnySet = ChooseIdleWorkLevel(_selLevel);
	ShowSchoolToast(isAnySet ? "OnAck_School_TimeSettingSuccess" : "OnAck_School_TimeSettingFail");
}

// Cheering decks ------------------------------------------------------------------------------------------------------

void UISchoolPlanningPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const auto showLevel = [&info](Label& label, eDepartmentType type) {
		const DepartmentData department = GetDepartment(info, type);
		label.SetText(GetCurrentMaxString(info, department.Level, GetMaxLevel(info, LevelUpGroupOf(department))));
	};
	showLevel(*kPhysicalLevelLabel, eDepartmentType::Physical);
	showLevel(*kResearchLevelLabel, eDepartmentType::Research);
	showLevel(*kCheeringLevelLabel, eDepartmentType::Cheering);
	const int total = GetTotalDepartmentLevel(info);
	kPlanningLevelLabel->SetText(Text("Lv", total));

	auto decks = info.GameTable->FindAllSchoolCheeringSlot([](const SchoolCheeringSlotRow&) { return true; });
	// The sorted order decides which gauge, label and slot belongs to a deck, as all three lists
	// use the same index. Decks with equal keys keep their table order.
	std::ranges::stable_sort(decks, {}, &SchoolCheeringSlotRow::OptSlot);
	const auto bonusOf = [&](size_t i) { return GetDepartmentDeckOptStats(info, decks[i]->OptType); };
	FillRows(kStatsGaugeList, decks.size(), [&](UIGaugeUnit& gauge, size_t i) {
		const float most = GetMaxDepartmentDeckOptStats(info, decks[i]->OptType);
		gauge.InitGaugeUnit(Division(bonusOf(i), most), GetCheeringStatName(decks[i]->OptSlot));
	});
	// The bonus is kept in tenths of a percent, so 25 is passed on as 2.5.
	FillRows(kStatsLabelList, decks.size(), [&](Label& label, size_t i) { label.SetText(ToPercent(bonusOf(i) * 0.1f)); });
	FillRows(kPlanningSlotList, decks.size(), [&](UISchoolPlanningSlot& row, size_t i) { row.UpdateSlot(*decks[i], total); });
}
