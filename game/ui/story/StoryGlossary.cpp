// The glossary: words of the stories that a touch explains.
#include "game/ui/story/ScenarioMgr.h"

#include "engine/asset/Bundle.h"
#include "game/services/ContentPorts.h"
#include "game/story/Commands.h"
#include "game/tables/Scenario_TremTable.h"

static constexpr const char* kGlossaryFile = "scenario_trem.asset";

// English is the fallback: _MAX_ and a value outside the list end up with the English columns as
// well.
static TermParam TermIn(const TremRow& row, eLANGUAGE language)
{
	switch (language)
	{
	case eLANGUAGE::KOR:
		return { row.Group, row.Title_KOR.Str(), row.Desc_KOR.Str() };
	case eLANGUAGE::JPN:
		return { row.Group, row.Title_JPN.Str(), row.Desc_JPN.Str() };
	case eLANGUAGE::CHS:
		return { row.Group, row.Title_CHS.Str(), row.Desc_CHS.Str() };
	case eLANGUAGE::CHT:
		return { row.Group, row.Title_CHT.Str(), row.Desc_CHT.Str() };
	case eLANGUAGE::ESP:
		return { row.Group, row.Title_ESP.Str(), row.Desc_ESP.Str() };
	case eLANGUAGE::ENG:
	case eLANGUAGE::_MAX_:
		break;
	}
	return { row.Group, row.Title_ENG.Str(), row.Desc_ENG.Str() };
}

TaskOf<bool> ScenarioMgr::LoadTable(eLANGUAGE language)
{
	// The table holds the languages together, so a change of language rebuilds the list without
	// opening the bundle again. After a failure it stays null, and the next call tries anew.
	if (!_tremTable)
	{
		const auto bundle = co_await ResourceMgr::Instance().OpenBundle("system");
		if (!bundle || !bundle->Has(kGlossaryFile))
			co_return false;
		_tremTable = MakeTable<Scenario_TremTable>(bundle->Read(kGlossaryFile), kGlossaryFile);
	}
	// The exchange stores the new language whatever the comparison says. The list is kept if it is
	// filled and was built for this same language.
	if (std::exchange(_language, language) == language && !_scenarioTrems.empty())
		co_return true;
	_scenarioTrems.clear();
	for (const TremRow& row : _tremTable->Trems)
		_scenarioTrems.push_back(TermIn(row, language));
	co_return true;
}

const TermParam* ScenarioMgr::GetScenarioTremParam(int groupID) const
{
	// The first term of a group wins. The pointer leads into _scenarioTrems, so it is good until
	// LoadTable rebuilds that list; null means an unknown group.
	const auto found = std::ranges::find(_scenarioTrems, groupID, &TermParam::Group);
	return found != _scenarioTrems.end() ? &*found : nullptr;
}
