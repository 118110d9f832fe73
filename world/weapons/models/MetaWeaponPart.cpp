/*
 * Matches the parts of a weapon to the places on other parts by the last piece of their names.
 * Prepare fills the list of places through EnumerateLocators. FindParent then asks the other
 * instances in turn, and FindLocator compares their places with the PartName of the child.
 */
#include "world/weapons/models/MetaWeaponPart.h"

#include "engine/NumberText.h"
#include "engine/SceneObject.h"
#include "sceneio/links/PrefabLink.h"

namespace
{

std::string_view GetLastPiece(std::string_view name)
{
    // Without an underscore, npos + 1 wraps to 0 and the whole name is left.
    return name.substr(name.rfind('_') + 1);
}

} // namespace

const std::string& MetaWeaponPart::PartName()
{
    if (!partName.empty())
        return partName;
    std::string_view name = GetName();
    // One number at the end is cut off first: "WPN_Rifle_Barrel_2" becomes "WPN_Rifle_Barrel", and
    // its last piece is "Barrel".
    if (const std::size_t end = name.rfind('_'); end != name.npos && FromText<std::int32_t>(name.substr(end + 1)))
        name = name.substr(0, end);
    return partName = GetLastPiece(name);
}

void MetaWeaponPart::Prepare()
{
    if (std::exchange(isPrepared, true))
        return;
    // Links come first, so that places inside what they bring are found as well.
    for (PrefabLink* link : GetSceneObject().GetComponentsInChildren<PrefabLink>(true))
        link->Expand();
    EnumerateLocators(defaultPrefix);
}

void MetaWeaponPart::EnumerateLocators(std::string_view locatorPrefix)
{
    GetSceneObject().VisitSubtree([&](SceneObject& object) {
        const std::string_view name = object.GetName();
        // Only the text before the first underscore is searched: "locator_MOD_Barrel" passes,
        // "MOD_locator_Barrel" does not.
        if (const std::size_t end = name.find('_'); end == name.npos || name.substr(0, end).find(locatorPrefix) == name.npos)
            return;
        // A place that is already listed moves to the end, where it goes before older ones. Places
        // from earlier prefixes stay.
        std::erase(locators, &object.GetTransform());
        locators.emplace_back(&object.GetTransform());
    });
}

Transform* MetaWeaponPart::FindLocator(const SceneObject& part) const
{
    auto* other = part.GetComponent<MetaWeaponPart>();
    if (!other)
        return nullptr;
    const auto found = std::ranges::find_if(locators.rbegin(), locators.rend(), [&](const Ref<Transform>& locator) {
        return locator && GetLastPiece(locator->GetName()) == other->PartName();
    });
    return found == locators.rend() ? nullptr : found->Get();
}

Transform* MetaWeaponPart::FindParent(const SceneObject& child, std::span<SceneObject* const> instances)
{
    for (const SceneObject* instance : instances) {
        // A part is never hung on a place of its own.
        const auto* part = instance == &child ? nullptr : instance->GetComponent<MetaWeaponPart>();
        if (Transform* locator = part ? part->FindLocator(child) : nullptr)
            return locator;
    }
    return nullptr;
}

Transform* MetaWeaponPart::FindPart(std::string_view findName, std::span<SceneObject* const> instances)
{
    for (const SceneObject* instance : instances)
        if (auto* part = instance->GetComponent<MetaWeaponPart>(); part && part->PartName() == findName)
            return &instance->GetTransform();
    return nullptr;
}

#include "world/weapons/models/MetaWeaponPart.described.h"
