"""
The summon's cut-scenes. An invitation flies through the night into the gate, whose light climbs from blue over violet to gold
as far as the best result deserves; the gate bursts, and the cards come out. Then each unit or weapon has its entrance.
"""
import math
from collections import defaultdict

from film import Film, element, smooth, use, vec, view

RARITIES = {"Rare": dict(main="3F8CFF", light="C8E6FF", dark="0A1445", motif="glint"),
	"Epic": dict(main="A04CFF", light="F2D0FF", dark="1C0A3C", motif="glint"),
	"Legend": dict(main="FF9E1E", light="FFF2B8", dark="3C1608", motif="star")}
GATE = vec(0, 2.45, 0)
ARRIVAL, BURST = 1.9, 4.2		# seconds
INK, WHITE = (0.04, 0.05, 0.086), (1, 1, 1)


def sprite(name, picture, size, order, children=(), **more):
	return element("object", children, name=name, class_="SpriteRenderer", picture=f"Director/Picture/{picture}.png", size=size, sortingOrder=order, **more)


def out(t):
	return 1 - (1 - t) ** 3


class Show(Film):
	"""A film with a camera of its own, and with groups of tracks among which the game chooses."""

	def __init__(self):
		super().__init__()
		self.variants = defaultdict(lambda: defaultdict(list))		# tracks by group and variant

	@staticmethod
	def heard(time, path):
		return element("sound", [element("clip", start=time, length=0.2, SndType="SE", kAudioClip=f"Sound/{path}.ogg")], name="Sound")

	@staticmethod
	def shown(target, start, end):
		return element("activation", [element("clip", start=start, length=end - start)], name=target, target=target)

	def hear(self, time, path):
		self.variants[None][None].append(self.heard(time, path))

	def veil(self, *keys):
		"""(time, colour, opacity) of what covers the whole picture. Between two at opacity 0 it is not drawn."""
		for time, color, opacity in keys:
			self.key("Camera/Veil", "color", time, (*color, opacity))
		for (start, _, first), (end, _, last) in zip(keys, keys[1:]):
			if first or last:
				self.show("Camera/Veil", start, end - start + (0.1 if end == self.length else 0))

	def move(self, target, property, start, end, path, steps=16):
		for step in range(steps + 1):
			self.key(target, property, start + (end - start) * step / steps, path(step / steps))

	def made(self, address, component, wrap="None", camera="Camera", field_of_view=40, has_figure=False, **fields):
		"""Gives the files by address. All variants but "Low" are muted until the game says otherwise. A figure has a camera of its own, which
		draws it finer than the rest."""
		loose = self.variants.pop(None, {None: []})[None]
		groups = [element("group", [element("group", tracks, name=name, muted=name != "Low") for name, tracks in variants.items()], name=group)
			for group, variants in self.variants.items()]
		veil = sprite("Veil", "plain", (1.2, 0.6), 60, pos=(0, 0, 0.2), active=False, **(dict(layer="Player") if has_figure else {}))
		lens = element("object", name=camera, class_="Camera", order=3, fieldOfView=field_of_view, clearMode="Color", background="$ink",
			cullingMask="Director" if has_figure else "Director Player")
		near = [element("object", name="UnitCamera", class_="Camera", order=4, fieldOfView=field_of_view, clearMode="Depth", cullingMask="Player")] if has_figure else []
		yield address + ".timeline", self.timeline(False, loose + ([element("group", groups, name="Grade_Division")] if groups else []))
		yield address + ".prefab", element("object", [element("object", [lens, *near, veil], name="Camera"), *self.objects], name=address.split("/")[-1],
			class_=component + " TimelinePlayer", layer="Director", file=address + ".timeline", wrap=wrap, **fields)


class GateShow(Show):
	def __init__(self, length, mood, messenger):
		super().__init__()
		self.objects.append(use("Director/Part/GateStage", mood=mood))
		self.shot(0, ARRIVAL + 0.2, view((1.2, 9, 0), 180, 14, 2), view(GATE, 180, 11, 1.7), smooth)
		self.shot(ARRIVAL + 0.2, BURST, view(GATE, 180, 11, 1.7), view(GATE, 180, 7, 2.2, roll=-3), lambda t: t * t)
		self.shot(BURST, length, view(GATE, 180, 8.5, 2.3), view(GATE, 180, 11.4, 2.45))
		self.shake(ARRIVAL, 0.05)
		self.shake(BURST - 0.4, 0.03)
		self.shake(BURST, 0.16, 0.6)
		self.veil((0, WHITE, 0), (BURST - 0.12, WHITE, 0), (BURST, WHITE, 1), (BURST + 0.3, WHITE, 0), (length - 0.3, INK, 0), (length, INK, 1))
		self.moons()
		self.messengers(messenger)
		self.lights()
		self.glass()
		self.objects.append(sprite("Dim", "plain", (30, 16), -10, pos=(0, 2, -1.5), active=False))
		self.show("Dim", BURST, length)
		self.key("Dim", "color", BURST, (*INK, 0))
		self.key("Dim", "color", BURST + 0.8, (*INK, 0.6))

	def moons(self):
		for name, picture, size in (("High", "moon_full", 26), ("Low", "moon_thin", 18)):
			self.objects.append(sprite("Moon" + name, picture, (size, size), -80, pos=(10, 27, 38), facesCamera=True, active=False))
			self.variants["Grade_Moon"][name].append(self.shown("Moon" + name, 0, BURST))

	def messengers(self, picture):
		"""Each comes its own way."""
		ways = {"Highest": ((1, 13, 0), (1, 9, -5)), "High": ((-6, 11, 0), (8, 9, -3)), "Medium": ((8, 11.5, 0), (-7, 8, -3)), "Low": ((-6, 8, 0), (3, 12, -4))}
		for name, (start, bend) in ways.items():
			target = "Messenger" + name
			self.objects.append(use("Director/Part/Messenger", name=target, picture=picture, active=False))
			self.move(target, "position", 0, ARRIVAL, lambda t: (1 - t) ** 2 * vec(*start) + 2 * t * (1 - t) * vec(*bend) + t * t * GATE, 30)
			self.move(target, "rotation", 0, ARRIVAL, lambda t: (0, 0, 22 * math.sin(t * 9)), 30)
			self.move(target, "scale", ARRIVAL - 0.35, ARRIVAL, lambda t: 1 - 0.85 * t, 1)
			self.variants["Grade_WantedPoster"][name].append(self.shown(target, 0, ARRIVAL))
		self.hear(0.3, "Fx/Battle/Common/heal")

	def lights(self):
		for name, colours in RARITIES.items():
			self.objects.append(use("Director/Part/GateLight", name="Light" + name, pos=GATE, active=False, **colours))
		sounds = ("Fx/Battle/Common/cast", "UI/confirm", "Fx/Battle/Common/bell")
		for name, starts in {"High": (ARRIVAL, 2.7, 3.4), "Middle": (ARRIVAL, 3.0), "Low": (ARRIVAL,)}.items():
			for rarity, sound, start, end in zip(RARITIES, sounds, starts, (*starts[1:], self.length + 1)):
				self.variants["Grade_SpeedLightning"][name] += [self.shown("Light" + rarity, start, end), self.heard(start, sound)]
		self.hear(BURST - 0.95, "Fx/Battle/Common/charge")

	def glass(self):
		self.objects.append(sprite("Cracks", "cracks", (3.3, 3.3), -35, pos=GATE, active=False))
		self.show("Cracks", BURST - 0.4, 0.4)
		self.move("Cracks", "scale", BURST - 0.4, BURST - 0.2, lambda t: 0.4 + 0.6 * t, 1)
		for name, colours, count in (("High", RARITIES["Legend"], 110), ("Low", RARITIES["Rare"], 45)):
			self.objects.append(use("Director/Part/GateBurst", name="Glass" + name, pos=GATE, count=count, active=False, main=colours["main"], light=colours["light"]))
			self.variants["Grade_BrokenGlass"][name].append(self.shown("Glass" + name, BURST, self.length))
		self.hear(BURST - 0.4, "Fx/Battle/Common/block")
		self.hear(BURST, "Fx/Battle/Common/quake")

	def emerge(self, target, start, place, scale):
		"""Out of the gate, with a turn, and then it hovers."""
		self.show(target, start, self.length)
		self.move(target, "position", start, start + 0.6, lambda t: GATE + (place - GATE) * out(t))
		self.key(target, "position", self.length, place + vec(0, 0.08, 0))
		self.move(target, "rotation", start, start + 0.6, lambda t: (0, 0, 200 * (1 - out(t))))
		self.move(target, "scale", start, start + 0.6, lambda t: scale * (0.1 + 0.9 * out(t)))

	def card(self, name, start, place, scale):
		"""The spawner stays on: activating it is what makes its sound."""
		self.objects.append(element("object", [element("object", name="kSpawnerList", class_="FSound", kTrigger="OnEnable")], name=name, active=False))
		self.show(name + "/kSpawnerList", start, self.length)
		self.emerge(name, start, place, scale)


CARD_STEP = vec(1.55, -2.15, 0)		# to the next column and row


def ten_units():
	show = GateShow(7.3, "night", "letter")
	for k in range(10):
		show.card(f"Card{k}", BURST + 0.05 + 0.05 * k, vec((k % 5 - 2) * CARD_STEP[0], 3.5 + k // 5 * CARD_STEP[1], -3), 1)
	show.hear(5.2, "UI/reward")
	return show.made("Director/Gacha/drt_gacha", "UnitGachaDirector", camera="kGachaCamera", openTime=5.2, openStep=0.12, cardStep=CARD_STEP)


def one_unit():
	show = GateShow(6.6, "night", "letter")
	show.card("kSpawnerOne", BURST + 0.05, GATE + (0, 0, -3), 1.9)
	show.hear(5.3, "UI/reward")
	return show.made("Director/Gacha/drt_gacha_single", "UnitGachaDirector", camera="kGachaCamera", kIsOnce=True, openTime=5.3)


def weapons():
	show = GateShow(5.8, "ember", "key")
	show.objects.append(element("object", [sprite("Glow", "glow", (3, 3), 0, color="FFE9C090"), sprite("Emblem", "arms", (1.8, 1.8), 1)], name="Arms", active=False))
	show.emerge("Arms", BURST + 0.05, GATE + (0, 0, -3), 1.9)
	return show.made("Director/Gacha_Weapon/Gacha_Weapon_single", "UnitWeaponGachaDirector")


def podiums(**more):
	return [use("Director/Part/Podium", name=f"k{name}BottomEffect", active=False, **colours, **more) for name, colours in RARITIES.items()]


def unit_intro():
	"""From what the hands hold up to the face, which is never out of the picture; then the whole figure, right of the banner."""
	show, cut = Show(), 1.1
	show.shot(0, cut, view((0, 1.08, 0), -30, 2.0, 0.8, roll=-6), view((0, 1.38, 0), 10, 1.6, 1.3, roll=3), smooth)
	show.shot(cut, 6, view((0.42, 1.15, 0), 12, 2.3, 1.0), view((0.64, 1.08, 0), -4, 3.0, 0.95))
	show.veil((0, WHITE, 0.7), (0.25, WHITE, 0), (cut - 0.08, WHITE, 0), (cut, WHITE, 0.85), (cut + 0.25, WHITE, 0))
	show.hear(cut, "Fx/Battle/Common/cast")
	falling = use("Effect/Part/Rising", picture="star", rate=9, area=(7, 1, 3), speed=-0.7, life=(3, 4), size=(0.06, 0.14), loops=True, pos=(0.5, 2.6, -1.8))
	rising = use("Effect/Part/Rising", picture="bubble", rate=9, area=(7, 1, 3), speed=0.6, life=(3, 4), size=(0.06, 0.2), loops=True, pos=(0.5, 0.2, -1.8))
	show.objects += [element("object", name="CharLight", class_="Light", color="FFF6EA", intensity=1.15), element("object", podiums(), name="kUnitPos"),
		element("object", [falling], name="kRndTypeObjs"), element("object", [rising], name="kRndTypeObjs")]
	return show.made("Director/GachaIntro/Prefab/Gacha_Spown", "UnitGachaIntroDirector", "Hold", field_of_view=36, has_figure=True, CharLight="CharLight", speakTime=cut + 0.4)


def weapon_intro():
	show = Show()
	show.shot(0, 6, view((0.5, 1.2, 0), 0, 2.6, 1.2), view((0.7, 1.05, 0), 0, 3.45, 1.05))
	show.veil((0, WHITE, 0.7), (0.3, WHITE, 0))
	show.objects += podiums()
	return show.made("Director/Gacha_Weapon_Intro/Gacha_Weapon_Spown", "UnitWeaponGachaIntroDirector", "Hold", field_of_view=36)


def box():
	"""It drops, rattles, and blows its lid."""
	show, landed, opens, length = Show(), 0.35, 1.6, 2.8
	middle = vec(0, 0.9, 0)
	show.shot(0, opens, view(middle, 0, 4.6, 1.2), view(middle, 0, 3.5, 1.1), smooth)
	show.shot(opens, length, view(middle, 0, 3.5, 1.1), view(middle, 0, 4.6, 1.3))
	show.shake(landed, 0.05)
	show.shake(opens, 0.08)
	show.objects += [use("Director/Part/Podium", **RARITIES["Epic"]), element("object", [sprite("Body", "present", (1.7, 1.7), 5, pos=(0, 0.74, 0)),
		sprite("Lid", "present_lid", (1.7, 1.7), 6, pos=(0, 0.74, 0))], name="Box")]
	show.move("Box", "position", 0, landed, lambda t: (0, 3 * (1 - t * t), 0))
	for time, scale in ((landed, (0.92, 1.1, 1)), (landed + 0.08, (1.2, 0.78, 1)), (landed + 0.25, (1, 1, 1)), (opens - 0.25, (1, 1, 1)),
			(opens - 0.04, (1.22, 0.76, 1)), (opens + 0.05, (0.9, 1.15, 1)), (opens + 0.25, (1, 1, 1))):
		show.key("Box", "scale", time, scale)
	show.move("Box", "rotation", 0.65, opens - 0.2, lambda t: (0, 0, 11 * math.sin(t * 8 * math.pi) * math.sqrt(t)), 32)
	show.move("Box/Lid", "position", opens, opens + 0.6, lambda t: (0.9 * t, 0.74 + 3 * out(t), 0))
	show.move("Box/Lid", "rotation", opens, opens + 0.6, lambda t: (0, 0, -120 * t))
	show.cue(opens, "Director/Part/Blast", length, scale=0.55, **RARITIES["Legend"])
	show.cue(opens, "Director/Part/Confetti", length)
	show.veil((0, WHITE, 0), (opens - 0.05, WHITE, 0), (opens, WHITE, 0.8), (opens + 0.25, WHITE, 0), (length - 0.25, INK, 0), (length, INK, 1))
	for time, sound in ((landed, "Fx/Battle/Common/land"), (0.65, "Fx/Battle/Common/charge"), (opens, "UI/reward")):
		show.hear(time, sound)
	return show.made("Director/Gacha_Box/Gacha_Box", "Director")


def cards():
	for rarity, (name, colours) in enumerate(RARITIES.items(), 3):
		stem = "Director/Gacha/FX/Prefabs/FX_Gacha_" + name
		yield stem + ".prefab", use("Director/Part/CardClosed", name="Closed" + name, main=colours["main"])
		yield stem + "_Bottom.prefab", use("Director/Part/CardOpen", name="Open" + name, rarity=rarity, main=colours["main"], light=colours["light"],
			sparks=(6, 18, 40)[rarity - 3], radiant=rarity > 3)


def files():
	for make in (ten_units, one_unit, weapons, unit_intro, weapon_intro, box, cards):
		yield from make()
