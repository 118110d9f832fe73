/*
 * Reads a sound clip, whose length must be neither negative nor NaN.
 */
#include "engine/World.h"
#include "engine/sound/AudioClip.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(Wav)
{
    try {
        if (!(AudioClip::Read("clip", input).GetLength() >= 0))
            std::abort();
    } catch (const std::runtime_error&) {
    }
    World::Reset();
}
