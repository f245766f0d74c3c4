"""What playbills show behind their heroes: a sun, and the place that belongs to a class."""

import math
import random

from paper import CLASS, DEEP, MID
from paper import block, dark, disc, facet_star, light, mix, place, polygon, sheet


def sunrise(kind, width, height, x, y, radius):
    """Fighters stand in rays, guards before a town, wizards by the moon, healers on hills, rogues among drapes."""
    deep, mid = DEEP[kind], MID[kind]
    glow = mix(light(CLASS[kind], 0.4), "#ffdf9c", 0.55)
    dice = random.Random(f"{kind}{width}{x}")
    if kind == "magic":
        moon = disc(x, y, radius, glow) + disc(x + radius * 0.2, y - radius * 0.1, radius * 0.84, light(glow, 0.35))
        return block(0, 0, width, height, deep) + stars(width, height, radius, light(mid, 0.55), dice) + moon
    sun = disc(x, y, radius * 1.1, mid, 0.8) + disc(x, y, radius, mix(mid, glow, 0.5))
    sun += disc(x, y, radius * 0.84, glow)
    if kind == "defense":
        far = town(width, height, 0.66, radius * 0.4, mix(mid, deep, 0.45), glow, dice)
        near = town(width, height, 0.84, radius * 0.55, dark(deep, 0.2), glow, dice)
        return block(0, 0, width, height, mid) + sun + far + near
    sky = block(0, 0, width, height, deep)
    if kind == "assist":
        return sky + sun + hills(width, height, (mix(mid, glow, 0.3), mid, dark(mid, 0.25)))
    if kind == "export":
        return sky + drapes(width, height, max(radius * 0.34, 14), mid) + sun
    return sky + rays(x, y, width + height, mid) + sun


def rays(x, y, reach, tone):
    art = ""
    for i in range(12):
        edges = (math.tau * (i + side) / 12 for side in (-0.25, 0.25))
        far = [(x + reach * math.cos(angle), y + reach * math.sin(angle)) for angle in edges]
        art += sheet(polygon((x, y), *far), tone, 0.6)
    return art


def stars(width, height, radius, tone, dice):
    art = ""
    for _ in range(round(12 + width / 40)):
        star = facet_star(radius * dice.choice((0.05, 0.07, 0.13)), tone, 0.35, 4)
        art += place(star, width * dice.random(), height * 0.8 * dice.random())
    return art


def town(width, height, ground, house, tone, lamp, dice):
    """Gables and flat roofs with a lit window each; `ground` is where they begin, as a share of the height."""
    left, outline, lights = -house * dice.random(), [(0, height)], ""
    while left < width:
        top = height * ground - house * dice.choice((0.1, 0.5, 0.9))
        ridge = top - house * dice.choice((0, 0.45, 0.8))
        outline += [(left, top), (left + house / 2, ridge), (left + house, top)]
        lights += block(left + house * 0.4, top + house * 0.3, house * 0.16, house * 0.24, lamp)
        left += house
    return sheet(polygon(*outline, (left, height)), tone) + lights


def hills(width, height, tones):
    art = ""
    for tone, top, swing in zip(tones, (0.5, 0.66, 0.82), (0.16, -0.12, 0.08)):
        low, high = height * (top + swing), height * (top - swing)
        ridge = f"M0,{low:.0f}C{width * 0.3:.0f},{high:.0f} {width * 0.6:.0f},{high:.0f} {width},{low:.0f}"
        art += sheet(f"{ridge}L{width},{height}L0,{height}Z", tone)
    return art


def drapes(width, height, pleat, tone):
    art = ""
    for i in range(math.ceil(width / pleat) + 1):
        left = i * pleat
        low = left - pleat * 0.2
        art += sheet(polygon((left, 0), (left + pleat / 2, 0), (low + pleat / 2, height), (low, height)), tone, 0.7)
    return art
