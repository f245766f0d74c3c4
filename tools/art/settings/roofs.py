"""Above the roofs, before the moon."""

import math
import random

from paper import LAMP, dark, disc, facet_star, fold, light, line, mix, place, polygon, sheet, star
from settings.sheets import DEEP, LEFT, MIDDLE, RIGHT, TOP, box, ground, lift, lit, ring, window


def sky():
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


def far():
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


def near():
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


def floor():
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


def corner():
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


def meeting():
    return place(cat(), 820, 236)


ACTORS = {
    "cat": cat,
    "cat-tail": cat_tail,
    "falling-star": lambda: sheet("M14,30L76,4L20,22Z", "#fff6d8", 0.7)
    + place(facet_star(11, "#fff6d8", 0.4, 4), 14, 26),
}
