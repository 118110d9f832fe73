#include "tests/support/StandInTest.h"

#include <atomic>
#include <thread>

#include "data/Settings.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"
#include "engine/web/WebRequest.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "standin/packs/PublishedPacks.h"

namespace
{

/// Makes the same folders, with links to the files.
void LinkFolder(const std::filesystem::path& from, const std::filesystem::path& to)
{
    std::filesystem::create_directories(to);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(std::filesystem::absolute(from))) {
        const std::filesystem::path place = to / entry.path().lexically_relative(std::filesystem::absolute(from));
        if (entry.is_directory())
            std::filesystem::create_directory(place);
        else
            std::filesystem::create_symlink(entry.path(), place);
    }
}

/// A process makes the sample's packs once: they take a third of a game's start.
const std::filesystem::path& GetPublishedSample()
{
    static const TemporaryFolder folder;
    static const PublishedPacks packs("sample", folder.path);
    return folder.path;
}

std::atomic<double> secondsSinceBeginning; ///< on the server's clock, which its threads read

void PassTime()
{
    secondsSinceBeginning += Time::unscaledDelta;
}

/// A test's frames take no real time: without this, seconds would pass while an answer is on its way, and the game would give it up. A
/// silent server still counts as one, after a quarter of the time.
void WaitForAnswers()
{
    if (Time::unscaledDelta > 0 && WebRequest::IsAnyOpen())
        std::this_thread::sleep_for(std::chrono::duration<float>(std::min(Time::unscaledDelta, 1.f) / 4));
}

} // namespace

StandInTest::StandInTest()
{
    Window::Close(); // An earlier PictureTest may have left it open, and each frame would be drawn, which takes long.
    World::Reset();
    secondsSinceBeginning = 0;
    isServerLate = false;
    StandIn::readClock = [] { return beginning + std::chrono::milliseconds(std::llround(secondsSinceBeginning * 1000)); };
    std::filesystem::create_directories(serverFolder.path / "content/data");
    std::filesystem::copy("sample/server", serverFolder.path / "content/server");
    for (const char* file : {"Players.json", "Post.json"}) // Nobody else is there, or has written, unless the test wants it.
        std::filesystem::remove(serverFolder.path / "content/server" / file);
    Files::ReplaceInCache(serverFolder.path / "Accounts.txt", "all"); // Who says so is signed in to his account.
    server.emplace(serverFolder.path / "content", serverFolder.path);
    UseServer();
}

void StandInTest::UseServer() const
{
    FrameStep& loop = World::GetFrameLoop();
    if (!loop.Find("WaitForAnswers")) { // A new beginning forgets both.
        loop.parts.insert(loop.parts.begin(), {.name = "PassTime", .update = Bind(&PassTime)});
        loop.parts.push_back({.name = "WaitForAnswers", .update = Bind(&WaitForAnswers)});
    }
    Settings::Load("sample/settings.json");
    Settings::Set("serverAddresses", server->GetAddress());
    Settings::Set("contentAddress", server->GetAddress() + "cdn/");
    GameServer::SelectServer();
    BootTweaks::Deserialize("{}");
}

void StandInTest::UseSample() const
{
    std::filesystem::remove_all(serverFolder.path / "content");
    std::filesystem::remove_all(serverFolder.path / "packs");
    LinkFolder("sample", serverFolder.path / "content");
    LinkFolder(GetPublishedSample(), serverFolder.path / "packs");
    WriteDataFile("LiveTweaks.JSON", "[]"); // Some days cost no energy, and some hours bring more trophies.
}

void StandInTest::WriteDataFile(const std::string& name, std::string_view content) const
{
    Files::ReplaceInCache(serverFolder.path / "content/data" / name, content);
}

void StandInTest::SetFaults(std::string_view json) const
{
    Files::ReplaceInCache(serverFolder.path / "Faults.json", json);
    isServerLate = json.find("\"delay\"") != json.npos;
}

void StandInTest::RestartServer()
{
    const std::string& address = Settings::Get("serverAddresses");
    const std::size_t colon = address.rfind(':');
    const auto port = static_cast<std::uint16_t>(std::stoi(address.substr(colon + 1)));
    server.reset();
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10); !server;) {
        try {
            server.emplace(serverFolder.path / "content", serverFolder.path, port);
        } catch (const std::system_error&) { // Another program may have got the port meanwhile, mostly for a moment.
            if (std::chrono::steady_clock::now() > end)
                throw;
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }
}
