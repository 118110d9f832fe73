// IReplicator.h: who wants to know what the players of this device do in a match, such as to tell the other devices.
#pragma once

#include "engine/Math.h"
#include "flow/sessions/ReplicaKey.h"
#include "pvp/lobby/MetaPvP.h"

class AIBrain;

/// ReplicaManager calls these. The key is of whose figure it is. Angles are in degrees.
class IReplicator
{
public:
    virtual ~IReplicator() = default;

    /// Up or down, and to the side.
    virtual void ReplicateLook(const ReplicaKey& /*key*/, Vector2 /*look*/) {}
    virtual void ReplicateTargetPosition(const ReplicaKey& /*key*/, Vector3 /*position*/) {}
    virtual void ReplicatePosition(const ReplicaKey& /*key*/, Vector3 /*position*/) {}
    virtual void ReplicateRotation(const ReplicaKey& /*key*/, Vector3 /*angles*/) {}
    /// He rides along a path.
    virtual void ReplicateSplineFollow(const ReplicaKey& /*key*/, const SplineFollowData& /*step*/) {}
    /// Whether his figure shows here, and on the other device.
    virtual void ReplicateRenderState(const ReplicaKey& /*key*/, bool /*localState*/, bool /*remoteState*/) {}
    virtual void ReplicateShot(const ReplicaKey& /*from*/, const ReplicaKey& /*to*/, MetaPvPShotType /*type*/, PvPShotData /*data*/) {}
    /// His scope passes close to somebody's head. The distance leads from that to the line of sight.
    virtual void ReplicateScopeOver(const ReplicaKey& /*from*/, const ReplicaKey& /*to*/, Vector3 /*distance*/) {}
    virtual void ReplicateScopeZoomed(const ReplicaKey& /*from*/, bool /*state*/) {}
    virtual void ReplicateWeaponSwitch(const ReplicaKey& /*key*/, int /*weaponIndex*/) {}
    virtual void ReplicateOwnerBindings(const ReplicaKey& /*key*/, AIBrain& /*owner*/) {}
};
