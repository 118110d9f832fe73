/*
 * Walks through the arena once, from the map to the result of a match, and compares the screen
 * with stored pictures at four stops. For the pictures to match on each run, the fixture schedules
 * a known match, the clock is set to a fixed distance from its end, and the random seed is set
 * before the search.
 */
#include "core/Rand.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "server/ServerClock.h"
#include "tests/frontend/arena/ArenaVisit.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

// Makes the comparison callable from a fixture that derives from another base.
struct StoredPictures : ScreenPictureTest {
    using ScreenPictureTest::ExpectPictures;
};

class ArenaPicturesTest : public ArenaVisitTest
{
protected:
    ArenaPicturesTest()
    {
        OpenWindow();
        WriteDataFile("ArenaMatchSchedule.JSON", R"([{"matchFID": "brickyardStreakFirst", "startDate": "<date-1d>",
                                                      "startTime": "<hour-1d>", "durationHours": 24, "contexts": "ArenaOnboarding"}])");
    }

    /// The match ends in ten hours.
    static void StopClock()
    {
        // The 40 seconds on top leave room for the second that runs before the picture: 39 remain,
        // so the time left doesn't drop below ten hours.
        const auto match = ArenaManager::Instance()->ScheduledMatch();
        ServerClock::SetServerTime(MatchScheduleManager::ScheduledMatchTimes(*match).end.Time() - std::chrono::hours(10) -
                                   std::chrono::seconds(40));
    }
};

TEST_F(ArenaPicturesTest, TheWholeWayLooksRight)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    Run(1);
    Touch(MenuMode_Map::GetInstance()->FindMiniPanelElement<XUIPanelArenaMini>()->GetSceneObject());
    Run(1);
    World::FindSceneObject("Map Column")->SetActive(false); // Other panels tell how much time is left.
    StoredPictures::ExpectPictures("frontend/arena/MapDetails");
    Touch(World::FindObject<XUIPanelMapDetails_Arena>()->buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitState(InterfaceMode::Intro));
    Run(2);
    StopClock();
    Run(1);
    StoredPictures::ExpectPictures("frontend/arena/Before");
    Rand::SetRandomSeed(7);
    ASSERT_TRUE(Search());
    ASSERT_TRUE(AwaitThat([] { return Elements().buttonBegin->IsEnabled(); }));
    Run(2);
    // Time has moved on during the search, so the clock has to be set again.
    StopClock();
    Run(1);
    StoredPictures::ExpectPictures("frontend/arena/Opponents");
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(EndMatch(1'500));
    Run(6);
    StoredPictures::ExpectPictures("frontend/arena/Result");
}

} // namespace
