// MessageActions.h: what the player answers to a message in his post box. It goes on when the box has closed.
#pragma once

#include "player/PostRequests.h"

struct MessageLook;

/// Nothing happens while an earlier answer to the same message is on its way. Analytics hear of a reward with what the player has touched
/// for it, as DescribeTouch tells it, or else with his screen only.
void AcceptMessage(const MetaMessage& message, const MessageLook& look, std::string touched = {});
void RejectMessage(const MetaMessage& message);
