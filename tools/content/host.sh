# What the content host serves: the files of content/host/, and the texts, one file a language, from the rows of content/Texts/.
cat <<'RULES'
rule served
  command = cp $in $out
  description = $in
rule texts
  command = tools/content/texts.py $in --to $out
  description = the texts
RULES
find content/host -type f | sort | sed "s|content/\(.*\)|build $OUT/\1: served &|"

texts=$OUT/host/file/Torvane/localizations/phrase
version=$(cat content/Texts/*.json | cksum | cut -d' ' -f1)          # changed texts are a new version, which players then download
cat <<RULE
rule version_of_texts
  command = printf $version >\$out
build $texts/current-version.txt: version_of_texts
build $(printf "$texts/$version/%s.txt " English German Spanish French Italian Polish Portuguese Turkish Russian Chinese Japanese Korean): $
    texts $(printf '%s ' content/Texts/*.json) | tools/content/texts.py
RULE
