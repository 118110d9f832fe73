// MatchLinks.cpp: links of the server's texts lead to the lobby of matches, and to what the player takes along to them.
#include "cards/MissionWords.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/pvp/VisitLobby.h"
#include "missions/ArmoryRequest.h"
#include "pvp/PVPManager.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

// Pages are compared exactly, and an unknown one gives undefined, which the link below turns down.
MenuModes FindScreen(std::string_view page)
{
    using enum MenuModes;
    return page == "MAIN" ? pvp1v1Lobby : page == "PERKS" ? perks : page == "RIFLE" ? armory : undefined;
}

// Before the lesson is done the answer is a locked response. An unknown page, a screen that cannot
// be gone to, or a player already in the lobby gives no way at all.
const LinkTarget matches("PVP", [](const Link& link) -> std::optional<LinkWay> {
    if (!(*LessonServices::isLessonDone)("pvpUnlock"))
        return LinkWay{.response = LinkResponse::PVPLocked};
    const MenuModes screen = FindScreen(link.GetPage());
    if (screen == MenuModes::undefined || MenuController::GetMode() == MenuModes::pvp1v1Lobby || !LinkTarget::CanGoTo(screen))
        return std::nullopt;
    // The screen is captured by value because the action outlives this call. The required stats
    // are asked for only when it runs.
    return LinkWay{.onLeave = Bind([screen] {
                       World::StartTask(VisitLobby(screen, ArmoryRequest{.focusOnType = "rifle",
                                                                         .missionType = std::string(MissionWords::pvpMissionType),
                                                                         .requiredStats = PVPManager::Instance()->MinimumWeaponSpec()}));
                   })};
});

} // namespace
