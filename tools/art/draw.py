#!/usr/bin/env python3
"""Draws the pictures that the lists in assets/pictures/ name.

    draw.py LIST.json ... --out FOLDER

A list says where its pictures go and describes one to a line:

    {"folder": "HotRes/UI/UI_Common/Icons",
     "pictures": {
       "icon.coin": {"icon": "coin"},
       "Skill_1001": {"skill": "flame", "kind": "physic", "layout": "ring"}
    }}

The first word of a description picks the drawing in DRAWINGS below; the rest are its options. `size` (one number or
[width, height]) draws it at another size, `scales` ("0.5 1 2") says at which scales it is stored.
"""

import argparse
import json
import math
import pathlib
import re
import sys

import acts
import busts
import deeds
import effects
import endings
import guide
import heads
import parts
import pictures
import scenery
import settings
from faces import face, sun
from heroes import bust, empty_handed, figure, head_alone, head_and_shoulders, over_shoulder, portrait, puppet
from icons import ICONS
from looks import Look
from moods import MOODS
from paper import BRASS, CLASS, DEEP, EMBER, INK, LAMP, LEAF, MID, MIST, NIGHT, PAPER, SLATE, SPARK
from paper import block, colour, dark, disc, drawing, facet_star, fold, light, mix, number, place, polygon, sheet
from paper import star
from places import home
from poses import PICTURES, poses
from props import EMBLEMS
from puppet import cut_out, places
from settings import sheets
from skies import sunrise
from stationery import STATIONERY, WRAPPINGS, stripes, stub
from treasure import hoard, paper_lantern, wing


class Picture:
    """What a drawing returns: SVG text in a box, and what travels with the picture. `paper` is "grain", "lamp" for
    people and things, or "stage" for what stands behind everything: it gives flat colours fibres and light."""

    def __init__(self, art, width, height=None, slice="", inset="", scales="", paper=""):
        self.art, self.width, self.height = art, width, height or width
        self.extra = {"slice": slice, "inset": inset, "scales": scales, "paper": paper}

    def files(self, name, size=None, scales=""):
        extra = self.extra | ({"scales": scales} if scales else {})
        width, height, art = self.width, self.height, self.art
        if size:
            new_width, new_height = size if isinstance(size, list) else (size, size * height / width)
            across, down = new_width / width, new_height / height
            art = place(art, 0, 0, down, 0, across)
            width, height = new_width, new_height
            for edges in ("slice", "inset"):
                numbers = [
                    float(word) * (down if i % 2 else across) for i, word in enumerate(extra[edges].split())
                ]
                extra[edges] = " ".join(number(value) for value in numbers)
        yield f"{name}.svg", drawing(art, width, height, **extra)


def standing(art, width, height, beside, above=0, **extra):
    """Somebody in a picture of this size, beyond which reaches what he holds and wears."""
    inset = f"{beside} {above} {beside} 0"
    return Picture(place(art, beside, above), width + 2 * beside, height + above, inset=inset, paper="lamp", **extra)


class Tray:
    """A control's sheet: the game draws it itself, so it only needs its numbers (see TrayStyle)."""

    def __init__(self, **style):
        self.style = style

    def files(self, name, size=None, scales=""):
        width, height = size if isinstance(size, list) else (size or 96, size or 72)
        words = {"width": width, "height": height} | self.style
        yield f"{name}.tray", "<tray" + "".join(f' {key}="{value}"' for key, value in words.items()) + "/>\n"


class Text:
    """A small data file beside the pictures."""

    def __init__(self, kind, text):
        self.kind, self.text = kind, text

    def files(self, name, size=None, scales=""):
        yield f"{name}.{self.kind}", self.text


class Several:
    """Some files from one description; "{}" in their names stands for the name in the list. For a hero's number {1} is
    the hero and {2} the costume: 10031 is the first one of 1003."""

    def __init__(self, members):
        self.members = members

    def files(self, name, size=None, scales=""):
        folder, _, stem = name.rpartition("/")
        for pattern, member in self.members.items():
            yield from member.files(f"{folder}/{pattern.format(stem, stem[:4], stem[4:] or 0)}", size, scales)


def tray(tone, line="", glow="", **style):
    tones = {"colour": tone, "line": line, "glow": glow}
    return Tray(**{key: colour(value) for key, value in tones.items() if value}, **style)


def button(kind):
    """All three states of a button."""
    tone = {"primary": LAMP, "secondary": SLATE, "danger": EMBER, "quiet": "#efdcb4", "free": colour("leaf")}[kind]
    return Several(
        {
            "{}.normal": Tray(colour=tone, cut=0),
            "{}.pressed": Tray(colour=dark(tone, 0.1), cut=0, shadow=0, drop=4, sunk=1),
            "{}.disabled": Tray(colour="#5f7678", cut=0, shadow=0),
        }
    )


def icon(name, main=None, room=0):
    """`room` is for a shadow that would not fit: it counts at the right and below, outside of the visible shape. The
    tables name one picture of a thing, for a button as for a prize that fills a card."""
    if name not in ICONS:
        raise ValueError(f'there is no icon "{name}"')
    art = place(ICONS[name](main and colour(main)), 32, 32)
    inset = f"0 0 {room} {room}" if room else ""
    return Picture(art, 64 + room, inset=inset, scales="1 1.5 2 3 4.5")


def badge(name, wide=0):
    """count, new, check or lock. A `wide` one stretches for words."""
    if name == "lock":
        return Picture(parts.plate(4, 4, 56, 56, NIGHT, 14, 0.85) + place(ICONS["lock"](), 32, 32, 0.8), 64)
    if name == "check":
        mark = place(ICONS["check"](PAPER), 24, 23, 0.6)
        return Picture(parts.badge(24, 23, 20, "#4f8f36") + mark, 48)
    if name == "new":
        return Picture(parts.badge(20, 19, 17, LEAF) + place(facet_star(10, PAPER, 0.42, 5), 20, 19), 40)
    return Picture(
        parts.badge(20, 19, 17, colour(name)),
        40,
        slice="18 0 18 0" if wide else "",
        inset="3 2 3 4" if wide else "",
    )


def hero(kind, seed, **fixed):
    """Every picture of one hero, whose number is the name in the list."""
    look = Look(seed, kind, **fixed)
    char = "Char/Char_H{1}_S{2}/Char_H{1}_S{2}_X0_"
    body, does = puppet(look), poses(look)
    sheet, wide, high, hung = cut_out(body, does, (0, 154))
    half = cut_out(busts.parts_of(look), busts.poses_of(look), (-240, -300), 1024, busts.joints)
    acts = {
        char + name: Picture(place(figure(look, pose), 200, 320), 400, 332, scales="1", paper="lamp")
        for name, pose in PICTURES.items()
    }
    feelings = {}
    for mood in MOODS[1:]:
        art = place(bust(look.feeling(mood)), 0, 0, 2)
        above = 16 if mood == "triumphant" else 0  # with his head held high
        feelings["SglPic/Hero/Hero_{0}_Bust_" + mood] = standing(art, 480, 600, 48, above, scales="1.5")
        if pose := {"triumphant": "proud", "hurt": "sad"}.get(mood):
            art = place(figure(look, pose), 104, 284)
            feelings["SglPic/Hero/Hero_{0}_Figure_" + mood] = standing(art, 240, 300, 4, 4, scales="2")
    if look.shines:
        feelings["SglPic/Hero/Hero_{0}_Portrait_front"] = before_light(bust(look), 300)
    return Several(
        acts
        | feelings
        | {
            char + "Bip_Asset": Text("asset", anchors(body, does)),
            char + "Puppet": Picture(sheet, wide, high, paper="grain"),
            char + "Puppet_Asset": Text("asset", hung),
            "SglPic/Background/SglPic_HeroSkinBG_{0}": Picture(
                place(home(look), 488, 0, 2.44), 1560, 720, scales="1", paper="stage"
            ),
            "SglPic/Hero/Hero_{0}_Portrait": Picture(portrait(look), 240, 300, scales="0.5 1 2", paper="lamp"),
            "SglPic/Hero/Hero_{0}_Avatar": Picture(
                place(home(look) + head_and_shoulders(look), -22, -21, 0.7), 122, scales="0.5 1 2", paper="lamp"
            ),
            "SglPic/Hero/Hero_{0}_Head": Picture(place(head_alone(look), -8.5, 21, 0.84), 182, 190, paper="lamp"),
            "SglPic/Hero/Hero_{0}_Figure": Picture(place(figure(look), 104, 284), 240, 300, scales="1.5 2.5", paper="lamp"),
            "SglPic/Hero/Hero_{0}_Bust": standing(place(bust(look), 0, 0, 2), 480, 600, 48),
            "SglPic/Hero/Hero_{0}_Bust_Parts": Picture(*half[:3], scales="1 1.5", paper="grain"),
            "SglPic/Hero/Hero_{0}_Bust_Joints": Text("asset", half[3]),
        }
    )


def own_card(act, by, **options):
    """A hero's card, once more for each of his costumes: "Skill_10031_2" is Skill_1003_2 in his first one."""

    cards = {}

    def add(name, number, scales):
        look = cast(number)
        cards[name] = Picture(deeds.deed(look, act, **options), 240, scales=scales, paper="lamp")
        if look.shines:
            cards[name + "_front"] = before_light(deeds.doer(look, act, **options), 240)

    add("{0}", by, "0.5 1 2")
    for number in CAST:
        if number[:4] == by and number != by:
            add("Skill_" + number + "_{0[11]}", number, "1.5")
    return Several(cards)


def before_light(art, height):
    """Who or what a rare card stands before its light: ends where the name begins."""
    return Picture(art, 240, height - 6, scales="1 2", paper="lamp")


def equipment(name, shines=0, **options):
    members = {"{}": Picture(pictures.equipment(name, **options), 240, scales="0.5 1 2", paper="lamp")}
    if shines:
        members["{}_front"] = before_light(pictures.lying(name, **options), 240)
    return Several(members)


def anchors(body, does):
    """Where effects hold on to a figure, pose by pose, in units of 100 pixels above the picture's lower edge."""
    frames = []
    for name in PICTURES.values():
        lies = {part.name: place for part, _, place in places(body, does[name])}
        head, middle = (lies[name][4:] for name in ("head", "chest"))
        frames.append(
            {
                "HeadBipPos": f"{head[0] / 100:.2f} {0.6 - head[1] / 100:.2f} 0",
                "MiddleBipPos": f"{middle[0] / 100:.2f} {0.4 - middle[1] / 100:.2f} 0",
                "TargetPos": f"{head[0] / 100:.2f} {1.5 - head[1] / 100:.2f} 0",
            }
        )
    return json.dumps({"ActorPosActionFrames": frames}, indent=1) + "\n"


def layer(name, rows, **options):
    """One layer of the theatre over its whole width; `rows` are the first and last line of the stage that it needs."""
    art = getattr(scenery, name)(**options)
    return Picture(place(art, -scenery.LEFT, -rows[0]), scenery.WIDTH, rows[1] - rows[0], paper="grain")


def cast(name):
    """ "1002", or in a mood: "1002 striking"."""
    number, _, mood = name.partition(" ")
    if number not in CAST or mood not in ("", *MOODS):
        raise ValueError(f"there is no hero {name}")
    return CAST[number].feeling(mood or "calm")


def thing(name, by="", tone=None):
    """What a card throws, drops or calls, alone."""
    look = cast(by) if by else None
    if name == "ram":
        art = heads.ram(look.feeling("striking"))
    else:
        art = pictures.thing(name, colour(tone) if tone else SPARK[look.kind] if look else LAMP, "#e0aa4c")
    return Picture(place(art, 100, 100, 1.08), 200)


def backdrop(name, heroes=(), window=(0, 0, 1560, 720), **options):
    """A whole background of the size of the screen, with heroes of the cast where the scene has room for them.
    `window` (left, top, width, height) takes a part of it."""
    if heroes:
        options["cast"] = [cast(name) for name in heroes]
    left, top, width, height = window
    art = getattr(scenery, name)(**options)
    return Picture(place(art, -left, -top) if left or top else art, width, height, paper="stage")


def lantern(tone):
    """Hangs on as much string as the picture is stretched to."""
    return Picture(scenery.lantern(60, 0, 60, 1, colour(tone)), 120, 150, slice="0 20 0 128")


def card(kind, rarity, pips=None):
    """As many pips as it is rare, unless a medal beside them says so."""
    return Picture(
        parts.card_frame(kind, parts.RARITY[rarity], rarity, rarity if pips is None else pips),
        240,
        336,
        paper="grain",
    )


def card_corners(rarity, upper=0):
    return Picture(parts.card_corners(rarity, upper), 240, 336, paper="grain")


def tile(rarity, pips=None):
    marks, line = rarity if pips is None else pips, "#ffd36b" if rarity == 4 else None
    return Picture(parts.tile_frame(parts.RARITY[rarity], marks, line), 242, 250)


def dusk(side, depth=0.62):
    """Dims a stage, but least where people stand. White: the game colours it."""
    art = f'<path fill="#fff" fill-opacity="{depth}" d="M0,0L{side},0L{side},{side}L0,{side}Z"/>'
    for reach in (0.44, 0.52, 0.6):
        oval = f"M{side * (0.5 - reach)},{side / 2}a{side * reach},{side * reach * 0.8} 0 1,0 {2 * side * reach},0"
        oval += f"a{side * reach},{side * reach * 0.8} 0 1,0 {-2 * side * reach},0Z"
        art += f'<path fill="#fff" fill-opacity="0.16" fill-rule="evenodd" d="M0,0L{side},0L{side},{side}L0,{side}Z{oval}"/>'
    return Picture(art, side, scales="1")


def card_veil(tone):
    """Lies over a card that cannot be used; the name stays clear."""
    name = polygon(*parts.octagon(12, 276, 216, 48, 8))
    return Picture(
        f'<path fill-rule="evenodd" fill="{colour(tone)}" fill-opacity="0.7" '
        f'd="{polygon(*parts.octagon(0, 0, 240, 336, 14))}{name}"/>',
        240,
        336,
    )


def flash(style):
    """All frames of one kind of flash card, 0 being the plain one: coloured by class, or for things without one."""
    finish = (1, 3, 3, 4, 4)[style]
    metal = (None, "#dfeaf0", "#ffc94f", "#ff8a5c", "#8fe0ee")[style]  # silver, gold, copper, moonlight
    tones = {"Yellow": "defense", "Red": "physic", "Blue": "magic", "Green": "assist", "Purple": "export"}
    tones = {name: light(CLASS[kind], 0.1 if style else 0.28) for name, kind in tones.items()}
    plain = ("#b99468", "#9db9c2", "#e3a73f", "#d95b34", "#59a3b8")[style]

    def frame(kind, tone, size=None):
        art = parts.card_frame(kind, tone, finish, metal=metal)
        return Picture(place(art, 0, 0, (size or 240) / 240), size or 240, (size or 240) * 1.4, paper="grain")

    def small(tone):
        return Picture(place(parts.tile_frame(tone), 0, 0, 0.5), 121, 125, inset="0 0 1 5")

    members = {}
    for name, tone in (tones | {"0": plain}).items():
        members["{}_" + name + "_Big"] = frame("skill", tone)
        members["{}_" + name + "_Equip"] = frame("equipment", tone)
        members["{}_" + name + "_Hero"] = frame("hero", tone)
        members["{}_" + name + "_Small"] = frame("hero", tone, 160)
        members["{}_" + name + "_Tiny"] = small(tone)
    for name, kind in (("Equip", "equipment"), ("Item", "item")):
        members["{}_" + name + "_Big"] = frame(kind, plain)
        members["{}_" + name + "_Small"] = frame("small " + kind, plain, 160)
        members["{}_" + name + "_Tiny"] = small(plain)
    return Several(members)


def talent(name, kind, layout):
    """Its picture, and the mark on the card of a hero who uses it."""
    return Several(
        {
            "{}": Picture(pictures.skill(name, kind, layout=layout), 240, scales="0.5 1 2", paper="lamp"),
            "{}.mark": Picture(pictures.mark(name, kind), 240, scales="0.5 1 2"),
        }
    )


def expression(name):
    """What a hero of a story feels, beside the head."""
    tail = sheet(polygon((18, 66), (8, 88), (38, 70)), "#fff3da")
    return Picture(
        parts.tray(4, 2, 72, 68, "#fff3da", 14, 4, 5) + tail + place(ICONS[name](), 40, 36, 0.8), 80, 90
    )


def state(name, helps=True):
    """What lasts on a hero, in the frame that tells whether it helps."""
    thing = place(ICONS[name](), 32, 36, 0.72) if name in ICONS else ""
    return Picture(
        parts.buff(4, 8, helps, 56) + (thing or place(pictures.thing(name, "#a9d6e2"), 32, 36, 0.29)), 64, 72
    )


def rank(number):
    """Two to a metal, the second with two pips; the last two wear a crown."""
    tone = ("#b99468", "#9db9c2", "#e3a73f", "#d95b34")[(number - 1) // 2]
    medal = (
        parts.plate(6, 5, 52, 56, INK, 16, 0.4)
        + parts.plate(6, 2, 52, 56, light(tone, 0.55), 16)
        + parts.plate(9, 5, 46, 50, dark(tone, 0.45), 14)
    )
    emblem = place(ICONS["crown"](), 32, 25, 0.68) if number > 6 else place(facet_star(17, tone, 0.44, 5), 32, 25)
    pips = parts.pips(2 - number % 2, 32, 47, 12, "M0,-5L-5,0L0,5Z", light(tone, 0.4))
    return Picture(medal + emblem + pips, 64)


def crest(number):
    """A rank to be proud of, 320 high: the same medal in relief, with laurel from silver up and a sun behind the last."""
    metal = ("#c49a6c", "#b4c8d0", "#eeb244", "#e8643c")[(number - 1) // 2]
    enamel = ("#7c4a34", "#3f5680", "#8f2f3c", "#5a2352")[(number - 1) // 2]

    def facets(outer, inner, tone, depth):
        """Eight folded sides, lit from the left above."""
        art = ""
        for i in range(8):
            sides = [math.radians(22.5 + 45 * (i + at)) for at in (0, 1)]
            corners = [(r * math.cos(a), r * math.sin(a)) for r, a in ((outer, sides[0]), (outer, sides[1]), (inner, sides[1]), (inner, sides[0]))]
            lit = depth * math.cos(sum(sides) / 2 - math.radians(-115))
            art += sheet(polygon(*corners), light(tone, lit) if lit > 0 else dark(tone, -lit))
        return art

    art = ""
    if number > 6:
        art += "".join(place(fold("M0,-158L-15,-100L0,-60Z", "#ffc94f", 0.3), 0, 0, 1, 22.5 * i) for i in range(16))
    if number > 2:
        for side in (1, -1):
            leaves = ""
            for i in range(7):
                angle = math.radians(118 + 19 * i)
                leaf = fold("M0,-34C-18,-18 -18,8 0,26Z", light(metal, 0.12), 0.35, 0.32)
                leaves += place(leaf, 132 * math.cos(angle), 132 * math.sin(angle), 1.2 - 0.07 * i, 160 + 19 * i)
            art += place(leaves, 0, 0, 1, 0, side)
    rim = polygon(*((126 * math.cos(math.radians(22.5 + 45 * i)), 126 * math.sin(math.radians(22.5 + 45 * i))) for i in range(8)))
    art += "".join(place(sheet(rim, INK, 0.12), 0, down) for down in (4, 8, 13))
    art += facets(126, 106, metal, 0.5) + facets(106, 97, dark(metal, 0.4), -0.3) + facets(97, 0, enamel, 0.28)
    if number > 6:
        emblem = place(ICONS["crown"](), 0, -10, 2.5)
    else:
        emblem = place(sheet(star(70, 0.46), INK, 0.35), 5, 3) + place(facet_star(70, light(metal, 0.25), 0.46, 5), 0, -6)
    gem = fold("M0,-21L-17,0L0,21Z", light(metal, 0.45), 0.45, 0.35)
    pips = (0,) if number % 2 else (-22, 22)
    art += emblem + "".join(place(gem, x, 113) for x in pips)
    return Picture(place(art, 160, 156), 320)


def signal(strength):
    """The network, 1 to 3 bars."""
    bars = "".join(
        block(4 + i * 13, 30 - i * 10, 9, 14 + i * 10, PAPER if i < strength else dark(SLATE, 0.2))
        for i in range(3)
    )
    return Picture(bars, 44, 48)


def battery(tone):
    """Its shell: a bar on top tells the charge."""
    shell = (
        parts.plate(2, 8, 50, 30, colour(tone), 5)
        + block(52, 16, 5, 14, colour(tone))
        + parts.plate(6, 12, 42, 22, NIGHT, 3)
    )
    return Picture(shell, 60, 46)


def medal(rarity):
    """The mark of a card's rarity: its metal, and as many pips. Silver has two wings, gold a sun around it."""
    tone, heart = parts.RARITY[rarity], "#9a2f22" if rarity == 3 else dark(parts.RARITY[rarity], 0.45)
    ray = fold("M0,-29L-7,-14L0,0Z", light(tone, 0.15), 0.4)
    turns = {2: (-90, -62, 62, 90, -118, 118), 3: range(0, 360, 30)}.get(rarity, ())
    rays = "".join(place(ray, 30, 29, 1, turn) for turn in turns)
    plates = (
        parts.plate(11, 13, 38, 36, INK, 11, 0.4)
        + parts.plate(11, 11, 38, 36, light(tone, 0.55), 11)
        + parts.plate(14, 14, 32, 30, heart, 9)
    )
    return Picture(rays + plates + parts.pips(rarity, 30, 29, 9, "M0,-9L-5,0L0,9Z", "#fff0bd"), 60, inset="10 10 10 10")


def prism(tone):
    """A talent stone."""
    stone = fold("M0,-30L-24,-14L-24,14L0,30Z", colour(tone), 0.3) + fold(
        "M0,-17L-13,-8L-13,8L0,17Z", light(colour(tone), 0.5), 0
    )
    return Picture(place(stone, 32, 31), 64)


def glitter(tone):
    """Paper sequins: a large one and two small ones."""
    sparks = ""
    for x, y, size in ((27, 36, 25), (50, 17, 13), (52, 50, 9)):
        points = [(0, -1), (0.26, -0.26), (1, 0), (0.26, 0.26), (0, 1), (-0.26, 0.26), (-1, 0), (-0.26, -0.26)]
        shape = "M" + "L".join(f"{px * size:.1f},{py * size:.1f}" for px, py in points) + "Z"
        sparks += place(fold(shape, colour(tone), 0.3), x, y)
    return Picture(sparks, 64)


def avatar_frame(tone):
    """Lies over an avatar, 14 wider and higher than it."""
    outer, hole = parts.octagon(2, 2, 132, 132, 14), parts.octagon(10, 10, 116, 116, 9)
    ring = f'<path fill-rule="evenodd" fill="{colour(tone)}" d="{polygon(*outer)}{polygon(*hole)}"/>'
    edges = parts.trim_line(3, 3, 130, 130, light(colour(tone), 0.5), 13, 2)
    return Picture(ring + edges + parts.trim_line(9, 9, 118, 118, INK, 9, 2.5), 136)


def bubble(tail):
    """Somebody speaks: at its left, below on the left ("low"), or above on the right ("high")."""
    if tail == "left":
        return Picture(parts.bubble(32, 2, 104, 84), 140, 96, slice="48 71 26 24", inset="32 2 4 10")
    if tail == "low":
        return Picture(parts.speech(4, 2, 104, 84, 1), 112, 118, slice="60 26 24 46", inset="4 2 4 32")
    return Picture(parts.speech(4, 28, 104, 84, -1), 112, 122, slice="24 50 60 26", inset="4 28 4 10")


def written_on(kind):
    """A dialog's sheet. What lies around it does not count for its size."""
    art = place(STATIONERY[kind](204, 184), 18, 18)
    return Picture(art, 240, 228, slice="88 88 88 96", inset="18 18 18 26", paper="grain")


def bar(tone=None, gloss=0.45):
    return Picture(parts.bar(0, 0, 64, 20, tone and colour(tone), gloss), 64, 20, slice="8 8 8 8")


def floor(side, setting="town"):
    """Half of a battle's floor, from above."""
    art = settings.PLACES[setting].floor()
    return Picture(place(art, -1298 if side == "moon" else 0), 1298, 620, paper="grain")


def setting(name, rows):
    """One layer of the place where a battle is fought."""
    art = settings.layer(name)
    width = sheets.RIGHT - sheets.LEFT
    return Picture(place(art, -sheets.LEFT, -rows[0]), width, rows[1] - rows[0], scales="1 1.5", paper="grain")


def moment(name):
    """What lies behind the end of a battle; low windows show the middle of it."""
    return Picture(place(endings.MOMENTS[name](), 0, 225), 1560, 1170, scales="1 1.5", paper="stage")


def versus(name):
    """What hangs behind both sides before they meet there; low windows show the middle of it."""
    return Picture(place(settings.poster(name), 0, 264), 1560, 1248, scales="1", paper="stage")


def actor(name, box, **options):
    """What moves there, in its box of width and height."""
    width, height = box
    return Picture(settings.ACTORS[name](**options), width, height, paper="grain")


def pool(tone):
    """The light of a lamp on the floor, seen from above."""
    return Picture(disc(240, 240, 240, colour(tone), 0.13) + disc(240, 240, 176, colour(tone), 0.1), 480)


def hoop(tone):
    """The ring of whoever is chosen, seen from above."""
    rings = ((84, 7, 1), (99, 5, 0.45))
    return Picture(
        "".join(
            f'<circle cx="110" cy="110" r="{r}" fill="none" stroke="{colour(tone)}" stroke-width="{width}"'
            f' stroke-opacity="{alpha}"/>'
            for r, width, alpha in rings
        ),
        220,
    )


def road(start, end):
    """A piece of a winding path, which bends from one side to the other in 128. White: the game colours it."""

    def way(across):
        return [(48 + across + 17 * math.cos(math.pi * min(y, 128) / 128), y - start) for y in range(start, end + 1, 4)]

    def strip(left, right, tone, alpha=None):
        return sheet(polygon(*way(left), *reversed(way(right))), tone, alpha)

    art = strip(-20, 20, INK, 0.4) + strip(-16, 16, "#ffffff") + strip(-16, -12, INK, 0.2) + strip(12, 16, INK, 0.2)
    return Picture(art, 96, end - start, paper="grain")


def lane(tone):
    """Hills before the evening sky, and the path that comes down from there."""
    hills = (("M0,44L120,14L260,46L484,20L484,130L0,130Z", 0.1), ("M0,76L90,60L300,84L484,52L484,130L0,130Z", 0.3))
    art = "".join(sheet(path, dark("#3b6a5f", shade)) for path, shade in hills)
    bends = ((316, 33, 4), (270, 48, 9), (330, 66, 15), (262, 90, 28), (150, 130, 62))
    for (x, y, half), (below, lower, wider) in zip(bends, bends[1:]):
        art += sheet(polygon((x - half, y), (x + half, y), (below + wider, lower), (below - wider, lower)), tone)
        art += sheet(polygon((x + half * 0.6, y), (x + half, y), (below + wider, lower), (below + wider * 0.6, lower)), dark(tone, 0.2))
    return art


def ring(tone):
    """Lies under the feet of whoever is chosen."""
    rings = ((84, 5, 1), (97, 4, 0.45))
    art = "".join(
        f'<ellipse cx="100" cy="30" rx="{r}" ry="{r * 0.27}" fill="none" stroke="{colour(tone)}" stroke-width="{width}"'
        f' stroke-opacity="{alpha}"/>'
        for r, width, alpha in rings
    )
    return Picture(art, 200, 60)


def halo(tones):
    """A spotlight on the wall: discs in these tones, from the outer one to the inner one."""
    width = 79 / (len(tones) + 1)
    art = "".join(
        f'<circle cx="80" cy="80" r="{number(79 - i * width)}" fill="{colour(tone)}"/>'
        for i, tone in enumerate(tones)
    )
    return Picture(art, 160)


def sunburst(tone, rays=16):
    """Beams from the middle, to be turned slowly behind what is celebrated."""
    art = ""
    for i in range(rays):
        edges = [math.tau * (i + side) / rays for side in (-0.25, 0.25)]
        points = "".join(f"L{number(400 + 400 * math.cos(a))},{number(400 + 400 * math.sin(a))}" for a in edges)
        art += f'<path fill="{colour(tone)}" d="M400,400{points}Z"/>'
    return Picture(art, 800, scales="1")


def seal(tone):
    """A folded star for two letters, as between two sides."""
    tone = colour(tone)
    rim = place(facet_star(100, dark(tone, 0.35), 0.76, 14), 104, 108)
    return Picture(rim + place(facet_star(96, tone, 0.76, 14), 104, 102) + disc(104, 102, 66, dark(tone, 0.5)), 208)


def curtain(folds=4, tone="velvet"):
    width = 30 * folds
    return Picture(scenery.curtain(width, 16, folds, colour(tone)), width + 9, 16, slice="0 0 14 0", inset="0 0 9 0")


def poster(heroes, kind, width=304, height=134, tilt=0.5, thing=None, scale=None, goods=None):
    """A playbill without words: heroes of the cast before the sunburst of a class. `tilt` is where they gather."""
    x = width * tilt
    art = sunrise(kind, width, height, x, height * 0.52, height * 0.5)
    scale = scale or height / 240
    middle = (len(heroes) - 1) / 2
    # In company no prop lies over a face; beside goods hands and props would end at the edge or stick out behind them.
    for part in [over_shoulder, empty_handed] if middle else [empty_handed if goods else bust]:
        for i in sorted(range(len(heroes)), key=lambda i: -abs(i - middle)):  # the one in the middle stands in front
            size = scale * (1 - 0.14 * min(abs(i - middle), 1))
            left = x + (i - middle) * 150 * scale - 120 * size
            look = cast(heroes[i])
            if part is not over_shoulder or look.prop != "banner":  # heads would hide the cloth and leave a bare pole
                art += place(part(look), left, height - 262 * size, size)
    if thing:
        left, top, size = (0.14, 0.36, 110) if heroes else (0.5, 0.5, 90)  # alone it stands in the light
        art += place(ICONS[thing](), width * left, height * top, height / size, -8)
    if goods:  # what they have brought along: ["coin", 4]
        size = height / 290
        art += place(hoard(*goods), width * (1.02 - tilt) - 110 * size, height - 196 * size, size)
    return Picture(art, width, height, paper="stage")


def shown_hoard(thing, amount, window=(0, 0, 220, 168)):
    """`window` (left, top, width, height) comes closer."""
    left, top, width, height = window
    return Picture(place(hoard(thing, amount), -left, -top), width, height)


def playbill(heroes, kind):
    """Three heroes from head to foot. Low windows show their heads, 340 of it from 160 down; tall ones all of it."""
    width, height, floor = 460, 790, 680
    art = sunrise(kind, width, height, width / 2, 337, 170)
    art += block(0, floor, width, height - floor, mix(MID[kind], "#5b3a34", 0.5))
    left, middle, right = (cast(name) for name in heroes)
    left.prop = None  # it would show behind the next one's neck
    for look, x, y, size in (left, 72, 735, 1.8), (middle, 228, 762, 2.2), (right, 388, 735, 1.8):
        art += place(figure(look), x, y, size)
    return Picture(art, width, height, paper="stage")


def showcase(kind, width, height):
    """Where something for sale stands in its light."""
    middle, floor = height / 2, height - 44
    art = sunrise(kind, width, height, width / 2, middle, 84) + block(0, floor, width, height - floor, "#5b3a34")
    return Picture(art + block(0, floor, width, 5, "#e5ae5c"), width, height, paper="stage")


def troupe(heroes, apart=0):
    """Three heroes behind the footlights, those at the sides further from the light."""

    def shade(art):
        return re.sub(r"#[0-9a-f]{6}", lambda tint: dark(tint.group(), 0.14), art)

    left, middle, right = (cast(name) for name in heroes)
    if not apart:  # all but a rib of his fan would be hidden: above a fist it looks like a raised finger
        left.prop = None
    places = (0, 88, 1.54), (448 + 2 * apart, 88, 1.54), (176 + apart, 2, 1.93)
    sides = shade("".join(place(bust(look), *at) for look, at in zip((left, right), places)))
    prop, front = (place(part(middle), *places[2]) for part in (over_shoulder, empty_handed))
    width, height = 820 + 2 * apart, 540
    hung = cut_out(*busts.troupe((left, right, middle), places, shade), (-width / 2, -height / 2), 1024, busts.joints)
    return Several(
        {
            "{}": Picture(prop + sides + front, width, height, paper="lamp"),
            "{}_parts": Picture(*hung[:3], scales="1", paper="grain"),
            "{}_joints": Text("asset", hung[3]),
        }
    )


CAST = {}  # the heroes of all lists by their numbers

DRAWINGS = {
    "tray": tray,
    "button": button,
    "icon": icon,
    "badge": badge,
    "class": lambda kind: Picture(place(parts.medallion(kind, 29), 32, 31), 64),
    "emblem": lambda kind, tone=None: Picture(place(EMBLEMS[kind](tone or CLASS[kind]), 32, 32, 0.58), 64),
    "tab": lambda state: Picture(
        parts.tab(2, 1, 92, 52, state == "on"), 96, 60, slice="20 20 20 20", inset="2 1 2 7"
    ),
    "ribbon": lambda tone: Picture(
        parts.ribbon(44, 2, 132, 50, colour(tone)), 220, 72, slice="60 0 60 0", inset="44 2 44 20"
    ),
    "bubble": bubble,
    "stationery": written_on,
    "wrapping": lambda kind, across, down: Picture(WRAPPINGS[kind](across, down), across, down, paper="grain"),
    "stripes": lambda tones: Picture(stripes(1600, 12, [*map(colour, tones)]), 1600, 12),
    "stub": lambda tone, paper="#f0dfba": Picture(
        stub(240, 112, colour(tone), colour(paper)), 240, 120, slice="126 14 14 22", inset="0 0 0 8"
    ),
    "bar": bar,
    "effect": lambda shape, tone, second="#fff6d8": Picture(*effects.effect(shape, colour(tone), colour(second))),
    "thing": thing,
    "buff": lambda sense: Picture(parts.buff(3, 6, sense == "helps"), 36, 42),
    "ring": ring,
    "road": lambda rows: road(*rows),
    "lane": lambda tone: Picture(lane(colour(tone)), 484, 130, paper="grain"),
    "hoop": hoop,
    "floor": floor,
    "setting": setting,
    "actor": actor,
    "versus": versus,
    "pool": pool,
    "beam": lambda tone: Picture(scenery.beam(colour(tone)), 560, 620),
    "disc": lambda tone: Picture(disc(64, 64, 64, colour(tone), 0.35), 128),
    "halo": halo,
    "sunburst": sunburst,
    "shadow": lambda tone: Picture(
        f'<ellipse cx="76" cy="16" rx="76" ry="15" fill="{colour(tone)}" fill-opacity="0.35"/>', 152, 32
    ),
    "dart": lambda tone: Picture(place(scenery.dart(colour(tone)), 16, 16), 32),
    "wedge": lambda tone, up=0: Picture(
        sheet("M2,14L22,14L12,2Z" if up else "M2,2L22,2L12,14Z", colour(tone)), 24, 16
    ),
    "card": card,
    "card-veil": card_veil,
    "card-corners": card_corners,
    "dusk": dusk,
    "card-back": lambda sign: Picture(parts.card_back(sign), 240, 336, paper="lamp"),
    "tile": tile,
    "flash": flash,
    "expression": expression,
    "state": state,
    "rank": rank,
    "crest": crest,
    "moment": moment,
    "cockade": lambda tones: Picture(endings.cockade(tones), 1000, scales="1", paper="grain"),
    "signal": signal,
    "battery": battery,
    "prism": prism,
    "glitter": glitter,
    "medal": medal,
    "avatar-frame": avatar_frame,
    "poster": poster,
    "seal": seal,
    "showcase": showcase,
    "playbill": playbill,
    "bust": lambda name, mood="calm": Picture(place(bust(cast(name).feeling(mood)), 0, 0, 2), 480, 600, paper="lamp"),
    "hand": lambda side: Picture(place(guide.hand(), 34, 4), 84, 126),
    "spot": lambda alpha: Picture(guide.spot(alpha), 480),
    "spot-frame": lambda side: Picture(guide.frame(), 96, slice="32 32 32 32", inset="17 17 17 17"),
    "prompter": lambda side: Picture(place(guide.box(), 150, 2), 300, 100),
    "ropes": lambda end: Picture(guide.ropes(end), 160, 24 if end == "sign" else 60),
    "stamp": lambda tone: Picture(guide.stamp(colour(tone)), 128),
    "pot": lambda state: Picture(guide.pot(state), 360),
    "film": lambda moment, heroes, awake=1, lamps=0, gone=0: Picture(
        acts.film(moment, [*map(cast, heroes)], awake, lamps, gone), 1560, 720, paper="stage"
    ),
    "lesson": lambda act, heroes=(): Picture(acts.lesson(act, [*map(cast, heroes)]), 960, 400, paper="stage"),
    "troupe": troupe,
    "clear": lambda side: Picture("", side),
    "moon": lambda shape: Picture(scenery.moon(64, 64), 128),
    "scrap": lambda tone: Picture(place(fold("M0,-8L-6,0L0,8Z", colour(tone), 0.15), 12, 12), 24),
    "backdrop": backdrop,
    "face": lambda mood: Picture(place(face(mood), 48, 46), 96),
    "sun": lambda radius: Picture(place(sun(radius), radius, radius), 2 * radius),
    "valance": lambda step, tone="velvet": Picture(scenery.valance(54, step, colour(tone)), 14 * step, 62, inset="0 0 0 8"),
    "lantern": lantern,
    "cloud": lambda tones: Picture(scenery.cloud(*tones), 340, 200),
    "cost": lambda kind: Picture(place(parts.cost_gem(kind), 30, 36), 64, 76),
    "deed": own_card,
    "skill": lambda name, **options: Picture(pictures.skill(name, **options), 240, scales="0.5 1 2", paper="lamp"),
    "talent": talent,
    "equipment": equipment,
    "item": lambda name, **options: Picture(pictures.item(name, **options), 240, scales="0.5 1 2", paper="lamp"),
    "flare": lambda tone: Picture(sheet(star(400, 0.5, 16, 400, 400), colour(tone)), 800, scales="1"),
    "hoard": shown_hoard,
    "paper-lantern": lambda tone, lit=1: Picture(paper_lantern(colour(tone), lit), 220, 340),
    "lantern-wing": lambda tone: Picture(wing(colour(tone)), 100, 280),
    "hero": hero,
    "layer": layer,
    "curtain": curtain,
}


def read_cast(lists):
    """Faults are left to draw_list, which meets them again and reports them."""
    for path in lists:
        try:
            listed = json.loads(path.read_text(encoding="utf-8"))["pictures"]
        except (json.JSONDecodeError, KeyError):
            continue
        for name, description in listed.items():
            options = dict(description)
            if "hero" not in options:
                continue
            try:
                CAST[name] = Look(options.pop("seed"), options.pop("hero"), **options)
            except (ValueError, KeyError, TypeError):
                pass


def draw_list(path, out):
    """Writes the files of one list below `out`; a description that makes no sense is reported with its line."""
    text = path.read_text(encoding="utf-8")
    faults = 0
    try:
        listed = json.loads(text)
    except json.JSONDecodeError as fault:
        print(f"{path}:{fault.lineno}: {fault.msg}", file=sys.stderr)
        return 1
    for name, description in listed["pictures"].items():
        options = dict(description)
        size, scales = options.pop("size", None), options.pop("scales", "")
        what = next(iter(options), None)
        try:
            if what not in DRAWINGS:
                raise ValueError(f'there is no drawing "{what}"')
            made = DRAWINGS[what](options.pop(what), **options)
            for file, content in made.files(f"{listed['folder']}/{name}", size, scales):
                target = out / file
                target.parent.mkdir(parents=True, exist_ok=True)
                target.write_text(content, encoding="utf-8")
        except (ValueError, TypeError, KeyError) as fault:
            before = text[: re.search(rf'"{re.escape(name)}"\s*:', text).start()]
            print(f"{path}:{before.count(chr(10)) + 1}: {name}: {fault}", file=sys.stderr)
            faults += 1
    return faults


def main():
    words = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    words.add_argument("lists", nargs="+", type=pathlib.Path)
    words.add_argument("--out", required=True, type=pathlib.Path)
    given = words.parse_args()
    read_cast(given.lists)
    sys.exit(1 if sum(draw_list(path, given.out) for path in given.lists) else 0)


if __name__ == "__main__":
    main()
