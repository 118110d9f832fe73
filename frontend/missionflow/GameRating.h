// GameRating.h: the player is asked whether he likes the game. The story board shows the question.
#pragma once

#include <optional>
#include <string>

#include "frontend/missionflow/StoryRequest.h"

namespace GameRating
{

/// The question, if a lesson wants it now.
std::optional<StoryRequest> Prepare();

/// What he has answered.
struct Answer {
    std::string question;     ///< for analytics, such as "RateGame"
    bool isYes = false;       ///< he wants to tell more
    bool isComplaint = false; ///< he tells it us, and not everybody
};
void Take(const Answer& answer);

/// A text with at most so many UTF-16 units; 0 for any number. No character is cut in two.
std::string LimitFeedback(const std::string& text, int limit);

} // namespace GameRating
