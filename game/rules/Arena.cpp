#include "game/rules/Arena.h"

#include "game/state/GameInfo.h"

const ArenaPvPRow* GetCurrentArenaTierData(const GameInfo& info, int score)
{
	const auto& tiers = info.GameTable->ArenaPvPs;
	if (tiers.empty())
		return nullptr;
	size_t next = 0;
	while (next < tiers.size() && tiers[next].ReqScore <= score)
		next++;
	return &tiers[next == 0 ? 0 : next - 1];
}
