"""Busts that breathe, blink and answer: the parts of `heroes.bust` on joints, for the game to move."""

import hands
from heads import head
from heroes import BEFORE_HAIR, clothes, held, sleeve
from moods import face_of
from paper import BRASS, dark, place, polygon, sheet
from props import PROPS
from puppet import Joint, Part

SIZE = 2  # the pictures of a bust are so much larger than its drawing
FACES = ("calm", "blink", "striking", "triumphant")
HANDS = ("calm", "striking", "triumphant")


def parts_of(look, size=SIZE):
    """From those that hold to those that hang on them. Places are those in the drawing, 240 x 300."""
    parts, joints = [], {"": (0, 0)}

    def hang(name, holder, x, y, art="", depth=0):
        joints[name] = x, y
        at = (x - joints[holder][0]) * size, (y - joints[holder][1]) * size
        parts.append(Part(name, holder, at, place(place(art, -x, -y), 0, 0, size), depth))

    def on_head(art):
        return place(art, 118, 130, 1.04)

    tone = dark(sleeve(look), 0.06)
    behind, neck, _, hat = head(look, True)
    hang("chest", "", 120, 300, place(clothes(look), 120, 214, 0.977, 0, 1.02), 3)
    hang("neck", "chest", 118, 203, on_head(neck), 2)
    hang("head", "chest", 118, 203)
    hang("hair", "head", 118, 203, on_head(behind), 1)
    for mood in FACES:
        feels = look.feeling(mood)
        if mood == "blink":
            feels.eyes = "closed"
        hang("face " + mood, "head", 118, 203, on_head(head(feels, True)[2]), 4)
    hang("hat", "head", 118, 150, on_head(hat), 5)
    for mood in HANDS:
        hang("hand " + mood, "", 28, 312, longer(hands.gesture(moved(look, mood), tone), tone, 28), 6)
    if not look.prop:
        return [part for part in parts if part.art or part.name == "head"]
    x, y, turn, scale_x, scale = held(look)
    holds = look.prop != "shield"
    depth = 8 if look.prop == "shield" else 5 if look.prop in BEFORE_HAIR else 0  # as in `heroes.upright`
    arm = hands.grip(look, tone, x + (24 if look.prop == "bow" else 0), y) if holds else ""
    hang("arm", "", 216, 312, longer(arm, tone, 216), 7)
    hang("prop", "arm", x, y, place(PROPS[look.prop](look.trim, BRASS), x, y, scale, turn, scale_x), depth)
    return [part for part in parts if part.art or part.name in ("head", "arm")]


def moved(look, mood):
    """A hand on his heart would be too low to be seen."""
    feels = look.feeling(mood)
    if mood == "triumphant" and hands.MOVED[mood][look.temper] == "heart":
        feels.mood, feels.gesture, feels.carries = "calm", "wave", ""
    return feels


def longer(arm, tone, x):
    """Sleeves that go on below the picture: it ends behind a ledge."""
    return arm and sheet(polygon((x - 25, 311), (x + 25, 311), (x + 25, 372), (x - 25, 372)), tone) + arm


def stand(face="calm", hand="calm", rise=0.0, turn=0.0, nod=0.0, arm=(0, 0), prop=0.0, other=(0, 0), hat=0.0):
    """A pose. Arms are how far they are raised and turned."""
    return {
        "chest": Joint(0, -rise * SIZE),
        "head": Joint(0, nod * SIZE, turn),
        "hat": Joint(0, -hat * SIZE),
        "arm": Joint(0, -arm[0] * SIZE, arm[1]),
        "prop": Joint(turn=prop),
    } | {f"{kind} {name}": Joint(0, -other[0] * SIZE * (kind == "hand"), other[1] * (kind == "hand"), shown=name == shown)
         for kind, names, shown in (("face", FACES, face), ("hand", HANDS, hand)) for name in names}  # fmt: skip


def poses_of(look):
    glad, bold = (face_of(look.feeling(mood)) for mood in ("triumphant", "striking"))
    low, proud = (-200, 0), {"face": "triumphant", "turn": glad.turn * 0.7, "nod": glad.nod}
    lift = 0.25 if look.prop == "shield" else 1  # it would hide his face
    framed = (8, 0) if look.prop == "shield" else (-330, 0)  # a narrow frame would cut hands to single fingers
    fierce = {"face": "striking", "hand": "striking", "turn": bold.turn * 0.7, "nod": bold.nod}
    return {
        "stand": stand(),
        "below": stand(rise=-310, arm=(-330, 0), other=(-330, 0)),
        "below.glad": stand("triumphant", "triumphant", -310, arm=(-330, 0), other=(-330, 0)),
        "breathe": stand(rise=3, turn=-2.2, nod=-1, arm=(4, 1.2), prop=-3.5, other=(5, -1.8)),
        "look": stand(rise=0.5, turn=4, nod=0.8, arm=(0, -1), prop=4, other=(1, 2.4)),
        "blink": stand(face="blink"),
        "gather": stand(rise=-3, nod=3, arm=(-12, 2), prop=5, other=low),
        "under": stand("triumphant", "triumphant", -3, 0, 3, (-12, 2), 5, low),
        "cheer": stand(hand="triumphant", rise=4, arm=(34 * lift, 2), prop=7, other=(6, -3), hat=5, **proud),
        "wave": stand(hand="triumphant", rise=1, arm=(28 * lift, 1), prop=1, other=(2, 5), **proud),
        "sink": stand("triumphant", "triumphant", 0, 0, 0, (0, 0), 0, low),
        "back": stand(other=low),
        "below.bold": stand("striking", "striking", -310, arm=(-330, 0), other=(-330, 0)),
        "dare": stand(arm=(26 * lift, 3), prop=2, **fierce),
        "threaten": stand(rise=3, arm=(34 * lift, -2), prop=-4, other=(8, 5), **fierce),
        "glare": stand(arm=framed, prop=2, other=(-330, 0), **fierce),
        "scowl": stand(rise=3, arm=framed, prop=-4, other=(-330, 0), **fierce),
    }


def troupe(looks, places, shade):
    """Three of them, the one in the middle before the others and without arms: (parts, poses)."""
    parts, poses = [], {name: {} for name in ("stand", "sway", "blink", "below", "peep")}
    for i, (name, look, (x, y, size)) in enumerate(zip(("left", "right", "middle"), looks, places)):
        is_middle = name == "middle"
        parts.append(Part(name, "", (x, y)))
        kept = ("face triumphant",) if is_middle else ("face calm", "face blink", "hand calm")
        for part in parts_of(look, size):
            if part.name.startswith(("face", "hand")) and part.name not in kept:
                continue
            art = "" if is_middle and part.name == "arm" else part.art if is_middle else shade(part.art)
            depth = part.depth + (0 if is_middle and part.name == "prop" else 10 * (i + 1))
            parts.append(Part(f"{name} {part.name}", f"{name} {part.holder}".strip(), part.at, art, depth))
        glad = face_of(look.feeling("triumphant"))
        laughs = {"face": "triumphant", "turn": glad.turn, "nod": glad.nod}
        nods = {"face": "triumphant", "turn": glad.turn * 0.3, "nod": glad.nod + 2, "rise": 3, "prop": 4, "hat": 3}
        does = poses_of(look)
        ways = {
            "stand": stand(**laughs) if is_middle else does["stand"],
            "sway": stand(**nods) if is_middle else does["breathe" if name == "left" else "look"],
            "blink": stand(**laughs) if is_middle else does["blink"],
        }
        for pose in poses:
            joints = ways.get(pose, ways["stand"])
            poses[pose] |= {f"{name} {part}": joint for part, joint in joints.items()}
        poses["below"][name] = Joint(0, 560)
        poses["peep"][name] = Joint(0, 0 if is_middle else 300)
    return parts, poses


def joints(parts, pose):
    return [pose.get(part.name, Joint()) for part in parts]
