/*
 * Treats the preferences as values in memory that Load fills from a JSON file and that reach the
 * disk through Save, by themselves some time after a change, or when the window is minimized.
 * World::Reset forgets the values, so a reset followed by Load stands for the next run of the
 * program. Load throws on a file it can't use, but sets it aside first, and setting and saving go
 * on working afterwards.
 */
#include "engine/platform/Preferences.h"

#include <limits>

#include <SDL.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class PreferencesTest : public testing::Test
{
protected:
    PreferencesTest() { World::Reset(); }

    const TemporaryFolder folder;
    // Built from the folder, so it has to be declared after it.
    const std::filesystem::path file = folder.path / "Preferences.json";
};

} // namespace

TEST_F(PreferencesTest, KeepsValuesBetweenRuns)
{
    Preferences::Load(file);
    EXPECT_EQ(Preferences::GetInt("int", 7), 7);
    // These values are easily lost on the way through text: the lowest integer, a fraction without
    // an exact binary form, a float that looks like an integer, and quotes, a line break and a
    // letter beyond ASCII.
    Preferences::SetInt("int", std::numeric_limits<std::int32_t>::min());
    Preferences::SetFloat("float", 0.1f);
    Preferences::SetFloat("whole", 3);
    Preferences::SetText("text", "\"Zoë\"\n");
    Preferences::SetInt("gone", 1);
    Preferences::Delete("gone");
    // Setting and deleting change only the memory so far.
    EXPECT_FALSE(std::filesystem::exists(file));
    Preferences::Save();

    World::Reset();
    EXPECT_FALSE(Preferences::Has("int"));
    Preferences::Load(file);
    EXPECT_EQ(Preferences::GetInt("int"), std::numeric_limits<std::int32_t>::min());
    EXPECT_EQ(Preferences::GetFloat("float"), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("whole"), 3);
    EXPECT_EQ(Preferences::GetText("text"), "\"Zoë\"\n");
    // A value of another type counts as missing, so the fallback is returned instead of a
    // conversion.
    EXPECT_EQ(Preferences::GetText("int", "other"), "other");
    EXPECT_EQ(Preferences::GetInt("text", 5), 5);
    EXPECT_FALSE(Preferences::Has("gone"));

    Preferences::DeleteAll();
    Preferences::Save();
    Preferences::Load(file);
    EXPECT_FALSE(Preferences::Has("text"));
}

TEST_F(PreferencesTest, AreSavedWithoutBeingAsked)
{
    const auto saved = [&] { return Files::Read(file).value_or(""); };
    Preferences::Load(file);
    Preferences::SetInt("a", 1);
    // Two frames of a second each don't bring the file yet. It comes later and holds both changes
    // at once.
    World::Frame(1);
    Preferences::SetInt("b", 2);
    World::Frame(1);
    EXPECT_EQ(saved(), "");
    AwaitThat([&] { return !saved().empty(); }, 1);
    EXPECT_EQ(saved(), R"({"a":1,"b":2})");

    Preferences::SetInt("a", 3);
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = SDL_WINDOWEVENT_MINIMIZED;
    SDL_PushEvent(&event);
    // No time passes in this frame, so it is the minimizing that saves, not the delay.
    World::Frame(0);
    EXPECT_EQ(saved(), R"({"a":3,"b":2})");
    Window::Close();
}

TEST_F(PreferencesTest, SetsDamagedFilesAside)
{
    // JSON that breaks off, valid JSON that isn't an object, and an empty file.
    const std::string damaged[] = {"{\"int\": 1", "[1, 2]", ""};
    for (const std::string& content : damaged) {
        Files::Replace(file, content);
        EXPECT_THROW(Preferences::Load(file), DamagedPreferences);
        Preferences::SetInt("int", 2);
        Preferences::Save();
        Preferences::Load(file);
        EXPECT_EQ(Preferences::GetInt("int"), 2);
    }
    // Each damaged file got the next number, .damaged1 to .damaged3, and kept its content. None
    // replaced an earlier one.
    for (std::size_t i = 0; i < std::size(damaged); ++i)
        EXPECT_EQ(Files::Read(fmt::format("{}.damaged{}", file.string(), i + 1)), damaged[i]);
}

TEST_F(PreferencesTest, GoOnWithoutTheDisk)
{
    // A folder with something in it stands where the file should be. It is set aside by renaming,
    // like a damaged file, and keeps its content.
    std::filesystem::create_directories(file / "something"); // Which can't be read.
    EXPECT_THROW(Preferences::Load(file), DamagedPreferences);
    EXPECT_TRUE(std::filesystem::exists(fmt::format("{}.damaged1/something", file.string())));
    // This one stays empty, because std::filesystem::remove below deletes only empty folders.
    std::filesystem::create_directories(file); // Nor written.
    Preferences::SetInt("a", 1);
    const LogCapture log;
    // Both attempts fail, but the error is logged once, so that repeated saving doesn't fill the
    // log.
    Preferences::Save();
    Preferences::Save();
    EXPECT_TRUE(Preferences::HasSaveFailed());
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    EXPECT_EQ(Preferences::GetInt("a"), 1);
    // With the way clear, the value that stayed in memory is written, and the failure is
    // forgotten.
    std::filesystem::remove(file);
    Preferences::Save();
    EXPECT_FALSE(Preferences::HasSaveFailed());
    EXPECT_EQ(Files::Read(file), R"({"a":1})");
}
