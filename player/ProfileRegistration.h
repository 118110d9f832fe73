// ProfileRegistration.h: by these, features keep what the server tells of the player without a place in ProfileManager. Both are static
// variables, in any module:
//
//     const ResponseRegistration found(MetaMessageResponseID::ResponseRBFound,
//                                      [](const JsonValue& line) { RaidBossManager::Instance()->Find(ReadRecord<MetaRBFound>(line)); });
//     const ProfileResetRegistration forget([] { offers = {}; });
#pragma once

#include "server/CardMessage.h"

/// Gets the lines of a kind that ProfileManager doesn't know. Whatever it throws makes the request fail, as damaged data do.
class ResponseRegistration
{
public:
    using Handler = void (*)(const JsonValue& line);

    ResponseRegistration(MetaMessageResponseID kind, Handler handler);
    static void Handle(MetaMessageResponseID kind, const JsonValue& line);
};

/// Called whenever the player is forgotten, which is when the game boots: the next may be another one.
class ProfileResetRegistration
{
public:
    using Reset = void (*)();

    explicit ProfileResetRegistration(Reset reset);
    static void ResetAll();
};
