// How clips move the figures of a film.
#include "engine/Time.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/StateBehaviour.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

/// The clips of one layer move the figure, and keep to the film by "cutsceneNormalisedTime".
class CutsceneSyncSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(CutsceneSyncSMB)

public:
    int movementLayer = 0;
    float moveScale = 1;

    void EachFrame(Animator& animator, const AnimatorStateInfo& /*state*/, int layer) override
    {
        // The number stays at its last value after a film, because cutsceneProgressNorm does.
        const CutsceneManager* films = CutsceneManager::Instance();
        if (films && layer == movementLayer)
            animator.SetNumber(AnimationConstants::anim_CutsceneNormalisedTime, films->cutsceneProgressNorm);
    }

    void WhenRootMoves(Animator& animator, const AnimatorStateInfo& /*state*/, int layer) override
    {
        // The layer is compared first, so that another layer doesn't use up the frame. Within one
        // frame only the first call moves the figure: two states that blend would otherwise add
        // the same movement twice.
        if (layer != movementLayer || std::exchange(lastFrameCalculated, Time::frameCount) == Time::frameCount)
            return;
        Transform& place = animator.GetTransform();
        place.SetRotation(place.GetRotation() * animator.GetDeltaRotation());
        // Only the distance is scaled, not the turn above: with a moveScale of 0.5, a step of 0.2
        // becomes 0.1.
        place.SetPosition(place.GetPosition() + animator.GetDeltaPosition() * moveScale);
    }

private:
    // No frame has this number, so the first call counts.
    int lastFrameCalculated = -1;
};
DESCRIBE(CutsceneSyncSMB,
         StateBehaviour){.fields = {FIELD(movementLayer), FIELD(moveScale), TRANSIENT_FIELD(lastFrameCalculated, .isPublic = false)}};

} // namespace
