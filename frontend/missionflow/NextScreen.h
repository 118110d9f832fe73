// NextScreen.h: where the player goes once he has seen how his mission ended.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "frontend/missionflow/StoryRequest.h"

class MissionInstance;
struct MenuModeData;

/// What it depends on. By default, a mission of the campaign was won again.
struct MissionReview {
    std::string missionType; ///< see MissionWords
    bool isPVP = false;
    bool isNewBoss = false;       ///< the player has beaten for the first time a boss who was presented to him
    bool hasOpenedRegion = false; ///< which the map, or a film before it, shows him
    bool isNamingDue = false;     ///< he gives himself a name now
    /// Whether a lesson has set something under that key.
    Callback<bool(std::string_view key)> hasLessonValue = Bind(+[](std::string_view) { return false; });
    /// What he is told of the next boss, if that is due. Only asked if nothing else comes before it.
    Callback<std::optional<StoryRequest>()> tellOfNextBoss = Bind(+[] { return std::optional<StoryRequest>(); });
    /// The same for the question whether he likes the game.
    Callback<std::optional<StoryRequest>()> askForRating = Bind(+[] { return std::optional<StoryRequest>(); });
};
MissionReview ReviewMission(const MissionInstance& mission);

/// With a story if one of these two is told.
MenuModeData ChooseNextScreen(const MissionReview& review);

/// Chooses the next mission of the same strand, for the map and the armoury. False if he has won all of them.
bool AdvanceNextMissionSelection(const MissionInstance& mission);
