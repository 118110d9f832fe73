/*
 * Turns the hash of a common text back into the text. The class names, the member paths and the
 * older spellings of such paths go into one map at the first search, and FindString looks there.
 * LinkChanger asks here when a link's own texts don't have the hash.
 */
#include "sceneio/links/PrefabLinkGlobals.h"

#include <unordered_map>

#include "core/Hashes.h"

namespace
{

/// The classes of components that links change most.
constexpr std::string_view PrefabLinkGlobalAssemblies[] = {
    "VantorEngine.Animator",
    "VantorEngine.Camera",
    "VantorEngine.Light",
    "VantorEngine.Rigidbody",
    "VantorEngine.Transform",
    "VantorEngine.MeshRenderer",
    "VantorEngine.MeshFilter",
    "VantorEngine.MeshCollider",
    "VantorEngine.BoxCollider",
    "VantorEngine.CapsuleCollider",
    "VantorEngine.SkinnedMeshRenderer",
    "UIButton",
    "UITextBlock",
};

// A path is found only as a whole: the first of the materials is here, while one with another
// index has to be in the link's own stringPool.
constexpr std::string_view PrefabLinkGlobalStrings[] = {
    "enabled",
    "EditorOnly",
    "localPosition",
    "localRotation",
    "localScale",
    "castShadows",
    "shadowCastingMode",
    "lightmapIndex",
    "lightmapTilingOffset",
    "lightmapScaleOffset",
    "receiveShadows",
    "useLightProbes",
    "m_ScaleInLightmap",
    "materials[0]",
    "convex",
    "isTrigger",
    "material",
    "mesh",
    "smoothSphereCollisions",
    "size",
    "center",
    "radius",
    "height",
    "direction",
};

/// As links of the first versions name them.
constexpr std::string_view PrefabLinkGlobalStrings_Legacy[] = {
    "Enabled",        "LocalPosition",  "LocalRotation", "LocalScale", "CastShadows", "LightmapIndex", "LightmapTilingOffset",
    "ReceiveShadows", "UseLightProbes", "Convex",        "IsTrigger",  "Material",    "Mesh",          "SmoothSphereCollisions",
};

} // namespace

std::string_view PrefabLinkGlobals::FindString(std::int32_t hash)
{
    // Filled once, by the first caller, while others wait. The views stay valid, as they point to
    // literals.
    static const auto strings = [] {
        std::unordered_map<std::int32_t, std::string_view> byHash;
        const auto add = [&](const auto& list) {
            // The first text with a hash stays, so the order of the lists below decides between
            // two with the same one.
            for (const std::string_view text : list)
                byHash.emplace(StringHelper::GetHashCode(text), text);
        };
        add(PrefabLinkGlobalAssemblies);
        add(PrefabLinkGlobalStrings);
        add(PrefabLinkGlobalStrings_Legacy);
        return byHash;
    }();
    const auto found = strings.find(hash);
    return found == strings.end() ? std::string_view() : found->second;
}
