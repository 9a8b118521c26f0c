/*
 * Shows what the run has added up in `AutoBattleData` and clears it on closing. InitComponent
 * sorts the rewards once into `_sortedList`, from which the reward list draws its rows, and
 * Renewal fills in the totals. CloseUI resets the run and loads the lobby, so the totals must have
 * been read before.
 */
#include "game/ui/autobattle/UIAutoBattleResultPopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/rules/Names.h"
#include "game/rules/RepeatRules.h"
#include "game/ui/result/BattleOutcome.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

void UIAutoBattleResultPopup::OnAwake()
{
	// Reads the shared list directly instead of a copy, so the rows are valid only until CloseUI
	// resets the run.
	kMaxLevelUnitFList->Connect([] { return GameInfo::Instance().AutoBattleData.MaxLVUnitList.size(); },
		[](UICharListSlot& row, int index) {
			row.UpdateSlot_UnitData(index, GameInfo::Instance().AutoBattleData.MaxLVUnitList[static_cast<size_t>(index)]);
		});
	kRewardFList->Connect([this] { return _sortedList.size(); },
		[this](UIItemListSlot& row, int index) { row.UpdateSlot_RewardData(index, _sortedList[static_cast<size_t>(index)]); });
}

void UIAutoBattleResultPopup::InitComponent()
{
	_sortedList = SortBattleRewards(GameInfo::Instance().AutoBattleData.ClearRewardData).icons;
}

void UIAutoBattleResultPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const AutoBattleData& run = info.AutoBattleData;
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	// AP stands in if the stage is not found, so the labels below still have a ticket to name.
	const eTICKETTYPE ticket = stage ? stage->CostTicket : eTICKETTYPE::AP;
	kCountLabel->SetText(Text("DailyQuest_ClearCnt", run.CurrentCount));
	kTicketLabel->SetText(Text("AUTO_BATTLE_ResultAP", GetTicketName(info, ticket)));
	kAPGoodsUnit->InitTicketUseUnit(static_cast<int>(ticket), run.TotalSpendTicket);
	// The item block depends on the ticket type, not on use: an AP run that used none still shows
	// the item with a count of 0.
	const ItemTbLRow* item = ticket == eTICKETTYPE::AP ? FindAPItem(info) : nullptr;
	kAPItemRoot->SetActive(item != nullptr);
	if (item)
	{
		kAPItemListSlot->UpdateSlot(0, eREWARDTYPE::ITEM, item->ID, run.APItemCount);
		kAPItemListSlot->SetCounter(true, ToCount(run.APItemCount));
	}
	kUserEXPLabel->SetText(ToCount(run.TotalUserExp, true));
	kUnitEXPLabel->SetText(ToCount(run.TotalUnitExp, true));
	kGoldLabel->SetText(ToCount(run.TotalGold, true));
	kMaxLevelUnitCount->SetText(Text("AUTO_BATTLE_ResultMaxLvCnt", run.MaxLVUnitList.size()));
	kRewardEmptyLabel->SetActive(_sortedList.empty());
	Refresh(*kMaxLevelUnitFList);
	Refresh(*kRewardFList);
}

void UIAutoBattleResultPopup::CloseUI()
{
	const GameInfo& info = GameInfo::Instance();
	// A second close during loading is ignored, or it would reset and load again.
	if (Application::Instance().IsLoadingScene())
		return;
	GameInfo::Notes().AutoBattleData.Reset();
	// Set before the scene loads, so the lobby finds it. It relies on `BattleOrder`, which is
	// separate from the run data just reset.
	GameInfo::Notes().SetLobbyOpenUI(info.BattleOrder.BattleType, info.GameTable->FindStage(info.BattleOrder.SelectStageTableId));
	Application::Instance().LoadScene(eSceneType::Lobby);
}
