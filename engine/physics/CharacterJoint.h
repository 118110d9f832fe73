// CharacterJoint.h: joins two bodies like a shoulder or a hip.
#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/physics/Rigidbody.h"

struct SoftJointLimit {
    REFLECTED(SoftJointLimit)

    float limit = 0; ///< in degrees
};

/// The body on the same object turns around the anchor, within limits. It takes the pose in which it is enabled as that without any
/// turn. The two bodies don't bump into each other.
class CharacterJoint final : public Component
{
    REFLECTED_OBJECT(CharacterJoint)

public:
    CharacterJoint();
    ~CharacterJoint() override;

    void WhenEnabled() override;
    void WhenDisabled() override;

    /// Null ties it to the place where it is.
    Ref<Rigidbody> connectedBody;
    Vector3 anchor; ///< in the coordinates of this object
    /// In those of the connected one. Computed from the anchor, unless that is switched off.
    Vector3 connectedAnchor;
    bool autoConfigureConnectedAnchor = true;
    Vector3 axis{1, 0, 0};      ///< around which it twists
    Vector3 swingAxis{0, 1, 0}; ///< around which it swings first
    SoftJointLimit lowTwistLimit{-20};
    SoftJointLimit highTwistLimit{70};
    SoftJointLimit swing1Limit{40}; ///< to both sides, as the next
    SoftJointLimit swing2Limit{40};

    /// Whether the limits hold. They do at first.
    void SetHasLimits(bool has);
    /// Takes over what was changed since it was enabled.
    void Rebuild();

private:
    friend class Rigidbody;
    friend class Simulation;
    struct Form;

    bool hasLimits = true;
    std::unique_ptr<Form> form;
};
