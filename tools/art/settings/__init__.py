"""The places where battles are fought, each a box of cut paper that is lit from behind: a sky of sheets with a hole in
them, a landmark in the middle, and silhouettes that stand before it. Heroes hide most of what is lower than 180.

All is drawn for the stage of scenery.py, whose floor begins at 352. A place has layers from `sky` and `far` to the front,
a `floor` of 2596 x 620, a `corner` that stands in front at the left end of the footlights, and ACTORS that move. What
stands between the layers when two meet there is its `meeting`.
"""

import scenery
from paper import LAMP, block, fold, line, place, polygon, sheet
from settings import attic, fair, harbour, roofs, town, wood
from settings.sheets import MIDDLE

PLACES = {"town": town, "wood": wood, "harbour": harbour, "roofs": roofs, "fair": fair, "attic": attic}


def layer(name):
    """As "harbour.sky"."""
    there, _, part = name.partition(".")
    return getattr(PLACES[there], part)()


def poster(name):
    """The place where two are going to meet: my half in the lamp's light, theirs in the moon's. Behind much else."""
    there = PLACES[name]

    def edge(y):
        return MIDDLE - (y - 360) * 7 / 38

    def half(far, colour, strength):
        return sheet(polygon((edge(-600), -600), (far, -600), (far, 1300), (edge(1300), 1300)), colour, strength)

    layers = there.sky() + there.far() + getattr(there, "meeting", str)() + getattr(there, "near", str)()
    ledge = block(-400, 0, 2400, 700, "#6d4a40") + block(-400, 0, 2400, 5, "#e9b765")
    art = place(layers, MIDDLE * -0.4, 80, 1.4) + place(ledge, 0, 716)
    rim = polygon((edge(-600) - 12, -600), (edge(-600) + 12, -600), (edge(1300) + 12, 1300), (edge(1300) - 12, 1300))
    return art + half(-400, "#4a1420", 0.34) + half(2000, "#0a2148", 0.5) + sheet(rim, LAMP)


def lamps():
    """The footlights, 1860 x 40, without the ledge that they stand on."""
    shell = fold("M0,-18C-17,-18 -23,-8 -23,4L0,4Z", "#e0a547", 0.3) + line(
        "M0,-14L0,2M-8,-12L-13,2M8,-12L13,2", "#8f5c2a", 2
    )
    return "".join(place(shell, x, 28) for x in range(90, 1830, 120))


ACTORS = {
    "corner": lambda of: place(PLACES[of].corner(), 90, 248),  # 180 x 260
    "lamps": lamps,
    "beam": lambda tone: scenery.beam(tone, 0, 615),  # its lamp hangs above the highest window
}
for _place in PLACES.values():
    ACTORS |= _place.ACTORS
