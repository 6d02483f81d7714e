"""How the sample's widgets look: their colours, and the atlases that hold their pictures.

They are drawn at twice the size of the screen, so that they stay sharp on large ones.
"""
import pathlib

from pictures import COLORS, Picture, arrange, mix, write_sheet

SCALE = Picture.scale = 2
COLORS |= {
    "ink": "0B0C0F", "body": "20252D", "body_low": "181C22", "inset": "12151A", "row": "2A303A", "row_lit": "5C4724",
    "brass": "B58F4B", "brass_lit": "F1D694", "brass_low": "6B4F22", "steel": "4A5362", "steel_low": "2C333E",
    "steel_lit": "6B7688", "lacquer": "8A2F25", "lacquer_low": "561812", "lacquer_lit": "B4493A", "ash": "3A3D43",
    "ash_low": "2B2E33", "ivory": "F4EAD2", "jade": "4E9A78", "jade_low": "2C6149", "white": "FFFFFF",
    "sky": "5B8FD6", "sky_low": "27477A", "plum": "A66BD0", "plum_low": "4E2A6B", "rose": "E08AA8", "rose_low": "7A3350",
    "teal": "4FB8B8", "teal_low": "1F5A60", "sun": "F0C24B", "sun_low": "8A6A18",
}


def down(top, bottom, height):
    """A colour that changes from the top to the bottom."""
    return lambda x, y, d: mix(top, bottom, y / height)


def brass(height):
    """Metal that catches the light from above."""
    def color(x, y, d):
        t = y / height
        return mix("brass_lit", "brass", t * 3) if t < 0.33 else mix("brass", "brass_low", (t - 0.33) * 1.5)
    return color


FOLDER = pathlib.Path(__file__).resolve().parent.parent / "sample/TextureAtlas/UI"


def write_atlas(file, what, pictures, script):
    width, gap = 1024, 2
    (FOLDER / file).parent.mkdir(parents=True, exist_ok=True)
    plain = {name: picture for name, (picture, _) in pictures.items()}
    places, height = arrange(plain, width, gap)
    write_sheet(FOLDER / f"{file}.png", plain, places, width, height, gap)
    lines = [f"# {what}, drawn by scripts/{script}.", f"pixels-per-unit {100 * SCALE}"]
    for name, (picture, border) in pictures.items():
        numbers = [*places[name], picture.columns, picture.rows]
        if border:
            numbers += [SCALE * side for side in border]
        lines.append(" ".join([name, *map(str, numbers)]))
    (FOLDER / f"{file}.atlas").write_text("\n".join(lines) + "\n")


def save(path, picture):
    path.parent.mkdir(parents=True, exist_ok=True)
    write_sheet(path, {"": picture}, {"": (0, 0)}, picture.columns, picture.rows, 0)


def rows(table):
    """Of one of the sample's tables, each as its columns by name."""
    lines = (FOLDER.parent.parent / f"PermanentData/{table}.asset").read_text().rstrip("\n").split("\n")
    names = [cell.split(":")[0] for cell in lines[0].split("\t")]
    for text in lines[1:]:
        cells = text.split("\t")
        yield {name: cells[i] if i < len(cells) else "" for i, name in enumerate(names)}
