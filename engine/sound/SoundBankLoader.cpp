/*
 * Replaces the game's sounds with its bank's when it is created.
 */
#include "engine/sound/SoundBankLoader.h"

#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"

void SoundBankLoader::WhenCreated()
{
    Sound::Load(*bank);
}

#include "engine/sound/SoundBankLoader.described.h"
