"""How high the ground can be: from heights.bin, with the mountains in mind that the game adds to it."""
import os
import zlib

import numpy as np

WIDE, HIGH = 4320, 2161


class Heights:
    def __init__(self):
        with open(os.path.dirname(os.path.abspath(__file__)) + "/heights.bin", "rb") as file: data = np.frombuffer(zlib.decompress(file.read()), np.uint8)
        steps = (data[:WIDE * HIGH].astype(np.uint16) | data[WIDE * HIGH:].astype(np.uint16) << 8).view(np.int16).reshape(HIGH, WIDE)
        known = np.cumsum(np.cumsum(steps, 0, dtype=np.int32), 1, dtype=np.int32)
        around = [np.roll(known, (a, b), (0, 1)) for a in (-1, 0, 1) for b in (-1, 0, 1)]
        high, low = np.maximum.reduce(around), np.minimum.reduce(around)
        self.highest = high + np.minimum((high - low) * .5, 700)

    def at(self, latitudes, longitudes):
        """Metres above the sea that no mountain near these places surpasses."""
        return self.highest[np.clip(np.rint((latitudes + 90) * 12).astype(int), 0, HIGH - 1), np.rint((longitudes + 180) * 12).astype(int) % WIDE]
