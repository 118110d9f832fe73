/*
 * Checks how raid slots are made from an event, the server's data on found bosses and the cartel's
 * members. The constructor loads a single boss definition and two limits; Boss and GetSlot then
 * build the input around a fixed time, and Describe turns a slot into a short text to compare. The
 * later tests cover slots that can't be used, the chance of finding a boss, the text that names
 * one, and the curve of its values.
 */
#include "frontend/raids/RaidSlots.h"

#include "analytics/AnalyticsDataManager.h"
#include "data/BootFiles.h"
#include "data/PackageFileProvider.h"
#include "engine/Files.h"
#include "frontend/cartels/CartelData.h"
#include "frontend/events/EventItem.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"
#include "tuning/MetaConsts.h"

namespace
{

// A fixed moment, so that the limits can be met to the second.
constexpr std::int64_t now = 1'700'000'000;

class RaidSlotsTest : public testing::Test
{
protected:
    RaidSlotsTest()
    {
        World::Reset();
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        MetaConstsManager::isLoaded = true;
        // Ten percent of a boss with 1000 health is 100 damage, and the 60 seconds begin when it
        // escapes. The cases below lie just on both sides of these limits.
        consts.raidBossMinRewardDamagePcnt = 10;
        consts.raidBossEscapedCollectBuffer = 60;
        const TemporaryFolder package;
        Files::packageFolder = package.path;
        Files::ReplaceInCache(package.path / "data/RaidBoss.JSON",
                              R"([{"code": "bossA", "hp": 100, "hpEnd": 1080, "hpInc": 7, "coins": 10, "coinsEnd": 59, "xp": 5}])");
        const auto provider = PackageFileProvider::Create("");
        BootFiles::Request(ProfileManager::idBoot4, *provider);
        Await(*provider->Finalize());
        // The folder goes away with the constructor, so its path must not stay behind. By then the
        // definitions have been read.
        Files::packageFolder.clear();
    }

    static MetaRaidBoss Boss(int level, std::int64_t escapesIn, std::int64_t health, std::string attacks = {})
    {
        // The level also shifts the time of finding: level 1001 was found one second after now,
        // level 1061 sixty-one seconds after it.
        return {.foundTime = now - 1000 + level,
                .escapeTime = now + escapesIn,
                .code = "bossA",
                .level = level,
                .totalHealth = 1000,
                .health = health,
                .attacks = std::move(attacks)};
    }
    RaidSlot GetSlot(std::vector<MetaRaidBoss> bosses) const
    {
        // The same time as the event's date, which is how the data is known to belong to this
        // event.
        const MetaRBData data{.timeStamp = now - 3600, .bosses = std::move(bosses)};
        return GetRaidSlots(event, data, &cartel, MetaID("me"), ServerTime::FromSeconds(now).Time()).at(0);
    }
    static std::string Describe(const RaidSlot& slot)
    {
        // Level and state of each boss, as in "0Historic_Defeated, 1Locked".
        std::string text;
        for (const RaidBoss& boss : slot.bosses)
            text += fmt::format("{}{}{}", text.empty() ? "" : ", ", boss.level,
                                reflect::TypeOf<RaidBossState>()->FindEnumerator(std::int64_t(boss.state))->name);
        return text;
    }

    EventItem event{
        .cat = LeaderboardCategory::Cartel, .date = ServerTime::FromSeconds(now - 3600), .durationDays = 3, .bosses = {"bossA"}};
    const CartelData cartel{.cartel = {.numMembers = 12}, .members = {{.name = {"Otto"}, .profileID = MetaID("otto")}}};
};

} // namespace

TEST_F(RaidSlotsTest, ShowWhatThePlayerCanDoWithEachBoss)
{
    // The player's damage of 100 just reaches the limit, 99 just misses it. The third has the mark
    // of being settled.
    const std::string open = R"([{"P": "me", "D": 100}, {"P": "otto", "D": 300}])", weak = R"([{"P": "me", "D": 99}])",
                      closed = R"([{"P": "me", "D": 500, "C": true}])", others = R"([{"P": "otto", "D": 300}])";
    const struct {
        const char* name;
        std::vector<MetaRaidBoss> bosses;
        const char* shown;
    } cases[] = {
        {"none found", {}, "0Locked"},
        {"found", {Boss(0, 60, 1000)}, "0Active"},
        {"found this moment, by a clock that is late", {Boss(1001, 60, 1000)}, "1001Active"},
        {"still to come", {Boss(1061, 120, 1000)}, "1061Locked"},
        {"attacked", {Boss(0, 60, 500, open)}, "0Active"},
        {"defeated with enough help", {Boss(0, 60, 0, open)}, "0Defeated_TokensToCollect"},
        {"defeated with less", {Boss(0, 60, 0, weak)}, "0Defeated_XPToCollect"},
        {"defeated and settled", {Boss(0, 60, 0, closed)}, "0Historic_Defeated, 1Locked"},
        {"escaped without him", {Boss(2, -60, 500, others)}, "2Locked"},
        {"escaped and settled", {Boss(2, -60, 500, closed)}, "2Locked"},
        {"has just escaped", {Boss(0, -59, 500, open)}, "0WaitingForResults"},
        {"escaped", {Boss(0, -60, 500, open)}, "0Escaped_XPToCollect"},
        {"damaged attacks are none", {Boss(0, 60, 500, "[{]")}, "0Active"},
        {"several",
         {Boss(0, -60, 0, closed), Boss(1, -60, 500, weak), Boss(2, 60, 1000)},
         "0Historic_Defeated, 1Escaped_XPToCollect, 2Active"},
    };
    // Pairs to look at: one second in the future is still active and 61 are not; 59 seconds after
    // the escape the results are awaited and at 60 they can be collected.
    for (const auto& each : cases)
        EXPECT_EQ(Describe(GetSlot(each.bosses)), each.shown) << each.name;

    // Uses the last case, and the check of the names uses the one at index 4, so new cases mustn't
    // shift these two.
    const RaidSlot slot = GetSlot(std::rbegin(cases)->bosses);
    EXPECT_EQ(slot.GetVisibleBossCount(), 2) << "First he must take what he has got.";
    EXPECT_EQ(slot.GetCurrent()->level, 1);
    EXPECT_EQ(slot.GetCurrent(5)->level, 0);
    EXPECT_EQ(slot.memberCount, 12);
    EXPECT_EQ(GetSlot(cases[4].bosses).bosses[0].attacks[0].name, "Otto") << "the largest damage first";
}

TEST_F(RaidSlotsTest, LeaveOutWhatIsOfNoUse)
{
    // Each code has its own slot, and the first has no definition.
    event.bosses = {"unknown", "bossA"};
    // An hour older than the event's date, so the data doesn't belong to it.
    MetaRBData data{.timeStamp = now - 7200, .bosses = {Boss(0, 60, 1000)}, .chanceStory = 30};
    const auto get = [&] { return GetRaidSlots(event, data, nullptr, MetaID("me"), ServerTime::FromSeconds(now).Time()); };
    EXPECT_TRUE(get()[0].bosses.empty()) << "Without a definition the slot stays closed.";
    EXPECT_EQ(get()[0].GetCurrent(), nullptr);
    data.bosses[0].slot = 1;
    EXPECT_EQ(Describe(get()[1]), "0Locked") << "The server told of another event.";
    event.bossChances = {25, 50, 10, 20, 5, 10};
    EXPECT_EQ(GetRaidChance(event, data, RaidBossDiscoveryLocation::campaign), 25);
    data.timeStamp = now - 3600;
    // Now that the times agree, the larger of 25 and 30 counts. Before, the server's 30 was left
    // out.
    EXPECT_EQ(GetRaidChance(event, data, RaidBossDiscoveryLocation::campaign), 30);
    EXPECT_EQ(GetRaidChance(event, data, RaidBossDiscoveryLocation::arena), 10) << "A lower one doesn't count.";

    const std::vector<RaidSlot> slots = get();
    // The third part is the slot and the last the time of finding.
    const std::string pack = slots[1].bosses[0].BuildRBPack();
    EXPECT_EQ(pack, fmt::format("bossA:0:1:{}", now - 1000));
    // The same address, not just an equal boss: the result points into the slots, so they have to
    // outlive it.
    EXPECT_EQ(FindRaidBoss(slots, pack), slots[1].bosses.data());
    // Too few parts, slots beyond either end and a part that is no number all find nothing.
    for (const char* none : {"", "bossA:0:1", "bossA:0:7:1", "bossA:0:-1:1", "bossA:x:1:1"})
        EXPECT_EQ(FindRaidBoss(slots, none), nullptr) << none;
}

TEST(RaidBossValueTest, FollowsTheServersCurve)
{
    // From 100 to 1080 in 49 levels makes 20 a level, and 7 for each one after that: level 51 has
    // 1080 + 2 * 7 = 1094. The factor applies to the growth alone, so level 2 has 100 + 40 * 0.125
    // = 105. Levels below 0 count as 0.
    std::vector<double> curve(50, 1);
    curve[2] = 0.125;
    const auto get = [&](int level) { return GetRaidBossValue(level, 100, 1080, 7, curve); };
    EXPECT_EQ(get(-1), 100);
    EXPECT_EQ(get(49), 1080);
    EXPECT_EQ(get(51), 1094);
    EXPECT_EQ(get(2), 105);
    // 2 * 0.25 is 0.5, which becomes 0 and not 1.
    EXPECT_EQ(GetRaidBossValue(2, 0, 49, 0, {1, 1, 0.25}), 0) << "A half goes to the even neighbour.";
    EXPECT_EQ(GetRaidBossValue(4, 0, 49, 0, {1, 0.5}), 2) << "A short curve goes on with its last factor.";
    // Without a curve the growth stays as it is.
    EXPECT_EQ(GetRaidBossValue(4, 0, 49, 0, {}), 4);
}
