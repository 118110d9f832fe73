// PuppetController.h: a ragdoll that follows an animated figure, or is followed by it.
#pragma once

#include "engine/Component.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Rigidbody.h"

/// How a puppet dies.
struct PuppetStateSettings {
    REFLECTED(PuppetStateSettings)

    float killDuration = 1; ///< in seconds: so long its muscles take to go limp
    /// What is left of the muscles' strength, as a part of it, and how much of their joints' speed they take in a second.
    float deadMuscleWeight = 0.01f;
    float deadMuscleDamper = 2;
    /// Once no body is faster, the puppet freezes: the square of metres a second.
    float maxFreezeSqrVelocity = 0.02f;
    bool freezePermanently = false; ///< it can't be resurrected then
    /// While it lives, its joints turn freely and its limbs pass through each other.
    bool enableAngularLimitsOnKill = true;
    bool enableInternalCollisionsOnKill = true;
};

/// A body of the puppet, and the bone of the figure that belongs to it.
struct PuppetMuscle {
    REFLECTED(PuppetMuscle)

    Ref<Rigidbody> body;
    Ref<CharacterJoint> joint; ///< null for the puppet's root
    Ref<Transform> target;
    Quaternion rotationOfTarget; ///< as seen from the body, when both have the same pose
};

/// It stands on the object that holds the bodies, beside the figure.
class PuppetController : public Component
{
    REFLECTED_OBJECT(PuppetController)

public:
    enum class Mode {
        Active,    ///< physics moves the bodies, and these the figure
        Kinematic, ///< the bodies follow the figure
        Disabled   ///< the bodies are left where they are and touch nothing
    };
    enum class State { Alive, Dead, Frozen };

    Ref<Transform> targetRoot; ///< of the figure
    /// The first is the root's. Where it is empty, it is filled with all bodies below and the figure's bones of the same names: as soon as
    /// targetRoot is known, at the latest before the first frame. Both must have the same pose then.
    std::vector<PuppetMuscle> muscles;

    Mode GetMode() const { return mode; }
    void SetMode(Mode newMode);
    State GetState() const { return state; }

    /// It dies, and freezes as soon as it has come to rest.
    void Freeze(const PuppetStateSettings& newSettings);
    void Resurrect();

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenStarted() override;
    void WhenDisabled() override;
    void EachPhysicsStep() override;
    /// After the animation, whose pose is what the muscles strive for.
    static constexpr int frameOrder = 10;
    void EachFrameLate() override;

private:
    void FindMuscles();
    /// Gives the bodies what mode and state ask for.
    void Apply();
    void FollowFigure();
    void MoveFigure();
    /// Clips don't write all that physics has moved.
    void PutBackFigure();
    void PullMuscles(float weight, float damper);

    STORED Mode mode = Mode::Kinematic;
    State state = State::Alive;
    PuppetStateSettings settings;
    float secondsDead = 0;
    std::vector<Quaternion> wantedRotations; ///< of the muscles, as seen from those above them

    struct Pose {
        Ref<Transform> bone;
        Vector3 position;
        Quaternion rotation;
    };
    std::vector<Pose> posesBefore;   ///< in their parents, before physics moved the figure
    std::vector<Vector3> lastPlaces; ///< of the bones that the muscles followed
};
