#!/usr/bin/env python3
"""Writes the language files of the content host from the rows of content/Texts/.

    texts.py ROWS.json ... --to FOLDER/English.txt FOLDER/German.txt ...

A row is a line: "key": {"English": "...", "German": "...", ...}, and a line that begins with // is a comment. A language that a row
does not have yet gets the English text; the tests name such rows.
"""
import json
import sys
from pathlib import Path

split = sys.argv.index("--to")
files, outputs = sys.argv[1:split], {Path(name).stem: name for name in sys.argv[split + 1:]}
rows, places, faults = {}, {}, []
for file in files:
    for number, line in enumerate(open(file, encoding="utf-8"), 1):
        line, place = line.strip(), f"{file}:{number}"
        if line in ("", "{", "}") or line.startswith("//"):
            continue
        try:
            (key, texts), = json.loads("{" + line.rstrip(",") + "}").items()
            assert "English" in texts, f"{key} has no English text"
            assert not set(texts) - set(outputs), f"{key} has a text in {', '.join(set(texts) - set(outputs))}, which the game does not speak"
            assert "=" not in key, f"{key} is no key: it has a ="
        except (ValueError, AssertionError) as fault:
            faults.append(f'{place}: {fault}. A row is one line: "key": {{"English": "...", "German": "...", ...}},')
            continue
        if key.lower() in places:                            # capitals make no difference to the game
            faults.append(f"{place}: {key} has a row already, {places[key.lower()]}.")
        places[key.lower()] = place
        rows[key] = texts
if faults:
    sys.exit("\n".join(faults))

for language, name in outputs.items():
    with open(name, "w", encoding="utf-8") as out:
        for key, texts in rows.items():
            out.write(f"{key} = {texts.get(language, texts['English'])}".replace("\n", "\\n") + "\n")
