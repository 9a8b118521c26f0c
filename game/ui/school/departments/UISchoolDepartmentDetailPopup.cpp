/*
 * Edits a line-up, either for a department's work or for a cheering deck, from a filtered and
 * sorted list of units. SetData stores which of the two it is, InitComponent then builds the
 * candidates and the starting line-up, and Renewal draws everything from those lists. The handlers
 * for taps, order, filter, clearing and automatic filling change the lists or settings and call
 * Renewal instead of touching the widgets themselves. Renewal also sets _maxSlot through ShowDeck
 * or ShowWork, and the handlers check against it.
 */
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"

#include "game/base/Formats.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Pictures.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/rules/UnitLists.h"
#include "game/screens/PupilPictures.h"
#include "game/state/Cells.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"

static constexpr int kInfoHeight = 320, kConditionHeight = 42;

void UISchoolDepartmentDetailPopup::SetData(const SchoolDepartmentSlotRow& slot, const SchoolDepartmentPlayRow& play)
{
	_departmentType = static_cast<eDepartmentType>(slot.Type);
	_slotTableData = &slot;
	_playTableData = &play;
}

void UISchoolDepartmentDetailPopup::SetData(const SchoolCheeringSlotRow& deck)
{
	_departmentType = eDepartmentType::Planning;
	_deckTableData = &deck;
	const DeckRef saved = GameInfo::Instance().GetDeckData(deck.DeckID);
	_deckData = saved ? *saved : DeckData();
	// Set after the copy, so that a deck never saved before still carries the right id when it is
	// sent.
	_deckData.DeckID = deck.DeckID;
}

UICharListSlot::OnClickSlotCallBack UISchoolDepartmentDetailPopup::SelectOnClick()
{
	return [this](UICharListSlot& tapped) { OnCallBack_SelUnit(tapped.Unit); };
}

void UISchoolDepartmentDetailPopup::OnAwake()
{
	// Both functions read _filterdUnitList when the list calls them, so Renewal can replace its
	// contents without connecting again.
	kUnitFList->Connect([this] { return _filterdUnitList.size(); },
		[this](UICharListSlot& row, int index) {
			const UnitRef& unit = _filterdUnitList[static_cast<size_t>(index)];
			row.UpdateSlot_UnitData(index, unit);
			row.SetCallBack(SelectOnClick());
			row.SetSelect(IsChosen(unit));
			row.SetBan(IsDepartmentEquipUnit(*unit));
		});
	kOrderToggle->EventCallBack = [this](int index, SelectEvent cause) { return OnCallBack_OrderToggle(index, cause); };
	kFilterToggle->EventCallBack = [this](int, SelectEvent cause) { return OnCallBack_FilterToggle(cause); };
}

void UISchoolDepartmentDetailPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// Cleared first because neither branch below runs for a work slot without saved data, and the
	// line-up of an earlier opening would remain.
	_selUnitList.clear();
	if (IsDeck())
		_selUnitList = GetOwnedUnits(info, _deckData.UnitUIDList);
	else if (const DepartmentSlotData* slot = info.DepartmentSlotList.Look(_slotTableData->ID))
	{
		// The last line-up may be that of a level with more seats.
		_selUnitList = GetOwnedUnits(info, slot->UIDList);
		// The minimum lets this only shorten the line-up: five units for three seats become three,
		// while two stay two. A plain resize to three would add a null unit.
		_selUnitList.resize(std::min(_selUnitList.size(), static_cast<size_t>(_playTableData->ReqNum)));
	}
	_unitList = info.UnitList.Items();
	// The department never changes while the popup is open, so this is done once; Renewal filters
	// the remaining units again each time.
	std::erase_if(_unitList, [this](const UnitRef& unit) { return !SuitsDepartment(*unit, _departmentType); });
	_filterData.Reset();
	_filterData.SortType = static_cast<int>(IsDeck() ? eUnitSortType::Rarity : eUnitSortType::BattlePower);
	_isDescending = _isRefreshScroll = true;
}

std::string UISchoolDepartmentDetailPopup::BusyReason(bool isDone)
{
	return Text(isDone ? "Sales_Unavailable_Reason_DepartmentDone" : "Sales_Unavailable_Reason_DepartmentDeck");
}

bool UISchoolDepartmentDetailPopup::IsDepartmentEquipUnit(const UnitData& unit) const
{
	// Members of the saved deck do not count as busy while that deck is edited. The test uses the
	// saved deck, not the current selection, so a member that was taken out can be put back.
	return unit.IsDepartmentEquipUnit(GameInfo::Instance()) && !(IsDeck() && _deckData.IsEquipUnitCheck(unit.UnitUID));
}

void UISchoolDepartmentDetailPopup::Renewal()
{
	_filterdUnitList = FilterUnitList(_unitList, _filterData);
	SortUnitList(GameInfo::Instance(), static_cast<eUnitSortType>(_filterData.SortType), _filterdUnitList, !_isDescending);
	// Moves busy units to the end and keeps the sorted order in both parts: A, B, C, D with A and
	// C busy becomes B, D, A, C. It has to follow the sort, which would mix them again.
	std::ranges::stable_partition(_filterdUnitList, [this](const UnitRef& unit) { return !IsDepartmentEquipUnit(*unit); });

	kCondiObj->SetActive(!IsDeck());
	kBuffObj->SetActive(IsDeck());
	// Has to come before the buttons are set below, because it updates _maxSlot.
	IsDeck() ? ShowDeck() : ShowWork();
	kTeamGrid->Reposition();
	SetButtonText(*kStartBtn, Text(IsDeck() ? "SelectSave" : "Confirm"));

	// The newest member stands large; before there is one, the first candidate volunteers.
	const UnitRef figure = !_selUnitList.empty() ? _selUnitList.back() : _filterdUnitList.empty() ? nullptr : _filterdUnitList[0];
	ShowTexture(kFigureTex, figure ? GetPupilPicture(figure->TableData->Icon, ePupilPose::Greet) : "");

	kOrderToggle->SetToggle(_isDescending);
	kFilterToggle->SetToggle(_filterData.IsFiltered());
	kEmptyLabel->SetActive(_filterdUnitList.empty());
	kAutoSetBtn->SetEnabled(_selUnitList.size() < _maxSlot);
	kSelectClearBtn->SetEnabled(!_selUnitList.empty());
	// Reads the flag and clears it in one step, so the full refresh happens once and later taps
	// leave the scroll position alone.
	if (std::exchange(_isRefreshScroll, false))
		kUnitFList->RefreshAllItem();
	else
		kUnitFList->RefreshNotMoveAllItem();
}

void UISchoolDepartmentDetailPopup::ShowDeck()
{
	kInfoSpr->SetSize(kInfoSpr->Width(), kInfoHeight);
	const SchoolCheeringSlotRow& row = *_deckTableData;
	kNameLabel->SetText(GetCheeringStatName(row.OptSlot));
	std::vector<const UnitData*> units;
	for (const UnitRef& unit : _selUnitList)
		units.push_back(unit.get());
	// The sum is scaled by 0.1 before it is formatted: 125 is passed on as 12.5.
	kBuffValueLabel->SetText(ToPercent(GetDepartmentDeckOptStats(row, units) * 0.1f));

	const auto rarities = Split(row.Rarity, '/'), values = Split(row.OptValue, '/');
	// The two lists are read in pairs, and the shorter one sets the number of rows.
	FillRows(kRareValueList, std::min(rarities.size(), values.size()),
		[&](UIRareValueUnit& unit, size_t i) { unit.UpdateUnit(rarities[i], values[i]); });

	const int total = GetTotalDepartmentLevel(GameInfo::Instance());
	const std::vector<int> levels = NumbersIn(row.ReqTotalDepartmentLv);
	kLamps->UpdateUnit(_selUnitList);
	// Uses the same limit as the lock in UpdateSlot_Planning. Units fill the seats from the first
	// one on, so this count matches the open seats only if the levels in the table do not fall.
	_maxSlot = static_cast<size_t>(std::ranges::count_if(levels, [total](int level) { return level <= total; }));
	FillRows(kCharSlotList, levels.size(), [&](UIDepartmentUnitSlot& seat, size_t i) {
		seat.UpdateSlot_Planning(static_cast<int>(i), total, levels[i], UnitAt(i), SelectOnClick());
	});
}

void UISchoolDepartmentDetailPopup::ShowWork()
{
	kNameLabel->SetText(Text(_slotTableData->Name));
	kTimeLabel->SetText(GetFixTimeString(GameInfo::Instance(), _playTableData->Time));
	std::vector<DepartmentConditionData> conditions = GetDepartmentCondiList(*_playTableData);
	// Sets IsOn from the current line-up, so it has to run before the rows read it.
	MatchConditions(conditions, _selUnitList);
	FillRows(kCondiUnitList, conditions.size(), [&](UIDepartmentCondiUnit& unit, size_t i) {
		unit.UpdateSlot(conditions[i]);
		unit.SetSelect(conditions[i].IsOn);
	});
	kCondiHeading->SetActive(!conditions.empty());
	// Counts the unused condition rows, plus one for the heading when there are no conditions.
	// With three rows, one condition spares 2 and the panel is 320 - 84 = 236 high; none spares 4
	// and leaves 152. The inner minimum keeps the unsigned subtraction from wrapping if there are
	// more conditions than rows.
	const auto spared =
		static_cast<int>(kCondiUnitList.size() - std::min(conditions.size(), kCondiUnitList.size()) + conditions.empty());
	kInfoSpr->SetSize(kInfoSpr->Width(), kInfoHeight - spared * kConditionHeight);
	_maxSlot = static_cast<size_t>(_playTableData->ReqNum);
	FillRows(kCharSlotList, _maxSlot,
		[&](UIDepartmentUnitSlot& seat, size_t i) { seat.UpdateSlot(static_cast<int>(i), UnitAt(i), SelectOnClick()); });
}

// Choosing ------------------------------------------------------------------------------------------------------------

void UISchoolDepartmentDetailPopup::OnCallBack_SelUnit(UnitRef unit)
{
	if (!unit)
		return;
	// Removal comes before the checks below, so a member can be taken out even when the line-up is
	// full or the unit is busy.
	if (std::erase(_selUnitList, unit) > 0)
		return Renewal();
	if (_selUnitList.size() >= _maxSlot)
		return ShowSchoolToast("OnAck_TeamSetNotice");
	if (IsDepartmentEquipUnit(*unit))
		return ShowToast(Text("Select_Unavailable_Msg", BusyReason(unit->IsDepartmentDoneUnit(GameInfo::Instance()))));
	// A cheering deck takes one unit of each element; work has no such limit.
	if (IsDeck() && HasAttribute(_selUnitList, unit->TableData->AttributeType))
		return ShowSchoolToast("OnAck_SchoolPlanning");
	// The size before the unit is added is the index of the seat it will take, so the animation
	// has to be started before push_back.
	if (_selUnitList.size() < kCharSlotList.size())
		kCharSlotList[_selUnitList.size()]->PlayTween();
	_selUnitList.push_back(std::move(unit));
	Renewal();
}

bool UISchoolDepartmentDetailPopup::OnCallBack_OrderToggle(int index, SelectEvent cause)
{
	// Renewal sets this toggle too, and answering anything but a click could lead back into
	// Renewal from there.
	if (cause == SelectEvent::Click)
	{
		_isDescending = index == FToggle::ON;
		_isRefreshScroll = true;
		Renewal();
	}
	return true;
}

bool UISchoolDepartmentDetailPopup::OnCallBack_FilterToggle(SelectEvent cause)
{
	if (cause != SelectEvent::Click)
		return true;
	// The filter popup works on a copy and may answer after this one is gone, hence the tested
	// reference.
	const auto apply = [self = Ref(this)](const FilterData& edited) {
		if (!self)
			return;
		self->_filterData = edited;
		self->_isRefreshScroll = true;
		self->Renewal();
	};
	Manager().ShowUI<UISortFilterPopup>([filter = _filterData, apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::Inven_Unit, filter, apply);
	});
	// The click itself does not decide the toggle's state; Renewal sets it from IsFiltered once a
	// filter has been applied.
	return false;
}

void UISchoolDepartmentDetailPopup::OnClick_SelectClear()
{
	_selUnitList.clear();
	Renewal();
}

void UISchoolDepartmentDetailPopup::OnClick_AutoFill()
{
	// Only units that pass the current filter are candidates, in the order shown. Chosen and busy
	// ones are dropped from this copy, and the list on screen is not touched.
	std::vector<UnitRef> pool = _filterdUnitList;
	std::erase_if(pool, [this](const UnitRef& unit) { return IsChosen(unit) || IsDepartmentEquipUnit(*unit); });
	const size_t before = _selUnitList.size();
	if (IsDeck())
		AutoFillCheering(_selUnitList, pool, _maxSlot);
	else
		AutoFillWork(GameInfo::Instance(), _selUnitList, pool, *_playTableData);
	// The notice also appears when units were added but the work still cannot start; those units
	// stay in the line-up.
	if (_selUnitList.size() == before || (!IsDeck() && !CanStartWork(*_playTableData, _selUnitList)))
		ShowSchoolToast("School_NoPupils");
	Renewal();
}
