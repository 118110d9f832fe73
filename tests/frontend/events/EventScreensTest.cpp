/*
 * Plays through events as a player does, from the map to dialogs, boards, rewards and cartel, with
 * a server that answers from data files. The fixture's constructor writes those files, and a test
 * that wants others replaces them before the game starts. After that a test touches something,
 * waits until the screen or the server has followed, and looks at the result. SetFaults makes the
 * server fail or moves its clock, while ServerClock holds the game's own idea of the time, so the
 * two can be moved together or apart.
 */
#include "analytics/AnalyticsDataManager.h"
#include "content/AssetManager.h"
#include "content/AssetRef.h"
#include "devtools/DebugRequests.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "flow/boot/GameFlow.h"
#include "flow/menus/MenuController.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/MenuMode_Leaderboard.h"
#include "frontend/boards/XUIBoardWinner.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/boards/XUIPanelLeaderboardRewardItem.h"
#include "frontend/cards/XUIMiniCard.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/chat/XUIBragButton.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/TimePreference.h"
#include "frontend/events/chest/XUIPanelCartelChest.h"
#include "frontend/events/map/ModalDialog_EventPinInfo.h"
#include "frontend/events/map/XUIPanelEventMini.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/events/map/XUIPanelTypeE.h"
#include "frontend/events/points/ModalDialog_PointsEvent.h"
#include "frontend/events/points/XUIPanelPointsEventReward.h"
#include "frontend/events/points/XUIPointsBoard.h"
#include "frontend/events/points/XUIPointsBoost.h"
#include "frontend/events/points/XUIPointsTrack.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/map/MapColumn.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/raids/ModalDialog_RaidBossDiscovered.h"
#include "frontend/raids/RaidSlots.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "player/MissionRequests.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIPanel.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUITabBar.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

namespace
{

using MarkState = XUIPanelPointsEventReward::State;

/// There is one event of each kind, each in a place of its own, which have begun a day ago.
class EventPlayer : public ScreenPictureTest
{
protected:
    EventPlayer() : ScreenPictureTest(false)
    {
        std::string events;
        // Each event's type is its code as well. What is special to it comes last, after a comma,
        // so "more" must hold at least one field or the JSON is broken.
        const auto add = [&](int place, std::string_view type, std::string_view more) {
            events += fmt::format(R"({}{{"Code": "{}", "Type": "{}", "Theme": "Zombie", "pinIndex": {}, "Date": "<date-1d>",
                                      "StartHour": "<hour-1d>", "Days": 3, "localTextID": "MarketWeek", "RewardTable": "places",
                                      "toastSetup": ["bg:6D3FB0", "icon:Event"], {}}})",
                                  events.empty() ? "" : ", ", type, type, place, more);
        };
        add(1, "PointsTarget", R"("Cat": "Personal", "FID": "commodityCash")");
        add(2, "ClanChest", R"("Cat": "Cartel", "FID": "commodityXP")");
        add(3, "HiddenTarget", R"("Cat": "Cartel", "ClanHop": true, "FID": "commodityHTarget", "missions": ["mdeRifle:1"])");
        add(4, "KillCount", R"("Cat": "Personal", "FID": "commodityZombKills")");
        add(5, "RaidBoss", R"("Cat": "Cartel", "FID": "commodityRBPoints", "bosses": ["bellows"])");
        add(6, "PvP", R"("Cat": "Personal", "showcase": true, "FID": "commodityXP")");
        WriteDataFile("LBEvents.JSON", "[" + events + "]");
        WriteDataFile("LBRewards.JSON", R"([{"Name": "places", "Places": [0, 9]}, {"Places": [10, -1], "Rewards": ["commodityHard:5"]}])");
        // One won mission is enough for the first mark at 10 but far from the second at 100,000.
        // So the tests can count on exactly one reward, of 3 commodityHard.
        WriteDataFile("ZombBar.JSON", R"([{"region": 4, "index": 0, "stars": 10, "rewards": ["commodityHard:3"]},
                                          {"region": 4, "index": 1, "stars": 100000, "rewards": ["commodityHard:300"]}])");
        // Without experience, so that no new level comes between.
        Files::ReplaceInCache(
            serverFolder.path / "content/server/NewPlayer.json",
            R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "commodityEnergy", "value": 9}, {"fID": "commodityHard", "value": 30},
                                  {"fID": "weaponRifle"}, {"fID": "heroHero_1_1"}]})");
    }

    // The map's mode comes before its panels, so both are awaited. This needs a PointsTarget event
    // that is on the map from the first day; tests with other data call Start and wait for
    // themselves.
    static bool Begin()
    {
        Start();
        return AwaitMode(MenuModes::map) && AwaitThat([] { return FindPanel(LeaderboardEventType::PointsTarget); });
    }
    // Null if no panel holds an event of this type, which the tests also use to see that an event
    // has left the map. Panels without an event are passed over.
    static XUIPanelEventMini* FindPanel(LeaderboardEventType type)
    {
        for (XUIPanelEventMini* panel : World::FindSceneObject("Map Column")->GetComponentsInChildren<XUIPanelEventMini>(true))
            if (panel->GetEvent() && panel->GetEvent()->type == type)
                return panel;
        return nullptr;
    }
    /// Or the tile that stands for it.
    static void TouchPanel(LeaderboardEventType type)
    {
        // The panel has to be there already, as the result of FindPanel is used unasked.
        Touch(World::FindObject<XUIMapColumn>()->FindElement(*FindPanel(type))->GetSceneObject());
    }
    static LiveEvent FindEvent(LeaderboardEventType type) { return LeaderboardManager::Instance()->GetActiveEvent(type, true); }
    static ModalDialog_PointsEvent* FindDialog() { return ModalDialogPrefabBase::FindOpen<ModalDialog_PointsEvent>(); }
    // Marks count from 0 in the order of the track, so 0 is the one at 10 points. The dialog must
    // be open, and an index beyond the last mark throws.
    static XUIPanelPointsEventReward& GetMark(int index)
    {
        return *FindDialog()->rewardTrack->GetSceneObject().GetComponentsInChildren<XUIPanelPointsEventReward>(true).at(std::size_t(index));
    }
    // Tells whether an active camera draws the component's layer: for layer 5 it looks for the bit
    // 1 << 5 = 32 in the culling mask. It doesn't tell whether the component lies within the
    // picture or behind something else.
    static bool IsSeen(const Component& component)
    {
        return std::ranges::any_of(World::FindAllLoaded<Camera>(), [&](const Camera* camera) {
            return camera->IsActiveAndEnabled() && camera->cullingMask & 1 << component.GetSceneObject().GetLayer();
        });
    }
    static bool AwaitAnswer()
    {
        // Without this the wait could be over before the request has even begun, as nothing would
        // be waiting for the server yet.
        Run(0.2f);
        return AwaitThat([] { return !UIHelper::IsWaitingForServer(); });
    }
    static bool CloseDialogs()
    {
        // The condition itself does the closing, anew at each try, since one dialog can follow
        // another or an answer can still be on its way. It holds only when none of these is left.
        return AwaitThat(
            [] {
                ModalDialogPrefabBase::OnExitUI();
                return !FindDialog() && !ModalDialog_GenericConfirmation::IsActive() && !UIHelper::IsWaitingForServer();
            },
            0.1f);
    }
    /// Back to the map from wherever an event has led him.
    static bool GoHome(const TaskHandle& opening)
    {
        // Each try closes what is open, and goes home only once the opening task has ended and no
        // dialog, request or transition is left. Going home any sooner could collide with what the
        // task still does. The mode is read again at the end, so a transition that takes longer is
        // simply awaited by the next tries.
        return AwaitThat(
            [&] {
                ModalDialogPrefabBase::OnExitUI();
                MenuOverlay_SocialFoldout::HideChatWindow();
                if (opening.IsRunning() || FindDialog() || ModalDialog_GenericConfirmation::IsActive() || UIHelper::IsWaitingForServer() ||
                    MenuController::GenericTransitionActive() || MenuController::IsLeavingScreen())
                    return false;
                if (MenuController::GetMode() != MenuModes::map)
                    MenuController::TransitionToHome();
                return MenuController::GetMode() == MenuModes::map;
            },
            0.1f);
    }
    // There are two ways to get there, the cartel's own screen and its page in the social foldout,
    // and either will do.
    static bool IsAmongCartels()
    {
        return MenuController::GetMode() == MenuModes::cartel || MenuOverlay_SocialFoldout::GetPage() == SocialPage::Cartel;
    }
    // Wins a mission by its two requests alone, without playing it. The end is sent only when the
    // start has been answered. A failed ASSERT leaves just this method, and the test goes on,
    // though it counts as failed.
    static void Win()
    {
        ASSERT_TRUE(Await(*RequestStartMission("mdeRifle", "1", "", "", 0)));
        ASSERT_TRUE(Await(*RequestEndMission2({.win = true, .objectives = std::vector{true}}, "", "")));
    }
    /// Above the map.
    template<class T>
    static T& MakePanel(const char* path, const char* parent)
    {
        const auto asset = AssetManager::LoadAsset(path, false);
        // The prefab can be instantiated only when it has been loaded, which takes some frames.
        EXPECT_TRUE(AwaitThat([&] { return asset->Loaded(); }));
        T& panel = Widget::Make<T>(*asset->GetAsset<SceneObject>(), World::FindSceneObject(parent)->GetTransform());
        // The word "template" is needed because the panel's type depends on T; without it the <
        // would be read as a comparison.
        panel.GetSceneObject().template RequireComponent<UIElement>().SetZIndex(100);
        return panel;
    }
    // Moves both clocks. The server is told its whole lead since the start of the test, the game's
    // clock only the step: after PassDays(2) and PassDays(12) the server is 14 * 86,400 =
    // 1,209,600 seconds ahead. Callers read the screen right afterwards, so the run at the end is
    // all the time it has to follow.
    void PassDays(int days)
    {
        daysAhead += days;
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", daysAhead * 86'400));
        ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(days));
        Run(1.1f);
    }

    // The server's lead over the real time, in days. It only grows, by each PassDays.
    int daysAhead = 0;
};

} // namespace

TEST_F(EventPlayer, CollectsWhatHisPointsBring)
{
    ASSERT_TRUE(Begin());
    TouchPanel(LeaderboardEventType::PointsTarget);
    ASSERT_TRUE(AwaitThat([] { return FindDialog(); }));
    // He has no points yet, so the first mark is locked, and no boost has been bought whose time
    // could be shown.
    EXPECT_EQ(FindDialog()->uiTextBlockScore->GetText(), "0");
    EXPECT_EQ(GetMark(0).GetState(), MarkState::Locked);
    EXPECT_EQ(FindDialog()->boost->uiTextBlockTime->GetText(), "");
    Run(1); // It's there.
    Touch(FindDialog()->boost->buttonPurchase->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return !FindDialog()->boost->uiTextBlockTime->GetText().empty(); })) << "More points, from now on.";
    ASSERT_TRUE(AwaitAnswer());
    ASSERT_TRUE(CloseDialogs());

    Win();
    EXPECT_TRUE(AwaitThat([] { return FindPanel(LeaderboardEventType::PointsTarget)->GetTile().badge == 1; })) << "The map tells of it.";
    TouchPanel(LeaderboardEventType::PointsTarget);
    ASSERT_TRUE(AwaitThat([] { return FindDialog() && GetMark(0).GetState() == MarkState::Waiting; })) << "The track runs up.";
    // Noted before anything is collected, so that the reward can be told by its exact amount, 3,
    // even though the first attempt fails.
    const std::int64_t hard = ProfileManager::Instance()->Hard();
    // Only the first request for this reward is declined. The second touch below goes through
    // without the fault being lifted.
    SetFaults(R"({"faults": [{"message": "EventBarReward", "error": "GracefulFail:Later", "times": 1}]})");
    ASSERT_TRUE(AwaitAnswer());
    Touch(GetMark(0).buttonCollect->GetSceneObject());
    ASSERT_TRUE(AwaitAnswer());
    EXPECT_EQ(GetMark(0).GetState(), MarkState::Waiting) << "The server has declined, and he can try again.";
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); })) << "He is told.";
    // The message needs a moment before it takes the key, and another to go away, or the next
    // touch would hit it instead of the mark.
    Run(0.5f);
    Press(KeyCode::Escape);
    Run(0.6f);
    Touch(GetMark(0).buttonCollect->GetSceneObject());
    ASSERT_TRUE(AwaitThat([&] { return ProfileManager::Instance()->Hard() == hard + 3; }));
    // The dialog is still open, as FindDialog has to find it here, but no camera draws its layer
    // any longer.
    EXPECT_TRUE(AwaitThat([] { return !IsSeen(*FindDialog()); })) << "The cards come, and it would cover them.";
    ASSERT_TRUE(CloseDialogs());

    // It ends while he looks at it.
    TouchPanel(LeaderboardEventType::PointsTarget);
    ASSERT_TRUE(AwaitThat([] { return FindDialog() && GetMark(0).GetState() == MarkState::Collected; }));
    const std::string before = FindDialog()->uiTextBlockState->GetText();
    // The event lasts 3 days and began one day ago, so two more bring it to its end. The dialog
    // stays open meanwhile and has to change by itself.
    PassDays(2);
    EXPECT_NE(FindDialog()->uiTextBlockState->GetText(), before);
    // Once the event is over there is nothing left to boost, so the offer goes away.
    EXPECT_EQ(FindDialog()->boost->GetSceneObject().RequireComponent<UIElement>().GetVisibility(), UIElement::VisibilityType::Collapsed);
    ASSERT_TRUE(CloseDialogs());
    // The only mark he had reached has been collected, so the map has nothing more to tell.
    EXPECT_EQ(FindPanel(LeaderboardEventType::PointsTarget)->GetTile().badge, 0);
    const XUIPanelEventMini* unplayed = FindPanel(LeaderboardEventType::KillCount);
    ASSERT_TRUE(unplayed) << "Who has had no part in it can see the results, too.";
    EXPECT_EQ(unplayed->uiTextBlockPrompt->GetText(), "Event over");
    // Fifteen days after its start the results are gone from the map as well.
    PassDays(12);
    EXPECT_FALSE(FindPanel(LeaderboardEventType::PointsTarget)) << "It's long over.";
}

TEST_F(EventPlayer, SeesPlacesWhereThereAreAny)
{
    // Both are personal events, but only the first shows a board in its dialog. Its commodityImage
    // differs from its FID, so that the two pictures checked below can be told apart.
    WriteDataFile("LBEvents.JSON", R"([
        {"Code": "cash", "Type": "PointsTarget", "Cat": "Personal", "pinIndex": 1, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 3,
            "FID": "commodityCash", "commodityImage": "Target", "localTextID": "PennyHunt", "toastSetup": ["icon:Cash"]},
        {"Code": "hunt", "Type": "HiddenTarget", "Cat": "Personal", "pinIndex": 2, "Date": "<date-1d>", "StartHour": "<hour-1d>", "Days": 3,
            "FID": "commodityHTarget", "localTextID": "YardHunt", "toastSetup": ["icon:Target"]}])");
    ASSERT_TRUE(Begin());
    Win();
    TouchPanel(LeaderboardEventType::PointsTarget);
    // The first row of the board, or null while there is none. It goes through the dialog, so
    // callers have to ask for that first.
    const auto findRow = [] {
        return FindDialog()->pageLeaderboard->GetSceneObject().GetComponentInChildren<XUIPanelLeaderboardEntryItem>(false);
    };
    // The row can be there before his place is known, so a position above 0 is awaited too.
    ASSERT_TRUE(AwaitThat([&] { return FindDialog() && findRow() && findRow()->GetPlace().position > 0; }));
    EXPECT_EQ(findRow()->imageCommodity->GetImage()->GetAtlasSprite(), "Target");
    ASSERT_TRUE(CloseDialogs());
    Run(0.5f);
    TouchPanel(LeaderboardEventType::HiddenTarget);
    EXPECT_TRUE(AwaitThat([] {
        return FindDialog() && FindDialog()->pageLeaderboard->uiElementLB->GetVisibility() == UIElement::VisibilityType::Collapsed;
    }));

    ASSERT_TRUE(CloseDialogs());
    // Enters the full board directly, with the event in the request, and not by way of the map.
    MenuController::TransitionToMode(
        MenuModes::leaderboard, EventRequest{.event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::PointsTarget)});
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard) && AwaitAnswer());
    // The winner's picture is named after the FID, "MET_" and commodityCash, while the row in the
    // dialog took the commodityImage, Target.
    EXPECT_EQ(MenuController::RawLogicMode<MenuMode_Leaderboard>()->Elements().winner->uiImageCommodity->GetAtlasSprite(),
              "MET_commodityCash");
}

TEST_F(EventPlayer, SeesTheCardThatBringsMorePoints)
{
    WriteDataFile("LBEvents.JSON", R"([{"Code": "cup", "Type": "Arena", "Cat": "Personal", "showcase": true, "pinIndex": 1, "Days": 3,
        "Date": "<date-1d>", "StartHour": "<hour-1d>", "FID": "commodityArenaHero", "localTextID": "YardCup", "pointBoosterGear": "perkCalm",
        "hoursShowcaseVIPOnly": 48, "toastSetup": ["icon:Trophy"]}])");
    // Begin would wait in vain here, as the data has no PointsTarget event.
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return FindPanel(LeaderboardEventType::Arena); }));
    Run(0.5f);
    TouchPanel(LeaderboardEventType::Arena);
    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails(); }));
    const auto& details = *World::FindObject<XUIPanelMapDetails_Event>();
    const SharedCard card = details.leaderboardUI->miniCard->GetMetaCard();
    // With no card the text is empty, so the check fails with a readable message and not by
    // following a null pointer.
    EXPECT_EQ(card ? card->fID : "", "perkCalm_1_0") << "It has no level 1.";
    // The first 48 hours are for VIPs, and only 24 of them have passed.
    EXPECT_TRUE(details.uiTextBlockTimer->GetText().starts_with("Play in")) << "It's still for VIPs.";
    const std::string title = details.leaderboardUI->uiTextBlockTitle->GetText();
    // One day had passed and two more make 3, the whole length of the event. The title is kept
    // from before, as only the change matters.
    PassDays(2);
    EXPECT_NE(details.leaderboardUI->uiTextBlockTitle->GetText(), title) << "It ends while he looks, and nothing brings more points.";
}

TEST_F(EventPlayer, SeesATickOnlyAtThePrizeOfHisPlace)
{
    // His place lies somewhere from 1 to 999, however many others are on the board, so he stands
    // in the first prize's range and outside the second's.
    WriteDataFile("LBRewards.JSON", R"([{"Name": "places", "Places": [0, 0]}, {"Places": [1, 999], "Rewards": ["commodityHard:5"]},
                                        {"Places": [1000, -1], "Rewards": ["commodityHard:1"]}])");
    ASSERT_TRUE(Begin());
    Win();
    MenuController::TransitionToMode(
        MenuModes::leaderboard, EventRequest{.event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::PointsTarget)});
    ASSERT_TRUE(AwaitMode(MenuModes::leaderboard) && AwaitAnswer());
    // One character for each prize in the order shown, so a single comparison checks their number,
    // their order and their ticks. The table's first row has no rewards and gets no entry, which
    // leaves two.
    std::string ticks;
    const SceneObject& prizes = MenuController::RawLogicMode<MenuMode_Leaderboard>()->Elements().uiStackPanelRewards->GetSceneObject();
    for (const XUIPanelLeaderboardRewardItem* prize : prizes.GetComponentsInChildren<XUIPanelLeaderboardRewardItem>(false))
        ticks += prize->uiImageState->GetVisibility() == UIElement::VisibilityType::Visible ? '+' : '-';
    EXPECT_EQ(ticks, "+-");
}

TEST_F(EventPlayer, FillsTheChestAndFindsItInTheInbox)
{
    WriteDataFile("LBEvents.JSON", R"([{"Code": "chest", "Type": "ClanChest", "Cat": "Cartel", "ClanHop": true, "pinIndex": 1, "Days": 3,
        "Date": "<date-1d>", "StartHour": "<hour-1d>", "FID": "commodityCash", "localTextID": "FairChest", "RewardTable": "chest",
        "toastSetup": ["icon:Event"]}])");
    // Two rows carry rewards, hence the "of 2" below. A single mission has to bring the cartel at
    // least 100 but less than 10,000, so that just the first level is reached.
    WriteDataFile("LBRewards.JSON", R"([{"Name": "chest", "Places": [0, 99]}, {"Places": [100, 9999], "Rewards": ["commodityHard:5"]},
                                        {"Places": [10000, -1], "Rewards": ["commodityHard:50"]}])");
    Files::ReplaceInCache(serverFolder.path / "content/server/Post.json", R"([{"type": "MsgTypeNewCard", "group": "Rewards",
        "posted": "<time-1h>", "texts": ["TX_INBOXMESSAGE_Welcome_Title", "TX_INBOXMESSAGE_Welcome_Desc"], "rewards": ["commodityCash:5"]}])");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Joining may open screens and dialogs of its own. GoHome waits until the task has ended and
    // clears them away.
    ASSERT_TRUE(GoHome(World::StartTask(JoinCartel(MetaID("cartelOwls")))));
    auto& chest = MakePanel<XUIPanelCartelChest>("templates/events/Chest.json", "Element: Mission");
    // Filled once before the mission, so that the panel knows the old level and has a rise to show
    // when it is filled again.
    chest.Populate();
    Win();
    // The members' cards are kept after a fetch. Without dropping them the next one could still
    // give the points from before the mission.
    CartelDataManager::Instance()->DropPlayerCardsCache();
    ASSERT_TRUE(Await(World::StartTask(CartelDataManager::Instance()->FetchPlayerCartel())));
    chest.Populate();
    ASSERT_TRUE(AwaitThat([&] { return chest.uiImageChest->GetScale().x > 1; })) << "It swells when the level is reached.";
    // While the chest swells it still shows the old level, and the new one comes after. Nothing
    // may run between the wait and this check.
    EXPECT_EQ(chest.uiTextBlockChest->GetText(), "0 of 2");
    EXPECT_TRUE(AwaitThat([&] { return chest.uiTextBlockChest->GetText() == "1 of 2"; }));

    // A present lies in his inbox already, but that is not what he is led to.
    const auto leadsToInbox = [&] { return chest.buttonInbox->GetUI()->GetVisibility() == UIElement::VisibilityType::Visible; };
    ASSERT_TRUE(Await(World::StartTask(InboxManager::Instance()->Refresh())));
    // Makes sure that a reward really lies there. Otherwise the button could be missing below
    // merely because the inbox is empty.
    ASSERT_FALSE(InboxManager::Instance()->GetMessages(MetaMessage::InBoxGroup::Rewards).empty());
    ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(2)); // The server hasn't shared it out yet.
    // The panel's colour shows that it has noticed the end, so the check of the button after it
    // isn't made too early.
    ASSERT_TRUE(AwaitThat([&] { return chest.uiBorderBackground->GetVertexColour() == chest.colourPanel_PostEvent; }));
    EXPECT_FALSE(leadsToInbox());
    // The server follows by the same two days, 2 * 86,400 = 172,800 seconds. Now the event has
    // ended for it too, and the next refresh can bring the chest's reward.
    SetFaults(R"({"secondsAhead": 172800})");
    ASSERT_TRUE(Await(World::StartTask(InboxManager::Instance()->Refresh())));
    EXPECT_TRUE(AwaitThat(leadsToInbox));
}

TEST_F(EventPlayer, PlaysForTwoWeeks)
{
    // Two events with the same code, a week apart, so only their dates keep their points and
    // rewards apart. Each has one day of preview and 3 days of play.
    std::string events;
    for (const int day : {1, 8})
        events += fmt::format(R"({}{{"Code": "fair", "Type": "PointsTarget", "Cat": "Personal", "pinIndex": 1, "Date": "<date+{}d>",
                                  "StartHour": "<hour+{}d>", "Days": 3, "PreviewDays": 1, "FID": "commodityCash", "RewardTable": "first",
                                  "localTextID": "MarketWeek", "toastSetup": ["icon:Event"]}})",
                              events.empty() ? "" : ", ", day, day);
    WriteDataFile("LBEvents.JSON", "[" + events + "]");
    // Only the first place gets a reward, so each event can bring him one message at most.
    WriteDataFile("LBRewards.JSON", R"([{"Name": "first", "Places": [1], "Rewards": ["commodityHard:5"]}])");
    WriteDataFile("LeaderBoards.JSON", "[]"); // The best of a week get post, too.
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Asks the server each time, so the difference between two calls is what has arrived in
    // between.
    const auto countPost = [] {
        const auto request = RequestPostBoxNum();
        EXPECT_TRUE(Await(*request));
        return request->returnParam;
    };
    const auto post = countPost();
    std::string phases;
    std::vector<std::int64_t> points; // Of each event on its last day.
    int collected = 0;
    for (int day = 0; day < 14; ++day) {
        SCOPED_TRACE(day);
        if (day > 0)
            PassDays(1);
        // He wins on each of the 14 days, also when no event is live. Those missions must not
        // count, or the totals compared at the end could differ.
        Win();
        // Looked up anew each day, since the panel comes and goes with its event. Where there is
        // none, the day counts as past.
        const XUIPanelEventMini* panel = FindPanel(LeaderboardEventType::PointsTarget);
        const auto state = panel ? GetPhase(*panel->GetEvent()).state : EventItem::ActiveState::Past;
        phases += state == EventItem::ActiveState::Preview    ? 'p'
                  : state == EventItem::ActiveState::Live     ? 'L'
                  : state == EventItem::ActiveState::Finished ? 'f'
                                                              : '-';
        const bool isLive = state == EventItem::ActiveState::Live;
        if (!isLive && state != EventItem::ActiveState::Finished)
            continue;
        // True only on an event's first live day, the one after its preview. It opens a new total
        // at 0, so there is always one for the live days to compare with.
        if (phases.ends_with("pL"))
            points.push_back(0);
        if (isLive) {
            const std::int64_t now = GetPlayerContribution(*panel->GetEvent());
            EXPECT_GT(now, points.back()) << "Each mission counts.";
            points.back() = now;
        }
        // The first event is asked for its reward on each live day and once more after its end,
        // and only the first time may it pay. The second is asked only on the day after its end,
        // when the reward must still be there.
        if (isLive && points.size() == 2)
            continue; // This time he collects late.
        // On day 4 one reward is collected and one event has begun, so nothing waits. On day 11 it
        // is 1 against 2, and the text must say how long he can still collect.
        const bool isWaiting = !isLive && collected < std::ssize(points);
        EXPECT_EQ(GetCollectText(*panel->GetEvent()).starts_with("Collect within"), isWaiting) << "He reads how long he can.";
        const std::int64_t hard = ProfileManager::Instance()->Hard();
        const auto request = RequestEventStarBarReward(2, 0);
        // The result isn't checked here, because on most days the server is meant to refuse.
        Await(*request);
        // Counts only if the request is done and has brought exactly 3. Hard is read after
        // Acknowledge.
        collected += request->Acknowledge() == Outcome::Done && ProfileManager::Instance()->Hard() == hard + 3;
    }
    // One letter for each day: a day of preview, three live, one finished and two with nothing,
    // then the same again.
    EXPECT_EQ(phases, "pLLLf--pLLLf--");
    ASSERT_EQ(points.size(), 2U);
    EXPECT_EQ(points[0], points[1]) << "The second event counts anew.";
    EXPECT_EQ(collected, 2) << "Once in each.";
    EXPECT_EQ(countPost(), post + 2) << "He was the first in both.";
}

TEST_F(EventPlayer, LearnsWhatHeLacks)
{
    ASSERT_TRUE(Begin());
    // Both belong to the category Cartel, so they can't be opened without one. Each round ends on
    // the map, as the next one begins there.
    for (const LeaderboardEventType type : {LeaderboardEventType::ClanChest, LeaderboardEventType::HiddenTarget}) {
        World::StartTask(OpenEvent(FindEvent(type)));
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); })) << "He is in no cartel.";
        // A second event is opened while the question of the first still stands. It must come to
        // nothing, and not wait its turn behind it.
        World::StartTask(OpenEvent(FindEvent(LeaderboardEventType::PointsTarget)));
        Run(0.5f);
        EXPECT_FALSE(FindDialog()) << "One at a time.";
        Press(KeyCode::Escape);
        Run(0.5f);
        EXPECT_FALSE(IsAmongCartels()) << "He has only closed it.";
        World::StartTask(OpenEvent(FindEvent(type)));
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
        Run(0.5f);
        Touch("Button: Positive Action");
        Run(0.5f);
        EXPECT_TRUE(IsAmongCartels()) << "There he finds one.";
        MenuOverlay_SocialFoldout::HideChatWindow();
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
    }

    // An event with missions tells of itself on the map.
    TouchPanel(LeaderboardEventType::KillCount);
    Run(1);
    const auto* details = CastTo<XUIPanelMapDetails_Event>(MenuMode_Map::GetInstance()->GetShownDetails());
    ASSERT_TRUE(details);
    ASSERT_TRUE(AwaitAnswer());
    Touch(details->buttonOpen->GetSceneObject());
    // Either the event explains itself first or its screen opens at once; both count as having
    // opened it.
    const auto isTold = [] {
        return ModalDialogPrefabBase::FindOpen<ModalDialog_EventPinInfo>() || MenuController::GetMode() == MenuModes::eventMission;
    };
    EXPECT_TRUE(AwaitThat(isTold));
}

TEST_F(EventPlayer, TellsHisCartelThatHeIsTheBest)
{
    // The name begins with something that looks like a tag. If the text block took it for markup,
    // it would be missing from the stripped text that is checked below.
    Files::ReplaceInCache(serverFolder.path / "content/server/NewPlayer.json",
                          R"({"profile": {"Name": "<s9>Mila"}, "cards": [{"fID": "weaponRifle"}, {"fID": "heroHero_1_1"}]})");
    ASSERT_TRUE(Begin());
    const auto joined = World::StartTask(JoinCartel(MetaID("cartelOwls")));
    ASSERT_TRUE(GoHome(joined));
    // Enough points to put him ahead of the cartel's other members.
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityCash:9000"})));
    auto& panel = MakePanel<XUIPanelTypeE>("templates/events/PanelTypeE.json", "UIRoot:Map");
    panel.ShowScores({"Week"});
    ASSERT_TRUE(AwaitThat([&] { return panel.IsScoreShown(); }));
    EXPECT_NE(panel.uiTextBlockName->GetRichTextStrippedText().find("s9>Mila"), std::string::npos) << "A name is no markup.";
    Run(0.6f);
    const auto& button = panel.buttonBrag->GetSceneObject().RequireComponent<XUIButtonHelper>();
    // Asserted before the touch, so that the button being off afterwards can only come from
    // bragging.
    ASSERT_TRUE(button.IsEnabled());
    // Taken before the touch, so the time that is stored can't be earlier.
    const DateTime now = ServerClock::GetServerTime();
    Touch(button.GetSceneObject());
    ASSERT_TRUE(AwaitAnswer());
    EXPECT_FALSE(button.IsEnabled()) << "Once in a while.";
    EXPECT_GE(ReadTimePreference("UILeaderboardLastBrag_PvP_Player"), now);
}

TEST_F(EventPlayer, FightsTheBossThatHeHasFound)
{
    ASSERT_TRUE(Begin());
    // Sets the found boss anew each time, as handling it uses it up. The task is returned while
    // the dialog is still open, so its result can be read only after he has chosen.
    const auto find = [] {
        foundRaidBoss = MetaRBFound{.rbPack = "bellows:3:0:1900000000"};
        const auto asked = World::StartTask(HandleRaidBossDiscovery(RaidBossDiscoveryLocation::campaign));
        EXPECT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_RaidBossDiscovered>(); }));
        Run(0.5f);
        return asked;
    };
    const auto later = find();
    Press(KeyCode::Escape);
    Run(0.5f);
    // Escape gives an empty request: the task has ended, but he isn't sent anywhere.
    EXPECT_FALSE(*later.GetResult());
    const auto now = find();
    Touch(ModalDialogPrefabBase::FindOpen<ModalDialog_RaidBossDiscovered>()->buttonBattleNow->GetSceneObject());
    Run(0.5f);
    const std::optional<EventRequest> request = *now.GetResult();
    ASSERT_TRUE(request);
    EXPECT_EQ(request->event, FindEvent(LeaderboardEventType::RaidBoss));
    EXPECT_EQ(request->stage, 0);
    // No boss has been set since the last one, so the task must end at once, without a dialog and
    // with an empty request.
    EXPECT_FALSE(*World::StartTask(HandleRaidBossDiscovery(RaidBossDiscoveryLocation::campaign)).GetResult()) << "It's told once.";
}

TEST_F(EventPlayer, IsNeverCaught)
{
    ASSERT_TRUE(Begin());
    // Opens the events type by type, goes home after each, and returns how many components are
    // loaded in the end. The caches are dropped first, or an event could open without asking the
    // server and never meet the fault. The faults are set again for each type, so that one with
    // "times": 1 strikes each time.
    const auto openAll = [this](const std::string& faults = "") {
        for (int type = 1; type <= static_cast<int>(LeaderboardEventType::PvP); ++type) {
            SCOPED_TRACE(type);
            LeaderboardEntries::ForceAllOutOfDate();
            CartelDataManager::Instance()->DropPlayerCache();
            SetFaults(fmt::format(R"({{"faults": [{}]}})", faults));
            const TaskHandle opening = World::StartTask(OpenEvent(FindEvent(static_cast<LeaderboardEventType>(type))));
            Run(0.5f);
            EXPECT_TRUE(GoHome(opening));
        }
        // The faults are lifted and things get a second to settle, so that nothing still closing
        // is counted.
        SetFaults("{}");
        Run(1);
        return World::FindAllLoaded<Component>().size();
    };
    // The first round may create things that are then kept. Only the second gives a number that
    // later rounds must match.
    openAll();
    const std::size_t objects = openAll();
    // A refusal, a lost reply and a lost request. After each of them he must get home, and nothing
    // may be left over.
    for (const char* fault : {R"({"times": 1, "error": "GracefulFail:No"}, {"message": "LBsQ", "times": 1, "error": "GracefulFail:No"})",
                              R"({"times": 1, "failure": "ReplyLost"}, {"message": "LBsQ", "times": 1, "failure": "ReplyLost"})",
                              R"({"every": 10, "failure": "RequestLost"})"})
        EXPECT_EQ(openAll(fault), objects) << fault;

    // The game boots anew while the server is being asked.
    SetFaults(R"({"faults": [{"times": 1, "failure": "RequestLost"}]})");
    LeaderboardEntries::ForceAllOutOfDate();
    World::StartTask(OpenEvent(FindEvent(LeaderboardEventType::KillCount)));
    // The opening task is cut off in the middle. If it still counted as open after the restart,
    // the event at the end couldn't be opened, as only one can be at a time.
    MenuController::ForceRestart();
    ASSERT_TRUE(AwaitThat([] { return GameFlow::ShellCycleCount() == 1; }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    World::StartTask(OpenEvent(FindEvent(LeaderboardEventType::PointsTarget)));
    EXPECT_TRUE(AwaitThat([] { return FindDialog(); }));
}

TEST_F(EventPlayer, SeesAllOfIt)
{
    ASSERT_TRUE(Begin());
    Win();
    for (const char* name : {"Pin Canvas", "Map Camera"}) // What lies behind it is never quite the same.
        World::FindSceneObject(name)->SetActive(false);
    const auto hide = [](UIElement& element) { element.SetVisibility(UIElement::VisibilityType::Hidden); }; // Times differ.
    TouchPanel(LeaderboardEventType::KillCount);
    Run(1);
    hide(*World::FindObject<XUIPanelMapDetails_Event>()->uiTextBlockTimer);
    for (XUIPanelEventMini* panel : World::FindSceneObject("Map Column")->GetComponentsInChildren<XUIPanelEventMini>(true))
        hide(*panel->uiTextBlockAction);
    // Switched off only now, because TouchPanel may have needed a tile to touch.
    for (const XUIMapTile* tile : World::FindSceneObject("Map Column")->GetComponentsInChildren<XUIMapTile>(true))
        tile->GetSceneObject().SetActive(false);
    ExpectPictures("frontend/events/Map");
    Touch("Button: Ground");
    Run(0.5f);

    World::StartTask(OpenEvent(FindEvent(LeaderboardEventType::PointsTarget)));
    ASSERT_TRUE(AwaitThat([] { return FindDialog(); }));
    // The track runs up to the points of the mission, and the picture must show it at rest.
    Run(2);
    hide(*FindDialog()->uiTextBlockState);
    ExpectPictures("frontend/events/Rewards");
    FindDialog()->tabBar->SelectTab(ModalDialog_PointsEvent::Leaderboard, false);
    Run(0.5f);
    ExpectPictures("frontend/events/Ranking");
    FindDialog()->tabBar->SelectTab(ModalDialog_PointsEvent::Info, false);
    Run(0.5f);
    ExpectPictures("frontend/events/Rules");
    ASSERT_TRUE(CloseDialogs());
    Run(0.5f);

    // As the cartel's page has it.
    auto& chest = MakePanel<XUIPanelCartelChest>("templates/events/Chest.json", "Element: Mission");
    chest.Populate(true);
    // He has joined no cartel in this test, and the chest is shown all the same.
    EXPECT_TRUE(chest.IsVisible());
    hide(*chest.uiTextBlockTime);
    ExpectPictures("frontend/events/Chest");
}
