// PrefabRoot.h: the numbers by which links know the components of a template.
#pragma once

#include <vector>

#include "engine/Component.h"

/// On the root of each template that has links to it. The numbers are hashes of names, so that they are the same whenever the template is
/// built again.
class PrefabRoot final : public Component
{
    REFLECTED_OBJECT(PrefabRoot)

public:
    /// The root above the component that has a number for it. Null if none has.
    static const PrefabRoot* FindOf(const Component& component);

    /// Null if there is none, or if it was destroyed.
    Component* FindComponent(std::int32_t fileID) const;
    /// 0 for a component that isn't the template's.
    std::int32_t FindFileID(const Component& component) const;

    std::int32_t prefabGuid = 0; ///< the template itself
    std::vector<std::int32_t> fileIDs;
    std::vector<Ref<Component>> fileComponents; ///< in the same order
};
