/*
 * Turns the raw results of a battle into what the result screens show. Rewards are merged and
 * split, rank-ups queue unlocked contents in the shared notes, the next stage is looked up and
 * checked, and a recording is summed up into statistics for each unit. The functions do not depend
 * on one another and may be called in any order.
 */
#include "game/ui/result/BattleOutcome.h"

#include "engine/core/Text.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageProgress.h"
#include "game/rules/UnLock.h"
#include "game/state/ReplayData.h"

BattleRewards SortBattleRewards(std::span<const RewardData> granted, std::span<const RandomRow* const> once)
{
	BattleRewards rewards;
	// Merging first lets the search below find the whole amount of a product in one icon.
	for (const RewardData& reward : GetMergeRewardList(granted))
	{
		if (reward.Type == eREWARDTYPE::GOODS && reward.Index == static_cast<int>(eGOODSTYPE::GOLD))
			rewards.gold += reward.Value;
		else if (reward.Type != eREWARDTYPE::TICKET || reward.Index != static_cast<int>(eTICKETTYPE::AP))
			rewards.icons.push_back(reward);
	}

	std::vector<RewardData> first;
	for (const RandomRow* row : once)
	{
		const auto icon = std::ranges::find_if(rewards.icons,
			[row](const RewardData& reward) { return reward.Type == row->ProductType && reward.Index == row->ProductIndex; });
		if (icon == rewards.icons.end())
			continue;
		first.push_back(*icon);
		// Splits a merged amount: 5 granted with 3 for the first victory gives an icon of 3 in
		// front and leaves 2 behind. The minimum keeps the front icon from showing more than was
		// granted.
		first.back().Value = std::min(icon->Value, row->ProductValue);
		icon->Value -= first.back().Value;
		if (icon->Value < 1)
			rewards.icons.erase(icon);
	}
	rewards.firstVictory = first.size();
	rewards.icons.insert(rewards.icons.begin(), first.begin(), first.end());
	return rewards;
}

void QueueRankUpNotices(const GameInfo& info, int beforeLv, int afterLv)
{
	for (const ContentOpenCondRow& content : info.GameClientTable->ContentOpenConds)
	{
		// Going from rank 9 to 11 takes contents of rank 10 and 11, not 9. The queue keeps
		// pointers to table rows, so the table has to outlive it.
		if (beforeLv < content.UserRank && content.UserRank <= afterLv && IsCheckContentOpen(info, content.Prefab, false))
			GameInfo::Notes().ContentsOpenList.push_back(&content);
	}
}

const StageRow* FindNextStage(const GameInfo& info, const StageRow& stage)
{
	const StageRow* next = info.GameTable->FindStage(stage.NextStage);
	if (!next || !IsCheckStageOpen(info, *next)) // a chapter's challenge also waits for the chapter
		return nullptr;
	// Only these two types need the check of chapter and episode below; for others an open next
	// stage is enough.
	if (stage.Type != eBattleType::QUEST_CAMPAIGN && stage.Type != eBattleType::QUEST_CHAL_CAM)
		return next;
	const StageChapterRow* chapter = info.GameClientTable->FindStageChapter(stage.Type, next->Chapter);
	return chapter && info.GameClientTable->FindStageEpisode(chapter->Episode) ? next : nullptr;
}

// Statistics --------------------------------------------------------------------------------------------------------------

static void Count(BattleResultStats& unit, const QuestUnitActionData& action)
{
	using enum eBattleActionType;
	if (action.BattleEndFlag == eBattleEndFlag::NextRound)
		return;
	const bool isSender = action.SenderID == unit.UnitUID;
	// Depends on the enum order: every kind of damage must lie between these two values.
	if (action.ActionType >= Damage && action.ActionType <= ReflectShieldDamage)
	{
		const int damage = std::max(0, TruncateToInt(action.Damage()));
		// A unit that hits itself counts the damage both as dealt and as taken.
		unit.Attack += isSender ? damage : 0;
		unit.Defence += action.ReceiverID == unit.UnitUID ? damage : 0;
	}
	else if (isSender && action.ActionType == Resurrection)
		unit.Recovery += action.Value1;
	else if (isSender && action.ActionType == Recovery && action.AfterHP() > 0)
		unit.Recovery += std::max(0, action.AfterHP() - action.BeforeHP());
}

// Adds to the amounts already in the entries, so these should start at zero. The team totals need
// a second pass because they are known only after the last unit.
void SumResultStats(std::span<BattleResultStats> team, const ReplayData& recording)
{
	int attack = 0, defence = 0, recovery = 0;
	for (BattleResultStats& unit : team)
	{
		for (const auto& step : recording.listBattleActionData)
			for (const ActionData& group : step->ActionList)
				for (const QuestUnitActionData& action : group.QuestUnitActionList)
					Count(unit, action);
		attack += unit.Attack;
		defence += unit.Defence;
		recovery += unit.Recovery;
	}
	for (BattleResultStats& unit : team)
	{
		unit.TotalAttack = attack;
		unit.TotalDefence = defence;
		unit.TotalRecovery = recovery;
	}
}
