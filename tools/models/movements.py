"""How a figure gets into position for each skill, and back: the UnitMovement components of its root, chosen by its clips."""

SKILLS = {"QuestSkill1": "Skill_1", "QuestSkill2": "Skill_2", "QuestSkill3": "Skill_3", "QuestSkill4": "Skill_4", "RelationSkill": "Skill_Relation"}
# Partners of a relation skill close in from both sides; these take the target's left.
LEFT_FLANK = ("104_mika", "105_sylva", "107_yoru", "108_gin", "110_toru", "111_noir", "113_haru")
# On the line from its last target, the next one would count as near enough, and the blows would fall short.
CHANGES_TARGET = (("107_yoru", "QuestSkill2"),)
DASH_SPEED, BACK_SPEED = 15, 13		# metres a second
GAP = 0.55		# from the weapon's reach to the target's middle


def component(action, kind, **fields):
	more = "".join(f' {name}="{value:.3g}"' if isinstance(value, float) else f' {name}="{value}"' for name, value in fields.items())
	return f'\t<component class="UnitMovement" kActionType="{action}" kMovementType="{kind}"{more}/>\n'


def movements(figure, clips, layout):
	reach = layout.width + 0.25 * layout.height + GAP
	out = ""
	for state, action in SKILLS.items():
		events = clips[state]["events"] if state in clips else []
		if any(e["kind"] == "Projectile" for e in events):
			out += component(action, "Stop_Rot")
		elif not any(e["kind"] == "Attack" and e["name"] != "support" for e in events):
			out += component(action, "Stop_Fix")
		else:
			joint = "Relation" if state == "RelationSkill" else ""
			dash = dict(kSpeed=DASH_SPEED, kStartAni="DashStart", kPlayAni=joint + "Dash", kMovementCurve="0 0 0 1.3, 1 1 0.4 0")
			if joint:
				side = -1 if figure in LEFT_FLANK else 1
				out += component(action, "Target_To_Move_Offet", TargetToDistance=0.75 * reach, TargetToOffset=0.7 * reach * side, **dash)
			elif state == "QuestSkill1" or (figure, state) in CHANGES_TARGET:
				# From the flank, or the attacker would hide its target from the camera behind it.
				out += component(action, "Target_To_Move_Offet", TargetToDistance=0.7 * reach, TargetToOffset=0.62 * reach, **dash)
			else:
				out += component(action, "Move_Target", TargetToDistance=reach, **dash)
			out += component(action, "Move_Back", kSpeed=BACK_SPEED, kPlayAni=joint + "BackDash", kEndAni="BackDashEnd", kMovementCurve="0 0 0 1.5, 1 1 0.3 0")
	return out
