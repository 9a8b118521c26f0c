/*
 * Shows the book's units and weapons as two lists built on one base. The base handles the weekday
 * tabs, the filter, the registered count and the new marks, and asks the derived list for its
 * kind, its rows and whether an id is released. Renewal has BuildList fill _filteredList and
 * return the ids in the same order; the row callbacks read the first by index, the new marks the
 * second. The marks are noted every frame and taken away when the list closes or is deactivated.
 * Filter and marks live in the game's notes, reached through the references in Kind.
 */
#include "game/ui/book/BookListPopups.h"

#include "game/rules/BookLists.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/SummonRules.h"
#include "game/screens/UIEffects.h"
#include "game/state/BookData.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/book/UIBookPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/Taps.h"

// Keeps the order, so ids[i] belongs to rows[i]; OnFrame depends on that to turn a row number into
// an id.
template <class Row>
static std::vector<int> IdsOf(const std::vector<const Row*>& rows)
{
	std::vector<int> ids;
	for (const Row* row : rows)
		ids.push_back(row->ID);
	return ids;
}

// Rows ----------------------------------------------------------------------------------------------------------------

void UIBookUnitListSlot::UpdateSlot(const UnitRow& unit, std::function<void()> callback)
{
	const GameInfo& info = GameInfo::Instance();
	// One state decides three things below: which sprite carries the class, whether the max-level
	// object plays, and part of the reward notice.
	const UnitMaxLvData::eState state = GetMaxLevelState(info, unit.ID);
	kUnitSlot->UpdateSlot(0, eREWARDTYPE::UNIT, unit.ID, 0);
	kUnitSlot->SetCallBack([callback = std::move(callback)](UIItemListSlot&) { callback(); });
	kUnitNameLabel->SetText(Text(unit.Name));
	kNumberLabel->SetText(Format("{0:D3}", unit.BookIdx));
	kLockObj->SetActive(!info.CheckBook(eREWARDTYPE::UNIT, unit.ID));
	// The plain class sprite gets a name only while the state is NotYet. After that kLvMaxClassSpr
	// shows the class instead.
	ShowSprite(kUnitClassSprite, state == UnitMaxLvData::NotYet ? GetUnitClassTypeSprName(unit.ClassType) : "");
	// Switched off first, because the slot can be updated again for another unit and would
	// otherwise keep the former one's emblem.
	kLvMaxObj->SetActive(false);
	if (state != UnitMaxLvData::NotYet)
	{
		kLvMaxClassSpr->SetSprite(GetBookUnitClassTypeSprName(static_cast<int>(unit.ClassType)));
		TweenerPlay(*kLvMaxObj);
	}
	// Two reasons share this mark: a max-level reward waiting to be taken, or a unit that is ready
	// to join.
	kRewardNoticeObj->SetActive(state == UnitMaxLvData::CanGetReward || IsReadyToJoin(info, unit));
	kNewObj->SetActive(std::ranges::count(info.NewBookUnitList, unit.ID) > 0);
}

void UIBookWeaponListSlot::UpdateSlot(const UnitWeaponRow& weapon, std::function<void()> callback)
{
	const GameInfo& info = GameInfo::Instance();
	kWeaponSlot->UpdateSlot(0, eREWARDTYPE::UNITWEAPON, weapon.ID, 1);
	kWeaponSlot->SetCallBack([callback = std::move(callback)](UIItemListSlot&) { callback(); });
	kWeaponNameLabel->SetText(Text(weapon.Name));
	kNumberLabel->SetText(Format("{0:D3}", weapon.BookIdx));
	kLockObj->SetActive(!info.CheckBook(eREWARDTYPE::UNITWEAPON, weapon.ID));
	kNewObj->SetActive(std::ranges::count(info.NewBookWeaponList, weapon.ID) > 0);
}

// Both lists ----------------------------------------------------------------------------------------------------------

void BookListPopup::OnAwake()
{
	// exchange stores the new tab and returns the old one. A tap on the open tab finds them equal
	// and returns false without a rebuild; going from 2 to 3 renews the list from its start.
	OnTabTap(*kDispositionTab, [this](int index) {
		if (std::exchange(_selectDispTab, index) == index)
			return false;
		RenewalFromStart();
		PlayAnimtion("TAP_BookPopup");
		return true;
	});
	// The tap just opens the filter window. Renewal sets the toggle, from whether the stored
	// filter hides anything.
	OnToggleTap(*kFilterToggle, [this](bool) {
		OpenFilter();
		return false;
	});
}

// The member is already 0 when SetTab runs, so the index and the tab widget agree.
void BookListPopup::InitComponent() { kDispositionTab->SetTab(_selectDispTab = 0); }

void BookListPopup::ReEnable()
{
	FComponent::ReEnable();
	// Draws the rows again from the lists already built, so that locks, notices and new marks
	// follow what changed while a page was open.
	kBookFList->RefreshNotMoveAllItem();
}

void BookListPopup::OnFrame()
{
	// The lambda turns a row number into an id, so _ids must match the rows that the list shows.
	_seen.Look(*kBookFList, GetKind().newMarks, [this](int i) { return _ids[static_cast<size_t>(i)]; });
}

void BookListPopup::ClearNewMarks()
{
	// IsReleased looks at the book index and not at the tab or filter. Marks are 64-bit while
	// table ids are int, hence the cast.
	_seen.TakeFrom(GetKind().newMarks, [this](int64_t id) { return IsReleased(static_cast<int>(id)); });
}

void BookListPopup::CloseUI()
{
	ClearNewMarks(); // first: the page below shows a red dot for them
	FComponent::CloseUI();
}

// Covers leaving the screen without CloseUI. While the world is quitting the game state is left
// alone.
void BookListPopup::OnDeactivated()
{
	if (!GetWorld().IsQuitting())
		ClearNewMarks();
}

void BookListPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const Kind kind = GetKind();
	kFilterToggle->SetToggle(kind.filter.IsFiltered());
	// The tab index is cast straight to the disposition, so the tabs must stand in the order of
	// the enum.
	_ids = BuildList(static_cast<eUnitDispositionType>(_selectDispTab));
	// Both numbers are counted over the listed ids, and only the open tab gets a new label: 12
	// registered of 40 listed hands over 12 and 40.
	const auto registered = std::ranges::count_if(_ids, [&](int id) { return info.CheckBook(kind.type, id); });
	kDispositionTab->SetTabLabel(
		_selectDispTab, GetCurrentMaxString(info, static_cast<int>(registered), static_cast<int>(_ids.size())));
	kEmptyObj->SetActive(_ids.empty());
	Refresh(*kBookFList);
}

void BookListPopup::OpenFilter()
{
	// The filter window may outlast this list, so the callback holds a Ref and checks it. Copy
	// writes through Kind's reference into the notes, which keeps the filter after the list
	// closes.
	const auto apply = [self = Ref<BookListPopup>(this)](const FilterData& filter) {
		if (!self)
			return;
		self->GetKind().filter.Copy(filter);
		self->RenewalFromStart();
	};
	// The capture copies the filter, so the stored one stays as it is until apply runs.
	Manager().ShowUI<UISortFilterPopup>([apply, type = GetKind().filterType, filter = GetKind().filter](
											UISortFilterPopup& popup) { popup.SetData(type, filter, apply); });
}

// Units ---------------------------------------------------------------------------------------------------------------

BookListPopup::Kind UIBookUnitPopup::GetKind() const
{
	ScreenNotes& notes = GameInfo::Notes();
	return { eREWARDTYPE::UNIT, UISortFilterPopup::eType::Book_Unit, notes.BookUnitFilter, notes.NewBookUnitList };
}

std::vector<int> UIBookUnitPopup::BuildList(eUnitDispositionType disposition)
{
	// The assignment yields _filteredList itself, so rows and ids come from the same result.
	return IdsOf(_filteredList = GetBookUnits(GameInfo::Instance(), disposition));
}

bool UIBookUnitPopup::IsReleased(int id) const
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRow* unit = info.GameTable->FindUnit(id);
	// An id that the table lacks counts as not released.
	return unit && info.IsEnableBookIndex(unit->BookIdx);
}

void UIBookUnitPopup::OnAwake()
{
	BookListPopup::OnAwake();
	kBookFList->Connect([this] { return _filteredList.size(); },
		[this](UIBookUnitListSlot& row, int index) {
			const UnitRow& unit = *_filteredList[static_cast<size_t>(index)];
			// Captures the id and not the row, as _filteredList may be rebuilt before the tap. The
			// list is read at the tap, and Open gets a copy of it.
			row.UpdateSlot(unit, [this, id = unit.ID] { UIBookUnitDetailPopup::Open(id, _filteredList); });
		});
}

void UIBookUnitPopup::OnClick_LvMaxInfo() { UIBookMaxBonusPopup::Open(eClassType::Class_ATK); }

// Weapons -------------------------------------------------------------------------------------------------------------

BookListPopup::Kind UIBookWeaponPopup::GetKind() const
{
	ScreenNotes& notes = GameInfo::Notes();
	return { eREWARDTYPE::UNITWEAPON, UISortFilterPopup::eType::Book_Weapon, notes.BookWeaponFilter, notes.NewBookWeaponList };
}

std::vector<int> UIBookWeaponPopup::BuildList(eUnitDispositionType disposition)
{
	// Rows and ids are renewed together, as for units.
	return IdsOf(_filteredList = GetBookWeapons(GameInfo::Instance(), disposition));
}

bool UIBookWeaponPopup::IsReleased(int id) const
{
	const GameInfo& info = GameInfo::Instance();
	const UnitWeaponRow* weapon = info.GameTable->FindUnitWeapon(id);
	return weapon && info.IsEnableBookIndex(weapon->BookIdx);
}

void UIBookWeaponPopup::OnAwake()
{
	BookListPopup::OnAwake();
	kBookFList->Connect([this] { return _filteredList.size(); },
		[this](UIBookWeaponListSlot& row, int index) {
			const UnitWeaponRow& weapon = *_filteredList[static_cast<size_t>(index)];
			// The id is captured by value here too, for the same reason as in the unit list.
			row.UpdateSlot(weapon, [this, id = weapon.ID] { UIBookWeaponDetailPopup::Open(id, _filteredList); });
		});
}
