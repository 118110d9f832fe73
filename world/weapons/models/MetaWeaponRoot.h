// MetaWeaponRoot.h: the model of a weapon, which is put together of parts.
//
//     root.ComposeWeapon({body, barrel, sights});
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Map.h"

class AssetRef;
class Material;
class WeaponController;

/// Makes each part only once, by the name of its template, and hangs it where another part has a place for it. It works in templates, too.
class MetaWeaponRoot final : public Component
{
    REFLECTED_OBJECT(MetaWeaponRoot)

public:
    using Templates = std::span<const SceneObject* const>;

    Ref<WeaponController> weaponController; ///< learns where the model is held, and where shots leave it. May be null.

    /// Shows these parts, and none that it had before.
    void ComposeWeapon(Templates weaponPrefabs);
    /// As ComposeWeapon, but parts from before stay to be seen until HideInactiveParts. The second templates are shown besides.
    void ComposeWeaponAndTransitions(Templates weaponPrefabs, Templates transitionPrefabs);
    /// Destroys the parts that the last change has left over.
    void HideInactiveParts();
    void Show(bool state);
    /// Forgets the parts, which stay.
    void FlushWeaponPartMap() { weaponPartMap.clear(); }

    /// Tells the controller the places of the model, but for those in parts that are left over.
    void BindWeaponLocators();
    /// Lets all parts list their places again: see MetaWeaponPart.
    void RefreshLocators(std::string_view locatorPrefix);

    /// The friendly id of a skin, or empty for none. A later call goes before one that still loads.
    Task<> LoadAndShowWeaponSkinAsync(std::string skinID);
    const std::string& WeaponSkinID() const { return weaponSkinID; }
    /// Paints every WeaponSkinTarget below it, if the server allows that.
    void ApplyWeaponSkin();

    void WhenCreated() override;
    void WhenDestroyed() override { FreeSkinAssetRef(); }

private:
    using PartMap = Map<std::string, Ref<SceneObject>>;

    std::vector<SceneObject*> EnumerateParts(Templates templates);
    SceneObject& GetInstance(PartMap& map, const SceneObject& original);
    void AttachAndShow(std::span<SceneObject* const> instances);
    /// The first of that name, depth first. Null if there is none.
    Transform* FindValid(Transform& from, std::string_view name) const;
    void FreeSkinAssetRef();

    // By the names of the templates.
    STORED PartMap weaponPartMap;
    STORED PartMap weaponPartTransitionMap;
    STORED std::vector<Ref<SceneObject>> activeWeaponParts;
    STORED std::vector<Ref<SceneObject>> inactiveWeaponParts; ///< left over from before

    std::string weaponSkinID; ///< that was last asked for
    Ref<Material> weaponSkinMaterial;
    std::shared_ptr<AssetRef> skinAssetRef; ///< null for none. It holds one reference.
};
