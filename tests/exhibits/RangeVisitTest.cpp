/*
 * Goes from the map menu into the range and back ten times by key presses and message box answers,
 * and checks that the pause holds the windmill still and that no objects pile up. The fixture
 * builds a small menu system from simple screens, two cameras and a controller. It waits for the
 * booted mode before it asks for the map, where every visit starts and ends.
 */
#include "exhibits/range/RangeVisit.h"

#include "content/game/LevelData.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "exhibits/range/Balloons.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/PauseManager.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/timeline/Timelines.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"

namespace
{

/// A screen without anything on it.
class EmptyScreen final : public MenuMode
{
public:
    void Begin(int prevMode) override
    {
        DoInitTransitions();
        MenuMode::Begin(prevMode);
    }
};

/// Has the cover below which screens change, on a template that is there for something else.
class BootScreen final : public MenuMode
{
public:
    // Builds the cover in code. Its two ranges, 0 to 0.1 and 0.5 to 0.6, both pause at their end,
    // so the cover holds its state until the other range is played.
    void Awake() override
    {
        SceneObject& cover = SceneObject::Create("Grid: Transition", &ModeRoot()->GetTransform());
        cover.AddComponent<UIGrid>();
        TimelineController& timeline = MakeTimeline(1);
        timeline.SetName("Timeline Controller");
        timeline.GetTransform().SetParent(&cover.GetTransform());
        AddRange(timeline, "TransitionIn", 0, 0.1f, TimelineRange::EndAction::Pause);
        AddRange(timeline, "TransitionOut", 0.5f, 0.6f, TimelineRange::EndAction::Pause);
        // Comes last, so that the timeline has its name, its parent and both ranges by the time it
        // is switched on.
        timeline.GetSceneObject().SetActive(true);
    }
    void Begin(int prevMode) override
    {
        MenuMode::Begin(prevMode);
        MenuController::TransitionToMode(MenuModes::booted);
        MenuController::Activate(true);
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"templates/Board.json"}; }
};

class RangeVisitTest : public testing::Test
{
protected:
    RangeVisitTest()
    {
        World::Reset();
        Files::packageFolder = "sample";
        InstallPacks("sample", {"common", "range"});
        UIManager::Create();
        const auto provider = PackageFileProvider::Create("");
        LevelData::Instance()->LoadData(*provider);
        const auto levels = provider->Finalize();
        // The level data arrives over several frames, so the world has to run while the
        // constructor waits.
        while (levels->KeepWaiting())
            World::Frame(0.02f);

        SceneObject& menus = SceneObject::Create("Menus");
        for (const char* camera : {"uiCameraMain", "uiCameraTransition"})
            SceneObject::Create(camera, &menus.GetTransform()).AddComponent<Camera>();
        SceneObject::Create("Controller", &menus.GetTransform()).AddComponent<MenuController>();
        // Without this, a scene load that replaces the world would take the controller and both
        // cameras with it.
        Scene::KeepThroughLoads(menus);
        RunUntil(MenuModes::booted);
        World::StartTask(MenuController::Instance()->SetFrontendInitialMode(0));
        RunUntil(MenuModes::map);
    }
    ~RangeVisitTest() override { Files::packageFolder.clear(); }

    static void Run(int frames = 80)
    {
        for (int i = 0; i < frames; ++i)
            World::Frame(0.02f);
    }
    // Allows 500 frames of 0.02 s, ten seconds in all, and fails after that. The assert leaves
    // only this function, so the caller goes on even then. The closing Run() adds 80 frames, or
    // 1.6 s, for transitions to end.
    static void RunUntil(MenuModes mode)
    {
        for (int i = 0; i < 500 && MenuController::GetMode() != mode; ++i)
            World::Frame(0.02f);
        ASSERT_EQ(MenuController::GetMode(), mode);
        Run();
    }
    static void PressEscape()
    {
        for (const bool down : {true, false}) {
            Input::Send(KeyChange{KeyCode::Escape, down});
            World::Frame(0.02f);
        }
        // One more frame, so that the reaction to the key is there when the caller looks.
        World::Frame(0.02f);
    }
    static Quaternion GetSails() { return World::FindSceneObject("Windmill/Sails")->GetTransform().GetRotation(); }

    const TemporaryPersistentFolder folder;
    // As members, the registrations are made before the constructor's body runs, which already
    // needs these modes.
    const MenuModeRegistration<EmptyScreen> map{MenuModes::map}, booted{MenuModes::booted};
    const MenuModeRegistration<BootScreen> boot{MenuModes::boot};
    const LogCapture log;
};

TEST_F(RangeVisitTest, EscapePausesTheRangeAndLeadsBack)
{
    const auto visit = [] {
        VisitRange();
        RunUntil(MenuModes::inGame);
        ASSERT_TRUE(World::FindSceneObject("Windmill/Sails"));
        EXPECT_FALSE(World::FindSceneObject("Viewer")) << "The menus' camera shows what it would show again.";
        PressEscape();
        ASSERT_TRUE(MessageBox::GetTop() && PauseManager::GamePaused());
        // The sails are compared over 1.6 s twice: during the pause they must not turn at all, and
        // after answer 0, which resumes the game, they must.
        const Quaternion sails = GetSails();
        Run();
        EXPECT_EQ(GetSails(), sails);
        MessageBox::Answer(0);
        Run();
        EXPECT_NE(GetSails(), sails);
        EXPECT_LT(World::FindObject<Dispenser>()->GetProgress(), 1) << "There are ever more balloons.";

        PressEscape();
        ASSERT_TRUE(MessageBox::GetTop());
        // Answer 1 leaves the range for the map.
        MessageBox::Answer(1);
        RunUntil(MenuModes::map);
        EXPECT_FALSE(World::FindSceneObject("Windmill") || World::FindSceneObject("Trees") || PauseManager::GamePaused());
    };
    visit();
    // Counted after a first full visit, so that what is created once and kept doesn't look like a
    // leak.
    const std::size_t objects = World::FindAllLoaded<Object>().size();
    for (int i = 0; i < 9; ++i)
        visit();
    EXPECT_EQ(World::FindAllLoaded<Object>().size(), objects);
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
