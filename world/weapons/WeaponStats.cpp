/*
 * Gathers what a weapon in play needs to know of itself from its card, the player's levels and
 * buffs, and its bullets. FromProfileWeapon does the main work and falls back to a built-in rifle
 * if there is no card. Bullets are put together in layers: the card's projectile, gaps filled from
 * its direct base and the card's sounds, then another projectile laid over it. The finished infos
 * are shared as const, so a change of bullets replaces the pointer and whoever holds the old one
 * keeps it unchanged.
 */
#include "world/weapons/WeaponStats.h"

#include "cards/CardDefinitionManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "content/GameAssetManager.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponManager.h"

namespace
{

using enum WeaponStats::WeaponType;
using enum WeaponStats::FiringMode;

// Words are in lower case because FromProfileWeapon lowers the card's text before the search. An
// empty type counts as unarmed, while an unknown word becomes Other.
constexpr std::pair<std::string_view, WeaponStats::WeaponType> weaponTypes[] = {
    {"rifle", Rifle},         {"assault", Assault}, {"pistol", Pistol}, {"shotgun", Shotgun},
    {"automatic", Automatic}, {"homing", Homing},   {"lobbed", Lobbed}, {"gadget", Gadget},
    {"none", Unarmed},        {"unarmed", Unarmed}, {"", Unarmed},
};
// There is no entry for an empty word, so a card without a mode is Semi, just like one with an
// unknown mode.
constexpr std::pair<std::string_view, WeaponStats::FiringMode> firingModes[] = {
    {"bolt", Bolt}, {"semi", Semi}, {"burst", Burst}, {"auto", Auto}, {"melee", Melee},
};

// Callers name Value themselves, since it can't be deduced from an array that has yet to become a
// span.
template<class Value>
Value FindWord(std::span<const std::pair<std::string_view, Value>> words, std::string_view word, Value otherwise)
{
    const auto found = std::ranges::find(words, word, &std::pair<std::string_view, Value>::first);
    return found == words.end() ? otherwise : found->second;
}

/// What a definition has from its direct base if it has none of its own.
constexpr std::int32_t ProjectileTraits::* inheritedCounts[] = {
    &ProjectileTraits::blastCount,
    &ProjectileTraits::blastDamageCount,
    &ProjectileTraits::blastSpreadMode,
    &ProjectileTraits::potentialMultiKills,
};
// Apart from the counts above because a pointer to a float member has another type. In both lists
// 0 means that the definition has no value of its own.
constexpr float ProjectileTraits::* inheritedNumbers[] = {
    &ProjectileTraits::bulletSpeed,
    &ProjectileTraits::bulletLifetime,
    &ProjectileTraits::blastAngle,
    &ProjectileTraits::raycastRadius,
};

// Zero and negative numbers count as not given and leave the old value.
template<class Value>
void SetIfPositive(Value& value, Value newValue)
{
    if (newValue > 0)
        value = newValue;
}

void SetIfAny(std::string& value, const std::string& newValue)
{
    if (!newValue.empty())
        value = newValue;
}

// Has to run again whenever the counts change, so both functions that fill an info end with it.
// Inside WeaponStats it needs the leading ::, as the class has a Finalise of its own that would
// hide it.
void Finalise(ProjectileInfo& info)
{
    constexpr std::int32_t mostBlasts = 16; // Further ones would hit nothing.

    info.blastCount = std::min(info.blastCount, mostBlasts);
    // Kept as a factor, so that sharing out damage is a multiplication: 4 gives 0.25. Zero stays 0
    // instead of dividing by it. This count isn't capped as blastCount is.
    info.ooBlastDamageCount = info.blastDamageCount == 0 ? 0 : 1 / static_cast<float>(info.blastDamageCount);
}

// Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
float RoundStat(float value)
{
    return static_cast<float>(RoundHalfToEven(value));
}

const WeaponCardDefinition* FindWeapon(std::string_view id)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id);
}

// Needs no card, so it works when the lookup of one has failed. It sets an empty projectileInfo so
// that readers don't meet a null there.
std::shared_ptr<WeaponStats> MakeDefault(const char* id)
{
    auto stats = std::make_shared<WeaponStats>();
    stats->baseID = id;
    stats->SetAnimSetSuffixes("MG", "MG", "STND_SA");
    stats->opticalZoomMin = 2;
    stats->opticalZoomMax = 6;
    stats->SetWeaponTypeSettings("");
    stats->projectileInfo = std::make_shared<const ProjectileInfo>();
    stats->Finalise();
    return stats;
}

} // namespace

// Never returns null: an unknown ID gives the default sniper rifle. Each call makes a new object
// from the levels and buffs of that moment, so later upgrades need another call.
std::shared_ptr<WeaponStats> WeaponStats::FromProfileWeapon(std::string_view weaponBaseID, std::string_view overrideProjectileID)
{
    const WeaponCardDefinition* weapon = FindWeapon(weaponBaseID);
    if (!weapon)
        return DefaultSniperRifle();
    BuffManager& buffs = *BuffManager::Instance();
    // From here on the lookups use the card's own ID and not the text that was passed in.
    const std::string& id = weapon->friendlyID;
    auto made = std::make_shared<WeaponStats>();
    WeaponStats& stats = *made;
    stats.baseID = id;
    stats.hidden = weapon->hideInMenu;
    stats.weaponTypeName = StringHelper::ToLower(weapon->weaponType);
    stats.weaponType = FindWord<WeaponType>(weaponTypes, stats.weaponTypeName, Other);
    stats.firingModeName = StringHelper::ToLower(weapon->fireMode);
    stats.firingMode = FindWord<FiringMode>(firingModes, stats.firingModeName, Semi);
    stats.dualWieldID = weapon->dualWieldID;
    stats.dualWieldAltFire = weapon->dualWieldAltFire;
    stats.SetAnimSetSuffixes(weapon->animSetSuffixUI, weapon->animSetSuffixEnemy, weapon->animSetSuffixPlayer);

    stats.rateOfFire = weapon->rof;
    stats.reloadTime = GetReloadTime(id);
    stats.reloadTacTime = GetReloadTacTime(id);
    stats.hasTacticalReload = weapon->hasTacticalReload;
    // A card without a minimum keeps the one that a new WeaponStats starts with.
    SetIfPositive(stats.opticalZoomMin, weapon->opticalZoomMin);
    stats.opticalZoomMax = buffs.ModifyStat(GetWeaponStat(id, WeaponStatID::Zoom), BuffManager::PVPZoomHash);
    // The buff is applied before rounding, so that its fraction isn't lost early. A buffed 12.5
    // becomes 12, as halves go to the even number.
    stats.clipCapacity = ToInteger<int>(RoundHalfToEven(buffs.ModifyStat(GetWeaponStat(id, WeaponStatID::Mag), BuffManager::ClipSizeHash)));
    stats.shotRange = RoundStat(GetWeaponStat(id, WeaponStatID::Range));
    stats.shotDamage = GetWeaponStat(id, WeaponStatID::Damage);
    stats.shotAccuracy = GetWeaponStat(id, WeaponStatID::Stability);
    // The complement of stability: an accuracy of 0.8 leaves a recoil of 0.2.
    stats.shotRecoil = 1 - stats.shotAccuracy;
    stats.numMissShots = ToInteger<int>(RoundHalfToEven(GetWeaponStat(id, WeaponStatID::MissShots)));

    // Without the fallback, a weapon that the player doesn't have gives null here, and both
    // overlay paths stay empty.
    if (const WeaponPrefabSet* sights = WeaponManager::GetWeaponPartPrefabSet(*weapon, "sights", false)) {
        stats.scopeOverlayPrefab = sights->scopeOverlayPrefab;
        stats.crosshairsOverlayPrefab = sights->crosshairsOverlayPrefab;
    }
    stats.hasScopeOverlay = !stats.scopeOverlayPrefab.empty();
    stats.SetWeaponTypeSettings(weapon->weaponTypeSettingsID);

    ProjectileInfo shot = CreateProjectileInfo(weapon);
    // Chosen bullets come first, and the copy for normal fire is made before the explosive round
    // goes on top.
    OverrideProjectileInfo(shot, weapon, overrideProjectileID, false);
    stats.projectileInfo = std::make_shared<const ProjectileInfo>(shot);
    // Works on the same info, so the explosive variant keeps what the chosen bullets set and the
    // explosive round doesn't define. It is forced, as cards that ignore bullet skins must still
    // get it.
    OverrideProjectileInfo(shot, weapon, ProjectileManager::explosiveRound, true);
    stats.projectileInfoER = std::make_shared<const ProjectileInfo>(std::move(shot));
    stats.Finalise();
    return made;
}

std::shared_ptr<WeaponStats> WeaponStats::DefaultSniperRifle()
{
    auto stats = MakeDefault("DefaultSniperRifle");
    stats->weaponTypeName = "rifle";
    stats->weaponType = Rifle;
    return stats;
}

// Overwrites what differs from MakeDefault; zoom, suffixes and type settings are the same as for
// the sniper rifle.
std::shared_ptr<WeaponStats> WeaponStats::DefaultAutomaticRifle()
{
    auto stats = MakeDefault("DefaultAutomaticRifle");
    stats->weaponTypeName = "assault";
    stats->weaponType = Assault;
    stats->firingModeName = "auto";
    stats->firingMode = Auto;
    stats->clipCapacity = 32;
    stats->rateOfFire = 10;
    stats->hasScopeOverlay = false;
    return stats;
}

// Zoom enlarges the picture, so it divides the tangent of half the angle and not the angle itself.
// At 60 degrees and zoom 4, tan 30 = 0.577 becomes 0.144, which gives about 16.4 degrees and not
// 15. Zoom 1 returns the default. The zoom must be above 0.
float WeaponStats::ConvertOpticalZoomToFOV(float defaultFOV, float opticalZoom)
{
    return 2 * std::atan(std::tan(defaultFOV * 0.017453292f * 0.5f) / opticalZoom) * 57.29578f;
}

// The order within each text matters, as GetAnimSetName takes the first suffix that works.
void WeaponStats::SetAnimSetSuffixes(std::string_view ui, std::string_view enemy, std::string_view player)
{
    asSuffixUI = SplitAndTrimSuffixes(ui);
    asSuffixEnemy = SplitAndTrimSuffixes(enemy);
    asSuffixPlayer = SplitAndTrimSuffixes(player);
}

// Splits at commas, trims the pieces and drops blank ones: " MG, ,STND_SA" gives "MG" and
// "STND_SA".
std::vector<std::string> WeaponStats::SplitAndTrimSuffixes(std::string_view text)
{
    std::vector<std::string> suffixes;
    while (!text.empty()) {
        // Without a further comma, find returns npos, and the limit makes the rest of the text the
        // last piece.
        const std::size_t comma = std::min(text.find(','), text.size());
        const std::string_view piece = text.substr(0, comma);
        // Takes the comma away too. After the last piece there is none, and removing more than is
        // left would be undefined behaviour.
        text.remove_prefix(std::min(comma + 1, text.size()));
        const std::size_t first = piece.find_first_not_of(" \t\r\n");
        if (first != piece.npos)
            suffixes.emplace_back(piece.substr(first, piece.find_last_not_of(" \t\r\n") + 1 - first));
    }
    return suffixes;
}

std::string WeaponStats::GetAnimSetName(std::string_view prefix, const std::vector<std::string>& suffixes, bool tryPrefixAlone)
{
    if (prefix.empty())
        return "";
    GameAssetManager& assets = *GameAssetManager::Instance();
    // For the prefix "Idle" with the suffixes MG and STND_SA it tries Idle_MG, then Idle_STND_SA,
    // and last, if allowed, Idle alone. An empty result means that no controller was found.
    for (const std::string& suffix : suffixes)
        if (std::string name = fmt::format("{}_{}", prefix, suffix); assets.AnimController(name))
            return name;
    return tryPrefixAlone && assets.AnimController(prefix) ? std::string(prefix) : "";
}

void WeaponStats::SetWeaponTypeSettings(std::string_view wtsID)
{
    // Made once and shared by the weapons for which no settings are found. It is const, so none of
    // them can change it for the others.
    static const auto usual = std::make_shared<const WeaponTypeSettings>(WeaponTypeSettings{
        .ikNormalOffset_16_9 = {0.172f, -0.167f, 0.41f},
        .ikNormalOffset_4_3 = {0.127f, -0.167f, 0.41f},
        .ikADSOffset_16_9 = {0, 0, 0.085f},
        .ikADSOffset_4_3 = {0, 0, 0.085f},
        .shotAccuracyAngleNormal = 4,
        .shotAccuracyAngleADS = 1,
        .accuracyAimDriftAngle = {0.4f, 0.025f},
        .accuracyAimDriftSpeed = {0.07f, 0.07f},
        .recoilScreenRatio = {0.02f, 0.1f},
        .recoilInTime = {0.1f, 0.1f},
        .recoilOutTime = {1, 2},
        .recoilAimAdjustScreenRatio = {0.01f, 0.075f},
    });
    // Keeps the ID that was asked for, even if the usual settings stand in for it. The pointer is
    // never null after this call.
    weaponTypeSettingsID = wtsID;
    weaponTypeSettings = WeaponManager::GetWeaponTypeSettings(wtsID);
    if (!weaponTypeSettings)
        weaponTypeSettings = usual;
}

void WeaponStats::SetProjectileInfo(std::string_view overrideProjectileID)
{
    const WeaponCardDefinition* weapon = FindWeapon(baseID);
    if (!weapon)
        return;
    // Starts again from the card instead of changing the present info. An override only sets what
    // it has, so traces of the former bullets would otherwise remain. projectileInfoER isn't
    // touched.
    ProjectileInfo info = CreateProjectileInfo(weapon);
    OverrideProjectileInfo(info, weapon, overrideProjectileID, false);
    projectileInfo = std::make_shared<const ProjectileInfo>(std::move(info));
}

std::string WeaponStats::GetProjectileID() const
{
    if (!projectileInfo)
        return "";
    // Empty if the override was the weapon's own projectile or was refused; then the card's ID is
    // the answer.
    if (!projectileInfo->overrideProjectileID.empty())
        return projectileInfo->overrideProjectileID;
    const WeaponCardDefinition* weapon = FindWeapon(baseID);
    return weapon ? weapon->projectileID : "";
}

ProjectileInfo WeaponStats::CreateProjectileInfo(const WeaponCardDefinition* baseDef)
{
    const ProjectileDef* def = baseDef ? ProjectileManager::GetProjectileDef(baseDef->projectileID) : nullptr;
    if (!def)
        return {};
    ProjectileInfo info;
    // Copies just the part that both types share; the asset paths follow through GetAsset.
    static_cast<ProjectileTraits&>(info) = static_cast<const ProjectileTraits&>(*def);
    for (const auto asset : projectileAssets)
        info.*asset = def->GetAsset(asset);
    // Goes one step up only: a base of the base isn't consulted. As 0 means not given, a
    // definition can't set 0 against a base that has more.
    if (const ProjectileDef* base = def->BaseDefinition()) {
        for (const auto count : inheritedCounts)
            if (info.*count == 0)
                info.*count = base->*count;
        for (const auto number : inheritedNumbers)
            if (info.*number == 0)
                info.*number = base->*number;
    }
    // The projectile's own sound wins, then that of a weapon part, then the card's. Looping
    // belongs to the sound, so it is taken from the card only if the projectile has none.
    if (info.fireSound.empty()) {
        info.fireSound = GetWeaponPartShotSoundOverride(*baseDef);
        if (info.fireSound.empty())
            info.fireSound = baseDef->wpnShotSound;
        info.fireLooping = baseDef->wpnShotLooping;
    }
    ::Finalise(info);
    return info;
}

void WeaponStats::OverrideProjectileInfo(ProjectileInfo& info, const WeaponCardDefinition* baseDef, std::string_view overrideProjectileID,
                                         bool forceOverride)
{
    // Laying a weapon's own projectile over itself would add nothing, so it counts as no override,
    // even when forced.
    const bool isOwn = baseDef && baseDef->projectileID == overrideProjectileID;
    const bool isRefused =
        !forceOverride && ((baseDef && baseDef->ignoreBulletSkin) || overrideProjectileID == ProjectileManager::ownBullets);
    // Written before the lookup, so the ID stays in the info even if no definition is found for it
    // and nothing else changes.
    info.overrideProjectileID = isOwn || isRefused ? "" : overrideProjectileID;
    const ProjectileDef* def = ProjectileManager::GetProjectileDef(info.overrideProjectileID);
    if (!def)
        return;
    for (const auto asset : projectileAssets)
        SetIfAny(info.*asset, def->*asset);
    // The flag describes the decal, so it only changes together with it. Otherwise bullets without
    // a decal would reset the flag of the one that stays.
    if (!def->hitDecal.empty())
        info.hasHitDecal = def->hasHitDecal;
    SetIfAny(info.hitFleshSound, def->hitFleshSound);
    SetIfAny(info.specialKill, def->specialKill);
    SetIfAny(info.fireSound, def->fireSound);
    if (!def->fireSound.empty())
        info.fireLooping = def->fireLooping;
    // Reads the override's own values without its base, unlike CreateProjectileInfo. What it lacks
    // stays as the weapon had it.
    for (const auto count : inheritedCounts)
        SetIfPositive(info.*count, def->*count);
    for (const auto number : inheritedNumbers)
        SetIfPositive(info.*number, def->*number);
    // Only positive values get through, so an override can add or change splash but not take it
    // away.
    SetIfPositive(info.splashRadius, def->splashRadius);
    SetIfPositive(info.splashDamage, def->splashDamage);
    ::Finalise(info);
}

// Cools at a steady rate and stops at 0. With a rate of 0.5 and a dt of 0.1 it loses 0.05, so a
// heat of 0.03 ends at 0 and not below.
void WeaponStats::UpdateHeat(float& heat, float dt) const
{
    if (canOverheat)
        heat = std::max(0.f, heat - invOverheatCoolDownTime * dt);
}

// Adds the heat of the whole volley at once: 3 shots of 0.1 add 0.3. There is no upper limit here,
// so the heat can go past any threshold that a caller compares it with.
void WeaponStats::UpdateHeatOnFire(float& heat, int shotsToFire) const
{
    if (canOverheat)
        heat += overheatPerShot * static_cast<float>(shotsToFire);
}

// Reports the finished values, so zoom and mag include the buffs from the time when the stats were
// made.
Map<std::string, std::string> WeaponStats::AnalyticsWeaponData() const
{
    return {{"id", baseID},
            {"range", ToText(shotRange)},
            {"zoom", ToText(opticalZoomMax)},
            {"damage", ToText(shotDamage)},
            {"accuracy", ToText(shotAccuracy)},
            {"recoil", ToText(shotRecoil)},
            {"mag", ToText(clipCapacity)},
            {"thermal", ToText(maxThermalTime)}};
}

#include "world/weapons/WeaponStats.described.h"
