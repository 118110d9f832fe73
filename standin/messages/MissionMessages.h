// MissionMessages.h: how others hear of the missions that players have ended. A static variable, in any file of the stand-in:
//
//     const MissionEndRegistration stars([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) { ...
//     });
#pragma once

struct MetaEndMissionData;
struct MetaMissionData;
struct ServerMessage;

class MissionEndRegistration
{
public:
    /// Called before the reply. It may change the player, and throws a ServerRefusal if the whole end is to be declined.
    using Handler = void (*)(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end);

    explicit MissionEndRegistration(Handler handler);
    static void TellAll(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end);
};
