#!/usr/bin/env python3
"""Packs what the game can download into bundles for the content host.

    bundles.py FOLDER-OF-BUILT-CONTENT AIRPORT ...        those that somebody has modelled, in content/rworld/HD/

A bundle is a zip archive. What it offers lies at its top; its folders hold what that is made of, under the same paths as in content/. Beside
each lies a manifest with its hash, and in each group a bundle that lists them all, with their hashes and with the bundles that they need.
A changed bundle has another hash: then players fetch it again.
"""
import hashlib
import io
import json
import re
import shutil
import sys
import zipfile
from pathlib import Path

built, authored = Path(sys.argv[1]), Path("content")
host = built / "host/file/Torvane/RemoteAssetBundles/android"
AIRPORTS, AIRPLANES, SKINS = range(3)                     # BundleType
catalogue = []                                            # rows of the title data "AssetBundleConfig"


class Group:
    """The bundles of one type: `host/skins/...`."""
    def __init__(self, name, kind):
        self.name, self.kind, self.folder, self.bundles = name, kind, host / name, {}
        shutil.rmtree(self.folder, ignore_errors=True)    # what is no longer made
        self.folder.mkdir(parents=True)

    def write(self, name, contents):
        data = io.BytesIO()
        with zipfile.ZipFile(data, "w", zipfile.ZIP_DEFLATED) as archive:
            for path, source in contents.items():
                entry = zipfile.ZipInfo(path)             # always of 1980: the same contents make the same bundle
                stored = path.endswith((".png", ".opus"))
                archive.writestr(entry, source.read_bytes() if isinstance(source, Path) else source, zipfile.ZIP_STORED if stored else zipfile.ZIP_DEFLATED)
        (self.folder / name).write_bytes(data.getvalue())
        return hashlib.sha256(data.getvalue()).hexdigest()[:32]

    def add(self, name, contents, needs=(), id=None):
        """`id` is what the game asks for; a bundle without one only serves others."""
        found = self.write(name, contents)
        (self.folder / (name + ".manifest")).write_text(f"Hashes:\n  AssetFileHash:\n    Hash: {found}\n")
        self.bundles[name] = {"Hash": found, "Dependencies": list(needs)}
        if id: catalogue.append({"id": id, "bundleName": name, "bundleType": self.kind})

    def finish(self):
        self.write(self.name, {"AssetBundleManifest.json": json.dumps({"Bundles": self.bundles})})


def below(root, folder): return {str(path.relative_to(root)): path for path in sorted((root / folder).rglob("*")) if path.is_file()}


airplanes = [row["AirplaneID"] for row in json.loads((built / "backend/title/Aerei.json").read_text())]

charter = re.findall(r'^"(\w+)": {"airplaneId"', (authored / "backend/CharterFleet.json").read_text(), re.M)

# Each paint suits every airplane, so it is a bundle of its own, which those of the single airplanes need.
skins = Group("skins", SKINS)
for paint in sorted(path.stem for path in (built / "Materials/Liveries").glob("*.json") if not path.stem.isupper()):
    shared = "paint_" + paint.lower()
    skins.add(shared, {f"{kind}/{paint}.{end}": built / f"{kind}/{paint}.{end}" for kind, end in (("Materials/Liveries", "json"), ("Liveries", "png"))})
    for airplane in airplanes + charter:
        record = {"type": "SkinDataSO", "skinId": f"{airplane}.{paint}", "skinTexture": "Liveries/" + paint, "skinMaterial": "Materials/Liveries/" + paint,
                  "skinNameKey": "skin_" + paint.lower(), "defaultName": paint}
        skins.add(f"{airplane}_{paint}".lower(), {f"{airplane}_{paint}.json": json.dumps(record)}, [shared], f"{airplane}.{paint}")
skins.finish()

group = Group("airplanes", AIRPLANES)
for airplane in airplanes:
    parts = below(built, f"rworld/Airplanes/{airplane}")
    offered = {Path(path).name: source for path, source in parts.items() if Path(path).name.startswith(airplane + "_")}
    models = {path: built / path for path in (f"Models/{airplane}.json", f"Models/{airplane}Far.json")}
    group.add(airplane.lower(), {**offered, **parts, **models, **below(built, f"Models/{airplane}")}, id=airplane)
group.finish()

# The game makes all other airports itself.
group = Group("airports", AIRPORTS)
for airport in sys.argv[2:]:
    parts = below(authored, f"rworld/HD/{airport}")
    group.add(airport.lower(), {Path(path).name if path.count("/") == 3 else path: source for path, source in parts.items()}, id=airport)
group.finish()

(built / "backend/title/AssetBundleConfig.json").write_text(json.dumps(catalogue))
