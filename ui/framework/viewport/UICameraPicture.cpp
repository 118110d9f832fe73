/*
 * Lets a camera draw into a square texture and shows that texture on a quad as large as the
 * element. Render makes or replaces the texture and borrows the camera's settings for one drawing;
 * Show builds the mesh from whatever texture there is. End drops both, after which the next Render
 * starts anew.
 */
#include "ui/framework/viewport/UICameraPicture.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIPicture.h"

bool UICameraPicture::Render(Camera& camera, int side)
{
    const Size size = element.GetRenderSize();
    side = UIUtility::AdjustForDefinition(side);
    if (size.width <= 0 || size.height <= 0 || side <= 0)
        return false;
    // The mesh must be rebuilt with a new texture, as its material still refers to the old one.
    if (!texture || texture->GetWidth() != side) {
        World::DestroyImmediate(texture);
        texture = &World::CreateAsset<RenderTexture>(side, side);
        element.InvalidateMesh();
    }
    camera.target = texture;
    // The picture fills the whole square, while the proportions come from the element: 400 x 200
    // gives 2. The quad in Show stretches the square back to that shape.
    const Rect viewport = std::exchange(camera.viewport, {0, 0, 1, 1});
    const std::optional<float> aspect = std::exchange(camera.aspect, size.width / size.height);
    auto* renderer = drawing.ShowOwnValues();
    std::vector<Ref<Material>> hidden;
    // Without its materials the quad isn't drawn, so the picture can't contain itself. The second
    // swap puts them back.
    if (renderer)
        hidden.swap(renderer->materials);
    try {
        if (Window::isWatched)
            camera.Render();
    } catch (...) { // What follows must be done in any case.
        Log::Exception(element.GetName());
    }
    if (renderer)
        hidden.swap(renderer->materials);
    camera.viewport = viewport;
    camera.aspect = aspect;
    return Window::isWatched;
}

void UICameraPicture::Show(UIClipper::ClipStatus status, Shader* shader, Material* material)
{
    if (!texture || !drawing.CanBeSeen(status)) {
        drawing.End();
        return;
    }
    Mesh& mesh = drawing.Begin();
    if (material) {
        material->SetTexture("_MainTex", texture);
        drawing.ShowOwnValues()->SetMaterial(material);
    } else {
        drawing.ShowMaterial({.source = shader, .texture = texture});
    }
    const Size size = element.GetRenderSize();
    // The mesh is built around the pivot: 200 x 100 with a pivot of (0.5, 0.5) runs from (-100,
    // -50) to (100, 50).
    const Vector2 corner{-element.GetPivot().x * size.width, -element.GetPivot().y * size.height};
    const std::array<UIQuads::Line, 2> columns{{{corner.x, 0}, {corner.x + size.width, 1}}};
    const std::array<UIQuads::Line, 2> rows{{{corner.y, 0}, {corner.y + size.height, 1}}};
    UIQuads::Build(element, status, columns, rows).Write(mesh, Color::white * 0.5f);
}

void UICameraPicture::End()
{
    // The drawing goes first, as it still shows the texture that is destroyed next.
    drawing.ForceCleanup();
    World::DestroyImmediate(texture);
    texture = nullptr;
}
