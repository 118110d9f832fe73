/*
 * Checks how images are stretched, filled, mirrored and hidden, how large they are without a
 * picture, and how they share materials and draw calls. The picture tests place images in a table
 * before a camera and compare the frame with a stored one; the others read size, mesh and renderer
 * after World::Frame. Images that look the same use one material, and what is special to one of
 * them goes into its renderer's own values, which is what allows them to be drawn together.
 */
#include "ui/render/UIImage.h"

#include <epoxy/gl.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/PictureTest.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIAtlas.h"

namespace
{

/// Each corner has a colour of its own.
Material& CreatePicture(int width, int height)
{
    Image picture;
    picture.width = width;
    picture.height = height;
    // Red grows with x and green with y, while blue stays at 128. A picture turned or mirrored by
    // mistake is thus easy to tell.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (const int part : {x * 255 / width, y * 255 / height, 128, 255})
                picture.pixels.push_back(std::uint8_t(part));
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    auto& texture = World::CreateAsset<Texture2D>(picture);
    // Keeps the colour of one edge from bleeding in at the opposite one.
    texture.SetWrap(Texture::Wrap::Clamp);
    material.SetTexture("_MainTex", &texture);
    return material;
}

// The type has to be Material, or the picture given here wouldn't be the one shown.
UIImage& CreateImage(UIElement* parent, Material& picture)
{
    auto& image = UIElement::Create<UIImage>(parent);
    image.SetType(UIImage::ImageType::Material);
    image.SetImageMaterial(&picture);
    return image;
}

class UIImagePictureTest : public PictureTest
{
protected:
    UIImagePictureTest()
    {
        // The manager must be there before the root and before the screen size is asked for.
        UIManager::Create();
        canvas = &UIElement::Create<UICanvas>(&UIElement::Create<UIRoot>());
        const Size screen = UIManager::GetAspectCorrectReferenceSize();
        auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        // Offsets in the interface run downwards but y in the world runs upwards, hence the minus
        // before half the height.
        camera.GetTransform().SetPosition({screen.width / 2, -screen.height / 2, -500}); // The root begins in the world's origin.
        camera.orthographic = true;
        // The size of an orthographic camera is half the height it sees, so the view covers the
        // reference size exactly.
        camera.orthographicSize = screen.height / 2;
    }

    /// One in each cell of a table of 4 x 2.
    UIImage& AddImage()
    {
        const Size screen = UIManager::GetAspectCorrectReferenceSize();
        auto& frame = UIElement::Create<UIDecorator>(canvas);
        frame.SetWidth(screen.width / 4 - 40);
        frame.SetHeight(screen.height / 2 - 40);
        // Cells are filled row by row, with 20 free on each side of a frame. After eight images
        // the table is full.
        frame.SetOffsetXY({20 + screen.width / 4 * float(count % 4), 20 + screen.height / 2 * float(count / 4)});
        ++count;
        return CreateImage(&frame, picture);
    }

    UICanvas* canvas;
    // Made before the constructor's body runs, and shared by the images of a test.
    Material& picture = CreatePicture(128, 64);
    int count = 0;
};

} // namespace

TEST_F(UIImagePictureTest, Stretches)
{
    using enum UIContent::Stretch;
    for (const UIContent::Stretch stretch : {None, Fill, Uniform, UniformToFill, FillHorizontal, FillVertical})
        AddImage().SetStretch(stretch);
    AddImage().SetUVScale({0.5f, 0.5f});
    AddImage().SetTintColour({1, 0.5f, 0.5f, 0.5f});
    ExpectFrame("ui/render/ImageStretches.png");
}

TEST_F(UIImagePictureTest, Fills)
{
    using enum UIElement::FillDirectionType;
    for (const UIElement::FillDirectionType fill : {LeftToRight, RightToLeft, TopToBottom, BottomToTop, Radial, RadialReverse, Radial}) {
        UIImage& image = AddImage();
        image.SetStretch(UIContent::Stretch::Fill);
        image.SetFillType(fill);
        // AddImage has already counted this one, so 7 is the last image: a second Radial filled
        // beyond one half, where the first stays below it.
        image.SetFillAmount(count == 7 ? 0.7f : 0.3f);
        image.SetPivot({0.2f, 0.9f});
    }
    ExpectFrame("ui/render/ImageFills.png");
}

TEST_F(UIImagePictureTest, ThoseThatLookAlikeAreDrawnInOneCall)
{
    // Static, because the function put in place of epoxy_glDrawElements can't capture anything and
    // still be stored in a plain function pointer.
    static int calls;
    const auto countCalls = [] {
        const auto original = epoxy_glDrawElements;
        calls = 0;
        epoxy_glDrawElements = [](auto...) { ++calls; };
        World::Frame(0);
        // The pointer is global, so it has to be put back before anything else is drawn.
        epoxy_glDrawElements = original;
        return calls;
    };
    for (int i = 0; i < 2000; ++i)
        CreateImage(canvas, picture).SetOffsetXY({float(i % 50) * 20, float(i / 50) * 15});
    // Lets the new images be laid out before the calls are counted.
    World::Frame(0);
    EXPECT_EQ(countCalls(), 1);
    CastTo<UIImage>(canvas->GetChildren()[1000])->SetTintColour(Color::black);
    // The order of drawing must be kept: images 0 to 999 in one call, the black one alone, and
    // 1001 to 1999 in a third.
    EXPECT_EQ(countCalls(), 3) << "One between the others looks different.";
}

TEST(UIImageTest, MissingPicturesTakeNoSpace)
{
    const Interface ui;
    auto& image = UIElement::Create<UIImage>(ui.root);
    // None of these types has been given a picture yet. The loop ends with Material, which the
    // steps below rely on.
    for (const auto type : {UIImage::ImageType::Sprite, UIImage::ImageType::Atlas, UIImage::ImageType::Material}) {
        image.SetType(type);
        World::Frame(0.1f);
        EXPECT_EQ(image.GetRenderSize(), Size{});
        EXPECT_FALSE(image.GetSceneObject().GetComponent<MeshRenderer>());
    }
    image.SetImageMaterial(&CreatePicture(8, 4));
    image.SetStretch(UIContent::Stretch::None);
    World::Frame(0.1f);
    EXPECT_EQ(image.GetRenderSize(), (Size{8, 4}));

    // A picture from the server comes later, into a material without one.
    image.SetImageMaterial(&World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent")));
    World::Frame(0.1f);
    EXPECT_EQ(image.GetRenderSize(), Size{});
    // The material stays the same and only its texture changes; the image must notice this and
    // take the size of 6 x 2.
    image.SetMaterialTexture(CreatePicture(6, 2).GetTexture("_MainTex"), "_MainTex");
    World::Frame(0.1f);
    EXPECT_EQ(image.GetRenderSize(), (Size{6, 2}));
    EXPECT_TRUE(image.GetSceneObject().GetComponent<MeshRenderer>());
}

TEST(UIImageTest, SharesItsMaterialWhileItShows)
{
    const Interface ui;
    Material& picture = CreatePicture(8, 4);
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    UIImage& whole = CreateImage(&canvas, picture);
    UIImage& part = CreateImage(&canvas, picture);
    part.SetFillType(UIElement::FillDirectionType::Radial);
    part.SetFillAmount(0.25f);
    World::Frame(0.1f);
    const auto& renderer = *whole.GetSceneObject().GetComponent<MeshRenderer>();
    const auto& partRenderer = *part.GetSceneObject().GetComponent<MeshRenderer>();
    // This reference doesn't keep the material alive: it turns null when the material is
    // destroyed, which is checked further down.
    const Ref<Material> shared = renderer.GetMaterial();
    ASSERT_TRUE(shared);
    EXPECT_EQ(partRenderer.GetMaterial(), shared);
    EXPECT_TRUE(renderer.ownValues.IsEmpty()) << "Whole images are drawn in one call.";
    // The fill amount belongs to this image alone. In its own values it leaves the shared material
    // unchanged for the whole one.
    EXPECT_FALSE(partRenderer.ownValues.IsEmpty());

    whole.GetSceneObject().SetActive(false);
    part.GetSceneObject().SetActive(false);
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FALSE(shared) << "Nobody shows it any more.";
    // The old material is gone, so the image has to get a new one when it is shown again.
    whole.GetSceneObject().SetActive(true);
    World::Frame(0.1f);
    EXPECT_TRUE(whole.GetSceneObject().GetComponent<MeshRenderer>()->GetMaterial());
}

TEST(UIImageTest, StaysHiddenWhateverChanges)
{
    const Interface ui;
    UIImage& image = CreateImage(ui.root, CreatePicture(8, 4));
    // The first frame creates the renderer, so that there is one to be disabled afterwards.
    World::Frame(0.1f);
    image.SetVisibility(UIElement::VisibilityType::Hidden);
    // Both changes make the image update its look, which must not enable the renderer again.
    image.SetTintColour(Color::black);
    image.SetFillType(UIElement::FillDirectionType::Radial);
    World::Frame(0.1f);
    EXPECT_FALSE(image.GetSceneObject().GetComponent<MeshRenderer>()->IsEnabled());
}

TEST(UIImageTest, ShowsBothHalvesOfAMirroredSprite)
{
    const Interface ui;
    auto& atlas = World::CreateAsset<UIAtlas>();
    atlas.AddNewSprite("Shield");
    // The whole info is replaced, so the name has to be given again, or the sprite wouldn't be
    // found below.
    atlas.SetSpriteInfo(0, {.name = "Shield", .mirrorHorizontally = true});
    atlas.GetActiveLOD().material = &CreatePicture(8, 4);
    auto& image = UIElement::Create<UIImage>(ui.root);
    image.SetType(UIImage::ImageType::Atlas);
    image.SetStretch(UIContent::Stretch::None);
    image.SetAtlas(&atlas);
    image.SetAtlasSprite("Shield");
    World::Frame(0.1f);
    // The picture is 8 wide, and its mirrored half doubles this to 16.
    EXPECT_EQ(image.GetRenderSize(), (Size{16, 4}));
    const Mesh& mesh = *image.GetSceneObject().GetComponent<MeshFilter>()->mesh;
    std::vector<float> columns;
    for (const Vector2 uv : mesh.GetUvs())
        columns.push_back(uv.x);
    // Two quads of four vertices: the left one runs from 0 to 1, the right one back from 1 to 0.
    // They meet at 1, the right edge of the picture.
    EXPECT_EQ(columns, (std::vector<float>{0, 1, 1, 0, 1, 0, 0, 1}));
}
