#!/usr/bin/python3
"""
Makes the timelines of battles and summons and their templates, under the addresses by which the game asks for them.

	make_directors.py TABLES MODELS OUT_FOLDER

They are cut to the clips in the figures' glTF files: a changed clip moves its cut-scene's hits along. The pieces that all
of them share are in content/Director/Part, and each figure's colours in cast.py.
"""
import csv
import functools
import os
import sys

HERE = os.path.dirname(os.path.abspath(__file__))
sys.path[:0] = HERE, os.path.dirname(HERE)

from slips import told
import gacha
from cameras import BOSS_HEIGHT, boss_death, boss_intro, boss_path, relation_path, skill_path, victory
from cast import STYLES, Figure
from cutscenes import CutScene
from film import element, use, write


def main():
	if len(sys.argv) != 4:
		sys.exit(__doc__)
	tables, models, out = sys.argv[1:]

	def rows(sheet):
		with open(f"{tables}/GameTable/{sheet}.csv", encoding="utf-8-sig") as file:
			return list(csv.DictReader(file))

	figure = functools.cache(lambda name: Figure(models, name))

	def cast(sheet):
		"""The figures of that sheet's rows, by ID; monsters have no style and get no timelines."""
		bundles = {row["ID"]: row["Model"].split("/")[0] for row in rows(sheet)}
		return {unit: figure(bundle) for unit, bundle in bundles.items() if bundle in STYLES}

	def director(address, component, made, lens=True, **more):
		film, children, fields = made
		write(out, address + ".timeline", film.timeline(lens))
		write(out, address + ".prefab", element("object", children, name=address.split("/")[-1], class_=component + " TimelinePlayer",
			file=address + ".timeline", wrap="Hold", **fields, **more))

	def cut_scene(who, units, height, **more):
		scene = CutScene(who, height)
		parts, timeline = scene.parts(), f"Director/{who.name}.timeline"
		write(out, timeline, scene.timeline("framed"))
		for unit in units:
			name = f"drt_quest_cutscene_{unit}_3"
			write(out, f"Director/{name}.prefab", use("Director/Part/SkillCutScene", parts, name=name, file=timeline, place=who.name,
				targetsFrom=scene.entrance, isAmongTargets=scene.manner != "ranged", **who.style.colours(), **more))

	for address, content in gacha.files():
		write(out, address, content)

	pupils, bosses = cast("Unit"), cast("Boss")
	for unit, pupil in pupils.items():
		cut_scene(pupil, [unit], 1.7)
		director(f"{pupil.name}/SkillPath/SPath_{unit}_2", "SkillTimePath", skill_path(pupil, "QuestSkill2"), False, kActionType="Skill_2")
		director(f"{pupil.name}/WinDirector/WinDirector", "WinDirector", victory(pupil))
	director("Director/WinDirector", "WinDirector", victory(next(iter(pupils.values()))))

	for row in rows("UnitRelation"):
		partners = {unit: pupils[unit] for unit in row["UnitList"].split("/")}
		director(f"RelationSkillPath/Relation_Path_{row['ID']}", "RelationTimePath", relation_path(partners), False, playsAtOnce=True)

	for boss in dict.fromkeys(bosses.values()):
		number = boss.name.split("_")[0]
		cut_scene(boss, [unit for unit in bosses if bosses[unit] is boss], BOSS_HEIGHT, authoredHeight=BOSS_HEIGHT)
		director(f"{boss.name}/SkillPath/SPath_B_{number}_2", "SkillTimePath", boss_path(boss, "QuestSkill2"), False, kActionType="Skill_2")
		director(f"{boss.name}/SkillPath/IntroPath/Boss_{number}", "BossIntroPath", boss_intro(boss), authoredHeight=BOSS_HEIGHT)
		director(f"{boss.name}/SkillPath/DiePath/Boss_{number}_Die", "BossIntroPath", boss_death(boss), authoredHeight=BOSS_HEIGHT)


if __name__ == "__main__":
	told(main)
