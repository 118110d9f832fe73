/*
 * Sets up the whole program with sample data and a test server, and steers it as a player would,
 * by touches and keys. Time passes only as the test runs frames, and Run lets web requests and
 * background work finish before each one, unless the server is meant to be late. The constructor
 * changes files and global switches before Start loads the first scene. BeginAnew plays a restart:
 * it saves the preferences, empties the world and loads them again.
 */
#include "tests/support/ProgramTest.h"

#include <thread>

#include "core/Core.h"
#include "engine/InBackground.h"
#include "engine/Scene.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "engine/platform/Preferences.h"
#include "engine/web/WebRequest.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/daily/DailyRewards.h"
#include "frontend/social/news/BootNews.h"
#include "frontend/tutorial/TutorialManager.h"
#include "program/Managers.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// As the program does.
void LoadPreferences()
{
    Preferences::Load(Files::persistentFolder / "preferences.json");
}

} // namespace

ProgramTest::ProgramTest()
{
    LoadPreferences();
    if (Window::IsOpen()) // Of an earlier test: these play thousands of frames, which needn't be drawn.
        Window::Close();
    Screen::width = 1280; // Which that window has changed.
    Screen::height = 720;
    UseSample();
    Files::ReplaceInCache(serverFolder.path / "Testers.txt", "all");             // As for ./play: any mission can begin.
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", "[]"); // Nobody writes to him unless the test wants it.
    WriteDataFile("TickerTape.JSON", "[]");
    const auto constants = serverFolder.path / "content/data/TweakG_WW500061.JSON";
    // The file must be there and must hold the text below: value() throws without the one, replace
    // without the other.
    std::string text = Files::Read(constants).value();
    constexpr std::string_view limit = "commodityHard:10\"";
    text.replace(text.find(limit), limit.size(), "commodityHard:100\""); // He is rarely asked whether he means it.
    Files::ReplaceInCache(constants, text);
    Files::packageFolder = "sample";
    TutorialManager::enableTutorial = false;
    BootNews::isEnabled = false;
    comeDailyRewardsFirst = false;
    Core::createManagers = Bind(&CreateManagers);
}

void ProgramTest::BeginAnew()
{
    // A test may have changed these switches, so they are carried over the reset and set again
    // after it.
    const bool hasLessons = TutorialManager::enableTutorial, hasNews = BootNews::isEnabled, hasDailyRewards = comeDailyRewardsFirst;
    // Up to 500 waits of a millisecond, about half a second. After that it goes on even if the
    // server is still busy.
    for (int i = 0; i < 500 && server->IsBusy(); ++i) // What it answers needs the settings, which go. It may be meant to be silent.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Saved before the reset and loaded after it, so that the player's settings last as they do
    // between two runs of the program.
    Preferences::Save();
    World::Reset();
    LoadPreferences();
    TutorialManager::enableTutorial = hasLessons;
    BootNews::isEnabled = hasNews;
    comeDailyRewardsFirst = hasDailyRewards;
    UseServer();
    Core::createManagers = Bind(&CreateManagers);
}

ProgramTest::~ProgramTest()
{
    // These are global, and would otherwise reach the tests that come after.
    Window::isWatched = true;
    Files::packageFolder.clear();
}

void ProgramTest::Start(const std::string& scene)
{
    // The name is captured by value, as the function may be called after Start has returned.
    // Without a name the program goes to its menus as usual.
    if (!scene.empty())
        GameFlow::showInPlaceOfMenus = Bind([scene]() -> Task<bool> {
            co_await Scene::Load(scene, SceneLoadMode::Replace);
            co_return true;
        });
    Scene::Load("Boot", SceneLoadMode::Replace);
}

bool ProgramTest::AwaitMenu(std::source_location caller)
{
    // Only the mode is asked for, so a transition may still be under way. AwaitMode waits for its
    // end as well.
    return AwaitThat([] { return *currentMenuMode == MenuModes::map; }, 0.01f, caller);
}

bool ProgramTest::AwaitQuestion(std::source_location caller)
{
    return AwaitThat([] { return MessageBox::GetTop() != nullptr; }, 0.01f, caller);
}

bool ProgramTest::AwaitMode(MenuModes mode, std::source_location caller)
{
    return AwaitThat([=] { return MenuController::GetMode() == mode && !MenuController::GenericTransitionActive(); }, 0.01f, caller);
}

void ProgramTest::Touch(const SceneObject& object)
{
    const UIElement& element = object.RequireComponent<UIElement>();
    // The touch lands on the object's position, as the camera of its own UI root shows it.
    const Vector3 point = element.GetRoot()->GetActiveCamera()->WorldToScreen(object.GetTransform().GetPosition());
    UIRoot::ExpectTouch();
    // Each phase gets a frame of its own, so the interface sees the finger come down before it
    // goes up.
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        // The leading colons pick the input's type, as Touch alone means these methods here.
        Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
        World::Frame(0.01f);
    }
}

void ProgramTest::Touch(std::string_view name)
{
    const auto shows = [](const SceneObject& object) {
        const auto* element = object.GetComponent<UIElement>();
        return object.IsActive() && element && element->GetIsVisibleInHierarchy() && element->GetRoot();
    };
    // Several objects may share a name, and the first found may be hidden. Then a visible one is
    // looked for; if there is none, the hidden one is touched all the same.
    SceneObject* found = World::FindSceneObject(name);
    if (!found || !shows(*found)) {
        const std::vector<SceneObject*> all = World::FindAllLoaded<SceneObject>();
        const auto visible = std::ranges::find_if(all, [&](const SceneObject* each) { return each->GetName() == name && shows(*each); });
        if (visible != all.end())
            found = *visible;
    }
    ASSERT_TRUE(found) << name;
    Touch(*found);
}

void ProgramTest::Press(KeyCode key)
{
    // Down in one frame and up in the next, as with a touch.
    for (const bool isDown : {true, false}) {
        Input::Send(KeyChange{key, isDown});
        World::Frame(0.01f);
    }
}

void ProgramTest::Run(float seconds)
{
    for (float time = 0; time < seconds; time += 0.02f) {
        // Waiting here keeps a test from depending on how fast the machine answers. If the wait
        // fails, the rest of the time isn't played.
        if (!isServerLate && !AwaitThat([] { return !WebRequest::IsAnyOpen() && !IsWorkInBackground(); }, 0))
            return;
        World::Frame(0.02f);
    }
}

void ProgramTest::OpenWindow(bool drawsEachFrame)
{
    if (!Window::IsOpen())
        Window::Open("Test", 160, 96, Window::Place::Offscreen);
    // When this is false, frames pass without being drawn, and DrawFrame can still draw a single
    // one.
    Window::isWatched = drawsEachFrame;
}

void ProgramTest::DrawFrame()
{
    // Drawing is switched on for this frame only, and the earlier setting comes back whatever it
    // was.
    const bool before = std::exchange(Window::isWatched, true);
    World::Frame(0);
    Window::isWatched = before;
}
