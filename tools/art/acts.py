"""Pictures of the first evening: frames of its films, and what each act teaches. None of them holds words."""

import math
import random

import parts
import pictures
import scenery
from glyphs import GLYPHS
from guide import hand
from heroes import figure
from paper import BRASS, CLASS, DEEP, EMBER, INK, LAMP, LEAF, LEDGE, MID, MOON, NIGHT
from paper import block, disc, facet_star, fold, light, line, mix, place, polygon, sheet
from props import screen


def rain(seed=3):
    dice = random.Random(seed)
    drops = ""
    for _ in range(130):
        x, y, length = dice.randrange(-40, 1640), dice.randrange(-40, 700), dice.randrange(26, 60)
        drops += f"M{x},{y}l{-length * 0.3:.0f},{length}"
    return line(drops, MOON, 3.5, 0.5)


def film(moment, cast, awake=1, lamps=0, gone=0):
    """1560 x 720: "gala", "rain" or "back", in which the first `awake` of the company stand again and `lamps` burn.
    One of them may be `gone`."""
    if moment == "gala":
        return scenery.opening(cast)
    gloom = {"rain": 0.62}.get(moment, 0.69 - 0.17 * lamps)
    art = scenery.theatre() + scenery.band(scenery.TOP, scenery.BOTTOM, "#10283a", gloom)
    places = ((400, 490, 1), (550, 560, -1), (1020, 560, 1), (1170, 490, -1))  # seen in narrow windows too
    for i, (look, (x, foot, side)) in enumerate(zip(cast[1:], places), 1):
        if i == gone:
            continue
        if i < awake:
            art += scenery.stand(look, x, foot - 30, 1)
        else:
            art += place(figure(look, "reel"), x - 80 * side, foot, 0.82, 86 * side)
    for radius in (330, 235, 150):
        art += disc(800, 400, radius, "#ffdf9c", 0.13)
    art += scenery.stand(cast[0], 740, 560, 1.34)
    art += f'<ellipse cx="898" cy="562" rx="40" ry="8" fill="{INK}" fill-opacity="0.4"/>'
    art += place(scenery.lantern(0, -10, 0, 1.25), 898, 474)
    for i in range(lamps):
        art += scenery.lantern(650 + 130 * i, 0, 110, 1, "#ffcf5c" if i % 2 else "#f59a4c")
    return art + (rain() if moment == "rain" else "") + scenery.curtains(190)


def card(name, kind, x, y, scale, turn, cost, rarity=2):
    face = pictures.skill(name, kind) if name else ""
    art = place(face, 12, 12, 0.9) + parts.card_frame("skill", parts.RARITY[rarity], rarity, rarity)
    art += line("M60,246L180,246M44,284L196,284M60,302L180,302", "#bfa88a", 8, 0.7)
    art += place(parts.medallion(kind, 26), 208, 30) + place(parts.cost_gem(), 26, 34)
    for i in range(cost):
        art += place(facet_star(7, "#ffffff", 0.42, 4), 26 + (i - (cost - 1) / 2) * 13, 34)
    return place(place(art, -120, -168), x, y, scale, turn)


def darts(points, tone=LAMP):
    art = ""
    for (x, y), (then_x, then_y) in zip(points, points[1:]):
        turn = math.degrees(math.atan2(then_y - y, then_x - x)) + 90
        art += place(scenery.dart(tone), x, y, 1.5, turn)
    return art


def room(kind, x):
    """The light in which a lesson is told, 960 x 400."""
    deep, mid = DEEP[kind], MID[kind]
    art = block(0, 0, 960, 400, deep)
    for i in range(14):
        edges = (math.tau * (i + side) / 14 for side in (-0.25, 0.25))
        far = ((x + 1100 * math.cos(angle), 210 + 1100 * math.sin(angle)) for angle in edges)
        art += sheet(polygon((x, 210), *far), mid, 0.5)
    glow = mix(light(CLASS[kind], 0.4), "#ffdf9c", 0.55)
    art += disc(x, 200, 210, mid) + disc(x, 200, 172, mix(mid, glow, 0.5)) + disc(x, 200, 138, glow)
    return art + block(0, 352, 960, 48, LEDGE) + block(0, 352, 960, 5, "#e5ae5c")


def lesson(act, cast):
    """What an act teaches: 1 drag a card, 2 anger, 3 shields before hearts, 4 who is hit ducks, so hit another."""
    if act == 1:
        art = room("physic", 700) + scenery.stand(cast[1], 700, 352, 1.14)
        art += card("ward", "defense", 130, 360, 0.62, -9, 1) + card("spiral", "magic", 340, 366, 0.62, 9, 1)
        art += card("comet", "magic", 240, 176, 0.84, 3, 3, 3)
        art += darts([(390, 226), (393, 180), (396, 134), (399, 88), (402, 40)])
        return art + place(hand(), 282, 262, 1.05, -4)
    if act == 2:
        art = room("defense", 480)
        flame = fold("M0,-70C-14,-38 -44,-20 -38,20C-34,44 -16,52 0,52Z", "#ff9a3d", 0, 0.2)
        for x, y, size, turn in ((282, 316, 0.75, -14), (616, 302, 1.15, 14)):
            art += place(flame, x, y, size, turn)
        art += place(figure(cast[0], "blow"), 480, 352, 0.86) + parts.plate(330, 42, 330, 76, NIGHT, 12, 0.9)
        art += block(386, 52, 262, 30, LEAF) + block(386, 52, 262, 9, light(LEAF, 0.35))
        for x in range(386, 640, 53):
            art += block(x, 90, 50, 18, "#ff9a3d") + block(x, 90, 50, 6, "#ffc98a")
        for i in range(16):
            art += place(sheet("M-8,-48L0,-74L8,-48Z", LAMP), 330, 80, 1, 22.5 * i)
        art += disc(330, 80, 50, "#ffb03a") + place(parts.medallion("defense", 36), 330, 80)
        return art + place(hand(), 322, 106, 1.25, 12)
    if act == 3:
        art = room("magic", 620)
        art += place(GLYPHS["heart"]("#e2504a", BRASS), 690, 190, 1.55)
        art += place(GLYPHS["ward"](MOON, BRASS), 560, 200, 1.95)
        art += place(GLYPHS["arrow"]("#ffe0a8", BRASS), 300, 196, 1.7, 46)
        for x, y, size in ((452, 130, 22), (430, 262, 28), (474, 300, 15)):
            art += place(facet_star(size, LAMP, 0.35, 4), x, y)
        return art
    art = room("defense", 700)
    ducking, upright = cast[1:]
    art += place(figure(cast[0], "call"), 160, 352, 1.06)
    art += place(figure(ducking, "reel"), 470, 356, 0.9, -8, -0.9)
    art += place(screen(), 440, 316, 1.1)
    art += place(figure(upright), 740, 352, 1.16, 0, -1.16)
    art += darts([(250, 262), (290, 236), (330, 212)], MOON) + place(facet_star(24, MOON, 0.4, 4), 366, 178)
    art += darts([(246, 96), (312, 62), (388, 44), (464, 44), (536, 66)])
    return art + place(GLYPHS["comet"](LAMP, EMBER), 628, 140, 1.5, 90)
