/*
 * Walks through the screens that show new items, prizes and star rewards, and writes pictures of
 * them as PNG files to be looked at. The fixture prepares free purchases and a player with two
 * missions behind him, then starts the program and waits for the map. Each test opens its dialogs,
 * lets time run and takes pictures between the steps. Its checks are mainly that a dialog appears
 * and that its task ends, and the fixture's end demands a log without errors.
 */
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/web/WebRequest.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "frontend/rewards/ModalDialog_GachaChoosePrizes.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIBorder.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/cards/ModalDialog_StarBarPopup.h"
#include "flow/menus/MenuController.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/framework/controls/UIButton.h"

namespace
{

class NewItemTest : public ProgramTest
{
protected:
    NewItemTest()
    {
        // An open window is kept, so only the first of several tests opens one.
        if (!Window::IsOpen())
            Window::Open("Test", 160, 96, Window::Place::Offscreen);
        Screen::width = 1136;
        Screen::height = 640;
        // Everything costs 0, so the purchases don't depend on the player's cash. "rifles" gives
        // two of one weapon, and "skins" gives two different items.
        WriteDataFile("Purchase.JSON", R"([{"id": "heavy", "items": ["weaponRifleHeavy"], "costs": ["commodityCash:0"]},
            {"id": "rifles", "items": ["weaponRifle:2"], "costs": ["commodityCash:0"]},
            {"id": "skins", "items": ["bltskinTracer", "wpnskinMeadow"], "costs": ["commodityCash:0"]}])");
        const std::filesystem::path newPlayer = serverFolder.path / "content/server/NewPlayer.json";
        std::string player = Files::Read(newPlayer).value();
        // Only the first brace is replaced, by one that opens the object and adds missionStats
        // with a comma behind it. What the file held before follows as further members of the same
        // object.
        player.replace(player.find("{"), 1, R"({"missionStats": {"mdeRifle": {"Hash": "mdeRifle", "StageData": {"1": {"o": 1, "w": 1}, "2": {"o": 1, "w": 1}}}},)");
        Files::ReplaceInCache(newPlayer, player);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }
    ~NewItemTest() override
    {
        // The screen's size is shared by the whole process, so it is set back for the tests that
        // come later.
        Screen::width = 1280;
        Screen::height = 720;
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }
    static void Shot(const std::string& name)
    {
        auto& target = World::CreateAsset<RenderTexture>(Screen::width, Screen::height);
        // All enabled cameras draw into one texture for a single frame of no length, so taking a
        // picture doesn't move the animation on. Afterwards their target is cleared, not set to
        // what it was before.
        for (Camera* camera : Camera::GetEnabled())
            camera->target = &target;
        World::Frame(0);
        Files::Replace("/tmp/r2/" + name + ".png", target.ReadPixels().EncodePng());
        for (Camera* camera : Camera::GetEnabled())
            camera->target = nullptr;
    }
    // The item is taken by value, as the task outlives the call and may still need it after
    // waiting. A failed purchase shows nothing and gives false.
    static Task<bool> Buy(std::string item)
    {
        const auto rewards = co_await Obtain({.request = Bind([item] { return RequestPurchaseItem(item); })});
        if (rewards)
            co_await ShowRewards({.packs = *rewards});
        co_return rewards.has_value();
    }
    static ModalDialog_NewItem* Find() { return World::FindObject<ModalDialog_NewItem>(); }
    const LogCapture log;
};

TEST_F(NewItemTest, Scratch)
{
    int n = 0;
    for (const char* item : {"heavy", "rifles", "skins"}) {
        // The task only gets on while frames run. Up to 400 frames of 0.02 s give it 8 s to bring
        // up the dialog, and card rewards that come first are skipped.
        const auto buying = World::StartTask(Buy(item));
        for (int i = 0; i < 400 && !Find(); ++i) {
            if (auto* dialog = World::FindObject<ModalDialog_CardReward_V2>())
                dialog->ForceNextCard();
            World::Frame(0.02f);
        }
        ASSERT_TRUE(Find()) << item;
        // The pictures are taken about 0.6, 2.1 and 4.6 s after the dialog was found. For "heavy"
        // they are new0a, new0b and new0c.
        Run(0.6f);
        Shot(fmt::format("new{}a", n));
        Run(1.5f);
        Shot(fmt::format("new{}b", n));
        Run(2.5f);
        Shot(fmt::format("new{}c", n));
        // The dialog is looked up anew in each round, as a key press may have closed it. Buying
        // has to be over once it is gone, since Buy waits for ShowRewards.
        for (int i = 0; i < 400 && Find(); ++i) {
            Press(KeyCode::Escape);
            Run(0.2f);
        }
        EXPECT_FALSE(buying.IsRunning());
        ++n;
    }
}

TEST_F(NewItemTest, Scratch3D)
{
    MenuController::TransitionToMode(MenuModes::challenge_B);
    ASSERT_TRUE(AwaitMode(MenuModes::challenge_B));
    const auto asset = AssetManager::LoadAsset("templates/cards/Reward3D.json", false);
    ASSERT_TRUE(AwaitThat([&] { return asset->Loaded(); }));
    // The asset is asked for only after it has loaded, and is then the pattern for all the panels.
    const auto* original = asset->GetAsset<SceneObject>();
    ASSERT_TRUE(original);
    auto& root = *World::FindSceneObject("UIRoot:Cards");
    auto& grid = UIElement::Create<UIGrid>(root.GetComponentInChildren<UIGrid>());
    grid.SetRowSpan(4);
    auto& ground = UIElement::Create<UIBorder>(&grid);
    grid.SetZIndex(50);
    ground.SetVertexColour({0.1f, 0.1f, 0.15f, 1});
    ground.SetFill(true);
    ground.SetColumnSpan(4);
    ground.SetRowSpan(2);
    grid.SetColumnDefinitions({{}, {}, {}, {}});
    grid.SetRowDefinitions({{}, {}});
    int i = 0;
    std::vector<XUIPanelReward3D*> panels;
    for (const char* id : {"commodityCash:250", "perkCalm_1_0", "squadMila_1_0", "weaponRifle", "weaponPistol", "bltskinTracer", "wpnskinMeadow", "perkFocus_1_0"}) {
        auto& panel = Widget::Make<XUIPanelReward3D>(*original, grid.GetTransform());
        auto& element = panel.GetSceneObject().RequireComponent<UIElement>();
        grid.AddChild(&element);
        // Fills the four columns row by row: the sixth item, i = 5, goes to column 1 of row 1.
        element.SetColumn(std::uint16_t(i % 4));
        element.SetRow(std::uint16_t(i / 4));
        // The filter is switched off for three kinds on the first seven panels. The eighth, a
        // perk, keeps its setting, so both looks are in one picture.
        if (i < 7)
            for (const char* kind : {"commodity", "perk", "squad"})
                panel.UpdateShowAsCardFilter(kind, false);
        panel.Populate(id);
        panels.push_back(&panel);
        ++i;
    }
    ASSERT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    Run(1);
    Shot("v3d");
    for (auto* panel : panels)
        panel->CleanUp();
}

TEST_F(NewItemTest, ScratchGacha)
{
    ModalDialog_GachaPrizes::ShowPacks({.packs = {"Supply"}, .highestRegion = 1, .exclusiveItems = {"perkCalm_1_0"}, .chance = ModalDialog_GachaPrizes::Chance::Flat});
    Run(2);
    Shot("gacha0");
    Press(KeyCode::Escape);
    Run(0.5f);
    // The dialog runs as a task of its own, so the test can touch its buttons meanwhile and see at
    // the end whether it has returned.
    const auto choosing = World::StartTask(ModalDialog_GachaChoosePrizes::Present({.id = "packSupply", .rewards = {{"1", {"commodityCash:100", "perkCalm_1_0", "squadMila_1_0:2", "weaponRifle"}}}}));
    Run(0.5f);
    auto* dialog = World::FindObject<ModalDialog_GachaChoosePrizes>();
    ASSERT_TRUE(dialog);
    // Places are touched out of order, and place 1 follows below. That makes four touches, as many
    // as there are rewards.
    for (int i : {0, 4, 2}) {
        Touch(dialog->buttonPlaces[i]->GetSceneObject());
        Run(0.5f);
    }
    Run(1);
    Shot("gacha1");
    Touch(dialog->buttonPlaces[1]->GetSceneObject());
    Run(1);
    Shot("gacha2");
    Touch(dialog->buttonCollect->GetSceneObject());
    Run(1);
    Shot("gacha3");
    for (int i = 0; i < 400 && choosing.IsRunning(); ++i) {
        Press(KeyCode::Escape);
        Run(0.2f);
    }
    EXPECT_FALSE(choosing.IsRunning());
}

TEST_F(NewItemTest, ScratchBar)
{
    MenuController::TransitionToMode(MenuModes::challenge_B);
    ASSERT_TRUE(AwaitMode(MenuModes::challenge_B));
    Run(1);
    Shot("bar0");
    auto* bar = World::FindObject<XUIStarBar>();
    ASSERT_TRUE(bar);
    // The reward's button is touched next, so it is checked separately from the bar.
    ASSERT_TRUE(bar->GetRewardUI());
    Touch(bar->GetRewardUI()->GetSceneObject());
    Run(0.5f);
    Shot("bar1");
    auto* popup = World::FindObject<ModalDialog_StarBarPopup>();
    ASSERT_TRUE(popup);
    Touch(popup->buttonAction->GetSceneObject());
    Run(2);
    Shot("bar2");
    // Goes on until no card dialog is found. Time has to pass in each round, so that one can close
    // and another open.
    while (auto* dialog = World::FindObject<ModalDialog_CardReward_V2>()) {
        dialog->ForceNextCard();
        Run(0.1f);
    }
    Run(1);
    Shot("bar3");
}

} // namespace
