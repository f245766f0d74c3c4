"""Sheets of folded paper: colours and the few shapes that every picture is made of.

Everything returns SVG text that nanosvg can draw: no gradients, filters, clips or letters.
"""

import math
import re

INK = "#241a26"
PAPER = "#f6e9cd"
KRAFT = "#e0c797"
BRASS = "#cf9a43"
STEEL = "#a9bcc0"
WOOD = "#8a5636"
NIGHT = "#12242c"
DUSK = "#1f3d47"
SLATE = "#2f5c67"
MIST = "#a9c6c2"
LAMP = "#ffc64f"
MOON = "#a9d6e2"
EMBER = "#d64a2c"
LEAF = "#7cc04a"
CORAL = "#ee6547"
GEM = "#59c3cf"
MANA = "#4f8fe0"
VELVET = "#a83a2c"
LEDGE = "#5b3a34"

# How lists name them.
COLOURS = {
    "ink": INK, "paper": PAPER, "kraft": KRAFT, "brass": BRASS, "night": NIGHT, "dusk": DUSK, "slate": SLATE,
    "mist": MIST, "lamp": LAMP, "moon": MOON, "ember": EMBER, "leaf": LEAF, "coral": CORAL, "velvet": VELVET,
    "mana": MANA,
}  # fmt: skip

# The five classes of heroes: their colour, its night and dusk sides, and the spark that they throw.
CLASS = {
    "defense": "#f2b449",
    "physic": "#b24034",
    "magic": "#3e60af",
    "assist": "#63b336",
    "export": "#a044b8",
}
DEEP = {
    "defense": "#74401f",
    "physic": "#561f2e",
    "magic": "#22325c",
    "assist": "#1b4a40",
    "export": "#42215a",
}
MID = {
    "defense": "#b5702a",
    "physic": "#8d3230",
    "magic": "#34549a",
    "assist": "#3b8048",
    "export": "#753894",
}
SPARK = {
    "defense": "#fff0bd",
    "physic": "#ffb45e",
    "magic": "#a6dcf2",
    "assist": "#e6ef86",
    "export": "#f7b3dc",
}


def colour(name):
    if name in COLOURS or name.startswith("#"):
        return COLOURS.get(name, name)
    raise ValueError(f'there is no colour "{name}"')


def channels(colour):
    return [int(colour[i : i + 2], 16) for i in (1, 3, 5)]


def mix(a, b, part):
    return "#%02x%02x%02x" % tuple(round(x + (y - x) * part) for x, y in zip(channels(a), channels(b)))


def dark(colour, part=0.3):
    """Shade keeps its colour: it falls towards plum, never towards grey."""
    fall = (0.92, 1.12, 0.86)
    floor = (36 * part, 26 * part, 38 * part)
    return "#%02x%02x%02x" % tuple(
        max(int(low), round(value * (1 - part * rate)))
        for value, rate, low in zip(channels(colour), fall, floor)
    )


def light(colour, part=0.3):
    return mix(colour, "#fff3d6", part)


def number(value):
    return ("%.2f" % value).rstrip("0").rstrip(".") if isinstance(value, float) else str(value)


def mirror(path):
    """The same path on the other side of x = 0."""
    place_in_pair = [0]

    def flip(match):
        place_in_pair[0] += 1
        return number(-float(match.group())) if place_in_pair[0] % 2 else match.group()

    return re.sub(r"-?\d+\.?\d*", flip, path).replace("-0 ", "0 ")


def opacity(kind, value):
    return f' {kind}-opacity="{value}"' if value else ""


def sheet(path, colour, alpha=None):
    return f'<path d="{path}" fill="{colour}"{opacity("fill", alpha)}/>'


def line(path, colour, width, alpha=None):
    return (
        f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round"'
        f' stroke-linejoin="round"{opacity("stroke", alpha)}/>'
    )


def disc(x, y, radius, colour, alpha=None):
    return (
        f'<circle cx="{number(x)}" cy="{number(y)}" r="{number(radius)}" fill="{colour}"'
        f'{opacity("fill", alpha)}/>'
    )


def block(x, y, width, height, colour):
    return (
        f'<rect x="{number(x)}" y="{number(y)}" width="{number(width)}" height="{number(height)}"'
        f' fill="{colour}"/>'
    )


def place(art, x=0, y=0, scale=1, turn=0, scale_x=None):
    if not art:
        return ""
    transform = f"translate({number(x)} {number(y)})" + (f" rotate({number(turn)})" if turn else "")
    if scale_x is not None:
        transform += f" scale({scale_x} {scale})"
    elif scale != 1:
        transform += f" scale({scale})"
    return f'<g transform="{transform}">{art}</g>'


def shadow(path, x=3, y=4, alpha=0.26):
    """Dark where the sheet lies close, with a paler rim farther off: card stands a little above card."""
    return "".join(
        f'<path transform="translate({number(x * far)} {number(y * far)})" d="{path}" fill="{INK}" fill-opacity="{number(alpha * share)}"/>'
        for far, share in ((1.9, 0.4), (1.0, 0.62))
    )


def cut(path, colour, shade=0.26):
    """One flat sheet of paper with its shadow."""
    return (shadow(path, alpha=shade) if shade else "") + sheet(path, colour)


def fold(path, colour, shade=0.26, depth=0.24):
    """The mark of this world: draw the left half only, from top centre to bottom centre. The right half is its
    mirror image in shade, like paper folded down the middle."""
    other = mirror(path)
    return (
        (shadow(path + other, alpha=shade) if shade else "")
        + sheet(path, colour)
        + sheet(other, dark(colour, depth))
    )


def polygon(*points):
    return "M" + "L".join(f"{number(x)},{number(y)}" for x, y in points) + "Z"


def star(radius, waist=0.42, points=5, x=0, y=0, turn=-90):
    corners = []
    for i in range(2 * points):
        reach = radius if i % 2 == 0 else radius * waist
        angle = math.radians(turn + i * 180 / points)
        corners.append((x + reach * math.cos(angle), y + reach * math.sin(angle)))
    return polygon(*corners)


def facet_star(radius, colour, waist=0.42, points=4, turn=-90):
    """A star whose every point is folded."""
    art = ""
    for i in range(points):
        angle = math.radians(turn + i * 360 / points)
        half = math.pi / points
        tip = (radius * math.cos(angle), radius * math.sin(angle))
        left, right = (
            (radius * waist * math.cos(angle + side), radius * waist * math.sin(angle + side))
            for side in (-half, half)
        )
        art += sheet(polygon((0, 0), left, tip), colour)
        art += sheet(polygon((0, 0), tip, right), dark(colour, 0.26))
    return art


def drawing(art, width, height, **attributes):
    """A whole SVG file. `attributes` travel with the picture: slice="l t r b", inset="l t r b", scales="1 2"."""
    extra = "".join(f' data-{name}="{value}"' for name, value in attributes.items() if value)
    return (
        f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}"'
        f' viewBox="0 0 {width} {height}"{extra}>{art}</svg>\n'
    )
