/*
 * Writes artifact options into label rows, hiding rows without one.
 */
#include "game/ui/common/widgets/OptionRows.h"

#include "game/rules/Artifacts.h"
#include "game/ui/common/widgets/Fill.h"

void ShowOption(UITwoLabelUnit& row, const ArtifactOptData& option)
{
	const bool exists = option.OptType != eArtifactsOptType::NONE;
	row.SetActive(exists);
	if (exists)
		row.SetLabel(GetArtifactOptName(GameInfo::Instance(), option), GetArtifactOptValueStr(&option));
}

void ShowOptions(const std::vector<UITwoLabelUnit*>& rows, std::span<const ArtifactOptData> options)
{
	// FillRows shows the row before it calls this, so ShowOption can still hide one whose type is
	// NONE.
	FillRows(rows, options.size(), [options](UITwoLabelUnit& row, size_t i) { ShowOption(row, options[i]); });
}
