/*
 * Checks that a plotted curve spans a square from corner to corner, first as created and then
 * after each of the two refresh flags. A flag is set from outside, takes effect in the next frame
 * and is cleared again.
 */
#include "devtools/ScoringFuncDisp.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Screen.h"

namespace
{

TEST(ScoringFuncDispTest, CurvesFillTheSquare)
{
    World::Reset();
    const LogCapture log; // It tells the numbers there.
    auto& scores = SceneObject::Create("Scores").AddComponent<ScoringFuncDisp>();
    // The shorter side of the screen is used, so the square fits in both directions.
    const auto side = static_cast<float>(std::min(Screen::width, Screen::height));
    const auto expectWhole = [&] {
        const std::vector<Vector2> plot = scores.GetPlot();
        // 101 points make 100 equal steps with both ends included, so point 60 lies at 60 percent
        // of the count.
        ASSERT_EQ(plot.size(), 101);
        EXPECT_EQ(plot.front(), Vector2());
        EXPECT_EQ(plot.back(), (Vector2{side, side}));
        EXPECT_TRUE(std::ranges::is_sorted(plot, {}, &Vector2::x));
    };
    expectWhole();
    scores.refresh2 = true;
    World::Frame(0.01f);
    expectWhole();
    EXPECT_FLOAT_EQ(scores.GetPlot()[60].y, 0.2283f * side) << "of the real match";
    scores.refresh = true;
    World::Frame(0.01f);
    expectWhole();
    EXPECT_FALSE(scores.refresh || scores.refresh2);
}

} // namespace
