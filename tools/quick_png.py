# Writes a picture anew, so that the game reads it in a third of the time: filters hardly make a drawing smaller, and are slow to undo.
#   quick_png.py FILE...
import struct
import sys
import zlib

from PIL import Image

COLOURS = {"L": 0, "RGB": 2, "LA": 4, "RGBA": 6}


def chunk(name, data):
    return struct.pack(">I", len(data)) + name + data + struct.pack(">I", zlib.crc32(name + data))


for name in sys.argv[1:]:
    picture = Image.open(name)
    if picture.mode not in COLOURS: continue
    width, height = picture.size
    pixels = picture.tobytes()
    row = len(pixels) // height
    unfiltered = b"".join(b"\0" + pixels[y * row:(y + 1) * row] for y in range(height))
    header = struct.pack(">IIBBBBB", width, height, 8, COLOURS[picture.mode], 0, 0, 0)
    with open(name, "wb") as file:
        file.write(b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR", header) + chunk(b"IDAT", zlib.compress(unfiltered, 9)) + chunk(b"IEND", b""))
