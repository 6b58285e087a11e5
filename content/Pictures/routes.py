#!/usr/bin/env python3
"""Draws Routes.svg, the picture on the tile of the routes: an airplane on its way over real coasts.

    pngtopnm water.png | content/Pictures/routes.py

It reads a map of the whole world, -180 to 180 and 90 to -90 degrees, with black land in white water. The drawing is kept, so this
is only needed to change it."""
from math import atan2, cos, degrees, hypot, pi, radians, sin
from pathlib import Path
import sys

import numpy as np

WIDTH, HEIGHT = 656, 188
WEST, NORTH, SCALE = -189.6, 69.3, 3.1                # degrees at the upper left corner; units for each degree of longitude
FROM, TO, NOW = (64.2, -51.7), (55.6, 12.6), 0.5       # airports above the words, latitude first; how far the airplane has come
FINE = 3                                              # samples for each unit


def stretched(latitude): return np.degrees(np.log(np.tan(pi / 4 + np.radians(latitude) / 2)))
def place(latitude, longitude): return (longitude - WEST) * SCALE, (stretched(NORTH) - stretched(latitude)) * SCALE


def land():
    """How much of each sample is land. A border of water closes the coasts that leave the picture."""
    _, size, _, data = sys.stdin.buffer.read().split(b"\n", 3)
    columns, rows = map(int, size.split())
    world = 1 - np.frombuffer(data, np.uint8).reshape(rows, columns, -1)[:, :, 0] / 255
    x, y = (np.arange(-2 * FINE, (size + 2) * FINE) / FINE for size in (WIDTH, HEIGHT))
    latitude = np.degrees(np.arctan(np.sinh(np.radians(stretched(NORTH) - y / SCALE))))
    u, v = (x / SCALE + WEST + 180) / 360 * columns - 0.5, (90 - latitude) / 180 * rows - 0.5
    wide = np.array([np.interp(u, np.arange(columns), row) for row in world])
    found = np.array([np.interp(v, np.arange(rows), column) for column in wide.T]).T
    soft = np.hanning(2 * FINE + 3)
    for axis in (0, 1): found = np.apply_along_axis(np.convolve, axis, found, soft / soft.sum(), "same")
    found[[0, -1]] = found[:, [0, -1]] = 0
    return found


def coasts(found, level=0.5):
    """Closed lines of points between land and water."""
    after = {}                                        # from side to side of a square of four samples
    inside = found > level
    count = inside[:-1, :-1] * 1 + inside[1:, :-1] + inside[:-1, 1:] + inside[1:, 1:]
    for i, j in np.argwhere((count > 0) & (count < 4)).tolist():
        corners = [(i, j), (i, j + 1), (i + 1, j + 1), (i + 1, j), (i, j)]
        sides = [pair for pair in zip(corners, corners[1:]) if inside[pair[0]] != inside[pair[1]]]
        out, back = ([tuple(sorted(s)) for s in sides if inside[s[0]] == way] for way in (True, False))
        after.update(zip(out, back))
    def point(a, b):
        t = (level - found[a]) / (found[b] - found[a])
        return tuple((a[k] + (b[k] - a[k]) * t) / FINE - 2 for k in (1, 0))
    while after:
        first, at = after.popitem()
        line = [first]
        while at != first:
            line.append(at)
            at = after.pop(at)
        yield [point(*side) for side in line]


def simple(line, most):
    """The same line with fewer points. It stays this near to those that are left out."""
    (x0, y0), (x1, y1) = line[0], line[-1]
    size = hypot(x1 - x0, y1 - y0)
    far = [abs((x1 - x0) * (y - y0) - (y1 - y0) * (x - x0)) / size if size else hypot(x - x0, y - y0) for x, y in line]
    k = int(np.argmax(far))
    return [line[0], line[-1]] if far[k] <= most else simple(line[:k + 1], most)[:-1] + simple(line[k:], most)


def area(line): return abs(sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(line, line[1:] + line[:1]))) / 2
def path(line): return "M" + " ".join("%g %g" % (round(x, 1), round(y, 1)) for x, y in line)


def flight(a, b, steps=24):
    """The shortest way around the globe."""
    def ball(p): return np.array([cos(radians(p[0])) * cos(radians(p[1])), cos(radians(p[0])) * sin(radians(p[1])), sin(radians(p[0]))])
    for t in np.linspace(0, 1, steps + 1):
        x, y, z = ball(a) * (1 - t) + ball(b) * t
        yield place(degrees(atan2(z, hypot(x, y))), degrees(atan2(y, x)))


lines = [simple(line + line[:1], 0.35)[:-1] for line in coasts(land()) if area(line) > 5]
way = list(flight(FROM, TO))
k = round(NOW * (len(way) - 1))
heading = degrees(atan2(way[k + 1][1] - way[k - 1][1], way[k + 1][0] - way[k - 1][0]))
(Path(__file__).parent / "Routes.svg").write_text(f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDTH} {HEIGHT}" width="{WIDTH}" height="{HEIGHT}">
<!-- Made by routes.py. -->
<defs>
<linearGradient id="sea" x2="0" y2="1"><stop offset="0" stop-color="#174583"/><stop offset="1" stop-color="#0F3266"/></linearGradient>
<linearGradient id="land" x2="0" y2="1"><stop offset="0" stop-color="#3A7CC8"/><stop offset="1" stop-color="#2A63AD"/></linearGradient>
</defs>
<rect width="{WIDTH}" height="{HEIGHT}" fill="url(#sea)"/>
<path fill="url(#land)" d="{"".join(path(line) + "Z" for line in lines)}"/>
<g fill="none" stroke-linecap="round"><path d="{path(way)}" stroke="#0A1630" stroke-opacity=".55" stroke-width="9"/><path d="{path(way)}" stroke="#FFBE45" stroke-width="4.5"/></g>
<g fill="#FFF6E8" stroke="#0A1630" stroke-width="4">{"".join('<circle cx="%.1f" cy="%.1f" r="8.5"/>' % p for p in (way[0], way[-1]))}</g>
<g transform="translate({way[k][0]:.1f} {way[k][1]:.1f}) rotate({heading:.1f}) scale(.62)" fill="#FFF6E8" stroke="#0A1630" stroke-width="3.4" stroke-linejoin="round" paint-order="stroke">
<path d="M50 0C50-2.800 45-5 38-5H17L-9-45H-18L-5-5H-33L-44-18H-51L-46-2.500V2.500L-51 18H-44L-33 5H-5L-18 45H-9L17 5H38C45 5 50 2.800 50 0Z"/>
</g>
</svg>
""")
