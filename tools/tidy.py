#!/usr/bin/env python3
"""Runs clang-tidy on what the preset dev has built, except files that passed before and were not compiled since.

It begins with the files that changed last and stops after some minutes: tidy.py [SECONDS]
"""
import os
import subprocess
import sys
import time
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

BUILD = Path("build/dev")
DEADLINE = time.monotonic() + float(sys.argv[1] if len(sys.argv) > 1 else 240)


def list_sources():
    """The .cpp files, those in the newest commits first."""
    log = subprocess.run(["git", "log", "--format=", "--name-only", "--", "*.cpp"], check=True, capture_output=True, text=True)
    return [file for file in dict.fromkeys(log.stdout.splitlines()) if Path(file).exists()]


def is_checked(file, passed):
    compiled = max((path.stat().st_mtime for path in BUILD.glob(f"CMakeFiles/*/{file}.o")), default=0)
    return not compiled or passed.exists() and passed.stat().st_mtime > max(compiled, Path(".clang-tidy").stat().st_mtime)


def check(file):
    """What there is to say about the file, or None if the time is up."""
    passed = BUILD / "tidy" / file
    if is_checked(file, passed):
        return ""
    if time.monotonic() > DEADLINE:
        return None
    result = subprocess.run(["clang-tidy-19", "--quiet", "-p", BUILD, file], stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
    if result.returncode == 0:
        passed.parent.mkdir(parents=True, exist_ok=True)
        passed.touch()
        return ""
    return result.stdout or f"clang-tidy failed on {file}\n"


def main():
    with ThreadPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as threads:
        results = list(threads.map(check, list_sources()))
    faults = [result for result in results if result]
    print(*faults, sep="", end="")
    if late := results.count(None):
        print(f"There was no time for {late} files.")
    return bool(faults)


sys.exit(main())
