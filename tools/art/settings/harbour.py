"""The harbour, with its lighthouse."""

import random

from paper import BRASS, EMBER, INK, PAPER, block, dark, disc, fold, light, line, place, sheet
from settings.sheets import DEEP, LEFT, LOW, MIDDLE, RIGHT, WIDE, box, glow, ground, lift, lit, ring


def sky():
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


def far():
    """Islands before the horizon, with the lighthouse in the middle."""
    art = sea(330, "#c9787c", 90, 8)
    for x, size, tone in ((150, 1.1, "#8a5f7c"), (1390, 1.25, "#7c5b7a"), (470, 0.6, "#a86a7c")):
        island = "M-170,40C-130,-6 -110,-40 -70,-46C-40,-84 0,-92 26,-58C60,-60 90,-20 170,40Z"
        art += place(lift(island, tone), x, 318, size)
    return art + place(lighthouse(), MIDDLE, 86)


def gull():
    """Its wings can be beaten: 70 x 40."""
    return place(fold("M0,4C-10,-10 -22,-14 -34,-8C-22,-6 -12,4 0,14Z", "#fff6e4", 0.15, 0.14), 35, 20)


def floor():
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


def corner():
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


def meeting():
    ships = place(ship(), 300, 330) + place(ship("#3d6a80", "#ffe2b4"), 1240, 330, 0.8)
    return ships + place(sea(330, "#4aa3a6", shift=10) + sea(360, "#2b7d8c"), 0, 0)


ACTORS = {
    "waves": lambda tone, shift=0: place(sea(30, tone, shift=shift), -LEFT),
    "ship": lambda hull, sail="#f6e9cd": place(ship(hull, sail), 120, 200),
    "gull": gull,
    "ray": ray,
}
