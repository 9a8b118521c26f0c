/*
 * Builds the account a test starts with. The chained methods only record changes; Create logs in
 * to the local server, applies them in the order they were added and saves the result. A later
 * change therefore sees, and may overwrite, what an earlier one did.
 */
#include "tests/support/game/Account.h"

#include "game/app/Shortcut.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/state/GameInfo.h"
#include "game/state/ProgressData.h"

static Ledger& Books() { return NetLocalSvr::Instance().GetLedger(); }

Account Account::Seasoned()
{
	return Account()
		.Level(24)
		.Goods(eGOODSTYPE::GOLD, 1'284'000)
		.Goods(eGOODSTYPE::CASH, 3'250)
		.Tickets(eTICKETTYPE::AP, 58)
		.ClearedChapters(2)
		.With(GiveSomeOfAll);
}

Account& Account::With(std::function<void(GameInfo&)> change)
{
	_changes.push_back(std::move(change));
	return *this;
}

Account& Account::Level(int level)
{
	return With([=](GameInfo& info) { SetLevel(info, level); });
}

Account& Account::Goods(eGOODSTYPE kind, int64_t amount)
{
	return With([=](GameInfo& info) { info.UserData.Goods.at(static_cast<size_t>(kind)) = amount; });
}

Account& Account::Tickets(eTICKETTYPE kind, int64_t amount)
{
	return With([=](GameInfo& info) { info.UserData.Ticket.at(static_cast<size_t>(kind)) = amount; });
}

Account& Account::Unit(int tableId, int level)
{
	return With([=](GameInfo&) {
		// A negative answer means the unit was not added. Throwing stops the test here, rather
		// than later for want of the unit.
		if (Books().AddUnit(tableId, level) < 0)
			throw std::runtime_error("There is no unit " + std::to_string(tableId) + ".");
	});
}

Account& Account::Item(int tableId, int count)
{
	return With([=](GameInfo&) {
		if (Books().AddItem(tableId, count) < 0)
			throw std::runtime_error("There is no item " + std::to_string(tableId) + ".");
	});
}

Account& Account::ClearedChapters(int last)
{
	return With([=](GameInfo& info) {
		for (const StageRow& stage : info.GameTable->Stages)
			if (stage.Type == eBattleType::QUEST_CAMPAIGN && stage.Chapter >= 1 && stage.Chapter <= last &&
				!info.StageClearList.Look(stage.ID))
				info.StageClearList.Add(StageClearData(info, stage.ID, 3));
	});
}

void Account::Create(GameInfo& info) const
{
	LogIn();
	info.UserData.TutorialStep = eTutorialStep::FirstTutorial_End;
	// Done before the recorded changes, so units and grades that these bring are left alone.
	for (UnitData& unit : info.UnitList.Mutable()) // the first one begins a grade higher
		unit.Grade = static_cast<int>(unit.Rarity);
	for (const auto& change : _changes)
		change(info);
	NetLocalSvr::Instance().Proc_ReqSetTutorialVal(info.UserData.TutorialStep); // which saves all the rest, too
}

void Account::LogIn()
{
	if (NetLocalSvr::Instance().Proc_Login() != LocalResult::kSuccess)
		throw std::runtime_error("The offline server has refused the login.");
}
