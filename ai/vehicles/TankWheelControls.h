// TankWheelControls.h: rolls the wheels and tracks of a tank, each side at its own speed.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

class Material;

struct TankWheelData {
    REFLECTED(TankWheelData)

    Ref<Transform> wheel;   ///< turns about its x axis
    Ref<Transform> rbWheel; ///< its part in physics, or null
    float radius = 0;       ///< in metres
};

/// It goes by how the tank moves and turns.
class TankWheelControls final : public Component
{
    REFLECTED_OBJECT(TankWheelControls)

public:
    static constexpr int frameOrder = MissionOrder::weapons; ///< after the TankMove, which may turn it

    Ref<Transform> speedPositioner; ///< whose speed counts. One beside the middle of the tank also moves when that turns on the spot
    std::vector<TankWheelData> leftWheels;
    std::vector<TankWheelData> rightWheels;
    Ref<SceneObject> leftTrackGFX; ///< what one sees of a track. These two may be null
    Ref<SceneObject> rightTrackGFX;
    Ref<SceneObject> rightTrack; ///< is that far from the middle. Null for none
    bool dynamicWheels = false;  ///< physics moves its part of the wheels
    float scrollRate = 0.005f;   ///< how far the picture of a track moves in 1/60 s, at a metre a second
    std::string textureName = "_MainTex";

    void WhenStarted() override;
    void EachFrame() override;

private:
    struct Side {
        Ref<Material> material; ///< of the track, or null
        float offset = 0;       ///< of its picture
    };

    static Side FindTrack(SceneObject* track);
    /// The speeds are in metres a second.
    void Roll(std::span<const TankWheelData> wheels, Side& side, float speed) const;

    float trackOffsetFromCentre = 0; ///< in metres
    Vector3 vPreviousPosition;       ///< of the one whose speed counts
    Vector3 previousCentre;
    Vector3 previousForward;
    Side left;
    Side right;
};
