// GameServer.h: which of the game's servers this run talks to.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/GlobalState.h"

/// The setting "serverAddresses" lists the addresses, each with a slash at its end: https, but on this machine http will do. Runs take them
/// in turn, unless the server says which is next.
class GameServer
{
public:
    /// To be called before anything is sent. The choice then stands until the program ends. Throws std::runtime_error if the settings
    /// name no server.
    static void SelectServer();
    static const std::string& ServerUrl() { return *serverUrl; }
    /// Which of the addresses it is.
    static std::int32_t ServerUrlInd() { return serverUrlInd; }

    /// Which of our installations the servers belong to, from the setting "serverShortName": "prd", which is also that of a game without
    /// the setting, is the one for players.
    static std::string ServerShortName();
    static bool IsProduction() { return ServerShortName() == "prd"; }

    /// Whether nobody on the way can read or change what is sent: https, or this machine. Every client has the keys by which messages are
    /// sealed, and content has no seal at all.
    static bool IsPrivate(std::string_view address);

    /// For the next run. A negative index leaves things as they are.
    static void SetSvrUrlInd(std::int32_t index);

private:
    static inline Global<std::string> serverUrl;
    static inline Global<std::int32_t> serverUrlInd = 0;
};
