/*
 * Converts numbers to text and back, and compares with tables of exact results. The cases fix when
 * an exponent is used, how many digits are shown, which spellings are accepted and what happens
 * outside a type's range. Reading returns an empty optional on failure, while ToInteger has no
 * failure and goes to the nearest limit. One test ties both directions together by reading back
 * floats written with nine digits.
 */
#include "engine/NumberText.h"

#include <limits>

namespace
{

constexpr float Infinity = std::numeric_limits<float>::infinity();

/// nullopt stands for "fails".
template<class T>
struct Reading {
    std::string_view text;
    std::optional<T> value;
};

template<class T>
void ExpectReadings(std::initializer_list<Reading<T>> readings)
{
    // The text is put between quotes in the message, so that an empty one or one of spaces can be
    // seen.
    for (const auto& [text, value] : readings)
        EXPECT_EQ(FromText<T>(text), value) << '"' << text << '"';
}

} // namespace

TEST(NumberTextTest, RealNumbersBecomeText)
{
    // The digits are significant ones. A number with more whole digits than that gets an exponent:
    // 9999999 fits into 7, but 1e7 has 8. Small numbers get one below 0.0001. Each value is cast
    // to float first, so 1.5e-45 becomes the smallest float and is shown as 1.401298E-45.
    struct {
        double value;
        int digits;
        std::string_view text;
    } const cases[] = {
        {2.5, 7, "2.5"},
        {0.1, 7, "0.1"},
        {1000, 7, "1000"},
        {-0.0, 7, "0"},
        {1 / 3.0, 7, "0.3333333"},
        {0.0001, 7, "0.0001"},
        {0.00001, 7, "1E-05"},
        {9999999, 7, "9999999"},
        {1e7, 7, "1E+07"},
        {123456789, 7, "1.234568E+08"},
        {-1234566.5, 7, "-1234567"},
        {1.5e-45, 7, "1.401298E-45"},
        {Infinity, 7, "Infinity"},
        {-Infinity, 7, "-Infinity"},
        {std::nan(""), 7, "NaN"},
        {0.333333, 5, "0.33333"},
        {123456, 5, "1.2346E+05"},
        {0.1, 9, "0.100000001"},
        {16777216, 9, "16777216"},
    };
    for (const auto& [value, digits, text] : cases)
        EXPECT_EQ(ToText(static_cast<float>(value), digits), text);

    // Without a count a double gets 15 digits, which hides the rounding error that 17 digits show.
    EXPECT_EQ(ToText(0.1 + 0.2), "0.3");
    EXPECT_EQ(ToText(123456789012345.0), "123456789012345");
    EXPECT_EQ(ToText(1234567890123456.0), "1.23456789012346E+15");
    EXPECT_EQ(ToText(0.1 + 0.2, 17), "0.30000000000000004");
}

TEST(NumberTextTest, FixedPlaces)
{
    // The digits are the least number of places before the point, filled up with zeros: 3.14159
    // with 2 and 2 gives 03.14, and with 0 the zero before the point is left out. Larger numbers
    // aren't cut, even beyond 32 bits. Asking for 15 digits appends nothing.
    struct {
        float value;
        int digits, decimals;
        std::string_view text;
    } const cases[] = {
        {3.14159f, 2, 2, "03.14"},    {-1.26f, 1, 1, "-1.2"},
        {-0.4f, 1, 0, "0"},           {7.5f, 3, 0, "008"},
        {0.05f, 0, 2, ".05"},         {5e7f, 1, 2, "50000000.00"},
        {2e9f, 1, 1, "2000000000.0"}, {-4e9f, 1, 0, "-4000000000"},
        {std::nanf(""), 1, 1, "NaN"}, {1, 15, 0, ""},
    };
    for (const auto& [value, digits, decimals, text] : cases) {
        // Starts with some text to show that AppendFloat keeps what is there.
        std::string appended = "t=";
        AppendFloat(appended, value, digits, decimals);
        EXPECT_EQ(appended, "t=" + std::string(text));
    }
}

TEST(NumberTextTest, WholeNumbersAndFlagsBecomeText)
{
    EXPECT_EQ(ToText(true) + ToText(false), "TrueFalse");
    EXPECT_EQ(ToText(std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");
    EXPECT_EQ(ToText(std::uint8_t{200}), "200");
}

TEST(NumberTextTest, NineDigitsReadBackAsTheSameFloat)
{
    // Goes through the positive floats by their bits, from the smallest up to infinity, whose
    // pattern is 0x7f800000. The step takes a sample of about 21,000 across all sizes.
    for (std::uint32_t bits = 1; bits < 0x7f800000; bits += 99'991) {
        const float value = std::bit_cast<float>(bits);
        ASSERT_EQ(FromText<float>(ToText(value, 9)), value);
    }
}

TEST(NumberTextTest, TextBecomesNumbersOrFails)
{
    // Commas are skipped among the whole digits, whatever the size of the groups, so "-1,0" is
    // -10. They fail at the start, after the point and in the exponent. A number too small for the
    // type becomes 0, but one too large fails.
    ExpectReadings<float>({
        {"1.5", 1.5f},
        {" 12\t", 12.f},
        {"+3", 3.f},
        {"-2e3", -2000.f},
        {"1E-05", 0.00001f},
        {".5", 0.5f},
        {"5.", 5.f},
        {"1,000.5", 1000.5f},
        {"-1,0", -10.f},
        {"1e-50", 0.f},
        {"-Infinity", -Infinity},
        {"3.4028235E+38", std::numeric_limits<float>::max()},
        {"", {}},
        {" ", {}},
        {"-", {}},
        {".", {}},
        {"1.5f", {}},
        {"1 2", {}},
        {"1e", {}},
        {"+-1", {}},
        {"--1", {}},
        {",5", {}},
        {"1.0,5", {}},
        {"1e1,0", {}},
        {"0x10", {}},
        {"inf", {}},
        {"1E+39", {}},
        {"1,5e400", {}},
    });
    // NaN isn't equal to itself, so it can't stand in the table.
    EXPECT_TRUE(std::isnan(FromText<float>("NaN").value()));
    ExpectReadings<double>({{"1e-400", 0.0}, {"1e400", {}}, {"0.1", 0.1}});
    ExpectReadings<std::int32_t>({
        {" +12 ", 12},
        {"-2147483648", std::numeric_limits<std::int32_t>::min()},
        {"007", 7},
        {"2147483648", {}},
        {"1.0", {}},
        {"1,000", {}},
        {"", {}},
        {"+", {}},
        {"1e3", {}},
    });
    ExpectReadings<std::uint32_t>({{"4294967295", 4294967295u}, {"-1", {}}});
    ExpectReadings<bool>({{"True", true}, {" fALSE ", false}, {"1", {}}, {"truee", {}}});
    EXPECT_EQ(FromHexText(" fFffFFfe "), 0xfffffffe);
    // Nine hexadecimal digits need more than 32 bits.
    EXPECT_EQ(FromHexText("123456789"), std::nullopt);
}

TEST(NumberTextTest, RealNumbersBecomeIntegers)
{
    // The fraction is cut off towards zero, numbers out of range stop at the nearest limit, and
    // NaN becomes 0. A plain cast would be undefined for the last two.
    struct {
        double value;
        std::int32_t integer;
    } const cases[] = {
        {2.9, 2}, {-2.9, -2}, {2147483648.0, 2147483647}, {-1e30, -2147483647 - 1}, {2147483647.0, 2147483647}, {std::nan(""), 0},
    };
    for (const auto& [value, integer] : cases)
        EXPECT_EQ(ToInteger(value), integer) << value;
    EXPECT_EQ(ToInteger<std::int64_t>(9223372036854775808.0), std::numeric_limits<std::int64_t>::max());
    // The largest double below 2^64, which still fits and must come through unchanged.
    EXPECT_EQ(ToInteger<std::uint64_t>(18446744073709549568.0), 18446744073709549568u);
    EXPECT_EQ(ToInteger<std::uint8_t>(-3), 0);
}

TEST(NumberTextTest, HalvesGoToTheEvenNeighbour)
{
    EXPECT_EQ(RoundHalfToEven(2.5), 2);
    EXPECT_EQ(RoundHalfToEven(-3.5), -4);
    // 0.125 and 0.375 are exact in binary, so 12.5 and 37.5 hundredths are true halves, going to
    // 12 and 38.
    EXPECT_EQ(RoundHalfToEven(0.125, 2), 0.12);
    EXPECT_EQ(RoundHalfToEven(0.375, 2), 0.38);
}
