// ServerBoot.h: opens a session with the game server: the data files come first, then the login, then the player.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "engine/Hook.h"
#include "engine/Task.h"

class IDataFileProvider;

class ServerBoot
{
public:
    struct Options {
        Callback<void(const std::string& group)> groupLoaded = {}; ///< of ProfileManager::bootFileGroups, for the progress bar
        /// Data files of no group that the boot needs after the login. Asked when the first group is there.
        Callback<std::vector<std::string>()> laterFiles = {};
        Callback<bool()> canRejoinPvP = {}; ///< asked when the player is logged in
    };
    /// True if it failed, which the player has been told then. ProfileManager::BootReset comes before it.
    static Task<bool> BootServer(Options options);

    /// A provider whose group has all that `requestFiles` wants of it, to be finalised.
    static std::unique_ptr<IDataFileProvider> ResolveDataFileProvider(std::string_view group);
    /// Who loads what in which group: program/ has the list.
    static inline Hook<void(std::string_view group, IDataFileProvider& provider)> requestFiles{[](std::string_view, IDataFileProvider&) {}};

private:
    static Task<bool> OpenSession(Options options);
    static Task<bool> LoadGroups(Options options);
};
