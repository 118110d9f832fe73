// How players begin and end missions, what they get for them, and how they come to new regions.
#include "standin/MissionMessages.h"

#include <bit>
#include <cmath>

#include "cards/MissionWords.h"
#include "cards/StarBarManager.h"
#include "data/DataFileManager.h"
#include "engine/Files.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "player/CardAmount.h"
#include "player/MissionRequests.h"
#include "scripting/expressions/ExpressionContext.h"
#include "standin/CardRules.h"
#include "standin/StandIn.h"

namespace
{

std::vector<MissionEndRegistration::Handler>& GetHandlers()
{
    // Made at first use, because registrations in other files may run before this file's own
    // statics.
    static std::vector<MissionEndRegistration::Handler> handlers;
    return handlers;
}

std::vector<MetaCampaignData> ReadCampaign(const ServerMessage& message)
{
    const auto file = message.server.GetContent() / "data/Campaign.JSON";
    // Without the file there are no regions, and the requests that look for one are refused.
    return std::filesystem::exists(file) ? FromJsonFile<std::vector<MetaCampaignData>>(file) : std::vector<MetaCampaignData>();
}

/// Throws a ServerRefusal if no region has it.
RegionMissions::Mission FindMission(const ServerMessage& message, const CardRules& rules, const std::string& set,
                                    const std::string& mission)
{
    // Goes through the regions in the campaign's order, skips those without a file, and takes the
    // first that knows the mission in that set.
    for (const MetaCampaignData& region : ReadCampaign(message)) {
        const std::optional<std::string> file = Files::Read(message.server.GetContent() / "data" / (region.regionID + ".JSON"));
        if (!file)
            continue;
        const RegionMissions missions = RegionMissions::Read(DataFileManager::TopTailJsonData(*file), &region, rules.GetCatalogue());
        if (auto found = missions.Find(set, mission))
            return found;
    }
    throw ServerRefusal("GracefulFail:There is no such mission");
}

MetaUserStageData& GetResults(ServerPlayer& player, const std::string& set, const std::string& mission)
{
    // The first access creates an empty record, so a mission never played before counts from 0.
    MetaMissionStat& stat = player.missionStats[set];
    stat.hash = set;
    return stat.stageData[mission];
}

const MessageRegistration startMission("StartMission", [](ServerMessage& message) {
    CardRules rules(message);
    const std::string& set = message.s.at(1);
    const std::string& stage = message.s.at(2);
    // Looked up before anything is paid or counted, so an unknown mission costs nothing.
    const RegionMissions::Mission mission = FindMission(message, rules, set, stage);
    for (const std::string& cost : mission->costsb)
        rules.Pay(cost);
    MetaUserStageData& results = GetResults(message.player, set, stage);
    ++results.starts;
    // Adds 1 until the first win. If the third start brings it, this stays at 3 while starts goes
    // on.
    results.startsBeforeWin += results.wins == 0;
    // EndMission2 takes the mission from here and not from the client. Another start replaces it.
    message.player.playedSet = set;
    message.player.playedMission = stage;
});

/// Cash beyond the objective's reward. Throws if any of it is below 0.
std::int64_t AddUpCash(const MetaEndMissionData& end)
{
    // In 64 bits, as six amounts of 32 bits could overflow. Each is checked by itself, so that a
    // large one can't hide a negative one.
    std::int64_t sum = 0;
    for (const std::int32_t cash :
         {end.extraCashBonus, end.vipCashBonus, end.headShotBase, end.headShotBonus, end.multiKillBase, end.multiKillBonus}) {
        if (cash < 0)
            throw std::out_of_range("Missions bring no negative amounts.");
        sum += cash;
    }
    return sum;
}

void GiveCash(CardRules& rules, std::int64_t amount)
{
    // An amount of 0 gives nothing at all, rather than an empty reward.
    if (amount > 0)
        rules.Give(CardAmount{"commodityCash", amount}.ToText(), rules.IsActive("miscCrown_CashBst") ? 2 : 1);
}

// Rewards other than cash are given only for completing the objective. Cash comes each time, in
// full or as a share rounded up: with a share of 0.25, a reward of 50 gives 12.5 and so 13. The
// share is multiplied as it stands, not divided by 100. A win whose objective was already
// completed gets the share, too.
void GiveRewards(CardRules& rules, const MetaMissionData& mission, const MetaEndMissionData& end, bool isCompleted)
{
    for (const std::string& reward : mission.reward1) {
        const std::optional<CardAmount> amount = CardAmount::Read(reward);
        const bool isCash = amount && amount->friendlyID == "commodityCash";
        if (isCash && isCompleted)
            GiveCash(rules, amount->count);
        else if (isCash)
            GiveCash(rules,
                     static_cast<std::int64_t>(std::ceil(rules.GetConsts().failMissionRewardPercent * static_cast<float>(amount->count))));
        else if (isCompleted)
            rules.Give(reward);
    }
    // The bonuses don't depend on the objective.
    GiveCash(rules, AddUpCash(end));
}

const MessageRegistration endMission("EndMission2", [](ServerMessage& message) {
    CardRules rules(message);
    ServerPlayer& player = message.player;
    const auto result = FromJson<MetaEndMissionData>(message.s.at(0));
    // The sum isn't needed here, only the exception for negative amounts, which so also meets
    // quits and arena missions that never come to GiveRewards.
    AddUpCash(result);
    if (player.playedSet.empty())
        throw ServerRefusal("GracefulFail:The player hasn't begun a mission");
    // Emptying both lets each start be ended once: a repeated message finds no set and is refused
    // above. If something below throws, the copy is dropped and the mission remains begun.
    const std::string set = std::exchange(player.playedSet, {}), stage = std::exchange(player.playedMission, {});
    const RegionMissions::Mission mission = FindMission(message, rules, set, stage);
    MetaUserStageData& results = GetResults(player, set, stage);
    const bool isQuit = result.reason == MetaReason::Quit;
    // Quitting goes first, so that a quit never counts as a win, whatever the result says.
    ++(isQuit ? results.quits : result.win ? results.wins : results.losses);
    // Only the first objective of the list matters here, and a missing or empty list means that it
    // wasn't reached.
    const bool isReached = !isQuit && result.win && result.objectives && !result.objectives->empty() && result.objectives->front();
    // Bit 0 remembers that the objective was completed before. This must be worked out before the
    // bit is set below.
    const bool isCompleted = isReached && !(results.objectives & 1);
    // Cash missions never get the bit, so each time their objective is reached they pay in full
    // again.
    if (isCompleted && mission->resolvedMissionType != MissionWords::cashMissionType)
        results.objectives |= 1;
    if (!isQuit && mission->resolvedMissionType != MissionWords::arenaMissionType)
        GiveRewards(rules, *mission, result, isCompleted);
    // Last, so that handlers see the counts and rewards of this mission. They are also told of
    // quits and of arena missions, and have to tell these apart themselves.
    MissionEndRegistration::TellAll(message, *mission, result);
});

/// What criteria may ask of the player: his cards, and how far he has come in each set of missions.
bool IsMet(const std::string& criterion, const ServerPlayer& player)
{
    ExpressionContext context;
    for (const MetaCard& card : player.cards)
        context.SetParameterValue(card.fID, card.value);
    for (const auto& [set, stat] : player.missionStats) {
        std::int64_t total = 0;
        for (const auto& [stage, results] : stat.stageData) {
            // In set "7", a stage "2" with its first objective completed sets mission7_2 to 1. The
            // total counts stages with at least one objective, not the objectives.
            context.SetParameterValue(fmt::format("mission{}_{}", set, stage), results.objectives);
            total += results.objectives != 0;
        }
        context.SetParameterValue(fmt::format("mission{}_Total", set), total);
    }
    // An empty criterion isn't met, and only a result of exactly 1 counts.
    return !criterion.empty() && ExpressionEvaluator::Evaluate(criterion, context) == 1;
}

const MessageRegistration unlockRegion("UnlockR", [](ServerMessage& message) {
    const std::vector<MetaCampaignData> campaign = ReadCampaign(message);
    const auto region = std::ranges::find(campaign, message.i.at(0), &MetaCampaignData::region);
    // Either of the two criteria is enough.
    if (region == campaign.end() || !(IsMet(region->unlockCriteria, message.player) || IsMet(region->unlockCriteria3, message.player)))
        throw ServerRefusal("GracefulFail:The player hasn't come so far");
    std::int64_t& highest = message.player.GetCard("commoditySniperRgn").value;
    // Asking for an earlier region never takes one away: with 5 reached, a request for 3 leaves 5.
    highest = std::max<std::int64_t>(highest, region->region);
});

// ---- Bars that fill with what the player reaches

/// The objectives that he has completed in the region. Throws a ServerRefusal if there is no such region.
std::int64_t CountStars(const ServerMessage& message, const CardRules& rules, std::int64_t region)
{
    const std::vector<MetaCampaignData> campaign = ReadCampaign(message);
    const auto found = std::ranges::find(campaign, region, &MetaCampaignData::region);
    const std::optional<std::string> file =
        found == campaign.end() ? std::nullopt : Files::Read(message.server.GetContent() / "data" / (found->regionID + ".JSON"));
    if (!file)
        throw ServerRefusal("GracefulFail:There is no such region");
    // Serves only to tell which missions belong to the region, since the player's results aren't
    // sorted by region.
    const RegionMissions missions = RegionMissions::Read(DataFileManager::TopTailJsonData(*file), &*found, rules.GetCatalogue());
    std::int64_t stars = 0;
    for (const auto& [set, stat] : message.player.missionStats)
        for (const auto& [mission, results] : stat.stageData)
            if (missions.Find(set, mission))
                stars += std::popcount(results.objectives);
    return stars;
}

const MessageRegistration collectStars("StarBarReward", [](ServerMessage& message) {
    CardRules rules(message);
    const std::int64_t region = message.i.at(0), index = message.i.at(1);
    const auto rewards = FromJsonFile<std::vector<StarBarManager::RegionRewardInfo>>(message.server.GetContent() / "data/StarBar.JSON");
    const auto reward = std::ranges::find_if(rewards, [&](const auto& each) { return each.region == region && each.index == index; });
    // The index becomes a bit of a 64-bit number, hence 0 to 63. CountStars comes last, as it
    // reads files, and it refuses a region that the campaign doesn't have.
    if (reward == rewards.end() || index < 0 || index > 63 || reward->stars > CountStars(message, rules, region))
        throw ServerRefusal("GracefulFail:The player hasn't come so far");
    std::vector<std::int64_t>& collected = message.player.GetCard("miscStarBar").genericIntA;
    // Each region has one number, whose bits are the rewards collected. Region 2 with index 3
    // needs at least 3 entries and sets the value 8 in the last of these. The list only grows, so
    // other regions keep theirs.
    if (collected.size() <= static_cast<std::size_t>(region))
        collected.resize(static_cast<std::size_t>(region) + 1);
    const std::int64_t bit = std::int64_t(1) << index;
    if (collected[static_cast<std::size_t>(region)] & bit)
        throw ServerRefusal("GracefulFail:The player has it already");
    // Marked before the rewards are given, because giving may change the player's cards, and this
    // reference points into one of them.
    collected[static_cast<std::size_t>(region)] |= bit;
    for (const std::string& each : reward->rewards)
        rules.Give(each);
});

void RefuseReward(ServerMessage&)
{
    // Both messages are registered all the same, so that the client gets a refusal after which its
    // game goes on.
    throw ServerRefusal("GracefulFail:There are neither friends nor events");
}
const MessageRegistration collectFriends("FriendBarReward", &RefuseReward);
const MessageRegistration collectEvent("EventBarReward", &RefuseReward);

} // namespace

MissionEndRegistration::MissionEndRegistration(Handler handler)
{
    // Handlers are called in the order in which they register. Between files that order isn't
    // fixed, so none may rely on another having run.
    GetHandlers().push_back(handler);
}

void MissionEndRegistration::TellAll(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end)
{
    // A handler that throws ends the whole message, and the player keeps neither counts nor
    // rewards from it.
    for (const Handler handler : GetHandlers())
        handler(message, mission, end);
}
