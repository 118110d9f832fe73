#include "world/weapons/WeaponEffects.h"

SceneObject* WeaponEffects::CreateVFX(std::string_view /*name*/, Vector3 /*position*/, Transform* /*parent*/)
{
    return nullptr;
}

SceneObject* WeaponEffects::CreateVFX(std::string_view /*name*/, Vector3 /*position*/, Vector3 /*direction*/, Transform* /*parent*/)
{
    return nullptr;
}

SceneObject* WeaponEffects::CreateVFX(std::string_view /*name*/, Vector3 /*position*/, Vector3 /*direction*/, Transform* /*parent*/,
                                      CharController* /*owner*/, const std::vector<Ref<Material>>& /*skinMaterials*/)
{
    return nullptr;
}

SceneObject* WeaponEffects::CreateSpotVFX(std::string_view /*name*/, Vector3 /*position*/, Quaternion /*rotation*/)
{
    return nullptr;
}

void WeaponEffects::CreateVFXDecal(std::string_view /*name*/, std::string_view /*puddle*/, Vector3 /*position*/, Vector3 /*direction*/,
                                   RagdollDeath2* /*ragdoll*/, Transform* /*parent*/, CharController* /*owner*/,
                                   const std::vector<Ref<Material>>& /*skinMaterials*/)
{
}
