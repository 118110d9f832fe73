/*
 * Replaces a child by an image of it. RenderOverride only registers TakePicture to run before a
 * frame; TakePicture renders the child with a camera of its own into a texture, puts an image with
 * that texture in the child's place and deactivates the child. Revert undoes this. While
 * unsimplifiedChild is set, child[0] is the image and no further picture is taken, and isWaiting
 * keeps the callback from being registered twice.
 */
#include "ui/render/UISimplify.h"

#include "core/Layers.h"
#include "core/ScratchList.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"

namespace
{

/// While it lives, the objects are alone on a layer.
class Isolation
{
public:
    explicit Isolation(const SceneObject& top)
    {
        top.VisitSubtree([&](SceneObject& object) {
            // The old layer is noted before it's overwritten, for each object by itself, since
            // objects of one subtree may be on different layers.
            layers.emplace_back(&object, object.GetLayer());
            object.SetLayer(int(Layers::UICapture));
        });
    }
    ~Isolation()
    {
        for (const auto& [object, layer] : layers)
            object->SetLayer(layer);
    }
    Isolation(const Isolation&) = delete;
    Isolation& operator=(const Isolation&) = delete;

private:
    ScratchList<std::pair<SceneObject*, int>> layers;
};

/// What lies within the rectangle of the element around it. The colours come multiplied by their alpha.
Texture2D& Photograph(const UIElement& content, const UIElement& around)
{
    const Size size = around.GetRenderSize();
    const Vector3 scale = around.GetTransform().GetWorldScale();
    constexpr float distance = 5000; // Before every z-index.
    const Isolation isolation(content.GetSceneObject());
    SceneObject& object = SceneObject::Create("CaptureCamera", &around.GetTransform());
    // Puts the camera before the middle of the rectangle. The pivot counts downwards and local y
    // upwards: with a pivot of (0, 0) and a size of 200 by 100, the middle is at (100, -50).
    object.GetTransform().SetLocalPosition(
        {(0.5f - around.GetPivot().x) * size.width, (around.GetPivot().y - 0.5f) * size.height, -distance});
    auto& camera = object.AddComponent<Camera>();
    camera.orthographic = true;
    // Half the height, in world units: a height of 100 at a scale of 0.5 gives 25.
    camera.orthographicSize = size.height / 2 * scale.y;
    camera.aspect = size.width * scale.x / (size.height * scale.y);
    camera.farClip = 2 * distance;
    camera.cullingMask = 1 << int(Layers::UICapture);
    camera.backgroundColor = Color::clear;
    // Fractions of a pixel are cut off. TakePicture lets no size below 1 get here, so neither side
    // becomes 0.
    RenderTexture& target = RenderTexture::Borrow(int(size.width), int(size.height));
    camera.target = &target;
    camera.Render();
    auto& texture = World::CreateAsset<Texture2D>(target.ReadPixels());
    texture.SetWrap(Texture::Wrap::Clamp);
    target.GiveBack();
    // Goes at once, because the camera still has the target that was just given back.
    World::DestroyImmediate(&object);
    return texture;
}

} // namespace

void UISimplify::RenderOverride()
{
    UIDecorator::RenderOverride();
    // The exchange has to stay last: isWaiting may only become true if the callback is really
    // added below.
    if (!simplify || !child[0] || unsimplifiedChild || std::exchange(isWaiting, true))
        return;
    Camera::beforeFrame->Add(Bind<&UISimplify::TakePicture>(this)); // By then all is laid out, and texts have their letters.
}

void UISimplify::TakePicture()
{
    const Size size = GetRenderSize();
    const Vector3 scale = GetTransform().GetWorldScale();
    const bool isShown = child[0] && GetIsVisibleInHierarchy() && GetActiveClipStatus() != UIClipper::ClipStatus::Total;
    // Returns while still registered, so the next frame tries again. If simplify has been switched
    // off meanwhile, this is passed over and the waiting ends below.
    if (simplify && (!isShown || size.width < 1 || size.height < 1 || scale.x <= 0 || scale.y <= 0))
        return; // There will be something to see in a later frame.
    StopWaiting();
    if (!simplify)
        return;
    child[0]->InvalidateRenderRecursive(); // What clips it now may not do so later.
    child[0]->Render();

    picture = &World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
    picture->SetTexture("_MainTex", &Photograph(*child[0], *this));
    // The colours are already multiplied by their alpha. Multiplying again would darken them:
    // white at an alpha of 0.5 is stored as 0.5 and would come out as 0.25.
    picture->SetInt("_SrcBlend", int(BlendFactor::One));
    SceneObject& object = SceneObject::Create("Image:Simplified");
    // Photograph has put the child back on its own layer by now, so the image doesn't end up on
    // the capture layer.
    object.SetLayer(child[0]->GetSceneObject().GetLayer());
    auto& image = object.AddComponent<UIImage>();
    image.SetType(UIImage::ImageType::Material);
    image.SetImageMaterial(picture);
    image.SetStretch(UIContent::Stretch::Fill);
    // Widths are set in layout units, but the render size is scaled: 300 at a scalar of 2 becomes
    // 150.
    image.SetWidth(size.width / UIManager::GetDefinitionScalar());
    image.SetHeight(size.height / UIManager::GetDefinitionScalar());

    // Kept before SetChild drops it, as Revert finds the child only through this.
    unsimplifiedChild = child[0];
    unsimplifiedChild->GetSceneObject().SetActive(false);
    SetChild(nullptr);
    AddChild(&image);
    if (UIRoot* top = GetRoot())
        top->UpdateUI(); // So that the image shows in this frame.
}

void UISimplify::StopWaiting()
{
    // Does nothing unless a callback is registered, so it may be called at any time.
    if (std::exchange(isWaiting, false))
        Camera::beforeFrame->Remove(Bind<&UISimplify::TakePicture>(this));
}

void UISimplify::DestroyPicture()
{
    if (!picture)
        return;
    // The texture goes first, since it's reached only through the material.
    World::Destroy(picture->GetTexture("_MainTex"));
    World::Destroy(picture);
    picture = nullptr;
}

void UISimplify::Revert(bool nextSimplifyState)
{
    SetSimplify(nextSimplifyState);
    if (!unsimplifiedChild)
        return;
    UIElement* live = std::exchange(unsimplifiedChild, nullptr);
    // This is the image, as unsimplifiedChild was set. It's hidden right away because Destroy,
    // unlike DestroyImmediate, may take effect later.
    if (child[0]) {
        SceneObject& image = child[0]->GetSceneObject();
        image.SetActive(false);
        World::Destroy(&image);
    }
    DestroyPicture();
    SetChild(live);
    live->GetSceneObject().SetActive(true);
    InvalidateMeasure();
}

void UISimplify::WhenCreated()
{
    UIDecorator::WhenCreated();
    Revert(simplify); // A copy of one that shows a picture takes its own.
}

void UISimplify::WhenDisabled()
{
    // Comes before anything else, so that no callback reaches a disabled element. Rendering after
    // it's enabled again registers a new one.
    StopWaiting();
    if (revertOnDisable)
        Revert(simplify);
    UIDecorator::WhenDisabled();
}

void UISimplify::WhenDestroyed()
{
    DestroyPicture();
    UIDecorator::WhenDestroyed();
}

#include "ui/render/UISimplify.described.h"
