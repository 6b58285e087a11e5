# Which build this is: the time of its last change, and the version in CMakeLists.txt.
changed=$(git log -1 --format=%ct 2>/dev/null || date -r CMakeLists.txt +%s)
version=$(sed -n 's/^project(.* VERSION \([0-9.]*\).*/\1/p' CMakeLists.txt)
cat <<RULE
rule version
  command = echo '{"buildDate": $changed, "engineVersion": "$version", "appVersion": "$version", "bundleVersion": "$version"}' >\$out
build $OUT/BuildVersionData.json: version
RULE
