/*
 * Keeps lists of "new" marks in step with what the player has seen or used. While a list is open,
 * Look gathers the ids that come into view; TakeFrom then removes them from the marks and puts
 * kVisited behind the rest. HasNews only has to check whether anything stands after it.
 */
#include "game/ui/common/SeenMarks.h"

#include "game/rules/Decks.h"
#include "game/rules/Locks.h"
#include "game/screens/FList.h"
#include "game/state/GameInfo.h"

#include <algorithm>

/// Stands behind the marks that the player left at his last visit. No thing has this id.
static constexpr int64_t kVisited = 0;

// {5, 7, 0} holds no news, as both marks were there at the last visit; with 9 added behind, {5, 7,
// 0, 9} does.
bool HasNews(const std::vector<int64_t>& marks) { return !marks.empty() && marks.back() != kVisited; }

void ClearMarksOfUsedThings()
{
	const GameInfo& info = GameInfo::Instance();
	ScreenNotes& notes = GameInfo::Notes();
	const auto isUsed = [&info](const UnitData& unit) { return IsCheckTrainedUnit(unit) || IsInAnyDeck(info, unit.UnitUID); };
	std::erase_if(notes.NewUnitList, [&](int64_t uid) {
		const UnitData* unit = info.UnitList.Look(uid);
		return unit && isUsed(*unit);
	});
	std::erase_if(notes.NewBookUnitList, [&](int64_t id) {
		return std::ranges::any_of(info.UnitList, [&](const UnitRef& unit) { return unit->TableID == id && isUsed(*unit); });
	});
	std::erase_if(notes.NewBookWeaponList, [&](int64_t id) {
		// kVisited must be spared by name here, as it would match a unit whose EquipWeaponTID is
		// 0.
		return id != kVisited && std::ranges::count(info.UnitList.Items(), id, &UnitData::EquipWeaponTID) > 0;
	});
	std::erase_if(notes.NewCoreList, [&](int64_t uid) {
		const ArtifactData* core = info.ArtifactList.Look(uid);
		return core && (core->EquipUnitUID != 0 || core->Level > 0);
	});
}

/// The list also has rows above and below what its panel shows.
static bool IsInView(const FList& list, int index)
{
	const Object* row = list.FindRow(index);
	const Panel& panel = list.View().GetPanel();
	// Only the row's position counts, not its whole area.
	return row && panel.Shows(Vec2(panel.Owner().ToLocal(row->Position())));
}

void SeenMarks::Look(const FList& list, const std::vector<int64_t>& marks, const std::function<int64_t(int index)>& idOf)
{
	if (marks.empty() || !list.IsActive())
		return;
	_wasOpen = true;
	for (int index = 0; index < list.TotalItemCount(); index++)
		if (const int64_t id = idOf(index); std::ranges::count(marks, id) > 0 && !_seen.contains(id) && IsInView(list, index))
			_seen.insert(id);
}

void SeenMarks::TakeFrom(std::vector<int64_t>& marks, const std::function<bool(int64_t id)>& isThere)
{
	// With marks {5, 0, 7, 9}, 7 seen and 9 gone, an open list leaves {5}, which becomes {5, 0}
	// below. If the list was not open, the old 0 keeps its place.
	std::erase_if(marks, [&](int64_t id) { return id == kVisited ? _wasOpen : _seen.contains(id) || !isThere(id); });
	if (std::exchange(_wasOpen, false) && !marks.empty())
		marks.push_back(kVisited);
	// Happens when the list stayed closed and all the marks before kVisited have gone.
	if (marks == std::vector{ kVisited })
		marks.clear();
	_seen.clear();
}
