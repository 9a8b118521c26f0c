/*
 * Runs CheckFigures on the files of one built figure together with table rows made up on the spot.
 * FaultsOf can put a wrong hit count, a missing file or a damaged file into an otherwise matching
 * set, and returns the faults as text. The test first shows that the matching set gives none, then
 * that each change gives its message.
 */
#include "tools/packer/FigureCheck.h"

#include "game/tables/GameTable.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace
{

const std::filesystem::path kFigures = DRAVIX_BUILD_DIR "/content/models/figures";

/// Checks the made marksman, whose second skill fires four projectiles and whose joint attack one.
std::string FaultsOf(int skillHits, int weaponSkillHits, int relationHits, const std::string& missing, const std::string& cutOff)
{
	GameTable table;
	// Three paths lead from unit 13 to a skill: SkillID2 to 2, the weapon's row for slot 2 to 12,
	// and the relation to 9.
	table.Units.Add(
		{ .ID = 13, .Model = "103_ren/103_ren", .AniEvent = "103_ren", .Weapon = "prf_weapon_103_01", .SkillID2 = 2 });
	table.UnitWeapons.Add({ .ID = 1301, .UnitID = 13, .SkillSlot = 2, .SkillID = 12 });
	table.UnitRelations.Add({ .ID = 1, .UnitList = "1/13", .RelationSkill = 9 });
	table.UnitSkills.Add({ .ID = 2, .SkillBtnType = eActionBtnType::Active, .SkillAtkCnt = skillHits });
	table.UnitSkills.Add({ .ID = 9, .SkillBtnType = eActionBtnType::Active, .SkillAtkCnt = relationHits });
	table.UnitSkills.Add({ .ID = 12, .SkillBtnType = eActionBtnType::Active, .SkillAtkCnt = weaponSkillHits });

	// Says yes to whatever does not contain missing, even to a file that is not on the disk, which
	// read then returns as empty.
	const auto has = [&](const std::string& address) { return missing.empty() || address.find(missing) == std::string::npos; };
	const auto read = [&](const std::string& address) {
		std::ifstream in(kFigures / address, std::ios::binary);
		const std::string bytes(std::istreambuf_iterator<char>(in), {});
		// The first 200 bytes are left, so the file is found but ends too early.
		return !cutOff.empty() && address.ends_with(cutOff) ? bytes.substr(0, 200) : bytes;
	};
	Faults faults;
	CheckFigures(table, { has, read }, faults);
	return faults.ToText();
}

} // namespace

TEST(FigureCheck, NamesWhatDisagreesWithTheRows)
{
	EXPECT_EQ(FaultsOf(4, 4, 1, "", ""), "");

	const std::pair<std::string, const char*> cases[] = {
		{ FaultsOf(3, 4, 1, "", ""), "103_ren.bytes: QuestSkill2 has 4 hit events, but skill 2 has SkillAtkCnt 3." },
		{ FaultsOf(4, 5, 1, "", ""), "QuestSkill2 has 4 hit events, but skill 12 has SkillAtkCnt 5." },
		{ FaultsOf(4, 4, 2, "", ""), "RelationSkill has 1 hit events, but skill 9 has SkillAtkCnt 2." },
		{ FaultsOf(4, 4, 1, "103_ren/103_ren.prefab", ""), "Unit.csv: Row 13 needs '103_ren/103_ren.prefab'" },
		{ FaultsOf(4, 4, 1, "/Weapon/", ""), "Row 13 needs '103_ren/Weapon/Prefab/prf_weapon_103_01_R.prefab'" },
		{ FaultsOf(4, 4, 1, "Muzzle", ""), "An event plays 'Effect/Skill/Muzzle.prefab'" },
		{ FaultsOf(4, 4, 1, "shot.ogg", ""), "An event plays 'Sound/Fx/Battle/Common/shot.ogg'" },
		{ FaultsOf(4, 4, 1, "", "103_ren.bytes"), "103_ren.bytes: This file or its sounds are damaged" },
	};
	for (const auto& [faults, expected] : cases)
		EXPECT_NE(faults.find(expected), std::string::npos) << expected << "\nis not in\n" << faults;
}
