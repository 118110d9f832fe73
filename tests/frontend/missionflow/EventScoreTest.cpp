/*
 * Checks the numbers an event's score shows while it is counted into a total or taken from a
 * health, from its start to its end.
 */
#include "frontend/missionflow/XUIEventScore.h"

#include <gtest/gtest.h>

TEST(EventScoreTest, CountsIntoTheTotalOrOutOfTheHealth)
{
    const EventScore medals{.score = 250, .total = 1000, .overkill = 40, .overkillThreshold = 60};
    EXPECT_EQ(medals.At(250), (EventScoreView{250, 750, 0}));
    // At takes what is left to count: 1000 - 10 gives 990, and an overkill of 40 - 10 gives 30.
    EXPECT_EQ(medals.At(10), (EventScoreView{250, 990, 30}));
    EXPECT_EQ(medals.At(0), (EventScoreView{250, 1000, 40}));
    EXPECT_FLOAT_EQ(medals.GetLength(), 1.125f);

    const EventScore damage{.score = 600, .total = 100, .limit = 650, .overkill = 60, .overkillThreshold = 60};
    EXPECT_EQ(damage.At(600), (EventScoreView{0, 650, 60}));
    EXPECT_EQ(damage.At(100), (EventScoreView{500, 200, 60}));
    EXPECT_EQ(damage.GetLength(), 2);
    const EventScore lastHit{.score = 600, .total = -40, .limit = 650, .overkill = 600, .overkillThreshold = 5000};
    EXPECT_EQ(lastHit.At(600), (EventScoreView{0, 560, 0}));
    // The health stops at 0, though -40 + 0 is less.
    EXPECT_EQ(lastHit.At(0), (EventScoreView{600, 0, 600}));

    EventScore none = medals;
    none.counts = false;
    EXPECT_EQ(none.At(250), none.At(0));
    EXPECT_EQ(none.GetLength(), 0);
}
