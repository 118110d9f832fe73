/*
 * Finds what a camera sees, sorts it and turns it into draw calls. Draw collects visible parts of
 * renderers as items, has the shadows drawn as far as those items need them, then sets target and
 * view, clears, and sends each call once for each enabled pass. Meshes that are dynamic and have
 * no pose are gathered in one shared stream, where neighbours with the same material and light
 * become a single call. The lists are shared by all cameras and filled anew for each, so one Draw
 * must end before another begins.
 */
#include "engine/graphics/DrawList.h"

#include "engine/SceneObject.h"
#include "engine/Transform.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Drawing.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Lighting.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/ShaderProgram.h"
#include "engine/graphics/Texture.h"

namespace
{

struct Item {
    int queue;
    int sortingOrder;
    float distance; ///< of the middle from the camera; negative where far things go first
    int hierarchyOrder;
    std::size_t part;

    Renderer* renderer;
    Mesh* mesh;
    Material* material;

    // The fields count in this order: distance matters only within one queue and sorting order,
    // and the hierarchy only at equal distance.
    bool operator<(const Item& other) const
    {
        return std::tie(queue, sortingOrder, distance, hierarchyOrder, part) <
               std::tie(other.queue, other.sortingOrder, other.distance, other.hierarchyOrder, other.part);
    }
};

// Kept from one picture to the next for their memory alone.
std::vector<Item> items;
std::vector<DrawCall> calls;
std::vector<Vertex> streamVertices;
std::vector<std::uint32_t> streamIndices;
VertexBuffer stream;
Lighting lighting;

Vector4 ToVector(Color color)
{
    return {color.r, color.g, color.b, color.a};
}

CameraBlock DescribeView(const Camera& camera)
{
    const Vector3 position = camera.GetTransform().GetPosition();
    CameraBlock block{.worldToClip = camera.GetProjection() * camera.GetWorldToCamera(),
                      .cameraPosition = {position.x, position.y, position.z, 1},
                      .fogColor = ToVector(RenderSettings::fogColor),
                      .fogRange = {}};
    // Holds the start and the inverse of the length, so that shaders needn't divide. Where start
    // and end are equal, the length counts as 0.001, which gives 1000 instead of infinity. Without
    // fog the range stays zero.
    if (RenderSettings::fog)
        block.fogRange = {RenderSettings::fogStart, 1 / std::max(RenderSettings::fogEnd - RenderSettings::fogStart, 0.001f), 0, 0};
    lighting.Begin(camera, block);
    return block;
}

bool IsLit(const Material& material)
{
    const Shader* shader = material.GetShader();
    return shader && shader->GetDefinition().isLit;
}

void Clear(const Camera& camera)
{
    using enum Camera::ClearFlags;
    if (camera.clearFlags == Skybox || camera.clearFlags == SolidColor) {
        Color color = camera.backgroundColor;
        if (const Shader::AlphaMeaning meaning = Shader::GetAlphaMeaning(); meaning != Shader::AlphaMeaning::Coverage)
            color.a = meaning == Shader::AlphaMeaning::Heat ? 0 : 1; // The sky is cold and far away.
        Drawing::Clear(color);
    } else if (camera.clearFlags == Depth)
        Drawing::Clear(std::nullopt);
}

/// Along which distances count. Nothing if they count in all directions.
std::optional<Vector3> GetSortAxis(const Camera& camera)
{
    using enum Camera::SortMode;
    if (camera.sortMode == CustomAxis)
        return camera.sortAxis;
    const bool isAlongView = camera.sortMode == Orthographic || (camera.sortMode == Default && camera.orthographic);
    return isAlongView ? std::optional(camera.GetTransform().GetForward()) : std::nullopt;
}

/// The distances of transparent things in one plane differ by rounding errors if it is turned: among them the hierarchy decides.
void SortWithinPlanes(float tolerance)
{
    // The items are already sorted by queue, so all from here on are transparent.
    auto first = std::ranges::upper_bound(items, lastOpaqueQueue, {}, &Item::queue);
    while (first != items.end()) {
        // A copy, because the sort below moves the items about while the group is still compared
        // with its first one.
        const Item plane = *first;
        const auto end = std::find_if(first, items.end(), [&](const Item& item) {
            // Compared with the first of the group, not with the neighbour, so that many small
            // steps can't add up to one large group. With a tolerance of 0.001, -5 and -4.9995
            // belong together, while -4.998 begins a new group.
            return item.queue != plane.queue || item.sortingOrder != plane.sortingOrder || item.distance > plane.distance + tolerance;
        });
        // With equal distances, the comparison goes on to the hierarchy and then to the part.
        std::for_each(first, end, [&](Item& item) { item.distance = plane.distance; });
        std::sort(first, end);
        first = end;
    }
}

/// Returns how far away, in metres along the view, something lies on which a shadow can fall.
float Collect(const Camera& camera)
{
    items.clear();
    float shadowReach = 0;
    const std::array<Plane, 6> planes = camera.GetPlanes();
    const Vector3 position = camera.GetTransform().GetPosition(), forward = camera.GetTransform().GetForward();
    const std::optional<Vector3> axis = GetSortAxis(camera);
    for (Renderer* renderer : Renderer::GetEnabled()) {
        // Shifts the bit of the layer to the lowest place. The default mask of -1 has every bit
        // set and so shows all layers.
        if (!(camera.cullingMask >> renderer->GetSceneObject().GetLayer() & 1) ||
            renderer->shadowCastingMode == Renderer::ShadowCastingMode::ShadowsOnly)
            continue;
        // Before mesh and bounds are asked for, so that whatever it changes in them counts for
        // this camera.
        renderer->FaceCamera(camera);
        Mesh* mesh = renderer->GetMesh();
        const Bounds bounds = renderer->GetBounds();
        if (!mesh || !bounds.IsVisible(planes))
            continue;
        const Vector3 offset = bounds.center - position;
        const float distance = (axis ? Dot(offset, *axis) : Length(offset)) + renderer->GetSortingBias();
        for (std::size_t part = 0; part < renderer->materials.size(); ++part) {
            Material* material = renderer->materials[part];
            if (!material || !mesh->CanDraw(part))
                continue;
            // Takes the far side of a sphere around the bounds: a middle 10 metres ahead with
            // extents of (3, 4, 0) reaches to 10 + 5 = 15.
            if (renderer->receiveShadows && IsLit(*material))
                shadowReach = std::max(shadowReach, Dot(offset, forward) + Length(bounds.extents));
            const int queue = material->GetQueue();
            // Opaque things go from near to far, transparent ones from far to near: distances of
            // 20 and 5 become -20 and -5, and the smaller number is drawn first.
            items.push_back({queue, renderer->sortingOrder, queue > lastOpaqueQueue ? -distance : distance,
                             renderer->GetTransform().GetHierarchyOrder(), part, renderer, mesh, material});
        }
    }
    // Their order is complete, so this is as stable as a stable sort, which would allocate memory each time.
    std::sort(items.begin(), items.end());
    SortWithinPlanes(camera.farClip * 1e-6f);
    return shadowReach;
}

/// Whether an item can be drawn by the call before it. Only dynamic meshes go into the stream.
bool CanJoin(const Item& item, const ObjectLight& light, const DrawCall& call)
{
    // Own values belong to one renderer and apply to a whole call, so items that have them stay
    // alone.
    return call.buffer == &stream && call.material == item.material && call.ownValues->IsEmpty() && item.renderer->ownValues.IsEmpty() &&
           call.light == light;
}

void MakeCalls()
{
    calls.clear();
    streamVertices.clear();
    streamIndices.clear();
    for (const Item& item : items) {
        const Matrix4x4& matrix = item.renderer->GetTransform().GetLocalToWorld();
        const ShaderValues& ownValues = item.renderer->ownValues;
        const ObjectLight light = IsLit(*item.material) ? lighting.GetLight(*item.renderer) : ObjectLight();
        // Comes before the question whether the mesh is dynamic: a posed mesh is drawn from its
        // own buffer, with the frame of the pose in place of the object's matrix.
        if (const BonePose* pose = item.renderer->GetPose()) {
            calls.push_back({&item.mesh->GetBuffer(), item.mesh->GetFirstIndex(item.part), item.mesh->GetTriangles(item.part).size(),
                             item.material, &ownValues, pose->frame, pose, light});
            continue;
        }
        if (!item.mesh->IsDynamic()) {
            calls.push_back({&item.mesh->GetBuffer(), item.mesh->GetFirstIndex(item.part), item.mesh->GetTriangles(item.part).size(),
                             item.material, &ownValues, matrix, nullptr, light});
            continue;
        }
        // Only the last call is looked at, so joining never changes the order of drawing. The new
        // call starts where the stream ends at the moment.
        if (calls.empty() || !CanJoin(item, light, calls.back()))
            calls.push_back({&stream, streamIndices.size(), 0, item.material, &ownValues, {}, nullptr, light});
        item.mesh->Append(item.part, matrix, streamVertices, streamIndices);
        // If a call starts at index 36 and its first item adds 12, the count is 12; another 6 from
        // a joined item make it 18.
        calls.back().indexCount = streamIndices.size() - calls.back().firstIndex;
    }
    // Filled once, after the last item and before any call is drawn. The calls hold only the
    // address of the stream and places in it, so they stay valid while the lists grow.
    if (!streamIndices.empty())
        stream.SetTriangles(streamVertices, streamIndices);
}

} // namespace

void DrawList::ClearScreen()
{
    Drawing::SetTarget(nullptr, {0, 0, float(Screen::width), float(Screen::height)});
    Drawing::Clear(Color::black);
}

void DrawList::Draw(const Camera& camera)
{
    CameraBlock view = DescribeView(camera);
    // Collect must run before MakeCalls, which reads its items. Target and view are set only after
    // the shadows, so that nothing done for them stays in force for the camera's picture.
    lighting.DrawShadows(camera, Collect(camera), view);
    Drawing::SetTarget(camera.target, camera.GetPixelRect());
    Drawing::SetView(view);
    Clear(camera);
    MakeCalls();
    for (const DrawCall& call : calls) {
        const Shader* shader = call.material->GetShader();
        // Once for each call, as all its passes share the pose.
        if (call.pose)
            Drawing::SetPose(*call.pose);
        for (std::size_t pass = 0; shader && pass < shader->GetDefinition().passes.size(); ++pass) {
            if (call.material->IsPassEnabled(shader->GetDefinition().passes[pass].name))
                Drawing::Triangles(call, pass);
        }
    }
}
