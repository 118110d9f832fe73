// How players begin and end missions, what they get for them, and how they come to new regions.
#include "standin/messages/MissionMessages.h"

#include <bit>
#include <cmath>

#include "cards/MissionWords.h"
#include "cards/StarBarManager.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffStats.h"
#include "data/DataFileManager.h"
#include "engine/Files.h"
#include "engine/NumberText.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "player/CardAmount.h"
#include "player/MissionRequests.h"
#include "scripting/expressions/ExpressionContext.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/ShopNotes.h"
#include "standin/StandIn.h"
#include "standin/messages/ArenaPot.h"
#include "standin/messages/EventPlays.h"
#include "standin/messages/PlayerEvents.h"

namespace
{

constexpr std::int64_t shortestMission = 3; ///< in seconds, with the time in which its level loads

std::vector<MissionEndRegistration::Handler>& GetHandlers()
{
    // Registrations are globals of several source files, and the language doesn't fix which file's
    // come first. A static within the function is built at its first use, so the list exists for
    // whichever comes earliest.
    static std::vector<MissionEndRegistration::Handler> handlers;
    return handlers;
}

std::vector<MetaCampaignData> ReadCampaign(const ServerMessage& message)
{
    // Without the file there are no regions, so FindMission refuses every mission.
    const auto file = message.server.GetContent() / "data/Campaign.JSON";
    return std::filesystem::exists(file) ? FromJsonFile<std::vector<MetaCampaignData>>(file) : std::vector<MetaCampaignData>();
}

/// Where a mission lies.
struct Place {
    MetaCampaignData campaign;
    RegionMissions region;
    RegionMissions::Mission mission;
};

/// Throws a ServerRefusal if no region has it.
Place FindMission(const ServerMessage& message, const CardRules& rules, const std::string& set, const std::string& mission)
{
    // Regions are tried in the order of the campaign file, and the first that has the mission
    // wins. One without a data file of its own is passed over. The files are read anew at each
    // call.
    for (const MetaCampaignData& campaign : ReadCampaign(message)) {
        const std::optional<std::string> file = Files::Read(message.server.GetContent() / "data" / (campaign.regionID + ".JSON"));
        if (!file)
            continue;
        RegionMissions region = RegionMissions::Read(DataFileManager::TopTailJsonData(*file), &campaign, rules.GetCatalogue());
        if (auto found = region.Find(set, mission))
            return {campaign, std::move(region), std::move(found)};
    }
    throw Declined("There is no such mission");
}

MetaUserStageData& GetResults(ServerPlayer& player, const std::string& set, const std::string& mission)
{
    // Missing entries are made here, so this is for recording something. IsCompleted looks with
    // TryGet instead and adds nothing.
    MetaMissionStat& stat = player.missionStats[set];
    stat.hash = set;
    return stat.stageData[mission];
}

/// What criteria may ask of the player: his cards, and how far he has come in each set of missions.
bool IsMet(const std::string& criterion, const ServerPlayer& player)
{
    // Each card is known by its fID and has its value. If set "A" has stage 1 with objectives 1
    // and stage 2 with 0, the criterion sees missionA_1 as 1, missionA_2 as 0 and missionA_Total
    // as 1.
    ExpressionContext context;
    for (const MetaCard& card : player.cards)
        context.SetParameterValue(card.fID, card.value);
    for (const auto& [set, stat] : player.missionStats) {
        std::int64_t total = 0;
        for (const auto& [stage, results] : stat.stageData) {
            context.SetParameterValue(fmt::format("mission{}_{}", set, stage), results.objectives);
            // The comparison adds 1 for a stage with at least one objective, however many there
            // are.
            total += results.objectives != 0;
        }
        context.SetParameterValue(fmt::format("mission{}_Total", set), total);
    }
    // An empty criterion is never met. Where empty means open, as in IsOpen, the caller has to
    // test for it first.
    return !criterion.empty() && ExpressionEvaluator::Evaluate(criterion, context) == 1;
}

bool IsCompleted(const ServerPlayer& player, const std::string& set, const std::string& mission)
{
    const MetaMissionStat* stat = player.missionStats.TryGet(set);
    const MetaUserStageData* results = stat ? stat->stageData.TryGet(mission) : nullptr;
    return results && results->objectives != 0;
}

/// The strands of a region, in which each mission opens the next. Test groups may have another order.
std::vector<std::vector<std::string>> GetStrands(const Place& place)
{
    const MetaCampaignData& campaign = place.campaign;
    const std::vector<std::string> usual{campaign.rifleMissions, campaign.shotgunMissions, campaign.pistolMissions,
                                         campaign.automaticMissions};
    // Each pair has an order that the campaign may give and the sets that are used when it gives
    // none. The result has one strand for each pair, in this order, and a strand may be empty.
    const std::pair<std::vector<std::string>, std::vector<std::string>> orders[] = {{campaign.missionOrder, usual},
                                                                                    {campaign.missionOrder2, {campaign.rifleMissions}},
                                                                                    {campaign.bossOrder, {campaign.bossMissions}},
                                                                                    {campaign.bossOrder2, {campaign.bossMissions}}};
    std::vector<std::vector<std::string>> strands;
    for (const auto& [order, sets] : orders) {
        // This mission exists only to hand the list to GetPrevMissions, which turns it into single
        // missions. A set "A" of 12 missions is written as "A:1:12".
        MetaMissionData all;
        all.prevMissions = order;
        for (const std::string& set : order.empty() ? sets : std::vector<std::string>())
            if (const auto* missions = place.region.sets.TryGet(set))
                all.prevMissions.push_back(fmt::format("{}:1:{}", set, missions->size()));
        strands.push_back(place.region.GetPrevMissions(all));
    }
    return strands;
}

/// Whether the player has come so far that the map lets him in. The arena and events may take him to regions that are still closed.
bool IsOpen(const ServerPlayer& player, const Place& place)
{
    const std::string& type = place.mission->resolvedMissionType;
    // What the player has completed stays open to him, whatever the region or the strands say.
    if (IsCompleted(player, place.mission->UID, place.mission->missionID) || type == MissionWords::arenaMissionType ||
        ThemeManager::GetIsThemedMissionType(type))
        return true;
    if (place.campaign.region > player.GetAmount("commoditySniperRgn"))
        return false;
    const std::string id = place.mission->UID + ":" + place.mission->missionID;
    // One strand that lets him in is enough. A mission that is in strands but is let in by none of
    // them is closed, while one that is in no strand is open as soon as its region is.
    bool isInStrand = false;
    for (const std::vector<std::string>& strand : GetStrands(place)) {
        // In an empty strand this finds nothing, so strand.front() below always has an element.
        const auto end = std::ranges::find(strand, id);
        if (end == strand.end())
            continue;
        isInStrand = true;
        // The whole strand hangs on the criterion of its first mission. The ids are "set:mission",
        // split at the first colon.
        const auto first =
            place.region.Find(strand.front().substr(0, strand.front().find(':')), strand.front().substr(strand.front().find(':') + 1));
        const bool isBegun = first->showCriteria.empty() || IsMet(first->showCriteria, player);
        // The range stops before the mission itself: for the third in a strand, the first and the
        // second must be completed.
        if (isBegun && std::all_of(strand.begin(), end, [&](const std::string& earlier) {
                return IsCompleted(player, earlier.substr(0, earlier.find(':')), earlier.substr(earlier.find(':') + 1));
            }))
            return true;
    }
    return !isInStrand;
}

/// Energy of which the player spends more than the mission asks for brings him more.
void PayStart(CardRules& rules, const std::vector<std::string>& costs, std::int32_t energy)
{
    if (energy < 0)
        throw Declined("Nobody can spend less than nothing");
    // A cost of 5 energy with 8 offered takes 8, and with 3 offered still takes 5. Costs other
    // than energy are paid as they are written.
    for (const std::string& cost : costs) {
        const std::optional<CardAmount> amount = CardAmount::Read(cost);
        if (amount && MetaCard::IsEnergy(amount->friendlyID))
            rules.Pay(CardAmount{amount->friendlyID, std::max<std::int64_t>(amount->count, energy)}.ToText());
        else
            rules.Pay(cost);
    }
}

const MessageRegistration startMission("StartMission", [](ServerMessage& message) {
    CardRules rules(message);
    const std::string& set = message.s.at(1);
    const std::string& stage = message.s.at(2);
    const Place place = FindMission(message, rules, set, stage);
    // The check comes before anything is paid or recorded. Testers may begin missions that are
    // closed to others.
    if (!IsOpen(message.player, place) && !message.server.IsTester(message.player))
        throw Declined("The player hasn't come so far");
    // The old text goes first. The arena and events set a new one only once their beginning has
    // succeeded, so a refused start leaves no message of a loss behind.
    message.player.lossText.clear();
    if (place.mission->resolvedMissionType == MissionWords::arenaMissionType) {
        BeginArenaMatch(message, rules, message.i.at(0));
        message.player.lossText = "TX_INBOXMESSAGE_FightLost_Arena";
    } else if (ThemeManager::GetIsThemedMissionType(place.mission->resolvedMissionType)) {
        BeginEventMission(message, rules, *place.mission, message.i.at(0), message.s.at(3));
        message.player.lossText = message.s.at(3).empty() ? "TX_INBOXMESSAGE_FightLost_Event" : "TX_INBOXMESSAGE_FightLost_Raid";
    } else if (!AdvertNotes::TakeRetry(message, *place.mission)) {
        PayStart(rules, place.mission->costsb, message.i.at(0));
    }
    MetaUserStageData& results = GetResults(message.player, set, stage);
    ++results.starts;
    // This adds 1 until the first victory, and from then on the number stays.
    results.startsBeforeWin += results.wins == 0;
    // EndMission2 names no mission and relies on these three fields. Only one can be under way, so
    // another start replaces it.
    message.player.playedSet = set;
    message.player.playedMission = stage;
    message.player.playedSince = UnixTimeSeconds(message.server.GetTime());
});

/// His game would have told of the end. What he staked is gone, which shouldn't seem a mistake.
const PlayerEventRegistration arrivals(PlayerEvent::CameIn, [](ServerMessage& message) {
    // The text is taken out as it is read, so the post comes only once. EndMission2 clears it when
    // the game does report an end.
    if (const std::string text = std::exchange(message.player.lossText, {}); !text.empty())
        SendPost(message, message.player.publicID,
                 {.msgType = MetaMessageType::MsgTypeNewText, .strs = {{"TX_INBOXMESSAGE_FightLost_Title"}, {text}, {"TX_GENERIC_OK"}}});
});

/// Cash beyond the objective's reward. Throws if any of it is below 0.
std::int64_t AddUpCash(const MetaEndMissionData& end)
{
    // The sum is wider than its parts, as six 32-bit amounts could exceed 32 bits.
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
    if (amount > 0)
        rules.Give(CardAmount{"commodityCash", amount}.ToText(), rules.IsActive("miscCrown_CashBst") ? 2 : 1);
}

std::int64_t GetCash(const std::string& reward)
{
    // Rewards that are no cash, or can't be read, count as 0. GiveRewards uses that to tell them
    // apart.
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    return amount && amount->friendlyID == "commodityCash" ? amount->count : 0;
}

/// What the game says that he has won beyond the reward: no more than the best shots bring, and what his own perks and VIP add.
std::int64_t GetExtraCash(const CardRules& rules, const MetaMissionData& mission, const MetaEndMissionData& end, std::int64_t reward)
{
    constexpr float percent = 100;

    const MetaConsts& consts = rules.GetConsts();
    const bool hasRewardBuff = rules.HasBuff(BuffStats::MissionRewardHash);
    // The reward for one shot is multiplied by the count, which is held between 0 and the limit.
    // At 50 cash each, 7 shots with a limit of 5 and a perk bring at most 2 * 50 * 5 = 500.
    const auto getMost = [&](const std::string& each, std::int32_t count, std::int32_t limit, std::int32_t buff) {
        const std::int64_t perks = hasRewardBuff || rules.HasBuff(buff) ? 2 : 1; // They never more than double it.
        // The inner max keeps the upper bound from falling below the lower one, which std::clamp
        // doesn't allow.
        return perks * GetCash(each) * std::clamp(count, 0, std::max(limit, 0));
    };
    const std::int64_t shots =
        getMost(mission.headShotReward, end.headShots, consts.campaignMaxHeadshots, BuffStats::HeadShotRewardHash) +
        getMost(mission.multiKillReward, end.multiKills, consts.campaignMaxMultikills, BuffStats::MultiKillRewardHash);
    // The benefit is a percentage of the reward and is rounded up: 10 percent of 255 is 25.5 and
    // gives 26.
    const float ofVIP = static_cast<float>(reward) * rules.GetVIPBenefit(&VIPManager::SSVIPData::campaignCashInc) / percent;
    // The player gets what his game claims, but no more than this limit allows.
    return std::min(AddUpCash(end), shots + (hasRewardBuff ? reward : 0) + ToInteger<std::int64_t>(std::ceil(ofVIP)));
}

/// Victories, defeats and missions given up, which analytics ask for.
void CountEnd(ServerPlayer& player, const MetaMissionData& mission, const MetaEndMissionData& end)
{
    constexpr std::string_view themes[] = {MissionWords::zombieMissionType, MissionWords::alienMissionType, MissionWords::doboMissionType,
                                           MissionWords::robotMissionType, MissionWords::polarMissionType};
    const std::string& type = mission.resolvedMissionType;
    // Types are compared by their beginnings, so longer ones that start with a theme's word count
    // as events, too.
    const bool isEvent = std::ranges::any_of(themes, [&](std::string_view theme) { return type.starts_with(theme); });
    // Quitting comes first, so a mission given up counts as such even if the message also says it
    // was won. The card's name is put together from both words, for instance commodityWinArena.
    const char* const result = end.reason == MetaReason::Quit ? "Quit" : end.win ? "Win" : "Lose";
    const char* const kind = type == MissionWords::arenaMissionType ? "Arena" : isEvent ? "Zomb" : "Single";
    ++player.GetCard(fmt::format("commodity{}{}", result, kind)).value;
}

/// Only the first victory brings all. Whoever ends the mission gets a part of the cash.
void GiveRewards(CardRules& rules, const MetaMissionData& mission, const MetaEndMissionData& end, bool isCompleted)
{
    std::int64_t cash = 0;
    for (const std::string& reward : mission.reward1) {
        const std::int64_t amount = GetCash(reward);
        // The percentage is used as a fraction: with 0.25, a reward of 250 cash gives 62.5,
        // rounded up to 63.
        cash += isCompleted ? amount
                            : static_cast<std::int64_t>(std::ceil(rules.GetConsts().failMissionRewardPercent * static_cast<float>(amount)));
        // An amount of 0 marks a reward that isn't cash. Those come only with completion, while
        // cash is gathered and given in one sum below.
        if (isCompleted && amount == 0)
            rules.Give(reward, reward.starts_with("commodityXP:") && rules.IsActive("miscXPBst") ? 2 : 1);
    }
    GiveCash(rules, cash);
    // The extra cash is worked out from the sum before the crown's increase. GiveCash applies the
    // crown to it separately.
    GiveCash(rules, GetExtraCash(rules, mission, end, cash));
}

const MessageRegistration endMission("EndMission2", [](ServerMessage& message) {
    CardRules rules(message);
    ServerPlayer& player = message.player;
    const auto result = FromJson<MetaEndMissionData>(message.s.at(0));
    // The sum isn't needed here. The call throws on negative amounts before anything has been
    // changed.
    AddUpCash(result);
    // This also refuses a second end of the same mission, since the first one empties the field.
    if (player.playedSet.empty())
        throw Declined("The player hasn't begun a mission");
    const std::int64_t seconds = UnixTimeSeconds(message.server.GetTime()) - player.playedSince;
    if (result.win && seconds >= 0 && seconds < shortestMission && !message.server.IsTester(player)) // The clock may have been set back.
        throw Declined("Nobody wins so soon");
    // The mission is taken out only after the checks, so a refusal above leaves it under way.
    const std::string set = std::exchange(player.playedSet, {}), stage = std::exchange(player.playedMission, {});
    player.lossText.clear();
    const RegionMissions::Mission mission = FindMission(message, rules, set, stage).mission;
    MetaUserStageData& results = GetResults(player, set, stage);
    CountEnd(player, *mission, result);
    const bool isQuit = result.reason == MetaReason::Quit;
    ++(isQuit ? results.quits : result.win ? results.wins : results.losses);
    // Completion needs a victory and the first objective of the list. A missing or empty list
    // counts as not reached.
    const bool isReached = !isQuit && result.win && result.objectives && !result.objectives->empty() && result.objectives->front();
    // The lowest bit stands for that first objective. Once it is set, later victories bring only
    // the part for ending the mission.
    const bool isCompleted = isReached && !(results.objectives & 1);
    // Cash missions never get the bit here, so each victory in them brings the full reward again.
    if (isCompleted && mission->resolvedMissionType != MissionWords::cashMissionType)
        results.objectives |= 1;
    // Whoever quits gets nothing, and arena missions are given no rewards here. The event's own
    // ending below is called even after quitting.
    if (!isQuit && mission->resolvedMissionType != MissionWords::arenaMissionType)
        GiveRewards(rules, *mission, result, isCompleted);
    if (ThemeManager::GetIsThemedMissionType(mission->resolvedMissionType))
        EndEventMission(message, rules, result);
    MissionEndRegistration::TellAll(message, *mission, result);
});

const MessageRegistration unlockRegion("UnlockR", [](ServerMessage& message) {
    const std::vector<MetaCampaignData> campaign = ReadCampaign(message);
    const auto region = std::ranges::find(campaign, message.i.at(0), &MetaCampaignData::region);
    // Either of the two criteria is enough, and an empty one counts as not met.
    if (region == campaign.end() || !(IsMet(region->unlockCriteria, message.player) || IsMet(region->unlockCriteria3, message.player)))
        throw Declined("The player hasn't come so far");
    std::int64_t& highest = message.player.GetCard("commoditySniperRgn").value;
    // The number never falls: a player at region 5 who asks for 3 stays at 5.
    highest = std::max<std::int64_t>(highest, region->region);
});

// ---- Bars that fill with what the player reaches

/// The objectives that he has completed in the region. Throws a ServerRefusal if there is no such region.
std::int64_t CountStars(const ServerMessage& message, const CardRules& rules, std::int64_t region)
{
    const std::vector<MetaCampaignData> campaign = ReadCampaign(message);
    const auto found = std::ranges::find(campaign, region, &MetaCampaignData::region);
    // Without an entry in the campaign there is no file either, so one test below covers both, and
    // found may be used after it.
    const std::optional<std::string> file =
        found == campaign.end() ? std::nullopt : Files::Read(message.server.GetContent() / "data" / (found->regionID + ".JSON"));
    if (!file)
        throw Declined("There is no such region");
    const RegionMissions missions = RegionMissions::Read(DataFileManager::TopTailJsonData(*file), &*found, rules.GetCatalogue());
    std::int64_t stars = 0;
    // Results are kept by set for all regions together, so only missions that this region's file
    // has are counted.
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
    // The reward must be found before its stars are read. An index beyond 63 has no bit in the
    // 64-bit number that records it.
    if (reward == rewards.end() || index < 0 || index > 63 || reward->stars > CountStars(message, rules, region))
        throw Declined("The player hasn't come so far");
    std::vector<std::int64_t>& collected = message.player.GetCard("miscStarBar").genericIntA;
    // The list has one number per region, used as the index. For region 3 it grows to 4 entries,
    // and the new ones are 0.
    if (collected.size() <= static_cast<std::size_t>(region))
        collected.resize(static_cast<std::size_t>(region) + 1);
    // Index 3 is the bit with the value 8. A bit that is already set means that this reward has
    // been given.
    const std::int64_t bit = std::int64_t(1) << index;
    if (collected[static_cast<std::size_t>(region)] & bit)
        throw Declined("The player has it already");
    collected[static_cast<std::size_t>(region)] |= bit;
    for (const std::string& each : reward->rewards)
        rules.Give(each);
});

} // namespace

void DecideMission(ServerMessage& message, CardRules& rules, const std::string& set, const std::string& mission, bool hasWon)
{
    const Place place = FindMission(message, rules, set, mission);
    // This returns without an error, unlike a start of the mission, because the match itself has
    // been valid. A mission that is already completed brings nothing again.
    if (!IsOpen(message.player, place) || IsCompleted(message.player, set, mission))
        return;
    MetaUserStageData& results = GetResults(message.player, set, mission);
    ++(hasWon ? results.wins : results.losses);
    // Only the result is known, so the end has no bonuses or shots to add to the cash.
    const MetaEndMissionData end{.win = hasWon};
    if (hasWon) {
        results.objectives |= 1;
        // The bit was clear until now, so the full reward is due. A defeat brings no cash here,
        // unlike one in EndMission2.
        GiveRewards(rules, *place.mission, end, true);
    }
    MissionEndRegistration::TellAll(message, *place.mission, end);
}

MissionEndRegistration::MissionEndRegistration(Handler handler)
{
    // Handlers are called in the order of registration. Between source files that order isn't
    // fixed, so none may rely on another having run.
    GetHandlers().push_back(handler);
}

void MissionEndRegistration::TellAll(ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end)
{
    AdvertNotes::Note(message, mission, end); // Before others give him something, too.
    for (const Handler handler : GetHandlers())
        handler(message, mission, end);
}
