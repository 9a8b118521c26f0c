/*
 * Lists visits to the core, inventory, research and book popups. Helpers set the scene through the
 * local server or straight in the game state, and Taps then works the opened popup. Many popups
 * appear several times, told apart by the name given to As. Cores are made on demand, so opening a
 * popup can itself add to the inventory.
 */
#include "Sweep.h"

#include "game/localserver/NetLocalSvr.h"
#include "game/state/BookData.h"
#include "game/state/ProgressData.h"
#include "game/ui/artifact/UICoreLevelUpPopup.h"
#include "game/ui/artifact/UIEquipmentDetailPopup.h"
#include "game/ui/artifact/UIForgePopup.h"
#include "game/ui/artifact/UIInventoryPopup.h"
#include "game/ui/book/BookDetailPopups.h"
#include "game/ui/book/BookListPopups.h"
#include "game/ui/book/BookRelationPopups.h"
#include "game/ui/research/DispositionLevelUpPopups.h"
#include "game/ui/research/UIAttributeLevelUpPopup.h"

static GameInfo& Info() { return GameInfo::Mutable(); }
// The fourth unit in the list, so the account needs at least four.
static UnitRef Pupil() { return Info().UnitList[3]; }

static ArtifactRef Core(int tableId, int level)
{
	NetLocalSvr& server = NetLocalSvr::Instance();
	// Every call adds a new core, so asking twice for the same row gives two. The uid is kept to
	// find the core again after its level-ups.
	const int64_t uid = server.GetLedger().AddArtifactData(tableId, 5, 3).ArtifactUID;
	for (int i = 0; i < level; i++)
		server.Proc_ReqArtifactLvUp(uid, true);
	// Set after the level-ups, so the gold ends at the same amount whatever they did to it.
	server.GetLedger().SetGoods(eGOODSTYPE::GOLD, 1'284'000);
	return Info().GetArtifactData(uid);
}

static void Dress(Player&)
{
	for (const int row : { 101, 102, 403 })
		NetLocalSvr::Instance().Proc_ReqArtifactEquip(Pupil()->UnitUID, Core(row, 3)->ArtifactUID);
}

static auto Taps(std::vector<const char*> paths)
{
	// The paths are captured by value because the lambda outlives this call. With no paths it just
	// waits 0.3 seconds.
	return [paths](Player& player) {
		for (const char* path : paths)
			player.Tap(path);
		player.Wait(0.3f);
	};
}

static void Research(Player&)
{
	AttributeLevelData& element = Info().AttributeLevelList.FindOrAdd(1);
	// The assignment overwrites the whole record, so the key 1 has to be repeated in it.
	element = { 1, { 6, 4, 3, 5, 3, 3, 4, 3 } };
	DispositionLevelData& monday = Info().DispositionLevelList.FindOrAdd(1);
	monday = { 1, { 4, 2, 0 } };
}

static auto Inventory(eInventoryTabType tab)
{
	return Visit<UIInventoryPopup>([tab](auto& popup) { popup.SetData(tab); });
}

static auto Change(eEquipmentArtifactType type)
{
	return Visit<UIEquipmentChangePopup>([type](auto& popup) {
		const bool isRemoval = type == eEquipmentArtifactType::Remove;
		// Both branches give a std::function, but removal gets a callable that does nothing and a
		// change gets an empty one.
		popup.SetData({ type, 12'000, Text(isRemoval ? "Artifact_Clear_Title" : "Artifact_Change_Title"),
			isRemoval ? Text("Artifact_Clear_Desc")
					  : Text("Artifact_Swap_Desc", Text("Artifact_Gloves"), "Akane", Text(Pupil()->TableData->Name)),
			Core(104, 2), Core(204, 0), {}, isRemoval ? [] {} : std::function<void()>(), Pupil() });
	});
}

// Bit 20 stands for a rarity that no unit should have, so the filter leaves the book list empty.
static constexpr auto kNothing = static_cast<eFilter>(1 << 20);

static const Visits visits = {
	Visit<UICoreLevelUpPopup>([](auto& popup) { popup.SetData(Core(101, 4)); }),
	Visit<UICoreLevelUpPopup>([](auto& popup) { popup.SetData(Core(101, 12)); }).As("Max"),
	Visit<UIEquipmentDetailPopup>([](auto& popup) { popup.SetData(Pupil(), eArtifactType::Weapon, Core(401, 12)); })
		.Given(Dress)
		.Then(Taps({})),
	Visit<UIEquipmentDetailPopup>([](auto& popup) { popup.SetData(Pupil(), eArtifactType::Pendant, nullptr); })
		.As("Empty")
		.Given([](Player&) { Info().ArtifactList.clear(); }),
	Visit<UIEquipmentDetailPopup>([](auto& popup) { popup.SetData(Info().UnitList[0], eArtifactType::Weapon, nullptr); })
		.As("AllWorn")
		.Given([](Player& player) {
			// Clearing comes first, so the three cores that Dress makes are the whole inventory
			// and all are worn by another unit than the one shown. The other way round, none would
			// be left.
			Info().ArtifactList.clear();
			Dress(player);
		}),
	Change(eEquipmentArtifactType::Change),
	Change(eEquipmentArtifactType::Remove).As("Remove"),
	Visit<UIEquipmentNotiPopup>([](auto& popup) { popup.SetData(Core(90307, 0)); }),
	Visit<UIForgePopup>(),
	Visit<UIForgePopup>().As("Module").Then([](Player& player) {
		// The row's path has to be asked of the player, so it can't go into the fixed list that
		// Taps takes.
		player.Tap(player.Row("kForgeFList", 8));
		Taps({ "kCharmToggle" })(player);
	}),
	Inventory(eInventoryTabType::Unit),
	Inventory(eInventoryTabType::Unit).As("Sell").Then(Taps({ "kSellToggle", "AutoSelectBtn" })),
	Inventory(eInventoryTabType::Core).As("Lock").Given(Dress).Then(Taps({ "kLockToggle", "kItemFList/0" })),
	Inventory(eInventoryTabType::Core).As("Empty").Given([](Player&) { Info().ArtifactList.clear(); }),
	Inventory(eInventoryTabType::Item).As("Items"),

	Visit<UIAttributeLevelUpPopup>().Given(Research),
	Visit<UIAttributeLevelUpPopup>().As("Step").Then(Taps({ "kAttriStatSlotArr" })),
	Visit<UIAttributeLevelUpPopup>().As("Capped").Given(Research).Then(Taps({ "kAttriStatSlotArr" })),
	Visit<UIDispositionLevelUpPopup>().Given(Research),
	Visit<UIDispositionLevelUpDetailPopup>().Given(Research),
	Visit<UIDispositionLevelUpDetailPopup>().As("Step").Then(Taps({ "StepBtn" })),

	Visit<UIBookUnitPopup>(),
	Visit<UIBookUnitPopup>().As("Empty").Given([](Player&) { Info().BookUnitFilter.Rarity() = kNothing; }),
	Visit<UIBookUnitDetailPopup>([](auto& page) {
		// The lookup is dereferenced, so the table must hold unit 7; the same goes for weapon 101
		// below.
		page.SetData(*Info().GameTable->FindUnit(7), GetBookUnits(Info()));
	}).Then(Taps({})),
	Visit<UIBookWeaponDetailPopup>([](auto& page) {
		page.SetData(*Info().GameTable->FindUnitWeapon(101), GetBookWeapons(Info(), {}));
	}).Then(Taps({})),
	Visit<UIBookRelationDetailPopup>([](auto& page) { page.SetData(Info().RelationList.Find(6)); }),
};
