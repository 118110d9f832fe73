/*
 * Checks the hint for a mistyped name, which lists a few candidates but picks the nearest of many.
 */
#include "engine/NearNames.h"

#include <gtest/gtest.h>

namespace
{

TEST(NearNamesTest, ListsAFewAndChoosesAmongMany)
{
    EXPECT_EQ(ListNearNames("Onn", {}), "");
    EXPECT_EQ(ListNearNames("Onn", {"Off", "On"}), " (there are Off, On)");
    // With 22 names a list would be too long. ALRET is closer to ALERT than to ALARM, so one name
    // remains.
    std::vector<std::string> many{"SPAWN_ALERT", "SPAWN_ALARM"};
    for (int i = 0; i < 20; ++i)
        many.push_back(fmt::format("TIMER_{}", i));
    EXPECT_EQ(ListNearNames("SPAWN_ALRET", many), " (did you mean SPAWN_ALERT?)");
    EXPECT_EQ(ListNearNames("spawn_alert", many), " (did you mean SPAWN_ALERT?)") << "The case of letters is no slip.";
    EXPECT_EQ(ListNearNames("DOOR_OPEN", many), "");
}

} // namespace
