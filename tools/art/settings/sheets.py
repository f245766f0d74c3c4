"""What all places are cut from."""

import math

from paper import INK, block, disc, light, line, mix, place, polygon, sheet

LEFT, RIGHT, TOP, LOW = -180, 1740, -264, 470
MIDDLE = 780


def lift(path, colour, far=1.0, rim=0.35):
    """A sheet that stands free before the next one: soft shade all around it, and light on its edge."""
    shade = "".join(line(path, INK, width, 0.07) for width in (22 * far, 14 * far, 7 * far))
    return place(shade, 0, 3) + line(path, light(colour, rim), 2.4) + sheet(path, colour)


def ring(x, y, across, high, lobes=0, depth=0.0, turn=0.0):
    """An oval hole; with lobes its edge bulges like clouds, or with a negative depth like leaves."""
    count = lobes or 48
    at = []
    for i in range(count):
        angle = math.tau * i / count + turn
        at.append((x + across * math.cos(angle), y + high * math.sin(angle)))
    path = f"M{at[0][0]:.0f},{at[0][1]:.0f}"
    for i in range(count):
        angle = math.tau * (i + 0.5) / count + turn
        reach = 1 / math.cos(math.pi / count) + depth
        end = at[(i + 1) % count]
        path += f"Q{x + across * reach * math.cos(angle):.0f},{y + high * reach * math.sin(angle):.0f} {end[0]:.0f},{end[1]:.0f}"
    return path + "Z"


def box(tones, holes):
    """The sky: from the light in the middle, sheet after sheet comes nearer, each with a wider hole."""
    whole = polygon((-2000, -2000), (3600, -2000), (3600, 2000), (-2000, 2000))
    art = sheet(whole, tones[0])
    for tone, hole in zip(tones[1:], holes):
        art += place("".join(line(hole, INK, width, 0.055) for width in (44, 28, 14)), 0, 5)
        art += f'<path fill-rule="evenodd" fill="{tone}" d="{whole}{hole}"/>' + line(
            hole, light(tone, 0.3), 2.2, 0.8
        )
    return art


def hills(heights, colour, far=1.0):
    """Soft hills through these heights, evenly from left to right."""
    step = (RIGHT - LEFT) / (len(heights) - 1)
    path = f"M{LEFT},{LOW}L{LEFT},{heights[0]}"
    for i in range(1, len(heights)):
        x = LEFT + step * i
        path += (
            f"C{x - step * 0.55:.0f},{heights[i - 1]} {x - step * 0.45:.0f},{heights[i]} {x:.0f},{heights[i]}"
        )
    return lift(path + f"L{RIGHT},{LOW}Z", colour, far)


def glow(x, y, radius, tone="#ffe39a", strength=0.13):
    return "".join(disc(x, y, radius * part, tone, strength) for part in (1, 0.72, 0.46))


def window(x, y, width=14, height=20, tone="#ffd673"):
    arch = f"M{x},{y + height}L{x},{y + width / 2}Q{x},{y} {x + width / 2},{y}Q{x + width},{y} {x + width},{y + width / 2}L{x + width},{y + height}Z"
    return disc(x + width / 2, y + height / 2, height, tone, 0.12) + sheet(arch, tone)


# --- floors, seen from above: their far edge on top, the lamp on the left and the moon on the right

WIDE, DEEP = 2596, 620


def lit(warm, cool, x):
    return mix(warm, cool, min(1, max(0, (x / WIDE - 0.1) / 0.8)))


def ground(warm, cool, edge, art="", parts=22):
    """Sheets from the warm to the cool side, and the far edge of the stage."""
    step = WIDE // parts
    base = "".join(block(i * step, 0, step + 1, DEEP, lit(warm, cool, i * step)) for i in range(parts + 1))
    shade = sheet(polygon((0, 26), (WIDE, 26), (WIDE, 70), (0, 70)), INK, 0.2)
    return base + art + shade + block(0, 0, WIDE, 26, edge)
