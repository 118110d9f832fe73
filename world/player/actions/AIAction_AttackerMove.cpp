// How the player's aim follows his fingers or the mouse.
#include "ai/brain/AIBrain.h"
#include "flow/sessions/PauseManager.h"
#include "missions/scenario/ScenarioManager.h"
#include "platform/SettingsManager.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

// Does its work in BrainAwakeUpdate, so it doesn't depend on having its turn. The input is read
// first, and then zoom, aim and a firm touch go to the PlayerController. The aim itself is held by
// PlatformInputManager between UpdateInput and GetMovement.
class AIAction_AttackerMove final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerMove)

public:
    int EvaluateWeight() override { return Evaluation(ActionWeights::BACKGROUND, "Aiming"); }
    void BrainAwakeUpdate() override
    {
        PlayerController* player = GetPlayerController();
        if (!player || OwnerBrain().IsDead())
            return;
        // Done even while his control is off, so that the region keeps following the fingers.
        UpdateInput();
        const bool isEnabled = player->IsControlEnabled(0, PlayerController::All);
        // Without control both calls are still made, with no pinch and no movement, so the player
        // hears that the input has stopped.
        player->UpdatePinchZoom(isEnabled ? GetPinch() : std::nullopt);
        player->UpdateAiming(isEnabled ? GetMovement() : Vector2());
        if (isEnabled)
            CheckPressure(*player);
    }
    /// He has come to another place.
    void HandleLocationReached() override
    {
        const Transform& place = OwnerBrain().GetTransform();
        if (ScenarioManager* scenario = ScenarioManager::Instance())
            scenario->UpdateAutoRemoveSpawns(place.GetPosition(), place.GetRotation() * Vector3::forward);
    }

private:
    void UpdateInput()
    {
        PlatformInputManager& input = *PlatformInputManager::Instance();
        // Comes before the return below, so that the aim inputs are invalidated in a pause and
        // under the projectile camera too.
        input.InvalidateAimInputs();
        if (CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile) || PauseManager::GamePaused())
            return;
        // Has to come before UpdateAimInputs, which is given this region.
        touchDetectAim.Update();
        input.UpdateAimInputs(&touchDetectAim);
    }
    /// Up is positive.
    static Vector2 GetMovement()
    {
        // No aim counts as no movement. With the axis inverted, (3, 2) becomes (3, -2).
        Vector2 movement = PlatformInputManager::Instance()->GetAim().value_or(Vector2());
        if (SettingsManager::Instance()->GetInvertYAxis())
            movement.y = -movement.y;
        return movement;
    }
    static std::optional<float> GetPinch()
    {
        const PlatformInputManager& input = *PlatformInputManager::Instance();
        // Nothing without touch controls or with the setting off, just what UpdatePinchZoom gets
        // when his control is off.
        return input.UsingTouchControls() && SettingsManager::Instance()->GetEnablePinchToZoom() ? input.GetPinchZoom() : std::nullopt;
    }
    /// A firm touch fires.
    static void CheckPressure(PlayerController& player)
    {
        const PlatformInputManager& input = *PlatformInputManager::Instance();
        if (!input.UsingTouchControls() || !SettingsManager::Instance()->GetEnablePressureTouchShoot())
            return;
        // Both states are passed on, as AIAction_AttackerWeaponFire::IsRequested goes by held for
        // automatic weapons and by pressed for the others.
        if (const std::optional<ControlState> firm = input.GetPressureFire(); firm && (firm->pressed || firm->held))
            player.SetWeaponFireRequested(firm->pressed, firm->held);
    }

    TRANSIENT UIHelperMultiTouchDetectRegion touchDetectAim{nullptr}; ///< all fingers that no control has taken
};
DESCRIBE(AIAction_AttackerMove, AIAction_AttackerWeapon){.fields = {TRANSIENT_FIELD(touchDetectAim, .isPublic = false)}};

const AIActionRegistration<AIAction_AttackerMove> move("attackermove");

} // namespace
