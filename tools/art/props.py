"""Class emblems, and the things that heroes hold. Both point up; a prop has its grip at the origin."""

from paper import PAPER, STEEL, WOOD, cut, dark, disc, facet_star, fold, light, line, place, polygon, sheet

EMBLEMS = {}


def emblem(draw):
    EMBLEMS[draw.__name__] = draw
    return draw


@emblem
def defense(colour):
    return fold("M0,-46L-38,-32L-36,8C-32,28 -16,40 0,48Z", colour) + fold(
        "M0,-24L-18,-17L-17,6C-14,16 -8,22 0,27Z", light(colour, 0.55), 0
    )


@emblem
def physic(colour):
    return place(
        fold("M0,-52L-10,-38L-9,18L0,18Z", colour)
        + fold("M0,16L-24,12L-22,22L0,26Z", light(colour, 0.5))
        + fold("M0,24L-5,24L-6,46L0,50Z", dark(colour, 0.2)),
        0,
        0,
        1.05,
        38,
    )


@emblem
def magic(colour):
    return facet_star(50, colour, 0.36, 4) + place(facet_star(25, light(colour, 0.5), 0.4, 4), 0, 0, 1, 45)


@emblem
def assist(colour):
    return fold("M0,-50C-34,-26 -40,10 0,48Z", colour) + line(
        "M0,-26L0,48M0,-2L-14,-14M0,18L-16,4M0,-2L14,-14M0,18L16,4", light(colour, 0.65), 4
    )


@emblem
def export(colour):
    arms = "".join(
        place(fold("M0,-50L-13,-18L-6,-20L-5,0L0,0Z", colour), 0, 0, 1, turn) for turn in (0, 120, 240)
    )
    return arms + place(facet_star(15, light(colour, 0.6), 0.5, 3), 0, 0, 1, 60)


PROPS = {}


def prop(draw):
    PROPS[draw.__name__] = draw
    return draw


@prop
def sword(main, trim):
    return (
        fold("M0,-118L-10,-102L-9,-14L0,-14Z", light(STEEL, 0.35))
        + fold("M0,-18L-26,-22L-24,-10L0,-8Z", trim)
        + fold("M0,-8L-5,-8L-5,18L0,22Z", main)
    )


@prop
def sabre(main, trim):
    return (
        cut("M-4,-12C-10,-50 -2,-92 26,-122C22,-84 16,-48 8,-12Z", light(STEEL, 0.4))
        + sheet("M8,-12C14,-48 20,-84 26,-122C8,-88 2,-50 2,-12Z", STEEL)
        + fold("M0,-16L-20,-12L-18,-4L0,-4Z", trim)
        + fold("M0,-4L-5,-4L-5,20L0,24Z", main)
    )


@prop
def spear(main, trim):
    return (
        fold("M0,-100L-4,-100L-4,96L0,96Z", WOOD)
        + fold("M0,-146L-13,-112L-6,-92L0,-92Z", light(STEEL, 0.35))
        + fold("M0,-96L-9,-96L-7,-80L0,-78Z", trim)
        + cut("M2,-82L34,-74L22,-62L36,-50L2,-58Z", main)
    )


@prop
def axe(main, trim):
    return (
        fold("M0,-112L-5,-112L-5,70L0,70Z", light(trim, 0.2))
        + cut("M4,-102C22,-108 34,-120 40,-128C54,-100 54,-72 40,-46C34,-56 22,-66 4,-70Z", light(STEEL, 0.3))
        + sheet("M40,-128C54,-100 54,-72 40,-46L36,-52C44,-74 44,-98 35,-122Z", light(STEEL, 0.8))
        + cut("M-4,-98L-22,-92L-22,-78L-4,-74Z", trim)
    )


@prop
def hammer(main, trim):
    return (
        fold("M0,-90L-5,-90L-5,72L0,72Z", light(trim, 0.2))
        + cut("M-34,-124L34,-124L38,-118L38,-84L34,-78L-34,-78L-38,-84L-38,-118Z", STEEL)
        + sheet("M0,-124L34,-124L38,-118L38,-84L34,-78L0,-78Z", dark(STEEL, 0.28))
        + cut("M-16,-128L16,-128L16,-74L-16,-74Z", trim)
        + sheet("M0,-128L16,-128L16,-74L0,-74Z", dark(trim, 0.25))
    )


@prop
def staff(main, trim):
    return (
        fold("M0,-92L-4,-92L-4,96L0,96Z", light(trim, 0.2))
        + cut("M0,-146C-36,-144 -38,-96 0,-88C-18,-100 -18,-128 0,-146Z", trim)
        + sheet("M0,-88C38,-96 36,-130 14,-142C24,-122 18,-100 0,-88Z", dark(trim, 0.25))
        + place(facet_star(17, light(main, 0.55), 0.4, 4), 1, -117)
    )


@prop
def lantern(main, trim):
    return line("M0,94L0,-100C0,-134 40,-134 40,-108", WOOD, 8) + place(
        disc(0, 14, 28, "#ffd36b", 0.28)
        + fold("M0,-10L-10,-6L-17,6L-13,34L0,36Z", "#ffcf5c", 0.2, 0.16)
        + fold("M0,-14L-14,-6L-14,0L0,0Z", trim, 0)
        + fold("M0,30L-14,30L-12,38L0,38Z", trim, 0),
        40,
        -100,
    )


@prop
def bow(main, trim):
    return (
        line("M-6,-104L-6,104", PAPER, 2)
        + cut("M-8,-110C14,-96 34,-50 32,0C34,50 14,96 -8,110C10,84 20,44 19,0C20,-44 10,-84 -8,-110Z", main)
        + cut("M17,-18L34,-18L34,18L17,18Z", trim)
    )


@prop
def banner(main, trim):
    return (
        fold("M0,-140L-4,-136L-4,96L0,96Z", PAPER)
        + cut("M4,-132L66,-126L54,-98L68,-70L4,-76Z", main)
        + sheet("M4,-92L61,-84L68,-70L4,-76Z", dark(main, 0.25))
        + place(facet_star(13, light(trim, 0.4), 0.4, 4), 28, -104)
    )


@prop
def scythe(main, trim):
    return (
        fold("M0,-112L-4,-112L-4,96L0,96Z", light(trim, 0.2))
        + cut("M-6,-116C30,-134 66,-118 80,-78C56,-100 28,-104 -4,-96Z", light(STEEL, 0.35))
        + sheet("M80,-78C56,-100 28,-104 -4,-96L-4,-101C28,-112 58,-108 80,-78Z", STEEL)
    )


@prop
def fan(main, trim):
    leaves = ""
    for i in range(7):
        w = -78 + i * 26
        leaves += place(
            sheet("M0,0L-13,-78L0,-84Z", light(main, 0.12))
            + sheet("M0,0L0,-84L13,-78Z", dark(main, 0.2))
            + sheet("M0,-84L-13,-78L-12,-70L0,-75Z", light(trim, 0.3))
            + sheet("M0,-84L13,-78L12,-70L0,-75Z", trim),
            0,
            0,
            1,
            w,
        )
    return leaves + disc(0, -2, 8, trim)


@prop
def shield(main, trim):
    return (
        fold("M0,-66L-46,-50L-44,14C-38,42 -18,60 0,70Z", trim)
        + fold("M0,-54L-36,-41L-34,12C-29,34 -14,49 0,57Z", main, 0)
        + place(facet_star(24, light(trim, 0.5), 0.38, 4), 0, -4)
    )


@prop
def book(main, trim):
    return place(
        cut("M-36,-44L30,-44L36,-38L36,40L-36,40Z", main)
        + sheet("M-36,-44L-24,-44L-24,40L-36,40Z", dark(main, 0.3))
        + sheet("M-24,40L36,40L36,32L-24,32Z", PAPER)
        + place(facet_star(20, light(trim, 0.3), 0.4, 4), 6, -6),
        0,
        -20,
    )


def screen(tone="#d9c39a", trim="#b8573a"):
    """Four leaves of card that stand on the floor, zigzag: who has been hit keeps low behind them."""
    art = ""
    for i, left in enumerate((-76, -38, 0, 38)):
        near, far = (0, 7) if i % 2 else (7, 0)
        leaf = polygon((left, near - 36), (left + 38, far - 36), (left + 38, far + 34), (left, near + 34))
        edge = polygon((left, near - 36), (left + 38, far - 36), (left + 38, far - 26), (left, near - 26))
        art += cut(leaf, dark(tone, 0.16 * (i % 2))) + sheet(edge, dark(trim, 0.16 * (i % 2)))
    return art
