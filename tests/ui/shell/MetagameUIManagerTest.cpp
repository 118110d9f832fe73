/*
 * Steps the clock by hand to see which rosette is on show, with 0 when there is none.
 */
#include "ui/shell/MetagameUIManager.h"

#include "engine/Time.h"
#include "engine/World.h"

TEST(MetagameUIManagerTest, RosettesTakeTurns)
{
    World::Reset();
    MetagameUIManager& manager = *MetagameUIManager::Instance();
    EXPECT_EQ(manager.GetRosetteCyclingSequencedID(), 0);
    for (const std::int64_t id : {7, 9, 7})
        manager.AddRosetteID(id);
    // The turn changes at five seconds sharp: 4.9 still gives 7, and 5 gives 9.
    Time::time = 4.9;
    EXPECT_EQ(manager.GetRosetteCyclingSequencedID(), 7);
    Time::time = 5;
    EXPECT_EQ(manager.GetRosetteCyclingSequencedID(), 9);
    manager.RemoveRosetteID(9);
    EXPECT_EQ(manager.GetRosetteCyclingSequencedID(), 7);
}
