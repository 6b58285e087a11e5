"""What the weather radar shows, 256 x 256, 131 m a pixel. The airport is in the middle, and airplanes come from below to land. Alpha is how
strong the rain is: green from 0.2 on, then yellow, red and magenta, where the air falls."""
import sys

from PIL import Image
import numpy as np

from paint import Canvas

# Each cell: km to the right, km beyond the runway, km wide, strength
SKIES = [
    [(.6, -6.2, 2.6, .95), (-3.8, -5.0, 3.4, .9), (4.6, -8.4, 3.0, .75), (-7.5, -8.5, 3.8, .7), (8.5, -4.2, 2.6, .85), (2.5, 4.5, 3.2, .6)],       # a line across the approach
    [(-.9, -5.2, 2.4, .9), (3.2, -9.5, 3.6, .8), (-5.2, -9.8, 3.2, .75), (6.8, -3.0, 2.8, .8), (-3.0, 5.5, 3.4, .6)],                             # one heavy cell, in the last miles
    [(.4, -8.2, 2.8, .95), (-.6, -3.8, 2.0, .9), (4.8, -6.0, 3.0, .8), (-6.0, -6.6, 3.6, .75), (1.5, 6.0, 3.8, .6)],                              # two behind each other
    [(-.5, -6.8, 4.0, .97), (.8, -3.4, 2.2, .92), (6.2, -8.6, 3.2, .85), (-7.0, -4.4, 3.0, .85), (2.0, 3.6, 3.4, .7)],                            # a wide one, and another before the runway
]

for number, cells in enumerate(SKIES, 1):
    sky = Canvas(256, 33.336, seed=number)
    x, y = sky.x - 16.668 + sky.noise(3, 3) * .55, sky.y - 16.668 + sky.noise(3, 3) * .55
    rain = np.zeros_like(x)
    for right, ahead, wide, strength in cells: rain = np.maximum(rain, strength * np.exp(-((x - right) ** 2 + (y - ahead) ** 2) / (wide * .62) ** 2))
    rain = np.clip(rain * (1 + .12 * sky.noise(1.2, 2)), 0, 1)
    pixels = np.zeros((256, 256, 4), np.uint8)
    pixels[..., :3], pixels[..., 3] = 255, rain[::-1] * 255 + .5
    Image.fromarray(pixels).save(f"{sys.argv[1]}/WeatherTemplate{number:02}.png")
