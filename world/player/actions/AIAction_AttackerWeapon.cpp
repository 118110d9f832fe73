/*
 * Finds what the derived actions work with: figure, player and animator come from the owning
 * brain, the weapon from the figure. They are looked up anew with each call, so a change of weapon
 * shows at once. Without a brain they are null, and the methods built upon them pass that on.
 */
#include "world/player/actions/AIAction_AttackerWeapon.h"

#include "ai/brain/AIBrain.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/weapons/WeaponController.h"

CharController* AIAction_AttackerWeapon::GetCharController() const
{
    return HasBrain() ? OwnerBrain().OwnerChar() : nullptr;
}

PlayerController* AIAction_AttackerWeapon::GetPlayerController() const
{
    return HasBrain() ? OwnerBrain().OwnerPlayerController() : nullptr;
}

WeaponController* AIAction_AttackerWeapon::GetWeapon() const
{
    const CharController* figure = GetCharController();
    return figure ? figure->GetWeapon() : nullptr;
}

Animator* AIAction_AttackerWeapon::GetAnimator() const
{
    return HasBrain() ? OwnerBrain().OwnerAnim() : nullptr;
}

WeaponController* AIAction_AttackerWeapon::GetRequestedWeaponGadget() const
{
    const PlayerController* player = GetPlayerController();
    WeaponController* requested = player ? player->GetWeaponByIndex(player->requestedWeapon) : nullptr;
    // Null also if he holds the requested one already, so a gadget in his hand doesn't count as a
    // new request.
    return requested && requested != player->GetWeapon() && requested->IsGadget() ? requested : nullptr;
}

std::int32_t AIAction_AttackerWeapon::GetUpperbodyState() const
{
    return AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_upperbody);
}

std::int32_t AIAction_AttackerWeapon::GetFullbodyState() const
{
    return AttackerAnimation::GetStateID(GetAnimator(), AttackerAnimation::layerID_fullbody);
}

#include "world/player/actions/AIAction_AttackerWeapon.described.h"
