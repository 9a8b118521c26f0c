/*
 * Fills the panels that show one unit: its stats and skills, its artifacts, its weapons and the
 * relation it belongs to. The first three keep the UnitRef from their setter and read it again
 * when something is tapped, so the setter has to run first; the relation panel keeps only the
 * relation's id. The weapon panel needs an order of calls: Connect once, SetUnit to build the
 * list, Choose if another weapon is wanted, then SetWeaponInfo to draw. A tap on a weapon only
 * moves the chosen index and calls _onChosen, which leaves the redrawing to the panel's owner.
 */
#include "game/ui/unit/UnitPanels.h"

#include "game/base/Formats.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/ByIndex.h"
#include "game/rules/Growth.h"
#include "game/rules/Locks.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnLock.h"
#include "game/screens/PupilPictures.h"
#include "game/state/BookData.h"
#include "game/state/Cells.h"
#include "game/state/UnitStatSheet.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/story/ScenarioMgr.h"
#include "game/ui/unit/GrowthResults.h"
#include "game/ui/unit/UIWeaponForgePopup.h"

#include <set>

// The panel must stand below an FComponent, for the result is used without a test. It is that
// screen's animation that counts, not one of the panel's own.
static bool IsScreenAnimating(const Component& panel) { return panel.Owner().FindAbove<FComponent>()->IsPlayAnimtion(); }

// Information --------------------------------------------------------------------------------------------------------

void UIUnitInfoPanel::SetUnitInfo(UnitRef unit)
{
	// Kept for OnClick_BattlePowerInfo. The unit must not be null and must have its table row, as
	// both are dereferenced from here on.
	_unit = std::move(unit);
	const GameInfo& info = GameInfo::Instance();
	const UnitRow& row = *_unit->TableData;
	ShowRarity(*kRareSpr, *kRareLabel, row.Rarity);
	ShowSprite(kUnitAttributeSpr, GetUnitAttributeTypeSprName_Slot(static_cast<int>(row.AttributeType)));
	kUnitAttributeLabel->SetText(Text(EnumText(row.AttributeType)));
	ShowSprite(kDispositionSpr, GetUnitDispositionSprName_Slot(static_cast<int>(row.Disposition)));
	kDispositionLabel->SetText(Text("Unit_DaysClass", Text(EnumText(row.Disposition))));
	ShowSprite(kClassSpr, GetUnitClassTypeSprName(row.ClassType));
	kClassLabel->SetText(Text(EnumText(row.ClassType)));
	ShowUnitExp(*kExpGaugeUnit, *_unit);
	kExpLevelLabel->SetText(Text("LvNowAndMax", _unit->Level, GetUnitLevelCap(info, _unit->Grade)));

	UnitStatSheet sheet(info);
	const UnitStats stats = sheet.Of(*_unit);
	const BattleStats total = stats.Total(), added = stats.Added();
	kUnitPowerLabel->SetText(Text("UnitPower", ToCount(sheet.PowerOf(*_unit))));
	// The position in the totals is itself the eBattleStats value, so the lines appear in the
	// order of that enum.
	FillRows(kStatsList, total.size(),
		[&](UIStatsUnit& line, size_t i) { line.UpdateStatsUnitColor(static_cast<eBattleStats>(i), total[i], added[i]); });
	kLeaderSkillSlot->UpdateSlot_Aura(_unit->Evolution, row.SkillAuraID);
	RepositionAround(*kLeaderSkillSlot); // the previous pupil may have had none
	FillRows(kSkillSlotList, _unit->SKillList.size(), [this](UISkillSlot& slot, size_t i) {
		// An entry without a skill hides its slot but still counts as a row, so the skills after
		// it keep their own slots.
		slot.SetActive(_unit->SKillList[i].TableID > 0);
		slot.UpdateSlot_WeaponSkill(_unit->SKillList[i], _unit->Evolution, _unit->EquipWeaponTID, true);
	});
}

void UIUnitInfoPanel::OnClick_BattlePowerInfo()
{
	// The lambda holds its own reference to the unit, so a later SetUnitInfo cannot change whom
	// the popup shows.
	FManager::Instance().ShowUI<UIUnitStatusDetailPopup>([unit = _unit](UIUnitStatusDetailPopup& popup) { popup.SetData(unit); });
}

// Artifacts ----------------------------------------------------------------------------------------------------------

void UIUnitEquipPanel::SetEquipInfo(UnitRef unit, bool isFromStart)
{
	_unit = std::move(unit);
	if (isFromStart) // the next tap closes it anyway
		kSetOptionToolTipUnit->SetActive(false);
	// Worked out once for the whole unit; the slots below only look their part up in it.
	const std::set<eArtifactType> toFill = ListPartsToFill(GameInfo::Instance(), *_unit);
	FillRows(kEquipCoreSlotList, _unit->EquipArtifacts.size(), [&](UICoreListSlot& slot, size_t i) {
		// Sockets count from 0 and parts from 1: socket 0 takes part 1, and socket 7 takes part 8.
		const auto part = static_cast<eArtifactType>(i + 1);
		slot.UpdateSlot(static_cast<int>(i), part, _unit->EquipArtifacts[i],
			[this](UICoreListSlot& tapped) { OnCallBack_CoreListSlot(tapped); });
		// A result of 0 or more is the evolution that the socket still needs, which means locked;
		// a negative one means open.
		slot.SetLock(IsCheckArtifactSlotLock(GameInfo::Instance(), _unit->Evolution, part) >= 0);
		slot.SetNotice(toFill.contains(part));
	});
	const std::vector<eArtifactSetType>& sets = _unit->ActiveArtifactSetList;
	kSetOptionBtn->SetActive(!sets.empty());
	FillRows(
		kSetOpitionSprList, sets.size(), [&](Sprite& mark, size_t i) { mark.SetSprite(GetArtifactSetTypeSprName(sets[i])); });
	kSetOptionGrid->Reposition();
	// Only the object for the exact number of sets is lit: two sets light index 1 and put out the
	// others, and with no set nothing matches.
	for (size_t i = 0; i < kSetEffObjList.size(); i++)
		kSetEffObjList[i]->SetActive(sets.size() == i + 1);
}

void UIUnitEquipPanel::OnCallBack_CoreListSlot(const UICoreListSlot& slot)
{
	if (IsScreenAnimating(*this))
		return;
	const GameInfo& info = GameInfo::Instance();
	// Asked again at the tap, because the number is needed for the message. A locked socket ends
	// here and opens no popup.
	if (const int needed = IsCheckArtifactSlotLock(info, _unit->Evolution, slot.ArtifactSlotType); needed >= 0)
		return ShowToast(Text("Artifact_Equip_NeedEvo_Msg", needed));
	// Part and artifact are copied out of the slot, so the lambda does not rely on the slot, which
	// a later SetEquipInfo fills anew.
	FManager::Instance().ShowUI<UIEquipmentDetailPopup>([unit = _unit, part = slot.ArtifactSlotType, worn = slot.Artifact](
															UIEquipmentDetailPopup& popup) { popup.SetData(unit, part, worn); });
}

// Weapons ------------------------------------------------------------------------------------------------------------

static bool OwnsWeapon(int weaponId)
{
	// Id 0 is the default weapon, which counts as owned without a look into the book. For the
	// others the book entry decides.
	return weaponId == 0 || GameInfo::Instance().CheckBook(eREWARDTYPE::UNITWEAPON, weaponId);
}

void UIUnitWeaponPanel::Connect(std::function<void()> onChosen)
{
	_onChosen = std::move(onChosen);
	// Before the first SetUnit the weapon list already holds its null entry, but the row callback
	// dereferences _unit. Reporting 0 rows keeps it from being called without a unit. Both
	// callbacks read the members when they run, so another unit needs no new Connect.
	kWeaponList->Connect([this] { return _unit ? _weaponList.size() : 0; },
		[this](UIUnitWeaponListSlot& row, int index) {
			const int id = GetWeaponID(index);
			row.UpdateSlot(index, ValueAt(_weaponList, index),
				{ .isEquip = id == _unit->EquipWeaponTID, .isLock = !OwnsWeapon(id), .isSelect = index == _selWeaponIndex },
				[this](int tapped) { OnCallBack_WeaponSlot(tapped); });
		});
	kWeaponEffectStatsToggle->EventCallBack = [this](int index, SelectEvent) {
		kWeaponEffectObj->SetActive(index == FToggle::ON);
		return true;
	};
}

void UIUnitWeaponPanel::SetUnit(UnitRef unit)
{
	const GameInfo& info = GameInfo::Instance();
	_unit = std::move(unit);
	// Tells the next SetWeaponInfo to refresh the list from the start and scroll to the selection.
	_isOtherUnit = true;
	// Drops the previous unit's weapons but keeps the null entry at index 0, which stands for the
	// default weapon.
	_weaponList.resize(1);
	_selWeaponIndex = 0;
	if (!_unit)
		return;
	for (const UnitWeaponRow& weapon : info.GameTable->UnitWeapons)
		if (weapon.UnitID == _unit->TableID && info.IsEnableBookIndex(weapon.BookIdx))
		{
			// Taken before push_back, the size is the index that this weapon is about to get: 1
			// for the first one. If the worn weapon is not listed, the selection stays at 0, the
			// default.
			if (weapon.ID == _unit->EquipWeaponTID)
				_selWeaponIndex = static_cast<int>(_weaponList.size());
			_weaponList.push_back(&weapon);
		}
}

void UIUnitWeaponPanel::Choose(int weaponId)
{
	// Id 0 matches the null entry at index 0, so the default weapon can be chosen this way too.
	for (int i = 0; i < std::ssize(_weaponList); i++)
		if (GetWeaponID(i) == weaponId)
			_selWeaponIndex = i;
}

int UIUnitWeaponPanel::GetWeaponID(int index) const
{
	const UnitWeaponRow* weapon = ValueAt(_weaponList, index);
	return weapon ? weapon->ID : 0;
}

void UIUnitWeaponPanel::SetWeaponInfo()
{
	// Reads the flag and clears it in one step, so only the first drawing after SetUnit moves the
	// list. Later ones, such as after a tap on a row, leave the scroll position alone.
	if (std::exchange(_isOtherUnit, false))
	{
		kWeaponList->RefreshAllItem();
		kWeaponList->SpringSetFocus(_selWeaponIndex, 0, true);
	}
	else
		kWeaponList->RefreshNotMoveAllItem();
	const UnitWeaponRow* weapon = ValueAt(_weaponList, _selWeaponIndex);
	kWeaponInfoUnit->SetActive(weapon != nullptr);
	kWeaponInfoUnit->UpdateSlot(weapon);
	kDefaultWeaponObj->SetActive(weapon == nullptr);

	// Asked for by the unit's table id and not by the chosen weapon, so the unit must not be null
	// here, while the default weapon is no obstacle.
	const std::vector<UnitWeaponOptData> effects = GameInfo::Instance().GetTotalWeaponOptionValue(_unit->TableID);
	FillRows(kWeaponEffectStatsList, effects.size(), [&](UIStatsUnit& line, size_t i) {
		line.UpdateAddStatsUnit(static_cast<eArtifactsOptType>(effects[i].OptType), effects[i].OptValue);
	});
	kNoWeaponEffectLabel->SetActive(effects.empty());
	constexpr int kMargin = 14, kNoneHeight = 84;
	// The sheet grows by one grid cell for each effect, with a margin above and below: three
	// effects in cells 30 high give 2 * 14 + 3 * 30 = 118. With no effects it takes the fixed
	// height, which leaves room for the label.
	const int height = 2 * kMargin + static_cast<int>(effects.size()) * static_cast<int>(kWeaponEffectStatesGrid->cell.y);
	kWeaponEffectSheet->SetSize(kWeaponEffectSheet->Width(), effects.empty() ? kNoneHeight : height);
	kWeaponEffectStatesGrid->Reposition();
	ShowButtons();
}

// Shows exactly one of three things: the equip button for an owned weapon that is not worn, the
// forge button for one not owned that has a recipe, or else a label. The label says that the
// weapon is worn, or gives the table's own text for one that can be neither equipped nor forged.
void UIUnitWeaponPanel::ShowButtons()
{
	const UnitWeaponRow* weapon = ValueAt(_weaponList, _selWeaponIndex);
	const bool isOwned = OwnsWeapon(ChosenWeaponID());
	const bool canEquip = isOwned && ChosenWeaponID() != _unit->EquipWeaponTID;
	// Whatever is not owned has an id other than 0, so weapon is not null once !isOwned holds. The
	// order of the two tests matters, for the default weapon has no row to read.
	const bool canForge = !isOwned && weapon->ItemReqID > 0;
	kWeaponEquipBtn->SetActive(canEquip);
	kWeaponForgeBtn->SetActive(canForge);
	kWeaponEquipedObj->SetActive(!canEquip && !canForge);
	if (!canEquip && !canForge)
		kWeaponEquipedLabel->SetText(isOwned ? Text("Equiped") : Text(weapon->CreateBtnString));
}

void UIUnitWeaponPanel::OnCallBack_WeaponSlot(int index)
{
	// A second tap on the chosen weapon changes nothing, so _onChosen is not called for it.
	if (IsScreenAnimating(*this) || index == _selWeaponIndex)
		return;
	_selWeaponIndex = index;
	_onChosen();
}

Task UIUnitWeaponPanel::OnClick_WeaponEquip() { co_await Send_ReqUnitWeaponEquip(_unit->UnitUID, ChosenWeaponID()); }

void UIUnitWeaponPanel::OnClick_WeaponForge()
{
	if (IsCheckContentOpen(GameInfo::Instance(), "WeaponForgePopup", true))
		FManager::Instance().ShowUI<UIWeaponForgePopup>(
			[id = ChosenWeaponID()](UIWeaponForgePopup& forge) { forge.SetData(id); });
}

// Relation -----------------------------------------------------------------------------------------------------------

static std::vector<int> MembersOf(const UnitRelationRow& relation)
{
	// Ids of 0 or less name nobody and are dropped: 101, 0 and 205 give two members. The counts,
	// links and completeness below all rest on this shorter list.
	std::vector<int> members = NumbersIn(relation.UnitList);
	std::erase_if(members, [](int id) { return id <= 0; });
	return members;
}

const UnitRelationRow* FindUnitRelationOf(const GameInfo& info, int unitTableId)
{
	// The relation's Order serves as its book index, so a relation that is not enabled there is
	// passed over even if the unit belongs to it.
	return info.GameTable->FindUnitRelation([&](const UnitRelationRow& relation) {
		return info.IsEnableBookIndex(relation.Order) && std::ranges::count(MembersOf(relation), unitTableId) > 0;
	});
}

void UIUnitRelationPanel::SetRelationInfo(const UnitRelationRow& relation)
{
	const GameInfo& info = GameInfo::Instance();
	// May be null; the slot then gets id 0 and both texts are empty, instead of keeping those of
	// the relation shown before.
	const UnitSkillRow* skill = info.GameTable->FindUnitSkill(relation.RelationSkill);
	kRelationNameLabel->SetText(Text(relation.Name));
	kRelationSkillSlot->UpdateSlot_SkillID(skill ? skill->ID : 0);
	ShowText(kRelationSkillNameLabel, skill ? Text(skill->Name) : "");
	ShowText(kRelationSkillDescLabel, skill ? FLocalizeString::Instance().GetText_UnitSkillDesc(*skill) : "");
	kRelationSkillTurnLabel->SetText(GetRelationChargeDesc(info, relation));

	// Type and value are paired by position. If one list is longer its surplus is ignored: three
	// types with two values give two lines.
	const std::vector<int> types = NumbersIn(relation.OptType), values = NumbersIn(relation.OptValue);
	FillRows(kRelationStatsList, std::min(types.size(), values.size()),
		[&](UIStatsUnit& line, size_t i) { line.UpdateAddStatsUnit(static_cast<eArtifactsOptType>(types[i]), values[i]); });
	// Comes last, because it ends by repositioning the table that the changes above may affect.
	ShowMembers(relation);
}

/// Text key. The story and its bonus count whom the player has ever met, so they outlast a farewell.
static std::string_view GetBondState(const GameInfo& info, const UnitRelationRow& relation, bool isEverybodyHere)
{
	const RelationData* bond = info.RelationList.Look(relation.ID);
	// Flag is tested first and outweighs IsAllUnitCollect; only then does it matter whether
	// everybody is here now. Without an entry in RelationList the relation is incomplete.
	if (bond && bond->Flag)
		return isEverybodyHere ? "UnitRelation_Complete" : "UnitRelation_Apart";
	return bond && bond->IsAllUnitCollect ? "UnitRelation_Untold" : "UnitRelation_Incomplete";
}

void UIUnitRelationPanel::OnClick_Story()
{
	// Looked up anew at each tap by the id that ShowMembers stored, so no pointer into
	// RelationList is kept. Without an entry the tap does nothing.
	if (const RelationData* bond = GameInfo::Instance().RelationList.Look(_relation))
		ScenarioMgr::Instance().ShowRelationVisualNovel(*bond);
}

void UIUnitRelationPanel::ShowMembers(const UnitRelationRow& relation)
{
	static const Color kSilhouette(0.16f, 0.18f, 0.28f, 1);
	const GameInfo& info = GameInfo::Instance();
	const std::vector<int> members = MembersOf(relation);
	// Compares table ids in the present unit list, so it is about who is here now, unlike the bond
	// data, and several copies of a unit count the same as one.
	const auto isOwned = [&info](int id) {
		return std::ranges::any_of(info.UnitList, [id](const UnitRef& unit) { return unit->TableID == id; });
	};
	FillRows(kRelationUnitSlotList, members.size(),
		[&](UIUnitLinkListSlot& slot, size_t i) { slot.UpdateSlot(members[i], isOwned(members[i])); });
	FillRows(kPortraitList, members.size(), [&](Picture& portrait, size_t i) {
		const UnitRow* row = info.GameTable->FindUnit(members[i]);
		ShowTexture(&portrait, row ? GetPupilPicture(row->Icon, ePupilPose::Rest) : "");
		// Set in both cases, since a portrait is used again for other members and would otherwise
		// keep the old tint.
		portrait.SetColor(isOwned(members[i]) ? Color(1, 1, 1, 1) : kSilhouette);
	});

	std::vector<std::string> names; // for whoever has opened the wide list over the portraits
	// A member who is not here has the name wrapped in a colour tag that [-] closes. An id without
	// a table row is left out of this text, though it still has its slot and portrait above.
	for (const int id : members)
		if (const UnitRow* row = info.GameTable->FindUnit(id))
			names.push_back(isOwned(id) ? Text(row->Name) : Format("[8C96B4]{0}[-]", Text(row->Name)));
	kMembersLabel->SetText(Join(names, " · "));

	// True for an empty list as well, since all_of finds nobody missing.
	const bool isComplete = std::ranges::all_of(members, isOwned);
	for (size_t i = 0; i < kRelationActiveObjList.size(); i++)
	{
		// Link i joins members i + 1 and i + 2, so three members show links 0 and 1. The lights
		// share this index, so their list must be at least as long as that of the links, and they
		// go on together only when everybody is here.
		kRelationActiveObjList[i]->SetActive(i + 2 <= members.size());
		kRelationActiveOnObjList[i]->SetActive(isComplete);
	}
	const std::string_view state = GetBondState(info, relation, isComplete);
	kRelationStateLabel->SetText(Text(state));
	// The text key doubles as the state, so renaming it in GetBondState means changing it here as
	// well. The button also needs a story id.
	kStoryBtn->SetActive(state == "UnitRelation_Untold" && !std::string_view(relation.StoryID).empty());
	_relation = relation.ID;
	::SetActive(kRelationAnim, isComplete);
	kRelationTable->Reposition();
	kPortraitGrid->Reposition();
}
