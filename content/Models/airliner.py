"""The Curlew 200, an airliner with two engines. Writes its meshes and the template that puts them together.

The nose looks along z; the ground is at y = 0, the main wheels stand near z = 0. What moves in flight is a part of its own, and
turns about its node's x axis. The left half of the airplane is the right one, mirrored."""
import json
import os
import sys

from shapes import *

out = sys.argv[1]
os.makedirs(out + "/Airliner", exist_ok=True)

# Painted in the airline's three colours, and what is the same for all.
MATERIALS = ["mat_01", "mat_02", "mat_03", "Metal", "Glass", "Dark", "Blades", "Glow"]
SHADE = (.80, .84, .92)                               # the wings are a little greyer than the body


def node(name, model=None, children=(), **placed):
    n = {"name": name, **placed}
    if model:
        model.write(f"{out}/Airliner/{name}.obj", MATERIALS)
        used = [m for m in MATERIALS if m in model.parts]
        materials = ["Materials/Airliner/" + m for m in used]
        n["components"] = [{"type": "MeshRenderer", "mesh": "Models/Airliner/" + name, "materials": materials}]
    if children: n["children"] = list(children)
    return n


# ---- The body: an ellipse at each place along z --------------------------------------------------------------------------
MIDDLE, RADIUS, TIP, NOSE, TAIL = 3.9, 2.03, 17.2, 6.3, -20.8

TOP = [(0, -.60), (.14, -.30), (.30, .08), (.46, .50), (.60, .96), (.72, 1.42), (.85, 1.83), (1, RADIUS), (1.2, RADIUS)]
LOW = [(0, -.60), (.14, -.88), (.30, -1.20), (.50, -1.58), (.70, -1.86), (.86, -1.99), (1, -RADIUS), (1.2, -RADIUS)]
WIDE = [(0, 0), (.14, .33), (.30, .74), (.50, 1.24), (.70, 1.70), (.86, 1.95), (1, RADIUS), (1.2, RADIUS)]
TAIL_TOP = [(-30, 1.40), (TAIL, 1.40), (-17, 1.80), (-12, RADIUS), (-6, RADIUS)]
TAIL_LOW = [(-30, .95), (TAIL, .95), (-17, -.02), (-12.5, -1.30), (-9, -1.90), (-6, -RADIUS), (0, -RADIUS)]
TAIL_WIDE = [(-30, .22), (TAIL, .22), (-17, 1.08), (-12, 1.78), (-7, RADIUS), (0, RADIUS)]


def body(z):
    """Height of the middle, half the width, half the height."""
    if z > TIP - NOSE:                                # measured by the root, so the tip is round
        u = sqrt(clamp((TIP - z) / NOSE))
        top, low, wide = along(TOP, u), along(LOW, u), along(WIDE, u)
    else:
        top, low, wide = along(TAIL_TOP, z), along(TAIL_LOW, z), along(TAIL_WIDE, z)
    return MIDDLE + (top + low) / 2, max(wide, 1e-4), max((top - low) / 2, 1e-4)


def skin(z, angle):
    y, wide, high = body(z)
    return Vec(wide * cos(angle), y + high * sin(angle), z)


def skin_normal(z, angle):
    if z > TIP - 1e-3: return Vec(0, 0, 1)
    step = 1e-3
    def outside(p, z):
        y, wide, high = body(z)
        return (p.x / wide) ** 2 + ((p.y - y) / high) ** 2
    p = skin(z, angle)
    y, wide, high = body(z)
    slope = (outside(p, min(z + step, TIP - 1e-4)) - outside(p, z - step)) / (2 * step)
    return Vec(2 * p.x / wide ** 2, 2 * (p.y - y) / high ** 2, slope).unit()


def from_ahead(x, y, raised=0.012):
    """Where a line along z meets the nose."""
    low, high = TIP - NOSE, TIP - 1e-4
    for _ in range(40):
        z = (low + high) / 2
        at, wide, tall = body(z)
        if (x / wide) ** 2 + ((y - at) / tall) ** 2 < 1: low = z
        else: high = z
    at, wide, tall = body(low)
    n = skin_normal(low, atan2((y - at) / tall, x / wide))
    return Vec(x, y, low) + n * raised, n


def from_side(side, raised=0.008):
    def onto(z, y):
        at, wide, tall = body(z)
        angle = asin(clamp((y - at) / tall, -1, 1))
        n = skin_normal(z, angle)
        return Vec(side * wide * cos(angle), y, z) + Vec(side * n.x, n.y, n.z) * raised, Vec(side * n.x, n.y, n.z)
    return onto


def fuselage():
    m = Model()
    stations = [TIP - NOSE * (i / 26) ** 2 for i in range(27)] + [z * 1.0 for z in range(10, -6, -2)]
    stations += [mix(-6, TAIL, i / 20) for i in range(21)]
    around, below = 40, 14

    def water(z):                                     # the angle where the white ends
        y, wide, high = body(z)
        line = MIDDLE - 1.02 - .22 * smooth(11, TIP, z) + 3.6 * smooth(-8.5, -19, z)
        return asin(clamp((line - y) / high, -1, 1))
    def part(material, count, angle):
        rows = [[angle(z, j / count) for j in range(count + 1)] for z in stations]
        points = [[skin(z, a) for a in row] for z, row in zip(stations, rows)]
        m.grid(material, points, normal=lambda i, j: skin_normal(stations[i], rows[i][j]))
    part("mat_01", around, lambda z, t: mix(water(z), pi - water(z), t))
    part("mat_03", below, lambda z, t: mix(water(z), -pi - water(z), t))

    # Windows of the cockpit: two panes ahead and two at each side.
    for side in (-1, 1):
        for pane in ([(.05, .82), (.86, .77), (.93, .20), (.05, .27)], [(.95, .765), (1.37, .64), (1.57, .03), (1.03, .17)]):
            m.patch("Glass", cut(soften([(side * x, MIDDLE + y) for x, y in pane], .12), .12), from_ahead, rings=6)
        onto = from_side(side)
        for i in range(47):
            z = 10.6 - i * .533
            if abs(z + .3) > .5: m.patch("Glass", rounded(.24, .36, .115, 3, (z, MIDDLE + .42)), onto, rings=1)
        for z in (12.1, -14.6):                       # doors: a seam and a small window
            seam = cut(rounded(.92, 1.95, .2, 4, (z, MIDDLE + .05)), .2)
            inner = [(mix(z, a, .94), mix(MIDDLE + .05, b, .972)) for a, b in seam]
            rows = [[onto(*p)[0] for p in line] for line in (seam, inner)]
            m.grid("Metal", rows, normal=lambda i, j: onto(*seam[j])[1], closed=True, tint=(.45, .5, .6))
            m.patch("Glass", rounded(.2, .28, .09, 3, (z, MIDDLE + .45)), onto, rings=1)

    # Where the wing goes through, the belly is fuller.
    rows, count = [], 32
    for i in range(25):
        z = mix(6.6, -7.2, i / 24)
        full = smooth(6.6, 3.2, z) * smooth(-7.2, -3.0, z)
        rows.append([Vec((1.25 + 1.05 * full) * cos(a), MIDDLE - 1.45 - (.25 + .62 * full) * sin(a), z)
                     for a in (mix(-.5, pi + .5, j / count) for j in range(count + 1))])
    m.grid("mat_03", rows, outside=lambda p: Vec(p.x, p.y - MIDDLE + 1, 0))

    for z, high in ((7.5, .32), (1.5, .4)):           # aerials
        blade = (0, 0), (.03, .15), (0, .45), (-.03, .15)
        rows = [[Vec(x, MIDDLE + 2 + up * high, z - up * .25 - back) for x, back in blade] for up in (0, 1)]
        m.grid("mat_01", rows, closed=True, outside=lambda p: Vec(p.x, 0, 0))
    m.lathe("Dark", [(TAIL - .25, .12), (TAIL - .25, .17), (TAIL + .3, .2)], Vec(0, MIDDLE + 1.17, 0), segments=12)
    return m


# ---- Wings, and whatever has their shape -----------------------------------------------------------------------------------
class Wing:
    """front(s): its leading edge; chord(s), thick(s); up(s): the way out of its upper side; s runs from root to tip. An arched one
    has a fuller upper side."""
    def __init__(self, front, chord, thick, up, twist=lambda s: 0, arch=.36):
        self.front, self.chord, self.thick, self.up, self.twist, self.arch = front, chord, thick, up, twist, arch

    def at(self, s, a, side=0):
        """a: 0 at the front, 1 at the back; side: 1 upper, -1 lower, 0 between."""
        t = self.thick(s) * 5 * (.2969 * sqrt(a) - .126 * a - .3516 * a * a + .2843 * a ** 3 - .1036 * a ** 4)
        back = Vec(0, 0, -1) - self.up(s) * self.twist(s)
        return self.front(s) + (back * a + self.up(s) * (side * t + self.arch * a * (1 - a) * self.thick(s))) * self.chord(s)

    def skin(self, m, material, s0, s1, a0=0, a1=1, steps=8, tint=WHITE):
        places = [mix(s0, s1, i / steps) for i in range(steps + 1)]
        cuts = [mix(a0, a1, (1 - cos(pi * k / 12)) / 2) for k in range(13)]
        line = [(a, 1) for a in reversed(cuts)] + [(a, -1) for a in cuts[1:]]
        rows = [[self.at(s, a, side) for a, side in line] for s in places]
        middle = [self.at(s, (a0 + a1) / 2) for s in places]
        m.grid(material, rows, tint, outside=lambda p: p - min(middle, key=lambda c: (c - p).dot(c - p)))
        for s, row, way in ((s0, rows[0], -1), (s1, rows[-1], 1)): m.flat(material, row, (self.at(s1, a0) - self.at(s0, a0)) * way, tint)
        if a1 < 1: m.grid("Dark", [[row[0] for row in rows], [row[-1] for row in rows]], outside=lambda p: Vec(0, 0, -1))
        return m

    def moving(self, name, material, s0, s1, a0, steps=4):
        """A flap, an aileron, a rudder: it hangs on the line a0."""
        m = self.skin(Model(), material, s0, s1, a0, 1, steps)
        hinge = self.at(s0, a0)
        return node(name, m, **m.about(hinge, (self.at(s1, a0) - hinge).unit()))


def main_wing():
    bend = [(0, 3), (8, 8.5), (14, 14), (15.6, 16), (16.5, 40), (17.3, 68), (19, 74)]          # degrees upwards
    places = [Vec(1.3, 2.95, 0)]
    for i in range(380): places.append(places[-1] + Vec(cos(radians(along(bend, i / 20))), sin(radians(along(bend, i / 20))), 0) * .05)
    front = [(0, 4.1), (4.3, 1.35), (15.6, -4.65), (16.8, -5.6), (18, -7.0), (19, -8.2)]
    chord = [(0, 7.4), (4.3, 4.5), (15.6, 1.75), (16.8, 1.35), (18.2, .62), (19, .5)]
    def straight(keys, s):
        (s0, v0), (s1, v1) = next((a, b) for a, b in zip(keys, keys[1:]) if s <= b[0] or b is keys[-1])
        return mix(v0, v1, (s - s0) / (s1 - s0))
    def spine(s):
        i = min(int(s * 20), len(places) - 2)
        return places[i] + (places[i + 1] - places[i]) * (s * 20 - i)
    return Wing(front=lambda s: Vec(spine(s).x, spine(s).y, straight(front, s)), chord=lambda s: straight(chord, s),
                thick=lambda s: along([(0, .145), (5, .12), (15, .10), (19, .09)], s),
                up=lambda s: Vec(-sin(radians(along(bend, s))), cos(radians(along(bend, s))), 0), twist=lambda s: mix(.05, -.03, clamp(s / 15)))


def half():
    wing = main_wing()
    m = Model()
    for s0, s1, a1 in ((0, 1.1, 1), (1.1, 4.4, .74), (4.4, 4.7, 1), (4.7, 10.9, .74), (10.9, 11.2, 1), (11.2, 15, .74), (15, 15.9, 1)):
        wing.skin(m, "mat_01", s0, s1, 0, a1, max(1, round((s1 - s0) * 1.2)), SHADE)
    wing.skin(m, "mat_02", 15.9, 18.2, steps=14)
    for s in (2.6, 6.5, 9.6):                         # fairings of the flap tracks
        p = wing.at(s, .62, -1)
        drop = [(-2.2 + .1 * i, .17 * sqrt(max(0, sin(pi * i / 32)))) for i in range(33)]
        m.lathe("mat_01", drop, Vec(p.x, p.y - .12, p.z + .35), segments=10, tint=SHADE)

    stab = Wing(front=lambda s: Vec(.5 + s, MIDDLE + 1.02 + .12 * s, -15.9 - .66 * s), chord=lambda s: mix(3.9, 1.5, s / 6),
                thick=lambda s: .1, up=lambda s: Vec(-.12, 1, 0).unit())
    tail = stab.skin(Model(), "mat_01", 0, 6, 0, .7, 6, SHADE)

    leg = Model()
    leg.rod("Metal", (0, 0, 0), (0, -2.35, 0), .13, .11, tint=(.62, .68, .8))
    leg.rod("Metal", (0, -1.0, 0), (-1.15, .05, .1), .06, tint=(.5, .56, .7))
    leg.rod("Metal", (0, -1.3, -.16), (0, -2.25, -.3), .05, tint=(.5, .56, .7))
    leg.rod("Metal", (-.5, -2.42, 0), (.5, -2.42, 0), .09, tint=(.5, .56, .7))
    for x in (-.42, .42): wheel(leg, Vec(x, -2.42, 0), .56, .38)
    leg.box("mat_01", (.2, -1.55, -.42), (.24, -.1, .42), tint=(.75, .79, .88))
    return [
        node("Wing", m),
        wing.moving("FlapInner", "mat_01", 1.1, 4.4, .745),
        wing.moving("FlapOuter", "mat_01", 4.7, 10.9, .745),
        wing.moving("Aileron", "mat_01", 11.2, 15.0, .745),
        node("Stabiliser", tail),
        stab.moving("Elevator", "mat_01", .15, 5.7, .705),
        node("GearMain", leg, position=[3.75, 2.98, -.55]),
    ]


def wheel(m, center, radius, width):
    tyre = [(-.5, .55), (-.5, .82), (-.42, .95), (-.25, 1), (.25, 1), (.42, .95), (.5, .82), (.5, .55)]
    m.lathe("Dark", [(p * width, r * radius) for p, r in tyre], center, "x", 28, tint=(.55, .6, .75))
    rim = [(-.36, 0), (-.36, .5), (-.5, .55), (-.5, .55), (.5, .55), (.5, .55), (.36, .5), (.36, 0)]
    m.lathe("Metal", [(p * width, r * radius) for p, r in rim], center, "x", 20, tint=(.7, .75, .85))


def fin():
    f = Wing(front=lambda s: Vec(0, MIDDLE + 1.55 + s, -12.1 - .86 * s - .9 * smooth(1.4, 0, s) + 1.6 * smooth(1.5, 0, s)),
             chord=lambda s: mix(6.6, 2.35, s / 6.4) + .7 * smooth(1.5, 0, s), thick=lambda s: .1, up=lambda s: Vec(1, 0, 0), arch=0)
    m = f.skin(Model(), "mat_02", 0, 6.4, 0, .7, 12)
    for side in (-1, 1):                              # the emblem: a bird's two wings
        for start, end, wide in (((1.5, .14), (4.9, .60), 1.0), ((1.3, .30), (3.3, .62), .7)):
            rows = []
            for i in range(17):
                t = i / 16
                s, a = mix(start[0], end[0], t ** .75), mix(start[1], end[1], t)
                rows.append([f.at(s + w * wide * sin(pi * t) ** .8, a, side) + Vec(side * .012, 0, 0) for w in (-.5, 0, .5)])
            m.grid("mat_01", rows, outside=lambda p: Vec(side, 0, 0))
    return [node("Fin", m), f.moving("Rudder", "mat_02", .3, 6.25, .705)]


# ---- Engines ---------------------------------------------------------------------------------------------------------------
def engine():
    m = Model()
    lip = [(2.05, 1.155), (2.2, 1.125), (2.31, 1.08), (2.37, 1.02), (2.37, .97), (2.3, .925), (2.15, .90), (1.9, .89)]
    m.lathe("mat_02", [(-1.5, .93), (-1.0, 1.05), (-.4, 1.15), (.3, 1.215), (1.0, 1.225), (1.6, 1.2), (2.05, 1.155)], segments=48)
    m.lathe("Metal", lip, segments=48)
    m.lathe("Dark", [(1.9, .89), (1.2, .9)], segments=48, tint=(.9, .95, 1))
    m.lathe("Dark", [(1.0, .9), (1.0, 0)], segments=24, tint=(.25, .3, .4))
    m.lathe("Dark", [(-1.5, .86), (-1.5, .93)], segments=32)
    m.lathe("Dark", [(-1.45, .9), (-1.4, .5)], segments=32)
    m.lathe("Metal", [(-2.35, .42), (-1.9, .56), (-1.2, .72)], segments=32, tint=(.6, .62, .7))
    m.lathe("Metal", [(-2.95, .02), (-2.7, .14), (-2.2, .32), (-2.2, .42)], segments=24, tint=(.45, .46, .52))
    rows = []                                         # the pylon
    for i in range(9):
        t = i / 8
        z, low, high = mix(1.35, -2.6, t), mix(1.15, .75, t), mix(1.2, 1.55, smooth(0, .5, t))
        half_width = .19 * sin(pi * clamp(.08 + t * .9)) + .01
        rows.append([Vec(half_width, low, z), Vec(half_width, high, z), Vec(-half_width, high, z), Vec(-half_width, low, z)])
    for first, way in ((0, Vec(1, 0, 0)), (1, Vec(0, 1, 0)), (2, Vec(-1, 0, 0))):
        m.grid("mat_01", [row[first:first + 2] for row in rows], SHADE, outside=lambda p: way)

    fan = Model()
    blades = 22
    for k in range(blades):
        rows = []
        for i in range(7):
            r, t = mix(.24, .885, i / 6), i / 6
            turn, width = mix(.45, 1.05, t), mix(.2, .34, t)                 # the tips stand flatter in the wind
            row = []
            for j in (-1, 0, 1):
                swing = tau * k / blades + j * width * sin(turn) / 2 / r + .18 * t * t
                row.append(Vec(r * cos(swing), r * sin(swing), j * width * cos(turn) / 2 - .02 * j * j))
            rows.append(row)
        fan.grid("Blades", rows, lambda p: (clamp(.55 + 7 * p.z),) * 3, outside=lambda p: Vec(0, 0, 1))
    fan.lathe("mat_01", [(.06, .26), (.2, .245), (.36, .17), (.46, .08), (.5, 0)], segments=32)
    spiral = []
    for i in range(15):                               # painted on, so that people see that it turns
        t = i / 14
        r, angle = mix(.05, .2, t), 3.6 * t
        z = along([(0, .5), (.08, .46), (.17, .36), (.245, .2)], r) + .012
        spiral.append([Vec(q * cos(angle), q * sin(angle), z - (q - r) * 1.1) for q in (r, r + .015 + .035 * sin(pi * t))])
    fan.grid("Dark", spiral, outside=lambda p: Vec(0, 0, 1))
    return node("Engine", m, [node("Fan", fan, position=[0, 0, 1.35])])


def nose_gear():
    m = Model()
    m.rod("Metal", (0, .3, 0), (0, -1.45, 0), .1, .085, tint=(.62, .68, .8))
    m.rod("Metal", (0, -.5, 0), (0, .25, -1.0), .05, tint=(.5, .56, .7))
    m.rod("Metal", (-.3, -1.5, 0), (.3, -1.5, 0), .06, tint=(.5, .56, .7))
    for x in (-.25, .25): wheel(m, Vec(x, -1.5, 0), .38, .22)
    for x in (-.42, .42): m.box("mat_01", (x - .015, -.75, -.9), (x + .015, .12, .9), tint=(.75, .79, .88))
    m.box("Metal", (-.2, -.72, .06), (.2, -.52, .2), tint=(.5, .56, .7))
    return m


def lights():
    tip = main_wing().at(18.2, .3)
    steady, flashing = Model(), Model()
    steady.glow(Vec(tip.x, tip.y, tip.z + .15), .9, color("#2BE58C"))                          # green is right, red is left
    steady.glow(Vec(-tip.x, tip.y, tip.z + .15), .9, color("#FF3B30"))
    for x in (-2.35, 2.35): steady.glow((x, 3.02, 4.35), .85, color("#FFF1CF"))
    for x in (-.13, .13): steady.glow((x, 1.26, 12.62), .42, color("#FFF1CF"))
    flashing.glow((0, MIDDLE + RADIUS + .12, 2.6), .8, color("#FF4A3C"))
    flashing.glow((0, MIDDLE - RADIUS - .42, 1.0), .8, color("#FF4A3C"))
    return steady, flashing


pod, right = engine(), half()
steady, flashing = lights()
template = node("Airliner", children=[
    node("Fuselage", fuselage()),
    node("Right", children=right),
    node("Left", children=right, scale=[-1, 1, 1]),
    *fin(),
    {**pod, "name": "EngineRight", "position": [5.75, 1.98, 2.45]},
    {**pod, "name": "EngineLeft", "position": [-5.75, 1.98, 2.45]},
    node("GearNose", nose_gear(), position=[0, 1.88, 12.4]),
    node("Lights", steady), node("Beacons", flashing),
])
with open(out + "/Airliner.json", "w") as file: json.dump(template, file, indent=1)
