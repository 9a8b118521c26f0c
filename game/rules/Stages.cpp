/*
 * Works out what a stage costs and which entry limits it sets, and sends a skill preview to the
 * stage scene by way of the shared Notes.
 */
#include "game/rules/Stages.h"

#include "engine/core/Math.h"
#include "game/base/Application.h"
#include "game/rules/AccountOptions.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"
#include "game/state/ServerTime.h"

int GetStageCost(const GameInfo& info, const StageRow& stage)
{
	if (stage.CostTicket != eTICKETTYPE::AP)
		return stage.CostValue;
	static constexpr auto kOption = eAccountOptionType::AODn_Stage_APCost;
	// The account's option scales the price, then the stage bonus takes its share off the scaled
	// price, and only the end result is rounded up. 10 at an option value of 0.9 and a bonus of
	// 0.5 is 4.5, so it costs 5.
	float cost = GetAccountOptionValue(info, kOption, static_cast<int>(stage.Type)) * static_cast<float>(stage.CostValue);
	cost *= 1 - GetStageBonusAccountOptionValue(info, kOption, stage, GetCurrentServerTime(info));
	return CeilToInt(cost);
}

/// Empty places between the slashes count for nothing.
static std::vector<int> NumbersOf(std::string_view cell)
{
	std::vector<int> numbers;
	ForEachPiece(cell, '/', [&numbers](std::string_view piece) {
		if (!piece.empty())
			TryParseInt(piece, numbers.emplace_back());
	});
	return numbers;
}

StageLimits GetStageLimitCheckDic(const StageRow& stage)
{
	StageLimits limits;
	const std::vector<int> types = NumbersOf(stage.LimitType), values = NumbersOf(stage.LimitValue);
	// Types and values pair by place, and the surplus of the longer list is dropped: "1/2/1" with
	// "5/3/9" gives 5 for type 1 and 3 for type 2.
	for (size_t i = 0; i < std::min(types.size(), values.size()); i++)
		if (std::ranges::count(limits, types[i], &StageLimits::value_type::first) == 0)
			limits.emplace_back(types[i], values[i]);
	return limits;
}

void GoToSkillPreview(const GameInfo& info, std::span<const int> unitTableIds)
{
	const StageRow* stage = info.GameTable->FindStage([](const StageRow& row) { return row.Type == eBattleType::QUEST_PREVIEW; });
	if (!stage)
		return;
	GameInfo::Notes().BattleOrder = { .BattleType = stage->Type, .SelectStageTableId = stage->ID, .SelectMultipleIndex = 0 };
	GameInfo::Notes().SkillPreviewTIDList.assign(unitTableIds.begin(), unitTableIds.end());
	Application::Instance().LoadScene(eSceneType::Stage);
}
