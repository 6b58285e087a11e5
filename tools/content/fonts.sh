# Fonts of Debian packages, copied or cut down, and our own currency symbols. content/Fonts.json says what each is used for.
cat <<'RULES'
rule font
  command = cp $in $out
  description = $out
# Chinese, Japanese and Korean: every Korean syllable, the characters of the national standards, and those others that people's names are
# written with, in the forms of each language. All that there are would be larger by half.
rule eastern_characters
  command = { echo AC00-D7A3 FF00-FFEF; for code in EUC-CN EUC-TW EUC-JP EUC-KR; do $
                LC_ALL=C awk 'BEGIN { for (a = 161; a < 255; a++) for (b = 161; b < 255; b++) printf "%c%c\n", a, b }' | $
                iconv -c -f $$code -t UTF-16BE | od -An -v -tx2 -w2 --endian=big; done; $
              bzcat /usr/share/unicode/Unihan_*.bz2 | sed -nE 's/^U\+(\w+)\tk(TGH|JinmeiyoKanji|IBMJapan|HKGlyph|IICore)\t.*/\1/p'; } >$out
  description = $out
rule eastern_font
  command = hb-subset $in -o $out --face-index=2 --unicodes-file=$characters --layout-features=locl
  description = $out
rule symbol_font
  command = tools/content/symbol_font.py $out $characters
  description = $out
RULES
fonts=/usr/share/fonts
copy() { for file in "$@"; do echo "build $OUT/Fonts/${file##*/}: font $file"; done; }
copy $fonts/opentype/inter/Inter-{Regular,Medium,SemiBold,Bold,ExtraBold}.otf
copy $fonts/opentype/b612/B612-{Regular,Bold}.otf
copy $fonts/truetype/noto/NotoSans{Arabic,Hebrew,Thai,Devanagari}-{Regular,Bold}.ttf
copy $fonts/truetype/materialdesignicons-webfont/materialdesignicons-webfont.ttf $fonts/truetype/noto/NotoColorEmoji.ttf
echo "build $OUT/eastern.txt: eastern_characters"
for weight in Regular Bold; do
    echo "build $OUT/Fonts/NotoSansCJK-$weight.otf: eastern_font $fonts/opentype/noto/NotoSansCJK-$weight.ttc | $OUT/eastern.txt"
    echo "  characters = $OUT/eastern.txt"
done

symbols=content/Fonts/Symbols
echo "build $OUT/Fonts/Symbols.otf: symbol_font | $symbols/coin.svg $symbols/diamond.svg $symbols/star.svg $symbols/bolt.svg $symbols/safe.svg tools/content/symbol_font.py"
echo "  characters = 01B2=$symbols/coin.svg 01B3=$symbols/diamond.svg 01B1=$symbols/star.svg E000=$symbols/bolt.svg E001=$symbols/safe.svg"
