// What shots and kills bring the player.
#include <cmath>

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainHealth.h"
#include "cards/CardDefinitionManager.h"
#include "cards/StatDisplay.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionCriteriaUpdate.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/Rounding.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitInfo.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"

namespace
{

// What the gatbot does counts as the player's own here, whereas RecordBonuses is only reached for
// hits of the player himself.
bool IsByPlayer(const HitInfo& hit)
{
    return hit.AttackerIsPlayer() || hit.AttackerIsGatbot();
}

bool IsEnemy(AIBrain& brain)
{
    return brain.IsEnemy(false, false);
}

/// Others are scenery that only looks like one.
bool Counts(AIBrain& brain)
{
    return !IsEnemy(brain) || brain.hasHitAction;
}

/// The player's gun. Null without one.
const WeaponController* GetGun()
{
    PlayerController* player = PlayerController::GetActivePlayer();
    const WeaponController* weapon = player ? player->GetWeapon() : nullptr;
    // While he holds something that isn't a gun, the weapon he had before stands in for it.
    return weapon && !weapon->IsGun() ? player->GetWeaponPrevious() : weapon;
}

/// Null for null, too.
const WeaponCardDefinition* GetCard(const WeaponController* weapon)
{
    return weapon ? CardDefinitionManager::GetCatalogue().Find<WeaponCardDefinition>(weapon->GetBaseID()) : nullptr;
}

/// Of the weapon with which the player has hit, or which he holds.
const WeaponCardDefinition* GetPlayersCard(const HitInfo& hit)
{
    // For a kill by the gatbot this is the card of the player's gun, so that gun decides on the
    // medal bonus and on the limit of the spree.
    return GetCard(hit.AttackerIsPlayer() ? hit.attackingWeapon.Get() : GetGun());
}

int GetMaxKillingSpree(const WeaponCardDefinition& weapon)
{
    return RoundToNearest(
        BuffManager::Instance()->ModifyStat(static_cast<float>(weapon.maxKillingSpree), BuffManager::ArenaMaxKillingSpreeHash));
}

/// Adds the reward for one more head shot or the like, if that is cash. The panel says by which buff it has grown.
void AddCash(const std::string& reward, std::int32_t stat, std::string_view weaponType, std::string_view panel, int& base, int& bonus)
{
    // A reward that can't be read, or one in another commodity, changes nothing.
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    if (!amount || amount->friendlyID != ProfileManager::commodityCashS)
        return;
    const auto usual = static_cast<int>(amount->count);
    // Rounded up, so the smallest buff brings a whole unit: 10 that become 10.5 count as 10 usual
    // and 1 more. The two are kept apart so that the bonus can be told from the base.
    const int more =
        static_cast<int>(std::ceil(BuffManager::Instance()->ModifyStat(static_cast<float>(usual), stat, {.weaponType = weaponType}))) -
        usual;
    base += usual;
    bonus += more;
    if (more > 0)
        GameHUDManager::Instance()->AddBuffPanelIfEquipped(panel, DisplayType::Percent_1DP_Trim);
}

void ShowKill(AIBrain& brain, const HitInfo& hit)
{
    std::string text;
    Color colour = Color::white;
    hit.GetHitText(text, colour);
    GameHUDManager::Instance()->ScoreMessages().AddMessage(hit.hitPoint, {.text = std::move(text), .colour = colour});
    Sound::Play("VO/Kill_Text", &brain.GetSceneObject());
}

} // namespace

// ---- Shots

bool MissionInstance::ProcessCriteriaUpdate(const MissionCriteriaUpdate& update, bool isKillshot, bool early)
{
    // The result only says whether somebody was killed, even where the update isn't counted.
    const bool hasKilled = !update.brainsKilled.empty();
    // An early update books the shot and is counted at once. For one that isn't early, Land
    // decides: if it says no, nothing below is counted.
    if (isKillshot && early)
        lastShot.Book();
    else if (isKillshot && !lastShot.Land(update))
        return hasKilled;

    if (update.numHits == 0 && update.weapon && update.weapon->ownerType == WeaponOwner::Player)
        ++numMisses;
    if (update.raidBossHits > 0) {
        raidBossDamage += update.raidBossDamage;
        numRaidBossHits += update.raidBossHits;
        // The damage still counts once the end is requested; only the display stays as it is.
        if (!MissionEndRequested())
            GameHUDManager::Instance()->UpdateRaidBossDamage();
    }
    if (!hasKilled)
        return false;

    // Has to come before the loops below, in the course of which ResolveItemHitCriteria reads
    // multiKillHitCount from the hits.
    const int killedAtOnce = update.GetMultiKillHitCount();
    update.SetMultiKillHitCount(killedAtOnce);
    // Once for the shot, however many it has killed: three at once are one multi kill.
    if (killedAtOnce >= 2)
        RecordMultiKill();
    const std::vector<MissionCriteriaUpdate::Kill> kills = update.brainsKilled; // Whoever hears of one may change the shot.
    // The bonuses come first, for all kills, because RecordBonuses may still update a hit that
    // OnBrainKilled then shows and scores.
    for (const auto& [brain, hit] : kills)
        if (brain && hit && hit->AttackerIsPlayer() && IsEnemy(*brain) && brain->hasHitAction)
            RecordBonuses(*brain, *hit, early);
    for (const auto& [brain, hit] : kills)
        if (brain && hit && Counts(*brain))
            OnBrainKilled(*brain, *hit);
    // Only after each kill has brought its medals, so that just what is still lacking gets filled
    // up.
    if (isKillshot)
        ApplyKillMedalsFailsafe();
    // The objectives come last. Whatever they set off when their target is reached, the kills of
    // this shot are in the mission's own counts by then.
    for (const auto& [brain, hit] : kills)
        if (brain && hit && Counts(*brain))
            MissionObjectives::UpdateCriteriaHit(*brain, *hit);
    return true;
}

void MissionInstance::RecordBonuses(AIBrain& brain, HitInfo& hit, bool early)
{
    // Splash damage, for example, brings no bonuses, even if the hit carries some.
    if (hit.damageType != DamageType::Normal && hit.damageType != DamageType::Melee && hit.damageType != DamageType::ForceKill)
        return;
    if (early)
        hit.UpdateHitBonusOnBrainKilled(&brain);
    if (hit.HasHitBonus(HitInfo::HeadShot))
        RecordHeadShot(hit.GetWeaponType());
    numFastKills += hit.HasHitBonus(HitInfo::FastKill);
    numLongDistanceKills += hit.HasHitBonus(HitInfo::LongDistance);
    numOneShotKills += hit.HasHitBonus(HitInfo::OneShotKill);
    // Goes by how long the victim had been alive, not by how long the player took for him.
    numQuickKills += brain.health->aliveTime < MetaConstsManager::metaConsts->pvpQuickKillTime;
}

void MissionInstance::RecordHeadShot(std::string_view weaponType)
{
    ++numHeadShots;
    // Head shots beyond the limit are still counted but not paid. With a limit of 5, the fifth one
    // pays and the sixth doesn't, as the count has already been raised. Missions that are neither
    // campaign nor event have no limit.
    if ((IsCampaignMission() || IsEvent()) && numHeadShots > MetaConstsManager::metaConsts->campaignMaxHeadshots)
        return;
    AddCash(missionData->headShotReward, BuffManager::HeadShotRewardHash, weaponType, "buffStoryPerk3", headShotBase, headShotBonus);
}

void MissionInstance::RecordMultiKill()
{
    ++numMultiKills;
    if ((IsCampaignMission() || IsEvent()) && numMultiKills >= MetaConstsManager::metaConsts->campaignMaxMultikills)
        return;
    AddCash(missionData->multiKillReward, BuffManager::MultiKillRewardHash, {}, "buffStoryPerk4", multiKillBase, multiKillBonus);
}

// ---- Kills

void MissionInstance::OnBrainKilled(AIBrain& brain, HitInfo& hit)
{
    // From here on the kills, deaths, medals and the arena's score stay as they are.
    if (missionEnding)
        return;
    if (IsByPlayer(hit) && IsEnemy(brain)) {
        ++numKills;
        // Before the score is added below, so that the spree already includes this kill.
        if (IsArena())
            RaiseKillingSpree(hit);
    }
    if (IsByPlayer(hit) && !IsArena()) {
        numHiddenTargets += !brain.hiddenTargetID.empty();
        // The queue gets what the count has really grown by. Near the maximum this is less than
        // the award, and with a buff it may be more.
        if (const int medals = IsKillCountEvent() ? GetKillMedalAward(brain, hit) : 0; medals > 0)
            GameHUDManager::Instance()->AddKillMedalsToQueue(ApplyKillMedals(medals, numKillMedalsUnBuffed, numKillMedals));
        ShowKill(brain, hit);
    }
    const bool isPlayer = brain.weaponOwnerType == WeaponOwner::Player;
    // Scored as well is the death of somebody on the player's side, whoever has killed him. The
    // player's own death by another's hand is not scored, only counted below.
    if (IsArena() && (IsByPlayer(hit) || (!IsEnemy(brain) && !isPlayer)))
        killScore.AddBrainKillScore(brain, hit);
    numDeaths += isPlayer;
}

int MissionInstance::GetKillMedalAward(AIBrain& brain, HitInfo& hit)
{
    const std::shared_ptr<SMk_Spawn>& spawn = brain.MarkUpSpawner();
    // Whoever has no spawn marker, or one without scoring data, brings no medals.
    const auto scoring = spawn ? MissionManager::Instance()->GetScoringData(spawn->spawnCardID) : nullptr;
    if (!scoring)
        return 0;
    // Head shots have a value of their own only if the data sets one. With killMedals at 2 and
    // killMedalsHeadshot at 0, a head shot brings 2.
    const int usual = hit.IsHeadShot() && scoring->killMedalsHeadshot >= 1 ? scoring->killMedalsHeadshot : scoring->killMedals;
    const int medals = RoundToNearest(static_cast<float>(usual) * (event ? event->killMedalMultiplier : 1));
    const WeaponCardDefinition* weapon = GetPlayersCard(hit);
    const float bonus = weapon ? weapon->GetEventBonusOrFull({}, "Coins") : 0;
    // The bonus is a factor, and 0 stands for none rather than wiping out the award. 3 medals with
    // a multiplier of 2 and a bonus of 1.5 make 6 and then 9.
    return bonus != 0 ? RoundToNearest(bonus * static_cast<float>(medals)) : medals;
}

int MissionInstance::ApplyKillMedals(int medals, int& unbuffed, int& buffed) const
{
    // Without an event the maximum is 0, which sets both counts to 0.
    const int max = event ? std::max(event->killMedalsMax, 0) : 0;
    unbuffed = std::clamp(unbuffed + medals, 0, max);
    // The buff applies to the whole sum and not to each award, or rounding up would add a medal
    // every time. Suppose 40 unbuffed and 44 buffed medals, an award of 5 and a buff of a tenth:
    // 45 become 49.5 and then 50, so 6 is returned.
    const float value = BuffManager::Instance()->ModifyStat(static_cast<float>(unbuffed), BuffManager::EventKillChipsHash);
    const int before = std::exchange(buffed, std::clamp(static_cast<int>(std::ceil(value)), 0, max));
    return buffed - before;
}

/// Whoever has made the last kill of such an event has all its medals.
void MissionInstance::ApplyKillMedalsFailsafe()
{
    // Does nothing if the medals are already complete, so the error is logged only where it
    // changes something.
    if (!MetaConstsManager::metaConsts->failsafe_kconks || !IsKillCountEvent() || !event || numKillMedals >= event->killMedalsMax)
        return;
    Log::Error(fmt::format("Failsafe kconks: {} {} {} {}->{}", regionHash, missionHash, stageHash, numKillMedals, event->killMedalsMax));
    numKillMedals = event->killMedalsMax;
}

// ---- Killing sprees

void MissionInstance::RaiseKillingSpree(const HitInfo& hit)
{
    ++killingSpree;
    // The weapon of this kill sets the limit and can lower the spree: at 8, a kill with a weapon
    // that allows 5 makes it 9 and then 5. Without a card there is no limit. The best spree below
    // never falls.
    if (const WeaponCardDefinition* weapon = GetPlayersCard(hit))
        killingSpree = std::min(killingSpree, GetMaxKillingSpree(*weapon));
    bestKillingSpree = std::max(bestKillingSpree, killingSpree);
    bestKillingSpreeTier = MissionManager::Instance()->GetKillingSpreeTier(bestKillingSpree);
}

std::optional<int> MissionInstance::GetWeaponMaxKillingSpree()
{
    PlayerController* player = PlayerController::GetActivePlayer();
    const WeaponCardDefinition* weapon = GetCard(player ? player->GetWeapon() : nullptr);
    return weapon ? std::optional(GetMaxKillingSpree(*weapon)) : std::nullopt;
}

MissionInstance::KillingSpreeInfo MissionInstance::GetKillingSpreeInfo() const
{
    const KillingSpreeData* spree = MissionManager::Instance()->GetKillingSpreeData(killingSpree);
    // A held weapon without a card gives no limit, and an empty optional doesn't equal any number,
    // so maxedOut is false then.
    return {
        .level = killingSpree, .multiplier = spree ? spree->scoreMultiplier : 1, .maxedOut = GetWeaponMaxKillingSpree() == killingSpree};
}

// ---- Weapons and pickups

void MissionInstance::OnShotFired(WeaponOwner owner, int amount)
{
    // An existing count is left alone, and isFirst is true only if the owner had none. So the
    // event is logged for the player's first shot and not again for the later ones.
    const auto [count, isFirst] = shotsFired.try_emplace(owner, 0);
    if (isFirst && owner == WeaponOwner::Player)
        FlowAnalytics::LogAnalyticsEvent("firstFire", "");
    count->second += amount;
}

void MissionInstance::OnReload(WeaponOwner owner)
{
    ++reloadCount[owner];
}

void MissionInstance::RecordPowerupUse(std::string_view commodity)
{
    if (!commodity.empty())
        ++analyticsPowerupUsage[std::string(commodity)];
}

void MissionInstance::RecordPickupHit(std::string_view pickup)
{
    if (!pickup.empty())
        ++analyticsPickupsHit[std::string(pickup)];
}
