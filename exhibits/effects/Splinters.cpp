/*
 * Takes splinters from the pool, turns them to look along the direction and gives them the
 * surface's material. Without an object from the pool nothing happens.
 */
#include "exhibits/effects/Splinters.h"

#include "core/ObjectPoolManager.h"
#include "engine/graphics/Material.h"
#include "engine/particles/ParticleSystemRenderer.h"

void ThrowSplinters(const SceneObject& original, const Renderer& surface, Vector3 place, Vector3 direction)
{
    if (SceneObject* splinters = ObjectPoolManager::Instantiate(&original, place, Quaternion::LookRotation(direction)))
        splinters->RequireComponent<ParticleSystemRenderer>().SetMaterial(surface.GetMaterial());
}
