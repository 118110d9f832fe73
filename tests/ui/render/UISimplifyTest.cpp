#include "ui/render/UISimplify.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIGradient.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIShapedBorder.h"

TEST(UISimplifyTest, ShowsThePictureUntilItReverts)
{
    const Interface ui;
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    auto& simplify = UIElement::Create<UISimplify>(&canvas);
    auto& live = UIElement::Create<UIGradient>(&simplify);
    live.SetWidth(40);
    live.SetHeight(30);
    const auto isLive = [&](UISimplify& each) { return !CastTo<UIImage>(each.GetChild()); };
    World::Frame(0.1f);
    EXPECT_FALSE(isLive(simplify));
    EXPECT_FALSE(live.GetSceneObject().IsActive());
    EXPECT_EQ(simplify.GetChild()->GetRenderSize(), (Size{40, 30})) << "in the same frame";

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
    simplify.SetRevertOnDisable(false);
    simplify.GetSceneObject().SetActive(false);
    EXPECT_FALSE(isLive(simplify));
    simplify.GetSceneObject().SetActive(true);
    const Ref<Texture> picture = CastTo<UIImage>(simplify.GetChild())->GetImageMaterial()->GetTexture("_MainTex");
    EXPECT_TRUE(picture);
    simplify.Revert(false);
    World::Frame(0.1f);
    EXPECT_EQ(simplify.GetChild(), &live);
    EXPECT_TRUE(live.GetSceneObject().IsActive());
    EXPECT_FALSE(picture) << "Nobody shows it any more.";
}

class UISimplifyPictureTest : public PictureTest
{
protected:
    static Image Draw()
    {
        World::Frame(0);
        return RenderTexture::ReadScreen();
    }
};

TEST_F(UISimplifyPictureTest, LooksTheSame)
{
    UIManager::Create();
    auto& canvas = UIElement::Create<UICanvas>(&UIElement::Create<UIRoot>());
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = height / 2.0f;
    camera.GetTransform().SetLocalPosition({width / 2.0f, -height / 2.0f, -500});
    camera.backgroundColor = {0.7f, 0.8f, 0.9f, 1};
    auto& simplify = UIElement::Create<UISimplify>(&canvas);
    simplify.SetSimplify(false);
    simplify.SetPivot({0.25f, 1});
    simplify.SetOffsetXY({10, 6});
    simplify.SetWidth(120);
    simplify.SetHeight(80);
    auto& frame = UIElement::Create<UIShapedBorder>(&simplify);
    frame.SetRadius({20, 5, 20, 5});
    frame.SetColour({0.8f, 0.2f, 0.1f, 0.7f});
    auto& layers = UIElement::Create<UICanvas>(&frame);
    for (int i = 0; i < 3; ++i) { // Half transparent over each other, and over nothing.
        auto& gradient = UIElement::Create<UIGradient>(&layers);
        gradient.SetGradient1({.alphaKeys = {{0.2f, 0}, {0.9f, 1}}, .colorKeys = {{Color::white, 0}, {{0, float(i) / 2, 0.4f, 1}, 1}}});
        gradient.SetOffsetXY({float(i * 25), float(i * 12)});
        gradient.SetZIndex(i * 90);
        gradient.SetWidth(50);
        gradient.SetHeight(40);
    }
    const Image live = Draw();
    simplify.SetSimplify(true);
    simplify.InvalidateRender();
    const Image simplified = Draw();
    EXPECT_TRUE(CastTo<UIImage>(simplify.GetChild()));
    int different = 0;
    for (std::size_t i = 0; i < live.pixels.size(); ++i)
        different += std::abs(live.pixels[i] - simplified.pixels[i]) > 3;
    EXPECT_EQ(different, 0);
}
