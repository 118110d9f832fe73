// MissionMessages.h: how others hear of the missions that players have ended. A static variable, in any file of the stand-in:
//
//     const MissionEndRegistration stars([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) { ...
//     });
#pragma once

#include <string>

struct MetaEndMissionData;
struct MetaMissionData;
struct ServerMessage;
class CardRules;

/// The player has won or lost it in another way, as in a match that stands in for it. Only a victory brings something. Nothing happens if
/// he hasn't come so far, or has won it before.
void DecideMission(ServerMessage& message, CardRules& rules, const std::string& set, const std::string& mission, bool hasWon);

class MissionEndRegistration
{
public:
    /// Called before the reply. It may change the player, and throws a ServerRefusal if the whole end is to be declined.
    using Handler = void (*)(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end);

    explicit MissionEndRegistration(Handler handler);
    static void TellAll(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end);
};
