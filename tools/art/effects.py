"""Small sheets that blows, spells and states are made of."""

import math

from glyphs import GLYPHS
from paper import PAPER, cut, dark, disc, facet_star, fold, light, line, mix, place, polygon, sheet
from props import EMBLEMS, screen


def jagged(radius, points, waist, uneven=0.16):
    corners = []
    for i in range(2 * points):
        reach = radius * ((1, 1 - uneven)[i // 2 % 2] if i % 2 == 0 else waist)
        angle = math.tau * i / (2 * points) - 1.4
        corners.append((reach * math.cos(angle), reach * math.sin(angle)))
    return polygon(*corners)


def effect(shape, tone, second):
    """Art, width and height."""
    if shape == "burst":  # behind every blow
        art = sheet(jagged(110, 9, 0.56), light(tone, 0.45)) + sheet(jagged(84, 9, 0.5), second)
        return place(art, 112, 112), 224, 224
    if shape == "cut":  # a sliver, thickest near its front
        art = sheet("M0,16L210,2L320,16Z", light(tone, 0.6)) + sheet("M0,16L210,28L320,16Z", tone)
        return art, 320, 32
    if shape == "arc":  # the way of a blade
        art = sheet("M20,150C20,60 90,10 190,8C110,34 66,84 62,150Z", light(tone, 0.55))
        art += sheet("M62,150C66,84 110,34 190,8C128,50 92,96 88,146Z", tone)
        return art, 200, 156
    if shape == "star":
        return place(facet_star(60, tone, 0.36), 62, 62), 124, 124
    if shape == "leaf":
        art = fold("M0,-34C-24,-12 -18,18 0,34Z", tone, 0.2) + line("M0,-20L0,30", dark(tone, 0.3), 2.4)
        return place(art, 30, 38), 60, 76
    if shape == "shard":
        return place(fold("M0,-26L-17,2L0,24Z", tone, 0.2), 24, 30), 48, 60
    if shape == "dart":
        art = fold("M0,-56L-20,30L0,18Z", tone, 0.2) + fold("M0,-56L-7,12L0,18Z", light(tone, 0.4), 0)
        return place(art, 60, 26, 1, 90), 96, 52
    if shape == "ward":
        return place(EMBLEMS["defense"](tone), 90, 96, 2.35), 180, 192
    if shape == "half":  # a ward tears along its fold; the other half is its mirror image in shade
        art = sheet("M0,-46L-38,-32L-36,8C-32,28 -16,40 0,48L-5,30L2,14L-6,-4L1,-20L-4,-34Z", tone)
        art += sheet("M-2,-24L-18,-17L-17,6C-14,16 -8,22 -3,26L2,14L-6,-4L1,-20Z", light(tone, 0.55))
        return place(art, 90, 96, 2.35), 100, 216
    if shape == "cone":  # the light of one lamp, from far above
        art = f'<path fill="{light(tone, 0.35)}" fill-opacity="0.2" d="M96,0L144,0L240,620L0,620Z"/>'
        return art + f'<path fill="{light(tone, 0.5)}" fill-opacity="0.2" d="M106,0L134,0L204,620L36,620Z"/>', 240, 620
    if shape == "corner":  # one of four around a picture that stands still
        return sheet("M4,4L48,4L42,14L14,14L14,42L4,48Z", tone), 56, 56
    if shape == "drop":
        return place(fold("M0,-26C-6,-12 -18,0 -16,12C-14,22 -6,26 0,26Z", tone, 0.2), 22, 30), 44, 60
    if shape == "rip":  # a torn place: the white of the paper shows
        top = [(-62, 34), (-40, 8), (-26, 14), (-4, -12), (12, -6), (34, -32), (58, -40)]
        low = [(62, -34), (42, -18), (26, 6), (10, 8), (-6, 26), (-22, 26), (-40, 40)]
        inner = [(x * 0.84, y * 0.82 + 5) for x, y in top] + [(x * 0.8, y * 0.4 + 6) for x, y in low]
        return place(cut(polygon(*top, *low), light(PAPER, 0.6)) + sheet(polygon(*inner), tone), 70, 50), 140, 100
    if shape == "glue":  # spilt on the boards
        art = sheet("M6,40C10,26 40,24 60,28C90,18 130,22 150,28C180,24 206,30 204,42C196,58 140,60 100,58C50,60 4,58 6,40Z", dark(tone, 0.22))
        art += sheet("M14,38C20,28 44,28 62,32C90,22 128,26 150,32C176,28 198,32 196,40C186,50 140,52 100,50C50,52 10,50 14,38Z", tone)
        return place(art + line("M40,38L70,41M128,42L168,39", light(tone, 0.75), 4), 0, -16), 210, 48
    if shape == "chevron":  # points up
        return place(fold("M0,-24L-40,8L-40,26L0,-4Z", tone, 0.2), 44, 28), 88, 56
    if shape == "screen":
        return place(screen(tone, second), 82, 42), 164, 88
    if shape == "fire":
        return place(GLYPHS["flame"](tone, second), 48, 78), 96, 148
    if shape == "packet":  # what is left of a hero: folded up and sealed, ready to be opened again
        art = sheet("M8,96L20,20L150,20L162,96Z", dark(PAPER, 0.18)) + sheet("M8,96L85,52L162,96Z", PAPER)
        art += sheet("M20,20L150,20L85,66Z", mix(PAPER, tone, 0.16)) + sheet("M20,20L85,66L85,60L26,20Z", light(PAPER, 0.5))
        art += disc(85, 60, 17, dark(tone, 0.25)) + disc(84, 58, 15, tone)
        return art + place(facet_star(10, light(tone, 0.6), 0.42), 84, 58), 170, 100
    if shape == "stamp":  # for a face of 60
        sides = "l6,4l6,-4", "l-4,6l4,6", "l-6,-4l-6,4", "l4,-6l-4,-6"
        return sheet("M4,4" + "".join(side * 6 for side in sides) + "Z", PAPER), 80, 80
    raise ValueError(f'there is no effect "{shape}"')
