/*
 * Shows a projectile in the scene while its ProjectileCore does the flying. As long as the core
 * has life left, each frame copies its position and rotation; after that the object stays for its
 * afterlife and is then handed to the pool manager.
 */
#include "world/weapons/Projectile.h"

#include "core/ObjectPoolManager.h"
#include "core/ScratchList.h"
#include "engine/Time.h"
#include "engine/graphics/Renderer.h"
#include "world/weapons/ProjectileCore.h"

float Projectile::ProjectileVelocity() const
{
    return projectileCore ? projectileCore->speed : 0;
}

void Projectile::UpdateTransform()
{
    if (!projectileCore || !projectileCore->MovesItself())
        return;
    GetTransform().SetPosition(projectileCore->state.pos);
    GetTransform().SetRotation(projectileCore->state.rot);
}

void Projectile::SetVisibility(bool isVisible)
{
    // Renderers are only searched for when the state changes.
    if (std::exchange(visible, isVisible) == isVisible)
        return;
    for (Renderer* renderer : GetComponentsInChildren<Renderer>(GetSceneObject(), true))
        renderer->SetEnabled(isVisible);
}

void Projectile::EachFrame()
{
    if (projectileCore && projectileCore->state.life > 0) {
        UpdateTransform();
        return;
    }
    afterlifeTimer -= Time::delta;
    if (afterlifeTimer <= 0)
        ObjectPoolManager::Destroy(&GetSceneObject());
}

void Projectile::PoolObject_Start()
{
    // A pooled object may come back with its timer run out, and would otherwise vanish at once.
    afterlifeTimer = afterlifeTime;
}

void Projectile::PoolObject_OnDestroy()
{
    // The member is emptied before the release, so that whatever this sets off finds no core here,
    // and a second call does nothing.
    if (const auto core = std::exchange(projectileCore, nullptr))
        core->Release();
}

#include "world/weapons/Projectile.described.h"
