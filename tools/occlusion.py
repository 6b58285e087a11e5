"""How much of the light from all around the parts of a model take from each other, for the scripts in content/Models."""
import numpy as np


def taken(places, normals, model, near=0.0):
    """0 to 1 for each place on a surface. Each triangle of the model counts as a small disc. Those that rise less than `near` metres above
    the surface belong to it."""
    places, normals = np.asarray(places, np.float32), np.asarray(normals, np.float32)
    corners = np.array([[model.vertices[i][0] for i in t] for triangles in model.parts.values() for t in triangles], np.float32)
    ways = np.cross(corners[:, 1] - corners[:, 0], corners[:, 2] - corners[:, 0])
    areas = np.linalg.norm(ways, axis=1) / 2
    middles, ways = corners.mean(1), ways / np.maximum(2 * areas, 1e-9)[:, None]
    middles2, offsets = (middles * middles).sum(1), (middles * ways).sum(1)
    found = np.zeros(len(places))
    few = 32                                              # at once: then all that is known of them stays in the processor's cache
    for start in range(0, len(places), few):
        p, n = places[start:start + few], normals[start:start + few]
        rise = n @ middles.T - (n * p).sum(1)[:, None]
        far2 = np.maximum(middles2 + (p * p).sum(1)[:, None] - 2 * p @ middles.T, 0) + .05
        back = np.abs(offsets - p @ ways.T)
        share = areas * np.maximum(rise, 0) * back / (far2 * (np.pi * far2 + areas))
        if near: share *= np.minimum(np.maximum(rise / near - .3, 0), 1)
        found[start:start + few] = share.sum(1) / 2       # the disc on the model's other side counts, too
    return np.clip(found, 0, 1)


def picture(uv, values, wide, high):
    """Spreads values at points of a picture over what lies around them; the rest is 1."""
    total, weight = np.zeros((high, wide)), np.zeros((high, wide))
    uv, values = np.asarray(uv, float), np.asarray(values, float)
    x, y = np.clip((uv[:, 0] * wide).astype(int), 0, wide - 1), np.clip((uv[:, 1] * high).astype(int), 0, high - 1)
    np.add.at(total, (y, x), values)
    np.add.at(weight, (y, x), 1)
    filled, known = np.zeros_like(total), np.zeros_like(total)
    for _ in range(7):                                     # softer and softer, wherever nothing is known yet
        for axis in (0, 1):
            total = sum(np.roll(total, k, axis) * w for k, w in ((-1, .25), (0, .5), (1, .25)))
            weight = sum(np.roll(weight, k, axis) * w for k, w in ((-1, .25), (0, .5), (1, .25)))
        some = np.clip(weight / .05, 0, 1) * (1 - known)
        filled += some * total / np.maximum(weight, 1e-9)
        known += some
        for axis in (0, 1):
            total = sum(np.roll(total, k, axis) * w for k, w in ((-2, .25), (0, .5), (2, .25)))
            weight = sum(np.roll(weight, k, axis) * w for k, w in ((-2, .25), (0, .5), (2, .25)))
    return filled + (1 - known)
