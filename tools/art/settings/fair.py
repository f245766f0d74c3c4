"""The winter fair and its wheel."""

import math
import random

from paper import EMBER, INK, LAMP, WOOD
from paper import block, dark, disc, facet_star, fold, light, line, place, polygon, sheet, star
from settings.sheets import DEEP, MIDDLE, WIDE, box, ground, hills, ring


def sky():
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


def far():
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


def near():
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


def floor():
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


def corner():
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


def meeting():
    return place(wheel(), 580, 20)


ACTORS = {
    "wheel": wheel,
    "cabin": cabin,
    "flake": lambda: sheet(star(15, 0.5, 6, 16, 16), "#ffffff"),
}
