#!/usr/bin/python3
"""Runs clang-tidy on all that the preset dev has built and that hasn't passed yet, in any checkout of this machine.

What has passed is kept beside the compile cache. It is known by its text, by that of its header and by its object file, which tells
of changes in all other headers and is the same in all checkouts.
"""
import hashlib
import os
import subprocess
import sys
import time
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

BUILD = Path("build/dev")
CACHE = Path(subprocess.check_output(["ccache", "-k", "cache_dir"], text=True).strip(), "tidy")
LONGEST_UNUSED = 30 * 24 * 3600  # seconds


def find_record(file, objects):
    """The empty file that is there if this has passed."""
    known = [Path(".clang-tidy"), Path(file), Path(file).with_suffix(".h"), *sorted(objects)]
    digests = [hashlib.sha256(path.read_bytes() if path.exists() else b"").digest() for path in known]
    return CACHE / hashlib.sha256(b"".join(digests)).hexdigest()


def check(file):
    """What there is to say about the file."""
    objects = list(BUILD.glob(f"CMakeFiles/*/{file}.o"))
    record = find_record(file, objects)
    if objects and not record.exists():
        result = subprocess.run(["clang-tidy-19", "--quiet", "-p", BUILD, file], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
        if result.returncode != 0:
            return result.stdout or f"clang-tidy failed on {file}\n"
    if objects:
        record.touch()
    return ""


def main():
    CACHE.mkdir(parents=True, exist_ok=True)
    sources = subprocess.check_output(["git", "ls-files", "--cached", "--others", "--exclude-standard", "*.cpp"], text=True).splitlines()
    with ThreadPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as threads:
        faults = [result for result in threads.map(check, filter(os.path.exists, sources)) if result]
    print(*faults, sep="", end="")
    for record in CACHE.iterdir():
        if record.stat().st_mtime < time.time() - LONGEST_UNUSED:
            record.unlink(missing_ok=True)
    return bool(faults)


sys.exit(main())
