"""What smokes, burns and shines. Writes Smoke.png, four soft puffs; Flames.png, four tongues of fire; Glow.png, a round shine; Star.png, what
glitters; Static.png, a screen without a signal."""
import sys

from PIL import Image
import numpy as np

from lumps import noise, portrait, save, space

out = sys.argv[1]
rng = np.random.default_rng(5)


def puff(n=96):
    """A ball that the air has begun to tear."""
    y, x, z = space(n)
    wide = noise(rng, n, 3), noise(rng, n, 3), noise(rng, n, 3)
    x, y, z = (a + (w - .5) * .55 for a, w in zip((x, y, z), wide))
    far = np.sqrt(x * x + y * y + z * z)
    rough = sum((noise(rng, n, w) - .5) * a for w, a in ((5, 1.1), (10, .7), (20, .45), (40, .25)))
    y, x, z = space(n)
    edge = np.clip((.98 - np.sqrt(x * x + y * y + z * z)) * 3, 0, 1)
    return np.clip(.78 - far * 1.05 + rough * .5, 0, 1) * edge


save(out + "/Smoke.png", [portrait(puff(), 256, 9) for _ in range(4)], 2)


def flame(n=96):
    """Hot in its middle, torn above. Its colour says how hot it is."""
    y, x, z = space(n)
    up = (y + 1) / 2
    x, z = x + (noise(rng, n, 3) - .5) * up * 1.5, z + (noise(rng, n, 3) - .5) * up * 1.5
    rough = sum((noise(rng, n, w) - .5) * a for w, a in ((4, 1.1), (8, .8), (16, .5)))
    slim = (.62 - .45 * up ** 1.5) * np.sqrt(np.clip(up * 3.5 - .1, 0, 1))
    heat = np.clip((slim - np.sqrt(x * x + z * z)) * 2.4 + rough * (.25 + .9 * up), 0, 1) * np.clip((.97 - up) * 5, 0, 1) * np.clip(up * 9, 0, 1)
    edge = np.clip((1 - np.abs(space(n)[1])) * 4, 0, 1)
    heat = (1 - np.exp(-(heat * edge).mean(2) * 7))[::-1]
    ramp = np.array([(0, .25, .02, 0), (.25, .85, .16, .02), (.5, 1, .47, .08), (.75, 1, .78, .30), (1, 1, .96, .74)])
    colors = [np.interp(heat, ramp[:, 0], ramp[:, c]) for c in (1, 2, 3)]
    picture = np.stack(colors + [np.clip(heat * 1.5, 0, 1)], -1)
    return np.stack([np.asarray(Image.fromarray(picture[..., c].astype(np.float32)).resize((128, 128), Image.BICUBIC)) for c in range(4)], -1)


save(out + "/Flames.png", [flame() for _ in range(4)], 2)

y, x = np.mgrid[-1:1:64j, -1:1:64j]
r = np.sqrt(x * x + y * y)
shine = np.clip(np.exp(-r * r * 14) + .22 * np.clip(1 - r, 0, 1) ** 2, 0, 1) * np.clip((1 - r) * 8, 0, 1)
save(out + "/Glow.png", [np.stack([np.ones_like(r)] * 3 + [shine], -1)], 1)

# A star with four long rays, for what glitters
rays = sum(np.exp(-np.abs(a) * 26 - np.abs(b) * 3.2) for a, b in ((x, y), (y, x)))
star = np.clip(rays * 1.1 + np.exp(-r * r * 60), 0, 1) * np.clip((1 - np.maximum(abs(x), abs(y))) * 8, 0, 1)
save(out + "/Star.png", [np.stack([np.ones_like(r)] * 3 + [star], -1)], 1)

# What a screen shows that gets no signal
Image.fromarray(rng.integers(0, 256, (64, 64), np.uint8)).convert("RGB").save(out + "/Static.png")
open(out + "/Static.json", "w").write('{"wrap": "Repeat", "filter": "Point"}')
