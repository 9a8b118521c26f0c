"""
The cut-scene of a third skill, on the stage Director/Part/SkillCutScene: the face, a flourish, and the skill's own clip
with slow motion before its last blow. The caster starts at the origin and looks along +z.
"""
from film import Film, element, smooth, use, vec, view

SKILL = "QuestSkill3"
DASH = 0.3		# seconds
MELEE_LINE, RANGED_LINE = 7, 5.5	# where the targets stand
FLINCH, KNOCK_BACK = 1, 2
ENEMY_SLOTS = [(0, 0), (1.3, 0.5), (-1.3, 0.5), (2.5, 1.2), (-2.5, 1.2)]
MELEE_SLOTS = [(0, 0), (0.9, 1.35), (1.9, -0.4), (2.6, 1.6), (3.5, 0.3)]	# away from the camera, which is beside them
OFFSTAGE = -40	# metres
HEIGHT, HIPS = 5, 0.95	# of a view's numbers, and in metres
ALLY_SLOTS = [(1.0, -0.45), (-1.0, -0.45), (1.95, -0.95), (-1.95, -0.95), (0.5, -1.5)]


class CutScene(Film):
	"""What happens before the blow, and where the camera is for it, follows from the kind of blow."""

	def __init__(self, figure, height):
		super().__init__()
		self.figure, self.style, self.manner = figure, figure.style, figure.manner(SKILL)
		self.size = max(height / 1.7, 1)		# of all distances
		self.line = MELEE_LINE if self.manner == "melee" else RANGED_LINE
		self.spot = vec(0, 0, self.line - 1.5 * self.size if self.manner == "melee" else 0)	# where the skill is performed
		self.hits = []
		self.in_slots = []

		kind = "leap" if figure.hits(SKILL)[-1]["name"] == "slam" else "sweep" if self.manner == "melee" else self.manner
		steps, film = {
			"leap": ([(self.portrait, 0.9), (self.run, 0.7)], self.film_leap),
			"sweep": ([(self.stance, 0.75), (self.portrait, 0.9), (self.dash, DASH)], self.film_sweep),
			"ranged": ([(self.portrait, 0.9), (self.flourish, 0.85)], self.film_ranged),
			"support": ([(self.flourish, 0.95), (self.portrait, 0.9)], self.film_support)}[kind]
		start = 0
		for step, length in steps:
			step(start, start + length)
			start += length
		self.flash(0, 0, 0.18)
		if self.style.speaks:
			self.voice(0.4, self.figure.name + "/skill")
		self.perform(start)
		self.entrance = film(start)	# of the targets
		self.flash(self.length - 0.22, self.length, self.length + 1)

	def shot(self, start, end, first, last, *more, **how):
		"""Pupils wear skirts, so no camera is lower than their hips."""
		if self.style.speaks:
			for place in (first, last):
				place[HEIGHT] = max(place[HEIGHT], HIPS * self.size)
		super().shot(start, end, first, last, *more, **how)

	def act(self, clip, start, length, **how):
		self.clip("animation", "Caster", start, length, play=clip, **how)

	def effect(self, time, name, **where):
		self.cue(time, "Director/Part/" + name, **self.style.colours(), **where)

	def flash(self, start, peak, end, alpha=0.4):
		"""A soft one: several a minute would hurt the eyes if the picture went white."""
		for time, value in {start: 0, peak: alpha, end: 0}.items():
			self.key("Camera/Frame/Flash", "color", time, (1, 0.96, 0.88, value))
		self.show("Camera/Frame/Flash", start, end - start)

	def banner(self, start, end):
		side = self.style.side
		self.show("Camera/Frame/Banner", start, end - start)
		self.key("Camera/Frame/Banner", "rotation", start, (0, 0, 13 * side))
		self.key("Camera/Frame/Banner", "scale", start, (side, 0.2, 1), "EaseOutBack")
		self.key("Camera/Frame/Banner", "scale", start + 0.3, (side, 1, 1))

	def portrait(self, start, end):
		"""The eyes close, and open on the target."""
		side, size = self.style.side, self.size
		back = size if self.style.speaks else 1.6 * size	# a guardian's crown and hammer need room
		self.act("TurnStart", start, end - start, speed=0.7)
		aside = vec(0.13 * side * size, 0.03 if self.style.speaks else 0.2, 0)	# hands stay below the picture: so near, they would look clumsy
		first, last = self.figure.face("TurnStart", 0.2) + aside, self.figure.face("TurnStart", 0.55) + aside
		tilt = (self.style.rise - 0.6) * 0.3
		self.shot(start, end, view(first, 38 * side, 2.1 * back, first[1] + tilt, 24, -12 * side),
			view(last, 10 * side, 1.45 * back, last[1] + tilt, 24, -6 * side))
		self.banner(start, end)
		self.sound(start + 0.02, "charge")

	def flourish(self, start, end):
		"""The whole figure in its circle of power."""
		side, size, rise = self.style.side, self.size, self.style.rise
		self.act("Win", start, end - start, in_=0.25, speed=1.15)
		chest = vec(0, 0.95 * size, 0)
		self.shot(start, end, view(chest, -65 * side, 2.2 * size, (0.25 + rise * 1.6) * size, 44, 8 * side),
			view(chest, -8 * side, 2.7 * size, (0.4 + rise * 1.2) * size, 42, 2 * side))
		self.effect(start, "Charge", scale=size, length=end - start)
		self.show("Camera/Frame/Rays", start, end - start)
		self.sound(start, "cast")

	def stance(self, start, end):
		"""Before what is to come, from behind."""
		side, size = self.style.side, self.size
		self.act("BattleIdle", start, end - start)
		back = vec(-0.45 * side, 1.15, 0) * size
		self.shot(start, end, view(back, 158 * side, 2.9 * size, 0.3 * size, 50, 5 * side), view(back, 172 * side, 2.3 * size, 0.35 * size, 50))
		self.sound(start, "cast")

	def run(self, start, end):
		"""Towards the camera, which gives way."""
		side, size = self.style.side, self.size
		self.act("Dash", start, end - start)
		self.move(start, end)
		chest = vec(0, 0.85, 0) * size
		self.shot(start, end, view(chest, 16 * side, 2.8 * size, 0.3 * size, 46, -9 * side),
			view(chest + self.spot, 4 * side, 1.9 * size, 0.3 * size, 46, -4 * side), ease=lambda t: t)

	def dash(self, start, end):
		side, size = self.style.side, self.size
		self.act("Dash", start, end - start)
		self.move(start, end)
		chest = vec(0, 0.9 * size, 0)
		self.shot(start, end, view(chest + (0, 0, 0.7), 70 * side, 2.7 * size, 0.7 * size, 42, -7 * side),
			view(chest + self.spot - (0, 0, 0.5), 95 * side, 2.7 * size, 0.7 * size, 42, -7 * side), ease=lambda t: t)
		self.banner(start, end)

	def move(self, start, end):
		self.key("[caster]", "position", start, (0, 0, 0))
		self.key("[caster]", "position", end, self.spot)
		self.sound(start, "swing_heavy")

	def perform(self, start):
		"""Plays the skill's clip, and cues what its events ask for."""
		hits = self.figure.hits(SKILL)
		last = hits[-1]["time"]
		skipped = max(hits[0]["time"] - 0.75, 0)
		stretches = [(skipped, last - 0.16, 1.15), (last - 0.16, last - 0.06, 0.35), (last - 0.06, last + 0.02, 1),
			(last + 0.02, last + 0.1, 0.25), (last + 0.1, last + 0.5, 0.6)]		# from, to, speed

		def when(moment):
			return start + sum((min(max(moment, a), b) - a) / speed for a, b, speed in stretches)
		for a, b, speed in stretches:
			self.act(SKILL, when(a), when(b) - when(a), in_=a, speed=speed)
		self.first_hit, self.last_hit, self.end = when(hits[0]["time"]), when(last), when(last + 0.5)

		for event in self.figure.events(SKILL, "Sound"):
			self.sound(when(event["time"]), event["name"])
		for event in self.figure.events(SKILL, "Effect"):
			if event["name"] in ("slash", "whirl"):
				self.effect(when(event["time"]), "Sweep", pos=self.spot + vec(0, 1, 0.5) * self.size, scale=self.size,
					flat=event["name"] == "whirl")
		for hit in hits:
			self.land(when(hit["time"]), hit, hit is hits[-1])

	def land(self, time, hit, is_last):
		reaction = 0 if self.manner == "support" else KNOCK_BACK if is_last else FLINCH
		self.hits.append(element("item", Frame=time, HitAniType=reaction, HitPauseFrame=0.05))
		if self.manner == "support":
			self.effect(time, "Blessing", scale=1.25)
			self.in_slots.append((time, "Blessing"))
			self.sound(time, "heal")
			self.flash(time - 0.06, time, time + 0.25, 0.3)
			self.show("Camera/Frame/Rays", time, 2)
			return
		self.in_slots.append((time, "Strike"))
		self.sound(time, "hit_" + self.figure.name)
		self.shake(time, 0.14 if is_last else 0.05, 0.55 if is_last else 0.2)
		if self.manner == "ranged":
			hand = self.figure.bone("Bip001 Prop1" if hit["name"] == "shot_R" else "Bip001 Prop2", SKILL, hit["time"])
			self.effect(time - 0.04, "Beam", length=0.45 if is_last else 0.12, pos=hand, to=vec(0, 1, self.line) - hand,
				width=0.5 if is_last else 0.2)
		if is_last:
			self.effect(time, "Blast", pos=(0, 0, self.line + 0.2))
			self.sound(time, "quake")
			self.flash(time - 0.03, time, time + 0.14, 0.35)
			self.show("Camera/Frame/Rays", time, 2)

	def film_leap(self, start):
		"""Beside somebody in the air, never below, and down among the targets."""
		side, size, rise, cut = self.style.side, self.size, self.style.rise, self.first_hit - 0.05
		self.shot(start, cut, view(self.spot + vec(0, 1.0, 0) * size, 62 * side, 2.7 * size, 1.5 * size, 46, 8 * side),
			view(self.spot + vec(0, 1.3, 0) * size, 30 * side, 2.3 * size, 2.0 * size, 46, -6 * side))
		self.film_clash(cut, 90 * side, 108 * side, 0.3 + 0.6 * rise)
		return cut

	def film_sweep(self, start):
		"""Around the whirl, and below the last blow."""
		side, rise, cut = self.style.side, self.style.rise, self.last_hit - 0.34
		clash = self.clash()
		self.shot(start, cut, view(clash, 118 * side, 3.2 * self.size, (0.5 + 1.3 * rise) * self.size, 42, 6 * side),
			view(clash, 84 * side, 2.9 * self.size, (0.5 + 0.9 * rise) * self.size, 42, -3 * side), ease=smooth)
		self.film_clash(cut, 92 * side, 108 * side, 0.4)
		return start

	def clash(self):
		return vec(0, 0.8 * self.size, self.line - 0.7 * self.size)

	def film_clash(self, start, first, last, height):
		clash, side = self.clash(), self.style.side
		self.shot(start, self.end, view(clash, first, 2.6 * self.size, height * self.size, 42, -7 * side), view(clash, last, 3.1 * self.size, (height + 0.2) * self.size, 42, -1 * side))

	def film_ranged(self, start):
		"""Into the muzzle, over the shoulder for a burst, and with the last shot to where it lands."""
		side, impact = self.style.side, self.last_hit - 0.03
		burst = min(self.first_hit - 0.06, impact)
		chest = vec(0, 1.25, 0.2)
		self.shot(start, burst, view(chest, 62 * side, 2.5, 1.0, 38, 6 * side), view(chest, 22 * side, 2.0, 0.7, 38, 0))
		if len(self.hits) > 1:
			field = vec(0, 1.3, self.line * 0.4)
			self.shot(burst, impact, view(field, 162 * side, 4.3, 1.2, 40, -8 * side), view(field, 158 * side, 4.5, 1.2, 40, -4 * side), ease=smooth)
		enemies = vec(0, 0.8, self.line)
		self.shot(impact, self.end, view(enemies, 142 * side, 2.9, 0.4, 44, 7 * side), view(enemies, 156 * side, 3.6, 0.8, 44, 0))
		return burst

	def film_support(self, start):
		side, rise = self.style.side, self.style.rise
		chest = vec(0, 1.15, 0)
		self.show("Camera/Frame/Rays", start, self.first_hit - start)	# the stage is empty until the team steps in
		self.shot(start, self.last_hit, view(chest, 42 * side, 2.7, 0.5 + rise * 1.4, 38, 6 * side), view(chest, 12 * side, 2.1, 1.0, 38, 0), ease=smooth)
		team = vec(0, 0.85, -0.5)
		self.shot(self.last_hit, self.end, view(team, 14 * side, 2.9, 0.5, 42, 3 * side), view(team, -10 * side, 3.6, 0.8 + 0.6 * rise, 42))
		return self.last_hit

	def slots(self):
		"""Each with the effects that play on its target."""
		support = self.manner == "support"
		for k, (x, z) in enumerate(ALLY_SLOTS if support else MELEE_SLOTS if self.manner == "melee" else ENEMY_SLOTS):
			effects = []
			for n, (time, name) in enumerate(self.in_slots):
				self.show(f"Slot{k}/kTargetList/Cue{n}", time, 1.4)
				effects.append(use("Director/Part/" + name, name=f"Cue{n}", active=False, **self.style.colours()))
			place = (x * -self.style.side, 0, z if support else self.line + z)
			# The caster's own shots are no group pictures: the others step in when the camera turns to them.
			self.key(f"Slot{k}", "position", 0, (place[0], OFFSTAGE, place[2]), "Hold")
			self.key(f"Slot{k}", "position", self.entrance, place, "Hold")
			yield element("object", [element("object", effects, name="kTargetList")], name=f"Slot{k}", pos=place, rot=(0, 0 if support else 180, 0))

	def parts(self):
		"""What goes into the stage's template. Call it before the timeline is written."""
		return [element("field", self.hits, name="kAniEventList"), *self.slots(), *self.objects]
