// How the player puts one weapon away and takes up another one.
#include "ai/brain/AIBrain.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "missions/MatchServices.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponController.h"

using namespace AttackerAnimation;

namespace
{

// Works as a small state machine: stage goes from Holstering through Holstered and Drawing to
// Done, led by the state of the upper body's animation and not by a timer. The weapon itself is
// exchanged at the first sight of the draw state. Done also means that no switch is running.
class AIAction_AttackerWeaponSwitch final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerWeaponSwitch)

public:
    int EvaluateWeight() override
    {
        // Holds the weight until the draw is over. Once the weapons are exchanged, the requested
        // one is in his hands and would read as no request.
        if (stage != Stage::Done)
            return Evaluation(ActionWeights::SWITCH_WEAPON, "In Progress");
        PlayerController* player = GetPlayerController();
        if (!player || player->GetWeaponByIndex(player->requestedWeapon) == player->GetWeapon())
            return Evaluation(ActionWeights::INACTIVE, "No Request");
        // A forced request asks for None of the controls, his own choice for All.
        if (!player->IsControlEnabled(animID_Upperbody_Holster,
                                      player->requestedWeaponForced ? PlayerController::None : PlayerController::All))
            return Evaluation(ActionWeights::INACTIVE, "No Player Control");
        if (!player->CanFullbodyAnimUseWeapon(animID_Upperbody_Holster))
            return Evaluation(ActionWeights::INACTIVE, "CanFullbodyAnimUseWeapon animID_Upperbody_Holster");
        return Evaluation(ActionWeights::SWITCH_WEAPON, "Weapon Request");
    }
    void ActivateAction() override
    {
        stage = Stage::Holstering;
        // The holster flag waits for BrainActiveUpdate, which sets it once the zoom is gone.
        animRequested = false;
        SetSightsAvailable(false);
    }
    void DeactivateAction() override
    {
        stage = Stage::Done;
        if (Animator* animator = GetAnimator()) {
            animator->SetFlag(animVAR_Holster, false);
            animator->SetFlag(animVAR_Draw, false);
        }
        SetSightsAvailable(true);
    }
    void BrainActiveUpdate() override
    {
        PlayerController* player = GetPlayerController();
        if (!player || !GetAnimator())
            return;
        player->SetWeaponSightsAvailable(false, false);
        if (player->sightsZoomBlend > 0) // The scope goes down first.
            return;
        if (!std::exchange(animRequested, true)) {
            GetAnimator()->SetFlag(animVAR_Holster);
            // Noted only when the holstering begins, so a change of mind while the scope goes down
            // needs no new start.
            weaponRequested = player->requestedWeapon;
            if (WeaponController* weapon = player->GetWeapon())
                Sound::Play("Wpn/Foley/Gen_Switch_Weapon", &weapon->GetSceneObject());
        }
        if (player->requestedWeapon != weaponRequested)
            BeginAnew(*player);
        FollowAnimation(*player);
    }

private:
    enum class Stage : std::int32_t { Holstering, Holstered, Drawing, Done };

    void SetSightsAvailable(bool available) const
    {
        if (PlayerController* player = GetPlayerController())
            player->SetWeaponSightsAvailable(available, false);
    }
    /// He has changed his mind, and puts away what he was about to take.
    void BeginAnew(PlayerController& player)
    {
        // Has to come before weaponRequested is overwritten, as it needs the index that was given
        // up.
        player.WeaponSwitch(weaponRequested, true, true, animID_Upperbody_Holster);
        weaponRequested = player.requestedWeapon;
        GetAnimator()->SetFlag(animVAR_Draw, false);
        stage = Stage::Holstering;
    }
    void FollowAnimation(PlayerController& player)
    {
        Animator& animator = *GetAnimator();
        const std::int32_t state = GetUpperbodyState();
        if (state == animID_Upperbody_Holster) {
            // The holster state is reached, so its flag has done its work. The draw is asked for
            // already, to follow it.
            animator.SetFlag(animVAR_Holster, false);
            animator.SetFlag(animVAR_Draw);
            stage = Stage::Holstered;
        } else if (state == animID_Upperbody_Draw) {
            // The draw state can last many frames, but the broadcast and the exchange belong to
            // the first one only. Setting stage to Drawing shuts out the others.
            if (stage != Stage::Drawing) {
                MatchServices::replicaWeaponSwitched->Broadcast("replicaWeaponSwitched", OwnerBrain().replicaKey, weaponRequested);
                player.SwitchToRequestedWeapon();
                stage = Stage::Drawing;
            }
            animator.SetFlag(animVAR_Holster, false);
            animator.SetFlag(animVAR_Draw, false);
        } else if (stage == Stage::Drawing) {
            // He was drawing and has left that state, so the switch is complete and EvaluateWeight
            // looks for requests again.
            stage = Stage::Done;
        } else { // Again, as they are lost if the level gives him another weapon.
            // In Holstered the holster state has been seen, so only the draw is left to ask for.
            animator.SetFlag(stage == Stage::Holstering ? animVAR_Holster : animVAR_Draw);
        }
    }

    TRANSIENT Stage stage = Stage::Done;
    TRANSIENT bool animRequested = false;
    TRANSIENT int weaponRequested = 0; ///< an index. The player may ask for another one meanwhile
};
DESCRIBE(AIAction_AttackerWeaponSwitch,
         AIAction_AttackerWeapon){.fields = {TRANSIENT_FIELD(stage, .isPublic = false), TRANSIENT_FIELD(animRequested, .isPublic = false),
                                             TRANSIENT_FIELD(weaponRequested, .isPublic = false)}};

const AIActionRegistration<AIAction_AttackerWeaponSwitch> weaponSwitch("attackerweaponswitch");

} // namespace
