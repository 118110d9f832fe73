// AIPathBrain.h: walks a figure along the paths that its brain's actions choose.
#pragma once

#include "engine/navigation/PathFollower.h"
#include "flow/sessions/MissionOrder.h"

class AIPathBrain final : public PathFollower
{
    REFLECTED_OBJECT(AIPathBrain)

public:
    static constexpr int frameOrder = MissionOrder::paths;

    TRANSIENT float pathSpeed = 0;      ///< in metres a second; the actions set it in each frame
    TRANSIENT bool moveAndFire = false; ///< on this part of the path
    bool useDotFacing = false;          ///< slower while it doesn't face its target
    float XZClampDist = -1;             ///< how far it is put back to where it can walk, in metres. Not at all below 0
    bool heightClamp = true;            ///< its feet stay on the ground

    void StopDead();
    void SetCanMove(bool can);
    /// Tells the actions once when it has arrived.
    void CheckLocationReached();
    /// The tolerance is in metres.
    void SetClampHeightProperties(bool dropToCollision, float tolerance);
    /// Turns by its clips while it stands.
    void InPlaceAnimTurning();
};
