"""The hangar, and the airport at dusk that is seen through its door. Light that never changes is painted into the colours here,
so drawing it costs next to nothing.

The airplane stands at the middle and looks along z; the door is behind it."""
import os
import random
import sys

from shapes import *

out = sys.argv[1]
os.makedirs(out + "/Hangar", exist_ok=True)
random.seed(7)
def pick(*things): return things[int(random.random() * len(things))]

SIDE, HIGH, DOOR, BACK = 27.0, 15.0, -26.0, 66.0        # half the width; height; where the door and the far end are
OPEN, LINTEL = 23.2, 13.1                               # half the door's width, its height


def light(text): return Vec([v * (v * (v * .305306 + .682171) + .012523) for v in color(text)])
def shown(c): return tuple(clamp(1.055 * clamp(v) ** (1 / 2.4) - .055) for v in c)


# ---- The light ---------------------------------------------------------------------------------------------------------------
LAMPS = [Vec(x, HIGH - 1.3, z) for z in range(-20, 64, 6) for x in (-20, -12, -4, 4, 12, 20)]
COLD, WARM = light("#CFE0FF") * 9.5, light("#FF9E6B") * 26
GLOW = [Vec(x, y, DOOR) for x in (-18, -6, 6, 18) for y in (2, 6, 10)]


class Paint:
    """A colour, as it looks in this light: under lamps that shine down, with the evening coming through the door."""
    def __init__(self, paint): self.paint = light(paint)

    def at(self, place, normal):
        sum = light("#25386B") * .55
        for lamps, shine, way in ((LAMPS, COLD, Vec(0, -1, 0)), (GLOW, WARM * (1 / len(GLOW)), Vec(0, 0, 1))):
            strength = 0
            for lamp in lamps:
                to = lamp - place
                far = to.dot(to) + 1.5
                strength += max(0, to.dot(normal)) * max(0, -to.dot(way)) / far ** 2
            sum += shine * strength
        return shown(Vec(p * s for p, s in zip(self.paint, sum)))


class Lit(Model):
    def vertex(self, at, normal, tint=WHITE, uv=None):
        return super().vertex(at, normal, tint.at(at, normal) if isinstance(tint, Paint) else tint, uv)


def sheet(m, material, corner, u, v, normal, paint, nu, nv):
    """A flat piece in small squares, for the light to change on."""
    corner, u, v = Vec(corner), Vec(u), Vec(v)
    rows = [[corner + u * (i / nu) + v * (j / nv) for j in range(nv + 1)] for i in range(nu + 1)]
    m.grid(material, rows, Paint(paint), lambda i, j: Vec(normal))


def hall():
    m = Lit()
    long = BACK - DOOR
    wall, steel, dark = "#7E9CCB", "#A5BDE2", "#33497C"
    for side in (-1, 1):
        x, beside = side * SIDE, side * OPEN
        # Walls reach below the floor, so that its soft mirror picture does not show what is behind them.
        sheet(m, "Paint", (x, -2, DOOR), (0, 0, long), (0, HIGH + 2, 0), (-side, 0, 0), wall, 46, 9)
        sheet(m, "Paint", (beside, -2, DOOR), (x - beside, 0, 0), (0, LINTEL + 2, 0), (0, 0, 1), wall, 3, 9)
        m.box("Paint", (beside, 0, DOOR - .4), (beside + side * .45, LINTEL, DOOR + .5), Paint(dark))
        for z in range(int(DOOR) + 3, int(BACK), 6): m.box("Paint", (x, 0, z - .16), (x - side * .5, HIGH, z + .16), Paint(steel))
        for y in (4.2, 9.2): m.box("Paint", (x, y, DOOR), (x - side * .22, y + .28, BACK), Paint(steel))
    sheet(m, "Paint", (-SIDE, LINTEL, DOOR), (2 * SIDE, 0, 0), (0, HIGH - LINTEL, 0), (0, 0, 1), wall, 16, 2)
    m.box("Paint", (-OPEN - .45, LINTEL, DOOR - .4), (OPEN + .45, LINTEL + .5, DOOR + .5), Paint(dark))
    sheet(m, "Paint", (-SIDE, 0, BACK), (2 * SIDE, 0, 0), (0, HIGH, 0), (0, 0, -1), wall, 12, 6)

    sheet(m, "Paint", (-SIDE, HIGH, DOOR), (2 * SIDE, 0, 0), (0, 0, long), (0, -1, 0), "#46619C", 12, 24)
    for z in range(int(DOOR) + 3, int(BACK), 6):
        m.box("Paint", (-SIDE, HIGH - 1.05, z - .1), (SIDE, HIGH, z + .1), Paint(steel))
        m.box("Paint", (-SIDE, HIGH - 1.15, z - .28), (SIDE, HIGH - 1.05, z + .28), Paint(steel))
    for x in range(-24, 25, 8): m.box("Paint", (x - .08, HIGH - .45, DOOR), (x + .08, HIGH, BACK), Paint(steel))
    for lamp in LAMPS: m.box("Lamp", lamp - Vec(2.6, 0, .25), lamp + Vec(2.6, .16, .25), color("#D6E2F7"))
    return m


def floor():
    m = Lit()
    sheet(m, "Floor", (-SIDE, 0, DOOR), (2 * SIDE, 0, 0), (0, 0, BACK - DOOR), (0, 1, 0), "#2F4478", 27, 46)
    def line(x0, z0, x1, z1, width, paint, y=.006):
        a, b = Vec(x0, y, z0), Vec(x1, y, z1)
        across = Vec(0, 1, 0).cross((b - a).unit()) * (width / 2)
        count = int((b - a).length() / 4)
        rows = [[a + (b - a) * (i / count) + across * s for s in (-1, 1)] for i in range(count + 1)]
        m.grid("Floor", rows, Paint(paint), lambda i, j: Vec(0, 1, 0))
    line(0, DOOR, 0, BACK, .62, "#22356A", .004)
    line(0, DOOR, 0, BACK, .3, "#E8B23E")
    for side in (-1, 1):
        line(side * 21.5, DOOR, side * 21.5, BACK, .22, "#B9C8EE")
        line(side * 9.2, DOOR, side * 21.5, 30, .16, "#8FA3D6")
    return m


POSTS = (-58, -170), (-92, -230), (64, -200), (118, -260)              # lamps over the apron
TOWER = 33, -300                                                       # where the wing leaves room for it


def outside():
    """Shapes against the evening sky; nothing out there needs light."""
    m = Model()
    def flat(x0, x1, y0, y1, z, paint, wider=0):
        m.flat("Paint", [Vec(x0, y0, z), Vec(x1, y0, z), Vec(x1 + wider, y1, z), Vec(x0 - wider, y1, z)], Vec(0, 0, 1), color(paint))

    ground = {-25.5: "#8B7684", -45: "#6F688A", -90: "#4D4F7E", -200: "#3C4375", -900: "#3A4273"}
    m.grid("Paint", [[Vec(x, -.02, z) for x in (-900, 900)] for z in ground], lambda p: color(ground[p.z]), lambda i, j: Vec(0, 1, 0))
    for z, paint, high, seed in ((-890, "#5A5584", 26, 1.7), (-860, "#474B7C", 15, 4.1)):               # hills
        top = [(x, 4 + high * (.5 + .3 * sin(x * .0061 + seed) + .2 * sin(x * .017 + seed * 3))) for x in range(-900, 901, 30)]
        m.grid("Paint", [[Vec(x, 0, z), Vec(x, y, z)] for x, y in top], color(paint), lambda i, j: Vec(0, 0, 1))

    panes = ["#FFD08A", "#F2B36A", "#C98F66"] + ["#3E447A", "#434A80", "#3A4074"] * 2
    for x0, x1, high, z in ((-170, -95, 11, -420), (-150, -120, 17, -425), (-92, -40, 8, -400), (60, 175, 10, -410),
                            (95, 130, 15, -415), (180, 260, 9, -430), (-270, -185, 9, -440)):           # the terminal
        flat(x0, x1, 0, high, z, "#31386A")
        for floor in range(int((high - 4.9) / 4.2) + 1):
            for i in range(int((x1 - x0 - 5.5) / 3.4) + 1):
                x, y = x0 + 2.5 + 3.4 * i, 3.2 + 4.2 * floor
                flat(x, x + 2.1, y, y + 1.7, z + .4, pick(*panes))

    for x, z in POSTS:
        flat(x - .16, x + .16, 0, 19, z - .3, "#343B6E")
        flat(x - 2.4, x + 2.4, 18.7, 19.3, z - .2, "#343B6E")

    x, z = TOWER
    flat(x - 6, x + 6, 0, 8, z - 1, "#2E3566")
    flat(x - 2.2, x + 2.2, 0, 27, z, "#343B6E")
    flat(x - 3.6, x + 3.6, 27, 31.5, z + 1, "#FFCF8C", wider=1.4)
    for i in range(-2, 3): flat(x + i * 1.7 - .12, x + i * 1.7 + .12, 27, 31.5, z + 1.2, "#2E3566")
    flat(x - 5.4, x + 5.4, 31.5, 33, z + 1.1, "#2E3566")
    flat(x - .2, x + .2, 33, 38, z + 1.1, "#2E3566")
    return m


def airport_lights():
    m = Model()
    for i in range(70):                                 # along taxiways and the runway
        z = pick(-120, -150, -190, -250, -330)
        m.glow((random.uniform(-1, 1) * -z * .62, .5, z), .55, color(pick("#63DBF7", "#FFBE45", "#FFF1CF", "#FF9A5B")))
    for x, z in POSTS:
        for dx in (-1.6, 0, 1.6): m.glow((x + dx, 19, z), 2.6, color("#FFDDA0"))
    m.glow((TOWER[0], 38.4, TOWER[1] + 2), 2.6, color("#FF4A3C"))
    return m


def equipment():
    """What stands along the walls."""
    m = Lit()
    def box(x, y, z, w, h, d, paint): m.box("Paint", (x - w / 2, y, z - d / 2), (x + w / 2, y + h, z + d / 2), Paint(paint))
    def bar(a, b, r, paint): m.rod("Paint", a, b, r, segments=6, tint=Paint(paint))
    def drum(x, y, z, radius, high, paint, axis="y"):
        edge = [(0, 0), (0, radius), (0, radius), (high, radius), (high, radius), (high, 0)]
        m.lathe("Paint", edge, Vec(x, y, z), axis, 14, Paint(paint))

    yellow, pale = "#F0C04A", "#8FA6DA"
    for x, z in ((-24.4, -21.5), (-24.4, -16.5), (24.4, -21.5)):         # docks to work from, three floors high
        for left in (x - 1.3, x + 1.3):
            for end in (z, z + 5): bar((left, 0, end), (left, 8.1, end), .07, yellow)
            for y in (2.4, 4.8, 7.2): bar((left, y + .95, z), (left, y + .95, z + 5), .045, yellow)
        for y in (2.4, 4.8, 7.2): box(x, y, z + 2.5, 2.8, .14, 5, pale)
        bar((x - 1.3, .1, z), (x - 1.3, 2.3, z + 5), .05, pale)
        bar((x - 1.3, 2.5, z + 5), (x - 1.3, 4.7, z), .05, pale)
    for i in range(4): box(-25.9, 0, -7.6 + i * 1.5, .9, 1 + .25 * (i % 2), 1.3, ("#E5ECFA", "#4E86E0")[i % 2])         # tool chests
    for i in range(3): drum(25.6, 0, -1.5 + 1.2 * i, .48, 1.35, "#5FB4E8" if i else "#F0A23C")
    for x in (-19.4, 19.4):                              # cones around the wing tips
        for z in (-9.6, 3.2): m.lathe("Paint", [(0, .24), (.08, .2), (.62, .03)], Vec(x, 0, z), "y", 10, Paint("#FF7A3C"))

    x, z = 22.6, -7.5                                    # the tug
    box(x, .3, z, 2.4, .2, 4.8, "#2A3C70")
    box(x, .35, z, 2.3, .75, 4.6, "#F4B83F")
    box(x, 1.1, z + 1.3, 1.9, .95, 1.5, "#1B2B57")
    box(x, 2.05, z + 1.3, 2.0, .12, 1.6, "#F4B83F")
    for dx in (-1.25, .85):
        for dz in (-1.5, 1.4): drum(x + dx, .48, z + dz, .48, .4, "#20305E", "x")
    return m


def write(name, model, materials): model.write(f"{out}/Hangar/{name}", materials)


write("Hall", hall(), ["Paint", "Lamp"])
write("Equipment", equipment(), ["Paint"])
write("Floor", floor(), ["Floor"])
write("Outside", outside(), ["Paint"])
write("Lights", airport_lights(), ["Glow"])
departure = Model()
departure.glow((0, 0, 0), 3.5, color("#FFF1CF"))
write("Departure", departure, ["Glow"])
