/*
 * Shows one unit from four kinds of source through a single snapshot, _card. Each SetData method
 * replaces the whole card, InitComponent rejects a card without a table row and sets up the bottom
 * buttons, and Renewal draws from the card without caring where it came from. The buttons and
 * places then lead on to the book, the sale, the upgrade screen or wherever the unit can be had.
 */
#include "game/ui/common/info/UIUnitInfoPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Locks.h"
#include "game/rules/Pictures.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitSkills.h"
#include "game/rules/UnitStats.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UISellConfirmPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/unit/UIUnitPopup.h"

void UIUnitInfoPopup::SetData_UnitTableData(const UnitRow& row, int level)
{
	// A unit straight from the table has no grade of its own, so it starts at the number of its
	// rarity, with evolution 0.
	_card = { .row = &row, .level = level, .grade = static_cast<int>(row.Rarity) };
	_card.stats = GetUnitStat(GameInfo::Instance(), row, level, 0);
	CompleteUntrained();
}

void UIUnitInfoPopup::SetData_Monster(const StageMonsterRow& monster)
{
	const GameInfo& info = GameInfo::Instance();
	_card = { .row = info.GameTable->FindUnit(monster.MonsterID),
		.level = monster.Level,
		.grade = monster.Grade,
		.evolution = monster.Evol };
	// The card keeps its null row, which InitComponent turns into an error. Going on would
	// dereference it.
	if (!_card.row)
		return;
	_card.stats = GetMonsterStat(info, *_card.row, monster);
	CompleteUntrained();
}

void UIUnitInfoPopup::CompleteUntrained()
{
	const GameInfo& info = GameInfo::Instance();
	// Needs the row, the evolution and the stats in the card already. Weapon 0 and an empty level
	// list stand for a unit without equipment or training.
	_card.skills = GetUnitSkillList(info, *_card.row, 0, {});
	// Only skills open at this evolution add to the power: if 2 of 4 are unlocked, 2 is passed on.
	const auto unlocked =
		std::ranges::count_if(_card.skills, [this](const UnitSkillData& skill) { return skill.IsUnlocked(_card.evolution); });
	_card.power =
		static_cast<int>(GetUnitPower(info, _card.stats, static_cast<int>(_card.row->Rarity), static_cast<int>(unlocked)));
}

void UIUnitInfoPopup::SetData_Unit(UnitRef unit)
{
	const GameInfo& info = GameInfo::Instance();
	// Level, grade and skills are copied here, so a later change to the unit shows only after
	// another call.
	_card = { .row = unit->TableData,
		.owned = unit,
		.level = unit->Level,
		.grade = unit->Grade,
		.evolution = unit->Evolution,
		.weaponId = unit->EquipWeaponTID,
		.skills = unit->SKillList,
		.stats = unit->GetAllTotalStats(info) };
	// The index doubles as the eBattleStats value, so each bonus lines up with its total in stats.
	for (size_t i = 0; i < _card.bonuses.size(); i++)
		_card.bonuses[i] = unit->GetAddStats(info, static_cast<eBattleStats>(i));
	_card.power = unit->GetUnitPower(info);
}

void UIUnitInfoPopup::SetData_Arena(const ArenaUnitInfoData& unit)
{
	const GameInfo& info = GameInfo::Instance();
	// Stats and power come with the data and are not worked out again. The bonuses stay at their
	// defaults, as nothing here tells them apart from the totals.
	_card = { .row = info.GameTable->FindUnit(unit.UnitTableID),
		.level = unit.Level,
		.grade = unit.Grade,
		.evolution = unit.Evol,
		.weaponId = unit.EquipWeaponTID,
		.stats = unit.BattleStats,
		.power = unit.BattlePower };
	if (_card.row)
		_card.skills = GetUnitSkillList(info, *_card.row, unit.EquipWeaponTID, unit.SkillLevelList);
}

void UIUnitInfoPopup::InitComponent()
{
	// A screen that throws while it is filled is closed; the popup must not show the previous unit.
	if (!_card.row)
		throw std::runtime_error("The unit to explain has no row in the table.");
	const GameInfo& info = GameInfo::Instance();
	// The card may still hold a unit that has left the player's list, so it is looked up by UID
	// again.
	const bool isOwned = _card.owned && info.GetUnitData(_card.owned->UnitUID);
	_isShowBottomUI = OffersUse(*this);
	SetActive(kBottomGrid, _isShowBottomUI);
	kSellBtn->SetActive(isOwned);
	kLevelUpBtn->SetActive(isOwned);
	// Comes after the buttons are switched, so that the grid lays out the ones that are left.
	kBottomGrid->Reposition();
}

void UIUnitInfoPopup::Renewal()
{
	const UnitRow& row = *_card.row;
	kTitleLabel->SetText(Text(row.Name));
	ShowTexture(kFigureTex, GetUnitFullTexture(row.Icon));
	kDescLabel->SetText(Text(row.Desc));
	ShowKinds(row);
	kCharSlot->UpdateSlot_TID(0, row.ID, _card.level, _card.grade, _card.evolution);
	kRareUnit->UpdateSlot(_card.grade, _card.evolution, false);
	kPowerLabel->SetText(_card.isPowerInvalid ? Text("Tower_BossHP_Incalculable") : Text("UnitPower", ToCount(_card.power)));
	FillRows(kStatsList, _card.stats.size(), [this](UIStatsUnit& line, size_t i) {
		line.UpdateStatsUnitColor(static_cast<eBattleStats>(i), _card.stats[i], _card.bonuses[i]);
	});
	FillRows(kSkillList, _card.skills.size(), [this](UISkillSlot& slot, size_t i) {
		// A skill without a table row keeps its place in the list but is hidden.
		slot.SetActive(_card.skills[i].TableData != nullptr);
		slot.UpdateSlot_WeaponSkill(_card.skills[i], _card.evolution, _card.weaponId, true);
	});
	kAuraSlot->UpdateSlot_Aura(_card.evolution, row.SkillAuraID);

	const std::vector<AcquisitionPlace> places = GetPlaces(GameInfo::Instance(), row.AcquisitionID, eREWARDTYPE::UNIT, row.ID);
	kPlaceHeading->SetActive(!places.empty());
	const bool leadsThere = OffersPlaces(*this);
	FillRows(kPlaceList, places.size(), [&](UIPlaceQuickMoveSlot& slot, size_t i) {
		// Captures only this, because the callback waits for a tap, long after the locals of
		// Renewal are gone.
		slot.UpdateSlot(places[i], leadsThere, [this](const AcquisitionPlace& place) { OnCallBack_Acquisition(place); });
	});
}

void UIUnitInfoPopup::ShowKinds(const UnitRow& row)
{
	ShowRarity(*kRareSpr, *kRareLabel, row.Rarity);
	// ShowRarity has to run first, since the glow copies the colour that kRareSpr has by now.
	kGlowSpr->SetColor(kRareSpr->GetColor());
	kGlowSpr->SetAlpha(0.5f);
	const auto show = [](Sprite* icon, Label* name, auto kind, std::string_view sprite) {
		// Kind 0 means none; icon and name then both get an empty text.
		const bool hasOne = static_cast<int>(kind) != 0;
		ShowSprite(icon, hasOne ? sprite : "");
		ShowText(name, hasOne ? Text(EnumText(kind)) : "");
	};
	show(
		kAttributeSpr, kAttributeLabel, row.AttributeType, GetUnitAttributeTypeSprName_Slot(static_cast<int>(row.AttributeType)));
	show(kClassSpr, kClassLabel, row.ClassType, GetUnitClassTypeSprName(row.ClassType));
	show(kDispositionSpr, kDispositionLabel, row.Disposition, GetUnitDispositionSprName(static_cast<int>(row.Disposition)));
}

void UIUnitInfoPopup::OnCallBack_Acquisition(const AcquisitionPlace& place)
{
	// The card is still read after this, so closing must leave it intact.
	CloseUI();
	// Recruiting gets the unit's id as preset, so a unit with id 1203 passes "1203". Other places
	// keep what their row says.
	MoveToPlace(place, place.row->Value1 == eScreen::RecruitPopup ? std::to_string(_card.row->ID) : "");
}

void UIUnitInfoPopup::OnClick_BookBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const int id = _card.row->ID;
	const auto isItsPage = [&](const BookRow& page) {
		return page.GroupID == eREWARDTYPE::UNIT && page.TableID == id && info.IsEnableBookIndex(page.Order);
	};
	// Without an enabled page the popup stays open and only a toast appears.
	if (!info.GameTable->FindBook(isItsPage))
		return ShowToast(Text("Book_CharacterInfoNotFound_Msg"));
	CloseUI();
	UIBookUnitDetailPopup::Open(id, { _card.row });
}

void UIUnitInfoPopup::OnClick_SellBtn()
{
	const GameInfo& info = GameInfo::Instance();
	// UISellConfirmPopup does not look at locks, so they are checked before it opens.
	if (!IsCheckUnitLockState(info, _card.owned->LockState(info), "Sales_Unavailable_Msg"))
		return;
	// Keeps the player from selling the last unit: with 1 in the list the sale is refused, with 2
	// it goes on.
	if (info.UnitList.size() < 2)
		return ShowMessage(Text("NoticeTitle"), Text("UnitSell_Error_SlotEmpty"));
	// This card stays open beneath the question and is closed by the callback once the unit is
	// sold.
	Manager().ShowUI<UISellConfirmPopup>(
		[unit = _card.owned, sold = CloseAfterSale(*this)](UISellConfirmPopup& popup) { popup.SetData_Unit({ unit }, sold); });
}

void UIUnitInfoPopup::OnClick_LevelUpBtn()
{
	CloseUI();
	Manager().ShowUI<UIUnitPopup>(
		[unit = _card.owned->UnitUID](UIUnitPopup& screen) { screen.SetData(unit, UIUnitPopup::eTabType::Upgrade); });
}
