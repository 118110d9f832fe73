// IPVPReplica.h: a figure of this device that shows what somebody does who plays on another one.
#pragma once

#include <span>
#include <string_view>

#include "engine/Math.h"
#include "pvp/lobby/MetaPvP.h"

class AIBrain;
class PVPMatch;
class WeaponController;

/// The match calls these with what it hears of his seat. Angles are in degrees.
class IPVPReplica
{
public:
    virtual ~IPVPReplica() = default;

    /// Up or down, and to the side.
    virtual void OnDeserializeLook(Vector2 /*look*/) {}
    /// With force at once, and not little by little.
    virtual void OnDeserializeTargetPosition(Vector3 /*position*/, bool /*force*/) {}
    virtual void OnDeserializePosition(Vector3 /*position*/) {}
    virtual void OnDeserializeRotation(Vector3 /*angles*/) {}
    virtual void OnDeserializeSplineFollow(int /*sequence*/, const SplineFollowData& /*step*/) {}
    virtual void OnDeserializeRenderState(bool /*state*/) {}
    /// Those that were aimed at him, and those that he has fired, the oldest first.
    virtual void OnDeserializeShotsReceived(std::span<const MetaPvPShot> /*shots*/) {}
    virtual void OnDeserializeShotsTaken(std::span<const MetaPvPShot> /*shots*/) {}
    /// The scope of that seat has passed over him.
    virtual void OnDeserializeScopeOver(int /*sourceSeat*/, Vector3 /*distance*/, PVPMatch& /*match*/) {}
    virtual void OnDeserializeScopeZoomed(bool /*state*/) {}
    virtual void OnDeserializeWeaponSwitch(int /*weapon*/) {}

    /// Fires the shot that kills the other one. False if he can't.
    virtual bool TakeKillShot(Vector3 /*target*/, AIBrain* /*targetBrain*/) { return false; }
    virtual bool TakeKillShot(Vector3 /*source*/, Vector3 /*target*/, AIBrain* /*targetBrain*/) { return false; }

    virtual AIBrain* Brain() const = 0;
    virtual bool IsVehicle() const { return false; }
    /// Null for a vehicle.
    virtual const std::vector<Ref<WeaponController>>* Weapons() const { return nullptr; }
    virtual void ShowTaggingID(std::string_view /*text*/, float /*seconds*/) {}
    virtual bool IsDead() const = 0;
};
