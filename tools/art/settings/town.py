"""The town at dusk, with the clock tower that has its five minutes of sun."""

import random

import scenery
from paper import BRASS, INK, LAMP, PAPER, block, disc, facet_star, fold, line, mix, place
from settings.sheets import LEFT, MIDDLE, RIGHT, box, glow, ground, lift, lit, ring, window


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


def sky():
    tones = ("#ffdf9a", "#f7bd6d", "#dd8f58", "#8d7a6c", "#3f6e74", "#265664", "#1b4253")
    return box(tones, [ring(MIDDLE, 300, r, r * 0.94) for r in (150, 260, 390, 540, 700, 900)])


def far():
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


def near():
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


def floor():
    return scenery.planks("lamp") + place(scenery.planks("moon"), 1298)


def corner():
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


ACTORS = {"balloon": balloon}
