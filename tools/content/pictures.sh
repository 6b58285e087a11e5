# Drawings become pictures of twice their size, so that they stay sharp on large screens.
cat <<'RULE'
rule drawing
  command = rsvg-convert --zoom 2 --output $out $in
  description = $in
RULE
find content -name '*.svg' -not -path 'content/Fonts/*' | sort | sed "s|content/\(.*\)\.svg$|build $OUT/\1.png: drawing &|"
