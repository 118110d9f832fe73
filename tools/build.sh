#!/bin/bash
# Builds targets in a preset, and the sample content: build.sh dev tests tolvo. JOBS limits how many compilers run at once.
set -euo pipefail
cd "$(dirname "$0")/.."

# Counts the steps in one line, if somebody is looking, and shows what else there is to read. What has failed says itself what was wrong:
# its command may name thousands of files.
show() {
    local line end='' isCommand=''
    [[ ! -t 1 ]] || end=$'\r\e[K'
    while IFS= read -r line; do
        if [[ -n $isCommand ]]; then
            isCommand=''
            continue
        fi
        case $line in
        FAILED:*) isCommand=yes ;;
        @*) [[ -z $end ]] || printf '%s%s' "$end" "${line:1:24}" ;;
        '-- '* | 'ninja: no work to do.') ;;
        *) printf '%s%s\n' "$end" "$line" ;;
        esac
    done
    printf '%s' "$end"
}

preset=$1
shift
echo "Building $* ($preset)"
tools/check_layers.py
tools/check_names.py
if [[ ! -f build/$preset/build.ninja ]]; then
    echo "The first time this takes 5 to 15 minutes"
    cmake --preset "$preset" -Wno-dev > /dev/null
fi

# As many compilers as there are processors, if the free memory suffices for half a GiB each.
free=$(awk '/MemAvailable/ { print int($2 / 524288) + 1 }' /proc/meminfo)
processors=$(nproc)
jobs=${JOBS:-$((free < processors ? free : processors))}

export NINJA_STATUS='@%f of %t steps                '
cmake --build --preset "$preset" --target "$@" sample -j "$jobs" 2>&1 | show
