/*
 * Switches the objects of a level's sections on or off, one by name or all together, and passes
 * over entries that are null.
 */
#include "sceneio/scenes/SceneSection.h"

#include "engine/SceneObject.h"

bool SceneSectionRoot::ShowNamedSection(std::string_view id, bool state) const
{
    for (std::size_t i = sceneSections.size(); i-- > 0;) {
        const SceneSection* section = sceneSections[i];
        if (section && section->GetName() == id) {
            section->GetSceneObject().SetActive(state);
            return true;
        }
    }
    return false;
}

void SceneSectionRoot::ShowAllSections(bool state) const
{
    // Goes over a copy, since code that runs on activation may change the list.
    for (const Ref<SceneSection>& section : std::vector(sceneSections))
        if (section)
            section->GetSceneObject().SetActive(state);
}

#include "sceneio/scenes/SceneSection.described.h"
