/*
 * Drives the shop inside the running program, from the map and against a server whose files and
 * faults the tests can change. Most tests start a visit as a task, wait until its page and models
 * are there, touch something and compare what the player owns or sees. A snapshot of loaded
 * objects, assets and cameras shows whether a visit leaves anything behind. Offers are tested by
 * writing them into the server's file before the page opens. The last test compares pictures of
 * the pages.
 */
#include "devtools/DebugRequests.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/platform/Preferences.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/XUIMapMiniPanel_SupplyDrop.h"
#include "frontend/rewards/CardPack.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/offers/OfferController.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "frontend/store/shop/ShopNews.h"
#include "frontend/store/shop/XUIPanelShopFoldout_Menu.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIImage.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_PurchaseConfirmation.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/motion/XUIRosette.h"

namespace
{

using enum StoreType;
using Foldout = MenuOverlay_ShopFoldout;

// A test picks pages from this by index and remainder, so a change to the order or number changes
// which pages meet there.
constexpr std::array allPages{Cash, Consumables_All, Gacha, Gift, Hard, Offers, VIP};

TEST(ShopNewsTest, CountsWhatIsUnseenAndWhatTokensPay)
{
    const std::vector<ShopItem> items{{"a"}, {"b", 3}, {"c"}};
    // Three unseen items count 1 each, and the 3 tokens of b count on top: 3 + 3 = 6.
    EXPECT_EQ(CountNews(items, {}), 6);
    // Only c is unseen, but the tokens count although b was seen: 1 + 3 = 4. An identifier without
    // an item, such as "gone", changes nothing.
    EXPECT_EQ(CountNews(items, {"a", "b", "gone"}), 4);
    EXPECT_EQ(CountNews({}, {"a"}), 0);
}

/// The player is on the map, and has agreed to adverts.
class ShopTest : public ScreenPictureTest
{
protected:
    ShopTest() : ScreenPictureTest(false)
    {
        // The consent has to be set before the program starts, and after loading, so that it is
        // added to what the file of this test holds.
        Preferences::Load(folder.path / "Preferences");
        Preferences::SetInt("ADS_CONSENT_GRANTED", 1);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }

    // Holds what two moments are compared by. The stream operator is there so that a failed
    // comparison prints readable numbers and camera names.
    struct State {
        std::size_t objects = 0;
        std::size_t assets = 0; ///< and whatever else is loaded
        std::vector<std::string> cameras;
        bool isStripOwn = true;
        bool operator==(const State&) const = default;
        friend std::ostream& operator<<(std::ostream& stream, const State& state)
        {
            stream << state.objects << " objects, " << state.assets << " assets, strip " << state.isStripOwn;
            for (const std::string& camera : state.cameras)
                stream << ", " << camera;
            return stream;
        }
    };
    /// What a visit must leave as it was.
    static State GetState()
    {
        State state{.objects = World::FindAllLoaded<Transform>().size()};
        // Components and scene objects are left out because the count of transforms already stands
        // for the objects.
        state.assets = static_cast<std::size_t>(std::ranges::count_if(World::FindAllLoaded<Object>(), [](Object* each) {
            return !CastTo<Component>(each) && !CastTo<SceneObject>(each) && !CastTo<Mesh>(each); // The interface makes its own meshes.
        }));
        for (const Camera* camera : Camera::GetEnabled())
            state.cameras.push_back(camera->GetSceneObject().GetName());
        // The order in which cameras are enabled doesn't matter, so it mustn't make two states
        // differ.
        std::ranges::sort(state.cameras);
        // False only when the back button of the strip is visible while the map is the current
        // screen, which means that a visit hasn't given the strip back.
        state.isStripOwn = MenuOverlay_TopStrip::GetInstance()->buttonBack->GetVisibility() != UIElement::VisibilityType::Visible ||
                           MenuController::GetMode() != MenuModes::map;
        return state;
    }
    static TaskHandle Visit(StoreType page, std::string item = "")
    {
        // The task goes on if the caller drops the handle. Tests keep it only to see when the
        // visit ends.
        return World::StartTask(ShopServices::openShop(page, std::move(item)));
    }
    static bool AwaitPage(StoreType page)
    {
        const bool isThere = AwaitThat([=] { return !UIHelper::IsWaitingForServer() && Foldout::GetPage() == page; });
        // The models are awaited first, so this time passes even when the page didn't come, and
        // the result still tells of both.
        return AwaitModels() && isThere;
    }
    /// Panels ask for them when they have come into view.
    static bool AwaitModels()
    {
        // The first pause gives panels time to send their requests. Without it, nothing would be
        // awaited yet and the check would succeed too early. The second one lets what has arrived
        // appear.
        Run(0.1f);
        const bool areThere = AwaitThat([] { return !UIHelper::IsWaitingForServer(); });
        Run(0.1f);
        return areThere;
    }
    template<class T>
    static std::vector<T*> FindAllOnPage()
    {
        return Foldout::GetInstance()->uiElementPages->GetSceneObject().GetComponentsInChildren<T>();
    }
    template<class T>
    static T* FindOnPage()
    {
        const std::vector<T*> all = FindAllOnPage<T>();
        return all.empty() ? nullptr : all.front();
    }
    static XUIPanelPurchaseCardPack& FindPack(std::string_view id)
    {
        for (XUIPanelPurchaseCardPack* pack : FindAllOnPage<XUIPanelPurchaseCardPack>())
            if (pack->GetPackID() == id)
                return *pack;
        // Throws so that callers can use the reference without a check. An exception fails the
        // test that lets it through.
        throw std::runtime_error("There is no such pack.");
    }
    /// He comes anew to the page of offers, for which the server has this one alone. None for an empty text.
    bool VisitOffer(std::string_view offer) const
    {
        // Starts from the unchanged sample each time, so offers from earlier calls don't pile up.
        // The text searched for has to stand in the sample exactly like this, with its space. The
        // result begins with "offers": {"Special": [...], and an empty text gives an empty list.
        std::string shop = Files::Read("sample/server/Shop.json").value();
        constexpr std::string_view begin = R"("offers": {)";
        shop.insert(shop.find(begin) + begin.size(), fmt::format(R"("Special": [{}],)", offer));
        Files::Replace(serverFolder.path / "content/server/Shop.json", shop);
        // Restricts the page to the one kind of offer that was just written.
        MetaConstsManager::metaConsts->offerTypes_MET_SpecialOffers = {"Special"};
        // A page that is still open would keep its old panels, so the shop is left before the new
        // visit.
        Foldout::Leave();
        Run(0.1f);
        Visit(Offers);
        return AwaitPage(Offers);
    }
    static void SeeRewards()
    {
        // Neither result is checked, so a dialog that doesn't come causes no failure here. Tests
        // have to look at what the player owns afterwards.
        AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); });
        AwaitThat([] {
            if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
                rewards->ForceNextCard();
            return !ModalDialog_CardReward_V2::IsActive() && !UIHelper::IsWaitingForServer();
        });
        Run(0.5f);
    }
    /// The first on the page that he can pay with cash or diamonds.
    static XUIPurchaseButton* FindWare()
    {
        // The prefix includes the colon, so "commodityHard:5" fits while wares for adverts or
        // other currencies are passed over. The result is null if he can afford nothing on the
        // page.
        for (XUIPurchaseButton* button : FindAllOnPage<XUIPurchaseButton>())
            if ((button->GetCost().starts_with("commodityCash:") || button->GetCost().starts_with("commodityHard:")) && button->CanPay())
                return button;
        return nullptr;
    }

    // Members are constructed before the body of the constructor runs, so this is already there
    // while the program starts.
    const LogCapture log;
};

TEST_F(ShopTest, EachPageSellsByTouches)
{
    // Gives him enough diamonds for a purchase on one page after the other.
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityHard:100"})));
    ASSERT_TRUE(Await(World::StartTask(DynamicOfferManager::Instance()->RequestOffer("DieStory", {true, true, true}))));
    for (const StoreType page : {Offers, Gacha}) { // The templates of their models are kept.
        Visit(page);
        ASSERT_TRUE(AwaitPage(page));
    }
    Foldout::Leave();
    Run(1);
    // Taken only after the two visits above, so what they keep loaded is part of it and doesn't
    // look like something left behind.
    State before = GetState();
    Touch(Foldout::GetInstance()->buttonShop->GetSceneObject());
    Run(0.3f);
    ASSERT_TRUE(Foldout::IsOpen());
    for (const StoreType page : allPages) {
        SCOPED_TRACE(static_cast<int>(page));
        const UIElement* tab = Foldout::GetInstance()->menuUI->GetTab(page);
        if (page == Gift) {
            EXPECT_FALSE(tab) << "He is in no cartel that would get any.";
            continue;
        }
        ASSERT_TRUE(tab);
        Touch(tab->GetSceneObject());
        ASSERT_TRUE(AwaitPage(page));
        Run(0.3f);
        XUIPurchaseButton* ware = FindWare();
        ASSERT_TRUE(ware);
        // Puts both currencies into one number, so that a change in either shows. With 500 cash
        // and 20 diamonds it is 20,000,500, and after buying 1000 cash for 5 diamonds it is
        // 15,001,500.
        const std::int64_t money = ProfileManager::Instance()->Cash() + 1'000'000 * ProfileManager::Instance()->Hard();
        Touch(ware->GetSceneObject());
        Run(0.6f);
        // The question appears only for some prices, so it is answered if it is there and not
        // demanded.
        if (const auto* question = World::FindObject<ModalDialog_PurchaseConfirmation>()) // From 10 diamonds on.
            Touch(question->buttonPurchase->GetSceneObject());
        if (page == VIP)
            EXPECT_TRUE(AwaitThat([] { return ProfileManager::Instance()->HasCard("miscSub2") && !UIHelper::IsWaitingForServer(); }));
        SeeRewards();
        if (page != VIP) // That brings as much at once.
            EXPECT_NE(ProfileManager::Instance()->Cash() + 1'000'000 * ProfileManager::Instance()->Hard(), money);
        EXPECT_TRUE(Foldout::IsOpen());
    }
    Press(KeyCode::Escape);
    Run(1);
    EXPECT_FALSE(Foldout::IsOpen());
    // Takes over the new number of assets, so the comparison covers objects, cameras and the strip
    // only.
    before.assets = GetState().assets; // Cards came that he hadn't seen.
    EXPECT_EQ(GetState(), before);
    // The message is built only if the check fails, and then the log has at least the error that
    // was counted.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ShopTest, EachVisitEndsAndLeavesNothing)
{
    // Three ways in which a visit can end: by the shop's own call, because the social foldout
    // reports that it opens, or through the overlay switch of the menu controller.
    const auto close = [](int way) {
        if (way == 0)
            Foldout::Leave();
        else if (way == 1)
            SocialServices::socialOpened->Broadcast("socialOpened");
        else
            (*MenuController::shopFoldout)->SetOverlayEnabled(false);
    };
    for (const StoreType page : allPages) { // Pictures stay loaded.
        Visit(page);
        ASSERT_TRUE(AwaitPage(page));
        Run(0.5f);
    }
    Foldout::Leave();
    std::optional<State> before;
    // Each round starts four visits at growing or changing intervals and then closes the shop, so
    // that closing meets loading at many different points.
    for (int moment = 0; moment < 24; ++moment) {
        SCOPED_TRACE(moment);
        // From here one request for offers gets lost, and from round 13 on two are declined, so
        // closing is also tried while a page waits in vain.
        if (moment == 5)
            SetFaults(R"({"faults": [{"message": "Offers", "failure": "RequestLost", "times": 1}]})");
        if (moment == 13)
            SetFaults(R"({"faults": [{"message": "Offers", "error": "GracefulFail:Not now", "times": 2}]})");
        // Every fourth round names no page. In round 5 the first visit goes to index 5, Offers,
        // and the second to (5 + 3) % 7 = 1, Consumables_All.
        const TaskHandle visit = Visit(moment % 4 == 0 ? Unknown : allPages[static_cast<std::size_t>(moment) % allPages.size()]);
        // Faster than they fill.
        Run(0.01f * static_cast<float>(moment));
        const TaskHandle second = Visit(allPages[static_cast<std::size_t>(moment + 3) % allPages.size()]);
        Run(0.01f * static_cast<float>(moment % 7));
        Visit(Unknown);
        Run(0.01f * static_cast<float>(moment % 5));
        Visit(Cash, "commodityNothing");
        Run(0.02f * static_cast<float>(moment % 6));
        // Later visits change the page but don't end the earlier ones. All of them last until the
        // shop closes.
        EXPECT_TRUE(visit.IsRunning() && second.IsRunning());
        close(moment % 3);
        EXPECT_FALSE(Foldout::IsOpen());
        Run(1);
        EXPECT_FALSE(visit.IsRunning() || second.IsRunning());
        EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        // The first rounds may still load things that are kept, so the state to compare with is
        // taken after round 8, and the rounds after it have to return to it.
        if (moment == 8)
            before = GetState();
        if (moment > 8) {
            AwaitThat([&] { return GetState() == before; }); // A layout that nobody waits for goes once its pictures have come.
            EXPECT_EQ(GetState(), before);
        }
    }
    // While screens change it can't open, and it closes before they do.
    const TaskHandle visit = Visit(Cash);
    ASSERT_TRUE(AwaitPage(Cash));
    // The check follows without a frame in between, so the shop has to close within this call. A
    // visit during the change has to end at once.
    MenuController::TransitionToMode(MenuModes::armory);
    EXPECT_FALSE(Foldout::IsOpen());
    EXPECT_FALSE(Visit(Cash).IsRunning());
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_FALSE(visit.IsRunning());

    const TaskHandle last = Visit(Hard);
    Run(0.05f);
    // The restart comes 0.05 seconds into the visit, while the page may still be filling.
    MenuController::ForceRestart();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(last.IsRunning() || Foldout::IsOpen());
}

/// So the second visit takes half the time, and needs no network.
TEST_F(ShopTest, AsksOnceForWhatItSells)
{
    for (int visit = 0; visit < 2; ++visit) {
        Visit(Hard);
        ASSERT_TRUE(AwaitPage(Hard));
        EXPECT_TRUE(FindWare()) << visit; // Also if it opens in the very frame in which it has closed.
        Foldout::Leave();
        // Without "times", the server declines every further request for offers. The second visit
        // can then show wares only from what the first one received.
        SetFaults(R"({"faults": [{"message": "Offers", "error": "GracefulFail:No"}]})");
    }
}

TEST_F(ShopTest, TellsWhatIsNewUntilItWasSeen)
{
    MetaConstsManager::metaConsts->enableVideoAd = false;
    Run(7);
    const auto count = [] { return ShopServices::countShopNews().GetTotal(); };
    ASSERT_GT(count(), 0) << "There are packs.";
    Visit(Gacha);
    ASSERT_TRUE(AwaitPage(Gacha));
    Foldout::Leave();
    Run(2);
    // After the visit the packs count as seen, and just the waiting drops are left in the number.
    const int drops = LootDropManager::Instance()->GetChestCount(); // They are there until he opens them.
    EXPECT_EQ(count(), drops);
    // Boots again with the same preferences, so what he has seen must have been stored there and
    // not only in memory.
    BeginAnew();
    Preferences::Load(folder.path / "Preferences");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The restart has loaded the constants anew, so the change has to be made again.
    MetaConstsManager::metaConsts->enableVideoAd = false;
    Run(7);
    EXPECT_EQ(count(), drops);
}

TEST_F(ShopTest, ItsTabTellsOfSalesAndLeadsToTheDropOfALesson)
{
    const auto reports = AnalyticsRecorder::Install();
    const Foldout& shop = *Foldout::GetInstance();
    EXPECT_FALSE(shop.rosetteSale->uiElementRosette->GetIsVisibleInHierarchy());
    // The day stands before the month, as 22 can't be a month. The rosette is checked only after a
    // change of screen, not right after the dates are set.
    MetaConstsManager::metaConsts->saleHintDates_Gacha = {"22/12/2026", "25/12/2026"};
    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    Run(0.5f);
    EXPECT_TRUE(shop.rosetteSale->uiElementRosette->GetIsVisibleInHierarchy());

    // Answers only the question for "supplyDrop" and gives an empty text for other keys. With
    // that, the tab has to lead to the packs instead of the menu.
    LessonServices::lessonValue = Bind([](std::string_view key) -> std::string { return key == "supplyDrop" ? "1" : ""; });
    Touch(shop.buttonShop->GetSceneObject());
    EXPECT_TRUE(AwaitPage(Gacha));
    ASSERT_TRUE(reports->Find("top_strip_tap"));
    EXPECT_NE(JsonValue(*reports->Find("top_strip_tap")).ToText().find("store"), std::string::npos);
}

/// Their menus would open behind it.
TEST_F(ShopTest, DialogsCoverTheTabs)
{
    const auto* social = MenuOverlay_SocialFoldout::GetInstance();
    // Unknown means here that no shop lies below the dialog. Both tabs are tried in each case, so
    // the loop covers four combinations.
    for (const StoreType below : {Unknown, Hard}) {
        if (below != Unknown) {
            Visit(below);
            ASSERT_TRUE(AwaitPage(below));
        }
        for (const XUIButtonHelper* tab : {Foldout::GetInstance()->buttonShop.Get(), social->buttonChat.Get()}) {
            const TaskHandle dialog = World::StartTask(ShopServices::openSmallShop(Cash, ""));
            ASSERT_TRUE(AwaitModels());
            Run(0.5f);
            Touch(tab->GetSceneObject());
            Run(0.5f);
            EXPECT_FALSE(dialog.IsRunning()) << "It's a touch beside the dialog.";
            // The touch closes the small dialog and nothing else: the shop stays open if it was
            // open, and doesn't open if it wasn't.
            EXPECT_EQ(Foldout::IsOpen(), below != Unknown);
            EXPECT_FALSE(MenuOverlay_SocialFoldout::IsOpen());
        }
    }
}

TEST_F(ShopTest, PacksHaveTheirModelsWhileTheyAreInView)
{
    // Looks the pack up anew for each question, so no reference is kept while the page changes.
    const auto countModels = [](std::string_view id) { return FindPack(id).positionerCardPack->GetChildren().size(); };
    const auto isDrawn = [](std::string_view id) { return FindPack(id).uiViewport3DCardPack->GetSceneObject().IsActive(); };
    const auto& panel = *World::FindObject<XUIMapMiniPanel_SupplyDrop>();
    Touch(World::FindObject<XUIMapColumn>()->FindElement(panel)->GetSceneObject());
    ASSERT_TRUE(AwaitPage(Gacha)) << "The drop on the map leads here.";
    EXPECT_EQ(TutorialTarget::Find("supplyDrop").element,
              &FindPack("gachaSupplyDrop").buttonPurchase->GetSceneObject().RequireComponent<UIElement>());
    EXPECT_EQ(countModels("gachaSupplyDrop"), 1);
    EXPECT_EQ(countModels("gachaSupplyDropE"), 0) << "It isn't the next one.";
    const std::string first = FindOnPage<XUIPanelPurchaseCardPack>()->GetPackID();
    const std::string last = FindAllOnPage<XUIPanelPurchaseCardPack>().back()->GetPackID();
    EXPECT_TRUE(isDrawn(first));
    EXPECT_EQ(countModels(last), 0);

    // Naming an item makes the page scroll to it. The last pack then comes into view and the first
    // one leaves it.
    Visit(Gacha, last);
    Run(2);
    ASSERT_TRUE(AwaitModels());
    EXPECT_TRUE(isDrawn(last));
    EXPECT_FALSE(isDrawn(first));

    // Filled anew, with a pack that has no model.
    CardEventManager::EventDetails other = CardEventManager::Instance()->Find(last).value();
    // This is a copy, so only the panel that is filled with it changes. The identifier stays the
    // same and the panel can still be found by it.
    other.eventItem.metaData = "cp:Medal";
    FindPack(last).Populate(other);
    ASSERT_TRUE(AwaitModels());
    EXPECT_EQ(countModels(last), 0);
    EXPECT_TRUE(FindPack(last).uiImagePack->GetIsVisibleInHierarchy());
}

TEST_F(ShopTest, WhoHasHadNoDropsAsksForThem)
{
    Visit(Gacha);
    ASSERT_TRUE(AwaitPage(Gacha));
    const auto last = RequestOfferClick("any"); // What the page has asked is answered then, too.
    ASSERT_TRUE(Await(*last));
    LessonServices::isLessonDone = Bind([](std::string_view) { return false; }); // Or they would come by themselves.
    const auto hasDrops = [] { return LootDropManager::Instance()->GetIsActive(); };
    // Succeeds only if the server deleted the card and the manager has noticed it, so what follows
    // really starts without drops.
    const auto lose = [&] {
        return Await(*DebugRequestDeleteCard(ProfileManager::Instance()->FindCard("miscSupplyDrop")->iID)) && !hasDrops();
    };
    ASSERT_TRUE(lose());
    Run(1);
    Touch(FindPack("gachaSupplyDrop").buttonPurchase->GetSceneObject());
    ASSERT_TRUE(AwaitThat(hasDrops));
    Foldout::Leave();
    ASSERT_TRUE(lose());
    // The second way: opening the page is enough, without a touch on the pack.
    Visit(Gacha);
    EXPECT_TRUE(AwaitThat(hasDrops));
}

TEST_F(ShopTest, AnOfferComesAtTheNextVisitAndGoesWhenItIsBought)
{
    constexpr auto offer = R"({"ID": "crown", "Cost": "commodityHard:1", "Rewards": ["miscCrown_0"], "Meta": "pl:OfferPanel"})";
    // Shows that the page has no offer panel by itself, so the one found below comes from the
    // written offer.
    ASSERT_TRUE(VisitOffer(""));
    EXPECT_FALSE(FindOnPage<OfferController>());
    ASSERT_TRUE(VisitOffer(offer));
    ASSERT_TRUE(FindOnPage<OfferController>());
    EXPECT_TRUE(FindOnPage<XUIPanelReward3D>()->fullScreenCardUI->GetSceneObject().IsActive()) << "It has no model.";
    Run(1);
    Touch(FindWare()->GetSceneObject());
    // The condition acts as well: it closes whatever dialog is open, as long as nothing is
    // awaited, and lets half a second pass before it looks for the offer.
    EXPECT_TRUE(AwaitThat([] {
        if (UIRoot::IsModalActive() && !UIHelper::IsWaitingForServer())
            Press(KeyCode::Escape);
        Run(0.5f);
        return !FindOnPage<OfferController>() && !UIRoot::IsModalActive();
    }));
    // The server's file still lists the offer. It has to stay away because he owns what it brings
    // or has bought it.
    ASSERT_TRUE(VisitOffer(offer));
    EXPECT_FALSE(FindOnPage<OfferController>());
}

TEST_F(ShopTest, WhatIsOfferedAgainCanBeBoughtAgainAtOnce)
{
    constexpr auto offer =
        R"({"ID": "kit", "Cost": "commodityHard:1", "Rewards": ["commodityScanner:10"], "Meta": "pl:OfferPanel", "isRepeatable": true})";
    const std::int64_t had = ProfileManager::Instance()->Commodity("commodityScanner");
    ASSERT_TRUE(VisitOffer(offer));
    for (int bought = 1; bought <= 2; ++bought) {
        // Looks for the ware before any further time passes, so the second round fails if the
        // offer isn't back at once. The amounts expected are 10 and 20 above the first one.
        ASSERT_TRUE(FindWare());
        Run(1);
        Touch(FindWare()->GetSceneObject());
        SeeRewards();
        EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityScanner"), had + 10 * bought);
        EXPECT_TRUE(AwaitPage(Offers));
    }
}

TEST_F(ShopTest, SellsNothingForWhatNobodyCanPay)
{
    for (const char* cost : {"commodityViewAd", "commodityViewAd:1", "commodityFoo:5"})
        for (const char* meta : {"cm:Cash", "pl:OfferPanel"}) {
            SCOPED_TRACE(fmt::format("{} {}", cost, meta));
            // Six combinations of price and panel use the same identifier, so what is remembered
            // of the last offer has to go before the next one.
            ForgetStoreOffer("Special");
            ASSERT_TRUE(
                VisitOffer(fmt::format(R"({{"ID": "odd", "Cost": "{}", "Rewards": ["commodityCash:10"], "Meta": "{}"}})", cost, meta)));
            ASSERT_TRUE(FindOnPage<XUIPurchaseButton>());
            const SceneObject& button = FindOnPage<XUIPurchaseButton>()->GetSceneObject();
            EXPECT_FALSE(button.RequireComponent<XUIButtonHelper>().IsEnabled());
            EXPECT_EQ(button.GetComponentInChildren<UITextBlock>()->GetText(), TextManager::Msg("TX_OFFER_Panel_Unavailable"));
        }
}

TEST_F(ShopTest, AWeaponSwingsAmidItsEffect)
{
    ASSERT_TRUE(VisitOffer(R"({"ID": "gun", "Cost": "commodityHard:1", "Rewards": ["weaponRifleHeavy"], "Meta": "pl:OfferPanel"})"));
    const auto* viewer = FindOnPage<XUIPanelReward3D>();
    ASSERT_TRUE(viewer);
    const auto parts = viewer->goCardContentWeapon->GetTransform().GetChildren();
    ASSERT_EQ(parts.size(), 2);
    EXPECT_NEAR(viewer->uiCameraContentBG->GetTransform().GetForward().z, -0.64f, 0.01f) << "It looks from the front, not from the side.";
    float widest = 0;
    // Twenty steps of 0.05 seconds make one second. The x part of the forward direction is the
    // sine of the turn, and sin 24° is about 0.407. The tolerance of 0.005 allows about 0.3
    // degrees.
    for (int step = 0; step < 20; ++step) {
        Run(0.05f);
        widest = std::max(widest, parts.front()->GetForward().x);
    }
    EXPECT_NEAR(widest, 0.407f, 0.005f) << "24 degrees, after a second.";
}

TEST_F(ShopTest, LooksRight)
{
    OpenWindow();
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Both variants get the same list, so the picture doesn't depend on which one this player was
    // given.
    consts.offerTypes_MET_Cash = consts.offerTypes_MET_Cash_v2 = {"CashSmall", "CashLarge", "CashGift"}; // Without a clock that runs.
    consts.offerTypes_MET_Hard = consts.offerTypes_MET_Hard_v2 = {"HardSmall", "HardLarge", "HardGift"};
    Visit(Unknown);
    Run(1);
    ExpectPictures("frontend/store/ShopMenu");
    // Only the first entry names its type, as the type of the list is deduced from it. Without
    // that, the braces of the others couldn't be read as pairs.
    for (const auto& [page, name] : {std::pair(Cash, "ShopCash"),
                                     {Consumables_All, "ShopPowerUps"},
                                     {Hard, "ShopDiamonds"},
                                     {Gift, "ShopGifts"},
                                     {Offers, "ShopOffers"},
                                     {Gacha, "ShopPacks"},
                                     {VIP, "ShopVIP"}}) {
        Visit(page);
        ASSERT_TRUE(AwaitPage(page));
        // Stops the packs from moving, or each run would catch them in a different position.
        for (CardPackMotion* motion : World::FindAllLoaded<CardPackMotion>())
            motion->tweenScale = 0;
        Run(1);
        ExpectPictures(fmt::format("frontend/store/{}", name));
    }
}

} // namespace
