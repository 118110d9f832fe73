/*
 * Checks how an atlas finds sprites by name, how it turns fractions of a texture into pixels, and
 * when it takes and gives back its material. The first two tests build atlases in memory; the
 * later ones let the atlas fetch its material from a path or a pack and follow it to the borders
 * and images that show it. The order of calls matters there: a forced unload holds until a forced
 * load, while UnloadAll lasts only until the material is next asked for.
 */
#include "ui/render/UIAtlas.h"

#include <gtest/gtest.h>

#include "core/ContentAsset.h"
#include "engine/Assets.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/framework/Interface.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"

TEST(UIAtlasTest, FindsSpritesByName)
{
    const Interface ui;
    auto& first = World::CreateAsset<UIAtlas>();
    auto& second = World::CreateAsset<UIAtlas>();
    // The indices become Bell 0, Rope 1 and Bell 2. A name added twice is kept twice, and the
    // lookup by name answers with the last one.
    for (const char* name : {"Bell", "Rope", "Bell"})
        second.AddNewSprite(name);
    EXPECT_EQ(second.GetSpriteIndex("Bell"), 2);
    EXPECT_EQ(second.GetSpriteIndex(""), -1);
    EXPECT_EQ(second.GetNamedSpriteUVs("Wheel"), nullptr);
    // The names come back sorted rather than in the order of their indices, with duplicates kept.
    EXPECT_EQ(second.GetSpriteNames(), (std::vector<std::string>{"Bell", "Bell", "Rope"}));
    EXPECT_EQ(UIAtlas::FindWithSprite("Rope"), &second) << "though its material was never loaded";

    // Deleting takes the first sprite of that name, unlike the lookup: without index 0, Rope moves
    // to 0 and the other Bell to 1. Had the last one gone, Bell would be found at 0.
    second.DeleteSprite("Bell");
    EXPECT_EQ(second.GetSpriteIndex("Bell"), 1);
    SpriteInfo wheel;
    wheel.name = "Wheel";
    second.SetSpriteInfo(0, wheel);
    EXPECT_EQ(UIAtlas::FindWithSprite("Rope"), nullptr);
    EXPECT_EQ(second.GetSpriteIndex("Wheel"), 0);
    // Rope was overwritten at index 0, so its index is -1 here, and writing to that must throw
    // instead of adding a sprite.
    EXPECT_THROW(second.SetSpriteInfo(second.GetSpriteIndex("Rope"), wheel), std::out_of_range);

    first.AddNewSprite("Wheel");
    // Both atlases have a Wheel now. The one created first wins, although it got its sprite later,
    // and once it is destroyed the search reaches the second.
    EXPECT_EQ(UIAtlas::FindWithSprite("Wheel"), &first);
    World::DestroyImmediate(&first);
    EXPECT_EQ(UIAtlas::FindWithSprite("Wheel"), &second);
}

TEST(UIAtlasTest, MeasuresSpritesInPixels)
{
    const Interface ui;
    auto& atlas = World::CreateAsset<UIAtlas>();
    const SpriteInfo info{.mirrorHorizontally = true, .borderLeft = 0.1f, .borderTop = 0.25f, .innerMarginLeft = 0.1f};
    const SpriteUVs uvs{.left = 0.5f, .right = 0.75f, .top = 0, .bottom = 0.5f};
    // Without a material there is no texture to measure, which gives an empty size and not an
    // error.
    EXPECT_EQ(atlas.GetSizeInPixels(info, uvs), Size());

    auto& material = World::CreateAsset<Material>();
    material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(512, 64, Texture::Format::Color));
    atlas.GetActiveLOD().material = &material;
    // A quarter of 512 is 128 and half of 64 is 32. With the mirrored info below, the width
    // doubles to 256.
    EXPECT_EQ(atlas.GetSizeInPixels(uvs), Size(128, 32));
    EXPECT_EQ(atlas.GetSizeInPixels(info, uvs), Size(256, 32));
    // Border fractions refer to the mirrored size: 0.1 of 256 is 25.6, rounded to 26, and 0.25 of
    // 32 is 8. The order is left, right, top, bottom.
    EXPECT_EQ(atlas.GetBorderSizeInPixels(info, uvs), (RectOffset{26, 0, 8, 0}));
    // Inner margins refer to the size before mirroring instead: 0.1 of 128 is 12.8, rounded to 13.
    EXPECT_EQ(atlas.GetInnerMarginSizeInPixels(info, uvs), (RectOffset{13, 0, 0, 0}));
}

TEST(UIAtlasTest, LoadsItsMaterialWhenItIsNeeded)
{
    const TemporaryPackageFolder package;
    Files::Replace(package.path / "Paint.json", R"({"class": "Material", "shader": "Zub/GUI/Transparent"})");
    Files::Replace(package.path / "Atlas.json", R"({"class": "UIAtlas",
        "sprites": [{"name": "Panel", "mirrorVertically": true}],
        "lodInfoSD": {"materialResourcePath": "Paint.json", "spriteUVs": [{"right": 0.5}]}})");
    const Interface ui;
    auto* atlas = Assets::Load<UIAtlas>("Atlas.json");
    ASSERT_TRUE(atlas);
    EXPECT_TRUE(atlas->GetNamedSpriteInfo("Panel")->mirrorVertically);
    EXPECT_EQ(atlas->GetNamedSpriteUVs("Panel")->GetWidth(), 0.5f);
    // The argument decides whether a missing material may be loaded now; with false the atlas only
    // tells what it already has.
    EXPECT_EQ(atlas->GetActiveMaterial(false), nullptr);
    EXPECT_NE(atlas->GetActiveMaterial(true), nullptr);

    atlas->ForceUnloadMaterial();
    // After a forced unload even a request that may load gets nothing, until ForceLoadMaterial
    // lifts this.
    EXPECT_EQ(atlas->GetActiveMaterial(true), nullptr);
    atlas->ForceLoadMaterial();
    EXPECT_NE(atlas->GetActiveMaterial(false), nullptr);

    UIAtlas::UnloadAll();
    EXPECT_EQ(atlas->GetActiveMaterial(false), nullptr);
    EXPECT_NE(atlas->GetActiveMaterial(true), nullptr);
}

TEST(UIAtlasTest, HoldsThePackOfItsMaterial)
{
    // Counts its users, so that the test sees whether the atlas gives back each load exactly once.
    // While it waits it has no asset, as if it were still being opened.
    struct Pack : ContentAsset {
        Object* Asset() const override { return KeepWaiting() ? nullptr : material.Get(); }
        bool Error() const override { return false; }
        bool UnloadAsset() override { return --users == 0; }
        Ref<Material> material;
        int users = 0;
    };
    const TemporaryPackageFolder package;
    Files::Replace(package.path / "Picture.png", Image{2, 2, std::vector<std::uint8_t>(16, 255)}.EncodePng());
    Files::Replace(package.path / "Paint.json", R"({"class": "Material", "shader": "Zub/GUI/Transparent", "_MainTex": "Picture.png"})");
    Files::Replace(package.path / "Atlas.json", R"({"class": "UIAtlas", "assetDeployType": "AssetBundle",
        "sprites": [{"name": "Dot", "borderLeft": 0.5, "innerMarginTop": 0.5}],
        "lodInfoSD": {"materialAssetPath": "Fair.json", "spriteUVs": [{}]}})");
    const Interface ui;
    const auto pack = std::make_shared<Pack>();
    pack->material = Assets::Load<Material>("Paint.json");
    pack->SetWaiting();
    // The count goes up with each request for the path, before the pack is handed out; UnloadAsset
    // takes it down again.
    ContentAsset::load = Bind(
        [pack](const std::string& path) -> std::shared_ptr<ContentAsset> { return path == "Fair.json" ? (++pack->users, pack) : nullptr; });
    auto* atlas = Assets::Load<UIAtlas>("Atlas.json");
    const auto makeFrame = [&]() -> UIBorder& {
        auto& made = UIElement::Create<UIBorder>(ui.root);
        made.SetType(UIBorder::BorderType::NineSlice);
        made.SetSpriteType(UIBorder::BorderSpriteType::Atlas);
        made.SetAtlas(atlas);
        made.SetAtlasSprite("Dot");
        made.SetSetBorderFromSprite(true);
        made.SetSetInnerMarginFromSprite(true);
        return made;
    };
    UIBorder& frame = makeFrame();
    auto& image = UIElement::Create<UIImage>(&frame);
    image.SetType(UIImage::ImageType::Atlas);
    image.SetAtlas(atlas);
    image.SetAtlasSprite("Dot");
    image.SetStretch(UIContent::Stretch::None);
    World::Frame(0.1f);
    // The pack is still waiting, so the image has no picture to take its size from.
    EXPECT_EQ(image.GetRenderSize(), Size{});
    pack->ClearWaiting();
    EXPECT_TRUE(AwaitThat([&] { return image.GetRenderSize().width > 0; })) << "It is shown once the pack is open.";
    // Half of the 2 pixels of the picture is 1. The sprite's border goes to the frame, but its
    // inner margin to the child within.
    EXPECT_EQ(frame.GetBorder(), (RectOffset{1, 0, 0, 0}));
    EXPECT_EQ(image.GetMargin(), (RectOffset{0, 0, 1, 0}));
    // The frame and the image show the same atlas, which must ask for the pack once and not for
    // each of them.
    EXPECT_EQ(pack->users, 1);

    atlas->ForceUnloadMaterial();
    EXPECT_EQ(atlas->GetActiveMaterial(true), nullptr);
    EXPECT_EQ(pack->users, 0);
    ASSERT_TRUE(pack->material) << "Others may use it.";
    // This frame finds no material to measure its sprite with. It must catch up when the atlas
    // loads, without a frame in between.
    const UIBorder& late = makeFrame();
    atlas->ForceLoadMaterial();
    EXPECT_EQ(atlas->GetActiveMaterial(false), pack->material.Get());
    EXPECT_EQ(late.GetBorder(), frame.GetBorder()) << "It was made while there was none.";
    World::DestroyImmediate(atlas);
    EXPECT_EQ(pack->users, 0);
}

TEST(UIAtlasTest, NobodyShowsWhatIsUnloaded)
{
    const TemporaryPackageFolder package;
    Files::Replace(package.path / "Picture.png", Image{2, 2, std::vector<std::uint8_t>(16, 255)}.EncodePng());
    Files::Replace(package.path / "Paint.json", R"({"class": "Material", "shader": "Zub/GUI/Transparent", "_MainTex": "Picture.png"})");
    const Interface ui;
    auto& atlas = World::CreateAsset<UIAtlas>();
    atlas.AddNewSprite("Dot");
    atlas.GetLODInfoSD().materialResourcePath = "Paint.json";
    auto& image = UIElement::Create<UIImage>(ui.root);
    image.SetType(UIImage::ImageType::Atlas);
    image.SetAtlas(&atlas);
    image.SetAtlasSprite("Dot");
    image.SetStretch(UIContent::Stretch::None);
    // The texture is checked too, since a material that has lost its picture would show nothing
    // useful.
    const auto isShown = [&] {
        auto* renderer = image.GetSceneObject().GetComponent<MeshRenderer>();
        return renderer && renderer->GetMesh() && renderer->GetMaterial() && renderer->GetMaterial()->GetTexture("_MainTex");
    };
    World::Frame(0.1f);
    EXPECT_TRUE(isShown());

    UIAtlas::UnloadAll();
    // No frame has run since the unload, so the image must let go at once. The next frame asks for
    // the material again.
    EXPECT_FALSE(isShown());
    World::Frame(0.1f);
    EXPECT_TRUE(isShown());

    atlas.ForceUnloadMaterial();
    // A new stretch gives the image a reason to update, which must not bring back what was
    // unloaded by force.
    image.SetStretch(UIContent::Stretch::Uniform);
    World::Frame(0.1f);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(image.GetRenderSize(), Size{});
    // Nothing is changed at the image itself; it has to notice the load and be laid out again.
    atlas.ForceLoadMaterial();
    World::Frame(0.1f);
    EXPECT_TRUE(isShown());
    EXPECT_GT(image.GetRenderSize().width, 0);
}
