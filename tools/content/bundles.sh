# What the content host has in bundles: liveries, airplanes and airports, and the backend's table that tells which bundle holds what.
airports=$(ls content/rworld/HD 2>/dev/null | tr '\n' ' ' || true)
cat <<RULE
rule bundles
  command = /usr/bin/python3 -B tools/content/bundles.py \$builddir $airports&& touch \$out
  description = bundles
build $OUT/bundles.made: bundles | tools/content/bundles.py $OUT/liveries.model $OUT/airliner.model $OUT/airplanes.made $OUT/career.made $(find content/rworld/HD -type f 2>/dev/null | sort | tr '\n' ' ')
RULE
