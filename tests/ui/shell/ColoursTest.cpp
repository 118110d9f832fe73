/*
 * Checks the arithmetic on colours, their reading from hex text and number arrays, and the colours
 * that rarities give to text. Results that are computed are compared with a small tolerance, the
 * others exactly. The last test needs a fresh world, because it puts a real text block into it.
 */
#include "ui/shell/Colours.h"

#include "cards/CardDefinition.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

void ExpectNear(Color actual, Color expected)
{
    for (float Color::* part : {&Color::r, &Color::g, &Color::b, &Color::a})
        EXPECT_NEAR(actual.*part, expected.*part, 1e-5f) << actual.r << " " << actual.g << " " << actual.b << " " << actual.a;
}

} // namespace

TEST(ColoursTest, ChangeWithoutTheirAlpha)
{
    ExpectNear(SetToGrey({0, 1, 0, 0.5f}), {0.7152f, 0.7152f, 0.7152f, 0.5f});
    // The largest part stays and the others move halfway to it: 0.5 becomes 0.75 and 0 becomes
    // 0.5.
    ExpectNear(ScaleSaturation({1, 0.5f, 0, 0.5f}, 0.5f), {1, 0.75f, 0.5f, 0.5f});
    ExpectNear(ScaleValue({0.5f, 0.25f, 0, 0.5f}, 4), {2, 1, 0, 0.5f});
}

TEST(ColoursTest, AreReadFromData)
{
    struct Case {
        std::string_view text;
        std::optional<Color> colour;
    };
    // Digits count from the right, so "fF" is pure blue. In eight digits the last two are passed
    // over and the colour stays opaque.
    for (const Case& each : {Case{"FF8000", Color{1, 128 / 255.f, 0, 1}}, Case{"fF", Color{0, 0, 1, 1}},
                             Case{"FF000099", Color{1, 0, 0, 1}}, Case{"#FF0000", {}}, Case{"FF00G0", {}}, Case{"", {}}}) {
        SCOPED_TRACE(each.text);
        EXPECT_EQ(ConvertHexToColour(each.text), each.colour);
    }
    // Parts are clamped to 0 and 255 first, and the alpha is 51 / 255 = 0.2.
    ExpectNear(ConvertArrayToColour({300, -5, 128}, 51).value(), {1, 0, 128 / 255.f, 0.2f});
    EXPECT_FALSE(ConvertArrayToColour({1, 2}) || ConvertArrayToColour({1, 2, 3, 4}));
}

TEST(ColoursTest, ThoseOfRaritiesMayBeGradients)
{
    World::Reset();
    Color second;
    constexpr auto fromNewerServer = static_cast<CardRarity>(9);
    EXPECT_EQ(GetRarityColour(fromNewerServer, &second), colourRarityUnknownBG1);
    EXPECT_EQ(second, colourRarityUnknownBG2);

    auto& text = SceneObject::Create("Text").AddComponent<UITextBlock>();
    const Color unused = text.GetFontSecondaryColour();
    SetRarityColour(text, CardRarity::Common, false);
    EXPECT_EQ(text.GetFontColour(), colourRarityCommonBG1);
    EXPECT_EQ(text.GetFontSecondaryColour(), unused);
    SetRarityColour(text, CardRarity::Common, true);
    EXPECT_EQ(text.GetFontSecondaryColour(), colourRarityCommonBG1);
    // The gradient runs from 32 steps lighter to 32 darker, and the lighter end may exceed 1.
    EXPECT_NEAR(text.GetFontColour().b, 1 + 32 / 255.f, 1e-5f);
    EXPECT_NEAR(text.GetFontTertiaryColour().r, (0x35 - 32) / 255.f, 1e-5f);
    EXPECT_EQ(text.GetFontTertiaryColour().a, 1);
}
