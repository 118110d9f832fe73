// SetTimelineTimeScale.h: how fast the timeline beside it plays.
#pragma once

#include "engine/Component.h"

class PlayerController;
class TimelineController;

class SetTimelineTimeScale final : public Component
{
    REFLECTED_OBJECT(SetTimelineTimeScale)

public:
    float timeScale = 1;
    bool fromPlayer = false; ///< as fast as he is, if there is one
    Ref<PlayerController> player;

    void EachFrame() override;

private:
    Ref<TimelineController> timeline;
};
