// VertexBuffer.h: triangles in the graphics driver.
#pragma once

#include "engine/Math.h"
#include "engine/graphics/DriverObject.h"

struct Vertex {
    Vector3 position = {};
    Vector3 normal = {};
    Color color = Color::white;
    Vector2 uv = {};
    Vector2 uv2 = {};
};

class VertexBuffer
{
public:
    /// Replaces what it held. Three indices make a triangle, clockwise seen from its front.
    void SetTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices);
    /// For vertices that bones move: one for each.
    void SetBoneWeights(std::span<const struct BoneWeight> weights);
    void Draw(std::size_t firstIndex, std::size_t indexCount) const;

private:
    void Make();

    DriverObject vertexArray;
    DriverObject vertexBuffer;
    DriverObject indexBuffer;
    DriverObject weightBuffer;
};
