#!/usr/bin/python3
"""Checks that each folder includes only from its own layer of layers.txt and those below, and each header only from the left of its layer."""
import re
import sys
from pathlib import Path

INCLUDE = re.compile(r'^\s*#\s*include\s*"([\w/]+)/[^/"]+"', re.MULTILINE)


def read_layers():
    """Each folder's layer, 0 for the lowest, and its place within the layer."""
    lines = [line for line in Path("layers.txt").read_text().splitlines() if line and not line.startswith("#")]
    return {folder: (layer, place) for layer, line in enumerate(lines) for place, folder in enumerate(line.split())}


def find_folder(path, layers):
    """The folder of layers.txt that a path lies in: "ui/hud" for "ui/hud/map/Pin.h"."""
    parts = path.split("/")
    for length in range(len(parts), 0, -1):
        if "/".join(parts[:length]) in layers:
            return "/".join(parts[:length])
    return None


def find_faults(file, layers):
    folder = find_folder(file, layers)
    if not folder:
        yield f"{file}: {file.split('/')[0]} is missing in layers.txt."
        return
    text = Path(file).read_text()
    highest = layers[folder] if file.endswith(".h") else (layers[folder][0], len(layers))
    for include in INCLUDE.finditer(text):
        included = find_folder(include[1], layers)
        if included and layers[included] > highest:
            line = text.count("\n", 0, include.start()) + 1
            place = "higher" if layers[included][0] > layers[folder][0] else "further right"
            yield (f"{file}:{line}: {folder} may not include from {included}, which lies {place} in layers.txt. Declare what {folder} "
                   f"needs there, as an interface, an event or a registration, and let {included} supply it.")


def main():
    layers = read_layers()
    folders = sorted(path for path in Path().iterdir() if path.is_dir() and path.name not in ("build", "tests"))
    files = [str(file) for folder in folders for file in folder.rglob("*") if file.suffix in (".h", ".cpp")]
    faults = [fault for file in files for fault in find_faults(file, layers)]
    print(*faults, sep="\n", end="\n" if faults else "")
    return bool(faults)


sys.exit(main())
