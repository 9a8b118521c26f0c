/// A game without content: each test adds the rows and the possessions that it is about.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/state/GameInfo.h"
#include "game/state/ItemData.h"
#include "game/tables/StringTable.h"
#include "tests/support/Errors.h"
#include "tests/support/model/NullPorts.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <utility>
#include <vector>

/// Writes down what the rules show, and says yes to every question.
struct ShownPorts : NullScreens
{
	std::vector<std::string> shown;
	eScreen top = eScreen::None;

	/// What was shown since the last look.
	std::vector<std::string> Take() { return std::exchange(shown, {}); }

	void ShowToast(const std::string& text) override { shown.push_back(text); }
	void AskConfirm(const std::string& title, const std::string& text, Callback yes, Callback) override
	{
		shown.push_back(title + ": " + text);
		yes();
	}
	void OfferTokens(int64_t lack) override { shown.push_back("Tokens: " + std::to_string(lack)); }
	void OfferSlots(eSlotType slots) override { shown.push_back("Slots: " + EnumText(slots)); }
	eScreen TopScreen() const override { return top; }
};

struct TestTexts : FLocalizeString
{
	using List = std::initializer_list<std::pair<const char*, const char*>>;

	StringTable table;

	/// Without any text, a missing one would pass in silence.
	TestTexts() { Add({ { "Confirm", "Confirm" } }); }

	void Add(List texts, eLANGUAGE language = eLANGUAGE::ENG)
	{
		for (const auto& [key, text] : texts)
			table.Strings.Add({ key, text, text, text, text, text, text });
		InitLocalize(language, &table);
	}
};

struct TestGame : testing::Test
{
	TestApplication app;
	NullConnection connection;
	ManualClock clock{ DateTime(2025, 5, 30, 12) }; // a Friday
	Random random{ 7 };
	FSaveData settings;
	TestTexts texts;
	ShownPorts ports;
	GameInfo info{ { clock, random, settings, texts } };
	std::shared_ptr<GameTable> tables = std::make_shared<GameTable>();
	std::shared_ptr<GameClientTable> clientTables = std::make_shared<GameClientTable>();

	TestGame()
	{
		info.GameTable = tables;
		info.GameClientTable = clientTables;
	}

	using Shown = std::vector<std::string>;

	void AddItem(int id, int count)
	{
		ItemData& item = info.ItemList.Add();
		item.TableID = id;
		item.Count = count;
	}
	UnitData& AddUnit(int grade = 1, int level = 1)
	{
		UnitData& unit = info.UnitList.Add();
		unit.UnitUID = static_cast<int64_t>(info.UnitList.size());
		unit.Grade = grade;
		unit.Level = level;
		return unit;
	}
};
