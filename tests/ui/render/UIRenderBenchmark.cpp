/*
 * Measures the material pool and the meshes of nine-slice borders. Frames sets up a canvas full of
 * equal borders and draws them once, so their meshes are filled before a benchmark reads them.
 * WriteVertices gives the base time by copying finished data into the meshes, BuildFrames calls
 * the drawer alone, and DrawFrames goes through the elements and a world frame. These three run
 * their loops through MeasureWithoutAllocating.
 */
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Texture.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/drawing/UIMaterial.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIBorderDrawer.h"

namespace
{

// ---- Taking and returning a material takes at most 1.5 times as long with 1,000 in the pool as with 10.

void TakeAndReturnMaterial(benchmark::State& state)
{
    World::Reset();
    Shader* shader = Shader::Find("Zub/GUI/Transparent");
    // They keep their materials during the whole run, so the pool stays at the size given by the
    // argument. Their tints differ in red alone: 0, 1, 2 and so on.
    std::vector<UIMaterial> others{std::size_t(state.range(0))};
    for (std::size_t i = 0; i < others.size(); ++i)
        others[i].Take({.source = shader, .tint = {float(i), 0, 0, 1}});
    UIMaterial shared, own;
    for (auto _ : state) {
        // The second of the others has this very look, so this take finds a material in use.
        shared.Take({.source = shader, .tint = {1, 0, 0, 1}});
        // The others have no green or blue, so white is found nowhere and needs a material of its
        // own, which ends with the frame below.
        own.Take({.source = shader, .tint = Color::white});
        shared.Release();
        own.Release();
        World::Frame(0); // It ends the material.
    }
}
BENCHMARK(TakeAndReturnMaterial)->Arg(10)->Arg(1000);

// ---- 2,000 frames with corners take at most 3 times as long as writing their vertices into a mesh.

constexpr int frameCount = 2000;

struct Frames : Interface {
    Frames()
    {
        auto& atlas = World::CreateAsset<UIAtlas>();
        auto& material = World::CreateAsset<Material>(*Shader::Find("Zub/GUI/Transparent"));
        material.SetTexture("_MainTex", &World::CreateAsset<Texture2D>(64, 64, Texture::Format::Color));
        atlas.GetLODInfoSD().material = &material;
        atlas.AddNewSprite("Panel");
        // A quarter of the sprite on each side becomes a corner or an edge, which SetBorder below
        // shows 8 units wide.
        atlas.SetSpriteInfo(0, {.name = "Panel", .borderLeft = 0.25f, .borderRight = 0.25f, .borderTop = 0.25f, .borderBottom = 0.25f});
        auto& canvas = UIElement::Create<UICanvas>(root);
        for (int i = 0; i < frameCount; ++i) {
            UIBorder& border = *borders.emplace_back(&UIElement::Create<UIBorder>(&canvas));
            border.SetType(UIBorder::BorderType::NineSlice);
            border.SetSpriteType(UIBorder::BorderSpriteType::Atlas);
            border.SetAtlas(&atlas);
            border.SetAtlasSprite("Panel");
            border.SetFill(true);
            border.SetBorder({8, 8, 8, 8});
            border.SetWidth(100);
            border.SetHeight(50);
        }
        // Builds the meshes; WriteVertices takes its model from the first of them.
        World::Frame(0);
    }

    // The meshes come in the order of the borders, so the first mesh belongs to the first border.
    std::vector<Mesh*> GetMeshes() const
    {
        std::vector<Mesh*> meshes;
        for (const UIBorder* border : borders)
            meshes.push_back(border->GetSceneObject().RequireComponent<MeshFilter>().mesh);
        return meshes;
    }

    std::vector<UIBorder*> borders;
};

void WriteVertices(benchmark::State& state)
{
    const Frames frames;
    const std::vector<Mesh*> meshes = frames.GetMeshes();
    // A separate mesh holds the data, because the loop clears the mesh it was taken from as well.
    const Ref<Mesh> model = &World::CreateAsset<Mesh>();
    model->SetVertices(meshes[0]->GetVertices());
    model->SetUvs(meshes[0]->GetUvs());
    model->SetColors(meshes[0]->GetColors());
    model->SetTriangles(meshes[0]->GetTriangles());
    MeasureWithoutAllocating(state, [&] {
        for (Mesh* mesh : meshes) {
            // Clearing is part of the measured time, as it is part of every rewrite here.
            mesh->Clear();
            mesh->SetVertices(model->GetVertices());
            mesh->SetUvs(model->GetUvs());
            mesh->SetColors(model->GetColors());
            mesh->SetTriangles(model->GetTriangles());
        }
    });
}
BENCHMARK(WriteVertices)->Unit(benchmark::kMicrosecond);

void BuildFrames(benchmark::State& state)
{
    const Frames frames;
    UIAtlas& atlas = *frames.borders[0]->GetAtlas();
    const std::vector<Mesh*> meshes = frames.GetMeshes();
    // The same frame as the elements have: 100 by 50 around the middle, with borders of 8. It is
    // set up once, outside the measured loop.
    const UIBorderDrawer drawer{.outer = {-50, -25, 100, 50},
                                .border = {8, 8, 8, 8},
                                .fill = true,
                                .color = Color::white * 0.5f,
                                .sprite = *atlas.GetSpriteInfo(0),
                                .uvs = *atlas.GetSpriteUVs(0)};
    MeasureWithoutAllocating(state, [&] {
        // The first border stands in for all, since the frames are equal; just the mesh changes.
        for (Mesh* mesh : meshes)
            drawer.Draw(*frames.borders[0], UIClipper::ClipStatus::None, *mesh);
    });
}
BENCHMARK(BuildFrames)->Unit(benchmark::kMicrosecond);

/// With all that the elements and their root do.
void DrawFrames(benchmark::State& state)
{
    const Frames frames;
    MeasureWithoutAllocating(state, [&] {
        // Marks the meshes as outdated, so that the frame has all of them to build again.
        for (UIBorder* border : frames.borders)
            border->InvalidateMesh();
        World::Frame(0);
    });
}
BENCHMARK(DrawFrames)->Unit(benchmark::kMicrosecond);

} // namespace
