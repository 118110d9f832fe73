/*
 * Plays through visits to the PvP lobby by touch and key: matches won and lost, chests, streaks,
 * energy offers, events, and leaving at awkward moments. A test first writes what the player owns,
 * then Begin starts a server with a plan for the opponent and brings the game to the lobby's
 * intro. From there the tests wait for a state rather than for a fixed time, and compare what the
 * screen shows with what the profile holds.
 */
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "flow/LessonServices.h"
#include "frontend/events/EventEntry.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/pvp/ModalDialog_PvPChestUnlock.h"
#include "frontend/pvp/PvPChests.h"
#include "frontend/pvp/XUIPanelPvPWinningStreak.h"
#include "frontend/pvp/XUIPvPChestGroup.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "server/ServerClock.h"
#include "tests/pvp/MatchVisit.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

class LobbyTest : public MatchVisit
{
protected:
    // What the player owns or the server's files must be changed before this, as it starts the
    // server anew. The plan needs the new server and has to be there before the game. The result
    // is false as soon as one of the steps doesn't come.
    bool Begin(std::string_view plan)
    {
        RestartServer();
        Plan(plan);
        Start();
        return AwaitMenu() && AwaitMode(MenuModes::map) && OpenLobby() && AwaitIntro();
    }
    /// To a new player.
    void GiveChests() const
    {
        constexpr std::string_view cards = R"("cards": [)";
        std::string player = *Files::Read("sample/server/NewPlayer.json");
        // Goes in right behind the opening bracket, and its last comma joins it to the sample's
        // first card. So the sample must have this very text and at least one card.
        player.insert(player.find(cards) + cards.size(), R"({"fID": "miscChest_1_0", "value": 0}, {"fID": "miscChest_1_0", "value": 1},)");
        Files::ReplaceInCache(serverFolder.path / "content/server/NewPlayer.json", player);
    }
    static bool AwaitIntro()
    {
        // The lobby has this property only in its intro with nothing before it, so it serves as
        // the sign that he can touch the buttons.
        return AwaitThat([] { return GetLobby().GetIsValidForPurchaseConsuming(); });
    }
    static PvPChest::State GetChestState()
    {
        // Looks at the first chest only, which is enough for a player who owns one.
        const std::vector<PvPChest> chests = PvPChests::GetAll();
        return chests.empty() ? PvPChest::State::Empty : chests.front().state;
    }

    // Listens from the fixture's beginning, so a test can go through the whole visit at its end.
    const LogCapture log;
};

TEST_F(LobbyTest, AVictoryLeadsToAnOpenChest)
{
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    ASSERT_TRUE(EnterMatch());
    EXPECT_EQ(Finish(2), "Victory");
    Run(0.5f);
    Touch("Button: Action Right");
    ASSERT_TRUE(AwaitIntro());
    Run(0.5f);
    XUIPvPChestGroup& chests = *GetElements().chestGroupUI;
    ASSERT_TRUE(chests.AvailableToUnlock());
    Touch(chests.buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat(&ModalDialog_PvPChestUnlock::IsOpen));
    Run(1);
    Touch("Button: Positive Action");
    // The first touch only begins the unlocking. The same button, touched again after the chest is
    // unlocked, opens it.
    ASSERT_TRUE(AwaitThat([] { return GetChestState() == PvPChest::State::Unlocking; }));
    ASSERT_TRUE(Wait([] { return GetChestState() == PvPChest::State::Unlocked; }, 70));
    Run(0.5f);
    // Counted just before the chest is opened, so that the match's own reward doesn't pass for its
    // content.
    const std::int64_t cash = Count("commodityCash");
    Touch("Button: Positive Action");
    ASSERT_TRUE(AwaitThat([] { return PvPChests::GetAll().empty(); }));
    EXPECT_GT(Count("commodityCash"), cash);
    EXPECT_TRUE(AwaitThat(&ModalDialog_CardReward_V2::IsActive)) << "He sees what was in it.";
    Run(1);
    const auto* dialog = ModalDialogPrefabBase::FindOpen<ModalDialog_PvPChestUnlock>();
    // Either the dialog is gone or its camera is off; in both cases the cards can be seen.
    EXPECT_FALSE(dialog && dialog->buttonPositiveAction->GetUI()->GetRoot()->GetCameraUI()->IsActiveAndEnabled())
        << "Nothing lies before it.";
}

TEST_F(LobbyTest, OnlyOneChestUnlocksAtATime)
{
    GiveChests();
    ASSERT_TRUE(Begin("{}"));
    Run(0.5f);
    Touch(GetElements().chestGroupUI->buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat(&ModalDialog_PvPChestUnlock::IsOpen));
    Run(1);
    const auto& dialog = *ModalDialogPrefabBase::FindOpen<ModalDialog_PvPChestUnlock>();
    Touch(dialog.buttonPositiveAction->GetSceneObject());
    const auto isUnlocking = [](const PvPChest& chest) { return chest.state == PvPChest::State::Unlocking; };
    // Waits for exactly one, so the other chest is known to be still locked when he turns to it.
    ASSERT_TRUE(AwaitThat([&] { return std::ranges::count_if(PvPChests::GetAll(), isUnlocking) == 1; }));
    Run(0.5f);
    Touch(dialog.buttonChestPrevious->GetSceneObject());
    Run(0.5f);
    EXPECT_FALSE(dialog.buttonPositiveAction->GetIsActive()) << "The other one can only be had at once.";
    const std::int64_t diamonds = Count("commodityHard");
    Touch(dialog.buttonPurchaseAction->GetSceneObject());
    // The chest he pays for is opened at once and leaves the list. The one that remains must be
    // the one that was unlocking, and it goes on doing so.
    ASSERT_TRUE(AwaitThat([] { return PvPChests::GetAll().size() == 1; }));
    EXPECT_LT(Count("commodityHard"), diamonds);
    EXPECT_TRUE(isUnlocking(PvPChests::GetAll().front()));
    EXPECT_TRUE(AwaitThat(&ModalDialog_CardReward_V2::IsActive));
}

TEST_F(LobbyTest, WhoHasNoRoomForAChestIsToldBeforeAndAfter)
{
    // Four chests take up all the room, so the victory below can't bring a fifth.
    Give(R"({"fID": "miscChest_1_1", "value": 0}, {"fID": "miscChest_1_0", "value": 1}, {"fID": "miscChest_1_0", "value": 2},
            {"fID": "miscChest_1_0", "value": 3})");
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    const std::string warning = TextManager::Msg("TX_PVP_Lobby_ChestsFull");
    // The rule's text holds more than the warning, hence the search within it.
    EXPECT_NE(GetElements().uiTextBlockRule->GetText().find(warning), std::string::npos);
    ASSERT_TRUE(EnterMatch());
    ASSERT_EQ(Finish(2), "Victory");
    EXPECT_TRUE(GetElements().uiTextBlockNoChest->GetIsVisibleInHierarchy());
    Run(0.5f);
    Touch("Button: Action Right");
    ASSERT_TRUE(AwaitIntro());
    XUIPvPChestGroup& chests = *GetElements().chestGroupUI;
    EXPECT_TRUE(chests.AvailableToCollect()) << "What can be opened comes first.";
    Run(0.5f);
    Touch(chests.buttonAction->GetSceneObject());
    // One chest less makes room again, and the lobby has to notice it without being opened anew.
    EXPECT_TRUE(AwaitThat([&] { return GetElements().uiTextBlockRule->GetText().find(warning) == std::string::npos; }));
}

TEST_F(LobbyTest, AShieldKeepsTheStreakAfterADefeat)
{
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    ASSERT_TRUE(EnterMatch());
    ASSERT_EQ(Finish(2), "Victory");
    XUIPanelPvPWinningStreak& streak = *GetElements().winningStreakResultUI;
    EXPECT_EQ(streak.uiTextBlockPromptValue->GetText(), "1/2");
    EXPECT_EQ(streak.timelineAnimation->GetActiveRange()->identifier, "NumberIncrease");
    Run(0.5f);
    Touch(streak.buttonProtect->GetSceneObject());
    ASSERT_TRUE(AwaitThat([&] { return streak.IsProtected(); }));
    // What is left after the shield is paid for.
    EXPECT_EQ(Count("commodityHard"), 25);
    // A new plan between the matches is enough, without another server. Now the opponent kills and
    // the player doesn't, which makes it a defeat.
    Plan(R"({"players": ["madeupAda"], "killsAfter": [5]})");
    ASSERT_TRUE(EnterMatch());
    EXPECT_EQ(Finish(0), "Defeat");
    // The one victory still counts; without the shield the defeat would have ended the streak.
    EXPECT_EQ(ProfileManager::Instance()->PvPWinStreak(), 1);
}

/// By the device's key the lobby comes at once, and what it asks afterwards.
TEST_F(LobbyTest, WhoCannotPlayOnIsOfferedEnergy)
{
    // Replaces the whole player, so he owns just these cards: one energy, which the match below
    // uses up.
    Files::ReplaceInCache(serverFolder.path / "content/server/NewPlayer.json",
                          R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "commodityPvPEnergy", "value": 1},
                              {"fID": "commodityHard", "value": 9}, {"fID": "weaponRifle"}, {"fID": "heroHero_1_1"}]})");
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    Touch("Button: Action Right");
    ASSERT_TRUE(AwaitThat([] { return GetLobby().GetInterfaceMode() == InterfaceMode::Searching; }));
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitIntro()) << "The key also ends the search.";
    // That he can still enter shows that the search he gave up didn't cost him his only energy.
    ASSERT_TRUE(EnterMatch());
    ASSERT_EQ(Finish(2), "Victory");
    Run(0.5f);
    // Switched on only after the match, so that nothing is offered before.
    TutorialManager::enableTutorial = true; // Otherwise nobody is offered anything.
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_DynamicOffer::Visible() && !UIHelper::IsWaitingForServer(); }));
    // The lobby is already back in its intro, but the offer lies before it, so nothing may be
    // bought there until the next key closes it.
    EXPECT_EQ(GetLobby().GetInterfaceMode(), InterfaceMode::Intro);
    EXPECT_FALSE(GetLobby().GetIsValidForPurchaseConsuming());
    Run(1);
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitIntro());
}

/// Nothing may be left of a visit, however it ends.
TEST_F(LobbyTest, WhoLeavesAtABadMomentLeavesNothingBehind)
{
    GiveChests();
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    // Each visit ends before a match is played, so this amount has to be the same after every one.
    const std::int64_t energy = Count("commodityPvPEnergy");
    const auto isCountdown = [] { return GetElements().uiElementCountdown->GetVisibility() == UIElement::VisibilityType::Visible; };
    // The first and the last moment are the same, so that the objects left after them can be
    // compared.
    const std::pair<const char*, std::function<bool()>> moments[]{
        {"in the countdown", isCountdown},
        {"as the search begins", [] { return GetLobby().GetInterfaceMode() == InterfaceMode::Searching; }},
        {"while he waits", [] { return GetMatch() != nullptr; }},
        {"as the opponent appears", [] { return GetMatch() && GetMatch()->EmptySlots() == 0; }},
        {"while the level loads", [] { return GetLobby().GetInterfaceMode() == InterfaceMode::Matched; }},
        {"with a chest before him", &ModalDialog_PvPChestUnlock::IsOpen},
        {"in the countdown again", isCountdown},
    };
    std::size_t objects = 0; // After the first visit, which leaves what the player has taken along ready for the next one.
    for (const auto& [moment, isNow] : moments) {
        SCOPED_TRACE(moment);
        Run(0.5f);
        // Compares the words, as the name is a plain pointer. Only this moment begins with the
        // chest's button instead of the search.
        if (moment == std::string_view("with a chest before him"))
            Touch(GetElements().chestGroupUI->buttonAction->GetSceneObject());
        else
            Touch("Button: Action Right");
        ASSERT_TRUE(Wait(isNow, 30));
        MenuController::TransitionToMode(MenuModes::map);
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        // Neither a match, nor a wait for the server, nor a spent energy may outlast the lobby.
        EXPECT_EQ(GetMatch(), nullptr);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_EQ(Count("commodityPvPEnergy"), energy);
        Run(1);
        const std::size_t now = World::FindAllLoaded<SceneObject>().size();
        // The first visit gives the measure and only the last is held against it. If it left 900
        // objects, the seventh may leave 900 but not 901, so anything that piles up with each
        // visit is found.
        if (objects == 0)
            objects = now;
        else if (moment == std::rbegin(moments)->first)
            EXPECT_LE(now, objects);
        // Opened again only after the counting, so that the lobby's own objects aren't among them.
        ASSERT_TRUE(OpenLobby() && AwaitIntro());
    }
    // An error at any of the moments fails the test, even if the visit seemed to end well.
    for (const auto& [level, line] : log.lines)
        EXPECT_NE(level, LogLevel::Error) << line;
}

TEST_F(LobbyTest, AWrongClockKeepsNobodyWaiting)
{
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [0]})"));
    Run(0.5f);
    Touch("Button: Action Right");
    ASSERT_TRUE(Wait([] { return GetLobby().GetInterfaceMode() == InterfaceMode::Matched; }, 30));
    // The condition also sets the clock, each time it is asked, so that no answer of the server
    // can put it right in between. If the server has 12:00, the game believes it is 11:10.
    const auto isTold = [this] {
        ServerClock::SetServerTime(server->GetTime() - std::chrono::minutes(50)); // So the match begins that much later.
        return ModalDialogPrefabBase::FindOpen<ModalDialog_GenericConfirmation>() != nullptr;
    };
    EXPECT_TRUE(Wait(isTold, 90));
    // Being told isn't enough: the match has to be given up and the lobby ready for another
    // search.
    EXPECT_EQ(GetMatch(), nullptr);
    EXPECT_EQ(GetLobby().GetInterfaceMode(), InterfaceMode::Intro);
}

TEST_F(LobbyTest, AMatchInWhichNobodySitsIsNotPlayed)
{
    ASSERT_TRUE(Begin("{}"));
    Run(0.5f);
    Touch("Button: Action Right");
    const auto isTold = [] {
        // Changed each time the condition is asked, as long as there is a match, because a later
        // answer could fill the seats again.
        if (PVPMatch* match = GetMatch()) { // As the server might answer.
            auto& search = const_cast<MetaPvPSearch&>(*match->PVPSearch());
            search.state = MetaPvPState::Playing;
            search.profiles.clear();
        }
        return ModalDialog_GenericConfirmation::IsActive();
    };
    EXPECT_TRUE(Wait(isTold, 20));
    EXPECT_EQ(GetLobby().GetInterfaceMode(), InterfaceMode::Intro);
}

TEST_F(LobbyTest, ALessonsBotTakesTheEmptySeat)
{
    ASSERT_TRUE(Begin("{}"));
    EXPECT_TRUE(ProfileManager::Instance()->EvaluateExpressionBool("pvpWeaponReq")) << "Such a lesson may wait for that.";
    // Switches the bot on for the lesson; every other key gets an empty value.
    LessonServices::lessonValue = Bind(+[](std::string_view key) { return std::string(key == "pvpBot" ? "1" : ""); });
    // Has no number of times, so it lasts until the faults are cleared below. Thus the first try
    // can only end with the message.
    SetFaults(R"({"faults": [{"message": "PvPJoin", "error": "GracefulFail:No seat is free"}]})");
    Run(0.5f);
    Pass(2);
    Touch("Button: Action Right");
    ASSERT_TRUE(Wait(&ModalDialog_GenericConfirmation::IsActive, 40)) << "If it doesn't come, he is told.";
    EXPECT_EQ(GetMatch(), nullptr);
    SetFaults("{}");
    Pass(2);
    // Closes the message, without which the button for the next try can't be reached.
    Press(KeyCode::Escape);
    ASSERT_TRUE(EnterMatch());
    // The plan names no opponent, so whoever sits there is the lesson's bot.
    EXPECT_EQ(GetMatch()->ClientName(GetMatch()->OpponentKey()), "Bruno");
    EXPECT_EQ(Finish(2), "Victory");
}

TEST_F(LobbyTest, ItFollowsTheMatchThatIsOn)
{
    // The second match wants a pistol, and without one there would be no weapon to show for it.
    Give(R"({"fID": "weaponPistol"})");
    ASSERT_TRUE(Begin("{}"));
    const auto getWeapon = [] { return GetElements().loadoutSquadAndWeaponUI->buttonWeapon->GetUITextBlock()->GetText(); };
    EXPECT_EQ(getWeapon(), TextManager::Msg("TX_WeaponType_rifle"));
    PVPManager::Instance()->SetScheduledMatchOverride1v1("yardTrucks");
    EXPECT_TRUE(AwaitThat([&] { return getWeapon() == TextManager::Msg("TX_WeaponType_pistol"); }));

    // The lesson's match goes before the override that was set above and is still there.
    PVPManager::lessonMatch = Bind(+[] { return std::string("yardThermal"); });
    EXPECT_TRUE(AwaitThat([] { return PVPManager::Instance()->SelectedMatch1v1()->friendlyID == "yardThermal"; }));
    Run(0.5f);
    EXPECT_TRUE(GetLobby().GetIsValidForPurchaseConsuming()) << "It isn't looking for another one.";
}

TEST_F(LobbyTest, AnEventsFirstHoursAreForVIPs)
{
    // The event began a day ago, so 24 of the 72 hours for VIPs are over and it is still closed to
    // this player, though it has begun.
    WriteDataFile("LBEvents.JSON",
                  R"([{"Code": "duel", "Type": "PvP", "Cat": "Personal", "Showcase": true, "pinIndex": 1, "Date": "<date-1d>",
                                        "StartHour": "<hour-1d>", "Days": 4, "hoursShowcaseVIPOnly": 72, "FID": "commodityXP",
                                        "localTextID": "MarketWeek", "RewardTable": "marketWeek"}])");
    // Without Begin, because the way into this lobby leads through the event and not through the
    // usual button.
    Start();
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    World::StartTask(OpenEvent(LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::PvP, true)));
    ASSERT_TRUE(AwaitMode(MenuModes::pvp1v1Lobby) && AwaitIntro());
    Run(1);
    // He may look at the lobby, but has no button to play.
    EXPECT_FALSE(GetElements().buttonActionRight->GetButton()->GetUI()->GetIsVisibleInHierarchy());
}

TEST_F(LobbyTest, TheResultTellsWhatThisMatchHasChanged)
{
    // A full streak and a chest to start with, so that the result could wrongly show them as this
    // match's gain.
    Give(R"({"fID": "commodityPvPStreak", "value": 2}, {"fID": "miscChest_1_0", "value": 0}, {"fID": "miscChest_9_0", "value": 1})");
    ASSERT_TRUE(Begin(R"({"players": ["madeupAda"], "killsAfter": [5, 25]})"));
    EXPECT_EQ(PvPChests::GetAll().size(), 1u) << "The content doesn't know the other one.";
    // He leaves in the second round, and the match is decided without him.
    ASSERT_TRUE(EnterMatch() && AwaitRound(2) && Interrupt());
    ASSERT_TRUE(Wait([] { return MenuController::GetMode() == MenuModes::pvp1v1Lobby; }, 90));
    const UITextBlock& streak = *GetElements().winningStreakResultUI->uiTextBlockPromptValue;
    // The old value has to be read first: the panel begins with 2/2 and then counts down to 0/2
    // before his eyes.
    EXPECT_EQ(streak.GetText(), "2/2");
    EXPECT_TRUE(Wait([&] { return streak.GetText() == "0/2"; }, 10));
    // The chest he already had isn't a reward of this match, so the result doesn't show one.
    EXPECT_FALSE(GetElements().chestResultUI->GetSceneObject().RequireComponent<UIElement>().GetIsVisibleInHierarchy());
}

} // namespace
