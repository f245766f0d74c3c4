"""Heroes: as a portrait, as a bust without background, and as a whole figure on a little paper stand."""

import math

import hands
from heads import head
from moods import MOODS
from paper import BRASS, DEEP, INK, MID, PAPER, SPARK, STEEL, WOOD
from paper import cut, dark, disc, facet_star, fold, light, line, mix, place, polygon, sheet, star
from places import home
from poses import HATS, poses
from props import EMBLEMS, PROPS
from puppet import HIPS, LOWER, SHIN, THIGH, UPPER, Part, picture

# Where a prop stands behind the shoulder of a portrait: x, y, turn, scale x, scale y.
HOLD = {
    "sword": (200, 204, 10, 0.95, 0.95),
    "sabre": (194, 204, 6, 0.95, 0.95),
    "spear": (200, 214, 5, 0.8, 0.9),
    "axe": (180, 200, 5, 0.9, 0.9),
    "hammer": (190, 204, 6, 0.86, 0.9),
    "staff": (192, 204, 7, 0.85, 0.9),
    "lantern": (200, 204, 0, 0.7, 0.88),
    "bow": (196, 168, 6, 0.95, 0.95),
    "banner": (184, 214, 4, 0.7, 0.9),
    "scythe": (206, 206, -4, -0.95, 0.95),
    "fan": (170, 182, 8, 0.76, 0.76),
    "shield": (190, 206, 8, 0.92, 0.92),
}
# Hair and hoods would hide their poles: a flag or a blade would float beside an empty fist.
BEFORE_HAIR = ("banner", "axe", "staff")
# In the hand of a figure: scale, turn.
GRIP = {
    "banner": (0.72, 2),
    "scythe": (0.78, 0),
    "fan": (0.6, 14),
    "lantern": (0.78, 2),
    "shield": (0.74, 4),
    "bow": (0.86, 4),
}


def portrait(look):
    """240 x 300."""
    return home(look) + bust(look)


# How a bust leans when he is moved: turn about the middle of its lower edge, and size.
LEANS = {"striking": (5, 0.98), "hurt": (-7, 1)}


def bust(look):
    """240 x 300, cut flat at the bottom: stand it behind a ledge."""
    turn, scale = LEANS.get(look.mood, (0, 1))
    art = place(upright(look), -120, -300)
    return place(art, 120 - 2 * turn, 300 + 120 * math.sin(math.radians(abs(turn))), scale, turn)


def head_and_shoulders(look):
    """For an avatar, whose edges would leave a finger of a hand and a bare stick of a prop: only a hand at the face is in."""
    at_face = look.gesture in ("hush", "salute")
    return empty_handed(look) + (hands.gesture(look, dark(sleeve(look), 0.06)) if at_face else "")


def upright(look):
    tone = dark(sleeve(look), 0.06)
    if not look.prop:
        return empty_handed(look) + hands.gesture(look, tone)
    x, y, _, _, _ = held(look)
    if look.prop == "shield":
        return empty_handed(look) + hands.gesture(look, tone) + over_shoulder(look)
    holds = hands.grip(look, tone, x + (24 if look.prop == "bow" else 0), y)
    if look.prop in BEFORE_HAIR:
        return empty_handed(look) + over_shoulder(look) + hands.gesture(look, tone) + holds
    return over_shoulder(look) + empty_handed(look) + hands.gesture(look, tone) + holds


def held(look):
    """Where the prop of a bust is: x, y, turn, scale x, scale y."""
    x, y, turn, scale_x, scale = HOLD[look.prop]
    lift, swing = hands.LIFTED.get(look.mood, (0, 0))
    if look.prop == "shield":  # it would hide the face
        lift, swing = lift * 0.25, -2 * swing
    return x, y - lift, turn + swing, scale_x, scale


def over_shoulder(look):
    """The prop of a bust, alone: in a group it stands behind everybody's faces."""
    x, y, turn, scale_x, scale = held(look)
    return place(PROPS[look.prop](look.trim, BRASS), x, y, scale, turn, scale_x)


def empty_handed(look):
    behind, neck, front = head(look)
    return (
        place(behind + neck, 118, 130, 1.04)
        + place(clothes(look), 120, 214, 0.977, 0, 1.02)
        + place(front, 118, 130, 1.04)
    )


def head_alone(look):
    """As a bust has it."""
    behind, _, front = head(look)
    return place(behind + front, 118, 130, 1.04)


def clothes(look):
    """Shoulders and chest: origin at the neck, bottom at y = 88."""
    body = "M0,-4L-26,2C-64,12 -100,34 -108,88L0,88Z"
    if look.garb == "plate":
        steel = mix(STEEL, look.colour, 0.22)
        return (
            fold(body, dark(look.colour, 0.35))
            + fold("M0,20L-44,22L-52,88L0,88Z", steel)
            + line("M-40,50L0,62L40,50", dark(steel, 0.4), 3)
            + place(EMBLEMS[look.kind](look.cloth), 0, 46, 0.46)
            + fold("M-52,10C-88,8 -116,34 -116,88L-58,88C-50,60 -46,34 -52,10Z", look.cloth)
            + line("M-60,24C-86,26 -102,50 -104,86", light(BRASS, 0.25), 5)
            + line("M60,24C86,26 102,50 104,86", BRASS, 5)
            + fold("M0,-16L-32,-18L-42,12L0,32Z", steel)
            + line("M-40,11L0,30L40,11", BRASS, 4)
        )
    if look.garb == "fur":
        return (
            fold(body, look.cloth)
            + fold("M0,30L-18,88L0,88Z", dark(look.second, 0.1), 0)
            + fold(
                "M0,34L-14,24L-22,44L-36,26L-48,48L-60,26L-76,42L-78,20L-94,26C-80,2 -50,-14 -24,-20L0,6Z",
                light(look.second, 0.35) if look.second != "#3c3346" else PAPER,
            )
            + fold("M0,18L-13,30L0,44Z", BRASS)
        )
    if look.garb == "robe":
        return (
            fold(body, look.cloth)
            + sheet("M-22,-10L22,-10L4,56Z", light(look.second, 0.1))
            + cut("M24,-12L46,4L2,88L-34,88Z", dark(look.cloth, 0.24))
            + line("M26,-10L-30,86", BRASS, 4)
            + cut("M-24,-12L-46,4L-4,88L34,88Z", light(look.cloth, 0.1))
            + line("M-26,-10L28,86", light(BRASS, 0.3), 4)
            + line("M-70,30C-84,46 -90,64 -92,86", dark(look.cloth, 0.3), 3)
            + line("M70,30C84,46 90,64 92,86", dark(look.cloth, 0.5), 3)
        )
    if look.garb == "coat":
        return (
            fold(body, mix(look.cloth, INK, 0.18))
            + sheet("M-24,0L24,0L12,88L-12,88Z", look.second)
            + sheet("M0,0L24,0L12,88L0,88Z", dark(look.second, 0.24))
            + fold("M-10,88L-26,20L-34,-34L-58,-12L-62,30L-40,88Z", look.cloth)
            + line("M-34,-32L-26,20L-11,86", light(BRASS, 0.3), 3.5)
            + line("M34,-32L26,20L11,86", BRASS, 3.5)
            + "".join((disc(-46, y, 4, BRASS) + disc(46, y, 4, dark(BRASS, 0.2)) for y in (36, 58, 80)))
        )
    if look.garb == "leaves":
        art = fold(body, dark(look.cloth, 0.3))
        for j, (y, count) in enumerate(((60, 7), (36, 6), (12, 5))):
            for i in range(count):
                x = (i - (count - 1) / 2) * 30
                colour = (look.cloth, light(look.cloth, 0.18), mix(look.cloth, look.second, 0.4))[(i + j) % 3]
                art += place(
                    fold("M0,-20C-20,-6 -17,16 0,28Z", colour if x <= 0 else dark(colour, 0.2), 0.2),
                    x * 0.96,
                    y + abs(x) * 0.2 - 4 if j else min(y + abs(x) * 0.1, 60),
                    1,
                )
        return art + fold("M0,-4L-28,-12L-32,2L0,14Z", BRASS)
    return (
        fold("M0,-6L-26,0C-66,8 -98,28 -104,88L0,88Z", look.light_skin)
        + line("M-44,20L-8,26M44,20L12,26", dark(look.dark_skin, 0.15), 3)
        + fold("M0,34C-18,32 -28,18 -30,-1L-62,7L-72,46L-68,88L0,88Z", vest(look))
        + cut("M-74,12L-44,2L62,88L4,88Z", look.cloth)
        + line("M-48,4L56,86", light(BRASS, 0.2), 4)
        + cut("M40,4C80,2 112,30 114,88L72,88C68,58 56,32 40,4Z", dark(look.second, 0.1))
        + line("M52,14C78,18 98,46 102,86", BRASS, 4)
        + line("M-101,62L-72,68", BRASS, 7)
    )


def figure(look, pose="stand"):
    """Faces right; the middle of its stand is at 0, 0, the top of most heads near y = -260."""
    if isinstance(pose, str):
        pose = poses(look)[pose]
    return picture(puppet(look, [pose.mood]), pose)


def puppet(look, moods=(*MOODS, "bare hurt", "bare triumphant")):
    """His parts, from those that hold to those that hang on them. Whose hat is off shows his hair: in a "bare" mood."""
    stand = fold("M0,-2L-54,-2L-62,8L0,12Z", mix(look.colour, WOOD, 0.35), 0.3)
    stand += fold("M0,-2L-54,-2L-57,2L0,5Z", light(look.colour, 0.3), 0)
    behind, neck, _, hat = head(look, True)
    parts = [
        Part("stand", "", (0, 0), stand, 3),
        Part("root", "", (0, 0)),
        Part("hips", "root", (0, -92)),
        Part("chest", "hips", (0, 0), place(chest(look) + shoulders(look), 0, 92), 12),
        Part("cloak", "chest", (0, -58), place(cloak(look), 0, 150), 2),
        Part("neck", "chest", (0, 0), place(neck, 4, -104, 0.513), 1),
        Part("head", "chest", (4, -70)),
        Part("hair", "head", (0, 0), place(behind, 0, -40, 0.64), 0),
        *legs(look),
    ]
    for mood in moods:
        feels = look.feeling(mood.split()[-1])
        if mood.startswith("bare") and look.head in HATS:
            feels.head = "none"
        parts.append(
            Part("face " + mood, "head", (0, 0), place(head(feels, True)[2], 0, -40, 0.64), 20, mood)
        )
    parts.append(Part("hat", "head", (0, -40), place(hat, 0, 0, 0.64), 21))
    for side, x, depth, shade, skin in (
        ("far", -26, 5, 0.22, mix(look.light_skin, look.dark_skin, 0.4)),
        ("near", 27, 25, 0.1, look.light_skin),
    ):
        tone = dark(sleeve(look), shade)
        upper, lower = f"M0,0L0,{UPPER}", f"M0,0L0,{LOWER - 4}"
        # On a bare arm one would not see where the hand begins.
        cuff = line(f"M-9,{LOWER - 11}L9,{LOWER - 11}", dark(look.cloth, shade), 6) if look.garb == "strap" else ""
        parts += [
            Part(side + " arm", "chest", (x, -47), line(upper, INK, 19, 0.2) + line(upper, tone, 17), depth),
            Part(
                side + " hand",
                side + " arm",
                (0, UPPER),
                line(lower, INK, 19, 0.2) + line(lower, tone, 17) + cuff + disc(0, LOWER, 9.5, skin),
                depth + 1,
            ),
        ]
    if look.prop:
        scale, turn = GRIP.get(look.prop, (0.84, 9))
        prop = place(PROPS[look.prop](look.trim, BRASS), 0, 0, scale, turn)
        parts.append(Part("prop", "near hand", (0, LOWER), prop, 27 if look.prop == "shield" else 24))
        glow = SPARK[look.kind]
        sparks = disc(0, -60, 46, glow, 0.2) + disc(0, -60, 32, glow, 0.25)
        sparks += place(facet_star(19, glow, 0.36, 4), 32, -88) + place(
            facet_star(12, glow, 0.36, 4), -32, -70
        )
        parts.append(Part("spark", "near hand", (0, LOWER), sparks, 23))
    return [part for part in parts if part.art or part.name in ("root", "hips", "head")]


def sleeve(look):
    """Colour of the arms."""
    bare = {"plate": mix(STEEL, look.colour, 0.2), "strap": look.light_skin}
    covered = {"fur": dark(look.cloth, 0.15), "leaves": dark(look.cloth, 0.25)}
    return (bare | covered).get(look.garb, look.cloth)


def vest(look):
    """Its colour, under a strap."""
    return look.second if look.second != "#f2dfb8" else dark(look.cloth, 0.4)


def cloak(look):
    if look.garb not in ("plate", "fur", "coat"):
        return ""
    tone = look.second if look.garb != "coat" else look.cloth
    return cut(
        "M-18,-152C-58,-124 -66,-66 -88,-18L-64,-26L-48,-8L-24,-30L4,-16L20,-150Z", dark(tone, 0.22)
    ) + sheet("M-18,-152C-46,-118 -50,-70 -64,-26L-48,-8C-40,-60 -30,-110 -18,-152Z", dark(tone, 0.42))


def chest(look):
    """Down to the belt."""
    if look.garb in ("robe", "leaves"):
        art = fold("M0,-152L-28,-148L-35,-94L0,-90Z", look.cloth, 0.3) + fold(
            "M0,-100L-33,-102L-35,-90L0,-86Z", BRASS, 0.2
        )
        if look.garb == "robe":
            return (
                art
                + sheet("M-14,-152L14,-152L2,-112Z", light(look.second, 0.15))
                + line("M-16,-152L14,-102", light(BRASS, 0.3), 3.4)
                + line("M16,-152L2,-120", BRASS, 3.4)
            )
        greens = (light(look.cloth, 0.16), mix(look.cloth, look.second, 0.4), look.cloth)
        rows = ((-112, (-24, -8, 8, 24)), (-132, (-28, -10, 8, 26)), (-146, (-18, 0, 18)))
        for row, (y, places) in enumerate(rows):
            for i, x in enumerate(places):
                green = greens[(i + row) % 3]
                art += place(
                    fold("M0,-14C-13,-4 -11,10 0,18Z", green if x < 2 else dark(green, 0.2), 0.2), x, y
                )
        return art
    art = (
        fold(
            "M0,-152L-30,-148L-35,-122L-27,-88L0,-82Z",
            sleeve(look) if look.garb in ("plate", "strap") else look.cloth,
            0.3,
        )
        + fold("M0,-100L-28,-101L-30,-89L0,-86Z", BRASS, 0.2)
        + place(fold("M0,-9L-7,0L0,9Z", light(look.colour, 0.35), 0), 0, -94)
    )
    if look.garb == "plate":
        art += place(EMBLEMS[look.kind](look.cloth), 0, -122, 0.34)
    if look.garb == "strap":
        art += fold("M0,-136L-14,-151L-29,-149L-35,-122L-28,-92L0,-88Z", vest(look))
        art += cut("M-32,-142L-18,-150L28,-104L22,-92Z", look.cloth)
        art += line("M-22,-148L27,-102", light(BRASS, 0.2), 3)
    if look.garb == "coat":
        art += (
            sheet("M-12,-152L12,-152L8,-102L-8,-102Z", look.second)
            + sheet("M0,-152L12,-152L8,-102L0,-102Z", dark(look.second, 0.25))
            + line("M-13,-152L-8,-102", light(BRASS, 0.3), 3)
            + line("M13,-152L8,-102", BRASS, 3)
        )
    return art


def legs(look):
    """Under long robes and dresses of leaves only shoes are seen; others have legs in boots and a short skirt."""
    boot = dark(WOOD, 0.45)
    if look.garb in ("robe", "leaves"):
        shoe = "M-17,-8L1,-8L15,-2L15,4L-17,4Z"
        skirt = (
            fold("M0,-102L-33,-102L-56,-10L-28,-2L0,-8Z", look.cloth, 0.3)
            + sheet("M-8,-92L8,-92L16,-6L0,-8L-14,-5Z", look.second)
            + sheet("M0,-92L8,-92L16,-6L0,-8Z", dark(look.second, 0.25))
            + line("M-40,-56L-48,-12M-22,-60L-27,-8", dark(look.cloth, 0.25), 2.6)
            + line("M40,-56L48,-12M24,-60L29,-8", dark(look.cloth, 0.45), 2.6)
        )
        return [
            Part("far shoe", "root", (-3, -2), cut(shoe, boot), 6),
            Part("near shoe", "root", (31, -2), cut(shoe, boot), 6),
            Part("skirt", "hips", (0, 0), place(skirt, 0, 92), 10),
        ]
    pants = dark(look.second, 0.45) if look.second != "#3c3346" else "#5a4b58"
    parts = []
    for i, (side, shade) in enumerate((("far", 0), ("near", 0.2))):
        cloth, leather, brass = dark(pants, shade), dark(boot, shade), dark(BRASS, shade)
        thigh = f"M0,0L0,{THIGH}"
        shin = (
            cut("M-13,-2L13,-2L13,12L-13,12Z", cloth)
            + cut("M-14,9L14,9L14,35L-14,35Z", leather)
            + line("M-14,10L14,10", brass, 4)
        )
        foot = sheet("M-14,-8L14,-8L14,-4L29,4L29,10L-15,10Z", leather)
        x, y = HIPS[i]
        parts += [
            Part(
                side + " thigh",
                "hips",
                (x, y + 92),
                line(thigh, INK, 27, 0.2) + line(thigh, cloth, 25),
                6 + 2 * i,
            ),
            Part(side + " shin", side + " thigh", (0, THIGH), shin, 7 + 2 * i),
            Part(side + " foot", side + " shin", (0, SHIN), foot, 7 + 2 * i),
        ]
    skirt = look.cloth if look.garb != "coat" else dark(look.cloth, 0.08)
    apron = fold("M0,-96L-28,-98L-37,-54L-20,-48L-12,-56L0,-46Z", skirt, 0.3)
    return [*parts, Part("apron", "hips", (0, 0), place(apron, 0, 92), 14)]


def shoulders(look):
    if look.garb == "plate":
        return (
            cut("M16,-154C38,-158 50,-142 48,-122L20,-126Z", look.cloth)
            + cut("M-16,-154C-38,-158 -50,-142 -48,-122L-20,-126Z", light(look.cloth, 0.1))
            + line("M-46,-126L-22,-129", light(BRASS, 0.2), 3.4)
            + line("M46,-126L22,-129", BRASS, 3.4)
        )
    if look.garb == "fur":
        return fold(
            "M0,-130L-10,-138L-18,-124L-28,-136L-38,-122L-46,-136C-40,-156 -20,-162 -8,-162L0,-150Z",
            light(look.second, 0.35) if look.second != "#3c3346" else PAPER,
        )
    return ""
