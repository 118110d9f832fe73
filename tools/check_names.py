#!/usr/bin/python3
"""Checks that no two files define a type of the same name. Compiler and linker take the functions of one for the other, without a word."""
import collections
import re
import sys
from pathlib import Path

# What begins and ends at the left edge: namespaces, and the types in them.
STEP = re.compile(r"^(?:(?:inline )?namespace ?([\w:]*) ?\{?$|(\} // namespace)|(?:struct|class|enum class) (\w+)\b(?!::)[^;\n]*(?:\{.*)?$)", re.MULTILINE)


def find_types(text):
    """With their namespaces. What stands in a namespace without a name is the file's own."""
    namespaces = []
    for step in STEP.finditer(text):
        if step[2]:
            namespaces.pop()
        elif not step[3]:
            namespaces.append(step[1])
        elif "" not in namespaces:
            yield "::".join([*namespaces, step[3]])


def main():
    files = collections.defaultdict(set)
    folders = sorted(path for path in Path().iterdir() if path.is_dir() and path.name != "build")
    for file in (file for folder in folders for file in folder.rglob("*") if file.suffix in (".h", ".cpp")):
        for name in find_types(file.read_text()):
            files[name].add(str(file))
    faults = [f"{', '.join(sorted(where))}: each defines a type {name}. Put those of a single .cpp in a namespace without a name."
              for name, where in files.items() if len(where) > 1]
    print(*faults, sep="\n", end="\n" if faults else "")
    return bool(faults)


sys.exit(main())
