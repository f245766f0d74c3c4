"""Icons of the controls: 56 tall, around the origin. `main` gives some of them another colour."""

from effects import effect
from glyphs import GLYPHS
from paper import BRASS, EMBER, GEM, INK, KRAFT, LAMP, LEAF, MANA, MIST, MOON, PAPER, SLATE, WOOD
from paper import cut, dark, disc, facet_star, fold, light, line, place, shadow, sheet
from paper import star as star_shape
from props import EMBLEMS

ICONS = {}


def icon(draw):
    ICONS[draw.__name__] = draw
    return draw


@icon
def coin(main=None):
    return (
        disc(1, 3, 26, INK, 0.3)
        + disc(0, 0, 26, "#f4b93f")
        + sheet("M0,-26C35,-25 35,25 0,26Z", "#cd8a2a")
        + disc(0, 0, 18, "#ffdc83")
        + sheet("M0,-18C24,-17 24,17 0,18Z", "#f0b445")
        + place(facet_star(13, "#c07a24", 0.42, 4), 0, 0)
    )


@icon
def diamond(main=None):
    return (
        fold("M0,-24L-18,-24L-28,-8L0,27Z", GEM)
        + fold("M0,-24L-12,-8L0,27Z", light(GEM, 0.5), 0)
        + sheet("M-18,-24L18,-24L28,-8L-28,-8Z", "#c9f2f0", 0.75)
    )


@icon
def stamina(main=None):
    return cut("M8,-28L-20,5L-3,5L-9,28L20,-8L4,-8L14,-28Z", LEAF) + sheet(
        "M8,-28L-20,5L-10,5L12,-24L14,-28Z", "#d6f09a"
    )


@icon
def ticket(main=None):
    tone = main or EMBER
    return place(
        cut("M-28,-16L28,-16L28,-5C20,-4 20,4 28,5L28,16L-28,16L-28,5C-20,4 -20,-4 -28,-5Z", tone)
        + sheet("M8,-16L28,-16L28,-5C20,-4 20,4 28,5L28,16L8,16Z", dark(tone, 0.25))
        + place(facet_star(11, "#ffdf9c", 0.42, 5), -8, 0)
        + line("M9,-12L9,12", PAPER, 2),
        0,
        0,
        1,
        -14,
    )


@icon
def mail(main=None):
    return (
        cut("M-27,-18L27,-18L27,20L-27,20Z", PAPER)
        + sheet("M-27,20L0,-2L27,20Z", dark(PAPER, 0.12))
        + sheet("M-27,-18L27,-18L0,8Z", light(KRAFT, 0.2))
        + sheet("M0,8L27,-18L0,-18Z", KRAFT)
        + disc(0, 6, 6, EMBER)
    )


@icon
def friends(main=None):
    return place(
        fold("M0,-6C-18,-4 -22,8 -22,22L0,22Z", main or SLATE) + disc(0, -14, 10, MIST), 11, -2
    ) + place(
        fold("M0,-6C-18,-4 -22,8 -22,22L0,22Z", BRASS)
        + disc(0, -14, 11, PAPER)
        + sheet("M0,-25C14,-24 14,-4 0,-3Z", dark(PAPER, 0.2)),
        -8,
        3,
    )


@icon
def settings(main=None):
    s = "".join(
        (
            place(
                sheet("M-6,-28L6,-28L8,-14L-8,-14Z", PAPER if i in (0, 5, 6, 7) else dark(PAPER, 0.22)),
                0,
                0,
                1,
                i * 45,
            )
            for i in range(8)
        )
    )
    return (
        disc(1, 3, 21, INK, 0.3)
        + s
        + disc(0, 0, 20, PAPER)
        + sheet("M0,-20C27,-19 27,19 0,20Z", dark(PAPER, 0.2))
        + disc(0, 0, 9, SLATE)
    )


@icon
def shop(main=None):
    return (
        cut("M-22,-4L22,-4L22,26L-22,26Z", PAPER)
        + sheet("M0,-4L22,-4L22,26L0,26Z", dark(PAPER, 0.2))
        + sheet("M-14,4L-2,4L-2,16L-14,16Z", SLATE)
        + sheet("M5,6L16,6L16,26L5,26Z", WOOD)
        + "".join(
            (
                sheet(
                    f"M{x},-26L{x + 14},-26L{x * 1.15 + 16},-4C{x * 1.15 + 14},6 {x * 1.15 + 2},6 {x * 1.15},-4Z",
                    EMBER if i % 2 == 0 else "#fff3d6",
                )
                for i, x in enumerate((-28, -14, 0, 14))
            )
        )
    )


@icon
def draw(main=None):
    return place(cut("M-14,-22L14,-22L14,22L-14,22Z", EMBER), -9, 2, 1, -16) + place(
        cut("M-15,-23L15,-23L15,23L-15,23Z", PAPER)
        + sheet("M0,-23L15,-23L15,23L0,23Z", dark(PAPER, 0.16))
        + place(facet_star(13, BRASS, 0.42, 4)),
        7,
        0,
        1,
        10,
    )


@icon
def pack(main=None):
    tone = main or MANA
    teeth = "".join(f"L{x},{y}" for x, y in zip(range(-3, -19, -3), (-22, -27, -22, -27, -22, -27)))
    return place(
        fold(f"M0,-27{teeth}L-18,25L0,25Z", tone)
        + line("M-17,-16L17,-16M-17,18L17,18", light(tone, 0.45), 3)
        + place(facet_star(12, "#ffdc83", 0.42, 4), 0, 1),
        0,
        0,
        1,
        -10,
    )


@icon
def scraps(main=None):
    """Snippets in a little heap."""
    snippets = (
        ("M-11,-5L0,-7L0,6L-9,5Z", KRAFT, -15, 11, -12),
        ("M-10,-6L0,-6L0,7L-12,5Z", dark(PAPER, 0.1), 15, 11, 14),
        ("M-9,-8L0,-6L0,7L-11,6Z", EMBER, -9, -1, 24),
        ("M-10,-6L0,-8L0,6L-8,7Z", MOON, 10, -1, -28),
        ("M-11,-6L0,-7L0,7L-10,5Z", PAPER, 1, 13, 4),
        ("M-9,-7L0,-6L0,6L-10,7Z", LAMP, 0, -14, -10),
    )
    return "".join(place(fold(shape, tone), x, y, 1.15, turn) for shape, tone, x, y, turn in snippets)


@icon
def collection(main=None):
    return (
        cut("M0,-16C-8,-24 -20,-24 -30,-20L-30,18C-20,14 -8,14 0,22Z", PAPER)
        + cut("M0,-16C8,-24 20,-24 30,-20L30,18C20,14 8,14 0,22Z", dark(PAPER, 0.2))
        + line("M-23,-12C-16,-14 -10,-13 -6,-10M-23,-3C-16,-5 -10,-4 -6,-1", EMBER, 3)
        + place(facet_star(10, BRASS, 0.42, 4), 15, -2)
    )


@icon
def career(main=None):
    return (
        line("M-14,-18C-30,-18 -28,2 -10,4M14,-18C30,-18 28,2 10,4", BRASS, 5)
        + fold("M0,-26L-18,-26C-18,0 -12,8 0,12Z", "#f4b93f")
        + fold("M0,8L-4,8L-5,18L-14,20L-14,27L0,27Z", BRASS)
        + sheet("M-12,-21L-6,-21C-6,-8 -6,-2 -3,4C-10,0 -12,-10 -12,-21Z", "#fff0bd")
    )


@icon
def tasks(main=None):
    return (
        cut("M-20,-24L20,-24L20,26L-20,26Z", PAPER)
        + sheet("M0,-24L20,-24L20,26L0,26Z", dark(PAPER, 0.14))
        + cut("M-9,-29L9,-29L9,-19L-9,-19Z", BRASS)
        + "".join(
            (
                line(f"M-14,{y}l4,4l7,-8", LEAF if y < 10 else KRAFT, 4) + line(f"M3,{y}L14,{y}", WOOD, 3)
                for y in (-9, 4, 17)
            )
        )
    )


@icon
def activity(main=None):
    return (
        line("M-20,-28L-20,28", WOOD, 5)
        + cut("M-17,-26L26,-22L16,-8L26,8L-17,6Z", main or "#a044b8")
        + sheet("M4,-24L26,-22L16,-8L26,8L4,7Z", dark(main or "#a044b8", 0.25))
        + place(facet_star(10, "#ffdf9c", 0.42, 5), -5, -9)
    )


@icon
def emoji(main=None):
    return (
        disc(1, 3, 25, INK, 0.3)
        + disc(0, 0, 25, "#ffcf5c")
        + sheet("M0,-25C33,-24 33,24 0,25Z", "#e29e38")
        + disc(-9, -5, 4, INK)
        + disc(9, -5, 4, INK)
        + sheet("M-13,5L13,5C10,18 -10,18 -13,5Z", INK)
        + sheet("M-6,13C-2,10 2,10 6,13C3,16 -3,16 -6,13Z", EMBER)
    )


@icon
def menu(main=None):
    return "".join((cut(f"M-22,{y}L22,{y}L22,{y + 8}L-22,{y + 8}Z", PAPER) for y in (-20, -4, 12)))


@icon
def clock(main=None):
    return (
        disc(1, 3, 25, INK, 0.3)
        + disc(0, 0, 25, BRASS)
        + disc(0, 0, 19, PAPER)
        + sheet("M0,-19C25,-18 25,18 0,19Z", dark(PAPER, 0.16))
        + line("M0,-12L0,0L9,5", INK, 4)
    )


@icon
def lock(main=None):
    return (
        f'<path d="M-11,-4L-11,-13C-11,-28 11,-28 11,-13L11,-4" fill="none" stroke="{MIST}" stroke-width="6"/>'
        + fold("M0,-6L-20,-6L-20,25L0,25Z", BRASS)
        + disc(0, 6, 5, INK)
        + sheet("M-2.500,6L2.500,6L4,17L-4,17Z", INK)
    )


@icon
def check(main=None):
    return line("M-16,3L-4,15L18,-11", INK, 12, 0.3) + line("M-17,1L-5,13L17,-13", main or LEAF, 9)


@icon
def close(main=None):
    return line("M-13,-11L15,17M15,-11L-13,17", INK, 9, 0.3) + line(
        "M-14,-14L14,14M14,-14L-14,14", main or PAPER, 8
    )


@icon
def back(main=None):
    return cut("M-26,0L2,-24L2,-10L24,-10L24,10L2,10L2,24Z", main or PAPER) + sheet(
        "M-26,0L2,24L2,10L24,10L24,0Z", dark(main or PAPER, 0.2)
    )


@icon
def plus(main=None):
    return cut("M-5,-16L5,-16L5,-5L16,-5L16,5L5,5L5,16L-5,16L-5,5L-16,5L-16,-5L-5,-5Z", main or PAPER)


@icon
def attack(main=None):
    return place(EMBLEMS["physic"]("#c9d8da"), 0, 0, 0.52)


@icon
def hp(main=None):
    return place(GLYPHS["heart"]("#e0533a", BRASS), 0, 0, 0.42)


@icon
def shield(main=None):
    return place(EMBLEMS["defense"](MOON), 0, 0, 0.56)


@icon
def anger(main=None):
    return place(GLYPHS["flame"]("#f08034", BRASS), 0, 0, 0.4)


@icon
def mana(main=None):
    return fold("M0,-28L-17,-10L-13,16L0,28Z", MANA) + fold("M0,-16L-8,-6L-6,10L0,16Z", "#b9e2ff", 0)


@icon
def manaoff(main=None):
    return fold("M0,-28L-17,-10L-13,16L0,28Z", "#29434f", 0.2) + fold(
        "M0,-16L-8,-6L-6,10L0,16Z", "#1c3039", 0
    )


@icon
def deck(main=None):
    return (
        cut("M-18,-16L10,-16L10,24L-18,24Z", SLATE)
        + cut("M-12,-22L16,-22L16,18L-12,18Z", EMBER)
        + place(facet_star(11, "#ffdf9c", 0.42, 4), 2, -2)
    )


@icon
def info(main=None):
    return disc(0, 0, 24, SLATE) + disc(0, -11, 4, PAPER) + line("M0,-1L0,13", PAPER, 6)


@icon
def speaker(main=None):
    return (
        cut("M-24,-8L-12,-8L4,-20L4,20L-12,8L-24,8Z", PAPER)
        + sheet("M-12,-8L4,-20L4,0L-24,0L-24,-8Z", "#fff8e6")
        + line("M12,-9C17,-4 17,4 12,9M19,-16C28,-6 28,6 19,16", LAMP, 4)
    )


@icon
def film(main=None):
    tone = main or PAPER
    return (
        disc(-13, -14, 10, dark(tone, 0.25))
        + disc(7, -14, 10, dark(tone, 0.25))
        + disc(-13, -14, 4, INK)
        + disc(7, -14, 4, INK)
        + cut("M14,4L28,-5L28,19L14,10Z", dark(tone, 0.15))
        + cut("M-24,-6L16,-6L16,20L-24,20Z", tone)
        + disc(-4, 7, 7, PAPER if main else EMBER)
    )


@icon
def star(main=None):
    return place(facet_star(27, main or "#f4b93f", 0.44, 5))


@icon
def star_hole(main=None):
    """Where a star is still to come, on any ground."""
    shape = star_shape(26, 0.44)
    return sheet(shape, INK, 0.5) + line(shape, main or "#d9cfe0", 2.6)


@icon
def applause(main=None):
    return place(GLYPHS["applause"](PAPER, LAMP), 1, 1, 0.35)


@icon
def crown(main=None):
    return (
        fold("M0,-20L-9,0L-26,-14L-20,18L0,18Z", "#f4b93f")
        + fold("M0,12L-21,12L-20,20L0,20Z", BRASS, 0)
        + disc(0, 2, 4, EMBER)
    )


@icon
def chest(main=None):
    return (
        fold("M0,-20L-22,-20L-27,-6L0,-6Z", light(WOOD, 0.15))
        + fold("M0,-6L-27,-6L-25,22L0,22Z", WOOD)
        + line("M-27,-6L27,-6", "#f4b93f", 5)
        + fold("M0,-12L-7,-12L-7,4L0,8Z", "#f4b93f")
    )


@icon
def refresh(main=None):
    return (
        line("M18,-8C10,-24 -16,-22 -19,-2M-18,8C-10,24 16,22 19,2", main or PAPER, 6)
        + sheet("M24,-16L22,0L9,-6Z", main or PAPER)
        + sheet("M-24,16L-22,0L-9,6Z", main or PAPER)
    )


@icon
def search(main=None):
    return f'<circle cx="-4" cy="-4" r="15" fill="none" stroke="{main or PAPER}" stroke-width="6"/>' + line(
        "M8,8L21,21", main or PAPER, 8
    )


@icon
def edit(main=None):
    return place(
        sheet("M-6,-26L6,-26L6,14L0,26L-6,14Z", main or PAPER) + sheet("M-6,-26L6,-26L6,-18L-6,-18Z", EMBER),
        0,
        0,
        1,
        40,
    )


@icon
def moments(main=None):
    return cut("M-4,-26L28,-26L28,2L18,2L18,12L8,2L-4,2Z", main or MOON) + cut(
        "M-28,-14L10,-14L10,16L-8,16L-18,27L-18,16L-28,16Z", PAPER
    ) + "".join(disc(x, 1, 3.2, INK) for x in (-19, -9, 1))


@icon
def play(main=None):
    return cut("M-14,-22L22,0L-14,22Z", main or PAPER) + sheet("M-14,22L22,0L-14,0Z", dark(main or PAPER, 0.2))


@icon
def eye(main=None):
    return (
        cut("M-28,0C-14,-20 14,-20 28,0C14,20 -14,20 -28,0Z", PAPER)
        + sheet("M0,-15C14,-14 22,-8 28,0C14,20 0,15 0,15Z", dark(PAPER, 0.16))
        + disc(0, 0, 11, main or SLATE)
        + disc(0, 0, 5, INK)
        + disc(4, -4, 2.6, PAPER)
    )


@icon
def globe(main=None):
    return (
        disc(1, 3, 25, INK, 0.3)
        + disc(0, 0, 25, main or MOON)
        + sheet("M0,-25C33,-24 33,24 0,25Z", dark(main or MOON, 0.22))
        + line("M-24,0L24,0M-20,-13C-8,-8 8,-8 20,-13M-20,13C-8,8 8,8 20,13M0,-24L0,24", SLATE, 3)
        + line("M0,-24C-17,-12 -17,12 0,24C17,12 17,-12 0,-24", SLATE, 3)
    )


@icon
def note(main=None):
    return (
        cut("M-8,-24L20,-28L20,12L14,12L14,-14L-2,-12L-2,18L-8,18Z", main or PAPER)
        + disc(-11, 18, 9, main or PAPER)
        + disc(11, 13, 9, dark(main or PAPER, 0.16))
    )


@icon
def fullscreen(main=None):
    return "".join(
        place(cut("M-25,-25L-7,-25L-7,-17L-17,-17L-17,-7L-25,-7Z", main or PAPER), 0, 0, 1, turn)
        for turn in (0, 90, 180, 270)
    )


@icon
def door(main=None):
    return (
        cut("M-22,-26L10,-26L10,26L-22,26Z", WOOD)
        + sheet("M-22,-26L2,-18L2,27L-22,26Z", main or EMBER)
        + disc(-4, 4, 3, LAMP)
        + cut("M8,-5L18,-5L18,-13L30,0L18,13L18,5L8,5Z", PAPER)
    )


@icon
def gift(main=None):
    return (
        fold("M0,-6L-24,-6L-24,24L0,24Z", main or EMBER)
        + fold("M0,-14L-27,-14L-27,-3L0,-3Z", light(main or EMBER, 0.12))
        + sheet("M-5,-14L5,-14L5,24L-5,24Z", LAMP)
        + fold("M0,-14L-6,-27L-18,-24L-14,-14Z", LAMP)
    )


@icon
def bell(main=None):
    return place(GLYPHS["bell"](main or "#f4b93f", BRASS), 0, 0, 0.4)


@icon
def podium(main=None):
    return (
        cut("M-28,2L-10,2L-10,26L-28,26Z", MIST)
        + cut("M-10,-10L10,-10L10,26L-10,26Z", main or "#f4b93f")
        + cut("M10,8L28,8L28,26L10,26Z", BRASS)
        + place(facet_star(10, "#ffdc83", 0.44, 5), 0, -18)
    )


@icon
def spool(main=None):
    thread = main or "#a044b8"
    return (
        cut("M-17,-26L17,-26L17,-18L-17,-18Z", BRASS)
        + sheet("M-13,-18L13,-18L13,18L-13,18Z", thread)
        + sheet("M0,-18L13,-18L13,18L0,18Z", dark(thread, 0.25))
        + line("M-13,-10L13,-4M-13,-1L13,5M-13,8L13,14", light(thread, 0.4), 2.5)
        + cut("M-17,18L17,18L17,26L-17,26Z", BRASS)
        + line("M13,10C28,4 20,-14 26,-24", thread, 3)
        + line("M26,-26L20,22", MIST, 3)
    )


@icon
def key(main=None):
    return place(GLYPHS["key"](main or "#f4b93f", BRASS), 0, 0, 0.42)


@icon
def letter(main=None):
    return (
        cut("M-27,-8L0,-27L27,-8L27,22L-27,22Z", KRAFT)
        + cut("M-20,-20L20,-20L20,12L-20,12Z", main or PAPER)
        + line("M-12,-11L12,-11M-12,-3L8,-3", dark(KRAFT, 0.25), 3.5)
        + sheet("M-27,-8L0,10L-27,22Z", light(KRAFT, 0.25))
        + sheet("M27,-8L0,10L27,22Z", dark(KRAFT, 0.12))
        + sheet("M-27,22L0,4L27,22Z", light(KRAFT, 0.4))
    )


@icon
def packet(main=None):
    """What a fallen hero leaves on the stage."""
    art, width, height = effect("packet", main or EMBER, PAPER)
    return shadow("M-26,13L-22,-13L22,-13L26,13Z") + place(art, -0.17 * width, -0.2 * height, 0.34)


@icon
def crane(main=None):
    return place(GLYPHS["crane"](main or PAPER, main or PAPER), 0, 0, 0.42)


@icon
def duel(main=None):
    blade = place(EMBLEMS["physic"](main or "#c9d8da"), 0, 0, 0.46)
    return place(blade, -5, 0, 1, 0, -1) + place(blade, 5, 0)


@icon
def copy(main=None):
    tone = main or PAPER
    return (
        cut("M-6,-26L24,-26L24,14L-6,14Z", dark(tone, 0.22))
        + cut("M-24,-14L8,-14L8,26L-24,26Z", tone)
        + line("M-17,-4L1,-4M-17,5L1,5M-17,14L-6,14", dark(tone, 0.4), 3.5)
    )


@icon
def swap(main=None):
    return cut("M-24,-18L8,-18L8,-27L27,-12L8,3L8,-6L-24,-6Z", main or LAMP) + cut(
        "M24,18L-8,18L-8,27L-27,12L-8,-3L-8,6L24,6Z", MOON
    )


@icon
def comment(main=None):
    return cut("M-26,-21L26,-21L26,13L0,13L-13,26L-13,13L-26,13Z", main or PAPER) + "".join(
        disc(x, -4, 3.6, INK) for x in (-12, 0, 12)
    )


@icon
def horn(main=None):
    tone = main or LAMP
    return place(
        cut("M-24,-8L-6,-8L22,-24L22,24L-6,8L-24,8Z", tone)
        + sheet("M-24,0L22,0L22,24L-6,8L-24,8Z", dark(tone, 0.24))
        + cut("M-16,8L-4,8L0,24L-10,24Z", BRASS)
        + cut("M22,-26L29,-26L29,26L22,26Z", EMBER),
        0,
        0,
        1,
        -14,
    )


def presence(tone, mark):
    """What a player is doing, 28 wide: the shape tells it as well as the colour."""
    plate = "M-12,-28L12,-28L28,-12L28,12L12,28L-12,28L-28,12L-28,-12Z"
    return cut(plate, PAPER) + place(sheet(plate, tone), 0, 0, 0.82) + mark


@icon
def here(main=None):
    return presence("#4f8f36", place(facet_star(17, PAPER, 0.42, 5), 0, 0))


@icon
def busy(main=None):
    return presence("#e08a2c", sheet("M-12,-14L-3,-14L-3,14L-12,14ZM3,-14L12,-14L12,14L3,14Z", PAPER))


@icon
def away(main=None):
    return presence("#5f7678", sheet("M6,-16C-22,-16 -22,16 6,16C-6,9 -6,-9 6,-16Z", PAPER))


@icon
def dice(main=None):
    return place(GLYPHS["dice"](main or EMBER, PAPER), 0, 0, 0.42)


@icon
def lantern(main=None):
    paper = main or "#ffcf5c"
    return (
        line("M0,-28L0,-20", WOOD, 3)
        + fold("M0,-16L-13,-12L-21,4L-13,19L0,21Z", paper, 0.25, 0.2)
        + fold("M0,-12L-6,-9L-10,4L-6,15L0,17Z", light(paper, 0.4), 0, 0.1)
        + fold("M0,-21L-10,-20L-12,-12L0,-11Z", main or EMBER, 0)
        + fold("M0,17L-12,16L-9,24L0,25Z", main or EMBER, 0)
    )


@icon
def pot(main=None):
    """Glue, with its brush."""
    return (
        place(cut("M-3,-34L3,-34L4,4L-4,4Z", WOOD), 9, -4, 1, 24)
        + fold("M0,-4L-22,-4L-25,20L-17,27L0,27Z", main or "#8a5aa0")
        + fold("M0,-10L-25,-10L-25,-1L0,-1Z", light(main or "#8a5aa0", 0.35), 0)
        + sheet("M-20,-1L-4,-1L-5,9L-10,14L-14,7L-19,6Z", PAPER)
        + place(facet_star(8, LAMP, 0.42, 4), 5, 13)
    )


@icon
def wardrobe(main=None):
    """A coat on its hanger."""
    tone = main or EMBER
    coat = fold("M0,-10L-9,-13L-25,-2L-20,10L-14,6L-16,27L0,27Z", tone)
    return (
        line("M0,-14L0,-19C8,-20 8,-29 0,-29C-4,-29 -6,-27 -6,-25", BRASS, 4)
        + coat
        + fold("M0,-10L-8,-12L0,4Z", PAPER, 0)
        + "".join(disc(0, y, 2.4, LAMP) for y in (10, 18))
    )


@icon
def poster(main=None):
    """Somebody's name in large letters."""
    return place(
        cut("M-20,-28L20,-28L20,28L-20,28Z", PAPER)
        + sheet("M0,-28L20,-28L20,28L0,28Z", dark(PAPER, 0.14))
        + sheet("M-16,-24L16,-24L16,8L-16,8Z", main or EMBER)
        + disc(0, -6, 11, LAMP)
        + place(facet_star(8, PAPER, 0.42, 4), 0, -6)
        + line("M-13,15L13,15M-8,22L8,22", INK, 4),
        turn=-6,
    )


@icon
def chart(main=None):
    """How it has gone lately."""
    return (
        cut("M-27,4L-15,4L-15,26L-27,26Z", MIST)
        + cut("M-10,-6L2,-6L2,26L-10,26Z", main or LEAF)
        + cut("M7,-2L19,-2L19,26L7,26Z", BRASS)
        + line("M-24,-6L-5,-18L10,-12L26,-27", EMBER, 5)
    )
