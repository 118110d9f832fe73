/*
 * Checks the size a border takes around its child, the quads its mesh is made of, the material it
 * picks and how it looks when drawn. The helpers build one small texture, an atlas that mirrors it
 * in four ways, and nine-slice frames that show its sprites. Changes to a border reach its mesh
 * and renderer in the next World::Frame, so the tests run one before they look at these.
 */
#include "ui/render/UIBorder.h"

#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/ui/render/CanvasPictureTest.h"
#include "ui/render/UIAtlas.h"

namespace
{

/// Its left upper quarter has a red corner, green sides, and a blue middle that gets lighter to the right.
Texture2D& MakeTexture()
{
    Image image{.width = 16, .height = 16, .pixels = {}};
    // Rows are stored from the lowest to the uppermost, while y counts from above. The rows with y
    // below 4 are therefore pushed last.
    for (int y = 15; y >= 0; --y)
        for (int x = 0; x < 16; ++x) {
            const bool isLeft = x < 4, isUpper = y < 4;
            const auto light = std::uint8_t(isLeft || isUpper ? 0 : x * 12);
            image.pixels.insert(image.pixels.end(),
                                {std::uint8_t(isLeft && isUpper ? 255 : light), std::uint8_t(isLeft != isUpper ? 200 : light),
                                 std::uint8_t(isLeft || isUpper ? 0 : 255), 255});
        }
    auto& texture = World::CreateAsset<Texture2D>(image);
    // Keeps the edges between the colours sharp when the slices are stretched.
    texture.SetFilter(Texture::Filter::Nearest);
    return texture;
}

/// An atlas with a sprite of each way to mirror it: "0" to "3".
UIAtlas& MakeAtlas()
{
    auto& atlas = World::CreateAsset<UIAtlas>();
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    material.SetTexture("_MainTex", &MakeTexture());
    atlas.GetLODInfoSD().material = &material;
    for (int i = 0; i < 4; ++i) {
        atlas.AddNewSprite(std::to_string(i));
        SpriteInfo info = *atlas.GetSpriteInfo(i);
        // Bit 0 of the index mirrors horizontally and bit 1 vertically: "1" is mirrored sideways,
        // "2" upside down and "3" both ways.
        info.mirrorHorizontally = i & 1;
        info.mirrorVertically = i & 2;
        // Fractions refer to the mirrored size, so they are halved where it doubles: 0.25 of 16
        // and 0.125 of 32 are both the 4 pixels of the corner in the texture.
        info.borderLeft = info.borderRight = i & 1 ? 0.125f : 0.25f;
        info.borderTop = info.borderBottom = i & 2 ? 0.125f : 0.25f;
        atlas.SetSpriteInfo(i, info);
    }
    return atlas;
}

UIBorder& AddFrame(UIElement& parent, UIAtlas& atlas, const std::string& sprite)
{
    auto& border = UIElement::Create<UIBorder>(&parent);
    border.SetSpriteType(UIBorder::BorderSpriteType::Atlas);
    border.SetType(UIBorder::BorderType::NineSlice);
    border.SetAtlas(&atlas);
    border.SetAtlasSprite(sprite);
    border.SetBorder({4, 4, 4, 4});
    return border;
}

// Gives null both when the border has no filter yet and when its filter has no mesh.
const Mesh* GetMesh(const UIBorder& border)
{
    const auto* filter = border.GetSceneObject().GetComponent<MeshFilter>();
    return filter ? filter->mesh.Get() : nullptr;
}

} // namespace

TEST(UIBorderTest, LaysItsFrameAroundTheChild)
{
    const Interface ui;
    UIAtlas& atlas = MakeAtlas();
    UIBorder& border = AddFrame(*ui.root, atlas, "1");
    // Aligned to a corner, the border takes the size it needs instead of filling its parent.
    border.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    border.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
    border.SetPadding({1, 2, 3, 4});
    auto& child = UIElement::Create<UIDecorator>(&border);
    child.SetWidth(20);
    child.SetHeight(10);
    World::Frame(0.1f);
    // Across, 20 + 4 + 4 of border + 1 + 2 of padding make 31; down, 10 + 4 + 4 + 3 + 4 make 25.
    // The child begins after border and padding, at 4 + 1 and 4 + 3.
    EXPECT_EQ(border.GetRenderSize(), Size(31, 25));
    EXPECT_EQ(child.GetRenderOffset(), Vector2(5, 7));

    border.SetSetBorderFromSprite(true);
    EXPECT_EQ(border.GetBorder(), (RectOffset{4, 4, 4, 4})) << "a quarter of 16, an eighth of 32 pixels";
}

TEST(UIBorderTest, HasQuadsOnlyWhereSomethingShows)
{
    const Interface ui;
    UIAtlas& atlas = MakeAtlas();
    struct Case {
        const char* sprite;
        bool fill;
        int border;
        std::size_t quads;
    };
    // A hollow frame has 4 corners and 4 sides, and filling adds the middle. Mirroring splits what
    // crosses the axis in two: "1" splits the upper and lower side, 8 + 2 = 10; "2" when filled
    // splits left, right and middle, 9 + 3 = 12; "3" when hollow splits the four sides, 8 + 4 =
    // 12.
    for (const Case& each : {Case{"0", false, 4, 8},
                             {"0", true, 4, 9},
                             {"1", false, 4, 10},
                             {"2", true, 4, 12},
                             {"3", false, 4, 12},
                             {"0", true, 0, 1},
                             {"0", false, 0, 0},
                             {"missing", true, 4, 0}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", each.sprite, each.fill, each.border));
        UIBorder& border = AddFrame(*ui.root, atlas, each.sprite);
        border.SetFill(each.fill);
        border.SetBorder({each.border, each.border, each.border, each.border});
        World::Frame(0.1f);
        // A mesh is expected even for the cases without quads; it is just empty.
        ASSERT_TRUE(GetMesh(border));
        EXPECT_EQ(GetMesh(border)->GetVertices().size(), 4 * each.quads);
    }
}

TEST(UIBorderTest, TakesItsMaterialWhenItIsDrawn)
{
    const Interface ui;
    auto& border = UIElement::Create<UIBorder>(ui.root);
    // There is no renderer to take the value yet, hence false. The value must still be kept, as
    // the renderer has it after the first frame.
    EXPECT_FALSE(border.SetMaterialPressed(true));
    World::Frame(0.1f);
    auto* renderer = border.GetSceneObject().GetComponent<MeshRenderer>();
    ASSERT_TRUE(renderer);
    EXPECT_EQ(renderer->ownValues.GetFloat("_Pressed"), 1);
    EXPECT_EQ(renderer->GetMaterial()->GetShader(), Shader::Find("Zub/GUI/DiffuseSolid"));
    // Half transparent, the border can't stay with the opaque shader and has to change its
    // material.
    border.SetVertexColour({1, 1, 1, 0.5f});
    World::Frame(0.1f);
    EXPECT_EQ(renderer->GetMaterial()->GetShader(), Shader::Find("Zub/GUI/TransparentSolid"));

    border.SetType(UIBorder::BorderType::None);
    World::Frame(0.1f);
    EXPECT_FALSE(GetMesh(border));
    border.SetType(UIBorder::BorderType::Solid);
    World::Frame(0.1f);
    EXPECT_TRUE(GetMesh(border));
}

using UIBorderPictureTest = CanvasPictureTest;

/// Above hollow, below filled: a colour, a picture, and a sprite in each way to mirror it.
TEST_F(UIBorderPictureTest, DrawsEachKind)
{
    UIAtlas& atlas = MakeAtlas();
    for (int i = 0; i < 12; ++i) {
        const int kind = i % 6;
        // Kinds 0 and 1 get the names "-2" and "-1", which the atlas lacks. This doesn't matter,
        // as they change to a type without a sprite below.
        UIBorder& border = AddFrame(canvas, atlas, std::to_string(kind - 2));
        border.SetWidth(22);
        border.SetHeight(40);
        // Columns are 26 apart for frames 22 wide, which leaves gaps of 4.
        border.SetOffsetXY({float(kind * 26 + 4), i < 6 ? 4.0f : 50.0f});
        border.SetFill(i >= 6);
        if (kind < 2)
            border.SetType(kind == 0 ? UIBorder::BorderType::Solid : UIBorder::BorderType::Material);
        border.SetImageMaterial(atlas.GetActiveMaterial(true));
    }
    ExpectFrame("ui/render/Borders.png");
}
