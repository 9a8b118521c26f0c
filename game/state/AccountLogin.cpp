// The whole account, as the server sends it after the login.
#include "game/base/FSaveData.h"
#include "game/ports/StorePort.h"
#include "game/protocol/AccountRecords.h"
#include "game/rules/Portal.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/GameInfo.h"

void GameInfo::SetPktMsgDetailUser(const PktMsgDetailUser& account)
{
	LoadNewMarks();
	RefreshBookReleaseTimeNum();
	InitBookList();
	InitRelationList();
	InitUnitMaxLvList();
	SetDepartmentData(account.dtmt_, false);
	HaveUnitMaxSlot = GetLastSelectCostIndex(*this, GameConfig.UnitSlotSelectGroup);
	HaveArtifactMaxSlot = GetLastSelectCostIndex(*this, GameConfig.ArtifactSlotSelectGroup);

	SetPktProdPack(account.pack_, false, false);
	StorePort::Instance().TakePendingOrders(account.pack_);
	RefreshRelations();
	SetPktMsgStageClear(account.stage_.clear_, false);
	SetPktMsgUnitDeck(account.stage_.deck_, false);

	UserData.SetPktData(*this, account.user_);
	UserData.SetPktPlatformInfo(account.platformInfo_);
	UserData.SetPktMsgSuddenPackage(account.sudden_);
	ArenaInfoData->SetPktData(account.arena_.arenaRec_);
	SetAccountModData(account.user_.specialMod_, false);
	SetPktGuerrillaLogin(account.user_.gllaLoginInfo_, true);
	SetPktMsgEventRwd(account.eventRwd_, false);
	SetPktMsgTickets(account.tickets_);
	SetPktMsgGoodsAll(account.goodsAll_);
	// With this the device finds its account again at the next start, also after a crash.
	Settings.SetValue(eSAVETYPE::User_AccountUUID, std::to_string(account.user_.uuid_));
	Settings.Save();
}

// The book holds all that exists; the server only tells what of it was owned --------------------------------------------

void GameInfo::InitBookList()
{
	BookDataList.clear();
	for (const BookRow& row : GameTable->Books)
		BookDataList.Add(BookData(row));
}

void GameInfo::InitRelationList()
{
	RelationList.clear();
	for (const UnitRelationRow& row : GameTable->UnitRelations)
		RelationList.Add(RelationData(*this, row.ID, false));
}

void GameInfo::InitUnitMaxLvList()
{
	UnitMaxLvList.clear();
	for (const UnitMaxLvRewardRow& row : GameTable->UnitMaxLvRewards)
		UnitMaxLvList.Add(UnitMaxLvData(*this, row.Idx, false));
}

void GameInfo::RefreshRelations()
{
	for (RelationData& relation : RelationList.Mutable())
		relation.Refresh(*this);
}
