"""
The cut-scene of a third skill, on the stage Director/Part/SkillCutScene: the face, a flourish, and the skill's own clip
with slow motion before its last blow. The caster starts at the origin and looks along +z.
"""
from film import Film, element, smooth, use, vec, view

SKILL = "QuestSkill3"
FLOURISH_AT, ACTION_AT, DASH = 0.95, 1.9, 0.32		# seconds
ENEMY_LINE = 7
FLINCH, KNOCK_BACK = 1, 2
ENEMY_SLOTS = [(0, 0), (1.6, 0.7), (-1.6, 0.7), (3.1, 1.5), (-3.1, 1.5)]
MELEE_SLOTS = [(0, 0), (1.6, 0.7), (-1.0, 0.55), (3.1, 1.5), (-1.9, 1.6)]	# seen from the side, whoever is nearest must not fill the picture
OFFSTAGE = -40	# metres
ALLY_SLOTS = [(1.35, -0.9), (-1.35, -0.9), (2.6, -1.7), (-2.6, -1.7), (0.6, -2.4)]


class CutScene(Film):
	def __init__(self, figure, height):
		super().__init__()
		self.figure, self.style, self.manner = figure, figure.style, figure.manner(SKILL)
		self.size = max(height / 1.7, 1)		# of all distances
		self.headroom = 0.35 if height < 2.4 else 0		# metres: a pupil's target may be a guardian of twice the height
		self.spot = vec(0, 0, ENEMY_LINE - 1.5 * self.size if self.manner == "melee" else 0)	# where the skill is performed
		self.hits = []
		self.in_slots = []

		self.portrait()
		self.flourish()
		start = self.dash() if self.manner == "melee" else ACTION_AT
		self.perform(start)
		self.entrance = {"melee": start, "ranged": self.first_hit - 0.06, "support": self.last_hit}[self.manner]	# of the targets
		{"melee": self.film_melee, "ranged": self.film_ranged, "support": self.film_support}[self.manner](start)
		self.flash(self.length - 0.22, self.length, self.length + 1)

	def act(self, clip, start, length, **how):
		self.clip("animation", "Caster", start, length, play=clip, **how)

	def effect(self, time, name, **where):
		self.cue(time, "Director/Part/" + name, **self.style.colours(), **where)

	def flash(self, start, peak, end, alpha=0.4):
		"""A soft one: several a minute would hurt the eyes if the picture went white."""
		for time, value in {start: 0, peak: alpha, end: 0}.items():
			self.key("Camera/Frame/Flash", "color", time, (1, 0.96, 0.88, value))
		self.show("Camera/Frame/Flash", start, end - start)

	def portrait(self):
		"""The eyes close, and open on the target."""
		side, size = self.style.side, self.size
		back = size if self.style.speaks else 1.6 * size	# a guardian's crown and hammer need room
		self.act("TurnStart", 0, FLOURISH_AT, speed=0.7)
		aside = vec(0.13 * side * size, 0.03 if self.style.speaks else 0.2, 0)	# hands stay below the picture: so near, they would look clumsy
		first, last = self.figure.face("TurnStart", 0.2) + aside, self.figure.face("TurnStart", 0.55) + aside
		tilt = (self.style.rise - 0.6) * 0.3
		self.shot(0, FLOURISH_AT, view(first, 38 * side, 2.1 * back, first[1] + tilt, 24, -12 * side),
			view(last, 10 * side, 1.45 * back, last[1] + tilt, 24, -6 * side))
		self.flash(0, 0, 0.18)
		self.show("Camera/Frame/Banner", 0, FLOURISH_AT)
		self.key("Camera/Frame/Banner", "rotation", 0, (0, 0, 13 * side))
		self.key("Camera/Frame/Banner", "scale", 0, (side, 0.2, 1), "EaseOutBack")
		self.key("Camera/Frame/Banner", "scale", 0.3, (side, 1, 1))
		self.sound(0.02, "charge")
		if self.style.speaks:
			self.voice(0.5, self.figure.name + "/skill")

	def flourish(self):
		"""The whole figure in its circle of power."""
		side, size, rise = self.style.side, self.size, self.style.rise
		self.act("Win", FLOURISH_AT, ACTION_AT - FLOURISH_AT, in_=0.25, speed=1.15)
		chest = vec(0, 1.02 * size, 0)
		self.shot(FLOURISH_AT, ACTION_AT, view(chest, -65 * side, 2.2 * size, (0.25 + rise * 1.6) * size, 44, 8 * side),
			view(chest, -8 * side, 2.9 * size, (0.4 + rise * 1.2) * size, 42, 2 * side))
		self.effect(FLOURISH_AT, "Charge", scale=size, length=ACTION_AT - FLOURISH_AT)
		self.show("Camera/Frame/Rays", FLOURISH_AT, ACTION_AT - FLOURISH_AT)
		self.sound(FLOURISH_AT, "cast")

	def dash(self):
		side, size, end = self.style.side, self.size, ACTION_AT + DASH
		self.act("Dash", ACTION_AT, DASH)
		self.key("[caster]", "position", ACTION_AT, (0, 0, 0))
		self.key("[caster]", "position", end, self.spot)
		chest = vec(0, 0.9 * size, 0)
		self.shot(ACTION_AT, end, view(chest + (0, 0, 0.7), 70 * side, 2.9 * size, 0.7 * size, 42, -7 * side),
			view(chest + self.spot - (0, 0, 0.5), 95 * side, 2.9 * size, 0.7 * size, 42, -7 * side), ease=lambda t: t)
		self.show("Camera/Frame/Banner", ACTION_AT, DASH)
		self.sound(ACTION_AT, "swing_heavy")
		return end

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
			self.effect(time - 0.04, "Beam", length=0.45 if is_last else 0.12, pos=hand, to=vec(0, 1, ENEMY_LINE) - hand,
				width=0.5 if is_last else 0.2)
		if is_last:
			self.effect(time, "Blast", pos=(0, 0, ENEMY_LINE + 0.2))
			self.sound(time, "quake")
			self.flash(time - 0.03, time, time + 0.14, 0.35)
			self.show("Camera/Frame/Rays", time, 2)

	def film_melee(self, start):
		side, size, rise = self.style.side, self.size, self.style.rise
		wind_up = self.spot + vec(0, 1.25, 0.4) * size + (0, self.headroom, 0)
		back, wider = 1.6 * self.headroom, 20 * self.headroom
		self.shot(start, self.last_hit, view(wind_up, 135 * side, 3.0 * size + back, (0.4 + rise * 1.8) * size, 46 + wider, 5 * side),
			view(wind_up, 100 * side, 3.1 * size + back, (0.4 + rise * 1.2) * size, 44 + wider, -4 * side), ease=smooth)
		clash = vec(0, 0.7 + 0.35 * size + self.headroom, ENEMY_LINE - 0.6 * size)
		self.shot(self.last_hit, self.end, view(clash, 108 * side, 3.0 * size + back, 0.9, 46 + wider, -8 * side),
			view(clash, 124 * side, 2.6 + 1.9 * size, 1.2 + rise, 44 + wider, -2 * side))

	def film_ranged(self, start):
		side, cut = self.style.side, self.first_hit - 0.06
		chest = vec(0, 1.25, 0.2)
		self.shot(start, cut, view(chest, 62 * side, 2.5, 1.0, 38, 6 * side), view(chest, 28 * side, 2.0, 1.2, 38, 0))
		field = vec(0, 1.2, ENEMY_LINE * 0.6)
		landed, enemies = self.last_hit + 0.3, vec(0, 1.1 + self.headroom, ENEMY_LINE)
		self.shot(cut, landed, view(field, 170 * side, 7.4, 1.3, 32, -5 * side), view(field, 165 * side, 7.6, 1.5, 34, -2 * side), ease=smooth)
		self.shot(landed, self.end, view(enemies, 140 * side, 4.2, 0.7, 50, 6 * side), view(enemies, 155 * side, 5.0, 1.4, 48, 0))

	def film_support(self, start):
		side, rise = self.style.side, self.style.rise
		chest = vec(0, 1.25, 0)
		self.show("Camera/Frame/Rays", start, self.first_hit - start)	# the stage is empty until the team steps in
		self.shot(start, self.last_hit, view(chest, 42 * side, 2.7, 0.7 + rise * 1.4, 38, 6 * side), view(chest, 12 * side, 2.1, 1.2, 38, 0), ease=smooth)
		team = vec(0, 1.1, -0.6)
		self.shot(self.last_hit, self.end, view(team, 8 * side, 3.2, 1.1, 42), view(team, -12 * side, 5.6, 1.6 + rise, 40))

	def slots(self):
		"""Each with the effects that play on its target."""
		support = self.manner == "support"
		for k, (x, z) in enumerate(ALLY_SLOTS if support else MELEE_SLOTS if self.manner == "melee" else ENEMY_SLOTS):
			effects = []
			for n, (time, name) in enumerate(self.in_slots):
				self.show(f"Slot{k}/kTargetList/Cue{n}", time, 1.4)
				effects.append(use("Director/Part/" + name, name=f"Cue{n}", active=False, **self.style.colours()))
			place = (x * -self.style.side, 0, z if support else ENEMY_LINE + z)
			# The caster's own shots are no group pictures: the others step in when the camera turns to them.
			self.key(f"Slot{k}", "position", 0, (place[0], OFFSTAGE, place[2]), "Hold")
			self.key(f"Slot{k}", "position", self.entrance, place, "Hold")
			yield element("object", [element("object", effects, name="kTargetList")], name=f"Slot{k}", pos=place, rot=(0, 0 if support else 180, 0))

	def parts(self):
		"""What goes into the stage's template. Call it before the timeline is written."""
		return [element("field", self.hits, name="kAniEventList"), *self.slots(), *self.objects]
