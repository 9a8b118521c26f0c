/*
 * Shows the price of a tower replay, checks the gold on confirmation and requests the recording.
 * WatchTowerReplay also works without the popup; its answer sets up the battle order and loads the
 * stage.
 */
#include "game/ui/result/UIBattleViewConfirmPopup.h"

#include "game/base/Application.h"
#include "game/requests/TowerRequests.h"
#include "game/rules/Goods.h"
#include "game/state/ReplayData.h"
#include "game/state/TowerData.h"

void UIBattleViewConfirmPopup::SetData(const TowerRankingData& entry, int floorGroup)
{
	_entry = entry;
	_floorGroup = floorGroup;
}

void UIBattleViewConfirmPopup::Renewal()
{
	kPriceUnit->UpdateSlot(
		eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), GameInfo::Instance().GameConfig.TowerReplayCost);
}

static void OnAck_GetTowerReplayInfo(const Reply& reply)
{
	const GameInfo& info = GameInfo::Instance();
	// Without a recording the battle order stays untouched and no scene is loaded.
	if (!reply || !info.TowerReplayData)
		return;
	BattleOrder& order = GameInfo::Notes().BattleOrder;
	// Replaces the whole order, so fields not named here fall back to their defaults; the old
	// index is read before the assignment overwrites it.
	order = {
		.BattleType = eBattleType::QUEST_ARENA_TOWER,
		.SelectMultipleIndex = order.SelectMultipleIndex, // for the next lesson
		.IsReplay = true,
	};
	Application::Instance().LoadScene(eSceneType::Stage);
}

void WatchTowerReplay(Referable& asker, const TowerRankingData& entry, int floorGroup)
{
	GameInfo::Notes().TowerReplayData = nullptr; // an answer that brings none must not start the last one
	Send_ReqGetTowerReplayInfo(entry, floorGroup).Then(asker, OnAck_GetTowerReplayInfo);
}

void UIBattleViewConfirmPopup::OnClick_Yes()
{
	const GameInfo& info = GameInfo::Instance();
	// If the gold does not suffice, the popup stays open and nothing is requested.
	if (!IsCheckGoods(info, eGOODSTYPE::GOLD, info.GameConfig.TowerReplayCost, true))
		return;
	CloseUI();
	WatchTowerReplay(*this, _entry, _floorGroup);
}
