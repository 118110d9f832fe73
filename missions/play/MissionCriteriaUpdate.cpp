/*
 * Keeps what one shot has killed, as a list of brains with the hits that did it, and works out its
 * counts from that list at each call. Kills come in singly through AddBrainKilled, which keeps one
 * entry a brain, or together from another update. AddBrainKilled puts enemies and disguised brains
 * at the back and the others in front. Its entries share their hits with the shot, so a change
 * made through the list is seen there too.
 */
#include "missions/play/MissionCriteriaUpdate.h"

#include "ai/brain/AIBrain.h"
#include "engine/SceneObject.h"
#include "missions/MatchServices.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/WeaponController.h"

void MissionCriteriaUpdate::Initialise(WeaponController* firedBy)
{
    *this = {};
    weapon = firedBy;
}

void MissionCriteriaUpdate::AddBrainKilled(AIBrain& brain, HitInfo& hit)
{
    if (!brain.GetSceneObject().IsActive())
        return;
    if (const HitInfo* known = GetBrainKilledEntry(brain)) {
        // Only a forced kill gives way, and only to a hit of another kind: ForceKill and then a
        // bullet leaves the bullet, while a bullet and then ForceKill changes nothing.
        if (known->damageType != DamageType::ForceKill || hit.damageType == DamageType::ForceKill)
            return;
        RemoveBrainKilled(brain);
    }
    const bool isLast = brain.isDisguised || brain.IsEnemy(false, false);
    brainsKilled.insert(isLast ? brainsKilled.end() : brainsKilled.begin(), {&brain, hit.shared_from_this()});
}

void MissionCriteriaUpdate::RemoveBrainKilled(const AIBrain& brain)
{
    std::erase_if(brainsKilled, [&](const Kill& kill) { return kill.brain == &brain; });
}

HitInfo* MissionCriteriaUpdate::GetBrainKilledEntry(const AIBrain& brain) const
{
    const auto found = std::ranges::find_if(brainsKilled, [&](const Kill& kill) { return kill.brain == &brain; });
    return found == brainsKilled.end() ? nullptr : found->hit.get();
}

int MissionCriteriaUpdate::GetNumEnemyBrainsKilled() const
{
    return static_cast<int>(std::ranges::count_if(
        brainsKilled, [](const Kill& kill) { return kill.brain && kill.brain->hasHitAction && kill.brain->IsEnemy(false, false); }));
}

int MissionCriteriaUpdate::GetMultiKillHitCount() const
{
    return static_cast<int>(std::ranges::count_if(brainsKilled, [](const Kill& kill) {
        return kill.brain && kill.hit && (kill.hit->AttackerIsPlayer() || kill.hit->AttackerIsGatbot()) && kill.brain->hasHitAction &&
               kill.brain->IsEnemy(false, false);
    }));
}

void MissionCriteriaUpdate::SetMultiKillHitCount(int count) const
{
    for (const Kill& kill : brainsKilled)
        if (kill.hit)
            kill.hit->multiKillHitCount = count;
}

// The target goes to the front even if checkRendering would leave it out; the others keep their
// order.
std::vector<MissionCriteriaUpdate::Kill> MissionCriteriaUpdate::GetKillCamBrainsKilled(const AIBrain* target, bool checkRendering) const
{
    std::vector<Kill> shown;
    for (const Kill& kill : brainsKilled)
        if (kill.brain == target && target)
            shown.insert(shown.begin(), kill);
        else if (kill.brain && (!checkRendering || (kill.brain->GetSceneObject().IsActive() && kill.brain->IsRendering())))
            shown.push_back(kill);
    return shown;
}

// Appends in the other's order and doesn't sort again, so enemies may then stand before others.
// The hits are copied, not shared as in AddBrainKilled.
void MissionCriteriaUpdate::AddFromCriteriaUpdate(const MissionCriteriaUpdate& other, bool needsHitAction)
{
    for (const Kill& kill : other.brainsKilled)
        if (kill.brain && kill.hit && (!needsHitAction || kill.brain->hasHitAction))
            brainsKilled.push_back({kill.brain, kill.hit->CopyForAnother()});
    numHits += other.numHits;
    raidBossHits += other.raidBossHits;
    raidBossDamage += other.raidBossDamage;
}

bool MissionCriteriaUpdate::ApplyAsFailsafe() const
{
    constexpr float deadly = 1'000'000;

    bool hasKilled = false;
    // Goes over a copy, so the loop stays valid if HitBrain leads to a change of brainsKilled.
    for (const auto& [brain, hit] : std::vector<Kill>(brainsKilled)) {
        if (!brain || !hit || brain->IsDead())
            continue;
        MatchServices::matchLogged->Broadcast("matchLogged", "KillShotAnomaly Failsafe Kill: " + brain->GetName());
        hit->hitTestType = HitTestType::Normal;
        hit->damage = deadly;
        brain->HitBrain(*hit);
        hasKilled = true;
    }
    return hasKilled;
}
