#include "game/localserver/NewAccount.h"

#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/state/DepartmentData.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"

static void InitUser(GameInfo& info, Ledger& ledger)
{
	const GameConfig& config = info.GameConfig;
	const DateTime now = GetCurrentServerTime(info);
	UserData& user = info.UserData;
	user.NickName = config.InitAccountNickName;
	user.Level = 1;
	user.TicketRemainTime.fill(now);
	for (const GoodsRow& row : info.GameTable->Goodss)
	{
		if (row.ProductType == eREWARDTYPE::GOODS)
			ledger.SetGoods(static_cast<eGOODSTYPE>(row.ProductIndex), row.Init);
		else if (row.ProductType == eREWARDTYPE::TICKET)
			ledger.SetTicket(static_cast<eTICKETTYPE>(row.ProductIndex), row.Init);
	}
	user.MaxUnitSlot = config.InitSlotCount & 0xFFFF;
	user.MaxArtifactSlot = config.InitSlotCount >> 16 & 0xFFFF;
	user.LoginBonusGroupID = config.InitLoginBonusGroupID;
	user.LoginBonusRecentDate = now.AddDays(-1); // so that the first bonus is due
	user.UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0);
	user.UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, 0);
}

static void GiveStarterGifts(GameInfo& info, Ledger& ledger)
{
	for (const RandomRow* gift : info.GameTable->FindAllRandom(info.GameConfig.InitProvideGroupID))
		ledger.AddReward(*gift);
	for (const int unit : { 1, 2, 1, 3, 2, 1, 15, 18 })
		ledger.AddMailData(eMailType::StringNumber, 2, eREWARDTYPE::UNIT, unit, 1);
}

static void PostTestMails(Ledger& ledger)
{
	using enum eREWARDTYPE;
	constexpr int kGold = static_cast<int>(eGOODSTYPE::GOLD), kCash = static_cast<int>(eGOODSTYPE::CASH);
	ledger.AddMailData(eMailType::Default, 0, GOODS, kGold, 100000);
	ledger.AddMailData(eMailType::Login, 1, GOODS, kCash, 5);
	ledger.AddMailData(eMailType::Rank, 2, GOODS, kGold, 500000);
	ledger.AddMailData(eMailType::Notice, 3, GOODS, kCash, 200);
	ledger.AddMailData(eMailType::Event, 4, TICKET, static_cast<int>(eTICKETTYPE::AP), 50);
	ledger.AddMailData(eMailType::Init, 5, TICKET, static_cast<int>(eTICKETTYPE::ARENA_BATTLE), 25);
	for (const int set : { 1, 2 })
		for (const int part : { 664401100, 664402100, 664403100, 664404100, 664405100, 664406100 })
			ledger.AddMailData(eMailType::StringNumber, set, ARTIFACTCREATE, part + set, 1);
	for (const int choices : { 8, 9, 12 })
		ledger.AddMailData(eMailType::Event, 4, SELECT, choices, 1);
}

static void StockForTesting(GameInfo& info, Ledger& ledger)
{
	const GameConfig& config = info.GameConfig;
	const GameTable& tables = *info.GameTable;
	for (const GoodsRow& row : tables.Goodss)
		if (row.ProductType == eREWARDTYPE::GOODS)
			ledger.SetGoods(static_cast<eGOODSTYPE>(row.ProductIndex), row.Limit);
	for (int ticket = 0; ticket <= static_cast<int>(eTICKETTYPE::ARENA_TOWER); ticket++)
		ledger.SetTicket(static_cast<eTICKETTYPE>(ticket), 999);
	info.UserData.MaxUnitSlot = GetLastSelectCostIndex(info, config.UnitSlotSelectGroup);

	for (const int unit : config.TestUnitList)
		ledger.AddUnit(unit, config.TestLevel);
	for (const int mark : config.TestUserMarkList)
		ledger.AddBookData(eREWARDTYPE::USERMARK, mark);
	for (const BookRow& row : tables.Books)
		if (row.GroupID != eREWARDTYPE::USERMARK && row.GroupID != eREWARDTYPE::EMOTICON)
			ledger.AddBookData(row.GroupID, row.TableID);
	for (const ItemTbLRow& item : tables.ItemTbLs)
		if (!tables.FindPortalSummon([&item](const PortalSummonRow& portal) { return portal.PityItemID == item.ID; }))
			ledger.AddItem(item.ID, 9999);
	for (const PortalFragmentRow& row : tables.PortalFragments)
		ledger.AddUnitPieceData(row.ID, 200);
	for (const StageRow& stage : tables.Stages)
		if (stage.ID >= 0 && stage.Chapter >= 1 && !info.StageClearList.Look(stage.ID))
			info.StageClearList.Add(StageClearData(info, stage.ID, stage.StarType == eStarType::PURPLE_STAR ? 9 : 3));
	PostTestMails(ledger);
}

void Regist(GameInfo& info, Ledger& ledger)
{
	info.ClearAccount();
	info.ArtifactList.clear(); // those of the last account outlive it
	InitUser(info, ledger);
	info.ServerData.MainVersion = info.ServerData.SubVersion = 1;
	for (const SchoolDepartmentRow& row : info.GameTable->SchoolDepartments)
		info.DepartmentList.Add(DepartmentData(row));
	info.InitBookList();
	info.InitRelationList();
	info.InitUnitMaxLvList();

	if (info.GameConfig.TestMode)
		StockForTesting(info, ledger);
	else
		GiveStarterGifts(info, ledger);
	info.RewardList.clear(); // no popup is waiting for these
}
