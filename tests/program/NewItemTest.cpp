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
        if (!Window::IsOpen())
            Window::Open("Test", 160, 96, Window::Place::Offscreen);
        Screen::width = 1136;
        Screen::height = 640;
        WriteDataFile("Purchase.JSON", R"([{"id": "heavy", "items": ["weaponRifleHeavy"], "costs": ["commodityCash:0"]},
            {"id": "rifles", "items": ["weaponRifle:2"], "costs": ["commodityCash:0"]},
            {"id": "skins", "items": ["bltskinTracer", "wpnskinMeadow"], "costs": ["commodityCash:0"]}])");
        const std::filesystem::path newPlayer = serverFolder.path / "content/server/NewPlayer.json";
        std::string player = Files::Read(newPlayer).value();
        player.replace(player.find("{"), 1, R"({"missionStats": {"mdeRifle": {"Hash": "mdeRifle", "StageData": {"1": {"o": 1, "w": 1}, "2": {"o": 1, "w": 1}}}},)");
        Files::ReplaceInCache(newPlayer, player);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }
    ~NewItemTest() override
    {
        Screen::width = 1280;
        Screen::height = 720;
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
    }
    static void Shot(const std::string& name)
    {
        auto& target = World::CreateAsset<RenderTexture>(Screen::width, Screen::height);
        for (Camera* camera : Camera::GetEnabled())
            camera->target = &target;
        World::Frame(0);
        Files::Replace("/tmp/r2/" + name + ".png", target.ReadPixels().EncodePng());
        for (Camera* camera : Camera::GetEnabled())
            camera->target = nullptr;
    }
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
        const auto buying = World::StartTask(Buy(item));
        for (int i = 0; i < 400 && !Find(); ++i) {
            if (auto* dialog = World::FindObject<ModalDialog_CardReward_V2>())
                dialog->ForceNextCard();
            World::Frame(0.02f);
        }
        ASSERT_TRUE(Find()) << item;
        Run(0.6f);
        Shot(fmt::format("new{}a", n));
        Run(1.5f);
        Shot(fmt::format("new{}b", n));
        Run(2.5f);
        Shot(fmt::format("new{}c", n));
        for (int i = 0; i < 400 && Find(); ++i) {
            Press(KeyCode::Escape);
            Run(0.2f);
        }
        EXPECT_FALSE(buying.IsRunning());
        ++n;
    }
}

TEST_F(NewItemTest, ScratchBar)
{
    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    Run(1);
    Shot("bar0");
    auto* bar = World::FindObject<XUIStarBar>();
    ASSERT_TRUE(bar);
    ASSERT_TRUE(bar->GetRewardUI());
    Touch(bar->GetRewardUI()->GetSceneObject());
    Run(0.5f);
    Shot("bar1");
    auto* popup = World::FindObject<ModalDialog_StarBarPopup>();
    ASSERT_TRUE(popup);
    Touch(popup->buttonAction->GetSceneObject());
    Run(2);
    Shot("bar2");
    while (auto* dialog = World::FindObject<ModalDialog_CardReward_V2>()) {
        dialog->ForceNextCard();
        Run(0.1f);
    }
    Run(1);
    Shot("bar3");
}

} // namespace
