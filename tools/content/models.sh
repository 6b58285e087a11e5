# Scripts that model things: each writes its meshes, and the template that puts them together, into Models/.
cat <<'RULE'
rule model
  command = PYTHONPATH=tools python3 -B $in $builddir/Models && touch $out
  description = $in
RULE
find content/Models -name '*.py' | sort | while read -r script; do
    echo "build $OUT/$(basename "$script" .py).model: model $script | tools/shapes.py"
done
