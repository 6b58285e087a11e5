"""Packs what the world looks like into heights.bin, coasts.bin, rivers.bin, colors.jpg, lights.jpg and settings.png. Run by hand, once for all:

    pack.py ETOPO5 LAND LAKES MORE-LAKES DAY NIGHT RIVERS      etopo5.cdf, land-10m.json, maps/mapdata/lakes, mapdata/mapdata/worldHires, two pictures,
                                                               mapdata/mapdata/rivers

All of it is in the public domain: heights of every fifth minute by the NOAA (Debian's ferret-datasets has them), coasts of Natural Earth
1:10m (npm's world-atlas), lakes and rivers of the CIA's World Data Bank (Debian's r-cran-maps and r-cran-mapdata), and pictures of the whole Earth from
above by the NASA, 4096 x 2048.

heights.bin, deflated: 2161 rows of 4320 heights from the south pole and 180 W on, metres, the sea 0; each is stored as what it differs from
left + below - below left, first all low bytes, then all high ones.
rivers.bin, deflated: the great rivers as lines, written like coasts.
coasts.bin, deflated: rings with water on one side and land on the other. For each: the water's height in metres (2 bytes), the number of points
(4 bytes), then longitudes and latitudes in turns, in 1/2000 degree, as differences: one byte, or -128 and four bytes.
colors.jpg: the land without clouds, its colours carried on into the sea. lights.jpg: how densely people live.
settings.png: a pixel for each quadrant of the map. Red is the set of pictures that its ground is made of, green its part of the world."""
import json
import struct
import sys
import zlib

import numpy as np
from PIL import Image

STEP = 2000
LEVELS = {"Superior": 176, "Erie": 174, "Ontario": 75, "Victoria": 1134, "Tanganyika": 773, "Malawi": 474, "Baikal": 456, "Winnipeg": 217, "Slave": 156,
          "Bear": 156, "Titicaca": 3812, "Ladoga": 5, "Onega": 33, "Vanern": 44, "Balkhash": 341, "Salt": 1280, "Albert": 619, "Kariba": 485, "IJssel": 0,
          "Nicaragua": 32, "Managua": 39}


def heights(file):
    data = open(file, "rb").read()
    start = data.index(b"ROSE")
    rows = np.frombuffer(data, ">f4", 2161 * 4320, len(data) - 4 * 2161 * 4320).reshape(2161, 4320)
    return np.roll(np.maximum(rows, 0).round().astype(np.int32), 2160, 1)


def coasts(file):
    t = json.load(open(file))
    scale, move = np.array(t["transform"]["scale"]), np.array(t["transform"]["translate"])
    arcs = [np.cumsum(np.array(a), 0) * scale + move for a in t["arcs"]]
    for g in t["objects"]["land"]["geometries"]:
        for polygon in g["arcs"] if g["type"] == "MultiPolygon" else [g["arcs"]]:
            for ring in polygon:
                parts = [arcs[i] if i >= 0 else arcs[~i][::-1] for i in ring]
                points = np.concatenate([parts[0]] + [p[1:] for p in parts[1:]])
                yield soften(points)


def soften(p):
    """Takes the stairs out of rounded numbers, but leaves the edges of the map alone."""
    if len(p) < 8: return p
    q = p[:-1]
    smooth = (np.roll(q, 1, 0) + 2 * q + np.roll(q, -1, 0)) / 4
    edge = (np.abs(q[:, 0]) > 179.98) | (q[:, 1] < -85)
    edge |= np.roll(edge, 1) | np.roll(edge, -1)
    smooth[edge] = q[edge]
    return np.concatenate([smooth, smooth[:1]])


def lines(path):
    """Those of a map of the R language."""
    data = open(path + ".L", "rb").read()
    count = struct.unpack_from("<I", data, 4)[0]
    starts = [struct.unpack_from("<I", data, 8 + 28 * i)[0] for i in range(count)] + [len(data)]
    return [np.degrees(np.frombuffer(data[a:b], "<f4").reshape(-1, 2)) for a, b in zip(starts, starts[1:])]


def rings(path):
    """Its polygons, which are made of lines, and their names."""
    line, polygons = lines(path), open(path + ".G", "rb").read()
    names = dict((int(k), n) for n, k in (row.rstrip("\n").rsplit("\t", 1) for row in open(path + ".N", encoding="latin1")))
    for i in range(struct.unpack_from("<H", polygons, 0)[0]):
        at, parts = struct.unpack_from("<II", polygons, 2 + 24 * i)
        yield names.get(i + 1, ""), np.concatenate([line[abs(k) - 1][::1 if k > 0 else -1] for k in struct.unpack_from(f"<{parts}i", polygons, at)])


def bends(p):
    """A river between known points, which lie 7 km apart: a smooth line."""
    if len(p) < 3: return p
    q = np.concatenate([[2 * p[0] - p[1]], p, [2 * p[-1] - p[-2]]])
    t = np.arange(4)[:, None] / 4
    a, b, c, d = (q[i:len(q) - 3 + i, None] for i in range(4))
    way = (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t ** 2 + (3 * b - a - 3 * c + d) * t ** 3) / 2
    return np.concatenate([way.reshape(-1, 2), p[-1:]])


def inside(p, ring):
    a, b = ring, np.roll(ring, -1, 0)
    cut = (a[:, 1] > p[1]) != (b[:, 1] > p[1])
    x = a[cut, 0] + (p[1] - a[cut, 1]) / (b[cut, 1] - a[cut, 1]) * (b[cut, 0] - a[cut, 0])
    return (x > p[0]).sum() % 2 == 1


def simple(p, wide):
    """Leaves out what is nearer than this to a straight line, in degrees."""
    keep, open_ = {0, len(p) - 1}, [(0, len(p) - 1)]
    if np.allclose(p[0], p[-1]):                      # a ring: first its two farthest points
        far = int(np.argmax(((p - p[0]) ** 2).sum(1)))
        keep.add(far)
        open_ = [(0, far), (far, len(p) - 1)]
    while open_:
        a, b = open_.pop()
        if b - a < 2: continue
        way = (p[b] - p[a]) * [np.cos(np.radians(p[a][1])), 1]
        off = (p[a + 1:b] - p[a]) * [np.cos(np.radians(p[a][1])), 1]
        length = np.hypot(*way)
        away = np.abs(way[0] * off[:, 1] - way[1] * off[:, 0]) / length if length > 1e-9 else np.hypot(*off.T)
        i = int(np.argmax(away))
        if away[i] > wide:
            keep.add(a + 1 + i)
            open_ += [(a, a + 1 + i), (a + 1 + i, b)]
    return p[sorted(keep)]


def packed(ring, level):
    points = np.round(simple(ring, .0012) * STEP).astype(int)
    points = points[np.r_[True, (np.diff(points, axis=0) != 0).any(1)]]
    if len(points) < 4: return b""
    steps = np.diff(points, axis=0, prepend=[[0, 0]]).reshape(-1)
    return struct.pack("<hI", level, len(points)) + b"".join(struct.pack("<b", d) if -128 < d < 128 else struct.pack("<bi", -128, d) for d in steps.tolist())


def pictures(day, night):
    marble = np.asarray(Image.open(day).convert("RGB")).astype(np.float32)
    land = marble[..., 2] < np.maximum(marble[..., 0] * 1.25, marble[..., 1] * 1.05) + 4
    for axis in (0, 1): land = land & np.roll(land, 1, axis) & np.roll(land, -1, axis)                   # shores are half sea
    lat = np.linspace(90, -90, 2048)[:, None, None]
    lon = np.linspace(-180, 180, 4096)[None, :, None]
    ice = (lat < -60) | ((lat > 60) & (lon > -73) & (lon < -11)) | (lat > 78)
    white = np.clip((marble.min(-1, keepdims=True) - 90) / 60, 0, 1) * ~ice
    marble = marble * (1 - white) + white * np.where(np.abs(lat) > 66, [100, 94, 66], [78, 80, 50])      # a picture of winter: the game brings its own snow
    colors = (marble * land[..., None]).reshape(1024, 2, 2048, 2, 3).sum((1, 3))
    weight = land.astype(np.float32).reshape(1024, 2, 2048, 2).sum((1, 3))
    full = colors / np.maximum(weight, 1)[..., None]
    known = weight > 0
    for _ in range(12):
        total, count = np.zeros_like(full), np.zeros_like(weight)
        for dy, dx in ((0, 1), (0, -1), (1, 0), (-1, 0), (1, 1), (-1, -1), (1, -1), (-1, 1)):
            total += np.roll(full * known[..., None], (dy, dx), (0, 1))
            count += np.roll(known, (dy, dx), (0, 1))
        fresh = ~known & (count > 0)
        full[fresh] = total[fresh] / count[fresh][:, None]
        known |= fresh
    full[~known] = (62, 74, 38)
    Image.fromarray(full.round().astype(np.uint8)).save("colors.jpg", quality=88)
    lights = np.clip((np.asarray(Image.open(night).convert("RGB"))[..., 0].astype(np.float32) - 38) / 90, 0, 1)
    Image.fromarray((lights * 255).round().astype(np.uint8)).save("lights.jpg", quality=85)

    settings = np.zeros((42, 64, 3), np.uint8)
    for row in range(42):
        south, north = (np.degrees(np.arcsin(np.tanh((row * 256 + d - 5376) / 2607.594515))) for d in (0, 256))
        for column in range(64):
            box = slice(int((90 - north) / 180 * 1024), max(int((90 - south) / 180 * 1024), int((90 - north) / 180 * 1024) + 1)), slice(column * 32, column * 32 + 32)
            some = weight[box] > 0
            lat, lon = (south + north) / 2, column * 5.625 - 177
            c = full[box][some].mean(0) if some.any() else full[box].reshape(-1, 3).mean(0)
            bright, dry = c.mean(), c[0] - c[1]
            kind = 2 if abs(lat) > 61 or (bright > 150 and dry < 12) else 1 if bright > 95 and dry > 8 else 0 if 66 < lon < 145 and -12 < lat < 36 else \
                3 if bright < 58 and (abs(lat) > 55 or abs(lat) < 14) else 4
            settings[row, column, :2] = kind, area(lat, lon, some.mean())
    Image.fromarray(settings[::-1]).save("settings.png")


def area(lat, lon, land):
    """Of the game's ten parts of the world."""
    if lat > 66: return 0
    if lat < -60: return 2
    if -170 < lon < -30 and (land > .15 or -118 < lon < -62): return 5
    if -170 < lon < -30: return 3 if lon > -65 or (lat > 25 and lon > -82) else 1
    if -30 <= lon < 50 and lat > 36: return 6 if lon > -12 else 3
    if -20 < lon < 52 and -36 < lat <= 36: return 9 if land > .1 else 3 if lon < 20 else 4
    if -30 <= lon < 20: return 3
    if 108 < lon < 180 and -48 < lat < -9: return 8 if land > .05 else 1 if lon > 150 else 4
    if 50 <= lon and lat > 5 and land > .1: return 7
    if 20 <= lon < 108: return 7 if lat > 8 and land > .05 else 4
    return 7 if land > .2 and lon > 0 else 1


def main(relief, land, small, large, day, night, rivers):
    pictures(day, night)
    high = heights(relief)
    below, left, corner = np.zeros_like(high), np.zeros_like(high), np.zeros_like(high)
    below[1:], left[:, 1:], corner[1:, 1:] = high[:-1], high[:, :-1], high[:-1, :-1]
    steps = (high - left - below + corner).astype(np.int16).view(np.uint8).reshape(-1, 2)
    open("heights.bin", "wb").write(zlib.compress(steps[:, 0].tobytes() + steps[:, 1].tobytes(), 9))

    def level(name, ring):
        for part, metres in LEVELS.items():
            if part in name: return metres
        spots = np.round([(ring[:, 1] + 90) * 12, (ring[:, 0] + 180) * 12]).astype(int)
        return int(np.median(high[np.clip(spots[0], 0, 2160), spots[1] % 4320]))
    out = [packed(ring, 0) for ring in coasts(land)]
    wanted = [(n, r) for n, r in rings(large) if any(w in n for w in ("Lake", "Lago", "IJssel")) and "Lakeba" not in n]
    out += [packed(ring, level(name, ring)) for name, ring in wanted]
    for name, ring in rings(small):
        if "Aral" in name or "Syvash" in name: continue
        around = [r for n, r in wanted if inside(ring.mean(0), r)]
        if around and len(ring) > .02 * len(around[0]) and not (":" in name and len(ring) < .2 * len(around[0])): continue               # the same lake, coarser
        out.append(packed(ring, level(name, ring)))
    open("coasts.bin", "wb").write(zlib.compress(b"".join(out), 9))
    open("rivers.bin", "wb").write(zlib.compress(b"".join(packed(bends(line), 0) for line in lines(rivers)), 9))


if __name__ == "__main__": main(*sys.argv[1:8])
