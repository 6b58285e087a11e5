"""The flat map of the world behind the airline's routes: Mercator, from 75.5 south to 75.5 north.

WorldMap.png tells how far it is to the nearest coast: 128 on the shore, more on land. Three thirds of the world, 120 degrees each, lie on top of
each other in red, green and blue, each with a column of its neighbours at both edges.
WorldMapLights.png tells in red where people live, in green how the land lies in a light from the north-west, 128 where it is even, and in blue how
high it is."""
import math
import struct
import sys
import zlib

import numpy as np
from PIL import Image, ImageChops, ImageDraw, ImageFilter

from heights import Heights

OUT = sys.argv[1]
WIDE, HIGH, FINE = 6138, 4028, 2          # pixels; so many times as many while it is drawn
TOP = math.pi * 42 / 64


def rings(file):
    data, at = zlib.decompress(open(f"content/World/Earth/{file}.bin", "rb").read()), 0
    while at < len(data):
        _, count = struct.unpack_from("<hI", data, at)
        at += 6
        steps = []
        for _ in range(2 * count):
            step = data[at]
            at += 1
            if step == 128:
                step, = struct.unpack_from("<i", data, at)
                at += 4
            elif step > 127: step -= 256
            steps.append(step)
        points = np.cumsum(np.array(steps).reshape(-1, 2), 0) / 2000
        turns = np.round(np.diff(points[:, 0], prepend=points[0, 0]) / 360)
        points[:, 0] -= 360 * np.cumsum(turns)                        # on across 180 degrees
        turn = 360 * round((points[-1, 0] - points[0, 0]) / 360)
        yield around_the_pole(points, turn) if turn else points


def around_the_pole(points, turn):
    """It is closed along a meridian that the coast crosses only once: else it would run through the land."""
    for meridian in range(360):
        side = np.floor((points[:, 0] - meridian) / 360)
        crossings = np.nonzero(np.diff(side))[0]
        if len(crossings) == 1: break
    first = crossings[0] + 1
    points = np.concatenate([points[first:], points[:first] + [turn, 0], points[first:first + 1] + [turn, 0]])
    points[:, 0] -= 360 * np.rint((points[:, 0].min() + 180) / 360)
    return np.concatenate([points, [[points[-1, 0], -89], [points[0, 0], -89]]])


def mercator(latitude):
    r = np.radians(np.clip(latitude, -85, 85))
    return np.log((1 + np.sin(r)) / np.cos(r))


def places(p): return (p[:, 0] + 180) / 360 * WIDE * FINE, (1 - mercator(p[:, 1]) / TOP) / 2 * HIGH * FINE


land = Image.new("L", (WIDE * FINE, HIGH * FINE))
draw = ImageDraw.Draw(land)
for p in rings("coasts"):
    x, y = places(p)
    for turn in (0, -WIDE * FINE, WIDE * FINE):
        if x.max() + turn > 0 and x.min() + turn < WIDE * FINE: draw.polygon(list(zip(x + turn, y)), fill=255)
for p in rings("lakes"):                                              # in them water is land, and in land water: also islands' lakes
    x, y = places(p)
    # Narrow ones, such as wide rivers, would be rows of dashes.
    dx, dy = np.diff(x, append=x[0]), np.diff(y, append=y[0])
    if abs((x * dy - y * dx).sum()) < 2.5 * np.hypot(dx, dy).sum(): continue
    box = [int(np.floor(v)) for v in (x.min(), y.min(), x.max() + 2, y.max() + 2)]
    lake = Image.new("L", (box[2] - box[0], box[3] - box[1]))
    ImageDraw.Draw(lake).polygon(list(zip(x - box[0], y - box[1])), fill=255)
    land.paste(ImageChops.difference(land.crop(box), lake), box[:2])
land = np.asarray(land.filter(ImageFilter.GaussianBlur(2.2)).resize((WIDE, HIGH), Image.BOX))
land = np.concatenate([land[:, -1:], land, land[:, :1]], 1)
third = WIDE // 3
Image.fromarray(np.dstack([land[:, k * third:(k + 1) * third + 2] for k in range(3)])).save(f"{OUT}/WorldMap.png")

lights = np.asarray(Image.open("content/World/Earth/lights.jpg").convert("L"))
rows = np.degrees(np.arcsin(np.tanh((1 - (np.arange(1344) + .5) / 672) * TOP)))
lights = Image.fromarray(lights[((90 - rows) / 180 * lights.shape[0]).astype(int)]).resize((2048, 1344), Image.BOX)

high = Heights().known.astype(np.float32)
cell = 111000 / 12                                                    # metres, from south to north
north, east = np.gradient(high, cell)
east /= np.maximum(np.cos(np.radians(np.arange(len(high)) / 12 - 90)), .2)[:, None]
rises = (east - north) * math.sqrt(.5)                                # towards the south-east: it faces the light
lit = rises / (np.abs(rises) + .03)                                   # hills are seen, too


def flat(values):
    picture = Image.fromarray(values.astype(np.float32)[np.rint((rows + 90) * 12).astype(int)]).resize((2048, 1344), Image.BOX)
    return Image.fromarray(np.clip(np.asarray(picture) * 255, 0, 255).round().astype(np.uint8))


Image.merge("RGB", (lights, flat(lit / 2 + 128 / 255), flat(np.sqrt(high / 6000)))).save(f"{OUT}/WorldMapLights.png")
