"""Figures are paper puppets: sheets that hang on joints. A pose says how each joint is turned; pictures show one, and
the game moves from one to the next."""

import copy
import math
import re
from dataclasses import dataclass, field

from paper import number, place


@dataclass
class Part:
    """`art` lies about its joint, which is at `at` of the part that it hangs on. Without art it only carries others."""

    name: str
    holder: str
    at: tuple
    art: str = ""
    depth: int = 0  # who has more lies on top
    mood: str = ""  # shown in this one only


@dataclass
class Joint:
    """What a pose changes at a part."""

    x: float = 0
    y: float = 0
    turn: float = 0  # clockwise
    wide: float = 1
    high: float = 1
    depth: float = 0
    shown: float = 1

    def numbers(self):
        return [self.x, self.y, self.turn, self.wide, self.high, self.depth, self.shown]


@dataclass
class Pose:
    """Arms hang down at 0, point at the rival at 90 and up at 180; behind his back it goes on below 0 or above 180."""

    near: tuple = (12, 93)  # upper and lower arm with what he holds
    far: tuple = (-38, 30)
    prop: float = 0  # how it leans towards the rival, beside the way he always holds it
    bend: float = 0  # of the chest, towards the rival
    nod: float = 0
    sink: float = 0  # how far his hips come down
    shift: float = 0  # and forward
    steps: tuple = (0, 0)  # how far the far and the near foot stand forward
    lifts: tuple = (0, 0)
    lean: float = 0  # all of him, about his stand
    cloak: float = 0  # how far it flies up behind him
    hat: tuple = (0, 0, 0)  # off his head: x, y, turn
    drops: tuple = (0, 0)  # what he held leaves his hand
    mood: str = "calm"
    spark: bool = False  # light around what he holds
    raised: bool = False  # the far arm is before his body
    behind: bool = False  # and the near one behind it


UPPER, LOWER = 30, 27  # lengths of the arms
THIGH, SHIN = 32, 33
HIPS = ((-14, -72), (16, -72))
ANKLES = ((-24, -8), (26, -8))


def knee(hip, ankle):
    """Angles of thigh and shin, the knee before the line between them."""
    across, down = ankle[0] - hip[0], ankle[1] - hip[1]
    reach = min(max(math.hypot(across, down), 8), THIGH + SHIN - 0.2)
    line = math.degrees(math.atan2(across, down))
    inner = math.degrees(math.acos((THIGH**2 + reach**2 - SHIN**2) / (2 * THIGH * reach)))
    outer = math.degrees(math.acos((SHIN**2 + reach**2 - THIGH**2) / (2 * SHIN * reach)))
    return line + inner, line - outer


def joints(parts, pose):
    """Part by part, in their order."""
    glows = 1 if pose.spark else 0.2
    hung = {
        "root": Joint(turn=pose.lean),
        "hips": Joint(pose.shift, pose.sink),
        "chest": Joint(turn=pose.bend),
        "head": Joint(turn=pose.nod),
        "cloak": Joint(turn=pose.cloak, wide=1 + abs(pose.cloak) / 150),
        "hat": Joint(*pose.hat),
        "prop": Joint(*pose.drops, pose.near[1] + pose.prop, depth=-23 * pose.behind),
        "spark": Joint(turn=pose.near[1] + pose.prop, wide=glows, high=glows, shown=pose.spark),
        "skirt": Joint(turn=pose.bend * 0.25, wide=1 + pose.sink / 130, high=1 - pose.sink / 96),
        "apron": Joint(turn=pose.bend * 0.4),
    }
    for side, (upper, lower) in (("near", pose.near), ("far", pose.far)):
        over = {"far": 30 * pose.raised, "near": -23 * pose.behind}[side]
        hung[side + " arm"] = Joint(turn=-upper, depth=over)
        hung[side + " hand"] = Joint(turn=upper - lower, depth=over)
    for i, side in enumerate(("far", "near")):
        ankle = ANKLES[i][0] + pose.steps[i], ANKLES[i][1] - pose.lifts[i]
        hip = HIPS[i][0] + pose.shift, HIPS[i][1] + pose.sink
        thigh, shin = knee(hip, ankle)
        hung[side + " thigh"] = Joint(turn=-thigh)
        hung[side + " shin"] = Joint(turn=thigh - shin)
        hung[side + " foot"] = Joint(turn=shin - pose.lifts[i])
        hung[side + " shoe"] = Joint(pose.steps[i], -pose.lifts[i], -pose.lifts[i])
    made = []
    for part in parts:
        joint = copy.copy(hung.get(part.name, Joint()))
        if part.mood:
            joint.shown = part.mood == pose.mood
        made.append(joint)
    return made


def times(a, b):
    """Two transforms as SVG writes them, the second one inside of the first."""
    return (
        a[0] * b[0] + a[2] * b[1],
        a[1] * b[0] + a[3] * b[1],
        a[0] * b[2] + a[2] * b[3],
        a[1] * b[2] + a[3] * b[3],
        a[0] * b[4] + a[2] * b[5] + a[4],
        a[1] * b[4] + a[3] * b[5] + a[5],
    )


def places(parts, pose):
    """Where each part is, and its joint."""
    found = {"": (1, 0, 0, 1, 0, 0)}
    for part, joint in zip(parts, joints(parts, pose)):
        turn = math.radians(joint.turn)
        cos, sin = math.cos(turn), math.sin(turn)
        own = (
            cos * joint.wide,
            sin * joint.wide,
            -sin * joint.high,
            cos * joint.high,
            part.at[0] + joint.x,
            part.at[1] + joint.y,
        )
        found[part.name] = times(found[part.holder], own)
        yield part, joint, found[part.name]


def picture(parts, pose):
    shown = [
        (part.depth + joint.depth, part.art, lies) for part, joint, lies in places(parts, pose) if joint.shown
    ]
    return "".join(
        f'<g transform="matrix({" ".join(number(float(value)) for value in lies)})">{art}</g>'
        for _, art, lies in sorted(shown, key=lambda one: one[0])
        if art
    )


# ---------------------------------------------------------------- sheets for the game

SHAPE = re.compile(r"<(/?)(\w+)([^>]*)>")
WORD = re.compile(r'([\w-]+)="([^"]*)"')
NUMBER = re.compile(r"-?\d*\.?\d+(?:e-?\d+)?")


def box(art):
    """Left, top, right, bottom: not smaller than what is drawn. Paths with relative steps count as far as they add up."""
    held, found = [(1, 0, 0, 1, 0, 0)], []
    for closes, kind, words in SHAPE.findall(art):
        if kind == "g":
            if closes:
                held.pop()
                continue
            moved = held[-1]
            for name, values in re.findall(
                r"(\w+)\(([^)]*)\)", dict(WORD.findall(words)).get("transform", "")
            ):
                moved = times(moved, matrix(name, [float(value) for value in NUMBER.findall(values)]))
            held.append(moved)
            continue
        word = dict(WORD.findall(words))
        moved = held[-1]
        for name, values in re.findall(r"(\w+)\(([^)]*)\)", word.get("transform", "")):
            moved = times(moved, matrix(name, [float(value) for value in NUMBER.findall(values)]))
        edge = float(word.get("stroke-width", 0)) / 2
        if kind == "path":
            values = [float(value) for value in NUMBER.findall(word["d"])]
            points = list(zip(values[::2], values[1::2]))
            radii = [float(radius) for arc in re.findall(r"a([\d.]+),([\d.]+)", word["d"]) for radius in arc]
            edge += 2 * max(radii, default=0)  # an arc leads away from its ends
        elif kind == "circle":
            edge += float(word["r"])
            points = [(float(word["cx"]), float(word["cy"]))]
        else:
            raise ValueError(f"a puppet has no {kind}")
        for x, y in points:
            for dx, dy in ((-edge, -edge), (edge, -edge), (edge, edge), (-edge, edge)):
                found.append(
                    (
                        moved[0] * (x + dx) + moved[2] * (y + dy) + moved[4],
                        moved[1] * (x + dx) + moved[3] * (y + dy) + moved[5],
                    )
                )
    across, down = zip(*found)
    return min(across), min(down), max(across), max(down)


def matrix(name, values):
    if name == "translate":
        return 1, 0, 0, 1, values[0], values[1]
    if name == "scale":
        return values[0], 0, 0, values[-1], 0, 0
    if name == "rotate":
        turn = math.radians(values[0])
        return math.cos(turn), math.sin(turn), -math.sin(turn), math.cos(turn), 0, 0
    return tuple(values)


def cut_out(parts, poses, origin, width=512, joints=joints):
    """All parts side by side: (art, width, height), and what the game needs to hang them up again: their places on
    the sheet, and the joints of each pose. `origin` is where the stand is, from the middle of a pose's picture.
    """
    boxes = {}
    for part in parts:
        if part.art:
            left, top, right, bottom = box(part.art)
            boxes[part.name] = (
                math.floor(left) - 2,
                math.floor(top) - 2,
                math.ceil(right) + 2,
                math.ceil(bottom) + 2,
            )
    art, lies, x, y, row = "", {}, 0, 0, 0
    for name, (left, top, right, bottom) in sorted(boxes.items(), key=lambda one: one[1][1] - one[1][3]):
        if x + right - left > width:
            x, y, row = 0, y + row, 0
        lies[name] = [x, y, right - left, bottom - top, -left, -top]
        art += place(next(part.art for part in parts if part.name == name), x - left, y - top)
        x, row = x + right - left, max(row, bottom - top)
    names = [part.name for part in parts]
    told = []
    for part in parts:
        holder = names.index(part.holder) if part.holder else -1
        across, down = (0, 0) if part.holder else origin
        numbers = holder, part.at[0] + across, part.at[1] + down, part.depth, *lies.get(part.name, ())
        told.append(" ".join(["part", *map(written, numbers)]))
    rest = Joint().numbers()
    for name, pose in poses.items():
        told.append(f"pose {name}")
        for i, joint in enumerate(joints(parts, pose)):
            numbers = [round(float(value), 2) for value in joint.numbers()]
            if numbers != rest:
                while numbers[-1] == rest[len(numbers) - 1]:
                    numbers.pop()
                told.append(" ".join(map(written, [i, *numbers])))
    return art, width, y + row, "\n".join(told) + "\n"


def written(number):
    return f"{number:g}"
