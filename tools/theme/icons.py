"""Icons of items, artifacts, skills, buffs, goods and marks, and the rarity frames. Each function yields (address, drawing)."""

import math

from art import Drawing, lit, mix, shaded

GOLD, BRONZE, SILVER, PAPER = "#ffc233", "#d98a52", "#b9c6de", "#f4e3c1"
RED, ORANGE, GREEN, TEAL, BLUE, SKY, VIOLET, PINK = "#ff5d5d", "#ff9440", "#56d364", "#35d0c0", "#4a9dff", "#6fd8ff", "#b26bff", "#ff7fb6"
SPRITE = "Atlas/Theme.atlas/"

ATTRIBUTES = {1: ("fire", "Destruction"), 2: ("cog", "Technique"), 3: ("feather", "Agility"), 4: ("yin-yang", "Balance")}
CLASSES = {1: ("broadsword", RED), 2: ("checked-shield", BLUE), 3: ("health-normal", GREEN)}
WEEKDAYS = {1: ("moon", "#c9b8ff"), 2: ("small-fire", RED), 3: ("drop", BLUE), 4: ("oak-leaf", GREEN), 5: ("gold-bar", GOLD),
            6: ("ringed-planet", BRONZE), 7: ("sun", ORANGE)}
STATS = {"hp": ("hearts", PINK), "atk": ("broadsword", RED), "def": ("checked-shield", BLUE), "crate": ("on-target", ORANGE),
         "chmg": ("spiky-explosion", GOLD), "res": ("bolt-shield", VIOLET), "acc": ("eye-target", SKY), "evd": ("dodging", GREEN)}
RARITIES = ("Common", "Common", "Uncommon", "Rare", "Epic", "Legend", "Boss")  # by number; 0 is what has none

ITEMS = {
    101001: ("folded-paper", PAPER), 101002: ("notebook", GREEN), 101003: ("scroll-unfurled", GOLD),
    101011: ("kebab-spit", RED), 101012: ("cookie", "#e0a868"), 101013: ("jelly-beans", GREEN), 101014: ("bowl-of-rice", PAPER),
    104003: ("white-book", BLUE), 104004: ("book-cover", VIOLET), 104005: ("spell-book", GOLD), 107010: ("discussion", VIOLET),
    109001: ("powder", TEAL), 109002: ("ringing-bell", BRONZE), 110001: ("clover", GREEN), 115001: ("pencil-ruler", BLUE),
    106001: ("sport-medal", SKY), 116001: ("star-medal", GOLD), 117001: ("love-letter", PINK), 117002: ("key", GOLD),
    112001: ("id-card", SKY), 118001: ("two-coins", PINK), 120001: ("sandwich", "#ffcf87"),
}
STAMPS = {111001: ("crossed-swords", ORANGE), 111002: ("magic-gate", BLUE), 111003: ("linked-rings", PINK), 111004: ("falling-star", VIOLET)}
ARTIFACTS = [("perspective-dice-six-faces-random", SILVER), ("crystal-shine", RED), ("crystal-cluster", GREEN), ("emerald", BLUE),
             ("topaz", ORANGE), ("mineral-heart", PINK), ("rupee", SKY), ("diamond-ring", GOLD), ("gem-pendant", VIOLET)]
PARTS = {"Power_Alpha": "Weapon", "Health_Alpha": "Head", "Shield_Alpha": "Shield", "Power_Beta": "Hand", "Health_Beta": "Body",
         "Shield_Beta": "Shoes", "Module_Alpha": "Acce1", "Module_Beta": "Acce2"}
SETS = {"Life": ("fried-eggs", GOLD), "Offense": ("megaphone", RED), "Defense": ("book-pile", BLUE), "Speed": ("running-shoe", GREEN),
        "Critical_Rate": ("pencil", ORANGE), "Destroy": ("fountain-pen", PINK), "Accuracy": ("magnifying-glass", SKY),
        "Resistance": ("headphones", VIOLET)}

# By figure: its colour, and its four skills.
SKILLS = {
    101: ("#f0524f", "saber-slash", "pointy-sword", "sunset", "flying-flag"),
    120: ("#5aa2e8", "ice-spear", "ice-shield", "ice-skate", "cold-heart"),
    102: ("#7d6bff", "sparkles", "falling-star", "fairy-wand", "star-swirl"),
    103: ("#3f8cf0", "crossed-pistols", "bullseye", "heavy-bullets", "crosshair"),
    104: ("#f58a33", "hammer-drop", "flat-hammer", "hammer-nails", "gears"),
    118: ("#ff3d8b", "large-paint-brush", "paint-roller", "palette", "paint-bucket"),
    117: ("#2b8267", "night-sleep", "hourglass", "clockwise-rotation", "running-shoe"),
    105: ("#49b85c", "acorn", "berries-bowl", "arrow-cluster", "windy-stripes"),
    114: ("#d9482f", "stopwatch", "stamper", "love-letter", "umbrella"),
    106: ("#22b5c4", "spear-hook", "cape", "sprint", "thumb-up"),
    113: ("#e0592b", "saucepan", "steak", "fire-bowl", "eating"),
    107: ("#5a5fd6", "envelope", "secret-door", "thrown-daggers", "night-sky"),
    108: ("#7f93b5", "sword-slice", "sword-spin", "quake-stomp", "meditation"),
    109: ("#f573a8", "syringe", "coffee-mug", "stethoscope", "sticking-plaster"),
    116: ("#1fb3a6", "boot-stomp", "trumpet", "drum", "metronome"),
    110: ("#b98446", "shield-bash", "closed-doors", "castle", "oak"),
    115: ("#5c9a4a", "flower-pot", "barrel", "trench-spade", "earth-worm"),
    111: ("#9350c9", "bookmarklet", "coins-pile", "silence", "spectacles"),
    112: ("#ee6fc9", "handheld-fan", "flower-twirl", "musical-notes", "ballerina-shoes"),
    119: ("#eda21c", "flint-spark", "match-head", "firework-rocket", "explosive-materials"),
    201: ("#e8a72f", "jelly", "spinning-top", "dripping-honey", "slime"),
    202: ("#a07a55", "wood-stick", "clockwise-rotation", "wood-pile", "scarecrow"),
    301: ("#c08a2e", "bell-shield", "gong", "sound-waves", "ancient-columns"),
    302: ("#1f9a6c", "stamper", "id-card", "silence", "headphones"),
    303: ("#e0703a", "ladle", "hot-meal", "cooking-pot", "chef-toque"),
    304: ("#d8583f", "pencil", "notebook", "checklist", "target-dummy"),
}
BONDS = ("sushis", "conversation", "owl", "basket", "check-mark", "candle-light", "jelly")
AURAS = {"ATK": STATS["atk"], "DEF": STATS["def"], "HP": STATS["hp"], "CRI_RATE": STATS["crate"], "SPD": ("wingfoot", GREEN)}

STAT_BUFFS = {"Atk": "broadsword", "Def": "checked-shield", "Spd": "wingfoot", "CriRate": "on-target", "CriDmg": "spiky-explosion",
              "CriRes": "bolt-shield", "Acc": "eye-target", "Evd": "dodging"}
BUFFS = {"HealTurn": "heart-plus", "Strengthen": "biceps", "DmgBlock": "shieldcomb", "DmgBlockCount": "shield-echoes",
         "DmgReflect": "shield-reflect", "AllyProtection": "surrounded-shield", "DeBuffBlock": "umbrella", "CountAttack": "sword-clash",
         "Shield": "shield", "ShieldHp": "healing-shield", "ShieldAtk": "spiked-shield", "ShieldDef": "edged-shield",
         "Athanasia": "angel-wings", "Stealth": "hood", "OverCharge": "battery-100", "BloodBond": "chained-heart"}
DEBUFFS = {"Poison": "poison-bottle", "Stun": "knocked-out-stars", "Freeze": "snowflake-2", "Sleep": "night-sleep",
           "ActiveSkillBlock": "sword-break", "PassiveSkillBlock": "padlock", "Provocation": "angry-eyes", "HealRateDown": "heart-minus",
           "BuffBlock": "interdiction", "Weaken": "cracked-shield", "PoisonDmg": "poison-gas", "Bleeding": "droplets", "Confuse": "spiral-bloom",
           "Restraint": "crossed-chains", "Burn": "flame", "ElecShock": "electric", "BleedingDmg": "claw-slashes", "BurnDmg": "fire-ring",
           "BloodMark": "paw-print", "Target": "targeted", "Monboss": "crown", "Dispositionboss": "calendar", "Absorb": "vortex"}
ACCOUNT_OPTIONS = {
    "AOUp_Stage_UnitExp_0": ("graduate-cap", SKY), "AOUp_Stage_Gold_0": ("two-coins", GOLD), "AOUp_TicketRegen_MaxCnt_1": ("power-lightning", GREEN),
    "AOUp_Stage_MultiMaxCnt_0": ("stack", VIOLET), "AOUp_Stage_RewardValue_0": ("present", PINK), "AOUp_TicketDaily_MaxCnt_2": ("ticket", BLUE),
    "AODn_Stage_APCost_0": ("battery-50", TEAL), "AODn_Equip_UnEquipPrice_0": ("unplugged", ORANGE), "AODn_Equip_LvUpCost_0": ("anvil", SILVER),
    "AOUp_School_DepartmentRewardValue_0": ("briefcase", BRONZE), "AOUp_School_DonationRewardValue_0": ("piggy-bank", PINK),
    "AOUp_Stage_TacticsRewardValue_0": ("chess-knight", RED),
}
GOODS = {"Gold": ("two-coins", GOLD), "Cash": ("cut-diamond", SKY), "TCash": ("fire-gem", VIOLET), "AcademyCoin": ("crown-coin", ORANGE),
         "DesireGacha": ("star-key", PINK), "Ticket": ("power-lightning", "#c6ee3c"), "CampusDungeon": ("ticket", BLUE),
         "Arena": ("trophy-cup", ORANGE), "AcademyHeart": ("hearts", PINK), "AcademyRaid": ("war-pick", RED), "AutoBattle": ("wingfoot", GREEN)}
# A heap: the glyph, its colour, and how many of it.
STORE = {
    "pack_lunch": ("meal", ORANGE, 1), "pack_workshop": ("toolbox", RED, 1), "pack_coach": ("whistle", SKY, 1), "pack_level": ("cake-slice", PINK, 1),
    "pack_notes": ("notebook", GREEN, 2), "pack_invite": ("love-letter", PINK, 1), "pack_core": ("wooden-crate", TEAL, 1), "pack_training": ("biceps", ORANGE, 1),
    "pack_step_1": ("present", GREEN, 1), "pack_step_2": ("present", BLUE, 2), "pack_step_3": ("present", VIOLET, 3),
    "pack_choice": ("card-pick", TEAL, 1), "pack_own": ("school-bag", ORANGE, 1), "monthly_1": ("calendar", SKY, 1),
    "monthly_2": ("calendar-half-year", GOLD, 1), "gems_1": ("cut-diamond", SKY, 1), "gems_2": ("cut-diamond", SKY, 2),
    "gems_3": ("cut-diamond", SKY, 3), "gems_4": ("cut-diamond", SKY, 5), "tokens_1": ("fire-gem", VIOLET, 1), "tokens_2": ("fire-gem", VIOLET, 3),
    "gold_1": ("two-coins", GOLD, 1), "gold_2": ("coins", GOLD, 2), "gold_3": ("open-treasure-chest", GOLD, 1),
    "pass_1": ("boarding-pass", GOLD, 1), "surprise_1": ("party-popper", PINK, 1), "surprise_2": ("balloons", RED, 1),
}
HEAPS = {1: [(0, 0, 1)], 2: [(0.2, -0.08, 0.7), (-0.14, 0.1, 0.8)], 3: [(0, -0.16, 0.68), (-0.25, 0.16, 0.58), (0.25, 0.16, 0.58)],
         5: [(-0.28, -0.16, 0.46), (0.28, -0.16, 0.46), (-0.32, 0.24, 0.46), (0.32, 0.24, 0.46), (0, 0.06, 0.72)]}
REWARDS = {"pack_choice": ("card-pick", TEAL), "tower_box": ("locked-chest", VIOLET), "arena_box": ("chest", ORANGE),
           "Item_StepUPS_Reward_01": ("locked-chest", GREEN), "Item_StepUPS_Reward_02": ("locked-chest", BLUE),
           "Item_StepUPS_Reward_03": ("locked-chest", VIOLET)}  # the odds of the boxes 311 to 313 below
# Boxes by the name of their picture, and the groups that have a colour of their own.
BOXES = {"RandomReward": ("locked-chest", (1, 311, 312, 313)), "PackageReward": ("present", (1, 300, 301, 302, 303, 330)),
         "SelectReward": ("card-pick", (1, 320))}
GRANTS = {"Monthly_Icon_1": ("calendar", SKY), "Monthly_Icon_2": ("calendar-half-year", GOLD), "Monthly_Icon_Default": ("calendar", SILVER),
          "GRL_Login_Icon": ("stamper", PINK), "Relation_Option_Icon": ("linked-rings", PINK)}
CAMPAIGNS = {"ExpUP": ("graduate-cap", SKY), "GoldUP": ("two-coins", GOLD), "RewardValue": ("present", PINK),
             "UnequipCost": ("unplugged", ORANGE), "UpgradeCost": ("anvil", SILVER), "EnergyCost": ("power-lightning", GREEN)}
RANKS = ("F", "E", "D", "C", "B", "A", "A+", "S", "SS", "SSS")


class Icons:
    def __init__(self, glyphs, colors):
        self.glyphs, self.colors = glyphs, colors

    def all(self):
        for family in (self.items, self.artifacts, self.skills, self.buffs, self.store, self.kinds, self.teams, self.ranks, self.marks, self.frames, self.slots, self.layouts):
            yield from family()

    def attribute(self, number):
        glyph, name = ATTRIBUTES[number]
        return glyph, self.colors["attribute" + name]

    def rarity(self, number):
        return self.colors["rarity" + RARITIES[number]]

    # Styles ---------------------------------------------------------------------------------------------------------

    def thing(self, glyph, color, size=128):
        return Drawing(self.glyphs, size).thing(glyph, size / 2, size * 0.49, size * 0.84, color)

    def medal(self, glyph, color, size, corners=0, turn=0):
        middle = size / 2
        return Drawing(self.glyphs, size).plate(middle, middle, middle, color, corners, turn).emblem(glyph, middle, middle, size * 0.54, color)

    def tagged(self, glyph, color, tag, tag_color):
        """A thing with a small medal in its corner that tells it from its kin."""
        return self.thing(glyph, color).plate(96, 34, 30, tag_color).emblem(tag, 96, 34, 34, tag_color)

    def tile(self, glyph, color, size=128, has_rays=False):
        middle = size / 2
        art = Drawing(self.glyphs, size)
        art.box(art.linear(color, shaded(color, 0.5), to=(0.4, 1))).glow(middle, middle * 0.9, size * 0.62, lit(color), 0.6)
        if has_rays:
            art.rays(middle, middle, size, "#ffffff", 0.14)
        art.emblem(glyph, middle, middle, size * 0.68, color).clip(size * 0.19)
        return art.edge(art.linear((lit(color), 0.9), (color, 0.5)), size * 0.19, size * 0.025)

    @staticmethod
    def arrow(art, is_up):
        unit = art.width / 64
        points = [(49, 34), (61, 48), (54, 48), (54, 60), (44, 60), (44, 48), (37, 48)]
        return art.polygon([(x * unit, (y if is_up else 94 - y) * unit) for x, y in points], "#9dff7a" if is_up else "#ffd84d",
                           f'stroke="#14102a" stroke-width="{4 * unit}" stroke-linejoin="round" paint-order="stroke"')

    @staticmethod
    def plus(art):
        art.plate(98, 30, 27, GREEN)
        for thickness, color in ((15, shaded(GREEN, 0.3)), (8, "#ffffff")):
            art.add(f'<path d="M98 17V43M85 30H111" stroke="{color}" stroke-width="{thickness}" stroke-linecap="round"/>')
        return art

    # Families -------------------------------------------------------------------------------------------------------

    def items(self):
        for row, look in ITEMS.items():
            yield f"Icon/Item/{row}", self.thing(*look)
        for row, look in STAMPS.items():
            yield f"Icon/Item/{row}", Drawing(self.glyphs, 128).plate(64, 64, 60, look[1], 10).emblem(look[0], 64, 64, 66, look[1])
        for grade in range(2, 6):
            color = self.rarity(grade)
            yield f"Icon/Item/{102999 + grade}", self.thing("stamper", color).thing("round-star", 94, 34, 54, GOLD).letters(str(grade), 94, 36, 26, GOLD)
        for number in ATTRIBUTES:
            glyph, color = self.attribute(number)
            for step, metal in ((1, BRONZE), (2, GOLD)):
                badge = Drawing(self.glyphs, 128).plate(64, 64, 60, metal, 4 + 2 * step).plate(64, 64, 37, color)
                yield f"Icon/Item/{105000 + number * 10 + step}", badge.emblem(glyph, 64, 64, 42, color)
            yield f"Icon/Item/{107000 + number}", self.tagged("checklist", PAPER, glyph, color)
        for day, look in WEEKDAYS.items():
            yield f"Icon/Item/{108000 + day}", self.tagged("calendar", mix(look[1], PAPER, 0.5), *look)
        for name, look in GOODS.items():
            yield SPRITE + "Goods_" + name, self.thing(*look, 56)
        yield SPRITE + "ico_AcademyCommunityPoint", self.thing("graduate-cap", SKY, 56)
        yield "Icon/Weapon/Weapon_Default", self.thing("swords-emblem", SILVER)

    def artifacts(self):
        """The shape tells the part, the colour the set or the weekday."""
        looks = {0: ARTIFACTS[0]}
        for number, (_, color) in zip((1, 2, 3, 4, 5, 6, 8, 9), SETS.values()):
            looks.update({number * 100 + part: (ARTIFACTS[part][0], color) for part in range(1, 7)})
        for day, (_, color) in WEEKDAYS.items():
            looks.update({90000 + day * 100 + part: (ARTIFACTS[part][0], color) for part in (7, 8)})
        for number, (glyph, color) in looks.items():
            art = Drawing(self.glyphs, 128).glow(64, 64, 64, color, 0.5).thing(glyph, 64, 63, 100, color)
            yield f"Icon/Artifacts/core_{number}", art.sparkle(100, 26, 13).sparkle(24, 96, 8)
        for (part, socket), (glyph, _) in zip(PARTS.items(), ARTIFACTS[1:]):
            yield SPRITE + "ico_Core_" + part, self.thing(glyph, SILVER, 40)  # a place has no colour: cores of every set fit it
            yield SPRITE + "ico_Equipment_" + socket, Drawing(self.glyphs, 48).glyph(glyph, 24, 24, 44, "#ffffff")  # tinted where it is used
        for name, look in SETS.items():
            yield SPRITE + "EquipmentSet_" + name, self.medal(*look, 36, 4, 45)

    def skills(self):
        for figure, (color, *glyphs) in SKILLS.items():
            for place, glyph in enumerate(glyphs, 1):
                is_passive = place == 4
                tile = lambda: self.tile(glyph, mix(color, "#5b6480", 0.4) if is_passive else color, has_rays=place == 3)
                yield f"Icon/SkillIcon/{figure}_{place}", tile()
                if figure < 200 and place in (2, 3):  # as a pupil's own weapon improves them
                    yield f"Icon/SkillIcon/{figure}_{place}_plus", self.plus(tile().edge(GOLD, 24, 7))
        for number, glyph in enumerate(BONDS, 1):
            yield f"Icon/SkillIcon/bond_{number}", self.tile(glyph, mix(PINK, ORANGE, number / 8), has_rays=True).edge(GOLD, 24, 5)
        for stat, look in AURAS.items():
            yield "Icon/SkillIcon/leader_" + stat, self.tile(*look).thing("crown", 100, 26, 40, GOLD, 20)

    def buffs(self):
        good, bad = "#2f86e8", "#dc3d55"
        for stat, glyph in STAT_BUFFS.items():
            yield f"Icon/BuffDebuff/{stat}Up", self.arrow(self.tile(glyph, good, 64), True)
            yield f"Icon/BuffDebuff/{stat}Down", self.arrow(self.tile(glyph, bad, 64), False)
        for kinds, color in ((BUFFS, good), (DEBUFFS, bad)):
            for name, glyph in kinds.items():
                yield "Icon/BuffDebuff/" + name, self.tile(glyph, color, 64)
        for name, look in ACCOUNT_OPTIONS.items():
            yield "Icon/AccountBuffDebuff/" + name, self.arrow(self.medal(*look, 128), name.startswith("AOUp"))

    def store(self):
        for name, (glyph, color, count) in STORE.items():
            art = Drawing(self.glyphs, 256).glow(128, 128, 128, color, 0.55)
            for x, y, size in HEAPS[count]:
                art.thing(glyph, 128 + x * 200, 128 + y * 200, size * 176, color, x * 40)
            yield "Icon/Store/" + name, art.sparkle(214, 44, 18).sparkle(36, 70, 11).sparkle(226, 190, 9)
        for step in range(1, 6):
            for state, color in (("Now", GOLD), ("Base", self.colors["mute"])):
                yield SPRITE + f"icoStepUpPackNum{state}{step}", Drawing(self.glyphs, 56).plate(28, 28, 27, color, 6).letters(str(step), 28, 28, 30, color)
        art = Drawing(self.glyphs, 128, 16)
        yield "UI/Mask/Shade_Side", art.box(art.linear(*((self.colors["ink"], alpha) for alpha in (0.7, 0.5, 0.1, 0)), to=(1, 0)))
        for name, look in REWARDS.items():
            yield "Icon/RewardIcon/" + name, self.thing(*look)

    def kinds(self):
        """An attribute is always round, a class a hexagon, a weekday a diamond."""
        for number in ATTRIBUTES:
            glyph, color = self.attribute(number)
            for name, size in ((f"UnitType_{number}", 40), (f"Slot_UnitType_{number}", 28), (f"ico_UnitTypeLarge_{number}Sel", 80)):
                yield SPRITE + name, self.medal(glyph, color, size)
            yield SPRITE + f"UnitType2_{number}", self.thing(glyph, color, 40)
            gauge = Drawing(self.glyphs, 16, border=7)
            yield SPRITE + f"gauge_GreatHallStatusType{number}", gauge.box(gauge.linear(lit(color), color), 7)
            yield SPRITE + f"gauge_GreatHallStatusType{number}EFF", Drawing(self.glyphs, 16, border=7).box(lit(color), 7).edge("#ffffff", 7, 2)
        yield SPRITE + "gaugeBg_GreatHallStatus", Drawing(self.glyphs, 16, border=7).box(self.colors["line"], 7)
        for number, look in CLASSES.items():
            yield SPRITE + f"UnitProperty_{number}", self.medal(*look, 40, 6)
            yield SPRITE + f"BookUnitProperty_{number}", self.thing(*look, 56)
        for day, (glyph, color) in WEEKDAYS.items():
            yield SPRITE + f"ico_DisPosition_{day}", self.thing(glyph, color, 48)
            yield SPRITE + f"ico_DisPosition_Off_{day}", self.thing(glyph, mix(color, self.colors["mute"], 0.6), 40)
            yield SPRITE + f"Slot_UnitDisPosition_{day}", self.medal(glyph, color, 36, 4)
            yield SPRITE + f"Slot_UnitDisPosition_{day}_s", self.medal(glyph, color, 28, 4)
        yield SPRITE + "UnitDisPosition_All", self.medal("infinity", SILVER, 36, 4)
        for stat, look in STATS.items():
            yield SPRITE + "ico_greathall_" + stat, self.thing(*look, 44)
        for road, look in {"Atk": ("crossed-swords", RED), "Def": ("stone-wall", BLUE), "Hp": ("shaking-hands", GREEN)}.items():
            yield SPRITE + f"ico_{road}Road", self.thing(*look, 48)
        for number, look in enumerate((("envelope", SKY), ("calendar", GREEN), ("trophy-cup", GOLD), ("megaphone", ORANGE),
                                       ("party-popper", PINK), ("ringing-bell", BRONZE), ("present", VIOLET))):
            yield SPRITE + f"ico_MailBox_0{number}", self.medal(*look, 48)
        for number, glyph in enumerate(("mailed-fist", "heart-plus", "stopwatch", "cracked-shield", "hourglass", "stone-wall",
                                        "sword-break", "heart-minus", "skull-crack"), 1):
            yield SPRITE + f"ico_BattleChallenge_0{number}", self.medal(glyph, mix(ORANGE, VIOLET, number / 10), 40, 5)

    def teams(self):
        """Before and after a battle: a team's attribute bonus, stars, and the switches of lists."""
        for number in ATTRIBUTES:
            glyph, color = self.attribute(number)
            for ending in ("2", "3") if number == 4 else ("All",):
                art = Drawing(self.glyphs, 48).plate(24, 24, 24, GOLD if ending != "2" else SILVER, 10).plate(24, 24, 18, color)
                yield SPRITE + f"UnitType_{number}_{ending}", art.emblem(glyph, 24, 24, 21, color)
        for name, is_lit in (("UnitType_5_All", True), ("UnitType_None", False)):
            art = Drawing(self.glyphs, 48)
            for number, (x, y) in zip(ATTRIBUTES, ((24, 11), (37, 24), (24, 37), (11, 24))):
                art.plate(x, y, 10, mix(self.attribute(number)[1], self.colors["line"], 0 if is_lit else 0.6), 4)
            yield SPRITE + name, art
        for name, color in (("ico_BattleMapStar", GOLD), ("ico_BattleMapStar_Bg", self.colors["line"]), ("mark_challenge_star", VIOLET)):
            yield SPRITE + name, self.thing("round-star", color, 72)
        for name, color in (("btnSquareBk", self.colors["line"]), ("btnSquareBkSelected", "#05d0de")):
            art = Drawing(self.glyphs, 48, border=13)
            yield SPRITE + name, art.box(mix(self.colors["surface"], color, 0.2), 12).edge(color, 12, 2)
        yield SPRITE + "mark_funnel", Drawing(self.glyphs, 24).polygon([(2, 3), (22, 3), (14.5, 12), (14.5, 22), (9.5, 19), (9.5, 12)], "#ffffff")
        yield SPRITE + "mark_order", Drawing(self.glyphs, 24).add(
            '<path d="M3 5h18M3 12h12M3 19h6" stroke="#ffffff" stroke-width="3.5" stroke-linecap="round"/>')

    def ranks(self):
        for rank, text in enumerate(RANKS, 1):
            color = self.rarity((rank + 1) // 2)
            for ending, size in (("", 48), ("_B", 80), ("_S", 32)):
                art = Drawing(self.glyphs, size).plate(size / 2, size / 2, size / 2, color, 6)
                yield SPRITE + f"ico_Rank{rank}{ending}", art.letters(text, size / 2, size / 2, size * (0.66 - 0.11 * len(text)), color)
        for tier, (glyph, color) in enumerate((("rank-1", BRONZE), ("rank-2", SILVER), ("rank-3", GOLD), ("crown", SKY)), 1):
            for stars in range(6 if glyph != "crown" else 1):	# of the five steps below the next emblem
                art = Drawing(self.glyphs, 80).thing("laurels", 40, 42, 70, color).plate(40, 37, 25, color, 5, 180).emblem(glyph, 40, 36, 25, color)
                for star in range(stars):
                    art.thing("round-star", 40 + 13 * (star - (stars - 1) / 2), 71, 15, GOLD)
                yield SPRITE + f"ico_ArenaTier_{tier}" + (f"_{stars}" if stars else ""), art
        for place, color in enumerate((GOLD, SILVER, BRONZE), 1):
            art = Drawing(self.glyphs, 240, 42)
            yield SPRITE + f"baseArenaRankBg{place}", art.box(art.linear((color, 0.4), (color, 0), to=(1, 0)), 6)
        yield from self.tower()

    def tower(self):
        """Landings, their marks and the stairs between them. Floors with a ranking are golden."""
        mute = self.colors["mute"]
        for kind, glyph, color in (("Base", "castle", BLUE), ("5F", "ringing-bell", GOLD)):
            art = Drawing(self.glyphs, 48, border=17).box(self.colors["surface"], 16)
            yield SPRITE + "btnTowerFloor" + kind, art.box(art.linear((color, 0.08), (color, 0.3)), 16).edge(mix(color, mute, 0.5), 16, 2)
            yield SPRITE + "icoTowerClear" + kind, self.medal(glyph, color, 96, 6)
            yield SPRITE + "icoTowerNotClear" + kind, self.medal(glyph, mix(color, mute, 0.75), 56, 6)
        steps = [(0, 64), (0, 50)] + [(21 * (step + side), 50 - 16 * step) for step in range(4) for side in (0, 1)] + [(84, 20), (26, 64)]
        for name, color in (("On", GOLD), ("Off", self.colors["line"])):
            art = Drawing(self.glyphs, 84, 64)
            yield SPRITE + "icoTowerStairs" + name, art.polygon(steps, art.linear(lit(color), shaded(color)))

    def marks(self):
        """Frames of the player's picture."""
        for number, (color, glyph) in enumerate(((SILVER, None), (GREEN, "clover"), (VIOLET, "round-star"), (GOLD, "crown")), 1):
            art = Drawing(self.glyphs, 128)
            art.box("none", 26, 5, f'stroke="{shaded(color, 0.3)}" stroke-width="10"')
            art.box("none", 26, 5, f'stroke="{art.linear(lit(color), shaded(color))}" stroke-width="6"')
            yield f"Icon/User/frame_{number}", art.thing(glyph, 22, 22, 36, color, -20) if glyph else art

    def frames(self):
        """Nine-slice sprites, so that they fit every size: a ground lies behind a picture, a rim in front of it."""
        def ground(color, strength):
            art = Drawing(self.glyphs, 48, border=15)
            return art.box(self.colors["surface"], 14).box(art.linear((color, strength * 0.1), (color, strength * 0.4), (color, strength)), 14)

        def rim(color, art=None, thickness=2.5):
            art = art or Drawing(self.glyphs, 48, border=15)
            return art.edge(art.linear(lit(color), color), 14, thickness)

        for number in range(len(RARITIES)):
            color, strength = self.rarity(number), min(0.25 + 0.12 * number, 0.85)
            yield SPRITE + f"Itemfrm_{number}", rim(mix(color, self.colors["line"], 0.3 if number else 0.8), ground(color, strength), 2)
            if number == 0:
                continue
            yield SPRITE + f"Charfrm_{number}", rim(color)
            yield SPRITE + f"Charfrm_BG_{number}", ground(color, strength)
            yield SPRITE + f"CharPiecefrm_{number}", rim(color).polygon([(2, 14), (14, 2), (14, 14)], color)
            yield SPRITE + f"Corefrm_{number}", rim(color, thickness=3.5)
            yield SPRITE + f"Weaponfrm_{number}_m", rim(color, ground(color, strength * 0.8), 3)
        yield SPRITE + "Charfrm_Boss", rim(self.rarity(6), thickness=4)
        yield SPRITE + "CharPiecefrm_BG_1", ground(self.colors["mute"], 0.4)
        yield SPRITE + "Itemfrm_SmithyRandom", Drawing(self.glyphs, 48, border=15).edge(SILVER, 14, 2.5).sparkle(8, 8, 7)
        for name, color in (("frm_Unit_CoreSlot", TEAL), ("frm_Unit_WeaponSlotBG", ORANGE), ("frm_Unit_EquipmentSlot", self.colors["line"]), ("UserMarkBg", BLUE)):
            yield SPRITE + name, ground(color, 0.3)
        for number, color in enumerate((self.rarity(5), self.rarity(4), self.rarity(3)), 1):
            yield SPRITE + f"Portalfrm_{number}", rim(color, ground(color, 0.7))
        for number, color in enumerate((GOLD, SILVER, BRONZE, self.colors["line"]), 1):
            yield SPRITE + f"Rankfrm_{number}", rim(color, ground(color, 0.5), 2)

    def slots(self):
        """What the shared rows show besides a thing's own icon."""
        def blank(size, border=None):
            return Drawing(self.glyphs, size, border=border)

        ink, mute = self.colors["ink"], self.colors["mute"]
        for name, (glyph, groups) in BOXES.items():
            for group, color in zip(groups, (BRONZE, GREEN, BLUE, VIOLET, PINK, GOLD)):
                yield f"Icon/RewardIcon/{name}_{group}", self.thing(glyph, color)
        for name, look in GRANTS.items():
            yield "Icon/RewardIcon/" + name, self.thing(*look)
        for name, color in (("UserExp", SKY), ("CharExp", GREEN)):
            yield SPRITE + "Goods_" + name, blank(56).plate(28, 28, 27, color, 6).letters("EXP", 28, 28, 17, color)
        for name, look in CAMPAIGNS.items():
            yield SPRITE + "GC_" + name, self.arrow(self.medal(*look, 40), not name.endswith("Cost"))
        for stat, look in AURAS.items():
            yield SPRITE + "leader_" + stat, self.medal(*look, 28, 5)
        yield SPRITE + "leader_none", self.medal("interdiction", mute, 28, 5)
        for number in range(1, 10):
            yield SPRITE + f"SkillSlotNumber{number}", blank(26).plate(13, 13, 13, self.colors["line"]).letters(str(number), 13, 13, 16, SILVER)
        for name, color in (("frmSkillico", mute), ("frm_CutSceneSkillico", GOLD)):
            art = blank(48, 18).box(ink, 17)
            yield SPRITE + name, art.edge(art.linear(lit(color), color), 17, 2.5)
        for name, color in (("frm_TurnAlly", BLUE), ("frm_TurnEnemy", RED)):
            yield SPRITE + name, blank(84).plate(42, 42, 42, color, 4)
        for name, color in (("baseStat_Up", GREEN), ("baseStat_Down", RED)):
            yield SPRITE + name, blank(48, 18).box(mix(ink, color, 0.14), 17).edge(color, 17, 2)
        yield "Icon/Char/MainSlot/None", blank(96).add(f'<path d="M48 32v32M32 48h32" stroke="{mute}" stroke-width="6" stroke-linecap="round"/>')
        yield "Icon/Char/MainSlot/None_SelectImpossible", blank(96).glyph("interdiction", 48, 48, 44, self.colors["line"])
        yield "UI/Mask/Mask_Pause_Dia", blank(192).polygon([(96, 10), (182, 96), (96, 182), (10, 96)], "#ffffff",
                                                           'stroke="#ffffff" stroke-width="16" stroke-linejoin="round"')
        yield SPRITE + "slot_select", blank(48, 19).edge(self.colors["accent"], 18, 4)
        yield SPRITE + "slot_cover", blank(48, 15).box(ink, 14, more='opacity="0.68"')
        yield SPRITE + "slot_plate", blank(26, 12).add(f'<path d="M0 0h26v14a12 12 0 0 1-12 12h-2a12 12 0 0 1-12-12z" fill="{ink}" opacity="0.55"/>')
        yield SPRITE + "stat_row", blank(24, 9).box("#ffffff", 8, more='opacity="0.05"')
        for number in range(1, 6):
            yield SPRITE + f"mark_rarity_{number}", blank(26).plate(13, 13, 11, self.rarity(number), 4)
        yield SPRITE + "mark_right", blank(24).polygon([(19, 12), (6, 21), (6, 3)], "#ffffff", 'stroke="#ffffff" stroke-width="3" stroke-linejoin="round"')
        for name, color in (("frmLoginbonusDay", self.colors["line"]), ("frmLoginbonusToDay", self.colors["accent"])):
            art = blank(48, 17).box(self.colors["surface"], 16)
            yield SPRITE + name, art.box(art.linear((color, 0.4), (color, 0.08)), 16).edge(color, 16, 2.5)
        yield SPRITE + "mark_stamp", blank(96).plate(48, 48, 46, GREEN, 12).emblem("check-mark", 48, 48, 48, GREEN)
        yield SPRITE + "mark_ban", blank(40).glyph("interdiction", 20, 20, 40, "#ffffff")
        yield SPRITE + "mark_up", blank(24).polygon([(12, 5), (21, 18), (3, 18)], "#ffffff", 'stroke="#ffffff" stroke-width="3" stroke-linejoin="round"')

    def layouts(self):
        """Masks, shades and lights of content/Layout."""
        ink = self.colors["ink"]
        yield "UI/Mask/Mask_Card", Drawing(self.glyphs, 280, 472).box("#ffffff", 14)
        yield "UI/Mask/Mask_Tile", Drawing(self.glyphs, 400, 288).box("#ffffff", 12)
        yield "UI/Mask/Mask_Hero", Drawing(self.glyphs, 816, 280).box("#ffffff", 12)
        art = Drawing(self.glyphs, 16, 128)
        yield "UI/Mask/Shade_Card", art.box(art.linear(*((ink, alpha) for alpha in (0, 0, 0, 0, 0.25, 0.85, 0.95))))
        art = Drawing(self.glyphs, 8, 64)
        yield SPRITE + "shade_down", art.box(art.linear((ink, 0.85), (ink, 0.5), (ink, 0)))
        art = Drawing(self.glyphs, 256, 100)
        edge = art.linear((GOLD, 0), (GOLD, 0.9), (GOLD, 0), to=(1, 0))
        art.box(art.linear(*((self.colors["surface"], alpha) for alpha in (0, 0.95, 1, 0.95, 0)), to=(1, 0)))
        yield SPRITE + "band", art.add(f'<rect width="256" height="1" fill="{edge}"/><rect y="99" width="256" height="1" fill="{edge}"/>')
        art = Drawing(self.glyphs, 512)
        fade = art.define("radialGradient", 'gradientUnits="userSpaceOnUse" cx="256" cy="256" r="250"',
                          art._stops([("#ffffff", 0.9), ("#ffffff", 0.25), ("#ffffff", 0)]))
        yield "UI/Mask/Rays", art.rays(256, 256, 256, fade, 1)
        # Light that fills a screen: a small glow would show its pixels, and wide gradients their steps without some grain.
        art = Drawing(self.glyphs, 512)
        yield "UI/Mask/Halo", art.disc(256, 256, 256, art.radial(*(("#ffffff", (0.5 + 0.5 * math.cos(math.pi * i / 16)) ** 1.6) for i in range(17))))
        art = Drawing(self.glyphs, 1024)
        fade = art.define("radialGradient", 'gradientUnits="userSpaceOnUse" cx="512" cy="512" r="506"', art._stops([("#ffffff", 0.9), ("#ffffff", 0.3), ("#ffffff", 0)]))
        soft = art.define("filter", "", '<feGaussianBlur stdDeviation="7"/>')
        yield "UI/Mask/Beams", art.add(f'<g filter="{soft}">').rays(512, 512, 512, fade, 1, 14).add("</g>")
        art = Drawing(self.glyphs, 640, 360)
        noise = art.define("filter", 'x="0" y="0" width="1" height="1"', '<feTurbulence type="fractalNoise" baseFrequency="0.9" numOctaves="2" seed="3"/>'
                           '<feColorMatrix values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  1.6 0 0 0 -0.4"/>')
        yield "UI/Mask/Grain", art.box("#ffffff", more=f'filter="{noise}"')
