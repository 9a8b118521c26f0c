/*
 * Lists the visits for the pupil screens and for the popups that show growth. Train,
 * CollectBonuses and ReachCaps shape the account before a screen opens; the second builds on the
 * first. Reveal, FillBulk and the taps of UnitScreen then bring the open screen to the state that
 * is to be inspected. Pupil links the two halves: it turns a table ID into the account's own unit,
 * whose UID the screens and lists ask for.
 */
#include "Sweep.h"

#include "game/state/BookData.h"
#include "game/state/ProgressData.h"
#include "game/ui/unit/GrowthResults.h"
#include "game/ui/unit/UIBulkGradeUpPopup.h"
#include "game/ui/unit/UIUnitJoinPopup.h"
#include "game/ui/unit/UIUnitPopup.h"
#include "game/ui/unit/UIUnitViewPopup.h"
#include "game/ui/unit/UIWeaponForgePopup.h"

using enum UIUnitPopup::eTabType;

// Takes the first unit with this table ID and does not check that there is one. The ID must
// therefore be in the account, and a visit that clears UnitList must not call this afterwards.
static UnitRef Pupil(int tableId = 7) { return *std::ranges::find(GameInfo::Instance().UnitList, tableId, &UnitData::TableID); }

static void Train(Player& player)
{
	// Pupil serves to find the UID; Look gives the unit that is changed here.
	UnitData& unit = *player.Info().UnitList.Look(Pupil()->UnitUID);
	unit.Evolution = 4;
	player.Info().IsAutoSelectMaterialItem = true;
	// A part's slot is its value minus one, so part 1 goes to slot 0. A slot that is taken keeps
	// its core, which also holds when a later setting runs this again. Parts beyond Gloves are
	// left alone.
	for (ArtifactData& core : player.Info().ArtifactList.Mutable())
		if (core.TableData->Parts <= eArtifactType::Gloves &&
			!unit.EquipArtifacts[static_cast<size_t>(core.TableData->Parts) - 1])
		{
			// The link has two sides: the core names its wearer, and PutOn tells the unit. The set
			// type is changed before PutOn gets the core.
			core.EquipUnitUID = unit.UnitUID;
			core.SetType = eArtifactSetType::Life; // so that she has a set
			unit.PutOn(core);
		}
	// Comes after the loop, when both sides of all the links stand.
	player.Info().UpdateEquipArtifacts();
}

/// From every source but her class, which counts the pupils at the level cap.
static void CollectBonuses(Player& player)
{
	Train(player);
	GameInfo& info = player.Info();
	const UnitRow& row = *Pupil()->TableData;
	// The type is taken from the pupil's own row, here and for the weekday below, because levels
	// of another type would not count for her.
	AttributeLevelData element{ .Type = static_cast<int>(row.AttributeType) };
	element.LevelArr.fill(5);
	info.AttributeLevelList.Add(element);
	DispositionLevelData weekday{ .Type = static_cast<int>(row.Disposition) };
	weekday.LevelArr.fill(5);
	info.DispositionLevelList.Add(weekday);
	// Marks just the weapons made for this pupil as collected in the book.
	for (const UnitWeaponRow& weapon : info.GameTable->UnitWeapons)
		if (weapon.UnitID == row.ID)
		{
			BookData book;
			book.GroupType = eREWARDTYPE::UNITWEAPON;
			book.TableID = weapon.ID;
			book.Flag = true;
			info.BookDataList.Add(book);
		}
	// Unlike the weapons, the bonds are not filtered: each row gets a relation that lists her
	// alone as collected.
	for (const UnitRelationRow& bond : info.GameTable->UnitRelations)
	{
		RelationData relation(info, bond.ID, true);
		relation.CollectionUnitList = { row.ID };
		info.RelationList.Add(relation);
	}
	// Puts her first, at position 0, in a deck for each cheering slot, under the deck ID that the
	// slot's row names.
	for (const SchoolCheeringSlotRow& cheering : info.GameTable->SchoolCheeringSlots)
	{
		DeckData deck;
		deck.DeckID = cheering.DeckID;
		deck.ChangeUnit(0, Pupil()->UnitUID);
		info.DeckDataList.Add(deck);
	}
}

// Brings pupils 1, 2 and 3 to level 30. The visits "Capped" and "Grade" show the first of them,
// "Relation" the second, and the bulk popup can choose among them.
static void ReachCaps(Player& player)
{
	for (const int id : { 1, 2, 3 })
		player.Info().UnitList.Look(Pupil(id)->UnitUID)->Level = 30;
	player.Info().BulkSettingData.SelectGrade = 3;
	player.Info().IsAutoSelectMaterialItem = true;
}

// The table ID also chooses the account: 7 gets Train, any other ID gets ReachCaps, which raises
// just 1, 2 and 3. "Grade" with ID 1, for example, opens on Upgrade, taps GradeUpTab, and waits
// 0.3 and then 0.6 seconds.
static ScreenVisit UnitScreen(std::string state, UIUnitPopup::eTabType tab, std::vector<std::string> taps = {}, int tableId = 7)
{
	// The values are copied because the lambda outlives this call. The UID is looked up when the
	// screen opens, after Given has run.
	return Visit<UIUnitPopup>([=](auto& screen) { screen.SetData(Pupil(tableId)->UnitUID, tab); })
		.As(std::move(state))
		.Given(tableId == 7 ? Train : ReachCaps)
		.Then([taps](Player& player) {
			for (const std::string& path : taps)
			{
				// The taps run in the order given, with a pause after each, so a later one may
				// rely on what an earlier one has opened.
				player.Tap(path);
				player.Wait(0.3f);
			}
			player.Wait(0.6f);
		});
}

// The result popups play their growth first; the visit waits for the closing label so that the
// finished state is inspected.
static void Reveal(Player& player) { player.WaitFor("kCloseLabel"); }

static void FillBulk(Player& player)
{
	for (const char* button : { "AutoFillUnitBtn", "AutoFillMaterialBtn" })
	{
		player.Tap(button);
		// A toast left from one button would lie over the next or in the picture. If none has
		// opened, the condition holds at once.
		player.WaitUntil([&] { return !FManager::Instance().IsActiveUI(eScreen::MessageToastPopup); }, "the toast to go");
	}
}

static const Visits visits = {
	UnitScreen("Information", Information),
	UnitScreen("Sets", Information, { "kSetOptionBtn" }),
	UnitScreen("Level", Upgrade, { "kAutoFillBtn" }),
	UnitScreen("Capped", Upgrade, {}, 1),
	UnitScreen("Grade", Upgrade, { "GradeUpTab" }, 1),
	UnitScreen("Evolution", Upgrade, { "EvoUpTab" }),
	UnitScreen("Skill", Skill, { "kAutoFillBtn" }),
	UnitScreen("Wide", Skill, { "WideBtn" }),
	UnitScreen("Weapon", Weapon, { "kWeaponList/1", "kWeaponEffectStatsToggle" }),
	UnitScreen("Relation", Relation, {}, 2),
	Visit<UIUnitPopup>().As("Empty").Given([](Player& player) { player.Info().UnitList.clear(); }),
	Visit<UIUnitStatusDetailPopup>([](auto& popup) { popup.SetData(Pupil()); }).Given(CollectBonuses),
	Visit<UIUnitLevelUpResultPopup>([](auto& popup) { popup.SetData(Pupil(15), 2); }).Then(Reveal),
	Visit<UIUnitGradeUpResultPopup>([](auto& popup) { popup.SetData(Pupil(1)); }).Then(Reveal),
	Visit<UIUnitEvolutionResultPopup>([](auto& popup) { popup.SetData(Pupil()); }).Given(Train).Then(Reveal),
	Visit<UIUnitSkillResultPopup>([](auto& popup) {
		// A copy, so raising its level for the popup leaves the pupil's own skill alone, and the
		// next setting starts from the same level.
		UnitSkillData skill = Pupil(19)->SKillList[1];
		popup.SetData(skill.Level++, skill, Pupil(19)->TableData);
	}).Then(Reveal),
	Visit<UIBulkGradeUpPopup>().Given(ReachCaps).Then(FillBulk),
	Visit<UIBulkGradeUpPopup>()
		.As("Short")
		.Given([](Player& player) {
			ReachCaps(player);
			// The pupils are ready to rise but nothing is left to pay with, so the fill buttons
			// run short.
			player.Info().ItemList.clear();
		})
		.Then(FillBulk),
	Visit<UIBulkGradeUpPopup>().As("Empty"),
	Visit<UIWeaponForgePopup>(),
	Visit<UIWeaponForgePopup>().As("Empty").Then([](Player& player) { player.Tap("BalanceTab"); }),
	Visit<UIUnitViewPopup>([](auto& viewer) { viewer.SetData(0, { Pupil()->TableData }); }).Then([](Player& player) {
		player.Tap("AnimBtn");
	}),
	Visit<UIUnitJoinPopup>([](auto& card) { card.SetData(7); }),
};
