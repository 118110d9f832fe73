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

std::optional<RegionStrands::NextMission> RegionStrands::FindNext(std::string_view lastStrand)
{
    for (const BossStrandHelper::Pin& pin : GetPins(*MissionSelection::regionID)) {
        const auto strand = BossStrandHelper::GetBossStrand2(pin.setID, false);
        const auto next = static_cast<std::size_t>(BossStrandHelper::GetCompletedMissionCount(strand));
        if (next < strand.size() && (lastStrand.empty() || strand[next].setID != lastStrand))
            return NextMission{pin.setID, strand[next].setID + ":" + strand[next].missionID};
    }
    return {};
}
