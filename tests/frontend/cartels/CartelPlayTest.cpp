#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardSeason.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerClock.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

namespace
{

/// A new player among the made-up ones of the sample.
class CartelPlayTest : public StandInTest
{
protected:
    CartelPlayTest()
    {
        for (const char* file : {"Players.json", "Cartels.json"})
            std::filesystem::copy_file(fmt::format("sample/server/{}", file), serverFolder.path / "content/server" / file,
                                       std::filesystem::copy_options::overwrite_existing);
        std::filesystem::copy_file("sample/data/LeaderBoards.JSON", serverFolder.path / "content/data/LeaderBoards.JSON");
        RestartServer(); // The made-up players come with the server.
        // The consts count as loaded, with a value set by hand, before the boot needs them.
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->cartelMemberUpdateMinutes = 10;
        Boot();
    }

    static void Boot()
    {
        // Forgets the former session first, so a test can call this again as if the program had
        // been started anew.
        ProfileManager::Instance()->BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        Await(boot);
        // The task has to have ended with a result, and that result has to be empty.
        EXPECT_TRUE(boot.GetResult() && !*boot.GetResult());
    }
    template<class T>
    static T Get(Task<T> task)
    {
        // Runs the task to its end. One that gives no result yields T(), which for a pointer is
        // null, so callers check that before they use it.
        const auto running = World::StartTask(std::move(task));
        Await(running);
        return running.GetResult() ? *running.GetResult() : T();
    }
};

} // namespace

TEST_F(CartelPlayTest, WhoJoinsIsSeenAmongTheOthers)
{
    const MetaID owls("cartelOwls");
    const auto* cartels = CartelDataManager::Instance();
    // Fetched before he joins and kept, as the number of members is compared with it afterwards.
    const CartelPtr before = Get(CartelDataManager::Instance()->Fetch(owls));
    ASSERT_TRUE(before);
    EXPECT_FALSE(before->GetPlayer());
    EXPECT_EQ(Get(CartelHelpers::OnCartelChanged()), nullptr) << "He is in none.";

    const auto join = SendRequest("JoinCartel", {.u = CardMessage::Ids{owls}});
    Await(*join);
    ASSERT_EQ(join->Acknowledge(), Outcome::Done);
    // Joining by a bare request tells the caches nothing, so the change is announced by hand, and
    // the cartel comes back with him in it.
    const CartelPtr after = Get(CartelHelpers::OnCartelChanged());
    ASSERT_TRUE(after && after->GetPlayer());
    EXPECT_EQ(after->members.size(), before->members.size() + 1);
    // The very same object, not merely an equal one: what was fetched is what the cache holds.
    EXPECT_EQ(cartels->GetCachedPlayerCartel(), after);
    EXPECT_GE(after->GetOnlineCount(), 1);

    Boot();
    EXPECT_EQ(cartels->GetCachedPlayerCartel(), nullptr) << "Another player may have come.";
    // The boot emptied the cache, so his rank now comes from the server, which has kept his
    // membership.
    EXPECT_EQ(Get(CartelDataManager::Instance()->FetchPlayerCartelMember())->rank, MetaCartelRank::Member);

    const auto week = std::make_shared<LeaderboardEntries>("Week", LeaderboardPeriod::Weekly, LeaderboardPeriod::Weekly);
    const auto lastWeek = Get(week->RequestTopN(GetSeasonStart(LeaderboardPeriod::Weekly, ServerClock::GetServerTime(), 1), 3));
    // The size is checked first, as the next line reads the first two entries.
    ASSERT_TRUE(lastWeek && lastWeek->topN.size() == 3);
    EXPECT_GE(lastWeek->topN[0].value, lastWeek->topN[1].value);
}
