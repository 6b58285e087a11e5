"""Clouds and smoke as pictures: a density in space, seen from ahead and lit from three sides. In such a picture red is the light from the
right, green from above, blue from the left; alpha is how much one cannot see through. Densities are [up, right, ahead], -1 to 1."""
from PIL import Image
import numpy as np


def space(n):
    t = (np.arange(n, dtype=np.float32) + .5) / n * 2 - 1
    return np.meshgrid(t, t, t, indexing="ij", sparse=True)


def noise(rng, n, waves):
    """Smooth noise in space, 0 to 1, that needs no seam."""
    grid = rng.uniform(0, 1, (waves + 2,) * 3).astype(np.float32)
    t = (np.arange(n) + .5) / n * waves
    i = t.astype(int)
    f = t - i
    f = (f * f * (3 - 2 * f)).astype(np.float32)
    def along(a, axis):
        shape = [1, 1, 1]; shape[axis] = n
        g = f.reshape(shape)
        return np.take(a, i, axis) * (1 - g) + np.take(a, i + 1, axis) * g
    return along(along(along(grid, 0), 1), 2)


def through(density, axis, back, thick):
    """How much light is left, coming along an axis."""
    d = np.flip(density, axis) if back else density
    left = np.exp(-thick * (np.cumsum(d, axis) - d * .5))
    left = .72 * left + .28 * left ** .25             # some finds its way around
    return np.flip(left, axis) if back else left


def portrait(density, size, dense=26):
    n = len(density)
    step = dense / n
    seen = np.exp(-step * 1.5 * (np.cumsum(density, 2) - density)) * (1 - np.exp(-step * 1.5 * density))    # from ahead, nearest first
    cover = seen.sum(2)
    lights = [(seen * through(density, axis, back, step * .50)).sum(2) / np.maximum(cover, 1e-4) for axis, back in ((1, True), (0, True), (1, False))]
    small = np.stack(lights + [cover], -1)[::-1]
    return np.stack([np.asarray(Image.fromarray(small[..., c]).resize((size, size), Image.BICUBIC)) for c in range(4)], -1)


def save(file, portraits, columns):
    """All in one picture, in rows."""
    rows = [np.concatenate(portraits[i:i + columns], 1) for i in range(0, len(portraits), columns)]
    Image.fromarray((np.clip(np.concatenate(rows), 0, 1) * 255 + .5).astype(np.uint8)).save(file)
