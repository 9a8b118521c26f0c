/*
 * Draws the equipment screen of one unit and reacts to what the player picks on it. Tabs, toggles,
 * list rows and slots each change a bit of shared state (unit, part, selected artifact, filter)
 * and then ask for a redraw, which reads everything back from that state and from GameInfo.
 * Renewal is for a changed account or unit and also searches for the best outfit; Redraw is enough
 * for another selection; RedrawFromTop also lets the list scroll to the selection. SetData has to
 * come before InitComponent, which already shows the unit's figure.
 */
#include "game/ui/artifact/UIEquipmentDetailPopup.h"

#include "game/base/Formats.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/UnitLists.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIForgePopup.h"
#include "game/ui/artifact/UISlotBuyPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/common/widgets/Taps.h"
#include "game/ui/lobby/LobbyUIManager.h"

#include <set>

// Only stores the choice and draws nothing. The unit must not be null, and its TableData must be
// set, since the drawing code dereferences both without asking.
void UIEquipmentDetailPopup::SetData(UnitRef unit, eArtifactType part, ArtifactRef artifact)
{
	_selUnitData = std::move(unit);
	_selectPartType = part;
	_selArtifact = std::move(artifact);
}

void UIEquipmentDetailPopup::OnAwake()
{
	kCoreFList->Connect([this] { return _artifactList.size(); }, [this](UIItemListSlot& row, int index) { ShowRow(row, index); });
	// The tab's index is cast straight to the part, so the tabs must stand in the order of
	// eArtifactType. A tap on the tab that is already chosen changes nothing and skips the redraw.
	OnTabTap(*kPartTab, [this](int index) {
		const auto part = static_cast<eArtifactType>(index);
		if (std::exchange(_selectPartType, part) == part)
			return false;
		RedrawFromTop();
		return true;
	});
	OnToggleTap(*kEquipToggle, [this](bool isOn) {
		_isShowEquip = isOn;
		RedrawFromTop();
		return true;
	});
	// The tap itself switches nothing: the toggle shows whether a filter is in force, and ShowList
	// sets it from _filterData once the dialog has applied one.
	OnToggleTap(*kFilterToggle, [this](bool) {
		OpenFilter();
		return false;
	});
	// Taps are refused while an animation plays, so that opening and closing the worn card can't
	// overlap.
	OnToggleTap(*kSelectCompareToggle, [this](bool isOn) {
		if (IsPlayAnimtion())
			return false;
		ShowWornCard(isOn);
		return true;
	});
}

Task UIEquipmentDetailPopup::WaitShowCheck()
{
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	co_return;
}

void UIEquipmentDetailPopup::InitComponent()
{
	kSelectCompareToggle->SetToggle(false);
	Hide(kEquipedEquipmentDetail, kStatsChangeUnit);
	_isShowEquip = _isRefreshScroll = true;
	_filterData = {};
	// A copy of the unit list, sorted once here, which OnClick_NextPupil walks through. Sorting
	// again on each redraw could move the current unit and make the arrows skip or repeat others.
	_pupils = GameInfo::Instance().UnitList.Items();
	// Units without a table row go first, because ShowFigure and Redraw read TableData of
	// whichever unit is chosen.
	std::erase_if(_pupils, [](const UnitRef& pupil) { return !pupil->TableData; });
	SortByUse(GameInfo::Instance(), _pupils);
	ShowFigure();
}

void UIEquipmentDetailPopup::ShowFigure()
{
	// With empty hands: between the cores there is no room for a weapon.
	LobbyUnitManager::Instance().InitLobbyUnit(*kLobbyUnit, *_selUnitData->TableData,
		{ .weaponTID = _selUnitData->EquipWeaponTID, .awakeAnim = eAnimation::LobbyIdle01, .light = LightStatus::Equipment });
}

void UIEquipmentDetailPopup::ReEnable()
{
	FComponent::ReEnable();
	LobbyUnitManager::Instance().ReEnableUnit(*kLobbyUnit);
	// A screen above may have levelled, added or used up artifacts, so the best outfit has to be
	// searched again too, not just the selection redrawn.
	Renewal();
}

void UIEquipmentDetailPopup::CloseUI()
{
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
	Hide(kEquipedEquipmentDetail);
	FComponent::CloseUI();
}

// Drawing -------------------------------------------------------------------------------------------------------------

void UIEquipmentDetailPopup::Renewal()
{
	_canFill = !FindBestOutfit(GameInfo::Instance(), *_selUnitData, true).empty();
	Redraw();
}

void UIEquipmentDetailPopup::RedrawFromTop()
{
	_isRefreshScroll = true;
	Redraw();
}

void UIEquipmentDetailPopup::Redraw()
{
	const GameInfo& info = GameInfo::Instance();
	const UnitData& unit = *_selUnitData;
	// The selected artifact may have gone since the last draw. This must happen before the Show
	// methods below, which read its TableData and compare it with what is worn.
	if (_selArtifact && (!_selArtifact->TableData || !info.ArtifactList.Look(_selArtifact->ArtifactUID)))
		_selArtifact = nullptr;
	kUnitNameLabel->SetText(Text(unit.TableData->Name));
	kRareUnit->UpdateSlot(unit.Grade, unit.Evolution, true);
	kLevelLabel->SetText(Text("LvNowAndMax", unit.Level, ClampedValueAt(info.GameConfig.UnitMaxLevelByGrade, unit.Grade)));
	// ShowList comes before ShowSelection, which looks at whether _artifactList is empty to decide
	// which buttons to offer.
	ShowList();
	ShowEquipment();
	ShowStats();
	ShowSelection();
	kUnEquipCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_UnEquipPrice), 0);
	kLevelUpCampaignUnit->SetUnit(static_cast<int>(eAccountOptionType::AODn_Equip_LvUpCost), 0);
}

void UIEquipmentDetailPopup::ShowList()
{
	const GameInfo& info = GameInfo::Instance();
	kPartTab->SetTab(static_cast<int>(_selectPartType), SelectEvent::Enable);
	kEquipToggle->SetToggle(_isShowEquip);
	kFilterToggle->SetToggle(_filterData.IsFiltered());
	const int owned = static_cast<int>(info.ArtifactList.size());
	kCountLabel->SetText(GetCurrentMaxString(info, owned, info.UserData.MaxArtifactSlot, owned >= info.UserData.MaxArtifactSlot));

	_artifactList = ListArtifacts(
		info, _filterData, { .part = _selectPartType, .withWorn = _isShowEquip, .suits = _selUnitData->TableData->Disposition });
	kEmptyObj->SetActive(_artifactList.empty());
	// Forgeable cores are of no use to someone looking for modules, so for a module part the count
	// is taken as 0 and the general hint appears.
	const int forgeable = IsModule(_selectPartType) ? 0 : CountForgeableCores(info);
	kEmptyHintLabel->SetText(forgeable > 0 ? Text("Defeat_ForgeCores", forgeable) : Text("Showcase_Empty_Hint"));
	// The flag holds for one draw. Tapping a row leaves it false, and the list keeps its place
	// under the finger; a new part, filter or unit sets it, and the list is laid out afresh and
	// moved to the selected artifact, if that is listed.
	if (!std::exchange(_isRefreshScroll, false))
		return kCoreFList->RefreshNotMoveAllItem();
	kCoreFList->RefreshAllItem();
	if (const auto selected = std::ranges::find(_artifactList, _selArtifact); selected != _artifactList.end())
		kCoreFList->SpringSetFocus(static_cast<int>(selected - _artifactList.begin()));
}

void UIEquipmentDetailPopup::ShowRow(UIItemListSlot& row, int index)
{
	const ArtifactRef& artifact = _artifactList[static_cast<size_t>(index)];
	row.UpdateSlot_Artifact(index, artifact->TableData->Parts, artifact);
	row.SetEquipCharacterIcon(*artifact);
	row.SetLock(artifact->IsLock);
	row.SetSelect(artifact == _selArtifact);
	row.SetImpossible(IsWrongDisposition(*_selUnitData, *artifact));
	// The artifact is taken from the tapped row and not captured, so the callback goes by what the
	// row holds at the time of the tap. Tapping the selected row again does nothing.
	row.SetCallBack([this](UIItemListSlot& tapped) {
		if (std::exchange(_selArtifact, tapped.Artifact) != tapped.Artifact)
			Redraw();
	});
}

void UIEquipmentDetailPopup::ShowEquipment()
{
	const UnitData& unit = *_selUnitData;
	const std::vector<eArtifactSetType>& sets = unit.ActiveArtifactSetList;
	if (IsFromStart()) // the next tap closes it anyway
		kSetToolTip->SetActive(false);
	FillRows(kSetSprList, sets.size(), [&sets](Sprite& icon, size_t i) { icon.SetSprite(GetArtifactSetTypeSprName(sets[i])); });
	kSetGrid->Reposition();
	kSetGrid->Owner().Parent()->SetActive(!sets.empty());
	// At most one effect object is on, chosen by the number of active sets: with two sets it is
	// the one at index 1, with none they are all off.
	for (size_t i = 0; i < kSetEffObjList.size(); i++)
		kSetEffObjList[i]->SetActive(sets.size() == i + 1);

	const std::set<eArtifactType> toFill = ListPartsToFill(GameInfo::Instance(), unit);
	FillRows(kEquipCoreSlotList, unit.EquipArtifacts.size(), [&](UICoreListSlot& slot, size_t i) {
		// Slot i belongs to the part with the value i + 1, so the first slot is part 1.
		// EquipArtifacts holds UIDs in that same order.
		const auto part = static_cast<eArtifactType>(i + 1);
		slot.UpdateSlot(static_cast<int>(i), part, unit.EquipArtifacts[i],
			[this](UICoreListSlot& tapped) { OnCallBack_CoreListSlot(tapped); });
		slot.SetSelect(_selArtifact && _selArtifact->ArtifactUID == unit.EquipArtifacts[i]);
		// The lock check returns the evolution that the slot still needs, or a negative number if
		// it is open. Zero therefore counts as locked.
		slot.SetLock(IsCheckArtifactSlotLock(GameInfo::Instance(), unit.Evolution, part) >= 0);
		slot.SetNotice(toFill.contains(part));
	});
}

void UIEquipmentDetailPopup::ShowStats()
{
	const GameInfo& info = GameInfo::Instance();
	const BattleStats stats = _selUnitData->GetAllTotalStats(info);
	const ArtifactGain change = _selArtifact ? CompareArtifact(info, *_selUnitData, *_selArtifact) : ArtifactGain();
	kPowerLabel->SetText(Text("UnitPower", ToCount(_selUnitData->GetUnitPower(info))));
	kPowerChange->SetData(change.power, ToCount(change.power, true));
	const ArtifactRef worn = _selArtifact ? GetWornArtifact(info, *_selUnitData, _selArtifact->TableData->Parts) : nullptr;
	// A fresh core often loses to a worn one just for its level. If the worn one is at level 12
	// and the selected one at 3, the extra line shows the power change with the selected one at
	// 12, and the average gold to get it there. If the selected one is itself worn, the levels are
	// equal and the line stays hidden.
	const bool isBehind = worn && worn->Level > _selArtifact->Level;
	kLevelledStats->SetActive(isBehind);
	if (isBehind)
	{
		const int gain = ComparePowerAtLevel(info, *_selUnitData, *_selArtifact, worn->Level);
		const int64_t price = GetAverageLevelUpCost(info, *_selArtifact, worn->Level, false);
		kLevelledStats->SetText(Text("Equipment_PowerAt", worn->Level), Text("Common_Gold", ToCount(price)), "");
		kLevelledChange->SetData(gain, ToCount(gain, true));
	}
	// With no selection, or one that changes no stat, all stats are listed without change labels.
	const bool isChanging = std::ranges::any_of(change.stats, [](int each) { return each != 0; });
	for (size_t i = 0; i < stats.size(); i++)
	{
		// The two enums are offset by one: the stat at index 0 is option 1. Both casts rely on
		// this order.
		const auto option = static_cast<eArtifactsOptType>(i + 1);
		kStatsList[i]->UpdateStatsUnit(static_cast<eBattleStats>(i), stats[i], 0);
		kStatsList[i]->SetActive(!isChanging || change.stats[i] != 0); // what stays the same would only hide the rest
		kStatChangeList[i]->SetActive(isChanging);
		kStatChangeList[i]->SetData(option, change.stats[i]);
	}
	// Hiding rows changes the height of the content, so the grid is laid out first, then the
	// bounds are measured anew, and only then is the scroll position pulled back inside them.
	kStatsGrid->Reposition();
	kStatsScroll->InvalidateBounds();
	kStatsScroll->RestrictWithinBounds(true);
}

void UIEquipmentDetailPopup::ShowSelection()
{
	// Worn by this unit, that is. An artifact on another unit counts as not worn here and gets the
	// equip button, and it can be compared if this unit has something in the same place.
	const bool isWorn = _selArtifact && _selArtifact->EquipUnitUID == _selUnitData->UnitUID;
	const bool canCompare =
		_selArtifact && !isWorn && GetWornArtifact(GameInfo::Instance(), *_selUnitData, _selArtifact->TableData->Parts);
	kNoSelectObj->SetActive(!_selArtifact);
	kMainStatLabel->SetText(GetMainStatText(GameInfo::Instance(), _selectPartType));
	// An owner UID of 0 marks an artifact that nobody wears. With no spare one, filling has
	// nothing to draw on, and the way to find more cores is shown instead.
	const bool hasSpare = std::ranges::count(GameInfo::Instance().ArtifactList, 0, &ArtifactData::EquipUnitUID) > 0;
	SetActive(kAutoFillBtn, hasSpare);
	kFindCoresObj->SetActive(!hasSpare && !_artifactList.empty()); // an empty list has the same buttons
	kForgeNoticeObj->SetActive(!IsModule(_selectPartType) && CountForgeableCores(GameInfo::Instance()) > 0);
	kSelectEquipmentDetail->SetActive(false);
	if (_selArtifact)
		kSelectEquipmentDetail->Show(_selArtifact, _selUnitData.get());
	kSelectCompareToggle->SetActive(canCompare);
	// Just one of the two buttons is visible. With nothing selected it is the equip button, greyed
	// out below.
	SetActive(kUnEquipBtn, isWorn);
	SetActive(kEquipBtn, !isWorn);
	kEquipBtn->SetEnabled(_selArtifact != nullptr);
	kUpgradeBtn->SetEnabled(_selArtifact != nullptr);
}

// Choosing ------------------------------------------------------------------------------------------------------------

void UIEquipmentDetailPopup::OnCallBack_CoreListSlot(UICoreListSlot& slot)
{
	const GameInfo& info = GameInfo::Instance();
	// A locked slot leaves the selection as it was and names the evolution that opens it.
	if (const int evolution = IsCheckArtifactSlotLock(info, _selUnitData->Evolution, slot.ArtifactSlotType); evolution >= 0)
		return ShowToast(Text("Artifact_Equip_NeedEvo_Msg", evolution));
	_selectPartType = slot.ArtifactSlotType;
	_selArtifact = slot.Artifact;
	RedrawFromTop();
}

void UIEquipmentDetailPopup::OpenFilter()
{
	// The dialog may apply its filter after this screen has gone, so the callback holds a Ref and
	// checks it before touching any member.
	const auto apply = [self = Ref<UIEquipmentDetailPopup>(this)](const FilterData& filter) {
		if (!self)
			return;
		self->_filterData = filter;
		self->RedrawFromTop();
	};
	Manager().ShowUI<UISortFilterPopup>([apply, filter = _filterData](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::DetailPopup_Core, filter, apply);
	});
}

// Asking to hide a card that isn't open does nothing, so callers needn't check first. Asking to
// show one when nothing is selected or worn in that place ends up in the closing branch as well.
void UIEquipmentDetailPopup::ShowWornCard(bool isShown)
{
	const ArtifactRef worn =
		isShown && _selArtifact ? GetWornArtifact(GameInfo::Instance(), *_selUnitData, _selArtifact->TableData->Parts) : nullptr;
	if (worn)
	{
		kEquipedEquipmentDetail->Show(worn, _selUnitData.get());
		// The card can also be closed by its own tap, and the toggle has to follow.
		kEquipedEquipmentDetail->SetOnClickHideCallBack([this] { kSelectCompareToggle->SetToggle(false); });
		PlayAnimtion("EquipmentDetailUnit_EquipedOpen");
	}
	else if (kEquipedEquipmentDetail->Owner().IsActiveSelf())
		PlayAnimtion("EquipmentDetailUnit_EquipedClose");
}

void UIEquipmentDetailPopup::CloseCompare()
{
	kSelectCompareToggle->SetToggle(false);
	ShowWornCard(false);
}

void UIEquipmentDetailPopup::OnClick_Upgrade()
{
	// The card compares with the artifact as it is now, and levelling would make it out of date.
	// The button is disabled without a selection, so the popup gets a real artifact.
	CloseCompare();
	UICoreLevelUpPopup::Open(_selArtifact);
}

void UIEquipmentDetailPopup::OnClick_AddSlotBtn() { OfferMoreSlots(eSlotType::ARTIFACT); }

static void GoFindCores(eScreen place, std::string_view preset = {})
{
	if (LobbyUIManager* lobby = LobbyUIManager::Instance())
		lobby->DirectMoveUI(place, preset);
}

void UIEquipmentDetailPopup::OnClick_Storeroom() { GoFindCores(eScreen::DungeonChapterPopup); }
void UIEquipmentDetailPopup::OnClick_Workshop()
{
	const int preset = UIForgePopup::GetPreset(_selectPartType, _selUnitData->TableData->Disposition);
	GoFindCores(eScreen::ForgePopup, std::to_string(preset));
}

void UIEquipmentDetailPopup::OnClick_NextPupil(int direction)
{
	// Some may have left meanwhile, on a screen above.
	std::erase_if(_pupils, [](const UnitRef& pupil) { return !GameInfo::Instance().GetUnitData(pupil->UnitUID); });
	const auto count = std::ssize(_pupils);
	const auto index = std::ranges::find(_pupils, _selUnitData->UnitUID, &UnitData::UnitUID) - _pupils.begin();
	if (count < 2)
		return;
	CloseCompare();
	Hide(kStatsChangeUnit);
	// Adding count keeps the index from going negative: of three pupils, one step back from the
	// first is (0 - 1 + 3) % 3 = 2, the last, and one step on from the last is (2 + 1 + 3) % 3 =
	// 0.
	_selUnitData = _pupils[static_cast<size_t>((index + direction + count) % count)];
	_selArtifact = nullptr;
	// Set by hand because Renewal, unlike RedrawFromTop, doesn't touch it. Renewal is needed here
	// since the best outfit depends on the unit.
	_isRefreshScroll = true;
	ShowFigure();
	Renewal();
}

void UIEquipmentDetailPopup::OnClick_SetOptionToolTip()
{
	if (!_selUnitData->ActiveArtifactSetList.empty())
		kSetToolTip->Show(_selUnitData->ActiveArtifactSetList);
}
