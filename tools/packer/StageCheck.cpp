/*
 * Checks whether each stage can be reached, begun and fought to its end. CheckStages sends all
 * stages through one StageCheck, which compares a stage with its enemies, its level template, its
 * deck limits, its chapter and the stages before and after it. The object lives for the whole run,
 * so a level that many stages share is counted only once. CountPlaces stands apart from that and
 * counts named elements in a template for other checks.
 */
#include "tools/packer/GameChecks.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <set>

#include <pugixml.hpp>

namespace
{

/// Which stage has to be cleared before which, and so on back to the first.
std::vector<int> WayTo(const GameTable& game, const StageRow& stage)
{
	// Begins with the stage itself and ends at the first ID that occurs twice, which is then in
	// the list twice. If 3 waits for 2 and 2 for 3, the way from 3 is {3, 2, 3}, and that from 4,
	// which waits for 3, is {4, 3, 2, 3}.
	std::vector<int> way{ stage.ID };
	const auto before = [&game](const StageRow& at) { return at.LimitStage > 0 ? game.FindStage(at.LimitStage) : nullptr; };
	for (const StageRow* at = before(stage); at; at = before(*at))
	{
		way.push_back(at->ID);
		// Without this stop, a circle would make the list grow forever.
		if (std::ranges::count(way, at->ID) > 1)
			break;
	}
	return way;
}

class StageCheck
{
public:
	StageCheck(const CheckedContent& content, Faults& faults)
		: _content(content), _game(content.sheets.Game()), _client(content.sheets.Client()), _faults(faults),
		  _templates(content.templates)
	{
		// Only types that have chapters at all are held to the chapter check, so stages of other
		// types are not reported for a missing one.
		for (const StageChapterRow& chapter : _client.StageChapters)
			_typesWithChapters.insert(chapter.Type);
	}

	void Check(const StageRow& stage)
	{
		CheckRounds(stage);
		CheckTeam(stage);
		CheckWay(stage);
		if (_typesWithChapters.contains(stage.Type) && !_client.FindStageChapter(stage.Type, stage.Chapter))
			Fault(stage,
				Format("Chapter: Nobody can reach this lesson, for StageChapter has no row with Type {0} and Chapter {1}. "
					   "Add one.",
					EnumName(stage.Type), stage.Chapter));
	}

private:
	void Fault(const StageRow& stage, std::string text) { _faults.Add(_content.sheets.PlaceOf(&stage), std::move(text)); }

	void CheckRounds(const StageRow& stage)
	{
		std::set<int> fought;
		for (const StageMonsterRow* foe : _game.FindAllStageMonster(stage.ID))
		{
			// IsBoss decides in which table MonsterID is looked up.
			const bool isThere =
				foe->IsBoss > 0 ? _game.FindBoss(foe->MonsterID) != nullptr : _game.FindUnit(foe->MonsterID) != nullptr;
			// An enemy that does not exist leaves its round unfilled, so that round is reported as
			// empty below.
			if (isThere)
				fought.insert(foe->Round);
			if (foe->Round < 1 || foe->Round > stage.Round)
				_faults.Warn(_content.sheets.PlaceOf(foe),
					Format("Round: Nobody meets this enemy, for stage {0} has rounds 1 to {1}.", stage.ID, stage.Round));
		}
		std::vector<std::string> empty;
		// With Round 3 and enemies in rounds 1 and 3, this gives "2".
		for (int round = 1; round <= stage.Round; ++round)
			if (!fought.contains(round))
				empty.push_back(std::to_string(round));
		if (!empty.empty())
			Fault(stage,
				Format("Round: There is no enemy in round {0}, which is won at once. Add rows with StageID {1} to StageMonster, "
					   "or lower Round.",
					Join(empty, " or "), stage.ID));
		if (const std::optional<int> rounds = RoundsOf(stage.LevelPB.Str()); rounds && *rounds < stage.Round)
			Fault(stage,
				Format("Round: The battle would stop, for the level {0} has places for {1} rounds, not for {2}. Take a larger "
					   "level, or lower Round.",
					stage.LevelPB.View(), *rounds, stage.Round));
	}

	/// Unknown for a level that is missing, or in a program without battles.
	std::optional<int> RoundsOf(const std::string& level)
	{
		// The entry is made before anything is known, so an unknown level is remembered as well
		// and its template is not read again.
		const auto [known, isNew] = _rounds.try_emplace(level);
		const std::string address = "BackGround/DravixLevel/" + level + ".prefab";
		if (!isNew || !ClassInfo::Find("StageLevel") || !_content.templates(address))
			return known->second;
		// The template walk is used for counting only: the callback returns an empty text for each
		// field, so it adds no complaint of its own.
		int layouts = 0, durations = 0;
		_templates.Check(address, [&](const ClassInfo& type, const Field& field, std::string_view) {
			layouts += type.Name() == "PosistionMgr" && std::string_view(field.name) == "WaveIndex";
			durations += std::string_view(field.name) == "PositionMgrDurList"; // once for each of its values
			return std::string();
		});
		// A round needs both a layout and a duration. With 5 layouts and 3 durations, min(5 - 1,
		// 3) gives 3 rounds.
		return known->second = std::min(layouts - 1, durations); // the first is where the allies come from
	}

	/// A limit of the deck says how many of a kind have to take part.
	void CheckTeam(const StageRow& stage)
	{
		const std::vector<std::string_view> types = Split(stage.LimitType, '/'), values = Split(stage.LimitValue, '/');
		// Types and values belong together by position, and what has no partner is ignored.
		for (size_t i = 0; i < std::min(types.size(), values.size()); ++i)
		{
			int type = 0, needed = 0;
			// Counts every type from Deck_Attr_Destruction upwards as a limit of the deck, so the
			// order of that enum matters here.
			const bool isOfDeck = TryParseInt(types[i], type) && type >= static_cast<int>(eStageLimitType::Deck_Attr_Destruction);
			if (isOfDeck && TryParseInt(values[i], needed) && needed > stage.MaxNum)
				Fault(stage,
					Format(
						"LimitValue: Nobody can begin, for {0} pupils of a kind are needed, and {1} may take part. Lower it, or "
						"raise MaxNum.",
						needed, stage.MaxNum));
		}
	}

	void CheckWay(const StageRow& stage)
	{
		const std::vector<int> way = WayTo(_game, stage);
		// Only a way that comes back to its own start is this stage's fault. In {4, 3, 2, 3} the
		// last is 3, not 4, so stage 4 is passed and the fault appears at 3 and at 2.
		if (way.size() > 1 && way.back() == stage.ID) // those behind it are locked by its fault, not by one of their own
		{
			std::vector<std::string> steps;
			for (const int step : way)
				steps.push_back(std::to_string(step));
			return Fault(stage,
				"LimitStage: This stage never opens, for it waits for itself: " + Join(steps, " waits for ") +
					". Let the first lesson wait for none.");
		}
		const StageRow* next = stage.NextStage > 0 ? _game.FindStage(stage.NextStage) : nullptr;
		const StageRow* needed = next && next->LimitStage > 0 ? _game.FindStage(next->LimitStage) : nullptr;
		// The way contains this stage, so a next stage that waits for this one or for any before
		// it is open in time. A next stage that waits for one of another type is not judged.
		if (needed && needed->Type == stage.Type && std::ranges::count(way, needed->ID) == 0)
			_faults.Warn(_content.sheets.PlaceOf(&stage),
				Format(
					"NextStage: After this stage the next one, {0}, is still locked: it waits for {1}.", next->ID, needed->ID));
	}

	const CheckedContent& _content;
	const GameTable& _game;
	const GameClientTable& _client;
	Faults& _faults;
	Templates _templates;
	std::set<eBattleType> _typesWithChapters;
	// An empty value means that the level was tried and its rounds cannot be told.
	std::map<std::string, std::optional<int>> _rounds; // of each level
};

} // namespace

std::optional<int> CountPlaces(const CheckedContent& content, const std::string& address, const char* name)
{
	// A missing template gives nothing rather than 0, so that callers can tell "unknown" from "no
	// places".
	const std::optional<std::string> text = content.templates(address);
	if (!text)
		return std::nullopt;
	pugi::xml_document document;
	document.load_buffer(text->data(), text->size());
	// Counts the elements at any depth whose name attribute matches. The name goes into the XPath
	// between single quotes, so it must not contain one.
	return static_cast<int>(document.select_nodes(("//*[@name='" + std::string(name) + "']").c_str()).size());
}

void CheckStages(const CheckedContent& content, Faults& faults)
{
	StageCheck check(content, faults);
	for (const StageRow& stage : content.sheets.Game().Stages)
		check.Check(stage);
}
