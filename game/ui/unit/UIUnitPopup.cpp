/*
 * Runs the unit screen: a filtered and sorted list, one selected unit, and the tab that shows it.
 * SetUnitList builds the list, SetSelectUnit_UID picks from it, and Renewal draws lists, tabs and
 * controls from the stored selection. After a rebuild the selection has to be made again, because
 * _selIndex belongs to the old list. Renewal does not load the figure, so whatever changes the
 * unit or its weapon also calls ChangeUnitModel. The growth and weapon panels report back through
 * callbacks that are connected in OnAwake.
 */
#include "game/ui/unit/UIUnitPopup.h"

#include "game/rules/ArtifactPlans.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Decks.h"
#include "game/rules/Growth.h"
#include "game/rules/Names.h"
#include "game/rules/UnitLists.h"
#include "game/screens/Bars.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/unit/UIUnitGrowthUnit.h"
#include "game/ui/unit/UnitPanels.h"

using enum UIUnitPopup::eTabType;

/// For tabs and toggles that the redraw also sets: only a click acts.
static OnEventTabSelect OnClick(std::function<bool(int index)> clicked)
{
	// Renewal sets the tabs with SelectEvent::Enable. Without this test, a handler that calls
	// Renewal could be entered again from inside it.
	return [clicked = std::move(clicked)](int index, SelectEvent cause) { return cause != SelectEvent::Click || clicked(index); };
}

// Life cycle ---------------------------------------------------------------------------------------------------------

void UIUnitPopup::OnAwake()
{
	kMenuTab->EventCallBack = OnClick([this](int index) { return OnCallBack_MainTab(static_cast<eTabType>(index)); });
	kUpgradeTab->EventCallBack =
		OnClick([this](int index) { return OnCallBack_UpgradeTab(static_cast<eUpgradeTabType>(index)); });
	ConnectUnitList();
	ConnectPanels();
}

void UIUnitPopup::ConnectUnitList()
{
	// Both lists show the same units through the same row function; _isUnitWideShow decides which
	// of them is refreshed.
	for (FList* list : { kUnitFList, kWideUnitFList })
		list->Connect(
			[this] { return _filteredUnitList.size(); }, [this](UICharListSlot& row, int index) { UpdateUnitFList(row, index); });
	kOrderToggle->EventCallBack = OnClick([this](int index) {
		_isDescending = index == FToggle::ON;
		SetUnitList();
		// The new order moves the unit to another index, so it is found again by its UID.
		SetSelectUnit_UID(SelectedUID());
		_isRefreshScroll = true;
		if (_selectTab == Weapon) // the choice is back at the equipped weapon
			ChangeUnitModel();
		Renewal();
		return true;
	});
	kFilterToggle->EventCallBack = OnClick([this](int) {
		OpenFilter();
		// The toggle shows whether a filter is in force, not what was tapped; ShowUnitList sets
		// it.
		return false;
	});
	for (const auto& [toggle, type] :
		{ std::pair{ kRecLevelSortToggle, eUnitSortType::Level }, std::pair{ kRecRaritySortToggle, eUnitSortType::Rarity } })
		toggle->EventCallBack = OnClick([this, sortType = type](int index) {
			// Both toggles write the one SortType, so switching one on replaces the other, and
			// switching it off goes back to BattlePower.
			_filterData.SortType = static_cast<int>(index == FToggle::ON ? sortType : eUnitSortType::BattlePower);
			OnCallBack_ApplyFilter(_filterData);
			return true;
		});
	// The same bits mean rarities on the skill tab and grades elsewhere. ShowQuickFilter has to
	// make the same distinction.
	kRecFilterUnit->EventCallBack = [this](eFilter bits) {
		(_selectTab == Skill ? _filterData.Rarity() : _filterData.Grade()) = bits;
		OnCallBack_ApplyFilter(_filterData);
	};
}

void UIUnitPopup::ConnectPanels()
{
	kWeaponRoot->Connect([this] {
		ChangeUnitModel();
		Renewal();
		PlayAnimtion("TAP_UnitPopup_WeaponTab");
	});
	kGrowthUnit->Connect({
		.skillTapped = [this](int index) { OnCallBack_SkillSlot(index); },
		.listToggled =
			[this] {
				// Both lists lie over the figure, so the material list pushes the wide one away. A
				// full Renewal would call Show on the growth unit while it is still opening its
				// list.
				if (_isUnitWideShow && kGrowthUnit->IsMaterialListOpen())
				{
					PlayWideListAnimation(false);
					ShowUnitList();
				}
				ShowFigureControls();
			},
		.grown = [this](const GrowthStep& step) { OnCallBack_Grown(step); },
		.powerChanged = [this](int before, int after) { kStatsChangeUnit->SetUnit(before, after); },
	});
}

void UIUnitPopup::InitData()
{
	// With 0 no particular unit is asked for: SetSelectUnit_UID takes the first of the list when
	// it does not find the UID.
	SetData(0, Information);
	_upgradeTab = eUpgradeTabType::LevelUp;
}

void UIUnitPopup::SetData(int64_t unitUID, eTabType tab)
{
	_focusUnitUID = unitUID;
	_selectTab = tab;
}

void UIUnitPopup::SetData(const GrowthStep& step)
{
	// Page 0 is the information tab and the growth kinds follow it, so eGrowth::Grade gives page
	// 2, the GradeUp tab. SetPreset sets the focus back to 0, so the UID must be stored after it.
	SetPreset(static_cast<int>(step.kind) + 1);
	_focusUnitUID = step.unit->UnitUID;
}

void UIUnitPopup::SetPreset(int page)
{
	using enum eUpgradeTabType;
	// Each page names an upgrade tab, even where that tab is not in sight, so none is left over
	// from the last visit.
	static const std::vector<std::pair<eTabType, eUpgradeTabType>> kPages = { { Information, LevelUp }, { Upgrade, LevelUp },
		{ Upgrade, GradeUp }, { Upgrade, EvoUp }, { Skill, LevelUp } };
	const auto [tab, upgradeTab] = ClampedValueAt(kPages, page);
	SetData(0, tab);
	_upgradeTab = upgradeTab;
}

void UIUnitPopup::InitComponent()
{
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	_filterData.Reset();
	_isDescending = true;
	kGrowthUnit->HideMaterialSelectPopup(false);
	// The selection is made from the list and the figure from the selection, so these three calls
	// keep their order.
	SetUnitList();
	SetSelectUnit_UID(_focusUnitUID);
	ChangeUnitModel();
	// Plays the closing clip and jumps to its end, so the wide list starts shut without sliding.
	PlayWideListAnimation(false);
	kWideUnitAni->SetNormalizedTime(1);
	kWeaponRoot->HideEffectList();
	kStatsChangeUnit->SetActive(false);
}

void UIUnitPopup::ReEnable()
{
	FComponent::ReEnable();
	// SetSelectUnit_UID hands the unit to the weapon panel again, which puts the choice back at
	// the equipped weapon. It is therefore remembered here and restored below.
	const int weapon = kWeaponRoot->ChosenWeaponID();
	SetUnitList();
	SetSelectUnit_UID(SelectedUID());
	kWeaponRoot->Choose(weapon); // it may just have been forged
	LobbyUnitManager::Instance().ReEnableUnit(*kLobbyUnit);
	kStatsChangeUnit->SetActive(false);
	ChangeUnitModel();
	Renewal();
}

Task UIUnitPopup::ShowAnimation(bool isOpen, bool isPlayAnim)
{
	if (IsPlayAnimtion()) // a tab that is still sliding in would stay where it is
		UIAni->SetNormalizedTime(1);
	return FComponent::ShowAnimation(isOpen, isPlayAnim);
}

bool UIUnitPopup::IsBackButton()
{
	// The back key first closes an open material list, and returning false keeps the popup. The
	// Renewal is needed because closing the list has emptied the choice that the slots still show.
	if (!kGrowthUnit->IsMaterialListOpen())
		return true;
	kGrowthUnit->HideMaterialSelectPopup(true);
	Renewal();
	return false;
}

void UIUnitPopup::CloseUI()
{
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
	ClearNewMarks(); // first: the page below shows a red dot for them
	FComponent::CloseUI();
}

void UIUnitPopup::OnFrame()
{
	// This takes no marks away; ClearNewMarks does that, for example when the popup closes.
	_seen.Look(_isUnitWideShow ? *kWideUnitFList : *kUnitFList, GameInfo::Instance().NewUnitList,
		[this](int i) { return _filteredUnitList[static_cast<size_t>(i)]->UnitUID; });
}

void UIUnitPopup::OnDeactivated()
{
	if (!GetWorld().IsQuitting())
		ClearNewMarks();
}

void UIUnitPopup::ClearNewMarks()
{
	_seen.TakeFrom(GameInfo::Notes().NewUnitList, [](int64_t uid) { return GameInfo::Instance().UnitList.Look(uid) != nullptr; });
}

// List and selection -------------------------------------------------------------------------------------------------

void UIUnitPopup::SetUnitList()
{
	const GameInfo& info = GameInfo::Instance();
	// A lambda because it may have to run twice, the second time after the filter has been reset.
	const auto filtered = [&] {
		std::vector<UnitRef> units = FilterUnitList(info.UnitList.Items(), _filterData);
		// The tabs read TableData without a test, so a unit without a table row must not get into
		// the list.
		std::erase_if(units, [](const UnitRef& unit) { return !unit->TableData; });
		return units;
	};
	_filteredUnitList = filtered();
	// A filter that leaves nobody is dropped with a message. An empty list without a filter is
	// accepted, and the selection is then null.
	if (_filteredUnitList.empty() && _filterData.IsFiltered())
	{
		_filterData.Reset();
		_filteredUnitList = filtered();
		ShowToast(Text("UnitSell_FilterSetEmpty"));
	}
	SortUnitList(info, static_cast<eUnitSortType>(_filterData.SortType), _filteredUnitList, !_isDescending);
}

void UIUnitPopup::SetSelectUnit_UID(int64_t uid)
{
	// A unit that was filtered out or sold is not found either, and the first one takes its place.
	const auto found = std::ranges::find(_filteredUnitList, uid, &UnitData::UnitUID);
	SetSelectUnit_Index(found != _filteredUnitList.end() ? static_cast<int>(found - _filteredUnitList.begin()) : 0);
}

void UIUnitPopup::SetSelectUnit_Index(int index)
{
	// The outer max has to be applied last: an empty list gives -1 from the min, and then 0. With
	// 3 units an index of 7 becomes 2.
	_selIndex = std::max(std::min(index, static_cast<int>(_filteredUnitList.size()) - 1), 0);
	_selUnitData = _filteredUnitList.empty() ? nullptr : _filteredUnitList[static_cast<size_t>(_selIndex)];
	// Goes back to the first skill even if the same unit is selected again.
	_selSkillIndex = 0;
	kWeaponRoot->SetUnit(_selUnitData);
	// The open tab may not suit the new unit. Falling back to Information matters most for
	// Relation, because ShowTab dereferences the relation without a test.
	if (_selUnitData && !GetTabRefusal(_selectTab, *_selUnitData).empty())
		_selectTab = Information;
}

void UIUnitPopup::ShowSelection()
{
	ChangeUnitModel();
	_isRefreshScroll = true;
	Renewal();
}

void UIUnitPopup::ChangeUnitModel()
{
	if (!_selUnitData)
		return;
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	// On the weapon tab the figure holds the weapon chosen there, which need not be the equipped
	// one.
	const bool isWeapon = _selectTab == Weapon;
	const eAnimation idle = isWeapon ? config.LobbyWeaponIdleAni : config.LobbyInitIdleAni;
	// An empty greeting list would have no front, so the idle animation takes its place.
	const eAnimation greeting = config.LobbyRandIdleAniList.empty() ? idle : config.LobbyRandIdleAniList.front();
	const eAnimation start = isWeapon ? config.LobbyWeaponChangeAni : greeting;
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	stage.InitLobbyUnit(*kLobbyUnit, *_selUnitData->TableData,
		{ .weaponTID = isWeapon ? kWeaponRoot->ChosenWeaponID() : _selUnitData->EquipWeaponTID,
			.awakeAnim = start,
			.light = isWeapon ? LightStatus::Weapon : LightStatus::Lobby });
	stage.ChangeUnitAnimation(start, idle);
}

// Returns the text key of the reason, or an empty view if the tab may be opened. The views point
// to literals and stay valid. SetSelectUnit_Index uses the answer silently, IsCheckTabUnit with a
// toast.
std::string_view UIUnitPopup::GetTabRefusal(eTabType tab, const UnitData& unit)
{
	const GameInfo& info = GameInfo::Instance();
	if (tab == Relation && !FindUnitRelationOf(info, unit.TableID))
		return "Msg_UnitPanel_HasNotRelation";
	return tab == Weapon && !unit.IsHaveUnitWeapon(info) ? "OnAutoTeamDisposeFailed" : "";
}

bool UIUnitPopup::IsCheckTabUnit(eTabType tab, const UnitData& unit)
{
	const std::string_view refusal = GetTabRefusal(tab, unit);
	if (!refusal.empty())
		ShowToast(Text(refusal));
	return refusal.empty();
}

GrowthStep UIUnitPopup::CurrentStep() const
{
	// Indexed by eUpgradeTabType, so the order must follow LevelUp, GradeUp, EvoUp. The unit in
	// the step is null when nobody is selected, so ShowTab leaves before it would ask for one.
	static constexpr eGrowth kByUpgradeTab[] = { eGrowth::Level, eGrowth::Grade, eGrowth::Evolution };
	return { _selectTab == Skill ? eGrowth::Skill : kByUpgradeTab[static_cast<int>(_upgradeTab)], _selUnitData, _selSkillIndex };
}

// Drawing ------------------------------------------------------------------------------------------------------------

bool UIUnitPopup::IsRevealing() const { return kGrowthUnit->IsCelebrating(); }

void UIUnitPopup::Renewal()
{
	if (_selUnitData && !GameInfo::Instance().UnitList.Look(SelectedUID())) // sold from a popup above
		return OnCallBack_SellResult();
	ClearMarksOfUsedThings();
	kMenuTab->SetTab(static_cast<int>(_selectTab), SelectEvent::Enable);
	kUpgradeTab->SetTab(static_cast<int>(_upgradeTab), SelectEvent::Enable);
	ShowUnitList();
	ShowQuickFilter();
	ShowTab();
	// Comes after ShowTab, which may refit an open material list to another step. That changes the
	// height read here without a call to listToggled.
	ShowFigureControls();
}

void UIUnitPopup::ShowUnitList()
{
	const GameInfo& info = GameInfo::Instance();
	FList& list = _isUnitWideShow ? *kWideUnitFList : *kUnitFList;
	SetActive(kUnitFList, !_isUnitWideShow);
	// The flag is used up by one drawing: the list jumps to the selected unit once, and later
	// redraws do not focus it again.
	if (std::exchange(_isRefreshScroll, false))
	{
		list.RefreshAllItem();
		list.SpringSetFocus(_selIndex, 0.5f, true); // at the start, nobody would think of those before him
	}
	else
		list.RefreshNotMoveAllItem();
	const int owned = static_cast<int>(info.UnitList.size());
	kUnitCountLabel->SetText(GetCurrentMaxString(info, owned, info.UserData.MaxUnitSlot, owned >= info.UserData.MaxUnitSlot));
	kWideOpenSpr->SetFlip(_isUnitWideShow ? eFlip::Horizontal : eFlip::None);
	kOrderToggle->SetToggle(_isDescending);
	kFilterToggle->SetToggle(_filterData.IsFiltered());
}

void UIUnitPopup::UpdateUnitFList(UICharListSlot& row, int index)
{
	const UnitRef& unit = _filteredUnitList[static_cast<size_t>(index)];
	row.UpdateSlot_UnitData(index, unit);
	row.SetCallBack([this](UICharListSlot& tapped) { OnCallBack_CharListSlot(tapped); });
	row.SetLock(unit->IsLock);
	row.SetNew(std::ranges::count(GameInfo::Instance().NewUnitList, unit->UnitUID) > 0);
	row.SetSelect(unit == _selUnitData);
	if (Object* marker = row.Owner().FindChild("SelectAnimation")) // only the narrow list has one
		marker->SetActive(unit == _selUnitData);
}

void UIUnitPopup::ShowQuickFilter()
{
	const bool isSkill = _selectTab == Skill;
	// Any other sort type, such as BattlePower, leaves both toggles off.
	const auto sortType = static_cast<eUnitSortType>(_filterData.SortType);
	kRecSortFilterRoot->SetActive(isSkill || _selectTab == Upgrade);
	kRecLevelSortToggle->SetActive(!isSkill);
	kRecLevelSortToggle->SetToggle(sortType == eUnitSortType::Level);
	kRecRaritySortToggle->SetActive(isSkill);
	kRecRaritySortToggle->SetToggle(sortType == eUnitSortType::Rarity);
	if (isSkill)
		kRecFilterUnit->SetFilter(UIFilterUnit::Rarities(), _filterData.Rarity());
	else
		kRecFilterUnit->SetFilter(UIFilterUnit::Grades(), _filterData.Grade());
}

/// The wide list and the material list lie over the figure, and what they cover must not take taps. Above a low list there
/// is room for her name.
void UIUnitPopup::ShowFigureControls()
{
	constexpr int kLowList = 160, kGap = 8;
	constexpr float kNameY = -304;
	const bool isFree = _selUnitData && _selectTab != Relation && !_isUnitWideShow;
	kLobbyUnit->SetActive(isFree); // hats and hair would stick out above the wide list
	kTopRoot->SetActive(isFree);
	// This is 0 while the list is closed, and the name then stays at -304.
	const int hidden = kGrowthUnit->MaterialListHeight();
	const bool isLow = hidden <= kLowList;
	kBottomRoot->SetActive(isFree && isLow);
	// A list with a single item is 144 high, so the name rises by 152 to -152. A single unit needs
	// 196, which is above kLowList, and the name is hidden instead.
	const float raised = isLow && hidden > 0 ? static_cast<float>(hidden + kGap) : 0;
	kBottomRoot->SetLocalPosition(Vec3(kBottomRoot->LocalPosition().x, kNameY + raised, 0));
	kEquipmentCoreObj->SetActive(isFree && _selectTab == Information);
	kBulkGradeUpBtn->SetActive(_selectTab == Upgrade && _upgradeTab == eUpgradeTabType::GradeUp);
}

void UIUnitPopup::ShowTab()
{
	// False for each tab while nobody is selected, which hides all the panels at once.
	const auto shows = [this](eTabType tab) { return _selUnitData && _selectTab == tab; };
	kNoUnitObj->SetActive(!_selUnitData);
	SetActive(kMenuTab, _selUnitData != nullptr);
	SetActive(kUpgradeTab, shows(Upgrade));
	kUnitInfoRoot->SetActive(shows(Information));
	kWeaponRoot->SetActive(shows(Weapon));
	kRelationRoot->SetActive(shows(Relation));
	kGrowthUnit->SetActive(shows(Upgrade) || shows(Skill));
	// Leaving the growth tabs also empties the choice. A list left open would still report its
	// height and keep the name raised or hidden on the other tabs.
	if (!shows(Upgrade) && !shows(Skill))
		kGrowthUnit->HideMaterialSelectPopup(false);
	if (!_selUnitData)
		return;

	for (Label* label : { kNameLabel, kWideNameLabel })
		label->SetText(Text(_selUnitData->TableData->Name));
	const GameInfo& info = GameInfo::Instance();
	const bool canAwaken = IsInAnyDeck(info, _selUnitData->UnitUID) && CanAwaken(info, _selUnitData); // the others can wait
	kUpgradeNoticeObj->SetActive(canAwaken);
	kEvoUpNoticeObj->SetActive(canAwaken);
	kRareUnit->UpdateSlot(_selUnitData->Grade, _selUnitData->Evolution, false);
	kUnitLockSpr->SetSprite(_selUnitData->IsLock ? "btn_Lock" : "btn_Unlock");
	switch (_selectTab)
	{
	case Information:
		kEquipmentCoreObj->SetEquipInfo(_selUnitData, IsFromStart());
		return kUnitInfoRoot->SetUnitInfo(_selUnitData);
	case Upgrade:
	case Skill:
		return kGrowthUnit->Show(CurrentStep());
	case Weapon:
		return kWeaponRoot->SetWeaponInfo();
	case Relation:
		return kRelationRoot->SetRelationInfo(*FindUnitRelationOf(info, _selUnitData->TableID));
	}
}

void UIUnitPopup::PlayWideListAnimation(bool isOpen)
{
	// Sets the state and plays the clip, but draws nothing; the caller has to redraw. The scroll
	// flag is set because the list now coming into sight has its own position, which may be far
	// from the selected unit.
	_isUnitWideShow = isOpen;
	_isRefreshScroll = true;
	kWideUnitAni->Play(isOpen ? "UnitPopupLeftListOpen" : "UnitPopupLeftListClose");
}
