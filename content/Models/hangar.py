"""The hangars: one for airplanes up to the size of an A321, and one for the large ones. Through their doors the airport is seen at dusk.
Light that never changes is painted into the colours here, so drawing it costs next to nothing.

The airplane stands at the middle; the door is behind it, towards -z."""
import json
import os
import random
import sys

import numpy as np
from PIL import Image

from shapes import *

out = sys.argv[1] + "/Models"


class Hall:
    """Metres. side, high: half the width, the height; door, back: where the door and the far end are; open, lintel: half the door's
    width, its height; bay: from one truss to the next."""
    def __init__(self, name, side, high, door, back, open, lintel, bay, lamps):
        self.name, self.side, self.high, self.door, self.back = name, side, high, door, back
        self.open, self.lintel, self.bay = open, lintel, bay
        self.trusses = [door + bay * (i + .5) for i in range(int((back - door) / bay))]
        self.hang = high - .13 * high                     # the underside of the trusses
        # Only the lamps over the airplane are on: the near end, where pages lie over the picture, stays calm.
        self.lamps = [Vec(x, self.hang - .5, z) for z in self.trusses[::2] if z < .62 * back - 20 for x in lamps]


HALLS = [Hall("Hangar", 34, 18.6, -27, 70, 27.5, 15.2, 6.5, (-27, -16.2, -5.4, 5.4, 16.2, 27)),
         Hall("HangarLarge", 72, 36, -52, 132, 61, 30, 9.5, (-57, -38, -19, 0, 19, 38, 57))]
TURN = -18                                                # degrees that airplanes stand aside, so that one sees their windows


# ---- The light ---------------------------------------------------------------------------------------------------------------
def linear(text): return Vec([v * (v * (v * .305306 + .682171) + .012523) for v in color(text)])
def on_screen(c): return np.clip(1.055 * np.clip(c, 0, 1) ** (1 / 2.4) - .055, 0, 1)


def light_at(hall, places, normals):
    """Light on surfaces, by their places and the ways they face: lamps that shine down, the evening sky through the door, and what
    the hall itself gives back, less in its corners."""
    p, n = np.asarray(places, float), np.asarray(normals, float)
    scale = hall.high / 18.6
    def from_each(lamps, way, beam, wide=.6):
        total = np.zeros(len(p))
        for lamp in lamps:
            to = np.asarray(lamp) - p
            far2 = (to * to).sum(1) + wide * scale ** 2
            to /= np.sqrt(far2)[:, None]
            total += np.clip((to * n).sum(1), 0, None) * np.clip(-to @ np.asarray(way), 0, 1) ** beam / far2
        return total[:, None] * scale ** 2
    # Lamps make pools below them, and some light goes everywhere.
    light = (from_each(hall.lamps, (0, -1, 0), 26) * 330 + from_each(hall.lamps, (0, -1, 0), 2) * 34) * np.asarray(linear("#CFE0FF"))
    for up, paint, strong in ((.1, "#FFA15C", 1.0), (.35, "#E88A72", .75), (.62, "#8A6C98", .5), (.88, "#47558F", .38)):
        strip = [(mix(-1, 1, (i + .5) / 14) * hall.open, up * hall.lintel, hall.door - 1.5) for i in range(14)]
        light += from_each(strip, (0, 0, 1), 1, 7) * strong * 16 * np.asarray(linear(paint))
    room = np.ones(len(p))
    for wall, axis, side in ((0, 1, 1), (hall.high, 1, -1), (-hall.side, 0, 1), (hall.side, 0, -1)):
        far = np.abs(p[:, axis] - wall) / scale
        facing = 1 - np.abs(n[:, axis])
        room *= 1 - .42 * facing * np.exp(-far / 1.6)
    return light + room[:, None] * np.asarray(linear("#2F4684")) * .85


class Paint:
    """A colour that the light of the hall falls on."""
    def __init__(self, text): self.paint = linear(text)


class Lit(Model):
    def light(self, hall):
        places = [i for i, v in enumerate(self.vertices) if isinstance(v[2], Paint)]
        light = light_at(hall, [self.vertices[i][0] for i in places], [self.vertices[i][1] for i in places])
        seen = on_screen(light * np.asarray([self.vertices[i][2].paint for i in places]))
        for i, tint in zip(places, seen):
            at, normal, _, uv = self.vertices[i]
            self.vertices[i] = at, normal, tuple(float(c) for c in tint), uv
        return self


def sheet(m, material, corner, u, v, normal, paint, nu, nv):
    """A flat piece in small squares, for the light to change on."""
    corner, u, v = Vec(corner), Vec(u), Vec(v)
    m.grid(material, [[corner + u * (i / nu) + v * (j / nv) for j in range(nv + 1)] for i in range(nu + 1)], Paint(paint), lambda i, j: Vec(normal))


def beam(m, a, b, wide, paint):
    """A square bar between two points."""
    m.rod("Paint", a, b, wide * .7, segments=4, tint=Paint(paint))


def box(m, x, y, z, w, h, d, paint): m.box("Paint", (x - w / 2, y, z - d / 2), (x + w / 2, y + h, z + d / 2), Paint(paint))


def hall_itself(h):
    m = Lit()
    s, long = h.high / 18.6, h.back - h.door
    wall, lower, steel, dark, stripe = "#8FA8D6", "#5D77AE", "#A9BEE4", "#2C407A", "#3D8BEA"
    nz, ny = round(long / 2.2 / s), 9
    for side in (-1, 1):
        x, beside = side * h.side, side * h.open
        # Walls reach below the floor, so that its soft mirror picture does not show what is behind them.
        sheet(m, "Paint", (x, -2, h.door), (0, 0, long), (0, 2 + 3 * s, 0), (-side, 0, 0), lower, nz, 3)
        sheet(m, "Paint", (x, 3 * s, h.door), (0, 0, long), (0, h.high - 3 * s, 0), (-side, 0, 0), wall, nz, ny)
        sheet(m, "Paint", (x - side * .06, 7.2 * s, h.door), (0, 0, long), (0, .75 * s, 0), (-side, 0, 0), stripe, nz, 1)
        sheet(m, "Paint", (beside, -2, h.door), (x - beside, 0, 0), (0, h.lintel + 2, 0), (0, 0, 1), wall, 4, ny)
        for k in range(4):                            # the door's leaves, pushed aside
            edge = beside + side * (.5 + 1.5 * k) * s
            m.box("Paint", (edge, 0, h.door + .25 + .3 * (k % 2)), (edge + side * 1.44 * s, h.lintel, h.door + .5 + .3 * (k % 2)), Paint(("#6E88BE", "#7C96CB")[k % 2]))
        m.box("Paint", (beside, 0, h.door - .8), (beside + side * .5, h.lintel, h.door + .7), Paint(dark))
        for z in h.trusses:
            m.box("Paint", (x, 0, z - .2 * s), (x - side * .62 * s, h.high, z + .2 * s), Paint(steel))
            m.box("Paint", (x - side * .62 * s, 0, z - .34 * s), (x - side * .74 * s, h.high, z + .34 * s), Paint(steel))
        for y in (3, 10.6): m.box("Paint", (x, y * s, h.door), (x - side * .3 * s, (y + .26) * s, h.back), Paint(steel))
        # Windows below the roof: the evening looks in.
        for z in h.trusses[:-1]:
            a, b = Vec(x - side * .05, 12.4 * s, z + .9 * s), Vec(x - side * .05, 14.9 * s, z + h.bay - .9 * s)
            dusk = mix(0, 1, (z - h.door) / long)
            def sky(p): return tuple(mix(mix(c, d, dusk), e, (p.y - a.y) / (b.y - a.y) * .75)
                                     for c, d, e in zip(color("#C98873"), color("#5E5C93"), color("#33498A")))
            m.flat("Paint", [a, Vec(a.x, b.y, a.z), b, Vec(a.x, a.y, b.z)], Vec(-side, 0, 0), sky)
            beam(m, (a.x - side * .05, a.y, (a.z + b.z) / 2), (a.x - side * .05, b.y, (a.z + b.z) / 2), .12 * s, steel)
    sheet(m, "Paint", (-h.side, h.lintel, h.door), (2 * h.side, 0, 0), (0, h.high - h.lintel, 0), (0, 0, 1), wall, 18, 2)
    m.box("Paint", (-h.open - .5, h.lintel, h.door - .8), (h.open + .5, h.lintel + .55, h.door + .7), Paint(dark))
    sheet(m, "Paint", (-h.side, 0, h.back), (2 * h.side, 0, 0), (0, h.high, 0), (0, 0, -1), wall, 12, 6)
    sheet(m, "Paint", (-h.side, h.high, h.door), (2 * h.side, 0, 0), (0, 0, long), (0, -1, 0), "#4A64A0", 12, 22)
    return m


def roof(h):
    """Trusses, and the lamps between them."""
    m, s = Lit(), h.high / 18.6
    steel = "#8CA4D4"
    for z in h.trusses[:8]:
        for y in (h.high - .25, h.hang): beam(m, (-h.side, y, z), (h.side, y, z), .26 * s, steel)
        count = round(2 * h.side / (2.75 * s))
        for i in range(count):
            a, b = mix(-h.side, h.side, i / count), mix(-h.side, h.side, (i + 1) / count)
            low, high = (h.hang, h.high - .25)[::1 if i % 2 else -1]
            beam(m, (a, low, z), (b, high, z), .13 * s, steel)
    for x in (-.62, -.2, .2, .62): beam(m, (x * h.side, h.hang + .2, h.door), (x * h.side, h.hang + .2, h.trusses[7]), .16 * s, steel)
    for lamp in h.lamps:
        m.box("Paint", lamp + Vec(-1.75 * s, 0, -.32 * s), lamp + Vec(1.75 * s, .2 * s, .32 * s), Paint("#3B5088"))
        m.box("Paint", lamp + Vec(-1.65 * s, -.05, -.24 * s), lamp + Vec(1.65 * s, 0, .24 * s), color("#E6EEFC"))
        for x in (-1.4, 1.4): beam(m, lamp + Vec(x * s, .2, 0), (lamp.x + x * s, h.hang + .2, lamp.z), .05, steel)
    return m


def floor(h):
    """Its light comes from a picture, see floor_light; the lines lie on it."""
    m, s = Model(), h.high / 18.6
    def lay(x0, z0, x1, z1, paint, y=.008): m.grid("Floor", [[Vec(x, y, z) for z in (z0, z1)] for x in (x0, x1)], color(paint), lambda i, j: Vec(0, 1, 0))
    lay(-h.side, h.door - .8, h.side, h.back, "#26376A", 0)
    for x in (h.side - 4.4 * s, h.side - 2.2 * s):        # where people may walk
        for side in (-1, 1): lay(side * x, h.door, side * x + .14 * s ** .5, h.back, "#B7C6EC")
    for k in range(-4, 5): lay(k * h.open / 4.5 - .9 * s, h.door + .75, k * h.open / 4.5 + .9 * s, h.door + 1.05, "#F2B83C")
    m.vertices = [(p, n, t, ((p.x + h.side) / (2 * h.side), (p.z - h.door) / (h.back - h.door))) for p, n, t, _ in m.vertices]
    return m


def floor_light(h, things):
    """The light on the floor as a picture, darker around what stands there; half as bright, so that more than white fits in."""
    wide, long = 256, 512
    x, z = np.meshgrid((np.arange(wide) + .5) / wide * 2 * h.side - h.side, (np.arange(long) + .5) / long * (h.back - h.door) + h.door)
    places = np.stack([x.ravel(), 0 * x.ravel(), z.ravel()], 1)
    light = light_at(h, places, np.broadcast_to([0., 1, 0], places.shape)).reshape(long, wide, 3)
    for (ax, az), (bx, bz), high in things:
        away = np.hypot(np.maximum(np.maximum(ax - x, x - bx), 0), np.maximum(np.maximum(az - z, z - bz), 0))
        light *= (1 - .72 * np.exp(-away / (.22 * high + .25)))[..., None]
    Image.fromarray((on_screen(light / 2)[::-1] * 255 + .5).astype(np.uint8)).save(f"{out}/{h.name}/FloorLight.png")


class Equipment(Lit):
    """What stands along the walls. It remembers where, for the shadows on the floor."""
    def __init__(self):
        super().__init__()
        self.stands = []

    def stand(self, x, z, w, d, high): self.stands.append(((x - w / 2, z - d / 2), (x + w / 2, z + d / 2), high))
    def bar(self, a, b, r, paint): self.rod("Paint", a, b, r, segments=5, tint=Paint(paint))
    def drum(self, x, y, z, radius, high, paint, axis="y", segments=14):
        edge = [(0, 0), (0, radius), (0, radius), (high, radius), (high, radius), (high, 0)]
        self.lathe("Paint", edge, Vec(x, y, z), axis, segments, Paint(paint))

    def dock(self, x, z, floors, long=7.8, wide=3.0, yellow="#F0BE48"):
        """A tower to work from."""
        self.stand(x, z, wide, long, .6)
        top = floors * 2.5
        for px in (x - wide / 2, x + wide / 2):
            for pz in (z - long / 2, z, z + long / 2): self.bar((px, 0, pz), (px, top + 1.1, pz), .07, yellow)
            for k in range(1, floors + 1):
                for up in (.55, 1.1): self.bar((px, k * 2.5 + up, z - long / 2), (px, k * 2.5 + up, z + long / 2), .04, yellow)
            for k in range(floors):
                self.bar((px, k * 2.5 + .1, z - long / 2), (px, k * 2.5 + 2.4, z), .035, "#8FA6DA")
        for k in range(1, floors + 1):
            for pz in (z - long / 2, z + long / 2): self.bar((x - wide / 2, k * 2.5 + 1.1, pz), (x + wide / 2, k * 2.5 + 1.1, pz), .04, yellow)
            box(self, x, k * 2.5 - .12, z, wide, .16, long, "#8FA6DA")
        for k in range(floors):                           # stairs at the end
            a, b = z + long / 2, z + long / 2 + 2.3
            for px in (x - .55, x + .55): self.bar((px, k * 2.5, b if k % 2 == 0 else a), (px, k * 2.5 + 2.5, a if k % 2 == 0 else b), .06, yellow)
            for step in range(8):
                t = (step + .5) / 8
                box(self, x, k * 2.5 + 2.5 * t, mix(b, a, t) if k % 2 == 0 else mix(a, b, t), 1.1, .05, .26, "#7C93CB")

    def offices(self, x, z, long, floors=2):
        """Two storeys of glass along the wall, where the lights are still on."""
        side, deep = 1 if x > 0 else -1, 4.2
        inner = x - side * deep
        self.stand((x + inner) / 2, z, deep, long, 5)
        self.box("Paint", (x, 0, z - long / 2), (inner, floors * 3.1, z + long / 2), Paint("#5A72A8"))
        count = round(long / 1.9)
        for k in range(floors):
            for i in range(count):
                a, b = z - long / 2 + long * (i + .06) / count, z - long / 2 + long * (i + .94) / count
                low, high = k * 3.1 + .85, k * 3.1 + 2.65
                lit = random.random() < .62
                def pane(p): return color("#E9B878" if p.y > low + .5 else "#B97F5A") if lit else color("#34467C")
                self.flat("Paint", [Vec(inner - side * .04, y, zz) for y, zz in ((low, a), (high, a), (high, b), (low, b))], Vec(-side, 0, 0), pane)
        self.box("Paint", (x, floors * 3.1, z - long / 2 - .3), (inner - side * .5, floors * 3.1 + .22, z + long / 2 + .3), Paint("#33497F"))
        self.box("Paint", (inner, 3.0, z - long / 2), (inner - side * 1.3, 3.12, z + long / 2), Paint("#8FA6DA"))
        for i in range(count + 1): self.bar((inner - side * 1.3, 3.1, z - long / 2 + long * i / count), (inner - side * 1.3, 4.2, z - long / 2 + long * i / count), .025, "#C6D4F2")
        for y in (3.65, 4.2): self.bar((inner - side * 1.3, y, z - long / 2), (inner - side * 1.3, y, z + long / 2), .035, "#C6D4F2")

    def tug(self, x, z):
        self.stand(x, z, 2.7, 5.6, .8)
        box(self, x, .3, z, 2.5, .2, 5.4, "#2A3C70")
        box(self, x, .42, z - .9, 2.4, .85, 3.4, "#F4B83F")
        box(self, x, .42, z + 1.7, 2.4, .55, 2.0, "#F4B83F")
        box(self, x, 1.2, z - 1.1, 2.0, 1.05, 1.6, "#1B2B57")
        box(self, x, 2.2, z - 1.1, 2.15, .13, 1.8, "#F4B83F")
        self.drum(x, 2.33, z - 1.1, .12, .2, "#FF9A3C", segments=8)
        for dx in (-1.3, .88):
            for dz in (-1.7, 1.7): self.drum(x + dx, .52, z + dz, .52, .42, "#1A2750", "x")

    def engine(self, x, z):
        """An engine on its trolley, with red covers."""
        self.stand(x, z, 2.6, 4.2, 1)
        for dx in (-.9, .9): self.bar((x + dx, .35, z - 1.9), (x + dx, .35, z + 1.9), .09, "#E0A93E")
        for dx in (-.9, .9):
            for dz in (-1.7, 1.7):
                self.drum(x + dx - .08, .2, z + dz, .2, .16, "#1A2750", "x", 10)
                self.bar((x + dx, .35, z + dz * .7), (x + dx * .8, 1.5, z + dz * .45), .07, "#E0A93E")
        cowl = [(-1.9, .42), (-1.3, .62), (-.7, .72), (-.2, .98), (.5, 1.08), (1.1, 1.08), (1.5, 1.0)]
        self.lathe("Paint", cowl, Vec(x, 1.75, z), "z", 20, Paint("#D9E2F4"))
        self.lathe("Paint", [(1.5, 1.0), (1.62, .9), (1.64, 0)], Vec(x, 1.75, z), "z", 20, Paint("#D8483F"))
        self.lathe("Paint", [(-1.9, 0), (-1.9, .42)][::-1], Vec(x, 1.75, z), "z", 14, Paint("#D8483F"))

    def cart(self, x, z, paint):
        self.stand(x, z, .9, 1.4, .5)
        box(self, x, .18, z, .8, .95, 1.3, paint)
        for k in range(4): box(self, x, .3 + .2 * k, z, .84, .02, 1.2, "#243667")

    def cone(self, x, z): self.lathe("Paint", [(0, .26), (.05, .26), (.05, .2), (.66, .03), (.66, 0)], Vec(x, 0, z), "y", 10, Paint("#FF7A3C"))


def equipment(h):
    m, s = Equipment(), h.high / 18.6
    random.seed(5)
    left, right = h.side - 4.5 * s, -(h.side - 4.5 * s)  # as one sees them from inside
    m.dock(right + .5, h.door + 9, 3 if s < 1.5 else 5)
    m.offices(h.side - .7 * s, h.door + 18 * s, 21 * s, 2 if s < 1.5 else 3)
    m.tug(right + 1.2, h.door + 19.5)
    m.engine(left - 2.8, h.door + 5.4)
    for i in range(4): m.cart(right - 1.6, h.door + 27 + 1.7 * i, ("#D7483F", "#E5ECFA", "#4E86E0", "#E5ECFA")[i])
    for i in range(3): m.drum(right - 1.2 + .1 * i, 0, h.door + 35 + 1.25 * i, .45, 1.25, "#5FB4E8" if i else "#F0A23C")
    for x, z in ((left - 5, h.door + 4), (left - 5.2, h.door + 8), (right + 3.4, h.door + 4.6), (right + 3.4, h.door + 13.4)): m.cone(x, z)
    return m


def write(h):
    os.makedirs(f"{out}/{h.name}", exist_ok=True)
    things = equipment(h)
    floor_light(h, things.stands)
    for other in (hall_itself(h), roof(h)): things.add(other)                            # all in one: a single call draws it
    things.light(h).write(f"{out}/{h.name}/Hall", ["Paint"])
    floor(h).write(f"{out}/{h.name}/Floor", ["Floor"])
    with open(f"{out}/{h.name}/Polish.json", "w") as file:
        json.dump({"shader": "floor", "castsShadow": False, "textures": {"_MainTex": f"Models/{h.name}/FloorLight"}}, file)
    def shown(name, material): return {"type": "MeshRenderer", "mesh": f"Models/{h.name}/{name}", "castsShadow": False, "materials": [material]}
    reach = 1.7 * (h.back - h.door)
    children = [
        # Layer 1 is what the airplane mirrors and is lit by; 2, marks on the floor, does not show in the floor's mirror.
        {"name": "Hall", "layer": 1, "components": [shown("Hall", "Materials/Hangar/Paint")]},
        {"name": "Floor", "layer": 1, "components": [shown("Floor", f"Models/{h.name}/Polish"), {"type": "Mirror", "layers": 0xffffffff - 4}]},
        # From above, and a little from this side; then the evening behind, which gives everything a warm rim.
        {"name": "Lamps", "rotation": [64, 205, 0], "components": [{"type": "Sun", "color": "#FBF7FF", "intensity": .7, "sky": "#FFFFFF",
                                                                    "shadowDistance": round(reach), "softness": round(1.4 * h.high / 18.6, 1)}]},
        {"name": "Evening", "rotation": [15, -16, 0], "components": [{"type": "Sun", "color": "#FF9E6B", "intensity": 1.6}]},
        {"name": "Reflections", "position": [0, round(.27 * h.high, 1), 2], "components": [{"type": "ReflectionProbe", "layers": 2}]},
        {"template": "Models/Dusk", "name": "Dusk", "position": [0, 0, h.door - .8]},
    ]
    with open(f"{out}/{h.name}.json", "w") as file: json.dump({"name": h.name, "children": children}, file, indent=1)


if __name__ == "__main__":
    for hall in HALLS: write(hall)
