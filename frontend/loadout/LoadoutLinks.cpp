// LoadoutLinks.cpp: links of the server's texts lead to the perks and to the squad of the campaign.
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "flow/menus/MenuController.h"
#include "missions/ArmoryRequest.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

// The page is judged when the link is read, but the player moves only when atOnce is called.
// Another page, or a screen he can't go to now, gives no way at all.
const LinkTarget campaign("CAMPAIGN", [](const Link& link) -> std::optional<LinkWay> {
    const MenuModes screen = link.GetPage() == "PERKS"    ? MenuModes::perks
                             : link.GetPage() == "SQUADS" ? MenuModes::squad
                                                          : MenuModes::undefined;
    if (screen == MenuModes::undefined || !LinkTarget::CanGoTo(screen))
        return std::nullopt;
    // The screen is captured by value, as this runs after the outer lambda has returned. The
    // story's type goes into the request in any case, but is registered only when he isn't on the
    // map.
    return LinkWay{.atOnce = Bind([screen] {
                       const std::string story(MissionWords::storyMissionType);
                       if (MenuController::GetMode() != MenuModes::map)
                           BuffManager::Instance()->RegisterMissionType(story, false);
                       LinkTarget::GoTo({MenuModes::map, screen}, ArmoryRequest{.missionType = story});
                   })};
});

} // namespace
