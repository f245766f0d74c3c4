"""A hero's head: face centre at 0, 0, chin near y = 62, top of the hair near y = -80."""

import moods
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


# Where the eyes are: x, y, and their scale, below 0 for the side that is mirrored.
EYES = ((RIDGE - 22, -4, 1), (RIDGE + 20, -4, -0.88))
DROP = {"shout": 7, "laugh": 5, "wail": 3}  # how far an open mouth takes the chin down


def head(look, loose=False):
    """(behind, neck, front): clothes go between neck and front. `loose` is for who turns it himself: upright, and what
    he has on it is a fourth part."""
    does = moods.face_of(look)
    if look.mask in ("fox", "owl", "ram"):
        front = hair_in_front(look) + mask(look)
    else:
        front = face(look, does) + features(look, does)
    if loose:
        return behind(look), neck(look), front, headgear(look)
    front += headgear(look)
    return tilted(behind(look), does), neck(look), tilted(front, does)


def tilted(art, does):
    """The head leans about the neck."""
    if not does.turn and not does.nod:
        return art
    return place(place(art, 0, -70), 0, 70 + does.nod, 1, does.turn)


def features(look, does):
    """All that lies on the face, and the hair that falls into it."""
    whites = (PAPER, mix(PAPER, look.dark_skin, 0.25))
    skins = (look.light_skin, look.dark_skin)
    lips = mix(look.dark_skin, "#a32a35", 0.6) if look.mouth == "full" else ""
    speaks = place(moods.mouth(does.mouth or look.mouth, look.dark_skin, lips), RIDGE - 3, 0)
    hair = (
        dark(look.hair_tone, 0.35)
        if look.hair != "bald" or look.beard != "none"
        else dark(look.dark_skin, 0.55)
    )
    sees = moods.eyes(look, does, EYES, whites, skins)
    if look.mask == "half":
        return (
            beard(look, does)
            + speaks
            + hair_in_front(look)
            + half_mask(look)
            + sees
            + moods.brows(does, EYES, dark(look.colour, 0.45), 0.8)
        )
    bristles = beard(look, does)
    mouth_and_beard = speaks + bristles if look.beard == "moustache" else bristles + speaks
    return (
        sees
        + marks(look)
        + mouth_and_beard
        + moods.extras(does)
        + hair_in_front(look)
        + moods.brows(does, EYES, hair)
    )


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


def face(look, does):
    width, jaw_x, jaw_y, chin_y, chin = JAW[look.face]
    chin_y += DROP.get(does.mouth, 0)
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


def beard(look, does):
    tone = dark(look.hair_tone, 0.08)
    drop = DROP.get(does.mouth, 0)
    chin_y = JAW[look.face][3] + drop
    if look.beard == "short":
        return fold(
            f"M0,26C-14,24 -22,32 -18,42L0,42L0,{chin_y + 7}C-20,{chin_y + 7} -41,38 -43,2L-36,4C-32,20 -24,22 0,26Z",
            tone,
            0.2,
        )
    if look.beard == "long":
        return fold(f"M0,24C-16,22 -24,28 -36,4L-43,-2C-44,40 -36,84 0,{118 + drop}Z", tone) + line(
            "M-16,66L-8,98M16,66L8,98", dark(tone, 0.35), 2.4
        )
    if look.beard == "moustache":
        tip = {"triumphant": 18, "striking": 30, "hurt": 50}.get(look.mood, 38)
        whiskers = f"M0,22C-12,20 -20,30 -34,{tip}C-24,{tip + 8} -6,42 0,31Z"
        return place(fold(whiskers, tone, 0.2), RIDGE - 2, 0)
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
        for i in reversed(range(4)):
            plait = fold("M0,-12C-15,-6 -13,10 0,15Z", look.hair_tone, 0.2)
            art += place(plait, -40 + i * 2, 66 + i * 17, 1 - i * 0.07)
        art += disc(-33, 132, 6, BRASS)
        # It comes out of the hair: a round end in mid-air would be taken for something else.
        art += cut("M-38,-14C-50,12 -56,40 -53,62L-41,76L-28,62C-30,40 -36,14 -38,-14Z", look.hair_tone)
    return art


def owl_eye(mood, x, white):
    lid = "#a07c5b" if x < 0 else "#7f6048"
    if mood in ("glad", "triumphant") or (mood == "wink" and x > 0):
        return disc(x, -6, 25, lid) + line(f"M{x - 15},0C{x - 8},-17 {x + 8},-17 {x + 15},0", INK, 6)
    if mood == "hurt" and x < 0:
        return disc(x, -6, 25, lid) + line(f"M{x - 14},-16L{x + 12},-5L{x - 12},6", INK, 6)
    if mood == "blink":
        return disc(x, -6, 25, lid) + line(f"M{x - 16},-4Q{x},8 {x + 16},-4", INK, 5)
    iris, pupil = (18, 5) if mood in ("wow", "hurt") else (14, 8)
    return (
        disc(x, -6, 25, white)
        + disc(x, -6, iris, "#f0a636")
        + disc(x, -6, pupil, INK)
        + disc(x - 3, -9, 2.4, PAPER)
    )


def owl(look):
    mood = look.mood
    brows = {
        "stern": "M0,-4L-12,-12L-50,-22L-50,-40L-8,-30L0,-22Z",
        "striking": "M0,2L-12,-8L-52,-26L-54,-48L-8,-32L0,-20Z",
        "hurt": "M0,-26L-14,-30L-50,-8L-52,-24L-12,-44L0,-40Z",
    }
    opens = {"wow": 34, "glad": 34, "triumphant": 40, "striking": 46, "hurt": 38}.get(mood, 0)
    tufts = {"hurt": (-64, -62), "striking": (-66, -78), "triumphant": (-52, -104)}.get(mood, (-58, -92))
    return (
        fold(f"M0,-44L-20,-54L{tufts[0]},{tufts[1]}L-54,-30C-62,14 -34,54 0,64Z", "#8d6b4d")
        + "".join(owl_eye(mood, x, PAPER if x < 0 else "#d4c3a4") for x in (-22, 22))
        + (fold(f"M0,16L-9,20L-7,{opens}L0,{opens + 7}Z", "#7a2e24", 0) if opens else "")
        + fold("M0,-4L-10,10L0,34Z" if not opens else "M0,-6L-11,12L0,28Z", "#f2b449")
        + (fold(brows[mood], "#6b4c36", 0) if mood in brows else "")
        + line("M-24,42L-16,50M-10,50L-3,58M24,42L16,50M10,50L3,58", PAPER, 3, 0.6)
    )


def fox(look):
    mood = look.mood
    ear = place(
        cut("M-24,34L-18,-54L24,30Z", "#d2662f") + sheet("M-13,14L-13,-34L10,12Z", INK),
        -36,
        -54,
        1,
        {"striking": -26, "hurt": -62, "triumphant": 6}.get(mood, 0),
    )
    other = place(ear, scale_x=-1)
    eyes = {
        "calm": "M-38,-14L-12,-4L-18,4L-32,0Z",
        "striking": "M-42,-20L-10,-2L-16,6L-34,-1Z",
    }
    art = ear + other
    if mood in ("striking", "triumphant", "hurt"):
        low = {"striking": 88, "triumphant": 80, "hurt": 76}[mood]
        art += fold(f"M0,30L-22,34L-11,{low - 4}L0,{low}Z", PAPER)
        art += fold(f"M0,40L-15,42L-7,{low - 10}L0,{low - 8}Z", "#6b2030", 0)
        art += fold(f"M0,{low - 22}L-6,{low - 20}L-4,{low - 11}L0,{low - 10}Z", "#d9705c", 0)
        art += sheet("M-14,50L-7,54L-10,66Z", PAPER) + sheet("M14,50L7,54L10,66Z", PAPER)
    art += (
        fold("M0,-42L-24,-56L-52,-40L-56,-6L-24,26L-8,56L0,60Z", "#d2662f")
        + fold("M0,-4L-24,26L-8,56L0,60Z", PAPER, 0)
        + fold("M0,44L-10,49L-4,60L0,61Z", INK, 0)
        + fold("M0,-42L-9,-22L0,-4Z", "#f0a24e", 0)
    )
    if mood == "triumphant":
        return (
            art
            + line("M-39,-2Q-26,-20 -13,0M39,-2Q26,-20 13,0", INK, 5)
            + line("M-26,30L-17,40M26,30L17,40", INK, 3)
        )
    if mood == "hurt":
        return (
            art
            + line("M-38,-16L-14,-5L-37,4", INK, 5)
            + line("M38,-16L14,-5L37,4", INK, 5)
            + sheet("M-36,10C-28,21 -30,29 -36,29C-43,29 -43,21 -36,10Z", moods.TEAR)
        )
    if mood == "blink":
        return art + line("M-38,-12L-24,0L-12,-1M38,-12L24,0L12,-1", INK, 4.6)
    shape = eyes.get(mood, eyes["calm"])
    size = 3.6 if mood == "striking" else 2.8
    art += (
        sheet(shape, INK)
        + sheet(mirror(shape), INK)
        + disc(-23, -4, size, "#ffd36b")
        + disc(23, -4, size, "#ffd36b")
    )
    if mood == "striking":
        art += fold("M0,-6L-12,-8L-46,-26L-46,-34L-10,-22L0,-16Z", "#8f3d1c", 0)
        art += line("M-20,14L-9,20M20,14L9,20M-16,22L-8,26M16,22L8,26", dark(PAPER, 0.35), 2.6)
    return art


def ram(look):
    mood = look.mood
    horn = "M-20,-60C-70,-82 -94,-26 -68,10C-54,26 -34,12 -42,-4C-48,-12 -58,-4 -52,4C-68,-8 -70,-42 -24,-38Z"
    art = ""
    if mood not in ("calm", "blink"):
        low = {"striking": 86, "triumphant": 82, "hurt": 76}.get(mood, 70)
        art += fold(f"M0,40L-17,42L-13,{low - 6}L0,{low}Z", dark("#eadfc6", 0.12))
        art += fold(f"M0,44L-12,46L-9,{low - 10}L0,{low - 7}Z", "#6b2030", 0)
        art += fold(f"M0,{low - 14}L-8,{low - 15}L-7,{low - 9}L0,{low - 7}Z", PAPER, 0)
    art += (
        fold("M0,-66L-32,-54L-30,-6L-18,40L-12,58L0,62Z", "#eadfc6")
        + cut(horn, BRASS)
        + cut(mirror(horn), dark(BRASS, 0.25))
        + line("M-66,-40L-54,-34M-76,-18L-60,-16M-74,2L-60,-4", dark(BRASS, 0.35), 3)
        + line("M66,-40L54,-34M76,-18L60,-16M74,2L60,-4", dark(BRASS, 0.5), 3)
        + sheet("M-8,42L-2,48L-2,52L-9,48Z", INK)
        + sheet("M8,42L2,48L2,52L9,48Z", INK)
        + place(facet_star(11, light(look.colour, 0.2), 0.4, 4), 0, -38)
    )
    if mood == "triumphant":
        return (
            art
            + line("M-27,-4Q-18,-19 -9,-3M27,-4Q18,-19 9,-3", INK, 4.6)
            + line("M-12,52L-17,46M12,52L17,46", INK, 3)
        )
    if mood == "hurt":
        return (
            art
            + line("M-26,-16L-10,-8L-25,0M26,-16L10,-8L25,0", INK, 4.6)
            + sheet("M-22,6C-16,16 -17,23 -22,23C-28,23 -28,16 -22,6Z", moods.TEAR)
        )
    if mood == "striking":
        puffs = ((-24, 55, 6), (-37, 59, 9), (-54, 60, 12), (-58, 48, 8))
        steam = "".join(disc(x, y, r, PAPER, 0.92) for x, y, r in puffs)
        return (
            art
            + sheet("M-29,-22L-8,-8L-13,0L-25,-6Z", INK)
            + sheet("M29,-22L8,-8L13,0L25,-6Z", INK)
            + disc(-18, -8, 3, "#ff9a3d")
            + disc(18, -8, 3, "#ff9a3d")
            + fold("M0,-10L-8,-12L-30,-28L-30,-36L-8,-24L0,-20Z", dark("#eadfc6", 0.5), 0)
            + steam
            + place(steam, scale_x=-1)
        )
    if mood == "blink":
        return art + line("M-27,-14L-18,-5L-9,-7M27,-14L18,-5L9,-7", INK, 4.2)
    return art + sheet("M-27,-16L-10,-10L-16,-3L-25,-6Z", INK) + sheet("M27,-16L10,-10L16,-3L25,-6Z", INK)


def half_mask(look):
    """Covers the upper half; the eyes are seen through its holes."""
    art = fold("M0,-24L-26,-30L-56,-46L-46,6C-34,18 -14,14 -7,4L0,18Z", mix(look.cloth, PAPER, 0.2))
    hole = "M-15,-1C-9,-14 8,-13 15,3C8,10 -8,9 -15,-1Z"
    for (x, y, scale), skin in zip(EYES, (look.light_skin, look.dark_skin)):
        art += place(line(hole, INK, 3) + sheet(hole, skin), x, y, abs(scale), 0, scale)
    return art + line("M-52,-40L-26,-25L0,-19", light(BRASS, 0.3), 3)


def mask(look):
    return {"fox": fox, "owl": owl, "ram": ram}[look.mask](look)


def headgear(look):
    if look.head == "hood":
        return (
            fold(
                "M0,-108C-38,-94 -72,-56 -70,8C-70,46 -56,74 -36,94L-26,76C-40,56 -47,30 -46,0C-46,-36 -28,-54 0,-60Z",
                mix(look.cloth, INK, 0.05),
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
                "M0,-88C-42,-88 -57,-58 -55,-18L-56,30L-39,46L-37,-14C-27,-27 -14,-31 -6,-31L-5,4L0,9Z",
                mix(STEEL, look.colour, 0.16),
            )
            + fold("M0,-92L-6,-88L-6,-30L0,-28Z", BRASS, 0)
            + line("M-53,-26C-38,-40 -20,-45 -6,-46M53,-26C38,-40 20,-45 6,-46", BRASS, 5)
            + "".join((disc(x, 26, 2.6, BRASS) for x in (-46, 46)))
        )
    if look.head == "crown":
        return fold(
            "M0,-104L-10,-76L-24,-98L-31,-70L-50,-88L-46,-46C-28,-54 -12,-56 0,-56Z", "#e8b34e"
        ) + place(fold("M0,-9L-6,0L0,9Z", light(look.colour, 0.15), 0), 0, -66)
    if look.head == "hat":
        return (
            fold("M0,-122L-14,-118C-28,-100 -36,-80 -40,-52L0,-48Z", mix(look.cloth, INK, 0.18))
            + fold("M0,-70L-37,-64L-41,-50L0,-50Z", BRASS, 0)
            + fold("M0,-56C-44,-56 -84,-46 -96,-28C-66,-30 -30,-38 0,-38Z", mix(look.cloth, INK, 0.08))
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
                mix(look.cloth, INK, 0.08),
            )
            + sheet(
                "M10,-90C48,-88 62,-58 52,-30L66,-20C48,-30 28,-36 10,-37C28,-50 28,-76 10,-90Z",
                mix(look.cloth, INK, 0.35),
            )
            + line("M-50,-28C-20,-42 24,-42 62,-23", BRASS, 4)
            + cut("M-40,-44C-70,-72 -74,-104 -56,-124C-38,-104 -30,-74 -34,-46Z", look.second)
            + line("M-38,-46C-54,-74 -58,-98 -56,-118", dark(look.second, 0.35), 2.4)
        )
    if look.head == "wreath":
        art = ""
        for i in range(13):  # ivy round the brow, then its flowers
            x = -54 + 9 * i
            leaf = fold("M0,-15C-13,-6 -10,8 0,13Z", light(look.cloth, 0.12 * (i % 3)), 0.25)
            art += place(
                leaf,
                x,
                -40 - 0.011 * (54 - abs(x)) ** 2 + (6 if i % 2 else -5),
                1.15,
                x * 0.9 + (24 if i % 2 else -20),
            )
        for x, y, size in ((-34, -46, 1), (-8, -66, 1.2), (24, -60, 0.9)):
            petals = "".join(
                place(sheet("M0,0C-7,-5 -6,-14 0,-15C6,-14 7,-5 0,0Z", "#fff3da"), turn=72 * k)
                for k in range(5)
            )
            art += place(disc(2, 3, 12, INK, 0.25) + petals + disc(0, 0, 4.5, "#f2b449"), x, y, size)
        return art
    return ""
