"""The paper theatre at dusk, in layers that the camera can slide against each other, and whole backgrounds.

Layers are drawn for a stage of 1560 x 720 with 80 to spare on the left and right, and go on above and below it, so that
a moving camera and screens of other shapes never see an edge.
"""

import math
import random

from heroes import figure
from paper import EMBER, INK, LAMP, LEDGE, MOON, VELVET
from paper import block, cut, dark, disc, fold, light, line, mix, number, place, polygon, shadow, sheet

WIDTH, HEIGHT = 1720, 1520
LEFT, TOP = -80, -520
RIGHT, BOTTOM = LEFT + WIDTH, TOP + HEIGHT

# From the zenith to the sun.
SKY = {
    "dusk": ("#1b3a4d", "#245060", "#33686f", "#6f8f7c", "#cf9c62", "#e9bd7b"),
    "ember": ("#3a2138", "#552c41", "#7d3b42", "#b3583f", "#e08a4a", "#f6c46c"),
    "moon": ("#14263f", "#1c3557", "#27496f", "#3f6c8f", "#7fa9bd", "#cfe3e6"),
}


def band(top, bottom, colour, alpha=None):
    return sheet(polygon((LEFT, top), (RIGHT, top), (RIGHT, bottom), (LEFT, bottom)), colour, alpha)


def sky(x=780, y=372, rings=(760, 600, 440, 290, 160), hour="dusk"):
    """The sun goes down at x, y in flat rings."""
    zenith, *tones = SKY[hour]
    return band(TOP, BOTTOM, zenith) + "".join(disc(x, y, r, tone) for r, tone in zip(rings, tones))


def moon(x, y):
    return (
        disc(x, y, 62, MOON, 0.25)
        + disc(x, y, 50, "#dcecec")
        + place(sheet("M0,-50C66,-48 66,48 0,50Z", "#b4ced2"), x, y)
    )


def town(ground, colour, seed, low=30, high=110, windows=None):
    """A row of cut-out houses, gables, towers and domes."""
    dice = random.Random(seed)
    x = LEFT - 40
    outline = f"M{x},{BOTTOM}L{x},{ground}"
    lights = ""
    while x < RIGHT + 40:
        width = dice.choice((46, 60, 74, 92))
        top = ground - dice.randint(low, high)
        roof = dice.choice(("gable", "gable", "flat", "tower", "dome"))
        outline += f"L{x},{top}"
        if roof == "gable":
            outline += f"L{x + width / 2:.0f},{top - width * 0.5:.0f}"
        elif roof == "flat":
            outline += f"L{x + 8},{top}L{x + 8},{top - 12}L{x + width - 8},{top - 12}L{x + width - 8},{top}"
        elif roof == "tower":
            outline += f"L{x + width * 0.3:.0f},{top}L{x + width / 2:.0f},{top - width * 1.1:.0f}L{x + width * 0.7:.0f},{top}"
        else:
            outline += f"C{x},{top - width * 0.7:.0f} {x + width},{top - width * 0.7:.0f} {x + width},{top}"
        outline += f"L{x + width},{top}"
        if windows and dice.random() < 0.8:
            for part in (0.25, 0.6):
                lights += block(round(x + width * part), top + dice.randint(14, 34), 7, 11, windows)
        x += width
    return cut(outline + f"L{x},{BOTTOM}Z", colour, 0.3) + lights


def boards(edge=352, warm="#a87049", cool="#74666a"):
    """The floor of the stage: warm from the lamp on my side, cool from the moon on the other."""
    vanishing = edge - 330
    spread = (BOTTOM - vanishing) / (edge - vanishing)
    art = band(edge, BOTTOM, mix(warm, cool, 0.5))
    for i in range(-16, 16):
        left, right = 780 + i * 74, 780 + (i + 1) * 74 + 0.6
        tone = mix(warm, cool, min(1, max(0, (i + 10) / 20)))
        corners = (
            (left, edge),
            (right, edge),
            (780 + (right - 780) * spread, BOTTOM),
            (780 + (left - 780) * spread, BOTTOM),
        )
        art += sheet(polygon(*corners), tone if i % 2 else dark(tone, 0.1))
    return art + band(edge, edge + 6, "#d3a06b") + band(edge + 6, edge + 14, INK, 0.25)


def planks(side, length=620, warm="#a87049", cool="#74666a"):
    """Half of the stage's floor seen from above, its far end on top: for a floor that lies in space."""
    width, count = 118, 11
    dice = random.Random(7 if side == "lamp" else 8)
    art = ""
    for i in range(count):
        x = i * width
        from_left = i if side == "lamp" else i + count
        tone = mix(warm, cool, min(1, max(0, (from_left - 2) / (2 * count - 6))))
        tone = tone if i % 2 else dark(tone, 0.1)
        art += block(x, 0, width + 1, length, tone)
        seam = dark(tone, 0.22)
        art += block(x, 0, 2, length, seam)
        for y in (dice.randint(90, 300), dice.randint(360, 590)):  # where two boards meet, with their nails
            art += block(x, y, width, 3, seam)
            art += "".join(block(x + at, y + off, 4, 6, seam) for at in (12, width - 14) for off in (-14, 12))
    return art + block(0, 0, width * count, 26, "#d3a06b") + sheet(
        polygon((0, 26), (width * count, 26), (width * count, 62), (0, 62)), INK, 0.25
    )


def beam(colour, lamp=70, reach=620, width=560):
    """Light that falls through dusty air, from its lamp in the upper left corner to a round pool on the floor."""

    def cone(left, right, near, far):
        edge, dip = round(reach * 0.84), round(reach * 1.04)
        path = f"M{left},0L{right},0L{far},{edge}C{far},{dip} {near},{dip} {near},{edge}Z"
        return sheet(path, colour, 0.1)

    return cone(0, lamp, 134, width) + cone(lamp // 4, lamp - lamp // 4, 235, 482)


def spots(y=476):
    """Pools of light on the boards."""
    return "".join(
        f'<ellipse cx="{x}" cy="{y}" rx="360" ry="96" fill="{tone}" fill-opacity="{alpha}"/>'
        for x, tone, alpha in ((400, "#ffdf9c", 0.16), (1160, "#c4e4ee", 0.14))
    )


def ledge(top=602, colour=LEDGE):
    """The front of the stage, where entries and hands lie."""
    return band(top, BOTTOM, colour) + band(top, top + 6, "#e5ae5c") + band(top + 6, top + 18, INK, 0.35)


def footlights(top=596):
    lamp = fold("M0,-18C-17,-18 -23,-8 -23,4L0,4Z", "#e0a547", 0.3) + line(
        "M0,-14L0,2M-8,-12L-13,2M8,-12L13,2", "#8f5c2a", 2
    )
    return ledge(top) + "".join(place(lamp, x, top) for x in range(-60, RIGHT + 60, 120))


# What the public wears in front of us, above a head of radius 40
HATS = (
    "",
    "M-58,-16L58,-16L58,-26L34,-26L30,-70L-30,-70L-34,-26L-58,-26Z",  # a hat that somebody will complain about
    "M-34,-22L-40,-74L-8,-38ZM34,-22L40,-74L8,-38Z",  # ears
    "M-20,-34C-26,-74 26,-74 20,-34Z",  # a bun
    "",
    "M-38,-16L-42,-62L-20,-42L0,-68L20,-42L42,-62L38,-16Z",  # royalty
    "M-52,-12C-30,-60 30,-60 52,-12Z",  # a cap
)


def public(back=790, front=885, tone="#4b302c"):
    """They sit before the stage, and we behind them."""
    art = ""
    for row, (y, size, step) in enumerate(((back, 0.9, 118), (front, 1.15, 150))):
        shade = dark(tone, 0.22 * row)
        for i, x in enumerate(range(LEFT - 20 + 60 * row, RIGHT + 80, step)):
            person = sheet("M-84,150C-84,66 -40,52 0,52C40,52 84,66 84,150L84,400L-84,400Z", shade) + disc(0, 0, 40, shade)
            hat = HATS[(i * 3 + row * 2) % len(HATS)]
            art += place(person + (sheet(hat, shade) if hat else ""), x, y + (i * 7 + row) % 4 * 6, size)
    return art


def curtain(width, drop, folds=4, tone=VELVET):
    """The left one, from 0, 0; its shadow falls 9 beyond `width`."""
    art = sheet(polygon((0, 0), (width + 9, 0), (width + 9, drop), (0, drop)), INK, 0.3)
    step = width / folds
    for i in range(folds):
        x, crease, end = i * step, (i + 0.55) * step, (i + 1) * step
        art += sheet(
            polygon((x, 0), (crease, 0), (crease, drop), (x, drop)), tone if i % 2 else light(tone, 0.1)
        )
        art += sheet(polygon((crease, 0), (end, 0), (end, drop), (crease, drop)), dark(tone, 0.35))
    return art + sheet(polygon((width - 5, 0), (width, 0), (width, drop), (width - 5, drop)), "#e0a547")


def curtains(width, drop=HEIGHT):
    side = curtain(width - LEFT, drop, 4 if width < 200 else 6)
    return place(side, LEFT, TOP) + place(side, RIGHT, TOP, 1, 0, -1)


def valance(height=54, step=130, tone=VELVET):
    """The scalloped cloth along the upper edge, from 0, 0; one scallop is `step` wide."""
    hem = round(height * 0.55)
    art = ""
    for x in range(0, 14 * step, step):

        def at(part):
            return round(x + step * part)

        cloth = f"M{x},0L{x + step},0L{x + step},{hem}C{at(0.8)},{height} {at(0.2)},{height} {x},{hem}Z"
        shaded = f"M{at(0.5)},0L{x + step},0L{x + step},{hem}C{at(0.85)},{round(height * 0.86)} {at(0.65)},{round(height * 0.9)} {at(0.5)},{round(height * 0.89)}Z"
        art += shadow(cloth, 0, 6, 0.3) + sheet(cloth, tone) + sheet(shaded, dark(tone, 0.22))
        art += line(f"M{x},{hem}C{at(0.2)},{height} {at(0.8)},{height} {x + step},{hem}", "#e0a547", 4)
    return art


def lantern(x, top, y, scale=1, colour="#ffcf5c"):
    """A paper lantern on a string from `top` down to y: fills a quiet corner of the sky."""
    art = (
        fold("M0,0L-14,4L-23,24L-15,48L0,51Z", colour, 0.25, 0.2)
        + fold("M0,4L-7,7L-11,25L-7,45L0,47Z", light(colour, 0.4), 0, 0.1)
        + fold("M0,-5L-11,-4L-14,5L0,6Z", EMBER, 0)
        + fold("M0,46L-14,45L-10,54L0,55Z", EMBER, 0)
        + line("M0,55L0,68", EMBER, 4)
    )
    glow = disc(x, y + 26 * scale, 50 * scale, colour, 0.16) + disc(
        x, y + 26 * scale, 36 * scale, colour, 0.18
    )
    return line(f"M{x},{top}L{x},{y}", "#5a3b34", 2.5) + glow + place(art, x, y, scale)


def cloud(colour, front):
    """Two sheets on strings, 340 x 200, to be pulled across the sky."""
    strings = "".join(line(f"M{x},0L{x},130", "#5a3b34", 2) for x in (112, 236))
    back = "M20,170C2,132 44,112 72,128C76,84 140,72 164,108C190,78 246,88 252,124C292,108 334,136 318,170Z"
    near = "M62,184C44,158 78,140 100,150C112,120 164,122 172,148C198,134 240,150 234,184Z"
    return strings + cut(back, colour, 0.2) + cut(near, front, 0.2)


def dart(colour=LAMP):
    """One of the darts of an aiming line; points up."""
    return fold("M0,-12L-10,8L0,3Z", colour, 0.35)


def wall():
    """The quiet striped wall behind every list."""
    art = band(TOP, BOTTOM, "#234851")
    for x in range(-120, RIGHT, 120):
        art += sheet(polygon((x, TOP), (x + 60, TOP), (x + 60, BOTTOM), (x, BOTTOM)), "#27505a")
    return art


def rays(x=780, y=330, wall_tone="#1b3a46", ray_tone="#2b5863", rings=("#4f7f7c", "#d9a062", "#f3cd8a")):
    """Behind great moments."""
    art = band(TOP, BOTTOM, wall_tone)
    for i in range(24):
        ends = [
            (x + 1100 * math.cos(a), y + 1100 * math.sin(a))
            for a in (i * math.pi / 12, (i + 0.5) * math.pi / 12)
        ]
        art += sheet(polygon((x, y), *ends), ray_tone)
    return art + "".join(disc(x, y, r, tone) for r, tone in zip((330, 262, 200), rings))


def theatre(edge=396):
    """Sky, town and empty stage."""
    return (
        sky(780, edge - 16)
        + town(edge + 4, "#3d6a70", 12, 60, 150)
        + town(edge + 24, "#29505a", 4, 50, 100, "#e9b765")
        + boards(edge)
    )


def stand(look, x, foot, scale=0.8):
    """A figure with the shadow under its stand; those on the right half face left. Without a look only the shadow."""
    art = f'<ellipse cx="{x}" cy="{foot + 3}" rx="{number(74 * scale)}" ry="12" fill="{INK}" fill-opacity="0.35"/>'
    return art + (place(figure(look), x, foot, scale, 0, scale if x <= 780 else -scale) if look else "")


def opening(cast=()):
    """Five heroes on the lit stage, between lanterns. Without a cast both are left to the login screen, which moves
    them."""
    art = theatre()
    if not cast:
        art += "".join(stand(None, x, 556 if x == 768 else 538, 1.2) for x in (315, 545, 768, 992, 1225))
    for look, x in zip(cast, (380, 570, 1000, 1190, 780)):
        art += stand(look, x, 446 if x == 780 else 436, 0.92 if x == 780 else 0.8)
    art += curtains(250)
    for x, y, scale, colour in (
        (310, 104, 0.9, "#ffcf5c"),
        (420, 84, 0.66, "#f59a4c"),
        (1140, 84, 0.66, "#f59a4c"),
        (1250, 104, 0.9, "#ffcf5c"),
    ) * bool(cast):
        art += lantern(x, 20, y, scale, colour)
    art += place(valance(70, 156), -312, 0) + band(TOP, 0, VELVET)
    return art + "".join(block(x, TOP, 78, -TOP, dark(VELVET, 0.22)) for x in range(-78, RIGHT, 156))


def limelight():
    """Falls on the closed curtain."""
    return disc(780, 330, 330, "#ffdf9c", 0.1) + disc(780, 330, 240, "#ffdf9c", 0.1)


def caller(cast):
    """Keeps the audience company in the limelight while the scenery changes."""
    return limelight() + stand(cast[0], 780, 616, 1.8)


def closed():
    """Before the play: the curtain is down, the footlights are on."""
    art = place(curtain(WIDTH, HEIGHT, 26), LEFT, TOP) + limelight()
    return art + footlights(640) + place(valance(70, 156), -312, 0)


def interval(cast):
    """Between two plays: some of the company wait before the curtain."""
    art = closed()
    for look, x in zip(cast, (500, 690, 870, 1060)):
        art += stand(look, x, 690, 1)
    return art


def versus():
    """Lamp against moon: my side left, the opponent's right."""

    def edge(y):
        return 780 - (y - 360) * 7 / 38

    def slope(left, right, colour):
        corners = ((edge(TOP) + left, TOP), (edge(TOP) + right, TOP), (edge(BOTTOM) + right, BOTTOM))
        return sheet(polygon(*corners, (edge(BOTTOM) + left, BOTTOM)), colour)

    art = band(TOP, BOTTOM, "#6b2a26") + slope(0, 2000, "#1b3a4d")
    sides = ((372, ("#8d3b30", "#cf7a3f", "#f0b65c")), (1188, ("#2b5b75", "#5c8fae", "#a9d6e2")))
    for x, tones in sides:
        art += "".join(disc(x, 372, r, tone) for r, tone in zip((330, 262, 200), tones))
    return art + slope(-12, 12, LAMP)


def draft():
    """Two dressing rooms wall to wall: the lamp burns in mine, the moon looks into the other one. Each half is cut out
    and kept at its own edge of the screen."""
    art = ""
    sides = (
        (-80, 251, ("#5a2728", "#713530", "#a3533a", "#d8914c", "#f0bd6a")),
        (780, 1309, ("#1a3445", "#204459", "#2f607a", "#5d93b0", "#a9d6e2")),
    )
    for left, x, (wall_tone, *tones) in sides:
        art += block(left, -100, 860, 920, wall_tone)
        art += "".join(disc(x, 396, r, tone) for r, tone in zip((352, 272, 200, 150), tones))
    return art


def night_town(hour="dusk"):
    """The town without a stage, behind the lobby and calm pages."""
    far, middle, near = (
        mix(tone, SKY[hour][0], 0.35 if hour != "dusk" else 0) for tone in ("#3d6a70", "#29505a", "#1b3a44")
    )
    return (
        sky(640, 330, (780, 610, 450, 330, 272), hour)
        + town(470, far, 12, 50, 120)
        + town(520, middle, 4, 50, 110, "#ffcf6b")
        + town(600, near, 21, 40, 80)
    )
