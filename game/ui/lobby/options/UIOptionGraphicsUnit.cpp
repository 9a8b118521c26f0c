/*
 * Keeps a working copy of the preset and its seven values apart from the stored settings. Clicks
 * change only the copy, and Renewal shows it on the bars. Save writes the copy back, and Load
 * replaces it with what is stored. The option table and Bars() share one order, because an index
 * into one is used for the other and for _values.
 */
#include "game/ui/lobby/options/UIOptionGraphicsUnit.h"

#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"

#include <algorithm>

namespace
{

// Follows the presets 0 to 2 and is also the length of inPreset, so it must never index that
// array.
constexpr int kCustom = 3;
// The row of GRAPHIC_CHAR_QUALITY_LEVEL in kGraphicsOptions; it has to move with that row.
constexpr size_t kCharacterQuality = 1;

// One setting: its value when nothing is stored, its upper bound, and its value in each preset.
// The lower bound is 0.
struct GraphicsOption
{
	eSAVETYPE setting;
	int missing;
	int highest;
	int inPreset[kCustom];
};

constexpr GraphicsOption kGraphicsOptions[UIOptionGraphicsUnit::kOptions] = {
	{ eSAVETYPE::GRAPHIC_FRAME_RATE_LEVEL, 0, 1, { 1, 1, 1 } },
	{ eSAVETYPE::GRAPHIC_CHAR_QUALITY_LEVEL, 1, 1, { 0, 1, 1 } },
	{ eSAVETYPE::GRAPHIC_EFFECT_LEVEL, 1, 1, { 0, 1, 1 } },
	{ eSAVETYPE::GRAPHIC_LIGHT_EFFECT, 1, 1, { 1, 1, 1 } },
	{ eSAVETYPE::GRAPHIC_ANTI_ALIANCING, 1, 1, { 0, 0, 1 } },
	{ eSAVETYPE::GRAPHIC_LIGHT_EFFECT_LEVEL, 0, 2, { 0, 1, 2 } },
	{ eSAVETYPE::GRAPHIC_MOBILE_SCREEN_RESOLUTION_LEVEL, 1, 2, { 0, 1, 2 } },
};

int Stored(const GraphicsOption& option)
{
	// A stored 5 reads as 2 where the highest is 2. Load and HasChanges both read through here, so
	// the correction alone doesn't count as a change.
	return std::clamp(FSaveData::Instance().GetValueToInteger(option.setting, option.missing), 0, option.highest);
}

std::array<int, UIOptionGraphicsUnit::kOptions> StoredValues()
{
	std::array<int, UIOptionGraphicsUnit::kOptions> values{};
	std::ranges::transform(kGraphicsOptions, values.begin(), Stored);
	return values;
}

/// A first start stores a preset's number beside values of its own, which the preset's name would belie.
int StoredLevel()
{
	const int level = std::clamp(FSaveData::Instance().GetValueToInteger(eSAVETYPE::GRAPHIC_QUALITY_LEVEL, 0), 0, kCustom);
	const auto isAsPreset = [level](const GraphicsOption& option) { return Stored(option) == option.inPreset[level]; };
	// The level is tested first, since the lambda can't index inPreset with kCustom. With nothing
	// stored the level reads 0, but the frame rate reads 0 where preset 0 has 1, so the result is
	// kCustom.
	return level != kCustom && std::ranges::all_of(kGraphicsOptions, isAsPreset) ? level : kCustom;
}

} // namespace

std::array<FTab*, UIOptionGraphicsUnit::kOptions> UIOptionGraphicsUnit::Bars() const
{
	return { kFrameRateTab, kCharacterQualityTab, kEffectQualityTab, kLightEffectTab, kAATab, kLightQualityTab,
		kMobileResolutionTab };
}

void UIOptionGraphicsUnit::Connect()
{
	kGraphicPresetTab->EventCallBack = [this](int preset, SelectEvent cause) {
		if (cause == SelectEvent::Click)
		{
			// Choosing custom keeps the values as they are; any other preset overwrites all seven.
			_graphicQualityLevel = preset;
			if (preset != kCustom)
				std::ranges::transform(
					kGraphicsOptions, _values.begin(), [preset](const auto& each) { return each.inPreset[preset]; });
			Renewal();
		}
		return true;
	};
	for (size_t option = 0; option < kOptions; option++)
		Bars()[option]->EventCallBack = [this, option](int value, SelectEvent cause) {
			if (cause == SelectEvent::Click)
				OnOptionSelect(option, value);
			return true;
		};
}

void UIOptionGraphicsUnit::OnOptionSelect(size_t option, int value)
{
	// Clicking the value already chosen keeps the preset. Moving away and back leaves it custom,
	// even if the values match a preset again.
	if (std::exchange(_values[option], value) == value)
		return;
	_graphicQualityLevel = kCustom;
	Renewal();
}

void UIOptionGraphicsUnit::Load()
{
	_graphicQualityLevel = StoredLevel();
	_values = StoredValues();
}

void UIOptionGraphicsUnit::Renewal()
{
	kGraphicPresetTab->SetTab(_graphicQualityLevel);
	for (size_t option = 0; option < kOptions; option++)
		Bars()[option]->SetTab(_values[option]);
}

bool UIOptionGraphicsUnit::HasChanges() const { return _graphicQualityLevel != StoredLevel() || _values != StoredValues(); }

bool UIOptionGraphicsUnit::ChangesCharacterQuality() const
{
	return _values[kCharacterQuality] != Stored(kGraphicsOptions[kCharacterQuality]);
}

void UIOptionGraphicsUnit::Save() const
{
	// The picture may still be better than what is stored, and another tab's OK must not take that away.
	if (!HasChanges())
		return;
	FSaveData& saved = FSaveData::Instance();
	saved.SetValue(eSAVETYPE::GRAPHIC_QUALITY_LEVEL, _graphicQualityLevel);
	for (size_t option = 0; option < kOptions; option++)
		saved.SetValue(kGraphicsOptions[option].setting, _values[option]);
	// Called last, when the level and all seven values have been set.
	AppMgr::Instance().SetQualityLevel();
}
