/*
 * Plays arena matches from the map to the result screen and compares what the screens say with
 * what the player owns. ArenaVisitTest provides the steps, which build on each other: Start,
 * GoThere, Search, Enter, EndMatch, and then a touch on the continue button that leads back to the
 * intro. Data files are changed before Start. The tests cover the payout, the weapon taken along,
 * events and winning streaks.
 */
#include <regex>

#include "cards/ArenaRewardPot.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/Files.h"
#include "engine/InBackground.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/arena/ArenaRows.h"
#include "frontend/events/map/XUIPanelEventMini.h"
#include "frontend/events/map/XUIPanelMapDetails_Event.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "missions/play/arena/ArenaMatch.h"
#include "platform/SettingsManager.h"
#include "server/ServerClock.h"
#include "tests/frontend/arena/ArenaVisit.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/XUIPanelArenaRankingEntryItem.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/players/XUIProfileIcon.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// Scores that surely lead to the first and to the last of the four places.
constexpr int best = 100'000, worst = 0;

class ArenaPlayTest : public ArenaVisitTest
{
protected:
    // Cash, hero points and clan points, in the same order as in ReadTotals(), because the two are
    // compared by index.
    static std::array<std::int64_t, 3> GetOwned() { return {Get("commodityCash"), Get("commodityArenaHero"), Get("commodityClanPoints")}; }
    /// What the result counts up to.
    static std::array<std::int64_t, 3> ReadTotals()
    {
        const XUIArenaResults& results = *Elements().resultsUI;
        Run(3);
        std::array<std::int64_t, 3> totals{};
        const UITextBlock* const texts[] = {results.uiTextBlockCashTotal, results.uiTextBlockHeroPointsTotal,
                                            results.uiTextBlockClanPointsTotal};
        // The first character is skipped as it isn't part of the number. The rest has to be plain
        // digits, since stoll stops at the first other character: "1,200" would be read as 1.
        for (std::size_t i = 0; i < totals.size(); ++i)
            totals[i] = std::stoll(texts[i]->GetText().substr(1));
        return totals;
    }

    const LogCapture log;
};

TEST_F(ArenaPlayTest, BeginsWithTheRifleThatThePlayerHasOnMissions)
{
    const auto newPlayer = serverFolder.path / "content/server/NewPlayer.json";
    std::string player = Files::Read(newPlayer).value();
    constexpr std::string_view first = R"({"fID": "weaponRifle"},)";
    // Puts a second rifle right behind the first. The file has to contain the entry with exactly
    // this spacing for the position to be found.
    player.insert(player.find(first) + first.size(), R"({"fID": "weaponRifleKestrel"},)");
    Files::Replace(newPlayer, player);
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Chosen under "rifle" but looked up under "arena" below, so the choice has to be carried over
    // on the way there.
    EquipWeaponLocal("rifle", "rifle", "weaponRifleKestrel");
    ASSERT_TRUE(GoThere());
    EXPECT_EQ(GetEquippedLocalWeaponByType("arena", "rifle"), "weaponRifleKestrel");
}

TEST_F(ArenaPlayTest, TheResultTellsWhatThePlayerGets)
{
    WriteDataFile("ArenaMatchSchedule.JSON",
                  R"([{"matchFID": "brickyardFinds", "startDate": "2024-1-1", "durationHours": 240000, "contexts": "Arena,ArenaShowcase"},
                      {"matchFID": "brickyardStreakFirst", "startDate": "2024-1-1", "durationHours": 240000, "contexts": "ArenaOnboarding"}])");
    Start();
    ASSERT_TRUE(GoThere());
    // The win comes first and is played in the onboarding match; the defeat then takes place in
    // the regular one.
    for (const int score : {best, worst}) {
        SCOPED_TRACE(score);
        // Owned goods, pot and energy are noted before the search, so that whatever the round
        // changes shows up in the comparisons below.
        const auto before = GetOwned();
        const int pot = ArenaRewardPot::Get().current;
        const std::int64_t energy = Get("commodityEnergy");
        SettingsManager::Instance()->SetFlipZoomControl(score == worst);
        // Index 3 is the fourth and last place. The text is kept because the result has to show
        // the same amount later.
        const std::string promised = Elements().places[score == best ? 0 : 3]->uiTextBlockCash->GetText();
        ASSERT_TRUE(Search());
        EXPECT_TRUE(Elements().timelineVS->GetSceneObject().IsActive());
        ASSERT_TRUE(Enter());
        Run(0.5f);
        const auto& row = *World::FindObject<XUIPanelArenaRankingEntryItem>();
        EXPECT_TRUE(AwaitThat([&] { return row.profileIconUI->uiImageIcon->GetIsVisibleInHierarchy(); }));
        // The ranking's row is expected in the right half of the screen when the zoom control is
        // flipped, and otherwise in the left one.
        const Vector3 place = MenuController::MainUICamera()->WorldToScreen(row.GetTransform().GetPosition());
        EXPECT_EQ(place.x > static_cast<float>(Screen::width) / 2, score == worst) << "The ranking makes room for the zoom.";
        EXPECT_LE(Get("commodityEnergy"), energy);
        EXPECT_GE(Get("commodityEnergy"), energy - 1);
        EXPECT_EQ(GetMission().scorecard.GetMissionScorecard().size(), 4U) << "Also for a player alone.";
        GetMission().numArenaCashPickups = 3;
        ASSERT_TRUE(EndMatch(score));
        const MissionInstance& played = *ArenaManager::Instance()->playedMission;
        EXPECT_EQ(played.arenaMatch->friendlyID, score == best ? "brickyardStreakFirst" : "brickyardFinds")
            << "Only the second pays for pickups.";
        // The three pickups from above aren't part of this sum, in either match.
        EXPECT_EQ(played.extraCashBonus, played.rankCash + played.winStreakCash + played.killingSpreeCash + played.noDeathCash);
        // The order matters: ReadTotals() runs three seconds until the numbers have stopped
        // counting, and what the player owns is read after that.
        const auto totals = ReadTotals(), after = GetOwned();
        for (std::size_t i = 0; i < totals.size(); ++i)
            EXPECT_EQ(after[i] - before[i], totals[i]) << i;
        EXPECT_GT(totals[0], 0);
        EXPECT_EQ(Elements().resultsUI->rowRank->uiTextBlockHeroPoints->GetText(), std::to_string(totals[1]))
            << "Also what his streak has brought.";
        EXPECT_EQ(Elements().resultsUI->rowRank->uiTextBlockCash->GetText(), promised);
        EXPECT_FALSE(Elements().timelineVS->GetSceneObject().IsActive());
        // The pot pays for the cash, so it has to shrink by exactly the total that was shown.
        EXPECT_EQ(ArenaRewardPot::Get().current, pot - totals[0]);
        Touch(Elements().buttonContinue->GetSceneObject());
        ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
        // Going round again mustn't pile up menu modes.
        EXPECT_LE(MenuController::GetModeStack().size(), 1U);
    }
    const int pot = ArenaRewardPot::Get().current;
    // Moves the server's time ahead by a little over ten minutes and hands it to the clock, since
    // the pot refills with time.
    SetFaults(R"({"secondsAhead": 601})");
    ServerClock::SetServerTime(server->GetTime());
    EXPECT_GT(ArenaRewardPot::Get().current, pot);
    // The message is only put together when the check fails. Then at least one line was logged, so
    // back() has something to return.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

/// After a match its level still lies there, with what he had in his hands.
TEST_F(ArenaPlayTest, ThePlayerHoldsTheRifleThatHeHasChosenSinceTheLastMatch)
{
    const auto newPlayer = serverFolder.path / "content/server/NewPlayer.json";
    // "$&" stands for the whole match, so the first rifle stays and the second follows it. The
    // closing quote in the pattern keeps longer IDs that begin alike from matching.
    Files::ReplaceInCache(newPlayer, std::regex_replace(Files::Read(newPlayer).value(), std::regex(R"(\{"fID": "weaponRifle"\})"),
                                                        R"($&, {"fID": "weaponRifleKestrel"})"));
    Start();
    ASSERT_TRUE(GoThere() && Search() && Enter() && EndMatch(best));
    Run(3);
    Touch(Elements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    // Changed between two matches, when the player of the first one still exists with the old
    // rifle. The second Enter() has to replace it.
    EquipWeaponLocal("arena", "rifle", "weaponRifleKestrel");
    ASSERT_TRUE(Search() && Enter());
    EXPECT_EQ(PlayerController::GetActivePlayer()->GetWeapon()->GetWeaponStats()->baseID, "weaponRifleKestrel");
}

/// The match of an event has its places in the table's stead.
TEST_F(ArenaPlayTest, AnEventLeadsToItsShowcase)
{
    // Began a day ago and lasts three days, so the event is running during the test.
    WriteDataFile("LBEvents.JSON",
                  R"([{"Code": "yardCup", "Type": "Arena", "Cat": "Personal", "showcase": true, "pinIndex": 1, "Date": "<date-1d>",
                       "StartHour": "<hour-1d>", "Days": 3, "FID": "commodityArenaHero", "localTextID": "MarketWeek",
                       "RewardTable": "marketWeek", "toastSetup": ["bg:6D3FB0", "icon:Event"]}])");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    Touch(World::FindSceneObject("Map Column")->GetComponentInChildren<XUIPanelEventMini>(false)->GetSceneObject());
    Run(1);
    const auto* details = World::FindObject<XUIPanelMapDetails_Event>();
    ASSERT_EQ(MenuMode_Map::GetInstance()->GetShownDetails(), details);
    // The rank arrives from the server, so the button is touched only once it's there and no
    // request is pending.
    ASSERT_TRUE(AwaitThat([&] { return details->leaderboardUI->GetPlayerRank() >= 0 && !UIHelper::IsWaitingForServer(); }));
    Run(0.2f);
    Touch(details->buttonOpen->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    Run(0.5f);
    // Standings and rewards exclude each other: with an event the first are visible and the second
    // hidden.
    EXPECT_TRUE(Elements().uiElementStandings->GetIsVisibleInHierarchy());
    EXPECT_FALSE(Elements().uiElementRewards->GetIsVisibleInHierarchy());
    ASSERT_TRUE(Search());
    ASSERT_TRUE(Enter());
    EXPECT_EQ(GetMission().arenaMatch->event, "yardCup");
    ASSERT_TRUE(EndMatch(best));
    Run(3);
    Touch(Elements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    EXPECT_TRUE(Elements().uiElementStandings->GetIsVisibleInHierarchy()) << "It's still that of the event.";
}

TEST_F(ArenaPlayTest, TheMissionSaysWhichWeaponIsTakenAlong)
{
    std::string matches = Files::Read("sample/data/ArenaMatchDefs.JSON").value();
    // Ends because the replacement doesn't contain the text that is searched for, so each pass
    // leaves one occurrence fewer.
    for (constexpr std::string_view type = R"("weaponType": "rifle")"; matches.find(type) != std::string::npos;)
        matches.replace(matches.find(type), type.size(), R"("weaponType": "pistol")");
    WriteDataFile("ArenaMatchDefs.JSON", matches);
    Start();
    ASSERT_TRUE(GoThere());
    // The match definitions now say pistol, yet a rifle is expected, so the type can't come from
    // them.
    EXPECT_EQ(Elements().loadoutSquadAndWeaponUI->buttonWeapon->GetUITextBlock()->GetText(), "Rifle");
    ASSERT_TRUE(Search() && Enter());
    EXPECT_TRUE(GetMission().arenaMatch->opponents.back().weapon.starts_with("weaponRifle"));
}

TEST_F(ArenaPlayTest, AStreakWithoutEndOrRewardHoldsNobodyUp)
{
    // "$01" is the first group, written with two digits so that the digits after it aren't taken
    // for part of its number. They become the new limit, which is so high that stepping through
    // the wins one by one would hold up the screen.
    WriteDataFile("SniperWeapon.JSON", std::regex_replace(Files::Read("sample/data/SniperWeapon.JSON").value(),
                                                          std::regex(R"(("maxArenaWinStreak": )\d+)"), "$011000000000"));
    // Listed for both contexts, so the streak match comes up whether or not the player is still in
    // onboarding.
    WriteDataFile("ArenaMatchSchedule.JSON", R"([{"matchFID": "brickyardStreak", "startDate": "2024-1-1", "durationHours": 240000,
                                                 "contexts": "Arena,ArenaOnboarding"}])");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // A reward of 0 pays nothing, so no win can be named as the next one that pays. The screen
    // falls back to the text about the weapon.
    MetaConstsManager::metaConsts->arenaWinningStreakReward = {"commodityCash:0"};
    ASSERT_TRUE(GoThere());
    EXPECT_EQ(Elements().uiTextBlockStreakNext->GetText(), TextManager::Msg("TX_ARENA_Streak_Weapon"));
}

TEST_F(ArenaPlayTest, VictoriesPayForTheStreakFromTheFifthOn)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(GoThere());
    std::string streaks;
    int match = 0;
    for (const int score : {worst, best, best, best, best, best, best, worst, best, worst}) {
        SCOPED_TRACE(match++);
        // The first round is still onboarding and keeps its scheduled match; the override is set
        // once the regular context applies.
        if (ArenaManager::GetArenaContext() == ArenaManager::regular)
            ArenaManager::SetScheduledMatchOverride("brickyardStreak");
        // From the second round on, the screen still shows the last result and has to be left
        // first.
        if (GetScreen()->GetInterfaceMode() == InterfaceMode::Results)
            Touch(Elements().buttonContinue->GetSceneObject());
        ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
        Run(0.5f);
        const std::int64_t victories = Get("commodityArenaStreak");
        EXPECT_TRUE(Elements().uiTextBlockStreak->GetText().ends_with(fmt::format(" {}", victories)));
        // The next win that pays is the fifth at the earliest: after 0 or 4 victories it's no. 5,
        // after 5 it's no. 6.
        EXPECT_TRUE(
            Elements().uiTextBlockStreakNext->GetText().starts_with(fmt::format("Win no. {} ", std::max<std::int64_t>(victories + 1, 5))));
        Touch(Elements().buttonActionRight->GetSceneObject());
        ASSERT_TRUE(AwaitState(InterfaceMode::Matched));
        ASSERT_TRUE(Enter());
        ASSERT_TRUE(EndMatch(score));
        // Notes the streak after the match and whether it paid. A defeat sets it to 0, so the
        // single win near the end gives "1:false".
        streaks += fmt::format("{}:{} ", Get("commodityArenaStreak"), ArenaManager::Instance()->playedMission->winStreakCash > 0);
        Run(0.5f);
    }
    EXPECT_EQ(streaks, "0:false 1:false 2:false 3:false 4:false 5:true 6:true 0:false 1:false 0:false ");
    // Unlike the streak, these two keep counting through defeats: seven wins and three losses make
    // up the ten matches.
    EXPECT_EQ(Get("commodityWinArena"), 7);
    EXPECT_EQ(Get("commodityLoseArena"), 3);
    EXPECT_LE(MenuController::GetModeStack().size(), 1U);
}

} // namespace
