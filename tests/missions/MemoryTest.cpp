#include "tests/support/MissionTest.h"
#include "tests/support/TakenMemory.h"

namespace
{

struct MemoryTest : MissionTest {
    void SetUp() override
    {
        if (!isMemoryCounted)
            GTEST_SKIP() << "Sanitizers do the allocating.";
    }

    /// The fewest of any two seconds, as something may happen now and then: somebody says something, or the server answers.
    static std::size_t CountAllocationsWhenQuiet()
    {
        std::size_t fewest = std::numeric_limits<std::size_t>::max();
        for (int i = 0; i < 15 && fewest > 0; ++i) {
            const std::size_t before = CountAllocations();
            Run(2);
            fewest = std::min(fewest, CountAllocations() - before);
        }
        return fewest;
    }
};

TEST_F(MemoryTest, FramesInWhichNothingHappensTakeNone)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_EQ(CountAllocationsWhenQuiet(), 0) << "in the menu";
    ASSERT_TRUE(Play());
    EXPECT_EQ(CountAllocationsWhenQuiet(), 0) << "in the yard, where guards walk and the player aims";
}

} // namespace
