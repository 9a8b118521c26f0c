/*
 * Lists visits to the portals, their rate and report popups, the summon result and recruiting.
 * Nothing is really drawn: Drawn writes the result and the log into the account as if it had been,
 * and the popups read them from there. Wish and Collect do the same for chosen units and unit
 * pieces.
 */
#include "Sweep.h"

#include "game/state/ItemData.h"
#include "game/ui/summon/PortalInfoPopups.h"
#include "game/ui/summon/UIPortalPopup.h"
#include "game/ui/summon/UIPortalSummonResultPopup.h"
#include "game/ui/summon/UIRecruitPopup.h"

static PortalRef Portal(int id)
{
	const GameInfo& info = GameInfo::Instance();
	// Makes a new portal on each call from its table row, which must exist, as it is followed
	// unchecked.
	return std::make_shared<PortalData>(info, *info.GameTable->FindPortalSummon(id));
}

static ScreenVisit AtPortal(int id)
{
	return Visit<UIPortalPopup>([id](auto& popup) { popup.SetData(id); });
}

// Belongs to portal 3, which both visits prepared by it open.
static void Wish(Player& player) { player.Info().PortalPityList.FindOrAdd(3) = { 3, { 7, 49, 12, 0 } }; }

// The units are copied into the act, since it runs after the caller's list may be gone.
static ScreenVisit::Act Drawn(std::vector<int> units)
{
	return [units](Player& player) {
		PortalResultData& result = player.Info().PortalResultData;
		result.Init(Portal(2), static_cast<int>(units.size()));
		result.FixMileage = result.LastPortalCount;
		std::vector<std::string> log;
		// Each unit goes into the result and, as text, into the log, in the same order. The last
		// argument is true when the number leaves 1 on division by 3: in kTen that holds for 1, 7
		// and 19.
		for (const int id : units)
			log.push_back(result.RewardList.emplace_back(eREWARDTYPE::UNIT, id, 1, id % 3 == 1).SaveToString());
		// Saved under portal 2, the same one the result was begun with.
		player.Info().SavePortalSummonLog(2, log);
	};
}

static const std::vector<int> kTen = { 1, 2, 12, 3, 7, 18, 2, 54, 3, 19 };

static void Reveal(Player& player) { player.Wait(2); }

static void Collect(Player& player)
{
	// Each pair is a unit and its number of pieces, so unit 12 gets 120; an entry that exists is
	// overwritten.
	for (const auto& [unit, count] : { std::pair{ 12, 120 }, { 19, 64 }, { 1, 30 } })
		player.Info().UnitPieceList.FindOrAdd(unit) = { unit, count };
}

static const Visits visits = {
	Visit<UIPortalPopup>(),
	AtPortal(1).As("Weapons"),
	AtPortal(3).As("Premium").Given(Wish),
	AtPortal(4).As("PickUp"),
	Visit<UIPortalRatePopup>([](auto& popup) { popup.SetData(Portal(4)); }),
	Visit<UIPortalRatePopup>([](auto& popup) { popup.SetData(Portal(1)); }).As("Weapons"),
	Visit<UIPortalRateUpSelectPopup>([](auto& popup) { popup.SetData(Portal(3), {}); }).Given(Wish),
	Visit<UIPortalReportPopup>().Given([](Player& player) {
		// Four draws of 10, 10, 1 and 10 units, 31 in all, each saved by a call of its own, so the
		// report has both tens and a single.
		for (const std::vector<int>& units : { kTen, { 21, 13, 1, 15, 2, 18, 3, 49, 1, 12 }, { 49 }, kTen })
			Drawn(units)(player);
	}),
	Visit<UIPortalReportPopup>().As("Empty"),
	Visit<UIPortalSummonResultPopup>().Given(Drawn(kTen)).Then(Reveal),
	Visit<UIPortalSummonResultPopup>().As("One").Given(Drawn({ 2 })).Then(Reveal),
	Visit<UIRecruitPopup>().Given(Collect),
};
