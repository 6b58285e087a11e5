"""Controlled air around the airports of the map: rings, in the square of the map where their airport lies. 500 units wide is such a square, and
the place 0 N 0 E their origin. The normals tell the shader where to widen the line, since maps of all sizes show it."""
import csv
import math
import os
import sys

OUT = os.path.join(os.path.dirname(os.path.abspath(sys.argv[1])), "rworld", "airspaces")
CORNERS = 72

places = {}
for row in csv.DictReader(open("content/Airports/runways.csv")):
    places.setdefault(row["airport"], (float(row["latitude"]), float(row["longitude"])))


def mercator(latitude): return math.log((1 + math.sin(math.radians(latitude))) / math.cos(math.radians(latitude))) * 64 / (2 * math.pi)


squares = {}
for airport in csv.DictReader(open("content/Navigation/airports.csv")):
    latitude, longitude = places[airport["ident"]]
    x, y = longitude / 5.625, mercator(latitude)
    size = float(airport["size"])
    for miles in [6 + size] + ([22 + 4 * (size - 3)] if size > 3 else []):
        radius = miles / 60 / 5.625 / math.cos(math.radians(latitude)) * 500
        squares.setdefault((math.floor(x) + 32, math.floor(y) + 21), []).append((x * 500, y * 500, radius))

os.makedirs(OUT, exist_ok=True)
for (column, row), rings in squares.items():
    lines, faces = [], []
    for x, y, radius in rings:
        first = len(lines)
        for k in range(CORNERS):
            c, s = math.cos(2 * math.pi * k / CORNERS), math.sin(2 * math.pi * k / CORNERS)
            for side in (-1, 1): lines.append(f"v {x + c * radius:.3f} {y + s * radius:.3f} 0\nvn {side * c:.3f} {side * s:.3f} 0")
            a, b = first + 2 * k, first + 2 * ((k + 1) % CORNERS)
            faces.append("f " + " ".join(f"{i}//{i}" for i in (a + 1, a + 2, b + 2, b + 1)))
    with open(f"{OUT}/Airspaces_{column:02}_{row:02}.obj", "w") as file: file.write("\n".join(lines + faces) + "\n")
