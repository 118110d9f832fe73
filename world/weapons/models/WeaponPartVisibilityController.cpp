/*
 * Switches two groups of renderers against each other, depending on whether there is a killshot
 * shell. WhenEnabled collects the renderers below the listed objects, and EachFrameLate sets them
 * each frame from that list. Objects put below them later are left out until it is enabled again.
 */
#include "world/weapons/models/WeaponPartVisibilityController.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Renderer.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"

namespace
{

std::vector<Ref<Renderer>> FindRenderers(const std::vector<Ref<SceneObject>>& objects)
{
    std::vector<Ref<Renderer>> renderers;
    for (const Ref<SceneObject>& object : objects)
        if (object)
            for (Renderer* renderer : object->GetComponentsInChildren<Renderer>(true))
                renderers.emplace_back(renderer);
    return renderers;
}

void Enable(const std::vector<Ref<Renderer>>& renderers, bool enable)
{
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->SetEnabled(enable);
}

} // namespace

void WeaponPartVisibilityController::WhenEnabled()
{
    killCamShowRend = FindRenderers(killCamShow);
    killCamHideRend = FindRenderers(killCamHide);
}

void WeaponPartVisibilityController::EachFrameLate()
{
    if (mustBeKillWeapon) {
        // Looked up again each frame until a controller is found above this object. Without one,
        // or while that weapon takes no kill shot, the renderers keep their last state.
        if (!weapon)
            weapon = GetSceneObject().GetComponentInParent<WeaponController>();
        if (!weapon || !weapon->isTakingKillShot)
            return;
    }
    const bool isKillShot = ShellManager::Instance()->GetKillshotShell() != nullptr;
    Enable(killCamShowRend, isKillShot);
    Enable(killCamHideRend, !isKillShot);
}

#include "world/weapons/models/WeaponPartVisibilityController.described.h"
