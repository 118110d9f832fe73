/*
 * Checks how a material takes its properties from a shader, what a copy of it carries over, and
 * how a renderer gets a material of its own. The fixture empties the world and makes a fresh
 * material before a test body starts, so the tests don't build on each other. The last test also
 * follows the private material from object to object until nothing shows it.
 */
#include "engine/graphics/Material.h"

#include "engine/World.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

class MaterialTest : public testing::Test
{
protected:
    static Material& Begin()
    {
        World::Reset();
        return World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    }

    Material& material = Begin();
};

TEST_F(MaterialTest, KnowsWhatItsShaderDeclares)
{
    EXPECT_EQ(Shader::Find("Zub/GUI/TransparentTwoPassTransparent"), nullptr);
    EXPECT_EQ(material.GetName(), "Zub/GUI/Transparent");
    EXPECT_EQ(material.GetColor("_TintColor"), (Color{0.5f, 0.5f, 0.5f, 0.5f}));
    EXPECT_TRUE(material.HasProperty("_XFill"));
    EXPECT_FALSE(material.HasProperty("_Color"));

    // The tint is set before the change of shader and has to outlast it, while _XFill goes because
    // the new shader doesn't declare it and _Color appears with its default.
    material.SetColor("_TintColor", {1, 0, 0, 1});
    material.SetFloat("_XFill", 1);
    material.SetShader(Shader::Find("Zub/GUI/Text"));
    EXPECT_FALSE(material.HasProperty("_XFill"));
    EXPECT_EQ(material.GetColor("_TintColor"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(material.GetColor("_Color"), Color::white);
}

TEST_F(MaterialTest, CopiesKeepEverythingButTheirIdentity)
{
    material.SetName("Atlas");
    material.SetKeywords({"VERTEX_COLOUR_ON"});
    material.SetTextureOffset("_MainTex", {0.5f, 0});
    // This copy is made before a queue is set, so 3000 comes from the shader; 3301 then shows that
    // a value set by hand is copied too.
    EXPECT_EQ(World::CreateAsset<Material>(material).GetQueue(), 3000);
    material.SetQueue(3301);

    Material& copy = World::CreateAsset<Material>(material);
    EXPECT_EQ(copy.GetName(), "Atlas");
    EXPECT_EQ(copy.GetShader(), material.GetShader());
    EXPECT_EQ(copy.GetKeywords(), material.GetKeywords());
    EXPECT_EQ(copy.GetTextureOffset("_MainTex"), (Vector2{0.5f, 0}));
    EXPECT_EQ(copy.GetQueue(), 3301);
    EXPECT_NE(copy.GetInstanceId(), material.GetInstanceId());
}

TEST_F(MaterialTest, BecomesARenderersOwn)
{
    MeshRenderer& renderer = SceneObject::Create("").AddComponent<MeshRenderer>();
    EXPECT_EQ(renderer.GetOwnMaterial(), nullptr);
    renderer.SetMaterial(&material);
    const Ref<Material> own = renderer.GetOwnMaterial();
    EXPECT_NE(own, &material);
    EXPECT_EQ(renderer.GetMaterial(), own);
    EXPECT_EQ(renderer.GetOwnMaterial(), own);

    // When it flashes again and again, it needs no more of them.
    renderer.SetMaterial(&material);
    // Marks the old copy, so that the 0 below proves it was filled from the shared material again.
    own->SetFloat("_Flash", 1);
    EXPECT_EQ(renderer.GetOwnMaterial(), own);
    EXPECT_EQ(own->GetFloat("_Flash"), 0);

    // A copy of the object keeps showing it.
    SceneObject& copy = World::Instantiate(renderer.GetSceneObject());
    World::DestroyImmediate(&renderer.GetSceneObject());
    World::Frame(0);
    EXPECT_EQ(copy.GetComponent<Renderer>()->GetMaterial(), own);
    EXPECT_TRUE(own);
    World::DestroyImmediate(&copy);
    World::Frame(0);
    // The Ref turns empty although it is still in scope: it watches the material without keeping
    // it alive.
    EXPECT_FALSE(own);
    EXPECT_EQ(World::FindAllLoaded<Material>(), std::vector{&material});
}

} // namespace
