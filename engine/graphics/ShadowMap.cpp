#include "engine/graphics/ShadowMap.h"

#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/ShaderProgram.h"
#include "engine/graphics/Texture.h"

namespace
{

constexpr std::string_view vertexSource = R"(
void main()
{
    gl_Position = WorldToClip * ObjectToWorld * vec4(Position, 1);
}
)";

/// Only distances are drawn: once without the backs of triangles, once with them.
const ShaderRegistration shadow({
    .name = "Shadow",
    .passes = {{.vertexSource = vertexSource, .fragmentSource = "void main() {}"},
               {.vertexSource = vertexSource, .fragmentSource = "void main() {}", .showsBackFaces = true}},
});

/// How far from a thing in the picture its shadow may come, in metres.
constexpr float reachToSun = 500;

struct Caster {
    Renderer* renderer;
    Bounds bounds;
    const BonePose* pose = nullptr; ///< worked out when it is first drawn
};
std::vector<Caster> casters; ///< Kept for its memory alone.

void FindCasters(int layers)
{
    casters.clear();
    for (Renderer* renderer : Renderer::GetEnabled()) {
        if (renderer->GetCastShadows() && (layers >> renderer->GetSceneObject().GetLayer() & 1) && renderer->GetMesh())
            casters.push_back({renderer, renderer->GetBounds()});
    }
}

RenderTexture& GetMap(const Light& sun)
{
    using enum Light::ShadowResolution;
    const Light::ShadowResolution wanted = sun.shadowResolution;
    const int side = wanted == Low ? 512 : wanted == Medium ? 1024 : wanted == VeryHigh ? 4096 : 2048;
    static Ref<RenderTexture> map;
    if (map && map->GetWidth() == side && map->GetDriverObject())
        return *map;
    World::Destroy(map);
    map = &World::CreateAsset<RenderTexture>(side, side, RenderTexture::Content::Distances);
    return *map;
}

/// A ball around what the camera sees between two distances.
struct Ball {
    Vector3 center;
    float radius = 0;
};

/// The smallest one. It keeps its size while the camera turns.
Ball GetBallAround(const Camera& camera, float near, float far)
{
    const auto getSize = [&](float distance) {
        return Distance(camera.ViewportToWorld({0.5f, 0.5f, distance}), camera.ViewportToWorld({0, 0, distance}));
    };
    const float length = far - near, nearSize = getSize(near), farSize = getSize(far);
    // Where the corners at both ends are as far away, or in the middle of the far end if that is larger than all the rest.
    const float way = std::clamp((length + (farSize * farSize - nearSize * nearSize) / length) / 2, 0.f, length);
    const float radius = std::max(std::hypot(way, nearSize), std::hypot(length - way, farSize));
    // Rounding errors would make edges flicker.
    return {camera.ViewportToWorld({0.5f, 0.5f, near + way}), std::ceil(radius * 64) / 64};
}

void DrawCasters(const std::array<Plane, 6>& planes)
{
    static Ref<Material> material;
    if (!material)
        material = &World::CreateAsset<Material>(*Shader::Find("Shadow"));
    static const ShaderValues nothing;
    static const PropertyId dissolved("_DissolveValue"); // Of things that vanish bit by bit: their shadows go at half time.
    for (auto& [renderer, bounds, pose] : casters) {
        if (!bounds.IsVisible(planes))
            continue;
        Mesh& mesh = *renderer->GetMesh();
        if (!pose)
            pose = renderer->GetPose();
        if (pose)
            Drawing::SetPose(*pose);
        const std::size_t pass = renderer->shadowCastingMode == Renderer::ShadowCastingMode::TwoSided ? 1 : 0;
        for (std::size_t part = 0; part < renderer->materials.size(); ++part) {
            const Material* shown = renderer->materials[part];
            if (!shown || shown->GetQueue() > lastOpaqueQueue || shown->GetFloat(dissolved) > 0.5f || !mesh.CanDraw(part))
                continue;
            Drawing::Triangles({&mesh.GetBuffer(), mesh.GetFirstIndex(part), mesh.GetTriangles(part).size(), material, &nothing,
                                pose ? pose->frame : renderer->GetTransform().GetLocalToWorld(), pose},
                               pass);
        }
    }
}

} // namespace

void ShadowMap::Draw(const Camera& camera, const Light& sun, float distance, CameraBlock& block)
{
    FindCasters(camera.cullingMask & sun.cullingMask);
    RenderTexture& map = GetMap(sun);
    const float side = float(map.GetWidth()) / 2;
    Drawing::SetTarget(&map, {0, 0, side * 2, side * 2});
    Drawing::Clear(std::nullopt);
    const Quaternion rotation = sun.GetTransform().GetRotation();
    const float nearest = std::max(camera.nearClip, distance / 1000);
    float begin = camera.nearClip;
    std::array<float, CameraBlock::shadowSteps> ends{}, lift{};
    for (int step = 0; step < CameraBlock::shadowSteps; ++step) {
        // Steps that grow by the same factor are as fine everywhere in a perspective, but the first would be tiny: half way to equal ones.
        const float part = float(step + 1) / CameraBlock::shadowSteps;
        const float end = std::lerp(nearest * std::pow(distance / nearest, part), std::lerp(nearest, distance, part), 0.5f);
        const Ball ball = GetBallAround(camera, begin, end);
        begin = end;

        // It moves by whole pixels, or edges would flicker as the camera moves. Places at its rim are read with four pixels beside them.
        const float pixel = ball.radius * 2 / (side - 8), reach = pixel * side / 2;
        Vector3 place = Inverse(rotation) * ball.center;
        place = {std::round(place.x / pixel) * pixel, std::round(place.y / pixel) * pixel, place.z - ball.radius - reachToSun};
        const float depth = 2 * ball.radius + reachToSun;
        const Matrix4x4 toMap = Matrix4x4::Orthographic(-reach, reach, -reach, reach, 0, depth) *
                                Inverse(Matrix4x4::FromPose(rotation * place, rotation, {1, 1, -1}));

        Drawing::SetTarget(&map, {float(step % 2) * side, float(step / 2) * side, side, side});
        Drawing::SetView({.worldToClip = toMap});
        DrawCasters(GetFrustumPlanes(toMap));

        // From -1 to 1, to its quarter of the picture, from 0 to 1.
        const Vector3 quarter{0.25f + float(step % 2) / 2, 0.25f + float(step / 2) / 2, 0.5f - sun.shadowBias / depth};
        block.worldToShadow[step] = Matrix4x4::FromPose(quarter, Quaternion::identity, {0.25f, 0.25f, 0.5f}) * toMap;
        ends[step] = end;
        lift[step] = pixel * sun.shadowNormalBias;
    }
    block.shadowLift = {lift[0], lift[1], lift[2], lift[3]};
    block.shadowEnds = {ends[0], ends[1], ends[2], ends[3]};
    block.shadowRange = {10 / distance, std::clamp(sun.shadowStrength, 0.f, 1.f), 0, 0};
    ShaderProgram::SetShadows(map);
}
