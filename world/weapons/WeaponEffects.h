// WeaponEffects.h: what shots leave where they hit.
//
//     WeaponEffects::CreateVFX(info.hitEffect, hit.hitPoint, hit.hitNormal, nullptr);
#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Ref.h"

class CharController;
class Material;
class RagdollDeath2;
class SceneObject;
class Transform;

/// The name is the key of an asset that the mission has loaded, "PF:templates/Spark.json", or one of WeaponManager's. Effects end by
/// themselves. Null if there is none of that name, or no room for another one. The parent may be null.
struct WeaponEffects {
    static SceneObject* CreateVFX(std::string_view name, Vector3 position, Transform* parent);
    static SceneObject* CreateVFX(std::string_view name, Vector3 position, Vector3 direction, Transform* parent);
    /// On a figure, whose skin shows the blood.
    static SceneObject* CreateVFX(std::string_view name, Vector3 position, Vector3 direction, Transform* parent, CharController* owner,
                                  const std::vector<Ref<Material>>& skinMaterials);
    /// Stays where it is.
    static SceneObject* CreateSpotVFX(std::string_view name, Vector3 position, Quaternion rotation);
    /// Behind a figure that was hit. The puddle grows below it when it lies still.
    static SceneObject* CreateVFXDecal(std::string_view name, std::string_view puddle, Vector3 position, Vector3 direction,
                                       RagdollDeath2* ragdoll, Transform* parent, CharController* owner,
                                       const std::vector<Ref<Material>>& skinMaterials);
};
