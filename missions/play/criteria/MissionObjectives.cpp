/*
 * Decides which objectives of a mission are reached or failed, by evaluating expressions over a
 * table of named counts. UpdateCriteriaHit turns a kill into entries that AddToCriteria counts;
 * CheckMissionCriteria evaluates again when processCriteria is set, and tells the HUD and the
 * mission manager. Values that matter only at the end are held out of reach until then, and
 * look-aheads work on a layer of the table that is dropped afterwards. Compile has to come first,
 * because a first objective without an expression counts as reached.
 */
#include "missions/play/criteria/MissionObjectives.h"

#include <cmath>

#include "ai/brain/AIBrain.h"
#include "cards/buffs/BuffManager.h"
#include "engine/Math.h"
#include "engine/NumberText.h"
#include "flow/sessions/MissionCriteria.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/text/TextTokens.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/ProjectileCore.h"
#include "world/weapons/WeaponController.h"

namespace
{

using Criteria = MissionCriteria;

// So large that a condition such as fewer than 3 misses can't hold from the very start, but only
// once SetFinalCriteria puts in the real count.
constexpr std::int64_t neverReached = 999'999; ///< what the final criteria are until the mission ends

/// As long as it lives, the counts may be changed to try something out.
class Trial
{
public:
    explicit Trial(ExpressionContext& criteria) : criteria(criteria) { criteria.PushParameterMap(); }
    // In the destructor, so that the changes are undone on each way out, early returns included.
    ~Trial() { criteria.PopParameterMap(); }
    // A copy would take away a second layer that it never added.
    Trial(const Trial&) = delete;

private:
    ExpressionContext& criteria;
};

bool Holds(const std::optional<DynamicExpressionEval>& criterion)
{
    // Only exactly 1 counts as true. An objective without an expression doesn't hold, neither as
    // passed nor as failed.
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

void MissionObjectives::Compile()
{
    // An empty text gives no expression at all, which the other methods tell apart from one that
    // is false.
    const auto compile = [this](const std::string& expression, const std::vector<std::string>& captures = {}) {
        return expression.empty() ? std::nullopt : std::optional<DynamicExpressionEval>(std::in_place, expression, criteria, captures);
    };
    const MetaMissionData& data = *mission.GetMissionData();
    for (int i = 0; i < objectivesPerMission; ++i) {
        Objective& objective = objectives[static_cast<std::size_t>(i)];
        objective.pass = compile(data.GetObjective(i), data.GetObjectiveCaptureParameters(i));
        // ResolveTagType looks in these names for the ids of those who matter to the objective.
        objective.passNames = Expression::NamesIn(data.GetObjective(i));
        objective.fail = compile(data.GetObjectiveFail(i));
    }
    if (!mission.IsPVP() && !mission.IsArena()) { // In the places of the two objectives that nothing uses.
        objectives[1].fail = compile(fmt::format("{}>0", Criteria::criteriaState_playerDeaths));
        objectives[2].fail = compile(fmt::format("{}>0", Criteria::criteriaState_playerSniped));
    }
}

// ---- Counting

void MissionObjectives::AddToCriteria(std::span<const Criteria::Entry> entries)
{
    // Separate from the evaluation, so that TestCriteriaLookAhead can count the same entries
    // without setting it off.
    Count(entries);
    ProcessCriteria();
}

void MissionObjectives::Count(std::span<const Criteria::Entry> entries)
{
    const bool countsMedals = mission.IsKillCountEvent();
    for (const Criteria::Entry& entry : entries) {
        // Medals can't just be added up, as they have a maximum and a buff. ApplyKillMedals works
        // on copies of the table's two values here, so the mission's own tallies stay untouched,
        // also when this is only a trial.
        if (countsMedals && entry.state == Criteria::criteriaState_killMedalsUnbuffed) {
            auto unbuffed = static_cast<int>(criteria.GetParameterValue(Criteria::criteriaState_killMedalsUnbuffed));
            auto buffed = static_cast<int>(criteria.GetParameterValue(Criteria::criteriaState_killMedals));
            mission.ApplyKillMedals(entry.amount, unbuffed, buffed);
            criteria.SetParameterValue(Criteria::criteriaState_killMedalsUnbuffed, unbuffed);
            criteria.SetParameterValue(Criteria::criteriaState_killMedals, buffed);
            continue;
        }
        // Without ids both of the others are "_kills", which then counts once.
        const std::array names{std::string(entry.state), fmt::format("{}_{}", entry.instanceID, entry.state),
                               fmt::format("{}_{}", entry.classID, entry.state)};
        // All values are read before the first is written. If two names are the same, both work
        // out 4 from a 3 and write 4; reading and writing in turn would make it 5. Where they
        // differ, a kill of instance "guard1" and class "guard" counts in the total and under each
        // of the two ids.
        std::array<std::int64_t, names.size()> values{};
        for (std::size_t i = 0; i < names.size(); ++i)
            values[i] = criteria.GetParameterValue(names[i]) + entry.amount;
        for (std::size_t i = 0; i < names.size(); ++i)
            criteria.SetParameterValue(names[i], values[i]);
    }
    if (countsMedals && mission.event)
        criteria.SetParameterValue(Criteria::criteriaState_allKillMedalsCollected,
                                   criteria.GetParameterValue(Criteria::criteriaState_killMedals) >= mission.event->killMedalsMax);
}

void MissionObjectives::UpdateCriteriaHit(AIBrain& brain, HitInfo& hit)
{
    // The kill is resolved even if no mission is current; its entries are then dropped.
    std::vector<Criteria::Entry> entries;
    ResolveItemHitCriteria(brain, hit, entries);
    if (MissionInstance* current = MissionManager::Current())
        current->objectives.AddToCriteria(entries);
}

void MissionObjectives::ResolveItemHitCriteria(AIBrain& brain, HitInfo& hit, std::vector<Criteria::Entry>& entries)
{
    // Hidden targets don't count for objectives. OnBrainKilled counts them in numHiddenTargets
    // instead.
    if (!brain.hiddenTargetID.empty())
        return;
    MissionInstance* current = MissionManager::Current();
    const bool isByPlayer = hit.AttackerIsPlayer();
    const bool isByGatbot = hit.AttackerIsGatbot();
    // The criteria keep a tally of medals beside the mission's own, so the award is worked out
    // here once more. It goes in without a maximum, which Count applies.
    if (current && current->IsKillCountEvent() && (isByPlayer || isByGatbot))
        if (const int medals = current->GetKillMedalAward(brain, hit); medals > 0)
            entries.push_back({.state = Criteria::criteriaState_killMedalsUnbuffed, .instanceID = {}, .classID = {}, .amount = medals});
    // A projectile may come without a weapon and then stands for the one that fired it.
    const WeaponController* weapon = hit.attackingWeapon;
    if (!weapon && hit.attackingProjCore)
        weapon = hit.attackingProjCore->ownerWeapon;
    if (brain.IsPlayer()) {
        entries.push_back({.state = Criteria::criteriaState_playerDeaths, .instanceID = {}, .classID = {}});
        // In addition to the death, so a sniped player raises both counts.
        if (hit.damageType == DamageType::Sniped)
            entries.push_back({.state = Criteria::criteriaState_playerSniped, .instanceID = {}, .classID = {}});
        if (current && weapon)
            current->killerEnemyID = weapon->ownerID;
    }
    const SMk_Spawn* spawn = brain.MarkUpSpawner().get();
    // Without a marker there are no ids to count under. The player's death has to be entered
    // before this, as it needs none.
    if (!spawn)
        return;
    // One kill becomes several entries. The player's head shot with a rifle on an enemy gives
    // kills, headshots, enemyKills, plyKilledEnemies and rifle, and Count then books each of them
    // by instance and class, too.
    const auto add = [&](std::string_view state) {
        entries.push_back({.state = state, .instanceID = spawn->instanceID, .classID = spawn->classID});
    };
    const bool isSplash = hit.damageType == DamageType::Splash;
    add(Criteria::criteriaState_kills);
    if (hit.IsHeadShot())
        add(Criteria::criteriaState_headshots);
    if (isSplash)
        add(Criteria::criteriaState_splash);
    if (brain.IsEnemy(false, false)) {
        // Entered for each victim, so two enemies killed at once count 2 here, whereas
        // RecordMultiKill counts the shot once.
        if (hit.multiKillHitCount > 1)
            add(Criteria::criteriaState_multi);
        add(Criteria::criteriaState_enemyKills);
        if (isByPlayer)
            add(Criteria::criteriaState_plyKilledEnemies);
        if (isByGatbot)
            add(Criteria::criteriaState_gatbotKilledEnemies);
        if (isSplash)
            add(Criteria::criteriaState_enemySplashKills);
        if (isSplash && isByPlayer)
            add(Criteria::criteriaState_plySplashKilledEnemies);
    }
    for (const std::string_view type : {Criteria::criteriaState_rifle, Criteria::criteriaState_pistol, Criteria::criteriaState_automatic,
                                        Criteria::criteriaState_shotgun})
        if (hit.GetWeaponType() == type)
            add(type);
}

void MissionObjectives::SetFinalCriteria(bool isOver)
{
    // The timer becomes a whole number, with halves going to the even one: 59.5 and 60.5 both
    // count as 60.
    for (const auto& [name, value] :
         {std::pair(Criteria::criteriaState_time, ToInteger<std::int64_t>(RoundHalfToEven(mission.missionTimer))),
          {Criteria::criteriaState_reloads, mission.numReloads},
          {Criteria::criteriaState_shots, mission.numShots},
          {Criteria::criteriaState_misses, mission.numMisses}})
        criteria.SetParameterValue(name, isOver ? value : neverReached);
}

// ---- Evaluating

void MissionObjectives::UpdateCriteria()
{
    const auto& byLastShot = mission.lastShot.completes;
    // While the last shot is shown, the states that the look-ahead has found stand, and nothing is
    // evaluated.
    if (byLastShot && LastShot::IsShown()) {
        objectiveFinalState = *byLastShot;
        return;
    }
    // Declared outside of the condition because the final values have to last through the loop
    // below. They go when the method returns.
    std::optional<Trial> asIfOver;
    if (byLastShot) { // It was to end the mission, by what only counts at the end.
        asIfOver.emplace(criteria);
        SetFinalCriteria(true);
    }
    for (std::size_t i = 0; i < objectives.size(); ++i) {
        const bool pass = Holds(objectives[i].pass), fail = Holds(objectives[i].fail);
        objectivePassState[i] = pass;
        // A failure may be held back from those who read this state, but it keeps the objective
        // from being reached in either case.
        objectiveFailState[i] = fail && objectiveFailStateAvailable;
        objectiveFinalState[i] = pass && !fail;
    }
    if (!objectives[0].pass) // As in matches.
        objectiveFinalState[0] = true;
}

void MissionObjectives::CheckMissionCriteria()
{
    // Before the flag is looked at, since it may set the flag itself; the evaluation then follows
    // in the same call.
    FollowLastShot();
    if (!processCriteria)
        return;
    UpdateCriteria();
    GameHUDManager::Instance()->OnObjectiveCriteriaChanged(mission, false);
    MissionManager::OnObjectiveCriteriaChanged(mission);
    processCriteria = false;
}

// ---- The last shot

bool MissionObjectives::TestCriteriaLookAhead(std::span<const Criteria::Entry> entries)
{
    if (mission.missionEnding) // Who has lost can't win any more.
        return false;
    // The counts go back to what they were on return. What remains of a successful look-ahead is
    // the new lastShot and the request to evaluate.
    const Trial trial(criteria);
    Count(entries);
    SetFinalCriteria(true);
    States completes{};
    for (std::size_t i = 0; i < objectives.size(); ++i)
        completes[i] = Holds(objectives[i].pass) && !Holds(objectives[0].fail);
    // Only the first objective decides whether the shot ends the mission; the others just have
    // their states kept. A last shot that is already being shown isn't replaced.
    if (completes[0] && !LastShot::IsShown()) {
        mission.lastShot = LastShot(completes);
        processCriteria = true;
    }
    return completes[0];
}

/// The mission goes on if the camera has ended before it: what the shot was to do is done then, and counts like everything else.
void MissionObjectives::FollowLastShot()
{
    if (!mission.lastShot.completes || !mission.lastShot.HasCameraEnded())
        return;
    mission.lastShot.ApplyCriteriaFailsafe();
    objectiveFailStateAvailable = true;
    processCriteria = true;
}

// ---- What the player sees of them

int MissionObjectives::TestFailedSecondaries(bool setup)
{
    // At setup, whatever has failed by now is marked but not reported, and the result is -1. Later
    // calls report only what has failed since.
    if (setup)
        failedSecondaries = {};
    const Trial trial(criteria);
    // Asks what would fail if the mission ended now: an objective of fewer than 3 misses has
    // failed with the third.
    SetFinalCriteria(true);
    for (std::size_t i = 1; i < objectives.size(); ++i) {
        const bool hasFailed = objectives[i].pass && !Holds(objectives[i].pass);
        // Marks the objective as it reports it, so each is returned once. If two fail together,
        // the first call gives 1 and the next one 2.
        if (hasFailed && !std::exchange(failedSecondaries[i], true) && !setup)
            return static_cast<int>(i);
    }
    return -1;
}

TagType MissionObjectives::ResolveTagType(const SMk_Spawn* spawn, const SMk_Player* player) const
{
    // In a match only the team matters: the player's own side is unknown and everybody else
    // primary.
    if (mission.IsPVP() && player)
        return MatchServices::isOnPlayersTeam(player->replicaKey) ? TagType::unknown : TagType::primary;
    if (!spawn)
        return TagType::primary;
    // A valid override on the marker goes before everything that the objectives say.
    if (const TagType type = GetTagType(spawn->tagOverride); type != TagType::undefined)
        return type;

    const AIBrain* brain = spawn->GetBrain();
    const bool isEnemy = brain && brain->isEnemy;
    const auto isCounted = [&](const std::vector<std::string>& names) {
        return std::ranges::any_of(names, [&](std::string_view name) {
            const auto isOf = [&](const std::string& id) {
                // An empty id would be the start of every name. The rest must be the whole filter,
                // so the id "guard" doesn't match a name that begins with "guard1".
                return !id.empty() && name.starts_with(id) &&
                       (name.substr(id.size()) == Criteria::criteriaState_killsFilter ||
                        name.substr(id.size()) == Criteria::criteriaState_headshotsFilter);
            };
            return isOf(spawn->instanceID) || isOf(spawn->classID);
        });
    };
    const std::vector<std::string>& primary = objectives[0].passNames;
    // Primary is who is named by the first objective through his instance or class, and also
    // anybody if it counts all kills, or an enemy if it counts those of enemies.
    if (isCounted(primary) || std::ranges::count(primary, Criteria::criteriaState_kills) > 0 ||
        (isEnemy && std::ranges::count(primary, Criteria::criteriaState_enemyKills) > 0))
        return TagType::primary;
    // This goes through the first objective again, but a match there has already returned above,
    // so only the others can make a difference.
    const bool isSecondary = std::ranges::any_of(objectives, isCounted, &Objective::passNames);
    return isSecondary || isEnemy ? TagType::secondary : TagType::unknown;
}

std::string MissionObjectives::ResolvedObjectiveText(int objective, bool withTally) const
{
    const std::string& source = mission.GetMissionData()->GetObjectiveText(objective);
    const auto& pass = objectives.at(static_cast<std::size_t>(objective)).pass;
    if (source.empty() || !pass)
        return {};
    const std::string_view count = std::string_view(source).substr(0, source.find('|')); // "enemyKills:n"
    const std::size_t colon = count.find(':');
    std::string target = "????????", tally = "???? / ????";
    float number = 0;
    if (colon != count.npos) {
        // The part after the colon names a value of the pass expression, so the text shows the
        // very number that is tested. If n is 10 and 4 enemies are dead, the target is "10" and
        // the tally "(4/10)". Without a colon the question marks stay.
        number = pass->PRValue(count.substr(colon + 1));
        target = ToText(number);
        tally = fmt::format("({}/{})", criteria.GetParameterValue(count.substr(0, colon)), target);
    }
    // The text is what follows the last bar. Without one, rfind gives npos, and adding 1 wraps
    // around to 0, which takes the whole source. The number picks the form of the message.
    std::string text = MsgForCount(std::string_view(source).substr(source.rfind('|') + 1), ToInteger(number));
    ReplaceAll(text, "<ObjTarget>", target);
    ReplaceAll(text, "<ObjTally>", withTally ? tally : std::string());
    return text;
}

std::string MissionObjectives::ObjectiveFailText(int objective) const
{
    const std::string source = mission.GetMissionData()->GetObjectiveFailText(objective);
    // A text without a colon or bar is no list and is returned as it is.
    if (source.find_first_of(":|") == source.npos)
        return source;
    for (std::string_view rest = source; !rest.empty();) { // "playerSniped:TX_Sniped|exit:TX_Escaped"
        const std::string_view part = rest.substr(0, rest.find('|'));
        const std::size_t colon = part.find(':');
        // The first part whose count is above 0 wins, so the order of the list is its priority.
        if (colon != part.npos && criteria.GetParameterValue(part.substr(0, colon)) > 0)
            return std::string(part.substr(colon + 1));
        // Skips the bar, too. The last part has none, so the minimum keeps from removing more than
        // is left: "exit:TX_Escaped" has 15 characters, of which 15 and not 16 are removed, and
        // the loop ends.
        rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    }
    return MetaMissionData().objective1FailText; // The list itself is no text.
}
