/*
 * Brings the player to the arena screen and answers which event and match are on there. A link and
 * OpenArena each start a task that first registers the arena's mission type and awaits its
 * equipped weapon card, and changes the screen afterwards. The two lookups at the end keep no
 * state, so a caller can ask again at any time and compare the answers.
 */
#include "frontend/arena/ArenaWay.h"

#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/World.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/ArenaManager.h"
#include "frontend/events/LeaderboardManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/links/LinkTarget.h"

namespace
{

constexpr std::string_view weaponTypes[] = {"AUTOMATIC", "SHOTGUN", "RIFLE", "PISTOL"};

/// Who has never been there begins with the weapons that he has elsewhere.
Task<> PrepareLoadout()
{
    const std::string arena(MissionWords::arenaMissionType);
    BuffManager::Instance()->RegisterMissionType(arena, false);
    const UIHelper::ServerWaitScope wait;
    co_await GetEquipWeaponCardAsync(arena, false);
}

Task<> PrepareAndOpen(MetaID event)
{
    // Noted before the wait, so that the screen he was on when he asked can be compared with the
    // one he is on when the weapons have come.
    const MenuModes screen = MenuController::GetMode();
    co_await PrepareLoadout();
    if (MenuController::GetMode() == screen) // He may have gone elsewhere meanwhile.
        MenuController::TransitionToMode(MenuModes::arenaMission, event);
}

Task<> OpenPage(std::string page)
{
    using enum MenuModes;
    const std::string arena(MissionWords::arenaMissionType);
    co_await PrepareLoadout();
    if (page == "PERKS") {
        LinkTarget::GoTo({arenaMission, perks}, ArmoryRequest{.missionType = arena});
    } else if (std::ranges::count(weaponTypes, page) > 0) {
        std::string type = page;
        // The page is one of weaponTypes here, all plain capitals, so the shift by a fixed
        // distance is enough: "SHOTGUN" becomes "shotgun".
        for (char& letter : type)
            letter = static_cast<char>(letter - 'A' + 'a');
        LinkTarget::GoTo({arenaMission, armory}, ArmoryRequest{.focusOnType = std::move(type), .missionType = arena});
    } else {
        LinkTarget::GoTo({arenaMission});
    }
}

const LinkTarget arena("ARENA", [](const Link& link) -> std::optional<LinkWay> {
    constexpr std::string_view others[] = {"MAIN", "PERKS"};

    if (!IsArenaOpen())
        return LinkWay{.response = LinkResponse::ArenaLocked};
    const std::string_view page = link.GetPage();
    // No way is given for an unknown page, nor when he is in the arena already.
    if ((std::ranges::count(others, page) == 0 && std::ranges::count(weaponTypes, page) == 0) ||
        MenuController::GetMode() == MenuModes::arenaMission || !LinkTarget::CanGoTo(MenuModes::arenaMission))
        return std::nullopt;
    // Copied into a string, because page is just a view and the task starts after this function
    // has returned.
    return LinkWay{.onLeave = Bind([page = std::string(page)] { World::StartTask(OpenPage(page)); })};
});

} // namespace

bool IsArenaOpen()
{
    return LessonServices::isLessonDone("arenaUnlock");
}

void OpenArena(std::string event)
{
    World::StartTask(PrepareAndOpen(MetaID(std::move(event))));
}

LiveEvent FindArenaEvent(std::string_view code)
{
    if (code.empty())
        return nullptr;
    for (const LiveEvent& event : LeaderboardManager::Instance()->GetActiveEvents())
        if (event->code == code && event->type == LeaderboardEventType::Arena)
            return event;
    return nullptr;
}

std::shared_ptr<const ArenaMatchDefinition> FindArenaMatch(const LiveEvent& event)
{
    // An event goes before the schedule. If its match is of another kind, the cast gives null.
    return event ? std::dynamic_pointer_cast<const ArenaMatchDefinition>(event->GetMatchDefinition())
                 : ArenaManager::Instance()->ScheduledMatch();
}
