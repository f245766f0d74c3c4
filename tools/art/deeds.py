"""Pictures of a hero's cards, 240 x 240: he does what the card does. What he uses or calls flies before him."""

import math

from heroes import bust, figure
from paper import CLASS, DEEP, LAMP, MID, PAPER, SPARK
from paper import block, dark, disc, facet_star, light, line, mix, place, polygon, sheet, star
from pictures import thing
from puppet import Pose

# How he is seen: pose, his place and size; the thing's place, size and turn; where the light comes from.
BLOW = Pose(near=(80, 130), far=(-62, -80), prop=14, bend=8, cloak=20, mood="striking")
LUNGE = Pose(near=(84, 104), far=(-62, -80), prop=54, bend=12, cloak=20, mood="striking")
HURL = Pose(near=(74, 98), far=(-50, -20), prop=34, bend=9, cloak=14, mood="striking")
BUTT = Pose(near=(-60, -30), far=(-80, -60), prop=-60, bend=44, nod=16, sink=14, shift=10, steps=(-18, 18), cloak=10, mood="striking")
HIDE = Pose(near=(20, 100), sink=10, bend=8, mood="striking")

ACTS = {
    "strike": (BLOW, (46, 322, 1.1), None, (182, 74)),  # with what he holds
    "lunge": (LUNGE, (20, 300, 1.1), None, (206, 132)),  # with its tip
    "butt": (BUTT, (10, 300, 1.1), None, (196, 120)),  # with his head
    "hurl": (HURL, (44, 300, 1.04), (164, 104, 0.9, 0), (164, 104)),  # at an enemy
    "call": ("call", (60, 344, 1.1), (170, 122, 0.86, 0), (170, 122)),  # at all, or for his own
    "behind": (HIDE, (84, 304, 1.08), (152, 172, 1.12, 0), (104, 96)),  # covers himself with it
    "super": ("", (0, 8, 1), (196, 68, 0.62, 12), (120, 112)),  # face to face
}


def deed(look, act, name=""):
    return sky(look, act) + doer(look, act, name)


def sky(look, act):
    light_x, light_y = ACTS[act][3]
    kind = look.kind
    deep, mid, colour, spark = DEEP[kind], MID[kind], CLASS[kind], SPARK[kind]
    art = block(0, 0, 240, 240, deep)
    beam, alpha = (LAMP, 0.5) if act == "super" else (mid, 0.75)
    for i in range(12):
        angles = [(i + side) * math.pi / 6 for side in (0.1, 0.5)]
        ends = [(light_x + 340 * math.cos(angle), light_y + 340 * math.sin(angle)) for angle in angles]
        art += sheet(polygon((light_x, light_y), *ends), beam, alpha)
    art += disc(light_x, light_y, 92, mix(mid, colour, 0.6)) + disc(light_x, light_y, 72, mix(colour, spark, 0.4))
    if act == "super":
        return art
    return art + sheet("M0,240L0,214L240,204L240,240Z", dark(deep, 0.35))


def doer(look, act, name=""):
    """He alone, with what he uses: rare cards stand him before a light."""
    pose, (x, y, scale), lies, (light_x, light_y) = ACTS[act]
    kind = look.kind
    spark = SPARK[kind]
    if act == "super":
        person = bust(look.feeling("triumphant" if kind == "assist" else "striking"))
        return place(thing(name, spark, "#e0aa4c"), *lies) + place(person, x, y, scale)
    person = place(figure(look, pose), x, y, scale)
    if not lies:
        burst = sheet(star(50, 0.45, 9, light_x, light_y), spark) + sheet(star(26, 0.5, 9, light_x, light_y), PAPER)
        speed = line("M60,34l-44,13M44,62l-30,9M238,196l-40,12", light(CLASS[kind], 0.45), 6, 0.8)
        return speed + burst + person
    art = person
    if act != "behind":
        for left, top, radius in ((222, 40, 10), (118, 34, 8), (224, 186, 9)):
            art += place(facet_star(radius, PAPER, 0.4, 4), left, top)
    return art + place(thing(name, spark, "#e0aa4c"), *lies)
