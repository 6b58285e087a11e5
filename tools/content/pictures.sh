# Drawings become pictures of twice their size, so that they stay sharp on large screens. Large ones are made quick to read.
cat <<'RULE'
rule drawing
  command = rsvg-convert --zoom 2 --output $out $in && find $out -size +40k -exec /usr/bin/python3 -B tools/quick_png.py {} +
  description = $in
RULE
find content -name '*.svg' -not -path 'content/Fonts/*' | sort | sed "s|content/\(.*\)\.svg$|build $OUT/\1.png: drawing &|"
