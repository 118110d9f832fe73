/*
 * Looks up whether a mission of the campaign is played as a match against a bot, and makes the
 * session for either case. Both functions rest on Find, which reads the server's entries afresh at
 * each call, so nothing is cached here. Where the alias or its match is missing, the plain mission
 * is played. What the alias says about the bot and the lesson travels as user data of the session.
 */
#include "frontend/tutorial/MissionAliases.h"

#include "engine/Log.h"
#include "flow/sessions/GameSession.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// "region:mission:stage:match:skin:name:info:keys:clan"
struct Alias {
    std::string region, mission, stage, match, skin, name, info, keys, clan;
};

std::optional<Alias> Find(std::string_view region, std::string_view mission, std::string_view stage)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Players outside this group of the experiment have no aliases, whatever the list says.
    if (consts.exp11Data.Value() != "new")
        return std::nullopt;
    for (const std::string& entry : consts.pvpOnboardingMissionAlias) {
        std::vector<std::string> parts;
        for (const auto part : std::views::split(entry, ':'))
            parts.emplace_back(part.begin(), part.end());
        // The indices below go up to 8. Parts after the ninth are ignored, so a colon within the
        // keys moves the rest: "mission=mdeRifle:2" there would leave "mission=mdeRifle" as keys
        // and "2" as clan.
        parts.resize(std::max<std::size_t>(parts.size(), 9)); // What a shorter one lacks is empty.
        if (parts[0] == region && parts[1] == mission && parts[2] == stage)
            return Alias{parts[0], parts[1], parts[2], parts[3], parts[4], parts[5], parts[6], parts[7], parts[8]};
    }
    return std::nullopt;
}

} // namespace

bool IsMissionAliased(std::string_view region, std::string_view mission, std::string_view stage)
{
    return Find(region, mission, stage).has_value();
}

std::shared_ptr<GameSession> MakeMissionSession(const MissionInstance& mission)
{
    const std::optional<Alias> alias = Find(mission.regionHash, mission.missionHash, mission.stageHash);
    if (!alias)
        return std::make_shared<GameSession>(mission);
    const auto match = PVPManager::Instance()->GetPVPMatchDefinition(alias->match);
    if (!match || !match->MissionData()) {
        Log::Error(fmt::format("The match \"{}\", which stands in for a mission, isn't there.", alias->match));
        return std::make_shared<GameSession>(mission);
    }
    const MissionInstance place(match->missionRegion, match->missionUID, match->missionStage);
    auto session = std::make_shared<GameSession>(place, match, mission.BeginAnew(), true);
    session->SetUserData("BotSkin", alias->skin);
    session->SetUserData("BotName", alias->name);
    session->SetUserData("InfoText", alias->info);
    // TutorialManager reads this back as a std::string when the screen of the game begins, and
    // takes another type for no keys.
    session->SetUserData("TutKey", alias->keys);
    session->SetUserData("BotClan", alias->clan);
    return session;
}
