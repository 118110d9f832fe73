// MessageActions.h: what the player answers to a message in his post box. It goes on when the box has closed.
#pragma once

#include "player/PostRequests.h"

struct MessageLook;

/// Nothing happens while an earlier answer to the same message is on its way.
void AcceptMessage(const MetaMessage& message, const MessageLook& look);
void RejectMessage(const MetaMessage& message);
