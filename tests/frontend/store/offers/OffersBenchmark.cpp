#include <benchmark/benchmark.h>

#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "player/ProfileManager.h"
#include "sceneio/layouts/SceneDeserializer.h"
#include "server/ServerClock.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UIStackPanel.h"

/// Does nothing in each frame.
class OfferIdler final : public Component
{
    REFLECTED_OBJECT(OfferIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(OfferIdler, Component){};

namespace
{

using Place = OfferController::ControllerType;

/// The layouts of the sample, as the server sends them.
struct Shop {
    Shop()
    {
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
        const std::filesystem::path layouts = package.path / "data/Common/UI/Layouts";
        std::filesystem::create_directories(layouts);
        for (const auto& file : std::filesystem::directory_iterator("sample/built/templates/offers"))
            std::filesystem::copy(file, layouts);
        std::filesystem::create_directories(package.path / "data/Common/UI/Skins");
        Files::Replace(package.path / "data/Common/UI/Skins/Market.json", R"({"name": "Market"})");
    }

    OfferController& Add(const MetaOffer& offer)
    {
        const auto making = World::StartTask(OfferController::CreateDynamicUI(Place::Panel, OfferItemData("Offer", offer), &page));
        while (making.IsRunning())
            World::Frame(0.001f);
        return **making.GetResult();
    }

    Interface ui;
    const TemporaryPackageFolder package;
    UIStackPanel& page = UIElement::Create<UIStackPanel>();
};

// ---- The second panel of a layout takes at most a third of the time of the first.

void MakePanel(benchmark::State& state)
{
    Shop shop;
    const MetaOffer offer{.iD = "a", .cost = "commodityHard:5", .meta = "pl:OfferPanel"};
    shop.page.DestroyChild(shop.Add(offer).GetUIRoot()); // From here on there is one to copy.
    for (auto _ : state) {
        if (state.range(0) == 0)
            ClearOfferLayouts();
        OfferController& panel = shop.Add(offer);
        state.PauseTiming();
        shop.page.DestroyChild(panel.GetUIRoot()); // Or each frame would take longer than the last.
        SceneDeserializer::DestroyCachedLayout();
        state.ResumeTiming();
    }
    World::Reset();
}
BENCHMARK(MakePanel)->ArgName("isSecond")->Arg(0)->Arg(1)->Iterations(100)->Unit(benchmark::kMillisecond);
const SpeedGoal secondPanel("A layout's second panel", "MakePanel/isSecond:1", "its first", "MakePanel/isSecond:0", 1 / 3.);

// ---- A frame of 30 offers in which nothing changes takes at most as long as one of 300 idle components, and no memory, however many
// weapons the player has.

void IdleFrame(benchmark::State& state)
{
    Shop shop;
    ServerClock::SetServerTime(ServerClock::GetServerTime());
    std::vector<Component*> components;
    if (state.range(0) == 0)
        for (int i = 0; i < 300; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<OfferIdler>());
    for (int i = 0; i < state.range(0); ++i)
        ProfileManager::Instance()->AddCard({.fID = fmt::format("weapon{}", i), .iID = MetaID(fmt::format("weapon{}", i))});
    for (int i = 0; state.range(0) != 0 && i < 30; ++i)
        components.push_back(&shop.Add({.iD = ToText(i), .cost = "commodityHard:5", .meta = "pl:OfferPanel,av:0"}));
    if (state.range(0) != 0)
        components.push_back(DynamicOfferManager::Instance());
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
    });
    World::Reset();
}
BENCHMARK(IdleFrame)->ArgName("weapons")->Arg(0)->Arg(1)->Arg(200);
const SpeedGoal quietOffers("A quiet frame of 30 offers", "IdleFrame/weapons:1", "300 idle components", "IdleFrame/weapons:0");
const SpeedGoal offersBesideWeapons("The same for who has 200 weapons", "IdleFrame/weapons:200", "300 idle components",
                                    "IdleFrame/weapons:0");

} // namespace
