/*
 * Lists the player's units for a deck and turns taps into edits of the shared plan. Connect binds
 * the list to _units, SetData brings the plan and the callback, and RefreshUnit rebuilds _units,
 * which the rows read by index. An edit changes the plan first and then calls _unitChangeCallback;
 * the picker does not redraw itself, so the owner has to answer with UpdateUnit. The order and
 * filter switches go through InitUnit instead, which builds a new list.
 */
#include "game/ui/team/UIUnitSelectUnit.h"

#include "game/rules/Decks.h"
#include "game/rules/Names.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/team/LinkSkillPopup.h"
#include "game/ui/unit/UIUnitPopup.h"

void OpenUnitScreen(const UICharListSlot& slot)
{
	// The uid is copied, as the slot may show another unit by the time the screen is filled.
	if (slot.Unit)
		FManager::Instance().ShowUI<UIUnitPopup>(
			[uid = slot.Unit->UnitUID](UIUnitPopup& screen) { screen.SetData(uid, UIUnitPopup::eTabType::Information); });
}

void UnitListOrder::Connect(int list, FilterData& filter, std::function<void()> changed)
{
	_filterData = &filter;
	kOrderToggle->EventCallBack = [this, changed](int index, SelectEvent cause) {
		// Refresh also sets this switch, from inside the redraw that `changed` starts. Reacting to
		// anything but a tap could start that redraw again.
		if (cause == SelectEvent::Click)
		{
			isDescending = index == FToggle::ON;
			changed();
		}
		return true;
	};
	kFilterToggle->EventCallBack = [this, list, changed](int, SelectEvent cause) {
		if (cause != SelectEvent::Click)
			return true;
		// The popup is given a copy, so the filter stays as it was until this runs. It is then
		// overwritten in place, because its owner reads the same object.
		const auto apply = [self = Ref<UnitListOrder>(this), changed](const FilterData& edited) {
			if (!self)
				return;
			self->_filterData->Copy(edited);
			changed();
		};
		FManager::Instance().ShowUI<UISortFilterPopup>([list, current = *_filterData, apply](UISortFilterPopup& popup) {
			popup.SetData(static_cast<UISortFilterPopup::eType>(list), current, apply);
		});
		// The switch follows the filter, not the tap: Refresh sets it by IsFiltered.
		return false;
	};
}

void UnitListOrder::Refresh()
{
	kOrderToggle->SetToggle(isDescending);
	kFilterToggle->SetToggle(_filterData->IsFiltered());
}

// The picker --------------------------------------------------------------------------------------------------------------

void UIUnitSelectUnit::Connect()
{
	kUnitFList->Connect(
		[this] { return _units.shown.size(); }, [this](UICharListSlot& row, int index) { UpdateUnitList(row, index); });
	kOrder->Connect(static_cast<int>(UISortFilterPopup::eType::BattleDetail_Unit), GameInfo::Notes().BattleUnitFilter,
		[this] { InitUnit(); });
}

void UIUnitSelectUnit::SetData(PlanRef plan, std::function<void(int slot)> unitChangeCallback)
{
	_plan = std::move(plan);
	_unitChangeCallback = std::move(unitChangeCallback);
	// Needed before InitUnit, since the rows look up their recommendation here.
	_recUnitTIDList = GetRecommendedIds(_plan->recommended, eRecType::Unit);
	InitUnit();
}

void UIUnitSelectUnit::InitUnit()
{
	RefreshUnit();
	// RefreshUnit has kept the scroll position; this goes back to the start.
	kUnitFList->RefreshAllItem();
}

void UIUnitSelectUnit::RefreshUnit()
{
	const GameInfo& info = GameInfo::Instance();
	_units = ListPickerUnits(info, *_plan, info.BattleUnitFilter, kOrder->isDescending);
	UpdateUnit();
}

void UIUnitSelectUnit::UpdateUnit()
{
	const GameInfo& info = GameInfo::Instance();
	kUnitFList->RefreshNotMoveAllItem();
	kUnitEmptyLabel->SetActive(_units.shown.empty());
	kOrder->Refresh();
	const int owned = static_cast<int>(info.UnitList.size());
	kUnitCountLabel->SetText(GetCurrentMaxString(info, owned, info.UserData.MaxUnitSlot, owned >= info.UserData.MaxUnitSlot));
	const int placed = GetDeckUnitCnt(_plan->deck);
	kAutoSetBtn->SetEnabled(placed < _plan->maxCount);
	kSelectClearBtn->SetEnabled(placed > 0);
}

static int DispositionOf(const UnitRef& unit)
{
	// 0 stands for no unit or no table row, so an empty leader slot is passed on as 0.
	return unit && unit->TableData ? static_cast<int>(unit->TableData->Disposition) : 0;
}

void UIUnitSelectUnit::UpdateUnitList(UICharListSlot& row, int index)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRef& unit = _units.shown[static_cast<size_t>(index)];
	row.UpdateSlot_UnitData(index, unit, _plan->battleType);
	// Captures a UnitRef of its own: `unit` refers into _units.shown, which RefreshUnit replaces.
	row.SetCallBack([this, unit](UICharListSlot&) { OnCallBack_SelUnit(*unit); });
	row.SetPressCallBack(OpenUnitScreen);
	row.SetBan(_units.IsBarred(unit));
	const int slot = _plan->SlotOf(_plan->KeyOf(*unit));
	row.SetSelect(slot != kNoSlot);
	// Slot 0 is numbered 1, and a unit outside the deck shows no number.
	row.SetNumber(slot != kNoSlot, slot + 1);
	// The colour of each row depends on the unit in slot 0, so a change of leader has to repaint
	// the whole list and not just the tapped row.
	row.SetDispositionColor(GetLeaderDispositionColor(info, DispositionOf(_plan->UnitAt(info, 0)), DispositionOf(unit)));
	row.SetRecommend(std::ranges::count(_recUnitTIDList, unit->TableID) > 0);
}

void UIUnitSelectUnit::OnCallBack_SelUnit(const UnitData& unit)
{
	// An empty result ends here without a redraw, while kNoSlot is a value and still reaches the
	// callback.
	if (const std::optional<int> slot = ToggleDeckUnit(GameInfo::Instance(), *_plan, unit))
		_unitChangeCallback(*slot);
}

void UIUnitSelectUnit::OnClick_TutorialFirstUnitSelect(int index)
{
	if (index >= 0 && index < std::ssize(_units.shown))
		OnCallBack_SelUnit(*_units.shown[static_cast<size_t>(index)]);
}

void UIUnitSelectUnit::OnClick_AutoTeamDispose()
{
	// Draws on `eligible`, not on `shown`, which is what the list displays.
	AutoFillDeck(GameInfo::Instance(), *_plan, _units.eligible);
	_unitChangeCallback(kNoSlot);
}

void UIUnitSelectUnit::OnClick_SelectClear()
{
	SetDeckUnits(*_plan, {});
	_unitChangeCallback(kNoSlot);
}

void UIUnitSelectUnit::OnClick_RelationBtn()
{
	// The window may answer after this picker is gone, hence the Ref. The members go into the plan
	// held at that moment, and the redraw follows.
	const auto add = [self = Ref<UIUnitSelectUnit>(this)](const std::vector<UnitRef>& members) {
		if (!self)
			return;
		AddDeckUnits(GameInfo::Instance(), *self->_plan, members);
		self->_unitChangeCallback(kNoSlot);
	};
	FManager::Instance().ShowUI<UIUnitLinkSkillSelectPopup>(
		[plan = _plan, add](UIUnitLinkSkillSelectPopup& popup) { popup.SetData(plan, add); });
}

void UIUnitSelectUnit::OnClick_AddUnitSlot()
{
	const GameInfo& info = GameInfo::Instance();
	if (info.UserData.MaxUnitSlot < info.HaveUnitMaxSlot)
		FManager::Instance().ShowUI<UISlotBuyPopup>([](UISlotBuyPopup& popup) { popup.SetData(eSlotType::UNIT); });
	else
		ShowToast(Text("OnAck_CharSlotMax"));
}
