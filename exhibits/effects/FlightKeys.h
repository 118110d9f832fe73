// FlightKeys.h: shows what developers watch in flight: a rocket, and the score of an opponent.
#pragma once

#include "engine/Component.h"

class psController2;
class ScoringFuncDisp;

/// F lets a rocket fly, if none does; crosses mark where it begins and ends. C shows the curve of another made-up score, V that of a real
/// one, and X takes it away.
class FlightKeys final : public Component
{
    REFLECTED_OBJECT(FlightKeys)

public:
    Ref<SceneObject> rocket; ///< a template with a psController2, which begins here

    void EachFrame() override;

private:
    Ref<psController2> flying;
    Ref<ScoringFuncDisp> scores;
};
