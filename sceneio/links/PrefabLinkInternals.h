// PrefabLinkInternals.h: what an author has changed in the copy of a template that a PrefabLink makes, as the tool records it.
//
// Texts such as member paths go by their StringHelper::GetHashCode.
#pragma once

#include <memory>
#include <vector>

#include "engine/SceneObject.h"

namespace PrefabLinkInternals
{

/// Something within the copy, or within that of a link in there.
struct PrefabReferenceInfo {
    REFLECTED(PrefabReferenceInfo)

    std::int32_t prefabLinkHash = 0; ///< the link whose copy it is in: see PrefabLink::BuildPrefabLinkHash
    std::int32_t prefabGuid = 0;     ///< without a fileID, the hash of an object's name: the last of that name is meant
    std::int32_t fileID = 0;         ///< see PrefabRoot
};

struct PrefabComponentInfo : PrefabReferenceInfo {
    REFLECTED(PrefabComponentInfo)

    std::int32_t typeReference = 0; ///< needed if the component is new, or if only its object is named
    bool create = false;            ///< a new component on the object of the one that is named
};

struct ComponentPropertyInfo {
    REFLECTED(ComponentPropertyInfo)

    std::int32_t componentIndex = 0; ///< in prefabComponentInfo, and then in PrefabLink::referringComponents
    /// "tintColour.r", "materials[0]" for an element of a list, "materials$" for its size.
    std::int32_t propertyPathReference = 0;
    std::int32_t valueData = 0; ///< by the member's type: see LinkChanger::Decode
};
using ComponentFieldInfo = ComponentPropertyInfo;

enum class ComponentGameObjectFlags { None = 0, hasActiveEnabled = 1, hasActiveDisabled = 2, hasLayer = 4, hasTag = 8 };

struct ComponentGameObjectInfo : PrefabReferenceInfo {
    REFLECTED(ComponentGameObjectInfo)

    bool Has(ComponentGameObjectFlags flag) const { return static_cast<int>(componentGameObjectFlags) & static_cast<int>(flag); }

    ComponentGameObjectFlags componentGameObjectFlags = ComponentGameObjectFlags::None;
    std::int32_t layer = 0;
    std::int32_t tagStringReference = 0;
};

/// An object that the author has added below one of the copy.
struct PrefabGameObjectInfo : PrefabReferenceInfo {
    REFLECTED(PrefabGameObjectInfo)

    Ref<SceneObject> gameObject;
};

/// What the copies of a link share.
struct Modifications {
    REFLECTED(Modifications)

    std::vector<std::string> stringPool;  ///< the texts that PrefabLinkGlobals doesn't have
    std::vector<std::uint8_t> dataStream; ///< values that need more than 32 bits
    std::vector<PrefabComponentInfo> prefabComponentInfo;
    std::vector<ComponentFieldInfo> componentFieldInfo;
    std::vector<ComponentPropertyInfo> componentPropertyInfo;
    std::vector<ComponentGameObjectInfo> componentGameObjectInfo;
};

} // namespace PrefabLinkInternals
