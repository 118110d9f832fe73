// How the player walks when the level sends him to another place.
#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"

using namespace AnimationConstants;

namespace
{

/// AIAction_MoveTo chooses the way. This gives him his speed, lets his arms swing, and lets one hear his steps.
class AIAction_PlayerMovement final : public AIAction
{
    REFLECTED_OBJECT(AIAction_PlayerMovement)

public:
    float runspeed = 4; ///< in metres a second, as all speeds here
    float walkspeed = 2;
    float acc = 0.2f; ///< the share of the way to the new speed in each 60th of a second, as he becomes faster
    float dec = 0.4f; ///< and slower
    // The speed last handed to the path. BrainAwakeUpdate writes it only while he isn't stopped,
    // so after a halt it keeps its last small value.
    float currentMoveSpeed = 0;
    float closeTurnSpeed = 12; ///< see AIPathBrain, like the next two. Below 0 it keeps its own
    float farTurnSpeed = 6;
    bool useDotFacing = false;

    void PostCharacterSetup() override
    {
        AIPathBrain* path = OwnerBrain().PathBrain();
        if (!path)
            return;
        // Only a first value: once there is a player, BrainAwakeUpdate sets the speed anew in each
        // of its frames.
        path->pathSpeed = 2;
        path->slowdownDistance = 1;         // In metres,
        path->pickNextWaypointDistance = 3; // as this.
        path->useBasicMovement = false;
        path->ForceInitialMoveDirection();
        path->SetClampHeightProperties(false, std::numeric_limits<float>::max());
    }
    int EvaluateWeight() override
    {
        if (!OwnerBrain().OwnerPlayerController())
            return Evaluation(ActionWeights::INACTIVE, "No Player Controller");
        // The weighing itself holds him: it stops the path and sets both walking blends to 0 at
        // once, in the animator too, where Blend would fade them out. The test for a playing
        // cutscene comes first, so that the manager is asked about the player's control only
        // during one.
        if (PlayerController::finalKillShotActive || (CutsceneManager::IsPlaying() && !CutsceneManager::Instance()->allowPlayerControl)) {
            if (AIPathBrain* path = OwnerBrain().PathBrain())
                path->StopDead();
            legs = arms = {};
            if (Animator* animator = OwnerBrain().OwnerAnim()) {
                animator->SetNumber(animVAR_BlendIdleMove, 0);
                animator->SetNumber(animVAR_BlendIdleMoveUpperbody, 0);
            }
            return Evaluation(ActionWeights::INACTIVE, "Held");
        }
        return Evaluation(ActionWeights::BACKGROUND, "Moving");
    }
    void BrainAwakeUpdate() override
    {
        PlayerController* player = OwnerBrain().OwnerPlayerController();
        AIPathBrain* path = OwnerBrain().PathBrain();
        // Done in each update and even without a player, so a changed turning field reaches the
        // path with the next frame.
        if (path)
            SetTurning(*path);
        if (!player)
            return;
        UpdateRunSpeed();
        // Here currentMoveSpeed is still that of the frame before, so the path runs on while he
        // slows down. From 4 with dec at 0.4 and 60 frames a second he has 2.4, 1.44 and so on;
        // the eighth step gives about 0.07, and the frame after that stops him. As he sets off,
        // targetSpeed alone is enough to end the halt.
        const bool isStopped = currentMoveSpeed < 0.1f && targetSpeed < 0.01f;
        if (path && !isStopped) {
            path->pathSpeed = currentMoveSpeed = currentSpeed;
            path->DoClampChecks();
        } else if (path) {
            path->StopDead();
            path->pathSpeed = 0;
        }
        legs.target = path && !isStopped ? 1.f : 0.f;
        // The arms swing only while the legs walk, and only if the player allows it, for instance
        // not in each state of his weapon.
        arms.target = legs.target > 0 && player->CanShowUpperbodyMoveAnim() ? 1.f : 0.f;
        if (legs.target > 0) {
            constexpr float none = 0.00001f;
            // Left alone while he stands, so the choice between the two ways of walking doesn't
            // change as the legs fade out. As long as the arms have no share yet, the value jumps
            // to its target; later it glides there in Blend. arms.now is still that of the last
            // frame here.
            firing.target = path->moveAndFire ? 1.f : 0.f;
            if (arms.now < none)
                firing.now = firing.target;
        }
        // Runs for a standing player too, as the legs and arms need further frames to fade to 0.
        Blend(*player);
    }
    std::string ActionStatus() override
    {
        return fmt::format("{}\nSpeeds\ncurrent: {}\nTarget: {}\nPath Brain Speed {}", AIAction::ActionStatus(), currentSpeed, targetSpeed,
                           currentMoveSpeed);
    }

private:
    struct BlendValue {
        float now = 0;
        float target = 0;
    };

    void SetTurning(AIPathBrain& path) const
    {
        if (closeTurnSpeed >= 0)
            path.turningSpeedClose = closeTurnSpeed;
        if (farTurnSpeed >= 0)
            path.turningSpeedFar = farTurnSpeed;
        path.useDotFacing = useDotFacing;
    }
    void UpdateRunSpeed()
    {
        // Both the flag and IsMoving have to hold, or he brakes. If he has no such action,
        // targetSpeed stays as it was.
        if (const auto* moveTo = OwnerBrain().FindAction<AIAction_MoveTo>())
            targetSpeed = moveTo->moveToActive && moveTo->IsMoving() ? runspeed : 0;
        // Becoming faster takes acc, anything else dec. From 0 to 4 with acc at 0.2, the first
        // 60th of a second gives 0.8 and the second 1.44. The time is counted in 60ths, to fit the
        // meaning of both shares.
        currentSpeed = Zub::Math::Interp(currentSpeed, targetSpeed, targetSpeed > currentSpeed ? acc : dec, 60 * Time::delta);
    }
    void Blend(const PlayerController& player)
    {
        constexpr float movingRate = 0.15f, firingRate = 0.25f;
        // The values move on before the animator is looked for, so they stay in step with their
        // targets even without one.
        legs.now = player.BlendByRate(legs.now, legs.target, movingRate);
        arms.now = player.BlendByRate(arms.now, arms.target, movingRate);
        firing.now = player.BlendByRate(firing.now, firing.target, firingRate);
        Animator* animator = OwnerBrain().OwnerAnim();
        if (!animator)
            return;
        animator->SetNumber(animVAR_BlendIdleMove, legs.now);
        animator->SetNumber(animVAR_BlendIdleMoveUpperbody, arms.now);
        animator->SetNumber(animVAR_BlendMoveAndFire, firing.now);
        animator->SetNumber(animVAR_BlendWalkRun, 1);
        PlaySteps(animator->GetNumber(animVAR_FootstepCurve));
    }
    /// One with each rise of the curve.
    void PlaySteps(float curve)
    {
        // The exchange stores the new value and yields the one of the frame before. With 0, 0.2,
        // 0.5, 0.4 and 0.6 a step sounds at 0.2 and at 0.6: 0.5 belongs to the same rise, and the
        // fall to 0.4 clears hasStepped. A level stretch ends a rise as well.
        const bool isRising = curve > std::exchange(lastCurve, curve);
        if (isRising && !hasStepped) {
            const std::string_view step = isLeftNext ? "Foley/FS_PLR_L" : "Foley/FS_PLR_R";
            Sound::Play(step, &OwnerBrain().GetSceneObject());
            // Tells the sound how much of the walk shows, from 0 to 1, as he starts or stops
            // between two steps.
            Sound::SetParameter(step, &OwnerBrain().GetSceneObject(), "FS_BLEND", legs.now);
            isLeftNext = !isLeftNext;
        }
        hasStepped = isRising;
    }

    TRANSIENT float currentSpeed = 0; ///< on its way to the next one
    TRANSIENT float targetSpeed = 0;
    // From 0 as he stands to 1 as he walks, and for the last one, as he fires while he does.
    TRANSIENT BlendValue legs;
    TRANSIENT BlendValue arms;
    TRANSIENT BlendValue firing;
    TRANSIENT float lastCurve = 0;
    TRANSIENT bool isLeftNext = false;
    TRANSIENT bool hasStepped = false; ///< in this rise
};
DESCRIBE(AIAction_PlayerMovement,
         AIAction){.fields = {FIELD(runspeed), FIELD(walkspeed), FIELD(acc), FIELD(dec), FIELD(currentMoveSpeed), FIELD(closeTurnSpeed),
                              FIELD(farTurnSpeed), FIELD(useDotFacing), TRANSIENT_FIELD(currentSpeed, .isPublic = false),
                              TRANSIENT_FIELD(targetSpeed, .isPublic = false), TRANSIENT_FIELD(legs, .isPublic = false),
                              TRANSIENT_FIELD(arms, .isPublic = false), TRANSIENT_FIELD(firing, .isPublic = false),
                              TRANSIENT_FIELD(lastCurve, .isPublic = false), TRANSIENT_FIELD(isLeftNext, .isPublic = false),
                              TRANSIENT_FIELD(hasStepped, .isPublic = false)}};

const AIActionRegistration<AIAction_PlayerMovement> movement("playermovement");

} // namespace
