/*
 * Checks curves and gradients against values worked out by hand. A curve from 10 at time 1 to 20
 * at time 3 serves the first two tests, whose numbers follow from its slope of 5. The third test
 * builds a curve key by key and reads the tangents that it gets. The last one mixes the color and
 * alpha keys of a gradient, which have times of their own.
 */
#include "engine/AnimationCurve.h"

#include <limits>

#include <gtest/gtest.h>

#include "engine/Gradient.h"

TEST(AnimationCurveTest, FollowsItsSlopesAndJumps)
{
    AnimationCurve curve = AnimationCurve::Linear(1, 10, 3, 20);
    EXPECT_FLOAT_EQ(curve.Evaluate(1.5f), 12.5f);
    EXPECT_FLOAT_EQ(curve.Evaluate(3), 20);
    curve.keys[0].outTangent = curve.keys[1].inTangent = 0;
    EXPECT_FLOAT_EQ(curve.Evaluate(1.5f), 10 + 10 * 0.15625f); // 3 t² - 2 t³ with t = 1/4.
    // An endless tangent makes a step of the stretch: 10 holds until the key at 3 is reached. The
    // lowest finite float must have the same effect as infinity.
    for (const float endless : {std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::max()}) {
        curve.keys[1].inTangent = endless;
        EXPECT_FLOAT_EQ(curve.Evaluate(2.9f), 10);
        EXPECT_FLOAT_EQ(curve.Evaluate(3), 20);
    }
    EXPECT_FLOAT_EQ(AnimationCurve().Evaluate(1), 0);
    // With a single key the loop has a length of zero, so there is nothing to wrap the time into
    // and the key's value must come out.
    EXPECT_FLOAT_EQ((AnimationCurve{.keys = {{5, 7}}, .after = AnimationCurve::WrapMode::Loop}.Evaluate(9)), 7);
}

TEST(AnimationCurveTest, GoesOnBeyondItsEnds)
{
    using enum AnimationCurve::WrapMode;
    AnimationCurve curve = AnimationCurve::Linear(1, 10, 3, 20);
    const struct {
        AnimationCurve::WrapMode mode;
        float before, after, farAfter; // At 0.5, 3.5 and 7.5.
    } cases[] = {{Default, 10, 20, 20}, {ClampForever, 10, 20, 20}, {Loop, 17.5f, 12.5f, 12.5f}, {PingPong, 12.5f, 17.5f, 17.5f}};
    // The curve spans 2. Loop takes 0.5 to 2.5, which gives 17.5, and both 3.5 and 7.5 to 1.5,
    // which gives 12.5. PingPong mirrors instead: 0.5 becomes 1.5, while 3.5 and, after a full
    // period of 4, also 7.5 become 2.5.
    for (const auto& expected : cases) {
        curve.before = curve.after = expected.mode;
        SCOPED_TRACE(int(expected.mode));
        EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), expected.before);
        EXPECT_FLOAT_EQ(curve.Evaluate(3.5f), expected.after);
        EXPECT_FLOAT_EQ(curve.Evaluate(7.5f), expected.farAfter);
    }
}

TEST(AnimationCurveTest, KeysAreSortedAndSmoothed)
{
    AnimationCurve curve;
    // The times come unsorted, and the second 2 must not add a fourth key.
    for (const float time : {2.f, 0.f, 1.f, 2.f})
        curve.AddKey(time, time * time);
    ASSERT_EQ(curve.keys.size(), 3);
    EXPECT_FLOAT_EQ(curve.keys[0].outTangent, 1);
    EXPECT_FLOAT_EQ(curve.keys[1].inTangent, 2); // Between 1 and 3.
    EXPECT_FLOAT_EQ(curve.keys[2].inTangent, 3);
    // The slopes beside the middle key are 1 and 3. A weight of 1 takes the left one, -1 the right
    // one, and AddKey left their mean.
    curve.SmoothTangents(1, 1);
    EXPECT_FLOAT_EQ(curve.keys[1].outTangent, 1);
    curve.SmoothTangents(1, -1);
    EXPECT_FLOAT_EQ(curve.keys[1].outTangent, 3);
}

TEST(GradientTest, BlendsOrKeepsColors)
{
    Gradient gradient;
    EXPECT_EQ(gradient.Evaluate(0.3f), Color::white);
    gradient.colorKeys = {{{1, 0, 0, 0}, 0.2f}, {{0, 1, 0, 0}, 0.6f}};
    gradient.alphaKeys = {{0, 0}, {1, 0.5f}};
    EXPECT_EQ(gradient.Evaluate(0), (Color{1, 0, 0, 0}));
    // 0.3 lies a quarter of the way from 0.2 to 0.6, so red has dropped to 0.75. Alpha has its own
    // keys and stands at 0.3 / 0.5 = 0.6; the zero alpha within the color keys plays no part.
    EXPECT_NEAR(gradient.Evaluate(0.3f).r, 0.75f, 1e-6f);
    EXPECT_NEAR(gradient.Evaluate(0.3f).a, 0.6f, 1e-6f);
    EXPECT_EQ(gradient.Evaluate(2), (Color{0, 1, 0, 1}));
    // Nothing is blended now: the next key after the time gives the value, here green from 0.6 and
    // alpha 1 from 0.5.
    gradient.mode = Gradient::Mode::Fixed;
    EXPECT_EQ(gradient.Evaluate(0.3f), (Color{0, 1, 0, 1}));
}
