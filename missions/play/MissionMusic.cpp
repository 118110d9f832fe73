/*
 * Clears the presets left by a defeat or the kill camera, then starts the ambience and the last
 * music again; if the ambience still plays and no defeat preset is active, nothing is touched.
 */
#include "missions/play/MissionMusic.h"

#include "engine/sound/Sound.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionInstance.h"

void RestartMissionMusic(MissionInstance& mission)
{
    const std::string& ambience = mission.GetMissionData()->missionAmbience;
    if (Sound::IsActive(ambience) && !Sound::IsPresetActive("MissionFail"))
        return;
    for (const char* preset : {"MissionFail", "Mute_SfxWeaponsNME", "KillCam_End", "Mute_Music"})
        Sound::RemovePreset(preset);
    if (!Sound::IsActive(ambience))
        Sound::Play(ambience);
    // Played directly only if the mission's own PlayMissionMusic reports false.
    if (const std::string& music = mission.lastPlayedMissionMusic; !music.empty() && !mission.PlayMissionMusic(music))
        Sound::Play(music);
}
