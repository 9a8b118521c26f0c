/// Fixture: a fresh offline account of the sample game, logged in.
#pragma once

#include "game/rules/Goods.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/DepartmentData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "tests/support/TempFolder.h"
#include "tests/support/model/NullPorts.h"
#include "tests/support/model/OfflineGame.h"

#include <gtest/gtest.h>

#include <sstream>

/// What a restart must bring back, a line for each record.
inline std::string DescribeAccount(const GameInfo& info)
{
	std::ostringstream out;
	// Puts a space before each field and ends the line: line("item", 12, 3) gives "item 12 3".
	const auto line = [&out](const char* name, const auto&... fields) { ((out << name), ..., (out << ' ' << fields)) << '\n'; };
	// The cast lets enums and small integers print as numbers. Each number is followed by a comma,
	// so 5 and 0 give "5,0," and an empty list gives nothing.
	const auto all = [](const auto& numbers) {
		std::string text;
		for (const auto number : numbers)
			text += std::to_string(static_cast<int64_t>(number)) + ",";
		return text;
	};
	const UserData& user = info.UserData;
	// The step is cast because a scoped enum cannot be written to a stream.
	line("user", user.NickName, user.Level, user.Exp, all(user.Goods), all(user.Ticket), user.MaxUnitSlot, user.SchoolUID,
		user.LoginBonusGroupID, user.LoginBonusGroupCnt, static_cast<int>(user.TutorialStep));
	line("arena", info.ArenaInfoData->Score, info.ArenaInfoData->WinCount, info.ArenaInfoData->LoseCount);
	line("school", info.SchoolData->SchoolName, info.SchoolData->MemberList.size(), info.SchoolData->SchoolExp,
		info.SchoolData->RaidNowTotalDmg);
	line("new", all(info.NewUnitList));
	// This list and those below are written in the order they are held, so a restart that brings
	// back the same records in another order also counts as a difference.
	for (const auto& unit : info.UnitList)
	{
		line("unit", unit->UnitUID, unit->TableID, unit->Level, unit->Exp, unit->Grade, unit->Evolution, unit->IsLock,
			unit->EquipWeaponTID, all(unit->EquipArtifacts), all(unit->ActiveArtifactSetList));
		// The space in the name indents the skills below their unit.
		for (const UnitSkillData& skill : unit->SKillList)
			line(" skill", skill.TableID, skill.Level);
	}
	for (const auto& core : info.ArtifactList)
	{
		line(
			"artifact", core->ArtifactUID, core->TableID, core->Level, core->EquipUnitUID, core->IsLock, core->MainOpt->OptValue);
		for (const ArtifactOptData& option : core->SubOptList)
			line(" option", static_cast<int>(option.OptType), option.OptValue);
	}
	for (const auto& item : info.ItemList)
		line("item", item->TableID, item->Count);
	for (const auto& mail : info.MailList)
		line("mail", mail->MailUID, mail->ProductIndex, mail->ProductValue);
	for (const auto& deck : info.DeckDataList)
		line("deck", deck->DeckID, all(deck->UnitUIDList));
	for (const auto& department : info.DepartmentList)
		line("department", department->Key(), department->Level, department->Exp);
	// The end time goes in as ticks, so no formatting can hide a small difference.
	for (const auto& slot : info.DepartmentSlotList)
		line("work", slot->TableID, slot->DepartmentPlayID, slot->IsLongest, all(slot->UIDList), slot->EndTime.Ticks());
	for (const auto& stage : info.StageClearList)
		line("stage", stage->TableID, stage->StarCnt);
	for (const auto& chain : info.AchieveStepList)
		line("mission", chain->GroupID, chain->Step, chain->Value);
	for (const auto& pass : info.PassList)
		line("pass", pass->TableID, pass->Exp, pass->NormalRewardStep, pass->PremiumRewardStep, pass->IsPremiumOpen);
	for (const auto& bought : info.StoreList)
		line("bought", bought->TableID, bought->TypeVal);
	// For the book only the two counts are compared, not which entries it holds.
	line("book", info.GetBookCount(eREWARDTYPE::UNIT), info.GetBookCount(eREWARDTYPE::UNITWEAPON));
	return out.str();
}

// The folder, clock and random numbers belong to the fixture and not to the run, so after a
// restart the new run finds the old files, the same time and the random sequence where it stood.
struct OfflineTest : testing::Test
{
	static constexpr double kDay = 86400;

	TempFolder folder;
	NullPorts ports;
	ManualClock clock{ DateTime(2027, 3, 1, 9) }; // a Monday
	Random random{ 7 };
	// Declared last and so destroyed first, while the clock, the random numbers and the folder
	// that it uses still exist.
	std::unique_ptr<OfflineGame> game;

	OfflineTest() { Restart(); }

	/// As after a crash: the new run opens the file before the old one could save anything on its way out.
	void Restart()
	{
		// The old run is destroyed by this assignment. References taken earlier from Info(),
		// Tables(), Server() or Stock() dangle afterwards and must be fetched again.
		game = std::make_unique<OfflineGame>(folder.Path(), clock, random);
		// A login that returns anything but 0 marks the test as failed but lets it run on.
		EXPECT_EQ(game->server.Proc_Login(), 0);
	}
	void ExpectSurvivesCrash()
	{
		// Taken as text because the restart destroys the account it describes. Any described value
		// that was not yet saved then shows up as a differing line.
		const std::string before = DescribeAccount(Info());
		Restart();
		EXPECT_EQ(DescribeAccount(Info()), before);
	}

	GameInfo& Info() { return game->info; }
	const GameTable& Tables() { return *game->info.GameTable; }
	NetLocalSvr& Server() { return game->server; }
	Ledger& Stock() { return game->server.GetLedger(); }
	// The id must be in the table, as the row is dereferenced without a check.
	const StoreRow& Product(int id) { return *Tables().FindStore(id); }
	int64_t Goods(eGOODSTYPE kind) { return GetHaveCount(Info(), eREWARDTYPE::GOODS, static_cast<int>(kind)); }
	int64_t Tickets(eTICKETTYPE kind) { return GetHaveCount(Info(), eREWARDTYPE::TICKET, static_cast<int>(kind)); }
	int64_t Items(int id) { return GetHaveCount(Info(), eREWARDTYPE::ITEM, id); }
	/// Of the first units owned.
	DeckData Deck(int deckId, size_t size = DeckData::kPlaces)
	{
		// Only builds the value and does not put it into the account. With two units owned,
		// Deck(1) fills the first two places and leaves the others at their default.
		DeckData deck{ .DeckID = deckId };
		for (size_t i = 0; i < std::min(size, Info().UnitList.size()); i++)
			deck.UnitUIDList[i] = Info().UnitList[i]->UnitUID;
		return deck;
	}
};
