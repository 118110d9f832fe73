#include "world/weapons/WeaponEffects.h"

#include "core/ObjectPoolManager.h"
#include "engine/World.h"
#include "world/characters/CharController.h"
#include "world/characters/FigureShaderControllers.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponManager.h"

namespace
{

SceneObject* Create(std::string_view name, Vector3 position, Quaternion rotation)
{
    if (name.find(':') != name.npos)
        return ProjectileManager::Instantiate(name, position, rotation);
    const SceneObject* prefab = WeaponManager::GetWeaponHitEffectPrefab(name);
    if (!prefab)
        return nullptr;
    return prefab->GetComponent<PoolObject>() ? ObjectPoolManager::Instantiate(prefab, position, rotation)
                                              : &World::Instantiate(*prefab, position, rotation);
}

SceneObject* Attach(SceneObject* effect, Transform* parent)
{
    if (effect && parent)
        effect->GetTransform().SetParent(parent);
    else if (effect)
        Zub::SceneManager::AddToPartition(*effect, PartitionID::VFX);
    return effect;
}

} // namespace

SceneObject* WeaponEffects::CreateVFX(std::string_view name, Vector3 position, Transform* parent)
{
    return Attach(Create(name, position, {}), parent);
}

SceneObject* WeaponEffects::CreateVFX(std::string_view name, Vector3 position, Vector3 direction, Transform* parent)
{
    return Attach(Create(name, position, Quaternion::LookRotation(direction)), parent);
}

SceneObject* WeaponEffects::CreateVFX(std::string_view name, Vector3 position, Vector3 direction, Transform* parent, CharController* owner,
                                      const std::vector<Ref<Material>>& skinMaterials)
{
    if (!skinMaterials.empty() && owner && owner->GetSceneObject().GetComponentInChildren<BloodShaderController>())
        return nullptr; // He has his spot already.
    SceneObject* effect = CreateVFX(name, position, direction, parent);
    if (auto* blood = effect && !skinMaterials.empty() ? effect->GetComponentInChildren<BloodShaderController>() : nullptr)
        blood->SetSkinMaterials(skinMaterials);
    return effect;
}

SceneObject* WeaponEffects::CreateSpotVFX(std::string_view name, Vector3 position, Quaternion rotation)
{
    return Create(name, position, rotation);
}

SceneObject* WeaponEffects::CreateVFXDecal(std::string_view name, std::string_view puddle, Vector3 position, Vector3 direction,
                                           RagdollDeath2* /*ragdoll*/, Transform* parent, CharController* owner,
                                           const std::vector<Ref<Material>>& skinMaterials)
{
    SceneObject* effect = CreateVFX(name, position, direction, parent, owner, skinMaterials);
    if (effect)
        CreateVFX(puddle, position, direction, &effect->GetTransform());
    return effect;
}
