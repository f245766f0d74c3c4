"""A hero's head: face centre at 0, 0, chin near y = 62, top of the hair near y = -80."""

from paper import BRASS, INK, PAPER, STEEL, WOOD
from paper import cut, dark, disc, facet_star, fold, light, line, mirror, mix, place, sheet

# Half width, corner of the jaw (x, y), chin (y, half width).
JAW = {
    "oval": (42, 25, 45, 62, 9),
    "square": (42, 32, 43, 62, 19),
    "heart": (42, 19, 44, 61, 5),
    "long": (39, 25, 50, 69, 10),
}
RIDGE = 5  # where the nose folds the face: a little right of its middle


def head(look):
    """(behind, neck, front): clothes go between neck and front."""
    front = face(look) + marks(look) + eyes(look) + mouth(look) + beard(look) + hair_in_front(look)
    return behind(look), neck(look), front + mask(look) + headgear(look)


def is_covered(look):
    return look.head in ("hood", "helm", "turban", "hat", "cap")


def behind(look):
    art = ""
    if look.hair in ("long", "braid"):
        art += fold("M0,-82C-50,-84 -62,-46 -60,6C-60,50 -64,78 -70,104L0,104Z", dark(look.hair_tone, 0.18))
    if look.hair == "bob":
        art += fold("M0,-80C-46,-82 -60,-48 -58,2C-58,26 -56,42 -50,56L0,50Z", dark(look.hair_tone, 0.18))
    if look.hair == "bun" and not is_covered(look):
        art += place(fold("M0,-22C-30,-22 -30,20 0,20Z", look.hair_tone), 4, -92)
    if look.hair == "curls":
        art += "".join(
            (
                disc(x, y, r, dark(look.hair_tone, 0.15))
                for x, y, r in (
                    (-44, -30, 26),
                    (44, -30, 26),
                    (-50, 4, 22),
                    (50, 4, 22),
                    (-46, 32, 17),
                    (46, 32, 17),
                    (0, -58, 36),
                )
            )
        )
    if look.hair == "wild":
        art += fold(
            "M0,-92L-14,-78L-30,-92L-36,-70L-60,-70L-52,-46L-74,-32L-54,-16L-70,8L-50,14L-56,36L0,40Z",
            dark(look.hair_tone, 0.12),
        )
    if look.head == "rays":
        art = (
            "".join(
                (
                    place(
                        fold("M0,-116L-6,-74L0,-66Z" if i % 2 else "M0,-100L-4,-74L0,-66Z", BRASS, 0.2),
                        2,
                        -6,
                        1,
                        -84 + i * 21,
                    )
                    for i in range(9)
                )
            )
            + art
        )
    if look.head == "antlers":
        horn = "M-18,-58C-28,-80 -52,-84 -58,-116L-50,-112C-48,-98 -42,-92 -36,-88C-40,-102 -36,-112 -30,-120L-27,-112C-30,-100 -26,-84 -10,-62Z"
        art = cut(horn, light(WOOD, 0.25)) + cut(mirror(horn), WOOD) + art
    if look.head == "hood":
        art = fold("M0,-100C-40,-90 -62,-50 -62,6C-62,50 -54,70 -40,92L0,92Z", dark(look.colour, 0.62)) + art
    return art


def neck(look):
    return sheet("M-19,34L-22,92L26,92L24,34Z", look.dark_skin) + sheet(
        "M-19,56L-22,92L-6,92C-10,80 -14,66 -19,56Z", look.light_skin
    )


def face(look):
    width, jaw_x, jaw_y, chin_y, chin = JAW[look.face]
    art = ""
    if look.head not in ("hood", "helm") and look.hair not in ("long", "braid", "bob"):
        art += disc(-width - 1, 2, 8, look.light_skin) + disc(width, 2, 8, look.dark_skin)
    right = f"C28,-56 {width + 1},-44 {width},-20C{width},2 {jaw_x + 13},{jaw_y - 20} {jaw_x},{jaw_y}C{jaw_x - 8},{jaw_y + 11} {chin},{chin_y} 1,{chin_y}"
    left = f"C{-chin},{chin_y} {-jaw_x + 8},{jaw_y + 11} {-jaw_x},{jaw_y}C{-jaw_x - 13},{jaw_y - 20} {-width},2 {-width},-20C{-width - 1},-44 -28,-56 0,-56Z"
    art += cut("M0,-56" + right + left, look.light_skin, 0.3)
    art += sheet(
        f"M{RIDGE},-56"
        + right
        + f"L{RIDGE - 2},52L{RIDGE},44L{RIDGE + 5},39L{RIDGE + 2},35L{RIDGE + 5},31L{RIDGE - 2},25L{RIDGE - 3},21L{RIDGE + 9},16L{RIDGE + 3},-8L{RIDGE + 5},-18Z",
        look.dark_skin,
    )
    art += sheet(
        f"M{RIDGE - 9},18C{RIDGE - 6},14 {RIDGE - 4},18 {RIDGE - 3},21L{RIDGE - 2},23Z", look.dark_skin
    )
    art += sheet(f"M{RIDGE + 12},8L{RIDGE + 31},4L{RIDGE + 20},20Z", look.light_skin, 0.38)
    return art


def marks(look):
    width = JAW[look.face][0]
    paint = look.colour if look.kind != "defense" else "#b9552b"
    art = ""
    if look.mark == "stripe":
        art += sheet(f"M{-width + 1},4L-8,8L-8,15L{-width + 2},14Z", paint) + sheet(
            f"M{width - 1},4L18,8L18,15L{width - 2},14Z", dark(paint, 0.3)
        )
    if look.mark == "dots":
        art += "".join((disc(x, y, 2.4, paint) for x, y in ((-30, 10), (-22, 13), (-14, 15)))) + "".join(
            (disc(x, y, 2.4, light(paint, 0.2)) for x, y in ((22, 15), (30, 12)))
        )
    if look.mark == "scar":
        art += line("M-28,-22L-18,16", light(look.light_skin, 0.6), 3) + line(
            "M-28,-4L-19,-7", light(look.light_skin, 0.6), 2
        )
    if look.mark == "tears":
        art += sheet("M-18,6L-14,6L-16,34Z", paint) + sheet("M25,6L29,6L27,30Z", light(paint, 0.15))

    return art


def eye(look, x, scale_x, white):
    if look.eyes == "closed":
        art = line("M-10,-2C-5,4 5,4 10,-2", INK, 3) + line("M-9,2L-12,5", INK, 2)
    else:
        art = (
            sheet("M-10,1C-6,-6 5,-7 11,-1C5,5 -5,6 -10,1Z", white)
            + disc(1.5, -1, 4.4, INK)
            + disc(0, -2.6, 1.4, PAPER)
        )
        art += line("M-11,1C-6,-7 5,-8 12,-2", INK, 3)
        if look.eyes == "narrow":
            art += sheet(
                "M-12,-8L13,-8L12,-1.5L-11,-1Z",
                look.dark_skin if white != PAPER else mix(look.light_skin, look.dark_skin, 0.45),
            ) + line("M-11,0L12,-2", INK, 3)
    brow = (
        "M-13,-12C-6,-19 6,-18 14,-12L13,-8C5,-13 -5,-13 -13,-9Z"
        if look.eyes != "stern"
        else "M-14,-18C-4,-18 6,-14 13,-8L12,-3C4,-9 -6,-13 -14,-13Z"
    )
    return place(
        art + sheet(brow, dark(look.hair_tone, 0.35) if look.hair != "bald" else INK), x, -4, 1, 0, scale_x
    )


def eyes(look):
    return eye(look, RIDGE - 21, 1, PAPER) + eye(look, RIDGE + 19, -0.88, mix(PAPER, look.dark_skin, 0.35))


def mouth(look):
    if look.mouth == "full":
        return place(
            sheet(
                "M-12,35C-6,30 -2,31 0,33C3,31 7,30 12,35C6,43 -6,43 -12,35Z",
                mix(look.dark_skin, "#a32a35", 0.55),
            )
            + line("M-12,35L12,35", dark(look.dark_skin, 0.5), 1.6),
            RIDGE - 2,
            0,
        )
    if look.mouth == "smile":
        return line(
            f"M{RIDGE - 14},33C{RIDGE - 6},39 {RIDGE + 4},39 {RIDGE + 12},32", dark(look.dark_skin, 0.45), 3
        )
    return line(f"M{RIDGE - 12},36L{RIDGE + 10},35", dark(look.dark_skin, 0.45), 3)


def beard(look):
    if look.mask not in ("none", "half"):
        return ""
    tone = dark(look.hair_tone, 0.08)
    chin_y = JAW[look.face][3]
    if look.beard == "short":
        return fold(
            f"M0,28C-14,26 -20,34 -16,42L0,42L0,{chin_y + 6}C-20,{chin_y + 6} -40,36 -42,2L-36,4C-32,20 -24,24 0,28Z",
            tone,
            0.2,
        ) + line("M-8,37L10,37", dark(look.dark_skin, 0.5), 3)
    if look.beard == "long":
        return (
            fold("M0,26C-16,24 -24,30 -36,4L-43,-2C-44,40 -36,84 0,118Z", tone)
            + line("M-10,38L12,38", INK, 3)
            + line("M-16,62L-8,98M16,62L8,98", dark(tone, 0.35), 2.4)
        )
    if look.beard == "moustache":
        return place(fold("M0,25C-12,24 -20,32 -32,40C-20,44 -6,42 0,32Z", tone, 0.2), RIDGE - 2, 0)
    return ""


def hair_in_front(look):
    art = ""
    if not (is_covered(look) and look.hair in ("crest", "wild", "sweep", "curls", "crop", "bun")):
        if look.hair in ("crop", "bun"):
            art += fold("M0,-78C-34,-80 -52,-56 -49,-10L-41,-8C-41,-28 -28,-38 0,-44Z", look.hair_tone)
        if look.hair == "bob":
            art += fold("M0,-80C-44,-82 -58,-52 -56,0L-52,44L-38,38L-41,-18L0,-24Z", look.hair_tone)
        if look.hair in ("long", "braid"):
            art += fold(
                "M0,-80C-44,-82 -60,-50 -56,12C-56,44 -60,62 -64,84L-44,72C-46,34 -44,4 -38,-12C-22,-24 -6,-40 0,-54Z",
                look.hair_tone,
            )
        if look.hair == "sweep":
            art += cut(
                "M-48,-8C-58,-58 -26,-96 20,-88C56,-84 60,-46 47,-8L40,-24C34,-38 18,-34 -4,-44C-18,-38 -36,-34 -41,-10Z",
                look.hair_tone,
            ) + sheet(
                "M20,-88C56,-84 60,-46 47,-8L40,-24C34,-38 18,-34 -4,-44C20,-48 30,-66 20,-88Z",
                dark(look.hair_tone, 0.25),
            )
        if look.hair == "curls":
            art += "".join(
                (
                    disc(x, y, r, look.hair_tone if x < 8 else dark(look.hair_tone, 0.22))
                    for x, y, r in (
                        (-38, -38, 15),
                        (40, -38, 15),
                        (24, -54, 16),
                        (-20, -54, 16),
                        (2, -60, 16),
                        (-48, -16, 11),
                        (48, -16, 11),
                    )
                )
            )
        if look.hair == "crest":
            art += fold("M0,-118L-10,-104L-14,-70L-11,-44L0,-38Z", look.hair_tone) + sheet(
                "M-40,-24C-40,-44 -28,-54 -14,-55L-12,-42C-26,-40 -34,-32 -36,-16Z", look.hair_tone, 0.35
            )
        if look.hair == "wild":
            art += fold(
                "M0,-86L-18,-84L-34,-76L-50,-50L-52,-6L-42,-20L-34,-38L-22,-22L-14,-42L0,-26Z", look.hair_tone
            )
    if look.hair == "braid":
        art += "".join(
            (
                place(
                    fold("M0,-12C-15,-6 -13,10 0,15Z", light(look.hair_tone, 0.1), 0.2),
                    -56 + i * 2,
                    66 + i * 17,
                    1 - i * 0.07,
                )
                for i in range(4)
            )
        ) + disc(-49, 132, 6, BRASS)
    return art


def owl_eye(mood, x, white):
    if mood == "glad" or (mood == "wink" and x > 0):
        lid = "#a07c5b" if x < 0 else "#7f6048"
        return disc(x, -6, 25, lid) + line(f"M{x - 15},0C{x - 8},-17 {x + 8},-17 {x + 15},0", INK, 6)
    iris, pupil = (18, 5) if mood == "wow" else (14, 8)
    return disc(x, -6, 25, white) + disc(x, -6, iris, "#f0a636") + disc(x, -6, pupil, INK) + disc(x - 3, -9, 2.4, PAPER)


def mask(look):
    if look.mask == "fox":
        return (
            fold("M0,-34L-18,-60L-56,-104L-56,-30L-50,-4L-24,26L-8,56L0,60Z", "#d2662f")
            + fold("M0,-4L-24,26L-8,56L0,60Z", PAPER, 0)
            + fold("M0,46L-9,50L-4,60L0,61Z", INK, 0)
            + sheet("M-48,-84L-27,-56L-46,-48Z", INK)
            + sheet("M48,-84L27,-56L46,-48Z", INK)
            + sheet("M-38,-14L-12,-4L-18,4L-32,0Z", INK)
            + sheet("M38,-14L12,-4L18,4L32,0Z", INK)
            + disc(-22, -4, 2.6, "#ffd36b")
            + disc(22, -4, 2.6, "#ffd36b")
            + fold("M0,-34L-8,-20L0,-4Z", "#f0a24e", 0)
        )
    if look.mask == "owl":
        return (
            fold("M0,-44L-20,-54L-58,-92L-54,-30C-62,14 -34,54 0,64Z", "#8d6b4d")
            + "".join(owl_eye(look.mood, x, PAPER if x < 0 else "#d4c3a4") for x in (-22, 22))
            + fold("M0,-4L-9,10L0,34Z", "#f2b449")
            + (fold("M0,16L-8,20L-6,34L0,40Z", "#7a2e24", 0) if look.mood in ("wow", "glad") else "")
            + (fold("M0,-4L-12,-12L-50,-22L-50,-40L-8,-30L0,-22Z", "#7a5a40", 0) if look.mood == "stern" else "")
            + line("M-22,40L-14,48M-8,46L0,54M22,40L14,48M8,46L0,54", PAPER, 3, 0.6)
        )
    if look.mask == "ram":
        return (
            fold("M0,-66L-32,-54L-30,-6L-18,40L-12,58L0,62Z", "#eadfc6")
            + cut(
                "M-20,-60C-70,-82 -94,-26 -68,10C-54,26 -34,12 -42,-4C-48,-12 -58,-4 -52,4C-68,-8 -70,-42 -24,-38Z",
                BRASS,
            )
            + cut(
                mirror(
                    "M-20,-60C-70,-82 -94,-26 -68,10C-54,26 -34,12 -42,-4C-48,-12 -58,-4 -52,4C-68,-8 -70,-42 -24,-38Z"
                ),
                dark(BRASS, 0.25),
            )
            + sheet("M-27,-16L-10,-10L-16,-3L-25,-6Z", INK)
            + sheet("M27,-16L10,-10L16,-3L25,-6Z", INK)
            + sheet("M-8,42L-2,48L-2,52L-9,48Z", INK)
            + sheet("M8,42L2,48L2,52L9,48Z", INK)
            + place(facet_star(11, light(look.colour, 0.2), 0.4, 4), 0, -38)
        )
    if look.mask == "half":
        return (
            fold("M0,-24L-26,-30L-56,-46L-46,6C-34,18 -14,14 -7,4L0,18Z", mix(look.colour, PAPER, 0.2))
            + sheet("M-37,-11L-12,-4L-17,4L-31,2Z", INK)
            + sheet("M37,-11L12,-4L17,4L31,2Z", INK)
            + disc(-23, -3, 2.6, PAPER)
            + disc(23, -3, 2.6, PAPER)
            + line("M-52,-40L-26,-25L0,-19", light(BRASS, 0.3), 3)
        )
    return ""


def headgear(look):
    if look.head == "hood":
        return (
            fold(
                "M0,-108C-38,-94 -72,-56 -70,8C-70,46 -56,74 -36,94L-26,76C-40,56 -47,30 -46,0C-46,-36 -28,-54 0,-60Z",
                mix(look.colour, INK, 0.12),
            )
            + line("M0,-60C-28,-54 -46,-36 -46,0C-47,30 -40,56 -26,76", BRASS, 4)
            + line("M0,-60C28,-54 46,-36 46,0C47,30 40,56 26,76", dark(BRASS, 0.25), 4)
        )
    if look.head == "helm":
        plume = cut(
            "M0,-80C-6,-112 14,-128 52,-120C40,-112 48,-104 30,-100C36,-92 22,-84 8,-78Z",
            look.second if look.second != "#3c3346" else "#b9552b",
        )
        return plume + (
            fold(
                "M0,-86C-40,-86 -56,-56 -54,-16L-55,30L-37,46L-34,-6C-24,-16 -12,-20 -6,-20L-5,10L0,15Z",
                mix(STEEL, look.colour, 0.16),
            )
            + fold("M0,-90L-6,-86L-6,-20L0,-18Z", BRASS, 0)
            + line("M-52,-22C-36,-34 -18,-37 -6,-37M52,-22C36,-34 18,-37 6,-37", BRASS, 5)
            + "".join((disc(x, 26, 2.6, BRASS) for x in (-46, 46)))
        )
    if look.head == "crown":
        return fold(
            "M0,-104L-10,-76L-24,-98L-31,-70L-50,-88L-46,-46C-28,-54 -12,-56 0,-56Z", "#e8b34e"
        ) + place(fold("M0,-9L-6,0L0,9Z", light(look.colour, 0.15), 0), 0, -66)
    if look.head == "hat":
        return (
            fold("M0,-122L-14,-118C-28,-100 -36,-80 -40,-52L0,-48Z", mix(look.colour, INK, 0.25))
            + fold("M0,-70L-37,-64L-41,-50L0,-50Z", BRASS, 0)
            + fold("M0,-56C-44,-56 -84,-46 -96,-28C-66,-30 -30,-38 0,-38Z", mix(look.colour, INK, 0.15))
            + cut("M26,-58C40,-86 62,-98 84,-96C78,-76 58,-60 30,-54Z", look.second)
        )
    if look.head == "turban":
        return (
            fold("M0,-100C-40,-100 -62,-70 -52,-24L0,-32Z", look.second)
            + fold(
                "M0,-92C-20,-86 -44,-66 -53,-36L-52,-24C-40,-50 -18,-68 0,-70Z", light(look.second, 0.2), 0
            )
            + fold("M0,-66C-18,-62 -40,-44 -50,-22L0,-32Z", dark(look.second, 0.1), 0)
            + place(
                fold("M0,-14L-10,0L0,14Z", BRASS) + fold("M0,-7L-5,0L0,7Z", light(look.colour, 0.3), 0),
                0,
                -54,
            )
        )
    if look.head == "circlet":
        return fold("M0,-40L-20,-37L-48,-24L-48,-31L-20,-46L0,-52Z", "#e8b34e", 0.2) + place(
            fold("M0,-12L-7,0L0,12Z", light(look.colour, 0.25), 0.2), 0, -44
        )
    if look.head == "cap":
        return (
            cut(
                "M-50,-26C-58,-66 -30,-92 10,-90C48,-88 62,-58 52,-30L66,-20C30,-40 -20,-40 -50,-26Z",
                mix(look.colour, INK, 0.15),
            )
            + sheet(
                "M10,-90C48,-88 62,-58 52,-30L66,-20C48,-30 28,-36 10,-37C28,-50 28,-76 10,-90Z",
                mix(look.colour, INK, 0.4),
            )
            + line("M-50,-28C-20,-42 24,-42 62,-23", BRASS, 4)
            + cut("M-40,-44C-70,-72 -74,-104 -56,-124C-38,-104 -30,-74 -34,-46Z", look.second)
            + line("M-38,-46C-54,-74 -58,-98 -56,-118", dark(look.second, 0.35), 2.4)
        )
    return ""
