"""The places where battles are fought, each a box of cut paper that is lit from behind: a sky of sheets with a hole in
them, a landmark in the middle, and silhouettes that stand before it. Heroes hide most of what is lower than 180.

All is drawn for the stage of scenery.py, whose floor begins at 352. A setting has LAYERS, a floor in FLOORS, something
in front in CORNERS, and ACTORS that move.
"""

import math
import random

import scenery
from gags import GLYPHS
from paper import BRASS, EMBER, INK, LAMP, PAPER, WOOD
from paper import block, cut, dark, disc, facet_star, fold, light, line, mix, place, polygon, sheet, star

LEFT, RIGHT, TOP, LOW = -180, 1740, -264, 470
MIDDLE = 780


def lift(path, colour, far=1.0, rim=0.35):
    """A sheet that stands free before the next one: soft shade all around it, and light on its edge."""
    shade = "".join(line(path, INK, width, 0.07) for width in (22 * far, 14 * far, 7 * far))
    return place(shade, 0, 3) + line(path, light(colour, rim), 2.4) + sheet(path, colour)


def ring(x, y, across, high, lobes=0, depth=0.0, turn=0.0):
    """An oval hole; with lobes its edge bulges like clouds, or with a negative depth like leaves."""
    count = lobes or 48
    at = []
    for i in range(count):
        angle = math.tau * i / count + turn
        at.append((x + across * math.cos(angle), y + high * math.sin(angle)))
    path = f"M{at[0][0]:.0f},{at[0][1]:.0f}"
    for i in range(count):
        angle = math.tau * (i + 0.5) / count + turn
        reach = 1 / math.cos(math.pi / count) + depth
        end = at[(i + 1) % count]
        path += f"Q{x + across * reach * math.cos(angle):.0f},{y + high * reach * math.sin(angle):.0f} {end[0]:.0f},{end[1]:.0f}"
    return path + "Z"


def box(tones, holes):
    """The sky: from the light in the middle, sheet after sheet comes nearer, each with a wider hole."""
    whole = polygon((-2000, -2000), (3600, -2000), (3600, 2000), (-2000, 2000))
    art = sheet(whole, tones[0])
    for tone, hole in zip(tones[1:], holes):
        art += place("".join(line(hole, INK, width, 0.055) for width in (44, 28, 14)), 0, 5)
        art += f'<path fill-rule="evenodd" fill="{tone}" d="{whole}{hole}"/>' + line(
            hole, light(tone, 0.3), 2.2, 0.8
        )
    return art


def hills(heights, colour, far=1.0):
    """Soft hills through these heights, evenly from left to right."""
    step = (RIGHT - LEFT) / (len(heights) - 1)
    path = f"M{LEFT},{LOW}L{LEFT},{heights[0]}"
    for i in range(1, len(heights)):
        x = LEFT + step * i
        path += (
            f"C{x - step * 0.55:.0f},{heights[i - 1]} {x - step * 0.45:.0f},{heights[i]} {x:.0f},{heights[i]}"
        )
    return lift(path + f"L{RIGHT},{LOW}Z", colour, far)


def glow(x, y, radius, tone="#ffe39a", strength=0.13):
    return "".join(disc(x, y, radius * part, tone, strength) for part in (1, 0.72, 0.46))


def window(x, y, width=14, height=20, tone="#ffd673"):
    arch = f"M{x},{y + height}L{x},{y + width / 2}Q{x},{y} {x + width / 2},{y}Q{x + width},{y} {x + width},{y + width / 2}L{x + width},{y + height}Z"
    return disc(x + width / 2, y + height / 2, height, tone, 0.12) + sheet(arch, tone)


def house(x, ground, width, height, roof, wall, top, windows=2, lit="#ffd673"):
    """A folded house: its left half is lit."""
    half = width / 2
    tip = {"gable": half * 1.1, "tower": half * 2.4, "low": half * 0.6}[roof]
    eaves = half + 7
    art = fold(f"M0,{-height}L{-half},{-height}L{-half},120L0,120Z", wall, 0.25, 0.2)
    art += fold(f"M0,{-height - tip:.0f}L{-eaves},{-height + 5}L0,{-height + 5}Z", top, 0.25, 0.28)
    for i in range(windows):
        art += window((i + 0.5) * width / windows - half - 6, -height + 20, 12, 18, lit)
    return place(art, x, ground)


# --- the town at dusk


def town_sky():
    tones = ("#ffdf9a", "#f7bd6d", "#dd8f58", "#8d7a6c", "#3f6e74", "#265664", "#1b4253")
    return box(tones, [ring(MIDDLE, 300, r, r * 0.94) for r in (150, 260, 390, 540, 700, 900)])


def town_far():
    tone = "#7c6a64"
    art = ""
    dice = random.Random(5)
    x = LEFT - 10
    while x < RIGHT:
        width = dice.choice((64, 78, 92))
        if not 640 < x + width / 2 < 920:
            art += house(
                x + width / 2,
                380,
                width,
                dice.randint(90, 160),
                dice.choice(("gable", "tower", "low", "gable")),
                mix(tone, "#35616a", abs(x - MIDDLE) / 900),
                "#3b5a64",
                2,
                "#f6c272",
            )
        x += width - 4
    # the clock tower, which has its five minutes of sun
    tower = fold("M0,-214L-40,-214L-40,120L0,120Z", "#5d5560", 0.4, 0.25)
    tower += fold("M0,-320L-9,-262L-52,-206L0,-206Z", "#9c4a3c", 0.4, 0.3) + fold(
        "M0,-206L-52,-206L-46,-190L0,-190Z", BRASS, 0.2
    )
    tower += (
        disc(0, -152, 32, INK, 0.4)
        + disc(0, -155, 31, BRASS)
        + disc(0, -155, 26, "#fff0c8")
        + line("M0,-155L0,-174M0,-155L13,-149", INK, 3.4)
    )
    tower += place(facet_star(10, LAMP, 0.4, 4), 0, -328) + window(-10, -100, 20, 34)
    return art + place(tower, MIDDLE, 372)


def town_near():
    art, dice, x = "", random.Random(9), LEFT - 20
    while x < RIGHT:
        width = dice.choice((76, 94, 112))
        wall = dice.choice(("#24505c", "#2b5a63", "#2a4a5c"))
        art += house(
            x + width / 2,
            396,
            width,
            dice.randint(48, 92),
            dice.choice(("gable", "low", "gable")),
            wall,
            dice.choice(("#8c4638", "#1d3d4c", "#a45a3f")),
            2,
        )
        x += width - 5
    return art


def balloon():
    """Looks in on its way, 110 x 170."""
    art = line("M-26,44L-9,76M26,44L9,76M0,52L0,76", "#5a3b34", 2)
    for part, tone in ((1, "#d4533c"), (0.62, PAPER), (0.24, "#d4533c")):
        art += fold(
            f"M0,-62C{-66 * part:.0f},-62 {-62 * part:.0f},14 {-20 * part:.0f},52L0,52Z",
            tone,
            0.3 if part == 1 else 0,
            0.24,
        )
    return place(art + fold("M0,74L-12,74L-9,92L0,92Z", "#a56a38", 0.3), 55, 68)


# --- the wood


def wood_sky():
    tones = ("#fbf3a6", "#d9dc74", "#9dbb58", "#5f9550", "#34704a", "#1f5241", "#143c36")
    return box(
        tones,
        [
            ring(MIDDLE, 250, r, r * 0.86, n, -0.05, n)
            for r, n in ((130, 22), (240, 26), (370, 30), (520, 32), (690, 36), (880, 40))
        ],
    )


def trunk(x, width, colour, lean=0, top=-330):
    half = width / 2
    path = f"M{x - half * 1.8},{LOW}C{x - half},{LOW - 70} {x - half * 0.9 + lean},{100} {x - half * 0.7 + lean},{top}L{x + half * 0.7 + lean},{top}C{x + half * 0.9 + lean},{100} {x + half},{LOW - 70} {x + half * 1.8},{LOW}Z"
    shade = f"M{x + half * 0.2},{LOW}C{x + half * 0.2},{LOW - 70} {x + half * 0.2 + lean},{100} {x + lean},{top}L{x + half * 0.7 + lean},{top}C{x + half * 0.9 + lean},{100} {x + half},{LOW - 70} {x + half * 1.8},{LOW}Z"
    return lift(path, colour, 1.1) + sheet(shade, dark(colour, 0.25))


def wood_far():
    art = ""
    dice = random.Random(3)
    for x in (-150, -60, 40, 130, 236, 330, 430, 540, 1010, 1120, 1216, 1320, 1420, 1530, 1620, 1710):
        near = 1 - min(1, abs(x - MIDDLE) / 800)
        art += trunk(x, dice.randint(18, 34), mix("#2c6349", "#7da355", near), dice.randint(-18, 18))
    # the oldest tree, in which somebody lives
    tone = "#5b5638"
    body = "M-130,120C-84,70 -66,20 -62,-50C-66,-92 -120,-110 -190,-142L-184,-156C-120,-136 -80,-130 -60,-128C-70,-170 -110,-200 -138,-214L-128,-226C-90,-206 -50,-180 -30,-140C-20,-190 -26,-230 -34,-262L-18,-264C-4,-230 6,-190 10,-146C30,-190 60,-214 100,-236L108,-224C76,-200 56,-168 52,-128C90,-128 140,-142 186,-172L194,-160C150,-116 80,-96 62,-52C66,20 84,70 130,120Z"
    art += place(
        lift(body, tone)
        + sheet("M10,120L6,-100C30,-100 52,-90 62,-52C66,20 84,70 130,120Z", dark(tone, 0.28)),
        MIDDLE,
        360,
    )
    art += place(
        glow(0, 0, 52)
        + sheet("M-17,34L-17,-8Q-17,-28 0,-28Q17,-28 17,-8L17,34Z", "#ffd673")
        + line("M0,-28L0,34M-17,2L17,2", tone, 3),
        MIDDLE,
        300,
    )
    return art


def leaves(points, colour, size=1.0, seed=1):
    """Round crowns of cut leaves."""
    dice = random.Random(seed)
    return "".join(
        lift(
            ring(x, y, r * size, r * size * 0.72, dice.choice((11, 13, 15)), 0.13, dice.random()), colour, 0.9
        )
        for x, y, r in points
    )


def owl():
    """Sits over the door, 70 x 80; her lids are a picture of their own."""
    body = fold("M0,-30L-8,-24L-23,-34C-30,-10 -28,22 0,34Z", "#a5743f", 0.4, 0.28) + fold(
        "M0,0C-16,0 -17,20 0,30Z", "#e6c592", 0, 0.2
    )
    face = "".join(
        disc(x, -12, 11, PAPER) + disc(x, -12, 6, INK) + disc(x - 2, -14, 2, PAPER) for x in (-10, 10)
    )
    return place(body + face + fold("M0,-8L-5,-4L0,6Z", "#f0a03c", 0), 35, 42)


def owl_lids():
    return "".join(
        disc(x, 14, 11.5, "#8a5c30") + line(f"M{x - 9},16Q{x},21 {x + 9},16", INK, 2) for x in (13, 33)
    )


def wood_crown():
    """Hangs over the clearing."""
    dice = random.Random(12)
    art = ""
    for row, (y, tone) in enumerate(((70, "#3d8050"), (34, "#2a6748"), (-6, "#1b4d3d"))):
        path = f"M{LEFT},{TOP}L{LEFT},{y + 130}"
        x = LEFT
        while x < RIGHT:
            wide = dice.randint(42, 74)
            away = abs(x + wide / 2 - MIDDLE) / 900
            low = y + 130 * away**1.5 + dice.randint(-10, 16)
            path += f"C{x},{low + 26:.0f} {x + wide * 0.45:.0f},{low + 34:.0f} {x + wide * 0.5:.0f},{low + 40:.0f}C{x + wide * 0.6:.0f},{low + 30:.0f} {x + wide},{low + 20:.0f} {x + wide},{low - 4:.0f}"
            x += wide
        art += lift(path + f"L{RIGHT + 80},{TOP}Z", tone)
    return art


def fern(x, y, size, colour, lean=0):
    art = ""
    for turn in (-62, -36, -12, 14, 38, 64):
        frond = "M0,0C-4,-30 -4,-60 0,-92C12,-62 12,-30 0,0Z"
        art += place(
            lift(frond, mix(colour, light(colour, 0.3), (turn + 62) / 126), 0.5),
            0,
            0,
            1 - abs(turn) / 220,
            turn + lean,
        )
    return place(art, x, y, size)


def wood_near():
    art = hills([350, 322, 344, 318, 348, 356, 350, 320, 342, 316, 350], "#2b6a45")
    dice = random.Random(8)
    for x in range(LEFT + 20, RIGHT, 58):
        if abs(x - MIDDLE) > 90:
            art += fern(
                x,
                356 + dice.randint(-4, 10),
                dice.uniform(0.45, 0.85),
                dice.choice(("#3f8a4c", "#2f7747", "#5b9a4a")),
                dice.randint(-14, 14),
            )
    for x in (250, 560, 990, 1120, 1440):
        art += toadstool(x, 350, 0.8)
    return art


def toadstool(x, y, size):
    art = fold("M0,-6L-8,-6L-11,26L0,26Z", PAPER, 0.25) + fold(
        "M0,-40C-24,-38 -36,-18 -34,-2L0,2Z", EMBER, 0.3, 0.28
    )
    return place(
        art + disc(-15, -18, 5, PAPER) + disc(-5, -29, 4, PAPER) + disc(15, -16, 5, "#e2cfae"), x, y, size
    )


# --- the harbour


def harbour_sky():
    tones = ("#fff0c4", "#ffd7a1", "#fbb28a", "#ee8b80", "#c4707f", "#86607f", "#4f5276")
    holes = [
        ring(MIDDLE, 300, r, r * 0.8, n, 0.06, n)
        for r, n in ((150, 13), (270, 15), (400, 17), (550, 19), (710, 21), (900, 25))
    ]
    return box(tones, holes)


def sea(y, colour, wide=64, high=15, shift=0):
    """One row of waves; it goes on to the left and right, so that it can be rocked."""
    path, x = f"M{LEFT - 80},{LOW}L{LEFT - 80},{y}", LEFT - 80 + shift
    while x < RIGHT + 80:
        path += f"C{x + wide * 0.2:.0f},{y - high * 1.5:.0f} {x + wide * 0.72:.0f},{y - high * 1.6:.0f} {x + wide * 0.84:.0f},{y - high * 0.5:.0f}C{x + wide * 0.7:.0f},{y - high * 0.6:.0f} {x + wide * 0.72:.0f},{y} {x + wide},{y}"
        x += wide
    return lift(path + f"L{x},{LOW}Z", colour, 0.7, 0.5)


def ship(tone="#8a3f3a", sail=PAPER, flag=EMBER):
    """240 x 260, its waterline at 120, 220."""
    art = line("M0,-6L0,-190M-52,-4L-52,-130M54,-4L54,-146", "#5a3b34", 5)
    for x, top, wide, high in (
        (0, -176, 40, 74),
        (0, -96, 48, 70),
        (-52, -124, 30, 62),
        (-52, -60, 34, 40),
        (54, -138, 32, 66),
        (54, -68, 36, 46),
    ):
        art += place(
            fold(
                f"M0,0L{-wide},4C{-wide + 12},{high * 0.4:.0f} {-wide + 10},{high * 0.7:.0f} {-wide - 5},{high}Q{-wide / 2},{high - 12} 0,{high - 10}Z",
                sail,
                0.25,
                0.16,
            ),
            x,
            top,
        )
    art += sheet("M0,-190L34,-200L24,-192L34,-182L0,-178Z", flag)
    hull = "M-104,-18L-92,-6L92,-6L112,-30C108,10 92,40 70,60L-72,60C-92,40 -102,14 -104,-18Z"
    art += lift(hull, tone, 0.6) + sheet("M-98,4L102,4L98,12L-95,12Z", BRASS)
    return art + "".join(disc(x, 24, 5, "#ffd673") for x in range(-66, 80, 26))


def lighthouse():
    """200 x 330, its lamp at 100, 62."""
    art = lift("M-96,290L-84,244C-64,232 -52,214 -30,212L34,210C56,214 62,236 88,246L96,290Z", "#5a5a74")
    body = "M0,70L-24,70L-38,222L0,222Z"
    art += fold(body, PAPER, 0.4, 0.2)
    for y in (96, 150):
        slope = (y - 70) * 14 / 152
        art += fold(
            f"M0,{y}L{-24 - slope:.1f},{y}L{-26.6 - slope:.1f},{y + 27}L0,{y + 27}Z", "#d4533c", 0, 0.26
        )
    art += fold("M0,62L-34,62L-30,74L0,74Z", "#473b52", 0.3) + glow(0, 44, 60, "#fff0b0", 0.2)
    art += fold("M0,28L-17,28L-17,62L0,62Z", "#fff0b0", 0, 0.1) + line(
        "M-17,28L-17,62M0,28L0,62M17,28L17,62", "#473b52", 3
    )
    return art + fold("M0,2L-24,29L0,29Z", "#d4533c", 0.3) + fold("M0,200L-9,200L-9,222L0,222Z", "#473b52", 0)


def ray():
    """The lighthouse's, 620 x 160 to the right: it is lost in the distance."""
    cones = ""
    for reach in (200, 300, 400, 500, 600):
        half = 8 + reach * 0.11
        cones += sheet(
            f"M0,74L{reach},{80 - half:.0f}Q{reach + 18},80 {reach},{80 + half:.0f}L0,86Z", "#fff3c0", 0.13
        )
    return cones


def harbour_far():
    """Islands before the horizon, with the lighthouse in the middle."""
    art = sea(330, "#c9787c", 90, 8)
    for x, size, tone in ((150, 1.1, "#8a5f7c"), (1390, 1.25, "#7c5b7a"), (470, 0.6, "#a86a7c")):
        island = "M-170,40C-130,-6 -110,-40 -70,-46C-40,-84 0,-92 26,-58C60,-60 90,-20 170,40Z"
        art += place(lift(island, tone), x, 318, size)
    return art + place(lighthouse(), MIDDLE, 86)


def gull():
    """Its wings can be beaten: 70 x 40."""
    return place(fold("M0,4C-10,-10 -22,-14 -34,-8C-22,-6 -12,4 0,14Z", "#fff6e4", 0.15, 0.14), 35, 20)


# --- above the roofs


def roofs_sky():
    tones = ("#fff6d8", "#b9a6d6", "#7f6bb4", "#574b95", "#3d3778", "#2b285e", "#1f1e4a")
    art = box(tones, [ring(MIDDLE, 214, r, r) for r in (158, 214, 300, 420, 580, 790)])
    for x, y, r in ((724, 170, 24), (824, 250, 34), (836, 142, 13), (716, 268, 14), (772, 208, 9)):
        art += disc(x, y, r, "#ead9b4", 0.8)
    dice = random.Random(4)
    for _ in range(90):
        x, y = dice.uniform(LEFT, RIGHT), dice.uniform(TOP, 260)
        if math.hypot(x - MIDDLE, y - 214) > 240:
            art += sheet(star(dice.uniform(2.5, 7), 0.3, 4, x, y), "#fff0c8", 0.85)
    return art


def chimney(x, y, size, tone):
    pots = fold("M0,-64L-7,-64L-9,-44L0,-44Z", "#c8684a", 0.2)
    return place(
        place(pots, -12) + place(pots, 12) + fold("M0,-46L-27,-46L-27,-36L-22,-36L-22,60L0,60Z", tone, 0.3),
        x,
        y,
        size,
    )


def roof(x, y, wide, high, tone, lit=1):
    """A steep roof with shingles, and a window under its ridge."""
    art = lift(
        polygon((x - wide, y + high), (x - wide * 0.72, y), (x + wide * 0.72, y), (x + wide, y + high)), tone
    )
    for row in range(1, int(high / 20)):
        at = y + row * 20
        half = wide * (0.72 + 0.28 * row * 20 / high)
        path = f"M{x - half:.0f},{at}"
        for i in range(int(2 * half / 22)):
            path += f"q11,11 22,0"
        art += line(path, dark(tone, 0.3), 2.6)
    art += sheet(
        polygon(
            (x - wide * 0.72, y - 5),
            (x + wide * 0.72, y - 5),
            (x + wide * 0.72, y + 4),
            (x - wide * 0.72, y + 4),
        ),
        light(tone, 0.35),
    )
    if lit:
        dormer = fold("M0,-42L-30,-12L-24,-12L-24,34L0,34Z", mix(tone, "#b77c93", 0.4), 0.35) + window(
            -10, -8, 20, 30
        )
        art += place(dormer, x, y + 48)
    return art


def roofs_far():
    art = ""
    for x, high, wide in (
        (-130, 170, 60),
        (20, 120, 50),
        (150, 220, 44),
        (290, 140, 60),
        (440, 190, 40),
        (560, 110, 50),
        (1000, 120, 50),
        (1120, 200, 42),
        (1260, 140, 60),
        (1400, 230, 46),
        (1530, 130, 56),
        (1680, 180, 60),
    ):
        tone = mix("#6a5aa6", "#37316c", abs(x - MIDDLE) / 900)
        art += place(
            lift(
                f"M0,{-high - wide * 2}L{-wide * 0.6:.0f},{-high}L{-wide},{-high + 8}L{-wide},120L{wide},120L{wide},{-high + 8}L{wide * 0.6:.0f},{-high}Z",
                tone,
            ),
            x,
            390,
        )
        art += window(x - 8, 400 - high, 16, 26, "#ffcf7a") + window(x - 8, 460 - high, 16, 26, "#ffcf7a")
    return art


def roofs_near():
    art = ""
    for x, y, wide, tone in (
        (-60, 292, 170, "#4a3c78"),
        (1620, 290, 170, "#4a3c78"),
        (250, 284, 160, "#5d4284"),
        (1310, 284, 160, "#5d4284"),
        (540, 318, 140, "#473a74"),
        (1030, 318, 140, "#473a74"),
        (MIDDLE, 330, 150, "#6a4a8c"),
    ):
        art += chimney(x - wide * 0.4, y - 6, 0.9, "#8a5572") + roof(
            x, y, wide, 120, tone, abs(x - MIDDLE) > 10
        )
    return art


def cat():
    """On the ridge, before the moon; 90 x 90. Its tail is a picture of its own."""
    body = "M-22,38C-30,10 -20,-6 -10,-12C-18,-22 -18,-34 -14,-48L-5,-38L6,-38L14,-48C18,-34 18,-20 8,-12C20,0 24,20 20,38Z"
    return place(lift(body, "#221d3c", 0.3) + disc(-6, -28, 2.6, LAMP) + disc(6, -28, 2.6, LAMP), 45, 50)


def cat_tail():
    return place(line("M0,0C22,6 34,-6 30,-22C28,-32 36,-38 42,-34", "#221d3c", 7), 8, 44)


# --- the winter fair


def fair_sky():
    tones = ("#ffe6b0", "#ffd0a4", "#f3b0b6", "#bfb4da", "#86aedb", "#5f92cc", "#3f72b0")
    return box(
        tones,
        [
            ring(MIDDLE, 250, r, r * 0.82, n, 0.07, n)
            for r, n in ((170, 11), (290, 13), (420, 15), (560, 17), (720, 19), (900, 23))
        ],
    )


def pine(x, y, size, tone="#3d7480"):
    art = fold("M0,0L-7,0L-7,20L0,20Z", WOOD, 0.2)
    for top, wide in ((-40, 46), (-74, 38), (-104, 28)):
        art += fold(f"M0,{top - 38}L{-wide},{top + 40}L0,{top + 34}Z", tone, 0.25, 0.26)
        art += fold(
            f"M0,{top - 38}L{-wide * 0.6:.0f},{top + 9}L{-wide * 0.4:.0f},{top + 3}L{-wide * 0.2:.0f},{top + 12}L0,{top + 4}Z",
            "#f4fafc",
            0,
            0.16,
        )
    return place(art, x, y, size)


def fair_far():
    art = hills([290, 226, 300, 240, 306, 318, 310, 236, 296, 220, 290], "#9dbbdc")
    art += hills([330, 290, 322, 286, 330, 338, 330, 284, 324, 292, 330], "#c8dcee")
    for x, y, s in (
        (-90, 320, 0.9),
        (30, 316, 1.1),
        (120, 328, 0.8),
        (1440, 326, 0.8),
        (1530, 316, 1.1),
        (1650, 322, 0.9),
        (470, 330, 0.7),
        (1080, 330, 0.7),
    ):
        art += pine(x, y, s, "#5b92a4")
    return art


def wheel():
    """Turned behind the tents: 400 x 400."""
    rim, art = "#c9463c", ""
    for i in range(12):
        art += place(line("M0,0L0,-170", "#d98a70", 4), 0, 0, 1, 30 * i)
    for r, width, tone in ((176, 9, rim), (158, 3, "#fff4dc"), (96, 5, rim)):
        art += f'<circle r="{r}" fill="none" stroke="{INK}" stroke-opacity="0.2" stroke-width="{width + 5}"/><circle r="{r}" fill="none" stroke="{tone}" stroke-width="{width}"/>'
    for i in range(24):
        a = math.tau * i / 24
        art += disc(176 * math.cos(a), 176 * math.sin(a), 5, "#ffe08a")
    return place(art + place(facet_star(34, LAMP, 0.5, 8), 0, 0), 200, 200)


def cabin(tone):
    """Hangs on the wheel by the middle of its upper edge: 60 x 60."""
    art = fold("M0,2L-24,16L-24,22L0,22Z", tone, 0.25) + line("M-18,20L-18,38M18,20L18,38", "#fff4dc", 3)
    return place(art + fold("M0,36L-24,36C-22,50 -14,54 0,54Z", light(tone, 0.15), 0.2), 30, 0)


def tent(x, y, wide, high, tone, flag=LAMP):
    """Striped, with snow on its roof."""
    art, count = "", 8
    for i in range(count):
        left, right = (-wide + 2 * wide * j / count for j in (i, i + 1))
        stripe = tone if i % 2 else "#fff2dc"
        shade = 0.02 + 0.3 * (i / count)
        art += sheet(
            polygon((left * 0.86, 0), (right * 0.86, 0), (right * 0.86, 130), (left * 0.86, 130)),
            dark(stripe, shade + 0.06),
        )
        art += sheet(polygon((0, -high), (right, 0), (left, 0)), dark(stripe, shade))
        art += sheet(
            f"M{left},0L{right},0L{right},10Q{(left + right) / 2},28 {left},10Z", dark(stripe, shade * 0.6)
        )
    art += sheet(
        f"M0,{-high - 4}L{-wide * 0.5:.0f},{-high * 0.46:.0f}Q{-wide * 0.34:.0f},{-high * 0.5:.0f} {-wide * 0.24:.0f},{-high * 0.34:.0f}Q{-wide * 0.1:.0f},{-high * 0.52:.0f} 0,{-high * 0.4:.0f}Q{wide * 0.12:.0f},{-high * 0.56:.0f} {wide * 0.2:.0f},{-high * 0.42:.0f}Q{wide * 0.3:.0f},{-high * 0.56:.0f} {wide * 0.42:.0f},{-high * 0.54:.0f}Z",
        "#ffffff",
        0.92,
    )
    art += line(f"M0,{-high}L0,{-high - 34}", "#5a3b34", 4) + sheet(
        f"M0,{-high - 34}L30,{-high - 26}L0,{-high - 16}Z", flag
    )
    outline = polygon((-wide, 10), (0, -high), (wide, 10), (wide * 0.86, 130), (-wide * 0.86, 130))
    shade = "".join(line(outline, INK, width, 0.07) for width in (18, 11, 5))
    return place(shade + art, x, y)


def fair_near():
    art = ""
    for x, y, wide, high, tone in (
        (250, 318, 92, 92, "#d2503f"),
        (1310, 318, 92, 92, "#2f8b96"),
        (20, 300, 110, 106, "#2f8b96"),
        (1540, 300, 110, 106, "#d2503f"),
        (498, 330, 70, 66, "#e0a03c"),
        (1062, 330, 70, 66, "#8a5fae"),
    ):
        art += tent(x, y, wide, high, tone)
    art += hills([362, 350, 364, 352, 362, 366, 362, 350, 364, 352, 362], "#f2f8fb", 0.6)
    return art


# --- the attic


def attic_sky():
    """Rafters, and a round window with the afternoon behind it."""
    wall = "#7a4a2c"
    art = block(LEFT, TOP, RIGHT - LEFT, LOW + 400 - TOP, wall)
    for i, x in enumerate(range(LEFT, RIGHT, 76)):
        art += block(
            x,
            TOP,
            74,
            LOW + 400 - TOP,
            mix(("#7d4c2e", "#744428", "#85522f")[i % 3], "#3e2622", min(1, abs(x - MIDDLE) / 1000)),
        )
        art += block(x + 74, TOP, 2, LOW + 400 - TOP, "#40261f")
    art += "".join(disc(MIDDLE, 190, r, "#ffd98a", 0.09) for r in (520, 410, 320, 240))
    art += place("".join(line(ring(MIDDLE, 190, 166, 166), INK, w, 0.09) for w in (40, 26, 14)), 0, 5)
    art += (
        disc(MIDDLE, 190, 168, "#5a3526")
        + disc(MIDDLE, 186, 164, "#b5793f")
        + disc(MIDDLE, 190, 146, "#fff0b8")
    )
    art += disc(MIDDLE, 240, 94, "#ffd67f") + disc(MIDDLE, 252, 62, "#fff7dc")
    for i in range(8):
        art += place(line("M0,-40L0,-146", "#8a5530", 9), MIDDLE, 190, 1, 45 * i)
    art += f'<circle cx="{MIDDLE}" cy="190" r="40" fill="none" stroke="#8a5530" stroke-width="9"/>'
    return art


def beam(x, y, to_x, to_y, thick, tone):
    length = math.hypot(to_x - x, to_y - y)
    turn = math.degrees(math.atan2(to_y - y, to_x - x))
    path = polygon((0, -thick / 2), (length, -thick / 2), (length, thick / 2), (0, thick / 2))
    return place(
        lift(path, tone)
        + sheet(
            polygon((0, thick * 0.12), (length, thick * 0.12), (length, thick / 2), (0, thick / 2)),
            dark(tone, 0.25),
        ),
        x,
        y,
        1,
        turn,
    )


def attic_far():
    """Beams, shelves and what nobody dares to throw away."""
    art = ""
    for side in (-1, 1):
        art += beam(MIDDLE + 60 * side, -270, MIDDLE + 800 * side, 380, 34, "#6b3f28")
        art += beam(MIDDLE + 330 * side, -60, MIDDLE + 330 * side, 420, 28, "#764730")
        for y, start in ((214, 360), (300, 360)):
            x = MIDDLE + (start if side > 0 else -start - 330)
            art += cut(polygon((x, y), (x + 330, y), (x + 330, y + 9), (x, y + 9)), "#9a6238", 0.5)
    dice = random.Random(6)
    for x0, y in ((100, 214), (100, 300), (1150, 214), (1150, 300)):
        x = x0
        while x < x0 + 300:
            wide, high = dice.randint(11, 22), dice.randint(38, 62)
            if dice.random() < 0.16:
                x += 30
                continue
            tone = mix(
                dice.choice(("#c2553a", "#d89a42", "#3d8285", "#8a4f76", "#7d9150", PAPER)), "#5a3526", 0.25
            )
            art += (
                block(x, y - high, wide, high, tone)
                + block(x + wide - 5, y - high, 5, high, dark(tone, 0.25))
                + block(x, y - high + 9, wide, 4, BRASS)
            )
            x += wide + 1
    return art


def trunk_box(x, y, size, tone):
    art = lift("M-80,0L-80,-60C-80,-92 80,-92 80,-60L80,0Z", tone, 0.8) + block(-80, -52, 160, 8, BRASS)
    for at in (-56, 46):
        art += block(at, -80, 11, 80, BRASS)
    return place(art + fold("M0,-58L-11,-58L-11,-36L0,-32Z", "#ffdf8a", 0.3), x, y, size)


def dress_form(x, y, size, tone):
    art = line("M0,0L0,70M-26,84L0,66L26,84", "#4a2c22", 6)
    art += fold("M0,-92L-9,-92L-9,-78C-34,-74 -38,-62 -32,-34C-22,-16 -30,0 -38,14L0,14Z", tone, 0.35, 0.25)
    return place(art + fold("M0,-104L-7,-98L-7,-90L0,-90Z", BRASS, 0.2), x, y, size)


def attic_near():
    art = ""
    for x, size, tone in (
        (-20, 1.2, "#3d7a80"),
        (420, 0.9, "#b24c3a"),
        (1150, 0.9, "#3d7a80"),
        (1590, 1.2, "#b24c3a"),
    ):
        art += trunk_box(x, 362, size, tone)
    art += dress_form(270, 282, 1.1, "#d8a24a") + dress_form(1290, 282, 1.1, "#a8527a")
    return art + place(GLYPHS["feather"]("#ffd36b", BRASS), 1150, 268, 0.5, 20)


def mouse():
    """Lives here, 70 x 40."""
    body = "M-22,12C-24,-8 -2,-16 12,-10C24,-8 30,4 32,8L24,12Z"
    tail = line("M-22,10C-34,12 -30,0 -40,2", "#8d6f6a", 3)
    ear = disc(12, -11, 7, "#8d7d84") + disc(12, -11, 4, "#e0a8a0")
    return place(
        tail + lift(body, "#a2949a", 0.3) + ear + disc(23, 0, 2, INK) + disc(32, 8, 2.4, "#d9786a"), 42, 24
    )


def planet(radius, tone, belt=0):
    """On a string, 100 x 320, from whose upper end it swings."""
    art = line("M50,0L50,250", "#e8cfa0", 2.4) + disc(52, 264, radius, INK, 0.3) + disc(50, 260, radius, tone)
    art += place(
        sheet(
            f"M0,{-radius}C{radius * 1.33:.0f},{-radius} {radius * 1.33:.0f},{radius} 0,{radius}Z",
            dark(tone, 0.3),
        ),
        50,
        260,
    )
    if belt:
        art += place(
            f'<ellipse rx="{radius * 1.6:.0f}" ry="{radius * 0.4:.0f}" fill="none" stroke="#ffe2a0" stroke-width="4"/>',
            50,
            260,
            1,
            -14,
        )
    return art


# --- how a battle has ended: where that is told, for windows of every height


def rosette(x, y, radius, tone, folds=28):
    """A fan of pleated paper that has been closed to a ring."""
    edge, pleats = [], ""
    for i in range(2 * folds):
        angle = math.pi * i / folds
        reach = radius * (1 if i % 2 else 0.965)
        edge.append((x + reach * math.cos(angle), y + reach * math.sin(angle)))
    for i, (corner, then) in enumerate(zip(edge, edge[1:] + edge[:1])):
        lit_from = math.cos(
            math.pi * (i + 0.5) / folds + math.radians(125)
        )  # the lamp hangs on the left above
        side = light(tone, 0.08 + 0.08 * lit_from) if i % 2 else dark(tone, 0.13 - 0.06 * lit_from)
        pleats += sheet(polygon((x, y), corner, then), side)
    shade = "".join(line(polygon(*edge), INK, width, 0.06) for width in (46, 30, 15))
    return place(shade, 0, 6) + pleats


def victory():
    """Fans of gold and velvet: the house stands."""
    art = block(LEFT, TOP, RIGHT - LEFT, 1400, "#5f1a2a")
    for radius, tone in (
        (1080, "#7d2230"),
        (840, "#a83430"),
        (630, "#d05c32"),
        (455, "#eb9a3e"),
        (300, "#f8cd6b"),
    ):
        art += rosette(MIDDLE, 330, radius, tone)
    return art


def defeat():
    """The moon comes up behind the clouds, as it does for everybody."""
    tones = ("#e9f1ec", "#b7d0d8", "#84a9c0", "#587fa6", "#3d5f8d", "#2b4673", "#1e3259")
    holes = [
        ring(MIDDLE, 330, r, r * 0.86, n, 0.07, n)
        for r, n in ((250, 13), (350, 15), (470, 17), (610, 19), (770, 21), (950, 25))
    ]
    art, dice = box(tones, holes), random.Random(9)
    for _ in range(70):
        x, y = dice.uniform(LEFT, RIGHT), dice.uniform(TOP, 330)
        if math.hypot(x - MIDDLE, y - 330) > 640:
            art += sheet(star(dice.uniform(2.5, 6), 0.3, 4, x, y), "#e8f1f4", 0.8)
    return art


def ranking():
    """Before the closed curtain, where the best are called out."""
    art = place(scenery.curtain(RIGHT - LEFT, 1400, 26, "#54357f"), LEFT, TOP)
    for side in (-1, 1):
        art += place(scenery.beam("#ffe9b8", 60), MIDDLE + 640 * side, -230, 1.32, 0, -1.45 * side)
    return art


def cockade(tones):
    """Behind what is awarded, 1000 x 1000."""
    return "".join(rosette(500, 500, radius, tone, 24) for radius, tone in zip((470, 372, 284), tones))


def poster(name):
    """The place where two are going to meet: my half in the lamp's light, theirs in the moon's. Behind much else."""

    def edge(y):
        return MIDDLE - (y - 360) * 7 / 38

    def half(far, colour, strength):
        return sheet(polygon((edge(-600), -600), (far, -600), (far, 1300), (edge(1300), 1300)), colour, strength)

    there = {
        "harbour": lambda: place(ship(), 300, 330) + place(ship("#3d6a80", "#ffe2b4"), 1240, 330, 0.8)
        + place(sea(330, "#4aa3a6", shift=10) + sea(360, "#2b7d8c"), 0, 0),
        "fair": lambda: place(wheel(), 580, 20),
        "roofs": lambda: place(cat(), 820, 236),
    }  # fmt: skip
    layers = [LAYERS[f"{name}.{layer}"]() for layer in ("sky", "far")]
    before = there.get(name, str)()
    near = LAYERS[f"{name}.near"]() if f"{name}.near" in LAYERS else ""
    ledge = block(-400, 0, 2400, 700, "#6d4a40") + block(-400, 0, 2400, 5, "#e9b765")
    art = place("".join(layers) + before + near, MIDDLE * -0.4, 80, 1.4) + place(ledge, 0, 716)
    rim = polygon((edge(-600) - 12, -600), (edge(-600) + 12, -600), (edge(1300) + 12, 1300), (edge(1300) - 12, 1300))
    return art + half(-400, "#4a1420", 0.34) + half(2000, "#0a2148", 0.5) + sheet(rim, LAMP)


MOMENTS = {"victory": victory, "defeat": defeat, "ranking": ranking}

# --- the floors, seen from above: 2596 x 620, their far edge on top, the lamp on the left and the moon on the right

WIDE, DEEP = 2596, 620


def lit(warm, cool, x):
    return mix(warm, cool, min(1, max(0, (x / WIDE - 0.1) / 0.8)))


def ground(warm, cool, edge, art="", parts=22):
    """Sheets from the warm to the cool side, and the far edge of the stage."""
    step = WIDE // parts
    base = "".join(block(i * step, 0, step + 1, DEEP, lit(warm, cool, i * step)) for i in range(parts + 1))
    shade = sheet(polygon((0, 26), (WIDE, 26), (WIDE, 70), (0, 70)), INK, 0.2)
    return base + art + shade + block(0, 0, WIDE, 26, edge)


def town_floor():
    return scenery.planks("lamp") + place(scenery.planks("moon"), 1298)


def wood_floor():
    """A trodden clearing with moss and fallen leaves."""
    dice = random.Random(2)
    warm, cool, art = "#8c8a48", "#466f58", ""
    for part, tone in ((1.0, ("#9c8f54", "#5a7a5c")), (0.8, ("#ab9a60", "#698366"))):
        path = ring(WIDE / 2, 330, 1180 * part, 290 * part, 24, 0.05, part)
        art += line(path, INK, 8, 0.08)
        art += sheet(path, lit(*tone, WIDE / 2))
    for _ in range(46):
        x, y = dice.uniform(0, WIDE), dice.choice(
            (dice.uniform(60, 130), dice.uniform(520, 620), dice.uniform(60, 600))
        )
        tone = dice.choice(("#d8a040", "#c46a36", "#8fae4c", "#e0c25c"))
        art += place(
            fold("M0,-17C-15,-8 -13,9 0,17Z", mix(tone, lit(warm, cool, x), 0.3), 0.2),
            x,
            y,
            dice.uniform(0.7, 1.2),
            dice.uniform(0, 360),
        )
    for _ in range(60):
        x, y = dice.uniform(0, WIDE), dice.choice((dice.uniform(80, 150), dice.uniform(540, 620)))
        art += place(sheet("M-16,0L-10,-24L-5,0L0,-34L5,0L11,-22L16,0Z", lit("#5f8a44", "#2f6650", x)), x, y)
    return ground(warm, cool, "#3f7a48", art)


def harbour_floor():
    """The quay: weathered boards from side to side, with the water between them."""
    dice, art = random.Random(5), ""
    warm, cool = "#b38d78", "#77889a"
    for row, y in enumerate(range(26, DEEP, 66)):
        x = -dice.randint(0, 300)
        while x < WIDE:
            length = dice.choice((330, 420, 520))
            tone = lit(warm, cool, x + length / 2)
            art += block(x, y, length - 5, 60, light(tone, 0.08) if (row + int(x)) % 2 else dark(tone, 0.06))
            art += block(x, y + 55, length - 5, 5, dark(tone, 0.25))
            art += "".join(
                disc(x + at, y + off, 4, dark(tone, 0.4)) for at in (16, length - 22) for off in (16, 42)
            )
            x += length
    return ground("#3d6672", "#2c5468", "#e6c79a", art)


def roofs_floor():
    """Tiles, each row a little over the next."""
    art = ""
    for row, y in enumerate(range(DEEP + 20, 0, -62)):
        for i in range(-1, 25):
            x = i * 108 + 54 * (row % 2)
            tone = lit("#a3697c", "#5d5a8e", x + 54)
            tone = (tone, dark(tone, 0.07), light(tone, 0.06))[(i * 5 + row * 3) % 3]
            tile = f"M{x},{y - 90}L{x + 108},{y - 90}L{x + 108},{y - 24}Q{x + 54},{y + 26} {x},{y - 24}Z"
            art += place(sheet(tile, dark(tone, 0.36)), 0, 7) + sheet(tile, tone)
    return ground("#8a5a70", "#4f4d7c", "#d9a0a0", art)


def fair_floor():
    """The rink, on which somebody has practised."""
    dice, art = random.Random(11), ""
    warm, cool = "#b9cad8", "#7ea3c8"
    for _ in range(9):
        x, y = dice.uniform(100, 2500), dice.uniform(120, 560)
        art += sheet(ring(x, y, dice.uniform(160, 330), dice.uniform(40, 80)), "#ffffff", 0.16)
    for _ in range(26):
        x, y, r = dice.uniform(0, WIDE), dice.uniform(90, 600), dice.uniform(70, 190)
        a = dice.uniform(0, 360)
        art += place(
            line(
                f"M{-r:.0f},0Q{-r / 2:.0f},{-r * 0.9:.0f} 0,0Q{r / 2:.0f},{r * 0.8:.0f} {r:.0f},{-r * 0.2:.0f}",
                "#ffffff",
                3.4,
                0.55,
            ),
            x,
            y,
            1,
            a,
        )
    snow = f"M0,{DEEP}L0,560"
    for x in range(0, WIDE, 118):
        snow += f"Q{x + 59},{520 + dice.randint(0, 40)} {x + 118},{566 + dice.randint(0, 20)}"
    art += line(snow, INK, 9, 0.08) + sheet(snow + f"L{WIDE},{DEEP}Z", "#eaf2f6", 0.9)
    return ground(warm, cool, "#f4fafc", art)


def attic_floor():
    """Old boards under a carpet from somewhere far away."""
    art = ""
    for i in range(18):
        x = i * 146
        tone = lit("#a8703e", "#735048", x)
        art += block(x, 0, 147, DEEP, tone if i % 2 else dark(tone, 0.1)) + block(
            x, 0, 3, DEEP, dark(tone, 0.3)
        )
    middle, high = WIDE / 2, 332
    for part, tone in (
        (1, "#e0b060"),
        (0.965, "#8e2f34"),
        (0.84, "#d99a4c"),
        (0.815, "#3a5f68"),
        (0.6, "#e0b060"),
        (0.58, "#a03c38"),
    ):
        path = ring(middle, high, 1010 * part, 262 * part * (1 if part > 0.9 else 0.97))
        art += (line(path, INK, 16, 0.12) if part == 1 else "") + sheet(path, mix(tone, "#7a5440", 0.45))
    for i in range(28):
        angle = math.tau * i / 28
        x, y = middle + 912 * math.cos(angle), high + 236 * math.sin(angle)
        art += place(sheet("M0,-20L26,0L0,20L-26,0Z", mix("#e8c070", "#7a5440", 0.55)), x, y)
    for i in range(16):
        angle = math.tau * (i + 0.5) / 16
        art += place(
            sheet("M0,-26L34,0L0,26L-34,0Z", mix("#e8c070", "#7a5440", 0.55)),
            middle + 712 * math.cos(angle),
            high + 182 * math.sin(angle),
        )
    star_shape = facet_star(150, mix("#e8c070", "#7a5440", 0.55), 0.5, 8)
    return ground("#a8703e", "#735048", "#d3a06b", art + place(star_shape, middle, high, 1, 0, 2.6))


# --- what stands in front, at the left end of the footlights: 180 x 260 with its foot at 90, 248


def lamps():
    """The footlights, 1860 x 40, without the ledge that they stand on."""
    shell = fold("M0,-18C-17,-18 -23,-8 -23,4L0,4Z", "#e0a547", 0.3) + line(
        "M0,-14L0,2M-8,-12L-13,2M8,-12L13,2", "#8f5c2a", 2
    )
    return "".join(place(shell, x, 28) for x in range(90, 1830, 120))


def town_corner():
    post = (
        block(-4, -150, 8, 150, "#2a3f4c")
        + glow(0, -170, 52)
        + fold("M0,-196L-20,-186L-13,-150L0,-150Z", "#ffd673", 0.3, 0.16)
    )
    post += fold("M0,-208L-26,-186L0,-184Z", "#2a3f4c", 0.2) + fold(
        "M0,-14L-12,-10L-16,0L0,0Z", "#2a3f4c", 0.2
    )
    flowers = "".join(
        place(facet_star(13, tone, 0.62, 5), x, y)
        for x, y, tone in (
            (20, -40, "#e2604a"),
            (40, -50, LAMP),
            (60, -42, "#e88fa0"),
            (31, -28, PAPER),
            (52, -27, "#e2604a"),
        )
    )
    leafy = lift(ring(40, -34, 38, 20, 11, 0.2), "#3f7f52", 0.5)
    return post + leafy + flowers + place(fold("M0,-20L-36,-20L-30,2L0,2Z", "#b5553a", 0.35), 40, 0)


def wood_corner():
    return (
        fern(-36, 4, 1.25, "#2c7748", -12)
        + fern(34, 6, 0.95, "#4b934a", 12)
        + place(toadstool(0, 0, 1.5), 6, -38)
        + toadstool(42, -20, 0.8)
    )


def harbour_corner():
    barrel = fold("M0,-104L-34,-104C-46,-70 -46,-34 -34,0L0,0Z", "#9a6238", 0.4) + "".join(
        line(f"M-39,{y}L39,{y}", "#4c5d6b", 6) for y in (-84, -22)
    )
    rope = "".join(
        f'<ellipse cx="52" cy="{-8 - 11 * i}" rx="{33 - i}" ry="9" fill="#7d5c3a"/><ellipse cx="52" cy="{-11 - 11 * i}" rx="{33 - i}" ry="9" fill="#d9b67c"/>'
        for i in range(4)
    )
    return place(barrel, -30) + rope + place(gull_sitting(), -30, -104)


def gull_sitting():
    body = sheet(
        "M-26,-14C-14,-34 8,-34 14,-46C20,-58 36,-56 36,-46L48,-42L36,-38C36,-14 14,-4 -4,-6L-34,-8Z", PAPER
    )
    return (
        line("M0,-8L0,2M9,-8L9,2", "#e59a3c", 4)
        + body
        + sheet("M-40,-8L-22,-22C-8,-30 8,-24 10,-18C2,-8 -14,-8 -40,-8Z", "#93a5b5")
        + sheet("M36,-46L50,-42L36,-38Z", "#e59a3c")
        + disc(28, -46, 2.6, INK)
    )


def roofs_corner():
    wall = lift("M-52,4L-52,-92L52,-92L52,4Z", "#7a4a6c", 0.6) + sheet("M10,4L10,-92L52,-92L52,4Z", "#583657")
    for y in range(-80, 4, 20):
        wall += line(
            f"M-50,{y}L50,{y}" + "".join(f"M{x + 12 * (y // 20 % 2)},{y}l0,20" for x in range(-38, 40, 24)),
            "#452a49",
            2,
            0.6,
        )
    pots = "".join(place(fold("M0,-44L-13,-44L-17,0L0,0Z", "#c8684a", 0.3), x, -98) for x in (-26, 22))
    return wall + pots + place(fold("M0,-12L-60,-12L-60,0L0,0Z", "#9a6684", 0.3), 0, -90)


def fair_corner():
    art = ""
    for y, r in ((-34, 42), (-92, 31), (-138, 22)):
        art += (
            disc(3, y + 4, r, INK, 0.18)
            + disc(0, y, r, "#f6fbfd")
            + sheet(
                f"M{r * 0.1:.0f},{y - r}C{r * 1.3:.0f},{y - r} {r * 1.3:.0f},{y + r} {r * 0.1:.0f},{y + r}C{r * 0.7:.0f},{y + r * 0.4:.0f} {r * 0.7:.0f},{y - r * 0.4:.0f} {r * 0.1:.0f},{y - r}Z",
                "#c6d8e6",
            )
        )
    art += fold("M0,-186L-17,-186L-17,-160L-27,-160L-27,-153L0,-153Z", "#3c3550", 0.3) + block(
        -17, -167, 34, 6, EMBER
    )
    art += sheet("M2,-140L32,-133L2,-131Z", "#ee8a3c") + disc(-8, -144, 3, INK) + disc(9, -144, 3, INK)
    art += (
        line("M-24,-118Q0,-108 24,-118", "#c9463c", 11)
        + line("M14,-114L22,-80", "#c9463c", 11)
        + "".join(disc(0, y, 3.4, INK) for y in (-96, -80, -44))
    )
    return art + line("M28,-96L62,-122M52,-114L56,-132", WOOD, 5)


def attic_corner():
    art = ""
    for i, (wide, tone) in enumerate(((56, "#3d7a80"), (48, "#b24c3a"), (52, "#d89a42"), (40, "#7a4f86"))):
        y, x = -24 * i, (i * 7) % 11 - 5
        art += (
            cut(polygon((x - wide, y - 24), (x + wide, y - 24), (x + wide, y), (x - wide, y)), tone, 0.3)
            + block(x + wide - 22, y - 20, 22, 16, PAPER)
            + block(x - wide + 10, y - 24, 6, 24, BRASS)
        )
    art += (
        glow(0, -166, 50)
        + fold("M0,-142L-9,-142L-9,-100L0,-100Z", PAPER, 0.3)
        + fold("M0,-184C-14,-164 -10,-148 0,-146Z", "#ffb03c", 0, 0.1)
    )
    return art + fold("M0,-104L-26,-104L-20,-96L0,-96Z", BRASS, 0.3)


CORNERS = {
    "town": town_corner, "wood": wood_corner, "harbour": harbour_corner, "roofs": roofs_corner, "fair": fair_corner,
    "attic": attic_corner,
}  # fmt: skip

FLOORS = {
    "town": town_floor, "wood": wood_floor, "harbour": harbour_floor, "roofs": roofs_floor, "fair": fair_floor,
    "attic": attic_floor,
}  # fmt: skip

LAYERS = {
    draw.__name__.replace("_", "."): draw
    for draw in (
        town_sky, town_far, town_near, wood_sky, wood_far, wood_near, wood_crown, harbour_sky, harbour_far, roofs_sky,
        roofs_far, roofs_near, fair_sky, fair_far, fair_near, attic_sky, attic_far, attic_near,
    )
}  # fmt: skip

ACTORS = {
    "corner": lambda of: place(CORNERS[of](), 90, 248),
    "lamps": lamps,
    "beam": lambda tone: scenery.beam(tone, 0, 615),  # its lamp hangs above the highest window
    "waves": lambda tone, shift=0: place(sea(30, tone, shift=shift), -LEFT),
    "ship": lambda hull, sail="#f6e9cd": place(ship(hull, sail), 120, 200),
    "gull": gull,
    "ray": ray,
    "flake": lambda: sheet(star(15, 0.5, 6, 16, 16), "#ffffff"),
    "falling-star": lambda: sheet("M14,30L76,4L20,22Z", "#fff6d8", 0.7)
    + place(facet_star(11, "#fff6d8", 0.4, 4), 14, 26),
    "cat": cat,
    "cat-tail": cat_tail,
    "wheel": wheel,
    "cabin": cabin,
    "planet": planet,
    "owl": owl,
    "owl-lids": owl_lids,
    "balloon": balloon,
    "mouse": mouse,
}
