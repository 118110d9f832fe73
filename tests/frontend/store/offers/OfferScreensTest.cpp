/*
 * Plays through offers on running screens: it asks for them, opens their dialogs, touches buttons,
 * and checks pictures, rewards and reports. Presenting an offer is a task that lasts as long as
 * its dialog, and it gets on only while frames run; so the tests start it, wait for the dialog,
 * close it or buy, and then await the task. Managers, tuning constants and static hooks are shared
 * by all screens, so a test sets them before the step that reads them. A second fixture shows
 * panels and banners in the gallery instead.
 */
#include "cards/CardDefinitionManager.h"
#include "cards/GachaManager.h"
#include "core/Helper.h"
#include "devtools/DebugRequests.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/boot/BootSettings.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_GachaPrizes.h"
#include "frontend/store/offers/DynamicOfferManager.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/tutorial/TutorialManager.h"
#include "platform/SettingsManager.h"
#include "player/MetaOffers.h"
#include "player/ProfileManager.h"
#include "sceneio/layouts/SceneDeserializer.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/ScreenPictureTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UISkin.h"
#include "ui/widgets/options/XUITabBar.h"
#include "ui/widgets/pages/XUIPanelPageBase.h"

namespace
{

using Dialog = ModalDialog_DynamicOffer;
using Place = OfferController::ControllerType;

class OfferScreensTest : public ScreenPictureTest
{
protected:
    static DynamicOfferManager& Offers() { return *DynamicOfferManager::Instance(); }
    // Skips cool-down, tutorial and repeat count, so that these can't decline the offer. The
    // result is empty both when the offer is refused and when the task doesn't end in time.
    static std::optional<OfferItemData> Ask(const std::string& type)
    {
        const auto asking = World::StartTask(Offers().RequestOffer(type, {true, true, true}));
        return Await(asking) ? *asking.GetResult() : std::nullopt;
    }
    // Waits until the dialog is there and the wait for the server is over, then gives it one more
    // second. A wait that runs out isn't reported here; the caller has to check for null.
    static OfferController* AwaitOffer()
    {
        AwaitThat([] { return Dialog::Visible() && !UIHelper::IsWaitingForServer(); });
        Run(1);
        return Find(Place::Offer);
    }
    static OfferController* Find(Place place)
    {
        for (OfferController* each : World::FindAllLoaded<OfferController>())
            if (each->GetControllerType() == place && each->GetSceneObject().IsActive())
                return each;
        return nullptr;
    }
    static void SeeRewards()
    {
        // A failure leaves only this helper, not the test that called it.
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_CardReward_V2::IsActive(); }));
        // The condition does the work, too: each time it is checked, it pushes the next card on,
        // until the last one closes the dialog.
        AwaitThat([] {
            if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
                rewards->ForceNextCard();
            return !ModalDialog_CardReward_V2::IsActive();
        });
    }
};

TEST_F(OfferScreensTest, ADialogSellsAndPanelsGo)
{
    const LogCapture log;
    auto offer = Ask("DieStory");
    ASSERT_TRUE(offer);
    offer->meta.originalPrice = "1200";
    const auto presenting = World::StartTask(Offers().PresentOffer(*offer));
    OfferController* shown = AwaitOffer();
    ASSERT_TRUE(shown);
    ExpectPictures("frontend/store/offers/OfferFigure");
    // The second task ends by itself while the first dialog stays open, so shown is still good for
    // Cancel.
    EXPECT_TRUE(Await(World::StartTask(Offers().PresentOffer(*offer)))) << "There is one already.";

    // Has to come before the await, as the first task ends only with its dialog.
    shown->Cancel();
    EXPECT_TRUE(Await(presenting));
    EXPECT_FALSE(Dialog::Visible() || UIRoot::IsModalActive());

    const std::int64_t cash = ProfileManager::Instance()->Cash();
    const auto buying = World::StartTask(Offers().PresentOffer(*offer));
    shown = AwaitOffer();
    ASSERT_TRUE(shown);
    // Buying closes this dialog without a Cancel: the task ends once the rewards have been seen,
    // and the offer leaves the active ones.
    shown->Purchase();
    SeeRewards();
    EXPECT_TRUE(Await(buying));
    EXPECT_LT(ProfileManager::Instance()->Cash(), cash);
    EXPECT_TRUE(Offers().GetActiveOffers().empty());
    // The last log entry is read only if the check fails, and then there is at least one.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(OfferScreensTest, ManyThings)
{
    const auto offer = Ask("Travel");
    ASSERT_TRUE(offer);
    World::StartTask(Offers().PresentOffer(*offer));
    ASSERT_TRUE(AwaitOffer());
    ExpectPictures("frontend/store/offers/OfferGrid");
}

TEST_F(OfferScreensTest, APackAmongManyThingsListsWhatItCanBring)
{
    const MetaOffer offer{.iD = "packs", .cost = "commodityHard:1", .meta = "ol:OfferGrid", .rewards = {"commodityCash:1"}};
    OfferItemData data("Packs", offer);
    // Replaces the cash after construction, so the pack goes to the dialog without passing the
    // constructor's check of rewards.
    data.rewards = {"ChestWood"};
    World::StartTask(Offers().PresentOffer(data));
    const OfferController* shown = AwaitOffer();
    ASSERT_TRUE(shown);
    // The constant changes while the offer stays open, so the list has to read it anew at each
    // touch. Escape closes just the list, and the second turn touches the same button again.
    for (const bool showsChance : {true, false}) {
        MetaConstsManager::metaConsts->gachaShowChance.FromJson(JsonValue(showsChance));
        Touch(shown->GetUIRoot()->GetFirstBinding("MAINITEMBUTTON")->GetSceneObject());
        Run(0.5f);
        const auto* list = ModalDialogPrefabBase::FindOpen<ModalDialog_GachaPrizes>();
        ASSERT_TRUE(list);
        EXPECT_EQ(list->payload.prizes.empty(), !showsChance);
        for (const std::string& prize : list->payload.prizes)
            EXPECT_LE(CardDefinitionManager::GetRarity(prize, CardRarity::Common), CardRarity::Rare) << prize;
        Press(KeyCode::Escape);
        Run(1);
    }
}

TEST_F(OfferScreensTest, AnOfferWithoutASkinHasThatOfItsLayout)
{
    // The order matters: a layout that kept the skin of its last use would show Evening in the
    // second turn, where the layout's own Market is expected.
    for (const auto& [skin, expected] : {std::pair("Evening", "Evening"), {"", "Market"}, {"Evening", "Evening"}}) {
        const auto making = World::StartTask(MakeOfferLayout("OfferPanel", skin));
        ASSERT_TRUE(Await(making));
        EXPECT_EQ((*making.GetResult())->GetComponentInChildren<UIRoot>(true)->GetSkin(), expected);
        DropOfferLayout(*making.GetResult());
    }
}

TEST_F(OfferScreensTest, FramesKeepTheirCornersInAnotherWindow)
{
    std::vector<float> corners; ///< their share of the picture
    // Goes back to the first size at the end, so that a scale left over from the larger window
    // would show as well.
    for (const auto& [width, height] : {std::pair(1136, 640), {1920, 1080}, {1136, 640}}) {
        SetScreen(width, height);
        Run(0.1f);
        const auto making = World::StartTask(MakeOfferLayout("OfferPanel", "Market"));
        ASSERT_TRUE(Await(making));
        // Read before the layout is dropped, because a skin that nobody uses any more may be gone.
        corners.push_back(UIManager::GetSkin("Market")->GetStyle("Board")->DescribeSprite().borderLeft);
        DropOfferLayout(*making.GetResult());
    }
    // Without this, three borders of zero would pass as equal.
    EXPECT_GT(corners[0], 0);
    EXPECT_EQ(corners, std::vector(3, corners[0]));
}

TEST_F(OfferScreensTest, PacksTakeTurnsOnTheMap)
{
    TutorialManager::enableTutorial = true;
    MetaConstsManager::metaConsts->onboardingForceOff = true; // He has had all lessons.
    const auto reports = AnalyticsRecorder::Install();
    // Looks up to five times, eight seconds apart. A hit returns without running on, so the panel
    // found is still up for the next step; a miss means that 40 seconds have passed.
    const auto comes = [](std::string_view pack) {
        constexpr float timeOfEach = 8;
        for (int turn = 0; turn < 5; ++turn, Run(timeOfEach))
            if (const OfferController* shown = Find(Place::Button);
                shown && shown->GetData().id == pack && shown->GetUIRoot()->GetIsVisibleInHierarchy())
                return true;
        return false;
    };
    const auto touch = [](const OfferController& offer, const char* part) {
        Touch(offer.GetUIRoot()->GetFirstBinding(part)->GetSceneObject());
    };
    MenuMode_Map::GetInstance()->HideDetails(true); // They lie above it.
    const auto countTokens = [] { return ProfileManager::Instance()->Commodity("commodityTGachaSquad"); };
    // Nine tokens are one short of a full row. The pack bought below brings the tenth, and the
    // count falls back to 0.
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityCash:9000", "commodityTGachaSquad:9"})));
    EXPECT_TRUE(comes("gachaSupply"));
    ASSERT_TRUE(comes("packSquad"));
    Run(0.6f); // It slides to its place.
    touch(*Find(Place::Button), "OFFER");
    const OfferController* dialog = AwaitOffer();
    ASSERT_TRUE(dialog);
    touch(*dialog, "PURCHASE");
    SeeRewards();
    Run(0.5f);
    EXPECT_EQ(countTokens(), 0) << "The tenth is the double one here, too.";
    // Unlike the offer for one sale above, this dialog stays open after a purchase. It has to be
    // cancelled, and that choice is what the report must name.
    touch(*dialog, "CANCEL");
    ASSERT_TRUE(reports->Find("offer_popup"));
    EXPECT_NE(JsonValue(*reports->Find("offer_popup")).ToText().find("Button: Cancel"), std::string::npos);
    Run(1);

    // With 99 of each card in the deck nothing is left to win, so this pack drops out of the turns
    // while the other one goes on.
    std::vector<std::string> cards;
    for (const std::string& card : GachaManager::GetDeck("Squad")->GetCards(0))
        cards.push_back(card + ":99");
    ASSERT_TRUE(Await(*DebugRequestAddReward(cards)));
    Run(8);
    EXPECT_FALSE(comes("packSquad")) << "He has all that can be in it.";
    EXPECT_TRUE(comes("gachaSupply"));
    // From here on no lesson counts as done, whichever is asked about.
    LessonServices::isLessonDone = Bind([](std::string_view) { return false; });
    // comes() looks before it waits, so a panel that is still up needs this time to go.
    Run(8);
    EXPECT_FALSE(comes("gachaSupply")) << "Beginners aren't to be distracted.";
}

TEST_F(OfferScreensTest, TellsWhyThereIsNone)
{
    const auto reports = AnalyticsRecorder::Install();
    // Gives an empty text when there is no report, so that a missing one fails the search instead
    // of being read through a null pointer.
    const auto getReason = [&] { return reports->Find("offer_denied") ? JsonValue(*reports->Find("offer_denied")).ToText() : ""; };
    // Works for one request only, so the second Ask below gets its offer.
    SetFaults(R"({"faults": [{"message": "Offer", "error": "Room deleted", "times": 1}]})");
    EXPECT_FALSE(Ask("DieStory"));
    EXPECT_NE(getReason().find("Declined: Room deleted"), std::string::npos) << getReason();

    // He takes his consent back when one is being prepared already.
    const auto offer = Ask("DieStory");
    ASSERT_TRUE(offer);
    Offers().PrepareOffer(*offer);
    BootSettings::NullableInstance()->supportGdpr = true;
    SettingsManager::Instance()->SetAllowPersonalisedOffers(false);
    // Refused on the spot: the task is over when StartTask returns, although an offer had been
    // prepared. The explicit string picks the overload that takes a type instead of a finished
    // offer.
    EXPECT_FALSE(World::StartTask(Offers().PresentOffer(std::string("DieStory"))).IsRunning());
    EXPECT_NE(getReason().find("Declined: due to GDPR"), std::string::npos) << getReason();
    SettingsManager::Instance()->SetAllowPersonalisedOffers(true);
    World::StartTask(Offers().PresentOffer(std::string("DieStory")));
    // Checked before any frame has run: with consent given again, the same call starts waiting at
    // once.
    EXPECT_TRUE(UIHelper::IsWaitingForServer());
    EXPECT_TRUE(AwaitOffer());
}

/// The scripts of the sample, as the map and the end of a mission call them.
TEST_F(OfferScreensTest, HelpsAfterTwoDefeatsButNotAtOnce)
{
    TutorialManager::enableTutorial = true;
    InterstitialOfferManager& manager = *InterstitialOfferManager::Instance();
    // Stands for the way from a mission to the map. A defeat first announces that DieAmmo is due,
    // then the manager is asked as after any mission.
    const auto leave = [&](bool hasLost) {
        if (hasLost)
            FlowServices::offerBecameDue->Broadcast("offerBecameDue", "DieAmmo");
        return World::StartTask(manager.RequestOffer(MenuModes::inGame, MenuModes::map));
    };
    std::optional<DateTime> end;
    for (int i = 0; i < 2; ++i) { // It comes again after two more, with its clock running on.
        // Neither defeat brings the offer by itself. It comes with the next return, here one
        // without a defeat, and the return after that brings none.
        for (int defeat = 0; defeat < 2; ++defeat) {
            EXPECT_TRUE(Await(leave(true)));
            EXPECT_FALSE(Dialog::Visible());
        }
        const auto offering = leave(false);
        const OfferController* shown = AwaitOffer();
        ASSERT_TRUE(shown) << i;
        EXPECT_EQ(shown->GetData().id, "ammoStrong");
        // In the first round the end is compared with itself; in the second it must equal the
        // first one, so showing the offer again doesn't extend it.
        EXPECT_EQ(end.value_or(*shown->GetData().endTime), *shown->GetData().endTime);
        end = shown->GetData().endTime;
        Press(KeyCode::Escape);
        EXPECT_TRUE(Await(offering));
        EXPECT_TRUE(Await(leave(false)));
    }

    // An unknown spot must end its task, not leave the caller waiting.
    EXPECT_TRUE(Await(World::StartTask(InterstitialOfferManager::ShowOfferSpot("nowhere"))));
    const auto pack = World::StartTask(InterstitialOfferManager::ShowGacha("Perks"));
    ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardPack>() != nullptr; }));
    Run(1);
    Press(KeyCode::Escape);
    EXPECT_TRUE(Await(pack));
}

/// Also through the armoury. From there he may come without having played, too, on his way to a mission.
TEST_F(OfferScreensTest, OtherOffersComeWhenHeReturnsToTheMap)
{
    TutorialManager::enableTutorial = true;
    MetaConstsManager::metaConsts->onboardingForceOff = true; // He has had all lessons.
    MetaConstsManager::metaConsts->uiVIPEnabled = false;
    Offers().LogFirstLaunch(false); // When the game runs for the first time, none comes.
    // The first round only passes through the armoury and must bring no offer. In the second, the
    // request on leaving the mission ends without a dialog, and the offer appears on the way from
    // the armoury to the map.
    for (const bool hasPlayed : {false, true}) {
        if (hasPlayed)
            EXPECT_TRUE(Await(World::StartTask(InterstitialOfferManager::Instance()->RequestOffer(MenuModes::inGame, MenuModes::armory))));
        MenuController::TransitionToMode(MenuModes::armory);
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        MenuController::TransitionToMode(MenuModes::map);
        // The change has to be seen running first. Otherwise the next wait, which also ends when
        // no change is active, would be over before it began.
        ASSERT_TRUE(AwaitThat([] { return MenuController::GenericTransitionActive(); }));
        const auto isOnMap = [] { return MenuController::GetMode() == MenuModes::map; };
        // Whichever comes first tells the rounds apart: without an offer the mode turns to map
        // under the cover, with one the cover goes while the mode is still another.
        ASSERT_TRUE(AwaitThat([&] { return isOnMap() || !MenuController::GenericTransitionActive(); }));
        EXPECT_EQ(isOnMap(), !hasPlayed) << "Only an offer lifts the cover before he is there.";
        if (!hasPlayed)
            ASSERT_TRUE(AwaitMode(MenuModes::map));
    }
    const OfferController* shown = AwaitOffer();
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->GetData().id, "starterCash");
    Press(KeyCode::Escape);
    // The second round hasn't waited for the map; he gets there only now that the offer is closed.
    EXPECT_TRUE(AwaitMode(MenuModes::map));
}

/// From every side at once, while every tenth request fails and some layouts are broken.
TEST_F(OfferScreensTest, EachAskerGetsHisAnswer)
{
    // Empties both stores of layouts and runs for a second, so that only objects still in use are
    // counted. Templates are left out, as they may stay loaded.
    const auto countObjects = [] {
        ClearOfferLayouts();
        SceneDeserializer::DestroyCachedLayout();
        Run(1);
        return std::size_t(std::ranges::count_if(World::FindAllLoaded<Transform>(),
                                                 [](const Transform* each) { return !each->GetSceneObject().IsTemplate(); }));
    };
    constexpr std::array types{"DieAmmo", "Travel", "DieStory", "LowEnergy", "Nothing"};
    std::size_t objects = 0;
    // The first ten rounds load whatever stays for good, and the count is taken after them. Ten
    // more rounds must end with the same number, or something is left behind each time.
    for (int round = 0; round < 20; ++round) {
        if (round % 10 == 9)
            SetFaults(R"({"faults": [{"message": "Offer", "error": "GracefulFail:Later", "times": 1}]})");
        std::vector<TaskHandle> asking;
        OfferItemData broken;
        broken.type = OfferItemData::Type::Offer;
        broken.meta.offerLayout = round % 2 == 0 ? "Missing" : "Welcome"; // The second one is no offer.
        // All four start before the next frame, so they compete for the one dialog. The type
        // changes with the round: round 7 asks for DieStory, as 7 % 5 is 2.
        asking.push_back(World::StartTask(InterstitialOfferManager::ShowOffer({types.at(round % types.size()), {true, true, true}})));
        asking.push_back(World::StartTask(Offers().PresentOffer(broken)));
        asking.push_back(World::StartTask(Offers().PresentOffer(std::string("Travel"))));
        asking.push_back(World::StartTask(InterstitialOfferManager::ShowGacha(round % 3 == 0 ? "Perks" : "None")));
        // Pressing back every seventh frame closes whatever is open, so that waiting askers get
        // their turn. The limit of 5000 frames, 100 seconds at 0.02 each, turns a task that hangs
        // into a failure.
        for (int frame = 0; std::ranges::any_of(asking, &TaskHandle::IsRunning) && frame < 5000; ++frame) {
            if (auto* dialog = ModalDialogPrefabBase::FindOpen<Dialog>(); dialog && frame % 7 == 0)
                dialog->DoAndroidBackButton();
            if (auto* pack = ModalDialogPrefabBase::FindOpen<ModalDialog_CardPack>(); pack && frame % 7 == 0)
                pack->DoAndroidBackButton();
            World::Frame(0.02f);
        }
        ASSERT_FALSE(std::ranges::any_of(asking, &TaskHandle::IsRunning)) << round;
        EXPECT_FALSE(UIHelper::IsWaitingForServer() || UIRoot::IsModalActive()) << round;
        if (round == 9)
            objects = countObjects();
    }
    EXPECT_EQ(countObjects(), objects);
    EXPECT_FALSE(UIManager::GetSkin("Fair")) << "Nobody is drawn with it any more.";
}

TEST_F(OfferScreensTest, ALayoutMayLackACameraOrAViewport)
{
    for (const std::string field : {"uiCameraContentFG", "uiCameraContentBG", "uiViewport3DContentFG", "uiViewport3DContentBG"}) {
        SCOPED_TRACE(field);
        std::string layout = Files::Read("sample/built/templates/offers/OfferFigure.json").value();
        // Renames the first mention of the field, so the layout loads as if it had none. The name
        // must occur in the file, since replace throws when find comes back empty-handed.
        layout.replace(layout.find(field), field.size(), "forgotten");
        WriteDataFile("Common/UI/Layouts/" + field + ".json", layout);
        // The field's name also serves as the name of the changed layout, which ol picks. Each
        // turn thus loads a file of its own.
        const MetaOffer offer{.iD = field, .cost = "commodityHard:1", .meta = "ol:" + field, .rewards = {"weaponRifle"}};
        const auto shown = World::StartTask(Offers().PresentOffer(OfferItemData("Type", offer)));
        // Both outcomes will do, a dialog or a task that gives up; what counts is that the task
        // ends.
        ASSERT_TRUE(AwaitThat([&] { return (Dialog::Visible() || !shown.IsRunning()) && !UIHelper::IsWaitingForServer(); }));
        Run(1);
        if (auto* dialog = ModalDialogPrefabBase::FindOpen<Dialog>())
            dialog->DoAndroidBackButton();
        EXPECT_TRUE(Await(shown));
    }
}

/// Panels and banners of packs, in the gallery.
class OfferPanelsTest : public ScreenPictureTest
{
protected:
    OfferPanelsTest() : ScreenPictureTest(false)
    {
        Start("Widgets");
        AwaitThat([] { return World::FindObject<XUITabBar>() && World::FindObject<XUIPanelPageBase>(); });
        auto& tabs = World::FindSceneObject("Tab Bar: Pages")->RequireComponent<XUITabBar>();
        tabs.GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden); // Their number grows.
        // Finds the tab by its name, so that tabs added before it don't matter. The name has to
        // exist, or the index lies one past the last tab.
        tabs.SelectTab(int(std::ranges::find(tabs.buttonNames, "Offers") - tabs.buttonNames.begin()), false);
        // The page is ready when its three offers are active. If their number changes, this has to
        // change with it, or the wait runs out.
        AwaitThat([] {
            return std::ranges::count_if(World::FindAllLoaded<OfferController>(),
                                         [](const OfferController* each) { return each->GetSceneObject().IsActive(); }) == 3;
        });
        Run(1);
    }
};

TEST_F(OfferPanelsTest, LookRight)
{
    for (OfferController* each : World::FindAllLoaded<OfferController>())
        if (const SceneObject* time = Helper::FindInChildren(&each->GetSceneObject(), "Time Panel"))
            const_cast<SceneObject*>(time)->SetActive(false); // It depends on when the test runs.
    ExpectPictures("frontend/store/offers/OfferPanels");
}

} // namespace
