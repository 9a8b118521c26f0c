/*
 * Walks through the levels gained, without the one the account started from, and collects energy
 * and gifts from their rows. Levels without a row are skipped.
 */
#include "game/rules/RankUp.h"

#include "game/rules/Levels.h"
#include "game/state/GameInfo.h"

RankUpGifts GetRankUpGifts(const GameInfo& info, int before, int after)
{
	const auto rowOf = [&info](int level) { return GetLevelUpTblParam(info, info.GameConfig.AccountLevelUpGroup, level); };
	const LevelUpTbLRow* now = rowOf(info.UserData.Level);
	// If the current row says 100 and the player's maximum is 130, each level gained brings 30
	// more than its own row says.
	const int64_t bonus = now ? GetMaxTicket(info, eTICKETTYPE::AP) - now->Value1 : 0; // on the maximum of any level
	RankUpGifts gifts;
	for (int level = before + 1; level <= after; level++)
		if (const LevelUpTbLRow* gained = rowOf(level))
		{
			gifts.energy += gained->Value1 + bonus;
			std::ranges::copy(info.GameTable->FindAllRandom(gained->Value3), std::back_inserter(gifts.rewards));
		}
	return gifts;
}
