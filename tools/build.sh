#!/bin/bash
# Builds targets in a preset: build.sh dev tests tolvo. JOBS limits how many compilers run at once.
set -euo pipefail
cd "$(dirname "$0")/.."

preset=$1
shift
[[ -f build/$preset/build.ninja ]] || cmake --preset "$preset" -Wno-dev > /dev/null
cmake --build --preset "$preset" --target "$@" ${JOBS:+-j "$JOBS"} -- --quiet
