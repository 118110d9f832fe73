// What a mission counts, and what its objectives make of that.
#include <cmath>

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Math.h"
#include "engine/NumberText.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

using Criteria = MissionCriteria;

constexpr std::int64_t neverReached = 999'999; ///< what the final criteria are until the mission ends

/// As long as it lives, the counts may be changed to try something out.
class Trial
{
public:
    // Changes made after the push go with the pop in the destructor, so every return path restores
    // the counts. Trials must end in the reverse order of their start.
    explicit Trial(ExpressionContext& criteria) : criteria(criteria) { criteria.PushParameterMap(); }
    ~Trial() { criteria.PopParameterMap(); }
    // A copy would pop the same map a second time.
    Trial(const Trial&) = delete;

private:
    ExpressionContext& criteria;
};

bool Holds(const std::optional<DynamicExpressionEval>& criterion)
{
    // An objective without this criterion never holds it, and a result other than exactly 1 counts
    // as not met.
    return criterion && criterion->Evaluate() == 1;
}

/// Undefined for all other texts.
TagType GetTagType(std::string_view name)
{
    return name == "unknown"     ? TagType::unknown
           : name == "primary"   ? TagType::primary
           : name == "secondary" ? TagType::secondary
                                 : TagType::undefined;
}

} // namespace

// ---- Counting

void MissionInstance::AddToCriteria(std::span<const MissionCriteria::Entry> entries)
{
    // The counts come first, then the request, so that the evaluation after this frame sees them.
    // Count alone leaves the request out, which lets the look-ahead use it on trial counts.
    Count(entries);
    ProcessCriteria();
}

void MissionInstance::Count(std::span<const MissionCriteria::Entry> entries)
{
    for (const Criteria::Entry& entry : entries) {
        // Medals bypass the plain addition because the buffed total has to be derived anew from
        // the unbuffed one. They get no counts per instance or class.
        if (IsKillCountEvent() && entry.state == Criteria::criteriaState_killMedalsUnbuffed) {
            auto unbuffed = static_cast<int>(criteria.GetParameterValue(Criteria::criteriaState_killMedalsUnbuffed));
            auto buffed = static_cast<int>(criteria.GetParameterValue(Criteria::criteriaState_killMedals));
            ApplyKillMedals(entry.amount, unbuffed, buffed);
            criteria.SetParameterValue(Criteria::criteriaState_killMedalsUnbuffed, unbuffed);
            criteria.SetParameterValue(Criteria::criteriaState_killMedals, buffed);
            continue;
        }
        // Without ids both of the others are "_kills", which then counts once.
        const std::array names{std::string(entry.state), fmt::format("{}_{}", entry.instanceID, entry.state),
                               fmt::format("{}_{}", entry.classID, entry.state)};
        std::array<std::int64_t, names.size()> values{};
        for (std::size_t i = 0; i < names.size(); ++i)
            values[i] = criteria.GetParameterValue(names[i]) + entry.amount;
        // All sums are taken before any is written. If "_kills" stands at 4 and appears twice
        // among the names, an amount of 1 writes 5 twice; adding in one loop would make it 6.
        for (std::size_t i = 0; i < names.size(); ++i)
            criteria.SetParameterValue(names[i], values[i]);
    }
    // This is worked out again after each batch, even one without medals, and is stored as 1 or 0.
    if (IsKillCountEvent() && event)
        criteria.SetParameterValue(Criteria::criteriaState_allKillMedalsCollected,
                                   criteria.GetParameterValue(Criteria::criteriaState_killMedals) >= event->killMedalsMax);
}

int MissionInstance::ApplyKillMedals(int medals, int& unbuffed, int& buffed) const
{
    // Without an event the maximum is 0, so both totals drop to 0.
    const int max = event ? std::max(event->killMedalsMax, 0) : 0;
    unbuffed = std::clamp(unbuffed + medals, 0, max);
    const float value = BuffManager::Instance()->ModifyStat(static_cast<float>(unbuffed), BuffManager::EventKillChipsHash);
    // The buff is applied to the whole unbuffed total, not to each gain, so rounding up does not
    // pile up. With a maximum of 10, 3 unbuffed and 2 new medals make 5; if the buff turns that
    // into 6.5, buffed becomes 7. Had it been 4 before, 3 is returned.
    const int before = std::exchange(buffed, std::clamp(static_cast<int>(std::ceil(value)), 0, max));
    return buffed - before;
}

void MissionInstance::SetFinalCriteria(bool isOver)
{
    // These are set, not added, so calling this again does no harm. A half second goes to the even
    // side: 62.5 becomes 62 and 63.5 becomes 64. Before the end the huge value keeps a limit such
    // as at most 60 seconds from being met too early.
    for (const auto& [name, value] : {std::pair(Criteria::criteriaState_time, ToInteger<std::int64_t>(RoundHalfToEven(missionTimer))),
                                      {Criteria::criteriaState_reloads, numReloads},
                                      {Criteria::criteriaState_shots, numShots},
                                      {Criteria::criteriaState_misses, numMisses}})
        criteria.SetParameterValue(name, isOver ? value : neverReached);
}

// ---- Evaluating

void MissionInstance::UpdateCriteria()
{
    // While the camera follows the shot, its hit may not be in the counts yet, so the result found
    // by TestCriteriaLookAhead stands in for an evaluation. The pass and fail states stay as they
    // were.
    if (lastShot && IsLastShotShown()) {
        objectiveFinalState = lastShot->completes;
        return;
    }
    // The optional lives until the function returns, so the final values are there for the whole
    // loop below and are taken back afterwards.
    std::optional<Trial> asIfOver;
    if (lastShot) { // It was to end the mission, by what only counts at the end.
        asIfOver.emplace(criteria);
        SetFinalCriteria(true);
    }
    for (std::size_t i = 0; i < objectives.size(); ++i) {
        const bool pass = Holds(objectives[i].pass), fail = Holds(objectives[i].fail);
        objectivePassState[i] = pass;
        // The switch hides a failure only from the fail state. The final state uses the raw
        // result: if pass and fail both hold, it is false even while failing is switched off.
        objectiveFailState[i] = fail && objectiveFailStateAvailable;
        objectiveFinalState[i] = pass && !fail;
    }
    // Holds gives false for a missing expression, so without this the first objective could never
    // be complete.
    if (!objectives[0].pass) // As in matches.
        objectiveFinalState[0] = true;
}

void MissionInstance::LateUpdateMission()
{
    UpdateFlowAnalytics();
    if (!missionStarted || quit)
        return;
    // This comes before the test of processCriteria because it may set it; the end of the shot is
    // then evaluated in the same frame.
    FollowLastShot();
    if (!processCriteria)
        return;
    // The states must be fresh before the HUD and MissionManager are told, as both are handed this
    // mission.
    UpdateCriteria();
    GameHUDManager::Instance()->OnObjectiveCriteriaChanged(*this, false);
    MissionManager::OnObjectiveCriteriaChanged(*this);
    processCriteria = false;
}

// ---- The last shot

bool MissionInstance::IsLastShotShown()
{
    return PlayerController::finalKillShotActive || CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

bool MissionInstance::TestCriteriaLookAhead(std::span<const MissionCriteria::Entry> entries)
{
    // The entries and the final values are counted on trial only. What outlasts the call is
    // lastShot, which UpdateCriteria reads while the shot is shown.
    const Trial trial(criteria);
    Count(entries);
    SetFinalCriteria(true);
    LastShot shot;
    for (std::size_t i = 0; i < objectives.size(); ++i)
        shot.completes[i] = Holds(objectives[i].pass) && !Holds(objectives[0].fail);
    // A shot that is already being followed keeps its result; a second one does not replace it.
    // The return value tells of this test alone, whether or not it was stored.
    if (shot.completes[0] && !IsLastShotShown()) {
        lastShot = shot;
        isBookedEarly = false; // That was another one.
        processCriteria = true;
    }
    return shot.completes[0];
}

/// The mission goes on if the camera has ended before it: what the shot was to do is done then, and counts like everything else.
void MissionInstance::FollowLastShot()
{
    if (!lastShot)
        return;
    // The exchange keeps the state of the previous frame, so only the change from shown to not
    // shown gets past the next test. For not shown, shown, shown, not shown, that is the fourth
    // frame, and only once. A shot that was never shown does nothing here.
    const bool wasShown = std::exchange(lastShot->isShown, IsLastShotShown());
    if (!wasShown || lastShot->isShown)
        return;
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        scenario->ApplyCriteriaFailsafe();
    // With the camera gone the mission runs on, so fail states may show again, and the request has
    // them evaluated in this frame.
    objectiveFailStateAvailable = true;
    processCriteria = true;
}

// ---- What the HUD asks

int MissionInstance::TestFailedSecondaries(bool setup)
{
    if (setup)
        failedSecondaries = {};
    // Each secondary is judged as if the mission ended now. Time or misses would otherwise still
    // hold their huge placeholder value and seem to break any upper limit.
    const Trial trial(criteria);
    SetFinalCriteria(true);
    for (std::size_t i = 1; i < objectives.size(); ++i) {
        const bool hasFailed = objectives[i].pass && !Holds(objectives[i].pass);
        // At setup, goals not yet reached are marked without being reported, so a secondary that
        // needs 5 kills is not announced as failed. Later each is reported at most once. If two
        // fail together, the return leaves the second unmarked, and the next call finds it.
        if (hasFailed && !std::exchange(failedSecondaries[i], true) && !setup)
            return static_cast<int>(i);
    }
    return -1;
}

TagType MissionInstance::ResolveTagType(const SMk_Spawn* spawn, const SMk_Player* player) const
{
    if (IsPVP() && player)
        return MatchServices::isOnPlayersTeam(player->replicaKey) ? TagType::unknown : TagType::primary;
    if (!spawn)
        return TagType::primary;
    // A valid override on the spawn point goes before everything that the objectives say.
    if (const TagType type = GetTagType(spawn->tagOverride); type != TagType::undefined)
        return type;

    const AIBrain* brain = spawn->GetBrain();
    const bool isEnemy = brain && brain->isEnemy;
    const auto isCounted = [&](const std::vector<std::string>& names) {
        return std::ranges::any_of(names, [&](std::string_view name) {
            const auto isOf = [&](const std::string& id) {
                // What follows the id must be exactly one of the two filters, so an id that is
                // merely the start of a longer one does not match. An empty id is ruled out
                // because every name starts with it.
                return !id.empty() && name.starts_with(id) &&
                       (name.substr(id.size()) == Criteria::criteriaState_killsFilter ||
                        name.substr(id.size()) == Criteria::criteriaState_headshotsFilter);
            };
            return isOf(spawn->instanceID) || isOf(spawn->classID);
        });
    };
    // The first objective is asked before the others, so a target that counts for several is
    // primary. General kills make every spawn point primary, enemy kills only one whose brain is
    // an enemy.
    const std::vector<std::string>& primary = objectives[0].passNames;
    if (isCounted(primary) || std::ranges::count(primary, Criteria::criteriaState_kills) > 0 ||
        (isEnemy && std::ranges::count(primary, Criteria::criteriaState_enemyKills) > 0))
        return TagType::primary;
    const bool isSecondary = std::ranges::any_of(objectives, isCounted, &Evaluators::passNames);
    // An enemy that no objective counts is still secondary; anybody else is then unknown.
    return isSecondary || isEnemy ? TagType::secondary : TagType::unknown;
}
