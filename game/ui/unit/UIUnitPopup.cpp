#include "game/ui/unit/UIUnitPopup.h"

#include "game/requests/UnitRequests.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/UnitLists.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/framework/Bars.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/unit/UIUnitGrowthUnit.h"
#include "game/ui/unit/UnitPanels.h"

using enum UIUnitPopup::eTabType;

/// For tabs and toggles that the redraw also sets: only a click acts.
static OnEventTabSelect OnClick(std::function<bool(int index)> clicked)
{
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
	for (FList* list : { kUnitFList, kWideUnitFList })
		list->Connect(
			[this] { return _filteredUnitList.size(); }, [this](UICharListSlot& row, int index) { UpdateUnitFList(row, index); });
	kOrderToggle->EventCallBack = OnClick([this](int index) {
		_isDescending = index == FToggle::ON;
		SetUnitList();
		SetSelectUnit_UID(SelectedUID());
		_isRefreshScroll = true;
		if (_selectTab == Weapon) // the choice is back at the equipped weapon
			ChangeUnitModel();
		Renewal();
		return true;
	});
	kFilterToggle->EventCallBack = OnClick([this](int) {
		OpenFilter();
		return false;
	});
	for (const auto& [toggle, type] :
		{ std::pair{ kRecLevelSortToggle, eUnitSortType::Level }, std::pair{ kRecRaritySortToggle, eUnitSortType::Rarity } })
		toggle->EventCallBack = OnClick([this, sortType = type](int index) {
			_filterData.SortType = static_cast<int>(index == FToggle::ON ? sortType : eUnitSortType::BattlePower);
			OnCallBack_ApplyFilter(_filterData);
			return true;
		});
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
	SetData(0, Information);
	_upgradeTab = eUpgradeTabType::LevelUp;
}

void UIUnitPopup::SetData(int64_t unitUID, eTabType tab)
{
	_focusUnitUID = unitUID;
	_selectTab = tab;
}

void UIUnitPopup::InitComponent()
{
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	_filterData.Reset();
	_isDescending = true;
	kGrowthUnit->HideMaterialSelectPopup(false);
	SetUnitList();
	SetSelectUnit_UID(_focusUnitUID);
	ChangeUnitModel();
	PlayWideListAnimation(false);
	kWideUnitAni->SetNormalizedTime(1);
	kWeaponRoot->HideEffectList();
	kStatsChangeUnit->SetActive(false);
}

void UIUnitPopup::ReEnable()
{
	FComponent::ReEnable();
	SetUnitList();
	SetSelectUnit_UID(SelectedUID());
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

void UIUnitPopup::CloseUI()
{
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
	GameInfo::Instance().NewUnitList.clear();
	FComponent::CloseUI();
}

void UIUnitPopup::OnDeactivated()
{
	if (!GetWorld().IsQuitting())
		GameInfo::Instance().NewUnitList.clear();
}

// List and selection -------------------------------------------------------------------------------------------------

void UIUnitPopup::SetUnitList()
{
	const GameInfo& info = GameInfo::Instance();
	const auto filtered = [&] {
		std::vector<UnitRef> units = FilterUnitList(info.UnitList.Items(), _filterData);
		std::erase_if(units, [](const UnitRef& unit) { return !unit->TableData; });
		return units;
	};
	_filteredUnitList = filtered();
	if (_filteredUnitList.empty() && _filterData.IsFiltered())
	{
		_filterData.Reset();
		_filteredUnitList = filtered();
		info.Ports.ShowToast(Text("UnitSell_FilterSetEmpty"));
	}
	SortUnitList(info, static_cast<eUnitSortType>(_filterData.SortType), _filteredUnitList, !_isDescending);
}

void UIUnitPopup::SetSelectUnit_UID(int64_t uid)
{
	const auto found = std::ranges::find(_filteredUnitList, uid, &UnitData::UnitUID);
	SetSelectUnit_Index(found != _filteredUnitList.end() ? static_cast<int>(found - _filteredUnitList.begin()) : 0);
}

void UIUnitPopup::SetSelectUnit_Index(int index)
{
	_selIndex = std::max(std::min(index, static_cast<int>(_filteredUnitList.size()) - 1), 0);
	_selUnitData = _filteredUnitList.empty() ? nullptr : _filteredUnitList[static_cast<size_t>(_selIndex)];
	_selSkillIndex = 0;
	kWeaponRoot->SetUnit(_selUnitData);
	if (_selectTab == Relation && _selUnitData && !GetTabRefusal(Relation, *_selUnitData).empty())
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
	const bool isWeapon = _selectTab == Weapon;
	const eAnimation idle = isWeapon ? config.LobbyWeaponIdleAni : config.LobbyInitIdleAni;
	const eAnimation greeting = config.LobbyRandIdleAniList.empty() ? idle : config.LobbyRandIdleAniList.front();
	const eAnimation start = isWeapon ? config.LobbyWeaponChangeAni : greeting;
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	stage.InitLobbyUnit(*kLobbyUnit, *_selUnitData->TableData,
		{ .weaponTID = isWeapon ? kWeaponRoot->ChosenWeaponID() : _selUnitData->EquipWeaponTID,
			.awakeAnim = start,
			.light = isWeapon ? LightStatus::Weapon : LightStatus::Lobby });
	stage.ChangeUnitAnimation(start, idle);
}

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
		GameInfo::Instance().Ports.ShowToast(Text(refusal));
	return refusal.empty();
}

GrowthStep UIUnitPopup::CurrentStep() const
{
	static constexpr eGrowth kByUpgradeTab[] = { eGrowth::Level, eGrowth::Grade, eGrowth::Evolution };
	return { _selectTab == Skill ? eGrowth::Skill : kByUpgradeTab[static_cast<int>(_upgradeTab)], _selUnitData, _selSkillIndex };
}

// Drawing ------------------------------------------------------------------------------------------------------------

void UIUnitPopup::Renewal()
{
	if (_selUnitData && !GameInfo::Instance().UnitList.Look(SelectedUID())) // sold from a popup above
		return OnCallBack_SellResult();
	Manager().RenewalTopUI();
	kMenuTab->SetTab(static_cast<int>(_selectTab), SelectEvent::Enable);
	kUpgradeTab->SetTab(static_cast<int>(_upgradeTab), SelectEvent::Enable);
	ShowUnitList();
	ShowQuickFilter();
	ShowTab();
	ShowFigureControls();
}

void UIUnitPopup::ShowUnitList()
{
	const GameInfo& info = GameInfo::Instance();
	FList& list = _isUnitWideShow ? *kWideUnitFList : *kUnitFList;
	SetActive(kUnitFList, !_isUnitWideShow);
	if (std::exchange(_isRefreshScroll, false))
	{
		list.RefreshAllItem();
		list.SpringSetFocus(_selIndex, 0, true);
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

/// The wide list and the material list lie over the figure, and what they cover must not take taps.
void UIUnitPopup::ShowFigureControls()
{
	const bool isFree = _selUnitData && _selectTab != Relation && !_isUnitWideShow;
	kLobbyUnit->SetActive(isFree); // hats and hair would stick out above the wide list
	kTopRoot->SetActive(isFree);
	kBottomRoot->SetActive(isFree && !kGrowthUnit->IsMaterialListOpen());
	kEquipmentCoreObj->SetActive(isFree && _selectTab == Information);
	kBulkGradeUpBtn->SetActive(_selectTab == Upgrade && _upgradeTab == eUpgradeTabType::GradeUp);
}

void UIUnitPopup::ShowTab()
{
	const auto shows = [this](eTabType tab) { return _selUnitData && _selectTab == tab; };
	kNoUnitObj->SetActive(!_selUnitData);
	SetActive(kMenuTab, _selUnitData != nullptr);
	SetActive(kUpgradeTab, shows(Upgrade));
	kUnitInfoRoot->SetActive(shows(Information));
	kWeaponRoot->SetActive(shows(Weapon));
	kRelationRoot->SetActive(shows(Relation));
	kGrowthUnit->SetActive(shows(Upgrade) || shows(Skill));
	if (!shows(Upgrade) && !shows(Skill))
		kGrowthUnit->HideMaterialSelectPopup(false);
	if (!_selUnitData)
		return;

	kNameLabel->SetText(Text(_selUnitData->TableData->Name));
	kRareUnit->UpdateSlot(_selUnitData->Grade, _selUnitData->Evolution, false);
	kUnitLockSpr->SetSprite(_selUnitData->IsLock ? "btn_Lock" : "btn_Unlock");
	switch (_selectTab)
	{
	case Information:
		kEquipmentCoreObj->SetEquipInfo(_selUnitData);
		return kUnitInfoRoot->SetUnitInfo(_selUnitData);
	case Upgrade:
	case Skill:
		return kGrowthUnit->Show(CurrentStep());
	case Weapon:
		return kWeaponRoot->SetWeaponInfo();
	case Relation:
		return kRelationRoot->SetRelationInfo(*FindUnitRelationOf(GameInfo::Instance(), _selUnitData->TableID));
	}
}

void UIUnitPopup::PlayWideListAnimation(bool isOpen)
{
	_isUnitWideShow = isOpen;
	_isRefreshScroll = true;
	kWideUnitAni->Play(isOpen ? "UnitPopupLeftListOpen" : "UnitPopupLeftListClose");
}

// Tabs ---------------------------------------------------------------------------------------------------------------

bool UIUnitPopup::OnCallBack_MainTab(eTabType tab)
{
	if (IsPlayAnimtion() || tab == _selectTab || !_selUnitData || !IsCheckTabUnit(tab, *_selUnitData))
		return false;
	const eTabType before = std::exchange(_selectTab, tab);
	if (tab == Weapon || before == Weapon || before == Relation)
	{
		SetSelectUnit_Index(_selIndex);
		ChangeUnitModel();
	}
	_upgradeTab = eUpgradeTabType::LevelUp;
	Renewal();
	PlayAnimtion("TAP_UnitPopup");
	return true;
}

bool UIUnitPopup::OnCallBack_UpgradeTab(eUpgradeTabType tab)
{
	if (IsPlayAnimtion() || tab == _upgradeTab)
		return false;
	_upgradeTab = tab;
	kGrowthUnit->HideMaterialSelectPopup(true);
	Renewal();
	PlayAnimtion("TAP_UnitPopup_UpgradeTab");
	return true;
}

void UIUnitPopup::OnCallBack_SkillSlot(int index)
{
	if (IsPlayAnimtion())
		return;
	const GameInfo& info = GameInfo::Instance();
	if (const UnitSkillRow* skill = GetOwnSkill(info, *_selUnitData, index).TableData;
		skill && _selUnitData->Evolution < skill->NeedEvolLv)
		info.Ports.ShowToast(Text("OnAck_UnitSkillUpFailed", skill->NeedEvolLv));
	if (std::exchange(_selSkillIndex, index) == index)
		return;
	kGrowthUnit->HideMaterialSelectPopup(true);
	kGrowthUnit->Show(CurrentStep());
	PlayAnimtion("TAP_UnitPopup_SkillTab");
}

void UIUnitPopup::OnCallBack_Grown(const GrowthStep& step)
{
	SetUnitList();
	SetSelectUnit_UID(step.unit->UnitUID);
	// The step may have taken the unit out of the filter.
	const bool isStillListed = _selUnitData == step.unit;
	if (isStillListed)
		_selSkillIndex = step.skillIndex;
	if (step.kind != eGrowth::Skill || !isStillListed)
		ChangeUnitModel();
	_isRefreshScroll = true;
	Renewal();
}

// The list's controls ------------------------------------------------------------------------------------------------

void UIUnitPopup::OnCallBack_CharListSlot(const UICharListSlot& slot)
{
	if (slot.Index == _selIndex || !IsCheckTabUnit(_selectTab, *slot.Unit))
		return;
	SetSelectUnit_Index(slot.Index);
	ChangeUnitModel();
	Renewal();
}

void UIUnitPopup::OpenFilter()
{
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		if (self)
			self->OnCallBack_ApplyFilter(edited);
	};
	Manager().ShowUI<UISortFilterPopup>([filter = _filterData, apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::Inven_Unit, filter, apply);
	});
}

void UIUnitPopup::OnCallBack_ApplyFilter(const FilterData& filter)
{
	_filterData.Copy(filter);
	if (_selectTab == Weapon || _selectTab == Relation)
		_selectTab = Information;
	SetUnitList();
	SetSelectUnit_UID(SelectedUID());
	ShowSelection();
}

void UIUnitPopup::OnClick_WideUnitOpen()
{
	if (kWideUnitAni->IsPlaying())
		return;
	kGrowthUnit->HideMaterialSelectPopup(false);
	PlayWideListAnimation(!_isUnitWideShow);
	Renewal();
}

void UIUnitPopup::StepSelection(int direction)
{
	const int count = static_cast<int>(_filteredUnitList.size());
	int index = _selIndex;
	do
		index = (index + direction + count) % count;
	while (index != _selIndex && !GetTabRefusal(_selectTab, *_filteredUnitList[static_cast<size_t>(index)]).empty());
	SetSelectUnit_Index(index);
	ShowSelection();
}

void UIUnitPopup::OnClick_AddUnitSlot() { OfferMoreSlots(eSlotType::UNIT); }

// The figure's controls ----------------------------------------------------------------------------------------------

Task UIUnitPopup::OnClick_UnitLock()
{
	const Request request = Send_ReqUnitSetState({ _selUnitData });
	const Reply reply = co_await request;
	if (!reply)
		co_return;
	GameInfo::Instance().Ports.ShowToast(Text("OnAck_LockChange"));
	Renewal();
}

void UIUnitPopup::OnClick_UnitSell()
{
	const GameInfo& info = GameInfo::Instance();
	if (!IsCheckUnitLockState(info, _selUnitData->LockState(info), "Sales_Unavailable_Msg"))
		return;
	if (info.UnitList.size() < 2)
		return info.Ports.ShowMessage(Text("NoticeTitle"), Text("UnitSell_Error_SlotEmpty"));
	const auto sold = [self = Ref(*this)] {
		if (self)
			self->OnCallBack_SellResult();
	};
	Manager().ShowUI<UISellConfirmPopup>(
		[unit = _selUnitData, sold](UISellConfirmPopup& popup) { popup.SetData_Unit({ unit }, sold); });
}

void UIUnitPopup::OnCallBack_SellResult()
{
	SetUnitList();
	SetSelectUnit_Index(_selIndex);
	ShowSelection();
}

void UIUnitPopup::OnClick_ZoomIn() { LobbyUnitManager::Instance().ZoomIn(); }

void UIUnitPopup::OnClick_ZoomOut() { LobbyUnitManager::Instance().ZoomOut(); }

void UIUnitPopup::OnClick_BulkGradeUp() { Manager().ShowUI(eScreen::BulkGradeUpPopup); }

void UIUnitPopup::OnClick_IcreaseBtn()
{
	kStatsChangeUnit->SetActive(false);
	kGrowthUnit->Increase();
}

// Tutorial -----------------------------------------------------------------------------------------------------------

void UIUnitPopup::OnClick_TutorialTraining() { kMenuTab->SetTab(static_cast<int>(Upgrade), SelectEvent::Click); }

void UIUnitPopup::OnClick_TutorialUnitMatSlot() { kGrowthUnit->ClickFirstMaterialSlot(); }

void UIUnitPopup::OnClick_TutorialSelectMatSlot() { kGrowthUnit->ClickFirstListedMaterial(); }

void UIUnitPopup::OnClick_TutorialHomeBtn() { CallNearest(Owner().FindInTree<UIBackHomeUnit>()->Owner(), "OnClick_LobbyBtn"); }
