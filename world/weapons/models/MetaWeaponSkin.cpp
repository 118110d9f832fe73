/*
 * Chooses the list of materials for a weapon type and maps them by shortened names. The static
 * form does this for the table on an object and gives an empty map without one.
 */
#include "world/weapons/models/MetaWeaponSkin.h"

#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"

MetaWeaponSkin::Materials MetaWeaponSkin::MaterialMap(std::string_view weaponType) const
{
    // The comparison is exact, so "rifle" finds nothing, and the list called Auto answers to
    // "Automatic".
    const std::vector<Ref<Material>>* materials = weaponType == "Rifle"       ? &materials_Rifle
                                                  : weaponType == "Automatic" ? &materials_Auto
                                                  : weaponType == "Shotgun"   ? &materials_Shotgun
                                                  : weaponType == "Pistol"    ? &materials_Pistol
                                                                              : nullptr;
    Materials byName;
    if (materials)
        for (const Ref<Material>& material : *materials)
            if (material) {
                const std::string_view path = material->GetName();
                const std::string_view name = path.substr(path.rfind('/') + 1);
                const std::size_t first = name.find('_');
                // In "Gold_Body_2" the second underscore is at 9, which leaves "Gold_Body". With
                // fewer than two underscores the length is npos, and the whole name is the key.
                byName[std::string(name.substr(0, first == name.npos ? first : name.find('_', first + 1)))] = material;
            }
    return byName;
}

MetaWeaponSkin::Materials MetaWeaponSkin::MaterialMap(const SceneObject* object, std::string_view weaponType)
{
    const auto* skin = object ? object->GetComponent<MetaWeaponSkin>() : nullptr;
    return skin ? skin->MaterialMap(weaponType) : Materials();
}

#include "world/weapons/models/MetaWeaponSkin.described.h"
