// OptionsHelpers.h: short texts by which our support finds a player and knows what he has: in the options, below errors and in the log.
#pragma once

#include <string>

class OptionsHelpers
{
public:
    static std::string GetPlayerIDText();
    /// Such as "1.40.2-21815-P:34": the version, that of its sources, "P" for the players' server or else the server's name, and the
    /// device's levels of memory and speed.
    static std::string GetVersionText();
    /// "A:3" for a player who has bought something three times.
    static std::string GetExternalProviderText();
};
