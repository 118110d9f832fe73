/*
 * Times a frame of filled lists against a frame of idle components, and a second look at a profile
 * against the first. FrameOfList builds both screens in a bare world whatever its argument is, so
 * its runs differ in content alone. LookAtProfile drives a started program with its server and
 * hands the benchmark times that it has taken itself. Each goal finds its two measurements by the
 * benchmark's name, the argument's name and the argument's value, so a change to one of these has
 * to be made in the goal as well.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "frontend/boards/XUIBoardEntries.h"
#include "frontend/friends/page/XUIPageFriends.h"
#include "frontend/friends/page/XUIPageRewards.h"
#include "frontend/friends/page/XUIPageShare.h"
#include "frontend/friends/page/XUIPanelSocialFoldout_Friends.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/support/ProgramTest.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"

/// Does nothing in each frame.
class FriendsIdler final : public Component
{
    REFLECTED_OBJECT(FriendsIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(FriendsIdler, Component){};

namespace
{

// ---- A frame of 100 friends, or of 100 places on a board, in which nothing changes takes at most as long as one of 300 idle components,
// and no memory.

enum Content { Friends, Places, Components };

void FrameOfList(benchmark::State& state)
{
    Files::packageFolder = "sample";
    const Interface ui;
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    MetaConstsManager::metaConsts->friendsRequestTimeout = 60;
    // The page is made below the interface's root, which is why the interface has to exist before
    // it and outlive the measurement.
    const auto& page =
        Widget::Make<XUIPanelSocialFoldout_Friends>(*Assets::Load<SceneObject>("templates/social/Friends.json"), ui.root->GetTransform());
    // The friends' page stays the one active page, so the two others have no part in the measured
    // frame.
    for (Widget* other : std::initializer_list<Widget*>{page.pageShare.Get(), page.pageRewards.Get()})
        other->GetSceneObject().SetActive(false);
    SceneObject& screen = World::Instantiate(*Assets::Load<SceneObject>("menus/Leaderboard.json"));
    Widget::BindAll(screen);
    auto* entries = screen.GetComponentInChildren<XUIBoardEntries>(true);

    const auto name = [](int i) { return MetaUTF8String{fmt::format("Player {}", i)}; };
    MetaCashFriends friends;
    MetaLB board;
    // The idle components take all 300 turns, the lists just the first 100. With Places, for
    // example, turns 0 to 99 fill the board and turns 100 to 299 do nothing.
    for (int i = 0; i < 300; ++i)
        if (state.range(0) == Components)
            SceneObject::Create("Idle").AddComponent<FriendsIdler>();
        else if (i < 100 && state.range(0) == Friends)
            friends.cashFriends.push_back({.gConnected = true, .profileID = MetaID(fmt::format("friend{}", i)), .name = name(i)});
        else if (i < 100)
            board.topN.push_back({.name = name(i), .profileID = MetaID(fmt::format("player{}", i))});
    // Both lists are shown in each run, empty if they weren't asked for. The frame with 300
    // components therefore carries the same two screens as the others.
    cashFriendData = std::make_shared<const MetaCashFriends>(std::move(friends));
    page.pageFriends->Show();
    entries->Show(&board, {});
    // One second of frames goes by first, so that work which follows the filling is neither timed
    // nor taken for an allocation of a quiet frame.
    for (int i = 0; i < 100; ++i)
        World::Frame(0.01f);
    MeasureWithoutAllocating(state, [] { World::Frame(0.01f); });
    // The world and the folder are shared by the whole process and would otherwise reach into the
    // next run.
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(FrameOfList)->ArgName("content")->Arg(Friends)->Arg(Places)->Arg(Components)->Unit(benchmark::kMicrosecond);
const SpeedGoal quietFriends("A quiet frame of 100 friends", "FrameOfList/content:0", "300 idle components", "FrameOfList/content:2");
const SpeedGoal quietBoard("A quiet frame of a board of 100 places", "FrameOfList/content:1", "300 idle components",
                           "FrameOfList/content:2");

// ---- The second look at a profile takes at most half as long as the first. Until the figure stands there, in the time of the player.

class ProfileLooks final : public ProgramTest
{
public:
    ProfileLooks()
    {
        RestartServer(); // The made-up players come with it.
        Start();
        AwaitMode(MenuModes::map);
        // She isn't among the players measured below, so for each of them the first look is still
        // a first one.
        Look("madeupAda"); // What all have in common is loaded.
    }
    void TestBody() override {}

    /// Returns the seconds.
    static double Look(const char* player)
    {
        const double start = Time::RealtimeSinceStart();
        World::StartTask(ModalDialog_ProfileView::ShowPlayer(MetaID(player)));
        const auto isThere = [] {
            const auto* dialog = World::FindObject<ModalDialog_ProfileView>();
            return dialog && dialog->playerUI->GetFigure().IsShown();
        };
        // The frames are short so that the wait ends close to the moment at which the figure is
        // shown.
        while (!isThere())
            World::Frame(0.001f);
        // Taken before the dialog is closed, so that closing it doesn't count.
        const double time = Time::RealtimeSinceStart() - start;
        Run(1);
        Press(KeyCode::Escape);
        // A dialog still there would satisfy isThere in the next look, which would then measure
        // the old figure.
        AwaitThat([] { return !World::FindObject<ModalDialog_ProfileView>(); });
        return time;
    }
};

enum { FirstLook, SecondLook };

void LookAtProfile(benchmark::State& state)
{
    constexpr std::array players{"madeupBruno", "madeupChloe", "madeupDmitri", "madeupElif", "madeupFreya"};
    ProfileLooks looks;
    std::size_t next = 0;
    for (auto _ : state) {
        // There is one player for each of the five iterations. With more iterations than names,
        // at() throws.
        const char* player = players.at(next++);
        // The first look is made in both runs, because the second one needs it, but just the
        // chosen one is reported.
        const double first = ProfileLooks::Look(player);
        state.SetIterationTime(state.range(0) == FirstLook ? first : ProfileLooks::Look(player));
    }
}
BENCHMARK(LookAtProfile)->ArgName("look")->Arg(FirstLook)->Arg(SecondLook)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
const SpeedGoal secondLook("The second look at a profile", "LookAtProfile/look:1", "the first", "LookAtProfile/look:0", 0.5);

} // namespace
