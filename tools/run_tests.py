#!/usr/bin/env python3
"""Runs test programs, each as several processes side by side, and shows all that the failing tests print.

Several programs are builds of the same tests: a test passes if it does so in all. The last line counts them.
"""
import argparse
import os
import re
import shutil
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor

PROCESSES = min(os.cpu_count(), 8)
SECONDS = 900  # A process that takes longer hangs.
MEMORY = "/dev/shm"  # Most of the time tests would wait for the disk.

PLANNED = re.compile(r"^\[={10}\] Running (\d+) tests?")
BEGIN = re.compile(r"^\[ RUN      \] (\S+)$")
END = re.compile(r"\[ *(OK|FAILED|SKIPPED) *\] \S+.* \(\d+ ms\)$")  # The test's own output may stand before it.


def run_shard(program, test_filter, shard):
    """The result of each test in this share of them, and the output of those that failed."""
    environment = os.environ | {"GTEST_TOTAL_SHARDS": str(PROCESSES), "GTEST_SHARD_INDEX": str(shard)}
    if os.path.isdir(MEMORY) and shutil.disk_usage(MEMORY).free > 1 << 30:
        environment.setdefault("TMPDIR", MEMORY)
    command = ["timeout", str(SECONDS), program, f"--gtest_filter={test_filter}", "--gtest_color=no"]
    process = subprocess.run(command, env=environment, stdout=subprocess.PIPE, stderr=subprocess.STDOUT, text=True, errors="replace")
    results, report, output, test, planned = {}, [], [], None, 0
    for line in process.stdout.splitlines():
        output.append(line)
        if match := PLANNED.match(line):
            planned = int(match[1])
        elif match := BEGIN.match(line):
            test, output = match[1], [line]
        elif test and (match := END.search(line)):
            results[test] = match[1]
            report += output if match[1] == "FAILED" else []
            test, output = None, []
    if process.returncode and (test or "FAILED" not in results.values()):  # It crashed, or found a fault at its end.
        report += output + [f"{program} ended with code {process.returncode}; {planned - len(results)} of its tests did not end."]
        results[test or f"{program}, part {shard}"] = "FAILED"
        results |= {f"{program}, part {shard}, {number}": "FAILED" for number in range(len(results), planned)}
    return results, report


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--filter", default="*", help="as of gtest: 'Card*:Hero*-*Slow'")
    parser.add_argument("--failures", type=int, default=0, help="how many other checks failed, to be counted in")
    parser.add_argument("programs", nargs="+")
    options = parser.parse_args()

    worst = {}
    for program in options.programs:
        with ThreadPoolExecutor(PROCESSES) as threads:
            for results, report in threads.map(lambda shard: run_shard(program, options.filter, shard), range(PROCESSES)):
                print(*report, sep="\n", end="\n" if report else "")
                for test, result in results.items():
                    worst[test] = "FAILED" if "FAILED" in (result, worst.get(test)) else result
    outcomes = list(worst.values())
    if not outcomes:
        print(f"There is no test {options.filter}.")
    if skipped := outcomes.count("SKIPPED"):
        print(f"{skipped} skipped")
    failed = outcomes.count("FAILED") + options.failures
    print(f"{outcomes.count('OK')} passed, {failed} failed")
    return failed > 0 or not outcomes


sys.exit(main())
