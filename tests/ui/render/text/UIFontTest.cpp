/*
 * Checks how a font turns characters into measures and places in an atlas, which files its glyphs
 * come from, and how the letters look when they are drawn. Most tests make a font, set its sizes,
 * call Init and then ask for glyphs; asking is what brings a glyph into the atlas. Emptying the
 * atlas or giving it another size shows after later frames, so such tests run World::Frame before
 * they ask again. Fallbacks and font files are tested directly, partly in a temporary package
 * folder. The pictures at the end build their meshes by hand from the same glyph data.
 */
#include "ui/render/text/UIFont.h"

#include "core/TextClusters.h"
#include "data/LibPack.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/text/FontFile.h"
#include "tests/support/PictureTest.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/render/text/FontFallbacks.h"
#include "ui/render/text/UIFontManager.h"

namespace
{

class UIFontTest : public testing::Test
{
protected:
    UIFontTest() { World::Reset(); }

    // The font is part of a style asset, so the reference outlives this call. Init is left to the
    // caller, because sizes, type and digit width are set before it.
    static UIFont& MakeFont(std::string name = "DejaVuSans")
    {
        UIFont& font = World::CreateAsset<UIFontStyle>().font;
        font.name = std::move(name);
        return font;
    }

    static CharInformation Get(UIFont& font, std::int32_t character, std::uint16_t charType = 0)
    {
        return font.GetCharacterInformation(character, {.character = character, .charType = charType});
    }
};

} // namespace

TEST_F(UIFontTest, GlyphsComeOnceAndFitTheirLines)
{
    UIFont& font = MakeFont();
    font.outlineSize = 1;
    font.Init(UIDefinition::SD);
    const CharInformation letter = Get(font, 'H');
    // The same place in the atlas shows that the letter was not drawn a second time.
    EXPECT_EQ(Get(font, 'H').uvX, letter.uvX);
    EXPECT_NE(Get(font, 'A').uvX, letter.uvX);
    EXPECT_FALSE(Get(font, 0x200B).HasGlyph());
    EXPECT_EQ(Get(font, 0xFEFF).h, 0);
    // A space moves the next letter on, but has no picture.
    EXPECT_GT(Get(font, ' ').advanceX, 3);
    EXPECT_EQ(Get(font, ' ').w, 0);

    const FontInformation& info = *font.GetFontInfo();
    // That is 20.56, of which 2 are the outline of 1 above and below.
    EXPECT_NEAR(info.midlineHeight, 16 * 1.16 + 2, 0.5);
    // There is as much room above a capital letter as below the base line.
    const float baseLine = info.midlineAdjust + font.outlineMagnitude + info.midlineAscent;
    const float lineHeight = info.midlineAdjust + font.outlineMagnitude + info.midlineHeight;
    EXPECT_NEAR(baseLine + letter.offsetY + 2, lineHeight - baseLine, 2.5);
}

TEST_F(UIFontTest, DigitsOfOneWidth)
{
    UIFont& font = MakeFont("NotoSans-Regular");
    font.fixedWidthDigits = true;
    font.Init(UIDefinition::SD);
    const float width = font.GetFontInfo()->maxNumericWidth;
    // The type makes it a digit of fixed width; the character alone is not enough for Get.
    const CharInformation one = Get(font, '1', CharType::Digit);
    EXPECT_EQ(one.advanceX, width);
    // A narrow digit stands in the middle of its place, with the same room on both sides.
    EXPECT_FLOAT_EQ(one.offsetX, (width - one.w) / 2);

    const TextCodepoint digit{.character = '1', .charType = CharType::Digit, .characterInfo = one};
    const TextCodepoint letter{.character = 'a', .characterInfo = Get(font, 'a')};
    constexpr auto numeric = UIFont::FontSpacing::ForcedProportionalNumericOnly;
    // The second argument is the character before. A digit after a letter comes closer by the
    // largest offset of the digits, while one after another digit keeps the full width, so columns
    // of numbers stay in line.
    EXPECT_FLOAT_EQ(font.GetCharacterAdvance(digit, &letter, numeric), width - font.GetFontInfo()->maxNumericOffsetX);
    EXPECT_FLOAT_EQ(font.GetCharacterAdvance(digit, &digit, numeric), width);
    EXPECT_GT(font.GetCharacterAdvance(letter, &digit, UIFont::FontSpacing::ForcedProportional), width);
    font.gridAlign = UIFont::GridAlignType::Min;
    // Min rounds the advance down to whole pixels.
    EXPECT_EQ(font.GetCharacterAdvance(digit, &digit, numeric), std::floor(width));
}

TEST_F(UIFontTest, KerningIsScaledWithTheFont)
{
    UIFont& font = MakeFont();
    // A bitmap font takes its measures from the table below instead of a font file, so the numbers
    // are known exactly.
    font.type = UIFont::FontType::Bitmap;
    font.fontInfoSD.characterInfo = {{{.charID = 'A', .advanceX = 10}, {{'T', 1}, {'V', 32}}}, {{.charID = 'V', .advanceX = 9}, {}}};
    font.Init(UIDefinition::SD);
    const TextCodepoint a{.character = 'A', .characterInfo = Get(font, 'A')}, v{.character = 'V', .characterInfo = Get(font, 'V')};
    // The pair is kept with the first letter, A, and names the second. V after A gets its own 9
    // and a kerning of 2, made from the 32 in the table. A after V has no pair and keeps its 10.
    EXPECT_EQ(font.GetCharacterAdvance(v, &a, UIFont::FontSpacing::Native), 11);
    EXPECT_EQ(font.GetCharacterAdvance(a, &v, UIFont::FontSpacing::Native), 10);
    // The same 32 gives 1 instead of 2 with this value, so kerning depends on the font's transform
    // and not on the table alone.
    font.fontTransform = 128;
    EXPECT_EQ(font.GetKerning(a.characterInfo, 'V'), 1);
}

TEST_F(UIFontTest, FullAtlasIsEmptiedOnceUntilTextsChange)
{
    UIFont& font = MakeFont();
    font.dynamicFontSizeSD = 300;
    font.Init(UIDefinition::SD);
    // A second passes first, so that nothing from the start of the font mixes with what is counted
    // below.
    for (int i = 0; i < 100; ++i)
        World::Frame(0.01f);
    // The callbacks are plain function pointers and cannot capture locals, hence the statics. They
    // keep their values between runs and are set to 0 each time.
    static int emptied, full;
    emptied = full = 0;
    UIFontManager::fontTextureRebuildCallback->Add(Bind(+[] { ++emptied; }));
    UIFontManager::atlasWasFull->Add(Bind(+[] { ++full; }));
    // At size 300 the alphabet does not fit. Several letters may fail, but the atlas reports that
    // it is full only once.
    for (int letter = 'A'; letter <= 'Z'; ++letter)
        Get(font, letter);
    EXPECT_EQ(full, 1);
    EXPECT_GT(Get(font, 'Z').advanceX, 50) << "it has its measures, but no picture";
    EXPECT_EQ(Get(font, 'Z').uvW, 0);
    // Emptying waits until the second frame, and places handed out before stay valid until then.
    World::Frame(0.01f);
    EXPECT_EQ(emptied, 0);
    World::Frame(0.01f);
    EXPECT_EQ(emptied, 1);
    // Z comes first into the empty atlas this time, and the alphabet below fills it up again. That
    // is why Y, late in the row, finds no place further down.
    EXPECT_GT(Get(font, 'Z').uvW, 50);

    // Texts that need more than there is ask for it right after that.
    for (int letter = 'A'; letter <= 'Z'; ++letter)
        Get(font, letter);
    // Even a second later nothing is emptied, although the atlas is full again. Otherwise texts
    // that can never fit together would have it emptied over and over.
    for (int i = 0; i < 100; ++i)
        World::Frame(0.01f);
    EXPECT_EQ(emptied, 1);

    // What found no place then is asked for again, when the others may be gone.
    EXPECT_EQ(Get(font, 'Y').uvW, 0);
    for (int i = 0; i < 100; ++i)
        World::Frame(0.01f);
    EXPECT_EQ(emptied, 2);
    EXPECT_GT(Get(font, 'Y').uvW, 50);
}

/// Styles come from packs, too.
TEST_F(UIFontTest, SizesHaveALimit)
{
    UIFont& font = MakeFont();
    font.dynamicFontSizeSD = font.dynamicFontSizeHD = 65536;
    font.outlineSize = font.dropShadowSize = 65536;
    font.Init(UIDefinition::SD);
    // Sizes of 65536 would need a glyph far larger than this; Init or the drawing has to cut them
    // down.
    EXPECT_LT(Get(font, 'W').w, 4096);
}

/// On a larger screen all glyphs are drawn anew, twice as large.
TEST_F(UIFontTest, GlyphsFollowTheScreen)
{
    UIManager::Create();
    UIFont& font = MakeFont();
    font.Init(UIManager::GetDefinition());
    const CharInformation small = Get(font, 'H');
    const int atlasWidth = font.image->GetWidth();
    // The screen's size is global and would reach other tests, so it is put back at the end.
    const std::pair earlier(Screen::width, Screen::height);
    std::tie(Screen::width, Screen::height) = std::pair(2272, 1280);
    // The font learns of the new size in this frame. Glyph data taken earlier, such as small,
    // belongs to the old atlas.
    World::Frame(0.01f);
    // Heights are whole pixels with a border, so twice the height is only met roughly.
    EXPECT_NEAR(Get(font, 'H').h, small.h * 2, 2.5);
    EXPECT_EQ(font.image->GetWidth(), atlasWidth * 2);
    // Texture coordinates are places divided by scaleW. If it did not grow with the image, letters
    // would show the wrong part of it.
    EXPECT_EQ(font.GetFontInfo()->scaleW, atlasWidth * 2);
    EXPECT_EQ(font.fontMaterial->GetTexture("_MainTex"), font.image);
    std::tie(Screen::width, Screen::height) = earlier;
}

TEST_F(UIFontTest, GlyphsMoveIntoAnAtlasOfAnotherSize)
{
    UIFont& font = MakeFont();
    font.Init(UIDefinition::SD);
    // The glyph's place changes with the atlas: it lies beyond 128 before and at exactly 128
    // after, so it has to be asked for anew.
    EXPECT_GT(Get(font, 'H').uvY, 128);
    UIFontManager::Instance()->ResetFontAtlas(256, 128);
    World::Frame(0.01f);
    EXPECT_EQ(std::pair(font.image->GetWidth(), font.image->GetHeight()), std::pair(256, 128));
    EXPECT_EQ(Get(font, 'H').uvY, 128);
}

TEST_F(UIFontTest, FallbacksCanBeOpenedEarly)
{
    const TemporaryPackageFolder folder;
    Files::Replace(folder.path / "fonts/Early.ttf", *Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf"));
    // Both files must exist when the fallbacks are registered, so that only the time of opening
    // makes the difference.
    std::filesystem::copy(folder.path / "fonts/Early.ttf", folder.path / "fonts/Late.ttf");
    FontFallbacks::Register("\u0531:Early.ttf;\u10D0:Late.ttf");
    // The text has Armenian letters but no Georgian ones, so only Early.ttf is opened. With the
    // folder gone, that font still works, while Late.ttf can no longer be found.
    FontFallbacks::LoadFontFallback("Hi \u0532\u0533");
    std::filesystem::remove_all(folder.path / "fonts");
    EXPECT_TRUE(FontFallbacks::Get(MakeScript("Armn")));
    EXPECT_FALSE(FontFallbacks::Get(MakeScript("Geor")));
}

TEST_F(UIFontTest, FilesOfThePackageComeFirst)
{
    const TemporaryPackageFolder folder;
    const auto original = Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSansMono.ttf");
    std::string packed;
    ASSERT_TRUE(LibPack::Compress(*original, CompressionTypes::LZMA2, packed));
    // A font of fixed width is stored under the name of one that is not. That makes it visible
    // which file was loaded: i and W are equally wide only in the package's.
    Files::Replace(folder.path / "fonts/NotoSans-Regular.ttp", packed);
    // Only the first 1000 bytes are kept, so unpacking has to fail.
    Files::Replace(folder.path / "fonts/Damaged.ttp", packed.substr(0, 1000));
    // This file is sound, but lies outside the fonts folder. The name with ".." below would lead
    // to it and must give nothing.
    Files::Replace(folder.path / "Secret.ttf", *original);
    const auto isMono = [](const std::shared_ptr<FontFile>& font) {
        const auto advance = [&](char32_t letter) { return DrawGlyph(font.get(), {.codePoint = letter}, {}).advance; };
        return advance('i') == advance('W');
    };
    EXPECT_TRUE(isMono(LoadFontFile("NotoSans-Regular")));
    // The ending in the name does not matter: the packed .ttp is found for .ttf, too.
    EXPECT_TRUE(isMono(LoadFontFile("NotoSans-Regular.ttf")));
    EXPECT_FALSE(isMono(LoadFontFile("NotoSans-Bold.ttp"))) << "that of the machine";
    for (const char* name : {"Damaged", "../Secret", "Missing", ""})
        EXPECT_FALSE(LoadFontFile(name)) << name;
}

TEST_F(UIFontTest, FallbacksOfScripts)
{
    const ScriptTag thai = MakeScript("Thai"), myanmar = MakeScript("Mymr"), bengali = MakeScript("Beng");
    FontFallbacks::devicePerformance = 8;
    ASSERT_TRUE(FontFallbacks::Get(thai));
    EXPECT_TRUE(FontFallbacks::Get(thai)->font->HasGlyph(U'\u0E17'));
    EXPECT_FALSE(FontFallbacks::Get(myanmar)) << "such a device is too slow";
    EXPECT_FALSE(FontFallbacks::Get(MakeScript("Latn")));
    // Kept for later: registering the script again must not change its number.
    const int thaiIndex = FontFallbacks::Get(thai)->index;

    // Removed, the text's own font in another weight, and a file that has none of its letters.
    FontFallbacks::Register(
        "\u0995:\r\n\u0E17:|w6;\u0B95 \u0C15:../NotoSansTamil-Regular.ttf,DejaVuSansMono.ttf,NotoSansTelugu-Regular.ttf|w7;x");
    // The entry for Bengali names no file, which takes its fallback away.
    EXPECT_FALSE(FontFallbacks::Get(bengali));
    // An entry with a weight but no file still counts. It has no font of its own, and w6 stands
    // for SemiBold.
    EXPECT_EQ(FontFallbacks::Get(thai)->font, nullptr);
    EXPECT_EQ(FontFallbacks::Get(thai)->weight, FontWeight::SemiBold);
    EXPECT_EQ(FontFallbacks::Get(thai)->index, thaiIndex);
    EXPECT_EQ(FontFallbacks::Get(MakeScript("Telu"))->weight, FontWeight::Bold);
    // Tamil and Telugu share one list of files. The Telugu font has letters for only one of them,
    // and the Tamil one is named by a path out of the folder, so Tamil is left without a fallback.
    EXPECT_FALSE(FontFallbacks::Get(MakeScript("Taml")));

    // An entry that comes later has a number that no other has.
    FontFallbacks::Register("\u0531:DejaVuSans.ttf;\u0995:NotoSansBengali-Regular.ttf");
    std::set<int> indices;
    for (const char* script : {"Thai", "Arab", "Deva", "Telu", "Armn", "Beng"}) {
        // A tag holds its four letters in one number, the first in the highest byte.
        const auto tag = ScriptTag(script[0]) << 24 | ScriptTag(script[1]) << 16 | ScriptTag(script[2]) << 8 | ScriptTag(script[3]);
        ASSERT_TRUE(FontFallbacks::Get(tag)) << script;
        indices.insert(FontFallbacks::Get(tag)->index);
    }
    // A set drops duplicates, so six entries mean six different numbers.
    EXPECT_EQ(indices.size(), 6);
}

namespace
{

// Draws glyphs without the text layout, so a picture depends only on the font, its material and
// the simple mesh made by Show. The camera is placed so that the upper left corner is the origin
// and a unit is a pixel.
class TextPictureTest : public PictureTest
{
protected:
    TextPictureTest()
    {
        Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
        camera.orthographic = true;
        camera.orthographicSize = height / 2.f;
        camera.backgroundColor = {0.3f, 0.5f, 0.7f, 1};
        camera.GetTransform().SetPosition({width / 2.f, -height / 2.f, -10});
    }

    /// A line of text whose letters stand one after the other, in pixels from the upper left corner.
    static void Show(UIFont& font, std::string_view text, float x, float y, Color color, float scale = 1)
    {
        std::vector<Vector3> vertices;
        std::vector<Vector2> uvs;
        std::vector<int> triangles;
        const FontInformation& info = *font.GetFontInfo();
        for (std::size_t i = 0; i < text.size();) {
            // The call moves i on, which is why the loop has no step of its own. Signs of several
            // code points, such as a flag, come as one cluster and get one quad.
            const StringHelper::TextCluster cluster = StringHelper::SplitMultiCodePointString(text, i);
            const bool isEmoji = StringHelper::IsEmojiCharCP(cluster.charCP, cluster.text);
            const TextCodepoint letter{.character = cluster.charCP, .charType = isEmoji ? CharType::Emoji : std::uint16_t(0)};
            const CharInformation glyph = font.GetCharacterInformation(cluster.charCP, letter, cluster.text);
            const float left = x + scale * glyph.offsetX, top = y + scale * glyph.offsetY;
            const int first = int(vertices.size());
            // Emoji carry more in their texture coordinates: a whole number is added to u here and
            // 3 to v below. It is cut to a whole number so that the fraction is still the place in
            // the atlas.
            const float secondHalf = isEmoji ? std::trunc(1024 / info.scaleW * (glyph.uvW + 1)) : 0;
            // Corners go round from the upper left. Pixels count downwards, while y in the world
            // and v in the texture point up, so both are turned over.
            for (const auto [right, down] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
                vertices.push_back({left + scale * right * glyph.w, -(top + scale * down * glyph.h), 0});
                uvs.push_back({secondHalf + (glyph.uvX + right * glyph.uvW) / info.scaleW,
                               1 - (glyph.uvY + down * glyph.uvH) / info.scaleH + (isEmoji ? 3 : 0)});
            }
            // Two triangles for each quad, sharing the corners 0 and 2.
            for (const int corner : {0, 1, 2, 2, 3, 0})
                triangles.push_back(first + corner);
            x += scale * glyph.advanceX;
        }
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.SetVertices(vertices);
        mesh.SetUvs(uvs);
        mesh.SetColors(std::vector<Color>(vertices.size(), color));
        mesh.SetTriangles(triangles);
        SceneObject& object = SceneObject::Create("Text");
        object.AddComponent<MeshFilter>().mesh = &mesh;
        object.AddComponent<MeshRenderer>().SetMaterial(font.fontMaterial);
    }
};

} // namespace

TEST_F(TextPictureTest, OutlineShadowAndEmoji)
{
    UIFont& font = World::CreateAsset<UIFontStyle>().font;
    font.name = "DejaVuSans-Bold";
    font.dynamicFontSizeSD = 32;
    font.outlineSize = 2;
    font.dropShadowSize = 3;
    font.Init(UIDefinition::SD);
    // The material is set up after Init, and the sizes before it.
    font.fontMaterial->SetKeywords({"MULTICOLOUR_TEXT", "OUTLINE_ON", "DUAL_TEX_CHANNEL"});
    font.fontMaterial->SetColor("_OutlineColor", {0.5f, 0, 0, 1});
    font.fontMaterial->SetColor("_ShadowColor", {0, 0, 0, 0.5f});
    Show(font, "Tolvo8", 8, 38, {1, 0.9f, 0.3f, 1});
    // This line mixes Chinese letters, an emoji and a flag made of two code points, which has to
    // come out as one sign.
    Show(font, "\u4E2D\u6587 \U0001F600\U0001F1EF\U0001F1F5", 8, 82, Color::white);
    ExpectFrame("ui/render/text/pictures/OutlineShadowAndEmoji.png");
}

/// Drawn once and small, they are sharp when they are shown large.
TEST_F(TextPictureTest, LettersFromDistances)
{
    UIFont& font = World::CreateAsset<UIFontStyle>().font;
    font.name = "DejaVuSans-Bold";
    font.dynamicFontSizeSD = 24;
    font.renderMode = GlyphMode::Distance;
    font.outlineSize = 2;
    font.Init(UIDefinition::SD);
    font.fontMaterial->SetKeywords({"MULTICOLOUR_TEXT", "OUTLINE_ON"});
    font.fontMaterial->SetColor("_OutlineColor", {0.5f, 0, 0, 1});
    // Both lines use the same glyphs of size 24, once as large as 72 and once as small as 16.8.
    // Only the scale of the quads differs.
    Show(font, "Tag", 8, 68, {1, 0.9f, 0.3f, 1}, 3);
    Show(font, "Tag", 8, 92, {1, 0.9f, 0.3f, 1}, 0.7f);
    ExpectFrame("ui/render/text/pictures/LettersFromDistances.png");
}
