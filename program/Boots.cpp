/*
 * Drives the game from one boot to the next. RunBoots loads the server's settings once, then loops
 * without end: it resets the player, tells the listeners, updates the content packs, boots the
 * server and waits for a forced restart. LoadPackageFiles finalises the same groups without a
 * session. Both ways set areDataFilesLoaded, for which WaitForDataFiles polls once a frame.
 */
#include "program/Boots.h"

#include "core/IGameFlow.h"
#include "core/Restart.h"
#include "core/Singletons.h"
#include "data/DataFileManager.h"
#include "program/ContentPacks.h"
#include "server/ErrorManager.h"
#include "server/GlobalVersion.h"
#include "server/MetaConsts.h"
#include "server/ProfileManager.h"
#include "server/ServerBoot.h"
#include "server/ServerDataManager.h"
#include "server/TweakLoader.h"

namespace
{

// The order counts: groups load from first to last, and the last one's name marks the data files
// as loaded.
constexpr std::array groups{ProfileManager::idBoot1, ProfileManager::idBoot2, ProfileManager::idBoot3, ProfileManager::idBoot4};

Global<bool> areDataFilesLoaded = false;

/// The server's settings, perhaps those from an earlier run. Only the first run needs the server for them.
Task<> LoadTweak()
{
    for (;;) {
        try {
            co_await TweakLoader::CacheTweakAsync(GlobalVersion::TweakFileName());
        } catch (const std::exception&) {
            Log::Exception("The server's settings"); // Such as a sign-in page. Those of an earlier run will do.
        }
        // A failed download above doesn't end the round, as settings may still load from an
        // earlier run. Only if loading fails too does the loop wait five seconds and download
        // again.
        try {
            MetaConstsManager::LoadData(*DataFileManager::Instance()->CreateDataFileProvider("Tweak"), true);
            co_return;
        } catch (const std::exception&) {
            Log::Exception("The server's settings");
        }
        co_await RealSeconds{5};
    }
}

/// Waits for each listener before it tells the next.
template<class Step>
Task<> Tell(Step step)
{
    for (IGameFlow* listener : SingletonGlobals::FilterSingletons<IGameFlow>())
        co_await step(*listener);
}

} // namespace

Task<> RunBoots()
{
    co_await LoadTweak();
    for (int bootCount = 0;; ++bootCount) {
        Restart::pending = false;
        Restart::forced = false;
        auto* player = ProfileManager::Instance();
        // Has to come before BootServer, and the groups are assigned after it, since LoadGroups
        // reads bootFileGroups.
        player->BootReset();
        player->bootFileGroups.assign(groups.begin(), groups.end());
        ErrorManager::Instance()->RegisterServerRetryHandler();
        co_await Tell([bootCount](IGameFlow& listener) { return listener.OnBootStart(bootCount); });
        co_await UpdateContentPacks();
        // Once true it stays true: at a restart the first group's name doesn't match the last, but
        // the old value is kept.
        const auto noteGroup = Bind([](const std::string& group) { areDataFilesLoaded = *areDataFilesLoaded || group == groups.back(); });
        if (!co_await ServerBoot::BootServer({.groupLoaded = noteGroup})) {
            // Each listener finishes its OnProfileReady before the next begins, and OnBootComplete
            // goes out after all of them. A failed boot brings neither.
            co_await Tell([bootCount](IGameFlow& listener) { return listener.OnProfileReady(bootCount); });
            SingletonGlobals::Broadcast<IGameFlow>([&](IGameFlow& listener) { listener.OnBootComplete(bootCount); });
        }
        // A failed boot waits here as well. Restart::pending alone doesn't end the wait; only
        // forced starts the next round, with bootCount one higher.
        while (!*Restart::forced)
            co_await NextFrame{};
    }
}

Task<> LoadPackageFiles()
{
    for (const std::string_view group : groups)
        co_await ServerBoot::ResolveDataFileProvider(group)->FinalizeAsync();
    areDataFilesLoaded = true;
}

// Returns also when the files can't come, after a failed login or with the server unreachable, so
// its end is no proof that they are loaded.
Task<> WaitForDataFiles()
{
    const auto canCome = [] {
        return ProfileManager::Instance()->logInStatus != ProfileManager::LogInStatus::Failed &&
               ServerDataManager::Instance()->GetConnectivity() != MetaConnectivity::Unreachable;
    };
    while (!*areDataFilesLoaded && canCome())
        co_await NextFrame{};
}
