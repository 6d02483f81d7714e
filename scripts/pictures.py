"""What the scripts that draw the sample's pictures have in common: shapes, a canvas and atlases.

Shapes are functions of a place that tell how far outside it is (negative: inside), y downwards, in units of the
screen; pictures are drawn `Picture.scale` times as large.
"""
import functools
import math
import pathlib
import struct
import subprocess
import zlib

COLORS = {}  # names of colours; scripts add their own


def rgb(color):
    if isinstance(color, tuple):
        return color
    digits = COLORS.get(color, color)
    return tuple(int(digits[i:i + 2], 16) for i in (0, 2, 4))


def mix(a, b, t):
    t = min(1, max(0, t))
    return tuple(x + (y - x) * t for x, y in zip(rgb(a), rgb(b)))


def box(width, height, inset=0, notch=0, radius=0):
    """A box whose corners are cut out (notch) or rounded (radius)."""
    def distance(x, y):
        dx = abs(x - width / 2) - (width / 2 - inset)
        dy = abs(y - height / 2) - (height / 2 - inset)
        if radius:
            qx, qy = dx + radius, dy + radius
            return math.hypot(max(qx, 0), max(qy, 0)) + min(max(qx, qy), 0) - radius
        if not notch:
            return max(dx, dy)
        # An inner outline keeps its distance from the cut corner, too.
        return max(dx, dy, notch + inset - math.hypot(dx - inset, dy - inset))
    return distance


def disc(cx, cy, r):
    return lambda x, y: math.hypot(x - cx, y - cy) - r


def diamond(cx, cy, r):
    return lambda x, y: (abs(x - cx) + abs(y - cy) - r) * 0.7071


def line(x0, y0, x1, y1, width):
    dx, dy = x1 - x0, y1 - y0
    length = dx * dx + dy * dy

    def distance(x, y):
        t = min(1, max(0, ((x - x0) * dx + (y - y0) * dy) / length))
        return math.hypot(x - x0 - dx * t, y - y0 - dy * t) - width / 2
    return distance


def polygon(*points):
    sides = list(zip(points, points[1:] + points[:1]))

    def distance(x, y):
        nearest, inside = math.inf, False
        for (x0, y0), (x1, y1) in sides:
            dx, dy = x1 - x0, y1 - y0
            t = min(1, max(0, ((x - x0) * dx + (y - y0) * dy) / (dx * dx + dy * dy)))
            nearest = min(nearest, math.hypot(x - x0 - dx * t, y - y0 - dy * t))
            if (y0 > y) != (y1 > y) and x < x0 + (y - y0) * dx / dy:
                inside = not inside
        return -nearest if inside else nearest
    return distance


class Picture:
    scale = 1

    def __init__(self, width, height):
        self.width, self.height = width, height
        self.columns, self.rows = round(width * self.scale), round(height * self.scale)
        self.pixels = [[0.0, 0.0, 0.0, 0.0] for _ in range(self.columns * self.rows)]

    def paint(self, shape, color, alpha=1, soft=0, within=None):
        """Covers the shape; colour and alpha may be functions of place and distance. Where a shape is small, telling
        the rectangle it lies within (left, top, right, bottom) saves time."""
        scale = self.scale
        left, top, right, bottom = within or (0, 0, self.width, self.height)
        for row in range(max(0, int(top * scale)), min(self.rows, math.ceil(bottom * scale))):
            y = (row + 0.5) / scale
            for column in range(max(0, int(left * scale)), min(self.columns, math.ceil(right * scale))):
                x = (column + 0.5) / scale
                d = shape(x, y)
                cover = 0.5 - d * scale if not soft else 0.5 - d / soft
                if cover <= 0:
                    continue
                a = min(1, cover) * (alpha(x, y, d) if callable(alpha) else alpha)
                if a <= 0:
                    continue
                r, g, b = rgb(color(x, y, d) if callable(color) else color)
                pixel = self.pixels[row * self.columns + column]
                below = pixel[3] * (1 - a)
                whole = a + below
                for i, channel in enumerate((r, g, b)):
                    pixel[i] = (channel * a + pixel[i] * below) / whole
                pixel[3] = whole
        return self

    def ring(self, shape, width, color, alpha=1):
        """A line along the inside of the shape's edge."""
        return self.paint(lambda x, y: max(shape(x, y), -width - shape(x, y)), color, alpha)


@functools.cache
def build_map_objects():
    root = pathlib.Path(__file__).resolve().parent.parent
    program = root / "build/build_map_objects"
    program.parent.mkdir(exist_ok=True)
    subprocess.run(f"clang++-19 -std=c++20 -O3 -ffast-math -march=native scripts/build_map_objects.cpp -o {program} "
                   f"$(pkg-config --cflags --libs sdl2 SDL2_image) && {program}", shell=True, check=True, cwd=root)
    return root / "build/map_objects"


def built(name, canvas=Picture):
    """Pictures of the model of that name (scripts/build_map_objects.cpp): how it looks, and which parts are dyed."""
    size, data = (build_map_objects() / name).read_bytes().split(b"\n", 1)
    width, height = map(int, size.split())
    pictures = canvas(width, height), canvas(width, height)
    for picture, start in zip(pictures, (0, width * height * 4)):
        picture.pixels = [[*data[i:i + 3], data[i + 3] / 255] for i in range(start, start + width * height * 4, 4)]
    return pictures


def write_png(path, width, height, rows):
    def chunk(kind, data):
        return struct.pack(">I", len(data)) + kind + data + struct.pack(">I", zlib.crc32(kind + data))
    raw = b"".join(b"\0" + bytes(row) for row in rows)
    path.write_bytes(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", struct.pack(">IIBBBBB", width, height, 8, 6, 0, 0, 0)) +
                     chunk(b"IDAT", zlib.compress(raw, 9)) + chunk(b"IEND", b""))


def arrange(pictures, width, gap):
    """Finds a place on one sheet for each named picture; answers the places and the sheet's height."""
    places, x, y, row = {}, 0, 0, 0
    for name, picture in sorted(pictures.items(), key=lambda item: -item[1].rows):
        if x + picture.columns + 2 * gap > width:
            x, y, row = 0, y + row, 0
        places[name] = (x + gap, y + gap)
        x += picture.columns + 2 * gap
        row = max(row, picture.rows + 2 * gap)
    return places, y + row


def write_sheet(path, pictures, places, width, height, gap):
    """Every picture's edge is repeated around it, so that neighbours don't shine through."""
    sheet = [bytearray(width * 4) for _ in range(height)]
    for name, picture in pictures.items():
        left, top = places[name]
        for dy in range(-gap, picture.rows + gap):
            for dx in range(-gap, picture.columns + gap):
                source = (min(max(dy, 0), picture.rows - 1) * picture.columns +
                          min(max(dx, 0), picture.columns - 1))
                r, g, b, a = picture.pixels[source]
                at = (left + dx) * 4
                sheet[top + dy][at:at + 4] = bytes((round(r), round(g), round(b), round(a * 255)))
    path.parent.mkdir(parents=True, exist_ok=True)
    write_png(path, width, height, sheet)
