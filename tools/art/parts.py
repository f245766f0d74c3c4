"""Parts of controls and cards. Panels and buttons are trays, which the game draws by itself at any size; the tray
here is for what is painted into a picture."""

from glyphs import GLYPHS
from paper import BRASS, CLASS, DEEP, EMBER, INK, KRAFT, MANA, MOON, NIGHT, PAPER, VELVET
from paper import dark, disc, facet_star, fold, light, mix, place, polygon, shadow, sheet
from props import EMBLEMS

# Kraft, silver, gold, lacquer.
RARITY = {1: "#b99468", 2: "#9db9c2", 3: "#e3a73f", 4: "#d95b34", 5: "#59a3b8"}  # the last is moonlight, for foils only

# The hole in a card's frame, by what the card shows.
WINDOW = {
    "hero": "M12,282L12,92C12,50 70,44 120,12C170,44 228,50 228,92L228,282Z",
    "skill": "M12,228L12,110C12,-18 228,-18 228,110L228,228Z",
    "equipment": "M12,200L12,46L46,12L194,12L228,46L228,200L200,228L40,228Z",
    "item": "M12,40C28,40 40,28 40,12L200,12C200,28 212,40 228,40L228,228L12,228Z",
    # The same for small cards, which have no text: level with the portraits beside them.
    "small equipment": "M12,282L12,94L46,60L194,60L228,94L228,282Z",
    "small item": "M12,282L12,88C28,88 40,76 40,60L200,60C200,76 212,88 228,88L228,282Z",
}


def octagon(x, y, width, height, cut):
    right, bottom = x + width, y + height
    return [
        (x + cut, y),
        (right - cut, y),
        (right, y + cut),
        (right, bottom - cut),
        (right - cut, bottom),
        (x + cut, bottom),
        (x, bottom - cut),
        (x, y + cut),
    ]


def plate(x, y, width, height, colour, cut=8, alpha=None):
    return sheet(polygon(*octagon(x, y, width, height, cut)), colour, alpha)


def folded_edge(outer, inner, sides):
    return "".join(
        sheet(polygon(outer[i], outer[(i + 1) % 8], inner[(i + 1) % 8], inner[i]), sides[i]) for i in range(8)
    )


def tray(x, y, width, height, colour, cut=8, rim=5, shade=5):
    outer = octagon(x, y, width, height, cut)
    inner = octagon(x + rim, y + rim, width - 2 * rim, height - 2 * rim, max(1, cut - 0.586 * rim))
    sides = [
        light(colour, 0.45),
        mix(light(colour, 0.2), dark(colour, 0.1), 0.4),
        dark(colour, 0.2),
        dark(colour, 0.4),
        dark(colour, 0.36),
        dark(colour, 0.16),
        light(colour, 0.22),
        light(colour, 0.55),
    ]
    art = plate(x, y + shade, width, height, INK, cut, 0.38) if shade else ""
    return (
        art
        + sheet(polygon(*outer), sides[2])
        + folded_edge(outer, inner, sides)
        + sheet(polygon(*inner), colour)
    )


def trim_line(x, y, width, height, colour, cut=8, stroke=2):
    path = polygon(*octagon(x, y, width, height, cut))
    return f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{stroke}"/>'


def ribbon(x, y, width, height, colour=EMBER):
    """Title ribbon: a strip with two folded tails."""
    half = height / 2
    low, high = height * 1.2, height * 0.2
    tail = f"M0,{high}L{-half * 1.5},{high}L{-half * 0.9},{height * 0.7}L{-half * 1.5},{low}L{half / 2},{low}L{half / 2},{high}Z"
    art = ""
    for start, side, depth in ((x, 1, 0.3), (x + width, -1, 0.42)):
        folded = sheet(f"M0,{height}L{half / 2},{low}L{half / 2},{height}Z", dark(colour, 0.65))
        art += place(
            shadow(tail, 0, 4, 0.3) + sheet(tail, dark(colour, depth)) + folded, start, y, 1, 0, side
        )

    def strip(top, bottom, tone, alpha=None):
        return sheet(polygon((x, top), (x + width, top), (x + width, bottom), (x, bottom)), tone, alpha)

    return (
        art
        + strip(y + 5, y + height + 5, INK, 0.25)
        + strip(y, y + height, colour)
        + strip(y, y + 4, light(colour, 0.4))
        + strip(y + height - 4, y + height, dark(colour, 0.28))
    )


def bar(x, y, width, height, colour=None, gloss=0.45):
    """The track, and the filling over its whole length when a colour is given."""
    cut = min(4, height * 0.3)
    art = plate(x, y, width, height, "#0f1d24", cut)
    if colour:
        art += plate(x + 2, y + 2, width - 4, height - 4, colour, cut - 1 if cut > 2 else 1)
        left, top, right = x + 2 + cut, y + 2, x + width - 2 - cut
        bottom = top + (height - 4) * 0.42
        art += sheet(polygon((left, top), (right, top), (right, bottom), (left, bottom)), light(colour, gloss))
    return art


def badge(x, y, radius=15, colour=EMBER):
    size = 2 * radius
    return (
        plate(x - radius, y - radius + 2, size, size, INK, radius * 0.6, 0.4)
        + plate(x - radius, y - radius, size, size, "#fff3d6", radius * 0.6)
        + plate(x - radius + 3, y - radius + 3, size - 6, size - 6, colour, radius * 0.5)
    )


def tab(x, y, width, height, is_on):
    if not is_on:
        return tray(x, y, width, height, "#2a515b", 10, 3, 0)
    left, right, bottom = x + 14, x + width - 14, y + height
    mark = polygon((left, bottom - 9), (right, bottom - 9), (right, bottom - 5), (left, bottom - 5))
    return (
        plate(x, y + 4, width, height, INK, 10, 0.35)
        + tray(x, y, width, height, PAPER, 10, 4, 0)
        + sheet(mark, EMBER)
    )


def bubble(x, y, width, height):
    """What a hero says; the tail points left."""
    tail = polygon((x + 4, y + height * 0.38), (x - 26, y + height * 0.65), (x + 4, y + height * 0.61))
    return shadow(tail, 0, 6, 0.35) + tray(x, y, width, height, "#fff3da", 14, 4, 6) + sheet(tail, "#fff3da")


def speech(x, y, width, height, down):
    """The same with its tail below on the left (1), or above on the right (-1)."""
    edge, far = (y + height - 5, x + 18) if down > 0 else (y + 4, x + width - 18)
    tail = polygon((far, edge), (far - 12 * down, edge + 32 * down), (far + 30 * down, edge))
    return shadow(tail, 0, 5, 0.35) + tray(x, y, width, height, "#fff3da", 14, 4, 6) + sheet(tail, "#fff3da")


def buff(x, y, helps, side=30):
    """Green edge with a notch up: helps. Red edge with a notch down: harms."""
    colour = "#8fd05a" if helps else "#f0644a"
    middle, edge, tip = x + side / 2, *((y + 1, y - 5) if helps else (y + side - 1, y + side + 5))
    return (
        plate(x, y, side, side, colour, 7)
        + sheet(polygon((middle - 7, edge), (middle, tip), (middle + 7, edge)), colour)
        + plate(x + 2.5, y + 2.5, side - 5, side - 5, NIGHT, 5.5)
    )


def medallion(kind, radius=24):
    """A class: night octagon, the emblem in its spark."""
    size = 2 * radius
    colour = CLASS[kind] if kind in ("defense", "assist") else light(CLASS[kind], 0.42)
    return (
        plate(-radius, -radius + 3, size, size, INK, radius * 0.6, 0.4)
        + plate(-radius, -radius, size, size, "#fff0cf", radius * 0.6)
        + plate(-radius + 2.5, -radius + 2.5, size - 5, size - 5, DEEP[kind], radius * 0.55)
        + place(EMBLEMS[kind](colour), 0, 0, radius * 0.0142)
    )


def pips(count, middle, y, step, pip, colour):
    """One to four repeat the rarity for those who cannot tell its colour."""
    return "".join(
        place(fold(pip, colour, 0.4), middle + (i - (count - 1) / 2) * step, y) for i in range(count)
    )


def pleats():
    """A short curtain for what is lower than a portrait."""
    pleat = fold("M0,12L-12,12L-12,44Q-12,55 0,55Z", BRASS, 0.3) + fold("M0,12L-12,12L-12,40Q-12,51 0,51Z", VELVET, 0)
    return "".join(place(pleat, 24 + 24 * i) for i in range(9))


def card_frame(kind, colour, finish=1, marks=0, metal=None):
    """240 x 336, laid over the card's picture, whose corners it covers. `finish` 3 folds the upper corners, 4 adds a
    golden line and a crest of light; `marks` is the number of pips. Foils are lined with a metal."""
    window = WINDOW[kind]
    sides = [light(colour, 0.5), light(colour, 0.2), dark(colour, 0.22), dark(colour, 0.4)]
    sides += [dark(colour, 0.4), dark(colour, 0.2), light(colour, 0.25), light(colour, 0.6)]
    inner = octagon(5, 5, 230, 326, 11)
    has_text = kind in ("skill", "equipment", "item")
    top = 222 if has_text else 276
    art = (
        folded_edge(octagon(0, 0, 240, 336, 14), inner, sides)
        + f'<path fill-rule="evenodd" fill="{dark(colour, 0.06)}" d="{polygon(*inner)}{window}"/>'
        + f'<path d="{window}" fill="none" stroke="{dark(colour, 0.6)}" stroke-width="5"/>'
        + place(
            f'<path d="{window}" fill="none" stroke="{metal or light(colour, 0.6)}" stroke-width="{4 if metal else 2}"/>',
            1.5,
            1.5,
        )
        + plate(12, top + 3, 216, 324 - top, INK, 8, 0.3)
        + tray(12, top, 216, 324 - top, PAPER if finish < 4 else "#fff0cd", 8, 3, 0)
    )
    if kind.startswith("small"):
        art += pleats()
    if has_text:
        art += sheet(polygon((22, top + 38), (218, top + 38), (218, top + 40), (22, top + 40)), KRAFT)
    if finish >= 3:
        corner = sheet("M10,10L52,10L10,52Z", light(metal or colour, 0.35)) + sheet(
            "M10,10L31,31L10,52Z", dark(metal or colour, 0.2)
        )
        art += corner + place(corner, 240, 0, 1, 0, -1)
    if finish == 4 or metal:
        art += trim_line(5, 5, 230, 326, metal or "#ffd36b", 11, 5 if metal else 3)
    if finish == 4:
        for turn in (-66, -33, 0, 33, 66):
            art += place(fold("M0,-26L-6,-6L0,0Z", "#ffd36b", 0.2), 120, 22, 1, turn)
        art += disc(120, 22, 9, "#fff0bd")
    # On the upper edge of the text, where neither words nor numbers come; dark edges tell them from the paper.
    art += pips(marks, 120, top - 4, 21, "M0,-12L-10,0L0,12Z", dark(colour, 0.6))
    return art + pips(marks, 120, top - 4, 21, "M0,-9L-7,0L0,9Z", "#fff0bd" if marks > 1 else PAPER)


CARD_BACKS = {
    "lamp": (EMBER, "#ffcf5c"),
    "moon": ("#34607f", MOON),
    "leaf": ("#3f6b3c", "#d3e39a"),
    "flame": ("#5c2f6e", "#f2b8e0"),
    "key": ("#7a4f1f", "#ffdf9a"),
    "crane": ("#a33f3a", "#ffe2c4"),
    "wave": ("#1f6a72", "#a8e6dc"),
    "bell": ("#3b3350", "#e8c46a"),
}


def card_back(sign):
    """Mine shows the lamp, the opponent's the moon, unless somebody has bought another."""
    cover, mark = CARD_BACKS[sign]
    ray = fold("M0,-100L-16,-44L0,-30Z", dark(cover, 0.22), 0, 0.18)
    return (
        tray(0, 0, 240, 336, cover, 14, 6, 0)
        + trim_line(18, 18, 204, 300, mark, 10, 4)
        + "".join(place(ray, 120, 168, 1, i * 45) for i in range(8))
        + disc(120, 168, 46, dark(cover, 0.45))
        + place(
            facet_star(40, mark, 0.4, 4)
            if sign == "lamp"
            else place(GLYPHS[sign](mark, BRASS), 0, 0, 0.52),
            120,
            168,
        )
    )


def card_corners(rarity, upper=0):
    """Metal corners that hold a rare card like a photograph, 240 x 336. Marks and numbers lie on the upper ones of most."""
    metal, size = RARITY[rarity], (0, 0, 38, 46)[rarity]
    edge, rim = dark(metal, 0.72), 13
    corner = (
        sheet(polygon((0, rim), (rim, 0), (size + 5, 0), (0, size + 5)), edge)
        + sheet(polygon((0, rim), (rim, 0), (size, 0), (size / 2, size / 2)), light(metal, 0.5))
        + sheet(polygon((0, rim), (size / 2, size / 2), (0, size)), dark(metal, 0.14))
        + sheet(polygon((size - 9, 0), (size, 0), (0, size), (0, size - 9)), light(metal, 0.75))
    )
    places = ((0, 336, 1, -1), (240, 336, -1, -1), (0, 0, 1, 1), (240, 0, -1, 1))[: 4 if upper else 2]
    return "".join(place(corner, x, y, down, 0, across) for x, y, across, down in places)


def tile_frame(colour, marks=0, line=None):
    """240 x 250, square and without room for text: equipment slots, rewards, history. Laid over a picture that sits
    14 inside it."""
    outer, inner = octagon(0, 0, 240, 240, 22), octagon(8, 8, 224, 224, 17.3)
    hole = polygon(*octagon(16, 16, 208, 208, 3))
    sides = [light(colour, 0.45), light(colour, 0.12), dark(colour, 0.2), dark(colour, 0.4)]
    sides += [dark(colour, 0.36), dark(colour, 0.16), light(colour, 0.22), light(colour, 0.55)]
    drop = polygon(*octagon(2, 10, 240, 240, 22))
    return (
        f'<path fill-rule="evenodd" fill="{INK}" fill-opacity="0.4" d="{drop}{hole}"/>'
        + folded_edge(outer, inner, sides)
        + f'<path fill-rule="evenodd" fill="{colour}" d="{polygon(*inner)}{hole}"/>'
        + trim_line(16, 16, 208, 208, line or dark(colour, 0.5), 3, 6)
        + pips(marks, 120, 228, 32, "M0,-15L-12,0L0,15Z", "#fff0bd")
    )


def cost_gem(kind="mana"):
    rim, tone = {"mana": ("#2f62b5", MANA), "anger": ("#a8431c", "#f0872f"), "dear": ("#7d1420", "#c4262c")}[kind]
    return fold("M0,-34L-25,-13L-20,20L0,34Z", rim, 0.45) + fold("M0,-27L-19,-10L-15,16L0,27Z", tone, 0)
