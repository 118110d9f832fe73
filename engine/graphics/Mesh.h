// Mesh.h: triangles that the program makes and renderers show.
#pragma once

#include "engine/Object.h"
#include "engine/graphics/VertexBuffer.h"

/// Up to four bones that move a vertex, by their places among the bind poses, and how much each does. Weights count relative to their sum.
struct BoneWeight {
    REFLECTED(BoneWeight)

    std::array<std::int32_t, 4> bones{};
    std::array<float, 4> weights{};
};

/// Takes a mesh, as it lies at rest, into the coordinates of a bone. In files: the 16 numbers, column after column.
struct BindPose : Matrix4x4 {
    BindPose() = default;
    BindPose(const Matrix4x4& matrix) : Matrix4x4(matrix) {}
};
template<>
struct reflect::ValueTraits<BindPose> {
    static constexpr Kind kind = Kind::Class;
    static void FromJson(void* matrix, const JsonValue& json);
    static void ToJson(const void* matrix, JsonValue& json);
    static constexpr Hooks hooks{.fromJson = FromJson, .toJson = ToJson};
};

/// How a mesh is bent.
struct BonePose {
    static constexpr std::size_t maximumBones = 340; ///< as many as every driver has room for

    Matrix4x4 frame;              ///< to the world
    std::vector<Matrix4x4> bones; ///< for each bind pose, from the mesh as it lies at rest into the frame
    int bonesPerVertex = 4;       ///< the first ones of its weights
};

/// Each list holds one entry for each vertex; one of another length counts as empty. Lists keep their memory when they are replaced
/// or cleared. Triangles are three indices each, clockwise seen from the front.
class Mesh final : public Object
{
    REFLECTED_OBJECT(Mesh)

public:
    std::span<const Vector3> GetVertices() const { return vertices; }
    std::span<const Vector3> GetNormals() const { return normals; }
    std::span<const Vector4> GetTangents() const { return tangents; }
    std::span<const Color> GetColors() const { return colors; }
    std::span<const Vector2> GetUvs() const { return uvs; }
    std::span<const Vector2> GetUvs2() const { return uvs2; }
    void SetVertices(std::span<const Vector3> values) { Replace(vertices, values); }
    void SetNormals(std::span<const Vector3> values) { Replace(normals, values); }
    void SetTangents(std::span<const Vector4> values) { Replace(tangents, values); }
    void SetColors(std::span<const Color> values) { Replace(colors, values); }
    void SetUvs(std::span<const Vector2> values) { Replace(uvs, values); }
    void SetUvs2(std::span<const Vector2> values) { Replace(uvs2, values); }

    /// For a SkinnedMeshRenderer.
    std::span<const BoneWeight> GetBoneWeights() const { return boneWeights; }
    std::span<const BindPose> GetBindPoses() const { return bindPoses; }
    void SetBoneWeights(std::span<const BoneWeight> values) { Replace(boneWeights, values); }
    void SetBindPoses(std::span<const Matrix4x4> values)
    {
        Replace<BindPose>(bindPoses, std::vector<BindPose>(values.begin(), values.end()));
    }
    /// The weights as they can be used: none for bones that don't exist, and 1 in all. Empty for a mesh without bones.
    std::span<const BoneWeight> GetSoundWeights() const;
    /// For each bind pose, in the coordinates of its bone, the box around the vertices that the bone moves. Nothing if it moves none.
    std::span<const std::optional<Bounds>> GetBoneBounds() const;
    /// For long lists that change in each frame: takes these, with the triangles of the first part, and gives back the old ones for their
    /// memory.
    void Exchange(std::vector<Vector3>& newVertices, std::vector<Vector2>& newUvs, std::vector<Color>& newColors,
                  std::vector<int>& newTriangles);

    /// The parts of a mesh are drawn with a material each.
    std::size_t GetPartCount() const { return parts.size(); }
    std::span<const int> GetTriangles(std::size_t part = 0) const { return parts.at(part); }
    void SetTriangles(std::span<const int> indices, std::size_t part = 0);

    /// Leaves one part, without triangles or vertices.
    void Clear();

    /// For meshes that change nearly every frame: their vertices are written into one stream with those of others, and all that
    /// follow each other with the same material then cost one call.
    void MarkDynamic() { dynamic = true; }
    bool IsDynamic() const { return dynamic; }

    const Bounds& GetBounds() const;

    /// Whether the part has triangles, and they only refer to vertices that exist.
    bool CanDraw(std::size_t part) const;
    /// The triangles of all parts, one part after the other. Only with a window.
    const VertexBuffer& GetBuffer();
    std::size_t GetFirstIndex(std::size_t part) const;
    /// What physics has made of the mesh, kept until it changes.
    mutable std::shared_ptr<const class MeshTree> tree;

    /// Adds the part to a stream of triangles, moved by the matrix.
    void Append(std::size_t part, const Matrix4x4& matrix, std::vector<Vertex>& stream, std::vector<std::uint32_t>& indices) const;

private:
    template<class T>
    void Replace(std::vector<T>& list, std::span<const T> values)
    {
        list.assign(values.begin(), values.end());
        tree.reset();
        checked = uploaded = false;
    }
    void Check() const;
    void CheckBones() const;
    void AppendVertices(const Matrix4x4& matrix, std::vector<Vertex>& stream) const;

    STORED std::vector<Vector3> vertices;
    STORED std::vector<Vector3> normals;
    STORED std::vector<Vector4> tangents;
    STORED std::vector<Color> colors;
    STORED std::vector<Vector2> uvs;
    STORED std::vector<Vector2> uvs2;
    STORED std::vector<BoneWeight> boneWeights;
    STORED std::vector<BindPose> bindPoses;
    STORED std::vector<std::vector<int>> parts{1};
    STORED bool dynamic = false;

    mutable bool checked = false;
    mutable bool sound = false;
    mutable Bounds bounds;
    mutable std::vector<BoneWeight> soundWeights;
    mutable std::vector<std::optional<Bounds>> boneBounds;
    VertexBuffer buffer;
    bool uploaded = false;
};
