"""What leads a new player: a pointing glove, the spotlight; and the things of the activities."""

import parts
from icons import ICONS, icon
from paper import BRASS, EMBER, LAMP, LEAF, NIGHT, PAPER, WOOD
from paper import block, cut, dark, disc, facet_star, fold, light, line, place, polygon, sheet, star


def hand():
    """A white glove that points up; its finger tip is the origin."""
    glove = (
        "M-7,6L-3,0L4,0L9,6L9,39L15,35L22,37L24,43L30,41L35,46L36,52L41,54L43,62L39,80L30,92"
        "L-3,92L-13,80L-28,61L-29,53L-22,49L-9,58Z"
    )
    return (
        cut(glove, "#fffaf0")
        + sheet("M20,92L30,92L39,80L43,62L41,54L36,52L35,46L33,70Z", "#d9c7ad")
        + line("M9,38L9,56M23,42L22,57M35,50L33,61", "#b39c86", 3)
        + cut("M-8,90L35,90L39,116L-12,116Z", EMBER)
        + sheet("M14,90L35,90L39,116L14,116Z", dark(EMBER, 0.22))
        + line("M-8,92L35,92", LAMP, 4)
    )


def spot(alpha):
    """A square of darkness with a lit hole in its middle; four sheets around it dim the rest."""
    hole = "M240,60C339,60 420,141 420,240C420,339 339,420 240,420C141,420 60,339 60,240C60,141 141,60 240,60Z"
    art = f'<path fill-rule="evenodd" fill="{NIGHT}" fill-opacity="{alpha}" d="M0,0L480,0L480,480L0,480Z{hole}"/>'
    for radius, width, glow in ((182, 5, 1), (190, 10, 0.28), (201, 10, 0.14)):
        art += (
            f'<circle cx="240" cy="240" r="{radius}" fill="none" stroke="{LAMP}" stroke-width="{width}"'
            f' stroke-opacity="{glow}"/>'
        )
    return art


def frame():
    """The same light round something square; stretches. What it holds is 18 inside."""

    def ring(inset, width):
        return "".join(
            polygon(*parts.octagon(edge, edge, 96 - 2 * edge, 96 - 2 * edge, 24 - 0.6 * edge))
            for edge in (inset, inset + width)
        )

    return "".join(
        f'<path fill-rule="evenodd" fill="{LAMP}" fill-opacity="{alpha}" d="{ring(inset, width)}"/>'
        for inset, width, alpha in ((12, 5, 1), (6, 6, 0.28), (0, 6, 0.14))
    )


def box():
    """The prompter's box at the front of the stage, 300 x 96: whoever sits in it whispers lines."""
    planks = "M-46,12L-74,80M-86,22L-112,80M46,12L74,80M86,22L112,80"
    return (
        fold("M0,2L-92,10L-130,40L-140,84L0,84Z", WOOD, 0.3, 0.3)
        + line(planks, dark(WOOD, 0.3), 3)
        + line("M-139,84L-129,41L-91,11L0,3L91,11L129,41L139,84", "#e5ae5c", 5)
        + cut("M-148,80L148,80L148,94L-148,94Z", BRASS)
        + place(facet_star(17, LAMP, 0.42, 4), 0, 46)
    )


def ropes(end):
    """Two ropes, 160 x 24, on which the next sign of the activities hangs; the last ones end in tassels, 160 x 60."""
    if end == "sign":
        return block(12, 0, 4, 24, "#d9a152") + block(144, 0, 4, 24, "#d9a152")
    tassel = block(-2, 0, 4, 22, "#d9a152") + disc(0, 24, 5, LAMP) + fold("M0,27L-5,27L-9,49L0,52Z", EMBER)
    return place(tassel, 14, 0) + place(tassel, 146, 0)


def stamp(tone):
    """What a visitor gets on the day's ticket; lies over it."""
    rings = "".join(
        f'<circle cx="0" cy="0" r="{r}" fill="none" stroke="{tone}" stroke-width="{width}"/>'
        for r, width in ((55, 6), (45, 2.5))
    )
    return place(rings + sheet("M-31,0L-20,-12L-7,1L21,-26L32,-15L-7,24Z", tone), 64, 64, 1, -12)


def pot(state):
    """The glue pot, 360 x 360: cold, cooking or ready."""
    iron = "#56707a"
    glue = {"cold": "#b9ab8d", "cooking": "#f3d9a0", "ready": LAMP}[state]
    art = ""
    if state != "cold":
        flame = fold("M0,-44C-8,-24 -30,-14 -26,12C-24,28 -12,34 0,34Z", "#ff9a3d", 0, 0.2)
        flame += fold("M0,-14C-4,-4 -16,4 -14,16C-12,28 -6,32 0,32Z", LAMP, 0, 0.12)
        art += place(flame, -72, 150, 0.9) + place(flame, 72, 150, 0.9) + place(flame, 0, 140, 1.3)
    art += fold("M-78,84L-104,84L-118,182L-96,182Z", dark(iron, 0.3))
    art += line("M-128,12C-172,14 -172,64 -124,62M128,12C172,14 172,64 124,62", "#33454d", 10)
    art += place(cut("M-7,-110L7,-110L9,10L-9,10Z", WOOD) + cut("M-14,-2L14,-2L16,26L-16,26Z", BRASS), 58, -72, 1, 24)
    art += fold("M0,-58L-118,-52L-138,2L-126,62L-82,106L0,116Z", iron, 0.3, 0.28)
    art += fold("M0,-86L-104,-80L-136,-62L-104,-44L0,-38Z", "#33454d", 0, 0.15)
    art += fold("M0,-78L-96,-74L-120,-62L-96,-50L0,-46Z", glue, 0, 0.12)
    art += sheet("M-92,-52L-60,-48L-60,-8L-67,2L-76,2L-82,-8L-82,-26L-92,-30Z", glue)
    art += sheet("M44,-47L70,-49L70,-26L63,-18L54,-20L51,-32L44,-34Z", dark(glue, 0.16))
    art += place(facet_star(30, light(iron, 0.4), 0.42, 4), 0, 36)
    if state != "cold":
        for x, y, r in ((-62, -84, 14), (-26, -98, 21), (10, -82, 13), (-40, -136, 9), (14, -126, 7)):
            art += disc(x, y, r, glue) + disc(x - r * 0.3, y - r * 0.3, r * 0.3, PAPER, 0.9)
    return place(art, 180, 172)


ICONS["pot"] = lambda main=None: place(pot("ready"), -30, -30, 1 / 6)


@icon
def outburst(main=None):
    """The bar of a hero whose anger is full: the sun behind his class asks to be tapped."""
    art = parts.plate(0, -20, 130, 40, NIGHT, 8)
    art += parts.bar(30, -13, 94, 18, LEAF) + parts.plate(30, 9, 94, 7, LAMP, 2)
    art += sheet(star(58, 0.58, 12), LAMP) + disc(0, 0, 30, "#ffb03a") + parts.medallion("magic", 23)
    return place(art + place(hand(), 10, 12, 0.72, -14), -17, -5, 0.39)
