/*
 * Keeps the moving parts of a weapon in step with its carrier. WeaponController holds the
 * movements by type, shows or hides their objects and sets the time of those that are shown; a
 * WeaponAnimSource then copies its pose to the matching target late in the frame. FindMovingParts
 * empties the map before filling it, so movements that are added from elsewhere have to come after
 * it.
 */
#include "world/weapons/looks/WeaponAnims.h"

#include "core/EnumHelper.h"
#include "core/StringHelper.h"
#include "engine/animation/Animator.h"
#include "timeline/TimelineController.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/looks/WeaponBarrelSpinner.h"

// ---- A movement

TimelineController* WeaponAnimRoot::GetTimeline()
{
    // A timeline that was found is kept; a missing one is looked for again at the next call.
    if (!timeline)
        timeline = GetSceneObject().GetComponent<TimelineController>();
    return timeline;
}

void WeaponAnimRoot::SetAnimTime(float time)
{
    TimelineController* found = GetTimeline();
    if (!found)
        return;
    // Set with every call, because PlayAnimRange may have let the timeline run by itself in
    // between.
    found->GetTimeModifierComponent().SetInheritMethod(TimeModifier::InheritMethods::Managed);
    if (found->GetTime() != time)
        found->SetTime(time);
}

void WeaponAnimRoot::PlayAnimRange(std::string_view range, bool forceUpdate)
{
    TimelineController* found = GetTimeline();
    if (!found)
        return;
    found->GetTimeModifierComponent().SetInheritMethod(TimeModifier::InheritMethods::CombineParent); // It goes by itself.
    found->PlayRange(range);
    if (forceUpdate)
        found->DoUpdate();
}

void WeaponAnimRoot::SetCallBackDelegate(const EventHandler& handler)
{
    if (TimelineController* found = GetTimeline()) {
        found->eventCallback = {};
        found->eventCallback.Add(handler);
    }
}

// ---- Parts

std::string_view WeaponAnimPart::GetPartName() const
{
    return animComponentName.empty() ? EnumHelper::EnumName(animComponentID) : animComponentName;
}

Transform* WeaponAnimSource::FindTarget() const
{
    const SceneObject* top = &GetSceneObject();
    // Climbs to the nearest object with a WeaponController, or to the topmost one if there is
    // none. Of several targets with the same name, the first in the list is taken.
    while (top->GetTransform().GetParent() && !top->GetComponent<WeaponController>())
        top = &top->GetTransform().GetParent()->GetSceneObject();
    for (WeaponAnimTarget* target : top->GetComponentsInChildren<WeaponAnimTarget>())
        if (StringHelper::EqualsIgnoreCase(target->GetPartName(), GetPartName()))
            return &target->GetTransform();
    return nullptr;
}

void WeaponAnimSource::EachFrameLate()
{
    // The search runs once after enabling, even if it finds nothing. A target that is added later
    // is found only after the source has been enabled again.
    if (!std::exchange(isSearched, true))
        animTarget = FindTarget();
    if (!animTarget)
        return;
    animTarget->SetLocalPosition(GetTransform().GetLocalPosition());
    animTarget->SetLocalRotation(GetTransform().GetLocalRotation());
}

// ---- Its animator

void WeaponAnimator::Set(std::string_view parameter, bool value)
{
    if (animator)
        animator->SetFlag(Animator::HashOf(parameter), value);
}

void WeaponAnimator::SetSpeed(float speed)
{
    if (animator)
        animator->speed = speed;
}

// ---- The weapon that they belong to

void WeaponController::FindMovingParts()
{
    weaponAnimRoots.clear();
    for (WeaponAnimRoot* root : GetSceneObject().GetComponentsInChildren<WeaponAnimRoot>(true))
        AddWeaponAnim(root->animTypeID, root);
    weaponAnimator = GetSceneObject().GetComponentInChildren<WeaponAnimator>(true);
    barrelSpinner = GetSceneObject().GetComponentInChildren<WeaponBarrelSpinner>(true);
}

void WeaponController::AddWeaponAnim(WeaponAnimTypeID type, WeaponAnimRoot* root)
{
    // A later movement of the same type replaces the earlier one, while null leaves the entry as
    // it was.
    if (root)
        weaponAnimRoots[type] = root;
}

WeaponAnimRoot* WeaponController::GetWeaponAnimByID(WeaponAnimTypeID type) const
{
    const auto found = weaponAnimRoots.find(type);
    return found != weaponAnimRoots.end() ? found->second.Get() : nullptr;
}

void WeaponController::ShowWeaponAnim(WeaponAnimRoot& root, bool show)
{
    // A movement that is already shown must not be thrown back to its start when it is asked for
    // again. The time is reset only when the state changes.
    if (root.GetSceneObject().IsActiveSelf() == show)
        return;
    root.GetSceneObject().SetActive(show);
    root.SetAnimTime(0);
}

void WeaponController::SetWeaponAnim(WeaponAnimTypeID type)
{
    // Shows this one in addition to those already shown; SetWeaponAnims also hides the ones that
    // aren't in its list.
    if (WeaponAnimRoot* root = GetWeaponAnimByID(type))
        ShowWeaponAnim(*root, true);
}

void WeaponController::SetWeaponAnims(std::span<const WeaponAnimTypeID> shown)
{
    // An empty list hides every movement.
    for (const auto& [type, root] : weaponAnimRoots)
        if (root)
            ShowWeaponAnim(*root, std::ranges::find(shown, type) != shown.end());
}

void WeaponController::SynchroniseWeaponAnims(const Animator& animator, const AnimatorStateInfo& state)
{
    // With a length of 2 s, both speeds at 1 and a normalizedTime of 0.5, the time is 1 s. At a
    // speed of 0 the product would be 0 and send the parts back to their start.
    if (animator.speed > 0) // Else they stay where they are.
        SynchroniseWeaponAnims(state.length * state.speedMultiplier * animator.speed * state.normalizedTime);
}

void WeaponController::SynchroniseWeaponAnims(float time)
{
    constexpr float ahead = 1 / 60.f; // The hands are drawn with the next frame.

    // Hidden movements can be left out, since ShowWeaponAnim sets their time when they appear.
    for (const auto& [type, root] : weaponAnimRoots)
        if (root && root->GetSceneObject().IsActiveSelf())
            root->SetAnimTime(time + ahead);
}

void WeaponController::StartWeaponObjectReloadAnims()
{
    if (weaponAnimator)
        weaponAnimator->StartReload();
}

void WeaponController::StopWeaponObjectReloadAnims()
{
    if (weaponAnimator)
        weaponAnimator->StopReload();
}

#include "world/weapons/looks/WeaponAnims.described.h"
