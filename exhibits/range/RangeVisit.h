// RangeVisit.h: the way from the menus to the shooting range, and back.
#pragma once

#include "engine/Component.h"

/// The range is the level of a session then.
void VisitRange();

/// Stands in the range's scene: the back key pauses it, and asks whether the player wants to leave. Nothing without the menus.
class RangeExit final : public Component
{
    REFLECTED_OBJECT(RangeExit)

public:
    void EachFrame() override;
    void WhenDisabled() override;

private:
    void Ask();
    Task<> AskToGoOn();

    bool isListening = false;
};
