// ChatRules.h: what players may write to each other.
#pragma once

#include <string>

#include "engine/Task.h"
#include "server/CardMessage.h"
#include "server/ServerTime.h"

// In code points. Those who look after the others may write more.
int GetMaxMessageLength();
int GetMaxPrivateMessageLength();

/// What is sent of what the player has typed: without bad words, white space around it and signs that the chat uses itself. It may be
/// empty.
std::string GetWrittenMessage(std::string_view typed);
/// The beginning of what somebody else has sent, which is all of it if a player has typed it. Long texts take long to lay out.
std::string CutForeignText(std::string_view text);
/// As the server wants a line that a player has written.
CardMessage::Texts WriteChatLine(std::string_view text);
/// Tells the player that the server hasn't taken his message. Of errors he hears anyway.
void TellIfDeclined(Outcome sending);
/// "now", "3 minutes ago": changes once a minute.
std::string FormatMessageAge(ServerTime time);
