/*
 * Measures how fast the shop reacts and sets a speed goal for each of two cases. One benchmark
 * scrolls a row of 10 or 30 purchase panels a little further in each frame. The other boots the
 * program and times one or two visits to the same page with a clock of its own. The goals refer to
 * the runs by their benchmark names, which are built from function, argument name and value, so a
 * change to one of these has to be made in the goal as well.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "frontend/store/XUIPanelPurchaseCommodity.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "tests/SpeedGoals.h"
#include "tests/support/ProgramTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/TextManager.h"

namespace
{

// ---- A frame in which a page of 30 panels scrolls takes at most 1.5 times as long as one with 10.

void ScrollPage(benchmark::State& state)
{
    const Interface ui;
    Files::packageFolder = "sample";
    TextManager::Init();
    auto& viewer = UIElement::Create<UIScrollViewer>(ui.root);
    viewer.SetVerticalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Disabled);
    viewer.SetHorizontalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
    auto& list = UIElement::Create<UIStackPanel>(&viewer);
    list.SetOrientation(UIStackPanel::OrientationType::Horizontal);
    const Ref<SceneObject> original = Assets::Load<SceneObject>("templates/store/PurchaseCommodity.json");
    for (int i = 0; i < state.range(0); ++i)
        Widget::Make<XUIPanelPurchaseCommodity>(*original, list.GetTransform())
            .Populate("Cash", {.iD = "cash", .cost = "commodityHard:5", .rewards = {"commodityCash:1000"}});
    // Five frames pass before the measurement, so that what new panels do at first isn't counted.
    for (int frame = 0; frame < 5; ++frame)
        World::Frame(0.01f);
    float position = 0;
    for (auto _ : state) {
        // Goes 7, 14 and so on up to 504, which is above 500, so that 0 follows. No two frames in
        // a row have the same position, so the content moves in each.
        position = position > 500 ? 0 : position + 7;
        viewer.SetScrollPosition({position, 0});
        World::Frame(0.01f);
    }
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(ScrollPage)->ArgName("panels")->Arg(10)->Arg(30)->Unit(benchmark::kMicrosecond);
const SpeedGoal longPage("A frame in which a page of 30 panels scrolls", "ScrollPage/panels:30", "one with 10", "ScrollPage/panels:10",
                         1.5);

// ---- Who opens the shop on the same page again waits at most half as long as the first time.

class ShopVisits final : public ProgramTest
{
public:
    ShopVisits()
    {
        Start();
        AwaitMode(MenuModes::map);
        Run(1);
    }
    void TestBody() override {}

    /// Returns the seconds until the page shows.
    static double Visit(StoreType page)
    {
        const double start = Time::RealtimeSinceStart();
        World::StartTask(ShopServices::openShop(page, ""));
        do
            World::Frame(0.001f);
        while (UIHelper::IsWaitingForServer() || MenuOverlay_ShopFoldout::GetPage() != page);
        // Taken before the shop closes, as that and the half second after it aren't part of the
        // wait.
        const double time = Time::RealtimeSinceStart() - start;
        MenuOverlay_ShopFoldout::Leave();
        Run(0.5f);
        return time;
    }
};

enum { FirstVisit, SecondVisit };

void OpenShop(benchmark::State& state)
{
    for (auto _ : state) {
        // Each round gets a player of its own, since there is only one first visit for each.
        const ShopVisits player;
        const double first = ShopVisits::Visit(StoreType::Consumables_All);
        // Both runs make the first visit, but visit:1 makes a second one and reports only the time
        // of that.
        state.SetIterationTime(state.range(0) == FirstVisit ? first : ShopVisits::Visit(StoreType::Consumables_All));
    }
}
BENCHMARK(OpenShop)->ArgName("visit")->Arg(FirstVisit)->Arg(SecondVisit)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);
const SpeedGoal secondVisit("Opening the shop again", "OpenShop/visit:1", "the first time", "OpenShop/visit:0", 0.5);

} // namespace
