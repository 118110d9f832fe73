/*
 * Hands triangles to OpenGL and draws ranges of them. A vertex array object remembers the layout
 * of the vertices and which index buffer belongs to them, so Draw has to bind nothing else. It
 * comes into being with the first SetTriangles, on which SetBoneWeights and Draw rely, while the
 * weights get a buffer of their own when they are first set.
 */
#include "engine/graphics/VertexBuffer.h"

#include <epoxy/gl.h>

#include "engine/graphics/Mesh.h"

void VertexBuffer::Make()
{
    vertexArray = DriverObject::Make<&glGenVertexArrays, &glDeleteVertexArrays>();
    vertexBuffer = DriverObject::Make<&glGenBuffers, &glDeleteBuffers>();
    indexBuffer = DriverObject::Make<&glGenBuffers, &glDeleteBuffers>();
    glBindVertexArray(vertexArray.Get());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Get());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.Get());

    struct Part {
        int numbers;
        std::size_t offset;
    };
    // The place in this list is the attribute number under which a shader finds the part, so
    // position is 0 and uv2 is 4. SetBoneWeights goes on with 5 and 6.
    const Part parts[] = {{3, offsetof(Vertex, position)},
                          {3, offsetof(Vertex, normal)},
                          {4, offsetof(Vertex, color)},
                          {2, offsetof(Vertex, uv)},
                          {2, offsetof(Vertex, uv2)}};
    for (GLuint i = 0; i < std::size(parts); ++i) {
        glEnableVertexAttribArray(i);
        // This also records the buffer bound to GL_ARRAY_BUFFER at the moment, so vertexBuffer has
        // to be bound before.
        glVertexAttribPointer(i, parts[i].numbers, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<const void*>(parts[i].offset));
    }
}

void VertexBuffer::SetTriangles(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices)
{
    if (!vertexArray)
        Make();
    glBindVertexArray(vertexArray.Get()); // It brings the index buffer with it, but not the other.
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_DYNAMIC_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_DYNAMIC_DRAW);
}

void VertexBuffer::SetBoneWeights(std::span<const BoneWeight> weights)
{
    glBindVertexArray(vertexArray.Get());
    if (!weightBuffer)
        weightBuffer = DriverObject::Make<&glGenBuffers, &glDeleteBuffers>();
    glBindBuffer(GL_ARRAY_BUFFER, weightBuffer.Get());
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(weights.size_bytes()), weights.data(), GL_DYNAMIC_DRAW);
    glEnableVertexAttribArray(5);
    glVertexAttribIPointer(5, 4, GL_INT, sizeof(BoneWeight), reinterpret_cast<const void*>(offsetof(BoneWeight, bones)));
    glEnableVertexAttribArray(6);
    glVertexAttribPointer(6, 4, GL_FLOAT, GL_FALSE, sizeof(BoneWeight), reinterpret_cast<const void*>(offsetof(BoneWeight, weights)));
}

void VertexBuffer::Draw(std::size_t firstIndex, std::size_t indexCount) const
{
    glBindVertexArray(vertexArray.Get());
    // With an index buffer bound, the last argument is an offset in bytes: firstIndex 6 becomes
    // 24.
    glDrawElements(GL_TRIANGLES, GLsizei(indexCount), GL_UNSIGNED_INT, reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t)));
}
