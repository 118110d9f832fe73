#!/bin/bash
# Makes the pictures of README.md anew: new players go to four places by the game's commands. It takes about a minute after the build.
# PORT=8139 chooses another port for their server.
set -euo pipefail
cd "$(dirname "$0")/.."

port=${PORT:-8137}
tools/setup.sh
tools/build.sh dev tolvo serve_games

# The server and the players keep all in a folder that goes at the end, and nothing in the desktop's key chain.
folder=$(mktemp -d)
export XDG_DATA_HOME=$folder DBUS_SESSION_BUS_ADDRESS=disabled:
exec {greeting}< <(exec build/dev/serve_games "$port" 2> "$folder/server.log")
server=$!
trap 'kill $server 2> /dev/null || true; wait; rm -rf "$folder"' EXIT
if ! read -r -u "$greeting"; then
    tail -n 1 "$folder/server.log" >&2
    exit 1
fi

# take NAME [OPTION]... plays the commands of the standard input, and keeps what shows after them.
take() {
    local name=$1 log=$folder/$1.log
    shift
    if ! { cat; echo "picture $name.png"; } |
        build/dev/tolvo --server "http://127.0.0.1:$port/" --player "$name" --folder "$folder" --headless --commands --hd "$@" \
            2> "$log" | { ! grep -v ': done$'; }; then
        tail "$log" >&2
        echo "There is no picture of the $name." >&2
        exit 1
    fi
    # Half as large, which smooths the edges.
    /usr/bin/python3 -c 'import sys, PIL.Image
PIL.Image.open(sys.argv[1]).convert("RGB").reduce(2).save(sys.argv[2], quality=90, subsampling=0, optimize=True)' \
        "$folder/$name.png" "docs/$name.jpg"
}

take mission --mission mdeRifle/1 << END
await Surprise attack
wait 4
turn 600 0
wait 9.2
END

take map << END
await Prepare
touch 500 225
await Loadout
wait 4
END

take match --real-time << END
await Prepare
touch Duel
await Wins earn you chests
touch Start
await Find an opponent
touch Find an opponent
await Revealed in
wait 5
turn -62 178
wait 1
key Mouse1
wheel 12
wait 1
END

take cartel --real-time << END
await Prepare
touch Button: Chat
await Daily rewards
touch Cartel
await Join
wait 1
touch Summit Club
await Other cartels
wait 3
END
