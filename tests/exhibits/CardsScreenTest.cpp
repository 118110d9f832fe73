/*
 * Opens the screen with the player's cards and checks its thumbnails, upgrades, boosts and supply
 * drops by touching them. The screen follows the profile, so tests change that through requests or
 * AddCard and then let frames pass before they look. Open goes there from the map, where the
 * fixture waits after the start. Thumbnails and dialogs come and go, so most are looked up at the
 * moment they are needed. The captured log shows whether errors were written on the way.
 */
#include "cards/CardUIStateManager.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/input/Input.h"
#include "engine/web/WebRequest.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardPreview.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cards/XUIMiniCardV.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "frontend/cards/XUIPanelLootDropMini.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_MiniCardOptions.h"
#include "frontend/rewards/ModalDialog_PurchaseGoldSquare.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/options/XUICountdown.h"
#include "ui/widgets/pictures/CardMaterialManager.h"

namespace
{

/// The player looks at his cards.
class CardsScreenTest : public ProgramTest
{
protected:
    CardsScreenTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    static void Open()
    {
        MenuController::TransitionToMode(MenuModes::sampleCards);
        ASSERT_TRUE(AwaitMode(MenuModes::sampleCards));
    }
    // Gives the first thumbnail of that kind, looked up at each call, since the screen may have
    // replaced the one from before.
    static XUIMiniCardV& GetPerk() { return *World::FindSceneObject("Stack Panel: Cards")->GetComponentInChildren<XUIMiniCardV>(); }
    static Texture* GetTexture(const Material* material) { return material ? material->GetTexture("_MainTex") : nullptr; }
    static void Scroll(float y) { World::FindSceneObject("Player Cards")->RequireComponent<UIScrollViewer>().SetScrollPosition({0, y}); }

    /// Of all thumbnails of that kind, which are in view there.
    template<class Thumbnail>
    static void ExpectPictures(float y)
    {
        Scroll(y);
        // Gives the thumbnails that have just come into view time to ask for their pictures.
        Run(2);
        const auto thumbnails = World::FindSceneObject("Stack Panel: Cards")->GetComponentsInChildren<Thumbnail>();
        EXPECT_GE(thumbnails.size(), 3);
        for (const Thumbnail* each : thumbnails) {
            ASSERT_TRUE(each->GetMetaCard());
            const std::string path = CardLook::Of(each->GetMetaCard()).picture + ".json";
            const auto picture = CardMaterialManager::Instance()->LoadAsset(path, CardMaterialManager::CardGFXType::Large);
            // The picture may still be loading; its texture is what the thumbnail is compared
            // with, not the material itself.
            ASSERT_TRUE(AwaitThat([&] { return picture->GetAsset<Material>() != nullptr; }));
            EXPECT_EQ(GetTexture(each->uiImageCard->GetImageMaterial()), GetTexture(picture->GetAsset<Material>())) << path;
            EXPECT_EQ(each->uiImageCard->GetVisibility(), UIElement::VisibilityType::Visible) << path;
        }
    }

    const LogCapture log;
};

TEST_F(CardsScreenTest, EachCardEndsWithItsOwnPictureAndLeavesNothingBehind)
{
    ProfileManager& player = *ProfileManager::Instance();
    // Unloads the pictures as well and runs a frame, so that what was given up is gone before
    // anything is counted.
    const auto leave = [] {
        Touch("Button: Back");
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(0.1f);
        CardMaterialManager::Instance()->UnloadAllAssets();
        World::Frame(0);
    };
    const auto countObjects = [] { return World::FindAllLoaded<SceneObject>().size(); };
    // The first visit only creates what is made once and then kept, so that this doesn't count as
    // left behind later.
    Open();
    Run(2);
    leave();
    const auto before = countObjects();

    Open();
    for (int round = 0; round < 8; ++round) { // Pictures come one by one, so these don't wait for them.
        Scroll(round % 2 ? 0 : -500);
        // Goes through a copy of the list, because AddCard changes the player's cards during the
        // loop.
        for (const SharedCard& card : SharedCards(player.GetCards())) {
            // The card is shared with others, so a copy gets the new ID and takes its place.
            MetaCard changed = *card;
            if (changed.fID.starts_with("perkCalm"))
                changed.fID = round % 2 ? "perkCalm_1_0" : "perkCalm_2_0";
            // Otto keeps his picture, while the other squad cards take turns between two, faster
            // than the pictures can load.
            if (changed.fID.starts_with("squad") && !changed.fID.starts_with("squadOtto"))
                changed.fID = round % 2 ? "squadRandall_1_0" : "squadJun_1_0";
            player.AddCard(std::move(changed));
        }
        World::Frame(0.02f);
        World::Frame(0.02f);
    }
    // Round 7 was the last and an odd one, so the thumbnails must show perkCalm_1_0 and
    // squadRandall_1_0 and no late picture from the round before.
    ExpectPictures<XUIMiniCardV>(0);
    ExpectPictures<XUIMiniCard>(-5000);
    leave();
    EXPECT_EQ(countObjects(), before);
    for (const SharedCard& card : player.GetCards()) {
        const auto picture = AssetManager::FindAsset(CardLook::Of(card).picture + ".json");
        EXPECT_FALSE(picture && picture->Asset()) << card->fID;
    }
}

TEST_F(CardsScreenTest, AnUpgradeShowsAtOnceAndATapOpensTheCard)
{
    // Marks the card as new before the screen opens; the mark is checked further down and has to
    // go with the tap.
    CardUIStateManager::Instance()->AddNewCard(*ProfileManager::Instance()->FindCard("perkCalm_1_0"));
    Open();
    // The task outlives the lambda it comes from, so the lambda must not capture anything. The
    // purchase brings the second copy that the upgrade needs.
    World::StartTask([]() -> Task<> { co_await RequestPurchaseItem("perkCalm"); }());
    EXPECT_TRUE(
        AwaitThat([] { return GetPerk().cardProgressBarUI != nullptr && ProfileManager::Instance()->Commodity("perkCalm_1_0") == 2; }));
    Run(0.5f);
    const auto countStars = [] {
        // A star that has been reached is drawn in the colour cW: none before the upgrade and one
        // after it.
        return std::ranges::count_if(GetPerk().starsUI->uiImageStars,
                                     [](const auto& star) { return star->GetVertexColour() == UIPalette::cW; });
    };
    EXPECT_EQ(countStars(), 0);
    Touch("Purchase Button: Upgrade");
    EXPECT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_CardLevelUp>() != nullptr; }));
    Run(0.5f);
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); })) << "The new rank has a reward.";
    // Pushes on through the rewards until no such dialog is left, since one would cover the card
    // that is tapped below.
    while (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>()) {
        rewards->ForceNextCard();
        Run(0.1f);
    }
    EXPECT_EQ(countStars(), 1);
    EXPECT_EQ(GetPerk().GetMetaCard()->fID, "perkCalm_2_0");

    SharedCard opened;
    // Replaces what is called to show a card, so the tap only hands the card over. The comparison
    // is between pointers: it has to be the same card and not just an equal one.
    CardPreview::show = Bind([&opened](const CardPreview& preview) { opened = preview.card; });
    EXPECT_EQ(GetPerk().uiGridNew->GetVisibility(), UIElement::VisibilityType::Visible);
    Touch(GetPerk().GetSceneObject());
    EXPECT_EQ(opened, GetPerk().GetMetaCard());
    EXPECT_EQ(GetPerk().uiGridNew->GetVisibility(), UIElement::VisibilityType::Collapsed) << "He has looked at it.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(CardsScreenTest, APerkThatIsHeldOffersBoosts)
{
    World::StartTask([]() -> Task<> { co_await RequestPurchaseItem("crystals5"); }()); // Who has never had any sees no boosts.
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->Crystals() == 5; }));
    Open();
    const UIElement& thumbnail = GetPerk().GetUIElement();
    // The thumbnail is placed in the world, so the camera of its own UI has to turn that into a
    // point on the screen.
    const Vector3 point = thumbnail.GetRoot()->GetActiveCamera()->WorldToScreen(thumbnail.GetTransform().GetPosition());
    Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = TouchPhase::Began});
    // The finger stays down for a second at the same point, which makes it a hold rather than a
    // tap or a scroll.
    Run(1);
    Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = TouchPhase::Ended});
    Run(0.5f);
    const auto* options = World::FindObject<ModalDialog_MiniCardOptions>();
    ASSERT_TRUE(options);
    Touch(options->buttonOptions[1]->GetSceneObject());
    Run(1);
    const auto* boost = World::FindObject<ModalDialog_PurchaseGoldSquare>();
    ASSERT_TRUE(boost);
    // Button 1 of the options has to lead to slot 1.
    EXPECT_EQ(boost->payload.slotIndex, 1);
}

TEST_F(CardsScreenTest, SupplyDropsAreCollectedAndCountedDownTo)
{
    WriteDataFile("Gacha.JSON", R"([{"name": "Supply", "commodities": ["commodityCash:200"]}])");
    Open();
    const auto& panel = *World::FindObject<XUIPanelLootDropMini>();
    const LootDropManager& drops = *LootDropManager::Instance();
    // While drops are waiting, there is nothing to count down to; once all are collected, the
    // checks at the end expect the opposite.
    EXPECT_FALSE(panel.countdownAction->IsRunning());
    EXPECT_TRUE(panel.uiTextBlockPrompt->GetText().empty());
    EXPECT_EQ(panel.notificationWidget->uiTextBlockMain->GetText(), ToText(drops.GetChestCount()));
    // Takes one drop in each round and stops after the greatest possible number, even if the count
    // doesn't reach 0.
    for (int i = 0; i < LootDropManager::maxChestCount && drops.GetChestCount() > 0; ++i) {
        const auto count = drops.GetChestCount();
        Touch(panel.GetSceneObject());
        // Asking also acts: each time it pushes on a reward dialog that has opened, as the
        // collecting doesn't end while one waits for the player.
        ASSERT_TRUE(AwaitThat([&] {
            if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>()) {
                rewards->ForceNextCard();
                if (rewards->IsOffering()) { // He doesn't want to watch an advert for more.
                    Run(0.1f);
                    Touch(rewards->buttonSkipAd->GetSceneObject());
                }
            }
            // A lower count alone is not enough; the panel may still be holding back its refresh,
            // and the next touch has to wait for that.
            return drops.GetChestCount() < count && !drops.GetStallUIRefresh();
        }));
        Run(0.5f);
    }
    EXPECT_TRUE(panel.countdownAction->IsRunning());
    EXPECT_FALSE(panel.uiTextBlockPrompt->GetText().empty());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
