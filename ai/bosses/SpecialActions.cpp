// Actions that give a single kind of enemy a trait of its own.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIAction_MoveAnim.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/animation/AnimationConstants.h"

namespace
{

namespace Names = AnimationConstants;

/// Waves run over its skin while its clips say so.
class AIAction_SpecialDobo final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SpecialDobo)

public:
    int EvaluateWeight() override
    {
        // At weight 0 BrainAwakeUpdate isn't called any more, so nothing there could end the waves
        // of a dead figure. That is why they are switched off here, before the weight drops.
        if (!OwnerBrain().IsDead())
            return ActionWeights::BACKGROUND;
        ShowWaves(false);
        return ActionWeights::INACTIVE;
    }
    // The parameter is a number used as a switch: 1 shows the waves, while 0 and exactly 0.5 hide
    // them.
    void BrainAwakeUpdate() override { ShowWaves(OwnerBrain().GetAnimFloat(Names::animVAR_SpecialBool1, 0) > 0.5f); }

private:
    void ShowWaves(bool show)
    {
        // The callers repeat their wish frame after frame. std::exchange stores the new one and
        // returns the one before, so the skin hears of changes alone.
        if (std::exchange(specialBool1, show) == show)
            return;
        if (CharacterSkinInstance* skin = OwnerBrain().GetSkin())
            skin->EnableWaveMaterials(show);
    }

    bool specialBool1 = false;
};
DESCRIBE(AIAction_SpecialDobo, AIAction){.fields = {TRANSIENT_FIELD(specialBool1, .isPublic = false)}};

/// A beacon can put it to sleep.
class AIAction_Memzap final : public AIAction
{
    REFLECTED_OBJECT(AIAction_Memzap)

public:
    int EvaluateWeight() override { return ActionWeights::BACKGROUND; }
    void ReceiveBeaconMessage(std::string_view message) override
    {
        AIBrain& brain = OwnerBrain();
        // Once the figure is dead the message is ignored like any other, so that a corpse isn't
        // given the status Asleep.
        if (message != "MEMZAPZ" || brain.IsDead())
            return;
        memzapMessageReceived = true;
        if (AIBrainStatus* status = brain.BrainStatus())
            status->NotifyStatusChange(AIStatus::Asleep, false);
        // Status, animator and AIAction_MoveAnim are looked up one by one, and each may be lacking
        // without keeping the others from being slowed down.
        if (Animator* animator = brain.OwnerAnim()) {
            animator->SetNumber(Names::animVAR_Alerted, 0);
            animator->SetNumber(Names::animVAR_WalkSprint, 0);
        }
        if (auto* move = brain.FindAction<AIAction_MoveAnim>())
            move->CapTargetMoveAnimDepth(AIAction_MoveAnim::MOVESPEED_WALK);
    }
    std::string ActionStatus() override
    {
        return fmt::format("{}\nMemzapz message received: {}", AIAction::ActionStatus(), memzapMessageReceived);
    }

private:
    // Set by the first message and not cleared in this class. It steers nothing; ActionStatus
    // shows it.
    bool memzapMessageReceived = false;
};
DESCRIBE(AIAction_Memzap, AIAction){.fields = {TRANSIENT_FIELD(memzapMessageReceived, .isPublic = false)}};

/// Shows one of two parts of its skin, as its clips say.
class AIAction_SkinPartSwapAnimate final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SkinPartSwapAnimate)

public:
    std::string partAName = "Head"; ///< what the names of its renderers have in common
    std::string partBName = "Helmet";

    int EvaluateWeight() override { return ActionWeights::BACKGROUND; }
    void PostCharacterSetup() override
    {
        // A repeated setup would otherwise append to the old list, and the indices that ShowPart
        // compares would point to renderers found before.
        partRenderers.clear();
        if (CharacterSkinInstance* skin = OwnerBrain().GetSkin())
            for (Renderer* renderer : skin->Renderers()) {
                const std::string_view name = renderer ? std::string_view(renderer->GetName()) : "";
                // Either name is enough, and the list keeps the order in which the skin has its
                // renderers. An index is therefore a place in that order and doesn't stand for
                // part A or B: if the helmet comes first, it is 0.
                if (name.find(partAName) != name.npos || name.find(partBName) != name.npos)
                    partRenderers.emplace_back(renderer);
            }
        ShowPart(0);
    }
    void BrainAwakeUpdate() override
    {
        // The cast drops the fraction, then the two places are swapped: 0 gives (0 + 1) % 2 = 1,
        // and 1 gives 2 % 2 = 0. In C++ the remainder keeps the sign, so -2 gives -1 % 2 = -1.
        const int part = (static_cast<int>(OwnerBrain().GetAnimFloat(Names::animVAR_SkinSwapIndex, 0)) + 1) % 2;
        if (part != visiblePartIndex) // -1 hides both.
            ShowPart(part);
    }

private:
    void ShowPart(int index)
    {
        visiblePartIndex = index;
        // The index is compared and not used for access, so -1, or a place without a renderer,
        // simply hides them all. Callers pass -1, 0 or 1, which leaves a third match hidden.
        for (int i = 0; i < std::ssize(partRenderers); ++i)
            if (partRenderers[i])
                partRenderers[i]->SetEnabled(i == index);
    }

    std::vector<Ref<Renderer>> partRenderers;
    int visiblePartIndex = 0;
};
DESCRIBE(AIAction_SkinPartSwapAnimate,
         AIAction){.fields = {FIELD(partAName), FIELD(partBName), TRANSIENT_FIELD(partRenderers, .isPublic = false),
                              TRANSIENT_FIELD(visiblePartIndex, .isPublic = false)}};

/// Stands where others come out, such as a nest: those of a controller of the level, until this one dies.
class AIAction_SpawnController final : public AIAction
{
    REFLECTED_OBJECT(AIAction_SpawnController)

public:
    std::string controllerName;             ///< of its marker. Empty for the name of its own one, without "_container"
    std::string spawnRange = "spawn";       ///< of its timeline, for each one who comes
    bool startInactive = false;             ///< its timeline has "Inactive" before it has come itself, and "activate" then
    float controllerActivateTime = -1;      ///< after that, in seconds, it wakes a controller that doesn't start active; never below 0
    std::string activateRange = "activate"; ///< only kept, like the next ones
    std::string deathRange = "death";
    std::string dissipateRange = "dissipate";

    int EvaluateWeight() override
    {
        // Death is noticed here, as part of the evaluation, and the weight stays the same
        // afterwards. While a developer has the action forced off, EvaluateWeight isn't called,
        // and OnRemove is what still catches a death.
        EndIfDead();
        return ActionWeights::BACKGROUND;
    }
    void PostCharacterSetup() override;
    void OnSpawned() override;
    void BrainAwakeUpdate() override;
    void OnRemove() override
    {
        // This order matters: LetGo empties spawnController, and EndIfDead does nothing without
        // it, so the spawns of a dead figure would go on. If the figure is alive, the action just
        // unsubscribes and the controller isn't deactivated.
        EndIfDead();
        LetGo();
    }
    std::string ActionStatus() override;

private:
    void Play(std::string_view range) const
    {
        if (tlc)
            tlc->PlayRange(range, true);
    }
    void SomebodyCame()
    {
        // Counted for ActionStatus alone; a repeated setup doesn't set it back.
        ++spawns;
        Play(spawnRange);
    }
    void EndIfDead();
    void LetGo();

    std::shared_ptr<SMk_SpawnController> spawnController; ///< null if there is none, or once this one is dead
    Ref<TimelineController> tlc;
    // Below 0 nothing is waiting. It starts that way, and running out brings it back there.
    float controllerActivateTimer = -1; ///< in seconds
    int spawns = 0;
};
DESCRIBE(AIAction_SpawnController,
         AIAction){.fields = {FIELD(controllerName), FIELD(spawnRange), FIELD(startInactive), FIELD(controllerActivateTime),
                              FIELD(activateRange), FIELD(deathRange), FIELD(dissipateRange),
                              TRANSIENT_FIELD(spawnController, .isPublic = false), TRANSIENT_FIELD(tlc, .isPublic = false),
                              TRANSIENT_FIELD(controllerActivateTimer, .isPublic = false), TRANSIENT_FIELD(spawns, .isPublic = false)}};

void AIAction_SpawnController::PostCharacterSetup()
{
    AIBrain& brain = OwnerBrain();
    tlc = brain.GetSceneObject().GetComponentInChildren<TimelineController>(true);
    if (startInactive)
        Play("Inactive");
    if (controllerName.empty()) {
        constexpr std::string_view ending = "_container";
        controllerName = brain.GetMarkUpID();
        // Each round searches from the start until none is left, so the ending goes wherever it
        // stands: "nest_01_container" becomes "nest_01". The result stays in controllerName, and a
        // later setup takes it as given.
        for (std::size_t at = 0; (at = controllerName.find(ending)) != std::string::npos;)
            controllerName.erase(at, ending.size());
    }
    // Leaves the controller of an earlier setup before the pointer is replaced; afterwards there
    // would be no way to unsubscribe from it.
    LetGo();
    ScenarioManager* scenario = ScenarioManager::Instance();
    spawnController = scenario ? scenario->GetSpawnControllerByName(controllerName) : nullptr;
    if (spawnController)
        spawnController->onSpawn.Add(Bind<&AIAction_SpawnController::SomebodyCame>(this));
}

void AIAction_SpawnController::OnSpawned()
{
    if (startInactive)
        Play("activate");
    // A controllerActivateTime below 0 is copied as it is, and BrainAwakeUpdate then takes it for
    // no timer at all.
    if (spawnController && !spawnController->startActive)
        controllerActivateTimer = controllerActivateTime;
}

void AIAction_SpawnController::BrainAwakeUpdate()
{
    if (controllerActivateTimer < 0 || OwnerBrain().IsDead())
        return;
    // The frame that takes the timer below 0 is the one that wakes the marker, and the check above
    // ends every later call, so it happens once. With 0.05 seconds and frames of 0.02, the timer
    // goes 0.03, 0.01, -0.01, and the third frame does it.
    controllerActivateTimer -= Time::delta;
    MarkUp* marker = controllerActivateTimer < 0 && spawnController ? spawnController->MarkUpVal() : nullptr;
    if (marker)
        marker->GetSceneObject().SetActive(true);
}

void AIAction_SpawnController::EndIfDead()
{
    // LetGo empties the pointer below, so that later evaluations stop here and DeactivateSpawns
    // isn't repeated in each frame.
    if (!spawnController || !OwnerBrain().IsDead())
        return;
    spawnController->DeactivateSpawns();
    LetGo();
}

void AIAction_SpawnController::LetGo()
{
    // The member is emptied first, which makes a second call harmless, and the local pointer keeps
    // the controller alive during Remove. Method and object have to be the same as in
    // PostCharacterSetup's Add, or the subscription would not be found.
    if (const auto controller = std::exchange(spawnController, nullptr))
        controller->onSpawn.Remove(Bind<&AIAction_SpawnController::SomebodyCame>(this));
}

std::string AIAction_SpawnController::ActionStatus()
{
    return fmt::format("{}\nTimeline: {}\nSpawnController: {}\nSpawnCallbacksReceived: {}", AIAction::ActionStatus(),
                       tlc ? tlc->GetName() : "NONE", spawnController ? spawnController->markupID : "NONE", spawns);
}

/// Each zombie walks, or runs, in a way of its own.
class AIAction_ZombieMoveAnim final : public AIAction
{
    REFLECTED_OBJECT(AIAction_ZombieMoveAnim)

public:
    float runChance = 0; ///< from 0 to 1
    float walkMix = -1;  ///< from 0 to 1; drawn below 0
    float maxH = 1.2f;   ///< how far its walk may differ, like the next
    float maxV = 1;
    int moveType = -1;
    // Only kept.
    float walkSpeedMult = -1;
    float walkSpeedMultMin = 0.9f;
    float walkSpeedMultMax = 1.2f;
    float moveH = 0.2f;
    float moveV = 0.2f;
    float rateH = 5;
    float rateV = 5;
    std::string chargeSound = "NSV/Zombie_Charge";
    bool chargeSFX = false;

    void PostCharacterSetup() override;
    void PostAnimSetup() override;
    std::string ActionStatus() override;

private:
    bool isWalking = true;
    bool hasDrawnMix = false; ///< the controller doesn't hear of any other
    float idleDepth = 0;
    float randomH = 0;
    float randomV = 0;
};
DESCRIBE(AIAction_ZombieMoveAnim,
         AIAction){.fields = {FIELD(runChance), FIELD(walkMix), FIELD(maxH), FIELD(maxV), FIELD(moveType), FIELD(walkSpeedMult),
                              FIELD(walkSpeedMultMin), FIELD(walkSpeedMultMax), FIELD(moveH), FIELD(moveV), FIELD(rateH), FIELD(rateV),
                              FIELD(chargeSound), FIELD(chargeSFX), TRANSIENT_FIELD(isWalking, .isPublic = false),
                              TRANSIENT_FIELD(hasDrawnMix, .isPublic = false), TRANSIENT_FIELD(idleDepth, .isPublic = false),
                              TRANSIENT_FIELD(randomH, .isPublic = false), TRANSIENT_FIELD(randomV, .isPublic = false)}};

void AIAction_ZombieMoveAnim::PostCharacterSetup()
{
    // With a runChance of 0.3, a draw of 0.25 runs, and a draw of 0.3 or more walks.
    isWalking = Rand::RandomFloat() >= runChance;
    // The draw replaces the negative value, so a repeated setup keeps the first mix, whereas the
    // choice between walking and running is drawn again.
    if (walkMix < 0) {
        walkMix = Rand::RandomFloat();
        hasDrawnMix = true;
    }
    if (isWalking) {
        randomH = Rand::RandomFloat(maxH);
        randomV = Rand::RandomFloat(maxV);
    }
    idleDepth = Rand::RandomFloat() > 0.5f ? 1 : 0;
    PostAnimSetup();
}

// Draws nothing and only hands over what PostCharacterSetup has stored. When the animator gets
// another controller, the zombie thus keeps its gait instead of changing it in the middle of the
// level.
void AIAction_ZombieMoveAnim::PostAnimSetup()
{
    Animator* animator = OwnerBrain().OwnerAnim();
    if (!animator)
        return;
    if (hasDrawnMix)
        animator->SetNumber(Names::animVAR_WalkMix, walkMix);
    if (isWalking) {
        animator->SetNumber(Names::animVAR_zombieWalkH, randomH);
        animator->SetNumber(Names::animVAR_zombieWalkV, randomV);
    }
    animator->SetNumber(Names::animVAR_zombieMoveType, static_cast<float>(moveType));
    // Sent in both cases, 0 for walking and 1 for running, while the two walk values above are
    // left alone for a runner.
    animator->SetNumber(Names::animVAR_WalkOrRun, isWalking ? 0 : 1);
    animator->SetNumber(Names::animVAR_ExtendedIdleDepth, idleDepth);
}

std::string AIAction_ZombieMoveAnim::ActionStatus()
{
    return fmt::format("{}\nWalkMix: {:.2f}\nHorizontal {:.2f}, vertical {:.2f}", AIAction::ActionStatus(), walkMix, randomH, randomV);
}

// These objects enter the classes above under their tokens as the program starts. The classes are
// local to the file, so AIAction::Create reaches them by token alone.
const AIActionRegistration<AIAction_SpecialDobo> specialDobo("specialdobo");
const AIActionRegistration<AIAction_Memzap> memzap("memzap");
const AIActionRegistration<AIAction_SkinPartSwapAnimate> skinSwapAnimate("skinswapanimate");
const AIActionRegistration<AIAction_SpawnController> spawnController("spawncontroller");
const AIActionRegistration<AIAction_ZombieMoveAnim> zombieMoveAnim("zombiemoveanim");

} // namespace
