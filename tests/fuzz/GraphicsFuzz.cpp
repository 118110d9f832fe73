/*
 * Decodes pictures and reads meshes from the input, then checks that the sizes of the results
 * agree. Errors which the readers throw for bad data are accepted, but a result of the wrong size
 * aborts.
 */
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "tests/fuzz/Fuzz.h"

FUZZ(Image)
{
    try {
        const Image image = Image::Decode(input);
        // Four bytes belong to each pixel, so 3 by 2 pixels need 24. The cast comes first so that
        // the product is not computed as an int.
        if (image.pixels.size() != std::size_t(image.width) * image.height * 4)
            std::abort();
    } catch (const std::runtime_error&) {
    }
}

/// Whatever a mesh holds, bones can bend it.
FUZZ(Mesh)
{
    const LogCapture log;
    try {
        auto& mesh = World::CreateAsset<Mesh>();
        ReadJson(input, mesh.GetType(), &mesh, {.handWritten = true});
        SceneObject& object = SceneObject::Create("Figure");
        auto& renderer = object.AddComponent<SkinnedMeshRenderer>();
        renderer.mesh = &mesh;
        // There is one bone, whatever the mesh asks for.
        renderer.bones = {&object.GetTransform()};
        renderer.GetBounds();
        auto& baked = World::CreateAsset<Mesh>();
        renderer.Bake(baked);
        if (baked.GetVertices().size() != mesh.GetVertices().size())
            std::abort();
    } catch (const JsonError&) {
    }
    World::Reset();
}
