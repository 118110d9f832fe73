// LocationPath.h: ways along places that only have a pose and a few options.
#pragma once

#include "levelscript/markers/MarkUpPath.h"

/// Made while a level is built; no scenario stores it.
class SMk_Location final : public SMk_Base
{
    REFLECTED_OBJECT(SMk_Location)

public:
    struct LocationOptionFlags {
        static constexpr int Stand = 1;
        static constexpr int Crouch = 2;
        static constexpr int Flight = 4;
        static constexpr int Vehicle = 8;
        static constexpr int FaceTargetDirection = 16;
        static constexpr int FaceArrivalDirection = 32;
        static constexpr int VagueStop = 64;
    };
    enum class BehaviourType : std::int32_t { PassThrough = 0, Pause = 1, Action = 2, Melee = 3, Teleport = 4, FireThenMove = 5, Exit = 6 };
    enum class LocationType : std::int32_t { LocationPathNode = 0, LocationCoverPoint = 1 };

    /// Whether a figure ends exactly on it.
    bool BlendToPosition() const { return !IsFlagSet(LocationOptionFlags::VagueStop); }
    bool BlendToFacing() const { return !IsFlagSet(LocationOptionFlags::FaceArrivalDirection); }
    bool WillStand() const { return IsFlagSet(LocationOptionFlags::Stand); }
    bool WillCrouch() const { return IsFlagSet(LocationOptionFlags::Crouch); }
    bool WillCrouchOrStand() const { return WillStand() && WillCrouch(); }
    bool IsMelee() const { return behaviourType == BehaviourType::Melee; }
    bool FireThenMove() const { return behaviourType == BehaviourType::FireThenMove; }
    /// All of them.
    bool IsFlagSet(int flags) const { return (locationOptions & flags) == flags; }
    bool AnyFlagSet(int flags) const { return (locationOptions & flags) != 0; }

    int locationOptions = 0;
    BehaviourType behaviourType = BehaviourType::PassThrough;
    LocationType locationType = LocationType::LocationCoverPoint;
};

/// Here WebOnce is the same as Web.
class LocationPath final : public MarkUpPath
{
    REFLECTED_OBJECT(LocationPath)

public:
    std::vector<std::shared_ptr<SMk_Location>> waypointList;

private:
    ScratchList<SMk_Base*> GetNodes() const override;
};
