/// Tooltips that close themselves at the next tap.
#pragma once

#include "engine/widget/Grid.h"
#include "game/ui/common/skills/BuffIcons.h"
#include "schema/UnitEnums.h"

class Fighter;

/// One completed artifact set.
class SetOptionUI : public FUnit
{
	FIELDS(SetOptionUI, kIcon, kName, kDesc)

public:
	void Show(eArtifactSetType type);

private:
	Sprite* kIcon = nullptr;
	Label* kName = nullptr;
	Optional<Label> kDesc;
};

/// A unit's set bonuses. The tap that closes it also reaches what lies beneath. Template: Widget/SetArtifactToolTip.
class UISetArtifactToolTipUnit : public FUnit
{
	FIELDS(UISetArtifactToolTipUnit, kTable, kSetOptionList, kBack)

public:
	void Show(std::span<const eArtifactSetType> sets);

private:
	void OnFrame() override;

	Table* kTable = nullptr;
	std::vector<SetOptionUI*> kSetOptionList;
	Sprite* kBack = nullptr;
	bool _isNew = false; // the tap that opened it must not close it
};

/// A boss's weaknesses. Stays while the player taps inside it or reads about one. Template: Widget/WeakDebuffToolTip.
class UIWeakDebuffToolTipUnit : public FUnit
{
	FIELDS(UIWeakDebuffToolTipUnit, kGrid, kWeakDebuffSlotList, kDescLabel)

public:
	void Show(const Fighter& boss);

private:
	void OnFrame() override;

	Grid* kGrid = nullptr;
	std::vector<UIBuffUnit*> kWeakDebuffSlotList;
	Label* kDescLabel = nullptr;
	bool _isNew = false;
};
