/*
 * Puts together the text that tells how to unlock a type of mission. ChooseText picks it by
 * region, type and progress, with a generic one to fall back on. If it holds a criterion,
 * CountMissing works out the number, and DescribeLockedType puts that in, changing to a singular
 * text where the number is 1.
 */
#include "frontend/map/LockedType.h"

#include "cards/MissionWords.h"
#include "engine/NumberText.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/BossLookup.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

namespace
{

std::string Expand(const std::string& key)
{
    return UIPalette::Expand(TextManager::Msg(key));
}

constexpr const char* genericKey = "TX_MISSION_LockedType_Generic";

/// The region's first mission of such a set.
bool HasPlayed(const std::string& region, const std::string& missionType)
{
    const RegionMissions* missions = MissionManager::Instance()->GetRegionMissions(region);
    // Only the first mission of a set counts, and it's read without a check, so a set must not be
    // empty.
    return missions && std::ranges::any_of(missions->sets, [&](const auto& set) {
               const auto& first = set.second.begin()->second;
               return first->resolvedMissionType == missionType && first->GetObjectiveState(0);
           });
}

std::string ChooseText(const std::string& region, const std::string& missionType)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const auto& regions = MissionManager::Instance()->GetCampaignData();
    const bool isFirstRegion = !regions.empty() && regions.front()->regionID == region;
    if (missionType == MissionWords::bossMissionType) {
        // Without a next boss, the texts further down are looked up for this type as for the
        // others.
        if (const std::optional<NextBossData> boss = FindNextBoss(region, true))
            return TextManager::Msg(boss->unlockMissionCount == 1 ? "TX_MISSION_Prompt_ProgressToBossSingular"
                                                                  : "TX_MISSION_Prompt_ProgressToBoss",
                                    {{"<TYPE>", TextManager::Msg("TX_WeaponType_" + boss->unlockMissionType)},
                                     {"<VALUE>", FormatNumber(boss->unlockMissionCount)}});
    } else if (HasPlayed(region, missionType) && TutorialManager::LockAllButNogginMission()) {
        return Expand(genericKey);
    }
    const bool hasOwn =
        isFirstRegion && (missionType == MissionWords::pistolMissionType || missionType == MissionWords::automaticMissionType);
    // Becomes part of the key: a pistol or automatic type in the first region looks for
    // LockedType2, or LockedType3 if the setting is "open"; the rest look for plain LockedType.
    const char* version = !hasOwn ? "" : consts.exp19Data.Value() == "open" ? "3" : "2";
    const std::string key = fmt::format("TX_MISSION_LockedType{}_{}_Prompt", version, missionType);
    return Expand(TextManager::GetHasMessage(key) ? key : genericKey);
}

/// Of "5:expression". Empty for anything else.
std::string CountMissing(std::string_view criterion)
{
    // If neither sign is there, the smaller position is npos and the result is empty. For
    // "5:expression" it's 1, the target is 5, and a value of 2 gives 5 + 1 - 2 = 4.
    const std::size_t separator = std::min(criterion.find(':'), criterion.find(','));
    const auto target = separator == criterion.npos ? std::nullopt : FromText<std::int32_t>(criterion.substr(0, separator));
    return target
               ? ToText(static_cast<float>(*target + 1) - ProfileManager::Instance()->EvaluateExpression(criterion.substr(separator + 1)))
               : "";
}

} // namespace

std::string DescribeLockedType(const std::string& region, const std::string& missionType)
{
    constexpr std::string_view token = "CRITERIA:";

    std::string text = ChooseText(region, missionType), criterion;
    // The search gets a copy, as the text itself must keep its token for the replacement below.
    if (std::string rest = text; !ExtractToken(token, rest, criterion))
        return text;
    const std::string missing = CountMissing(criterion);
    // For "5:expression" a value of 5 leaves 6 - 5 = 1. The singular text takes the place of the
    // whole sentence, and goes through the same replacement.
    if (missing == "1")
        text = Expand(fmt::format("TX_MISSION_LockedType_{}_PromptSingular", missionType));
    ReplaceTokenUsingString(token, text, [&](std::string_view) { return missing; });
    return text;
}
