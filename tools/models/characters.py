"""Who is who: the looks of the sample figures. A new figure costs one entry."""
from face import FaceLook
from figure import Character
from hair import HairLook
from wardrobe import Outfit
from weapons import WeaponLook

CHARACTERS = {c.name: c for c in (
	Character("101_sabre", "Class captain with a sabre"),
)}
