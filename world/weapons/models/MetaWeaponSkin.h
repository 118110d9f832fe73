// MetaWeaponSkin.h: a table of materials for each type of weapon.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Map.h"

class Material;

class MetaWeaponSkin final : public Component
{
    REFLECTED_OBJECT(MetaWeaponSkin)

public:
    using Materials = Map<std::string, Ref<Material>>;

    std::vector<Ref<Material>> materials_Rifle;
    std::vector<Ref<Material>> materials_Auto;
    std::vector<Ref<Material>> materials_Shotgun;
    std::vector<Ref<Material>> materials_Pistol;

    /// Those for a type such as "Rifle", by the first two words of their names: "weapons/Gold_Body_2" is "Gold_Body". Of equal ones the
    /// last counts. Empty for other types.
    Materials MaterialMap(std::string_view weaponType) const;
    /// The materials of the object's table, if there are such an object and table.
    static Materials MaterialMap(const SceneObject* object, std::string_view weaponType);
};
