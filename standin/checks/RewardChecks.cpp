#include "cards/LeagueManager.h"
#include "cards/StarBarManager.h"
#include "cards/ThemeManager.h"
#include "cards/VIPManager.h"
#include "standin/ContentCheck.h"
#include "ui/shell/NamesAndIcons.h"

namespace
{

template<StarBarManager::Usage usage>
void CheckPoint(ContentMistakes& mistakes, const StarBarManager::RegionRewardInfo& point)
{
    mistakes.id = fmt::format("{}:{}", point.region, point.index);
    mistakes.ExpectCards("rewards", point.rewards, false);
    mistakes.Expect(point.cardPack.empty() || point.HasRewardPack(), "cardPack", "look", point.cardPack);
    mistakes.ExpectSprite("stars", StarBarManager::GetCommodityAtlasSprite(usage, ThemeManager::Theme::Zombie)); // Of what fills the bar.
    for (const std::string& reward : point.rewards)
        if (!point.HasRewardPack() && reward.starts_with("commodity"))
            mistakes.ExpectSprite("rewards", GetCommodityAtlasSprite(reward.substr(0, reward.find(':')), {.ensure3D = true}));
}

const RecordCheck<StarBarManager::RegionRewardInfo> stars("StarBar.JSON", &CheckPoint<StarBarManager::Usage::Missions>),
    friends("FriendBar.JSON", &CheckPoint<StarBarManager::Usage::Friends>),
    kills("ZombBar.JSON", &CheckPoint<StarBarManager::Usage::KillCount>);

const RecordCheck<VIPManager::SSVIPData> vip("VIP.JSON", [](ContentMistakes& mistakes, const VIPManager::SSVIPData& group) {
    mistakes.id = group.vipID;
    mistakes.ExpectCards("signUpRewards", group.signUpRewards, false);
});

const RecordCheck<LeagueItem> leagues("Leagues.JSON", [](ContentMistakes& mistakes, const LeagueItem& league) {
    const auto index = &league - mistakes.Read<LeagueItem>("Leagues.JSON").data();
    mistakes.id = std::to_string(league.min);
    mistakes.ExpectText(fmt::format("TX_LEAGUE_Name_{}", index));
    mistakes.ExpectSprite("promotion", fmt::format("League_Shield_{}", index));
    mistakes.ExpectCards("Rewards", league.rewards, false);
    mistakes.Expect(league.min <= league.max || league.max == -1, "promotion", "limit", std::to_string(league.max));
});

} // namespace
