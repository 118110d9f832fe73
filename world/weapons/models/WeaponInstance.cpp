/*
 * Finds the points on a composed weapon about which its parts are shown, and answers questions
 * about them by part type. FindPivots searches the objects below the weapon once and fills the
 * pivots map, from which the getters then read. They never search themselves, so FindPivots has to
 * run first, and again if the weapon's parts change.
 */
#include "world/weapons/models/WeaponInstance.h"

#include "core/Helper.h"
#include "world/weapons/models/MetaWeaponRoot.h"

namespace
{

struct PartType {
    std::string_view name;
    std::string_view locator; ///< what models call it. Empty for what has no place of its own.
};
constexpr PartType partTypes[]{{"ammo", "AmmoBelt"}, {"barrel", "Barrel"}, {"grip", "Butt"}, {"magsize", "Magazine"}, {"sights", "Sights"},
                               {"thermal", "Scope"}, {"body", "Body"},     {"bolt", ""},     {"torch", "Spotlight"}};

// Tries the most specific name first. For "barrel" these are "locator_Pivot_barrel",
// "locator_MOD_Barrel", "locator_MOD_barrel", "locator_Barrel" and "Barrel". For "bolt" only the
// first is tried, as it has no locator name to build the others from.
SceneObject* FindPivot(const SceneObject& weapon, const PartType& part)
{
    if (SceneObject* pivot = Helper::FindInChildren(&weapon, fmt::format("locator_Pivot_{}", part.name)); pivot || part.locator.empty())
        return pivot;
    for (const std::string& name : {fmt::format("locator_MOD_{}", part.locator), fmt::format("locator_MOD_{}", part.name),
                                    fmt::format("locator_{}", part.locator), std::string(part.locator)})
        if (SceneObject* pivot = Helper::FindInChildren(&weapon, name))
            return pivot;
    return nullptr;
}

} // namespace

void WeaponInstance::FindPivots()
{
    weaponRoot = GetSceneObject().GetComponent<MetaWeaponRoot>();
    pivots.clear();
    if (!weaponRoot)
        return;
    // The position is a copy from this moment and does not follow when the weapon moves, whereas
    // the transform refers to the object itself. Types without a pivot get no entry, which is how
    // the getters notice that one is missing.
    for (const PartType& part : partTypes)
        if (const SceneObject* pivot = FindPivot(GetSceneObject(), part))
            pivots[std::string(part.name)] = {pivot->GetTransform().GetPosition(), &pivot->GetTransform()};
}

const WeaponInstance::Pivot* WeaponInstance::GetPivot(std::string_view partType) const
{
    const Pivot* pivot = pivots.TryGet(partType);
    return pivot ? pivot : pivots.TryGet("body");
}

Vector3 WeaponInstance::GetPivotPos(std::string_view partType) const
{
    const Pivot* pivot = GetPivot(partType);
    return pivot ? pivot->position : Vector3();
}

Transform* WeaponInstance::GetPivotTransform(std::string_view partType) const
{
    const Pivot* pivot = GetPivot(partType);
    return pivot ? pivot->transform.Get() : nullptr;
}

std::optional<Vector3> WeaponInstance::HasPivotPos(std::string_view partType) const
{
    const Pivot* pivot = pivots.TryGet(partType);
    return pivot ? std::optional(pivot->position) : std::nullopt;
}

#include "world/weapons/models/WeaponInstance.described.h"
