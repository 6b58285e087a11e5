# Pictures of smoke, fire and light for the particles: each script writes its own into Effects/.
cat <<'RULE'
rule effects
  command = mkdir -p $builddir/Effects && PYTHONPATH=tools /usr/bin/python3 -B $in $builddir/Effects && touch $out
  description = $in
RULE
for script in content/Effects/*.py; do echo "build $OUT/$(basename "$script" .py).effects: effects $script | tools/lumps.py"; done
