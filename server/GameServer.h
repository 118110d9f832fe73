// GameServer.h: which of the game's servers this run talks to.
#pragma once

#include <cstdint>
#include <string>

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

    /// For the next run. A negative index leaves things as they are.
    static void SetSvrUrlInd(std::int32_t index);

private:
    static inline Global<std::string> serverUrl;
};
