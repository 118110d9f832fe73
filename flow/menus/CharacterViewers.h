// CharacterViewers.h: the places in which menus show figures, in three collections. A screen takes one as long as it needs it.
#pragma once

#include <array>
#include <span>

#include "core/Singletons.h"

/// Shows one figure.
class ICharacterViewer
{
public:
    virtual ~ICharacterViewer() = default;
    virtual void ReleaseItem() = 0;
};

/// sample/templates/menus/CharacterViewers.json has them. It stands in the gallery; menus that need them place it, too.
class CharacterViewers final : public MonoSingleton<CharacterViewers>
{
    REFLECTED_OBJECT(CharacterViewers)

public:
    std::array<std::vector<Ref<SceneObject>>, 3> characterViewers; ///< each object has an ICharacterViewer, and a camera below it

    /// Empty for an unknown number.
    std::span<const Ref<SceneObject>> SpawnViewerCollection(int idx) const;
    /// The number of a free one, or -1.
    int AllocateSpawnViewerCollection();
    /// Lets go of the figures, and switches the cameras off.
    void ReleaseSpawnViewerCollection(int idx);

private:
    std::array<bool, 3> characterViewersBusy{};
};
