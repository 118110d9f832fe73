/*
 * Bends hits, weapon stats and shots to the rules of the current match's mode. ConditionMatches
 * adds the handlers for hits, weapons and the scope to MatchServices, and the answers table ties
 * two of its questions to functions here. They ask GetMatch each time, and without a match they
 * change nothing or give a neutral answer. Stats and projectiles are shared and constant, so they
 * are copied before a change; HoldStill does the same, but without asking for a match.
 */
#include "pvp/level/MatchConditions.h"

#include "ai/brain/AIBrain.h"
#include "missions/MatchServices.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/level/MatchLevel.h"
#include "pvp/match/PVPMatch.h"
#include "tuning/MetaConsts.h"
#include "world/player/PlayerController.h"
#include "world/weapons/AttackerWeaponEvents.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

constexpr float deadly = 100'000;

// Null without a manager or a session. The pointer doesn't own the match, so use it within the
// call and don't keep it.
PVPMatch* GetMatch()
{
    const PVPManager* manager = PVPManager::NullableInstance();
    return manager ? manager->SessionMatch().get() : nullptr;
}

void ConditionRaycastHit(RCHit& hit)
{
    const PVPMatch* match = GetMatch();
    if (!match)
        return;
    const PVPMatchDefinition& definition = *match->Definition();
    // The order matters: the armour tag is cleared first where armour doesn't count, and the
    // headshot rule may then set it again. A body hit in a headshot mode without armour thus ends
    // with MissedHead and Armour, but not MissedArmour.
    if (!definition.IsArmour())
        hit.collisionTag &= ~HitTag::Armour;
    // Without a brain nobody was hit, so scenery gets no such mark.
    if (definition.IsHeadshot() && hit.aiBrain && !(hit.collisionTag & HitTag::Head))
        hit.collisionTag |= HitTag::MissedHead | HitTag::Armour;
    if (definition.IsArmour() && hit.collisionTag & HitTag::Armour)
        hit.collisionTag |= HitTag::MissedArmour;
}

// Gives back the same pointer if there is nothing to change, null included, and otherwise an
// altered copy.
std::shared_ptr<const ProjectileInfo> MakeInstant(const std::shared_ptr<const ProjectileInfo>& projectile)
{
    if (!projectile || projectile->instantHit)
        return projectile;
    auto instant = std::make_shared<ProjectileInfo>(*projectile);
    instant->instantHit = true;
    return instant;
}

/// Each hit of a rifle kills. Whom, must be known before the shot has left, as the other game is told then.
void ConditionWeaponStats(WeaponStats& stats)
{
    const PVPMatch* match = GetMatch();
    if (!match)
        return;
    // The range applies to every weapon, the damage and the instant hit below only to rifles.
    stats.shotRange = deadly;
    if (match->Definition()->WeaponType() != "rifle")
        return;
    stats.shotDamage = deadly;
    stats.projectileInfo = MakeInstant(stats.projectileInfo);
    stats.projectileInfoER = MakeInstant(stats.projectileInfoER);
}

std::optional<float> ResolveOpponentHealth(const ReplicaKey& player)
{
    const PVPMatch* match = GetMatch();
    if (!match)
        return std::nullopt;
    const MetaPvPProfile* profile = match->Profile(player);
    // In vehicle matches the profile's health counts, and an unknown player has 0. Elsewhere it is
    // 100,000, as much as one rifle shot's damage.
    return match->Definition()->IsVehicle() ? static_cast<float>(profile ? profile->Health() : 0) : deadly;
}

bool CanShowBuff(std::string_view buffID)
{
    const PVPMatch* match = GetMatch();
    if (!match)
        return true;
    const bool isForThermal = buffID == "buffGear8" || buffID == "buffPVPPerk7";
    const std::vector<std::string>& hidden = MetaConstsManager::metaConsts->pvpHideVehicleBuffs;
    // Both rules must agree: the two thermal buffs need a thermal match, and the hidden list
    // counts only in vehicle matches.
    return (!isForThermal || match->Definition()->IsThermal()) &&
           !(match->Definition()->IsVehicle() && std::ranges::find(hidden, buffID) != hidden.end());
}

const HookFiller<MatchLevel> answers[]{
    {MatchServices::figureHealth, &ResolveOpponentHealth},
    {MatchServices::canShowBuff, &CanShowBuff},
};

} // namespace

void ConditionMatches()
{
    MatchServices::conditionHit->Add(Bind(&ConditionRaycastHit));
    MatchServices::conditionWeapon->Add(Bind(&ConditionWeaponStats));
    // The plus turns the lambda into a plain function pointer, like those bound above.
    MatchServices::scopePassed->Add(Bind(+[] {
        if (PVPMatch* match = GetMatch())
            match->AnalyticsRecordScopeOver();
    }));
}

void ConditionWeaponPreFireEvent(AttackerWeaponPreFireEvent& shot, const AIBrain& shooter)
{
    const PVPMatch* match = GetMatch();
    if (!match)
        return;
    // A shot that misses the head gets a copy of the stats with no damage. It also stops being a
    // kill shot, and that has to happen before the completion check below, which relies on it.
    if (match->Definition()->IsHeadshot() && !(shot.killShotHit.collisionTag & HitTag::Head) && shot.weaponStats) {
        auto harmless = std::make_shared<WeaponStats>(*shot.weaponStats);
        harmless->shotDamage = 0;
        shot.weaponStats = std::move(harmless);
        shot.isKillShot = false;
    }
    const AIBrain* victim = shot.killShotHit.aiBrain;
    // A flag that is already set stays set.
    shot.isCompletionShot |= shot.isKillShot && victim && match->IsCompletionShot(shooter.replicaKey, victim->replicaKey);
}

void HoldStill(PlayerController& player)
{
    WeaponController* weapon = player.GetWeapon();
    // Stats that don't drift any more are left alone, so repeated calls make no further copies.
    if (!weapon || !weapon->GetWeaponStats() || weapon->GetWeaponStats()->aimDriftTimeScale == 0)
        return;
    // The clip's count is kept and put back, so that changing the stats can't alter the rounds
    // left.
    const int rounds = weapon->currentClipAmmo;
    auto still = std::make_shared<WeaponStats>(*weapon->GetWeaponStats());
    still->aimDriftTimeScale = 0;
    weapon->SetWeaponStats(std::move(still));
    weapon->currentClipAmmo = rounds;
}
