"""What the shop sells by the heap, and the paper lanterns that a draw hangs up."""

import random

from icons import ICONS
from paper import BRASS, EMBER, INK, LAMP, PAPER, VELVET, WOOD
from paper import block, cut, dark, disc, facet_star, fold, light, line, mirror, place, polygon, sheet


def heap(thing, x, base, width, height, size):
    """A mound of coins or diamonds, the hindmost first."""
    dice = random.Random(width * 7 + height)
    step, art = 34 * size, ""
    rows = max(1, round(height / (21 * size)))
    for row in reversed(range(rows)):
        reach = width * (1 - row / rows) ** 0.7
        count = max(1, round(reach / step))
        for i in range(count):
            at = x + (i - (count - 1) / 2) * step + dice.uniform(-4, 4) * size
            turn = dice.choice((-22, -12, -5, 6, 14, 24))
            art += place(ICONS[thing](), at, base - 20 * size - row * 21 * size, size, turn)
    return art


def pinch(thing):
    napkin = cut(polygon((52, 138), (110, 118), (168, 138), (110, 160)), PAPER) + sheet(
        polygon((110, 118), (168, 138), (110, 160)), dark(PAPER, 0.16)
    )
    spots = ((88, 118, 0.92, -12), (132, 120, 0.92, 14), (110, 96, 1.05, 4))
    return napkin + "".join(place(ICONS[thing](), x, y, size, turn) for x, y, size, turn in spots)


def pocket(thing):
    bag = fold("M0,-46L-50,-46L-62,6L-46,40L0,42Z", "#4c8a94")
    rim = fold("M0,-52L-56,-52L-52,-38L0,-38Z", "#2f5c67", 0)
    patch = place(facet_star(17, LAMP, 0.42, 4), 0, 2)
    return heap(thing, 110, 84, 86, 44, 0.95) + place(bag + rim + patch, 110, 118)


def hat(thing):
    brim = fold("M0,-44L-78,-44L-70,-30L0,-28Z", "#4a2c52")
    body = fold("M0,-34L-52,-34L-44,42L0,42Z", "#5e3a68") + fold("M0,-26L-51,-26L-49,-8L0,-8Z", EMBER, 0)
    return heap(thing, 110, 88, 116, 62, 0.92) + place(body + brim, 110, 118)


def trunk(thing):
    lid = fold("M0,-94L-64,-94L-74,-50L0,-50Z", light(WOOD, 0.1)) + fold(
        "M0,-84L-55,-84L-62,-54L0,-54Z", dark(WOOD, 0.4), 0
    )
    box = (
        fold("M0,-30L-78,-30L-72,42L0,42Z", WOOD)
        + line("M-78,-30L78,-30", "#f4b93f", 7)
        + sheet("M-60,-30L-48,-30L-45,42L-56,42Z", "#f4b93f")
        + sheet("M60,-30L48,-30L45,42L56,42Z", "#cd8a2a")
        + fold("M0,-38L-12,-38L-12,-12L0,-4Z", "#f4b93f")
    )
    return place(lid, 110, 118) + heap(thing, 110, 96, 128, 52, 0.86) + place(box, 110, 118)


def wheel(x):
    spokes = "".join(place(block(-2, -22, 4, 44, dark(WOOD, 0.2)), 0, 0, 1, turn) for turn in (0, 45, 90, 135))
    rim = disc(3, 4, 26, INK, 0.26) + disc(0, 0, 26, BRASS) + disc(0, 0, 19, "#6a4430")
    return place(rim + spokes + disc(0, 0, 7, LAMP), x, 136)


def cart(thing):
    box = fold("M0,-18L-88,-18L-74,24L0,24Z", EMBER) + line("M-88,-18L88,-18", LAMP, 7)
    pole = line("M186,104L214,84", WOOD, 8)
    return heap(thing, 110, 106, 168, 84, 0.8) + pole + place(box, 110, 112) + wheel(62) + wheel(158)


def stage(thing):
    back = cut(polygon((14, 34), (110, 6), (206, 34), (206, 150), (14, 150)), "#2a515b")
    glow = disc(110, 92, 62, "#e8bd7e") + disc(110, 92, 48, "#f6d798")
    drapes = fold("M0,-88L-96,-64L-96,52L-76,52C-70,10 -50,-30 0,-46Z", VELVET, 0)
    ledge = fold("M0,44L-104,44L-104,60L0,60Z", "#6d463c") + line("M-104,44L104,44", LAMP, 5)
    crest = place(facet_star(18, LAMP, 0.44, 5), 110, 22)
    goods = heap(thing, 110, 146, 168, 76, 0.74)
    return back + glow + place(drapes, 110, 98) + goods + place(ledge, 110, 102) + crest


HOARDS = (pinch, pocket, hat, trunk, cart, stage)


def hoard(thing, amount):
    """Coins or diamonds, from a pinch (1) to a whole stage full of them (6)."""
    return HOARDS[amount - 1](thing)


SHELL = "M0,-124L-58,-118L-96,-50L-96,50L-58,118L0,124Z"
PANE = "M0,-104L-46,-99L-78,-44L-78,44L-46,99L0,104Z"
RIBS = "M0,-72L-82,-72M0,-24L-94,-24M0,24L-94,24M0,72L-82,72"


def wing(tone):
    """The left half of an open lantern, 100 x 280; the right one is its mirror image."""
    art = (
        sheet(SHELL, tone)
        + sheet(PANE, light(tone, 0.45))
        + line(RIBS, dark(tone, 0.28), 3)
        + sheet("M0,-140L-38,-136L-60,-114L0,-112Z", EMBER)
        + sheet("M0,112L-60,114L-38,136L0,140Z", EMBER)
    )
    return place(art, 100, 140)


def paper_lantern(tone, lit=1):
    """A closed lantern of folded paper with its ring and tassel: 220 x 340, the string begins at the upper edge."""
    rim = EMBER if lit else "#7c3a34"
    inner = light(tone, 0.5 if lit else 0.08)
    art = (
        line("M0,-170L0,-136", "#5a3b34", 4)
        + fold(SHELL, tone, 0.3, 0.2)
        + fold(PANE, inner, 0, 0.1)
        + line(RIBS, dark(tone, 0.25), 3, 0.8)
        + line(mirror(RIBS), dark(tone, 0.35), 3, 0.8)
        + fold("M0,-140L-38,-136L-60,-114L0,-112Z", rim)
        + fold("M0,112L-60,114L-38,136L0,140Z", rim)
        + line("M0,140L0,158", rim, 5)
        + fold("M0,152L-9,156L-7,170L0,170Z", BRASS, 0)
    )
    return place(art, 110, 170)
