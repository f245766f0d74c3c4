"""A clearing in the wood, and the oldest tree, in which somebody lives."""

import random

from paper import EMBER, INK, PAPER, dark, disc, fold, light, line, mix, place, sheet
from settings.sheets import LEFT, LOW, MIDDLE, RIGHT, TOP, WIDE, box, glow, ground, hills, lift, lit, ring


def sky():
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


def far():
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


def crown():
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


def near():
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


def floor():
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


def corner():
    return (
        fern(-36, 4, 1.25, "#2c7748", -12)
        + fern(34, 6, 0.95, "#4b934a", 12)
        + place(toadstool(0, 0, 1.5), 6, -38)
        + toadstool(42, -20, 0.8)
    )


ACTORS = {"owl": owl, "owl-lids": owl_lids}
