/*
 * Fights at close range by moving the figure's goal: the cover it has chosen is set down beside
 * the target, so that seeking cover leads there. Arrival, reported by the move action, can set
 * OKToAttack and measures the reach; from then on an awake frame starts the attack clip whenever
 * the random delay is over. Damage is dealt only when a clip reports "hit" or "kill". A moved
 * cover goes back to its own place on death, on removal and when another is chosen. Zombies share
 * the approach and the timer but have their own rules for blows.
 */
#include "ai/combat/AIAction_MeleeAttackNew.h"

#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_PatrolPause.h"
#include "ai/movement/AIAction_SeekCover.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/WayPointPath.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "ui/hud/GameHUDManager.h"
#include "world/characters/CharController.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

const AIActionRegistration<AIAction_MeleeAttackNew> melee("enemymeleeattack");
const AIActionRegistration<AIAction_ZombieMeleeAttack> zombie("zombiemeleeAttack");

constexpr float aStep = 1; ///< the target may go, in metres, before he must be followed

} // namespace

// ---- Its life

void AIAction_MeleeAttackNew::LateInit()
{
    actionSeekCover = OwnerBrain().FindActionOfKind<AIAction_SeekCover>();
    actionMoveTo = OwnerBrain().FindAction<AIAction_MoveTo>();
    attackTimer = 0;
    if (actionMoveTo)
        actionMoveTo->RegisterAtTargetAction(Bind<&AIAction_MeleeAttackNew::AtTarget_Melee>(this));
}

void AIAction_MeleeAttackNew::PostWeaponAdd()
{
    AIAction_Attack::PostWeaponAdd();
    const WeaponController* weapon = OwnerBrain().GetWeapon();
    meleeHitInfo = std::make_shared<HitInfo>();
    meleeHitInfo->damageType = DamageType::Melee;
    meleeHitInfo->damage = weapon && weapon->GetWeaponStats() ? weapon->GetWeaponStats()->shotDamage : 0;
    OKToAttack = false;
}

void AIAction_MeleeAttackNew::OnRemove()
{
    ReturnCover();
    if (actionMoveTo)
        actionMoveTo->DeRegisterAtTargetAction(Bind<&AIAction_MeleeAttackNew::AtTarget_Melee>(this));
}

void AIAction_MeleeAttackNew::OnPoolObjectDestroy()
{
    ReturnCover();
}

// ---- Its way to the target

void AIAction_MeleeAttackNew::AtTarget_Melee()
{
    // Runs as the move action's callback, so actionMoveTo isn't null here. Cover permits blows, a
    // waypoint only if it is one for melee, and another kind of place leaves OKToAttack as it was.
    const SMk_Base* place = actionMoveTo->GetSMkTarget().get();
    if (dynamic_cast<const SMk_Cover*>(place))
        OKToAttack = true;
    else if (const auto* waypoint = dynamic_cast<const SMk_Waypoint*>(place))
        OKToAttack = waypoint->IsMelee();
    // Arriving 1.4 metres away gives a reach of 2.4; arriving at 0.3 with autoPositionDistance 1
    // gives 2.
    reach = std::max(DistanceToTarget(), autoPositionDistance) + aStep;
}

float AIAction_MeleeAttackNew::DistanceToTarget() const
{
    return targetChar ? Distance(targetChar->GetTransform().GetPosition(), OwnerBrain().GetTransform().GetPosition()) : 0;
}

// Needs actionSeekCover and targetChar, which UpdateTarget has checked. If the chosen cover has no
// marker or mustn't be moved, one drawn before still goes back.
void AIAction_MeleeAttackNew::DrawCoverAlong()
{
    const std::shared_ptr<SMk_Cover> cover = actionSeekCover->ChosenCoverPoint();
    MarkUp* marker = cover ? cover->MarkUpVal() : nullptr;
    Transform* place = marker && !cover->IsFlagSet(SMk_Cover::CoverBehaviourFlags::MeleeNoAutoMove) ? &marker->GetTransform() : nullptr;
    // The old cover goes back before coverPlace is overwritten, and the new one's place is noted
    // before it is first moved. In another order one of them would lose its place.
    if (place != drawnCover.Get()) {
        ReturnCover();
        if (place)
            coverPlace = place->GetPosition();
        drawnCover = place;
    }
    if (!place)
        return;
    const Vector3 target = targetChar->GetTransform().GetPosition();
    // With the target at (10, 0, 0), the figure at (14, 0, 3) and a distance of 1, way is (4, 0,
    // 3), 5 long, so the cover goes to (10.8, 0, 0.6). Its height is the target's.
    const Vector3 way = Zub::Math::XZ(OwnerBrain().GetTransform().GetPosition() - target);
    const Vector3 beside = way == Vector3::zero ? target : target + Normalize(way) * autoPositionDistance;
    place->SetPosition(beside);
    actionSeekCover->ChosenCoverPointMoved();
}

void AIAction_MeleeAttackNew::ReturnCover()
{
    // drawnCover is cleared in the same step, so a second call, say on removal after death, moves
    // nothing.
    if (Transform* cover = std::exchange(drawnCover, nullptr))
        cover->SetPosition(coverPlace);
}

Vector3 AIAction_MeleeAttackNew::UpdateTarget()
{
    const Vector3 point = AIAction_Attack::UpdateTarget();
    if (!actionSeekCover)
        return point;
    actionSeekCover->CheckForCoverPointMove();
    if (!targetChar)
        return point;
    DrawCoverAlong();
    if (AIBrain* brain = targetChar->GetAIBrain(); brain != currentTarget.Get()) {
        currentTarget = brain;
        if (actionMoveTo)
            actionMoveTo->ClearAtTarget();
    }
    return point;
}

// ---- Its frame

int AIAction_MeleeAttackNew::EvaluateWeight()
{
    if (OwnerBrain().IsDead())
        return Evaluation(ActionWeights::INACTIVE, "DEAD");
    if (!UpdateAlertBlend())
        return Evaluation(ActionWeights::INACTIVE, "CALM");
    // Only until somebody has been found once, as attacking isn't lowered again here.
    if (!attacking)
        ForceRetarget();
    UpdateTarget();
    if (!targetTransform || !targetChar)
        return Evaluation(ActionWeights::INACTIVE, "NO TARGET");
    attacking = true;
    return Evaluation(ActionWeights::BACKGROUND, "ATTACKS");
}

void AIAction_MeleeAttackNew::BrainAwakeUpdate()
{
    UpdateTarget();
    if (targetChar && OKToAttack && DistanceToTarget() <= reach)
        DoAttack();
}

bool AIAction_MeleeAttackNew::IsTimeToAttack()
{
    // Asking changes the state: the timer runs only by these calls, so it stands still while the
    // target is out of reach, and an answer of true draws the next delay at once.
    attackTimer = std::max(0.f, attackTimer - Time::delta);
    if (attackTimer > 0)
        return false;
    attackTimer = Rand::RandomFloat(attackDelayMin, attackDelayMax);
    return true;
}

void AIAction_MeleeAttackNew::Attack()
{
    attackedTarget = currentTarget;
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetFlag(AnimationConstants::animTR_Attack);
}

void AIAction_MeleeAttackNew::DoAttack()
{
    // Stops it from striking on at its last victim once he is dead. This is asked before the
    // timer, which then stands still.
    const bool isDone = attackedTarget && attackedTarget.Get() == currentTarget.Get() && attackedTarget->IsDead();
    if (!isDone && IsTimeToAttack())
        Attack();
}

// ---- Its blows

AIBrain* AIAction_MeleeAttackNew::GetVictim() const
{
    return targetChar ? targetChar->GetAIBrain() : nullptr;
}

bool AIAction_MeleeAttackNew::Misses(const AIBrain& victim)
{
    // Only a player can be missed, and only if his buffs lift 0 above 0. A miss also shows a
    // panel, so ask once for each blow.
    if (!victim.IsPlayer() || !(BuffManager::Instance()->ModifyStat(0, BuffManager::PlyMeleeMissHash) > 0))
        return false;
    GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffRobotPerk3", DisplayType::Percent_1DP_Trim);
    return true;
}

void AIAction_MeleeAttackNew::Hit(AIBrain& victim)
{
    if (!meleeHitInfo)
        return;
    // A copy, so that buffs don't pile up in the template: with one that halves, 10 would become 5
    // at the first blow and 2.5 at the second.
    const std::shared_ptr<HitInfo> hit = meleeHitInfo->CopyForAnother();
    if (victim.IsPlayer())
        hit->damage = BuffManager::Instance()->ModifyStat(hit->damage, BuffManager::PlyMeleeDamageHash);
    victim.HitBrain(*hit, &OwnerBrain());
}

void AIAction_MeleeAttackNew::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    AIBrain* victim = GetVictim();
    if (!victim || (event != "hit" && event != "kill"))
        return;
    // With allowInstantKill off, "kill" falls through to an ordinary hit. Otherwise it returns
    // before the mission's counts below.
    if (event == "kill" && allowInstantKill) {
        if (Misses(*victim))
            GameHUDManager::Instance()->AddBuffPanelIfEquipped("buffChanceMeleeMiss", DisplayType::Percent_1DP_Trim);
        else
            victim->HitBrainWithKillDamage(DamageType::Melee, &OwnerBrain());
        return;
    }
    // Taken before the blow, so that the health really lost is added: going from 100 to 85 adds
    // 15, whatever damage the hit carried.
    const float health = victim->GetHealth();
    Hit(*victim);
    if (MissionInstance* mission = victim->IsPlayer() ? MissionManager::Current() : nullptr) {
        ++mission->plyHitsReceived;
        mission->plyDamageReceived += health - victim->GetHealth();
    }
}

std::string AIAction_MeleeAttackNew::ActionStatus()
{
    return fmt::format("<color={}>MELEE ATTACK</color>\n{}\nHas arrived: {}\nNext blow in {:.1f} s",
                       Time::frameCount / 10 % 2 == 0 ? "yellow" : "red", AIAction_Attack::ActionStatus(), OKToAttack, attackTimer);
}

// ---- Zombies

void AIAction_ZombieMeleeAttack::LateInit()
{
    AIAction_MeleeAttackNew::LateInit();
    // Must follow the base, which sets the timer to 0.
    attackTimer = initialAttackDelay;
}

void AIAction_ZombieMeleeAttack::PostWeaponAdd()
{
    AIAction_MeleeAttackNew::PostWeaponAdd();
    AIBrain& brain = OwnerBrain();
    if (WeaponController* weapon = brain.GetWeapon())
        weapon->GetSceneObject().SetActive(false);
    if (!addEquipment || !brain.MarkUpSpawner())
        return;
    for (const std::string& equipment : brain.MarkUpSpawner()->GetEnemyEquipmentList())
        if (SceneObject* prop = brain.AddPropObject(equipment, "LeftProp"))
            brain.RegisterPropObject(*prop);
}

void AIAction_ZombieMeleeAttack::DoAttack()
{
    // The timer is asked first, so the delay starts anew even if the figure has neither action and
    // no blow follows.
    if (IsTimeToAttack() && (actionSeekCover || OwnerBrain().FindAction<AIAction_PatrolPause>()))
        Attack();
}

void AIAction_ZombieMeleeAttack::OnAnimEvent_AIBrainHandler(std::string_view event)
{
    AIBrain* victim = GetVictim();
    // Both events are the same ordinary hit here. Misses comes last, since it can show a panel and
    // should do so only for a real blow.
    if (victim && (event == "hit" || event == "kill") && !Misses(*victim))
        Hit(*victim);
}

#include "ai/combat/AIAction_MeleeAttackNew.described.h"
