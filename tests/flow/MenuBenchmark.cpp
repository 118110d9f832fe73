/*
 * Measures the processor time it takes to open a shop of 100 rows from an empty map screen.
 * FirstVisit has the shop's template unloaded whenever the player is back on the map, while
 * GoingBack keeps it, so the two differ by what loading costs. Menus builds the files, registers
 * the screens and runs the menus up to the map. Visit() needs such an object to be alive, as it
 * reaches the menus through static functions.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/Image.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "tests/content/game/InstalledPack.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"

namespace
{

using enum MenuModes;

class BootScreen final : public MenuMode
{
public:
    void Begin(int /*prevMode*/) override
    {
        // Asks for the next mode at once, so the constructor of Menus can wait for booted.
        MenuController::TransitionToMode(booted);
        MenuController::Activate(true);
    }

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"Assets/Empty.prefab"}; }
};

class MapScreen final : public MenuMode
{
protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"Assets/Empty.prefab"}; }
};

class ShopScreen final : public MenuMode
{
protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"Shop/Shop.prefab"}; }
};

/// A list of goods, with pictures, names and prices.
std::string MakeShop()
{
    // Objects name their parent by number: "p" refers to an "i". The frame of the shop uses 1 to
    // 5.
    std::string objects = R"({"n": "Shop", "i": 1}, {"n": "UIRoot:Shop", "i": 2, "p": 1, "c": [{"t": "UIRoot", "i": 3}]},
        {"n": "Rows", "i": 4, "p": 2, "c": [{"t": "UIStackPanel", "i": 5}]})";
    for (int row = 0; row < 100; ++row) {
        // Ten numbers per row, beginning above those of the frame: row 0 has 10 to 19, row 99 has
        // 1000 to 1009. No two objects share a number.
        const int id = 10 * (row + 1);
        // Doubled braces are fmt's way to write one brace of the JSON. Row 2 becomes "Sight 2" at
        // 300.
        objects += fmt::format(R"(,
            {{"n": "Row", "i": {0}, "p": 4, "c": [{{"t": "UIBorder", "i": {1}, "p": {{"fill": true}}}}]}},
            {{"n": "Cells", "i": {2}, "p": {0}, "c": [{{"t": "UIStackPanel", "i": {3}, "p": {{"orientation": "Horizontal"}}}}]}},
            {{"n": "Picture", "i": {4}, "p": {2}, "c": [{{"t": "UIImage", "i": {5}, "p": {{"type": "Material", "imageMaterial": "Shop/Goods.json"}}}}]}},
            {{"n": "Name", "i": {6}, "p": {2}, "c": [{{"t": "UITextBlock", "i": {7}, "p": {{"fontStyle": "Assets/Font.json", "text": "Sight {10}"}}}}]}},
            {{"n": "Price", "i": {8}, "p": {2}, "c": [{{"t": "UITextBlock", "i": {9}, "p": {{"fontStyle": "Assets/Font.json", "text": "{11}"}}}}]}})",
                               id, id + 1, id + 2, id + 3, id + 4, id + 5, id + 6, id + 7, id + 8, id + 9, row, 150 * row);
    }
    return fmt::format(R"({{"root": true, "g": [{}]}})", objects);
}

/// As large as screens mostly have one.
std::string MakePicture()
{
    // Four bytes for each of the 1024 * 1024 pixels.
    Image picture{1024, 1024, std::vector<std::uint8_t>(4 * 1024 * 1024)};
    // The square makes the bytes vary (byte 16 is 1, byte 32 is 4), so the PNG doesn't shrink to
    // almost nothing as one of a single colour would.
    for (std::size_t i = 0; i < picture.pixels.size(); ++i)
        picture.pixels[i] = static_cast<std::uint8_t>(i * i >> 8);
    return picture.EncodePng();
}

/// Menus with an empty screen and that of the shop.
class Menus
{
public:
    // The members below are set up before this body runs, so the screens are registered when the
    // controller is created. The files have to be written before Bind().
    explicit Menus(bool keepsScreens)
    {
        pack.WriteObject("Assets/Empty.prefab", "Empty");
        pack.Write("Assets/Font.json", R"({"class": "UIFontStyle", "font": {"name": "DejaVuSans"}})");
        pack.Write("Shop/Shop.prefab", MakeShop());
        pack.Write("Shop/Goods.json", R"({"class": "Material", "shader": "Zub/GUI/Transparent", "_MainTex": "Shop/Goods.png"})");
        pack.Write("Shop/Goods.png", MakePicture());
        pack.Bind();
        UIManager::Create();
        // Nothing stands behind the bar, so no other screen stays loaded while the map is shown.
        if (!keepsScreens)
            MetaConstsManager::metaConsts->uiModeCompatibilityOverridesH = {"map|"};
        SceneObject::Create("Controller", &SceneObject::Create("Menus").GetTransform()).AddComponent<MenuController>();
        MenuController::Instance();
        RunUntil(booted);
        GoTo(map);
    }

    static void GoTo(MenuModes mode)
    {
        MenuController::TransitionToMode(mode);
        RunUntil(mode);
        World::Frame(0.02f); // It shows.
    }

private:
    static void RunUntil(MenuModes mode)
    {
        // Gives up silently after 1000 frames, which is why Visit() checks the mode itself.
        for (int i = 0; i < 1000 && MenuController::GetMode() != mode; ++i)
            World::Frame(0.02f);
    }

    const InstalledPack pack{R"("Assets", "Shop")"};
    const MenuModeRegistration<BootScreen> bootScreen{boot};
    const MenuModeRegistration<MapScreen> mapScreen{map};
    const MenuModeRegistration<ShopScreen> shopScreen{armory};
};

void Visit(benchmark::State& state)
{
    // One visit before the measurement takes the costs that arise once. In GoingBack it also loads
    // the template that stays.
    Menus::GoTo(armory);
    Menus::GoTo(map);
    for (auto _ : state) {
        Menus::GoTo(armory);
        // The check and the way back to the map are not measured.
        state.PauseTiming();
        if (MenuController::GetMode() != armory || !MenuController::ModeUIRoot(armory))
            state.SkipWithError("The shop doesn't open.");
        Menus::GoTo(map);
        state.ResumeTiming();
    }
}

// ---- Going back to a screen whose template stayed loaded takes at most a tenth of the first visit.

void FirstVisit(benchmark::State& state)
{
    const Menus menus(false);
    Visit(state);
}
// Processor time of the whole process includes what other threads do to load the screen.
BENCHMARK(FirstVisit)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void GoingBack(benchmark::State& state)
{
    const Menus menus(true);
    Visit(state);
}
BENCHMARK(GoingBack)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

} // namespace
