/*
 * Shows the gains of a skipped battle at once, in their final state and without a count.
 * InitComponent sorts and empties the reward list, fills the account, unit and reward rows and
 * arranges them last, when their number is known. SetData prepares what happens on closing: the
 * rank-up popup if a level was gained, then the caller's callback.
 */
#include "game/ui/result/UIBattleSkipResultPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Levels.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"
#include "game/ui/result/BattleOutcome.h"

void UIBattleSkipResultPopup::SetData(std::function<void()> closed)
{
	// The gain is copied now, so a later result in GameInfo can't change what the closing popup
	// shows. The callback follows right after the rank-up popup is requested and doesn't wait for
	// it to close.
	SetCallBack([gain = GameInfo::Instance().BattleResultData.UserExpData, closed = std::move(closed)] {
		if (gain.BeforeLv < gain.AfterLv)
			FManager::Instance().ShowUI<UIUserRankUpPopup>(
				[gain](UIUserRankUpPopup& popup) { popup.SetData(gain.BeforeLv, gain.AfterLv); });
		Notify(closed);
	});
}

void UIBattleSkipResultPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	BattleRewards rewards = SortBattleRewards(info.RewardList);
	GameInfo::Notes().RewardList.clear();
	// There is no separate gold label here, so the gold joins the icons as the last one.
	if (rewards.gold > 0)
		rewards.icons.emplace_back(eREWARDTYPE::GOODS, static_cast<int>(eGOODSTYPE::GOLD), static_cast<int>(rewards.gold));

	const BattleResultData& result = info.BattleResultData;
	SetUserExp(result.UserExpData);
	QueueRankUpNotices(info, result.UserExpData.BeforeLv, result.UserExpData.AfterLv);
	GrowRows(kUnitExpUnitSlot, result.UnitExpDataList.size(),
		[&](UIBattleResultUnitSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i), result.UnitExpDataList[i], true); });
	kUnitExpGrid->Reposition();
	GrowRows(kRewardList, rewards.icons.size(), [&](UIItemListSlot& row, size_t i) {
		row.UpdateSlot_RewardData(static_cast<int>(i), rewards.icons[i]);
		row.SetButtonEnable(false);
	});
	ArrangeRows();
}

void UIBattleSkipResultPopup::SetUserExp(const ExpData& gain)
{
	const GameInfo& info = GameInfo::Instance();
	const UserData& user = info.UserData;
	kUserEXPRoot->SetActive(gain.AfterExp > gain.BeforeExp);
	kUserRankLabel->SetText(Text("RankNow", gain.AfterLv));
	kUserRankUpObj->SetActive(gain.BeforeLv < gain.AfterLv);
	kUserGetExpLabel->SetText(ToCount(gain.AfterExp - gain.BeforeExp, true));
	// The gauge is drawn from the account's present level and experience, while the labels above
	// come from the gain.
	kUserExpGaugeUnit->InitGaugeUnit(
		user.Level >= info.GameConfig.AccountMaxLevel ? 1 : GetAccountLevelExpGauge(info, user.Level, user.Exp));
}
