// SceneSection.h: named parts of a level that the game shows and hides.
#pragma once

#include <string_view>
#include <vector>

#include "sceneio/SceneMarkers.h"

class SceneSection final : public DisabledOnLoad
{
    REFLECTED_OBJECT(SceneSection)
};

/// Beside the SceneRoot of the level.
class SceneSectionRoot final : public Component
{
    REFLECTED_OBJECT(SceneSectionRoot)

public:
    /// Shows or hides the section whose object has that name: of several, the last one. False if there is none.
    bool ShowNamedSection(std::string_view id, bool state) const;
    void ShowAllSections(bool state) const;

    std::vector<Ref<SceneSection>> sceneSections;
};
