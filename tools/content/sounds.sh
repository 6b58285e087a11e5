# Music and the sounds of the interface, played by a small band of our own. Each script is a score.
cat <<'RULE'
rule sounds
  command = /usr/bin/python3 -B $in $builddir/Sounds
  description = $in
RULE
sounds=content/Sounds
score() { script=$1; shift; echo "build $(printf "$OUT/Sounds/%s.opus " "$@"): sounds $sounds/$script.py | $sounds/band.py"; }
score evening Evening
score chart Chart
score arrival Arrival
score interface $(sed -n 's/^clip("\([A-Za-z]*\)".*/\1/p' $sounds/interface.py)
