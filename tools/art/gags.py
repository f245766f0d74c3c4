"""What the names of cards, equipment and talents promise, drawn like the other glyphs, which they join:
140 tall, around the origin."""

from glyphs import GLYPHS, glyph
from guide import hand
from icons import ICONS
from paper import BRASS, EMBER, INK, KRAFT, LAMP, MOON, PAPER, STEEL, VELVET, WOOD
from paper import cut, dark, disc, facet_star, fold, light, line, place, sheet, star
from props import PROPS, screen

BLOT = "#2b2147"
TEAL = "#2f7f86"
ROSE = "#b0606c"


def palm(tone):
    """An open hand in a glove."""
    fingers = ((-25, -6, 0.86, -15), (-9, -13, 1.02, -5), (8, -13, 1, 5), (24, -5, 0.8, 16), (-32, 32, 0.78, -58))
    art = "".join(
        place(fold("M0,-54L-9,-46L-10,8L0,10Z", tone, 0.3), x, y, size, turn) for x, y, size, turn in fingers
    )
    return art + fold("M0,-14L-34,-10L-33,26L-18,48L0,50Z", tone, 0) + fold("M0,46L-20,46L-24,70L0,72Z", TEAL)


@glyph
def hello(main, trim):
    air = line("M-62,-46C-74,-30 -76,-14 -72,2M70,-40C78,-24 78,-8 72,8", main, 8)
    return place(palm(PAPER), 0, 0, 1.05, 12) + air


@glyph
def applause(main, trim):
    hands = place(palm(light(trim, 0.35)), 26, 8, 0.86, -24) + place(palm(PAPER), -24, 14, 0.86, 20)
    return hands + line("M0,-74L0,-54M-34,-72L-26,-56M34,-72L26,-56", LAMP, 9)


@glyph
def door(main, trim):
    panel = "M-9,{0}L-33,{0}L-33,{1}L-9,{1}Z"
    return (
        fold("M0,-78L-54,-78L-54,74L0,74Z", PAPER)
        + fold("M0,-68L-43,-68L-43,74L0,74Z", TEAL, 0)
        + fold(panel.format(-56, -8), light(TEAL, 0.3), 0)
        + fold(panel.format(12, 60), light(TEAL, 0.3), 0)
        + disc(33, 4, 7, LAMP)
    )


@glyph
def crosscut(main, trim):
    stroke = cut("M-74,64C-40,22 18,-32 74,-72C52,4 -2,56 -74,64Z", EMBER)
    stroke += sheet("M-74,64C-34,28 24,-26 74,-72C42,-6 -12,44 -74,64Z", PAPER)
    return place(stroke, 0, 0, 1, -90) + stroke


def strung(things, width=78):
    """Things that hang on a string: (x, art)."""
    string = line(f"M{-width},-46Q0,14 {width},-46", WOOD, 5)
    return string + "".join(place(art, x, -16 - 30 * (x / width) ** 2, 1, x * -0.2) for x, art in things)


@glyph
def lanterns(main, trim):
    def lamp(tone):
        return fold("M0,6L-13,6L-23,20L-23,42L-13,56L0,56Z", tone) + fold("M0,16L-8,24L-8,40L0,46Z", PAPER, 0)

    return strung([(-52, lamp(EMBER)), (52, lamp(EMBER)), (0, lamp(LAMP))])


@glyph
def bunting(main, trim):
    tones = (EMBER, PAPER, TEAL, LAMP)

    def row(first):
        return strung([(30 * i - 60, fold("M0,0L-15,0L0,44Z", tones[(i + first) % 4])) for i in range(5)])

    return place(row(0), 0, -22, 1, -6) + place(row(2), 0, 38, 1, 5)


@glyph
def iron(main, trim):
    return (
        line("M-28,-16C-30,-58 36,-58 40,-18", dark(WOOD, 0.3), 13)
        + cut("M-68,30C-54,-6 -18,-20 52,-20L58,30Z", PAPER)
        + sheet("M0,-18L52,-20L58,30L0,30Z", dark(PAPER, 0.2))
        + cut("M-72,28L60,28L60,42L-72,42Z", dark(STEEL, 0.5))
        + line("M-62,60L-40,60M-18,60L4,60M26,60L48,60", EMBER, 7)
    )


@glyph
def plane(main, trim):
    """A sheet, folded sharply."""
    return (
        cut("M78,-62L-78,-12L-30,12Z", PAPER)
        + sheet("M78,-62L-30,12L-20,60Z", dark(PAPER, 0.5))
        + cut("M78,-62L-6,26L32,70Z", light(PAPER, 0.4))
        + sheet("M78,-62L-20,60L-6,26Z", dark(PAPER, 0.25))
    )


@glyph
def boat(main, trim):
    return (
        fold("M0,-70L-38,22L0,26Z", light(EMBER, 0.1))
        + fold("M0,20L-80,-14L-46,48L0,48Z", PAPER)
        + line("M-78,60Q-58,44 -39,60T0,60T39,60T78,60", MOON, 8)
    )


@glyph
def seal(main, trim):
    return (
        fold("M-4,20L-34,24L-46,76L-28,66L-14,78Z", trim)
        + cut(star(62, 0.88, 11, 0, -12), EMBER)
        + disc(0, -12, 42, dark(EMBER, 0.3))
        + fold("M0,-38L-10,-14L-27,-30L-21,10L0,10Z", LAMP, 0)
    )


def person(back, head, arm):
    """A little actor, seen from the side."""
    legs = cut("M-40,10L-10,10L-14,60L2,70L-38,70Z", dark(TEAL, 0.4))
    face = cut(star(23, 0.92, 6), "#e2a878") + sheet("M-23,2L-20,-12L0,-23L20,-12L4,-6L-8,14L-18,14Z", INK)
    return legs + cut(back, EMBER) + place(face, *head) + line(arm, VELVET, 14)


@glyph
def bowing(main, trim):
    hat = cut("M-26,0L26,0L26,8L-26,8Z", INK) + sheet("M-16,0L-14,-24L14,-24L16,0Z", INK)
    actor = person("M-44,16L-44,-26L-18,-46L34,-38L40,-12L-6,18Z", (52, -12, 1, 60), "M16,-22L22,22")
    return place(actor + place(hat, 30, 50, 1, 14), -8, 0, 0.94)


@glyph
def ducking(main, trim):
    """Somebody who keeps low behind a screen."""
    head = cut(star(33, 0.94, 8, 0, 8), "#e2a878") + sheet("M-33,4L-28,-20L0,-30L28,-20L33,4L0,-8Z", INK)
    eyes = disc(-11, 10, 4, INK) + disc(11, 10, 4, INK)
    return place(head + eyes, 0, -22, 1.2) + place(screen(), 0, 42, 1.05)


@glyph
def lying(main, trim):
    """Nothing to be seen of him but his hair."""
    hair = cut("M-46,20L-40,-14L-14,-30L22,-28L44,-8L48,20Z", INK)
    return place(hair, 0, -12, 1) + place(screen("#5d86a8", "#f2c14e"), 0, 36, 1.05)


@glyph
def stapler(main, trim):
    jaw = cut("M0,-16L-112,-30L-128,-18L-128,2L0,8Z", TEAL) + sheet("M-128,-8L0,-4L0,8L-128,2Z", dark(TEAL, 0.35))
    return (
        cut("M-68,46L62,46L66,64L-68,64Z", dark(STEEL, 0.5))
        + place(line("M-118,6L-20,6", light(STEEL, 0.5), 9) + jaw, 58, 40, 1, 20)
        + disc(54, 38, 15, dark(TEAL, 0.4))
        + line("M-58,36L-58,18L-32,18L-32,36", PAPER, 7)
    )


def pin(x, y, size, turn):
    path = "M-32,34L-32,-26L32,-26L32,34"
    wire = line(path, INK, 14, 0.3) + line(path, light(STEEL, 0.5), 10) + line("M-32,-29L32,-29", PAPER, 4)
    return place(wire, x, y, size, turn)


@glyph
def staple(main, trim):
    return pin(0, 0, 1.3, 28)


@glyph
def staples(main, trim):
    places = ((-38, -40, 0.7, -24), (36, -34, 0.8, 30), (-34, 34, 0.8, 14), (38, 42, 0.7, -36))
    return "".join(pin(*where) for where in places)


def pencil():
    """Points up."""
    wood = fold("M0,-84L-9,-64L-9,50L0,50Z", LAMP) + fold("M0,-84L-9,-64L0,-64Z", PAPER, 0)
    return wood + fold("M0,50L-9,50L-9,62L0,66Z", EMBER, 0)


def page(marks):
    return (
        cut("M-50,-70L34,-70L50,-54L50,70L-50,70Z", PAPER)
        + sheet("M0,-70L34,-70L50,-54L50,70L0,70Z", dark(PAPER, 0.13))
        + sheet("M34,-70L34,-54L50,-54Z", dark(PAPER, 0.35))
        + line(marks, dark(PAPER, 0.5), 6)
    )


@glyph
def footnote(main, trim):
    return page("M-34,-46L18,-46M-34,-28L34,-28M-34,-10L34,-10M-34,14L-4,14M2,42L34,42") + place(
        facet_star(27, EMBER, 0.32, 6), -22, 42
    )


@glyph
def marginalia(main, trim):
    """A page on which somebody has written."""
    written = page("M-12,-46L18,-46M-12,-28L34,-28M-12,-10L34,-10M-12,8L34,8") + line("M-38,-48L-38,10", EMBER, 7)
    return written + place(pencil(), 20, 8, 0.88, 218)


@glyph
def quotes(main, trim):
    mark = cut("M18,-26C-8,-18 -18,0 -16,16C-14,34 14,34 16,14C16,2 6,-4 -2,-2C0,-10 8,-16 20,-18Z", PAPER)
    places = ((-40, -40, 0.95), (18, -2, 1.15), (-46, 46, 0.8))
    return "".join(place(mark + place(mark, 36, 0), *where, 8) for where in places)


@glyph
def umbrella(main, trim):
    return (
        line("M0,-66L0,50C0,72 28,72 28,50", WOOD, 8)
        + fold("M0,-62C-46,-60 -78,-30 -80,8L-54,-4L-27,8L0,-4Z", EMBER)
        + fold("M0,-62C-18,-50 -27,-20 -27,8L0,-4Z", light(EMBER, 0.4), 0)
        + line("M-52,28L-58,46M-26,42L-32,60M58,26L52,44", MOON, 7)
    )


@glyph
def scissors(main, trim):
    half = cut("M-11,14L-5,-80L13,14Z", light(STEEL, 0.5)) + sheet("M-5,-80L13,14L2,14Z", STEEL)
    half += line("M0,14L0,26a17,20 0 1,0 1,0", EMBER, 10)
    return place(half, -6, 0, 1, 24) + place(half, 6, 0, 1, -24) + disc(0, 4, 6, LAMP)


@glyph
def coupon(main, trim):
    """Cut along the dots."""
    return (
        place(cut("M-56,-50L62,-50L62,-2L-56,-2Z", PAPER), 0, -6, 1, -8)
        + cut("M-56,6L62,6L62,58L-56,58Z", dark(PAPER, 0.12))
        + line("M-50,-1L-40,-2M-26,-3L-16,-4", EMBER, 6)
        + place(scissors(main, trim), 26, 0, 0.66, -90)
    )


@glyph
def clapper(main, trim):
    stripes = "".join(sheet(f"M{x},-10L{x + 18},-10L{x + 8},10L{x - 10},10Z", PAPER) for x in (-56, -20, 16, 52))
    bar = cut("M-72,-10L72,-10L72,10L-72,10Z", INK) + stripes
    board = cut("M-72,-12L72,-12L72,64L-72,64Z", BLOT) + line("M-54,30L54,30M-10,30L-10,56", MOON, 5)
    return board + bar + place(bar, -4, -38, 1, -18)


@glyph
def log(main, trim):
    """In two."""
    half = cut("M0,-62L-34,-54L-58,-26L-62,10L-44,44L0,62Z", WOOD)
    half += sheet("M0,-50L-28,-42L-47,-20L-50,8L-36,34L0,50Z", KRAFT)
    half += line("M0,-32L-20,-24L-32,0L-22,22L0,32M0,-14L-12,0L0,14", dark(KRAFT, 0.4), 5)
    return place(half, -10, 6, 1, -12) + place(half, 12, 6, 1, 14, -1)


@glyph
def trunk(main, trim):
    bark = "M{0},-52L{0},-10M{1},-30L{1},34M{0},16L{0},58"
    bark = bark.format(-30, -14) + bark.format(14, 30)
    return fold("M0,-78L-44,-72L-48,70L0,78Z", WOOD) + line(bark, dark(WOOD, 0.5), 5)


@glyph
def cardboard(main, trim):
    """Corrugated."""
    box = "#c99a62"
    waves = "M-62,{0}" + "l10,-14l10,14" * 6
    boards = (cut(f"M-64,{y}L60,{y}L60,{y + 12}L-64,{y + 12}Z", box) for y in (-56, -26, 4, 34))
    return place("".join(boards) + "".join(line(waves.format(y), dark(box, 0.3), 6) for y in (-28, 2, 32)), turn=-8)


@glyph
def chapter(main, trim):
    lines = "M-62,{0}C-46,{1} -28,{1} -12,{2}M62,{0}C46,{1} 28,{1} 12,{2}"
    return (
        fold("M0,-34L-84,-44L-84,54L0,64Z", VELVET)
        + fold("M0,-38C-20,-58 -56,-58 -76,-50L-76,44C-56,36 -20,38 0,56Z", PAPER)
        + "".join(line(lines.format(y, y - 5, y + 6), dark(PAPER, 0.45), 5) for y in (-28, -8, 12))
        + fold("M0,-38L-7,-44L-7,76L0,68Z", EMBER, 0)
    )


@glyph
def bookmark(main, trim):
    ribbon = fold("M0,-78L-28,-78L-28,76L0,48Z", EMBER) + line("M-28,-64L28,-64", trim, 6)
    return place(ribbon + place(facet_star(19, LAMP, 0.42, 5), 0, -34), turn=10)


def bottle():
    art = fold("M0,-30L-30,-26L-38,-8L-38,46L0,46Z", TEAL) + fold("M0,-4L-28,-4L-28,26L0,26Z", PAPER, 0)
    return art + fold("M0,-50L-17,-50L-17,-28L0,-28Z", BRASS)


@glyph
def ink(main, trim):
    """Upright, as one carries it: a puddle over a fist looks like a pistol."""
    return place(bottle() + sheet("M0,-2C12,10 12,22 0,22C-12,22 -12,10 0,-2Z", BLOT), 0, 0, 1.3)


@glyph
def inkwell(main, trim):
    """It has fallen over."""
    return place(blot(main, trim), -24, 26, 0.8) + place(bottle(), 22, -14, 0.94, -106)


@glyph
def blot(main, trim):
    splash = (
        "M-8,-54C10,-66 18,-36 34,-40C60,-48 62,-22 46,-10C38,0 74,10 62,28C50,42 30,22 22,38C18,52 22,74 4,70"
        "C-12,66 2,40 -16,36C-32,34 -44,58 -58,46C-72,32 -40,20 -44,4C-48,-10 -76,-20 -62,-34C-46,-46 -26,-20 -20,-32Z"
    )
    drops = "".join(disc(x, y, r, BLOT) for x, y, r in ((58, -58, 9), (-44, -62, 6), (44, 62, 7)))
    return cut(splash, BLOT) + drops + line("M-22,-8C-18,-18 -10,-24 0,-24", light(BLOT, 0.5), 8)


@glyph
def cranes(main, trim):
    tones = ((-34, -34, PAPER), (38, -14, EMBER), (-22, 42, LAMP))
    return "".join(place(GLYPHS["crane"](tone, trim), x, y, 0.56) for x, y, tone in tones)


@glyph
def match(main, trim):
    """Struck."""
    head = place(GLYPHS["flame"]("#ff9a3d", trim), 0, -36, 0.62)
    return place(fold("M0,-24L-6,-24L-6,80L0,80Z", KRAFT) + head, turn=16)


@glyph
def candle(main, trim):
    return (
        fold("M0,0L-22,0L-22,58L0,58Z", PAPER)
        + fold("M0,54L-46,54L-34,74L0,74Z", trim)
        + place(GLYPHS["flame"]("#ff9a3d", trim), 0, -38, 0.62)
    )


@glyph
def crested(main, trim):
    """Royal paper."""
    return page("M-30,40L30,40M-30,56L10,56") + fold("M0,-48L-12,-18L-36,-40L-28,18L0,18Z", VELVET, 0)


@glyph
def foxed(main, trim):
    """Old, damp and spotted."""
    places = ((-30, -40, 9), (16, -20, 13), (-22, 8, 7), (26, 34, 8), (-18, 44, 14), (6, 8, 4))
    spots = "".join(disc(*where, "#b0743a", 0.8) for where in places)
    return place(page("M-34,-52L16,-52M-34,-34L34,-34M-34,-4L34,-4M-34,26L34,26") + spots, turn=6)


@glyph
def blotter(main, trim):
    return place(page("") + place(blot(main, trim), 0, 4, 0.56), turn=6)


@glyph
def unfolded(main, trim):
    """It was a crane."""
    creases = "M-56,-56L56,56M56,-56L-56,56M0,-56L0,56M-56,0L56,0M-56,-20L-20,-56M56,20L20,56"
    square = cut("M-56,-56L56,-56L56,56L-56,56Z", PAPER) + sheet("M0,0L56,-56L56,56Z", dark(PAPER, 0.16))
    return place(square + line(creases, dark(PAPER, 0.35), 4), turn=14)


@glyph
def silhouette(main, trim):
    face = "M-20,-36C-2,-50 24,-40 24,-18L34,0L24,4L26,14L20,18L20,28L4,30L8,50L-28,50L-22,22C-36,4 -36,-22 -20,-36Z"
    frame = fold("M0,-74L-40,-62L-58,-24L-58,24L-40,62L0,74Z", trim)
    return frame + fold("M0,-62L-33,-52L-47,-20L-47,20L-33,52L0,62Z", PAPER, 0, 0.1) + sheet(face, INK)


@glyph
def weight(main, trim):
    grip = line("M-18,-34C-34,-78 34,-78 18,-34", dark(STEEL, 0.4), 13)
    return grip + fold("M0,-36L-36,-36L-58,66L0,66Z", dark(STEEL, 0.5)) + place(facet_star(24, trim), 0, 18)


@glyph
def swipe(main, trim):
    """Two cards that were somebody else's."""
    card = cut("M-25,-38L25,-38L25,38L-25,38Z", VELVET) + place(facet_star(17, LAMP, 0.42, 4))
    return place(card, -30, -32, 1, -20) + place(card, 12, -40, 1, 6) + place(palm(PAPER), 10, 22, 0.8, -8)


@glyph
def hush(main, trim):
    """Before a mouth: alone, a raised finger looks like an insult."""
    lips = cut("M-50,-42C-32,-56 -18,-62 -5,-54C8,-62 22,-56 40,-42C24,-24 10,-20 -5,-20C-20,-20 -34,-24 -50,-42Z", ROSE)
    return lips + line("M-46,-42Q-5,-36 36,-42", dark(ROSE, 0.5), 4) + place(hand(), -6, -76, 1.25)


@glyph
def anchor(main, trim):
    return (
        line("M0,-62a13,13 0 1,0 1,0", trim, 9)
        + fold("M0,-38L-8,-38L-8,68L0,74Z", light(STEEL, 0.4))
        + fold("M0,74C-40,70 -60,44 -62,14L-78,24L-56,-16L-34,22L-48,16C-46,38 -26,54 0,56Z", light(STEEL, 0.4))
        + line("M-32,-22L32,-22", WOOD, 11)
    )


@glyph
def stool(main, trim):
    legs = line("M-34,-6L-48,66M34,-6L48,66M-42,36L42,36", WOOD, 11)
    return legs + fold("M0,-34L-50,-34L-58,-18L-50,-4L0,-4Z", EMBER)


@glyph
def mirror(main, trim):
    return place(
        fold("M0,20L-8,30L-8,78L0,82Z", trim)
        + fold("M0,-80L-34,-70L-52,-36L-46,4L-20,32L0,38Z", trim)
        + fold("M0,-66L-27,-58L-40,-32L-36,0L-16,22L0,26Z", "#cfeaf0", 0, 0.12)
        + line("M-24,-18L8,-50M-14,4L24,-34", PAPER, 7),
        turn=14,
    )


@glyph
def hinge(main, trim):
    screws = "".join(disc(x, y, 6, dark(STEEL, 0.7)) for x in (-40, 40) for y in (-36, 0, 36))
    leaf = fold("M0,-58L-56,-50L-64,0L-56,50L0,58Z", light(STEEL, 0.3))
    return leaf + fold("M0,-70L-11,-70L-11,70L0,70Z", EMBER) + screws


@glyph
def bone(main, trim):
    ends = ((-12, -56), (12, -56), (-12, 56), (12, 56))
    knuckles = "".join(disc(x, y, 18, PAPER) for x, y in ends)
    return place(knuckles + fold("M0,-60L-11,-52L-11,52L0,60Z", PAPER), turn=40)


@glyph
def bowl(main, trim):
    steam = line("M-26,-66C-38,-52 -14,-44 -26,-28M4,-72C-8,-56 16,-46 4,-30M34,-66C22,-52 46,-44 34,-28", PAPER, 7)
    soup = fold("M0,-18L-62,-18L-74,-10L0,-4Z", LAMP, 0)
    return steam + fold("M0,-12L-72,-12C-70,28 -46,52 -26,58L-26,68L0,68Z", TEAL) + soup


# Equipment


@glyph
def tray(main, trim):
    """Somebody has put his tea on it."""
    stain = "M{},{}a22,20 0 1,0 1,0"
    return (
        line("M-70,-18L-84,-18L-84,18L-70,18M70,-18L84,-18L84,18L70,18", trim, 8)
        + fold("M0,-58L-52,-58L-74,-38L-74,38L-52,58L0,58Z", light(STEEL, 0.5))
        + fold("M0,-46L-46,-46L-62,-31L-62,31L-46,46L0,46Z", STEEL, 0, 0.14)
        + line(stain.format(-16, -24), WOOD, 6, 0.85)
        + line(stain.format(24, -4), WOOD, 5, 0.6)
    )


@glyph
def letteraxe(main, trim):
    """For one very thick letter."""
    return place(ICONS["letter"](), 22, 24, 1.9, 8) + place(PROPS["axe"](main, trim), -34, 26, 0.9, 14)


@glyph
def hatpin(main, trim):
    """Jewellery, or a sword."""
    return place(
        fold("M0,88L-5,70L-4,-50L0,-50Z", light(STEEL, 0.3))
        + fold("M0,-44L-20,-48L-16,-36L0,-34Z", trim)
        + disc(2, -65, 22, INK, 0.26)
        + disc(0, -68, 22, "#fbeee6")
        + sheet("M0,-90C29,-89 29,-47 0,-46Z", "#d9bfc4")
        + disc(-8, -76, 5, "#ffffff"),
        turn=42,
    )


@glyph
def cuirass(main, trim):
    """Cardboard: this side up."""
    box = "#c99a62"
    return (
        fold("M0,-46L-26,-62L-64,-48L-58,-8L-44,-12L-46,62L0,66Z", box)
        + line("M-26,-60L0,-44L26,-60", dark(box, 0.4), 6)
        + sheet("M-46,30L46,30L46,46L-46,46Z", PAPER, 0.75)
        + line("M-18,18L-18,-20M-28,-9L-18,-21L-8,-9M18,18L18,-20M8,-9L18,-21L28,-9", VELVET, 6)
    )


@glyph
def slingbow(main, trim):
    """A ruler, a rubber band and a pencil."""
    ruler = cut("M-76,4C-52,-42 52,-42 76,4L62,12C42,-22 -42,-22 -62,12Z", KRAFT)
    ticks = line("M-50,-16L-45,-8M-26,-26L-23,-17M0,-30L0,-20M26,-26L23,-17M50,-16L45,-8", INK, 4)
    return place(line("M-68,8L0,56L68,8", "#e0527a", 6) + pencil() + ruler + ticks, 0, 0, 1, 38)


@glyph
def newshat(main, trim):
    """Yesterday's paper, with rivets."""
    return (
        fold("M0,-74L-74,24L0,24Z", PAPER)
        + line("M-12,-36L12,-36M-26,-18L26,-18M-40,0L40,0", dark(PAPER, 0.45), 5)
        + fold("M0,16L-74,16L-74,50L0,50Z", light(PAPER, 0.3))
        + "".join(disc(x, 33, 6, BRASS) for x in (-56, -28, 0, 28, 56))
    )


@glyph
def clover(main, trim):
    leaf = fold("M0,0C-8,-10 -34,-22 -30,-42C-26,-58 -6,-56 0,-44Z", "#4f9a48")
    leaves = "".join(place(leaf, 0, -12, 1, turn) for turn in (45, 135, 225, 315))
    return line("M0,-12C4,30 14,50 34,70", "#3b7a3a", 8) + leaves


@glyph
def binder(main, trim):
    """A ring that holds pages."""
    ring = "M0,-70a34,34 0 1,0 1,0"
    leaf = page("M-30,10L34,10M-30,28L34,28M-30,46L20,46")
    sheets = place(leaf, 8, 18, 0.84, 10) + place(leaf, -2, 18, 0.84, -4)
    ring = line(ring, INK, 15, 0.3) + line(ring, BRASS, 12)
    return sheets + disc(-2, -14, 9, INK) + ring + line("M-30,-48C-26,-60 -14,-67 -2,-68", light(BRASS, 0.6), 5)


@glyph
def rod(main, trim):
    """With its curtain."""
    cloth = "".join(place(fold("M0,-36L-16,-36L-18,50L0,58Z", VELVET), x) for x in (-34, 0, 34))
    pole = line("M-76,-42L76,-42", WOOD, 12) + disc(-78, -42, 12, trim) + disc(78, -42, 12, trim)
    return place(cloth + pole, 0, 4, 1, -14)


@glyph
def offcut(main, trim):
    """The end of a curtain. The tailor hasn't even finished cutting."""
    cloth = fold("M0,-62L-30,-66C-34,-30 -46,10 -62,44L-48,60L-38,42L-26,64L-14,46L0,66Z", VELVET)
    folds = line("M-18,-40L-32,30M16,-40L30,30", dark(VELVET, 0.35), 5)
    hem = cut("M-36,-76L34,-76L38,-58L-38,-58Z", LAMP)
    return place(cloth + folds + hem, -6, -4, 1.02) + place(scissors(main, trim), 42, 44, 0.66, -42)


@glyph
def hushboots(main, trim):
    """On cotton wool."""
    balls = ((-50, 56, 17, 0.16), (58, 58, 17, 0.24), (-26, 62, 19, 0), (34, 64, 19, 0.16), (4, 66, 20, 0))
    wool = "".join(disc(x, y, r, dark(PAPER, shade)) for x, y, r, shade in balls)
    return place(GLYPHS["boots"]("#7b4fa0", LAMP), -2, -12) + wool


# Items


@glyph
def honeytea(main, trim):
    steam = line("M-38,-72C-50,-58 -26,-50 -38,-34M-8,-76C-20,-62 4,-52 -8,-36", dark(KRAFT, 0.2), 7)
    dipper = line("M58,-76L30,-22", WOOD, 8) + place(fold("M0,-18L-13,-12L-15,4L0,16Z", LAMP), 28, -20, 1, 28)
    handle = line("M44,4C84,-2 80,44 36,40", TEAL, 11)
    cup = fold("M0,-14L-56,-14C-54,24 -44,46 -26,54L0,54Z", TEAL) + fold("M0,-20L-56,-20L-50,-6L0,-2Z", LAMP, 0)
    honey = sheet("M-40,-8C-40,10 -36,22 -30,22C-24,22 -26,8 -20,8C-14,8 -16,16 -10,16C-4,16 -6,-4 -6,-4Z", LAMP)
    return steam + dipper + handle + cup + honey + fold("M0,54L-66,54L-50,68L0,70Z", PAPER)


@glyph
def confetti(main, trim):
    """What is in it cannot wait."""
    places = ((-64, -40), (-40, -66), (-8, -72), (76, -30), (70, 10), (-76, 4), (62, 52), (-66, 54), (22, -50))
    tones = (EMBER, LAMP, "#7cc04a", MOON, "#a044b8")
    scrap = "M-9,-6L9,-6L9,6L-9,6Z"
    paper = "".join(place(cut(scrap, tones[i % 5]), x, y, 1, 37 * i + 20) for i, (x, y) in enumerate(places))
    return place(GLYPHS["bomb"]("#3c4a68", trim), -2, 4, 0.92) + paper


@glyph
def endings(main, trim):
    """Three of them."""

    def leaf(tone):
        cover = fold("M0,-70L-46,-70L-46,66L0,66Z", tone) + fold("M0,-42L-32,-42L-32,6L0,6Z", PAPER, 0)
        title = line("M-20,-28L20,-28M-20,-10L8,-10", dark(PAPER, 0.5), 5)
        return cover + title + place(facet_star(17, PAPER, 0.42, 5), 0, 36)

    fan = ((-32, 6, -22, TEAL), (32, 6, 22, "#4f76c0"), (0, 0, 0, EMBER))
    return "".join(place(leaf(tone), x, y, 0.9, turn) for x, y, turn, tone in fan)


@glyph
def ellipsis(main, trim):
    """Nobody says a word."""
    bubble = cut("M-58,-52L58,-52L74,-36L74,22L58,38L-8,38L-34,70L-36,38L-58,38L-74,22L-74,-36Z", PAPER)
    shade = sheet("M0,-52L58,-52L74,-36L74,22L58,38L0,38Z", dark(PAPER, 0.12))
    return bubble + shade + "".join(disc(x, -7, 12, EMBER) for x in (-38, 0, 38))


@glyph
def tickle(main, trim):
    """A sole, and no mercy."""
    skin = "#e2a878"
    places = ((-33, -52, 15), (-10, -64, 11), (8, -62, 10), (24, -54, 9), (38, -42, 8))
    toes = "".join(disc(*where, skin) for where in places)
    sole = cut("M-46,-34C-30,-50 30,-46 42,-26C48,0 26,14 26,40C26,76 -26,78 -28,42C-28,16 -52,0 -46,-34Z", skin)
    shade = sheet("M2,-44C26,-42 40,-34 42,-26C48,0 26,14 26,40C26,62 12,70 0,69Z", dark(skin, 0.16))
    return place(toes + sole + shade, -16, 0, 1, -8) + place(GLYPHS["feather"]("#4fb0a0", trim), 36, 14, 0.82, 8)


@glyph
def stagekey(main, trim):
    """It opens the biscuit cupboard, too."""
    crumbs = "".join(disc(x, y, 4, WOOD) for x, y in ((-10, -8), (8, -10), (-2, 6), (12, 8), (-14, 10)))
    biscuit = cut(star(30, 0.88, 12), "#d9a25e") + disc(0, 0, 21, light("#d9a25e", 0.2)) + crumbs
    string = line("M8,-46C-30,-50 -44,-16 -42,14", EMBER, 6)
    return place(GLYPHS["key"](EMBER, trim), 20, 0, 1.02, 14) + string + place(biscuit, -42, 38)


@glyph
def sixes(main, trim):
    """On every side."""

    def face(x, y, right, down):
        spots = [(i, j) for i in (-0.5, 0.5) for j in (-0.6, 0, 0.6)]
        where = [[start + i * right[k] + j * down[k] for k, start in enumerate((x, y))] for i, j in spots]
        return "".join(disc(*spot, 6, PAPER) for spot in where)

    die = cut("M0,-62L-54,-34L-54,32L0,64L54,32L54,-34Z", light(EMBER, 0.2))
    die += sheet("M0,-4L-54,-34L-54,32L0,64Z", EMBER) + sheet("M0,-4L54,-34L54,32L0,64Z", dark(EMBER, 0.35))
    die += face(0, -33, (27, 14), (-31, 16)) + face(-27, 14, (27, 15), (0, 33)) + face(27, 14, (27, -15), (0, 33))
    return place(die, -30, -26, 0.7, -14) + place(die, 24, 20, 0.86, 10)


@glyph
def interval(main, trim):
    """Fifteen minutes: time for an ice."""
    ding = line("M-66,-44C-78,-30 -80,-14 -78,0M40,-62C50,-58 56,-52 60,-44", EMBER, 7)
    scoop = disc(0, -4, 19, "#f3a7b8") + sheet("M0,-23C26,-22 26,14 0,15Z", "#d98598") + disc(-2, -24, 6, EMBER)
    ice = fold("M0,8L-17,8L0,58Z", "#d9a25e") + scoop
    return ding + place(GLYPHS["bell"](LAMP, BRASS), -16, 0, 0.98, -10) + place(ice, 50, 22, 1, 12)
