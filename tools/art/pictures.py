"""Square pictures of cards, 240 x 240: a skill is one thing in flight before the sky of its class, equipment and
items are one thing on a paper table."""

import math
import random

from gags import GLYPHS
from icons import ICONS
from paper import BRASS, CLASS, DEEP, INK, MID, SPARK
from paper import block, dark, disc, facet_star, light, line, mix, place, polygon, sheet
from parts import octagon
from props import PROPS

SIDE = 240
TINTS = ["#d2562f", "#2f7f86", "#8c9a3c", "#7b3f63", "#c98a2b", "#4d6a9a"]

# How a prop lies in a picture: x, y, scale, turn.
LAID = {
    "sword": (-28, 42, 1.12, 34),
    "sabre": (-36, 42, 1.15, 22),
    "spear": (-14, 22, 0.95, 34),
    "axe": (-18, 28, 1, 24),
    "hammer": (-18, 28, 1, 30),
    "staff": (-14, 26, 0.95, 30),
    "lantern": (-22, 30, 0.92, 10),
    "bow": (-16, 8, 0.88, 30),
    "banner": (-28, 30, 0.88, 12),
    "scythe": (-34, 24, 0.88, 10),
    "fan": (0, 44, 1.12, 0),
    "shield": (0, 0, 1.1, 0),
    "book": (0, 24, 1.35, -6),
}


def thing(name, main, trim=BRASS):
    if name in GLYPHS:
        return GLYPHS[name](main, trim)
    if name in ICONS:
        return place(ICONS[name](), scale=2.4)
    if name not in LAID:
        raise ValueError(f'there is no "{name}" to draw')
    x, y, scale, turn = LAID[name]
    return place(PROPS[name](main, trim), x, y, scale, turn)


def skill(name, kind, seed=0, layout=""):
    """layout: "one", "echo" (lines of speed) or "ring" (sparks around); chosen by the seed when not given."""
    dice = random.Random(f"{name}{seed}{kind}")
    layout = layout or dice.choice(["one", "one", "echo", "ring"])
    deep, mid, colour = DEEP[kind], MID[kind], CLASS[kind]
    edge = [(0, 0), (60, 0), (120, 0), (180, 0), (240, 0), (240, 60), (240, 120), (240, 180)]
    edge += [(SIDE - x, SIDE - y) for x, y in edge]
    art = block(0, 0, SIDE, SIDE, deep)
    for i in range(dice.randrange(2), 16, 2):
        art += sheet(polygon((120, 120), edge[i], edge[(i + 1) % 16]), mid, 0.6)
    art += (
        disc(120, 120, 96, dark(deep, 0.25))
        + disc(120, 120, 88, mid)
        + disc(114, 114, 76, mix(mid, colour, 0.55))
    )
    if layout == "ring":
        for i in range(8):
            angle = i * math.pi / 4 + 0.39
            spark = facet_star(11, light(colour, 0.5), 0.4, 4)
            art += place(spark, 120 + 98 * math.cos(angle), 120 + 98 * math.sin(angle))
    if layout == "echo":
        for x, y, length in ((20, 190, 34), (44, 216, 26), (178, 50, 36), (196, 76, 22)):
            art += line(f"M{x},{y}l{length},{-length}", light(colour, 0.45), 6, 0.8)
    return art + place(thing(name, SPARK[kind], "#e0aa4c"), 120, 120, 1.08)


def mark(name, kind):
    """What a skill is about, small on a card: an octagon of its class."""
    deep, mid = DEEP[kind], MID[kind]
    return (
        sheet(polygon(*octagon(8, 14, 224, 224, 64)), INK, 0.4)
        + sheet(polygon(*octagon(8, 4, 224, 224, 64)), "#fff0cf")
        + sheet(polygon(*octagon(20, 16, 200, 200, 57)), dark(deep, 0.25))
        + disc(120, 116, 84, mix(mid, CLASS[kind], 0.55))
        + place(thing(name, SPARK[kind], "#e0aa4c"), 120, 116, 1.08)
    )


def on_table(name, cloth, tabletop, seed):
    art = (
        block(0, 0, SIDE, SIDE, dark(cloth, 0.3))
        + disc(120, 112, 104, cloth)
        + disc(120, 112, 92, mix(cloth, "#f2cf8e", 0.5))
        + disc(115, 107, 84, "#f6dca6")
        + sheet("M0,240L0,194L240,180L240,240Z", tabletop)
        + sheet("M0,194L240,180L240,186L0,200Z", light(cloth, 0.35))
    )
    return art + lying(name, seed)


def lying(name, seed=0):
    dice = random.Random(f"{name}{seed}")
    return place(thing(name, dice.choice(TINTS), "#d9a045"), 118, 118, 1.06)


def equipment(name, seed=0):
    return on_table(name, "#2d5a63", "#17363f", seed)


def item(name, seed=0):
    return on_table(name, "#8a4a36", "#54241f", seed)
