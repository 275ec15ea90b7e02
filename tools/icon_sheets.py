"""What the scripts that draw icons share: the symbol font, a few masks, and the packing of an atlas.

The font is the unpacked npm package @mdi/font 7 (Material Design Icons; see assets/UserInterface/Icons-License.txt).
Drawing needs the Debian package python3-pil.
"""
import math
import pathlib
import re

from PIL import Image, ImageChops, ImageDraw, ImageFont

ASSETS = pathlib.Path(__file__).resolve().parent.parent / 'assets'
MARGIN = 4  # pixels around each icon of a sheet
SHARPNESS = 4  # drawn pixels along one pixel of a sheet


class Canvas:
    """Makes square layers for an icon of `side` pixels. Sizes and positions are shares of the icon."""

    def __init__(self, package, side):
        self.package, self.side, self.size = pathlib.Path(package), side, side * SHARPNESS
        self.codes = dict(re.findall(r'\.mdi-([\w-]+)::before \{\s*content: "\\(\w+)"',
                                     (self.package / 'css/materialdesignicons.css').read_text()))

    def empty_mask(self):
        return Image.new('L', (self.size, self.size))

    def glyph(self, name, share, at=(0.5, 0.5), outline=0):
        font = ImageFont.truetype(str(self.package / 'fonts/materialdesignicons-webfont.ttf'), round(self.size * share))
        mask = self.empty_mask()
        ImageDraw.Draw(mask).text((self.size * at[0], self.size * at[1]), chr(int(self.codes[name], 16)), 255, font, 'mm',
                                  stroke_width=round(self.size * outline))
        return mask

    def hexagon(self, share):
        mask = self.empty_mask()
        ImageDraw.Draw(mask).polygon([(self.size / 2 * (1 + share * math.sin(corner * math.pi / 3)),
                                       self.size / 2 * (1 + share * math.cos(corner * math.pi / 3)))
                                      for corner in range(6)], 255)
        return mask

    def lit(self, colour, top=1.0, bottom=0.78):
        """The colour, darker towards the bottom."""
        shade = Image.linear_gradient('L').resize((self.size, self.size)).point(lambda y: 255 * top + (bottom - top) * y)
        return ImageChops.multiply(Image.new('RGB', (self.size, self.size), colour), shade.convert('RGB'))

    def write_atlas(self, icons, atlas, texture, prefix, script):
        """Writes the assets `atlas` and `texture`. `icons` maps the id of each sprite to its colours and its mask."""
        side, cell, columns = self.side, self.side + 2 * MARGIN, min(16, len(icons))
        sheet = Image.new('RGBA', (columns * cell, math.ceil(len(icons) / columns) * cell), (255, 255, 255, 0))
        lines = [f'<!-- Written by tools/{script}. -->', f'<Atlas Name="{atlas.split("/")[-1]}" Texture="{texture}">']
        for index, (name, (colours, mask)) in enumerate(icons.items()):
            x, y = index % columns * cell + MARGIN, index // columns * cell + MARGIN
            icon = colours.resize((side, side), Image.BOX)
            icon.putalpha(mask.resize((side, side), Image.BOX))
            sheet.paste(icon, (x, y))
            lines.append(f'  <Sprite id="{name}" Name="{prefix}{name}" Rect="{x} {sheet.height - y - side} {side} {side}"/>')
        sheet.save(ASSETS / f'{texture}.png', optimize=True)
        (ASSETS / f'{atlas}.xml').write_text('\n'.join(lines + ['</Atlas>\n']))
