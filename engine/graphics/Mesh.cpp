/*
 * Keeps the lists of a mesh and derives from them what drawing needs. Replace and Exchange drop
 * the tree and clear checked and uploaded; the next question then runs Check, which works out
 * bounds, soundness and bone data together, and the next GetBuffer uploads anew. Lists are only
 * compared with each other when they are used, so they can be set one after the other while their
 * lengths disagree.
 */
#include "engine/graphics/Mesh.h"

#include "engine/Json.h"
#include "engine/Log.h"

void reflect::ValueTraits<BindPose>::FromJson(void* matrix, const JsonValue& json)
{
    const auto numbers = json.As<std::vector<float>>();
    auto& elements = static_cast<BindPose*>(matrix)->elements;
    // Everything is tested before the copy, so a bad file leaves the matrix as it was.
    if (numbers.size() != elements.size() || !std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); }))
        throw std::runtime_error("a matrix needs 16 finite numbers");
    std::ranges::copy(numbers, elements.begin());
}

void reflect::ValueTraits<BindPose>::ToJson(const void* matrix, JsonValue& json)
{
    json = JsonValue::Parse(::ToJson(static_cast<const BindPose*>(matrix)->elements));
}

void Mesh::SetTriangles(std::span<const int> indices, std::size_t part)
{
    if (indices.size() % 3 != 0)
        throw std::invalid_argument("Each triangle of a mesh needs three indices.");
    // Parts skipped over are made empty: setting part 2 of a new mesh adds an empty part 1 too,
    // which CanDraw then refuses.
    if (part >= parts.size())
        parts.resize(part + 1);
    Replace(parts[part], indices);
}

void Mesh::Exchange(std::vector<Vector3>& newVertices, std::vector<Vector2>& newUvs, std::vector<Color>& newColors,
                    std::vector<int>& newTriangles)
{
    if (newTriangles.size() % 3 != 0)
        throw std::invalid_argument("Each triangle of a mesh needs three indices.");
    vertices.swap(newVertices);
    uvs.swap(newUvs);
    colors.swap(newColors);
    parts.front().swap(newTriangles);
    // The swaps go around Replace, so what was derived has to be dropped here.
    tree.reset();
    checked = uploaded = false;
}

void Mesh::Clear()
{
    Replace(vertices, {});
    Replace(normals, {});
    Replace(tangents, {});
    Replace(colors, {});
    Replace(uvs, {});
    Replace(uvs2, {});
    Replace(boneWeights, {});
    SetBindPoses({});
    parts.resize(1);
    parts.front().clear();
}

const Bounds& Mesh::GetBounds() const
{
    Check();
    return bounds;
}

bool Mesh::CanDraw(std::size_t part) const
{
    Check();
    return sound && part < parts.size() && !parts[part].empty();
}

std::span<const BoneWeight> Mesh::GetSoundWeights() const
{
    Check();
    return soundWeights;
}

std::span<const std::optional<Bounds>> Mesh::GetBoneBounds() const
{
    Check();
    return boneBounds;
}

void Mesh::CheckBones() const
{
    soundWeights.clear();
    boneBounds.clear();
    // Both lists then stay empty, which stands for a mesh without bones.
    if (boneWeights.size() != vertices.size() || bindPoses.empty())
        return;
    soundWeights = boneWeights;
    boneBounds.resize(bindPoses.size());
    for (std::size_t vertex = 0; vertex < vertices.size(); ++vertex) {
        auto& [bones, weights] = soundWeights[vertex];
        double sum = 0;
        for (std::size_t i = 0; i < bones.size(); ++i) {
            const bool isSound = bones[i] >= 0 && std::size_t(bones[i]) < bindPoses.size() && std::isfinite(weights[i]) && weights[i] > 0;
            if (!isSound) {
                // Bone 0 exists, as there is at least one bind pose, so even an unused entry
                // refers to a real bone.
                bones[i] = 0;
                weights[i] = 0;
            }
            // Summed as double, since four large floats could overflow a float.
            sum += weights[i];
        }
        // A vertex without a usable weight follows bone 0 entirely, so that the division below
        // never is by zero. Otherwise weights of 2 and 2, beside a 4 for a bone that doesn't
        // exist, become 0.5, 0.5 and 0.
        if (sum == 0) {
            weights[0] = 1;
            sum = 1;
        }
        for (std::size_t i = 0; i < bones.size(); ++i) {
            weights[i] = float(weights[i] / sum);
            // Asked after the division, as a tiny weight beside a huge one can round to 0 there
            // and then moves nothing.
            if (weights[i] == 0)
                continue;
            const Vector3 point = bindPoses[bones[i]].TransformPoint(vertices[vertex]);
            std::optional<Bounds>& box = boneBounds[bones[i]];
            if (box)
                box->Encapsulate(point);
            else
                box = Bounds{point, {}};
        }
    }
}

void Mesh::Check() const
{
    if (checked)
        return;
    // Stays set even for an unsound mesh, so the error is logged once for each change and not at
    // every question.
    checked = true;
    CheckBones();
    bounds = Bounds::Around(vertices);
    // One bad index in one part keeps the whole mesh from being drawn.
    sound = std::ranges::all_of(parts, [&](const std::vector<int>& triangles) {
        return triangles.size() % 3 == 0 &&
               std::ranges::all_of(triangles, [&](int index) { return index >= 0 && std::size_t(index) < vertices.size(); });
    });
    if (bindPoses.size() > BonePose::maximumBones) {
        sound = false;
        Log::Error(fmt::format("The mesh \"{}\" has more than {} bones and isn't drawn.", GetName(), BonePose::maximumBones));
    } else if (!sound)
        Log::Error(fmt::format("The mesh \"{}\" has triangles without three vertices and isn't drawn.", GetName()));
}

const VertexBuffer& Mesh::GetBuffer()
{
    if (uploaded)
        return buffer;
    std::vector<Vertex> stream;
    AppendVertices({}, stream);
    std::vector<std::uint32_t> indices;
    for (const std::vector<int>& triangles : parts)
        indices.insert(indices.end(), triangles.begin(), triangles.end());
    buffer.SetTriangles(stream, indices);
    // GetSoundWeights runs Check first; that is why the field can be read directly on the next
    // line.
    if (!GetSoundWeights().empty())
        buffer.SetBoneWeights(soundWeights);
    uploaded = true;
    return buffer;
}

std::size_t Mesh::GetFirstIndex(std::size_t part) const
{
    // With parts of 6, 3 and 9 indices, part 2 starts at 9, in the order in which GetBuffer
    // strings them together.
    std::size_t first = 0;
    for (std::size_t i = 0; i < part; ++i)
        first += parts[i].size();
    return first;
}

void Mesh::Append(std::size_t part, const Matrix4x4& matrix, std::vector<Vertex>& stream, std::vector<std::uint32_t>& indices) const
{
    // Indices count from the start of the whole stream: after 100 vertices of other meshes, index
    // 0 becomes 100.
    const auto first = std::uint32_t(stream.size());
    AppendVertices(matrix, stream);
    const std::vector<int>& triangles = parts[part];
    const int second = matrix.IsMirrored() ? 2 : 1; // Else a mirrored triangle would show its back.
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
        for (const int corner : {0, second, 3 - second})
            indices.push_back(first + triangles[i + corner]);
    }
}

void Mesh::AppendVertices(const Matrix4x4& matrix, std::vector<Vertex>& stream) const
{
    const std::size_t first = stream.size();
    stream.resize(first + vertices.size());
    const std::span<Vertex> added = std::span(stream).subspan(first);
    const auto copy = [&](const auto& values, auto Vertex::* member) {
        // A list of another length is skipped, and the vertices keep the defaults of Vertex.
        if (values.size() != added.size())
            return;
        for (std::size_t i = 0; i < added.size(); ++i)
            added[i].*member = values[i];
    };
    copy(colors, &Vertex::color);
    copy(uvs, &Vertex::uv);
    copy(uvs2, &Vertex::uv2);
    for (std::size_t i = 0; i < added.size(); ++i)
        added[i].position = matrix.TransformPoint(vertices[i]);
    if (normals.size() == added.size()) {
        // They stay upright on surfaces that are stretched, mirrored or flat, as in the shaders.
        const Vector3 x = matrix.TransformDirection({1, 0, 0}), y = matrix.TransformDirection({0, 1, 0}),
                      z = matrix.TransformDirection({0, 0, 1});
        const float sign = matrix.IsMirrored() ? -1 : 1;
        // Cross products of the moved axes carry normals correctly where the matrix itself would
        // tilt them. Stretched by 2 along x, the normal (1, 1, 0) becomes (1, 2, 0), still at a
        // right angle to the surface, whose direction (1, -1, 0) became (2, -1, 0). Nothing is
        // divided, so a flat matrix works too, but the results aren't of length 1. Mirroring would
        // turn the products around, which sign undoes.
        const Vector3 alongX = Cross(y, z) * sign, alongY = Cross(z, x) * sign, alongZ = Cross(x, y) * sign;
        for (std::size_t i = 0; i < added.size(); ++i)
            added[i].normal = alongX * normals[i].x + alongY * normals[i].y + alongZ * normals[i].z;
    }
}

#include "engine/graphics/Mesh.described.h"
