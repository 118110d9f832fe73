/*
 * Turns a particle system's particles and trails into one mesh in the renderer's local space,
 * rebuilt whenever FaceCamera is called with a camera. Look gathers what is common to the whole
 * picture, Sort settles the drawing order, AddPictures or AddMeshes fills the shared arrays in
 * built, and AddTrails appends the bands before the mesh takes them over. That order is binding:
 * the Add methods read built.order, and the trail indices are shifted by the vertices already
 * there. Since built serves all renderers, calls must not overlap, and nothing in it may be relied
 * on from one call to the next.
 */
#include "engine/particles/ParticleSystemRenderer.h"

#include <numeric>

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/graphics/Band.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/particles/ParticleRandom.h"
#include "engine/particles/ParticleSystem.h"

namespace
{

// Keys for ParticleRandom, which together with a particle's id name one draw. 205 is taken too, as
// GetPart draws with forFrame + 1, so a new purpose needs another number.
constexpr std::uint32_t forMesh = 200, forFlipU = 201, forFlipV = 202, forRow = 203, forFrame = 204;

/// What becomes the mesh. Kept for its memory alone.
struct Triangles {
    // Normals stay empty for pictures. With meshes they must be as many as the vertices.
    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uvs, uvs2;
    std::vector<Color> colors;
    std::vector<int> indices;
    // Empty means the system's own order, which spares an index list when nothing is sorted.
    std::vector<std::uint32_t> order; ///< of the particles
    Band trails;

    /// As many quads, whatever they were. Elements that stay aren't written twice.
    void Resize(std::size_t quads)
    {
        // Four corners and six indices make a quad, so 3 particles need 12 vertices and 18
        // indices. AddPictures then writes by position, while AddMeshes asks for 0 quads and
        // appends.
        vertices.resize(quads * 4);
        uvs.resize(quads * 4);
        colors.resize(quads * 4);
        indices.resize(quads * 6);
        // AddPictures writes neither of these two, so leftovers from another renderer would
        // otherwise reach the mesh.
        normals.clear();
        uvs2.clear();
    }
};
Triangles built;

struct Axes {
    Vector3 right;
    Vector3 up;
};

Axes GetAxes(Quaternion rotation)
{
    return {rotation * Vector3::right, rotation * Vector3::up};
}

/// Pictures turn clockwise about what they face.
Axes Turn(Axes axes, float angle)
{
    // The angle is in radians. Unturned pictures are spared the sine and cosine.
    if (angle == 0)
        return axes;
    const float cosine = std::cos(angle), sine = std::sin(angle);
    // At a quarter turn the cosine is 0 and the sine 1, so up becomes the old right and right
    // becomes the old down: clockwise for the viewer.
    return {axes.right * cosine - axes.up * sine, axes.right * sine + axes.up * cosine};
}

// Finds the part of the texture that a particle shows, from its age and from draws tied to its id.
// A flipped part has a negative width or height, so callers must take its edges as they come and
// not sort them.
Rect GetPart(const ParticleTextureSheet& sheet, const Particle& particle)
{
    Rect part{0, 0, 1, 1};
    if (!(int(sheet.uvChannelMask) & int(ParticleTextureSheet::Channels::UV0)))
        return part;
    const auto draw = [&](std::uint32_t purpose) { return ParticleRandom::Of(particle.id, purpose); };
    const int columns = std::max(sheet.numTilesX, 1), rows = std::max(sheet.numTilesY, 1);
    const bool isRow = sheet.animation == ParticleTextureSheet::Animation::SingleRow;
    // With a single row, the animation runs through that row's columns and the row itself is added
    // further down.
    const int frames = isRow ? columns : columns * rows;
    const float place = sheet.startFrame.Evaluate(0, draw(forFrame)) +
                        sheet.frameOverTime.Evaluate(particle.GetAge(), draw(forFrame + 1)) * float(sheet.cycleCount);
    // Whole cycles drop out here, so 2.25 and 0.25 show the same frame.
    const float share = place - std::floor(place);
    // A curve that ends at 1 ends with the last frame and not with the first.
    int frame = place > 0 && share == 0 ? frames - 1 : std::min(int(share * float(frames)), frames - 1);
    // Adding whole rows keeps frame % columns as the column and makes frame / columns the row.
    if (isRow)
        frame +=
            columns * (sheet.useRandomRow ? std::min(int(draw(forRow) * float(rows)), rows - 1) : std::clamp(sheet.rowIndex, 0, rows - 1));
    // Rows count from the top but texture coordinates from the bottom. With 4 columns and 2 rows,
    // frame 5 is column 1 of row 1 and gives x 0.25, y 0, width 0.25 and height 0.5.
    part = {float(frame % columns) / float(columns), 1 - float(frame / columns + 1) / float(rows), 1 / float(columns), 1 / float(rows)};
    // Starts at the right edge and runs back: x 0.25 with width 0.25 becomes x 0.5 with width
    // -0.25. flipU is thus the share of particles that are mirrored.
    if (draw(forFlipU) < sheet.flipU)
        part = {part.GetRight(), part.y, -part.width, part.height};
    if (draw(forFlipV) < sheet.flipV)
        part = {part.x, part.GetTop(), part.width, -part.height};
    return part;
}

} // namespace

/// What all particles have in common for one picture of a camera. Directions and places are in the world.
struct ParticleSystemRenderer::View {
    const Camera* camera;
    Vector3 place;
    Vector3 forward;
    Axes axes;    ///< of the camera
    float height; ///< of the view, one metre away or, in orthographic ones, everywhere
    Vector3 sizeScale;
    // Zero unless the same camera was the last one here and time has passed.
    Vector3 speed; ///< of the camera
    Matrix4x4 toLocal;
    Matrix4x4 simulationToWorld;
    Quaternion meshRotation; ///< and that of pictures, where it is the same for all
};

// Not const, as it remembers the camera and its place for the next speed. A second call for the
// same picture would find the camera unmoved and yield no speed, so call it once and pass the View
// on.
ParticleSystemRenderer::View ParticleSystemRenderer::Look(const Camera& camera, const ParticleSystem& system)
{
    const Transform& viewer = camera.GetTransform();
    View view{.camera = &camera,
              .place = viewer.GetPosition(),
              .forward = viewer.GetForward(),
              .axes = GetAxes(viewer.GetRotation()),
              .height = camera.orthographic ? camera.orthographicSize * 2 : 2 * std::tan(camera.fieldOfView / 2 * DegreesToRadians),
              .sizeScale = system.GetSizeScale(),
              .speed = {},
              .toLocal = Inverse(GetTransform().GetLocalToWorld()),
              .simulationToWorld = system.GetSimulationToWorld(),
              .meshRotation = viewer.GetRotation()};
    // After a change of camera, the way between the two would pass for a huge speed. Without the
    // check of delta, a paused game would divide by zero.
    if (lastCamera == &camera && Time::delta > 0)
        view.speed = (view.place - lastCameraPlace) / Time::delta;
    lastCamera = &camera;
    lastCameraPlace = view.place;
    // The other alignments keep the camera's rotation. Facing and Velocity replace it for each
    // particle, where the render mode heeds them.
    if (alignment == Alignment::World)
        view.meshRotation = {};
    else if (alignment == Alignment::Local)
        view.meshRotation = GetTransform().GetRotation();
    return view;
}

// Without particles and trails it empties the mesh and stops before any other work. The mesh is
// first created when there is something to show.
void ParticleSystemRenderer::FaceCamera(const Camera& camera)
{
    if (!particleSystem)
        particleSystem = GetSceneObject().GetComponent<ParticleSystem>();
    if (!particleSystem || (particleSystem->GetParticles().empty() && particleSystem->GetTrails().empty())) {
        // A mesh that is already empty is left untouched.
        if (mesh && !mesh->GetVertices().empty())
            mesh->Clear();
        return;
    }
    if (!mesh) {
        mesh = &World::CreateAsset<::Mesh>();
        mesh->MarkDynamic();
    }
    const ParticleSystem& system = *particleSystem;
    const View view = Look(camera, system);
    Sort(view, system);
    // Both start with built.Resize and so drop what the last renderer left. RenderMode::None goes
    // through AddPictures too, which then leaves no quads, so that trails can still be shown
    // alone.
    if (renderMode == RenderMode::Mesh)
        AddMeshes(view, system);
    else
        AddPictures(view, system);
    if (!system.GetTrails().empty())
        AddTrails(camera, system);
    // From here on, the four arrays passed count as spent. What is read afterwards is held apart
    // from them: the second coordinates, the normals and the trails' triangles.
    mesh->Exchange(built.vertices, built.uvs, built.colors, built.indices);
    mesh->SetUvs2(built.uvs2);
    mesh->SetNormals(built.normals);
    if (!system.GetTrails().empty()) {
        // AddTrails has already shifted these indices to the joint vertex list. The second part of
        // the mesh goes with the second material, hence exactly two materials.
        mesh->SetTriangles(built.trails.triangles, 1);
        materials.resize(2);
        materials[1] = trailMaterial;
    }
    PassCustomData(system);
}

/// What is first in the order is drawn first, and so lies behind the others.
void ParticleSystemRenderer::Sort(const View& view, const ParticleSystem& system) const
{
    const std::span<const Particle> particles = system.GetParticles();
    // Must happen even when nothing is sorted, as the list may still hold another renderer's
    // indices.
    built.order.clear();
    // The system's particles are taken to run from the oldest to the youngest, so drawing them as
    // they come puts the youngest in front, and reversing them the oldest.
    if (sortMode == SortMode::None || sortMode == SortMode::YoungestInFront)
        return;
    built.order.resize(particles.size());
    std::iota(built.order.begin(), built.order.end(), 0);
    if (sortMode == SortMode::OldestInFront) {
        std::ranges::reverse(built.order);
        return;
    }
    // Turning the one direction into simulation space saves transforming each particle. The
    // camera's place is left out, as it would shift all distances alike and not change their
    // order.
    const Vector3 forward = Inverse(view.simulationToWorld).TransformDirection(view.forward);
    std::ranges::sort(built.order, [&](std::uint32_t a, std::uint32_t b) {
        const float distanceA = Dot(particles[a].position, forward), distanceB = Dot(particles[b].position, forward);
        // Farthest first. Ties go by index, since this sort may swap equals and they would
        // flicker: distances 2, 5, 5 give the order 1, 2, 0.
        return distanceA != distanceB ? distanceA > distanceB : a < b;
    });
}

// Writes one quad per particle straight into its place in the arrays. Axes are found in the world,
// where camera and velocity are known, and then brought into local space.
void ParticleSystemRenderer::AddPictures(const View& view, const ParticleSystem& system) const
{
    const std::span<const Particle> particles = renderMode == RenderMode::None ? std::span<const Particle>() : system.GetParticles();
    built.Resize(particles.size());

    const Matrix4x4 simulationToLocal = view.toLocal * view.simulationToWorld;
    Axes shared = alignment == Alignment::View ? view.axes : GetAxes(view.meshRotation);
    if (renderMode == RenderMode::HorizontalBillboard)
        shared = {Vector3::right, Vector3::forward};
    else if (renderMode == RenderMode::VerticalBillboard)
        shared = {Normalize(Vector3{view.axes.right.x, 0, view.axes.right.z}), Vector3::up};
    // Only plain billboards heed Facing and Velocity. The horizontal and vertical ones keep the
    // shared axes, and stretched ones find their own below.
    const bool isFree = renderMode == RenderMode::Billboard;
    const auto findAxes = [&](const Particle& particle) {
        Axes axes = shared;
        // Looks from the camera to the particle, away from the viewer, just as the camera's own
        // forward does.
        if (isFree && alignment == Alignment::Facing)
            axes = GetAxes(Quaternion::LookRotation(view.simulationToWorld.TransformPoint(particle.position) - view.place, view.axes.up));
        else if (isFree && alignment == Alignment::Velocity)
            axes = GetAxes(Quaternion::LookRotation(view.simulationToWorld.TransformDirection(particle.velocity + particle.addedVelocity)));
        // Tilts about x and y are meant in the picture's own frame: the turn is worked out on unit
        // axes, and place then maps the result onto right, up and their cross product. Rotations
        // are kept in radians, but Euler takes degrees.
        if (particle.rotation.x != 0 || particle.rotation.y != 0) {
            const Quaternion turn = Quaternion::Euler(Vector3{particle.rotation.x, particle.rotation.y, 0} * RadiansToDegrees);
            const Vector3 forward = Cross(axes.right, axes.up);
            const auto place = [&](Vector3 v) { return axes.right * v.x + axes.up * v.y + forward * v.z; };
            axes = {place(turn * Vector3::right), place(turn * Vector3::up)};
        }
        // Comes last, so that z spins the picture within its tilted plane.
        return Turn(axes, particle.rotation.z);
    };
    // Most often all face the same way.
    const bool isUniform = !isFree || (alignment != Alignment::Facing && alignment != Alignment::Velocity);
    // Converted once for all, so that an untilted particle needs no more than Turn.
    const Axes sharedLocal{view.toLocal.TransformDirection(shared.right), view.toLocal.TransformDirection(shared.up)};
    const bool hasSheet = system.textureSheetAnimation.enabled;
    // A maximum of 10 view heights or more counts as no limit, which saves finding each distance.
    const bool isLimited = minParticleSize > 0 || maxParticleSize < 10;

    for (std::size_t i = 0; i < particles.size(); ++i) {
        const Particle& particle = particles[built.order.empty() ? i : built.order[i]];
        Vector3 size = Scale(system.GetSize(particle), view.sizeScale);
        if (isLimited) {
            // Depth along the view, not straight distance, as the view's height grows with depth.
            // In orthographic views it is the same everywhere, hence 1.
            const float distance =
                view.camera->orthographic ? 1 : Dot(view.simulationToWorld.TransformPoint(particle.position) - view.place, view.forward);
            // Particles at or behind the camera would give a height of zero or less. At a field of
            // view of 60 degrees and 2 metres away, the view is about 2.31 metres high, so a
            // maximum of 0.5 allows about 1.15.
            const float viewHeight = view.height * std::max(distance, 1e-3f), larger = std::max(size.x, size.y);
            // Both sides shrink or grow by one factor, which keeps the shape. The maximum is tried
            // first and so wins over a greater minimum. A size of zero stays zero and isn't
            // divided by.
            if (larger > maxParticleSize * viewHeight)
                size *= maxParticleSize * viewHeight / larger;
            else if (larger > 0 && larger < minParticleSize * viewHeight)
                size *= minParticleSize * viewHeight / larger;
        }
        Vector3 center = simulationToLocal.TransformPoint(particle.position);
        Vector3 right, up;
        // Stretched pictures ignore the particle's rotation, as the flight and the line of sight
        // settle both axes.
        if (renderMode == RenderMode::Stretch) {
            const Vector3 velocity = view.simulationToWorld.TransformDirection(particle.velocity + particle.addedVelocity);
            const Vector3 place = view.simulationToWorld.TransformPoint(particle.position);
            // A particle at rest has no direction to normalize, so it stands upright in the view.
            const Vector3 along = Length(velocity) > 1e-5f ? Normalize(velocity) : view.axes.up;
            const Vector3 line = view.camera->orthographic ? view.forward : place - view.place;
            // A height of 0.1 with lengthScale 2, plus a speed of 5 with velocityScale 0.1, gives
            // 0.2 + 0.5 = 0.7 metres. Of the camera's speed, only the part along the flight
            // counts.
            const float length =
                size.y * lengthScale + Length(velocity) * velocityScale + std::abs(Dot(view.speed, along)) * cameraVelocityScale;
            // Square to both the flight and the line of sight, so the picture is turned about its
            // flight to show its full width.
            right = view.toLocal.TransformDirection(Normalize(Cross(along, line)) * (size.x / 2));
            up = view.toLocal.TransformDirection(along * (length / 2));
            // Moves the middle back by half the length, which leaves the upper end at the
            // particle.
            center = center - up;
        } else {
            Axes axes = sharedLocal;
            if (!isUniform || particle.rotation.x != 0 || particle.rotation.y != 0) {
                axes = findAxes(particle);
                axes = {view.toLocal.TransformDirection(axes.right), view.toLocal.TransformDirection(axes.up)};
            } else {
                axes = Turn(axes, particle.rotation.z);
            }
            right = axes.right * (size.x / 2);
            up = axes.up * (size.y / 2);
        }
        // right and up are half the size, hence the 2: a pivot.x of 0.5 moves the picture by half
        // its width and puts its left edge on the particle.
        center += right * (pivot.x * 2) + up * (pivot.y * 2);

        Vector3* const vertices = built.vertices.data() + i * 4;
        // Lower left, upper left, upper right, lower right. The texture coordinates below must
        // keep the same order.
        vertices[0] = center - right - up;
        vertices[1] = center - right + up;
        vertices[2] = center + right + up;
        vertices[3] = center + right - up;
        Color* const colors = built.colors.data() + i * 4;
        colors[0] = colors[1] = colors[2] = colors[3] = system.GetColor(particle);
        const Rect part = hasSheet ? GetPart(system.textureSheetAnimation, particle) : Rect{0, 0, 1, 1};
        Vector2* const uvs = built.uvs.data() + i * 4;
        uvs[0] = {part.x, part.y};
        uvs[1] = {part.x, part.GetTop()};
        uvs[2] = {part.GetRight(), part.GetTop()};
        uvs[3] = {part.GetRight(), part.y};
        int* const indices = built.indices.data() + i * 6;
        const int first = int(i * 4);
        // Two triangles share the diagonal from corner 0 to corner 2: 0, 1, 2 and 0, 2, 3. For the
        // second quad these are 4, 5, 6 and 4, 6, 7.
        indices[0] = indices[3] = first;
        indices[1] = first + 1;
        indices[2] = indices[4] = first + 2;
        indices[5] = first + 3;
    }
}

// Copies a whole model into the arrays for each particle, already transformed, so the cost grows
// with particles times vertices. The limits on picture size don't apply here.
void ParticleSystemRenderer::AddMeshes(const View& view, const ParticleSystem& system) const
{
    built.Resize(0);
    if (meshes.empty())
        return;
    const std::span<const Particle> particles = system.GetParticles();
    for (std::size_t i = 0; i < particles.size(); ++i) {
        const Particle& particle = particles[built.order.empty() ? i : built.order[i]];
        // Drawn from the id, so sorting doesn't change a particle's model. Of 3 models, a draw of
        // 0.5 picks index 1, and the min below keeps a draw of 1 within the list.
        const auto choice = std::size_t(ParticleRandom::Of(particle.id, forMesh) * float(meshes.size()));
        const ::Mesh* model = meshes[std::min(choice, meshes.size() - 1)];
        if (!model || !model->CanDraw(0))
            continue;
        const Vector3 place = view.simulationToWorld.TransformPoint(particle.position);
        Quaternion rotation = view.meshRotation;
        if (alignment == Alignment::Facing)
            rotation = Quaternion::LookRotation(place - view.place, view.axes.up);
        else if (alignment == Alignment::Velocity)
            rotation = Quaternion::LookRotation(view.simulationToWorld.TransformDirection(particle.velocity + particle.addedVelocity));
        // The particle's own turn stands on the right and so applies first, about the model's own
        // axes.
        rotation = rotation * Quaternion::Euler(particle.rotation * RadiansToDegrees);
        const Vector3 size = Scale(system.GetSize(particle), view.sizeScale);
        // The pivot is scaled by the size and turned with the model, so it moves the model by a
        // share of its own extent.
        const Matrix4x4 matrix = view.toLocal * Matrix4x4::FromPose(place + rotation * Scale(pivot, size), rotation, size);

        // Taken before the vertices are added: after a first model of 24 vertices, the second
        // one's corner 0 becomes 24.
        const int first = int(built.vertices.size());
        const std::size_t count = model->GetVertices().size();
        for (const Vector3 vertex : model->GetVertices())
            built.vertices.push_back(matrix.TransformPoint(vertex));
        for (std::size_t vertex = 0; vertex < count; ++vertex) {
            // A model may lack normals or texture coordinates. Zeros fill the gaps, as the arrays
            // must stay as long as the vertices.
            built.normals.push_back(vertex < model->GetNormals().size()
                                        ? Normalize(view.toLocal.TransformDirection(rotation * model->GetNormals()[vertex]))
                                        : Vector3::zero);
            built.uvs.push_back(vertex < model->GetUvs().size() ? model->GetUvs()[vertex] : Vector2::zero);
        }
        built.colors.insert(built.colors.end(), count, system.GetColor(particle));
        for (const int corner : model->GetTriangles())
            built.indices.push_back(first + corner);
    }
}

// Must run after the particles are in built. It gathers the bands apart from them and then appends
// their vertices, while their indices stay in built.trails for the mesh's second part.
void ParticleSystemRenderer::AddTrails(const Camera& camera, const ParticleSystem& system) const
{
    static std::vector<BandPoint> path; // Kept for its memory alone.
    built.trails.Clear();
    const ParticleTrails& module = system.trails;
    const Matrix4x4& toWorld = system.GetTrailToWorld();
    for (const ParticleSystem::Trail& trail : system.GetTrails()) {
        // A single point makes no band, and it would divide by zero in the place below.
        if (!trail.isUsed || trail.points.size() < 2)
            continue;
        const Particle& particle = trail.particle;
        // One draw serves the colour and the width, along the whole trail.
        const float random = ParticleRandom::Of(particle.id, forMesh);
        Color color = module.colorOverLifetime.Evaluate(particle.GetAge(), random);
        if (module.inheritParticleColor)
            color = color * system.GetColor(particle);
        // Without the particle's size, widthOverTrail alone gives the width.
        const float width = module.sizeAffectsWidth ? system.GetSize(particle).x * system.GetSizeScale().x : 1;
        path.clear();
        for (std::size_t i = trail.points.size(); i-- > 0;) { // From the particle to the end.
            // The last point is the one at the particle. Of 5 points, index 4 gives place 0, index
            // 2 gives 0.5 and index 0 gives 1.
            const float place = 1 - float(i) / float(trail.points.size() - 1);
            path.push_back({toWorld.TransformPoint(trail.points[i].position), width * module.widthOverTrail.Evaluate(place, random),
                            color * module.colorOverTrail.Evaluate(place, random)});
        }
        built.trails.Add(path, module.textureMode, camera, GetTransform().GetLocalToWorld());
    }
    const int first = int(built.vertices.size());
    // Shifts them in place, so it may happen just once after each Clear.
    for (int& corner : built.trails.triangles)
        corner += first;
    // Resize and AddMeshes leave uvs2 empty, so this gives the particles the default value and the
    // later resize marks none but the bands.
    built.uvs2.resize(first);
    built.vertices.insert(built.vertices.end(), built.trails.vertices.begin(), built.trails.vertices.end());
    built.uvs.insert(built.uvs.end(), built.trails.uvs.begin(), built.trails.uvs.end());
    built.colors.insert(built.colors.end(), built.trails.colors.begin(), built.trails.colors.end());
    built.uvs2.resize(built.vertices.size(), {1, 0}); // Tells the shader that this is a band and no dot.
    // Bands have no normals of their own. Where models brought some, the list is filled up to the
    // number of vertices.
    if (!built.normals.empty())
        built.normals.resize(built.vertices.size());
}

// Evaluates the streams once for the whole system, by its time as a share of its duration, and not
// for each particle.
void ParticleSystemRenderer::PassCustomData(const ParticleSystem& system)
{
    if (!system.customData.enabled)
        return;
    static const std::array<PropertyId, 2> properties{"_CustomData1", "_CustomData2"};
    const float time = system.GetTime() / std::max(system.main.duration, 1e-5f);
    for (std::size_t i = 0; i < properties.size(); ++i) {
        const ParticleCustomData::Stream& stream = system.customData.streams[i];
        std::array<float, 4> values{};
        // The shader's vector has four places, so the count is held to that. With 2 components,
        // the last two stay 0.
        for (int component = 0; component < std::clamp(stream.componentCount, 0, 4); ++component)
            values[component] = stream.components[component].Evaluate(time, 0);
        if (stream.mode == ParticleCustomData::Mode::Vector)
            ownValues.SetVector(properties[i], {values[0], values[1], values[2], values[3]});
    }
}

void ParticleSystemRenderer::WhenDestroyed()
{
    // FaceCamera created this mesh for the renderer, so the renderer has to remove it as well.
    World::Destroy(mesh);
    Renderer::WhenDestroyed();
}

#include "engine/particles/ParticleSystemRenderer.described.h"
