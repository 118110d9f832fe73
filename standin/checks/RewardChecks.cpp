#include "cards/LeagueManager.h"
#include "cards/StarBarManager.h"
#include "cards/VIPManager.h"
#include "standin/ContentCheck.h"

namespace
{

void CheckPoint(ContentMistakes& mistakes, const StarBarManager::RegionRewardInfo& point)
{
    mistakes.id = fmt::format("{}:{}", point.region, point.index);
    mistakes.ExpectCards("rewards", point.rewards, false);
    mistakes.Expect(point.cardPack.empty() || point.HasRewardPack(), "cardPack", "look", point.cardPack);
}

const RecordCheck<StarBarManager::RegionRewardInfo> stars("StarBar.JSON", &CheckPoint), friends("FriendBar.JSON", &CheckPoint),
    kills("ZombBar.JSON", &CheckPoint);

const RecordCheck<VIPManager::SSVIPData> vip("VIP.JSON", [](ContentMistakes& mistakes, const VIPManager::SSVIPData& group) {
    mistakes.id = group.vipID;
    mistakes.ExpectCards("signUpRewards", group.signUpRewards, false);
});

const RecordCheck<LeagueItem> leagues("Leagues.JSON", [](ContentMistakes& mistakes, const LeagueItem& league) {
    mistakes.id = std::to_string(league.min);
    mistakes.ExpectCards("Rewards", league.rewards, false);
    mistakes.Expect(league.min <= league.max || league.max == -1, "promotion", "limit", std::to_string(league.max));
});

} // namespace
