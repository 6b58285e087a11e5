"""Ribbons for the shader "beam", with their template: how far along, on which side, of which of the four beams that light a picture."""
import json
import sys

from shapes import *

STEPS, BEAMS = 12, 4
out, m = sys.argv[1], Model()
for beam in range(BEAMS):
    first = len(m.vertices)
    for step in range(STEPS + 1):
        for side in (-1, 1): m.vertices.append((Vec(step / STEPS, side, beam), Vec(0, 1, 0), WHITE, (0, 0)))
    for k in range(first, first + 2 * STEPS, 2): m.parts.setdefault("Beams", []).extend([(k, k + 1, k + 2), (k + 1, k + 3, k + 2)])
m.write(out + "/Beams", ["Beams"])
with open(out + "/Beams.json", "w") as file:           # around the camera, so that it always counts as in sight
    json.dump({"name": "Beams", "scale": [40, 40, 40], "components": [{"type": "AroundCamera"}, {"type": "MeshRenderer", "mesh": "World/Beams", "materials": ["Materials/World/Beams"], "castsShadow": False}]}, file, indent=1)
