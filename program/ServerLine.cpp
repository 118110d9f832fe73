/*
 * Loads the server's settings, then creates the manager that talks to it and draws a status line
 * in every overlay pass. OpenServerLine repeats until it has settings that unpack, and only then
 * lets the manager exist. DrawStatus reads the manager's state afresh each time.
 */
#include "program/ServerLine.h"

#include <fmt/chrono.h>

#include "data/LZ4Ash.h"
#include "engine/Log.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Screen.h"
#include "server/BootTweaks.h"
#include "server/DataFileCache.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "server/TweakLoader.h"

namespace
{

constexpr const char* tweakFile = "TweakG_WW500061.JSON";

std::string DescribeLine(const ServerDataManager& server)
{
    switch (server.GetConnectivity()) {
    case MetaConnectivity::Undefined:
        return "Looking for the server";
    case MetaConnectivity::Unreachable:
        return "The server can't be reached";
    case MetaConnectivity::Wrong:
        return "Something else answers in the server's place";
    case MetaConnectivity::OK:
        break;
    }
    // Without rounding down to seconds, %T would also print fractions.
    return fmt::format("Server time {:%F %T}", std::chrono::floor<std::chrono::seconds>(ServerClock::GetServerTime()));
}

void DrawStatus()
{
    const auto* server = ServerDataManager::NullableInstance();
    if (!server)
        return;
    // The text scales with the screen: at a height of 1080 it is 27 high and starts at 1026.
    const int size = Screen::height / 40;
    const std::string text = fmt::format("{}, {} requests waiting", DescribeLine(*server), server->RequestsInQueue());
    Overlay::Text(text, {float(size), float(Screen::height - 2 * size)}, {.size = size});
}

} // namespace

Task<> OpenServerLine()
{
    for (;;) {
        try {
            co_await TweakLoader::CacheTweakAsync(tweakFile);
        } catch (const std::exception&) {
            Log::Exception("The server's settings"); // Such as a sign-in page. Those of an earlier run will do.
        }
        // Reads the cache whether or not the download worked. A missing or damaged copy leads to
        // another round after the pause.
        const std::optional<std::string> copy = DataFileCache().LoadDataFile(tweakFile);
        if (std::string tweak; copy && LZ4Ash::Unpack(*copy, tweak)) {
            BootTweaks::Deserialize(tweak);
            break;
        }
        co_await RealSeconds{5}; // The first run needs the server.
    }
    ServerDataManager::Create();
    Overlay::drawing->Add(Bind(&DrawStatus));
}
