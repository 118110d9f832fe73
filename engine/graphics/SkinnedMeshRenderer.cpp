/*
 * Works out where the bones put a mesh, for drawing, for its bounds and for copies of its bent
 * shape. GetPose makes one matrix per bind pose, relative to a frame that has the position and
 * rotation of the scene object but not its scale. Drawing gets these matrices as they are, while
 * Bake and BakeVertices run through Bend, which blends them for each vertex on the processor.
 * Meshes without sound weights have no pose and are treated as rigid.
 */
#include "engine/graphics/SkinnedMeshRenderer.h"

#include "engine/Transform.h"
#include "engine/graphics/Material.h"

const BonePose* SkinnedMeshRenderer::GetPose()
{
    const Mesh* shown = mesh;
    if (!shown || shown->GetSoundWeights().empty())
        return nullptr;
    const std::span<const BindPose> bindPoses = shown->GetBindPoses();
    const Transform& transform = GetTransform();
    // Scale is left out of the frame, so it ends up in the bone matrices instead, and baked
    // vertices come out with the scale already in them.
    pose.frame = Matrix4x4::FromPose(transform.GetPosition(), transform.GetRotation());
    pose.bonesPerVertex = quality == Quality::Auto ? 4 : int(quality);
    pose.bones.resize(bindPoses.size());
    const Matrix4x4 toFrame = Inverse(pose.frame);
    for (std::size_t i = 0; i < bindPoses.size(); ++i) {
        const Transform* bone = GetBone(i);
        // Without a bone, the bind pose is skipped too: the frame takes position and rotation away
        // again, and what remains is the mesh at its own scale.
        pose.bones[i] = toFrame * (bone ? bone->GetLocalToWorld() * bindPoses[i] : transform.GetLocalToWorld());
    }
    // The pose belongs to the renderer and is written over by the next call, so a caller must not
    // keep it as a snapshot.
    return &pose;
}

Bounds SkinnedMeshRenderer::GetBounds()
{
    const Mesh* shown = mesh;
    const Matrix4x4& own = GetTransform().GetLocalToWorld();
    // Fixed bounds spare the walk over all bones, but they are only as good as the box that was
    // set.
    if (localBounds && !updateWhenOffscreen) {
        const Transform* root = rootBone;
        return localBounds->Transformed(root ? root->GetLocalToWorld() : own);
    }
    if (!shown || shown->GetSoundWeights().empty())
        return Renderer::GetBounds();
    std::optional<Bounds> all;
    const std::span<const std::optional<Bounds>> boxes = shown->GetBoneBounds();
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        if (!boxes[i])
            continue;
        const Transform* bone = GetBone(i);
        // Each box is in the space of its bone. If the bone is missing, the inverse bind pose
        // brings the box back to the space of the mesh, where the renderer's own matrix applies.
        const Bounds box = boxes[i]->Transformed(bone ? bone->GetLocalToWorld() : own * Inverse(shown->GetBindPoses()[i]));
        if (all)
            all->Encapsulate(box);
        else
            all = box;
    }
    // If no bone has a box, the result is a box without size at the object's position.
    return all.value_or(Bounds{GetTransform().GetPosition(), {}});
}

/// Hands each vertex with its number, and the matrix that bends it, to the visitor.
template<class Visitor>
void SkinnedMeshRenderer::Bend(const Mesh& shown, Visitor visitor)
{
    const BonePose* bent = GetPose();
    const std::span<const BoneWeight> weights = shown.GetSoundWeights();
    // Used for each vertex if there is no pose. It holds the scale alone, so that rigid meshes are
    // baked in the same coordinates as bent ones.
    const Matrix4x4 still = Matrix4x4::FromPose({}, Quaternion::identity, GetTransform().GetWorldScale());
    for (std::size_t vertex = 0; vertex < shown.GetVertices().size(); ++vertex) {
        Matrix4x4 matrix = still;
        if (bent) {
            const BoneWeight& weight = weights[vertex];
            float sum = 0;
            // Leaving out bones would shrink the vertex towards the origin, so the weights that
            // count are brought back to a sum of 1. With two bones, 0.5, 0.3 and 0.2 become 0.5 /
            // 0.8 = 0.625 and 0.375.
            for (int i = 0; i < bent->bonesPerVertex; ++i)
                sum += weight.weights[i];
            matrix.elements.fill(0);
            for (int i = 0; i < bent->bonesPerVertex; ++i) {
                // A vertex whose counted weights are all 0 follows its first bone entirely, which
                // also avoids dividing by 0.
                const float share = sum > 0 ? weight.weights[i] / sum : i == 0 ? 1 : 0;
                // The test for a share comes first, so the bone number of an unused weight is not
                // looked up.
                for (std::size_t element = 0; share > 0 && element < 16; ++element)
                    matrix.elements[element] += bent->bones[weight.bones[i]].elements[element] * share;
            }
        }
        visitor(vertex, matrix);
    }
}

void SkinnedMeshRenderer::Bake(Mesh& target)
{
    // The target is emptied before the source is read, so it has to be a different mesh. If there
    // is nothing to show, it stays empty.
    target.Clear();
    const Mesh* shown = mesh;
    if (!shown)
        return;
    std::vector<Vector3> vertices(shown->GetVertices().begin(), shown->GetVertices().end());
    std::vector<Vector3> normals(shown->GetNormals().begin(), shown->GetNormals().end());
    // Normals are bent only if there is one for each vertex; otherwise the lambda would reach past
    // their end.
    const bool hasNormals = normals.size() == vertices.size();
    Bend(*shown, [&](std::size_t vertex, const Matrix4x4& matrix) {
        vertices[vertex] = matrix.TransformPoint(vertices[vertex]);
        if (hasNormals)
            normals[vertex] = Normalize(matrix.TransformDirection(normals[vertex]));
    });
    target.SetVertices(vertices);
    target.SetNormals(normals);
    target.SetColors(shown->GetColors());
    target.SetUvs(shown->GetUvs());
    target.SetUvs2(shown->GetUvs2());
    // A part that can't be drawn gets an empty list rather than being left out, so that the
    // numbers of the parts still match those of the materials.
    for (std::size_t part = 0; part < shown->GetPartCount(); ++part)
        target.SetTriangles(shown->CanDraw(part) ? shown->GetTriangles(part) : std::span<const int>(), part);
}

void SkinnedMeshRenderer::BakeVertices(std::vector<Vector3>& vertices)
{
    vertices.clear();
    const Mesh* shown = mesh;
    if (!shown)
        return;
    vertices.assign(shown->GetVertices().begin(), shown->GetVertices().end());
    Bend(*shown, [&](std::size_t vertex, const Matrix4x4& matrix) { vertices[vertex] = matrix.TransformPoint(vertices[vertex]); });
}

#include "engine/graphics/SkinnedMeshRenderer.described.h"
