"""What players say to each other in a battle: round paper faces, folded down the middle."""

from paper import EMBER, INK, LAMP, PAPER, colour, dark, disc, facet_star, line, place, polygon, sheet

HEART = "M0,11C-15,1 -11,-10 -5,-10C-2,-10 0,-8 0,-6C0,-8 2,-10 5,-10C11,-10 15,1 0,11Z"
DROP = "M0,-9C7,1 6,8 0,8C-6,8 -7,1 0,-9Z"
MASK = "M-34,-20C-18,-24 -8,-16 0,-14C8,-16 18,-24 34,-20C34,-2 22,6 10,3C5,2 3,-2 0,-2C-3,-2 -5,2 -10,3C-22,6 -34,-2 -34,-20Z"


def eyes(size=6, y=-8, colour=INK):
    return disc(-15, y, size, colour) + disc(15, y, size, colour)


def arcs(bend, y=-7):
    """Closed eyes: they laugh with a bend below 0 and sleep above."""
    return "".join(line(f"M{x - 8},{y}Q{x},{y + bend} {x + 8},{y}", INK, 4.5) for x in (-15, 15))


def brows(inner, outer, y=-20):
    return "".join(line(f"M{24 * side},{y + outer}L{8 * side},{y + inner}", INK, 5) for side in (-1, 1))


def teeth(top, bottom, y, height):
    """A mouth that shows them."""
    return sheet(polygon((-top, y), (top, y), (bottom, y + height), (-bottom, y + height)), INK) + sheet(
        polygon((3 - top, y + 3), (top - 3, y + 3), (bottom - 3, y + height - 3), (3 - bottom, y + height - 3)), PAPER
    )


def mouth(path):
    return line(path, INK, 5)


def tears(*drops, tone="#e4f4fb"):
    return "".join(place(sheet(DROP, tone), x, y, size, turn) for x, y, size, turn in drops)


GRIN = sheet("M-22,7L22,7C18,30 -18,30 -22,7Z", INK) + sheet("M-11,22C-4,16 4,16 11,22C5,27 -5,27 -11,22Z", EMBER)

MOODS = {
    "joy": (LAMP, eyes() + GRIN),
    "laugh": (LAMP, arcs(-11) + GRIN + tears((-32, 4, 1, 30), (32, 4, 1, -30), tone="#4f8fe0")),
    "love": (
        "#f58b6b",
        place(sheet(HEART, EMBER), -15, -8, 1.05) + place(sheet(HEART, EMBER), 15, -8, 1.05) + mouth("M-14,13Q0,26 14,13"),
    ),
    "wink": (LAMP, disc(-15, -8, 6, INK) + line("M7,-7Q15,-14 23,-7", INK, 4.5) + mouth("M-14,12Q2,26 16,8")),
    "wow": (
        "#ffb84a",
        eyes(9, colour=PAPER) + eyes(4.5) + brows(-5, -2, -21) + sheet("M0,6C12,6 12,28 0,28C-12,28 -12,6 0,6Z", INK),
    ),
    "cry": (
        "#7fb6d8",
        eyes(6, -5) + brows(-4, 4) + mouth("M-13,22Q0,9 13,22") + tears((-19, 13, 1.2, 0), (20, 20, 0.9, 0)),
    ),
    "anger": ("#e0593a", eyes(6, -4) + brows(5, -5, -18) + teeth(16, 16, 12, 12)),
    "sleep": ("#a58bd0", arcs(9) + disc(0, 17, 6, INK) + line("M18,-33L30,-33L18,-20L30,-20", PAPER, 4.5)),
    "mask": (
        LAMP,
        sheet(MASK, "#5a2f78")
        + sheet("M-23,-8Q-15,-15 -7,-7Q-15,-2 -23,-8Z", PAPER)
        + sheet("M23,-8Q15,-15 7,-7Q15,-2 23,-8Z", PAPER)
        + mouth("M-8,18Q8,24 16,12"),
    ),
    "oops": ("#ffcf7a", eyes(5) + brows(-4, 2, -22) + teeth(20, 17, 10, 14) + line("M-6,12L-6,22M6,12L6,22", INK, 2.5)),
    "thanks": (
        "#8ccf5c",
        arcs(8, -8) + mouth("M-12,12Q0,23 12,12") + disc(-25, 7, 5.5, EMBER, 0.45) + disc(25, 7, 5.5, EMBER, 0.45),
    ),
}


def flag():
    """Gives up."""
    return (
        line("M-22,40L-14,-38", "#7a4a2a", 7)
        + sheet("M-11,-33C7,-41 15,-23 39,-31L33,11C13,17 5,1 -15,9Z", INK, 0.35)
        + sheet("M-14,-38C4,-46 12,-28 36,-36L30,6C10,12 2,-4 -18,4Z", "#dceaec")
        + sheet("M12,-34C20,-32 28,-33 36,-36L30,6C22,8 16,7 9,4Z", "#b4ced2")
        + line("M-4,-18L4,-10M4,-18L-4,-10M16,-18L24,-10M24,-18L16,-10M2,-2L18,-4", INK, 3.5)
    )


def face(mood):
    if mood == "surrender":
        return flag()
    tone, features = MOODS[mood]
    tone = colour(tone)
    return disc(2, 5, 42, INK, 0.3) + disc(0, 0, 42, tone) + sheet("M0,-42C56,-41 56,41 0,42Z", dark(tone, 0.14)) + features


def sun(radius):
    """My side's sign, as on the backs of my cards."""
    disc_radius, curve = radius * 0.62, radius * 0.82
    half = f"M0,{-disc_radius}C{curve},{-radius * 0.6} {curve},{radius * 0.6} 0,{disc_radius}Z"
    return (
        facet_star(radius, "#f2a93c", 0.74, 16, -78.75)
        + facet_star(radius * 0.9, LAMP, 0.78, 16)
        + disc(0, 0, disc_radius, "#ffe6a6")
        + sheet(half, "#f7d27c")
    )
