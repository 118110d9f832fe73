// What changes the materials of elements from beside them.
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/UIMaterialReplace.h"
#include "ui/render/UIRenderqueue.h"
#include "ui/render/UISetMaterialUIScale.h"

namespace
{

// The width is what tells one picture from another in the checks.
Material& CreatePicture(int width)
{
    auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(width, 4, Texture::Format::Color));
    return material;
}

MeshRenderer& GetRenderer(const UIElement& element)
{
    return element.GetSceneObject().RequireComponent<MeshRenderer>();
}

} // namespace

// Both images share one replacement material, so their pictures can't be kept in it. Each has to
// be found in the own values of its renderer.
TEST(UIMaterialReplaceTest, EachKeepsItsPicture)
{
    const Interface ui;
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    auto& replacement = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Pattern"));
    std::vector<UIImage*> images;
    for (int i = 0; i < 2; ++i) {
        images.push_back(&UIElement::Create<UIImage>(&canvas));
        images.back()->SetType(UIImage::ImageType::Material);
        images.back()->GetSceneObject().AddComponent<UIMaterialReplace>().replacementMaterial = &replacement;
    }
    World::Frame(0.1f); // There is nothing to replace yet.
    images[0]->SetImageMaterial(&CreatePicture(8));
    images[1]->SetImageMaterial(&CreatePicture(16));
    // The second round repeats the checks after the tint has given the first image another
    // material. That one has to be replaced again, with the picture still 8 wide and the other
    // image untouched.
    for (int i = 0; i < 2; ++i) {
        World::Frame(0.1f);
        EXPECT_EQ(GetRenderer(*images[0]).GetMaterial(), &replacement);
        EXPECT_EQ(GetRenderer(*images[0]).ownValues.GetTexture("_MainTex")->GetWidth(), 8);
        EXPECT_EQ(GetRenderer(*images[1]).ownValues.GetTexture("_MainTex")->GetWidth(), 16);
        images[0]->SetTintColour(Color::black); // It takes another material.
    }
}

TEST(UIRenderqueueTest, DrawsTheNearestLast)
{
    const Interface ui;
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    auto& far = UIElement::Create<UIBorder>(&canvas);
    auto& near = UIElement::Create<UIBorder>(&canvas);
    // Set against the names of the layers, not the order of creation: the element with 20 must be
    // drawn after the one with 5.
    near.SetZIndex(20);
    far.SetZIndex(5);
    SceneObject& object = ui.root->GetSceneObject();
    // It sits on the root, yet has to order the borders further down in the canvas.
    object.AddComponent<UIRenderqueue>();
    World::Frame(0.1f);
    EXPECT_GT(GetRenderer(near).sortingOrder, GetRenderer(far).sortingOrder);
    EXPECT_GT(GetRenderer(far).sortingOrder, 0) << "It's drawn after others.";
    object.GetTransform().SetLocalPosition({0, 0, -1200});
    // Called directly, so that the new position counts without another frame. With the root this
    // far away on z, both borders must get the same order.
    object.RequireComponent<UIRenderqueue>().EachFrameLate();
    EXPECT_EQ(GetRenderer(near).sortingOrder, GetRenderer(far).sortingOrder);
}

TEST(UISetMaterialUIScaleTest, TellsTheShader)
{
    const Interface ui(1920, 1080);
    auto& border = UIElement::Create<UIBorder>(ui.root);
    auto& onBorder = border.GetSceneObject().AddComponent<UISetMaterialUIScale>();
    // Without a material the call must leave no value behind, and the 0 expected below shows that.
    // So it has to be repeated once the border has its material.
    onBorder.SetMaterialScale();
    World::Frame(0.1f);
    EXPECT_EQ(GetRenderer(border).ownValues.GetFloat("_UIScale"), 0) << "It has no material of its own.";
    border.SetAtlasOverrideMaterial(&CreatePicture(4));
    onBorder.SetMaterialScale();
    EXPECT_EQ(GetRenderer(border).ownValues.GetFloat("_UIScale"), 2);

    auto& image = UIElement::Create<UIImage>(ui.root);
    image.SetType(UIImage::ImageType::Material);
    image.SetImageMaterial(&CreatePicture(4));
    World::Frame(0.1f);
    // Here the scale is looked for in the material, not in the own values of the renderer as with
    // the border. It has to be there still after the image is drawn anew.
    image.GetSceneObject().AddComponent<UISetMaterialUIScale>().SetMaterialAlternate();
    image.SetWidth(50); // It's drawn anew.
    World::Frame(0.1f);
    EXPECT_EQ(GetRenderer(image).GetMaterial()->GetFloat("_UIScale"), 2);
}
