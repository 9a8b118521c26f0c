/*
 * Builds the skills of units and bosses from their table rows, words what their levels bring, and
 * tells in which battles an aura works. Descriptions are put together from the row's text and the
 * gains that the skill reports for its level. For auras, the mode is read out of a text column and
 * then compared with the battle by the same rule that is offered for other uses.
 */
#include "game/rules/UnitSkills.h"

#include "engine/core/Math.h"
#include "engine/core/Text.h"
#include "game/base/FLocalizeString.h"
#include "game/state/GameInfo.h"

// Lists ---------------------------------------------------------------------------------------------------------------

std::vector<UnitSkillData> GetUnitSkillList(
	const GameInfo& info, const UnitRow& row, int weaponTableId, const std::vector<int>& levels)
{
	std::vector<UnitSkillData> skills;
	// Walks along with the ids to find the matching level. Ids 11, 0, 13, 14 with levels 3, 2, 5
	// give 11 at level 3, 13 at level 5 and 14 at level 1.
	size_t slot = 0;
	for (const int id : { row.SkillID1, row.SkillID2, row.SkillID3, row.SkillID4 })
	{
		// A level belongs to the place of the skill, also behind an empty one.
		const int level = slot < levels.size() ? levels[slot] : 1;
		// Outside the test for 0, because an empty place uses up its level too.
		slot++;
		if (id != 0)
			skills.emplace_back(info, id, weaponTableId, level);
	}
	return skills;
}

std::vector<UnitSkillData> GetBossSkillList(const GameInfo& info, const BossRow& row, int level)
{
	// One level holds for all skills of a boss, and 0 stands in the place of the weapon's id.
	std::vector<UnitSkillData> skills;
	for (const int id :
		{ row.SkillID1, row.SkillID2, row.SkillID3, row.SkillID4, row.SkillID5, row.SkillID6, row.SkillID7, row.SkillID8 })
		if (id != 0)
			skills.emplace_back(info, id, 0, level);
	return skills;
}

std::string GetSkillLevelText(const GameInfo& info, const SkillLevelUpData& step)
{
	switch (step.SkillLevelType)
	{
	case eSkillLevelUpType::Damage:
		return info.Texts.GetText("SkillToolTip_SklLv_Dmg", step.Value);
	case eSkillLevelUpType::Per:
		return info.Texts.GetText("SkillToolTip_SklLv_Per", step.Value);
	case eSkillLevelUpType::Buff:
		return info.Texts.GetText("SkillToolTip_SklLv_BuffValue", step.Value);
	case eSkillLevelUpType::Heal:
		return info.Texts.GetText("SkillToolTip_SklLv_Heal", step.Value);
	case eSkillLevelUpType::Turn:
		return info.Texts.GetText("SkillToolTip_SklLv_Turn", step.Value);
	case eSkillLevelUpType::NONE:
	case eSkillLevelUpType::_MAX_:
		break;
	}
	return {};
}

std::string GetSkillDesc(const GameInfo& info, const UnitSkillData& skill, const Color& label)
{
	using enum eSkillLevelUpType;
	// Turn is not among the kinds joined here; it shows in GetSkillTurns instead. The order in the
	// braces is the order in the text, and kinds without a gain are skipped.
	std::string gains;
	for (const eSkillLevelUpType kind : { Damage, Heal, Buff, Per })
		if (const float value = skill.GetSkillLevelValue(kind); value > 0)
			gains += (gains.empty() ? "" : ", ") + GetSkillLevelText(info, { .SkillLevelType = kind, .Value = value });
	const std::string desc = info.Texts.GetText_UnitSkillDesc(*skill.TableData, label);
	// The gains sit between the Color_On text and "[-]", so these two belong together. Without
	// gains neither is added, nor the line break.
	return gains.empty() ? desc : desc + "\n" + info.Texts.GetText("SkillToolTip_SklLv_Color_On") + gains + "[-]";
}

int GetSkillTurns(const UnitSkillData& skill)
{
	// The gain shortens the wait: 5 turns with a gain of 1 leave 4. Fractions are dropped after
	// subtracting, so 4.5 also gives 4.
	return TruncateToInt(static_cast<float>(skill.TableData->Turn) - skill.GetSkillLevelValue(eSkillLevelUpType::Turn));
}

// Auras ---------------------------------------------------------------------------------------------------------------

/// The name of the eBattleType in which the aura works, or "QUEST_ALL".
static std::string_view GetAuraMode(const UnitSkillRow& aura)
{
	const auto fields = Split(aura.AuraInfo, ',');
	// The mode is the second field between commas. With fewer than two fields the result is empty,
	// which GetAuraSkillActive takes as working nowhere.
	return fields.size() < 2 ? "" : fields[1];
}

bool GetAuraSkillActive(const GameInfo& info, int auraId, eBattleType battle)
{
	const UnitSkillRow* aura = info.GameTable->FindUnitSkill(auraId);
	const std::string_view mode = aura ? GetAuraMode(*aura) : "";
	if (mode.empty())
		return false;
	// QUEST_ALL is compared as text, before the mode is turned into an eBattleType.
	return EqualsIgnoreCase(mode, "QUEST_ALL") || IsBOCondiAuraStageMode(battle, EnumFromName<eBattleType>(mode));
}

bool IsBOCondiAuraStageMode(eBattleType battle, eBattleType named)
{
	// This works in one direction: what names QUEST_DUNGEON holds in QUEST_CHAL_DUN, but what
	// names QUEST_CHAL_DUN does not hold in QUEST_DUNGEON.
	if (battle == eBattleType::QUEST_CHAL_DUN && named == eBattleType::QUEST_DUNGEON)
		return true;
	if (battle == eBattleType::QUEST_CHAL_CAM && named == eBattleType::QUEST_CAMPAIGN)
		return true;
	return battle == named;
}

eUnitAttributeType GetWeakAttributeType(eUnitAttributeType element)
{
	// Three elements form a circle: Destruction is answered by Agility, Agility by Technique,
	// Technique by Destruction. Balance stands outside it and is its own answer.
	switch (element)
	{
	case eUnitAttributeType::Destruction:
		return eUnitAttributeType::Agility;
	case eUnitAttributeType::Technique:
		return eUnitAttributeType::Destruction;
	case eUnitAttributeType::Agility:
		return eUnitAttributeType::Technique;
	case eUnitAttributeType::Balance:
		return eUnitAttributeType::Balance;
	case eUnitAttributeType::NONE:
	case eUnitAttributeType::_MAX_:
		break;
	}
	return eUnitAttributeType::NONE;
}
