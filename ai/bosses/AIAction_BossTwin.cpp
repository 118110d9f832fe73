// A boss whose waypoints tell him by their scripts what to do next: he summons missiles, and vanishes to come back elsewhere.
//
//     ..bosstwin
//     ..summon(3,2)->DONE       air missiles: how many and what else AIAction_Summon::ActivateSummon reads
//     WAIT
//     ..summon2()->DONE         ground missiles
//     WAIT
//     ..teleport(Roof,0,2)      to the path with that in its name, to one of these waypoints
//     WAIT
//     ..continue()
//
// "teleportout" is a "teleport" from which he comes back with "teleportin()".
#include "ai/bosses/AIAction_Summon.h"
#include "ai/bosses/AIAction_Teleport.h"
#include "ai/brain/AIBrain.h"
#include "ai/character/BrainMarker.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "core/Helper.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "levelscript/messages/CommandValues.h"
#include "levelscript/nodescripts/AIAction_NodeScript.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"

namespace
{

namespace Names = AnimationConstants;

constexpr std::string_view sfxBuildUp = "NME/Twyl_Teleport_Buildup_Stars";
constexpr std::string_view sfxEthereal = "NME/Twyl_Transform_to_Ethereal";

/// On the object whose animator shows the boss's state. The clips there change what it says.
class TwylStateHandler final : public Component
{
    REFLECTED_OBJECT(TwylStateHandler)

public:
    bool solidVisible = false; ///< his body
    bool showEyes = true;      ///< that glow
};
DESCRIBE(TwylStateHandler, Component){.fields = {FIELD(solidVisible), FIELD(showEyes)}};

// Carries out waypoint commands by handing them to the summon, teleport, phase and patrol actions
// of the same brain, and goes on when their callbacks arrive. What the player sees hangs on
// twylState: SetTwylState passes changes to the state animator, and UpdateBody copies what
// TwylStateHandler says to the body and eyes.
class AIAction_BossTwin final : public AIAction_NodeScript
{
    REFLECTED_OBJECT(AIAction_BossTwin)

public:
    // The values are also indices into the names in ActionStatus, so a new state needs a name
    // there at the same position.
    enum class TwylState : std::int32_t { Inactive = 0, Active = 1, PreppingTeleport = 2, TeleportOut = 3, TeleportIn = 4 };

    std::string stateTimelineName = "Ethereal"; ///< the object with the animator that shows his state
    // Both ends can be drawn, and a maximum below the minimum counts as the minimum; the same goes
    // for the ground missiles.
    int missileSummonMin = 3;                   ///< air missiles at a time
    int missileSummonMax = 5;
    int groundSummonMin = 1;
    int groundSummonMax = 3;
    float groundMissileDamage = 7;
    float airMissileDamage = 5;
    std::string tagOverride = "primary"; ///< his mark on the HUD, which the player can't set
    float tagDisplayDuration = 5;        ///< for which it shows after he has come, in seconds
    float minimumTagDisplayDuration = 2; ///< also if he goes before that

    void PostWeaponAdd() override;
    int EvaluateWeight() override { return OwnerBrain().IsDead() ? ActionWeights::INACTIVE : ActionWeights::BACKGROUND; }
    void BrainUpdate() override;
    void BrainAwakeUpdate() override;
    void ProcessActionString(std::string_view action, std::string returnMessage) override;
    void HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next) override;
    void OnAnimEvent_AIBrainHandler(std::string_view event) override;
    // The teleport action decides whether he can be hit at the moment. Without one the answer is
    // true.
    bool CanActionProcessHit(HitInfo& /*hit*/) override { return !teleport || teleport->IsTeleportPhaseHittable(); }
    Transform* GetTargetTrans(bool forceGet) override;
    std::string ActionStatus() override;

private:
    // The commands share one signature, so that ProcessActionString can call them through the
    // table. One that has no use for a parameter ignores it.
    struct Command {
        std::string_view name;
        void (AIAction_BossTwin::*run)(std::string_view arguments, std::string_view message);
    };
    static const Command actionList[];

    // ---- Commands
    void Continue(std::string_view arguments, std::string_view message);
    void SummonAir(std::string_view arguments, std::string_view message);
    void SummonGround(std::string_view arguments, std::string_view message);
    void TeleportTo(std::string_view arguments, std::string_view message);
    void TeleportOut(std::string_view arguments, std::string_view message);
    void TeleportIn(std::string_view arguments, std::string_view message);
    void Phase(std::string_view /*arguments*/, std::string_view /*message*/) {} // Waypoints of the type Action do it.

    /// The script can't go on without it.
    template<class T>
    T& Need(T* action) const
    {
        // Stops with the names of the boss and of the action's type before a null pointer is used.
        // Commands call it for the action they can't do without; patrol and patrolPause are
        // checked for null instead.
        if (!action)
            throw std::logic_error(fmt::format("{} has no {}.", OwnerBrain().GetName(), reflect::TypeOf<T>()->name));
        return *action;
    }
    void Summon(AIAction_Summon& action, int least, int most, std::string_view arguments, std::string_view message);

    // ---- What his actions tell
    void SummonCompleted(std::string_view message) { ProcessCallbackMessage(message); }
    void GroundSummonCompleted(std::string_view message);
    void TeleportCompleted(std::string_view message);
    void ChooseDestination();
    void Reappear() { SetTwylState(TwylState::TeleportIn); }
    void Arrive();
    void EndGlide();

    // ---- What the player sees
    void SetTwylState(TwylState state);
    void SetEtherealState(bool on);
    void Trigger(std::int32_t parameter);
    void FindStateObject();
    void UpdateBody();
    void ActivateTag();
    void RemoveTag();

    // Null if he has none.
    AIAction_Summon* summon = nullptr;
    AIAction_Summon2* summon2 = nullptr;
    AIAction_PatrolPause* patrolPause = nullptr;
    AIAction_Patrol* patrol = nullptr;
    AIAction_Teleport* teleport = nullptr;
    AIAction_Phase* phase = nullptr;

    // Where he is to go.
    std::string pathWildcard;
    int startIndex = 0;
    int endIndex = 0;
    // The path indices between which a glide was started. EndGlide compares them with the patrol
    // to see whether the path still stands where it did.
    int glidesFrom = -1; ///< waypoints
    int glidesTo = -1;
    int arrivesAt = -1; ///< the waypoint whose script is for when he is back; -1 for none

    TwylState twylState = TwylState::Inactive;
    // Kept apart from twylState, because TeleportOut leaves it as it was.
    bool etherealState = false;
    Ref<Animator> twylStateController;
    Ref<TwylStateHandler> twylStateHandler;
    Ref<SkinnedMeshRenderer> solidBody;
    std::optional<std::vector<Ref<SceneObject>>> eyeGlow; ///< once they were looked for

    bool firstFrame = true; ///< he hasn't been marked yet
    bool tagActive = false;
    float tagAge = 0; ///< in seconds, like the next
    float tagEnd = 0;
};
DESCRIBE(AIAction_BossTwin, AIAction_NodeScript){.fields = {FIELD(stateTimelineName),
                                                            FIELD(missileSummonMin),
                                                            FIELD(missileSummonMax),
                                                            FIELD(groundSummonMin),
                                                            FIELD(groundSummonMax),
                                                            FIELD(groundMissileDamage),
                                                            FIELD(airMissileDamage),
                                                            FIELD(tagOverride),
                                                            FIELD(tagDisplayDuration),
                                                            FIELD(minimumTagDisplayDuration),
                                                            TRANSIENT_FIELD(summon, .isPublic = false),
                                                            TRANSIENT_FIELD(summon2, .isPublic = false),
                                                            TRANSIENT_FIELD(patrolPause, .isPublic = false),
                                                            TRANSIENT_FIELD(patrol, .isPublic = false),
                                                            TRANSIENT_FIELD(teleport, .isPublic = false),
                                                            TRANSIENT_FIELD(phase, .isPublic = false),
                                                            TRANSIENT_FIELD(pathWildcard, .isPublic = false),
                                                            TRANSIENT_FIELD(startIndex, .isPublic = false),
                                                            TRANSIENT_FIELD(endIndex, .isPublic = false),
                                                            TRANSIENT_FIELD(glidesFrom, .isPublic = false),
                                                            TRANSIENT_FIELD(glidesTo, .isPublic = false),
                                                            TRANSIENT_FIELD(arrivesAt, .isPublic = false),
                                                            TRANSIENT_FIELD(twylState, .isPublic = false),
                                                            TRANSIENT_FIELD(etherealState, .isPublic = false),
                                                            TRANSIENT_FIELD(twylStateController, .isPublic = false),
                                                            TRANSIENT_FIELD(twylStateHandler, .isPublic = false),
                                                            TRANSIENT_FIELD(solidBody, .isPublic = false),
                                                            TRANSIENT_FIELD(eyeGlow, .isPublic = false),
                                                            TRANSIENT_FIELD(firstFrame, .isPublic = false),
                                                            TRANSIENT_FIELD(tagActive, .isPublic = false),
                                                            TRANSIENT_FIELD(tagAge, .isPublic = false),
                                                            TRANSIENT_FIELD(tagEnd, .isPublic = false)}};

const AIActionRegistration<AIAction_BossTwin> registration("bosstwin");

// Whole names are compared, so "summon" doesn't catch "summon2" and the order of the entries
// doesn't matter. The names stand without the bracket that follows them in a script.
const AIAction_BossTwin::Command AIAction_BossTwin::actionList[] = {{"continue", &AIAction_BossTwin::Continue},
                                                                    {"summon", &AIAction_BossTwin::SummonAir},
                                                                    {"summon2", &AIAction_BossTwin::SummonGround},
                                                                    {"teleport", &AIAction_BossTwin::TeleportTo},
                                                                    {"teleportout", &AIAction_BossTwin::TeleportOut},
                                                                    {"teleportin", &AIAction_BossTwin::TeleportIn},
                                                                    {"phase", &AIAction_BossTwin::Phase}};

void AIAction_BossTwin::PostWeaponAdd()
{
    const AIBrain& brain = OwnerBrain();
    // An action that he lacks stays null, so the setup below is skipped for it.
    patrol = brain.FindAction<AIAction_Patrol>();
    patrolPause = brain.FindAction<AIAction_PatrolPause>();
    phase = brain.FindAction<AIAction_Phase>();
    teleport = brain.FindAction<AIAction_Teleport>();
    summon = brain.FindAction<AIAction_Summon>();
    summon2 = brain.FindAction<AIAction_Summon2>();
    if (patrolPause)
        patrolPause->usePlayerTargetFallback = true;
    if (teleport)
        teleport->RegisterNodeScriptCallback(Bind<&AIAction_BossTwin::TeleportCompleted>(this), "TELEPORTDONE");
    if (summon) {
        summon->RegisterNodeScriptCallback(Bind<&AIAction_BossTwin::SummonCompleted>(this), "SUMMONDONE");
        summon->overrideDamage = airMissileDamage;
        summon->useLaunchPositionRemap = true;
        // Each number of missiles has a row with as many places: 3 start from "_a", "_c1" and
        // "_c2". The rows reach up to 5, the default of missileSummonMax; a higher maximum has no
        // row here.
        summon->launchPositions = {{1, {"_a"}},
                                   {2, {"_b1", "_b2"}},
                                   {3, {"_a", "_c1", "_c2"}},
                                   {4, {"_b1", "_b2", "_c1", "_c2"}},
                                   {5, {"_c1", "_c2", "_b1", "_b2", "_a"}}};
    }
    if (summon2) {
        // Ground missiles get a callback of their own, because their effects have to be switched
        // off before the script goes on.
        summon2->RegisterNodeScriptCallback(Bind<&AIAction_BossTwin::GroundSummonCompleted>(this), "SUMMONDONE2");
        summon2->overrideDamage = groundMissileDamage;
        summon2->useSummonerHeight = true;
    }
    solidBody = brain.GetFirstSkinnedMeshRenderer();
    // The object may not be found yet; BrainAwakeUpdate repeats the search while there is no
    // animator.
    FindStateObject();
}

// ---- What his script tells him

void AIAction_BossTwin::ProcessActionString(std::string_view action, std::string /*returnMessage*/)
{
    // "summon(3,2)->DONE" is split into "summon" and "3,2)->DONE". Text without a bracket, or with
    // a second one, doesn't give two parts and is ignored.
    const std::vector<std::string_view> parts = SplitParts(action, "(");
    if (parts.size() != 2 || OwnerBrain().IsDead()) // His script goes on without him.
        return;
    // For that example the arguments are "3,2", and for "summon2()" they are empty. Without a
    // closing bracket the whole rest is taken, as substr accepts npos as a length.
    const std::string_view arguments = parts[1].substr(0, parts[1].find(')'));
    const std::size_t arrow = parts[1].find("->");
    // The two characters skipped are the arrow, which leaves "DONE". The views point into action
    // and end with it, so whatever a command keeps for later has to be copied into a string.
    const std::string_view message = arrow == std::string_view::npos ? "" : parts[1].substr(arrow + 2);
    // A name that isn't in the table has no effect here.
    const auto command = std::ranges::find(actionList, parts[0], &Command::name);
    if (command != std::end(actionList))
        (this->*command->run)(arguments, message);
}

void AIAction_BossTwin::Continue(std::string_view /*arguments*/, std::string_view /*message*/)
{
    if (patrolPause)
        patrolPause->ForcePathContinue();
}

void AIAction_BossTwin::Summon(AIAction_Summon& action, int least, int most, std::string_view arguments, std::string_view message)
{
    // The upper bound is one above the maximum, for a draw that leaves its end out: 3 and 5 pass 3
    // and 6. With 4 and 2, std::max makes it 4 and 5. It is set before ActivateSummon reads the
    // arguments, which can still replace it.
    action.summonCount = Rand::RandomInt(least, std::max(least, most) + 1);
    action.ActivateSummonAnimsAndVFX(-1);
    // Set before the summoning starts, so that the message is in place even if that ends at once.
    action.SetNodeScriptCompleteMessage(std::string(message));
    action.ActivateSummon(arguments);
    // Takes the ethereal look from him while he summons. BrainAwakeUpdate brings it back when the
    // patrol outweighs his other actions again.
    SetTwylState(TwylState::Inactive);
    RemoveTag();
}

void AIAction_BossTwin::SummonAir(std::string_view arguments, std::string_view message)
{
    // Need throws if the action is missing, so the next line can dereference summon without a
    // check.
    Need(summon).launchType = AIAction_Summon::LaunchType::Simultaneous;
    Summon(*summon, missileSummonMin, missileSummonMax, arguments, message);
}

void AIAction_BossTwin::SummonGround(std::string_view arguments, std::string_view message)
{
    // Unlike air missiles, which are set to start together, these are set to come one after the
    // other.
    Need(summon2).launchType = AIAction_Summon::LaunchType::Sequential;
    Summon(*summon2, groundSummonMin, groundSummonMax, arguments, message);
}

void AIAction_BossTwin::GroundSummonCompleted(std::string_view message)
{
    // Needs no null check, since this callback is registered on summon2 itself. The effects stop
    // first, because the message may let the script start its next command.
    summon2->DeactivateSummonVFX();
    ProcessCallbackMessage(message);
}

void AIAction_BossTwin::TeleportTo(std::string_view arguments, std::string_view /*message*/)
{
    // "Roof,0,2" gives the path name "Roof", the first waypoint 0 and the last one 2. If the
    // arguments can't be split into three, the teleport doesn't begin.
    const auto parts = GetSplitParameters(arguments, 3);
    if (!parts)
        return;
    const int first = ReadInteger((*parts)[1]);
    endIndex = ReadInteger((*parts)[2]);
    startIndex = first;
    pathWildcard = (*parts)[0];
    // The three callbacks follow the teleport's phases: the destination is chosen once the
    // preparation is done, he changes his look as he comes back, and the patrol goes on at the
    // end. They are set before BeginTeleport, so that none is missed.
    Need(teleport).onTeleportPrepComplete = Bind<&AIAction_BossTwin::ChooseDestination>(this);
    teleport->onBeginTransitionIn = Bind<&AIAction_BossTwin::Reappear>(this);
    teleport->onTeleportComplete = Bind<&AIAction_BossTwin::Arrive>(this);
    teleport->BeginTeleport();
}

void AIAction_BossTwin::TeleportOut(std::string_view arguments, std::string_view message)
{
    // Set before the teleport begins, so that he stays away until TeleportIn clears it.
    // HandlePathArriveAt reads it too, and lets scripts run while he is held back.
    Need(teleport).haltTeleportIn = true;
    TeleportTo(arguments, message);
}

void AIAction_BossTwin::TeleportIn(std::string_view /*arguments*/, std::string_view /*message*/)
{
    // The halt has to be lifted before the transition is started.
    Need(teleport).haltTeleportIn = false;
    teleport->ActivateTransitionIn();
}

void AIAction_BossTwin::ChooseDestination()
{
    // If no waypoint fits, his look doesn't change to TeleportOut. teleport needs no check, as
    // this callback is set after Need has found it.
    if (teleport->CalculateTeleportPathNode(pathWildcard, startIndex, endIndex, patrol ? patrol->GetPath() : nullptr, false))
        SetTwylState(TwylState::TeleportOut);
}

void AIAction_BossTwin::Arrive()
{
    if (patrolPause)
        patrolPause->ForcePathContinue();
    ActivateTag();
}

void AIAction_BossTwin::TeleportCompleted(std::string_view message)
{
    if (patrol)
        patrol->SetNewPathNodeTarget(-1);
    ProcessCallbackMessage(message);
    // Taken and cleared in one step, so that the waiting script runs once and BrainAwakeUpdate
    // stops holding him back. With -1 there is nothing to make up for, which relies on the patrol
    // returning no waypoint for it.
    const int index = std::exchange(arrivesAt, -1);
    SMk_Waypoint* waypoint = patrol ? patrol->GetWayPoint_Index(index) : nullptr;
    if (!waypoint)
        return;
    SMk_Waypoint* next = patrol->GetWayPoint_Next();
    // Makes up for the arrival that was put off while he was gone. If he still counts as gone, the
    // same method notes the index again.
    HandlePathArriveAt(*waypoint, next);
    // The script that has just run may have moved the patrol on; a pause for the old waypoint
    // would then hold him at the wrong place.
    if (!patrolPause || patrol->GetCurrentPathIndex() != index) // Its pause is over.
        return;
    patrolPause->HandleLocationReached(*waypoint, next);
    if (patrolPause->IsPatrolPaused())
        patrolPause->SetPauseActive(); // He stands there already.
}

// ---- His frame

void AIAction_BossTwin::BrainUpdate()
{
    AIAction_NodeScript::BrainUpdate();
    // The base update runs the script, which may have cost him his brain.
    if (!HasBrain())
        return;
    UpdateBody();
    // The age grows only while the tag is shown, because the first condition guards the addition.
    if (tagActive && (tagAge += Time::delta) >= tagEnd)
        RemoveTag();
}

void AIAction_BossTwin::BrainAwakeUpdate()
{
    AIBrain& brain = OwnerBrain();
    // Runs in his first awake frame. The ban on tagging and the override are set before the
    // refresh, so that it already works with them.
    if (std::exchange(firstFrame, false)) {
        brain.marker->canTag = false;
        if (brain.MarkUpSpawner())
            brain.MarkUpSpawner()->tagOverride = tagOverride;
        brain.ForceTaggingRefresh();
        ActivateTag();
    }
    if (arrivesAt >= 0)
        brain.KillPathSpeed(); // He doesn't walk on unseen.
    if (!twylStateController)
        FindStateObject();
    // A missing action counts as weaker, while one of equal weight doesn't. The function
    // dereferences patrol, so patrol has to be tested before its first call below.
    const auto isWeaker = [this](const AIAction* action) { return !action || action->ActionWeight() < patrol->ActionWeight(); };
    // Checked in each awake frame, which is how he gets back to Active after a summoning or a
    // teleport without being told.
    if (patrol && isWeaker(patrolPause) && isWeaker(summon) && isWeaker(summon2) && isWeaker(teleport))
        SetTwylState(TwylState::Active); // He walks along his path.
}

void AIAction_BossTwin::HandlePathArriveAt(SMk_Waypoint& waypoint, SMk_Waypoint* next)
{
    // He counts as gone while a teleport that brings him back by itself keeps him out of reach.
    // After "teleportout" he doesn't: the script has to run on to reach its "teleportin()", and
    // putting it off would leave him away for good.
    const bool isGone = patrol && teleport && !teleport->IsTeleportPhaseHittable() && !teleport->haltTeleportIn;
    // While he is gone the arrival is only noted, and TeleportCompleted hands it in later. An
    // arrival in his presence clears an older note.
    arrivesAt = isGone ? patrol->GetCurrentPathIndex() : -1;
    if (isGone)
        return;
    // Waypoints of other types go to the script as usual, and so do those of the type Action if he
    // has no phase action. With one, he glides to the next waypoint; at the last there is nowhere
    // to glide to and nothing happens.
    if (!waypoint.IsAction() || !phase)
        AIAction_NodeScript::HandlePathArriveAt(waypoint, next);
    else if (next) {
        // Noted before the phase starts, since EndGlide compares them. Gliding from 2 to 3 stores
        // 2 and 3.
        glidesFrom = patrol ? patrol->GetCurrentPathIndex() : -1;
        glidesTo = patrol ? patrol->GetNextPathIndex() : -1;
        phase->onBeginTransitionIn = Bind<&AIAction_BossTwin::EndGlide>(this);
        phase->ActivatePhaseToLocation(next->markUpPos);
    }
}

// After a glide from 2 to 3 the patrol may still be at 2 with 3 ahead; then it is told that he has
// arrived at 3. If it has moved on by itself or has turned elsewhere, the indices differ and it is
// left alone.
void AIAction_BossTwin::EndGlide()
{
    // His clips may have kept him at the last waypoint, to which he would go back.
    if (patrol && glidesFrom != glidesTo && patrol->GetCurrentPathIndex() == glidesFrom && patrol->GetNextPathIndex() == glidesTo)
        patrol->ArriveAt(glidesTo);
}

void AIAction_BossTwin::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    if (event == "startGroundSummonVFX" && summon2)
        summon2->DoSummonVFX(nullptr);
    // The build-up starts with this event of his clip and not with the command, so that sound and
    // look fit his movement. The sound runs until SetTwylState stops it for TeleportOut.
    if (event == "startTeleportVFX") {
        Sound::Play(sfxBuildUp, &OwnerBrain().GetSceneObject());
        SetTwylState(TwylState::PreppingTeleport);
    }
}

Transform* AIAction_BossTwin::GetTargetTrans(bool /*forceGet*/)
{
    PlayerController* player = PlayerController::GetActivePlayer();
    Transform* head = player ? player->GetHead() : nullptr;
    // The condition groups as (head || !player): his target is the player's head, the player's
    // root if there is no head, and null without a player.
    return head || !player ? head : &player->GetTransform();
}

// ---- What the player sees

void AIAction_BossTwin::FindStateObject()
{
    // If the object isn't found both references become null, and the methods that use them leave
    // his look alone.
    const SceneObject* object = Helper::FindInChildren(&OwnerBrain().GetSceneObject(), stateTimelineName);
    twylStateController = object ? object->GetComponent<Animator>() : nullptr;
    twylStateHandler = object ? object->GetComponent<TwylStateHandler>() : nullptr;
}

void AIAction_BossTwin::Trigger(std::int32_t parameter)
{
    if (twylStateController)
        twylStateController->SetFlag(parameter);
}

void AIAction_BossTwin::SetTwylState(TwylState state)
{
    // BrainAwakeUpdate asks for Active again and again; without this check the steps below would
    // be repeated in each frame.
    if (state == twylState)
        return;
    twylState = state;
    switch (state) {
    case TwylState::Inactive:
        SetEtherealState(false);
        break;
    case TwylState::Active:
        SetEtherealState(true);
        break;
    case TwylState::PreppingTeleport:
        Trigger(Names::animVAR_TeleportBuildUp);
        SetEtherealState(true);
        break;
    // Ends the build-up sound that began with the clip's event. etherealState stays untouched, and
    // the tag may go early.
    case TwylState::TeleportOut:
        Sound::Stop(sfxBuildUp, &OwnerBrain().GetSceneObject());
        Trigger(Names::animVAR_TeleportOut);
        RemoveTag();
        break;
    // If he was made ethereal for the build-up and still is, the second call changes nothing, so
    // the sound isn't played again.
    case TwylState::TeleportIn:
        Trigger(Names::animVAR_TeleportIn);
        SetEtherealState(true);
        break;
    }
}

void AIAction_BossTwin::SetEtherealState(bool on)
{
    // exchange returns the old value, so an unchanged state ends here. The sound belongs to the
    // change into the ethereal state, not to the one back.
    if (std::exchange(etherealState, on) == on)
        return;
    if (twylStateController)
        twylStateController->SetFlag(Names::animVAR_EtherealActive, on);
    if (on)
        Sound::Play(sfxEthereal, &OwnerBrain().GetSceneObject());
}

void AIAction_BossTwin::UpdateBody()
{
    // Without a handler nobody says what should be visible, so the body and eyes keep their state.
    if (!twylStateHandler)
        return;
    // The subtree is searched once. An empty result is kept as well, so a figure without such
    // objects isn't searched in each frame.
    if (!eyeGlow) {
        eyeGlow.emplace();
        OwnerBrain().GetSceneObject().VisitSubtree([this](SceneObject& object) {
            if (object.GetName().find("EyeGlow") != std::string::npos)
                eyeGlow->emplace_back(&object);
        });
    }
    // Copied in each update, because the clips can change the handler's values at any time.
    if (solidBody)
        solidBody->SetEnabled(twylStateHandler->solidVisible);
    for (SceneObject* eye : *eyeGlow)
        if (eye)
            eye->SetActive(twylStateHandler->showEyes);
}

void AIAction_BossTwin::ActivateTag()
{
    // The brain is told only when the tag appears, but its time starts anew with each call: coming
    // back from a teleport while it still shows prolongs it.
    if (!std::exchange(tagActive, true))
        OwnerBrain().OnTagBrain(true);
    tagAge = 0;
    tagEnd = tagDisplayDuration;
}

void AIAction_BossTwin::RemoveTag()
{
    // With 5 and 2 seconds: a call at age 1 cuts the end to 2, and BrainUpdate removes the tag
    // then; a call at age 3 removes it at once. std::min keeps an end that is already earlier.
    tagEnd = std::min(tagEnd, minimumTagDisplayDuration);
    if (tagActive && tagAge >= tagEnd) {
        tagActive = false;
        OwnerBrain().OnTagBrain(false);
    }
}

std::string AIAction_BossTwin::ActionStatus()
{
    constexpr std::string_view states[] = {"Inactive", "Active", "PreppingTeleport", "TeleportOut", "TeleportIn"};
    // The state's value picks its name. The number in brackets is the time that the tag has left,
    // in seconds.
    return fmt::format("{}\n\n{}\nTAG ACTIVE: {} [{:.1f}]", AIAction_NodeScript::ActionStatus(),
                       states[static_cast<std::size_t>(twylState)], tagActive, tagEnd - tagAge);
}

} // namespace
