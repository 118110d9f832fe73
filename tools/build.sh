#!/bin/bash
# Builds targets in a preset: build.sh dev tests tolvo. JOBS limits how many compilers run at once.
set -euo pipefail
cd "$(dirname "$0")/.."

preset=$1
shift
echo "Building $* ($preset)"
tools/check_layers.py
tools/check_names.py
[[ -f build/$preset/build.ninja ]] || cmake --preset "$preset" -Wno-dev > /dev/null

# As many compilers as there are processors, if the free memory suffices for half a GiB each.
free=$(awk '/MemAvailable/ { print int($2 / 524288) + 1 }' /proc/meminfo)
processors=$(nproc)
jobs=${JOBS:-$((free < processors ? free : processors))}

cmake --build --preset "$preset" --target "$@" -j "$jobs" -- --quiet 2>&1 | { grep -vE '^(-- |ninja: no work to do)' || true; }
