/*
 * Builds a recorded link over an object with several components, fills it with paths and values
 * from the input, and expands it. The order matters: the objects are remembered and the bytes
 * stored before values are set, and Expand comes after all of them.
 */
#include "data/LittleEndian.h"
#include "engine/Log.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Collider.h"
#include "tests/fuzz/Fuzz.h"
#include "tests/sceneio/links/RecordedLink.h"
#include "ui/render/UIImage.h"

/// What links record: pairs of a path and a value, which for most types is a place in the same bytes.
FUZZ(PrefabLink)
{
    static const std::string paths[] = {
        "localPosition",       "localPosition.x",      "localRotation", "materials$", "materials[1]", "materials[0].name",
        "sortingLayerName",    "lightProbeUsage",      "size",          "enabled",    "tintColour.g", "margin.left",
        "horizontalAlignment", "Transform.localScale",
    };
    const LogCapture log;
    SceneObject& original = SceneObject::CreateTemplate("Original");
    original.AddComponent<MeshRenderer>();
    original.AddComponent<BoxCollider>();
    original.AddComponent<UIImage>();
    Number(original, 1);

    RecordedLink link(original);
    link.Remember(&original);
    link.Remember(&link.link);
    link.Store(input.data(), input.size());
    const auto readWord = [&](std::size_t place) { return static_cast<std::int32_t>(ReadUint32(input.data() + place)); };
    // Each pair takes eight bytes, and at most 100 pairs are read. The bound also keeps readWord
    // within the input.
    for (std::size_t i = 0; i + 8 <= input.size() && i < 800; i += 8) {
        // Unsigned, so that no remainder is negative. A word of 315 gives In(3) and paths[7],
        // "lightProbeUsage".
        const auto choice = static_cast<std::uint32_t>(readWord(i));
        link.In(static_cast<std::int32_t>(choice / 100 % 5)).Set(paths[choice % std::size(paths)], readWord(i + 4));
    }
    // A path of the input's own.
    link.In(2).Set(std::string(input.substr(0, input.find('\0'))), 0);
    link.Expand();
    link.link.GetSceneObject().SetActive(true);
    World::Reset();
}
