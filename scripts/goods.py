"""Things that players own, as their items show them and as they stand beside amounts and prices."""
from pictures import Picture, box, disc, line, mix, polygon
from ui_style import brass

SIZE = 72
# Colours of metal and cloth, by an item's worth.
WORTH = [("9AA0A8", "4A5058"), ("D6DEE8", "6B7688"), ("A9E6C8", "2F7A58"), ("FFE9A8", "B58F4B"), ("BCD4FF", "3F66B0"),
         ("E3BEFF", "7A3FA8"), ("FFC0A8", "B4493A")]


class Drawing(Picture):
    def stroke(self, x0, y0, x1, y1, width, color):
        return self.paint(line(x0, y0, x1, y1, width + 3), "ink").paint(line(x0, y0, x1, y1, width), color)

    def blot(self, shape, color):
        return self.paint(lambda x, y: shape(x, y) - 1.5, "ink").paint(shape, color)


def metal(worth):
    top, bottom = WORTH[worth]
    return lambda x, y, d: mix(top, bottom, (x + y - 30) / 90)


def key(p, m):
    p.stroke(30, 42, 58, 14, 7, m).stroke(50, 22, 58, 30, 6, m).stroke(42, 30, 48, 36, 6, m)
    p.blot(disc(23, 49, 14), m).blot(disc(23, 49, 6), "inset").paint(disc(17, 42, 2.6), "white", 0.6)


def soul(p, m):
    p.blot(lambda x, y: min(disc(36, 44, 16)(x, y), polygon((21, 40), (30, 22), (28, 8), (44, 20), (51, 40))(x, y)), m)
    p.paint(disc(36, 46, 8), "white", 0.75).paint(disc(36, 46, 4), "white")


def stele(p, m):
    p.blot(lambda x, y: box(32, 44, 0, radius=10)(x - 20, y - 10), m).blot(lambda x, y: box(48, 10, 0, radius=2)(x - 12, y - 52), "steel")
    for y in (24, 32, 40):
        p.paint(line(30, y, 42, y, 2.6), "ink", 0.65)


def stone(p, m):
    p.blot(polygon((36, 10), (56, 28), (50, 56), (24, 60), (14, 32)), m)
    p.paint(polygon((36, 14), (44, 32), (26, 34)), "white", 0.4).paint(polygon((46, 34), (48, 52), (30, 54)), "ink", 0.25)


def stamp(p, m):
    p.stroke(36, 12, 36, 28, 10, brass(40)).blot(lambda x, y: box(34, 20, 0, radius=3)(x - 19, y - 26), brass(60))
    p.blot(lambda x, y: box(38, 13, 0, radius=2)(x - 17, y - 46), "lacquer_lit").paint(line(23, 52, 49, 52, 2.4), "ivory")


def drawn(shape, worth):
    picture = Drawing(SIZE, SIZE)
    shape(picture, metal(worth))
    return picture
