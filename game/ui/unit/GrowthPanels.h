/// The panels that preview a level-up, a grade-up, an evolution and a skill level-up. UIUnitGrowthUnit fills them.
#pragma once

#include "game/rules/Growth.h"
#include "game/ui/slots/UISkillSlot.h"
#include "game/ui/unit/GrowthWidgets.h"

// Previews a level-up: the level against its cap, the levels gained, and either the stat changes
// or the text that says why the step is closed.
class UILevelUpPanel : public FUnit
{
	FIELDS(UILevelUpPanel, kLVUpExpGaugeUnit, kLVUpCurLVLabel, kLVUpAddLVLabel, kLVUpMaxDescLabel, kStatChanges)

public:
	void SetLVUpInfo(const UnitData& unit, const GrowthPreview& preview);
	// The level-up celebration runs on this same gauge, so it goes on where the player has watched
	// the preview.
	UIExpSlideUnit& Gauge() const { return *kLVUpExpGaugeUnit; }

private:
	UIExpSlideUnit* kLVUpExpGaugeUnit = nullptr;
	Label *kLVUpCurLVLabel = nullptr, *kLVUpAddLVLabel = nullptr, *kLVUpMaxDescLabel = nullptr;
	UIStatChangesUnit* kStatChanges = nullptr;
};

/// For both steps that add a star: grade-up and evolution.
class UIStarUpPanel : public FUnit
{
	FIELDS(UIStarUpPanel, kStarChange, kStatChanges, kMaxDescLabel)

public:
	// Draws the stars in either case, but the stat changes only if the preview is open.
	void SetInfo(const UnitData& unit, const GrowthPreview& preview);

private:
	UIStarChangeUnit* kStarChange = nullptr;
	UIStatChangesUnit* kStatChanges = nullptr;
	Label* kMaxDescLabel = nullptr;
};

// SetSkillInfo redraws everything for one selected skill. Between its calls, only the scroll arrow
// changes, in OnFrame.
class UISkillUpPanel : public FUnit
{
	FIELDS(UISkillUpPanel, kSkillPanelSlotList, kSkillLVInfoLabelList, kSkillDescScroll, kSkillTitleTable, kSkillNameLabel,
		kSkillLevelLabel, kSkillAddLVLabel, kSkillTurnLabel, kSkillDescLabel, kSkillPassiveObj, kSkillDescScrollArrow, kDetailSpr)

public:
	// `step.unit` must be set. `tapped` receives the slot's place in the unit's skill list, not a
	// skill ID; this panel does not change the selection itself, so the caller has to call again
	// with the new step.
	void SetSkillInfo(const GrowthStep& step, const GrowthPreview& preview, const std::function<void(int skillIndex)>& tapped);

private:
	void OnFrame() override;
	void ShowLevels(const UnitSkillData& skill, int levelAfter);
	// `levels` is the number of lines that ShowLevels has drawn, not the skill's level.
	void FitDetail(size_t levels);

	std::vector<UISkillSlot*> kSkillPanelSlotList;
	std::vector<UITwoLabelUnit*> kSkillLVInfoLabelList;
	ScrollView* kSkillDescScroll = nullptr;
	Table* kSkillTitleTable = nullptr;
	Label *kSkillNameLabel = nullptr, *kSkillLevelLabel = nullptr, *kSkillAddLVLabel = nullptr;
	Label *kSkillTurnLabel = nullptr, *kSkillDescLabel = nullptr;
	Object *kSkillPassiveObj = nullptr, *kSkillDescScrollArrow = nullptr;
	Sprite* kDetailSpr = nullptr;
};
