// MissionSounds.h: the sounds of missions, where menus and missions take turns.
#pragma once

/// Takes back whatever the last mission has muted, slowed or left playing.
void ResetMissionSounds();
