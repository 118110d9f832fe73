/*
 * Checks that UISimplify replaces its child by a picture of it and brings the child back. A frame
 * must pass before the picture is there, whereas reverting by deactivation shows at once. The
 * first test follows these changes through the child's type, and the second draws the same scene
 * as a picture and live and compares the pixels.
 */
#include "ui/render/UISimplify.h"

#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "tests/ui/render/CanvasPictureTest.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIShapedBorder.h"
#include "ui/render/text/UITextBlock.h"

TEST(UISimplifyTest, ShowsThePictureUntilItReverts)
{
    const Interface ui;
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    auto& simplify = UIElement::Create<UISimplify>(&canvas);
    auto& live = UIElement::Create<UIGradient>(&simplify);
    live.SetWidth(40);
    live.SetHeight(30);
    // While simplified, the child is a UIImage with the picture; otherwise it is the element
    // itself.
    const auto isLive = [&](UISimplify& each) { return !CastTo<UIImage>(each.GetChild()); };
    World::Frame(0.1f);
    EXPECT_FALSE(isLive(simplify));
    EXPECT_FALSE(live.GetSceneObject().IsActive());
    EXPECT_EQ(simplify.GetChild()->GetRenderSize(), (Size{40, 30})) << "in the same frame";

    // The copy is made from a simplified element, yet it starts with its live child and takes its
    // own picture in the next frame.
    auto& copy = World::Instantiate(simplify, &canvas.GetTransform());
    EXPECT_TRUE(isLive(copy));
    World::Frame(0.1f);
    EXPECT_FALSE(isLive(copy));
    World::Destroy(&copy.GetSceneObject());

    simplify.GetSceneObject().SetActive(false);
    EXPECT_TRUE(isLive(simplify));
    simplify.GetSceneObject().SetActive(true);
    World::Frame(0.1f);
    EXPECT_FALSE(isLive(simplify)) << "It took another one.";
    // From here on, deactivating keeps the picture, so the image is still there to be examined
    // after the element is active again.
    simplify.SetRevertOnDisable(false);
    simplify.GetSceneObject().SetActive(false);
    EXPECT_FALSE(isLive(simplify));
    simplify.GetSceneObject().SetActive(true);
    // This reference does not keep the texture alive, otherwise the last check could not see it
    // end.
    const Ref<Texture> picture = CastTo<UIImage>(simplify.GetChild())->GetImageMaterial()->GetTexture("_MainTex");
    EXPECT_TRUE(picture);
    // After this call the next frame takes no new picture, and the live child stays.
    simplify.Revert(false);
    World::Frame(0.1f);
    EXPECT_EQ(simplify.GetChild(), &live);
    EXPECT_TRUE(live.GetSceneObject().IsActive());
    EXPECT_FALSE(picture) << "Nobody shows it any more.";
}

class UISimplifyPictureTest : public CanvasPictureTest
{
protected:
    // The frame comes first, so that the screen holds the present state when it is read.
    static Image Draw()
    {
        World::Frame(0);
        return RenderTexture::ReadScreen();
    }
};

TEST_F(UISimplifyPictureTest, LooksTheSame)
{
    camera.backgroundColor = {0.7f, 0.8f, 0.9f, 1};
    auto& simplify = Add<UISimplify>({10, 6, 120, 80});
    simplify.SetPivot({0.25f, 1});
    auto& frame = UIElement::Create<UIShapedBorder>(&simplify);
    frame.SetRadius({20, 5, 20, 5});
    frame.SetColour({0.8f, 0.2f, 0.1f, 0.7f});
    auto& layers = UIElement::Create<UICanvas>(&frame);
    for (int i = 0; i < 3; ++i) { // Half transparent over each other, and over nothing.
        auto& gradient = UIElement::Create<UIGradient>(&layers);
        // Alpha rises from 0.2 to 0.9, and the green of the end colour is 0, 0.5 and 1 for the
        // three layers. Blending in a wrong order or twice would change the pixels where they
        // overlap.
        gradient.SetGradient1({.alphaKeys = {{0.2f, 0}, {0.9f, 1}}, .colorKeys = {{Color::white, 0}, {{0, float(i) / 2, 0.4f, 1}, 1}}});
        gradient.SetOffsetXY({float(i * 25), float(i * 12)});
        gradient.SetZIndex(i * 90);
        gradient.SetWidth(50);
        gradient.SetHeight(40);
    }
    auto& style = World::CreateAsset<UIFontStyle>();
    style.font.name = "DejaVuSans";
    auto& text = UIElement::Create<UITextBlock>(&layers); // Its letters are drawn in the frame in which the picture is taken.
    text.SetFontStyle(&style);
    text.SetText("Panel");
    text.SetOffsetXY({20, 50});

    const Image simplified = Draw();
    // Proves that the first image did show the picture; otherwise two live frames would be
    // compared.
    EXPECT_TRUE(CastTo<UIImage>(simplify.GetChild()));
    simplify.Revert(false);
    const Image live = Draw();
    EXPECT_EQ(simplify.GetChild(), &frame);
    int different = 0;
    // Compares each colour channel by itself and allows a difference of 3, which leaves room for
    // rounding in the additional drawing step.
    for (std::size_t i = 0; i < live.pixels.size(); ++i)
        different += std::abs(live.pixels[i] - simplified.pixels[i]) > 3;
    EXPECT_EQ(different, 0);
}
