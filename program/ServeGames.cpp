// The game server that ./play starts: see standin/StandIn.h. It prints a line as soon as games can talk to it.
#include <csignal>
#include <cstdio>
#include <fstream>
#include <system_error>

#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <unistd.h>

#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "standin/FolderLock.h"
#include "standin/StandIn.h"

using namespace std::chrono_literals;

namespace
{

std::string GetProgram(std::string_view process)
{
    std::error_code ended;
    return std::filesystem::read_symlink(fmt::format("/proc/{}/exe", process), ended);
}

/// By its name, since the file may be another one by now: linkers rename them.
bool IsServer(const std::string& process)
{
    std::string name;
    return !process.empty() && std::getline(std::ifstream(fmt::format("/proc/{}/comm", process)), name) && name == "serve_games";
}

/// Games ask every half minute, unless somebody is looking at them in a debugger. Who has found this server in place of a new one has
/// touched its file: his game still has to begin.
bool IsWanted(const StandIn& server, const std::filesystem::path& processFile)
{
    constexpr auto patience = 10min;
    std::error_code missing;
    const auto found = std::filesystem::last_write_time(processFile, missing);
    return std::chrono::steady_clock::now() - server.GetLastRequestTime() < patience ||
           (!missing && std::filesystem::file_time_type::clock::now() - found < patience);
}

/// Nothing if the same server runs already. A server of this player's with other data files, or of an older program, ends for it.
std::unique_ptr<StandIn> Start(const std::filesystem::path& folder, std::uint16_t port)
{
    const std::filesystem::path processFile = folder / "process", starts = folder / "starts";
    std::filesystem::create_directories(starts);
    const FolderLock lock(starts); // Of two that begin at once, the second one finds the first with its process file.
    std::string ended;
    for (int attempt = 0;; ++attempt) {
        try {
            auto server = std::make_unique<StandIn>("sample", folder, port);
            Files::Replace(processFile, std::to_string(getpid()));
            return server;
        } catch (const std::system_error& error) {
            if (error.code() != std::errc::address_in_use)
                throw;
        }
        const std::string process = Files::Read(processFile).value_or("");
        const std::string program = GetProgram(process);
        if (!program.empty() && program == GetProgram("self")) {
            std::filesystem::last_write_time(processFile, std::filesystem::file_time_type::clock::now());
            return nullptr;
        }
        if (IsServer(process))
            kill(FromText<std::int32_t>(ended = process).value(), SIGTERM);
        if (attempt == (ended.empty() ? 5 : 20))
            throw std::runtime_error(fmt::format("Another program uses port {}. Choose another one: PORT={} ./play", port, port ^ 1));
        std::this_thread::sleep_for(100ms);
    }
}

void Run(std::uint16_t port)
{
    const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath(nullptr, "tolvo-server"), SDL_free);
    if (!folder)
        throw std::runtime_error("There is no folder for the players.");
    Settings::Load("sample/settings.json");
    if (const auto testers = std::filesystem::path(folder.get()) / "Testers.txt"; !std::filesystem::exists(testers))
        Files::Replace(testers, "all\n"); // Who plays here develops the game.
    std::unique_ptr<StandIn> server = Start(folder.get(), port);
    std::printf("Players and Faults.json are in %s\n", folder.get());
    std::fflush(stdout);
    while (server) {
        std::this_thread::sleep_for(1s);
        const FolderLock lock(std::filesystem::path(folder.get()) / "starts"); // Nobody can find it while it ends.
        if (!IsWanted(*server, std::filesystem::path(folder.get()) / "process"))
            server.reset();
    }
}

} // namespace

int main(int argumentCount, char** arguments)
{
    try {
        const std::uint32_t port = argumentCount == 2 ? FromText<std::uint32_t>(arguments[1]).value_or(0) : 0;
        if (port == 0 || port > 65535)
            throw std::invalid_argument("Usage: serve_games PORT");
        Run(static_cast<std::uint16_t>(port));
        return 0;
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
}
