// SMk_Interact.h: markers for what moves in a level, and for what dresses it.
#pragma once

#include "levelscript/markers/SMk_Base.h"

class SceneObject;
class TimelineController;
class Transform;

/// An object of the level whose timeline plays when the level is built.
class SMk_Interact final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Interact)

public:
    /// Where a figure stands that uses it. Null if it has no such place.
    Transform* InteractPoint() const { return interactPoint; }

    /// Finds the object in the level, and sets it up.
    void PrepFromLoad() override;
    /// That of the object, or of the active cutscene, which may be another one when the mission is played again. Null if there is none.
    TimelineController* GetTimeline();
    /// The mission is over, and the timeline ready for the next. What else has changed in the level's objects, LevelObjects puts back.
    void Reset();

    float markUpRotY = 0;                ///< in degrees
    std::string prefabName;              ///< the object's
    std::string startRange = "Inactive"; ///< of the timeline, like the next
    std::string resetRange;              ///< when the session is released; if empty, it's startRange
    bool repositionToMarkup = true;      ///< puts the object at the marker
    bool disable = false;                ///< the object is inactive once it's set up
    bool isCutscene = false;             ///< its timeline is that of the active cutscene
    float skipEndTimeOffset = 2;         ///< in seconds

    TRANSIENT Ref<SceneObject> interactObject;
    TRANSIENT Ref<TimelineController> timeline;
    TRANSIENT Ref<Transform> interactPoint;
    TRANSIENT Ref<Transform> interactPointPlayer; ///< where the player stands instead

private:
    TimelineController* FindTimeline(SceneObject& root);
};

/// A copy of a template that is placed at the marker.
class SMk_Dressing final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Dressing)

public:
    void PrepFromLoad() override;
    /// Makes the copy. Nothing if the scenario has no such template.
    void InstantiateDressingItem();

    std::string prefabReference; ///< the template's name in ScenarioManager::dressingItems
    bool isTimeline = false;     ///< the copy has a timeline
    float scale = 1;
    bool useLightProbes = true;

    TRANSIENT Ref<TimelineController> timeline;
};
