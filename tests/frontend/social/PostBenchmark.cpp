/*
 * Compares a frame of the open inbox and one of the running ticker tape with a frame of components
 * that do nothing, so the goals are relative to the machine's speed. The argument of a benchmark
 * chooses between the real thing and the idle components, and a SpeedGoal names both variants. The
 * real ones build their world before the timed loop, and afterwards reset it and clear the package
 * folder, which is shared state.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/social/inbox/XUIPanelSocialFoldout_Inbox.h"
#include "frontend/social/news/TickerTapeManager.h"
#include "frontend/social/news/XUIPanelTickerTape.h"
#include "player/InboxStore.h"
#include "server/ServerClock.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"
#include "ui/widgets/XUIButtonHelper.h"

/// Does nothing in each frame.
class PostIdler final : public Component
{
    REFLECTED_OBJECT(PostIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(PostIdler, Component){};

namespace
{

// The values become part of the benchmarks' names, 0 for Tested and 1 for Components. The speed
// goals refer to those names, so the order must stay.
enum Content { Tested, Components };

void MeasureComponents(benchmark::State& state, std::span<Component* const> components)
{
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
}

void MeasureIdlers(benchmark::State& state, int count)
{
    const Interface ui;
    std::vector<Component*> idlers;
    for (int i = 0; i < count; ++i)
        idlers.push_back(&SceneObject::Create("Idle").AddComponent<PostIdler>());
    MeasureComponents(state, idlers);
}

// ---- A frame of the open inbox with 100 messages takes at most as long as one of 300 idle components, and no memory.

void InboxFrame(benchmark::State& state)
{
    if (state.range(0) == Components)
        return MeasureIdlers(state, 300);
    const Interface ui;
    Files::packageFolder = "sample";
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    MetaConstsManager::metaConsts->inboxUnreadMessageLifetime = 10;
    for (int i = 0; i < 100; ++i)
        inboxStore->AddMessage({.internalID = MetaID(std::to_string(i)),
                                .timeStamp = ServerTime(ServerClock::GetServerTime()),
                                .msgType = MetaMessageType::MsgTypeNewText,
                                .strs = {{"Title"}, {"Text"}}});
    auto& page =
        Widget::Make<XUIPanelSocialFoldout_Inbox>(*Assets::Load<SceneObject>("templates/social/Inbox.json"), ui.root->GetTransform());
    World::StartTask(page.PopulateAsync());
    // Gives the populating task a frame, so that the buttons of the rows can be gathered next.
    World::Frame(0.01f);
    // Of what it consists of, only buttons do something in each frame.
    const std::vector<XUIButtonHelper*> parts = page.GetSceneObject().GetComponentsInChildren<XUIButtonHelper>(false);
    // The clock's second differs from 0, so the first pass refreshes the page with the timing
    // paused.
    std::int64_t second = 0;
    std::size_t allocated = 0;
    for (auto _ : state) {
        if (const std::int64_t now = UnixTimeSeconds(ServerClock::GetServerTime()); std::exchange(second, now) != now) {
            state.PauseTiming(); // Its times change.
            page.Update();
            state.ResumeTiming();
        }
        const std::size_t before = CountAllocations();
        page.Update();
        for (XUIButtonHelper* part : parts)
            part->EachFrame();
        allocated += CountAllocations() - before;
    }
    // The sum over all frames is checked, not each frame. It leaves room for rare allocations,
    // while one in each frame would exceed it after 10,001 frames.
    if (allocated > 10'000) // When a second begins between the two.
        state.SkipWithError("It takes memory.");
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(InboxFrame)->ArgName("components")->Arg(Tested)->Arg(Components);
const SpeedGoal quietInbox("A quiet frame of an inbox of 100 messages", "InboxFrame/components:0", "300 idle components",
                           "InboxFrame/components:1");

// ---- A frame in which a message runs takes at most as long as one of 30 idle components, and no memory.

void TickerFrame(benchmark::State& state)
{
    if (state.range(0) == Components)
        return MeasureIdlers(state, 30);
    const Interface ui;
    Files::packageFolder = "sample";
    const DateTime now = ServerClock::GetServerTime();
    // Valid from an hour ago to an hour ahead, so the message doesn't run out while it is
    // measured.
    TickerTapeManager::Instance()->SetItems({{.startTime = ServerTime(now - std::chrono::hours(1)),
                                              .endTime = ServerTime(now + std::chrono::hours(1)),
                                              .messageKey = "Every thief brings double points.",
                                              .actionURL = "GOTO:SHOP"}});
    auto& ticker =
        Widget::Make<XUIPanelTickerTape>(*Assets::Load<SceneObject>("templates/social/TickerTape.json"), ui.root->GetTransform());
    // Lets the message get under way before the measuring starts.
    for (int i = 0; i < 10; ++i)
        World::Frame(0.01f);
    // The manager's work in a frame counts along with the tape's. The temporary vector lives until
    // the call returns, so the span over it stays valid.
    MeasureComponents(state, std::vector<Component*>{&ticker, TickerTapeManager::Instance()});
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(TickerFrame)->ArgName("components")->Arg(Tested)->Arg(Components);
const SpeedGoal runningNews("A frame in which news run across the map", "TickerFrame/components:0", "30 idle components",
                            "TickerFrame/components:1");

} // namespace
