"""What challenges put into the world: the stripe to touch down on, the zone to stop in, the column over a place to drop at, and crates.
Metres; x right, y up, z the way one flies. Alpha is how much of a marker one sees."""
import os
import sys

from shapes import *

out = sys.argv[1] + "/Challenge/"
os.makedirs(out, exist_ok=True)
AMBER, CYAN, WHITE_, RED = color("#FFBE45"), color("#63DBF7"), (1, 1, 1), color("#F2554E")
UP = Vec(0, 1, 0)


def save(name, model, *materials):
    model.write(out + name, materials)
    print(name, sum(len(p) for p in model.parts.values()))


# ---- The stripe: one metre each way, and scaled. The goal is its middle line. -----------------------------------------------------------
m = Model()
for z0, z1, tint in ((-.5, -.34, RED), (-.34, -.2, WHITE_), (-.2, -.06, RED), (-.06, .06, AMBER), (.06, .2, RED), (.2, .34, WHITE_), (.34, .5, RED)):
    m.flat("Stripe", [Vec(x, .12, z) for x, z in ((-.5, z0), (.5, z0), (.5, z1), (-.5, z1))], UP, (*tint, .92))
save("Stripe", m, "Stripe")

# An arrow that points down at it.
m = Model()
front = Vec(0, 0, -1)
def arrow(size, z, tint):
    points = [(-9, 34), (9, 34), (9, 16), (19, 16), (0, 0), (-19, 16), (-9, 16)]
    middle = 17
    p = [Vec(x * size, (y - middle) * size + middle + 12, z) for x, y in points]
    m.flat("Marker", [p[0], p[1], p[2], p[6]], front, tint)
    m.flat("Marker", [p[3], p[4], p[5]], front, tint)
arrow(1.14, .2, (*color("#0A1630"), .9))
arrow(1, 0, (*AMBER, 1))
save("Arrow", m, "Marker")

# Light that turns around it, and streaks that rise in it. Far away it is a column, scaled by 20 and 50; from near only a ring is left.
m = Model()
n, r, top = 48, 3, 3
for part, radius, turns, tint, a in (("Walls", r, 12, AMBER, .75), ("Streaks", .72 * r, 8, WHITE_, .6)):
    rows = [[m.vertex(Vec(radius * cos(tau * k / n), y, radius * sin(tau * k / n)), Vec(cos(tau * k / n), 0, sin(tau * k / n)),
                      (*tint, alpha), (turns * k / n, y / top)) for k in range(n + 1)] for y, alpha in ((0, a), (top, 0))]
    for k in range(n): m.quad(part, rows[0][k], rows[1][k], rows[1][k + 1], rows[0][k + 1])
save("Beacon", m, "Walls", "Streaks")


# ---- The zone to stop in: 60 by 120 m of light that fades upwards, and chevrons on the ground ---------------------------------------------
m = Model()
W, L, H = 30, 60, 14
corners = [(-W, -L), (W, -L), (W, L), (-W, L)]
for (x0, z0), (x1, z1) in zip(corners, corners[1:] + corners[:1]):
    made = [m.vertex(Vec(x, y, z), Vec(-z1 + z0, 0, x1 - x0), (1, 1, 1, a)) for x, y, z, a in ((x0, 0, z0, .75), (x1, 0, z1, .75), (x1, H, z1, 0), (x0, H, z0, 0))]
    m.quad("Marker", *made)
m.flat("Marker", [Vec(x, .15, z) for x, z in corners], UP, (1, 1, 1, .16))
for z in range(-50, 50, 20):
    for side in (-1, 1):
        m.flat("Marker", [Vec(0, .2, z + 12), Vec(side * 14, .2, z), Vec(side * 14, .2, z + 6), Vec(0, .2, z + 18)], UP, (1, 1, 1, .5))
save("Zone", m, "Marker")


# ---- A gate in the air: a ring of light 150 m across, with marks that point in ------------------------------------------------------------
m = Model()
n = 72
for inner, outer, tint, a, b in ((70, 75, CYAN, .95, .95), (58, 70, CYAN, 0, .45), (75, 81, CYAN, .45, 0)):
    rims = [[m.vertex(Vec(r * cos(tau * k / n), r * sin(tau * k / n), 0), Vec(0, 0, -1), (*tint, alpha)) for k in range(n)] for r, alpha in ((inner, a), (outer, b))]
    for k in range(n): m.quad("Marker", rims[0][k], rims[1][k], rims[1][(k + 1) % n], rims[0][(k + 1) % n])
for k in range(8):
    out_, side = Vec(cos(tau * k / 8), sin(tau * k / 8), 0), Vec(-sin(tau * k / 8), cos(tau * k / 8), 0)
    m.flat("Marker", [out_ * 44, out_ * 56 + side * 6, out_ * 52, out_ * 56 - side * 6], Vec(0, 0, -1), (1, 1, 1, .8))
save("Ring", m, "Marker")


# ---- Where the nose stops at a gate: one metre across, two high, and scaled. -----------------------------------------------------------------
m = Model()
n = 48
ring = [(.5 * cos(tau * k / n), .5 * sin(tau * k / n)) for k in range(n)]
made = [[m.vertex(Vec(x, y, z), Vec(x, 0, z), (1, 1, 1, a)) for x, z in ring] for y, a in ((-1, .8), (.2, 0))]
for k in range(n): m.quad("Marker", made[0][k], made[1][k], made[1][(k + 1) % n], made[0][(k + 1) % n])
save("GateWalls", m, "Marker")
m = Model()
middle = m.vertex(Vec(0, -1, 0), UP, (1, 1, 1, .25))
rim = [m.vertex(Vec(x, -1, z), UP, (1, 1, 1, .55)) for x, z in ring]
for k in range(0, n, 2): m.quad("Marker", middle, rim[k], rim[k + 1], rim[(k + 2) % n])
save("GateFloor", m, "Marker")


# ---- The column over a place to drop at. Its height is scaled by 1 to 10. -----------------------------------------------------------------------
m = Model()
def ring(radius, low, high, tint, a, b):
    n = 48
    rows = [[(Vec(radius * cos(tau * k / n), y, radius * sin(tau * k / n)), alpha) for k in range(n)] for y, alpha in ((low, a), (high, b))]
    made = [[m.vertex(p, Vec(p.x, 0, p.z), (*tint, alpha)) for p, alpha in row] for row in rows]
    for k in range(n): m.quad("Marker", made[0][k], made[1][k], made[1][(k + 1) % n], made[0][(k + 1) % n])
ring(190, -10, 25, AMBER, .55, .22)
ring(190, 25, 110, AMBER, .22, 0)
ring(60, -10, 110, AMBER, .9, .25)
ring(26, -10, 110, WHITE_, .8, .2)
save("Column", m, "Marker")


# ---- A crate below its parachute ---------------------------------------------------------------------------------------------------------------------
m = Model()
wood, strap = color("#B9854D"), color("#27407A")
m.box("Crate", (-1.3, -1.1, -1.3), (1.3, 1.1, 1.3), wood)
for s in (-.62, .62):
    m.box("Crate", (s - .11, -1.14, -1.34), (s + .11, 1.14, 1.34), strap)
    m.box("Crate", (-1.34, -1.14, s - .11), (1.34, 1.14, s + .11), strap)
m.box("Crate", (-1.5, -1.35, -1.5), (1.5, -1.12, 1.5), color("#7A5632"))
TOP, R, n = 9.5, 4.6, 16
for k in range(0, n, 2):
    edge = Vec(R * cos(tau * k / n), TOP - 3.1, R * sin(tau * k / n))
    m.rod("Crate", (0, 1.2, 0), edge, .03, segments=4, tint=color("#E9EDF7"))
# Gores of two colours, bulging.
for k in range(n):
    tint = (AMBER, color("#FFF6E8"))[k % 2]
    rows = []
    for i in range(7):
        up = i / 6 * pi / 2
        r, y = R * cos(up) + .12, TOP - 3.1 + 3.1 * sin(up)
        rows.append([Vec(r * cos(tau * (k + f) / n) * bulge, y, r * sin(tau * (k + f) / n) * bulge) for f, bulge in ((0, 1), (.5, 1.05), (1, 1))])
    m.grid("Crate", rows, tint, outside=lambda p: Vec(p.x, 3, p.z))
save("Crate", m, "Crate")
