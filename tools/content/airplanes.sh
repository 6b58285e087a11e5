# The templates of the airplanes that the player flies, put together from their models.
cat <<RULE
rule airplanes
  command = PYTHONPATH=tools:content/Models /usr/bin/python3 -B content/Airplanes/airplanes.py \$builddir/rworld/Airplanes && touch \$out
  description = airplanes
build $OUT/airplanes.made: airplanes | content/Airplanes/airplanes.py content/Models/airliner.py tools/shapes.py tools/occlusion.py content/rworld/data/aircraftstaticdata.json
RULE
