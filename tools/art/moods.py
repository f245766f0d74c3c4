"""What a face does: eyes, brows and mouth in every mood, each hero after his own temper.

Eyes and brows are drawn for the left side, with the nose at their right; the right side mirrors them.
"""

from dataclasses import dataclass

from paper import CLASS, EMBER, INK, PAPER, SPARK
from paper import dark, disc, light, line, mix, number, place, polygon, sheet

MOODS = ("calm", "striking", "hurt", "triumphant")
GUM = "#6b2030"
TEAR = "#d8f1fa"


@dataclass
class Face:
    """Lids are how far an eye is open, up and down, or "glad", "shut", "wince". Brows are the heights of their
    outer and inner ends and how far they arch. A pair has one for each eye."""

    lids: object = (8, 5)
    brows: object = (-14, -14, 4)
    mouth: str = ""  # the hero's own
    gaze: tuple = (0, 0)
    turn: float = 0  # of the head: to his left, which is our right, above 0
    nod: float = 0  # how far it sinks
    extras: str = ""  # blush, tear, sweat, glow

    def pair(self, name):
        value = getattr(self, name)
        return value if isinstance(value, list) else [value, value]


CALM = {
    "calm": Face(),
    "stern": Face((6.5, 4.5), (-17, -9, 2)),
    "narrow": Face((3.5, 5), (-17, -12, 4)),
    "closed": Face("shut", (-15, -15, 5)),
}
MOODY = {
    "striking": {
        "fierce": Face((9, 4), (-22, -6, 1), "shout", (1, 0), -6, 3),
        "merry": Face((9.5, 5), (-20, -9, 2), "shout", (1, 0), 6, 0),
        "sweet": Face((9, 5), (-18, -7, 1), "call", (1, 0), 5, 2),
        "proud": Face([(5, 3), (7, 4)], [(-19, -6, 1), (-25, -10, 4)], "call", (2, 0), -5, -3),
        "quiet": Face((8.5, 4.5), (-19, -8, 2), "", (0, 0), 0, 4, "glow"),
        "sly": Face((5, 3), (-21, -6, 1), "grin", (2, 0), 8, 4),
        "gruff": Face((6, 3), (-18, -4, 0), "grit", (1, 1), -4, 5),
    },
    "hurt": {
        "fierce": Face(["wince", (4, 3)], [(-12, -7, 0), (-17, -6, 1)], "grit", (0, 2), 10, 6, "plaster"),
        "merry": Face("wince", (-10, -20, 0), "wail", (0, 0), -12, 5, "tear plaster"),
        "sweet": Face((7, 5), (-9, -23, 1), "wobble", (-1, 3), -11, 6, "tear blush"),
        "proud": Face([(5, 4), "shut"], (-11, -21, 1), "wobble", (-4, 1), 11, 4, "sweat plaster"),
        "quiet": Face((4.5, 5), (-9, -22, 2), "gasp", (0, 3), 12, 6, "tear"),
        "sly": Face(
            ["wince", (10, 6)], [(-11, -11, 0), (-15, -25, 3)], "wobble", (0, 0), 11, 3, "sweat plaster"
        ),
        "gruff": Face("shut", (-9, -18, 0), "grit", (0, 0), -10, 7, "plaster"),
    },
    "triumphant": {
        "fierce": Face((8, 3), (-24, -13, 4), "laugh", (0, 0), -9, -5),
        "merry": Face("glad", (-22, -23, 6), "laugh", (0, 0), 9, -5, "blush"),
        "sweet": Face("glad", (-20, -24, 5), "laugh", (0, 0), -9, -2, "blush"),
        "proud": Face((5.5, 4.5), [(-22, -17, 5), (-26, -21, 6)], "beam", (1, 1), -9, -6, "blush"),
        "quiet": Face("glad", (-19, -20, 5), "smile", (0, 0), 8, 0, "blush"),
        "sly": Face([(6, 3), "glad"], [(-25, -17, 5), (-15, -15, 4)], "grin", (1, 0), -10, -2),
        "gruff": Face("glad", (-17, -19, 5), "laugh", (0, 0), 6, -3, "blush"),
    },
}


def face_of(look):
    return CALM[look.eyes] if look.mood not in MOODY else MOODY[look.mood][look.temper]


def lids(up, low):
    """Both edges of an open eye, 26 wide: it slants towards the nose."""
    steps = [i * 13 / 7 for i in range(-7, 8)]
    bow = [(1 - (x / 13) ** 2) ** 0.75 for x in steps]
    return (
        [(x, 0.13 * x + 0.3 - up * b) for x, b in zip(steps, bow)],
        [(x, 0.13 * x + 0.3 + low * b) for x, b in zip(steps, bow)],
    )


def between(x, edge):
    for (x1, y1), (x2, y2) in zip(edge, edge[1:]):
        if x1 <= x <= x2:
            return y1 + (y2 - y1) * (x - x1) / (x2 - x1)
    return edge[0][1] if x < 0 else edge[-1][1]


def round_in(x, y, radius, upper, lower):
    """A disc as far as the lids let it be seen."""
    ring = [
        (1, 0),
        (0.92, 0.38),
        (0.71, 0.71),
        (0.38, 0.92),
        (0, 1),
        (-0.38, 0.92),
        (-0.71, 0.71),
        (-0.92, 0.38),
    ]
    ring += [(-a, -b) for a, b in ring]
    points = []
    for a, b in ring:
        px = max(-13, min(13, x + a * radius))
        points.append((px, max(between(px, upper), min(between(px, lower), y + b * radius))))
    return polygon(*points)


def eye(look, lid, gaze, white, skin, glows=False):
    if lid == "glad":
        return line("M-13,4Q0,-14 13,4", INK, 4.6)
    if lid == "wince":
        return line("M-12,-8L10,0L-12,7", INK, 4.4)
    if lid == "shut":
        lashes = "M-8,4L-11,9M-1,5.5L-2,11" if look.mouth == "full" else ""
        return line("M-13,-1Q0,10 13,1" + lashes, INK, 3.6)
    upper, lower = lids(*lid)
    x, y = gaze
    iris = SPARK[look.kind] if glows else light(mix(CLASS[look.kind], "#7a4a2a", 0.35), 0.12)
    art = sheet(polygon(*upper, *reversed(lower)), SPARK[look.kind] if glows else white)
    if glows:
        art += sheet(round_in(x, y - 1, 4.4, upper, lower), PAPER)
    else:
        art += sheet(round_in(x, y - 1, 6.9, upper, lower), dark(iris, 0.45))
        art += sheet(round_in(x, y + 0.6, 5, upper, lower), iris)
        art += sheet(round_in(x, y - 1, 3.5, upper, lower), INK)
        if lid[0] > 4.5:
            art += disc(x - 2.4, y - 3.4, 2, PAPER)
    lash = "M" + "L".join(f"{number(a)},{number(b)}" for a, b in upper)
    crease = "M" + "L".join(f"{number(a)},{number(b - 4)}" for a, b in upper[3:13])
    art += line(crease, dark(skin, 0.3), 1.6, 0.7) + line(lash, INK, 3.8)
    if look.mouth == "full":
        art += line("M-12,-2L-18,-6", INK, 3)
    return art


def eyes(look, face, places, whites, skins):
    art = ""
    for lid, (x, y, scale), white, skin in zip(face.pair("lids"), places, whites, skins):
        gaze = (face.gaze[0] * (1 if scale > 0 else -1), face.gaze[1])
        art += place(eye(look, lid, gaze, white, skin, "glow" in face.extras), x, y, abs(scale), 0, scale)
    return art


def brows(face, places, tone, weight=1.0):
    art = ""
    for (outer, inner, arch), (x, y, scale) in zip(face.pair("brows"), places):
        top = (outer + inner) / 2 - arch * 1.6
        thick = 6.4 * weight
        path = f"M-18,{outer}Q-4,{top:.1f} 13,{inner}L12,{inner + thick:.1f}Q-4,{top + thick:.1f} -18,{outer + 2}Z"
        art += place(sheet(path, tone), x, y, abs(scale), 0, scale)
    return art


def open_mouth(path, teeth, tongue, lip):
    art = line(path, lip, 5) if lip else ""
    return art + sheet(path, GUM) + sheet(tongue, mix(EMBER, "#e58a7a", 0.4)) + sheet(teeth, PAPER)


def mouth(shape, skin, lip=""):
    """Its middle at 0, 37. `lip` is the colour of painted ones."""
    ink = dark(skin, 0.55)
    if shape == "shout":
        return open_mouth(
            "M-16,29C-7,25 8,25 17,28C19,42 12,57 1,57C-10,57 -18,43 -16,29Z",
            "M-13,29.5C-6,27 8,27 14,29L12,35C4,33 -4,33 -11,35Z",
            "M-9,49C-4,43 7,43 11,48C8,55 -5,56 -9,49Z",
            lip,
        )
    if shape == "call":
        return open_mouth(
            "M-12,32C-5,28 7,28 13,31C13,42 8,49 1,49C-7,49 -13,42 -12,32Z",
            "M-9,32.5C-4,30.5 6,30.5 10,32L9,36C4,34.5 -3,34.5 -8,36Z",
            "M-6,44C-2,40 5,40 8,43C5,48 -3,48 -6,44Z",
            lip,
        )
    if shape == "laugh":
        return open_mouth(
            "M-20,28C-8,34 10,34 21,26C21,44 12,55 1,55C-10,55 -19,45 -20,28Z",
            "M-17,30.5C-7,35 10,35 18,29L16,37C8,41 -6,41 -14,38Z",
            "M-10,48C-4,43 7,43 12,47C8,53 -5,54 -10,48Z",
            lip,
        )
    if shape == "wail":
        return open_mouth(
            "M-13,47C-13,33 -5,29 1,29C9,29 15,34 15,46C8,42 -5,42 -13,47Z",
            "M-7,33C-3,30.5 6,30.5 10,33L9,36C4,34.5 -3,34.5 -7,36Z",
            "M-8,43C-3,39 7,39 10,42C5,41 -3,41 -8,43Z",
            lip,
        )
    if shape == "gasp":
        return open_mouth("M-5,38C-5,32 7,32 7,38C7,46 -5,46 -5,38Z", "M0,34L1,34Z", "M0,42L1,42Z", lip)
    if shape in ("grit", "grin"):
        path = (
            "M-16,33C-6,29 8,29 17,32C19,38 17,44 14,46C5,43 -5,43 -14,47C-18,43 -18,37 -16,33Z"
            if shape == "grit"
            else "M-17,33C-5,38 10,36 21,25C22,36 13,46 1,47C-9,47 -16,41 -17,33Z"
        )
        inner = (
            "M-13,35C-5,32 8,32 14,34.5C15,38 15,41 13,43C4,40 -4,40 -12,43.5C-14.5,41 -15,38 -13,35Z"
            if shape == "grit"
            else "M-13,36.5C-4,40.5 10,39 18,31C17,38 10,43.5 1,44C-7,44 -12,41 -13,36.5Z"
        )
        gaps = (
            "M-7,33L-7,42M0,32.5L0,41M7,33L7,42" if shape == "grit" else "M-6,39L-5,43M2,39L3,44M10,36L11,41"
        )
        return (
            (line(path, lip, 4) if lip else "")
            + sheet(path, GUM)
            + sheet(inner, PAPER)
            + line(gaps, "#a58f7c", 1.6)
        )
    if shape == "wobble":
        return line("M-14,42Q-8,33 -1,38Q6,43 14,35", lip or ink, 4.2) + line("M-5,47L6,46", ink, 2, 0.5)
    if shape == "beam":
        return open_mouth(
            "M-17,31C-6,36 8,35 19,28C18,41 10,47 1,47C-8,47 -16,41 -17,31Z",
            "M-14,33.5C-5,37 8,36 16,31C15,39 9,43 1,43C-7,43 -13,39 -14,33.5Z",
            "M0,46L1,46Z",
            lip,
        )
    if shape == "smile":
        return line("M-15,33Q0,45 15,32", lip or ink, 4) + line("M-18,32L-14,33M14,32L18,30", ink, 2.4, 0.6)
    if shape == "full":
        return sheet("M-13,36C-7,30 -2,31 0,33C3,31 8,30 13,36C7,45 -7,45 -13,36Z", lip) + line(
            "M-13,36Q0,39 13,36", dark(lip, 0.5), 2
        )
    return line("M-12,37Q0,39 12,36", ink, 3.6)


def extras(face):
    """What a face shows beside: on the cheeks and the forehead."""
    art = ""
    if "blush" in face.extras:
        art += disc(-27, 17, 8.5, EMBER, 0.3) + disc(32, 16, 7, EMBER, 0.3)
    if "tear" in face.extras:
        art += sheet("M-23,4C-15,15 -17,23 -23,23C-30,23 -30,14 -23,4Z", TEAR)
        art += sheet("M33,14C39,23 37,29 33,29C28,29 27,23 33,14Z", TEAR)
    if "sweat" in face.extras:
        art += sheet("M-34,-36C-25,-23 -28,-14 -35,-14C-42,-14 -43,-24 -34,-36Z", TEAR)
    if "plaster" in face.extras:
        strip = sheet("M-14,-6L14,-6L14,6L-14,6Z", INK, 0.25) + sheet("M-15,-7L13,-7L13,5L-15,5Z", "#f3dcae")
        art += place(strip + sheet("M-6,-7L4,-7L4,5L-6,5Z", "#dcb987"), 27, 19, 0.9, -32)
    return art
