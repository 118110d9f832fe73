#include "engine/sound/SoundBank.h"

#include "engine/sound/AudioClip.h"

#include "engine/sound/SoundBank.described.h"
