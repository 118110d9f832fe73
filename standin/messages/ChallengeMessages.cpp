// The challenges of a season: what players do is counted, and brings points, and these bring rewards.
#include "data/DataFileManager.h"
#include "engine/NumberText.h"
#include "frontend/challenges/ChallengeData.h"
#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/Post.h"
#include "standin/Season.h"
#include "standin/StandIn.h"
#include "standin/messages/MissionMessages.h"
#include "standin/messages/PlayerEvents.h"

/// By the ids of challenges, as the client reads it.
struct ServerChallengeSet {
    REFLECTED(ServerChallengeSet)

    Map<std::string, std::int32_t> C; ///< how far he is
    // There is no entry until a challenge is complete. 50 means that 50 points wait for him. The
    // -1 has to stay, because Count adds an entry wherever there is none, and he could collect
    // again.
    Map<std::string, std::int32_t> R; ///< the points of those that are complete, and -1 once he has them
};
DESCRIBE(ServerChallengeSet){.fields = {FIELD(C), FIELD(R)}};

/// What the player's card "miscChallengeData" has. The client doesn't know what follows the first four.
struct ServerChallenges {
    REFLECTED(ServerChallenges)

    ServerChallengeSet DC;
    // One for each pool of the season, at the same index.
    std::vector<ServerChallengeSet> SC;
    // The points of the rewards he has claimed on the line that is open to everyone.
    std::vector<std::int32_t> NRT;
    // The same for the line that needs a pass.
    std::vector<std::int32_t> VRT;
    std::string season;   ///< its name
    std::int64_t day = 0; ///< to which DC belongs, since 1970
    std::int64_t end = 0; ///< of the season, in seconds since 1970
    std::string track;    ///< of its rewards
};
DESCRIBE(ServerChallenges){.fields = {FIELD(DC), FIELD(SC), FIELD(NRT), FIELD(VRT), FIELD(season), FIELD(day), FIELD(end), FIELD(track)}};

namespace
{

constexpr const char* stateCard = "miscChallengeData";
constexpr const char* scoreCard = "commodityChallenge";

/// Of one player in the season that is on.
class SeasonOfPlayer
{
public:
    /// Begins anew what belongs to an earlier season or day; what he hasn't collected of that season comes by post. A season that there
    /// isn't has no challenges.
    explicit SeasonOfPlayer(ServerMessage& message) : message(message), now(message.server.GetTime()), season(FindSeason(message.server))
    {
        if (const MetaCard& card = message.player.GetCard(stateCard); !card.genericStringA.empty())
            state = FromJson<ServerChallenges>(card.genericStringA.front());
        // Has to come before anything is reset, as SendRest needs the old sets, the old claims and
        // the old score.
        if (state.end > 0 && state.end <= UnixTimeSeconds(now)) {
            SendRest();
            state = {};
        }
        if (!season)
            return;
        // The score belongs to one season, so it goes back to 0 together with the state.
        if (state.season != season->name) {
            state = {};
            state.season = season->name;
            message.player.GetCard(scoreCard).value = 0;
        }
        // End and track are kept with the player because SendRest works from them once the season
        // itself may no longer be found.
        state.end = UnixTimeSeconds(season->GetEnd());
        state.track = season->rewards;
        // Count and CollectPoints use a pool's number as index into SC, so it must be as long as
        // the season's list.
        state.SC.resize(season->season.size());
        // Whole days since 1970: the time 1700000000 falls on day 19675. If that isn't the stored
        // day, the daily counts start from nothing.
        const std::int64_t today = std::chrono::floor<std::chrono::days>(now).time_since_epoch().count();
        if (std::exchange(state.day, today) != today)
            state.DC = {};
    }
    SeasonOfPlayer(const SeasonOfPlayer&) = delete;

    void Keep()
    {
        // Changes to the state are lost unless this is called. Without a season, a card that has
        // been written before is still overwritten. Otherwise the ended season would stay in it,
        // and its rewards would be posted again.
        if (season || !message.player.GetCard(stateCard).genericStringA.empty())
            message.player.GetCard(stateCard).genericStringA = {ZubJson::ToJson(state, ZubJson::JsonLib::MapperJson)};
    }

    /// He has done so much of what the challenges call by that name.
    void Count(std::string_view what, std::int32_t amount)
    {
        if (!season || amount <= 0)
            return;
        Count(state.DC, season->GetDailySet(now), what, amount);
        // Pools open one after another, and what he does before a pool's start doesn't count for
        // it.
        for (std::size_t pool = 0; pool < season->season.size(); ++pool)
            if (season->GetPoolStart(pool) <= now)
                Count(state.SC[pool], season->season[pool], what, amount);
    }

    /// Area 0 is the day, and 1 are the pools.
    void CollectPoints(std::int32_t area, std::int32_t section, const std::string& id)
    {
        const bool isDaily = area == 0 && section == 0;
        // The section is checked against the list before it's used as an index, and a pool that
        // hasn't started is refused like one that doesn't exist.
        const bool isPool = season && area == 1 && section >= 0 && static_cast<std::size_t>(section) < season->season.size() &&
                            season->GetPoolStart(static_cast<std::size_t>(section)) <= now;
        if (!season || !(isDaily || isPool))
            throw Declined("There are no such challenges now");
        std::int32_t* points = (isDaily ? state.DC : state.SC[static_cast<std::size_t>(section)]).R.TryGet(id);
        // Null means that the challenge isn't complete, and -1 that its points have been
        // collected.
        if (!points || *points < 0)
            throw Declined("This challenge brings nothing now");
        message.player.GetCard(scoreCard).value += std::exchange(*points, -1);
    }

    void ClaimReward(CardRules& rules, std::int32_t line, std::int32_t points)
    {
        const bool isPass = line == 1;
        if (isPass && !rules.IsActive("miscCrown_GoldPass") && !message.player.Has("miscSub2"))
            throw Declined("The player has no pass");
        // The points name a step on the track and aren't spent. With a score of 300 he can claim
        // the steps at 100 and at 300, each once.
        if (!season || line < 0 || line > 1 || points > message.player.GetAmount(scoreCard))
            throw Declined("The player hasn't come so far");
        std::vector<std::int32_t>& claimed = isPass ? state.VRT : state.NRT;
        if (std::ranges::find(claimed, points) != claimed.end())
            throw Declined("The player has it already");
        // The search goes on after a match, so if several rewards stand at the same points on this
        // line, he gets them all for one claim.
        bool isFound = false;
        for (const ChallengeRewards& track : Read<ChallengeRewards>("ChallengeRewards.JSON"))
            if (track.id == season->rewards)
                for (const ChallengeRewards::Rank& rank : track.GetRanks())
                    for (const RewardTier& tier : rank.tiers)
                        if (tier.vip == isPass && tier.points == points && !tier.reward.empty()) {
                            isFound = true;
                            rules.Give(tier.reward);
                        }
        if (!isFound)
            throw Declined("There is no such reward");
        claimed.push_back(points);
    }

private:
    /// Points of challenges that he has done count, too.
    void SendRest()
    {
        std::int64_t score = message.player.GetAmount(scoreCard);
        // Points not yet collected are added, and the -1 of collected ones counts as 0, since the
        // score card has those already.
        for (const ServerChallengeSet& pool : state.SC)
            for (const auto& [id, points] : pool.R)
                score += std::max(points, 0);
        // What matters is whether the pass lasted until the season's end, not whether it is active
        // now: he may come back long after.
        const auto pass = std::ranges::find(message.player.cards, "miscCrown_GoldPass", &MetaCard::fID);
        const bool hadPass = message.player.Has("miscSub2") || (pass != message.player.cards.end() && !pass->timeStamps.empty() &&
                                                                UnixTimeSeconds(pass->timeStamps.front().Time()) >= state.end);
        std::vector<std::string> rewards;
        // Other tracks are given an empty list and so bring nothing. Of his own, those tiers are
        // left that he has reached, whose line he could use and that he hasn't claimed.
        for (const ChallengeRewards& track : Read<ChallengeRewards>("ChallengeRewards.JSON"))
            for (const ChallengeRewards::Rank& rank : track.id == state.track ? track.GetRanks() : std::vector<ChallengeRewards::Rank>())
                for (const RewardTier& tier : rank.tiers)
                    if (!tier.reward.empty() && tier.points <= score && (hadPass || !tier.vip) &&
                        std::ranges::count(tier.vip ? state.VRT : state.NRT, tier.points) == 0)
                        rewards.push_back(tier.reward);
        if (!rewards.empty())
            SendPost(message, message.player.publicID,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_INBOXMESSAGE_SeasonLeft_Title"}, {"TX_INBOXMESSAGE_SeasonLeft_Desc"}, {rewards.front()}},
                      .rewards = rewards,
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
    }

    template<class Record>
    std::vector<Record> Read(const char* name) const
    {
        // A data file that isn't there reads as an empty list, so there are then simply no
        // challenges or rewards.
        return FromJson<std::vector<Record>>(message.server.ReadDataFile(message.server.GetData(), name).value_or("[]"), {.file = name});
    }

    void Count(ServerChallengeSet& counts, const std::string& setID, std::string_view what, std::int32_t amount)
    {
        // Read at the first count, so a message that just keeps the state or collects points
        // doesn't load these files.
        if (definitions.empty()) {
            definitions = Read<ChallengeDefinition>("ChallengePool.JSON");
            sets = Read<ChallengeSetDefinition>("Challenges.JSON");
        }
        const auto set = std::ranges::find(sets, setID, &ChallengeSetDefinition::id);
        if (set == sets.end())
            return;
        for (const std::string& id : set->challenges) {
            // The level follows the last colon: "x:y:z" is level "z" of "x:y". An id without a
            // colon has no level and is skipped.
            const std::size_t colon = id.rfind(':');
            const auto definition = std::ranges::find(definitions, id.substr(0, colon), &ChallengeDefinition::id);
            const auto level = colon == std::string::npos ? std::nullopt : ChallengeInstance::FindLevel(id.substr(colon + 1));
            const auto challenge = level && definition != definitions.end() ? ChallengeInstance::Make(*definition, *level) : std::nullopt;
            if (!challenge || definition->trackingFID != what)
                continue;
            std::int32_t& count = counts.C[id];
            // Stops at the goal. With a goal of 10 and a count of 7, an amount of 2 gives 9 and an
            // amount of 5 gives 10. Subtracting from the goal avoids a sum that could overflow.
            count = count < challenge->value - amount ? count + amount : challenge->value;
            // This is also true when the challenge was complete before. try_emplace then leaves
            // the entry alone, so a -1 isn't turned back into points.
            if (count == challenge->value)
                counts.R.try_emplace(id, challenge->points);
        }
    }

    ServerMessage& message;
    // Read once, so that all checks during one message agree on the day and on which pools are
    // open.
    const DateTime now;
    const std::optional<ChallengeSeason> season;
    ServerChallenges state;
    std::vector<ChallengeDefinition> definitions;
    std::vector<ChallengeSetDefinition> sets;
};

const MissionEndRegistration missions([](ServerMessage& message, const MetaMissionData& /*mission*/, const MetaEndMissionData& end) {
    constexpr std::int32_t most = 200; ///< that one mission can have

    SeasonOfPlayer season(message);
    // A mission that was quit is no win. Count ignores an amount of 0.
    season.Count("missionWins", end.win && end.reason != MetaReason::Quit ? 1 : 0);
    season.Count("headShots", std::min(end.headShots, most));
    season.Count("multiKills", std::min(end.multiKills, most));
    season.Keep();
});
const PlayerEventRegistration upgrades(PlayerEvent::CardUpgraded, [](ServerMessage& message) {
    // One for each event told, however many levels the upgrade had.
    SeasonOfPlayer season(message);
    season.Count("upgrades", 1);
    season.Keep();
});
// Counts nothing. Making the object is enough to post the rest of an ended season and to begin a
// new day, and Keep stores that.
const PlayerEventRegistration arrivals(PlayerEvent::CameIn, [](ServerMessage& message) { SeasonOfPlayer(message).Keep(); });

const MessageRegistration collectPoints("ClngePoints", [](ServerMessage& message) {
    SeasonOfPlayer season(message);
    season.CollectPoints(message.i.at(0), message.i.at(1), message.s.at(0));
    season.Keep();
});
const MessageRegistration claimReward("ClngeReward", [](ServerMessage& message) {
    CardRules rules(message);
    SeasonOfPlayer season(message);
    season.ClaimReward(rules, message.i.at(0), message.i.at(1));
    season.Keep();
});

} // namespace
