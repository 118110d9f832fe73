// SupplyDropQuestions.h: what the player may be asked when he has opened a supply drop.
#pragma once

#include <cstdint>

#include "engine/Task.h"

enum class SupplyDropQuestion { None, Notifications, ProfileNotLinked };

struct SupplyDropState {
    std::int64_t opened = 0; ///< how many he has opened so far
    bool hasPermission = false;
    bool canRemindOfLink = false;
};
/// By the server's numbers.
SupplyDropQuestion ChooseQuestion(const SupplyDropState& state);

/// Ends when the player has answered, if he is asked.
Task<> AskAfterSupplyDrop();
