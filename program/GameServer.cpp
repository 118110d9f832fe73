// The game server that ./play starts: see standin/StandIn.h.
#include <cstdio>
#include <system_error>

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>

#include "data/Settings.h"
#include "engine/NumberText.h"
#include "standin/StandIn.h"

using namespace std::chrono_literals;

namespace
{

/// Nothing if one runs already. A moment passes before that is certain: one whose program was built anew is about to end.
std::unique_ptr<StandIn> Start(const std::filesystem::path& folder, std::uint16_t port)
{
    for (int i = 0; i < 10; ++i) {
        try {
            return std::make_unique<StandIn>("sample", folder, port);
        } catch (const std::system_error& error) {
            if (error.code() != std::errc::address_in_use)
                throw;
        }
        std::this_thread::sleep_for(100ms);
    }
    return nullptr;
}

bool IsOutdated()
{
    return std::filesystem::read_symlink("/proc/self/exe").native().ends_with(" (deleted)");
}

void Run(std::uint16_t port)
{
    const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath(nullptr, "tolvo-server"), SDL_free);
    if (!folder)
        throw std::runtime_error("There is no folder for the players.");
    Settings::Load("sample/settings.json");
    const std::unique_ptr<StandIn> server = Start(folder.get(), port);
    if (!server)
        return;
    std::fprintf(stderr, "Serving at %s, with players and Faults.json in %s\n", server->GetAddress().c_str(), folder.get());
    // Games ask every half minute, unless somebody is looking at them in a debugger.
    while (std::chrono::steady_clock::now() - server->GetLastRequestTime() < 10min && !IsOutdated())
        std::this_thread::sleep_for(100ms);
}

} // namespace

int main(int argumentCount, char** arguments)
{
    try {
        const std::uint32_t port = argumentCount == 2 ? FromText<std::uint32_t>(arguments[1]).value_or(0) : 0;
        if (port == 0 || port > 65535)
            throw std::invalid_argument("Usage: gameserver PORT");
        Run(static_cast<std::uint16_t>(port));
        return 0;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
}
