/*
 * Starts the game as the command line says and runs its frames until an exit code is set or enough
 * of them have passed. Run finds folders and settings, opens window and sound where they are
 * needed, loads the scene "Boot" and then calls World::Frame in a loop. Tasks such as ShowScene,
 * BeginMission and the commands do their work within those frames, while the loop watches whether
 * the player has arrived where the options want him. From that moment, kept in firstFrame, frames
 * are counted and may hurry.
 */
#include <charconv>
#include <chrono>
#include <cstdio>
#include <thread>

#include <SDL_error.h>
#include <SDL_filesystem.h>
#include <SDL_stdinc.h>
#include <fmt/format.h>

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAdjustManager.h"
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "core/Core.h"
#include "core/MenuModes.h"
#include "data/Settings.h"
#include "data/ZubKeyChain.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/platform/MessageBox.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/AudioOutput.h"
#include "exhibits/menus/SamplesButton.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/news/BootNews.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "program/Commands.h"
#include "program/Managers.h"
#include "program/MissionStart.h"
#include "server/GameServer.h"
#include "server/RequestHandle.h"
#include "ui/shell/GDPRDialog.h"

namespace
{

/// Those of ./play, which explains them.
struct Options {
    std::string scene;   ///< empty for the menus
    std::string mission; ///< empty for the menus, too
    // Has to end with a slash, as FindFiles puts "events" and "cdn/" right behind it.
    std::string server;
    std::string player;
    std::string invitation; ///< the code of another player's link
    bool headless = false;
    // Matters only with headless; a game on the screen keeps to real time anyway.
    bool realTime = false;
    // Matters only with headless, too: on the screen the tutorial is on unless a mission is named.
    bool lessons = false;
    int frameRate = 60; ///< in frames a second, if the game hurries
    int frames = 0;     ///< 0 for no end
    std::string screenshot;
    std::pair<int, int> size{1280, 720}; ///< of the window
    bool commands = false;
    std::filesystem::path folder; ///< from which the player names files
};

int ParseCount(std::string_view text)
{
    int count = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), count);
    // from_chars stops at the first character that doesn't fit, so the end is compared as well, or
    // "12x" would pass as 12. Numbers too large for an int set the error, and an empty text does,
    // too.
    if (error != std::errc() || end != text.data() + text.size() || count <= 0)
        throw std::invalid_argument(fmt::format("\"{}\" is not a whole number above 0.", text));
    return count;
}

std::pair<int, int> ParseSize(const std::string& text)
{
    const std::size_t middle = text.find('x');
    if (middle == std::string::npos)
        throw std::invalid_argument(fmt::format("\"{}\" is not a size such as 700x500.", text));
    // "700x500" gives 700 and 500. In "x500" or "700x500x3" one part is no number, and ParseCount
    // refuses it.
    return {ParseCount(text.substr(0, middle)), ParseCount(text.substr(middle + 1))};
}

/// The code in a link as it was copied, whatever stands before it, or the code alone.
std::string ParseInvitation(std::string_view link)
{
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole text is the code. A link
    // that ends in a slash leaves nothing and is refused.
    const std::string_view code = link.substr(link.rfind('/') + 1);
    if (code.empty() || code.find(' ') != std::string_view::npos)
        throw std::invalid_argument(fmt::format("\"{}\" is no invitation. A friend's link is under \"Friends\", \"Invite\".", link));
    return std::string(code);
}

// If an option comes twice, the later one wins, and so it is with --hd and --size, which set the
// same field.
Options ParseOptions(std::span<const char* const> arguments)
{
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const auto value = [&] {
            // Moves the i of the loop itself, so that the value isn't taken for the next option.
            // It's called only for options that need a value.
            if (++i == arguments.size())
                throw std::invalid_argument(fmt::format("{} needs a value.", name));
            return arguments[i];
        };
        if (name == "--scene")
            options.scene = value();
        else if (name == "--mission")
            options.mission = value();
        else if (name == "--server")
            options.server = value();
        else if (name == "--player")
            options.player = value();
        else if (name == "--invited-by")
            options.invitation = ParseInvitation(value());
        else if (name == "--hd")
            options.size = {1920, 1080};
        else if (name == "--headless")
            options.headless = true;
        else if (name == "--real-time")
            options.realTime = true;
        else if (name == "--lessons")
            options.lessons = true;
        else if (name == "--frame-rate")
            options.frameRate = ParseCount(value());
        else if (name == "--frames")
            options.frames = ParseCount(value());
        else if (name == "--screenshot")
            options.screenshot = value();
        else if (name == "--size")
            options.size = ParseSize(value());
        else if (name == "--commands")
            options.commands = true;
        else if (name == "--folder")
            options.folder = value();
        else
            throw std::invalid_argument(fmt::format("There is no option {}. See ./play --help.", name));
    }
    return options;
}

void FindFiles(const Options& options)
{
    // A named player gets a folder of his own, so "--player 2" writes to "tolvo-2" and leaves the
    // preferences in "tolvo" alone.
    const std::string name = options.player.empty() ? "tolvo" : "tolvo-" + options.player;
    const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetPrefPath(nullptr, name.c_str()), SDL_free);
    if (!folder)
        throw std::runtime_error(fmt::format("There is no folder to write to: {}", SDL_GetError()));
    Files::persistentFolder = folder.get();
    Files::DeleteUnfinished(Files::persistentFolder);
    ZubKeyChain::Init("Tolvo");
    Files::packageFolder = "sample";
    Settings::Load(Files::packageFolder / "settings.json");
    // Replaces what the settings file says, so it comes after the loading, and before
    // SelectServer.
    if (!options.server.empty()) {
        Settings::Set("serverAddresses", options.server);
        Settings::Set("analyticsAddress", options.server + "events");
        Settings::Set("contentAddress", options.server + "cdn/");
    }
    GameServer::SelectServer();
    // Damaged preferences are only logged, and the game goes on. Other exceptions pass through to
    // main and end it.
    try {
        Preferences::Load(Files::persistentFolder / "preferences.json");
    } catch (const DamagedPreferences& problem) {
        Log::Error(problem.what());
    }
    if (!options.invitation.empty())
        AnalyticsDataManager::UpdateAdjustProperties({.clickLabel = options.invitation}); // As on phones, where the store knows it.
}

/// With all that the server's list of levels adds to it. False if the menus come, too.
Task<bool> ShowScene(std::string name)
{
    std::vector<std::string> paths{fmt::format("scenes/{}.json", name)};
    // A level that is known brings its own list of paths, which takes the place of the single
    // scene file.
    if (const LevelDefinitionData* level = LevelData::Instance()->LevelDefinition(name))
        paths = level->assetPaths;
    try {
        co_await GameAssetManager::Instance()->LoadLevelDataAsync(name, paths, nullptr, "");
    } catch (const std::exception&) {
        Log::Exception(name);
        World::Quit(1);
    }
    co_return !World::FindObject<SamplesMenus>();
}

bool IsInMenus()
{
    using enum MenuModes;
    // Whatever isn't one of these four counts as a menu, so a new mode does, too, unless it is
    // added here.
    return std::ranges::count(std::array{undefined, boot, booted, noMode}, *currentMenuMode) == 0;
}

/// Whether the player is where he wanted to be.
bool IsThere(const Options& options)
{
    // If both a scene and a mission are named, only the scene decides.
    if (!options.scene.empty())
        return GameAssetManager::Instance()->LevelScene();
    if (!options.mission.empty()) {
        const MissionInstance* mission = MissionManager::Current();
        return mission && mission->missionStarted && !MenuController::GenericTransitionActive();
    }
    return IsInMenus();
}

/// Of any region: only the first one's missions are known by then.
Task<> BeginMission(std::string name)
{
    // "abc/7" gives the set "abc" and the id "7". Without a slash, min turns npos into the length,
    // so the set is the whole name and the id is empty; substr allows a start right at the end.
    const std::size_t slash = std::min(name.find('/'), name.size());
    const std::string set = name.substr(0, slash), id = name.substr(std::min(slash + 1, name.size()));
    MissionManager* const missions = MissionManager::Instance();
    // Regions are loaded one after the other until one has the mission and PlayMission accepts it.
    // One that fails to load is passed over, and the game ends with 1 only if none is left.
    for (const auto& region : missions->GetCampaignData()) {
        const Reply reply = co_await Replied(missions->LoadRegionData(region->regionID));
        if (reply.outcome != Outcome::Failed && missions->MissionData(region->regionID, set, id) && PlayMission(region->regionID, set, id))
            co_return;
    }
    Log::Error(fmt::format("There is no mission {}.", name));
    World::Quit(1);
}

void Run(const Options& options)
{
    Time::StartClock();
    FindFiles(options);
    Screen::samples = 4;
    // A headless game gets a window, offscreen, only if a picture may be wanted of it.
    if (!options.headless || !options.screenshot.empty() || options.commands)
        Window::Open("Tolvo", options.size.first, options.size.second,
                     options.headless ? Window::Place::Offscreen : Window::Place::OnScreen);
    if (!options.headless)
        AudioOutput::Open();
    Core::createManagers = Bind(&CreateManagers);
    TutorialManager::enableTutorial = options.mission.empty() && (!options.headless || options.lessons);
    BootNews::isEnabled = *TutorialManager::enableTutorial;
    if (!options.scene.empty())
        GameFlow::showInPlaceOfMenus = Bind([scene = options.scene] { return ShowScene(scene); });
    // Comes after the callbacks and switches above, so that they are in place when the boot
    // begins.
    Scene::Load("Boot", SceneLoadMode::Replace);

    if (options.commands)
        World::StartTask(PlayByCommands(options.folder));

    std::string mission = options.mission; // That still has to begin.
    std::optional<int> firstFrame;         // Of those that count.
    double lastFrame = Time::RealtimeSinceStart();
    while (!World::GetExitCode()) {
        const double now = Time::RealtimeSinceStart();
        // Until then the game waits for its server, whose time is real.
        const bool hurries = options.headless && !options.realTime && firstFrame;
        // Hurried frames count as equally long, 1/60 of a second at a rate of 60, however quickly
        // they are made. Others last as long as has really passed since the last one.
        World::Frame(hurries ? 1 / float(options.frameRate) : float(now - lastFrame));
        lastFrame = now;
        // exchange empties the name while it hands it over, so the mission begins only once,
        // though the menus may still show in the next frames.
        if (!mission.empty() && IsInMenus() && !MenuController::GenericTransitionActive())
            World::StartTask(BeginMission(std::exchange(mission, {})));
        // Set once and kept, even if the player goes elsewhere later.
        if (!firstFrame && IsThere(options))
            firstFrame = Time::frameCount;
        if (!firstFrame && options.headless && !options.commands && (MessageBox::GetTop() || GDPRDialog::IsActive()))
            World::Quit(1); // Something has failed or is asked, and nobody can answer.
        // Frames of the boot don't count: with --frames 100 and an arrival in frame 250, the loop
        // ends at 350.
        if (firstFrame && options.frames > 0 && Time::frameCount >= *firstFrame + options.frames)
            break;
        if (!options.headless)
            Window::Present();
        else if (!hurries)
            std::this_thread::sleep_for(std::chrono::milliseconds(options.realTime ? 10 : 1)); // Nothing else makes it wait.
    }
    // Taken after the loop, so it shows the last frame, also when an exit code has ended the game.
    if (!options.screenshot.empty())
        Files::Replace(options.folder / options.screenshot, RenderTexture::ReadScreen().EncodePng());
    Preferences::Save();
}

} // namespace

int main(int argumentCount, char** arguments)
{
    try {
        Run(ParseOptions({arguments + 1, arguments + argumentCount}));
        // Without an exit code the loop has ended because its frames were over, which counts as
        // success.
        return World::GetExitCode().value_or(0);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        return 1;
    }
}
