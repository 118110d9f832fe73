// ArmoryLinks.cpp: links of the server's texts lead to a weapon, or to the weapons of a type.
#include "cards/CardDefinitionManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/menus/MenuController.h"
#include "missions/ArmoryRequest.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

/// Nothing if it leads to no weapon.
std::optional<ArmoryRequest> ReadRequest(const Link& link)
{
    if (link.GetPage() == "WEAPON") {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(link.GetItem());
        // An unknown weapon gives no request, so the target below offers no way.
        return weapon ? std::optional(ArmoryRequest{.focusOnWeapon = weapon->friendlyID, .focusOnType = weapon->weaponType}) : std::nullopt;
    }
    // A page such as SHOTGUN names only a type, so focusOnWeapon isn't set.
    for (const auto& [page, type] :
         {std::pair("AUTOMATIC", "automatic"), std::pair("SHOTGUN", "shotgun"), std::pair("RIFLE", "rifle"), std::pair("PISTOL", "pistol")})
        if (link.GetPage() == page)
            return ArmoryRequest{.focusOnType = type};
    return std::nullopt;
}

const LinkTarget campaign("CAMPAIGN", [](const Link& link) -> std::optional<LinkWay> {
    const std::optional<ArmoryRequest> request = ReadRequest(link);
    // Asked when the link is read, so no way is offered while the armoury can't be reached.
    if (!request || !LinkTarget::CanGoTo(MenuModes::armory))
        return std::nullopt;
    // The callback holds its own copy of the request, since the local one ends with this function.
    return LinkWay{.atOnce = Bind([request = *request] {
                       // On the map the mission type is left alone. From elsewhere, story is
                       // registered before the way through the map begins.
                       if (MenuController::GetMode() != MenuModes::map)
                           BuffManager::Instance()->RegisterMissionType("story", false);
                       LinkTarget::GoTo({MenuModes::map, MenuModes::armory}, request);
                   })};
});

} // namespace
