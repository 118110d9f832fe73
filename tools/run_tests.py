#!/usr/bin/python3
"""Runs test programs in several processes side by side, the longest tests first, and shows all that the failing ones print.

Several programs are builds of the same tests: a test passes if it does so in all. The last line counts them. How long each took the last
time is kept beside the compile cache.
"""
import argparse
import json
import os
import re
import shutil
import signal
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from threading import Lock, Timer

PROCESSES = min(int(os.environ.get("JOBS", os.cpu_count())), 8)
SECONDS = 1800  # A test that takes longer hangs. On a busy machine with sanitizers some take minutes.
MOST = 15  # tests in a process: those that have never run may all be long
MEMORY = "/dev/shm"  # Most of the time tests would wait for the disk.
TIMES = Path(subprocess.check_output(["ccache", "-k", "cache_dir"], text=True).strip(), "test_times.json")
UNKNOWN = 100  # milliseconds for a test that has never run
LEAST = 4000  # milliseconds that are worth a process of their own
LONG = 2000  # milliseconds after which a test may be the one that all wait for

BEGIN = re.compile(r"^\[ RUN      \] (\S+)$")
END = re.compile(r"\[ *(OK|FAILED|SKIPPED) *\] \S+.* \((\d+) ms\)$")  # The test's own output may stand before it.


def read_times():
    return json.loads(TIMES.read_text()) if TIMES.exists() else {}


def list_tests(program, test_filter):
    output = subprocess.check_output([program, f"--gtest_filter={test_filter}", "--gtest_list_tests"], text=True)
    suite = ""
    for line in output.splitlines():
        name = line.split("#")[0].rstrip()
        if not name.startswith(" "):
            suite = name
        elif "DISABLED_" not in suite + name:
            yield suite + name.strip()


def find_whole_games():
    """The test classes that start the whole program, which takes seconds: ProgramTest, and all that derive from it."""
    files = [path.read_text() for path in Path("tests").rglob("*") if path.suffix in (".h", ".cpp")]
    bases = re.findall(r"^(?:class|struct|using) (\w+)(?: final)?(?: : public| =) (\w+)", "\n".join(files), re.MULTILINE)
    found = {"ProgramTest"}
    while more := {name for name, base in bases if base in found} - found:
        found |= more
    return found


class Queue:
    """The tests of all programs that are still to run: long ones first, then the others in their programs' order, as neighbours need the
    same things, such as a window."""

    def __init__(self, tests, times):
        self.tests = [(times.get(f"{program} {test}", UNKNOWN), program, test) for program, test in tests]
        self.tests.sort(key=lambda test: -test[0] if test[0] > LONG else 0)
        self.left = sum(test[0] for test in self.tests)
        self.count = 0
        self.lock = Lock()

    def take(self):
        """Tests for one process: at first many, as each process takes a moment to start, and in the end few, so that all end together."""
        with self.lock:
            share = max(self.left / PROCESSES / 2, LEAST)
            program = self.tests[0][1] if self.tests else None
            taken, others, time = [], [], 0
            for test in self.tests:
                if test[1] == program and (not taken or (len(taken) < MOST and time + test[0] <= share)):
                    taken.append(test[2])
                    time += test[0]
                else:
                    others.append(test)
            self.tests = others
            self.left -= time
            self.count += 1
            return program, taken, self.count

    def give_back(self, program, tests):
        with self.lock:
            self.tests += [(UNKNOWN, program, test) for test in tests]


class Watch:
    """Ends a process, and all that it has started, if a test hangs."""

    def __init__(self, process):
        self.process = process
        self.timer = Timer(0, None)

    def restart(self):
        self.timer.cancel()
        self.timer = Timer(SECONDS, os.killpg, (self.process.pid, signal.SIGTERM))
        self.timer.daemon = True
        self.timer.start()


def run(program, tests, number):
    """The result and the milliseconds of each test that has ended, and the output of those that failed."""
    environment = dict(os.environ)
    if os.path.isdir(MEMORY) and shutil.disk_usage(MEMORY).free > 1 << 30:
        environment.setdefault("TMPDIR", MEMORY)
    flags = Path("build/testing", f"{number}.flags")
    flags.write_text(f"--gtest_filter={':'.join(tests)}\n")
    results, report, output, test = {}, [], [], None
    with subprocess.Popen([program, f"--gtest_flagfile={flags}", "--gtest_color=no"], env=environment, stdout=subprocess.PIPE,
                          stderr=subprocess.STDOUT, text=True, errors="replace", start_new_session=True) as process:
        watch = Watch(process)
        watch.restart()
        for line in process.stdout:
            output.append(line.rstrip("\n"))
            if match := BEGIN.match(line):
                test, output = match[1], output[-1:]
                watch.restart()
            elif test and (match := END.search(line)):
                results[test] = match[1], int(match[2])
                report += output if match[1] == "FAILED" else []
                test, output = None, []
        watch.timer.cancel()
    if process.returncode and (test or not report):  # It crashed, or found a fault at its end.
        report += [*output, f"{program} ended with code {process.returncode}."]
        results[test or f"the end of process {number}"] = "FAILED", 0
    if report:
        report.append(f"Together with the same others: {program} --gtest_flagfile={flags}")
    return results, report


def work(queue, worst, times):
    while (taken := queue.take())[1]:
        program, tests, _ = taken
        results, report = run(*taken)
        if set(results) & set(tests):
            queue.give_back(program, [test for test in tests if test not in results])  # Those after a crash.
        else:
            results |= {test: ("FAILED", 0) for test in tests}
        print(*report, sep="\n", end="\n" if report else "")
        for test, (result, milliseconds) in results.items():
            if result == "OK":
                times[f"{program} {test}"] = milliseconds
            worst[test] = "FAILED" if "FAILED" in (result, worst.get(test)) else result
        if sys.stdout.isatty():
            print(f"\r{len(queue.tests)} left ", end="", flush=True)


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("--filter", default="*", help="as of gtest: 'Card*:Hero*-*Slow'")
    parser.add_argument("--quick", action="store_true", help="leaves out those that start the whole program")
    parser.add_argument("--failures", type=int, default=0, help="how many other checks failed, to be counted in")
    parser.add_argument("programs", nargs="+")
    options = parser.parse_args()

    Path("build/testing").mkdir(parents=True, exist_ok=True)
    slow = find_whole_games() if options.quick else set()
    queue = Queue([(program, test) for program in options.programs for test in list_tests(program, options.filter)
                   if slow.isdisjoint(re.split("[./]", test))], read_times())
    worst, times = {}, {}
    with ThreadPoolExecutor(PROCESSES) as threads:
        list(threads.map(lambda _: work(queue, worst, times), range(PROCESSES)))
    TIMES.with_suffix(f".{os.getpid()}").write_text(json.dumps(read_times() | times))
    TIMES.with_suffix(f".{os.getpid()}").replace(TIMES)

    outcomes = list(worst.values())
    if not outcomes:
        print(f"There is no test {options.filter}.")
    if skipped := outcomes.count("SKIPPED"):
        print(f"{skipped} skipped")
    failed = outcomes.count("FAILED") + options.failures
    print(f"{outcomes.count('OK')} passed, {failed} failed")
    return failed > 0 or not outcomes


sys.exit(main())
