/*
 * Keeps the arena target, in memory for quick reading and in the preferences for the next boot.
 * Setting it writes both, and ReadArenaTarget loads it back. The map's pointer is derived from it
 * and the player's cash, and the two functions at the end clear it by setting the default target.
 */
#include "frontend/tutorial/ArenaTarget.h"

#include <algorithm>
#include <limits>

#include "engine/GlobalState.h"
#include "engine/NumberText.h"
#include "engine/platform/Preferences.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/ProfileManager.h"

namespace
{

Global<ArenaTarget> current;

std::string GetKey(const char* name)
{
    // The player's ID is part of the key, so players who share a device keep separate targets.
    return ProfileManager::Instance()->GetUID().Text() + "_" + name;
}

struct Mission {
    std::string set, id;
};
/// Nothing if the target has none.
std::optional<Mission> FindMission()
{
    const std::string& text = current->mission;
    // Adding 1 turns "not found" into 0. In "RegionMDE:mdeRifle:3" set is 10 and id is 19, which
    // gives "mdeRifle" and "3"; the part before the first colon isn't used.
    const std::size_t set = text.find(':') + 1;
    const std::size_t id = text.find(':', set) + 1;
    if (set == 0 || id == 0)
        return {};
    return Mission{text.substr(set, id - 1 - set), text.substr(id)};
}

} // namespace

const ArenaTarget& GetArenaTarget()
{
    return *current;
}

void SetArenaTargetCash(const ArenaTarget& target)
{
    constexpr std::int64_t most = std::numeric_limits<std::int32_t>::max();

    *current = target;
    // The preferences hold 32 bits: 3000000000 is stored as 2147483647, and anything below -1 as
    // -1. The target in memory keeps the full number until it is read back.
    Preferences::SetInt(GetKey("arenaTarget"), static_cast<std::int32_t>(std::clamp<std::int64_t>(target.cash, -1, most)));
    Preferences::SetInt(GetKey("arenaTargetCampaign"), target.isCampaign ? 1 : 0);
    Preferences::SetText(GetKey("arenaTargetMission"), target.mission);
    Preferences::SetInt(GetKey("arenaTargetGun"), target.isGun ? 1 : 0);
}

void SetArenaTargetCash(const Map<std::string, std::string>& keys)
{
    const auto get = [&keys](const char* key) {
        const std::string* value = keys.TryGet(key);
        return value ? *value : "";
    };
    // Without a number for the cash the old target stays. A missing campaign key means a campaign
    // mission, as only "0" denies it, while a weapon needs an explicit "1".
    if (const auto cash = FromText<std::int64_t>(get("arenaTargetCash")))
        SetArenaTargetCash({.cash = *cash,
                            .isCampaign = get("arenaTargetCampaign") != "0",
                            .isGun = get("arenaTargetGun") == "1",
                            .mission = get("arenaTargetMission")});
}

void ReadArenaTarget()
{
    *current = {.cash = Preferences::GetInt(GetKey("arenaTarget"), -1),
                .isCampaign = Preferences::GetInt(GetKey("arenaTargetCampaign"), 1) != 0,
                .isGun = Preferences::GetInt(GetKey("arenaTargetGun")) != 0,
                .mission = Preferences::GetText(GetKey("arenaTargetMission"))};
}

bool HasArenaTargetCash()
{
    return current->cash > 0;
}

bool ReachedArenaTargetCash()
{
    // Without a target the cash to reach is -1, which a balance of 0 passes, so ask
    // HasArenaTargetCash first, as the callers here do.
    return ProfileManager::Instance()->Cash() >= current->cash;
}

std::string GetArenaTargetElement()
{
    const auto mission = HasArenaTargetCash() ? FindMission() : std::nullopt;
    if (!mission)
        return "";
    return ReachedArenaTargetCash() ? fmt::format("mission:{}:{}", mission->set, mission->id) : "arena";
}

// ---- What ends the target

void EndWonArenaTarget()
{
    const auto mission = HasArenaTargetCash() ? FindMission() : std::nullopt;
    const MetaUserStageData* result = mission ? MissionManager::MissionUserStageData(mission->set, mission->id) : nullptr;
    // A mission without a result, or with no objective met, leaves the target as it is.
    if (result && result->objectives != 0)
        SetArenaTargetCash();
}

void EndReachedArenaTarget()
{
    if (!HasArenaTargetCash() || !ReachedArenaTargetCash())
        return;
    TutorialManager::Instance()->ConsumeAndClear("arenaRepeat");
    SetArenaTargetCash();
}
