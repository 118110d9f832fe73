/*
 * Tests how card materials and remote pictures are loaded, kept and shown. The fixture builds a
 * small pack and binds it, so that requests go through the real AssetManager. CardMaterialManager
 * lends out materials as shared references: a held reference keeps its place, and a dropped one
 * leaves the material loaded until its place is needed or UnloadAllAssets is called. Loaders and
 * the crossfade hold such references for their images, so several tests end by unloading and
 * asking what is still there.
 */
#include "content/AssetManager.h"
#include "content/RemoteContentManager.h"
#include "core/Hashes.h"
#include "engine/Log.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "standin/packs/PackBuilder.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/ui/framework/Interface.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIAtlas.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/panels/XUIPanelTypeF.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "ui/widgets/pictures/CardMotionSway.h"
#include "ui/widgets/pictures/PictureCrossfade.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

namespace
{

using enum CardMaterialManager::CardGFXType;
using VisibilityType = UIElement::VisibilityType;

/// A pack has the materials cards/0.json to cards/9.json, and a text that is none.
class PicturesTest : public testing::Test
{
protected:
    // The order matters: the loose files and packs.json are written first, then packed, then
    // copied to the folder for this platform, and only then bound. The damaged card names a shader
    // that doesn't exist.
    PicturesTest()
    {
        for (int i = 0; i < 10; ++i)
            Files::ReplaceInCache(content.path / Path(i), R"({"class": "Material", "shader": "Zub/GUI/Transparent"})");
        Files::ReplaceInCache(content.path / "cards/Damaged.json", R"({"class": "Material", "shader": "None"})");
        Files::ReplaceInCache(content.path / "packs.json", R"({"base": ["cards"]})");
        const std::string platform = AssetManager::ResolveContentPlatform();
        for (const auto& [pack, files] : PackBuilder::MakePacks(content.path, platform))
            for (const auto& [path, file] : files)
                Files::ReplaceInCache(folder.path / "StreamingAssets" / platform / pack / path, file);
        AssetManager::Instance()->BindContent({"base"}, false);
    }

    static std::string Path(int card) { return fmt::format("cards/{}.json", card); }
    static std::shared_ptr<AssetRef> Load(int card, CardMaterialManager::CardGFXType type = Large)
    {
        return CardMaterialManager::Instance()->LoadAsset(Path(card), type);
    }
    // A known asset may have nothing loaded, so both the record and its content are asked for.
    static bool IsLoaded(int card)
    {
        const auto asset = AssetManager::FindAsset(Path(card));
        return asset && asset->Asset();
    }
    UIImage& MakeImage() const { return UIElement::Create<UIImage>(&grid); }

    // The grid is made under the interface's root, so the interface has to be declared before it.
    // The folders exist before the constructor's body fills them.
    const Interface interface;
    UIGrid& grid = UIElement::Create<UIGrid>(interface.root);
    const TemporaryPackageFolder package;
    const TemporaryFolder content;
    const TemporaryPersistentFolder folder;
    const LogCapture log;
};

TEST_F(PicturesTest, TheLongestUnusedGivesWay)
{
    std::vector<std::shared_ptr<AssetRef>> used;
    for (int i = 0; i < 4; ++i)
        used.push_back(Load(i));
    ASSERT_TRUE(used[3] && used[3]->GetAsset<Material>());
    // There are four places for large cards and each is held by a reference, so a fifth card gets
    // nothing.
    EXPECT_FALSE(Load(4)) << "All places are in use";
    EXPECT_TRUE(Load(4, Small)) << "Other kinds have places of their own";
    // The case of a path doesn't matter, and the same card gives the same reference instead of
    // taking a second place.
    EXPECT_EQ(CardMaterialManager::Instance()->LoadAsset("CARDS/3.json", Large), used[3]);

    // The order of release counts: card 2 has been unused for longer than card 0, so card 5 takes
    // its place.
    used[2] = nullptr;
    used[0] = nullptr;
    EXPECT_TRUE(IsLoaded(2) && IsLoaded(0)) << "Somebody may want them again";
    const auto fifth = Load(5);
    EXPECT_TRUE(fifth && !IsLoaded(2) && IsLoaded(0));
    // Card 0 is still loaded and is held again, so 0, 1, 3 and 5 fill the four places and card 6
    // is refused.
    used[0] = Load(0);
    EXPECT_FALSE(Load(6));

    used.clear();
    // Only card 5 is still held. The small card 4 was never kept, so it goes too.
    CardMaterialManager::Instance()->UnloadAllAssets();
    EXPECT_TRUE(IsLoaded(5) && !IsLoaded(0) && !IsLoaded(4));
    EXPECT_FALSE(CardMaterialManager::Instance()->PreLoadAsset("cards/None.json", Small));
    EXPECT_TRUE(log.Has("asset does not exist : cards/None.json", LogLevel::Error));
}

TEST_F(PicturesTest, ImagesShowTheNewestRequest)
{
    // Both are switched on so that a request can be overtaken by the next before its material
    // arrives.
    AssetManager::Instance()->asyncLoading = true;
    CardMaterialManager::Instance()->asyncLoad = true;
    UIImage& image = MakeImage();
    UIImage& other = MakeImage();
    auto& before = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    image.SetImageMaterial(&before);
    XUIImageLoader loader, sameCard;
    // The null among the images has to be skipped. The image is hidden while there is nothing to
    // show, and its own material is remembered for later.
    loader.Bind({&image, nullptr}, true);
    sameCard.Bind(&other, true);
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Hidden);

    std::string heard;
    const auto note = [&](const char* text) { return Bind([&heard, text] { heard += text; }); };
    loader.LoadFromPath("cards/1", note("first "));
    sameCard.LoadFromPath("cards/1", note("same "));
    // This replaces the loader's request for card 1, whose callback is then never heard. The other
    // loader wants the same card and has to get it all the same.
    loader.LoadFromPath("cards/2.json", note("second "));
    EXPECT_TRUE(loader.GetIsLoading());
    ASSERT_TRUE(AwaitThat([&] { return loader.GetMaterial() && sameCard.GetMaterial(); }));
    EXPECT_EQ(heard.find("first"), heard.npos);
    EXPECT_EQ(image.GetImageMaterial(), loader.GetMaterial());
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Visible);
    EXPECT_TRUE(IsLoaded(2));

    const Ref<Material> shown = loader.GetMaterial();
    // Another case and a missing ending still name the same card, so the material is neither
    // dropped nor loaded anew.
    loader.LoadFromPath("CARDS/2.json");
    EXPECT_EQ(loader.GetMaterial(), shown) << "It has that already";
    // With nothing to show, the image gets back its old material and is hidden, instead of keeping
    // card 2.
    loader.LoadFromPath("cards/None");
    EXPECT_EQ(image.GetImageMaterial(), &before);
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Hidden);
    // The last path is used when the first can't be loaded. That first one has failed before,
    // which must not block the new request.
    loader.LoadFromPath("cards/None", {}, "cards/3");
    EXPECT_TRUE(AwaitThat([&] { return loader.GetMaterial() != nullptr; })) << "What was refused is tried again";
    World::Frame(0.01f);
    // The replaced material is gone after one frame, so nothing may keep a plain pointer to it.
    EXPECT_FALSE(shown);

    loader.LoadFromPath("cards/4");
    // Card 4 may still arrive after this, and the frames give it time to. It must not cover the
    // restored material.
    loader.CleanUp();
    for (int i = 0; i < 5; ++i)
        World::Frame(0.01f);
    EXPECT_EQ(image.GetImageMaterial(), &before);
}

TEST_F(PicturesTest, APictureGoesOverIntoTheNewestOne)
{
    AssetManager::Instance()->asyncLoading = true;
    CardMaterialManager::Instance()->asyncLoad = true;
    UIImage& main = MakeImage();
    UIImage& previous = MakeImage();
    auto& own = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    main.SetImageMaterial(&own);
    const auto picture = std::make_shared<PictureCrossfade>();
    picture->Bind(main, previous);
    // Starts all the loads at once and waits until the main image has another material, so only
    // the outcome of the whole series is seen.
    const auto show = [&](std::initializer_list<const char*> paths) {
        const Material* before = main.GetImageMaterial();
        for (const char* path : paths)
            picture->Load(path);
        return AwaitThat([&] { return main.GetImageMaterial() != before; });
    };

    ASSERT_TRUE(show({"cards/1"}));
    EXPECT_EQ(previous.GetVisibility(), VisibilityType::Hidden) << "Its own picture doesn't fade.";
    // The newest request wins, whatever came before it: a card, a missing one and an empty path.
    ASSERT_TRUE(show({"cards/2", "cards/None", "", "cards/3"}));
    EXPECT_EQ(previous.GetVisibility(), VisibilityType::Visible);
    // Half the alpha is left after 1.25 seconds, so the whole fade takes about 2.5.
    World::Frame(1.25f);
    EXPECT_NEAR(previous.GetVertexColour().a, 0.5f, 0.05f);
    const Material* third = main.GetImageMaterial();
    // Asking for the card that is shown must not start a new fade: two more seconds are enough to
    // end the old one.
    picture->Load("CARDS/3.json");
    for (int i = 0; i < 10; ++i)
        World::Frame(0.2f);
    EXPECT_EQ(main.GetImageMaterial(), third) << "It is shown already.";
    EXPECT_EQ(previous.GetVisibility(), VisibilityType::Hidden);
    CardMaterialManager::Instance()->UnloadAllAssets();
    // Card 1 is released when its fade has ended, and card 2, which was overtaken, isn't held
    // either.
    EXPECT_TRUE(IsLoaded(3) && !IsLoaded(1) && !IsLoaded(2));

    ASSERT_TRUE(show({"cards/4"}));
    picture->Load("cards/5");
    // Comes while card 4 fades in and card 5 may still be loading. Waiting for the manager lets a
    // late arrival do its worst before the image is checked.
    picture->CleanUp();
    AwaitThat([] { return !CardMaterialManager::Instance()->AreAssetsLoading(); });
    World::Frame(0.01f);
    EXPECT_EQ(main.GetImageMaterial(), &own);
    EXPECT_EQ(previous.GetVisibility(), VisibilityType::Hidden);
    CardMaterialManager::Instance()->UnloadAllAssets();
    // No reference may be left after the cleanup, not even for the card that arrived late.
    EXPECT_FALSE(IsLoaded(3) || IsLoaded(4) || IsLoaded(5));
}

TEST_F(PicturesTest, AStripHasRoomOnlyForWhatItShows)
{
    SceneObject& object = SceneObject::Create("Panel");
    // Kept inactive until the fields are set, so that the panel doesn't start without its grid and
    // images.
    object.SetActive(false);
    object.AddComponent<UIButton>();
    object.AddComponent<XUIButtonHelper>();
    auto& panel = object.AddComponent<XUIPanelTypeF>();
    panel.uiGridImagesLayout = &grid;
    panel.uiImagesMain = {&MakeImage(), &MakeImage(), &MakeImage()};
    object.SetActive(true);
    // Gives the width of each column, with a plus where the image is visible.
    const auto describe = [&] {
        std::string text;
        for (std::size_t i = 0; i < 3; ++i)
            text += fmt::format("{}{} ", grid.GetColumnDefinitions().at(i).width.value,
                                panel.uiImagesMain[i]->GetVisibility() == VisibilityType::Visible ? "+" : "");
        return text;
    };
    panel.ShowImageFromMaterial(0, Path(0));
    panel.ShowImageFromMaterial(2, Path(2));
    // Indices on either side of the three images are ignored.
    for (const int index : {-1, 3})
        panel.ShowImageFromMaterial(index, Path(1));
    // A card that can't be loaded gets no room, so the middle column stays at 0.
    panel.ShowImageFromMaterial(1, "cards/None");
    EXPECT_EQ(describe(), "1+ 0 1+ ");
    panel.HideAllImages();
    EXPECT_EQ(describe(), "0 0 0 ");
    panel.ShowImageFromMaterial(2, Path(2));
    EXPECT_EQ(describe(), "0 0 1+ ");

    // The missing card may have logged errors already, so only new ones count. Destroying the
    // panel has to release card 2 without any.
    const auto errors = log.Count(LogLevel::Error);
    World::DestroyImmediate(&object);
    CardMaterialManager::Instance()->UnloadAllAssets();
    EXPECT_FALSE(IsLoaded(2));
    EXPECT_EQ(log.Count(LogLevel::Error), errors);
}

TEST_F(PicturesTest, AShaderDrawsTheTexturesOfTheLoadedMaterial)
{
    auto& image = MakeImage();
    // The held reference keeps the material loaded, and with it the texture set on it here, until
    // the loader asks for the same card.
    const auto asset = Load(1, Small);
    auto& texture = World::CreateAsset<Texture2D>(Image{1, 1, {255, 0, 0, 255}});
    asset->GetAsset<Material>()->SetTexture("_MainTex", &texture);
    Shader* shader = Shader::Find("Zub/GUI/Diffuse");
    XUIImageLoader loader;
    loader.Bind(&image, false, shader);
    loader.LoadFromPath(Path(1));
    ASSERT_TRUE(loader.GetMaterial());
    // The shader is the one given to Bind, while the texture still comes from the card's material.
    EXPECT_EQ(loader.GetMaterial()->GetShader(), shader);
    EXPECT_EQ(loader.GetMaterial()->GetTexture("_MainTex"), &texture);
}

TEST_F(PicturesTest, RecordsNameSpritesMaterialsAndPicturesOfTheServer)
{
    // The server is a folder.
    MetaConstsManager::metaConsts->cdnRootURLArray = {fmt::format("file://{}//", content.path.string())};
    MetaConstsManager::metaConsts->contentContexts = {"/pictures:/pictures/"};
    const auto hash = [](std::string_view path) { return std::uint32_t(StringHelper::GetHashCode(path)); };
    const std::string digits(32, 'a');
    // The list pairs the hash of a path with its digits. The paths are hashed in lower case,
    // though the files and the requests below have capitals.
    Files::ReplaceInCache(content.path / "pictures/Hashes.JSON",
                          fmt::format(R"(["{:x}", "{}", "{:x}", "{}"])", hash("pictures/a.png"), digits, hash("pictures/b.png"), digits));
    // The sizes tell the pictures apart: 2 by 1 with four bytes per pixel makes 8 bytes, and 8 by
    // 8 makes 256.
    Files::ReplaceInCache(content.path / "pictures/A.png", Image{2, 1, std::vector<std::uint8_t>(8, 255)}.EncodePng());
    Files::ReplaceInCache(content.path / "pictures/B.png", Image{8, 8, std::vector<std::uint8_t>(256, 255)}.EncodePng());

    UIImage& image = MakeImage();
    auto& source = image.GetSceneObject().AddComponent<XUIImageSourceHelper>();
    // A plain name is a sprite of the atlas even with a context given, and a name ending in .json,
    // in any case, is a material.
    source.Show("Star", "news");
    EXPECT_EQ(image.GetType(), UIImage::ImageType::Atlas);
    EXPECT_EQ(image.GetAtlasSprite(), "Star");
    source.Show("cards/1.JSON", "news");
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Visible);
    EXPECT_EQ(image.GetType(), UIImage::ImageType::Material);
    source.Show("pictures/A.png", "");
    EXPECT_EQ(image.GetAtlasSprite(), "pictures/A.png");

    // No material and no texture both count as a width of 0, so it can be asked while the picture
    // is still on its way.
    const auto getWidth = [&] {
        const Texture* texture = image.GetImageMaterial() ? image.GetImageMaterial()->GetTexture("_MainTex") : nullptr;
        return texture ? texture->GetWidth() : 0;
    };
    auto& other = MakeImage();
    XUIRemoteImageLoader sameContext;
    sameContext.Bind(&other, "news", true);
    // The doubled slash here and the leading one below name the same picture, so both wait for one
    // texture.
    sameContext.LoadRemoteImage("pictures//A.png");
    source.Show("/pictures/A.png", "news");
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Hidden);
    // Giving up must not cancel the load for the other, and the picture must not appear in this
    // image later.
    sameContext.CleanUp();
    EXPECT_TRUE(AwaitThat([&] { return getWidth() == 2; })) << "Though another one, who waited for it, gave up";
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Visible);
    EXPECT_EQ(other.GetVisibility(), VisibilityType::Hidden);
    source.Show("pictures/B.png", "news");
    // The texture is kept under its context and path. Only when it has arrived does the hidden
    // image prove that it was refused, and not merely late.
    AwaitThat([] { return RemoteContentManager::Instance()->GetRemoteTexture("news:pictures/B.png") != nullptr; });
    World::Frame(0.01f);
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Hidden) << "That picture says that there is none";
    source.Show("Star", "");
    EXPECT_EQ(image.GetVisibility(), VisibilityType::Visible);
}

} // namespace

TEST(CardMotionSwayTest, SwaysWithoutGameTime)
{
    World::Reset();
    auto& sway = SceneObject::Create("Card").AddComponent<CardMotionSway>();
    EXPECT_NE(sway.GetRandom(), 0);
    // A fixed start in place of the random one makes the angles predictable.
    sway.SetRandom(1);
    World::Frame(0.5f);
    // The second angle is 4 times the cosine of 1.5, the start of 1 plus the half second that
    // passed, or about 0.28.
    const Quaternion expected = Quaternion::Euler({std::sin(1.4f), 4 * std::cos(1.5f), 0});
    EXPECT_NEAR(sway.GetTransform().GetLocalRotation().x, expected.x, 1e-5f);
    EXPECT_NEAR(sway.GetTransform().GetLocalRotation().y, expected.y, 1e-5f);
}
