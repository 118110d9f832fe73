/*
 * Scores each kill and adds it to the mission's counts, then shows its parts as messages and
 * updates the scorecard. Begin resets the state for multi-kills and the log, UpdateTime must run
 * in each frame to keep the multi-kill window moving, and AddBrainKillScore does the rest. A
 * killing spree multiplies the points before headshot buffs are worked out, and the match's
 * booster comes last, on the sum.
 */
#include "missions/play/arena/KillScore.h"

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/Rounding.h"
#include "missions/play/arena/ArenaMatch.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextManager.h"
#include "world/weapons/HitInfo.h"

namespace
{

using MsgType = ScoreMessageHandler::MsgType;

int Buff(int points, std::int32_t stat, EquippedBuff::SourceType sources = EquippedBuff::all)
{
    return RoundToNearest(BuffManager::Instance()->ModifyStat(static_cast<float>(points), stat, {.buffTypes = sources}));
}

int GetPartPoints(int part)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    switch (part) {
    case HitTag::Body:
        return consts.arenaModeScoreBonusBodyshot;
    case HitTag::Head:
        return consts.arenaModeScoreBonusHeadshot;
    case HitTag::Arm:
        return consts.arenaModeScoreBonusArmshot;
    case HitTag::Leg:
        return consts.arenaModeScoreBonusLegshot;
    default:
        return 0;
    }
}

/// The points rise from where the target was hit, one after the other.
class Messages
{
public:
    explicit Messages(Vector3 position) : position(position) {}

    void Add(MsgType type, int points, std::string text = {}, Color colour = Color::white)
    {
        constexpr float delay = 0.35f; // In seconds.

        // A part without points takes no turn, so there is no gap: kill, multi-kill and perk
        // appear after 0, 0.35 and 0.7 seconds, even if nothing was fast or far.
        if (points == 0)
            return;
        GameHUDManager::Instance()->ScoreMessages().AddMessage(
            position, {.type = type, .points = points, .text = std::move(text), .colour = colour, .time = time});
        time += delay;
    }

private:
    const Vector3 position;
    float time = 0;
};

} // namespace

void KillScore::Begin()
{
    timeSinceFirstArenaMultiKill = 0;
    arenaMultiKillCount = 0;
    killScoreLogs.clear();
}

void KillScore::AddBrainKillScore(AIBrain& brain, const HitInfo& hit)
{
    const std::shared_ptr<SMk_Spawn>& spawn = brain.MarkUpSpawner();
    const auto scoring = spawn ? MissionManager::Instance()->GetScoringData(spawn->spawnCardID) : nullptr;
    // Kills without scoring data leave no trace at all; they don't count towards a multi-kill
    // either.
    if (!scoring)
        return;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    std::string text;
    Color colour = Color::white;
    int part = 0, killPoints = scoring->killScore, partPoints = 0, fast = 0, longDistance = 0, multiKill = 0, perk = 0, agent = 0;
    // Others than enemies keep only their kill points, with all bonuses at 0. They neither
    // continue a multi-kill nor announce a spree.
    if (brain.IsEnemy(false, false)) {
        hit.GetHitText(text, colour);
        Sound::Play("VO/Kill_Text", &brain.GetSceneObject());
        part = hit.GetBaseBodyPartTag();
        partPoints = GetPartPoints(part);
        fast = hit.HasHitBonus(HitInfo::FastKill) ? consts.arenaModeScoreBonusFastKill : 0;
        longDistance = hit.HasHitBonus(HitInfo::LongDistance) ? consts.arenaModeScoreBonusLongDistanceKill : 0;
        multiKill = CountArenaMultiKill();
        const float spree = ShowKillingSpree();
        // Each part is rounded by itself, so that the messages show the same whole numbers that
        // are counted. The multi-kill has its own buff already and is multiplied on top of it.
        for (int* points : {&killPoints, &partPoints, &fast, &longDistance, &multiKill})
            *points = RoundToNearest(static_cast<float>(*points) * spree);
        if (part == HitTag::Head) {
            // Splits the headshot buff by its source. If 200 points become 220 with the squad's
            // buffs and 250 with all, the agent gets 20 and the perk 30. Taking differences of
            // rounded values makes the parts add up to 250.
            const int usual = killPoints + partPoints;
            const int withSquad = Buff(usual, BuffManager::ArenaHeadshotPointsHash, EquippedBuff::squad);
            agent = withSquad - usual;
            perk = Buff(usual, BuffManager::ArenaHeadshotPointsHash) - withSquad;
        }
    } else if (const std::string key = "TX_EnemyTag_" + spawn->classID; TextManager::GetHasMessage(key)) {
        text = TextManager::Msg(key);
    }

    // With a score of 30, a kill of -50 counts as -30. The message below still shows the whole
    // -50.
    const int counted = std::max(killPoints, -mission.missionScore); // What it costs to hit a civilian never takes the score below 0.
    // From here on, each part goes into its own count as well as into the total. Parts of the body
    // other than these four fall to the legs, but with 0 points from GetPartPoints.
    mission.missionScoreKill += counted;
    (part == HitTag::Head   ? mission.missionScoreHeadshot
     : part == HitTag::Body ? mission.missionScoreBodyshot
     : part == HitTag::Arm  ? mission.missionScoreArmshot
                            : mission.missionScoreLegshot) += partPoints;
    mission.missionScoreFast += fast;
    mission.missionScoreLongDistance += longDistance;
    mission.missionScoreMultiKill += multiKill;
    mission.missionScorePerk += perk + agent;
    const int total = counted + partPoints + fast + longDistance + multiKill + perk + agent;
    mission.missionScore += total;

    Messages messages(hit.hitPoint);
    messages.Add(MsgType::Kill, killPoints + partPoints, std::move(text), colour);
    messages.Add(MsgType::FastKill, fast);
    messages.Add(MsgType::LongDistance, longDistance);
    messages.Add(MsgType::MultiKill, multiKill);
    messages.Add(MsgType::Perk, perk);
    messages.Add(MsgType::Agent, agent);
    // The booster works on the total with its perks: 10 per cent of 250 are 25. It's no part of
    // the total itself, so it has to be added to the score and the perks separately. A kill that
    // costs points isn't boosted.
    if (total > 0 && mission.arenaMatch && mission.arenaMatch->pointBooster > 0) {
        const int booster = RoundUp(mission.arenaMatch->pointBooster * static_cast<float>(total) / 100);
        messages.Add(MsgType::PerkBooster, booster);
        mission.missionScore += booster;
        mission.missionScorePerk += booster;
    }
    if (consts.arenaResultsDebugLog)
        killScoreLogs.push_back(
            fmt::format("ArenaKill: t={:.2f} ai={} pk={}", mission.missionTimer, brain.GetSceneObject().GetName(), killPoints));
    // Last, so that the ranks follow from the new score.
    mission.UpdateMissionScorecard();
}

void KillScore::UpdateTime()
{
    timeSinceFirstArenaMultiKill += Time::delta;
}

std::vector<std::string> KillScore::TakeLogs()
{
    return std::exchange(killScoreLogs, {});
}

int KillScore::CountArenaMultiKill()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // The window runs from its first kill, not from the latest. With an interval of 5 seconds,
    // kills at 0, 3 and 6 seconds make a double kill and then a new first one. A kill at exactly 5
    // still belongs to it.
    if (timeSinceFirstArenaMultiKill > consts.arenaMultiKillInterval)
        arenaMultiKillCount = 0;
    if (++arenaMultiKillCount == 1)
        timeSinceFirstArenaMultiKill = 0;
    const std::vector<std::int32_t>& bonuses = consts.arenaMultiKillBonuses;
    if (arenaMultiKillCount < 2 || bonuses.empty())
        return 0;
    // The list is indexed by the number of kills, so a double kill takes entry 2. Higher counts
    // than the list has stay at its last entry.
    return Buff(bonuses[std::min(static_cast<std::size_t>(arenaMultiKillCount), bonuses.size() - 1)],
                BuffManager::ArenaMultikillPointsHash);
}

float KillScore::ShowKillingSpree()
{
    const KillingSpreeData* spree = MissionManager::Instance()->GetKillingSpreeData(mission.killingSpree);
    // Announces a spree once, when it is reached, not with each kill that follows. Without a spree
    // the memory returns to 0, so that the same one can be announced again later.
    if (spree && spree->kills != shownKillingSpree) {
        GameHUDManager::Instance()->ShowKillingSpree(TextManager::Msg(spree->textName));
        Sound::Play("Hud/ArenaText");
    }
    shownKillingSpree = spree ? spree->kills : 0;
    return spree ? spree->scoreMultiplier : 1;
}
