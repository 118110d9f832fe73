// SkinMaterialIndexer.h: which part of a figure an object is, and which materials it has.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/Component.h"

class Renderer;

/// The materials with which a part was made, for figures whose renderer has others by now.
class SkinMaterialProxy final : public Component
{
    REFLECTED_OBJECT(SkinMaterialProxy)

public:
    std::vector<std::string> materialAssets; ///< their names, in the order of the mesh
};

/// On the top object of each part.
class SkinMaterialIndexer final : public Component
{
    REFLECTED_OBJECT(SkinMaterialIndexer)

public:
    std::string bodyPartName;                      ///< such as "Head"
    std::vector<std::string> orderedMaterialNames; ///< in the order by which skins number them. Part of a name is enough
    Ref<Renderer> myRenderer;                      ///< null for the first one
    Ref<SkinMaterialProxy> myProxy;                ///< the same

    /// The place of a skin's material in the renderer. The first call decides it for all.
    int RemappedMaterialSlot(int slot);
    /// Those of the ordered names that the proxy lacks.
    std::vector<std::string> VerifyProxy(const SkinMaterialProxy& proxy) const;

private:
    void FindSlots();

    bool knowsSlots = false;
    std::unordered_map<int, int> remappedMaterialSlots;
};
