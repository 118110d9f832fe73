#include "engine/sound/SoundBank.h"

#include "SoundBank.described.h"
