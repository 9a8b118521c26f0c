"""
The kinds of each monster. They share its skeleton and clips and differ in colour, size and a prop, so that a player
tells them apart across a battlefield. The one without a name is the model that carries the clips.
"""
from dataclasses import dataclass


@dataclass
class Flavour:
	name: str = ""
	size: float = 1.25
	prop: str = "cap"
	body: str = "#ffd86a"
	foot: str = "#f0a83c"
	sauce: str = "#a8592a"


@dataclass
class Stuffing:
	name: str = ""
	size: float = 1.0
	prop: str = "bucket"
	sack: str = "#e6d3ac"
	mark: str = "#d8483f"
	wood: str = "#b97b48"
	tin: str = "#5f9ea8"


@dataclass
class Masonry:
	name: str = ""
	size: float = 1.0
	prop: str = "garden"
	stone: str = "#8f93a6"
	brass: str = "#d09a45"
	glow: str = "#6fe8ff"
	moss: str = "#7fae56"


@dataclass
class Joinery:
	name: str = ""
	size: float = 1.0
	prop: str = "lamp"
	wood: str = "#8a4436"
	front: str = "#e0a060"
	brass: str = "#f0bc50"
	shade: str = "#1f9a6c"
	glow: str = "#ffe49a"


@dataclass
class Enamel:
	name: str = ""
	size: float = 1.0
	enamel: str = "#2f9a94"
	copper: str = "#ea9858"
	cloth: str = "#d8484a"
	glow: str = "#ffb03a"


@dataclass
class Sackcloth:
	name: str = ""
	size: float = 1.0
	sack: str = "#d8b47a"
	mark: str = "#e0443c"
	wood: str = "#a8683c"
	cap: str = "#34407a"
	pencil: str = "#ffb82e"


PUDDINGS = (
	Flavour(),
	Flavour("strawberry", 1.40, "strawberry", "#ffb4c4", "#f57f9c", "#e0384f"),
	Flavour("coffee", 1.55, "cup", "#c08a5c", "#8a5634", "#fff1dc"),
	Flavour("tea", 1.10, "skewer", "#b4dc7c", "#78b45a", "#3f7f48"),
	Flavour("cook", 1.30, "toque", "#ffefc4", "#f0b060", "#d8484a"),
	# Those who have helped themselves in the kitchen.
	Flavour("fed", 1.62),
	Flavour("fedstrawberry", 1.78, "strawberry", "#ffb4c4", "#f57f9c", "#e0384f"),
	Flavour("fedcoffee", 1.94, "cup", "#c08a5c", "#8a5634", "#fff1dc"),
	Flavour("fedtea", 1.48, "skewer", "#b4dc7c", "#78b45a", "#3f7f48"),
	Flavour("oven", 1.70, "embers", "#ffb45a", "#b04a24", "#ff5a26"))

DUMMIES = (
	Stuffing(),
	Stuffing("cross", 1.14, "horns", "#d8584a", "#3a2a34", "#6e4430", "#5a5468"),
	Stuffing("clever", 0.96, "spectacles", "#6f8fdc", "#f0c850", "#d8b890", "#39468f"),
	Stuffing("nimble", 0.86, "bandana", "#7cc070", "#2f6a48", "#a89a58", "#2f8a5a"),
	Stuffing("padded", 1.06, "cushions", "#f4b8cc", "#5f78d8", "#c89468", "#5f78d8"),
	Stuffing("touchy", 0.98, "plasters", "#c8b0e0", "#e0503c", "#7a5468", "#7a5aa8"))

GUARDIANS = (
	Masonry(),
	Masonry("sleepy", 0.82, "nightcap", "#aaa2cc", "#c8b0d8", "#b8c8ff", "#e4dcf8"),
	Masonry("awake", 0.94, "alarm", "#d8bc90", "#4f9ad0", "#fff07a", "#f0d8a8"),
	Masonry("furious", 1.06, "flames", "#6a4448", "#c8503a", "#ffb03a", "#ff7a2a"),
	Masonry("study1", 0.78, "aerial", "#e4e9ee", "#3fb8a0", "#9cff8a", "#b8d8dc"),
	Masonry("shadow", 1.10, "wings", "#3a3454", "#6a4a9c", "#ff6ae0", "#5a3f88"),
	Masonry("great", 1.22, "halo", "#f2ead8", "#f0bc3c", "#ffffff", "#e05a6a"))

CATALOGUES = (Joinery(),)

STOVES = (Enamel(),)

HEAD_DUMMIES = (Sackcloth(),)
