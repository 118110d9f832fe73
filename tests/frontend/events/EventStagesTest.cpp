/*
 * Checks the rules that turn an event's situation into what its stages show, offer and cost,
 * without any screen. The fixture writes small tables into the shared MetaConsts and fills an
 * EventSituation; a test changes parts of it and compares the result with a short line of text. So
 * the tables, the match and the event have to fit together before a stage is described. The last
 * three tests need no situation and feed plain numbers to the rules for damage, films and
 * overkill.
 */
#include "frontend/events/EventStages.h"

#include "frontend/events/EventMissionManager.h"
#include "frontend/events/OverkillRules.h"
#include "frontend/events/raid/RaidDamage.h"
#include "frontend/events/screen/LimitedPlaysPanel.h"
#include "frontend/raids/RaidSlots.h"
#include "tests/support/CardsTest.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

using namespace std::chrono_literals;
using State = EventItem::ActiveState;

namespace
{

constexpr DateTime now = std::chrono::sys_days(std::chrono::year(2024) / 3 / 2);

/// Five missions, but the server names the medals of four.
class EventStagesTest : public CardsTest
{
protected:
    EventStagesTest()
    {
        TextManager::Load(R"({"en": {"TX_MISSIONINTRO_Button_Next": "Play", "TX_GENERIC_COLLECT": "Collect", "TX_GENERIC_CONTINUE": "Go on",
                                     "TX_DIALOG_RaidBossDiscover_Title": "Look for him",
                                     "TX_EVENTMISSION_Panel_Value": "<VALUE> × <ICON>"}})");
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        // Four awards against five missions, which is why the fifth stage is expected to be
        // hidden.
        consts.zombKillCountLevelAward = {10, 20, 30, 40};
        // These are running totals: the third difficulty needs 300 - 100 = 200 points earned in
        // the second one.
        consts.zombKillCountLevelUnlock = {0, 100, 300, 600};
        // Shorter than the list of stages on purpose: the fourth stage is expected to cost 20 as
        // well, the last entry.
        consts.zombLevelUnlockCost = {0, 5, 20};
        consts.raidBossUnlockCost = {"commodityHard:9"};
        auto match = std::make_shared<EventMissionMatchDefinition>();
        match->missionStages = {"1", "2", "3", "4", "5"};
        situation.match = std::move(match);
        situation.state = State::Live;
        situation.now = now;
        situation.event = Make(LeaderboardEventType::KillCount);
    }
    static LiveEvent Make(LeaderboardEventType type, LeaderboardCategory category = LeaderboardCategory::Personal, bool isForSale = false)
    {
        // Began a day ago and lasts two, so now lies in the middle of it.
        return std::make_shared<const EventItem>(EventItem{
            .code = "fair", .type = type, .cat = category, .date = ServerTime(now - 24h), .durationDays = 2, .payUnlockRB = isForSale});
    }
    /// "locked 30/100 commodityHard:5 Explain+Enter", and what can't be pressed in brackets.
    std::string Describe(int stage) const
    {
        // A cost hides the action's text, and progress is left out where its maximum is 0, so an
        // expected line holds just what the stage would show.
        const StageView view = DescribeStage(situation, stage);
        if (!view.isShown)
            return "hidden";
        std::string text = view.isLocked ? "locked" : "open";
        if (view.isNext)
            text += " next";
        if (view.progressMax > 0)
            text += fmt::format(" {}/{}", view.progress, view.progressMax);
        const std::string action = view.actionCost.empty() ? view.actionText : view.actionCost;
        const auto getName = [](StageTap tap) { return tap == StageTap::None ? "None" : tap == StageTap::Enter ? "Enter" : "Explain"; };
        if (!action.empty())
            text += view.isActionEnabled ? " " + action : " (" + action + ")";
        return text + fmt::format(" {}+{}", getName(view.panelTap), getName(view.buttonTap));
    }

    EventSituation situation;
};

} // namespace

// Having 199 of 200 keeps the third stage locked but puts its progress on show, while the one
// behind it has a price in brackets and no progress. Once the event is finished, the fourth is
// open although 200 is less than the 600 - 300 = 300 it would need.
TEST_F(EventStagesTest, DifficultiesOpenOneAfterTheOther)
{
    EXPECT_EQ(DescribeStage(situation, 1).value, fmt::format("20 × <?{}>", situation.event->GetTrackedCommodityAtlasSprite(false)));
    const struct {
        std::vector<std::int64_t> earned;
        State state;
        std::array<std::string, 5> stages;
    } cases[] = {
        {{},
         State::Live,
         {"open next Play Enter+Enter", "locked 0/100 commodityHard:5 Explain+Enter", "locked (commodityHard:20) Explain+Enter",
          "locked (commodityHard:20) Explain+Enter", "hidden"}},
        {{100, 199, 0, 0},
         State::Live,
         {"open Play Enter+Enter", "open next Play Enter+Enter", "locked 199/200 commodityHard:20 Explain+Enter",
          "locked (commodityHard:20) Explain+Enter", "hidden"}},
        {{100, 200, 200, 0}, State::Finished, {"open Enter+Enter", "open Enter+Enter", "open Enter+Enter", "open Enter+Enter", "hidden"}},
    };
    for (const auto& each : cases) {
        situation.earned = each.earned;
        situation.state = each.state;
        for (int stage = 0; stage < 5; ++stage)
            EXPECT_EQ(Describe(stage), each.stages[static_cast<std::size_t>(stage)]) << each.earned.size() << " " << stage;
    }
}

// With two stages open, pressing any of the next three offers stage 2, the first closed one, under
// the title of the stage that was pressed.
TEST_F(EventStagesTest, TheNextClosedOneIsOffered)
{
    MetaConstsManager::metaConsts->zombKillCountLevelAward.resize(6, 50);
    MetaConstsManager::metaConsts->zombKillCountLevelUnlock = {0, 100, 300, 600, 2000, 9000};
    auto match = std::make_shared<EventMissionMatchDefinition>();
    match->missionStages.resize(6);
    situation.match = match;
    situation.earned = {100, 50, 0, 0, 0, 0};
    for (const int open : {0, 1})
        EXPECT_FALSE(FindStageOffer(situation, open));
    for (const int closed : {2, 3, 4}) {
        const auto offer = FindStageOffer(situation, closed);
        ASSERT_TRUE(offer);
        EXPECT_EQ(offer->stage, 2);
        EXPECT_EQ(offer->cost, "commodityHard:20");
        EXPECT_EQ(offer->title, GetDifficultyText(closed));
    }
    EXPECT_FALSE(FindStageOffer(situation, 5)) << "It's too far away.";
    // A limit this large ends the sale early: the offer still comes, but with an empty cost. An
    // empty cost list, below, gives no offer at all.
    MetaConstsManager::metaConsts->zombLevelUnlockDisableTimeout = 1'000'000'000;
    const auto late = FindStageOffer(situation, 2);
    ASSERT_TRUE(late) << "He still learns what he lacks.";
    EXPECT_EQ(late->cost, "");
    MetaConstsManager::metaConsts->zombLevelUnlockCost.clear();
    EXPECT_FALSE(FindStageOffer(situation, 2)) << "Nothing is on sale.";
}

TEST_F(EventStagesTest, BossesTellWhatIsToBeDone)
{
    using enum RaidBossState;
    // A locked boss can be entered by its button just when he is for sale; otherwise both taps
    // explain. Health is shown as 40/100 while he is active, escaped or awaiting results, but not
    // once he is defeated.
    const struct {
        RaidBossState state;
        bool isForSale;
        std::string shown;
    } cases[] = {
        {Locked, true, "locked commodityHard:9 Explain+Enter"},
        {Locked, false, "locked Look for him Explain+Explain"},
        {Active, false, "open next 40/100 Play Enter+Enter"},
        {Escaped_XPToCollect, false, "open 40/100 Go on Explain+Explain"},
        {Defeated_XPToCollect, false, "open Go on Explain+Explain"},
        {Defeated_TokensToCollect, false, "open Collect Explain+Explain"},
        {WaitingForResults, false, "open 40/100 (Play) Explain+Explain"},
        {Historic_Defeated, false, "open None+None"},
    };
    for (const auto& each : cases) {
        situation.event = Make(LeaderboardEventType::RaidBoss, LeaderboardCategory::Cartel, each.isForSale);
        RaidSlot slot{.memberCount = 12};
        slot.bosses.push_back({.timeEscapes = ServerTime(now + 1h), .hpTotal = 100, .hpCurrent = 40, .state = each.state});
        situation.slots = std::make_shared<const std::vector<RaidSlot>>(std::vector{slot});
        EXPECT_EQ(Describe(0), each.shown);
        // The match has five missions, but for bosses the slot counts, and it holds one.
        EXPECT_EQ(Describe(1), "hidden");
        // The same boss after the end: whatever his state, nothing can be tapped and Play is gone.
        // The state goes back to Live for the next case.
        situation.state = State::Finished;
        const std::string over = Describe(0);
        EXPECT_TRUE(over.ends_with(" None+None") && over.find("Play") == over.npos) << over;
        situation.state = State::Live;
    }
}

TEST(EventMissionRulesTest, WhatAddsUpIsWhole)
{
    // The input is a running total, the output the share of each step. Totals are rounded up
    // before they are subtracted: 150.2 becomes 151, and 151 - 130 = 21, so the parts add up to
    // 151.
    const RaidDamage damage = SplitRaidDamage({100, 112, 130, 130, 150.2f});
    EXPECT_EQ(std::tuple(damage.weapon, damage.squad, damage.perks, damage.overkill, damage.energy), std::tuple(100, 12, 18, 0, 21));
    EXPECT_EQ(SplitRaidDamage({100.2f, 100.2f, 100.2f, 100.2f, 100.2f}).weapon, 101);
}

TEST(EventMissionRulesTest, FilmsBringPlaysOncePerPeriod)
{
    // The event starts at now, the film was seen some seconds later, and 5000 s have passed.
    // Periods of an hour count from the start: a film at 4000 s falls into the running one, so the
    // next comes at 7200 s. One at 3000 s belongs to the period before and blocks nothing.
    const auto getNext = [](int seconds) { return GetNextPlaysAdvert(now, now + std::chrono::seconds(seconds), now + 5000s, 1h); };
    EXPECT_EQ(getNext(4000), ServerTime(now + 7200s));
    EXPECT_FALSE(getNext(3000));
    EXPECT_FALSE(getNext(-1)) << "That was before the event.";
    // A period of zero means no waiting, and must not be divided by.
    EXPECT_FALSE(GetNextPlaysAdvert(now, now + 1s, now + 5000s, 0s));
}

TEST(EventMissionRulesTest, OverkillIsSoldUpToItsThreshold)
{
    MetaConsts consts;
    consts.zombOverKillPurchaseSingle2 = {50, 100};
    consts.zombOverKillCostSingle = {"commodityHard:10", "commodityHard:20"};
    const EventItem event{.type = LeaderboardEventType::KillCount, .cat = LeaderboardCategory::Personal};
    const struct {
        std::int64_t points, triggered;
        std::int64_t sold;
        const char* cost;
    } cases[] = {{30, 1, 70, "commodityHard:14"}, {95, 9, 5, "commodityHard:1"}, {30, 0, 50, "commodityHard:10"}, {100, 1, 0, ""}};
    // The number of times triggered picks the step, and the last step serves for higher numbers.
    // Missing 70 of a step of 100 for 20 costs 20 * 70 / 100 = 14; where 70 are missing but the
    // step is 50, the full 50 are sold for 10.
    for (const auto& each : cases) {
        const OverkillOffer offer = GetOverkillOffer(event, {.points = each.points, .threshold = 100, .triggered = each.triggered}, consts);
        EXPECT_EQ(offer.points, each.sold);
        EXPECT_EQ(offer.cost, each.cost);
    }
    // A cost without an amount can't be split and comes back as it is.
    EXPECT_EQ(GetPartOfCost("forNothing", 50, 5), "forNothing");
    EXPECT_EQ(GetOverkillOffer({.type = LeaderboardEventType::RaidBoss}, {.threshold = 9}, consts).points, 0) << "Nothing is on sale.";
}
