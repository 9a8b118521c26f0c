"""The timelines that play on the battlefield itself: skill cameras, joint attacks, a boss's entrance and end, victory and defeat."""
import math

from film import Film, around, element, smooth, use, vec, view
from models.movements import CHANGES_TARGET

CUT_IN = 0.62		# seconds for each partner of a joint attack
BOSS_HEIGHT = 3.05
# The winners stand in one row, so that no one hides another: the hero in front, then a neighbour on either side, then the outermost.
WIN_PLACES = [(0, 0), (0.98, -0.4), (-0.98, -0.4), (2.04, -0.8), (-2.04, -0.8)]


def camera(children=(), name="Camera", **fields):
	return element("object", children, name=name, class_="VirtualCamera", **fields)


def skill_path(figure, clip):
	"""Rides with the pupil. It keeps off the line of its neighbours, and of the enemies that it runs up to."""
	film, side, manner = Film(), figure.style.side, figure.manner(clip)
	length = figure.length(clip) + 0.6
	if manner == "support":		# from the middle of the line: whoever is helped has to be seen
		team = vec(0, 0.85, 0)
		film.shot(0, length, view(team, 16 * side, 5.2, 1.3, 46), view(team, -6 * side, 5.9, 1.6, 46), ease=smooth)
		return film, [camera()], dict(kEndedViewType="ActionView", kLookTargetType="AllyAll")
	elif manner == "ranged":
		chest, field, cut = vec(0, 1.15, 0), vec(0, 1.1, 2.6), max(figure.hits(clip)[0]["time"] - 0.1, 0.3)
		side = figure.weapon_side(clip, 0.7 * cut) or side
		start = 8 if figure.hides_face(clip, 0, around(chest, 52 * side, 2.8, 1.0)) else 52
		film.shot(0, cut, view(chest, start * side, 2.8, 1.0, roll=5 * side), view(chest, 34 * side, 2.2, 1.15))
		film.shot(cut, length, view(field, 168 * side, 5.6, 2.1), view(field, 160 * side, 6.0, 2.4))
	else:
		ahead = vec(0, 1.25, 0.8)		# between a pudding and the head of a guardian
		if (figure.name, clip) in CHANGES_TARGET:
			side = 1		# it strikes from the left, and would hide its target from a camera on that side
		# Above head height: who attacks from behind has the camera in the enemies' row.
		film.shot(0, length, view(ahead, 165 * side, 4.4, 2.6, 48), view(ahead, 128 * side, 4.2, 2.3, 48, roll=-4 * side), ease=smooth)
	# "Ally" lights the pupil from the camera, which a shot from the front needs.
	fields = dict(kFollowOwner=True, kEndedViewType="ActionView", kLookTargetType="Enemy" if manner == "melee" else "Ally")
	return film, [camera()], fields


def boss_path(figure, clip):
	"""Over the pupils' heads, which would hide it from nearer the ground."""
	length, body = figure.length(clip) + 0.6, vec(0, 1.3, 0.8)
	film = Film()
	film.shot(0, length, view(body, -52, 7.4, 3.9, 46, 4), view(body, -34, 6.6, 3.4, 46, 1), ease=smooth)
	return film, [camera()], dict(kFollowOwner=True, kEndedViewType="ActionView", kLookTargetType="Ally")


def relation_path(partners):
	"""A cut-in of each partner in turn, then the field from the allies' center. partners: figures by unit ID."""
	film, roots = Film(), []
	for k, (unit, figure) in enumerate(partners.items()):
		start, side, root = k * CUT_IN, (-1) ** k, f"Unit_{unit}"
		face = figure.face("TurnStart", 0.45) + (0.16 * side, -0.1, 0)
		film.shot(start, start + CUT_IN, view(face, 20 * side, 1.2, face[1] - 0.05, roll=-12 * side),
			view(face, 4 * side, 0.95, face[1] - 0.02, roll=-6 * side), camera=root + "/Camera")
		film.show(root + "/Camera", start, CUT_IN)
		film.clip("unit", root, max(start - 0.2, 0), CUT_IN, kPlayAnimType="TurnStart")
		film.sound(start, "cast")
		cut_in = use("Director/Part/CutIn", tilt=13 * side, **figure.style.colours())
		roots.append(element("object", [camera([cut_in], active=False, priority=11)], name=root))
	lead_in, side = len(partners) * CUT_IN, next(iter(partners.values())).style.side
	middle, enemies = vec(0, 1.3, 2.2), vec(0, 1.5, 3.0)
	field, end = view(middle, 158 * side, 5.0, 2.5, 46), lead_in + 2.6
	if all(figure.manner("RelationSkill") == "melee" for figure in partners.values()):	# it runs after them
		close = view(enemies + (0, -0.3, 1.2), 172 * side, 4.4, 2.1, 46, roll=-3 * side)
		film.shot(lead_in, lead_in + 1, field, close)
		film.shot(lead_in + 1, end, close, close)
	else:
		film.shot(lead_in, end, field, view(enemies, 156 * side, 6.4, 2.5, 46, roll=-3 * side))
	film.sound(lead_in, "swing_heavy")
	return film, [*roots, camera()], dict(RootObjs=", ".join(f"Unit_{unit}" for unit in partners), leadIn=lead_in)


def boss_intro(figure):
	"""It lands, glares, and raises its weapon over its name."""
	film, colours = Film(), figure.style.colours()
	landing = figure.events("Appear", "CameraShakeing")[0]["time"]
	legs, body, face = vec(0, 1.1, 0), vec(0, 1.9, 0), figure.face("BattleIdle", 0)
	film.shot(0, 1.2, view(legs, -38, 3.9, 0.35, 52, 6), view(body, -28, 3.7, 0.4, 52, 3), ease=smooth)
	film.cue(landing, "Effect/Skill/Quake", scale=1.8)
	film.shake(landing, 0.16, 0.6)
	film.sound(landing, "quake")
	film.clip("unit", "Boss", 1.2, 0.9, kPlayAnimType="TurnStart")
	crown = face + (0, 0.15, 0)
	film.shot(1.2, 2.1, view(crown, -14, 3.6, face[1] - 0.5, 36, -8), view(crown, -3, 2.8, face[1] - 0.3, 34, -4))
	film.sound(1.25, figure.style.call)
	film.clip("unit", "Boss", 2.1, 2, kPlayAnimType="Win")
	film.shot(2.1, 4.1, view(body, 4, 3.6, 0.3, 52), view(body - (0, 0.25, 0), 16, 4.1, 0.6, 52))
	film.cue(2.5, "Director/Part/Charge", length=1.6, scale=1.7, **colours)
	film.shake(2.5, 0.07, 0.8)
	film.sound(2.5, "charge")
	return film, [camera(), *film.objects], dict(kShowBossName=True, kStartSecond=2.1, kEndSecond=3.8)


def boss_death(figure):
	"""Light breaks out of it while it sinks, then it bursts and dissolves."""
	film, colours = Film(), figure.style.colours()
	chest, heap = vec(0, 1.8, 0), vec(0, 0.6, 0)
	film.shot(0, 0.76, view(chest, -30, 3.9, 1.4, 46, 8), view(heap + (0, 0.4, 0), -18, 3.9, 1.2, 46, 4), ease=smooth)
	for k, place in enumerate([(0.5, 1.4, 0.6), (-0.6, 0.7, 0.7), (0.2, 0.4, 0.8)]):
		film.cue(0.05 + 0.22 * k, "Director/Part/Strike", pos=place, scale=0.6, **colours)
		film.sound(0.05 + 0.22 * k, "hit_heavy")
		film.shake(0.05 + 0.22 * k, 0.05, 0.22)
	# It falls to this side, and its hammer before it.
	film.shot(0.76, 2.65, view(heap + (-0.45, 0, 0.1), -62, 3.8, 1.4, 46), view(heap + (-0.3, 0.1, 0.4), -46, 4.8, 2.2, 48), ease=smooth)
	film.shake(1.08, 0.12)
	film.sound(1.08, figure.style.call)
	film.cue(1.7, "Director/Part/Blast", length=1.6, **colours)
	film.cue(2.0, "Director/Part/Blessing", **{**colours, "main": "5CD0F0", "motif": "glint"}, scale=1.5)
	film.shake(1.7, 0.16, 0.7)
	film.sound(1.7, "quake")
	return film, [camera(), *film.objects], dict(kPlayDissolve=True, kPlayDissolveTime=1.7, kPlayDissolveDuration=1.1)


def victory(figure):
	"""The hero's pose, which the others take up one by one; then the whole team, which moves aside for the result."""
	film, side, reach = Film(), figure.style.side, figure.reach("WinIdle", 0)
	room = max(abs(reach) - 0.5, 0)		# which the others leave for the hero's weapon
	places = [(x * side + (math.copysign(room, x * side) if x * side * reach > 0 else 0), z) for x, z in WIN_PLACES]
	middle = 0.4 * side + math.copysign(room / 2, reach)		# of a team of four
	chests, team = vec(middle, 1.08, 0), vec(middle, 0.76, -0.4)
	beside = vec(-1.30, 0.32, 0)	# the result's panels cover the right of the picture, and its verdict the top
	film.shot(0, 1.7, view(chests, 8 * side, 3.3, 0.9, 40, 3 * side), view(chests, 2 * side, 2.95, 1.0, 40, 1 * side), camera="kWinCamera")
	whole = view(team, 0, 5.4, 1.1, 34)
	film.shot(1.7, 2.8, view(team, 10 * side, 4.7, 0.8, 36), whole, camera="kWinCamera")
	# It looks aside instead of going there: seen at a slant, the front row would hide the one behind it.
	film.shot(2.8, 3.6, whole, view(team + beside, 0, 7.4, 1.7, 34), smooth, camera="kWinCamera")
	for k in range(1, len(places)):
		start = 0.22 * k - 0.1
		film.clip("unit", f"Ally{k}", start, figure.length("Win"), kPlayAnimType="Win", isSilent=True)	# the hero speaks alone
		film.clip("unit", f"Ally{k}", start + figure.length("Win"), 0.5, kPlayAnimType="WinIdle")
	film.length = 3.6
	film.cue(0.9, "Director/Part/Confetti", length=10)
	fields = dict(kWinLightRot=(24, -14 * side, 0), kReach=reach)
	roots = [element("object", name="kAllyRootTrList", pos=(x, 0, z), rot=(0, -5 * x, 0)) for x, z in places]
	return film, [camera(name="kWinCamera", priority=20, keepsWidth=True), *roots, *film.objects], fields
