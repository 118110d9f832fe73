// Commands.h: plays the game as lines of the standard input say, so that somebody without a screen can try it, or a whole way through it
// can be repeated:
//
//     printf 'await Start\ntouch Start\nwait 5\npicture /tmp/a.png\n' | ./play --headless --commands
//
//     await TEXT          until that text shows and can be touched; ends the game after three minutes without it
//     touch TEXT          the middle of the text, or of the object of that name. Capitals don't matter, parts of a text are enough.
//                         Buttons of questions that the system asks count, too. It waits up to a second until that stands still
//     touch X Y           in pixels from the lower left corner
//     drag X Y X Y        from one point to the other, in half a second
//     finger N X Y        finger N (0, 1 …) touches there, or slides there in a quarter of a second. The screen has felt fingers since
//     finger N TEXT       the same in the middle of what "touch" would find
//     finger N            lifts it
//     leave SECONDS       another window has the focus that long
//     call SECONDS        somebody rings up, and the program is paused that long
//     wait SECONDS        as the game counts them. These go by faster than files load and the server answers: await what comes
//     key NAME [SECONDS]  presses a key, such as Escape, Alpha3 or Mouse0 (the left button), and holds it that long
//     type TEXT
//     turn X Y            the mouse moves by so many pixels
//     wheel NOTCHES       turns the mouse's wheel away from the player
//     fight SECONDS [heads]  shoots whom he sees, with fingers or the mouse, until the mission is decided or the time is over
//     picture FILE        writes a PNG file
//     texts               tells which texts show, and where
//     place X Y           tells where in the level that pixel lies, for who writes a mission
//     faults              tells which of them can't be read, as they are cut off, lie on others, or are too small
//     listen FILE         from now on writes what is heard to a WAV file, and tells which sound begins and ends when, how loud and where.
//                         tools/show_sound.py draws such a file
//     record FOLDER       from now on writes a file there after each match in the arena, which tells how the score has grown
//     profiles FOLDER TO  makes TO/AllScoreProfiles.json of all such files in the folder. Opponents in the arena follow them
//
// After each line it tells "done" or what was wrong. The game stands still until the next line comes, and ends with the last.
#pragma once

#include <filesystem>

#include "engine/Task.h"

/// Files are named as seen from the folder.
Task<> PlayByCommands(std::filesystem::path folder);
