/*
 * Filters the strands of a region down to those that are open to the player, and searches them.
 * GetPins takes the full list from BossStrandHelper and drops what IsOpen rejects; FindByName and
 * FindNext go through the rest in its order, for the chosen region. IsPlayedInTurn reads the
 * unfiltered list, so that it can also judge a strand that is still closed.
 */
#include "frontend/map/RegionStrands.h"

#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "player/ProfileManager.h"

namespace
{

bool IsOpen(std::string_view region, std::string_view setID)
{
    const auto strand = BossStrandHelper::GetBossStrand2(region, setID, false);
    if (strand.empty())
        return false;
    // The first mission decides for the whole strand. If its data can't be found, the strand
    // counts as open; otherwise both criteria must be met, and an empty one is.
    const auto first = MissionManager::Instance()->MissionData(region, strand[0].setID, strand[0].missionID);
    const auto isMet = [](const std::string& criteria) {
        return criteria.empty() || ProfileManager::Instance()->EvaluateExpressionBool(criteria);
    };
    return !first || (isMet(first->showCriteria) && isMet(first->GetBossShowCriteria()));
}

} // namespace

std::vector<BossStrandHelper::Pin> RegionStrands::GetPins(std::string_view regionID)
{
    std::vector<BossStrandHelper::Pin> pins = BossStrandHelper::GetAllBossMissions2p1(regionID);
    std::erase_if(pins, [regionID](const BossStrandHelper::Pin& pin) { return !IsOpen(regionID, pin.setID); });
    return pins;
}

std::string RegionStrands::FindByName(std::string_view name)
{
    if (name.empty())
        return "";
    for (const BossStrandHelper::Pin& pin : GetPins(*MissionSelection::regionID))
        if (name == "rifle" ? pin.type == CampaignPinType::Generic : (pin.setID + ":1").starts_with(name))
            return pin.setID;
    return "";
}

bool RegionStrands::IsPlayedInTurn(std::string_view regionID)
{
    MissionManager& missions = *MissionManager::Instance();
    const std::vector<BossStrandHelper::Pin> pins = BossStrandHelper::GetAllBossMissions2p1(regionID);
    if (pins.empty() || missions.RegionIDToNum(regionID) != 0)
        return false;
    // The last pin's first mission tells. Its third criteria must be the one in force, and not
    // empty, as two empty ones would be equal too.
    const auto first = missions.MissionData(regionID, pins.back().setID, "1");
    return first && !first->showCriteria3.empty() && first->GetBossShowCriteria() == first->showCriteria3;
}

std::optional<RegionStrands::NextMission> RegionStrands::FindNext(std::string_view lastStrand)
{
    for (const BossStrandHelper::Pin& pin : GetPins(*MissionSelection::regionID)) {
        const auto strand = BossStrandHelper::GetBossStrand2(pin.setID, false);
        // The number of missions won serves as the index of the next: with 2 of 5 won it is
        // strand[2], the third. If all are won it equals the size, and the strand is skipped. This
        // relies on missions being won in order.
        const auto next = static_cast<std::size_t>(BossStrandHelper::GetCompletedMissionCount(strand));
        if (next < strand.size() && (lastStrand.empty() || strand[next].setID != lastStrand))
            return NextMission{pin.setID, strand[next].setID + ":" + strand[next].missionID};
    }
    return {};
}
