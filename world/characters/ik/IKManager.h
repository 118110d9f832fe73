// IKManager.h: how far hands are drawn to their weapons, and how the player's clips hold these by themselves.
#pragma once

#include <string_view>

#include "core/Geometry.h"
#include "core/Singletons.h"
#include "engine/Map.h"
#include "flow/sessions/IGameSession.h"

/// How a controller of the player's arms holds its weapons while nothing happens. What the clips add to that, such as a recoil, stays when
/// the weapon is placed before the camera. All as seen from the arms' root; a bone that these lack has no pose.
struct IKRefPose {
    struct Pose {
        TransPosRot rightProp; ///< where the right hand holds the weapon
        TransPosRot leftProp;
        TransPosRot spine;
    };

    Pose hip;
    Pose sights;
    Pose killShotHip; ///< while the kill camera follows a shot
    Pose killShotSights;
};

class IKManager final : public MonoSingletonAuto<IKManager>, public IGameSession
{
    REFLECTED_OBJECT(IKManager)

public:
    // For all hands. Each mission begins with these.
    TRANSIENT bool ikEnabled = true;
    TRANSIENT float ikBlend = 1; ///< from 0 to 1

    /// In degrees: how a weapon's grip for the menus is turned against the left hand that holds it.
    Vector3 weaponIKAvatarBodgeL{4.5372f, 90, 90};

    /// Of a controller by its key, such as "ARMS_rifle". Null if there is none.
    const IKRefPose* GetIKRefPose(std::string_view controller) const;
    /// Tries out all controllers of the player's arms that aren't known yet, within the call. While the figure isn't loaded, nothing
    /// happens.
    void RecordRefPoses();
    bool RefPosesRecorded() const { return !refPoses.empty(); }

    void OnMissionStart(SessionMission& mission) override;

private:
    Map<std::string, IKRefPose> refPoses; ///< by keys in upper case. They stay where they are
};
