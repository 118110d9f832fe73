/*
 * Feeds progress into weighted contexts and checks that the displayed value follows the target
 * step by step without falling back, and that sizes add up.
 */
#include "content/ProgressData.h"

#include "engine/Time.h"

namespace
{

TEST(ProgressDataTest, ShowsMoreAndMore)
{
    ProgressData data;
    data.SetContextWeight("maps", 0.5f);
    data.SetContextWeight("sounds", 0.5f);
    for (const char* group : {"hills", "lakes"})
        data.AddProgressGroup("maps", group);
    data.AddProgressGroup("sounds", "bells");
    data.SetProgress("hills", 1);
    data.SetProgress("bells", 1);
    // A lower value is ignored. The target is 0.5 * 0.5 + 0.5 * 1 = 0.75, shown as 0.5 and then
    // 0.75 after updates of half a second.
    data.SetProgress("bells", 0.4f);
    data.SetProgress("unknown", 1);
    Time::delta = 0.5f;
    data.Update();
    EXPECT_EQ(data.ProgressCurrent(), 0.5f);
    data.Update();
    EXPECT_EQ(data.ProgressCurrent(), 0.75f);
    EXPECT_EQ(data.ProgressCurrent("sounds"), 1);
    const std::string sounds = "sounds", maps = "maps", other = "other";
    EXPECT_TRUE(data.ProgressComplete({{sounds}}).displayed);
    EXPECT_FALSE(data.ProgressComplete({{sounds, maps}}).target);
    EXPECT_THROW(data.ProgressComplete({{other}}), std::out_of_range);

    data.AddProgressGroup("sounds", "gongs");
    data.Update();
    EXPECT_EQ(data.ProgressCurrent(), 0.75f) << "It never goes back";
    data.SetProgress("lakes", 1);
    data.SetProgress("gongs", 1);
    data.Update();
    EXPECT_TRUE(data.ProgressComplete() && data.ProgressTargetComplete());

    // The done part is 1000 + 0.5 * 3 = 1001.5, cut to 1001. The unknown group's 50 doesn't count.
    data.SetGroupDataSize("hills", 1000);
    data.SetGroupDataSize("unknown", 50);
    data.AddProgressGroup("maps", "coast");
    data.SetGroupDataSize("coast", 3);
    data.SetProgress("coast", 0.5f);
    EXPECT_EQ(data.DisplaySizes().total, 1003);
    EXPECT_EQ(data.DisplaySizes().done, 1001);
    Time::Reset();
}

} // namespace
