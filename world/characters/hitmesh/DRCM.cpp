/*
 * Finds where rays, moving balls, spheres and boxes meet the triangles of a mesh as it is posed
 * now. A query first tries the renderer's bounds, then poses the mesh, is carried into the
 * renderer's frame, and visits the triangles there; MakeHit brings a contact back into the world.
 * The steps of a cast share toProcess, contacts, frame and what was asked, so one cast has to end
 * before the next begins on the same object. Tags go by triangle number, counted on through all
 * parts of the mesh, and setup fails unless there is one for each.
 */
#include "world/characters/hitmesh/DRCM.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"
#include "world/characters/hitmesh/DRCS.h"

// ---- Setting up

void DRCM::WhenStarted()
{
    // Initialize may have set it up already. A setup that fails leaves the flag false, and then
    // the object is not added to DRCS here.
    if (!initialized)
        Initialization();
    if (!initialized)
        return;
    DRCS::Add(*this);
    triangles.Reserve(trianglesTags.size()); // Now, and not when somebody aims at it.
    // A ray keeps one contact at most, so this is enough for it. Balls may make the list grow.
    contacts.reserve(1);
}

void DRCM::WhenDestroyed()
{
    DRCS::Remove(*this);
}

void DRCM::Initialize(Renderer& renderer, Transform& root, Mesh* otherMesh)
{
    renderComponent = &renderer;
    rootTransform = &root;
    LODMesh = otherMesh;
    useLODMesh = otherMesh != nullptr;
    PosedTriangles all;
    if (const Mesh* mesh = GetCollisionMesh())
        all.Take(*mesh);
    // Initialization compares the number of tags with the mesh, so they are laid out first. Tags
    // from before are lost.
    trianglesTags.assign(all.GetCount(), 0);
    Initialization();
}

void DRCM::Initialization()
{
    // Cleared first, so that each early return below leaves the object unusable, even if an
    // earlier setup went well.
    initialized = false;
    triangles.Clear();
    ResetTransformed();
    if (const std::string_view mistake = FindMistake(); !mistake.empty())
        return LogError(mistake);
    if (!rootTransform)
        return LogError("DRCS.EXCEPTION: object: 'Root Transform' is missing!");
    if (useLODMesh && !LODMesh)
        return LogError("DRCS.EXCEPTION: LOD Mesh is missing!");
    // Counts parts that can't be drawn too, as GetCorners does when it numbers triangles. Parts
    // with 30 and 12 indices need 10 + 4 = 14 tags; without a mesh the count is 0.
    std::size_t count = 0;
    const Mesh* mesh = GetCollisionMesh();
    for (std::size_t part = 0; mesh && part < mesh->GetPartCount(); ++part)
        count += mesh->GetTriangles(part).size() / 3;
    if (trianglesTags.size() != count)
        return LogError(fmt::format("DRCS.EXCEPTION: Tags count does not match triangles count: {} ||| {}", trianglesTags.size(), count));
    initialized = true;
}

void DRCM::LogError(std::string_view mistake) const
{
    std::string text(mistake);
    // Adds the way up to the root, so that the object can be found in the scene: Head under Body
    // ends the text with "Head < Body".
    for (const Transform* place = &GetTransform(); place; place = place->GetParent())
        text += (place == &GetTransform() ? " " : " < ") + place->GetName();
    Log::Error(text);
}

// ---- The mesh

Mesh* DRCM::GetCollisionMesh() const
{
    // The flag decides alone: if it is set and LODMesh is null, the answer is null and not the
    // renderer's mesh.
    return useLODMesh ? LODMesh.Get() : renderComponent ? renderComponent->GetMesh() : nullptr;
}

// Empty for a negative number, one past the end, or a triangle in a part that can't be drawn.
// Callers must check before they index it.
std::span<const int> DRCM::GetCorners(int triangle) const
{
    const Mesh* mesh = GetCollisionMesh();
    std::size_t first = static_cast<std::size_t>(triangle) * 3;
    for (std::size_t part = 0; mesh && triangle >= 0 && part < mesh->GetPartCount(); ++part) {
        const std::span<const int> indices = mesh->GetTriangles(part);
        if (first < indices.size())
            return mesh->CanDraw(part) ? indices.subspan(first, 3) : std::span<const int>();
        // What remains is the place within the next part. With parts of 30 and 12 indices,
        // triangle 11 starts at 33, which becomes 3 in the second part.
        first -= indices.size();
    }
    return {};
}

// A negative number becomes a huge one in the cast, so it gets 0 like one past the end.
std::int32_t DRCM::GetTag(int triangle) const
{
    // The mesh may be another by now.
    return static_cast<std::size_t>(triangle) < trianglesTags.size() ? trianglesTags[triangle] : 0;
}

// Leaves out the scale, so lengths in this frame are those of the world. That is why radii and
// distances are used in it unchanged.
Matrix4x4 DRCM::GetFrame() const
{
    const Transform& transform = renderComponent->GetTransform();
    return Matrix4x4::FromPose(transform.GetPosition(), transform.GetRotation());
}

// The frame is kept together with the vertices it belongs to. MakeHit uses this one, so a hit
// still fits the pose if the renderer moves before the result is fetched.
void DRCM::Pose()
{
    TransformVertices();
    frame = GetFrame();
}

// Reads the mesh's own vertices, not the posed ones that the casts use.
Triangle DRCM::GetTriangle(int triangle) const
{
    Triangle corners;
    const std::span<const int> indices = GetCorners(triangle);
    for (std::size_t i = 0; i < indices.size(); ++i)
        corners[i] = GetCollisionMesh()->GetVertices()[indices[i]];
    return corners;
}

DRCTriangles DRCM::GetTrianglesFromTag(int tag) const
{
    DRCTriangles found;
    const Mesh* mesh = GetCollisionMesh();
    for (std::size_t triangle = 0; triangle < trianglesTags.size(); ++triangle) {
        const std::span<const int> corners = GetCorners(static_cast<int>(triangle));
        // The whole value must be equal: asking for 1 passes over a triangle tagged 3.
        if (trianglesTags[triangle] != tag || corners.empty())
            continue;
        for (const Vector3 corner : GetTriangle(static_cast<int>(triangle))) {
            // Triangles share no corners here, so the indices just count up: the second one found
            // gets 3, 4 and 5.
            found.triangles.push_back(static_cast<int>(found.vertices.size()));
            found.vertices.push_back(corner);
        }
        for (const int vertex : corners) {
            // Uvs and normals are taken only if the mesh has one for each vertex; otherwise their
            // list stays empty.
            if (mesh->GetUvs().size() == mesh->GetVertices().size())
                found.uvs.push_back(mesh->GetUvs()[vertex]);
            if (mesh->GetNormals().size() == mesh->GetVertices().size())
                found.normals.push_back(mesh->GetNormals()[vertex]);
        }
    }
    return found;
}

// ---- Rays and balls

DRCHitInfo DRCM::MakeHit(const Contact& contact)
{
    DRCHitInfo hit;
    hit.hitObject = rootTransform ? &rootTransform->GetSceneObject() : nullptr;
    hit.hitObjectRenderer = renderComponent;
    hit.shapeTransform = rootTransform;
    hit.hitDistance = contact.distance;
    hit.triangleIndex = contact.triangle;
    hit.drcTag = GetTag(contact.triangle);
    hit.drcTagName = DRCS::GetTagNamesFromFlags(hit.drcTag);
    hit.hitObjectType = GetObjectType();
    hit.drcmObject = this;

    // The posed triangle gives the normal and the weights, and the mesh gives the uvs. Both go by
    // the same triangle number, and the contact must come from the latest Pose.
    const Triangle& triangle = triangles.Get(contact.triangle);
    hit.hitPoint = frame.TransformPoint(contact.point);
    hit.hitNormal = frame.TransformDirection(GetNormal(triangle));
    hit.barycentricCoordinate = Barycentric(triangle, contact.point);
    const std::span<const int> corners = GetCorners(contact.triangle);
    const std::span<const Vector2> uvs = GetCollisionMesh() ? GetCollisionMesh()->GetUvs() : std::span<const Vector2>();
    const auto [a, b, c] = hit.barycentricCoordinate;
    // Mixes the corners' uvs by the weights. Corners at (0, 0), (1, 0) and (0, 1) with weights
    // 0.5, 0.25 and 0.25 give (0.25, 0.25).
    if (!corners.empty() && uvs.size() == GetCollisionMesh()->GetVertices().size())
        hit.textureCoordinates = uvs[corners[0]] * a + uvs[corners[1]] * b + uvs[corners[2]] * c;
    return hit;
}

bool DRCM::TakeNearest(DRCHitInfo& hit)
{
    hit = {};
    // Taking the result uses it up: a second call without a new cast gives an empty hit and false.
    // Of contacts equally far away, the first one found wins.
    if (std::exchange(toProcess, false) && !contacts.empty())
        hit = MakeHit(*std::ranges::min_element(contacts, {}, &Contact::distance));
    return hit.drcmObject;
}

bool DRCM::RayCast(const Ray& ray, float distance, DRCHitInfo& hit)
{
    PreProcessRCMT(ray, distance);
    RayCastRCMT();
    return PostProcessRCMT(hit);
}

void DRCM::PreProcessRCMT(const Ray& ray, float distance)
{
    // With this cleared, an early return makes the later steps do nothing, and contacts left from
    // the last cast are not taken for new ones.
    toProcess = false;
    if (!CanBeHit())
        return;
    if (aabbIntersectionTest) {
        const auto entry = renderComponent->GetBounds().Intersect(ray);
        if (!entry || *entry > distance)
            return;
    }
    Pose();
    // Moving the one ray into the frame saves moving every triangle into the world.
    const Matrix4x4 toFrame = Inverse(frame);
    askedRay = {toFrame.TransformPoint(ray.origin), toFrame.TransformDirection(ray.direction)};
    toProcess = true;
}

void DRCM::RayCastRCMT()
{
    if (!toProcess)
        return;
    contacts.clear();
    Contact nearest;
    // Grows stricter as the search goes on, since it looks at the nearest contact so far. After a
    // hit at 4, a box that the ray enters at 6 is skipped with all it holds.
    const auto canMatter = [&](const Bounds& box) {
        const auto entry = box.Intersect(askedRay);
        return entry && *entry < nearest.distance;
    };
    triangles.Visit(canMatter, [&](int i, const Triangle& triangle) {
        const auto distance = RayTriangleIntersect(askedRay, triangle);
        // A passable triangle never becomes the nearest, so the ray goes on to what lies behind
        // it.
        if (distance && *distance < nearest.distance && GetTag(i) != passableTag)
            nearest = {i, askedRay.GetPoint(*distance), *distance};
        return true;
    });
    if (nearest.IsHit())
        contacts.push_back(nearest);
    toProcess = nearest.IsHit();
}

bool DRCM::SphereCast(float radius, Vector3 from, Vector3 to, DRCHitInfo& hit)
{
    PreProcessSCMT(radius, from, to);
    SphereCastMT();
    return PostProcessSCMT(hit);
}

bool DRCM::SphereCast(float radius, Vector3 from, Vector3 to, bool firstHitOnly, DRCHitInfo& hit, std::vector<DRCHitInfo>& hits)
{
    hits.clear();
    PreProcessSCMT(radius, from, to);
    FindContacts(firstHitOnly);
    // This has to come before TakeNearest, which clears toProcess. The hits stand in the order of
    // the visit, not by distance.
    for (std::size_t i = 0; toProcess && i < contacts.size(); ++i)
        hits.push_back(MakeHit(contacts[i]));
    return TakeNearest(hit);
}

void DRCM::PreProcessSCMT(float radius, Vector3 from, Vector3 to)
{
    toProcess = false;
    if (!CanBeHit() || !IsActiveAndEnabled())
        return;
    if (aabbIntersectionTest && !AABBSweptSphereIntersect(radius, from, to, renderComponent->GetBounds()))
        return;
    Pose();
    const Matrix4x4 toFrame = Inverse(frame);
    askedRadius = radius;
    askedFrom = toFrame.TransformPoint(from);
    askedTo = toFrame.TransformPoint(to);
    toProcess = true;
}

void DRCM::FindContacts(bool firstHitOnly)
{
    if (!toProcess)
        return;
    contacts.clear();
    // A box that is turned down takes its triangles with it, so this reach must not be less than
    // the distance at which the triangle test still finds a touch.
    const float reach = GetTouchDistance(askedRadius);
    const auto canMatter = [&](const Bounds& box) { return AABBSweptSphereIntersect(reach, askedFrom, askedTo, box).has_value(); };
    triangles.Visit(canMatter, [&](int i, const Triangle& triangle) {
        const auto contact = SweptSphereTriangleIntersect(askedRadius, askedFrom, askedTo, triangle);
        if (contact && GetTag(i) != passableTag)
            contacts.push_back({i, contact->point, contact->distance});
        // Ends the visit at the first contact found, which need not be the nearest. Passable
        // triangles add none and so don't end it.
        return !firstHitOnly || contacts.empty();
    });
    toProcess = !contacts.empty();
}

// Looks for both in one visit, and either may hit without the other. It keeps its contacts to
// itself, but poses the mesh anew, which replaces the frame of a cast that is still under way.
bool DRCM::RaySphereCast(const Ray& ray, float distance, float radius, DRCHitInfo& rayHit, DRCHitInfo& sphereHit)
{
    rayHit = sphereHit = {};
    if (!CanBeHit() || !IsActiveAndEnabled())
        return false;
    // Only the way through the box around the mesh counts.
    float begin = 0, end = distance;
    if (aabbIntersectionTest) {
        Bounds box = renderComponent->GetBounds();
        // Grown by the radius, because the ball can touch the mesh while its centre passes beside
        // the box.
        box.extents += Vector3::one * radius;
        const auto entry = box.Intersect(ray);
        if (!entry || *entry > distance)
            return false;
        begin = *entry;
        // No way through a box is longer than its diagonal. Entered at 8 with a diagonal of 3 and
        // a distance of 50, only the stretch from 8 to 11 is searched.
        end = std::min(distance, begin + Length(box.GetSize()));
    }
    Pose();
    const Matrix4x4 toFrame = Inverse(frame);
    const Ray asked{toFrame.TransformPoint(ray.origin), toFrame.TransformDirection(ray.direction)};
    const Vector3 from = asked.GetPoint(begin), to = asked.GetPoint(end);
    Bounds way = Bounds::Around(std::array{from, to});
    way.extents += Vector3::one * radius;

    Contact ofRay, ofSphere;
    triangles.Visit([&](const Bounds& box) { return box.Intersects(way); },
                    [&](int i, const Triangle& triangle) {
                        if (!Bounds::Around(triangle).Intersects(way))
                            return true;
                        if (const auto met = RayTriangleIntersect(asked, triangle); met && *met < ofRay.distance)
                            ofRay = {i, asked.GetPoint(*met), *met};
                        const auto touched = SweptSphereTriangleIntersect(radius, from, to, triangle);
                        // A triangle touched at the very start replaces whatever was found before,
                        // so among several of those the last one visited stays.
                        if (touched && (touched->distance == 0 || touched->distance < ofSphere.distance))
                            ofSphere = {i, touched->point, touched->distance};
                        return true;
                    });
    if (ofRay.IsHit())
        rayHit = MakeHit(ofRay);
    if (ofSphere.IsHit()) {
        // The ball set out from the beginning of the stretch, while the ray was measured from its
        // origin. With a stretch that begins at 8, a touch after 1.5 becomes 9.5.
        ofSphere.distance += begin;
        sphereHit = MakeHit(ofSphere);
    }
    return ofRay.IsHit() || ofSphere.IsHit();
}

// ---- Overlaps

bool DRCM::OverlapSphere(Vector3 center, float radius, bool includeExcludedObjects, bool testTriangleMesh)
{
    if (!initialized || !renderComponent || !IsActiveAndEnabled() || (excludeFromSystem && !includeExcludedObjects))
        return false;
    if (Distance(renderComponent->GetBounds().GetClosestPoint(center), center) > radius)
        return false;
    // Here the bounds alone decide, so the answer can be true though no triangle is near.
    if (!testTriangleMesh)
        return true;
    ResetTransformed();
    Pose();
    const Vector3 asked = Inverse(frame).TransformPoint(center);
    bool isWithin = false;
    triangles.Visit([&](const Bounds& box) { return Distance(box.GetClosestPoint(asked), asked) <= radius; },
                    [&](int, const Triangle& triangle) {
                        // Each visit overwrites the answer, so the visit must stop at the first
                        // touch, or a later triangle would undo it.
                        isWithin = Distance(ClosestPointToTriangle(asked, triangle), asked) <= radius;
                        return !isWithin;
                    });
    return isWithin;
}

bool DRCM::OverlapBox(const OBB& box, bool includeExcludedObjects, bool testTriangleMesh)
{
    if (!initialized || !renderComponent || !IsActiveAndEnabled() || (excludeFromSystem && !includeExcludedObjects))
        return false;
    const Bounds bounds = renderComponent->GetBounds();
    if (!OverlapOBBOBB({.c = bounds.center, .e = bounds.extents}, box))
        return false;
    if (!testTriangleMesh)
        return true;
    ResetTransformed();
    Pose();
    // Read from right to left: out of the mesh's frame into the world, then into the space of the
    // box. There the box lies along the axes around zero, so its half sizes alone describe it.
    const Matrix4x4 toBox = Inverse(Matrix4x4::FromPose(box.c, Quaternion::LookRotation(box.d[2], box.d[1]))) * frame;
    const Bounds within{{}, box.e};
    bool isWithin = false;
    triangles.Visit([&](const Bounds& some) { return some.Transformed(toBox).Intersects(within); },
                    [&](int, const Triangle& triangle) {
                        const auto [a, b, c] = triangle;
                        isWithin =
                            AABBIntersectTriangle(within, {toBox.TransformPoint(a), toBox.TransformPoint(b), toBox.TransformPoint(c)});
                        // Stops at the first triangle that touches, which also keeps the answer
                        // from being overwritten.
                        return !isWithin;
                    });
    return isWithin;
}

#include "world/characters/hitmesh/DRCM.described.h"
