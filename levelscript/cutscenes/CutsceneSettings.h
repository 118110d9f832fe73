// CutsceneSettings.h: what else belongs to a film in a level.
#pragma once

#include "engine/Component.h"

class TimelineController;
struct TimelineRangeCallbackData;

struct CutsceneBehaviourSetttings {
    REFLECTED(CutsceneBehaviourSetttings)

    bool allowUpperBodyAnim = false; ///< the player keeps his weapon up, wherever the film lets him aim
    // Only kept: nothing depends on them.
    bool updateIKWeight = false;
    bool showLegs = false;
    bool useMainCamera = false;
};

/// Something of the level that a figure has in its hand from the beginning of the film on, as long as the figure is there.
struct CutsceneProps {
    REFLECTED(CutsceneProps)

    Ref<Transform> prop;
    std::string targetSpawnNodeName; ///< the spawn point of the figure
    std::string targetBoneName;      ///< an AnimBoneID

    /// Null as long as nobody is there.
    Transform* GetTargetBoneTransform() const;
    void Reparent() const;
};

/// Beside the film's timeline, or above it.
class CutsceneSettings final : public Component
{
    REFLECTED_OBJECT(CutsceneSettings)

public:
    CutsceneBehaviourSetttings cutsceneBehaviourSettings;
    std::vector<Ref<Transform>> startPositions; ///< known by their names
    std::vector<CutsceneProps> propList;
    bool messageOnActiveRangeEnd = true; ///< each range of the timeline ends with its name and "_END", such as "active_END"

    /// Null if there is none.
    Transform* GetStartTransformByName(std::string_view name) const;
    void InitialiseProps() const;

    void WhenEnabled() override;

private:
    void TimelineRangeCallback(const TimelineRangeCallbackData& data);

    bool hasListened = false;
};
