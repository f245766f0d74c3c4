"""Arms of a bust, 240 x 300: the right one holds the prop, the left one says what the hero feels."""

from gags import GLYPHS
from paper import BRASS, INK, STEEL
from paper import cut, dark, light, line, mix, place, polygon, sheet


def skin_of(look):
    return (
        (mix(STEEL, look.colour, 0.2), dark(STEEL, 0.3))
        if look.garb == "plate"
        else (look.light_skin, look.dark_skin)
    )


def fist(tone, shade):
    knuckles = "M-16,-9C-15,-18 -8,-20 1,-20C11,-20 17,-16 17,-8L15,12C10,18 -11,18 -15,12Z"
    return (
        cut(knuckles, tone)
        + sheet("M5,-20C12,-20 17,-16 17,-8L15,12C12,16 8,17 4,17Z", shade, 0.6)
        + line("M-8,-17L-8,-3M0,-18L0,-3M8,-17L8,-3", shade, 2.2)
        + sheet("M-16,0C-8,-5 7,-4 12,2C11,9 -6,10 -16,8Z", mix(tone, shade, 0.25))
        + line("M-14,8C-6,10 8,9 12,3", shade, 2)
    )


def palm(tone, shade):
    """The back of his right hand; mirrored it is the inside."""
    fingers = "M-9,-6L-15,-25M-3,-8L-5,-32M5,-8L6,-32M11,-5L16,-25M-11,8L-23,-3"
    return (
        line(fingers, INK, 11, 0.2)
        + line(fingers, tone, 9.5)
        + cut("M-14,-9L15,-9C18,4 12,18 0,18C-10,18 -16,6 -14,-9Z", tone)
        + sheet("M4,-9L15,-9C18,4 12,18 3,18Z", shade, 0.5)
        + line("M-8,2C-2,-2 4,0 6,8", shade, 2)
    )


def finger(tone, shade):
    """The index points up, 40 above the middle of the hand; the thumb stands off."""
    index, thumb = "M11,-10L12,-36", "M12,6L26,-8"
    return (
        line(index + thumb, INK, 12, 0.2)
        + fist(tone, shade)
        + line(thumb, mix(tone, shade, 0.25), 9)
        + line(index, tone, 10.5)
        + line("M6,-14L6,-4", shade, 2)
    )


def inside(tone, shade):
    return place(palm(tone, shade), scale_x=-1)


def forearm(look, tone, hand, from_x, x, y, turn=0, scale=1.0):
    """Comes up from the lower edge."""
    tones = skin_of(look)
    wrist = 12 * scale
    base = (from_x - 25, 312), (from_x + 25, 312)
    low = y + 12 * scale
    sleeve = polygon((x - wrist, low), (x + wrist, low), base[1], base[0])
    shade = polygon((x + 1, low), (x + wrist, low), base[1], (from_x + 4, 312))
    cuff = polygon(
        (x - wrist - 4, low - 2),
        (x + wrist + 4, low - 2),
        (x + wrist + 5, low + 11),
        (x - wrist - 5, low + 11),
    )
    return (
        cut(sleeve, tone)
        + sheet(shade, dark(tone, 0.24))
        + cut(cuff, light(BRASS, 0.15), 0.2)
        + place(hand(*tones), x, y, scale, turn)
    )


# The left hand: its drawing, where its arm comes from, its place and turn.
GESTURES = {
    "none": None,
    "carry": (fist, 26, 36, 226, -4),
    "fist": (fist, 22, 34, 214, -8),
    "cheer": (fist, 26, 30, 128, -10),
    "punch": (fist, 34, 50, 236, 8),
    "wave": (inside, 20, 30, 176, -12),
    "joy": (inside, 24, 28, 122, -16),
    "halt": (inside, 30, 44, 222, 4),
    "heart": (palm, 30, 88, 262, 68),
    "chin": (fist, 44, 86, 206, 14),
    "hush": (finger, 62, 108, 204, 2),
    "salute": (palm, 18, 56, 112, 52),
}
# What he does with it when he is moved; calm ones have a way of their own. Nobody raises a single finger: small, and
# with such a face, it looks like an insult.
MOVED = {
    "striking": {"fierce": "punch", "merry": "wave", "sweet": "halt", "proud": "wave", "quiet": "halt", "sly": "none", "gruff": "punch"},
    "hurt": {"fierce": "heart", "merry": "heart", "sweet": "heart", "proud": "heart", "quiet": "none", "sly": "none", "gruff": "none"},
    "triumphant": {"fierce": "cheer", "merry": "joy", "sweet": "joy", "proud": "heart", "quiet": "wave", "sly": "wave", "gruff": "cheer"},
}  # fmt: skip
# How far the prop is lifted, and how it turns.
LIFTED = {"calm": (0, 0), "striking": (34, -2), "hurt": (-34, 10), "triumphant": (52, -4)}


def gesture(look, tone):
    moved = MOVED[look.mood][look.temper] if look.mood in MOVED else "wave"
    made = GESTURES[look.gesture if look.mood == "calm" else moved]
    if not made:
        return ""
    hand, from_x, x, y, turn = made
    arm = forearm(look, tone, hand, from_x, x, y, turn, 1.4 if look.mood == "striking" else 1.08)
    if look.mood == "calm" and look.carries:
        return place(GLYPHS[look.carries](light(look.colour, 0.5), BRASS), x + 2, y - 44, 0.46, -8) + arm
    return arm


def grip(look, tone, x, y):
    """The hand around the prop."""
    return forearm(look, tone, fist, 216, x, y, 4, 0.94)
