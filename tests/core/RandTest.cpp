/*
 * Pins the exact output of the seeded generators. Each test starts from a fixed seed, draws in a
 * fixed order and compares with literal numbers, so the order of the expectations is itself part
 * of what they check. The last test does the same with the generators shared by the whole program.
 */
#include "core/Rand.h"

// The expected numbers come from a separate model of both generators.

namespace
{

template<class Draw>
auto Take(int count, Draw draw)
{
    std::vector<decltype(draw())> draws;
    for (int i = 0; i < count; ++i)
        draws.push_back(draw());
    return draws;
}

} // namespace

TEST(RandTest, SeedsFixTheDrawsOfTheMainGenerator)
{
    Rand::RandClass one(1);
    // Draws from a copy, so the generator itself still stands at its seed. The low half,
    // 0xF6201696, is 4129298070, the first 32-bit draw below.
    EXPECT_EQ(Rand::RandClass(one).Random64(), 0xEAD67457F6201696);
    EXPECT_EQ(Take(4, [&] { return one.Random32(); }), (std::vector<std::uint32_t>{4129298070, 429006762, 614385875, 1516833344}));

    Rand::RandClass integers(12345);
    EXPECT_EQ(Take(6, [&] { return integers.RandomInt(100); }), (std::vector<std::int32_t>{7, 21, 49, 86, 66, 65}));
    EXPECT_EQ(Take(4, [&] { return integers.RandomInt(-5, 5); }), (std::vector<std::int32_t>{-3, -5, 3, -2}));

    Rand::RandClass floats(~std::uint64_t{0});
    EXPECT_EQ(Take(3, [&] { return floats.RandomFloat(); }), (std::vector<float>{0x1.9387a4p-2f, 0x1.484bf6p-1f, 0x1.d1855ap-3f}));
    floats.SetSeed(7);
    EXPECT_EQ(Take(3, [&] { return floats.RandomFloat(-1.5f, 2.25f); }),
              (std::vector<float>{1.4179482460021973f, 1.0026330947875977f, 0.2668544054031372f}));

    std::array<std::uint8_t, 5> bytes;
    // Five bytes are no multiple of a 32-bit or 64-bit draw, so the fill must also handle a
    // remainder.
    Rand::RandClass(99).RandomFill(bytes);
    EXPECT_EQ(bytes, (std::array<std::uint8_t, 5>{126, 238, 34, 149, 9}));
}

TEST(RandTest, SeedsFixTheDrawsOfTheFastGenerator)
{
    Rand::RandomFastClass fast(1);
    EXPECT_EQ(fast.Random64(), 0x3C88596C5E8885DB);
    EXPECT_EQ(fast.Random32(), 2165703038);
    // The largest draws round up to the upper bound.
    EXPECT_EQ(Rand::RandomFastClass(653637408).RandomFloat(2, 7), 7);
}

TEST(RandTest, EmptyRangesDrawNothing)
{
    Rand::RandClass generator(1);
    EXPECT_EQ(generator.RandomInt(5, 5), 5);
    EXPECT_EQ(generator.RandomInt(0), 0);
    // Still the first draw of seed 1, because neither call above moved the state on.
    EXPECT_EQ(generator.Random32(), 4129298070);
    // The span doesn't fit in an int, so the sum has to wrap: -2147483648 + 4129298070 =
    // 1981814422.
    EXPECT_EQ(Rand::RandClass(1).RandomInt(-2147483647 - 1, 2147483647), static_cast<std::int32_t>(2147483648 + 4129298070));
}

TEST(RandTest, NormalValuesComeInPairs)
{
    Rand::RandClass generator(42);
    EXPECT_FLOAT_EQ(generator.RandomFloatNormal(10, 2), 10.288795f);
    generator.SetSeed(1);
    EXPECT_FLOAT_EQ(generator.RandomFloatNormal(10, 2), 7.283049f);
    EXPECT_EQ(generator.Random32(), 4129298070);
    EXPECT_NE(generator.RandomFloatNormal(10, 2), generator.RandomFloatNormal(10, 2));
}

TEST(RandTest, SharedGeneratorsBeginEachRunAlike)
{
    // Without this the numbers would depend on the tests that ran before.
    GlobalState::ResetAll();
    EXPECT_EQ(Rand::RandomInt(), 2064649035);
    // 507784384 is 7934131 * 64, which fits the 24 bits of a float, so the product is exact.
    EXPECT_EQ(Rand::RandomFastFloat(1), 507784384 * 0x1p-31f);

    // Held by value, so the draws that follow don't move it and putting it back repeats them.
    const Rand::RandClass state = Rand::GetRandState();
    const float draw = Rand::RandomFloat(3, 4);
    Rand::Unrepeatable().Random32();
    Rand::SetRandomState(state);
    EXPECT_EQ(Rand::RandomFloat(3, 4), draw);
}
