"""A small picture of each airplane, from its side, for cards, lists and keys: `Pictures/Airplanes/<id>`. Its shape is that of the model, and
it wears an airline's three colours, on the body, on fin and engines, and on the belly (src/engine/draw/tints.h)."""
from io import BytesIO
from PIL import Image
import os
import subprocess
import sys

from airliner import NOSES, Airplane, rows
from shapes import *

WIDE, HIGH = 192, 80                                  # units of the drawing
TALL = 1.2                                            # at this size a body as slim as the real one would be a line
NOTHING = ((0, "#000000"),)
WING = (0, "#D5DEF2"), (1, "#7F95C9")
BELLY = .8                                            # of the body's height, from above
# What is always there, if only a shimmer on dark colours; what the first colour tints; and the shares of the others.
LAYERS = ({"skin": ((0, "#181C26"), (1, "#0A0E18")), "paint": ((0, "#4A5264"), (1, "#161C2C")), "wing": WING},
          {"skin": ((0, "#E7E3D9"), (.5, "#D8DAE0"), (BELLY, "#AEBCDA"), (BELLY, "#000000")), "paint": NOTHING, "wing": NOTHING},
          {"skin": ((BELLY, "#000000"), (BELLY, "#00E000"), (1, "#00A000")), "paint": ((0, "#D00000"), (1, "#C00000")), "wing": NOTHING})


def gradient(name, stops, way):
    return f'<linearGradient id="{name}" {way}>' + "".join(f'<stop offset="{at}" stop-color="{color}"/>' for at, color in stops) + "</linearGradient>"


class SideView:
    def __init__(self, row):
        self.plane = p = Airplane(row)
        self.shapes = []                              # (outline in metres, colour), the farthest first
        self.lines = []                               # (from, to, colour, width in units, dashes)
        high = p.place == "high"
        self.leans = .1 if high else .32             # how much lower a metre nearer is seen

        fin, top = p.fin(), p.fin_size()[1]
        self.surface(fin, top, "url(#paint)", 0)
        self.body()
        self.windows()
        self.surface(p.stab(), p.tail_span / 2, "url(#wing)", .1 if p.tail == "top" else .3)
        for at in p.engine_places(): self.engine(at)
        self.surface(p.wing, p.whole, "url(#wing)", self.leans)
        if p.kind == "prop": self.propeller(p.engine_places()[0])

    def seen(self, v, leans=None):
        """From the right, and a little from above: what is nearer lies lower."""
        return v.z, v.y * TALL - v.x * (self.leans if leans is None else leans)

    def surface(self, wing, long, color, leans):
        steps = [long * i / 24 for i in range(25)]
        edge = [self.seen(wing.at(s, 0), leans) for s in steps] + [self.seen(wing.at(s, 1), leans) for s in reversed(steps)]
        self.shapes.append((edge, color))

    def body(self):
        p = self.plane
        places = [p.tip - p.nose_long * (i / 16) ** 2 for i in range(17)]
        places += [mix(places[-1], p.end, i / 60) for i in range(1, 61)]
        upper = [(z, max(y + high for y, _, high in p.lobes(round(z, 4))) * TALL) for z in places]
        lower = [(z, min(y - high for y, _, high in p.lobes(round(z, 4))) * TALL) for z in places]
        self.shapes.append((upper + lower[::-1], "url(#skin)"))

        # The cockpit's window follows the nose.
        size, base = p.rx / 2.03, NOSES[p.nose][4]
        low, tall = p.middle + base * p.ry, .8 * min(1, size ** .5)
        front = [p.from_ahead(.5 * size, low + t * tall)[0].z for t in (0, 1)]
        back = min(front) - 1.35 * size
        self.shapes.append(([(front[0], low * TALL), (front[1], (low + tall) * TALL), (back + .3 * size, (low + tall) * TALL), (back, low * TALL)], "#12244A"))

    def windows(self):
        p = self.plane
        if p.decks:
            for y, front, back in p.decks_at():
                at = (p.middle + y) * TALL
                self.lines.append(((back + .9, at), (front - 1.1, at), "#3D5794", 2.2, "0 4.2"))
        for z in p.door_places():
            middle = (p.middle + .1 * p.ry) * TALL
            self.lines.append(((z, middle - .42 * p.ry), (z, middle + .42 * p.ry), "#A9B9DE", 1, ""))

    def engine(self, at):
        p, size = self.plane, self.plane.engine_size
        front, back, r = (.51 * size, -1.05 * size, .18 * size) if p.kind == "prop" else (.94 * size, -1.05 * size, .5 * size)
        z, y = self.seen(at, .8 * self.leans)             # a little nearer to the wing, as no pylon is drawn
        def thick(t): return r * TALL * (1 - .14 * clamp(1 - t / .2) ** 2) * (1 - .72 * clamp((t - .3) / .7) ** 2)       # from its inlet on
        steps = [i / 20 for i in range(21)]
        upper = [(z + mix(front, back, t), y + thick(t)) for t in steps]
        self.shapes.append((upper + [(z + mix(front, back, t), y - thick(t)) for t in reversed(steps)], "url(#paint)"))
        if p.kind != "prop":
            lip = [(z + front + .1 * size * cos(a), y + thick(0) * sin(a)) for a in (pi * (i / 12 - .5) for i in range(13))]
            self.shapes.append((lip, "#FFFFFF"))

    def propeller(self, at):
        size = self.plane.engine_size
        z, y = self.seen(at)
        z += .53 * size
        disc = [(z + .05 * size * cos(tau * i / 24), y + sin(tau * i / 24) * size / 2 * TALL) for i in range(24)]
        self.shapes.append((disc, "#D5DEF2"))

    def svg(self, layer):
        p = self.plane
        points = [point for outline, _ in self.shapes for point in outline]
        left, right = min(z for z, _ in points), max(z for z, _ in points)
        low, high = min(y for _, y in points), max(y for _, y in points)
        scale = min((WIDE - 4) * (p.length / 74) ** .12 / (right - left), (HIGH - 3) / (high - low))
        def place(z, y): return f"{WIDE / 2 + (z - (left + right) / 2) * scale:.1f} {HIGH / 2 - (y - (low + high) / 2) * scale:.1f}"
        def ink(color): return color if layer is LAYERS[0] or color.startswith("url") else "#000000"
        out = [f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDE} {HIGH}" width="{WIDE}" height="{HIGH}"><defs>',
               *(gradient(name, stops, 'x2="1" y2="0"' if name == "wing" else 'x2="0" y2="1"') for name, stops in layer.items()), "</defs>"]
        for outline, color in self.shapes:
            out.append(f'<path d="M{" L".join(place(*point) for point in outline)}Z" fill="{ink(color)}" stroke="{ink(color)}" stroke-width=".6" stroke-linejoin="round"/>')
            if color == "url(#skin)":
                out += [f'<path d="M{place(*a)} L{place(*b)}" stroke="{ink(line)}" stroke-width="{width}" stroke-linecap="round" stroke-dasharray="{dashes}"/>'
                        for a, b, line, width, dashes in self.lines]
        return "\n".join(out) + "\n</svg>\n"

    def picture(self):
        parts = [subprocess.run(["rsvg-convert", "--zoom", "2"], input=self.svg(layer).encode(), capture_output=True, check=True) for layer in LAYERS]
        sheet = Image.new("RGBA", (2 * WIDE, 6 * HIGH))
        for i, part in enumerate(parts): sheet.paste(Image.open(BytesIO(part.stdout)), (0, 2 * HIGH * i))
        return sheet


if __name__ == "__main__":
    folder = sys.argv[1] + "/Pictures/Airplanes"
    os.makedirs(folder, exist_ok=True)
    for row in rows():
        SideView(row).picture().save(f"{folder}/{row['id']}.png")
        with open(f"{folder}/{row['id']}.json", "w") as settings: settings.write('{"tinted": true}\n')
