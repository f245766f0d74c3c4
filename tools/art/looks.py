"""Who a hero is: every choice that makes one face and dress differ from another."""

import copy
import random

from hands import GESTURES
from paper import CLASS, INK, mix
from places import PLACES

# Light and shaded side of a skin.
SKIN = {
    "ivory": ("#f5d3ab", "#c78d6a"),
    "sand": ("#e5b183", "#a9704d"),
    "clay": ("#c4885a", "#84513a"),
    "umber": ("#95603f", "#5d382b"),
    "night": ("#704838", "#432825"),
    "ash": ("#e9ddc9", "#a99a92"),
    "river": ("#a5c6bf", "#5c8588"),
    "moss": ("#b4bd83", "#717d50"),
}
HAIR = {
    "ink": "#33283b",
    "chestnut": "#74392a",
    "copper": "#bd5a2e",
    "straw": "#dfae57",
    "silver": "#bfc0b6",
    "snow": "#f1e8d6",
    "teal": "#2f626b",
    "wine": "#7a2947",
}

# What may be chosen, the usual more often. The order matters: it keeps the same seed the same hero.
CHOICES = {
    "skin": list(SKIN)[:5] * 3 + list(SKIN)[5:],
    "hair_colour": list(HAIR),
    "face": ["oval", "square", "heart", "long"],
    "mask": ["none"] * 10 + ["fox", "owl", "ram", "half"],
    "hair": ["crop", "bob", "long", "bun", "sweep", "curls", "crest", "braid", "wild", "bald"],
    "head": [
        "none",
        "none",
        "hood",
        "helm",
        "crown",
        "hat",
        "turban",
        "antlers",
        "rays",
        "circlet",
        "cap",
        "wreath",
    ],
    "beard": ["none", "none", "none", "short", "long", "moustache"],
    "eyes": ["calm", "calm", "calm", "stern", "stern", "narrow", "closed"],
    "mouth": ["plain", "full", "smile"],
    "mark": ["none", "none", "none", "stripe", "dots", "scar", "tears"],
    "garb": ["plate", "fur", "robe", "coat", "leaves", "strap"],
    "prop": "sword sabre spear axe hammer staff lantern bow banner scythe fan shield".split(),
    "scene": list(PLACES),
    "second": ["#f2dfb8", "#2f626b", "#b9552b", "#6d2f4c", "#3c3346", "#8c9a4c", "#d8a24a", "#8fb3b0"],
    "gesture": list(GESTURES),
    "temper": ["merry", "fierce", "sweet", "proud", "quiet", "sly", "gruff"],
}
# What suits a class.
FIT = {
    "defense": {
        "garb": ["plate", "plate", "fur", "coat"],
        "prop": ["shield", "hammer", "spear", "axe", "banner"],
        "head": ["helm", "helm", "none", "turban", "crown", "hood"],
    },
    "physic": {
        "garb": ["strap", "fur", "plate", "coat"],
        "prop": ["sword", "axe", "sabre", "spear", "hammer"],
        "head": ["none", "none", "circlet", "helm", "antlers", "cap"],
    },
    "magic": {
        "garb": ["robe", "robe", "coat", "fur"],
        "prop": ["staff", "staff", "fan", "lantern", "scythe"],
        "head": ["hood", "rays", "hat", "circlet", "none", "crown"],
    },
    "assist": {
        "garb": ["leaves", "robe", "leaves", "fur"],
        "prop": ["lantern", "banner", "fan", "staff", "bow"],
        "head": ["antlers", "turban", "hat", "none", "hood", "cap"],
    },
    "export": {
        "garb": ["coat", "strap", "robe", "leaves"],
        "prop": ["bow", "sabre", "scythe", "fan", "spear"],
        "head": ["cap", "none", "hood", "hat", "rays", "none"],
    },
}


class Look:
    """One hero's choices as attributes, and the colours that follow from them."""

    mood = "calm"  # one of moods.MOODS; the owl has some more

    def __init__(self, seed, kind, **fixed):
        dice = random.Random(f"{seed}/{kind}")
        choices = {name: dice.choice(FIT[kind].get(name, usual)) for name, usual in CHOICES.items()}
        if choices["hair"] in ("bob", "long", "bun", "braid") and dice.random() < 0.8:
            choices["beard"] = "none"
        dress = fixed.pop("dress", None)  # a costume's own colour instead of that of the class
        self.shines = fixed.pop("shines", 0)  # his cards are rare: they stand him before a light
        self.carries = fixed.pop("carries", "")  # in his other hand, while he is calm
        if self.carries:
            fixed["gesture"] = "carry"
        for name, value in fixed.items():
            if name not in CHOICES or (name != "second" and value not in CHOICES[name]):
                raise ValueError(f'a hero has no {name} "{value}"')
        self.__dict__.update(choices | fixed)
        self.seed = seed
        self.kind = kind
        self.colour = CLASS[kind]
        self.cloth = dress or mix(self.colour, INK, 0.08)
        self.light_skin, self.dark_skin = SKIN[self.skin]
        self.hair_tone = HAIR[self.hair_colour]
        # Trim of props: a pale second colour would vanish against the sky.
        self.trim = self.second if self.second != "#f2dfb8" else mix(self.colour, INK, 0.1)

    def feeling(self, mood):
        """The same hero in another mood."""
        other = copy.copy(self)
        other.mood = mood
        return other
