"""What a skill, a piece of equipment or an item shows: one thing, about 140 tall, around the origin."""

from paper import INK, PAPER, STEEL, WOOD, cut, dark, disc, facet_star, fold, light, line, place, sheet

GLYPHS = {}


def glyph(draw):
    GLYPHS[draw.__name__] = draw
    return draw


@glyph
def slash(main, trim):
    bright = light(main, 0.55)
    return "".join(
        (
            place(
                cut("M-62,46C-30,30 20,-8 62,-62C44,4 0,44 -62,46Z", colour)
                + sheet("M-62,46C-20,34 28,-4 62,-62C36,-10 -8,26 -62,46Z", PAPER),
                x,
                y,
                scale,
            )
            for x, y, scale, colour in ((-14, -22, 0.8, main), (4, 4, 1, bright), (24, 32, 0.7, main))
        )
    )


@glyph
def flame(main, trim):
    return (
        fold("M0,-76C-6,-44 -46,-30 -46,18C-46,50 -24,66 0,68Z", main)
        + fold("M0,-30C-6,-10 -26,2 -26,28C-26,48 -12,58 0,60Z", light(main, 0.45), 0)
        + fold("M0,10C-4,20 -12,26 -12,38C-12,50 -6,54 0,55Z", PAPER, 0)
    )


@glyph
def ward(main, trim):
    bright = light(main, 0.55)
    return (
        fold("M0,-70L-56,-48L-52,14C-46,44 -24,62 0,74Z", trim)
        + fold("M0,-56L-44,-38L-41,12C-36,36 -18,50 0,60Z", main, 0)
        + place(facet_star(30, bright, 0.36, 4), 0, -2)
    )


@glyph
def comet(main, trim):
    bright = light(main, 0.55)
    return (
        sheet("M-78,70L6,-42L42,-6Z", main, 0.55)
        + sheet("M-52,74L16,-30L34,-12Z", bright, 0.7)
        + place(facet_star(46, PAPER, 0.42, 5), 28, -26, 1, 12)
    )


@glyph
def bolt(main, trim):
    bright = light(main, 0.55)
    return (
        cut("M14,-78L-38,8L-4,8L-18,78L40,-16L6,-16L30,-78Z", main)
        + sheet("M14,-78L-38,8L-26,8L20,-78Z", bright)
        + sheet("M-4,8L-18,78L-4,56L8,8Z", bright)
    )


@glyph
def heart(main, trim):
    bright = light(main, 0.55)
    return fold("M0,-34C-14,-66 -66,-62 -64,-16C-62,20 -26,44 0,66Z", main) + sheet(
        "M-48,-22C-48,-40 -34,-48 -22,-44C-34,-36 -40,-28 -42,-14Z", bright
    )


@glyph
def leaf(main, trim):
    return "".join(
        (
            place(
                fold("M0,-74C-34,-42 -32,-8 0,20Z", colour) + line("M0,-50L0,28", light(main, 0.6), 3),
                0,
                40,
                0.9,
                r,
            )
            for r, colour in ((-48, dark(main, 0.15)), (48, dark(main, 0.15)), (0, main))
        )
    )


@glyph
def wave(main, trim):
    bright = light(main, 0.55)
    return (
        cut("M-74,54C-66,-20 -20,-66 34,-52C66,-42 66,-6 40,0C46,-22 20,-26 8,-8C-6,16 20,46 74,54Z", main)
        + sheet("M-74,54C-60,4 -24,-38 24,-40C-4,-30 -22,2 -8,54Z", bright)
        + disc(52, -62, 6, PAPER)
        + disc(66, -44, 4, PAPER)
    )


@glyph
def eye(main, trim):
    return (
        cut("M-74,0C-40,-48 40,-48 74,0C40,44 -40,44 -74,0Z", PAPER)
        + sheet("M0,-36C32,-36 56,-22 74,0C56,20 32,33 0,33Z", dark(PAPER, 0.16))
        + disc(0, -1, 30, main)
        + disc(0, -1, 15, INK)
        + disc(-8, -10, 6, PAPER)
        + "".join(
            (
                place(fold("M0,-20L-6,0L0,4Z", trim, 0), x, -48 + abs(x) * 0.35, 1, x * 0.7)
                for x in (-44, -16, 16, 44)
            )
        )
    )


@glyph
def claw(main, trim):
    bright = light(main, 0.55)
    return "".join(
        (
            place(
                cut("M-10,-70C10,-30 10,20 -6,72C-22,20 -24,-30 -10,-70Z", colour)
                + sheet("M-10,-70C0,-30 0,20 -6,72C4,20 4,-30 -10,-70Z", PAPER),
                x,
                abs(x) * 0.3,
                1,
                16,
            )
            for x, colour in ((-38, main), (0, bright), (38, main))
        )
    )


@glyph
def arrow(main, trim):
    bright = light(main, 0.55)
    return place(
        fold("M0,-80L-26,-40L-9,-44L-9,40L0,36Z", bright) + fold("M0,24L-20,40L-20,76L0,58Z", main),
        0,
        0,
        1,
        40,
    )


@glyph
def wing(main, trim):
    bright = light(main, 0.55)
    return "".join(
        (
            place(
                cut("M0,0C20,-14 60,-20 86,-10C66,8 30,14 0,12Z", colour),
                -46,
                42,
                1.15 - i * 0.06,
                -8 - i * 19,
            )
            for i, colour in enumerate((dark(main, 0.15), main, light(main, 0.15), light(main, 0.35), bright))
        )
    ) + disc(-44, 46, 11, trim)


@glyph
def rock(main, trim):
    bright = light(main, 0.55)
    return (
        fold("M0,-70L-30,-24L-44,-30L-72,56L0,66Z", main)
        + sheet("M0,-70L-30,-24L-14,-32L0,-16L14,-32L26,-26Z", PAPER)
        + sheet("M0,-70L0,-16L14,-32L26,-26Z", dark(PAPER, 0.18))
        + cut("M-60,64L-40,36L-18,66Z", bright)
        + cut("M22,66L42,42L64,66Z", dark(main, 0.4))
    )


@glyph
def frost(main, trim):
    bright = light(main, 0.55)
    return "".join(
        (
            place(fold("M0,-74L-8,-60L-4,-46L-18,-56L-18,-44L-4,-32L-5,0L0,0Z", bright, 0.2), 0, 0, 1, r)
            for r in range(0, 360, 60)
        )
    ) + place(facet_star(16, main, 0.6, 6))


@glyph
def moon(main, trim):
    bright = light(main, 0.55)
    return (
        cut("M20,-70C-40,-66 -66,-10 -46,32C-28,70 24,80 56,46C8,50 -24,2 20,-70Z", bright)
        + sheet("M56,46C24,80 -28,70 -46,32C-20,60 20,62 56,46Z", main)
        + place(facet_star(22, PAPER, 0.4, 4), 38, -20)
    )


@glyph
def sun(main, trim):
    bright = light(main, 0.55)
    return (
        "".join(
            (
                place(fold("M0,-78L-10,-44L0,-38Z", trim if i % 2 else bright, 0.2), 0, 0, 1, i * 30)
                for i in range(12)
            )
        )
        + disc(3, 4, 40, INK, 0.25)
        + disc(0, 0, 40, main)
        + sheet("M0,-40C54,-38 54,38 0,40Z", dark(main, 0.2))
        + disc(0, 0, 29, trim)
        + sheet("M0,-29C39,-28 39,28 0,29Z", dark(trim, 0.2))
        + place(facet_star(24, bright, 0.42, 4), 0, 0)
    )


@glyph
def drop(main, trim):
    bright = light(main, 0.55)
    return fold("M0,-76C-16,-40 -48,-8 -48,24C-48,54 -24,70 0,70Z", main) + sheet(
        "M-32,22C-30,44 -18,54 -6,56C-18,42 -22,30 -20,14Z", bright
    )


@glyph
def crane(main, trim):
    bright = light(main, 0.55)
    return (
        cut("M-8,10L-74,-62L-28,-56L16,-14Z", bright)
        + cut("M-4,8L10,-78L46,-30L24,14Z", main)
        + sheet("M10,-78L46,-30L24,14L18,-8Z", dark(main, 0.25))
        + cut("M-34,24L30,0L20,52L-8,60Z", PAPER)
        + sheet("M30,0L20,52L-8,60L4,24Z", dark(PAPER, 0.2))
        + cut("M26,6L66,-30L80,-14L62,-18L28,28Z", PAPER)
        + cut("M-20,30L-76,44L-10,52Z", bright)
    )


@glyph
def mask(main, trim):
    bright = light(main, 0.55)
    return (
        fold("M0,-54L-30,-62L-66,-50C-70,0 -46,52 0,68Z", bright)
        + sheet("M-48,-16C-38,-30 -20,-26 -12,-8C-26,0 -40,-2 -48,-16Z", INK)
        + sheet("M48,-16C38,-30 20,-26 12,-8C26,0 40,-2 48,-16Z", INK)
        + sheet("M-26,26C-10,40 10,40 26,26C16,54 -16,54 -26,26Z", main)
        + fold("M0,-54L-14,-58L0,-22Z", main, 0)
    )


@glyph
def chain(main, trim):
    bright = light(main, 0.55)
    return "".join(
        (
            place(
                f'<ellipse cx="2" cy="4" rx="17" ry="28" fill="none" stroke="{INK}" stroke-opacity=".26" stroke-width="11"/><ellipse cx="0" cy="0" rx="17" ry="28" fill="none" stroke="{colour}" stroke-width="11"/>',
                x,
                y,
                1,
                45,
            )
            for x, y, colour in ((-40, 40, main), (0, 0, bright), (40, -40, main))
        )
    )


@glyph
def spiral(main, trim):
    bright = light(main, 0.55)
    return (
        line(
            "M-60,30C-70,-30 -20,-70 28,-54C66,-40 66,16 26,28C-8,36 -28,4 -8,-14C6,-24 22,-14 18,0",
            INK,
            17,
            0.25,
        )
        + line(
            "M-62,27C-72,-33 -22,-73 26,-57C64,-43 64,13 24,25C-10,33 -30,1 -10,-17C4,-27 20,-17 16,-3",
            main,
            15,
        )
        + line("M-66,18C-66,-33 -22,-67 20,-57", bright, 6)
        + line("M-40,58L30,58M-10,74L52,74", bright, 7)
    )


@glyph
def bell(main, trim):
    bright = light(main, 0.55)
    return (
        fold("M0,-56C-34,-56 -36,-20 -40,10L-56,40L0,46Z", main)
        + fold("M0,30L-52,28L-60,42L0,48Z", trim, 0)
        + disc(0, 56, 12, trim)
        + fold("M0,-74L-10,-68L-8,-54L0,-54Z", trim)
        + sheet("M-22,-34C-28,-20 -28,0 -32,18L-22,18C-20,0 -20,-20 -14,-38Z", bright)
    )


@glyph
def armour(main, trim):
    return (
        fold("M0,-46L-26,-62L-64,-48L-58,-8L-44,-12L-46,58L0,70Z", STEEL)
        + fold("M0,-20L-30,-30L-34,30L0,46Z", main, 0)
        + line("M-26,-60L0,-44L26,-60", trim, 6)
        + place(facet_star(17, light(trim, 0.4), 0.4, 4), 0, 4)
    )


@glyph
def boots(main, trim):
    return "".join(
        (
            place(
                cut("M-20,-62L18,-62L16,14L52,34L52,52L-24,52Z", colour)
                + sheet("M2,-62L18,-62L16,14L52,34L52,52L30,52L4,22Z", dark(colour, 0.25))
                + line("M-20,-58L18,-58", trim, 8)
                + sheet("M-26,50L54,50L54,60L-26,60Z", dark(WOOD, 0.4)),
                x,
                y,
                0.95,
            )
            for x, y, colour in ((-30, -10, dark(main, 0.2)), (10, 8, main))
        )
    )


@glyph
def ring(main, trim):
    bright = light(main, 0.55)
    return (
        f'<circle cx="3" cy="26" r="40" fill="none" stroke="{INK}" stroke-opacity=".26" stroke-width="15"/><circle cx="0" cy="22" r="40" fill="none" stroke="{trim}" stroke-width="15"/>'
        + line("M-39,14C-36,-4 -20,-16 0,-17", light(trim, 0.5), 5)
        + fold("M0,-74L-26,-66L-38,-46L0,-8Z", light(main, 0.25))
        + fold("M0,-74L-16,-50L0,-8Z", bright, 0)
        + sheet("M-38,-46L38,-46L26,-66L-26,-66Z", PAPER, 0.35)
    )


@glyph
def amulet(main, trim):
    bright = light(main, 0.55)
    return (
        line("M-50,-74C-40,-20 -16,-4 0,0C16,-4 40,-20 50,-74", trim, 6)
        + fold("M0,-8L-30,8L-30,42L0,66Z", trim)
        + fold("M0,2L-20,14L-20,38L0,54Z", main, 0)
        + fold("M0,2L-8,26L0,54Z", bright, 0)
    )


@glyph
def helmet(main, trim):
    return (
        fold("M0,-56C-44,-56 -58,-20 -56,14L-56,56L-32,66L-30,18L-8,10L-5,38L0,42Z", STEEL)
        + fold("M0,-60L-7,-58L-7,10L0,14Z", trim, 0)
        + line("M-54,8C-34,-4 -20,-6 -7,-6M54,8C34,-4 20,-6 7,-6", trim, 6)
        + cut("M-4,-56C-20,-88 30,-98 62,-78C44,-72 52,-60 34,-58C30,-50 14,-50 4,-52Z", main)
    )


@glyph
def cloak(main, trim):
    return (
        fold("M0,-50L-20,-62C-40,-40 -54,10 -66,58L-40,66L-24,54L0,68Z", main)
        + line("M-34,-10L-44,54M-16,0L-20,50", dark(main, 0.3), 4)
        + fold("M0,-52L-24,-64L-32,-44L0,-28Z", PAPER)
        + fold("M0,-42L-10,-32L0,-22Z", trim)
    )


@glyph
def scroll(main, trim):
    return (
        cut("M-42,-52L42,-52L42,52L-42,52Z", PAPER)
        + sheet("M0,-52L42,-52L42,52L0,52Z", dark(PAPER, 0.1))
        + line("M-26,-24L26,-24M-26,-6L26,-6M-26,12L10,12", dark(PAPER, 0.4), 5)
        + "".join(
            (
                cut(f"M-56,{y}L56,{y}L56,{y + 18}L-56,{y + 18}Z", light(trim, 0.1))
                + sheet(f"M-56,{y + 10}L56,{y + 10}L56,{y + 18}L-56,{y + 18}Z", dark(trim, 0.25))
                for y in (-66, 48)
            )
        )
        + place(facet_star(18, main, 0.6, 6), 22, 30)
    )


@glyph
def pouch(main, trim):
    return (
        fold("M0,-34L-22,-34C-60,-4 -70,60 0,64Z", main)
        + fold("M0,-40L-24,-64L-12,-60L0,-68Z", light(main, 0.2))
        + line("M-24,-36L24,-36", trim, 9)
        + disc(0, 18, 20, trim)
        + disc(0, 18, 14, light(trim, 0.4))
        + place(fold("M0,-9L-6,0L0,9Z", dark(trim, 0.1), 0), 0, 18)
    )


@glyph
def bomb(main, trim):
    return (
        disc(-3, 18, 46, INK, 0.26)
        + disc(-6, 14, 46, dark(main, 0.5))
        + sheet("M-6,-32C54,-30 54,58 -6,60Z", dark(main, 0.7))
        + cut("M8,-34L26,-22L18,-8L-2,-20Z", STEEL)
        + line("M20,-28C30,-50 44,-50 50,-60", light(WOOD, 0.3), 6)
        + place(facet_star(22, "#ffcf5c", 0.4, 6), 52, -62)
        + sheet("M-40,4C-36,-14 -24,-20 -12,-22C-24,-12 -30,-2 -30,10Z", light(main, 0.3))
    )


@glyph
def key(main, trim):
    return (
        f'<circle cx="3" cy="-36" r="25" fill="none" stroke="{INK}" stroke-opacity=".26" stroke-width="13"/>'
        + cut("M-7,-18L7,-18L7,72L-7,72Z", trim)
        + cut("M7,36L32,36L32,50L20,50L20,56L28,56L28,70L7,70Z", dark(trim, 0.2))
        + f'<circle cx="0" cy="-40" r="25" fill="none" stroke="{trim}" stroke-width="13"/>'
        + place(facet_star(14, main, 0.5, 4), 0, -40)
    )


@glyph
def feather(main, trim):
    bright = light(main, 0.55)
    return place(
        cut("M0,-80C-34,-50 -34,10 -4,44L4,44C30,10 30,-50 0,-80Z", main)
        + sheet("M0,-80C30,-50 30,10 4,44L0,44Z", dark(main, 0.24))
        + line("M0,-60L0,78", bright, 4)
        + line("M-26,-10L0,12M-24,-34L0,-14M24,-16L0,6", bright, 3),
        0,
        0,
        1,
        28,
    )


@glyph
def dice(main, trim):
    return (
        cut("M0,-62L-54,-34L-54,32L0,64L54,32L54,-34Z", PAPER)
        + sheet("M0,-4L-54,-34L-54,32L0,64Z", main)
        + sheet("M0,-4L54,-34L54,32L0,64Z", dark(main, 0.35))
        + disc(0, -34, 8, main)
        + "".join((disc(x, y, 7, PAPER) for x, y in ((-38, 2), (-16, 32), (27, 14))))
    )
