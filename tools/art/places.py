"""Where a hero is at home: what stands behind his portrait, 240 x 300. Each place goes on for 200 on both sides, so that
a wide background can show more of it. His head is at 120, 124, and the light is there."""

import math
import random

from gags import GLYPHS
from paper import BRASS, DEEP, EMBER, INK, MID, PAPER, SPARK, WOOD
from paper import block, cut, dark, disc, facet_star, fold, light, line, mix, place, polygon, sheet, star

LEFT, RIGHT, LOW = -200, 440, 320
WIDE = range(LEFT, RIGHT, 40)


class Light:
    """The tones of a place, from the sky to what stands in front."""

    def __init__(self, look):
        self.deep, self.mid = DEEP[look.kind], MID[look.kind]
        self.glow = mix(light(look.colour, 0.3), SPARK[look.kind], 0.6)
        self.far = mix(self.deep, self.mid, 0.55)
        self.near = mix(self.deep, self.mid, 0.15)
        self.front = dark(self.deep, 0.3)
        self.trim = mix(look.second, self.deep, 0.25)
        self.dice = random.Random(f"{look.seed}place")


def sky(tone, colour):
    return block(LEFT, -60, RIGHT - LEFT, 400, colour)


def halo(tone, x=120, y=122, size=1.0):
    """Light in rings without edges that would catch the eye."""
    rings = ((150, 0.16), (126, 0.2), (104, 0.28), (84, 0.5))
    return "".join(disc(x, y, r * size, tone.glow, alpha) for r, alpha in rings)


def ridge(points, colour, shade=0.22):
    """A sheet that stands on the lower edge and throws its shadow on those behind."""
    return cut(polygon((LEFT, LOW), *points, (RIGHT, LOW)), colour, shade)


def hills(tone, heights, colour):
    step = (RIGHT - LEFT) / (len(heights) - 1)
    return ridge([(LEFT + i * step, y) for i, y in enumerate(heights)], colour)


def stars(tone, count=26, low=130):
    return "".join(
        sheet(
            star(tone.dice.uniform(2, 5), 0.35, 4, tone.dice.uniform(LEFT, RIGHT), tone.dice.uniform(0, low)),
            PAPER,
            0.75,
        )
        for _ in range(count)
    )


def thing(name, x, y, size, turn=0, main="#e8d6b4", trim=BRASS):
    return place(GLYPHS[name](main, trim), x, y, size, turn)


def lamp(x, y, length, size=1.0):
    art = line(f"M{x},{y - length}L{x},{y}", INK, 2, 0.7)
    art += disc(x, y + 14 * size, 30 * size, "#ffd36b", 0.16) + disc(
        x, y + 14 * size, 20 * size, "#ffd36b", 0.25
    )
    return art + place(fold("M0,0L-9,4L-12,16L-8,28L0,29Z", "#ffcf5c", 0.3, 0.18), x, y, size)


def threshold(tone):
    """An open door: warm inside, evening outside."""
    art = sky(tone, tone.near)
    for row in range(9):
        for x in range(LEFT - 20 * (row % 2), RIGHT, 44):
            if tone.dice.random() < 0.5:
                art += sheet(
                    polygon((x, row * 34), (x + 40, row * 34), (x + 40, row * 34 + 29), (x, row * 34 + 29)),
                    tone.far,
                    0.55,
                )
    arch = "M{0},320L{0},118C{0},18 {1},18 {1},118L{1},320Z"
    art += cut(arch.format(10, 230), light(tone.far, 0.28), 0.4) + sheet(arch.format(24, 216), tone.mid)
    art += sheet(arch.format(24, 216), tone.glow, 0.75) + disc(120, 120, 76, "#fff0cf", 0.4)
    for side in (-1, 1):
        leaf = polygon(
            (120 + 94 * side, 60), (120 + 156 * side, 26), (120 + 156 * side, 330), (120 + 94 * side, 320)
        )
        art += cut(leaf, tone.trim, 0.4) + disc(120 + 106 * side, 214, 5, BRASS)
        panel = polygon(
            (120 + 108 * side, 84), (120 + 144 * side, 66), (120 + 144 * side, 176), (120 + 108 * side, 176)
        )
        art += sheet(panel, dark(tone.trim, 0.25))
    return art + lamp(-60, 90, 150, 1.3) + lamp(300, 90, 150, 1.3)


def torn(tone):
    """A wood of torn posters."""
    art = sky(tone, tone.deep) + halo(tone, size=1.1)
    for depth, colour, step in ((0, tone.far, 50), (1, tone.near, 70)):
        for x in range(LEFT + 20 * depth, RIGHT, step):
            if 76 < x + 17 < 164:
                continue
            top = tone.dice.randint(-20, 70) + 46 * depth
            edge = [(x, LOW), (x + 2, top)]
            edge += [(x + i * 9, top + tone.dice.randint(-16, 18)) for i in range(1, 5)]
            edge += [(x + 42, LOW)]
            art += cut(polygon(*[(a - 4, b - 5) for a, b in edge]), mix(PAPER, colour, 0.35), 0.35)
            art += sheet(polygon(*edge), colour)
    return art + hills(tone, [262, 240, 270, 250, 274, 238, 264], tone.front)


def orbits(tone):
    """Above the clouds, where the sun is made ready."""
    art = sky(tone, tone.deep) + stars(tone) + halo(tone, 120, 130, 1.05)
    for radius, planet, turn in ((116, 9, 205), (158, 14, 330), (214, 11, 188), (262, 18, 352)):
        art += f'<circle cx="120" cy="130" r="{radius}" fill="none" stroke="{tone.glow}" stroke-width="1.6" stroke-opacity="0.55"/>'
        x, y = 120 + radius * math.cos(math.radians(turn)), 130 + radius * math.sin(math.radians(turn))
        art += place(
            disc(2, 3, planet, INK, 0.3)
            + disc(0, 0, planet, BRASS)
            + sheet(
                f"M0,{-planet}C{planet * 1.3},{-planet} {planet * 1.3},{planet} 0,{planet}Z", dark(BRASS, 0.3)
            ),
            x,
            y,
        )
    return art + clouds(tone, 258, light(tone.mid, 0.25)) + clouds(tone, 284, tone.mid)


def clouds(tone, y, colour):
    path, x = f"M{LEFT},{LOW + 20}L{LEFT},{y}", LEFT
    while x < RIGHT:
        width = tone.dice.choice((38, 52, 66))
        path += f"C{x},{y - width * 0.7:.0f} {x + width},{y - width * 0.7:.0f} {x + width},{y}"
        x += width
    return cut(path + f"L{RIGHT + 60},{LOW + 20}Z", colour, 0.25)


def lantern_wood(tone):
    art = sky(tone, tone.deep) + halo(tone)
    for x, width, colour in (
        (-176, 30, tone.far),
        (-104, 24, tone.far),
        (-20, 22, tone.far),
        (236, 24, tone.far),
        (318, 28, tone.far),
        (396, 24, tone.far),
        (-140, 40, tone.near),
        (-48, 34, tone.near),
        (262, 36, tone.near),
        (360, 42, tone.near),
    ):
        art += cut(polygon((x, -60), (x + width, -60), (x + width + 8, LOW), (x - 8, LOW)), colour, 0.3)
        side = 1 if x < 120 else -1
        art += line(f"M{x + width / 2},70L{x + width / 2 + 44 * side},24", colour, 9)
    for x, y in ((22, 46), (218, 62), (-70, 96), (312, 40), (-160, 60), (400, 92)):
        art += lamp(x, y, 160)
    return art + hills(tone, [250, 268, 244, 270, 248, 262, 242], tone.front)


def roofs(tone):
    art = (
        sky(tone, tone.deep)
        + stars(tone, 18, 90)
        + disc(120, 112, 100, tone.glow, 0.25)
        + disc(120, 112, 84, tone.glow)
    )
    art += (
        disc(92, 84, 13, tone.mid, 0.18)
        + disc(156, 146, 18, tone.mid, 0.18)
        + disc(86, 150, 8, tone.mid, 0.18)
    )
    for y, colour, step, lit in ((150, tone.far, 52, 0.3), (196, tone.near, 74, 0.6)):
        for x in range(LEFT - 10, RIGHT, step):
            top = y + tone.dice.randint(-26, 22)
            house = ((x, LOW), (x, top), (x + step / 2, top - step * 0.44), (x + step, top), (x + step, LOW))
            art += cut(polygon(*house), colour, 0.3)
            art += cut(
                polygon(
                    (x - 5, top + 4),
                    (x + step / 2, top - step * 0.44 - 6),
                    (x + step + 5, top + 4),
                    (x + step / 2, top - step * 0.44 + 5),
                ),
                tone.trim,
                0.2,
            )
            if tone.dice.random() < lit:
                art += block(x + step / 2 - 6, top + 14, 12, 17, "#ffd36b") + block(
                    x + step / 2 - 1, top + 14, 2, 17, colour
                )
            if tone.dice.random() < 0.5:
                art += block(x + step * 0.72, top - step * 0.36, 9, 22, dark(colour, 0.2))
    return art


def tea_mountain(tone):
    art = sky(tone, tone.mid) + halo(tone, size=1.1)
    for heights, colour in (
        ([170, 96, 176, 120, 60, 150, 210, 190, 120, 40, 130, 90, 180], tone.far),
        ([230, 190, 150, 226, 180, 236, 262, 240, 196, 140, 214, 176, 236], tone.near),
    ):
        art += hills(tone, heights, colour)
    for x, y in ((26, 176), (218, 166), (-110, 196), (340, 176)):
        art += sheet(
            f"M{x - 60},{y}C{x - 30},{y - 9} {x + 20},{y + 7} {x + 60},{y - 2}C{x + 30},{y + 14} {x - 30},{y + 12} {x - 60},{y}Z",
            PAPER,
            0.5,
        )
    for x, y, size in ((206, 148, 0.9), (-80, 150, 1.2)):
        house = "".join(
            fold(
                f"M0,{-22 - i * 24}L{-30 + i * 7},{-6 - i * 24}L{-20 + i * 7},{-4 - i * 24}L{-18 + i * 7},{10 - i * 24}L0,{10 - i * 24}Z",
                tone.trim if i % 2 else BRASS,
                0.2,
            )
            for i in (2, 1, 0)
        )
        art += place(house, x, y + 40, size)
    return art + hills(tone, [262, 274, 254, 272, 256, 276, 260], tone.front)


def breach(tone):
    """Somebody has gone straight on."""
    art = sky(tone, tone.glow) + disc(120, 120, 92, "#fff0cf", 0.7)
    hole = [
        (120 + r * math.cos(a), 140 + 1.25 * r * math.sin(a))
        for a, r in ((i * math.tau / 22, 112 if i % 2 else tone.dice.randint(78, 96)) for i in range(22))
    ]
    wall = f"M{LEFT},-60L{RIGHT},-60L{RIGHT},{LOW}L{LEFT},{LOW}Z" + polygon(*hole)
    art += (
        f'<path transform="translate(6 8)" fill-rule="evenodd" d="{wall}" fill="{INK}" fill-opacity="0.3"/>'
    )
    art += f'<path fill-rule="evenodd" d="{wall}" fill="{tone.near}"/>'
    for row in range(13):
        for x in range(LEFT - 22 * (row % 2), RIGHT, 46):
            y = row * 26 - 20
            if math.hypot(x + 20 - 120, (y + 10 - 140) / 1.25) > 132:
                brick = polygon((x, y), (x + 41, y), (x + 41, y + 21), (x, y + 21))
                art += sheet(
                    brick, tone.dice.choice((tone.far, tone.mid, tone.far, mix(tone.far, tone.trim, 0.4)))
                )
    for x, y, turn in (
        (16, 252, 20),
        (212, 262, -24),
        (-40, 282, 8),
        (268, 286, 30),
        (30, 30, 40),
        (222, 40, -30),
    ):
        art += place(fold("M0,-9L-18,-9L-18,9L0,9Z", tone.mid, 0.4), x, y, 1, turn)
    return art


def snow(tone):
    art = sky(tone, mix(tone.deep, tone.mid, 0.4)) + halo(tone, size=0.95)
    white = mix("#eaf4f4", tone.mid, 0.12)
    for y, size, colour, step in ((212, 0.9, tone.far, 44), (252, 1.35, tone.near, 76)):
        for x in range(LEFT, RIGHT, step):
            if abs(x + 10 - 120) < 60:
                continue
            tree = "".join(
                fold(f"M0,{-118 + i * 30}L{-20 - i * 7},{-74 + i * 32}L0,{-80 + i * 32}Z", colour, 0.15)
                + sheet(
                    f"M0,{-118 + i * 30}L{-11 - i * 3},{-94 + i * 31}L-4,{-99 + i * 31}L2,{-92 + i * 31}L8,{-100 + i * 31}L{11 + i * 3},{-94 + i * 31}Z",
                    white,
                )
                for i in (2, 1, 0)
            )
            art += place(tree, x + 10, y + tone.dice.randint(-10, 10), size)
        art += hills(
            tone,
            [y + 10, y - 4, y + 12, y + 2, y + 14, y - 2, y + 8],
            mix(white, tone.mid, 0.5 if size < 1 else 0.25),
        )
    for _ in range(70):
        art += disc(
            tone.dice.uniform(LEFT, RIGHT),
            tone.dice.uniform(0, 290),
            tone.dice.choice((1.6, 2.4, 3.4)),
            "#ffffff",
            0.85,
        )
    return art


def parade(tone):
    art = sky(tone, tone.far) + halo(tone, size=1.15)
    flags = ("#e0593a", "#ffd36b", PAPER, "#4f8fe0", tone.trim)
    for y, sag in ((8, 46), (46, 54)):
        for left in range(LEFT, RIGHT, 160):
            art += line(f"M{left},{y}Q{left + 80},{y + 2 * sag} {left + 160},{y}", PAPER, 2.4)
            for i in range(1, 8):
                t = i / 8
                x, hang = left + 160 * t, y + 4 * sag * t * (1 - t)
                art += cut(polygon((x - 9, hang), (x + 9, hang), (x, hang + 22)), flags[(i + y) % 5], 0.2)
    for _ in range(60):
        x, y = tone.dice.uniform(LEFT, RIGHT), tone.dice.uniform(10, 240)
        art += place(
            sheet("M-4,-3L4,-2L3,3L-4,2Z", tone.dice.choice(flags)), x, y, 1, tone.dice.randint(0, 90)
        )
    for y, colour in ((238, tone.near), (264, tone.front)):
        for x in range(LEFT, RIGHT, 34):
            up = tone.dice.randint(-8, 8)
            art += disc(x + 14, y + up, 12, colour) + sheet(
                f"M{x - 6},{LOW}C{x - 4},{y + up + 8} {x + 32},{y + up + 8} {x + 36},{LOW}Z", colour
            )
            if tone.dice.random() < 0.4:
                art += line(f"M{x + 24},{y + 20}L{x + 30},{y - 24}", colour, 6)
    return art


def sea(tone):
    art = sky(tone, tone.far) + halo(tone, size=1.15)
    for x, y, size in ((10, 152, 0.8), (-110, 130, 1.1), (340, 160, 1.2)):
        ship = cut("M-40,0L40,0L28,22L-28,22Z", tone.trim) + line("M0,0L0,-66", WOOD, 4)
        ship += fold("M0,-66L-34,-10L0,-6Z", PAPER, 0.2)
        art += place(ship, x, y, size)
    for x, y in ((206, 50), (232, 72), (30, 36), (-60, 60), (300, 40)):
        art += line(f"M{x - 11},{y - 4}Q{x - 4},{y - 8} {x},{y}Q{x + 4},{y - 8} {x + 11},{y - 4}", PAPER, 3)
    for i, colour in enumerate((light(tone.mid, 0.2), tone.mid, tone.far, tone.near)):
        y, shift = 172 + 28 * i, 18 * (i % 2)
        path = f"M{LEFT - 40},{LOW + 20}L{LEFT - 40},{y}"
        for x in range(LEFT - 40 + shift, RIGHT + 40, 40):
            path += f"C{x + 8},{y - 22} {x + 30},{y - 20} {x + 34},{y - 8}C{x + 28},{y - 8} {x + 30},{y + 2} {x + 40},{y}"
        art += cut(path + f"L{RIGHT + 90},{LOW + 20}Z", colour, 0.3)
    return art


def throne(tone):
    art = sky(tone, tone.near)
    for x in range(LEFT + 10, RIGHT, 100):
        art += sheet(
            f"M{x + 10},{LOW}L{x + 10},90C{x + 10},40 {x + 80},40 {x + 80},90L{x + 80},{LOW}Z", tone.far
        )
    art += halo(tone, size=0.9) + cut(
        "M30,320L30,86C50,70 60,40 74,26L90,44L104,12L120,-6L136,12L150,44L166,26C180,40 190,70 210,86L210,320Z",
        tone.trim,
        0.4,
    )
    art += sheet(
        "M46,320L46,98C62,84 74,62 84,52L120,20L156,52C166,62 178,84 194,98L194,320Z",
        mix(tone.glow, tone.mid, 0.2),
    )
    art += line("M46,320L46,98C62,84 74,62 84,52L120,20L156,52C166,62 178,84 194,98L194,320", BRASS, 4)
    for x in (-176, -76, 276, 376):
        banner = (
            fold("M0,-20L-24,-20L-24,120L0,146Z", EMBER, 0.35)
            + line("M-28,-20L28,-20", BRASS, 6)
            + place(facet_star(15, "#ffd36b", 0.42, 5), 0, 46)
        )
        art += place(banner, x, 30)
    for x in (0, 240, -130, 330):
        art += cut(
            polygon((x - 13, -60), (x + 13, -60), (x + 13, LOW), (x - 13, LOW)), light(tone.mid, 0.16), 0.4
        )
        art += sheet(polygon((x + 3, -60), (x + 13, -60), (x + 13, LOW), (x + 3, LOW)), tone.mid)
    return art


def workshop(tone):
    art = sky(tone, tone.near) + halo(tone, size=1.05)

    def gear(x, y, radius, colour):
        teeth = "".join(
            place(cut(f"M-7,{-radius - 9}L7,{-radius - 9}L9,0L-9,0Z", colour, 0), 0, 0, 1, 30 * i)
            for i in range(12)
        )
        return place(
            disc(4, 5, radius, INK, 0.3)
            + teeth
            + disc(0, 0, radius, colour)
            + disc(0, 0, radius * 0.6, dark(colour, 0.28))
            + disc(0, 0, radius * 0.2, BRASS),
            x,
            y,
            1,
            tone.dice.randint(0, 30),
        )

    for x, y, radius, colour in (
        (26, 40, 34, tone.mid),
        (214, 66, 42, tone.far),
        (-54, 96, 56, tone.far),
        (-140, 30, 40, tone.mid),
        (300, 26, 38, tone.mid),
        (374, 110, 60, tone.far),
        (14, 150, 28, tone.trim),
    ):
        art += gear(x, y, radius, colour)
    for x, y, turn in ((52, 96, 20), (196, 14, -30), (-100, 170, 44), (270, 180, 10), (330, 66, 70)):
        art += thing("staple", x, y, 0.34, turn, PAPER)
    art += cut(polygon((LEFT, 232), (RIGHT, 232), (RIGHT, LOW), (LEFT, LOW)), dark(WOOD, 0.25), 0.4)
    return (
        art
        + block(LEFT, 232, RIGHT - LEFT, 5, light(WOOD, 0.3))
        + thing("stapler", -90, 206, 0.7)
        + thing("scissors", 340, 196, 0.7, 40)
    )


def library(tone):
    art = sky(tone, tone.near)
    spines = (tone.trim, "#b9552b", "#d8a24a", "#2f7f86", "#7b3f63", "#8c9a4c", PAPER, tone.mid)
    for shelf in range(5):
        floor = 42 + shelf * 66
        x = LEFT
        while x < RIGHT:
            wide, high = tone.dice.randint(9, 18), tone.dice.randint(36, 54)
            colour = mix(tone.dice.choice(spines), tone.deep, 0.3)
            art += block(x, floor - high, wide, high, colour) + block(
                x + wide - 4, floor - high, 4, high, dark(colour, 0.25)
            )
            art += block(x, floor - high + 8, wide, 3, BRASS)
            x += wide + (14 if tone.dice.random() < 0.12 else 1)
        art += cut(polygon((LEFT, floor), (RIGHT, floor), (RIGHT, floor + 9), (LEFT, floor + 9)), WOOD, 0.5)
    art += (
        disc(124, 126, 104, INK, 0.35)
        + disc(120, 120, 104, WOOD)
        + disc(120, 120, 95, tone.mid)
        + disc(120, 120, 95, tone.glow, 0.8)
    )
    return (
        art
        + line("M120,25L120,215M25,120L215,120", WOOD, 6)
        + lamp(-60, 60, 140, 1.3)
        + lamp(300, 60, 140, 1.3)
    )


def cranes(tone):
    art = sky(tone, tone.mid) + halo(tone, size=1.1)
    art += hills(tone, [150, 200, 130, 206, 176, 224, 240, 214, 150, 196, 120, 190, 150], tone.far)
    art += hills(tone, [220, 250, 196, 246, 232, 262, 268, 250, 226, 256, 200, 240, 222], tone.near)
    for i, (x, y, size) in enumerate(
        (
            (22, 60, 0.42),
            (216, 44, 0.5),
            (34, 150, 0.36),
            (206, 140, 0.3),
            (-60, 50, 0.6),
            (-130, 120, 0.5),
            (300, 90, 0.6),
            (376, 40, 0.44),
        )
    ):
        art += line(f"M{x},{-60}L{x},{y - 10}", PAPER, 1.4, 0.7) + thing(
            "crane", x, y, size, -10 + 7 * (i % 4), (PAPER, "#f3a07c", "#ffd36b")[i % 3]
        )
    return art


def profiles(tone):
    """Silhouettes on the line, ten minutes before sunset."""
    art = sky(tone, tone.far) + halo(tone, size=1.2) + line(f"M{LEFT},30Q120,52 {RIGHT},30", PAPER, 2)
    for x, y, turn in ((14, 66, -5), (226, 68, 6), (-84, 70, 3), (318, 68, -4), (-170, 58, 5), (404, 58, 5)):
        card = cut("M-30,-34L30,-34L30,44L-30,44Z", PAPER, 0.35) + disc(0, 0, 17, INK)
        card += (
            sheet("M-26,44C-24,20 24,20 26,44Z", INK)
            + sheet("M10,-12L23,3L14,9Z", INK)
            + block(-4, -42, 8, 15, BRASS)
        )
        art += place(card, x, y, 0.9, turn)
    dots = "".join(f"M{x},{196 + 10 * math.sin(x / 30):.0f}l9,0" for x in range(LEFT, RIGHT, 18))
    art += ridge([(x, 196 + 10 * math.sin(x / 30)) for x in range(LEFT, RIGHT, 12)], tone.near) + line(
        dots, PAPER, 2.6, 0.8
    )
    return art + thing("scissors", -70, 190, 0.6, 90) + thing("scissors", 300, 194, 0.6, -90)


def hut(tone):
    """Smoke from a chimney, soup on the fire."""
    art = sky(tone, tone.deep) + halo(tone)
    for x in range(LEFT, RIGHT, 36):
        if abs(x - 110) > 50:
            art += place(
                fold("M0,-150L-26,-92L-15,-94L-34,-46L-18,-48L-40,0L0,0Z", tone.far, 0.25),
                x,
                232 + tone.dice.randint(-20, 20),
                1.1,
            )
    art += hills(tone, [232, 246, 226, 250, 230, 248, 234], tone.near)
    for x, size in ((206, 0.8), (-70, 1.2)):
        home = (
            block(18, -96, 14, 34, tone.mid)
            + fold("M0,-50L-34,-50L-34,20L0,20Z", light(WOOD, 0.1), 0.3)
            + fold("M0,-92L-54,-40L0,-46Z", tone.trim, 0.3)
        )
        home += block(-10, -26, 20, 24, "#ffd36b") + disc(0, -14, 30, "#ffd36b", 0.2)
        home += "".join(disc(26 + 7 * i, -108 - 20 * i, 8 + 4 * i, PAPER, 0.4 - 0.08 * i) for i in range(4))
        art += place(home, x, 232, size)
    for x, y, size in (
        (22, 262, 1),
        (52, 274, 0.7),
        (-30, 280, 1.4),
        (262, 282, 1.3),
        (300, 268, 0.9),
        (-140, 278, 1.2),
    ):
        cap = (
            sheet("M-6,0L6,0L8,24L-8,24Z", PAPER)
            + fold("M0,-22C-24,-20 -28,-2 -26,4L0,6Z", EMBER, 0.3)
            + disc(-10, -8, 4, PAPER)
            + disc(6, -12, 3, PAPER)
        )
        art += place(cap, x, y, size)
    return art


def mirrors(tone):
    art = sky(tone, tone.deep) + halo(tone, size=1.25)
    for x in range(LEFT, RIGHT, 64):
        for y in range(-20, 300, 74):
            shift = 32 * (y // 74 % 2)
            if math.hypot(x + shift - 120, y - 124) < 74:
                continue
            shine = tone.dice.choice(
                (tone.mid, light(tone.mid, 0.3), tone.far, light(tone.trim, 0.2), tone.glow)
            )
            art += place(fold("M0,-36L-30,0L0,36Z", shine, 0.3, 0.3), x + shift, y)
    for turn in range(0, 360, 30):
        art += place(sheet("M0,0L-7,-330L7,-330Z", "#fff6d8", 0.16), 120, 122, 1, turn + 8)
    return (
        art
        + place(facet_star(20, "#ffffff", 0.3, 4), 24, 40)
        + place(facet_star(14, "#ffffff", 0.3, 4), 214, 84)
    )


def margins(tone):
    """He stands in a book as high as a house."""
    art = sky(tone, tone.deep) + stars(tone, 30, 200)
    page = mix(PAPER, tone.glow, 0.3)
    for side in (-1, 1):
        for i in range(4):
            far = 120 + (250 - 9 * i) * side
            art += cut(
                f"M120,{34 + i * 3}C{120 + 70 * side},{-6 + i * 4} {120 + 150 * side},{-2 + i * 4} {far},{26 + i * 4}L{far},340L120,340Z",
                dark(page, 0.3 - 0.08 * i) if side < 0 else dark(page, 0.42 - 0.08 * i),
                0.25,
            )
        for row in range(10):
            y, length = 62 + row * 24, tone.dice.randint(88, 170)
            art += line(
                f"M{120 + 26 * side},{y}Q{120 + 80 * side},{y - 16} {120 + (30 + length) * side},{y - 10}",
                mix(INK, page, 0.5),
                3.4,
                0.55,
            )
    art += halo(tone, size=0.85)
    return (
        art
        + thing("feather", 222, 60, 0.5, 20)
        + thing("feather", -40, 40, 0.7, -20)
        + thing("feather", 320, 110, 0.7, 30)
    )


def story_tree(tone):
    art = (
        sky(tone, tone.mid)
        + halo(tone, size=1.2)
        + hills(tone, [214, 196, 220, 204, 226, 198, 216], tone.far)
    )
    trunk = "M0,320L-8,120C-30,90 -60,80 -96,40L-84,34C-56,64 -20,74 0,96Z"
    for x, size in ((-60, 1.1), (310, 1.2)):
        art += place(fold(trunk, WOOD, 0.3), x, 0, size)
    for _ in range(64):
        x, y = tone.dice.choice(
            (tone.dice.uniform(-200, 42), tone.dice.uniform(198, 440))
        ), tone.dice.uniform(-20, 84)
        leaf = fold(
            "M0,-12L-15,-14L-15,10L0,13Z",
            tone.dice.choice((PAPER, "#ffd36b", light(tone.mid, 0.4), tone.trim)),
            0.3,
        )
        art += place(leaf, x, y, tone.dice.uniform(0.8, 1.5), tone.dice.randint(-40, 40))
    for x in (10, 226, -110, 340):
        art += place(cut("M-7,0L7,0L7,70L0,60L-7,70Z", EMBER, 0.3), x, 86 + x % 30)
    return art + hills(tone, [258, 244, 262, 250, 268, 246, 260], tone.near)


def spill(tone):
    """Ink has its own way with letters."""
    page = mix(PAPER, tone.glow, 0.45)
    art = sky(tone, page) + "".join(
        block(LEFT, y, RIGHT - LEFT, 2, mix(page, tone.mid, 0.35)) for y in range(26, 300, 26)
    )
    art += disc(120, 122, 104, "#ffffff", 0.35)
    path, x = f"M{LEFT},-60", LEFT
    path += f"L{LEFT},24"
    while x < RIGHT:
        width = tone.dice.choice((18, 26, 34))
        low = tone.dice.randint(30, 120) if abs(x + width / 2 - 120) > 74 else tone.dice.randint(6, 20)
        path += f"C{x + 3},{low * 0.5:.0f} {x},{low} {x + width * 0.35:.0f},{low}C{x + width * 0.75:.0f},{low} {x + width * 0.6:.0f},20 {x + width},16"
        x += width
    art += cut(path + f"L{RIGHT + 40},-60Z", tone.deep, 0.3)
    for x, y, size in ((22, 186, 0.9), (220, 168, 0.8), (-80, 160, 1.5), (330, 190, 1.6), (-160, 240, 1)):
        art += thing("blot", x, y, size * 0.55, 10 * size, tone.mid)
    return art + hills(tone, [270, 256, 280, 262, 284, 258, 274], tone.deep)


PLACES = {
    draw.__name__: draw
    for draw in (
        threshold, torn, orbits, lantern_wood, roofs, tea_mountain, breach, snow, parade, sea, throne, workshop, library,
        cranes, profiles, hut, mirrors, margins, story_tree, spill,
    )
}  # fmt: skip


def home(look):
    return PLACES[look.scene](Light(look))
