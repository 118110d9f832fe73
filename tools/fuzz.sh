#!/bin/bash
# Runs the readers of outside bytes on changed copies of their seeds (see tests/fuzz/Fuzz.h), for that many seconds each:
# fuzz.sh sanitize 600 Base85. Without names it runs them all. What it finds is kept under build/ and tried first the next time.
# An input may take a minute: the first one also starts the engine, on all processors at once.
set -euo pipefail
cd "$(dirname "$0")/.."

preset=$1 seconds=$2
shift 2
tools/build.sh "$preset" fuzz
(($#)) || mapfile -t targets < <(build/"$preset"/fuzz)

run() {
    local found=build/$1/fuzzing/$3
    mkdir -p "$found"
    build/"$1"/fuzz "$3" -max_total_time="$2" -seed=1 -keep_seed=1 -reduce_inputs=0 -timeout=60 -malloc_limit_mb=300 \
        -artifact_prefix="$found/" "$found" "tests/fuzz/seeds/$3" > "$found.log" 2>&1 && return
    tail -n 40 "$found.log"
    echo "The reader $3 fails: build/$1/fuzz $3 FILE repeats it."
    return 1
}
export -f run
[[ -w /dev/shm ]] && export TMPDIR=${TMPDIR:-/dev/shm} # Else those that write files would wait for the disk.
printf '%s\n' "${targets[@]:-$@}" | xargs -P "$(nproc)" -I{} bash -c 'run "$@"' run "$preset" "$seconds" {}
