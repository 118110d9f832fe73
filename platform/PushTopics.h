// PushTopics.h: which of the messages for many players this one gets.
#pragma once

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class PushTopics
{
public:
    /// To be called when something has changed that they go by: what the player wants, his cartel, or whether he is a VIP.
    static void Sync();
    /// The cards know.
    static inline Global<Callback<bool()>> isVIP;
};
