/*
 * Brings the sound groups back to a neutral state, so that nothing a mission did to them is heard
 * in what follows.
 */
#include "flow/sessions/MissionSounds.h"

#include "engine/sound/Sound.h"

void ResetMissionSounds()
{
    for (const char* preset :
         {"ArenaComplete", "Duck_Music", "Duck_Sfx", "KillCam_End", "MissionFail", "Mute_Music", "Mute_Sfx", "Mute_SfxWeaponsNME"})
        Sound::RemovePreset(preset);
    for (const char* group : {"Group/Sfx_Amb", "Group/Sfx_Ingame", "Group/Sfx_Ingame_Hud", "Group/Music", "Group/MusicStings"})
        Sound::Stop(group);
    for (const char* group : {"Group/Music", "Group/Sfx_Ingame"}) {
        Sound::SetPitch(group, 1);
        Sound::SetVolume(group, 1);
    }
    constexpr float fadeTime = 0.1f;
    // A low-pass at 22 kHz and a high-pass at 0 let through all that can be heard, so the music is
    // unfiltered again.
    Sound::SetLowPass("Group/Music", 22'000, fadeTime);
    Sound::SetHighPass("Group/Music", 0, fadeTime);
    Sound::SetVolume("Explosion/Barrel_KILLCAM", 0);
    Sound::SetVolume("Explosion/Suicide_KILLCAM", 0);
}
