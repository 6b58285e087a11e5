#!/usr/bin/python3
# Makes a font of drawings, 24 units square: symbol_font.py OUT.otf 01B2=coin.svg 01B3=diamond.svg ...
# They stand on the line like the icons of the icon font: 3 units below it, 21 above.
import sys
from pathlib import Path

from fontTools.fontBuilder import FontBuilder
from fontTools.pens.t2CharStringPen import T2CharStringPen
from fontTools.svgLib import SVGPath

STEP = 40                                              # font units to one unit drawn
EM = 24 * STEP

out, *drawings = sys.argv[1:]
characters, shapes = {}, {".notdef": T2CharStringPen(EM, None).getCharString()}
for drawing in drawings:
    code, file = drawing.split("=")
    name = Path(file).stem
    pen = T2CharStringPen(EM, None)
    SVGPath(file, transform=(STEP, 0, 0, -STEP, 0, 21 * STEP)).draw(pen)
    characters[int(code, 16)] = name
    shapes[name] = pen.getCharString()

font = FontBuilder(EM, isTTF=False)
font.setupGlyphOrder(list(shapes))
font.setupCharacterMap(characters)
font.setupCFF("Symbols", {}, shapes, {})
font.setupHorizontalMetrics({name: (EM, 0) for name in shapes})
font.setupHorizontalHeader(ascent=21 * STEP, descent=-3 * STEP)
font.setupNameTable({"familyName": "Symbols", "styleName": "Regular"})
font.setupOS2()
font.setupPost()
font.save(out)
