/*
 * Changes the mesh that the text beside the component has made, late in the frame, and leaves the
 * layout alone. The fade rewrites only the alpha of the vertex colours, from their place within
 * BoundsElement. The morpher moves corners and texture coordinates of each letter together,
 * working from a stored copy of the untouched mesh. Both do nothing without a mesh.
 */
#include "ui/render/text/UITextMeshEffects.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

Mesh* FindMesh(const Component& component)
{
    const auto* filter = component.GetSceneObject().GetComponent<MeshFilter>();
    return filter ? filter->mesh.Get() : nullptr;
}

} // namespace

void UITextRectFade::EachFrameLate()
{
    Mesh* mesh = FindMesh(*this);
    if (!mesh || !BoundsElement)
        return;
    const float width = BoundsElement->GetRenderSize().width;
    const float left = BoundsElement->GetTransform().GetPosition().x - width / 2;
    static std::vector<Color> colors;
    colors.assign(mesh->GetColors().begin(), mesh->GetColors().end());
    const Matrix4x4 toWorld = GetTransform().GetLocalToWorld();
    for (std::size_t i = 0; i < colors.size(); ++i) {
        const float x = toWorld.TransformPoint(mesh->GetVertices()[i]).x - left;
        // With a width of 200 and a part of 0.1, a corner 10 from the edge gets 10 / 20 = 0.5. A
        // width or part of 0 means no fade and avoids the division.
        const auto fade = [width](float distance, float part) {
            return width > 0 && part > 0 ? std::clamp(distance / (width * part), 0.f, 1.f) : 1;
        };
        colors[i].a = fade(x, FadeWidthLeft) * fade(width - x, FadeWidthRight);
    }
    mesh->SetColors(colors);
}

void UITextBlockMorpher::EachFrameLate()
{
    Mesh* mesh = FindMesh(*this);
    if (!mesh || mesh->GetVertices().size() < 4)
        return;
    // If the mesh still holds what was written last, the originals stay. Taking them from it would
    // make the letters shrink further with each frame.
    if (!std::ranges::equal(mesh->GetVertices(), shownVertices)) { // The text has made it anew.
        originalVertices.assign(mesh->GetVertices().begin(), mesh->GetVertices().end());
        originalUV.assign(mesh->GetUvs().begin(), mesh->GetUvs().end());
    }
    const std::size_t count = originalVertices.size() / 4;
    // Letter i starts at morphFrequency * i and takes 1, so 11 letters at 0.1 end at 2. The check
    // for four vertices above keeps count - 1 from wrapping around.
    const float end = 1 + morphFrequency * float(count - 1);
    timer = std::clamp(timer + (dir ? speed : -speed) * Time::delta, 0.f, end);

    shownVertices = originalVertices;
    std::vector<Vector2> uvs = originalUV;
    for (std::size_t i = 0; i < count; ++i) {
        const float progress = std::clamp(timer - morphFrequency * float(i), 0.f, 1.f);
        const std::span<Vector3> corners = std::span(shownVertices).subspan(i * 4, 4);
        const std::span<Vector2> places = std::span(uvs).subspan(i * 4, 4);
        // Corners 0 and 1 are the upper ones, 0 and 3 the left ones. Moving the texture
        // coordinates by the same progress uncovers the glyph instead of squeezing it.
        if (type == MorphType::slideDown) {
            corners[2].y = corners[3].y = std::lerp(corners[0].y, corners[2].y, progress);
            places[0].y = places[1].y = std::lerp(places[2].y, places[0].y, progress);
            continue;
        }
        corners[1].x = corners[2].x = std::lerp(corners[0].x, corners[1].x, progress);
        if (type == MorphType::growRight)
            places[1].x = places[2].x = std::lerp(places[0].x, places[1].x, progress);
        else
            places[0].x = places[3].x = std::lerp(places[1].x, places[0].x, progress);
    }
    mesh->SetVertices(shownVertices);
    mesh->SetUvs(uvs);
    // The clamp makes timer hit either end exactly, so this comparison holds.
    if (timer == (dir ? end : 0))
        dir = !dir;
}

#include "ui/render/text/UITextMeshEffects.described.h"
