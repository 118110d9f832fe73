// CutsceneManager.h: the cutscene that plays in a level.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/MissionOrder.h"

/// Stands in a level.
class CutsceneManager final : public MonoSingleton<CutsceneManager>
{
    REFLECTED_OBJECT(CutsceneManager)

public:
    static constexpr int frameOrder = MissionOrder::cutscenes;

    /// False where there is no level.
    static bool IsPlaying();

    void DeactivateCutscene();
    /// At once.
    void SkipClicked();
    /// In the next frame.
    void ForceCutsceneSkip();

    TRANSIENT bool cutscenePlaying = false;
    TRANSIENT bool allowPlayerControl = false;
    TRANSIENT bool showPlayerInCutscene = false;
    TRANSIENT float cutsceneProgressNorm = 0; ///< from 0 to 1
};
