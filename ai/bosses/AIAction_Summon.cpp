/*
 * Runs a summon as a small state machine. ActivateSummon enters Summoning, and BrainAwakeUpdate
 * carries it on from there until it is back at None and the level's script is told. Meanwhile
 * Summon takes figures from free spawn points, sets them down at places found in the summoner's
 * own subtree and notes them in missiles. Simultaneous ones wait for LaunchAll and the Launching
 * state; sequential ones are launched as they come, without that state. States are changed through
 * SetSummonState, because it also sets the animator flags, sounds and counters that go with them.
 */
#include "ai/bosses/AIAction_Summon.h"

#include "ai/bosses/AIAction_BasicCharge.h"
#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

namespace Names = AnimationConstants;

const AIActionRegistration<AIAction_Summon> summon("summon");
const AIActionRegistration<AIAction_Summon2> summon2("summon2");

} // namespace

// The figure's own spawner is left out even if its name fits, so Summon never asks it for a
// missile.
void AIAction_Summon::PostCharacterSetup()
{
    const ScenarioManager* scenario = ScenarioManager::Instance();
    summonSpawnNodes.clear();
    for (const auto& spawn : scenario ? scenario->spawnList : std::vector<std::shared_ptr<SMk_Spawn>>())
        if (spawn->markupID.find(summonSpawnName) != std::string::npos && spawn != OwnerBrain().MarkUpSpawner())
            summonSpawnNodes.push_back(spawn);
    missiles.clear();
    summonDelayTimer = Rand::RandomFloat(summonDelayMin, summonDelayMax);
}

// std::exchange empties the member before the loop, so whatever Die sets off can change missiles
// without upsetting the iteration. HasBrain is asked afterwards because SetSummonState needs
// OwnerBrain.
void AIAction_Summon::OnDeath()
{
    for (const Missile& missile : std::exchange(missiles, {}))
        if (missile.IsPending()) // Nobody would launch it, or take it away.
            missile.charge->Die();
    if (HasBrain())
        SetSummonState(SummonState::None);
}

void AIAction_Summon::OnRemove()
{
    for (const Missile& missile : std::exchange(missiles, {}))
        if (missile.IsPending())
            missile.brain->RemoveBrainAndRagdoll(); // As he goes: nobody has killed them.
}

int AIAction_Summon::EvaluateWeight()
{
    return summonState == SummonState::None ? Evaluation(ActionWeights::INACTIVE, "NOTHING TO SUMMON")
                                            : Evaluation(ActionWeights::BACKGROUND, "SUMMONS");
}

// ---- It begins

void AIAction_Summon::ActivateSummonAnimsAndVFX(float initialDelay)
{
    ShowSummoning(true, false);
    // The timer runs down only in Summoning, so this delay begins to count with ActivateSummon,
    // which leaves it as it is. A delay of 0 is taken as given.
    summonDelayTimer = initialDelay < 0 ? initialSummonDelay : initialDelay;
}

void AIAction_Summon::ActivateSummon(std::string_view parameters)
{
    // From "3,2" the first call gives "3" and leaves "2"; the next gives "2" and leaves nothing,
    // because min keeps the removal within the text. Further calls give empty values.
    const auto takeNext = [&parameters] {
        const std::string_view value = parameters.substr(0, parameters.find(','));
        parameters.remove_prefix(std::min(value.size() + 1, parameters.size()));
        return value;
    };
    if (const int count = FromText<int>(takeNext()).value_or(0); count > 0)
        summonCount = count;
    // With both bounds equal the delay is no longer random.
    if (const float delay = FromText<float>(takeNext()).value_or(0); delay > 0)
        summonDelayMin = summonDelayMax = delay;
    for (float* delay : {&launchShotDelay, &postFireDelay})
        if (const float value = FromText<float>(takeNext()).value_or(0); value > 0)
            *delay = value;
    SetSummonState(SummonState::Summoning);
}

void AIAction_Summon::SetSummonState(SummonState state)
{
    // ActivateSummon during Summoning ends here: the running summon gets the new numbers, but its
    // count doesn't start again.
    if (state == summonState)
        return;
    SceneObject& figure = OwnerBrain().GetSceneObject();
    if (std::exchange(summonState, state) == SummonState::Summoning && !sfxSummon.empty())
        Sound::Stop(sfxSummon, &figure);
    ShowSummoning(state == SummonState::Summoning, state == SummonState::Launching);
    Animator* animator = OwnerBrain().OwnerAnim();
    if (animator)
        animator->SetFlag(Names::animVAR_LoopAction, state == SummonState::Summoning);
    // Launching keeps the list because LaunchAll goes through it straight after the switch.
    if (state != SummonState::Launching)
        missiles.clear(); // Those of an earlier summon fly on.
    if (state == SummonState::Summoning) {
        animSummonCalls = 0;
        postFireDelayTimer = 0;
        if (animator)
            animator->SetFlag(Names::animTR_Action);
        if (!sfxSummon.empty())
            Sound::Play(sfxSummon, &figure);
    } else if (state == SummonState::Launching && !sfxSummon2.empty()) {
        Sound::Play(sfxSummon2, &figure);
    }
}

void AIAction_Summon::ShowSummoning(bool summons, bool attacks)
{
    Animator* animator = OwnerBrain().OwnerAnim();
    if (!animator)
        return;
    animator->SetFlag(Names::animVAR_Summon, summons && launchType == LaunchType::Simultaneous);
    animator->SetFlag(Names::animVAR_Summon2, summons && launchType == LaunchType::Sequential);
    animator->SetFlag(Names::animVAR_SummonAttack, attacks);
}

void AIAction_Summon::BrainAwakeUpdate()
{
    switch (summonState) {
    case SummonState::None:
        break;
    case SummonState::Summoning:
        UpdateSummoning();
        break;
    case SummonState::Launching:
        UpdateLaunching();
        break;
    // Complete lasts until the next update. None is set before the message goes out, so a new
    // summon begun in answer to it isn't reset here.
    case SummonState::Complete:
        SetSummonState(SummonState::None);
        SendNodeScriptCompleteMessage();
        break;
    }
}

// ---- They come

bool AIAction_Summon::Missile::Lives() const
{
    return brain && !brain->IsDead() && (!charge || charge->HasBrain()); // Otherwise its figure lives elsewhere by now.
}

// One without a charge is never pending: it doesn't hold up the next one, and OnDeath and OnRemove
// leave it alone.
bool AIAction_Summon::Missile::IsPending() const
{
    return Lives() && charge && !charge->ReadyToLaunch() && !charge->Launched();
}

void AIAction_Summon::UpdateSummoning()
{
    // The update that brings the timer to 0 still ends here. A delay is drawn after the last
    // figure too, so LaunchAll or Complete waits for it as well.
    if (summonDelayTimer > 0) {
        summonDelayTimer -= Time::delta;
        return;
    }
    const bool areTogether = launchType == LaunchType::Simultaneous;
    if (!areTogether && std::ranges::any_of(missiles, &Missile::IsPending))
        return;
    const bool areAllThere = animSummonCalls >= summonCount;
    // With a count of 5 and three spawn points, the fourth call fails while all three are
    // occupied, and a simultaneous summon then launches just those three.
    if (!areAllThere && Summon()) {
        ++animSummonCalls;
        summonDelayTimer = Rand::RandomFloat(summonDelayMin, summonDelayMax);
    } else if (areTogether && (areAllThere || !missiles.empty())) {
        LaunchAll(); // Those that wait keep their spawn points, so that no more can come.
    } else if (areAllThere) {
        SetSummonState(SummonState::Complete);
    } else if (std::ranges::none_of(summonSpawnNodes, [](const auto& spawn) { return spawn->NumberActiveBrains() > 0; })) {
        // Nobody came, and no spawn point is occupied whose release would be worth waiting for.
        // While one is occupied, nothing happens and the next update tries again.
        Log::Error(fmt::format("{} has nobody to summon.", OwnerBrain().GetName()));
        SetSummonState(SummonState::Complete);
    }
}

bool AIAction_Summon::Summon()
{
    FindPoints();
    // Asked before anyone is spawned: he would have nowhere to appear, and ChoosePoint takes a
    // remainder by the number of places.
    if (summonPositions.empty())
        return false;
    AIBrain* brain = nullptr;
    // A spawn point whose Spawn fails is passed over for the next free one.
    for (const auto& spawn : summonSpawnNodes)
        if (spawn->NumberActiveBrains() == 0 && spawn->Spawn(nullptr, "")) {
            brain = spawn->GetBrain();
            break;
        }
    if (!brain)
        return false;
    // Without a brain OwnerBrain can't be used any more. True also keeps UpdateSummoning out of
    // its branches that need it.
    if (!HasBrain()) // The level's script has heard of it.
        return true;
    const Transform& point = ChoosePoint();
    Vector3 position = point.GetPosition();
    if (useSummonerHeight)
        position.y = OwnerBrain().GetTransform().GetPosition().y;
    brain->GetTransform().SetPosition(position);
    brain->GetTransform().SetRotation(point.GetRotation());

    Missile& missile = missiles.emplace_back(brain);
    // Held by shared_ptr, the charge outlasts the loss of its brain, so Lives can still ask it.
    if (auto* charge = brain->FindActionOfKind<AIAction_BasicCharge>())
        missile.charge = std::static_pointer_cast<AIAction_BasicCharge>(charge->shared_from_this());
    // Read after the rotation is set, so that up is that of the place.
    if (auto* curved = dynamic_cast<AIAction_CurvedCharge*>(missile.charge.get()))
        curved->SetUpVector(brain->GetTransform().GetUp());
    if (launchType == LaunchType::Simultaneous)
        DoSummonVFX(nullptr);
    else if (missile.charge) {
        missile.charge->SetOverrideDamage(overrideDamage);
        missile.charge->Launch(-1);
    }
    return true;
}

// ---- Where they appear

void AIAction_Summon::FindPoints()
{
    // The subtree is searched once, and the result is kept even if it is empty. Here a prefix may
    // stand anywhere in a name; ChoosePoint wants the whole name to match.
    if (std::exchange(initialisedSummonPositions, true))
        return;
    OwnerBrain().GetSceneObject().VisitSubtree([this](const SceneObject& object) {
        const std::string& name = object.GetName();
        if (name.find(summonPosPrefix) != std::string::npos)
            summonPositions.emplace_back(&object.GetTransform());
        if (name.find(summonVFXPosPrefix) != std::string::npos)
            summonVFXPositions.emplace_back(&object.GetTransform());
    });
}

const Transform& AIAction_Summon::ChoosePoint()
{
    const auto find = [](const std::vector<Ref<Transform>>& points, const std::string& name) -> Transform* {
        const auto found = std::ranges::find_if(points, [&name](const Transform* point) { return point && point->GetName() == name; });
        return found == points.end() ? nullptr : found->Get();
    };
    namedVFXPoint = nullptr;
    const auto* names = useLaunchPositionRemap ? launchPositions.TryGet(summonCount) : nullptr;
    // The caller raises animSummonCalls afterwards, so it is 0 for the first figure. With a
    // summonCount of 3 and the names a, b, c, that one takes the prefix plus a. If the list is too
    // short or the place doesn't exist, the places are taken in turn.
    if (names && animSummonCalls < std::ssize(*names)) {
        const std::string& name = (*names)[animSummonCalls];
        if (const Transform* point = find(summonPositions, summonPosPrefix + name)) {
            namedVFXPoint = find(summonVFXPositions, summonVFXPosPrefix + name);
            return *point;
        }
    }
    // Stepped before use: four places are taken as 1, 2, 3, 0. The index isn't reset, so the next
    // summon goes on from there.
    summonIndex = (summonIndex + 1) % summonPositions.size();
    const Transform* point = summonPositions[summonIndex];
    return point ? *point : OwnerBrain().GetTransform();
}

const Transform* AIAction_Summon::GetVFXPoint() const
{
    if (namedVFXPoint || summonVFXPositions.empty())
        return namedVFXPoint;
    // Effect places go with the places by index. With four places but two for effects, index 3
    // falls back to 0.
    return summonVFXPositions[summonIndex < summonVFXPositions.size() ? summonIndex : 0];
}

void AIAction_Summon::DoSummonVFX(const Transform* point)
{
    // May be called before the first Summon, when the places haven't been looked up yet.
    FindPoints();
    if (!point)
        point = GetVFXPoint();
    if (!point || summonVFXName.empty())
        return;
    // One timeline is remembered, so DeactivateSummonVFX ends the latest effect and leaves earlier
    // ones alone.
    if (const SceneObject* effect = WeaponEffects::CreateSpotVFX(summonVFXName, point->GetPosition(), point->GetRotation()))
        summonTLC = effect->GetComponentInChildren<TimelineController>(true);
}

void AIAction_Summon::DeactivateSummonVFX()
{
    if (summonTLC)
        summonTLC->PlayRange("Outro");
}

// ---- They set off together

void AIAction_Summon::LaunchAll()
{
    SetSummonState(SummonState::Launching);
    // At 0.2 the delays are 0.2, 0.4, 0.6 and so on. Figures that are skipped take up no delay.
    float delay = launchShotDelay;
    for (const Missile& missile : missiles) {
        if (!missile.charge || !missile.Lives())
            continue;
        missile.charge->SetOverrideDamage(overrideDamage);
        missile.charge->Launch(delay);
        delay += launchShotDelay;
    }
}

void AIAction_Summon::UpdateLaunching()
{
    // Those without a charge count too: the summon goes on as long as one of them lives.
    if (std::ranges::any_of(missiles, &Missile::Lives))
        return;
    postFireDelayTimer += Time::delta;
    if (postFireDelayTimer >= postFireDelay)
        SetSummonState(SummonState::Complete);
}

std::string AIAction_Summon::ActionStatus()
{
    constexpr std::string_view states[] = {"None", "Summoning", "Launching", "Complete"};
    return fmt::format("{}\n{}: {} of {} from {} spawn points, at {} places\nAfter the last one {:.1f} of {:.1f} s",
                       AIAction::ActionStatus(), states[static_cast<std::size_t>(summonState)], animSummonCalls, summonCount,
                       summonSpawnNodes.size(), summonPositions.size(), postFireDelayTimer, postFireDelay);
}

#include "ai/bosses/AIAction_Summon.described.h"
