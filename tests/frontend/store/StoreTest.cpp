/*
 * Tests what happens when a player lacks something: energy, cash, diamonds or tokens. Tasks stand
 * for the questions the game asks, while the tests play the player, who touches buttons, watches
 * sample adverts or presses Escape. Then they compare the result of the task with what he owns.
 * Several tests let the server lose or decline messages, or boot the game in the middle of a
 * purchase, and expect that he pays exactly once for what he gets. Pictures of the dialogs are
 * compared at the end.
 */
#include "engine/Log.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "engine/platform/Preferences.h"
#include "exhibits/device/SampleAdNetwork.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/Obtain.h"
#include "frontend/chat/XUIBragButton.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/XUICardRewardDetails.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/ModalDialog_MissingEnergy.h"
#include "frontend/store/ModalDialog_PurchaseCommodityLite.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/XUIPanelPurchaseCommodity.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "platform/SettingsManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "tests/support/DeviceLocale.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/AdConsentPopup.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_PurchaseConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_PurchaseResource.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Zone = AdManager::Zone;
using Energy = ModalDialog_MissingEnergy;
using Shop = ModalDialog_PurchaseCommodityLite;

/// The player is on the map, and has agreed to adverts.
class StoreTest : public ScreenPictureTest
{
protected:
    StoreTest() : ScreenPictureTest(false)
    {
        Preferences::SetInt("ADS_CONSENT_GRANTED", 1);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        // Questions begin at the limit itself, so prices up to 99 diamonds go through. Tests that
        // want the question lower it.
        SettingsManager::Instance()->SetSpendLimit("commodityHard", 100); // He isn't asked whether he means it.
        EXPECT_TRUE(AwaitThat([] { return AdManager::Instance()->GetState(Zone::Energy) == AdvertState::Ready; }));
        Run(6); // What was looked at while it loaded is looked at again.
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    static std::int64_t GetAmount(std::string_view commodity) { return Player().Commodity(commodity); }
    /// The server takes it in the next moment.
    static bool Spend(std::string_view commodity, std::int64_t count)
    {
        // The card has to exist, since its identifier goes into the request. The result is true
        // only if a reply came and the server accepted it.
        const auto request = RequestConsume(Player().FindCard(commodity)->iID, static_cast<std::int32_t>(count));
        return AwaitThat([&] { return request->ResponseComplete(); }) && request->Acknowledge() == Outcome::Done;
    }
    template<class Dialog>
    static Dialog* Await()
    {
        // This name hides the Await that takes a request or a task, so the tests of this class
        // wait for those with AwaitThat. The dialog is looked up again after the pause, and the
        // result is null if it isn't open by then.
        AwaitThat([] { return ModalDialogPrefabBase::FindOpen<Dialog>() && !UIHelper::IsWaitingForServer(); });
        Run(0.5f);
        return ModalDialogPrefabBase::FindOpen<Dialog>();
    }
    /// Players see the offers in different orders.
    static XUIPanelPurchaseCommodity& FindTile(const Shop& shop, std::string_view cost)
    {
        for (XUIPanelPurchaseCommodity* tile : shop.GetSceneObject().GetComponentsInChildren<XUIPanelPurchaseCommodity>())
            if (tile->buttonPurchase->GetCost() == cost)
                return *tile;
        // Throws instead of returning null, so that tests can use the tile directly. Prices
        // identify the tiles, so two with the same price couldn't be told apart.
        throw std::runtime_error("There is no such offer.");
    }
    static void TouchButton(const Component& button) { Touch(button.GetSceneObject()); }
    static bool SeeRewards()
    {
        // Waits for the dialog to appear and then turns a card with each check until it closes.
        // The result is false if it never came or doesn't close, for instance because it offers an
        // advert and waits for an answer.
        return AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); }) && AwaitThat([] {
                   if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
                       rewards->ForceNextCard();
                   return !ModalDialog_CardReward_V2::IsActive();
               });
    }
    /// Whoever wanted something that the server declines is told.
    static void ReadRefusal()
    {
        EXPECT_TRUE(Await<ModalDialog_GenericConfirmation>());
        Press(KeyCode::Escape);
        Run(0.6f);
    }
    static bool AwaitAdvert(bool isShown)
    {
        // The object has to be loaded also while no film is shown, as it is used without a check.
        return AwaitThat([=] { return World::FindObject<SampleAdvert>()->IsShown() == isShown; });
    }
};

TEST_F(StoreTest, WhoLacksEnergyGetsSome)
{
    const LogCapture log;
    // Spends everything, so that even a mission that costs 1 point can't begin.
    ASSERT_TRUE(Spend("commodityEnergy", GetAmount("commodityEnergy")));
    const auto begin = [] { return World::StartTask(ShopServices::getEnergy("rifle", {"commodityEnergy:1"})); };
    const auto owned = [] { return static_cast<int>(Player().Energy()); };
    ASSERT_EQ(owned(), 0);

    // He leaves the film early, and gets nothing.
    auto starting = begin();
    auto* dialog = Await<Energy>();
    ASSERT_TRUE(dialog);
    TouchButton(*dialog->buttonAdvert);
    ASSERT_TRUE(AwaitAdvert(true));
    Run(0.5f);
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        const Vector2 cross = SampleAdvert::GetCross().GetCenter();
        // Touches count their height from the bottom, but the centre of the cross is given from
        // the top. On a screen 640 high, a cross at 40 is touched at 600.
        Input::Send(::Touch{.fingerId = 1, .position = {cross.x, float(Screen::height) - cross.y}, .phase = phase});
        // A frame between the two phases lets the game see the touch begin before it ends.
        World::Frame(0.01f);
    }
    ASSERT_TRUE(AwaitAdvert(false));
    EXPECT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_ToolTip>() != nullptr; }));
    EXPECT_EQ(owned(), 0);
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(0.5f);
    // Leaving the film early only closes the hint. The question about energy stays open, so the
    // same dialog can be used again below.
    ASSERT_TRUE(Energy::IsShowing());

    // He sees the next one, and the mission begins.
    ASSERT_TRUE(AwaitThat([] { return AdManager::Instance()->GetState(Zone::Energy) == AdvertState::Ready; }));
    TouchButton(*dialog->buttonAdvert);
    ASSERT_TRUE(AwaitAdvert(true));
    EXPECT_TRUE(AwaitThat([&] { return !starting.IsRunning(); }));
    EXPECT_EQ(starting.GetResult()->value(), 1);
    EXPECT_GE(owned(), 2);
    // A short pause before the textures are counted, so that what was given up can go. The size
    // stands for the pictures of the sample adverts.
    Run(0.1f);
    for (const Texture2D* texture : World::FindAllLoaded<Texture2D>())
        EXPECT_FALSE(texture->GetWidth() == 1136 && texture->GetHeight() == 640)
            << "Neither the pictures that he has seen nor those that wait take memory.";

    // Without a film he can buy one point, or as many as there is room for.
    ASSERT_TRUE(Spend("commodityEnergy", 2));
    MetaConstsManager::metaConsts->enableVideoAd = false;
    Run(6);
    const std::int64_t hard = Player().Hard();
    starting = begin();
    dialog = Await<Energy>();
    ASSERT_TRUE(dialog);
    // Without adverts the whole element collapses, so it takes no room in the dialog either.
    EXPECT_EQ(dialog->uiElementAdvert->GetVisibility(), UIElement::VisibilityType::Collapsed);
    TouchButton(*dialog->buttonBuySingle);
    EXPECT_TRUE(AwaitThat([&] { return !starting.IsRunning(); }));
    EXPECT_EQ(starting.GetResult()->value(), 1);
    EXPECT_EQ(Player().Hard(), hard - 1);

    // Gold pays for what an advert would bring, also where there are none.
    const std::int64_t before = Player().Hard();
    // The last argument makes him pay instead of watch. It costs 1 diamond and brings 3, so 50
    // would become 52.
    const auto paying = World::StartTask(AdManager::Instance()->Play(Zone::Hard, nullptr, true));
    EXPECT_TRUE(AwaitThat([&] { return !paying.IsRunning(); }));
    EXPECT_TRUE(*paying.GetResult());
    EXPECT_EQ(Player().Hard(), before - 1 + 3);

    // Who looks at it alone is told when there is no room for more.
    Run(1);
    // No mission waits for an answer here, so there is no task whose result could be checked. What
    // counts is the energy he has in the end.
    ShopServices::lookAtEnergy("commodityEnergy");
    dialog = Await<Energy>();
    ASSERT_TRUE(dialog);
    // The refill leads to 10 points, and the message that follows tells that there is no room for
    // more.
    TouchButton(*dialog->buttonBuyRefill);
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    EXPECT_EQ(owned(), 10);
    Run(0.5f);
    Touch("Button: Positive Action");
    Run(1);
    EXPECT_FALSE(UIRoot::IsModalActive());
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(StoreTest, AnAdvertBringsOneMorePack)
{
    // The extra pack is drawn from this file. With a single entry its content is certain, and the
    // last check can expect exactly 100 cash.
    WriteDataFile("Gacha.JSON", R"([{"name": "Supply", "commodities": ["commodityCash:100"]}])");
    using Dialog = ModalDialog_CardReward_V2;
    // Turns cards until the dialog offers the advert. The dialog may not exist yet at the first
    // checks, so it is tested for null each time.
    const auto turnAll = [] {
        AwaitThat([] {
            auto* dialog = World::FindObject<Dialog>();
            if (dialog)
                dialog->ForceNextCard();
            return dialog && dialog->IsOffering();
        });
        return Await<Dialog>();
    };
    const CardRewards drop{
        .packs = {{"1", {"commodityHard:1"}}}, .bragText = "TX_CARTELMESSAGE_Brag_SupplyDrop", .advertZone = "SupplyChestExtra"};
    auto showing = World::StartTask(ShowRewards(drop));
    Dialog* dialog = turnAll();
    ASSERT_TRUE(dialog);
    // Turning on would close a dialog that offers nothing. While the offer stands, it has to stay
    // open.
    dialog->ForceNextCard();
    Run(0.6f);
    ASSERT_TRUE(Dialog::IsActive()) << "A tap beside the buttons is no answer.";
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([&] { return !showing.IsRunning(); })) << "That means no.";

    showing = World::StartTask(ShowRewards(drop));
    // SeeRewards can only succeed if the dialog closes without waiting for an answer, which shows
    // that no offer was made.
    EXPECT_TRUE(SeeRewards()) << "He isn't asked twice.";
    // A single frame of 300 seconds passes the time after which the advert may be offered again.
    World::Frame(300);
    const std::int64_t cash = Player().Cash();
    showing = World::StartTask(ShowRewards(drop));
    dialog = turnAll();
    ASSERT_TRUE(dialog && AwaitThat([] { return AdManager::Instance()->GetState(Zone::SupplyChestExtra) == AdvertState::Ready; }));
    TouchButton(*dialog->buttonAdAction);
    ASSERT_TRUE(AwaitAdvert(true) && AwaitAdvert(false));
    // Goes on until the card of the new pack is shown, as it comes some time after the film.
    ASSERT_TRUE(AwaitThat([&] {
        dialog->ForceNextCard();
        return dialog->cardDetails->uiTextBlockCardName->GetText() == "Cash";
    }));
    EXPECT_EQ(dialog->cardDetails->buttonBrag->GetSceneObject().RequireComponent<UIElement>().GetVisibility(),
              UIElement::VisibilityType::Visible);
    EXPECT_TRUE(SeeRewards()) << "It's offered once.";
    EXPECT_EQ(Player().Cash(), cash + 100);
}

TEST_F(StoreTest, EachKindOfEnergyHasItsLookAndPrice)
{
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The price expected for the single purchase below is 7 diamonds, which is 2 + 5. Setting all
    // three lists alike lets one loop check each kind of energy.
    consts.energyCost = consts.eventEnergyCost = consts.pvpEnergyCost = {"commodityHard:2", "commodityHard:5"};
    const struct {
        const char* commodity;
        Color colour;
        // Points to a member, not to a value, so that each row can name the material that this
        // dialog holds for its kind.
        Ref<Material> Energy::* icon;
    } kinds[] = {{"commodityEnergy", UIPalette::cStB, &Energy::largeIconMaterial_Energy},
                 {"commodityEventEnergy", UIPalette::cStO, &Energy::largeIconMaterial_EventEnergy},
                 {"commodityPvPEnergy", UIPalette::cStG, &Energy::largeIconMaterial_PvPEnergy}};
    for (const auto& kind : kinds) {
        SCOPED_TRACE(kind.commodity);
        // Leaves 2 points, one less than the 3 that are asked for. He must have at least 2 at the
        // start.
        ASSERT_TRUE(Spend(kind.commodity, GetAmount(kind.commodity) - 2));
        const auto asking = World::StartTask(Energy::Ask({.commodity = kind.commodity, .cost = 3}));
        const auto* dialog = Await<Energy>();
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->uiImageWaitEnergy->GetAtlasSprite(), fmt::format("MET_{}", kind.commodity));
        EXPECT_EQ(dialog->uiLargeBatteryImages.front()->GetImageMaterial(), (dialog->*kind.icon).Get());
        EXPECT_EQ(CastTo<UIImage>(dialog->uiColouredElements.back().Get())->GetVertexColour(), kind.colour);
        EXPECT_EQ(dialog->buttonBuySingle->GetCost(), "commodityHard:7");
        // Only the third kind lets him play for fewer points, so the colour is enough to tell it
        // apart.
        const bool hasStakes = kind.colour == UIPalette::cStG;
        // With 2 points left, the picture for a stake of 2 is visible while those for 3 and for a
        // free one stay hidden.
        EXPECT_EQ(dialog->uiImagePvPCost2->GetIsVisibleInHierarchy(), hasStakes);
        EXPECT_FALSE(dialog->uiImagePvPCost3->GetIsVisibleInHierarchy() || dialog->uiTextBlockPvPCost1Free->GetIsVisibleInHierarchy());
        TouchButton(hasStakes ? *dialog->buttonPvP : *dialog->buttonWait);
        ASSERT_TRUE(AwaitThat([&] { return !asking.IsRunning(); }));
        // The stake button answers with the 2 points he has. Waiting gives no value, which counts
        // as 0 here.
        EXPECT_EQ(asking.GetResult()->value_or(0), hasStakes ? 2 : 0);
        Run(0.6f);
    }
}

TEST_F(StoreTest, NoShopOpensBehindADialog)
{
    // Without one, he can go there. What only diamonds are missing for isn't paid for, even if he could.
    const auto asking = World::StartTask(ModalDialog_PurchaseResource::Ask({"commodityHard:1"}, 1));
    ASSERT_TRUE(Await<ModalDialog_GenericConfirmation>());
    Touch("Button: Positive Action");
    ASSERT_TRUE(AwaitThat([] { return MenuOverlay_ShopFoldout::GetPage() == StoreType::Hard; }));
    // The question ends only when he comes back from the shop, and the answer is no, as he hasn't
    // agreed to pay.
    MenuOverlay_ShopFoldout::Leave();
    ASSERT_TRUE(AwaitThat([&] { return !asking.IsRunning(); }));
    EXPECT_FALSE(*asking.GetResult());

    // He lacks both currencies.
    ASSERT_TRUE(Spend("commodityHard", Player().Hard()));
    World::StartTask(ShopServices::openSmallShop(StoreType::Cash, ""));
    const auto* shop = Await<Shop>();
    ASSERT_TRUE(shop);
    Run(1);
    TouchButton(*FindTile(*shop, "commodityHard:5").buttonPurchase);
    ASSERT_TRUE(Await<ModalDialog_GenericConfirmation>());
    Touch("Button: Positive Action");
    Run(1);
    EXPECT_FALSE(MenuOverlay_ShopFoldout::IsOpen());
    // One dialog remains, the small shop. The question has closed and nothing has opened over it.
    EXPECT_EQ(UIRoot::GetActiveModalRoots().size(), 1);
}

/// Where the law wants that. The question lies above the dialog from which he wants to watch.
TEST_F(StoreTest, AsksAboutAdvertsBeforeTheFirst)
{
    BeginAnew();
    // The fixture has already stored his consent, so it has to go before the game starts again.
    Preferences::Delete("ADS_CONSENT_GRANTED");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Lasts until the end of the test, so the device counts as German while the advert is asked
    // for.
    const DeviceLocale locale{"de_DE"};
    ASSERT_TRUE(Spend("commodityEnergy", GetAmount("commodityEnergy")));
    const auto starting = World::StartTask(ShopServices::getEnergy("rifle", {"commodityEnergy:1"}));
    auto* dialog = Await<Energy>();
    ASSERT_TRUE(dialog);
    TouchButton(*dialog->buttonAdvert);
    const auto* question = World::FindObject<AdConsentPopup>();
    ASSERT_TRUE(question);
    ASSERT_TRUE(AwaitThat([&] { return question->window->IsActive(); }));
    Run(0.5f);
    // Escape may close neither the question nor the dialog below it, so the same dialog is
    // expected afterwards.
    Press(KeyCode::Escape);
    Run(0.5f);
    EXPECT_EQ(Await<Energy>(), dialog) << "He has to answer, and the dialog behind waits.";
    // Declining is an answer, too. The film still plays and the energy still comes.
    TouchButton(*question->buttonOptOut);
    EXPECT_TRUE(AdConsentPopup::IsAnswered());
    ASSERT_TRUE(AwaitAdvert(true));
    EXPECT_TRUE(AwaitThat([&] { return !starting.IsRunning(); }));
    EXPECT_EQ(starting.GetResult()->value(), 1);
}

TEST_F(StoreTest, WhoLacksCashBuysSomeAndThenTheWare)
{
    const LogCapture log;
    // A button of a dialog, so that it lies above the map.
    int bought = 0;
    // Both counters are captured by reference and have to live as long as the button can call its
    // handlers.
    int declined = 0;
    const auto asking =
        World::StartTask(ModalDialog_GenericConfirmation::Ask({.title = "Ware",
                                                               .prompts = {"Buy?"},
                                                               .purchaseCommodity = "commodityCash:2500",
                                                               .layout = ModalDialog_GenericConfirmation::Layout::Purchase}));
    Run(0.6f);
    auto& button = *ModalDialog_GenericConfirmation::GetInstance()->buttonPurchaseAction;
    button.onClick = Bind([&] { ++bought; });
    button.onCancel = Bind([&] { ++declined; });
    TouchButton(button);
    auto* shop = Await<Shop>();
    ASSERT_TRUE(shop);
    // Touching a ware he can't pay for counts as declined at first. The button then opens the shop
    // and stays in its asking state until that closes.
    EXPECT_EQ(declined, 1);
    EXPECT_TRUE(button.IsAsking()) << "The game stands still meanwhile.";

    ASSERT_EQ(shop->GetSceneObject().GetComponentsInChildren<XUIPanelPurchaseCommodity>().size(), 4) << "One is for a film.";
    // Both references are kept across the purchases below, so the tiles have to stay the same
    // objects when their offers change.
    XUIPanelPurchaseCommodity& usual = FindTile(*shop, "commodityHard:5");
    XUIPanelPurchaseCommodity& sale = FindTile(*shop, "commodityHard:12");
    const std::int64_t cash = Player().Cash();
    const std::int64_t hard = Player().Hard();
    // The purchase itself succeeds. What fails is the request for the next offers that follows it.
    SetFaults(R"({"faults": [{"message": "Offers", "error": "GracefulFail:Later", "times": 1}]})");
    Touch(usual.buttonPanel->GetSceneObject());
    ASSERT_TRUE(SeeRewards());
    EXPECT_EQ(Player().Cash(), cash + 1000);
    EXPECT_EQ(Player().Hard(), hard - 5);
    EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    EXPECT_TRUE(usual.IsShown()) << "It stays for sale, though the server hasn't said what comes next.";

    // The sale ends, and another offer takes its place.
    EXPECT_EQ(sale.uiElementBanner->GetVisibility(), UIElement::VisibilityType::Visible);
    // Lowers the limit below the price of 12, so that the sale asks first and can end while the
    // question is open.
    SettingsManager::Instance()->SetSpendLimit("commodityHard", 10);
    Touch(sale.buttonPanel->GetSceneObject());
    auto* confirmation = Await<ModalDialog_PurchaseConfirmation>();
    ASSERT_TRUE(confirmation);
    // The server jumps ahead by 125 seconds, which is past the end of the sale. The clock of the
    // game is set to match, or the tile would go on counting.
    SetFaults(R"({"secondsAhead": 125})");
    ServerClock::SetServerTime(server->GetTime());
    Run(1.5f);
    const auto last = RequestOfferClick("any"); // What was asked before is answered then, too.
    EXPECT_TRUE(AwaitThat([&] { return last->ResponseComplete(); }));
    Run(0.1f);
    TouchButton(*confirmation->buttonPurchase);
    // He agreed to the old offer after another one had taken its place. The server has to decline,
    // and not sell him the new one instead.
    EXPECT_TRUE(AwaitThat([&] { return sale.uiElementBanner->GetVisibility() == UIElement::VisibilityType::Hidden; }));
    Run(0.5f);
    ReadRefusal();
    EXPECT_EQ(Player().Hard(), hard - 5) << "He had agreed to more cash for it.";

    Touch(usual.buttonPanel->GetSceneObject());
    ASSERT_TRUE(SeeRewards());
    // Two purchases brought 2000 cash, and the ware costs 2500. The shop closes by itself once he
    // has enough, but the ware isn't bought until he touches the button again.
    EXPECT_TRUE(AwaitThat([&] { return !button.IsAsking(); })) << "He has enough now, and is back where he was.";
    EXPECT_EQ(bought, 0);
    TouchButton(button);
    EXPECT_EQ(bought, 1);
    // Its price changes while he thinks about it.
    ASSERT_TRUE(button.Show({.cost = "commodityHard:10"}));
    // The price of 10 reaches the limit set above, so a question comes. He then answers it for a
    // price that no longer holds, and nothing may be bought.
    TouchButton(button);
    confirmation = Await<ModalDialog_PurchaseConfirmation>();
    ASSERT_TRUE(confirmation);
    ASSERT_TRUE(button.Show({.cost = "commodityHard:20"}));
    TouchButton(*confirmation->buttonPurchase);
    Run(0.6f);
    EXPECT_EQ(bought, 1);
    Press(KeyCode::Escape);
    Run(0.6f);
    EXPECT_FALSE(asking.IsRunning());

    // Much at once needs his word, and who lacks tokens is only told.
    const auto check = [](std::string cost) { return World::StartTask(XUIPurchaseButton::CheckPurchase(std::move(cost))); };
    // Below the limit of 10 the answer is there at once, without a frame in between. From 10 on,
    // he is asked.
    EXPECT_TRUE(*check("commodityHard:9").GetResult());
    for (const bool agrees : {false, true}) {
        const auto task = check("commodityHard:10");
        auto* question = Await<ModalDialog_PurchaseConfirmation>();
        ASSERT_TRUE(question);
        if (agrees)
            TouchButton(*question->buttonPurchase);
        else
            Press(KeyCode::Escape);
        Run(0.6f);
        ASSERT_TRUE(task.GetResult());
        EXPECT_EQ(*task.GetResult(), agrees);
    }
    const auto lacking = check("commodityCrystals:9999");
    // Nothing in the shop sells enough of these, so a message comes instead of the small shop, and
    // the check ends with no.
    Run(0.6f);
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive());
    Press(KeyCode::Escape);
    Run(0.6f);
    EXPECT_FALSE(*lacking.GetResult());
    EXPECT_FALSE(UIRoot::IsModalActive());
    EXPECT_EQ(log.Count(LogLevel::Error), 2) << "The server didn't tell of one offer, and had another one no more.";
}

TEST_F(StoreTest, WhatFailsDuringAPurchaseLeavesItsTileAlive)
{
    const LogCapture log;
    // Nobody has this much cash at the start, so the shop opens, and it doesn't close after one
    // purchase of 1000.
    const auto asking = World::StartTask(XUIPurchaseButton::CheckPurchase("commodityCash:99999"));
    auto* shop = Await<Shop>();
    ASSERT_TRUE(shop);
    const SceneObject& tile = FindTile(*shop, "commodityHard:5").buttonPanel->GetSceneObject();
    const std::int64_t cash = Player().Cash();
    // Makes the purchase fail in the middle, on the game's side. The error has to end up in the
    // log and mustn't keep the tile from taking the next touch.
    UIHelper::pushWaitState = Bind([](float) { throw std::runtime_error("There is no sign for waiting."); });
    Touch(tile);
    Run(0.5f);
    EXPECT_TRUE(log.Has("There is no sign for waiting.", LogLevel::Error));
    // The hook is static, so it is taken away before the second try, which then has to work like
    // any other purchase.
    UIHelper::pushWaitState = nullptr;
    Touch(tile);
    EXPECT_TRUE(SeeRewards());
    EXPECT_EQ(Player().Cash(), cash + 1000);
}

/// Every tenth request gets no answer, and every fifth is declined. He presses on, and in the middle of each the game boots anew.
TEST_F(StoreTest, PaysForExactlyWhatHeHas)
{
    // Pairs what the server does with the number of purchases that may come of it. A lost reply
    // and a lost request both lead to one, because the game asks again. A declined one leads to
    // none.
    struct Way {
        const char* faults;
        int purchases;
        bool restarts = false;
    };
    for (const Way& way : {Way{R"({"faults": [{"message": "OfferBuy", "failure": "ReplyLost", "times": 1}]})", 1},
                           Way{R"({"faults": [{"message": "OfferBuy", "error": "GracefulFail:No", "times": 1}]})", 0},
                           Way{R"({"faults": [{"message": "OfferBuy", "failure": "RequestLost", "times": 1}]})", 1},
                           Way{R"({"faults": [{"message": "OfferBuy", "failure": "ReplyLost"}]})", 1, true}}) {
        SCOPED_TRACE(way.faults);
        const std::int64_t cash = Player().Cash();
        const std::int64_t hard = Player().Hard();
        const auto visit = World::StartTask(ShopServices::openSmallShop(StoreType::Cash, ""));
        auto* shop = Await<Shop>();
        ASSERT_TRUE(shop);
        SetFaults(way.faults);
        // Begins after the shop has opened, so that only messages of this purchase are found in
        // it.
        const LogCapture log;
        Touch(FindTile(*shop, "commodityHard:5").buttonPanel->GetSceneObject());
        Run(0.1f);
        if (way.restarts) {
            AwaitThat([&] { return log.Has("/OfferBuy"); }); // Its reply is lost: the server has sold it.
            BeginAnew();
            Start();
            ASSERT_TRUE(AwaitMode(MenuModes::map));
        } else {
            // Either rewards come or the waiting ends without them, as with the declined purchase.
            // Waiting for rewards alone would use up the whole time there.
            AwaitThat([] { return ModalDialog_CardReward_V2::IsActive() || !UIHelper::IsWaitingForServer(); });
            if (ModalDialog_CardReward_V2::IsActive())
                EXPECT_TRUE(SeeRewards());
            EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
            Run(0.5f);
            if (way.purchases == 0)
                ReadRefusal();
            Press(KeyCode::Escape);
            Run(0.6f);
            EXPECT_FALSE(visit.IsRunning());
        }
        SetFaults("{}");
        // Counts purchases by what he paid: from 100 to 95 diamonds is one. Cash has to have grown
        // by 1000 for each, so nothing is paid for without being received.
        const std::int64_t purchases = (hard - Player().Hard()) / 5;
        EXPECT_EQ(Player().Cash(), cash + 1000 * purchases);
        EXPECT_EQ(purchases, way.purchases);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_FALSE(UIRoot::IsModalActive());
    }
}

/// The same for all that isn't an offer.
TEST_F(StoreTest, WhateverBecomesOfARequestEachThingIsPaidForOnce)
{
    // One row per kind of request, with what it brings and costs for a single purchase. The
    // lambdas capture nothing, which is why they fit a plain function pointer.
    struct Ware {
        const char* message; ///< as the server calls it
        std::shared_ptr<RequestHandle> (*request)();
        const char* brings;
        std::int64_t count;
        const char* costs;
        std::int64_t price;
    };
    const Ware wares[] = {
        {"PurchaseEnergy", [] { return RequestPurchaseEnergy("commodityEnergy", 1); }, "commodityEnergy", 1, "commodityHard", 1},
        {"Advert", [] { return RequestAdvertReward(AdManager::GetName(Zone::Energy), true); }, "commodityEnergy", 2, "commodityHard", 1},
        {"PurchaseItem", [] { return RequestPurchaseItem("weaponRifleSparrow"); }, "weaponRifleSparrow", 1, "commodityCash", 400},
    };
    const struct {
        const char* fault;
        int purchases;
        bool restarts = false;
    } ways[] = {{R"("failure": "ReplyLost", "times": 1)", 1},
                {R"("error": "GracefulFail:No", "times": 1)", 0},
                {R"("failure": "RequestLost", "times": 1)", 1},
                {R"("failure": "ReplyLost")", 1, true}};
    const auto offers = World::StartTask(GetStoreOffers({"CashSmall"})); // What the server hasn't offered can't be bought.
    ASSERT_TRUE(AwaitThat([&] { return !offers.IsRunning(); }));
    // Provides cash for the rifle, which is bought in three of the four ways and so costs 1200 in
    // all.
    const auto cash = World::StartTask(Obtain({.request = Bind([] { return RequestOfferBuy("cashSmall"); })}));
    ASSERT_TRUE(AwaitThat([&] { return !cash.IsRunning(); }) && *cash.GetResult());

    for (const Ware& ware : wares)
        for (const auto& way : ways) {
            SCOPED_TRACE(fmt::format("{}, {}", ware.message, way.fault));
            // A weapon he doesn't own has no card and counts 0, while the first one has a card
            // with 0 copies and counts 1. For energy, the added 1 stands on both sides and cancels
            // out.
            const auto count = [&] {
                return Player().FindCard(ware.brings) ? GetAmount(ware.brings) + 1 : 0;
            }; // Weapons count their copies.
            const std::int64_t owned = count();
            const std::int64_t money = GetAmount(ware.costs);
            // The doubled braces become single ones. For the advert and the second way this gives
            // {"faults": [{"message": "Advert", "error": "GracefulFail:No", "times": 1}]}.
            SetFaults(fmt::format(R"({{"faults": [{{"message": "{}", {}}}]}})", ware.message, way.fault));
            const LogCapture log;
            // Without the message about a refusal, no dialog has to be closed between the twelve
            // cases.
            const auto purchase = World::StartTask(Obtain({.request = Bind(ware.request), .tellsIfDeclined = false}));
            if (way.restarts) {
                // The restart comes only after the message has gone out, or there would be nothing
                // to take up again.
                ASSERT_TRUE(AwaitThat([&] { return log.Has(fmt::format("/{}", ware.message)); }));
                BeginAnew();
                Start();
                ASSERT_TRUE(AwaitMode(MenuModes::map));
            } else {
                ASSERT_TRUE(AwaitThat([&] { return !purchase.IsRunning(); }));
                EXPECT_EQ(purchase.GetResult()->has_value(), way.purchases == 1);
            }
            SetFaults("{}");
            // Compares what came and what was paid after each case, also after the restart, where
            // the old task can't tell its result any more.
            EXPECT_EQ(count(), owned + way.purchases * ware.count);
            EXPECT_EQ(GetAmount(ware.costs), money - way.purchases * ware.price);
            EXPECT_FALSE(UIHelper::IsWaitingForServer());
        }
}

TEST_F(StoreTest, LooksRight)
{
    OpenWindow();
    ASSERT_TRUE(Spend("commodityEnergy", GetAmount("commodityEnergy")));
    World::StartTask(ShopServices::getEnergy("rifle", {"commodityEnergy:2"}));
    auto* energy = Await<Energy>();
    ASSERT_TRUE(energy);
    // The component stands still while its texts are replaced, or the next frame could write the
    // real time over them. It is switched on again before the dialog closes.
    energy->SetEnabled(false); // Its clock runs.
    energy->uiTextBlockWaitTimer->SetText("5m 30s");
    energy->uiImageWaitEnergy->SetFillAmount(0.5f);
    ExpectPictures("frontend/store/Energy");
    energy->SetEnabled(true);
    Press(KeyCode::Escape);
    Run(0.6f);

    // Both variants get the same list, so the picture doesn't depend on the group a player belongs
    // to.
    MetaConstsManager::metaConsts->offerTypes_MET_Cash_v2 = MetaConstsManager::metaConsts->offerTypes_MET_Cash; // For all players.
    World::StartTask(ShopServices::openSmallShop(StoreType::Cash, ""));
    auto* shop = Await<Shop>();
    ASSERT_TRUE(shop);
    Run(1);
    // Only tiles whose banner begins with the timer mark are stopped. They get a fixed time, and
    // the others keep their texts.
    for (XUIPanelPurchaseCommodity* tile : shop->GetSceneObject().GetComponentsInChildren<XUIPanelPurchaseCommodity>())
        if (tile->uiTextBlockBanner->GetText().starts_with("<?MET_Timer")) {
            tile->SetEnabled(false); // Its clock runs.
            tile->uiTextBlockBanner->SetText("<?MET_Timer:c> 1m 30s");
        }
    ExpectPictures("frontend/store/SmallShop");
    Press(KeyCode::Escape);
    Run(0.6f);

    // Mixes a currency, a name that is no commodity and tokens, so one picture shows how the
    // dialog deals with each.
    World::StartTask(ModalDialog_PurchaseResource::Ask({"commodityCash:1200", "nothing", "commodityCrystals:5"}, 20));
    ASSERT_TRUE(Await<ModalDialog_PurchaseResource>());
    ExpectPictures("frontend/store/Resource");
}

} // namespace
