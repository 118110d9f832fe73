// MetaWeaponPart.h: a part of a weapon's model, such as its barrel, and the places that it has for others.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

/// Lies on the template of each part. "WPN_Rifle_Barrel_2" is a Barrel, whose place is called "locator_MOD_Barrel".
class MetaWeaponPart final : public Component
{
    REFLECTED_OBJECT(MetaWeaponPart)

public:
    static constexpr std::string_view defaultPrefix = "locator";

    std::string partName; ///< empty until somebody asks, unless an author gave it another one
    const std::string& PartName();

    /// Copies what the part links to, and lists its places. Once: copies of a part know theirs.
    void Prepare();
    /// Lists the places whose names begin with a word that contains the prefix.
    void EnumerateLocators(std::string_view locatorPrefix);

    /// The place for another part. Null, also in the next ones, if there is none.
    Transform* FindLocator(const SceneObject& part) const;
    /// The first place that others in the list have for it.
    static Transform* FindParent(const SceneObject& child, std::span<SceneObject* const> instances);
    static Transform* FindPart(std::string_view findName, std::span<SceneObject* const> instances);

    void WhenCreated() override { Prepare(); }

private:
    STORED bool isPrepared = false;
    STORED std::vector<Ref<Transform>> locators; ///< of two for the same part, the last counts
};
