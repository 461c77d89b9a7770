# Makes the display font from B612 Mono (SIL Open Font License): glyphs squeezed to half an em, the unit's own symbols
# added, the family renamed. The same input gives the same file.
#
#   python3 zereriz.py B612Mono-Regular.otf zereriz.ttf
import sys
from fontTools.fontBuilder import FontBuilder
from fontTools.misc.transform import Transform
from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.transformPen import TransformPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont

SRC, OUT, FACE = sys.argv[1], sys.argv[2], "zereriz"       # SRC: B612Mono-Regular.otf
src = TTFont(SRC)
upm, cmap, glyphs = src["head"].unitsPerEm, src.getBestCmap(), src.getGlyphSet()
adv = upm // 2
squeeze = adv / src["hmtx"][cmap[ord("0")]][0]
low = 0.82                                                  # capitals 0.62 em high: the screen lines are 0.76 em apart
CENTRED = ".:,;"                                            # the source has them close to the character before

def from_source(code):
    tt = TTGlyphPen(None)
    quadratic = Cu2QuPen(tt, upm / 1000, reverse_direction=True)
    glyph, shift = glyphs[cmap[code]], 0
    if chr(code) in CENTRED:
        size = BoundsPen(glyphs)
        glyph.draw(size)
        shift = (adv - squeeze * (size.bounds[0] + size.bounds[2])) / 2
    glyph.draw(TransformPen(quadratic, Transform(squeeze, 0, 0, low, shift, 0)))
    return tt.glyph()

def shape(*contours):                                       # thousandths of an em; holes run the other way round
    tt = TTGlyphPen(None)
    for contour in contours:
        points = [(round(x * upm / 1000), round(y * upm / 1000)) for x, y in contour]
        tt.moveTo(points[0])
        for p in points[1:]:
            tt.lineTo(p)
        tt.closePath()
    return tt.glyph()

SYMBOLS = {
    8: shape([(40, 0), (40, 620), (460, 620), (460, 0)], [(410, 50), (410, 570), (90, 570), (90, 50)]),
    ord("{"): shape([(60, 310), (250, 510), (250, 355), (450, 355), (450, 265), (250, 265), (250, 110)]),
    ord("}"): shape([(440, 310), (250, 110), (250, 265), (50, 265), (50, 355), (250, 355), (250, 510)]),
    ord("^"): shape([(250, 620), (430, 380), (295, 380), (295, 0), (205, 0), (205, 380), (70, 380)]),
    ord("$"): shape([(250, 0), (70, 240), (205, 240), (205, 620), (295, 620), (295, 240), (430, 240)]),
    ord("y"): shape([(0, 50), (200, 600), (400, 50)], [(340, 92), (200, 478), (60, 92)]),
}
# Texts from outside show characters that pages use as symbols or codes in their own shapes, from code 14 on.
SAME_AS = {ord("`"): ord("[")} | {14 + i: ord(plain) for i, plain in enumerate("`{}^$y[&|_,")}

high = [bytes([b]).decode("cp1252", "ignore") for b in range(0x80, 0xA0)]
codes = set(range(0x20, 0x7F)) | {ord(c) for c in high if c} | set(range(0xA0, 0x100)) | set(SYMBOLS) | set(SAME_AS)
order, glyf, char = [".notdef"], {".notdef": shape()}, {}
for code in sorted(codes):
    source = SAME_AS.get(code, code)
    if code not in SYMBOLS and source not in cmap:
        continue
    name = f"uni{code:04X}"
    order.append(name)
    glyf[name] = SYMBOLS[code] if code in SYMBOLS else from_source(source)
    char[code] = name

fb = FontBuilder(upm, isTTF=True)
fb.setupGlyphOrder(order)
fb.setupCharacterMap(char)
fb.setupGlyf(glyf)
fb.setupHorizontalMetrics({n: (adv, getattr(fb.font["glyf"][n], "xMin", 0)) for n in order})
hhea, names = src["hhea"], src["name"].getDebugName
fb.setupHorizontalHeader(ascent=hhea.ascent, descent=hhea.descent)
fb.setupNameTable({"copyright": names(0) + ". Modified version under a new name.", "familyName": FACE, "styleName": "Regular",
                   "uniqueFontIdentifier": FACE + ":1", "fullName": FACE, "psName": FACE, "version": "Version 1.000",
                   "licenseDescription": names(13), "licenseInfoURL": names(14)})
fb.setupOS2(sTypoAscender=hhea.ascent, sTypoDescender=hhea.descent, usWinAscent=hhea.ascent, usWinDescent=-hhea.descent,
            xAvgCharWidth=adv, panose=src["OS/2"].panose)
fb.setupPost(isFixedPitch=1)
fb.font["head"].created = fb.font["head"].modified = 3786912000
fb.font.recalcTimestamp = False
fb.save(OUT)
