#include "game/rules/RankUp.h"

#include "game/rules/Levels.h"
#include "game/state/GameInfo.h"

RankUpGifts GetRankUpGifts(const GameInfo& info, int before, int after)
{
	RankUpGifts gifts{ .energy = (after - before) * GetMaxTicket(info, eTICKETTYPE::AP) };
	for (int level = before + 1; level <= after; level++)
		if (const LevelUpTbLRow* gained = GetLevelUpTblParam(info, info.GameConfig.AccountLevelUpGroup, level))
			std::ranges::copy(info.GameTable->FindAllRandom(gained->Value3), std::back_inserter(gifts.rewards));
	return gifts;
}
