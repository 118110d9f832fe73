/*
 * Checks that BorderTiler fits the scale of a pattern to the size of its border, so that the
 * pattern stays equally dense in borders of any size. One test reads the scales from the values of
 * the renderer, and the other compares a drawn frame with a stored picture. The scales follow a
 * change of size when a frame passes, so World::Frame() comes before each look at them.
 */
#include "ui/render/BorderTiler.h"

#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/ui/render/CanvasPictureTest.h"
#include "ui/render/UIBorder.h"

TEST(BorderTilerTest, RepeatsThePatternEvery25Units)
{
    for (const int screenHeight : {720, 1440}) { // SD and HD.
        // Multiplying first keeps the integer division exact: 720 * 16 / 9 is 1280, and 1440 gives
        // 2560.
        const Interface ui(screenHeight * 16 / 9, screenHeight);
        auto& border = UIElement::Create<UIBorder>(ui.root);
        border.SetWidth(200);
        border.SetHeight(100);
        border.GetSceneObject().AddComponent<BorderTiler>();
        World::Frame(0.1f);
        // A reference, so the checks after the second frame see the new values.
        const ShaderValues& values = border.GetSceneObject().GetComponent<MeshRenderer>()->ownValues;
        // 200 / 25 is 8 repeats across, and 100 / 25 is 4 down. Both screen heights must give the
        // same, since the size is in layout units.
        EXPECT_FLOAT_EQ(values.GetFloat("_PatternScaleU"), 8);
        EXPECT_FLOAT_EQ(values.GetFloat("_PatternScaleV"), 4);
        border.SetHeight(50);
        World::Frame(0.1f);
        EXPECT_FLOAT_EQ(values.GetFloat("_PatternScaleU"), 8);
        EXPECT_FLOAT_EQ(values.GetFloat("_PatternScaleV"), 2);
    }
}

using BorderTilerPictureTest = CanvasPictureTest;

/// The same pattern in three borders. The last one has no tiler, and shows it where it would be if it covered the screen.
TEST_F(BorderTilerPictureTest, KeepsThePatternAsDenseAsItIs)
{
    Image tile{5, 5, {}}; // Red above to the left, and a hole below to the right.
    for (int y = 0; y < 5; ++y)
        for (int x = 0; x < 5; ++x) {
            // Row 0 is the lowest, so y > 2 is the upper part. Without green and blue, white turns
            // red there.
            const auto other = std::uint8_t(y > 2 && x < 2 ? 0 : 255);
            tile.pixels.insert(tile.pixels.end(), {255, other, other, std::uint8_t(y < 2 && x > 2 ? 0 : 255)});
        }
    auto& texture = World::CreateAsset<Texture2D>(tile);
    // Keeps the edges between the 5 x 5 pixels of the tile hard. With a repeat every 25 units,
    // each of them covers 5 x 5 pixels of the screen.
    texture.SetFilter(Texture::Filter::Nearest);
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Pattern"));
    material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(Image{1, 1, {255, 255, 200, 255}}));
    material.SetTexture("_PatternTex", &texture);
    // At 25 units a repeat, the first border holds 2 x 3 of them. The second, with 1.2 x 3.2, has
    // to cut some off rather than squeeze them in.
    for (const Rect& place : {Rect{5, 5, 50, 75}, {60, 5, 30, 80}, {95, 10, 60, 75}}) {
        auto& border = Add<UIBorder>(place);
        border.SetType(UIBorder::BorderType::Material);
        border.SetFill(true);
        border.SetGenerateUV2(true);
        border.SetImageMaterial(&material);
        if (place.x < 95)
            border.GetSceneObject().AddComponent<BorderTiler>();
    }
    ExpectFrame("ui/render/Patterns.png");
}
