#include "engine/Assets.h"
#include "engine/Files.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"

namespace
{

/// Without a picture.
class PlainCard final : public XUIMiniCardBase
{
    REFLECTED_OBJECT(PlainCard)

public:
    void Setup(const SharedCard& /*card*/, float width, const Actions& /*actions*/) override
    {
        GetUIElement().SetWidth(width);
        GetUIElement().SetHeight(width);
    }
};
DESCRIBE(PlainCard, XUIMiniCardBase){};

XUIMiniCardBase& MakeCard(Transform& parent)
{
    SceneObject& object = SceneObject::Create("Card", &parent);
    object.AddComponent<UIButton>();
    return object.AddComponent<PlainCard>();
}

struct CardScreen : Interface {
    explicit CardScreen(std::int64_t count)
    {
        Files::packageFolder = "sample";
        viewer.SetVerticalScrollBarVisibility(UIScrollViewer::ScrollBarVisibilityType::Hidden);
        list.Bind(viewer, panel);
        list.AddGroup({.groupName = "cards",
                       .staticAxisCount = 7,
                       .createCard = ::Bind(&MakeCard),
                       .prefab = Assets::Load<SceneObject>("templates/widgets/CardGroup.json")});
        for (std::int64_t i = 0; i < count; ++i)
            cards.push_back(std::make_shared<const MetaCard>());
    }
    ~CardScreen() { Files::packageFolder.clear(); }

    void Fill()
    {
        list.Populate({.cards = {{"cards", cards}}});
        for (int i = 0; i < 30; ++i) // Until all in view are there.
            Frame();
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
    screen.Fill();
    float position = 0;
    for (auto _ : state) {
        position = position < -250 ? 0 : position - 10;
        screen.viewer.SetTargetPosition({0, position}, true);
        screen.Frame();
    }
}
BENCHMARK(ScrollCards)->ArgName("cards")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

void FillCardList(benchmark::State& state)
{
    CardScreen screen(state.range(0));
    for (auto _ : state)
        screen.Fill();
}
BENCHMARK(FillCardList)->ArgName("cards")->Arg(50)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
