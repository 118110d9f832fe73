/*
 * Switches the renderers of a figure's pieces on and off, so that a piece one part excludes
 * doesn't show on another. Refresh starts from everything shown and compares just the parts it is
 * given, so parts worn together belong in one call.
 */
#include "world/characters/CharacterPartCompatibility.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "sceneio/links/PrefabLink.h"

namespace
{

void ShowPartRenderers(const SceneObject* object, bool show)
{
    if (object)
        for (Renderer* renderer : object->GetComponentsInChildren<Renderer>(true))
            renderer->SetEnabled(show);
}

} // namespace

SceneObject* PartMarker::PartPrefabInstance() const
{
    return partPrefabLink ? partPrefabLink->PrefabInstance() : partPrefabInstance.Get();
}

void CharacterPartCompatibility::Refresh(const std::vector<CharacterPartCompatibility*>& parts)
{
    // This loop has to end before the hiding starts. In a single loop, the ShowAll of a later part
    // would bring back what an earlier one had hidden on it.
    for (const CharacterPartCompatibility* part : parts)
        part->ShowAll();
    for (const CharacterPartCompatibility* excluding : parts)
        for (const CharacterPartCompatibility* part : parts)
            if (part != excluding)
                part->TryShowPart(false, *excluding);
}

void CharacterPartCompatibility::ShowAll() const
{
    for (const PartMarker& marker : markedParts)
        ShowPartRenderers(marker.PartPrefabInstance(), true);
}

void CharacterPartCompatibility::TryShowPart(bool show, const CharacterPartCompatibility& excluding) const
{
    for (const std::string& id : excluding.excludeParts) {
        // The search runs from the back, so if several markers of a part share an id, only the
        // last of them is switched.
        const auto marker = std::ranges::find(markedParts.rbegin(), markedParts.rend(), id, &PartMarker::partID);
        if (marker != markedParts.rend())
            ShowPartRenderers(marker->PartPrefabInstance(), show);
    }
}

#include "world/characters/CharacterPartCompatibility.described.h"
