"""What dialogs and rows are written on. All that tells the kind of a sheet lies around it or in its corners, so that it
stretches to any size."""

import math

from paper import BRASS, EMBER, INK, KRAFT, PAPER, block, dark, disc, light, place, polygon, sheet
from parts import plate, tray

STATIONERY = {}


def stationery(draw):
    """`draw` returns the sheet with its upper left corner at 0, 0."""
    STATIONERY[draw.__name__] = draw
    return draw


@stationery
def ticket(width, height):
    """Double-edged, with a quarter of a punched hole in every corner."""
    tone = "#ffe9b8"

    def outline(inset, drop=0):
        bites = [(24 * math.cos(turn), 24 * math.sin(turn)) for turn in (0, 0.52, 1.05, 1.57)]
        left, top, right, bottom = inset, inset + drop, width - inset, height - inset + drop
        return polygon(
            *((left + x, top + y) for x, y in reversed(bites)),
            *((right - x, top + y) for x, y in bites),
            *((right - x, bottom - y) for x, y in reversed(bites)),
            *((left + x, bottom - y) for x, y in bites),
        )

    sheets = ((10, INK, 0.35), (5, dark(tone, 0.42), None), (0, tone, None))
    art = "".join(sheet(outline(0, drop), colour, alpha) for drop, colour, alpha in sheets)
    return art + f'<path d="{outline(9)}" fill="none" stroke="#d9973a" stroke-width="3"/>'


@stationery
def letter(width, height):
    """On its envelope."""
    envelope = "#7faab8"
    art = plate(-12, 46, width + 24, height - 28, INK, 4, 0.35) + plate(-12, 40, width + 24, height - 28, envelope, 4)
    for corner, way in ((-12, 1), (width + 12, -1)):
        low = height + 12
        art += sheet(polygon((corner, low), (corner + way * 70, low), (corner, low - 62)), dark(envelope, 0.25))
    return art + tray(0, 0, width, height, "#ebe5d6", 3, 2, 4)


@stationery
def ledger(width, height):
    """A page of a bound book with brass corners."""
    art = tray(-14, -14, width + 28, height + 30, "#7c3a34", 6, 4, 7)
    corner = sheet("M0,0L46,0L0,46Z", BRASS) + sheet("M5,5L34,5L5,34Z", light(BRASS, 0.35))
    for x, y, turn in ((-14, -14, 0), (width + 14, -14, 90), (width + 14, height + 16, 180), (-14, height + 16, 270)):
        art += place(corner, x, y, 1, turn)
    for depth in (8, 6, 4, 2):
        art += plate(depth, depth, width, height, dark(PAPER, 0.3 if depth % 4 else 0.1), 3)
    return art + plate(0, 0, width, height, PAPER, 3)


@stationery
def poster(width, height):
    """Nailed to a board; the corner without a nail curls up."""
    curl = 30
    page = polygon((0, 0), (width, 0), (width, height - curl), (width - curl, height), (0, height))
    corner = polygon((width, height - curl), (width - curl, height), (width - curl + 3, height - curl + 3))
    art = tray(-13, -13, width + 26, height + 26, "#8d5c3a", 4, 4, 7) + place(sheet(page, INK, 0.35), 4, 6)
    art += sheet(page, PAPER) + sheet(corner, light(KRAFT, 0.2))
    for x, y in ((15, 15), (width - 15, 15), (15, height - 15)):
        art += disc(x + 2, y + 4, 7, INK, 0.35) + disc(x, y, 7, dark(BRASS, 0.3))
        art += disc(x - 1.5, y - 1.5, 4.5, light(BRASS, 0.45))
    return art


@stationery
def warning(width, height):
    return tray(-9, -9, width + 18, height + 18, EMBER, 20, 4, 7) + tray(0, 0, width, height, PAPER, 14, 3, 0)


WRAPPINGS = {}


def wrapping(draw):
    """What a sheet comes in, seen for a moment as its dialog opens. It is stretched without keeping its corners."""
    WRAPPINGS[draw.__name__] = draw
    return draw


@wrapping
def pocket(width, height):
    """An envelope's back, without its flap."""
    tone, middle, deep = "#7faab8", width / 2, height * 0.48
    art = plate(0, 0, width, height, dark(tone, 0.3), 5)
    for edge in (0, width):
        art += sheet(polygon((edge, 4), (middle, deep), (edge, height - 4)), dark(tone, 0.1))
    fold = polygon((4, height), (middle - 26, deep), (middle + 26, deep), (width - 4, height))
    return art + place(sheet(fold, INK, 0.3), 0, -7) + sheet(fold, light(tone, 0.12))


@wrapping
def flap(width, height):
    """Closes the pocket. Its seal is a picture of its own, which stays round."""
    tip = polygon((4, 0), (width - 4, 0), (width / 2 + 30, height - 10), (width / 2 - 30, height - 10))
    return place(sheet(tip, INK, 0.3), 0, 8) + sheet(tip, light("#7faab8", 0.28))


@wrapping
def cover(width, height):
    """A book's, from outside."""
    art = tray(0, 0, width, height, "#7c3a34", 6, 5, 0) + block(26, 5, 5, height - 10, dark("#7c3a34", 0.3))
    frame = polygon((56, 30), (width - 30, 30), (width - 30, height - 30), (56, height - 30))
    art += f'<path d="{frame}" fill="none" stroke="{BRASS}" stroke-width="4"/>'
    corner = sheet("M0,0L64,0L0,64Z", BRASS) + sheet("M7,5L48,5L7,46Z", light(BRASS, 0.35))
    return art + place(corner, width, 0, 1, 90) + place(corner, width, height, 1, 180)


@wrapping
def stub_end(width, height):
    """What is torn off a ticket: ragged at its left."""
    tone = "#ffe9b8"
    teeth = [(6 if i % 2 else 0, height * i / 32) for i in range(32, -1, -1)]
    edge = polygon((0, 0), (width - 16, 0), (width, 16), (width, height - 16), (width - 16, height), *teeth)
    art = place(sheet(edge, dark(tone, 0.42)), 0, 5) + sheet(edge, tone)
    line = polygon((20, 10), (width - 20, 10), (width - 10, 20), (width - 10, height - 20), (width - 20, height - 10), (20, height - 10))
    return art + f'<path d="{line}" fill="none" stroke="#d9973a" stroke-width="3"/>'


def stripes(length, height, tones):
    """Slanted ones for an edge, to be cut to any length."""
    step = height * 1.6
    art = ""
    for i in range(-2, round(length / step) + 1):
        left, right = i * step, (i + 1) * step
        stripe = polygon((left + height, 0), (right + height, 0), (right, height), (left, height))
        art += sheet(stripe, tones[i % len(tones)])
    return art


def stub(width, height, tone, paper, tear=116):
    """A row of a list: a ticket whose stub can be torn off at `tear`."""

    def half(left, right, drop=0):
        """Cut at its corners, so that two halves leave notches between them."""
        top, bottom = drop, height + drop
        return polygon(
            (left, top + 8), (left + 7, top), (right - 7, top), (right, top + 8),
            (right, bottom - 8), (right - 7, bottom), (left + 7, bottom), (left, bottom - 8),
        )  # fmt: skip

    art = ""
    for left, right, colour in ((0, tear, tone), (tear, width, paper)):
        art += sheet(half(left, right, 7), INK, 0.28) + sheet(half(left, right, 3), dark(paper, 0.35))
        art += sheet(half(left, right), colour) + block(left + 7, 0, right - left - 14, 3, light(colour, 0.5))
    return art + "".join(block(tear - 1, y, 2, 6, dark(paper, 0.45)) for y in range(14, height - 14, 12))
