"""Packs what the world looks like into heights.bin, coasts.bin, atolls.bin, lakes.bin, rivers.bin, colors.jpg, lights.jpg and settings.png. Run by hand:

    pack.py shores ETOPO5 GSHHG                                etopo5.cdf, the folder of binned_GSHHS_f.nc: the first five (needs python3-h5py)
    pack.py pictures DAY NIGHT                                 the other three

All of it is in the public domain: heights of every fifth minute by the NOAA (Debian's ferret-datasets has them), shores and rivers of the World
Vector Shoreline and the CIA's World Data Bank II (the coordinates in Debian's gmt-gshhg-full come from them), and pictures of the whole Earth from
above by the NASA, 4096 x 2048.

heights.bin, deflated: 2161 rows of 4320 heights from the south pole and 180 W on, metres, the sea 0; each is stored as what it differs from
left + below - below left, first all low bytes, then all high ones.
coasts.bin, atolls.bin, lakes.bin, deflated: rings with water on one side and land on the other. For each: the water's height in metres (2 bytes; -9999: as high
as the land), the number of points (4 bytes), then longitudes and latitudes in turns, in 1/2000 degree, as differences: one byte, or -128 and four
bytes. They are exact to 40 m around airports, and to 480 m far from all of them.
rivers.bin: lines, written like those; instead of a height half a river's width in metres.
colors.jpg: the land without clouds, its colours carried on into the sea. lights.jpg: how densely people live.
settings.png: a pixel for each quadrant of the map. Red is the set of pictures that its ground is made of, green its part of the world."""
import csv
import os
import struct
import sys
import zlib
from collections import defaultdict

import numpy as np
from PIL import Image

STEP, AS_LAND = 2000, -9999
# Of great lakes, by a place on their water; of the others the land around tells it.
LEVELS = {(47.7, -87.5): 183, (45.0, -82.4): 176, (43.5, -87.0): 176, (42.2, -81.2): 174, (43.6, -78.0): 75, (-1.0, 33.0): 1134, (-6.0, 29.5): 773,
          (-12.0, 34.5): 474, (53.5, 108.0): 456, (52.8, -98.0): 217, (61.5, -114.0): 156, (66.0, -121.0): 156, (-15.8, -69.4): 3812, (60.8, 31.5): 5,
          (61.7, 35.4): 33, (58.9, 13.3): 44, (46.2, 74.0): 341, (41.1, -112.5): 1280, (1.7, 30.9): 619, (-17.0, 28.0): 485, (52.8, 5.4): 0,
          (11.6, -85.4): 32, (12.4, -86.3): 39, (42.0, 50.5): -28, (46.45, 6.6): 372, (47.6, 9.4): 395, (45.6, 10.7): 65, (38.6, 43.0): 1640}

# Half their widths in metres, and latitudes and longitudes along them: the maps leave these rivers out.
MISSING = [(600, "40.700 -74.030 40.74 -74.018 40.775 -73.995 40.80 -73.978 40.83 -73.958 40.88 -73.928 40.95 -73.903 41.03 -73.885 41.10 -73.885 41.17 -73.915 41.24 -73.968 41.30 -73.985"),
           (350, "41.30 -73.985 41.35 -73.965 41.40 -73.955 41.45 -73.990 41.51 -73.995 41.60 -73.950 41.70 -73.942 41.90 -73.962 42.0 -73.930 42.25 -73.810"),
           (170, "42.25 -73.810 42.45 -73.785 42.65 -73.745"),
           (75, "40.878 -73.926 40.872 -73.910 40.860 -73.915 40.845 -73.929 40.825 -73.934 40.808 -73.933 40.798 -73.925")]


def heights(file):
    data = open(file, "rb").read()
    start = data.index(b"ROSE")
    rows = np.frombuffer(data, ">f4", 2161 * 4320, len(data) - 4 * 2161 * 4320).reshape(2161, 4320)
    return np.roll(np.maximum(rows, 0).round().astype(np.int32), 2160, 1)


def lines(file):
    """Those of a file of the GSHHG, which cuts them at every degree: joined again. For each its kind and its points in 1/65535 degree."""
    import h5py
    data = h5py.File(file, "r")
    whole = "Id_of_GSHHS_ID" in data
    first, counts, starts = (data[k][:] for k in ("Id_of_first_point_in_a_segment", "N_segments_in_a_bin", "Id_of_first_segment_in_a_bin"))
    box = np.zeros(len(first), int)
    for b in np.nonzero(counts)[0]: box[starts[b]:starts[b] + counts[b]] = b
    about = data["Embedded_npts_levels_exit_entry_for_a_segment" if whole else "N_points_for_a_segment"][:]
    size, kind = (about >> 9, about >> 6 & 7) if whole else (about, data["Hierarchial_level_of_a_segment"][:])
    which = data["Id_of_GSHHS_ID"][:] if whole else kind
    x, y = (data[f"Relative_{k}_from_SW_corner_of_bin"][:].view(np.uint16).astype(np.int64) for k in ("longitude", "latitude"))
    part = lambda s: np.stack([x[first[s]:first[s] + size[s]] + box[s] % 360 * 65535, y[first[s]:first[s] + size[s]] + (89 - box[s] // 360) * 65535], 1)
    at = lambda p: (p[0] % (360 * 65535), p[1])
    groups = defaultdict(list)
    for s in range(len(first)):
        if not whole or kind[s] != 6: groups[which[s], kind[s]].append(part(s))          # 6: where the ice of the Antarctic stands on the ground
    for (_, k), parts in groups.items():
        begins = defaultdict(list)
        for i, p in enumerate(parts): begins[at(p[0])].append(i)
        ends = {at(p[-1]) for p in parts}
        done = set()
        for i in sorted(range(len(parts)), key=lambda i: at(parts[i][0]) in ends):      # open lines from their beginning
            if i in done: continue
            line = [parts[i]]
            done.add(i)
            while at(line[-1][-1]) != at(line[0][0]):
                after = next((j for j in begins.get(at(line[-1][-1]), ()) if j not in done), None)
                if after is None: break
                line.append(parts[after])
                done.add(after)
            yield k, np.concatenate([line[0]] + [p[1:] for p in line[1:]])


def inside(p, ring):
    a, b = ring, np.roll(ring, -1, 0)
    cut = (a[:, 1] > p[1]) != (b[:, 1] > p[1])
    x = a[cut, 0] + (p[1] - a[cut, 1]) / (b[cut, 1] - a[cut, 1]) * (b[cut, 0] - a[cut, 0])
    return (x > p[0]).sum() % 2 == 1


def simple(p, wide):
    """Which points to keep: the others are nearer than this to a straight line. Degrees, for each point."""
    if len(p) < 3: return np.ones(len(p), bool)
    q = p * [np.cos(np.radians(p[:, 1].mean())), 1]
    far = int(np.argmax(((q - q[0]) ** 2).sum(1)))
    keep, open_ = np.zeros(len(p), bool), [(0, far), (far, len(p) - 1)]
    keep[[0, far, -1]] = True
    while open_:
        a, b = open_.pop()
        if b - a < 2: continue
        way, off = q[b] - q[a], q[a + 1:b] - q[a]
        length = np.hypot(*way)
        away = (np.abs(way[0] * off[:, 1] - way[1] * off[:, 0]) / length if length > 1e-9 else np.hypot(*off.T)) / wide[a + 1:b]
        i = int(np.argmax(away))
        if away[i] > 1:
            keep[a + 1 + i] = True
            open_ += [(a, a + 1 + i), (a + 1 + i, b)]
    return keep


class Airports:
    """How many kilometres a place lies from the nearest one, by quarters of a degree."""
    def __init__(self):
        y, x = np.meshgrid((np.arange(720) + .5) / 4 - 90, (np.arange(1440) + .5) / 4 - 180, indexing="ij")
        self.away = np.full(y.shape, 1e5)
        with open(os.path.dirname(os.path.abspath(__file__)) + "/../../Airports/runways.csv") as file:
            for lat, lon in {(round(float(r["latitude"]), 2), round(float(r["longitude"]), 2)) for r in csv.DictReader(file)}:
                self.away = np.minimum(self.away, 111 * np.hypot((np.abs((x - lon + 180) % 360 - 180)) * np.cos(np.radians(y)), y - lat))

    def from_(self, p): return self.away[np.clip((p[:, 1] + 90) * 4, 0, 719).astype(int), np.clip((p[:, 0] + 180) * 4, 0, 1439).astype(int)]


def packed(line, level, away, near=40, far=480):
    """Exact to so many metres around airports and elsewhere, in steps four times as large there."""
    exact = (near + (far - near) * np.clip((away - 40) / 40, 0, 1)) / 111000
    cuts = np.nonzero(np.abs(np.diff(line[:, 0])) > 180)[0] + 1                                         # at the date line
    keep = np.concatenate([simple(*part) for part in zip(np.split(line, cuts), np.split(exact, cuts))])
    rough = np.where(away[keep] < 80, 1, 4)[:, None]
    points = (np.round(line[keep] * STEP / rough) * rough).astype(int)
    edge = np.abs(np.abs(line[keep][:, 0]) - 180) < 1e-5
    points[edge, 0] = np.sign(points[edge, 0]) * 180 * STEP
    points = points[np.r_[True, (np.diff(points, axis=0) != 0).any(1)]]
    if len(points) < 2: return b""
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
            bare = lat < -60 or lat > 68.5 or (lat > 61 and -96 < lon < -11)                             # of trees; elsewhere they grow far into the north
            kind = 2 if bare or (bright > 150 and dry < 12) else 1 if (bright > 95 and dry > 8) or (bright > 80 and dry > 13) or dry > 30 else 0 if 66 < lon < 145 and -12 < lat < 36 else \
                3 if lat > 61 or (bright < 58 and (abs(lat) > 55 or abs(lat) < 14)) else 4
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


def degrees(line):
    """From -180 to 180, each point of the date line on the side that the line comes from."""
    p = line / 65535
    p[:, 0] = (p[:, 0] + 180) % 360 - 180
    for i in np.nonzero(p[:, 0] == -180)[0]:
        if p[i - 1, 0] > 0: p[i, 0] = 180
    return p


def size(p): return 111000 * np.hypot(np.ptp(np.unwrap(p[:, 0], period=360)) * np.cos(np.radians(p[0, 1])), np.ptp(p[:, 1]))             # metres


def shores(relief, folder):
    high, airports = heights(relief), Airports()
    below, left, corner = np.zeros_like(high), np.zeros_like(high), np.zeros_like(high)
    below[1:], left[:, 1:], corner[1:, 1:] = high[:-1], high[:, :-1], high[:-1, :-1]
    steps = (high - left - below + corner).astype(np.int16).view(np.uint8).reshape(-1, 2)
    write("heights", steps[:, 0].tobytes() + steps[:, 1].tobytes())

    def level(ring):
        around = high[np.clip(np.round((ring[:, 1] + 90) * 12).astype(int), 0, 2160), np.round((ring[:, 0] + 180) * 12).astype(int) % 4320]
        for (lat, lon), metres in LEVELS.items():
            if ring[:, 0].min() < lon < ring[:, 0].max() and ring[:, 1].min() < lat < ring[:, 1].max() and inside((lon, lat), ring): return metres
        low, top = np.percentile(around, (20, 80))
        return AS_LAND if size(ring) > 60000 and top - low > 25 else int(low)                            # a wide river
    seas, atolls, waters, lakes = [], [], [], []
    for kind, line in sorted(lines(folder + "/binned_GSHHS_f.nc"), key=lambda l: l[0]):
        ring = degrees(line)
        away = airports.from_(ring)
        if size(ring) < (350 if away.min() < 60 else 1000 if kind == 1 and np.abs(ring[:, 1]).max() < 27 else 2600 if kind == 1 else 1200): continue
        if kind == 1: (seas if away.min() < 60 or size(ring) > 2600 else atolls).append(packed(ring, 0, away))
        else:
            if kind == 2: lakes.append((ring[:, 0].min(), ring[:, 0].max(), ring[:, 1].min(), ring[:, 1].max(), ring, level(ring)))
            x, y = ring[0]
            waters.append(packed(ring, lakes[-1][5] if kind == 2 else next((l[5] for l in lakes if l[0] <= x <= l[1] and l[2] <= y <= l[3] and inside((x, y), l[4])), 0), away))
    write("coasts", b"".join(seas))
    write("atolls", b"".join(atolls))
    write("lakes", b"".join(waters))
    wide, rivers = {1: 100, 2: 70, 3: 50, 4: 40}, []                       # by how great they are
    for kind, line in lines(folder + "/binned_river_f.nc"):
        if kind not in wide: continue
        river = degrees(line)
        away = airports.from_(river)
        if kind == 4 and away.min() > 60: continue
        rivers.append(packed(river, wide[kind], away))
    write("rivers", b"".join(rivers) + missing(airports))


def missing(airports):
    all = b""
    for wide, places in MISSING:
        river = np.array(places.split(), float).reshape(-1, 2)[:, ::-1]
        all += packed(river, wide, airports.from_(river))
    return all


def write(name, data):
    with open(name + ".bin", "wb") as file: file.write(zlib.compress(data, 9))


if __name__ == "__main__": {"shores": shores, "pictures": pictures}[sys.argv[1]](*sys.argv[2:])
