"""The airport at dusk, as it is seen through the doors of the hangars: its sky is painted, and what stands there is shapes against it.
The door is at z = 0, everything lies behind it, towards -z."""
import os
import random
import sys

import numpy as np
from PIL import Image

from airliner import Airplane, rows
from paint import by_rows
from shapes import *

out = sys.argv[1] + "/Models/Dusk"


# ---- The sky ----------------------------------------------------------------------------------------------------------------------
WIDE, HIGH = 2048, 512                                     # pixels
AROUND, UP = 48.0, 24.0                                    # degrees to each side, and up from the horizon; see content/Shaders/sky.glsl
SUN = 9.5, -1.0                                           # where it went down


def linear(text): return np.array([v * (v * (v * .305306 + .682171) + .012523) for v in color(text)])
def ramp(a, b, v): t = np.clip((v - a) / (b - a), 0, 1); return t * t * (3 - 2 * t)


class Noise:
    """From 0 to 1, with finer and finer waves on top."""
    def __init__(self, seed): self.tables = np.random.default_rng(seed).random((7, 256, 256)).astype(np.float32)

    def __call__(self, x, y, layers, fall=.5): return by_rows(lambda x, y: self.some(x, y, layers, fall), x, y, rows=4)

    def some(self, x, y, layers, fall):
        total, size, sizes = 0, 1, 0
        for k, table in enumerate(self.tables[:layers]):
            i, j = np.floor(y).astype(int), np.floor(x).astype(int)
            v, u = y - i, x - j
            v, u = v * v * (3 - 2 * v), u * u * (3 - 2 * u)
            i, j, i1, j1 = i % 256, j % 256, (i + 1) % 256, (j + 1) % 256
            total = total + ((table[i, j] * (1 - u) + table[i, j1] * u) * (1 - v) + (table[i1, j] * (1 - u) + table[i1, j1] * u) * v) * size
            sizes, size, x, y = sizes + size, size * fall, x * 2 + 17.3, y * 2 + 9.1
        return total / sizes


def paint_sky():
    fine = 2                                               # painted larger and then reduced, for the thin clouds over the horizon
    side = np.linspace(-AROUND, AROUND, WIDE * fine, dtype=np.float32)[None, :]
    up = np.linspace(0, UP, HIGH * fine, dtype=np.float32)[:, None]
    side, up = np.broadcast_arrays(side, up)
    a, b = np.radians(side), np.radians(up)
    x, y, z = np.cos(b) * np.sin(a), np.sin(b), np.cos(b) * np.cos(a)
    sa, sb = np.radians(SUN)
    far = np.degrees(np.arccos(np.clip(x * np.cos(sb) * np.sin(sa) + y * np.sin(sb) + z * np.cos(sb) * np.cos(sa), -1, 1)))

    steps = (0, "#FFB774"), (.9, "#FBA66F"), (2.2, "#E5917A"), (3.7, "#B37C8F"), (5.4, "#77689B"), (7.4, "#4A5997"), (10, "#2F4A8D"), (15, "#1F3977"), (24, "#182E66")
    sky = np.stack([np.interp(up, [at for at, _ in steps], [linear(c)[k] for _, c in steps]) for k in range(3)], -1)
    sky *= 1 - (.40 * ramp(8, 60, np.abs(side - SUN[0])) * ramp(12, 0, up))[..., None] * np.array([1, .7, .3])
    sky += (1.1 * np.exp(-(far / 4.5) ** 1.3) + .30 * np.exp(-(far / 14) ** 1.5))[..., None] * linear("#FFAE62") * np.array([1, .85, .7])

    def clouds(noise, size, long, from_, soft, low, high, bright, dark, strong):
        """They lie on a plane above us, so they draw together towards the horizon. Their lower edges and the sides towards the sun glow."""
        nonlocal sky
        d = np.maximum(y, .004) + .022
        u, v = x / d * size, z / d * size * long
        bend = noise(u * .5 + 40, v * .5 + 7, 3)
        dense = ramp(from_, from_ + soft, noise(u + 1.5 * bend, v + 1.5 * noise(u * .5, v * .5, 3), 7, .52))
        dense = dense * ramp(low, high, up) * ramp(UP, UP * .7, up)
        step = WIDE * fine / (2 * AROUND)                  # pixels in a degree
        rise = np.gradient(dense, axis=0) * step * .30 - np.gradient(dense, axis=1) * np.sign(side - SUN[0]) * step * .18
        lit = np.clip(.40 + .55 * np.exp(-(far / 13) ** 1.2) + np.clip(rise, -.5, .9) - .30 * dense, 0, 1.3) * ramp(20, 2, up)
        paint = linear(dark) * (1 - lit[..., None]) + linear(bright) * lit[..., None]
        cover = (dense * strong)[..., None]
        sky = sky * (1 - cover) + paint * cover
    clouds(Noise(23), .32, 1.1, .49, .40, 3, 8, "#F59A8B", "#4B4F8C", .55)
    clouds(Noise(5), .30, 1.7, .47, .24, .5, 2.4, "#FFA870", "#574C80", .85)
    over = np.maximum(sky - .7, 0)
    sky = np.minimum(sky, .7) + .3 * over / (over + .3)
    sky = sky.reshape(HIGH, fine, WIDE, fine, 3).mean((1, 3))
    shown = 1.055 * np.clip(sky, 0, 1) ** (1 / 2.4) - .055
    shown += (np.random.default_rng(1).random((HIGH, WIDE, 1)) - .5) / 255                         # no bands
    Image.fromarray((np.clip(shown, 0, 1)[::-1] * 255 + .5).astype(np.uint8)).save(out + "/Sky.png")


# ---- What stands there ------------------------------------------------------------------------------------------------------------
MASTS = (104, -118), (-92, -130), (-150, -205), (-14, -232), (175, -240), (-24, -300)              # lamps over the apron
TOWER = 74, -290


def dusk(paint, normal, floods=1.0):
    """A colour out there: the sky gives it blue from above, the sunset warms what faces it, and lamps shine from this side."""
    light = linear("#6C80C4") * (.34 + .22 * normal.y) + linear("#FF8F52") * (max(0, -normal.z) * 1.5 + max(0, .35 - abs(normal.z)) * .5)
    light = light + linear("#FFE3BE") * (max(0, normal.dot(Vec(.2, .75, .62))) * .42 * floods)
    return tuple(float(c) for c in 1.055 * np.clip(np.asarray(paint) * light, 0, 1) ** (1 / 2.4) - .055)


class Field(Model):
    def solid(self, a, b, paint, floods=1.0):
        paint = linear(paint)
        first = len(self.vertices)
        self.box("Paint", a, b)
        self.shade(first, lambda _: paint, floods)

    def shade(self, first, paint, floods=1.0):
        for i in range(first, len(self.vertices)):
            at, normal, tint, uv = self.vertices[i]
            self.vertices[i] = at, normal, dusk(paint(tint), normal, floods), uv

    def flat_to_us(self, x0, x1, y0, y1, z, paint): self.flat("Paint", [Vec(x0, y0, z), Vec(x1, y0, z), Vec(x1, y1, z), Vec(x0, y1, z)], Vec(0, 0, 1), paint)

    def concourse(self, x0, x1, z, high, deep=26):
        """A long hall of glass with people behind it, over a dark floor for the luggage."""
        self.solid((x0, 0, z - deep), (x1, high, z), "#5A6496", .5)
        self.solid((x0 - 2, high, z - deep), (x1 + 2, high + .9, z + 3), "#98A6D2", .8)
        bays = round((x1 - x0) / 4.2)
        for i in range(bays):
            a, b = mix(x0, x1, (i + .05) / bays), mix(x0, x1, (i + .95) / bays)
            warm = random.choice(("#FFD59A", "#FFCB86", "#F7BC78", "#FFDDAE", "#E9A767"))
            dim = random.uniform(.82, 1)
            def glass(p): return tuple(c * dim * mix(.74, 1.0, (p.y - 4.6) / (high - 5.4)) for c in color(warm))
            self.flat_to_us(a, b, 4.6, high - .8, z + .12, glass)
            for _ in range(random.randrange(4)):           # people who wait, dark before the light
                x, tall = random.uniform(a, b - .5), random.uniform(1.2, 1.85)
                self.flat_to_us(x, x + .5, 4.6, 4.6 + tall, z + .16, color(random.choice(("#6E5560", "#7D5F5E", "#5B4C66"))))
            if i % 3 == 0: self.flat_to_us(a + .4, a + 2.4, .3, 3.2, z + .12, color(random.choice(("#C98F66", "#3E447A", "#4A5088"))))
        for y in (4.45, mix(4.6, high, .5)): self.flat_to_us(x0, x1, y, y + .16, z + .2, color("#4A5282"))
        for i in range(bays // 2): self.solid((mix(x0, x1, (i + .5) / (bays / 2)) - .12, 4.6, z + .1), (mix(x0, x1, (i + .5) / (bays / 2)) + .12, high, z + .5), "#4A5282", .5)

    def airplane(self, id, x, z, turn, fin="#FFFFFF", belly="#9BB0DC"):
        """One of the fleet, in the colours of another airline, seen from far."""
        plane = Airplane(next(row for row in rows() if row["id"] == id), far=True).in_one()
        paints = {"mat_01": linear("#EEF1F8"), "mat_02": linear(fin), "mat_03": linear(belly), "Dark": linear("#222C52"), "Glass": None}
        a, first = radians(turn), len(self.vertices)
        owner = {}
        for material, triangles in plane.parts.items():
            for t in triangles:
                for i in t: owner[i] = material
        for i, (p, n, tint, uv) in enumerate(plane.vertices):
            p, n = (Vec(v.x * cos(a) + v.z * sin(a), v.y, v.z * cos(a) - v.x * sin(a)) for v in (p, n))
            paint = paints[owner.get(i, "mat_01")]
            seen = color("#FFD9A0") if paint is None else dusk(paint * np.asarray(tint[:3]), n)
            self.vertices.append((p + Vec(x, 0, z), n, seen, None))
        for triangles in plane.parts.values():
            self.parts.setdefault("Paint", []).extend(tuple(first + i for i in t) for t in triangles)

    def bridge(self, x, z, long):
        """From the concourse to an airplane's door."""
        self.solid((x - 1.6, 3.2, z), (x + 1.6, 6.0, z + long), "#A9B6DC")
        self.solid((x - 2.1, 3.0, z + long), (x + 2.1, 6.3, z + long + 3), "#7683B4")
        self.solid((x - .5, 0, z + long - 2), (x + .5, 3.2, z + long - 1), "#4A5282")
        for k in range(int(long / 3)): self.flat("Paint", [Vec(x + 1.62, y, z + 3 * k + w) for y, w in ((4.2, .3), (5.4, .3), (5.4, 2.7), (4.2, 2.7))], Vec(1, 0, 0), color("#F3C489"))

    def bus(self, x, z):
        self.solid((x - 7, .4, z - 1.5), (x + 7, 3.2, z + 1.5), "#C9D5F0")
        for k in range(7): self.flat_to_us(x - 6.6 + 1.9 * k, x - 4.95 + 1.9 * k, 1.35, 2.75, z + 1.54, color("#FFDCA4"))
        for dx in (-4.6, 4.6): self.solid((x + dx - .45, 0, z + 1.2), (x + dx + .45, .85, z + 1.55), "#141C3C")

    def truck(self, x, z, load="#C9D5F0", way=1):
        self.solid((x - 3.6, .5, z - 1.1), (x + 3.6, .95, z + 1.1), "#2A3560")
        self.solid((x - 3.4, .95, z - 1.2), (x + 2.0, 3.3, z + 1.2), load)
        self.solid((x + way * 2.7 - .9, .7, z - 1.1), (x + way * 2.7 + .9, 2.6, z + 1.1), "#E6B04A")
        for dx in (-2.4, 2.5): self.solid((x + dx - .42, 0, z + .9), (x + dx + .42, .84, z + 1.16), "#141C3C")


def ground(m):
    """Concrete with the lamps' light on it, lines that lead to the stands, and the glow of the hangar before its door."""
    xs = sorted({*range(-900, -240, 110), *range(-240, 241, 12), *range(250, 901, 110)})
    zs = [1, -4, -9, -16, -25, -36, -50, -66, -84, -104, -126, -150, -176, -204, -236, -272, -320, -420, -620, -900]
    def paint(p):
        light = np.array(linear("#3F4476")) * 1.0 + linear("#A56A5C") * .30 * smooth(-10, -500, p.z)
        for x, z in MASTS: light = light + linear("#FFD9A6") * (.34 * exp2(-((p.x - x) ** 2 + (p.z - z) ** 2) / 900))
        light = light + linear("#9DB4EA") * (.16 * smooth(-34, 0, p.z) * smooth(44, 20, abs(p.x)))
        return tuple(float(c) for c in 1.055 * np.clip(light, 0, 1) ** (1 / 2.4) - .055)
    m.grid("Paint", [[Vec(x, -.03, z) for x in xs] for z in zs], paint, lambda i, j: Vec(0, 1, 0))
    def line(points, width, tint):
        for a, b in zip(points, points[1:]):
            across = Vec((b - a).z, 0, -(b - a).x).unit() * (width / 2)
            m.flat("Paint", [a - across, b - across, b + across, a + across], Vec(0, 1, 0), tint)
    for x0, x1 in ((-34, -120), (34, 96)):
        path = [Vec(mix(x0, x1, smooth(0, 1, i / 14)), .0, -i * 12 - 40) for i in range(15)]
        line(path, .5, color("#D9A24C"))
    line([Vec(-260, 0, -66), Vec(260, 0, -66)], .6, color("#D9A24C"))
    for z in (-36, -38): line([Vec(-120, 0, z), Vec(120, 0, z)], .25, color("#C8CFE8"))


def exp2(v): return 2.718281828 ** v


def outside():
    m = Field()
    ground(m)
    for z, paint, high, seed in ((-890, "#6A5F8C", 30, 1.7), (-870, "#54517F", 19, 4.1), (-850, "#41456F", 11, 2.6)):          # hills
        top = [(x, 4 + high * (.5 + .3 * sin(x * .0061 + seed) + .2 * sin(x * .017 + seed * 3) + .05 * sin(x * .071 + seed))) for x in range(-900, 901, 18)]
        m.grid("Paint", [[Vec(x, 0, z), Vec(x, y, z)] for x, y in top], color(paint), lambda i, j: Vec(0, 0, 1))
    random.seed(12)
    for x in range(-640, 640, 23):                         # the town, far behind
        high, wide = random.uniform(6, 20) * (1.6 if random.random() < .12 else 1), random.uniform(10, 24)
        m.flat_to_us(x, x + wide, 0, high, -700, color(random.choice(("#4A4B7B", "#514F80", "#454877"))))
        for _ in range(random.randrange(1, 5)):
            wx, wy = x + random.uniform(1, wide - 2.4), random.uniform(2, max(3, high - 2))
            m.flat_to_us(wx, wx + 1.6, wy, wy + 1.1, -699.5, color(random.choice(("#FFD08A", "#F2B36A", "#BFD0FF"))))
    m.concourse(-196, -58, -262, 13)
    m.concourse(112, 226, -284, 12)
    m.concourse(-330, -205, -300, 10)
    m.solid((-142, 13, -284), (-104, 20, -266), "#5A6496", .5)
    for k in range(9): m.flat_to_us(-140 + 4 * k, -137.4 + 4 * k, 15, 18, -265.9, color("#FFD59A" if k % 4 else "#4A5088"))

    x, z = TOWER
    m.solid((x - 7, 0, z - 7), (x + 7, 7, z), "#4E5788", .6)
    m.solid((x - 2.3, 0, z - 2.3), (x + 2.3, 30, z + 2.3), "#7F8CBE", .5)
    def ring(y, r): return [Vec(x + r * cos(tau * (i + .5) / 10), y, z + r * sin(tau * (i + .5) / 10)) for i in range(10)]
    for low, high, r0, r1, paint, glows in ((29, 31, 3.0, 5.6, "#7481B4", 0), (31, 34.6, 5.4, 6.4, "#FFD596", 1), (34.6, 35.6, 7.0, 6.6, "#66729F", 0)):
        def tint(p): return color(paint)
        first = len(m.vertices)
        m.grid("Paint", [ring(low, r0), ring(high, r1)], tint if glows else WHITE, closed=True, outside=lambda p: Vec(p.x - x, 0, p.z - z))
        if not glows: m.shade(first, lambda _: linear(paint), .6)
    for p, q in zip(ring(31, 5.5), ring(34.6, 6.5)): m.rod("Paint", p, q, .13, segments=4, tint=color("#39406F"))
    m.solid((x - .15, 35.6, z - .15), (x + .15, 43, z + .15), "#7F8CBE")
    for x, z in MASTS:
        m.solid((x - .22, 0, z - .22), (x + .22, 21, z + .22), "#5F6A9C", .5)
        m.solid((x - 2.8, 20.4, z - .3), (x + 2.8, 21.4, z), "#5F6A9C", .5)

    m.airplane("A320", -52, -78, 205, "#FF7A5C", "#E9D9E6")              # its tail stands beside the door
    m.airplane("B737", -92, -222, 186, "#36C6A0")
    m.airplane("E190", -142, -224, 176, "#FFBE45")
    m.airplane("A330", 148, -232, 190, "#7A6CF0")
    m.bridge(-98, -262, 21)
    m.bridge(-147, -262, 19)
    m.bridge(141, -284, 18)
    m.truck(-78, -176)
    m.truck(30, -96, "#8FA3D6", -1)
    for k in range(4): m.solid((34 + 4.2 * k, .5, -170.9), (37.2 + 4.2 * k, 2, -169.1), ("#D7DEF2", "#9FB0DC")[k % 2])
    m.solid((51, .4, -171), (54, 1.9, -169), "#E6B04A")
    return m


def lights():
    m = Model()
    for x, z in MASTS:
        for dx in (-2, 0, 2): m.glow((x + dx, 20.9, z + .5), 2.7, color("#FFE0AE"))
    for i in range(26):                                    # along the taxiway and the runway behind it
        m.glow((-312 + 24 * i, .5, -330), .6, color("#5CA8FF"))
        m.glow((-470 + 37 * i, .7, -470), .9, color("#FFE9C4" if i % 5 else "#FF6A5A"))
    m.glow((TOWER[0], 43.2, TOWER[1]), 2.4, color("#FF4A3C"))
    for dz in (-1, 1): m.glow((25.9, 1.1, -96 + dz), .9, color("#FFF1CF"))
    return m


if __name__ == "__main__":
    os.makedirs(out, exist_ok=True)
    paint_sky()
    things = outside()
    things.write(out + "/Outside", ["Paint"])
    lights().write(out + "/Lights", ["Glow"])
    bus, taxi = Field(), Field()                           # these two move
    bus.bus(0, 0)
    bus.write(out + "/Bus", ["Paint"])
    taxi.airplane("E190", 0, 0, -90, "#FF8AC4")
    taxi.write(out + "/Taxi", ["Paint"])
    departure = Model()
    departure.glow((0, 0, 0), 3.5, color("#FFF1CF"))
    departure.write(out + "/Departure", ["Glow"])
