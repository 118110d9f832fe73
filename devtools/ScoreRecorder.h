// ScoreRecorder.h: records how scores grow in the arena, for the opponents of later players: see MissionScoringProfile.
#pragma once

#include <filesystem>

#include "engine/Task.h"

/// Writes a file to the folder after each match, until the world ends.
Task<> RecordArenaScores(std::filesystem::path folder);
