"""The attic, where everything is kept."""

import math
import random

from gags import GLYPHS
from paper import BRASS, INK, PAPER
from paper import block, cut, dark, disc, facet_star, fold, line, mix, place, polygon, sheet
from settings.sheets import DEEP, LEFT, LOW, MIDDLE, RIGHT, TOP, WIDE, glow, ground, lift, lit, ring


def sky():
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


def far():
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


def near():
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


def floor():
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


def corner():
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


ACTORS = {"planet": planet, "mouse": mouse}
