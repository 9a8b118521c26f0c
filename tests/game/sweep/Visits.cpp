/*
 * Gathers the visits that the feature files list, adds a plain one for each linked screen class
 * that has none, and sorts them by name. GoogleTest asks for them when it registers the tests,
 * after static initialisation has filled the list.
 */
#include "Sweep.h"

#include "engine/core/Text.h"

#include <algorithm>

// Made on first use, so it exists whichever file's static Visits is initialised first.
static std::vector<ScreenVisit>& Listed()
{
	static std::vector<ScreenVisit> listed;
	return listed;
}

Visits::Visits(std::initializer_list<ScreenVisit> visits) { Listed().insert(Listed().end(), visits); }

// Gives "UIUnitPopup_Sets" with a state and "UIUnitPopup" without. It names tests and pictures, so
// it must be unique.
std::string NameOf(const ScreenVisit& visit) { return visit.type->Name() + (visit.state.empty() ? "" : "_" + visit.state); }

/// A base class that screens share has no template, and is seen through them.
static bool IsScreen(const ClassInfo& type, const std::vector<const ClassInfo*>& all)
{
	if (!type.IsA(ClassInfo::Of<FComponent>()))
		return false;
	// A class that others derive from counts just if it has a prefab of its own: UIUnitPopup would
	// need UnitPopup.prefab.
	const bool isBase = std::ranges::any_of(all, [&](const ClassInfo* other) { return other->Base() == &type; });
	return !isBase ||
		std::filesystem::exists(DRAVIX_SOURCE_DIR "/content/UI/Prefab/Popup/" + Replace(type.Name(), "UI", "") + ".prefab");
}

std::vector<ScreenVisit> AllVisits()
{
	std::vector<ScreenVisit> visits = Listed();
	const std::vector<const ClassInfo*> all = ClassInfo::All();
	// The screen's enumerator is the class name without its first two letters: UIUnitPopup becomes
	// UnitPopup.
	for (const ClassInfo* type : all)
		if (IsScreen(*type, all) && std::ranges::find(visits, type, &ScreenVisit::type) == visits.end())
			visits.push_back({ type, [type] { FManager::Instance().ShowUI(ParseEnum<eScreen>(type->Name().substr(2))); } });
	// The order of static initialisation across files is not fixed; sorting keeps the tests in one
	// order.
	std::ranges::sort(visits, {}, NameOf);
	return visits;
}
