/*
 * Selects the artifacts that a recipe allows and improves sub options as an artifact gains levels.
 * A candidate must pass both the part and the condition of the recipe. For growth,
 * FindSubOptionStep turns a level into a step, and GrowSubOption takes that step to choose between
 * adding and raising.
 */
#include "game/rules/ArtifactDraws.h"

#include "game/state/GameInfo.h"

static bool IsOfPart(const ArtifactsRow& row, eArtifactType part)
{
	using enum eArtifactType;
	// The range relies on the order of the enum: every value from Weapon to Boots counts as an
	// artifact part.
	if (part == ArtifactALL)
		return row.Parts >= Weapon && row.Parts <= Boots;
	if (part == AccessoryALL)
		return row.Parts == Ring || row.Parts == Pendant;
	return row.Parts == part;
}

/// Accessories belong to no set and the other parts to no disposition, so such recipes yield nothing.
static bool MeetsCondition(const ArtifactsRow& row, const ArtifactsCreateRow& recipe)
{
	switch (recipe.CondiType)
	{
	case eArtifactsCondiType::NONE:
		return true;
	case eArtifactsCondiType::SetID:
		// Only the collective part is ruled out here. A recipe for a single accessory is still
		// compared by its set.
		return recipe.PartsType != eArtifactType::AccessoryALL && row.SetID == recipe.CondiValue;
	case eArtifactsCondiType::Tribe:
		return recipe.PartsType != eArtifactType::ArtifactALL && static_cast<int>(row.Disposition) == recipe.CondiValue;
	case eArtifactsCondiType::Group:
		return recipe.PartsType != eArtifactType::AccessoryALL && row.SetGroup == recipe.CondiValue;
	case eArtifactsCondiType::_MAX_:
		break;
	}
	return false;
}

std::vector<const ArtifactsRow*> GetArtifactCandidates(const GameInfo& info, const ArtifactsCreateRow& recipe)
{
	return info.GameTable->FindAllArtifacts(
		[&recipe](const ArtifactsRow& row) { return IsOfPart(row, recipe.PartsType) && MeetsCondition(row, recipe); });
}

std::vector<const ArtifactsRow*> GetArtifactListWithCreateTable(const GameInfo& info, const ArtifactsCreateRow& recipe)
{
	return info.GameTable->FindAllArtifacts([&recipe](const ArtifactsRow& row) {
		return IsOfPart(row, recipe.PartsType) &&
			(recipe.CondiType == eArtifactsCondiType::NONE || row.SetID == recipe.CondiValue);
	});
}

// With levels 3, 6, 9 and 12, level 6 is step 1 and level 7 is none.
std::optional<int> FindSubOptionStep(const GameInfo& info, int level)
{
	const std::vector<int>& levels = info.GameConfig.ArtifactsSubOptAddLevel;
	const auto found = std::ranges::find(levels, level);
	return found == levels.end() ? std::nullopt : std::optional(static_cast<int>(found - levels.begin()));
}

// An artifact with two sub options gains a third at step 2, but has one of its two raised at step
// 1. The step must not be negative, or an empty list would reach the random pick. If the tables
// offer no fitting option, the artifact stays as it is.
void GrowSubOption(const GameInfo& info, ArtifactData& artifact, int step)
{
	const int count = static_cast<int>(artifact.SubOptList.size());
	if (count <= step)
	{
		if (const auto option = artifact.GetArtifactOpt(info, artifact.TableData->SubOptID, artifact.Grade, false))
			artifact.SubOptList.push_back(*option);
		return;
	}
	ArtifactOptData& option = artifact.SubOptList[static_cast<size_t>(info.Random.Range(0, count))];
	if (const ArtifactsRndOptRow* raise = info.GameTable->FindArtifactsRndOpt(
			[&](const ArtifactsRndOptRow& row) { return row.Grade == artifact.Grade && row.OptType == option.OptType; }))
		option.AddOptValue(info.Random.IntInclusive(raise->Min, raise->Max));
}
