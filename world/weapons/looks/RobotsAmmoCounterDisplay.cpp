/*
 * Shows a weapon's remaining rounds by leaving one renderer on in each column of digits and one
 * lamp beside them. Enabling gathers and blanks the renderers and looks for the host; without a
 * host the component switches itself off. After that, an update first has to find the controller,
 * and later ones read its clip, move the shown number towards it and redraw. CountOn has to run
 * before ShowCount, which draws displayAmmo and not the true count.
 */
#include "world/weapons/looks/RobotsAmmoCounterDisplay.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Renderer.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// No renderer has the index -1, so ShowOnly turns all of them off with it; 10 is the index right
// after the digits 0 to 9.
constexpr int none = -1, noNumber = 10, highest = 99;

} // namespace

RobotsAmmoCounterDisplay::Renderers RobotsAmmoCounterDisplay::Collect(const SceneObject* object)
{
    const auto found = object ? object->GetComponentsInChildren<Renderer>() : std::vector<Renderer*>();
    return {found.begin(), found.end()};
}

void RobotsAmmoCounterDisplay::ShowOnly(const Renderers& renderers, int shown)
{
    // The place in the list is the digit itself, so the order of the objects matters. A null entry
    // is skipped but keeps its place.
    for (int i = 0; i < static_cast<int>(renderers.size()); ++i)
        if (renderers[i])
            renderers[i]->SetEnabled(i == shown);
}

void RobotsAmmoCounterDisplay::WhenEnabled()
{
    unitsRend = Collect(units);
    tensRend = Collect(tens);
    warningRend = Collect(warning);
    for (const Renderers* each : {&unitsRend, &tensRend, &warningRend})
        ShowOnly(*each, none);
    const Transform* parent = GetTransform().GetParent();
    const SceneObject* body = scoped   ? Helper::FindInChildren(&GetSceneObject(), "WEP_ScopeHUDSquare_01Scanlines")
                              : parent ? Helper::FindInChildren(&parent->GetSceneObject(), "Body")
                                       : nullptr;
    host = body ? body->GetComponentInChildren<Renderer>() : nullptr;
    if (!host)
        SetEnabled(false);
}

void RobotsAmmoCounterDisplay::FindController()
{
    const SceneObject* start = scoped ? World::FindSceneObject("AmmoCounter") : &GetSceneObject();
    controller = start ? start->GetComponentInParent<WeaponController>() : nullptr;
    if (!controller)
        return;
    // Begins at the present count, so that the number doesn't climb from 0 when the display first
    // appears.
    displayAmmo = controller->currentClipAmmo;
}

void RobotsAmmoCounterDisplay::EachFrame()
{
    constexpr float updateInterval = 0.033f; // in seconds

    if (!host || !host->IsEnabled())
        return;
    timeSinceUpdate += Time::delta;
    if (timeSinceUpdate <= updateInterval)
        return;
    // Keeps the remainder: 0.04 s leaves 0.007 s for the next update. A long frame still causes
    // one update, not several.
    timeSinceUpdate = std::fmod(timeSinceUpdate, updateInterval);
    if (!controller) {
        FindController();
        return;
    }
    actualAmmo = controller->currentClipAmmo;
    maxAmmo =
        controller->WeaponController::ACLoadInfo().capacity; // Its own, not the pair's. It may only get its stats now, or better ones.
    // A clip of 30 gives 5, so the lamp for few rounds lights at 5 or below. Without a clip the
    // level is -1, which a count of 0 still exceeds.
    warningLevel = maxAmmo == 0 ? none : maxAmmo / 10 + 2;
    CountOn();
    ShowCount();
}

/// Upwards in ever smaller steps, downwards at once.
void RobotsAmmoCounterDisplay::CountOn()
{
    // From 0 to 30 it shows 8, then 14, then 19. The added 1 keeps it moving once the gap is below
    // 4, where the division gives 0. The upper limit is the clip's size, or the shown number if
    // that is already higher.
    if (actualAmmo < displayAmmo)
        displayAmmo = actualAmmo;
    else if (actualAmmo > displayAmmo)
        displayAmmo = std::min(displayAmmo + (actualAmmo - displayAmmo) / 4 + 1, std::max(maxAmmo, displayAmmo));
}

void RobotsAmmoCounterDisplay::ShowCount()
{
    // The two flags must agree: the scope's display shows with the overlay, the body's without it.
    const bool shows = scoped == controller->IsScopeOverlayVisible();
    // Keeps both digits within 0 to 9, so 120 rounds show as 99. The lamp below compares the
    // unclamped number.
    const int count = std::clamp(displayAmmo, 0, highest);
    ShowOnly(unitsRend, !shows ? none : maxAmmo == 0 ? noNumber : count % 10);
    ShowOnly(tensRend, !shows ? none : maxAmmo == 0 ? noNumber : count / 10);
    ShowOnly(warningRend, !shows ? none : displayAmmo > warningLevel ? 0 : 1);
}

#include "world/weapons/looks/RobotsAmmoCounterDisplay.described.h"
