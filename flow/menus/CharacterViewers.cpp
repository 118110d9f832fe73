/*
 * Lends out the viewer collections by index, with one busy flag for each.
 */
#include "flow/menus/CharacterViewers.h"

#include "engine/graphics/Camera.h"

std::span<const Ref<SceneObject>> CharacterViewers::SpawnViewerCollection(int idx) const
{
    // A negative number becomes a huge one here, so the single comparison below also turns -1
    // away.
    const auto index = static_cast<std::size_t>(idx);
    return index < characterViewers.size() ? std::span(characterViewers[index]) : std::span<const Ref<SceneObject>>();
}

int CharacterViewers::AllocateSpawnViewerCollection()
{
    // The lowest free index wins: with flags true, false, true it is 1.
    const auto free = std::ranges::find(characterViewersBusy, false);
    if (free == characterViewersBusy.end())
        return -1;
    *free = true;
    return static_cast<int>(free - characterViewersBusy.begin());
}

void CharacterViewers::ReleaseSpawnViewerCollection(int idx)
{
    for (SceneObject* viewer : SpawnViewerCollection(idx)) {
        if (!viewer)
            continue;
        for (Component* component : viewer->GetComponents())
            if (auto* figure = CastTo<ICharacterViewer>(component))
                figure->ReleaseItem();
        if (const Camera* camera = viewer->GetComponentInChildren<Camera>(true))
            camera->GetSceneObject().SetActive(false);
    }
    // Needs a valid index: for -1 the loop above sees an empty span, but at() throws.
    characterViewersBusy.at(static_cast<std::size_t>(idx)) = false;
}

#include "flow/menus/CharacterViewers.described.h"
