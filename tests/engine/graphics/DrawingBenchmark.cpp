// What drawing costs outside the graphics driver: less than 1 ms for 2,000 elements of the interface, and no memory.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Window.h"
#include "tests/engine/Allocations.h"

namespace
{

/// While it lives, the driver's functions that a frame calls do nothing.
class SilentDriver
{
public:
    SilentDriver()
    {
        Silence(epoxy_glActiveTexture, epoxy_glBindBuffer, epoxy_glBindBufferBase, epoxy_glBindFramebuffer, epoxy_glBindTexture,
                epoxy_glBindVertexArray, epoxy_glBlendFuncSeparate, epoxy_glBufferData, epoxy_glClear, epoxy_glClearColor,
                epoxy_glDepthFunc, epoxy_glDepthMask, epoxy_glDisable, epoxy_glDrawElements, epoxy_glEnable, epoxy_glFrontFace,
                epoxy_glScissor, epoxy_glUniform1f, epoxy_glUniform4f, epoxy_glUniformMatrix4fv, epoxy_glUseProgram, epoxy_glViewport);
    }
    ~SilentDriver()
    {
        for (const auto& restore : restores)
            restore();
    }
    SilentDriver(const SilentDriver&) = delete;
    SilentDriver& operator=(const SilentDriver&) = delete;

private:
    template<class... Functions>
    void Silence(Functions&... functions)
    {
        (restores.emplace_back([&functions, original = functions] { functions = original; }), ...);
        ((functions = [](auto...) {}), ...);
    }

    std::vector<std::function<void()>> restores;
};

/// Each has a mesh of its own, and a material shared with others, as images of one atlas have. Where they take turns at two materials, none
/// can be drawn together with the next.
void MakeQuads(int count, int materialCount)
{
    World::Reset();
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.orthographic = true;
    Transform& root = SceneObject::Create("Root").GetTransform();
    root.SetPosition({0, 0, 10});
    std::vector<Material*> materials;
    for (int i = 0; i < materialCount; ++i)
        materials.push_back(&World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent")));
    for (int i = 0; i < count; ++i) {
        Mesh& mesh = World::CreateAsset<Mesh>();
        mesh.MarkDynamic();
        mesh.SetVertices(std::array<Vector3, 4>{{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}});
        mesh.SetUvs(std::array<Vector2, 4>{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}});
        mesh.SetUvs2(std::array<Vector2, 4>{{{0, 1}, {1, 1}, {1, 0}, {0, 0}}});
        mesh.SetColors(std::vector<Color>(4, {0.5f, 0.5f, 0.5f, 0.5f}));
        mesh.SetTriangles(std::array{0, 1, 3, 1, 2, 3});
        SceneObject& object = SceneObject::Create("Quad", &root);
        object.GetTransform().SetLocalPosition({float(i % 10) - 5, float(i / 10 % 10) - 5, float(i % 7)});
        object.AddComponent<MeshFilter>().mesh = &mesh;
        object.AddComponent<MeshRenderer>().SetMaterial(materials[i % materialCount]);
    }
}

void FrameOfQuads(benchmark::State& state)
{
    if (!Window::IsOpen())
        Window::Open("Benchmark", 640, 360, Window::Place::Offscreen);
    MakeQuads(int(state.range(0)), int(state.range(1)));
    World::Frame(0); // It compiles the shader.
    const SilentDriver silence;
    World::Frame(0);
    const std::size_t before = CountAllocations();
    for (auto _ : state)
        World::Frame(0);
    if (CountAllocations() != before)
        state.SkipWithError("A frame in which nothing changed took memory.");
}
BENCHMARK(FrameOfQuads)->ArgNames({"quads", "materials"})->Args({2000, 1})->Args({2000, 2})->Unit(benchmark::kMillisecond);

} // namespace
