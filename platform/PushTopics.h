// PushTopics.h: which of the messages for many players this one gets.
#pragma once

#include "engine/Hook.h"

class PushTopics
{
public:
    /// To be called when something has changed that they go by: what the player wants, his cartel, or whether he is a VIP.
    static void Sync();
    /// The cards know.
    static inline Hook<bool()> isVIP{[] { return false; }};
};
