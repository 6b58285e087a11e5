# Pictures of smoke, fire and light for the particles, and of the weather radar: each script writes its own into the folder named like its own.
cat <<'RULE'
rule effects
  command = mkdir -p $builddir/$folder && PYTHONPATH=tools /usr/bin/python3 -B $in $builddir/$folder && touch $out
  description = $in
RULE
for script in content/Effects/*.py content/WeatherTemplate/*.py; do
    printf 'build %s: effects %s | tools/lumps.py tools/paint.py\n  folder = %s\n' "$OUT/$(basename "$script" .py).effects" "$script" "$(basename "$(dirname "$script")")"
done
