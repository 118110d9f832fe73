#!/usr/bin/python3
"""Runs clang-tidy on all that the preset dev has built and that hasn't passed yet, in any checkout of this machine; tidy.py FILE... on those
alone.

Most of its time goes to headers, so it gets many sources as one file. Those that don't pass together, such as two that have a function of
the same name, are checked in smaller groups, and in the end one by one.

What has passed is kept beside the compile cache. It is known by its text, by that of its header and by its object file, which tells
of changes in all other headers and is the same in all checkouts.
"""
import hashlib
import json
import os
import re
import shlex
import subprocess
import sys
import time
from collections import defaultdict
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

BUILD = Path("build/dev")
CACHE = Path(subprocess.check_output(["ccache", "-k", "cache_dir"], text=True).strip(), "tidy")
LONGEST_UNUSED = 30 * 24 * 3600  # seconds
TOGETHER = 24  # sources


def find_record(file):
    """The empty file that is there if this has passed. None if the file isn't built."""
    objects = sorted(BUILD.glob(f"CMakeFiles/*/{file}.o"))
    known = [Path(".clang-tidy"), Path(file), Path(file).with_suffix(".h"), *objects]
    digests = [hashlib.sha256(path.read_bytes() if path.exists() else b"").digest() for path in known]
    return CACHE / hashlib.sha256(b"".join(digests)).hexdigest() if objects else None


def read_options():
    """The compiler's options for each file."""
    options = {}
    for entry in json.loads((BUILD / "compile_commands.json").read_text()):
        command = re.sub(r" -o \S+ -c \S+$", "", entry["command"])
        options.setdefault(os.path.relpath(entry["file"]), command.partition(" ")[2])
    return options


def make_groups(files):
    """Of neighbours that are compiled alike, with their options."""
    options, alike = read_options(), defaultdict(list)
    for file in sorted(files):
        alike[options[file]].append(file)
    return [(of, group[i:i + TOGETHER]) for of, group in alike.items() for i in range(0, len(group), TOGETHER)]


def run(options, files):
    source = Path(files[0])
    if len(files) > 1:
        source = BUILD / "tidy" / f"{hashlib.sha256(' '.join(files).encode()).hexdigest()}.cpp"
        source.write_text("".join(f'#include "{Path(file).absolute()}" // NOLINT: only here are sources included.\n' for file in files))
    # The build has already told the compiler's own warnings.
    command = ["clang-tidy-19", "--quiet", source, "--", *shlex.split(options), "-w", "-ferror-limit=0"]
    return subprocess.run(command, stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)


def check(options, files, records):
    """What there is to say about the files."""
    result = run(options, files)
    if result.returncode == 0:
        for file in files:
            records[file].touch()
        return ""
    if len(files) == 1:
        return result.stdout or f"clang-tidy failed on {files[0]}\n"
    blamed = set(re.findall(r"^(\S+?):\d+:\d+: error: ", result.stdout, re.MULTILINE))
    faulty = [file for file in files if str(Path(file).absolute()) in blamed]
    if not faulty or len(faulty) == len(files):
        faulty = files[:len(files) // 2]
    return check(options, faulty, records) + check(options, [file for file in files if file not in faulty], records)


def main():
    CACHE.mkdir(parents=True, exist_ok=True)
    (BUILD / "tidy").mkdir(exist_ok=True)
    sources = subprocess.check_output(
        ["git", "ls-files", "--cached", "--others", "--exclude-standard", *(sys.argv[1:] or ["*.cpp"])], text=True).splitlines()
    records = {file: find_record(file) for file in sources if file.endswith(".cpp") and os.path.exists(file)}
    for record in records.values():
        if record and record.exists():
            record.touch()
    new = [file for file, record in records.items() if record and not record.exists()]
    with ThreadPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as threads:
        faults = [result for result in threads.map(lambda group: check(*group, records), make_groups(new)) if result]
    print(*faults, sep="", end="")
    for record in CACHE.iterdir():
        if record.stat().st_mtime < time.time() - LONGEST_UNUSED:
            record.unlink(missing_ok=True)
    return bool(faults)


sys.exit(main())
