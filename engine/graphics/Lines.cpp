#include "engine/graphics/Lines.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Material.h"

namespace
{

constexpr float thickness = 2; ///< in pixels

struct Line {
    Vector3 from;
    Vector3 to;
    Color color;
};
Global<std::vector<Line>> lines;
Global<Ref<Material>> lineMaterial;

/// Four corners in the flat view of the target, unless the line lies behind the camera.
void AddCorners(const Line& line, const Matrix4x4& worldToClip, Vector2 pixels, std::vector<Vertex>& corners)
{
    Vector4 from = worldToClip * Vector4{line.from.x, line.from.y, line.from.z, 1};
    Vector4 to = worldToClip * Vector4{line.to.x, line.to.y, line.to.z, 1};
    // How far each end lies beyond the near end of the view, where the line is cut off.
    const float fromDepth = from.z + from.w, toDepth = to.z + to.w;
    if (fromDepth <= 0 && toDepth <= 0)
        return;
    const Vector4 cut = LerpUnclamped(from, to, fromDepth / (fromDepth - toDepth));
    if (fromDepth < 0)
        from = cut;
    else if (toDepth < 0)
        to = cut;

    const auto inView = [](Vector4 clip) { return Vector2{clip.x / clip.w / 2 + 0.5f, clip.y / clip.w / 2 + 0.5f}; };
    const Vector2 start = inView(from), end = inView(to);
    const Vector2 along = Normalize(Vector2{(end.x - start.x) * pixels.x, (end.y - start.y) * pixels.y}) * (thickness / 2);
    const Vector2 aside{-along.y / pixels.x, along.x / pixels.y};
    for (const Vector2 corner : {start - aside, start + aside, end + aside, end - aside})
        corners.push_back({.position = {corner.x, corner.y, 0}, .color = line.color});
}

} // namespace

void Lines::Draw(Vector3 from, Vector3 to, Color color)
{
    lines->push_back({from, to, color});
}

void Lines::Show(const Camera& camera)
{
    constexpr int usualLayer = 1; // Others are for what stands before the world, such as weapons and menus.
    if (lines->empty() || !(camera.cullingMask & usualLayer))
        return;
    if (!*lineMaterial)
        lineMaterial = &World::CreateAsset<Material>(*Shader::Find("Zub/Unlit/VertexColourAlpha"));
    const Rect pixels = camera.GetPixelRect();
    const Matrix4x4 worldToClip = camera.GetProjection() * camera.GetWorldToCamera();
    std::vector<Vertex> corners;
    for (const Line& line : *lines)
        AddCorners(line, worldToClip, pixels.GetSize(), corners);
    Drawing::SetTarget(camera.target, pixels);
    Drawing::SetFlatView();
    Drawing::Quads(corners, **lineMaterial);
}

void Lines::Forget()
{
    lines->clear();
}
