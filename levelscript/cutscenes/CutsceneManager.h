// CutsceneManager.h: the cutscene that plays in a level.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/MissionOrder.h"

class AIBrain;
class TimelineController;

/// Stands in a level.
class CutsceneManager final : public MonoSingleton<CutsceneManager>
{
    REFLECTED_OBJECT(CutsceneManager)

public:
    static constexpr int frameOrder = MissionOrder::cutscenes;

    /// False where there is no level.
    static bool IsPlaying();

    /// False if the timeline has no film.
    bool PlayCutscene(TimelineController& timeline);
    void DeactivateCutscene();
    /// He takes part in the film that plays, until it ends.
    void RegisterCutsceneActor(AIBrain& actor);
    /// To one of the film's places. False if there is none of that name.
    bool MoveToStartPosition(SceneObject& item, std::string_view name);
    /// At once.
    void SkipClicked();
    /// In the next frame.
    void ForceCutsceneSkip();

    TRANSIENT bool cutscenePlaying = false;
    TRANSIENT bool allowPlayerControl = false;
    TRANSIENT bool showPlayerInCutscene = false;
    TRANSIENT float cutsceneProgressNorm = 0; ///< from 0 to 1
};
