# Music and the sounds of the interface, played by a small band of our own: each script is a score. Below them what a flight sounds like.
cat <<'RULE'
rule sounds
  command = /usr/bin/python3 -B $in $builddir/Sounds
  description = $in
rule noises
  command = PYTHONPATH=content/Sounds /usr/bin/python3 -B $in $builddir/Audio
  description = $in
RULE
sounds=content/Sounds
score() { script=$1; shift; echo "build $(printf "$OUT/Sounds/%s.opus " "$@"): sounds $sounds/$script.py | $sounds/band.py"; }
score evening Evening
score chart Chart
score arrival Arrival
score setback Setback
score emergency Watch Pressure Mayday Holding
score interface $(sed -n 's/^clip("\([A-Za-z]*\)".*/\1/p' $sounds/interface.py)

for script in engines airframe weather cockpit voices; do
    clips=$(sed -n 's/^[a-z]*("\([A-Za-z0-9]*\)".*/\1/p' content/Audio/$script.py)
    echo "build $(printf "$OUT/Audio/%s.opus " $clips): noises content/Audio/$script.py | content/Audio/noises.py $sounds/band.py"
done
