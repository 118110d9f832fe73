// WeaponInstance.h: a copy of a whole weapon, as WeaponFactory makes it.
#pragma once

#include "content/game/PrefabFactory.h"
#include "engine/Map.h"
#include "engine/Math.h"

class MetaWeaponRoot;

/// Lies on its root. Menus ask it where its parts are, by their types: "ammo", "barrel", "grip", "magsize", "sights",
/// "thermal", "body", "bolt" and "torch".
class WeaponInstance final : public PrefabInstance
{
    REFLECTED_OBJECT(WeaponInstance)

public:
    /// Looks for the points about which menus turn the weapon when they show a part. Until then there are none.
    void FindPivots();
    /// As it was then, in the world. Parts without one take that of the body, or else zero.
    Vector3 GetPivotPos(std::string_view partType) const;
    /// Null if there is none, either.
    Transform* GetPivotTransform(std::string_view partType) const;
    /// Without the body's.
    std::optional<Vector3> HasPivotPos(std::string_view partType) const;

    /// Null until FindPivots.
    MetaWeaponRoot* WeaponRoot() const { return weaponRoot; }

private:
    struct Pivot {
        Vector3 position;
        Ref<Transform> transform;
    };
    const Pivot* GetPivot(std::string_view partType) const;

    Map<std::string, Pivot> pivots; ///< by part type
    Ref<MetaWeaponRoot> weaponRoot;
};
