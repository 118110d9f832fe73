/*
 * Checks how skins are found, inherited, released and drawn. Register reads a skin from JSON and
 * gives it to UIManager, and elements then reach it by the name set on their root. Styles are
 * looked up in the skin itself first and then in the one it is derived from. The later tests put a
 * texture into a style by hand, where no download is involved, and look at the resulting mesh or
 * picture.
 */
#include "ui/render/UISkin.h"

#include "data/ZubJson.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/ui/render/CanvasPictureTest.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"

namespace
{

// The caller gets the same object that is registered, so a test can change its styles afterwards.
std::shared_ptr<UISkin> Register(std::string_view json)
{
    auto skin = std::make_shared<UISkin>(ZubJson::ToObject<UISkin>(json, ZubJson::JsonLib::VantorJson));
    UIManager::RegisterSkin(skin);
    return skin;
}

} // namespace

TEST(UISkinTest, InheritsStyles)
{
    const Interface ui;
    // Spring is registered before Plain, so the base is looked up by name when a style is asked
    // for. Spring's own Panel hides that of Plain, and Button comes from Plain.
    const auto spring = Register(R"({"name": "Spring", "derivedFrom": "Plain", "styles": [{"name": "Panel", "texture": "Leaves.png"}]})");
    const auto plain = Register(R"({"name": "Plain", "derivedFrom": "Spring", "content": "",
        "styles": [{"name": "Panel", "texture": "Grey.png"}, {"name": "Button", "border": {"left": 3}, "mirrorVertically": true}]})");
    EXPECT_EQ(spring->GetStyle("Panel")->texture, "Leaves.png");
    EXPECT_EQ(spring->GetStyle("Button")->border.left, 3);
    EXPECT_TRUE(spring->GetStyle("Button")->mirrorVertically);
    EXPECT_EQ(spring->GetStyle("Bell"), nullptr) << "Both are derived from each other.";
    // The ID is made of content, skin and style. This skin names no content and gets the default
    // one.
    EXPECT_EQ(spring->ContentID(*spring->GetStyle("Panel")), "Server/data/Common:Spring:Panel");
    EXPECT_EQ(plain->ContentID(*plain->GetStyle("Panel")), "") << "It has no content.";
    EXPECT_EQ(spring->ContentID({}), "");
}

TEST(UISkinTest, EndsWhenNobodyHoldsIt)
{
    const Interface ui;
    std::string released;
    // Collects the IDs in the order of their release, each followed by a space.
    UIManager::remoteTextureReleased->Add(Bind([&](const std::string& id) { released += id + ' '; }));
    // The returned pointer is dropped here, so from now on the skin lives by its registration
    // alone.
    Register(R"({"name": "Plain", "content": "C", "styles": [{"name": "Panel"}]})");
    const auto again = Register(R"({"name": "Plain", "content": "C"})");
    EXPECT_NE(UIManager::GetSkin("Plain"), again) << "The first one stays.";
    // Releasing the second object must not remove the first, which is registered under the same
    // name.
    UIManager::ReleaseSkin(*again);
    EXPECT_TRUE(UIManager::GetSkin("Plain"));

    // Spring needs Plain for its styles, which ties the end of Plain to that of Spring.
    Register(R"({"name": "Spring", "derivedFrom": "Plain", "content": "C", "styles": [{"name": "Panel"}]})");
    auto& element = UIElement::Create<UIElement>(ui.root);
    // The root has no skin name yet, and the element finds its skin through the root.
    EXPECT_FALSE(UIManager::GetSkin(element));
    ui.root->SetSkin("Spring");
    EXPECT_EQ(UIManager::GetSkin(element), UIManager::GetSkin("Spring"));
    ui.root->SetReleaseSkinOnDestroy(true);
    World::Destroy(&ui.root->GetSceneObject());
    World::Frame(0.1f);
    EXPECT_FALSE(UIManager::GetSkin("Spring"));
    EXPECT_FALSE(UIManager::GetSkin("Plain"));
    // The derived skin goes first and its base follows. Plain's style is listed once, so releasing
    // the duplicate, which has no styles, announced nothing.
    EXPECT_EQ(released, "C:Spring:Panel C:Plain:Panel ");
}

/// In SD and HD, mirrored or not, and also if the picture is still that of the other definition.
TEST(UISkinTest, StylesKeepTheirCorners)
{
    for (const auto& [scale, pixelsPerUnit] : {std::pair(1, 1), {1, 2}, {2, 1}, {2, 2}}) {
        for (const bool isMirrored : {false, true}) {
            const Interface ui(1280 * scale, 720 * scale);
            // The name may be set before a skin of that name is registered.
            ui.root->SetSkin("Plain");
            const auto skin = Register(R"({"name": "Plain", "styles": [{"name": "Panel", "texture": "P.png", "border": {"left": 8}}]})");
            skin->styles[0].mirrorHorizontally = isMirrored;
            auto& border = UIElement::Create<UIBorder>(ui.root);
            border.SetType(UIBorder::BorderType::NineSlice);
            border.SetSpriteType(UIBorder::BorderSpriteType::Style);
            border.SetAtlasSprite("Panel");
            border.SetFill(true);
            border.SetSetBorderFromSprite(true);
            // The border comes from the style's definition and is known before there is a texture.
            EXPECT_EQ(border.GetBorder(), (RectOffset{8, 0, 0, 0}));
            World::Frame(0.1f);
            EXPECT_TRUE(border.GetSceneObject().GetComponent<MeshFilter>()->mesh->GetVertices().empty()) << "Its texture is still missing.";

            skin->styles[0].pixelsPerUnit = float(pixelsPerUnit);
            // The texture grows with the pixels per unit, 64 or 128 pixels, so in units it is
            // always 64 wide.
            skin->styles[0].loadedTexture = &World::CreateAsset<Texture2D>(64 * pixelsPerUnit, 64 * pixelsPerUnit, Texture::Format::Color);
            // The style was changed directly, without the border taking part, so the border has to
            // be told.
            border.InvalidateMesh();
            World::Frame(0.1f);
            const Mesh& mesh = *border.GetSceneObject().GetComponent<MeshFilter>()->mesh;
            ASSERT_FALSE(mesh.GetVertices().empty());
            // The first two vertices span the left border: 8 units, which are 16 on the screen of
            // double size.
            EXPECT_FLOAT_EQ(mesh.GetVertices()[1].x - mesh.GetVertices()[0].x, 8.f * float(scale));
            // The share of the texture does not depend on its resolution: 8 of 64 pixels, or 16 of
            // 128, are both 0.125.
            EXPECT_FLOAT_EQ(mesh.GetUvs()[1].x, 8.f / 64);
        }
    }
}

using UISkinPictureTest = CanvasPictureTest;

/// Over a light and a dark half: a style in each blend mode, and mirrored within a border.
TEST_F(UISkinPictureTest, DrawsStyles)
{
    camera.backgroundColor = {0.2f, 0.3f, 0.4f, 1};
    // This band reaches down to 24. The images below go from 12 to 36, so their upper half lies on
    // it and their lower half on the dark background.
    auto& light = Add<UIBorder>({0, 0, width, 24});
    light.SetFill(true);
    light.SetColour({0.8f, 0.7f, 0.6f, 1});

    root.SetSkin("Plain");
    const auto skin = Register(R"({"name": "Plain", "styles": [{"name": "Corner", "border": {"left": 2, "right": 2, "top": 2, "bottom": 2},
        "mirrorHorizontally": true, "mirrorVertically": true}]})");
    Image picture{8, 8, {}}; // Orange, with a dark edge above and to the left, and clearer towards the middle.
    // Rows are stored from the bottom up, so the lowest one, 7, is added first.
    for (int y = 7; y >= 0; --y)
        for (int x = 0; x < 8; ++x) {
            const bool isEdge = x < 2 || y < 2;
            picture.pixels.insert(picture.pixels.end(), {std::uint8_t(isEdge ? 80 : 255), std::uint8_t(isEdge ? 0 : 128), 40,
                                                         std::uint8_t(isEdge ? 255 : 255 - (x + y) * 12)});
        }
    auto& texture = World::CreateAsset<Texture2D>(picture);
    // Keeps the enlarged pixels sharp, so the edge of 2 does not blur into the middle.
    texture.SetFilter(Texture::Filter::Nearest);
    skin->styles[0].loadedTexture = &texture;

    // One image for each blend mode from 0 to 6, 20 wide with gaps of 2.
    for (int mode = 0; mode < 7; ++mode) {
        auto& image = Add<UIImage>({float(4 + mode * 22), 12, 20, 24});
        image.SetType(UIImage::ImageType::Style);
        image.SetAtlasSprite("Corner");
        image.SetBlendMode(UIBlendModeType(mode));
    }
    auto& border = Add<UIBorder>({4, 50, 150, 40});
    border.SetType(UIBorder::BorderType::NineSlice);
    border.SetSpriteType(UIBorder::BorderSpriteType::Style);
    border.SetAtlasSprite("Corner");
    border.SetSetBorderFromSprite(true);
    border.SetFill(true);
    ExpectFrame("ui/render/Styles.png");
}
