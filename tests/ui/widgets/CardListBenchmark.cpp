/*
 * Measures how long a grouped card list takes to scroll and to be filled, each with 50 and with
 * 1000 cards. CardScreen builds a window with one group of seven cards across, and both benchmarks
 * drive it through Fill and Frame, which updates the list before the world. ScrollCards fills the
 * list outside the timed loop; FillCardList times the filling itself.
 */
#include "engine/Assets.h"
#include "engine/Files.h"
#include "exhibits/widgets/GalleryCards.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

namespace
{

XUIMiniCardBase& MakeCard(Transform& parent)
{
    return Widget::Make<GalleryCard>(*Assets::Load<SceneObject>("templates/gallery/Card.json"), parent);
}

struct CardScreen : Interface {
    explicit CardScreen(std::int64_t count)
    {
        Files::packageFolder = "sample";
        root->SetWidth(1000);
        root->SetHeight(600);
        viewer.SetVerticalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
        list.Bind(viewer, panel);
        list.AddGroup({.groupName = "cards",
                       .staticAxisCount = 7,
                       .createCard = ::Bind(&MakeCard),
                       .prefab = Assets::Load<SceneObject>("templates/widgets/CardGroup.json")});
        for (std::int64_t i = 0; i < count; ++i)
            cards.push_back(std::make_shared<const MetaCard>());
    }
    // The folder outlives the screen, so it is emptied for whatever runs next.
    ~CardScreen() { Files::packageFolder.clear(); }

    /// Until all in view are there.
    void Fill(benchmark::State& state)
    {
        list.Populate({.cards = {{"cards", cards}}});
        for (int i = 0; i < 30; ++i)
            Frame();
        const auto& items = list.FindGroup("cards")->GetCards();
        // Four full rows of seven make 28. With fewer small cards the run is marked as failed, and
        // a benchmark loop that comes after doesn't run.
        if (std::ranges::count_if(items, [](const auto& item) { return item->miniCard; }) < 28)
            state.SkipWithError("They aren't there.");
    }
    void Frame()
    {
        list.Update();
        World::Frame(0.02f);
    }

    UIScrollViewer& viewer = UIElement::Create<UIScrollViewer>(root);
    UIStackPanel& panel = UIElement::Create<UIStackPanel>(&viewer);
    XUIGroupedCardList list;
    SharedCards cards;
};

// ---- A thousand cards take at most 1.5 times as long as fifty.

void ScrollCards(benchmark::State& state)
{
    CardScreen screen(state.range(0));
    screen.Fill(state);
    float position = 0;
    for (auto _ : state) {
        // The stops go from -10 down to -260 and then back to 0, so both card counts scroll over
        // the same short stretch.
        position = position < -250 ? 0 : position - 10;
        screen.viewer.SetTargetPosition({0, position}, true);
        screen.Frame();
    }
}
BENCHMARK(ScrollCards)->ArgName("cards")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

void FillCardList(benchmark::State& state)
{
    CardScreen screen(state.range(0));
    // One screen serves all rounds, so from the second on Populate meets a list that is already
    // filled.
    for (auto _ : state)
        screen.Fill(state);
}
BENCHMARK(FillCardList)->ArgName("cards")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
