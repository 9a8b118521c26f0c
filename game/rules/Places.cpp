/*
 * Finds where a given reward can be had, and tells whether such a place can be entered now.
 * GetPlaces starts from the acquisition rows of a group, replaces the story's row by the lessons
 * that drop the reward, and then adds stalls and gates that the rows leave out. Those two steps
 * search the list built so far to avoid doubles, so they must run after it is filled. The places
 * keep pointers to table rows, which have to outlive them. Market rows are recognised throughout
 * by StallOf, from the screen and the number in Value2.
 */
#include "game/rules/Places.h"

#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/ports/ScreenPort.h"
#include "game/rules/Portal.h"
#include "game/rules/StageDrops.h"
#include "game/rules/StageNames.h"
#include "game/rules/StageProgress.h"
#include "game/rules/Store.h"
#include "game/rules/SummonRules.h"
#include "game/rules/UnLock.h"
#include "game/state/AchieveData.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"
#include "schema/ScreenNameEnums.h"

#include <algorithm>
#include <functional>
#include <map>

static std::optional<eStoreSubType> StallOf(const AcquisitionRow& place)
{
	int stall = 0;
	// Value2 is read as a stall number only for the market screen; other screens use it
	// differently, the portal for a gate's ID.
	if (place.Value1 != eScreen::MarketPopup || !TryParseInt(place.Value2.View(), stall))
		return std::nullopt;
	return static_cast<eStoreSubType>(stall);
}

bool IsOfferedToday(const GameInfo& info, const AcquisitionRow& place, eREWARDTYPE type, int index)
{
	// Only the gold stall has changing offers. A row that is no stall gives an empty optional,
	// which differs from any stall and so counts as offered.
	if (StallOf(place) != eStoreSubType::Market_Gold)
		return true;
	const auto& offers = info.ServerData.RandomMarketList;
	// The first offer's reset time stands for the whole list. Once it has passed, the list is out
	// of date and can't be used to rule the reward out.
	if (offers.empty() || offers[0]->ResetTime <= GetCurrentServerTime(info)) // the next ones are not known yet
		return true;
	return std::ranges::any_of(offers, [&](const auto& offer) {
		return offer->RewardType == static_cast<int>(type) && offer->RewardIndex == index && offer->TableData &&
			!IsSoldOut(info, *offer->TableData);
	});
}

bool IsStallOpen(const GameInfo& info, eStoreSubType stall, bool showFail)
{
	// The medal and school stalls depend on the arena and the school being open, not on the
	// market.
	const char* content = stall == eStoreSubType::Market_Medal ? "ArenaPopup"
		: stall == eStoreSubType::Market_School                ? "SchoolPopup"
															   : "MarketPopup";
	return IsCheckContentOpen(info, content, showFail);
}

bool IsPlaceOpen(const GameInfo& info, const AcquisitionPlace& place, bool showFail)
{
	// Must come before the general check, which would test all stalls under the market's name.
	if (const auto stall = StallOf(*place.row))
		return IsStallOpen(info, *stall, showFail);
	// The name of the screen doubles as the key of the content that unlocks it.
	if (!IsCheckContentOpen(info, EnumName(place.row->Value1), showFail))
		return false;
	const bool isOpen = !place.lesson || IsCheckStageOpen(info, *place.lesson);
	// The toast names the stage in LimitStage, not the locked lesson. Locked content was already
	// reported by the check above.
	if (!isOpen && showFail)
		Screens().ShowToast(
			info.Texts.GetText("Stage_Locked", GetStageName(info, StageInfoData(info, place.lesson->LimitStage), 0)));
	return isOpen;
}

// Lessons of the story -----------------------------------------------------------------------------------------------------

/// Whether a group of the Random sheet has it, or pieces of that pupil.
static bool Gives(const GameInfo& info, int group, eREWARDTYPE type, int index)
{
	return std::ranges::any_of(info.GameTable->FindAllRandom(group), [&](const RandomRow* row) {
		const PortalFragmentRow* piece = type == eREWARDTYPE::UNIT && row->ProductType == eREWARDTYPE::UNITFRAGMENT
			? info.GameTable->FindPortalFragment(row->ProductIndex)
			: nullptr;
		// For pupil 101, a row with pieces whose TargetUnitID is 101 counts. This works one way
		// only: a search for pieces is not satisfied by a row that gives the whole pupil.
		return piece ? piece->TargetUnitID == index : row->ProductType == type && row->ProductIndex == index;
	});
}

using Lessons = std::vector<const StageRow*>;

static Lessons FindLessons(const GameInfo& info, const std::function<bool(const StageRow&)>& isWanted)
{
	return info.GameTable->FindAllStage(
		[&](const StageRow& stage) { return stage.Type == eBattleType::QUEST_CAMPAIGN && isWanted(stage); });
}

/// Where to lead the player: to the last one that is open, or else to the first.
static const StageRow* ChooseLesson(const GameInfo& info, const Lessons& lessons)
{
	// Searches from the back: with three lessons of which the first two are open, it finds the
	// second. "Last" therefore rests on the order of the table.
	const auto last = std::ranges::find_if(
		lessons.rbegin(), lessons.rend(), [&info](const StageRow* lesson) { return IsCheckStageOpen(info, *lesson); });
	return last != lessons.rend() ? *last : lessons.empty() ? nullptr : lessons.front();
}

static std::vector<AcquisitionPlace> PlacesInStory(const GameInfo& info, const AcquisitionRow& row, eREWARDTYPE type, int index)
{
	// Limits both the lessons named within one chapter and the places named in total.
	constexpr size_t kMostNames = 2;
	Lessons lessons = FindLessons(info, [&](const StageRow& stage) {
		return std::ranges::any_of(GetStageDrops(stage, GetCurrentServerTime(info)),
			[&](const StageDrop& drop) { return Gives(info, drop.group, type, index); });
	});
	if (lessons.empty())
	{
		// First-clear rewards are looked at only if no lesson drops it regularly. They come once,
		// so lessons already cleared are removed.
		lessons = FindLessons(info, [&](const StageRow& stage) { return Gives(info, stage.FirstDropID, type, index); });
		// Two empty cases differ here. If lessons were removed because all are cleared, the story
		// has nothing more to give and no place is returned. If none was found at all, the code
		// goes on and shows the row's general text.
		if (std::erase_if(lessons, [&info](const StageRow* stage) { return IsStageClear(info, stage); }) > 0 && lessons.empty())
			return {};
	}

	// The map puts chapters in ascending order, while lessons keep their table order within each.
	std::map<int, Lessons> chapters;
	for (const StageRow* lesson : lessons)
		chapters[lesson->Chapter].push_back(lesson);
	std::vector<AcquisitionPlace> places;
	for (const auto& [chapter, itsLessons] : chapters)
		if (itsLessons.size() > kMostNames)
			places.push_back({ &row, info.Texts.GetText("ChapterName_Tag", chapter), ChooseLesson(info, itsLessons) });
		else
			for (const StageRow* lesson : itsLessons)
				places.push_back(
					{ &row, info.Texts.GetText("Acquisition_Lesson", GetStageName(info, StageInfoData(info, lesson->ID), 0)),
						lesson, true });
	// Three lessons in chapter 1 and one in chapter 4 make two places: a chapter and a lesson. A
	// further lesson in chapter 6 would make three, so all shrink to one place with the row's own
	// text.
	if (places.empty() || places.size() > kMostNames)
		return { { &row, info.Texts.GetText(row.Desc), ChooseLesson(info, lessons) } };
	return places;
}

/// Those that always sell it, and that the rows don't name, the running event among them. What the gold stall has changes daily,
/// so the rows tell of it.
static void AddStalls(const GameInfo& info, std::vector<AcquisitionPlace>& places, eREWARDTYPE type, int index)
{
	// The time is read once, when the lambda is made, not for each event.
	const bool hasEvent = std::ranges::any_of(
		info.EventList, [now = GetCurrentServerTime(info)](const auto& event) { return event->EndTime > now; });
	const auto isEvents = [](const StoreRow& ware) { // numbers of sub-types mean something else in each main type
		return ware.StoreMainType == eStoreMainType::Etc && ware.StoreSubType == eStoreSubType::Etc_Event;
	};
	const auto wares = info.GameTable->FindAllStore([&](const StoreRow& ware) {
		return (ware.StoreMainType == eStoreMainType::Market || (hasEvent && isEvents(ware))) && ware.ProductType == type &&
			ware.ProductIndex == index && IsEnableStoreTableData(info, &ware, true);
	});
	for (const StoreRow* ware : wares)
	{
		const auto isItsStall = [isEvent = isEvents(*ware), stall = ware->StoreSubType](const AcquisitionRow& row) {
			return isEvent ? row.Value1 == eScreen::EventPopup : StallOf(row) == stall;
		};
		const AcquisitionRow* stall = info.GameClientTable->FindAcquisition(isItsStall);
		// The list includes stalls added earlier in this loop, so two wares at one stall give a
		// single place. A stall without an acquisition row is left out.
		if (stall && std::ranges::none_of(places, [&](const AcquisitionPlace& place) { return isItsStall(*place.row); }))
			places.push_back({ stall, info.Texts.GetText(stall->Desc) });
	}
}

static bool GivesPupil(const GameInfo& info, const PortalSummonRow& gate, eREWARDTYPE type, int index)
{
	return type == eREWARDTYPE::UNIT && gate.RewardType == type &&
		std::ranges::count(GetPortalUnitList(info, gate.ID, 0), index, &UnitRow::ID) > 0;
}

/// The gates through which it comes more often just now stand first, others that are open for a time last.
static void AddTimedGates(const GameInfo& info, std::vector<AcquisitionPlace>& places, eREWARDTYPE type, int index)
{
	for (const PortalSummonRow& gate : info.GameTable->PortalSummons)
	{
		bool isPicked = false;
		// The reward type is compared too, since the same number can be an ID in another type.
		ForEachNumber(gate.PickIDList, [&](int id) { isPicked |= id == index && gate.RewardType == type; });
		// A gate that is always there (CkTimeID below 1) is added here only if it picks this
		// reward. One open for a time also qualifies by having the pupil on its list.
		if (!IsPortalOpen(info, gate) || (!isPicked && (gate.CkTimeID < 1 || !GivesPupil(info, gate, type, index))))
			continue;
		const auto leadsThere = [id = std::to_string(gate.ID)](
									const AcquisitionRow& row) { return row.Value1 == eScreen::PortalPopup && row.Value2 == id; };
		// Removed first, so that a gate the rows already named moves to its new position instead
		// of appearing twice.
		std::erase_if(places, [&](const AcquisitionPlace& place) { return leadsThere(*place.row); });
		// Each picked gate goes to the very front, so of two the later one in the table stands
		// first, ahead even of today's classes.
		if (const AcquisitionRow* row = info.GameClientTable->FindAcquisition(leadsThere))
			places.insert(isPicked ? places.begin() : places.end(), { row, info.Texts.GetText(row->Desc) });
	}
}

static const StageChapterRow* FindChapter(const GameInfo& info, const AcquisitionRow& row)
{
	// The two tables are linked by text: a chapter belongs to a row when its Name equals the row's
	// Desc.
	return info.GameClientTable->FindStageChapter([&row](const StageChapterRow& chapter) { return chapter.Name == row.Desc; });
}

/// Whether it leads to a class or storeroom that gives more today.
static bool IsItsDay(const GameInfo& info, const AcquisitionRow& row)
{
	const StageChapterRow* chapter = FindChapter(info, row);
	return chapter && chapter->DayBitFlag != 0 && IsTodayOnDayOFWeek(info, chapter->DayBitFlag);
}

std::vector<AcquisitionPlace> GetPlaces(const GameInfo& info, int group, eREWARDTYPE type, int index)
{
	auto rows = info.GameClientTable->FindAllAcquisition([group](const AcquisitionRow& row) { return row.GroupID == group; });
	// False sorts before true, so today's rows come first and Num orders the rest: rows 1, 2 and 3
	// with 3 on its day become 3, 1, 2.
	std::ranges::stable_sort(rows, {}, [&info](const AcquisitionRow* row) { return std::pair(!IsItsDay(info, *row), row->Num); });
	std::vector<AcquisitionPlace> places;
	for (const AcquisitionRow* row : rows)
		if (row->Value1 == eScreen::CampaignStageListPopup)
			std::ranges::move(PlacesInStory(info, *row, type, index), std::back_inserter(places));
		else
			places.push_back({ .row = row, .name = info.Texts.GetText(row->Desc), .chapter = FindChapter(info, *row) });
	// Stalls go in before the gates, or gates open for a time would no longer stand last.
	AddStalls(info, places, type, index);
	AddTimedGates(info, places, type, index);
	return places;
}
