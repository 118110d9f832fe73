// SeekerInvites.h: players who look for a cartel say so in the chat, and others invite them: only so many in a while, and each only once.
#pragma once

#include "frontend/chat/MetaChatMessage.h"

/// Whether the player may invite who has written that.
bool CanInviteSeeker(const MetaChatMessage& message);
/// He waits for it.
Task<Outcome> InviteSeeker(MetaChatMessage message);
