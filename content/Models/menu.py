"""How each airplane stands in a hangar: `Menu_aircrafts/<id>_Menu` is the airplane, the hall that it fits into, its shadow on the floor,
and the places that the camera looks from. Small airplanes stand nearer to the camera, so that each fills the picture alike."""
import json
import os
import sys
from multiprocessing import Pool

import numpy as np

from airliner import Airplane, rows
from hangar import HALLS, TURN
from occlusion import taken
from shapes import *

out = sys.argv[1] + "/Models"
VIEW = 29                                                 # degrees, top to bottom


def stand(plane):
    """How far the camera must be, in shares of 50 m, so that wing tips, nose and tail are well within the picture and the fin stays below
    the bar at its top; and how far to the side the airplane then stands in the middle."""
    a, tip, size, aside = radians(TURN), plane.wing.at(plane.whole, .5), .4, 0
    corners = (tip.x, tip.z), (-tip.x, tip.z), (0, plane.tip), (0, plane.end)
    while True:
        for _ in range(4):
            seen = [(aside + x * cos(a) + z * sin(a)) / (50 * size - z * cos(a) + x * sin(a)) for x, z in corners]
            aside -= (min(seen) + max(seen)) / 2 * 50 * size
        high = (plane.height - 2 * size) / (50 * size - (plane.end + 1.5) * cos(a))
        if max(seen) < .335 and high < .137: return size, aside
        size += .01


def shade(plane, m):
    """Its soft shadow, and a small dark one where each tyre stands."""
    wide, ahead, behind = plane.span / 2 + 2, plane.tip + 3, plane.end - 3
    nx, nz = 26, 34
    places = np.array([(mix(-wide, wide, i / nx), 0, mix(behind, ahead, j / nz)) for i in range(nx + 1) for j in range(nz + 1)])
    dark = taken(places, np.broadcast_to([0., 1, 0], places.shape), plane.in_one()).reshape(nx + 1, nz + 1)
    dark *= np.clip(np.minimum(np.minimum(np.arange(nx + 1), nx - np.arange(nx + 1))[:, None], np.minimum(np.arange(nz + 1), nz - np.arange(nz + 1))[None]) / 2, 0, 1)
    made = [[m.vertex(Vec(places[i * (nz + 1) + j]) + Vec(0, .012, 0), Vec(0, 1, 0), (1, 1, 1, float(.86 * dark[i][j] ** .8))) for j in range(nz + 1)] for i in range(nx + 1)]
    for i in range(nx):
        for j in range(nz):
            if dark[i:i + 2, j:j + 2].max() > .02: m.quad("Shade", made[i][j], made[i + 1][j], made[i + 1][j + 1], made[i][j + 1])
    for x, z, r, width in plane.tyres():
        def ring(size, soft): return [Vec(x + (width / 2 * size + soft) * cos(tau * k / 14), .016, z + (r * .42 * size + soft) * sin(tau * k / 14)) for k in range(14)]
        steps = [(.02, 0, .95), (1, .02, .92), (1.15, r * .3, .45), (1.3, r * .85, 0)]
        made = [[m.vertex(p, Vec(0, 1, 0), (1, 1, 1, strong)) for p in ring(size, soft)] for size, soft, strong in steps]
        for a, b in zip(made, made[1:]):
            for k in range(14): m.quad("Shade", a[k], b[k], b[(k + 1) % 14], a[(k + 1) % 14])


def line(plane, m, size):
    """The yellow line that led it here."""
    for width, paint, y in ((.62, "#18244C", .006), (.32, "#E9AE38", .008)):
        rows = [[Vec(side * width / 2 * size, y, z) for side in (-1, 1)] for z in np.linspace(plane.end - 60, plane.tip + 70, 14)]
        m.grid("Line", rows, color(paint), lambda i, j: Vec(0, 1, 0))


def shots(plane, k, at):
    """The camera's slow moves. The first one leaves room for a page's panels; it only rises and sinks, and whoever looks around has just
    seen it."""
    a = radians(TURN)
    def seen(x, y, z):                                    # a place as the airplane has it: x to its right, z ahead
        return [round(v, 2) for v in (at[0] + x * cos(a) + z * sin(a), y, at[2] + z * cos(a) - x * sin(a))]
    def shot(start, start_look, end, end_look, view, seconds, **more):
        return {"startPosition": start, "startLookPosition": start_look, "startFOV": view,
                "endPosition": end, "endLookPosition": end_look, "endFOV": view, "duration": seconds, **more}
    def level(y): return [0, round(y * k, 2), round(at[2] + 50 * k, 2)], [0, round((y - 2.01) * k, 2), at[2]]

    half, long, tip, end, y, r = plane.span / 2, plane.length, plane.tip, plane.end, plane.middle, plane.ry
    e, size = plane.engine_places()[0], plane.engine_size / 2 * (.55 if plane.kind == "prop" else 1)
    behind = plane.wing.at(plane.along_wing(.74 * half), 1).z - .02 * long
    front = *level(1.95), *level(2.15), VIEW, 14
    return [
        shot(*front, enabled=False),
        shot(seen(.55 * long, .10 * long, tip + .20 * long), seen(.02 * long, y - .055 * long, tip - .30 * long),
             seen(.47 * long, .085 * long, tip + .28 * long), seen(.02 * long, y - .055 * long, tip - .26 * long), 37, 11),
        shot(seen(e.x + 3.2 * size, e.y - .25 * size, e.z + 8.6 * size), seen(e.x - .9 * size, e.y + .1 * size, e.z - .5 * size),
             seen(e.x + 4.4 * size, e.y + .2 * size, e.z + 7.6 * size), seen(e.x - .6 * size, e.y + .2 * size, e.z - .8 * size), 34, 9),
        shot(*front, editTargetEnabled=True),
        shot(seen(2.6 * r, y - .9 * r, tip + 5.2 * r), seen(-.1 * r, y + .25 * r, tip - 2.4 * r),
             seen(4.0 * r, y - .5 * r, tip + 4.2 * r), seen(-.1 * r, y + .25 * r, tip - 2.8 * r), 36, 9),
        shot(seen(.62 * half, y + 1.9 * r, behind), seen(.04 * half, .60 * plane.height, end + .09 * long),
             seen(.74 * half, y + 1.5 * r, behind - .05 * long), seen(.04 * half, .62 * plane.height, end + .09 * long), 38, 10, editTargetEnabled=True),
    ]


def make(row):
    plane = Airplane(row, far=True)
    k, aside = stand(plane)
    hall = next(h for h in HALLS if plane.span < 1.4 * h.open and plane.height < h.lintel - 1.5 and plane.length < 48 * h.high / 18)
    camera = max(50 * k, 50 if hall is HALLS[0] else 112)
    at = [round(aside, 2), 0, round(camera - 50 * k, 2)]
    ground = Model()
    shade(plane, ground)
    line(plane, ground, k ** .5)
    os.makedirs(f"{out}/{plane.id}", exist_ok=True)
    ground.write(f"{out}/{plane.id}/Ground", ["Line", "Shade"])
    fans = [part + side for part in ("EngineRight", "EngineLeft") for side in ("", "Outer")[:len(plane.engines)]]
    def hinge(part): return f"@Airplane/{part}/Hinge"
    airplane = {
        "template": "Models/" + plane.id, "name": "Airplane", "position": at, "rotation": [0, TURN, 0],
        "components": [{"type": "Sequencer", "playOnEnable": True, "loops": -1, "steps": [
            {"target": "@Airplane/Beacons", "change": "Active", "to": [1], "at": 0, "seconds": 0},
            {"target": "@Airplane/Beacons", "change": "Active", "to": [0], "at": .15, "seconds": 1.25}]},
            {"type": "ClipPlayer", "clips": "Models/Clips"},
            # Somebody tries all that moves, but for the legs on which it stands.
            {"type": "AircraftAnimationMenu", "gears": [], "rudder": hinge("Rudder"), "elevatorA": hinge("Right/Elevator"), "elevatorB": hinge("Left/Elevator"),
             "ailA": hinge("Right/Aileron"), "ailB": hinge("Left/Aileron"), "freni": [hinge("Right/Spoiler")],
             "engines": [f"@Airplane/{fan}/Fan" for fan in fans] if plane.kind != "prop" else []}],
        "children": [{"name": "Left/Spoiler/Hinge", "components": [{"type": "AileronClone", "leaderAileron": hinge("Right/Spoiler")}]}],
    }
    ground = {"name": "Ground", "layer": 2, "position": at, "rotation": [0, TURN, 0], "components": [
        {"type": "MeshRenderer", "mesh": f"Models/{plane.id}/Ground", "castsShadow": False, "materials": ["Materials/Hangar/Line", "Materials/Hangar/Shade"]}]}
    places = shots(plane, k, at)
    a, half = radians(TURN), (plane.tip + plane.end) / 2
    # Somebody turns it with a finger: the camera stays within the walls.
    around = {"name": "Around", "position": [round(at[0] + half * sin(a), 2), round(plane.middle, 2), round(at[2] + half * cos(a), 2)], "rotation": [0, 180, 0], "components": [
        {"type": "RotateAR1", "enabled": False, "AutoRotate": False, "Distance": round(.7 * max(plane.length, plane.span) + 3, 1),
         "roomLow": [1.5 - hall.side, 1, hall.door + 1], "roomHigh": [hall.side - 1.5, round(hall.hang - 1, 1), hall.back - 2]}]}
    menu = {"name": plane.id + "_Menu", "components": [{"type": "CameraAnimationDatas", "shuffle": False, "cameraAnimationDatas": places},
                                                       {"type": "ClipPlayer", "clips": "Models/Clips"}, {"type": "AircraftMenuAnimationScript"}],
            "children": [{"template": "Models/" + hall.name, "name": "Hall"}, airplane, ground, around]}
    folder = sys.argv[1] + "/Menu_aircrafts"
    os.makedirs(folder, exist_ok=True)
    with open(f"{folder}/{plane.id}_Menu.json", "w") as file: json.dump(menu, file, indent=1)


if __name__ == "__main__":
    chosen = sys.argv[2:]
    with Pool(4) as pool: pool.map(make, [row for row in rows() if not chosen or row["id"] in chosen], 1)
