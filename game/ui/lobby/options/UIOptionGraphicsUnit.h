/// The graphics tab of the options: a preset, and the seven values that it stands for. Changing one makes the preset custom.
#pragma once

#include "game/screens/FTab.h"
#include "game/ui/lobby/options/OptionPage.h"

#include <array>

class UIOptionGraphicsUnit : public OptionPage
{
	FIELDS(UIOptionGraphicsUnit, kGraphicPresetTab, kFrameRateTab, kCharacterQualityTab, kEffectQualityTab, kLightEffectTab,
		kAATab, kLightQualityTab, kMobileResolutionTab)

public:
	static constexpr size_t kOptions = 7;

	void Connect();
	/// Resets the working copy to what is stored.
	void Load();
	/// Stores the working copy and applies it.
	void Save() const;
	void Renewal() override;
	/// Models that are loaded keep their detail, so this change needs a return to the title.
	bool HasChanges() const;
	bool ChangesCharacterQuality() const;

private:
	std::array<FTab*, kOptions> Bars() const;
	void OnOptionSelect(size_t option, int value);

	FTab* kGraphicPresetTab = nullptr;
	FTab* kFrameRateTab = nullptr;
	FTab* kCharacterQualityTab = nullptr;
	FTab* kEffectQualityTab = nullptr;
	FTab* kLightEffectTab = nullptr;
	FTab* kAATab = nullptr;
	FTab* kLightQualityTab = nullptr;
	FTab* kMobileResolutionTab = nullptr;
	int _graphicQualityLevel = 0;
	std::array<int, kOptions> _values{}; // in the order of Bars()
};
