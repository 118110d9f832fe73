/*
 * Checks how UIMaterial hands out materials by look. Take returns one material to users whose
 * looks are equal, and the tests compare the pointers to see who shares and who does not. The
 * fixture starts each test in a reset world with a source material and a texture. A material
 * nobody uses ends with a frame, so World::Frame must run before the loaded materials are counted.
 */
#include "ui/framework/drawing/UIMaterial.h"

#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"

namespace
{

struct UIMaterialTest : testing::Test {
    UIMaterialTest()
    {
        // Comes before the assets are made, since CountMaterials counts whatever is loaded in the
        // world.
        World::Reset();
        source = &World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
        texture = &World::CreateAsset<Texture2D>(4, 4, Texture::Format::Color);
    }

    static std::size_t CountMaterials() { return World::FindAllLoaded<Material>().size() - 1; } // Without the source.

    Material* source;
    Texture* texture;
};

} // namespace

TEST_F(UIMaterialTest, IsSharedByAllThatLookAlike)
{
    UIMaterial a, b;
    Material* shared = a.Take({.source = source, .texture = texture});
    EXPECT_EQ(b.Take({.source = source, .texture = texture}), shared);
    EXPECT_NE(shared, source);
    EXPECT_EQ(shared->GetTexture("_MainTex"), texture);

    // Each look departs from the shared one in a single field, so a field forgotten in the
    // comparison would make b.Take return the shared material.
    const UIMaterial::Look others[] = {
        {.source = source},
        {.source = source->GetShader(), .texture = texture},
        {.source = source, .texture = texture, .batchingGroup = 1},
        {.source = source, .texture = texture, .batchingGroup = -1},
        {.source = source, .texture = texture, .tint = Color::black},
        {.source = source, .texture = texture, .otherColors = {Color::clear, Color::black}},
        {.source = source, .texture = texture, .blendMode = UIBlendModeType::Additive},
        {.source = source, .texture = texture, .textureScale = Vector2{2, 1}},
        {.source = source, .texture = texture, .variant = 1},
    };
    for (const UIMaterial::Look& other : others)
        EXPECT_NE(b.Take(other), shared);

    UIMaterial alone;
    EXPECT_NE(alone.Take(others[3]), b.Take(others[3])) << "Negative groups share nothing.";
    EXPECT_EQ(b.Take({}), nullptr);
}

TEST_F(UIMaterialTest, EndsWithItsLastUser)
{
    UIMaterial a;
    {
        UIMaterial b;
        a.Take({.source = source});
        b.Take({.source = source});
        a.Release();
        World::Frame(0.1f);
        EXPECT_TRUE(b.Get());
    }
    // By now b has gone out of scope and a has released its hold, so this frame may end the
    // material.
    World::Frame(0.1f);
    EXPECT_EQ(CountMaterials(), 0);
    EXPECT_TRUE(a.Take({.source = source})) << "A new one takes its place.";
}

TEST_F(UIMaterialTest, IsRecoloredInPlaceByItsOnlyUser)
{
    UIMaterial a, b;
    Material* first = a.Take({.source = source});
    EXPECT_EQ(a.Take({.source = source, .tint = Color::black}), first);
    EXPECT_EQ(first->GetColor("_TintColor"), Color::black * 0.5f);

    // The recoloured material must no longer be found under its untinted look, or b would be given
    // a black one.
    EXPECT_NE(b.Take({.source = source}), first) << "Its old look is free again.";
    // This look is the one a has now, so b joins it on the first material, and a is no longer its
    // only user.
    b.Take({.source = source, .tint = Color::black});
    EXPECT_NE(a.Take({.source = source}), first) << "The other one still uses it.";
    EXPECT_EQ(b.Get(), first);

    EXPECT_TRUE(b.Take({.source = source, .texture = texture}));
    EXPECT_EQ(b.Take({.source = source})->GetTexture("_MainTex"), nullptr) << "The source has none.";
}

TEST(UIMaterialTextTest, ColoursAreWrittenInHexadecimalDigits)
{
    // 0.51 * 255 is about 130, which is 82 in hexadecimal, and the 2 is limited to FF.
    EXPECT_EQ(ColourToString({1, 0.51f, 0, 2}), "0xFF8200FF");
}
