/*
 * Turns what the game asks for around playing into a request type with texts and numbers in a
 * fixed order, and passes it with the caller's listener to SendRequest or SendRecordRequest. The
 * raid boss requests take a way of their own through SendRaidBossRequest, which merges each answer
 * into the global raidBossData, so that an answer about one boss doesn't drop the others. Arena
 * scores go back to the caller in the RecordRequest and are not kept here. A profile reset empties
 * raidBossData.
 */
#include "player/MissionRequests.h"

#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Listener = RequestHandle::Listener;

namespace
{

std::string Write(const MetaEndMissionData& data)
{
    // Both ways to end a mission send their data through here as the first text, so the two can't
    // differ in its format.
    return ZubJson::ToJson(data, ZubJson::JsonLib::MapperJson);
}

/// What is known of the same event, and the answer doesn't tell anew.
void AddKnown(MetaRBData& answer, const MetaRBData& known)
{
    // The time stamp is the beginning of the event. If it differs, the known bosses and chances
    // belong to another event and must not carry over.
    if (answer.timeStamp != known.timeStamp)
        return;
    // Health is not part of the key, since it changes while the boss stays the same. If the answer
    // has slot 2, level 0, found at 1000, with health 50, and the known one has health 80, they
    // match and only the one with 50 stays.
    const auto identify = [](const MetaRaidBoss& boss) { return std::tuple(boss.slot, boss.level, boss.foundTime); };
    for (const MetaRaidBoss& boss : known.bosses)
        if (std::ranges::find(answer.bosses, identify(boss), identify) == answer.bosses.end())
            answer.bosses.push_back(boss);
    // A chance of 0 or less counts as not told: with 0 in the answer and 5 known it becomes 5,
    // while a 3 in the answer stays 3.
    for (const auto chance : {&MetaRBData::chanceStory, &MetaRBData::chancePvP, &MetaRBData::chanceArena})
        if (answer.*chance <= 0)
            answer.*chance = known.*chance;
}

// Sends a raid boss request together with the reader of its answer. The reader merges with
// raidBossData as it is when the answer comes, not when the request is sent, so what another
// answer has brought in between is kept.
std::shared_ptr<RequestHandle> SendRaidBossRequest(const char* type, CardMessage message, Listener listener)
{
    const auto read = [](const JsonValue& line) {
        // An answer that holds no record leaves raidBossData as it was.
        auto answer = ReadRecord<std::optional<MetaRBData>>(line);
        if (!answer)
            return;
        // This has to come before the sort, because it appends at the end, and before the
        // assignment, because it reads the old data.
        AddKnown(*answer, *raidBossData);
        // Bosses with the same foundTime keep their order: those of the answer come before those
        // added from the known data.
        std::ranges::stable_sort(answer->bosses, {}, &MetaRaidBoss::foundTime);
        raidBossData = std::move(*answer);
    };
    return SendRequest(type, std::move(message), std::move(listener), {.line = Bind(read)});
}

// Without this, the bosses of the old profile would be merged into the first answer for the new
// one whenever both see the same event, as only the time stamp is compared.
const ProfileResetRegistration forgetRaidBosses([] { raidBossData = MetaRBData(); });

} // namespace

std::shared_ptr<RequestHandle> RequestStartMission(std::string missionHash, std::string stageHash, std::string json, std::string rbPack,
                                                   std::int32_t energy, Listener listener)
{
    // The texts are told apart by their place alone, and it isn't that of the parameters: the json
    // comes first, then mission, stage and pack.
    return SendRequest("StartMission",
                       {.s = Texts{std::move(json), std::move(missionHash), std::move(stageHash), std::move(rbPack)}, .i = Numbers{energy}},
                       std::move(listener));
}

std::shared_ptr<RequestHandle> RequestEndMission(const MetaEndMissionData& data, std::string json, Listener listener)
{
    return SendRequest("EndMission", {.s = Texts{Write(data), std::move(json)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestEndMission2(const MetaEndMissionData& data, std::string json, std::string context, Listener listener)
{
    // The first two texts are those of EndMission, and the context follows as the third.
    return SendRequest("EndMission2", {.s = Texts{Write(data), std::move(json), std::move(context)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestUnlockRegion(std::int32_t region, Listener listener)
{
    return SendRequest("UnlockR", {.i = Numbers{region}}, std::move(listener));
}

RecordRequest<std::vector<MetaArenaScores>> RequestArenaGetScores(std::string missionHash, std::string stageHash, Listener listener)
{
    return SendRecordRequest<std::vector<MetaArenaScores>>("ArenaGetScoresQ", {.s = Texts{std::move(missionHash), std::move(stageHash)}},
                                                           std::move(listener));
}

std::shared_ptr<RequestHandle> RequestArenaSetScore(std::string missionHash, std::string stageHash, std::int32_t score, std::int32_t kills,
                                                    std::int32_t deaths, Listener listener)
{
    // All three numbers have the same type, so the compiler wouldn't notice if two of them changed
    // places.
    return SendRequest("ArenaSetScoreQ", {.s = Texts{std::move(missionHash), std::move(stageHash)}, .i = Numbers{score, kills, deaths}},
                       std::move(listener));
}

// ---- Raid bosses

std::shared_ptr<RequestHandle> RequestRBGetAll(Listener listener)
{
    return SendRaidBossRequest("RBsQ", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestRBGetOne(std::string rbPack, Listener listener)
{
    return SendRaidBossRequest("RBQ", {.s = Texts{std::move(rbPack)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestRBClose(std::string rbPack, Listener listener)
{
    return SendRaidBossRequest("RBClose", {.s = Texts{std::move(rbPack)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestRBBuy(std::int32_t reqSlot, Listener listener)
{
    // Cleared before sending, so that a true left by an earlier purchase can't be taken for the
    // result of this one.
    ProfileManager::Instance()->iDidIt = false;
    return SendRaidBossRequest("RBBuy", {.i = Numbers{reqSlot}}, std::move(listener));
}

// ---- Live events

std::shared_ptr<RequestHandle> RequestBuySkillFill(std::int32_t skillLevel, Listener listener)
{
    return SendRequest("BuySkillFill", {.i = Numbers{skillLevel}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPersonalTriggerOverKill(Listener listener)
{
    // The type differs from that of the cartel's request only by the P before OverKill. It is sent
    // as spelled here.
    return SendRequest("TrigerPOverKill", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPersonalBuyOverKill(std::int32_t hard, Listener listener)
{
    return SendRequest("BuyPOverKill", {.i = Numbers{hard}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestCartelTriggerOverKill(Listener listener)
{
    return SendRequest("TrigerOverKill", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestCartelBuyOverKill(std::int32_t hard, Listener listener)
{
    // As in RequestRBBuy, an old true must not outlast the start of a new purchase.
    ProfileManager::Instance()->iDidIt = false;
    return SendRequest("BuyOverKill", {.i = Numbers{hard}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestChallengeReward(std::int32_t track, std::int32_t value, Listener listener)
{
    return SendRequest("ClngeReward", {.i = Numbers{track, value}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestChallengePoints(std::int32_t area, std::int32_t section, std::string id, Listener listener)
{
    // Texts and numbers travel in separate lists, so the id keeps its meaning wherever it stands
    // among the parameters; area and section must stay in this order.
    return SendRequest("ClngePoints", {.s = Texts{std::move(id)}, .i = Numbers{area, section}}, std::move(listener));
}

// ---- Bars and daily rewards

std::shared_ptr<RequestHandle> RequestStarBarReward(std::int32_t region, std::int32_t index, Listener listener)
{
    return SendRequest("StarBarReward", {.i = Numbers{region, index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestZombBarReward(std::int32_t index, Listener listener)
{
    return SendRequest("ZombBarReward", {.i = Numbers{index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestEventStarBarReward(std::int32_t eventType, std::int32_t index, Listener listener)
{
    // Here the first number is the event type, where RequestStarBarReward has the region; the
    // index is second in both.
    return SendRequest("EventBarReward", {.i = Numbers{eventType, index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestFriendBarReward(std::int32_t index, Listener listener)
{
    return SendRequest("FriendBarReward", {.i = Numbers{index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestQuestFinish(std::string questUID, Listener listener)
{
    return SendRequest("QuestFinish", {.s = Texts{std::move(questUID)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestDailyReward(Listener listener)
{
    return SendRequest("DailyReward", {}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPickDailyReward(std::int32_t day, std::int32_t index, Listener listener)
{
    // The day is sent as given, so the caller must count from 1: the first day goes out as 1, not
    // 0.
    return SendRequest("PickDailyReward", {.i = Numbers{day, index}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestDailyEvent(Listener listener)
{
    return SendRequest("DailyEvent", {}, std::move(listener));
}

#include "player/MissionRequests.described.h"
