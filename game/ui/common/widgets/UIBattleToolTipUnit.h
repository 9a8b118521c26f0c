/// A tooltip for a leader's aura or a team's disposition bonus; the next touch hides it. Template: Widget/BattleToolTip.
#pragma once

#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FUnit.h"
#include "schema/ScreenEnums.h"

struct UnitSkillRow;

class UIBattleToolTipUnit : public FUnit
{
	FIELDS(UIBattleToolTipUnit, kIconSpr, kDescLabel)

public:
	// `depth` is that of the panel which it lies above.

	/// Null says that there is no aura.
	void UpdateAuraSkill(const UnitSkillRow* skill, int depth);
	void UpdateDisposition(eDispositionSkillType skillType, int disposition, int depth);

private:
	void Show(std::string_view icon, const std::string& text, int depth);
	void OnFrame() override;

	Sprite* kIconSpr = nullptr;
	Label* kDescLabel = nullptr;
};
