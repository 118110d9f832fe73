/*
 * Measures how long a hundred card thumbnails take to be made and filled, and how long filling
 * them again takes. Both benchmarks build the same fixture, which loads the sample catalogue, the
 * texts and one template; Make must run before Fill, since Fill goes through the thumbnails made
 * so far. The first benchmark times Make and Fill together, the second one only refills.
 */
#include "cards/CardDefinitionManager.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/cards/XUIMiniCard.h"
#include "player/MetaCard.h"
#include "standin/CardContent.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/text/TextManager.h"

namespace
{

/// Cards of all kinds that thumbnails show.
SharedCards MakeCards(std::size_t count)
{
    // Ids are added seven at a time, so the list overshoots and is cut: for 101 it grows to 105.
    // The running number in iID keeps cards with the same fID apart.
    SharedCards cards;
    while (cards.size() < count)
        for (const char* id :
             {"perkCalm_1_0", "weaponRifle", "commodityCash", "perkFocus_2_4", "squadMila_1_0", "bltskinFrost", "miscChest_1_0"})
            cards.push_back(std::make_shared<const MetaCard>(MetaCard{.fID = id, .iID = MetaID(fmt::format("{}{}", id, cards.size()))}));
    cards.resize(count);
    return cards;
}

/// A hundred thumbnails, with their layout.
struct Thumbnails {
    Thumbnails()
    {
        Files::packageFolder = "sample";
        CardDefinitionManager::SetCatalogue(std::move(CardContent("sample/data").catalogue));
        TextManager::Init();
        original = Assets::Load<SceneObject>("templates/cards/MiniCard.json");
        // One more than there are thumbnails, because Fill(1) reads up to cards[100].
        cards = MakeCards(101);
    }
    ~Thumbnails() { Files::packageFolder.clear(); }

    void Make()
    {
        for (int i = 0; i < 100; ++i) {
            made.push_back(&Widget::Make<XUIMiniCard>(*original, stack.GetTransform()));
            made.back()->autoLoadImage = false;
        }
    }
    /// Each shows another card for another first one.
    void Fill(std::size_t first)
    {
        for (std::size_t i = 0; i < made.size(); ++i)
            made[i]->Populate(cards[i + first], true);
        World::Frame(0.01f);
    }

    // Must stand before stack, whose initialiser uses ui.root.
    const Interface ui;
    UIStackPanel& stack = UIElement::Create<UIStackPanel>(ui.root);
    Ref<SceneObject> original;
    SharedCards cards;
    std::vector<Ref<XUIMiniCard>> made;
};

// ---- Filled with other cards, they take at most 0.7 times as long as when they are made; with the same ones, at most a twentieth.

void MakeThumbnails(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        Thumbnails thumbnails;
        state.ResumeTiming();
        thumbnails.Make();
        thumbnails.Fill(0);
        state.PauseTiming();
        World::Reset();
        state.ResumeTiming();
    }
}
BENCHMARK(MakeThumbnails)->Unit(benchmark::kMicrosecond);

void FillThumbnails(benchmark::State& state)
{
    Thumbnails thumbnails;
    thumbnails.Make();
    thumbnails.Fill(0);
    std::size_t first = 0;
    for (auto _ : state) {
        // With others, first goes 1, 0, 1, and neighbouring cards differ in kind, so each
        // thumbnail changes its kind at every fill. Otherwise it stays 0 and the same cards come
        // again.
        first = state.range(0) ? 1 - first : 0;
        thumbnails.Fill(first);
    }
}
BENCHMARK(FillThumbnails)->ArgName("others")->Arg(true)->Arg(false)->Unit(benchmark::kMicrosecond);

} // namespace
