// MissionMusic.h: what one hears of a mission while it's played.
#pragma once

class MissionInstance;

/// Its ambience and music go on, if a defeat or the kill camera has ended them.
void RestartMissionMusic(MissionInstance& mission);
