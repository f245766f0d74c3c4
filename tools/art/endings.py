"""How a battle has ended: what hangs where that is told, for windows of every height."""

import math
import random

import scenery
from paper import INK, block, dark, light, line, place, polygon, sheet, star
from settings.sheets import LEFT, MIDDLE, RIGHT, TOP, box, ring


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


MOMENTS = {"victory": victory, "defeat": defeat, "ranking": ranking}
