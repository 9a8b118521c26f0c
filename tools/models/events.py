"""
Writes a figure's two binary event files from the events of its clips. A clip only says when something happens and
what it is called; the tables here say what the battle makes of it. game/characters/EventFile.h reads the result.
"""
import struct
from dataclasses import dataclass
from motion import RATE

VERSION = 111
BEHAVIOURS = {"Effect": 0, "Attack": 1, "Projectile": 2, "CameraShakeing": 4, "AirBorneStart": 10, "AirBorneEnd": 11, "KnockBackStart": 12, "KnockBackEnd": 13}
HIT_SMALL, KNOCK_BACK, DOWN, AIR_BORNE, SLASH_LEFT, SLASH_RIGHT, AIR_BORNE_HIT, AIR_BORNE_END = 1, 2, 4, 8, 16, 32, 64, 128
SHAKES = {"Default": (0, 0.16, 0.05), "Axis_Y": (2, 0.28, 0.09)}	# type, seconds, power
CROSS_FADE_SECONDS = 0.12

# By the name of a blow: the target's reaction, its reaction when the blow ends a great skill, the hit pause in seconds.
BLOWS = {
	"right": (SLASH_LEFT, KNOCK_BACK, 0.06), "left": (SLASH_RIGHT, KNOCK_BACK, 0.06), "down": (HIT_SMALL, DOWN, 0.08),
	"up": (HIT_SMALL, AIR_BORNE, 0.06), "thrust": (HIT_SMALL, KNOCK_BACK, 0.06), "whirl": (SLASH_LEFT, KNOCK_BACK, 0.04),
	"slam": (HIT_SMALL, DOWN, 0.10), "quake": (HIT_SMALL, DOWN, 0.10), "support": (0, 0, 0.0),
	"rocket": (HIT_SMALL, AIR_BORNE, 0.05),
	"shot_R": (HIT_SMALL, KNOCK_BACK, 0.03), "shot_L": (HIT_SMALL, KNOCK_BACK, 0.03), "arrow": (HIT_SMALL, KNOCK_BACK, 0.05),
	"spell": (HIT_SMALL, AIR_BORNE, 0.05), "book": (HIT_SMALL, KNOCK_BACK, 0.05), "caramel": (HIT_SMALL, HIT_SMALL, 0.05), "card": (HIT_SMALL, KNOCK_BACK, 0.04)}
GREAT_SKILLS = ("QuestSkill2", "QuestSkill3", "QuestSkill4", "RelationSkill")


@dataclass
class Anchor:
	"""A template and where it appears: at a bone, or with "None" at the feet. Offsets are those of a pupil."""
	template: str
	bone: str = "None"
	offset: tuple = (0, 0, 0)
	attach: bool = False
	rides: bool = False		# turned with its bone instead of its owner, and plays to its end when the clip stops
	lasts: bool = False		# through all passes of a looping clip

	def flags(self):
		return f"{self.attach},{not self.rides},{self.rides},,{self.lasts},{self.rides}"

	def fields(self, size):
		return f"{self.template}.prefab,{self.bone},{'|'.join(f'{v * size:.3g}' for v in self.offset)},0|0|0"


# The weapons that leave a ribbon in the air.
SWUNG = ("sabre", "hammer", "pan", "scythe", "greatsword", "spear", "dagger", "fan", "baton", "spade", "minutehand", "brush")
RIGHT_HAND, LEFT_HAND = "Bip001 Prop1", "Bip001 Prop2"
EFFECTS = {
	"block": Anchor("Effect/Common/Block", offset=(0, 1.05, 0.4)),
	"dust": Anchor("Effect/Common/Dust"),
	"slash": Anchor("Effect/Common/Slash", offset=(0, 1.0, 0.75)),
	"sparkle": Anchor("Effect/Common/Sparkle"),
	"boil": Anchor("Effect/Skill/Boil", offset=(0, 0, 0.5)),
	"cast": Anchor("Effect/Skill/Cast", RIGHT_HAND, (0, 0.2, 0.35)),
	"gather": Anchor("Effect/Skill/Gather", RIGHT_HAND, (0, 0.3, 0), attach=True),
	"fizz": Anchor("Effect/Skill/Fizz", RIGHT_HAND, (0, 0.2, 0.35)),
	"kindle": Anchor("Effect/Skill/Kindle", RIGHT_HAND, (0, 0.3, 0), attach=True),
	"loose": Anchor("Effect/Skill/Loose", LEFT_HAND, (0, 0, 0.15)),
	"muzzle_R": Anchor("Effect/Skill/Muzzle", RIGHT_HAND, (0, 0.06, 0.28)),
	"muzzle_L": Anchor("Effect/Skill/Muzzle", LEFT_HAND, (0, 0.06, 0.28)),
	"quake": Anchor("Effect/Skill/Quake", offset=(0, 0, 0.7)),
	"rally": Anchor("Effect/Skill/Rally"),
	"ready": Anchor("Effect/Skill/Ready"),
	"splash": Anchor("Effect/Skill/Splash", offset=(0, 0.3, 0.9)),
	"smoke": Anchor("Effect/Skill/Smoke", "Bip001 Spine2", (0.335, 0.87, -0.21), attach=True, lasts=True),		# of the stove's chimney
	"steam": Anchor("Effect/Skill/Steam", "Bip001 Spine2", (0.335, 0.87, -0.21)),
	"whirl": Anchor("Effect/Skill/Whirl", offset=(0, 1.0, 0)),
	**{f"{weapon}_{hand}": Anchor(f"Effect/Sweep/{weapon.title()}", "weapon_" + hand, attach=True, rides=True) for weapon in SWUNG for hand in "RL"}}
PROJECTILES = {
	"arrow": Anchor("Effect/Projectile/Arrow", LEFT_HAND),
	"shot_R": Anchor("Effect/Projectile/Shot", RIGHT_HAND, (0, 0.06, 0.25)),
	"shot_L": Anchor("Effect/Projectile/Shot", LEFT_HAND, (0, 0.06, 0.25)),
	"spell": Anchor("Effect/Projectile/Spell", RIGHT_HAND, (0, 0.2, 0.35)),
	"rocket": Anchor("Effect/Projectile/Rocket", RIGHT_HAND, (0, 0.2, 0.35)),
	"book": Anchor("109_momo/Projectile/Book", RIGHT_HAND, (0, 0.2, 0.35)),		# the weapon itself, so it lies with its owner
	"caramel": Anchor("Effect/Projectile/Caramel", "Bip001 Neck", (0, 0, 0.6)),
	"card": Anchor("Effect/Projectile/Card", LEFT_HAND, (0, 0, 0.2))}

SOUND_FOLDER = "Sound/Fx/Battle/Common/"
# AniSound.csv plays these already.
TABLE_SOUNDS = {("Die", "fall"), ("Appear", "land")}


def integer(value):
	return struct.pack("<i", value)


def texts(items):
	return b"".join(integer(len(raw)) + raw for raw in (item.encode() for item in items))


def state_block(name, clip):
	fade = min(CROSS_FADE_SECONDS / clip["length"], 0.5)	# a share of the clip
	block = struct.pack("<64s64sfffifffi", name.encode(), name.encode(), clip["length"] * RATE, 0, 0, 0, fade, 0, 1, clip["showWeapon"])
	return integer(len(block)) + block


def staged(name, clip):
	"""The clip's events, with what each blow does to its target, and the launches and pushes that follow from them."""
	events = [dict(e) for e in clip["events"] if e["kind"] not in ("Sound", "Foot")]
	hits = [e for e in events if e["kind"] in ("Attack", "Projectile")]
	is_in_air = False
	for hit in hits:
		def then(kind, delay, **fields):
			events.append(dict(kind=kind, name="", time=min(hit["time"] + delay, clip["length"] - 0.05), **fields))
		plain, great, pause = BLOWS[hit["name"]]
		is_last = hit is hits[-1]
		is_finisher = is_last and name.startswith(GREAT_SKILLS)
		hit.update(reaction=great if is_finisher else plain, pause=pause * (1.6 if is_finisher else 1))
		if hit["kind"] == "Projectile":		# it arrives whenever it does, so its target reacts on the spot
			continue
		if is_in_air:		# these pauses count frames
			hit.update(reaction=AIR_BORNE_END if is_last else AIR_BORNE_HIT, pause=3, height=0.12)
			if is_last:
				then("AirBorneEnd", 0.1)
		elif hit["name"] == "up" and not is_last:
			is_in_air = True
			then("AirBorneStart", 0.02, frames=4, height=0.7, distance=-0.1)
		elif is_finisher and great == KNOCK_BACK:
			hit.update(reaction=HIT_SMALL)
			then("KnockBackStart", 0.02, frames=5, distance=-0.9)
			then("KnockBackEnd", 0.35)
	return sorted(events, key=lambda e: e["time"])


def frame_event(number, event, size):
	kind, name = event["kind"], event["name"]
	shake, projectiles, effects = (0, 0.0, 0.0), [], []
	if kind == "Projectile":
		projectiles = [PROJECTILES[name].fields(size)]
	elif kind == "Effect":
		effects = [f"{EFFECTS[name].fields(size)},{EFFECTS[name].flags()}"]
	elif kind == "CameraShakeing":
		shake = SHAKES[name]
	# The end frame is the duration of a launch or push. Any other event would fire on every physics step until then.
	frames, height, distance, reaction, pause = (event.get(field, 0) for field in ("frames", "height", "distance", "reaction", "pause"))
	head = struct.pack("<iffffiififf?", number, event["time"] * RATE, frames, height, distance, BEHAVIOURS[kind], reaction, pause, *shake, False)
	return head + b"".join(integer(len(items)) + texts(items) for items in (projectiles, [], effects, [], []))


def event_file(clips, size):
	"""clips: the extras of each clip by its name; size: the figure's against a pupil's."""
	out = integer(VERSION) + integer(len(clips))
	for name, clip in clips.items():
		events = staged(name, clip)
		out += state_block(name, clip) + integer(len(events))
		out += b"".join(frame_event(k, e, size) for k, e in enumerate(events))
	return out


def sound_file(clips):
	out = integer(VERSION) + integer(len(clips))
	for name, clip in clips.items():
		# One event for each frame: the reader lets a later event of the same frame replace the earlier one's sounds.
		frames = {}
		for e in clip["events"]:
			if e["kind"] == "Foot":
				frames.setdefault(e["time"], []).append(SOUND_FOLDER + "step.ogg,1")
			elif e["kind"] == "Sound" and (name, e["name"]) not in TABLE_SOUNDS:
				frames.setdefault(e["time"], []).append(f"{SOUND_FOLDER}{e['name']}.ogg,1")
		out += state_block(name, clip) + integer(len(frames))
		for k, (time, sounds) in enumerate(frames.items()):
			out += struct.pack("<ifii", k, time * RATE, len(sounds), 0) + texts(sounds)
	return out
