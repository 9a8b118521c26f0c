/*
 * Looks for rows of the shop, portal, reward, event and mission tables that can be read but would
 * not work together in play. CheckShops is the entry: it goes through offers, portals and gauges
 * row by row, then runs the checks that compare whole sheets. Typed rows come from the opened
 * tables; where a check goes by column names or needs the text as written, it takes the CSV rows
 * instead. Nothing is changed or returned, and every finding goes into the shared Faults with the
 * place of the row to mend.
 */
#include "tools/packer/GameChecks.h"

#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <set>

namespace
{

// Compares whole numbers, not text: 12 is found in "7/12", but not in "112/5". Pieces that are no
// number are passed over.
bool Names(std::string_view list, int id)
{
	bool isNamed = false;
	ForEachPiece(list, '/', [&](std::string_view piece) {
		int number = 0;
		isNamed |= TryParseInt(Trim(piece), number) && number == id;
	});
	return isNamed;
}

// Offers --------------------------------------------------------------------------------------------------------------

void CheckOffer(const CheckedContent& content, const StoreRow& offer, Faults& faults)
{
	using enum eStoreUIType;
	const GameTable& game = content.sheets.Game();
	const Place place = content.sheets.PlaceOf(&offer);
	const StoreSaleRow* limit = game.FindStoreSale(offer.ID);
	// The first three cases exclude each other. A missing StoreSale row is a fault for LimitCnt,
	// since the offer disappears, but only a warning for the other kinds, which are then sold
	// without a limit. If the row exists, its LimitType has to repeat the SaleType.
	if (offer.SaleType == eStoreSaleKind::LimitCnt && !limit)
		faults.Add(place,
			Format("SaleType: Nobody sees this offer, for it is sold a limited number of times, and StoreSale has no "
				   "row with TableID {0} that says how many. Add one.",
				offer.ID));
	else if (offer.SaleType != eStoreSaleKind::None && !limit)
		faults.Warn(place,
			Format(
				"SaleType: This offer is sold without a limit, for StoreSale has no row with TableID {0}. Add one with LimitType "
				"{1}, or write None here.",
				offer.ID, EnumName(offer.SaleType)));
	else if (limit && limit->LimitType != offer.SaleType)
		faults.Warn(content.sheets.PlaceOf(limit),
			Format("LimitType: Offer {0} is restocked by its SaleType, {1}. Write the same here.", offer.ID,
				EnumName(offer.SaleType)));
	// PurchaseType NONE is left out, so an offer that is meant to cost nothing is not reported. A
	// limit also silences this, because the offer can then not be taken endlessly.
	if (!limit && offer.PurchaseType != eREWARDTYPE::NONE && offer.PurchaseValue < 1)
		faults.Warn(place, "PurchaseValue: This is free, as often as anybody likes. Write a price, or a limit into StoreSale.");
	// Speaks up only if the needed offer exists but has no StoreSale row. An ID that leads to no
	// offer is not reported here.
	if (offer.NeedBuyStoreID > 0 && game.FindStore(offer.NeedBuyStoreID) && !game.FindStoreSale(offer.NeedBuyStoreID))
		faults.Add(place,
			Format("NeedBuyStoreID: This offer never follows offer {0}, for purchases are only remembered with a row in "
				   "StoreSale. Add one with TableID {0}.",
				offer.NeedBuyStoreID));

	const struct
	{
		eREWARDTYPE product;
		eStoreUIType popup;
	} choices[] = { { eREWARDTYPE::SELECT, SelectPopup }, { eREWARDTYPE::PICKLISTPACK, PackageSelectPopup } };
	// Reports when exactly one side holds. SELECT with PackageSelectPopup fails twice: once
	// because SELECT lacks its own popup, and once because that popup has the wrong product.
	for (const auto& choice : choices)
		if ((offer.ProductType == choice.product) != (offer.UiType == choice.popup))
			faults.Add(place,
				Format("UiType: {0} sells what the player chooses himself, so it belongs to products of the type {1}, and "
					   "only to them. Change one of the two.",
					EnumName(choice.popup), EnumName(choice.product)));
}

/// A package and something else with the same group would each give the rows of both. Only a surprise may repeat what the
/// shop sells.
void CheckPackages(const Sheets& sheets, Faults& faults)
{
	// The columns outside the shop that name a group of Random. A new column of that sort belongs
	// here, or its clashes with packages go unnoticed.
	constexpr std::pair<const char*, const char*> kOthers[] = { { "Stage", "MainDropID" }, { "Stage", "SubDropID" },
		{ "Stage", "BonusDropID" }, { "Stage", "FirstDropID" }, { "Pass", "BaseRewardID" }, { "Pass", "PremiumRewardID" },
		{ "GuerrillaLogin", "RewardGroup" } };
	// try_emplace keeps the first row that names a group, so the warning points to the earliest
	// one.
	std::map<int, Place> others;
	for (const auto& [sheet, column] : kOthers)
		for (const CsvRow& row : sheets.Csv(GameTable::Info).Rows(sheet))
			others.try_emplace(row.Number<int>(column), sheets.PlaceOf(row));

	// The shop is part of the key, so the same group may be sold as a package in two shops, but
	// not twice in one.
	std::map<std::pair<eStoreMainType, int>, Place> packages;
	for (const StoreRow& offer : sheets.Game().Stores)
	{
		if (offer.ProductType != eREWARDTYPE::PACKAGE)
			continue;
		const Place place = sheets.PlaceOf(&offer);
		const auto [first, isNew] = packages.try_emplace({ offer.StoreMainType, offer.ProductIndex }, place);
		// The other columns are searched only for the first package of a shop with this group. A
		// repeat is already a finding, and is reported against that first package.
		const auto other = isNew ? others.find(offer.ProductIndex) : others.end();
		if (isNew && other == others.end())
			continue;
		const Place& taken = isNew ? other->second : first->second;
		faults.Warn(place,
			Format("ProductIndex: {0}:{1} gives group {2} of Random, too, so each gives the rows of both. Write the contents of "
				   "this package under a free GroupID.",
				taken.file, taken.line, offer.ProductIndex));
	}
}

/// Shelves are counted for each shop anew, so the name of another shop's shelf is the number of one here.
void CheckShelves(const Sheets& sheets, Faults& faults)
{
	// Goes back to the file's raw text, because a parsed row holds only the shelf's number and no
	// longer shows which name was written.
	const std::vector<CsvRow> rows = sheets.Csv(GameTable::Info).Rows("Store");
	// The views in `lines` and `columns` point into this mapped file, so it has to live until the
	// end of the function.
	const std::optional<MappedFile> file = rows.empty() ? std::nullopt : MappedFile::Open(rows.front().File());
	if (!file)
		return;
	const std::vector<std::string_view> lines = Split(file->View(), '\n'), columns = Split(Trim(lines[0]), ',');
	// If there is no such column this becomes the number of columns. No row of the right length
	// reaches it, so every cell then counts as empty.
	const auto column = static_cast<size_t>(std::ranges::find(columns, "StoreSubType") - columns.begin());
	for (const CsvRow& row : rows)
	{
		const std::vector<std::string_view> cells = Split(lines[static_cast<size_t>(row.Line()) - 1], ',');
		// A row with more or fewer cells than the header, such as one with a comma inside quotes,
		// cannot be matched to columns by this plain split, so it is passed over.
		const std::string_view written = column < cells.size() && cells.size() == columns.size() ? cells[column] : "";
		// The part before the first '_' names the shop. Without a '_' this is the whole cell,
		// which the next condition takes as a number or a plain name and leaves alone.
		const std::string_view shop = written.substr(0, written.find('_'));
		const auto own = row.Number<eStoreMainType>("StoreMainType");
		// Warns only if the prefix really is the name of a shop and that shop is not the row's
		// own. Any other prefix says nothing about a shop.
		if (eStoreMainType other{}; shop != written && TryEnumFromName(shop, other) && other != own)
			faults.Warn(sheets.PlaceOf(row),
				Format("StoreSubType: '{0}' is a shelf of {1}, and this offer is in {2}. Write one of {2}, or its number.",
					written, shop, EnumName(own)));
	}
}

/// The page has a fixed number of places for what can be chosen.
void CheckPicks(const CheckedContent& content, const StoreRow& offer, int places, Faults& faults)
{
	// Rows with the same Prob are the candidates for one choice.
	std::map<int, int> counts; // by choice
	// Testing for equality reports each choice once, at its first surplus row. With 4 places the
	// fifth row counts to 5 and is reported; the sixth counts to 6 and is not.
	for (const RandomRow* row : content.sheets.Game().FindAllRandom(offer.ProductIndex))
		if (++counts[row->Prob] == places + 1)
			faults.Add(content.sheets.PlaceOf(row),
				Format("Prob: Choice {0} of offer {1} has more than {2} candidates, and the others cannot be chosen. Take some "
					   "away.",
					row->Prob, offer.ID, places));
}

// Portals -------------------------------------------------------------------------------------------------------------

/// The pupils or weapons that a portal can give.
template <class Row>
void CheckCandidates(
	const CheckedContent& content, const PortalSummonRow& portal, const auto& rows, std::string_view sheet, Faults& faults)
{
	const Place place = content.sheets.PlaceOf(&portal);
	const std::pair<int, eRarityType> chances[] = { { portal.Rarity3, eRarityType::Rarity_Rare },
		{ portal.Rarity4, eRarityType::Rarity_Epic }, { portal.Rarity5, eRarityType::Rarity_Legend } };
	// A rarity with chance 0 is never drawn, so it needs no candidate. Any other needs at least
	// one row of that rarity whose PortalSummonFlag names this portal.
	for (const auto& [chance, rarity] : chances)
		if (chance > 0 &&
			!rows.First([&](const Row& row) { return row.Rarity == rarity && Names(row.PortalSummonFlag, portal.ID); }))
			faults.Add(place,
				Format("Rarity{0}: Nothing of this rarity comes from the portal, so summons fail. Write {1} into the "
					   "PortalSummonFlag of some {2} rows with {3}, or 0 here.",
					static_cast<int>(rarity), portal.ID, sheet, EnumName(rarity)));
	// The opposite direction: what the portal announces must also name the portal in its own row.
	// Each row that does not is reported separately.
	for (const Row& row : rows)
		if (Names(portal.PickIDList, row.ID) && !Names(row.PortalSummonFlag, portal.ID))
			faults.Add(place,
				Format("PickIDList: {0} {1} is announced and never comes. Write {2} into the PortalSummonFlag of that row.",
					sheet, row.ID, portal.ID));
}

void CheckPortal(const CheckedContent& content, const PortalSummonRow& portal, Faults& faults)
{
	const GameTable& game = content.sheets.Game();
	const Place place = content.sheets.PlaceOf(&portal);
	// The reward type decides which table the candidates come from. This happens before the return
	// below, so portals that are not on the list have their candidates checked as well.
	if (portal.RewardType == eREWARDTYPE::UNIT)
		CheckCandidates<UnitRow>(content, portal, game.Units, "Unit", faults);
	else if (portal.RewardType == eREWARDTYPE::UNITWEAPON)
		CheckCandidates<UnitWeaponRow>(content, portal, game.UnitWeapons, "UnitWeapon", faults);
	else
		faults.Add(place, "RewardType: A portal gives pupils or weapons. Write UNIT or UNITWEAPON.");
	if (portal.Order < 1) // not on the list: others draw from it
		return;
	if (!content.sheets.Client().FindPortalSummon(portal.ID))
		faults.Add(place,
			Format("ID: Nobody sees this portal, for GameClientTable/PortalSummon has no row with SummonID {0}. Add one, "
				   "or write 0 into Order.",
				portal.ID));
	// Buttons are found by two values together: the group that the portal names, and the portal's
	// own ID as the index.
	if (!game.FindSelectCost(
			[&](const SelectCostRow& cost) { return cost.Group == portal.SelectCostID && cost.Index == portal.ID; }))
		faults.Add(place,
			Format("SelectCostID: This portal has no buttons, for SelectCost has no row with Group {0} and Index {1}. Add "
				   "one.",
				portal.SelectCostID, portal.ID));
}

/// What a full gauge is exchanged for.
void CheckGauge(const CheckedContent& content, const ItemTbLRow& gauge, Faults& faults)
{
	using enum ePortalPityRewardType;
	const GameTable& game = content.sheets.Game();
	const auto kind = static_cast<ePortalPityRewardType>(gauge.TypeValue);
	// The kind decides in which table Value2 is looked up, so the same number can be right for one
	// kind and lead nowhere for another. UNIT_SELECT needs no Value2, since the player chooses. An
	// unknown kind ends as false and is reported.
	const bool gives = kind == ITEM ? game.FindItemTbL(gauge.Value2) != nullptr
		: kind == UNIT_GACHA        ? game.FindPortalSummon(gauge.Value2) != nullptr
		: kind == UNIT_FIX          ? game.FindUnit(gauge.Value2) != nullptr
									: kind == UNIT_SELECT;
	if (!gives)
		faults.Add(content.sheets.PlaceOf(&gauge),
			"Value2: A full gauge gives nothing. Write 1 into TypeValue and an item here, 2 and a portal, 3 and a pupil, or 4 to "
			"let "
			"the player choose.");
}

// What is given -------------------------------------------------------------------------------------------------------

/// Columns with a kind, and those with its amount.
constexpr struct
{
	const char* sheet;
	const char* kind;
	const char* amount;
} kAmounts[] = {
	{ "Achieve", "RewardType", "RewardValue" },
	{ "EventReward", "RewardType", "RewardValue" },
	{ "GuerrillaMail", "RewardType", "RewardValue" },
	{ "LoginReward", "RewardType", "RewardValue" },
	{ "PortalSummon", "FixRewardType", "FixRewardValue" },
	{ "Random", "ProductType", "ProductValue" },
	{ "RankReward", "RwdType", "RwdVal" },
	{ "SchoolDepartmentPlay", "RewardType", "RewardValue" },
	{ "SchoolRaidRwd", "SchoolRwdType", "SchoolRwdVal" },
	{ "Store", "ProductType", "ProductValue" },
	{ "UnitMaxLvReward", "RewardType", "RewardValue" },
};

void CheckAmounts(const Sheets& sheets, Faults& faults)
{
	// Rows of kind NONE may have any amount, because they are meant to give nothing. All others
	// need at least 1.
	for (const auto& each : kAmounts)
		for (const CsvRow& row : sheets.Csv(GameTable::Info).Rows(each.sheet))
			if (row.Number<eREWARDTYPE>(each.kind) != eREWARDTYPE::NONE && row.Number<int>(each.amount) < 1)
				faults.Warn(sheets.PlaceOf(row), std::string(each.amount) + ": This gives nothing. Write how much, from 1.");
}

/// Groups may hold groups, but the game would never get to the end of one that leads back to itself.
void CheckGroups(const Sheets& sheets, Faults& faults)
{
	// Only rows that lead to a further group can close a circle, so the rest are left out from the
	// start.
	const auto groups = sheets.Game().FindAllRandom(
		[](const RandomRow& row) { return row.ProductType == eREWARDTYPE::RANDOM || row.ProductType == eREWARDTYPE::PACKAGE; });
	// Built in full before the search below, because a group's rows may stand anywhere in the
	// sheet.
	std::map<int, std::set<int>> inner; // of each group
	for (const RandomRow* row : groups)
		inner[row->GroupID].insert(row->ProductIndex);
	for (const RandomRow* row : groups)
	{
		// Collects every group that can be reached from the one this row gives. If 5 holds 6, 6
		// holds 7 and 7 holds 5, the row 5 to 6 reaches {6, 7, 5}.
		std::set<int> reached{ row->ProductIndex };
		for (std::vector<int> open{ row->ProductIndex }; !open.empty();)
		{
			const int group = open.back();
			open.pop_back();
			// A group is opened only when it is reached for the first time. Without that, a circle
			// would keep this loop running forever.
			for (const int next : inner[group])
				if (reached.insert(next).second)
					open.push_back(next);
		}
		// Only rows on the circle itself are reported. A row 4 to 5 that merely leads into the
		// circle 5, 6, 7 never reaches 4 and stays without a fault.
		if (reached.contains(row->GroupID))
			faults.Add(sheets.PlaceOf(row),
				Format("ProductIndex: Group {0} holds itself, by way of group {1}. Take this row out.", row->GroupID,
					row->ProductIndex));
	}
}

/// Of offers, events and missions, and of passes. The texts are as long as each other, so they compare like numbers.
void CheckTimes(const Sheets& sheets, Faults& faults)
{
	// An end equal to the start passes; only an earlier one is reported.
	for (const char* sheet : { "CheckTime", "Pass" })
		for (const CsvRow& row : sheets.Csv(GameTable::Info).Rows(sheet))
			if (row.Text("EndTime") < row.Text("StartTime"))
				faults.Warn(sheets.PlaceOf(row),
					Format("EndTime: This time ends before it starts, so nothing of it is ever open. Write an end after {0}.",
						row.Text("StartTime")));
}

/// The lobby has one place for an event: that of the first row that runs.
void CheckEvents(const Sheets& sheets, Faults& faults)
{
	// Each event is compared with those in the rows above it, so an overlapping pair is reported
	// once, at the later row, which is the one that loses the place.
	std::vector<std::pair<int, const CheckTimeRow*>> earlier;
	for (const EventSetRow& event : sheets.Game().EventSets)
	{
		const CheckTimeRow* time = sheets.Game().FindCheckTime(event.CkTimeID);
		// Two times overlap if each starts no later than the other ends. Days 1 to 10 and 5 to 15
		// do, and so do 1 to 10 and 10 to 15, because both ends count. An event whose time is not
		// found is skipped.
		for (const auto& [other, its] : earlier)
			if (time && its && time->StartTime.View() <= its->EndTime.View() && its->StartTime.View() <= time->EndTime.View())
				faults.Warn(sheets.PlaceOf(&event),
					Format("CkTimeID: Nobody sees event {0} while event {1} runs, which ends at {2}. Let them follow each other.",
						event.EventID, other, its->EndTime.View()));
		earlier.emplace_back(event.EventID, time);
	}
}

void CheckMissions(const Sheets& sheets, Faults& faults)
{
	// The first mission in a slot keeps it, and each later one is compared with that first one.
	// Only the later one's ResetType decides whether the two take turns.
	std::map<std::tuple<int, int, int>, const AchieveRow*> slots;
	for (const AchieveRow& mission : sheets.Game().Achieves)
		if (const auto [other, isNew] = slots.try_emplace({ mission.GroupID, mission.AchieveSlot, mission.RndSlotNum }, &mission);
			!isNew && mission.ResetType != eAchieveResetType::ResetDaily) // those take turns
			faults.Warn(sheets.PlaceOf(&mission),
				Format("AchieveSlot: Mission {0} has slot {1} of group {2} already, so only one of the two is offered.",
					other->second->ID, mission.AchieveSlot, mission.GroupID));
}

} // namespace

void CheckShops(const CheckedContent& content, Faults& faults)
{
	// Empty if the popup's template is not there. The number of places is then unknown, and
	// CheckPicks is skipped rather than reporting every package.
	const std::optional<int> picks = CountPlaces(content, "UI/Prefab/Popup/PackageSelectPopup.prefab", "kRewardList");
	for (const StoreRow& offer : content.sheets.Game().Stores)
	{
		CheckOffer(content, offer, faults);
		if (offer.ProductType == eREWARDTYPE::PICKLISTPACK && picks)
			CheckPicks(content, offer, *picks, faults);
	}
	for (const PortalSummonRow& portal : content.sheets.Game().PortalSummons)
		CheckPortal(content, portal, faults);
	// ItemTbL holds items of many kinds; only those of type Pity_Material are gauges, whose
	// TypeValue and Value2 have the meaning that CheckGauge expects.
	for (const ItemTbLRow& item : content.sheets.Game().ItemTbLs)
		if (item.Type == eITEMTYPE::Pity_Material)
			CheckGauge(content, item, faults);
	CheckShelves(content.sheets, faults);
	CheckPackages(content.sheets, faults);
	CheckTimes(content.sheets, faults);
	CheckEvents(content.sheets, faults);
	CheckAmounts(content.sheets, faults);
	CheckGroups(content.sheets, faults);
	CheckMissions(content.sheets, faults);
}
