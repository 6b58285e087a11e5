#!/usr/bin/env python3
"""Draws Cities/, what each hub's city looks like from afar: white, for it stands before any of the skies in Weather/ in the colour of the
hour. The drawings are kept, so this is only needed to change them."""
from pathlib import Path
from random import Random

WIDTH, HEIGHT, GROUND = 384, 144, 128

# Each mark is a path around x 0, with its foot at y 0 and upwards counted from there.
MARKS = {
    "needle": [(-1.6, 0), (-.7, 26), (-3, 28), (-3, 32), (-.8, 34), (-.3, 48), (.3, 48), (.8, 34), (3, 32), (3, 28), (.7, 26), (1.6, 0)],
    "ball": [(-1.4, 0), (-1.2, 25), (-3.6, 27), (-4.6, 31), (-3.6, 35), (0, 37), (3.6, 35), (4.6, 31), (3.6, 27), (1.2, 25), (1.4, 0)],
    "pearls": [(-4, 0), (-1.2, 8), (-4.4, 11), (-4.4, 15), (-1.2, 18), (-1, 31), (-3, 33), (-3, 36), (-.8, 38), (0, 54), (.8, 38), (3, 36), (3, 33),
               (1, 31), (1.2, 18), (4.4, 15), (4.4, 11), (1.2, 8), (4, 0)],
    "lattice": [(-10, 0), (-6, 10), (-3.4, 20), (-1.4, 36), (-.5, 50), (.5, 50), (1.4, 36), (3.4, 20), (6, 10), (10, 0), (6, 0), (3, 6), (-3, 6), (-6, 0)],
    "spire": [(-6, 0), (-6, 20), (-4, 20), (-4, 32), (-2, 34), (-.3, 52), (.3, 52), (2, 34), (4, 32), (4, 20), (6, 20), (6, 0)],
    "stairs": [(-9, 0), (-9, 14), (-5, 14), (-5, 28), (-2.4, 32), (0, 50), (2.4, 32), (5, 28), (5, 14), (9, 14), (9, 0)],
    "highest": [(-7, 0), (-6, 16), (-4.4, 17), (-4, 32), (-2.4, 33), (-1.6, 50), (0, 74), (1.2, 50), (2.4, 42), (3, 24), (5, 22), (6.4, 0)],
    "twins": [(-7, 0), (-7, 38), (-5.4, 38), (-5.2, 50), (-4.8, 50), (-4.6, 38), (4.6, 38), (4.8, 50), (5.2, 50), (5.4, 38), (7, 38), (7, 0)],
    "clock": [(-2.6, 0), (-2.6, 24), (-3.2, 25), (-3.2, 30), (0, 40), (3.2, 30), (3.2, 25), (2.6, 24), (2.6, 0)],
    "shard": [(-6, 0), (-.5, 50), (.5, 48), (6, 0)],
    "dome": [(-16, 0), (-16, 10), (-9, 10), (-9, 14), (-8, 20), (-4, 25), (-1, 27), (-1, 31), (1, 31), (1, 27), (4, 25), (8, 20), (9, 14), (9, 10), (16, 10), (16, 0)],
    "minaret": [(-.9, 0), (-.9, 21), (-1.6, 22), (-.8, 23), (-.6, 28), (0, 35), (.6, 28), (.8, 23), (1.6, 22), (.9, 21), (.9, 0)],
    "gate": [(-9, 0), (-9, 24), (-7, 26), (7, 26), (9, 24), (9, 0), (4, 0), (4, 13), (2, 17), (-2, 17), (-4, 13), (-4, 0)],
    "temple": [(-15, 0), (-15, 4), (-9, 4), (-9, 9), (-13, 10), (-7, 15), (-6, 18), (-9, 19), (-4, 24), (-3, 26), (0, 33), (3, 26), (4, 24), (9, 19),
               (6, 18), (7, 15), (13, 10), (9, 9), (9, 4), (15, 4), (15, 0)],
    "shells": [(-24, 0), (-24, 4), (-18, 4), (-16, 13), (-9, 20), (-10, 10), (-5, 17), (3, 24), (1, 12), (6, 17), (13, 20), (11, 10), (16, 4), (22, 4), (22, 0)],
    "bridge": [(-34, 0), (-34, 12), (-30, 12), (-30, 7), (-20, 17), (-8, 22), (8, 22), (20, 17), (30, 7), (30, 12), (34, 12), (34, 0), (30, 0), (30, 4),
               (20, 13), (8, 18), (-8, 18), (-20, 13), (-30, 4), (-30, 0)],
    "deck": [(-15, 0), (-13, 32), (-17, 33), (-14, 37), (18, 37), (21, 34), (13, 32), (15, 0), (10, 0), (9, 32), (4, 32), (3, 0), (-3, 0), (-4, 32), (-8, 32), (-10, 0)],
    "slabs": [(-5, 0), (-5, 30), (-1.4, 30), (-1.4, 16), (1.4, 16), (1.4, 30), (5, 30), (5, 0)],
    "bowls": [(-17, 0), (-17, 3), (-14, 8), (-7, 8), (-4, 3), (5, 3), (3, 9), (16, 9), (14, 3), (17, 3), (17, 0)],
    "gables": [(-27, 0), (-27, 13), (-25, 13), (-23, 18), (-21, 13), (-19, 13), (-19, 11), (-15, 17), (-11, 11), (-11, 15), (-9, 15), (-9, 18), (-5, 18), (-5, 15), (-3, 15),
               (-3, 12), (1, 19), (5, 12), (5, 14), (8, 14), (9, 19), (11, 14), (13, 14), (13, 11), (17, 17), (21, 11), (21, 0)],
    "mill": [(-5, 0), (-3, 16), (-11, 25), (-10, 26), (-1, 18), (8, 27), (9, 26), (1, 17), (10, 8), (9, 7), (3, 13), (5, 0)],
    "loaf": [(-26, 0), (-19, 6), (-14, 22), (-8, 32), (-2, 35), (5, 33), (11, 24), (16, 9), (26, 0)],
    "statue": [(-52, 0), (-30, 10), (-12, 30), (-2, 41), (-.7, 41), (-.7, 46), (-5, 46), (-5, 47.4), (-.8, 47.4), (0, 50), (.8, 47.4), (5, 47.4), (5, 46), (.7, 46), (.7, 41),
               (3, 41), (16, 24), (34, 9), (52, 0)],
    "volcano": [(-92, 0), (-48, 15), (-20, 36), (-9, 47), (-4, 46), (0, 48), (5, 46), (9, 47), (20, 36), (48, 15), (92, 0)],
}

# City: how high its houses are, how high the land behind it; then its marks and where they stand, from the middle.
CITIES = {
    "EDDF": (30, 8, "spire -30, twins 14, shard 44"), "EGLL": (17, 4, "clock -44, shard 8, dome 46"), "EHAM": (8, 0, "gables -22, gables 26, mill 74"),
    "FAOR": (22, 8, "needle -26, ball 34"), "KATL": (27, 7, "spire -14, stairs 30"), "KDEN": (20, 34, "slabs -20, spire 26"), "KDFW": (27, 0, "ball -34, spire 20"),
    "KJFK": (34, 0, "spire -26, stairs 18, shard 56"), "KLAX": (22, 24, "spire 6, stairs 34"), "KORD": (33, 0, "twins -16, stairs 30"),
    "LEMD": (12, 16, "slabs -30, slabs -12, shard 8, dome 52"), "LFPG": (9, 5, "lattice -14, dome 46"), "LIRF": (9, 10, "dome -10, minaret 46"),
    "LTBA": (9, 12, "minaret -34, dome -10, minaret 14, minaret 22, needle 62"), "NZAA": (17, 13, "needle -12"), "OEJN": (14, 6, "minaret -36, dome -14, minaret 8, highest 46"),
    "OMDB": (30, 0, "highest -10, shard 36"), "RJTT": (19, 0, "volcano -24, lattice 44"), "RKSI": (21, 22, "needle -8, spire 46"), "SBBR": (7, 3, "slabs -6, bowls 26"),
    "SBGL": (11, 10, "statue -42, loaf 50"), "SBSP": (34, 6, "slabs -24, spire 22"), "SKBO": (17, 40, "spire -12"), "UUDD": (17, 4, "stairs -24, dome 18, stairs 58"),
    "VABB": (24, 5, "gate -24, spire 26"), "VHHH": (35, 34, "spire -30, shard 12, twins 46"), "VIDP": (8, 0, "gate -14, dome 34"), "VTBS": (27, 0, "minaret -38, temple -16, spire 34"),
    "WSSS": (30, 0, "deck -20, spire 34"), "YBBN": (26, 8, "spire -16, shard 26"), "YMML": (29, 5, "spire -14, clock 40"), "YSSY": (22, 0, "bridge -44, shells 22, needle 62"),
    "ZBAA": (20, 17, "temple -24, spire 36"), "ZGGG": (26, 9, "needle -16, spire 26"), "ZSPD": (30, 0, "pearls -26, spire 14, highest 38"),
}


def path(points, x=0.0, size=1.0):
    return "M" + "L".join(f"{WIDTH / 2 + x + px * size:.1f} {GROUND - py * size:.1f}" for px, py in points) + "Z"


def land(high, lot):
    """Hills behind it all: a few soft waves."""
    if not high: return ""
    tops = [high * lot.uniform(.45, 1) for _ in range(9)]
    line, wide = f"M0 {GROUND}V{GROUND - tops[0]:.1f}", WIDTH / 8
    for k in range(8):
        x = k * wide
        line += f"C{x + wide * .4:.1f} {GROUND - tops[k]:.1f} {x + wide * .6:.1f} {GROUND - tops[k + 1]:.1f} {x + wide:.1f} {GROUND - tops[k + 1]:.1f}"
    return line + f"V{GROUND}Z"


def houses(high, lot, dense):
    """Highest in the middle; none of them is alone."""
    line, x = f"M0 {GROUND}", 0.0
    while x < WIDTH:
        wide = lot.uniform(4, 9)
        middle = max(0, 1 - abs(x + wide / 2 - WIDTH / 2) / 150) ** 1.2
        top = 2 + (high * middle * lot.uniform(.45, 1) if lot.random() < dense else lot.uniform(0, 3))
        line += f"V{GROUND - top:.1f}H{min(x + wide, WIDTH):.1f}"
        x += wide
    return line + f"V{GROUND}Z"


for city, (high, hills, marks) in CITIES.items():
    lot = Random(city)
    natural, built = [], []
    for mark in marks.split(", "):
        name, x = mark.split()
        (natural if name in ("loaf", "statue", "volcano") else built).append(path(MARKS[name], float(x)))
    layers = [(land(hills, lot) + "".join(natural), .30), (houses(high * 1.15, lot, .85), .34), (houses(high * .7, lot, .7) + "".join(built), .62)]
    drawn = "".join(f'<path d="{line}" fill-opacity="{dark}"/>\n' for line, dark in layers if line)
    (Path(__file__).parent / "Cities" / f"{city}.svg").write_text(
        f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDTH} {HEIGHT}" width="576" height="216" fill="#fff">\n{drawn}'
        f'<path d="M0 {GROUND}H{WIDTH}V{HEIGHT}H0Z" fill-opacity=".62"/>\n</svg>\n')
