#include "game/ui/autobattle/UIAutoBattleResultPopup.h"

#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/rules/Names.h"
#include "game/rules/RepeatRules.h"
#include "game/ui/autobattle/TeamBeforeRun.h"
#include "game/ui/autobattle/UIAutoBattleDetailPopup.h"
#include "game/ui/result/BattleOutcome.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIItemListSlot.h"

void UIAutoBattleResultPopup::OnAwake()
{
	kGrownFList->Connect([this] { return _grownUnits.size(); },
		[this](UICharListSlot& row, int index) {
			const UnitRef& unit = _grownUnits[static_cast<size_t>(index)];
			row.UpdateSlot_UnitData(index, unit);
			row.SetLevelGain(GameInfo::Instance().AutoBattleData.LevelsBefore.at(unit->UnitUID));
		});
	kRewardFList->Connect([this] { return _sortedList.size(); },
		[this](UIItemListSlot& row, int index) { row.UpdateSlot_RewardData(index, _sortedList[static_cast<size_t>(index)]); });
}

void UIAutoBattleResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	const AutoBattleData& run = info.AutoBattleData;
	_sortedList = SortBattleRewards(run.ClearRewardData).icons;
	_grownUnits.clear();
	for (const auto& [uid, level] : run.LevelsBefore)
		if (const UnitRef unit = info.GetUnitData(uid))
			_grownUnits.push_back(unit);
	std::ranges::stable_sort(
		_grownUnits, std::greater(), [&run](const UnitRef& unit) { return unit->Level - run.LevelsBefore.at(unit->UnitUID); });
}

void UIAutoBattleResultPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const AutoBattleData& run = info.AutoBattleData;
	const StageRow* stage = info.GameTable->FindStage(info.BattleOrder.SelectStageTableId);
	const eTICKETTYPE ticket = stage ? stage->CostTicket : eTICKETTYPE::AP;
	kCountLabel->SetText(Text("DailyQuest_ClearCnt", run.CurrentCount));
	kTicketLabel->SetText(Text("AUTO_BATTLE_ResultAP", GetTicketName(info, ticket)));
	kAPGoodsUnit->InitTicketUseUnit(static_cast<int>(ticket), run.TotalSpendTicket);
	const ItemTbLRow* item = ticket == eTICKETTYPE::AP ? FindAPItem(info) : nullptr;
	kAPItemRoot->SetActive(item && run.APItemCount > 0);
	if (item)
	{
		kAPItemListSlot->UpdateSlot(0, eREWARDTYPE::ITEM, item->ID, run.APItemCount);
		kAPItemListSlot->SetCounter(true, ToCount(run.APItemCount));
	}
	kUserEXPLabel->SetText(ToCount(run.TotalUserExp, true));
	kUnitEXPLabel->SetText(ToCount(run.TotalUnitExp, true));
	kGoldLabel->SetText(ToCount(run.TotalGold, true));
	kGrownObj->SetActive(!_grownUnits.empty());
	kGrownCountLabel->SetText(Text("Repeat_Grown", _grownUnits.size()));
	kRewardEmptyLabel->SetActive(_sortedList.empty());
	Refresh(*kGrownFList);
	Refresh(*kRewardFList);
}

void UIAutoBattleResultPopup::CloseUI()
{
	const GameInfo& info = GameInfo::Instance();
	if (Application::Instance().IsLoadingScene())
		return;
	BringTeamBack();
	if (!BattleManager::Find()) // the run was fought at once, from its setup screen
	{
		GameInfo::Notes().AutoBattleData.Reset();
		Manager().HideUI<UIAutoBattleDetailPopup>();
		return FComponent::CloseUI();
	}
	GameInfo::Notes().AutoBattleData.Reset();
	GameInfo::Notes().SetLobbyOpenUI(info.BattleOrder.BattleType, info.GameTable->FindStage(info.BattleOrder.SelectStageTableId));
	Application::Instance().LoadScene(eSceneType::Lobby);
}
