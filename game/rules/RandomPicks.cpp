/*
 * Draws by weight, from a range or among camera moves, with the random source that the caller or
 * GameInfo provides. PickWeighted only rolls and leaves it to PickAt to find the position, so a
 * known roll gives a known result.
 */
#include "game/rules/RandomPicks.h"

#include "engine/core/Random.h"
#include "game/state/Cells.h"
#include "game/state/GameInfo.h"

#include <numeric>

int PickWeighted(Random& random, std::span<const int> weights)
{
	return PickAt(weights, random.Range(0, std::accumulate(weights.begin(), weights.end(), 0)));
}

int PickAt(std::span<const int> weights, int roll)
{
	// Weights 2, 0 and 3 with a roll of 2 leave 0, 0 and -3, so the position is 3. A weight of 0
	// cannot take the roll below 0.
	for (size_t i = 0; i < weights.size(); i++)
		if ((roll -= weights[i]) < 0)
			return static_cast<int>(i) + 1;
	return 0;
}

int PickInRange(Random& random, std::string_view cell)
{
	const std::vector<int> range = NumbersIn(cell);
	// A cell with one number gives that number, as it is both first and last.
	return range.empty() ? 0 : random.IntInclusive(range.front(), range.back());
}

const RandomRow* GetRandomDrop(Random& random, std::span<const RandomRow* const> rows)
{
	int sum = 0;
	for (const RandomRow* row : rows)
		sum += row->Prob;
	int roll = random.Range(0, sum);
	for (const RandomRow* row : rows)
		if ((roll -= row->Prob) < 0)
			return row;
	return rows.empty() ? nullptr : rows.front();
}

float GetCameraRndData(const GameInfo& info, eSkillCameraType camera, int unitTableId, Vec3& start, Vec3& end, float defaultTime)
{
	const auto movesOf = [&](int tableId) {
		return info.GameClientTable->FindAllCameraRnd(
			[=](const CameraRndRow& row) { return row.Type == camera && row.TableID == tableId; });
	};
	auto moves = movesOf(unitTableId);
	// Rows with TableID 0 serve units that have no move of their own for this camera type.
	if (moves.empty())
		moves = movesOf(0);
	if (moves.empty())
		return defaultTime;
	const CameraRndRow& move = *moves[static_cast<size_t>(info.Random.IntInclusive(0, static_cast<int>(moves.size()) - 1))];
	start = { move.OffSetX, move.OffSetY, move.OffSetZ };
	end = { move.OffSetX2, move.OffSetY2, move.OffSetZ2 };
	return move.Time;
}
