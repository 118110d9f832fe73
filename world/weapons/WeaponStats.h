// WeaponStats.h: what a weapon can do.
//
//     weapon.SetWeaponStats(WeaponStats::FromProfileWeapon("rifle_01", ""));
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

struct ProjectileInfo;
struct WeaponCardDefinition;
struct WeaponTypeSettings;

/// Whoever changes it makes a copy. Times are in seconds.
struct WeaponStats {
    REFLECTED(WeaponStats)

    enum class WeaponType : std::int32_t {
        None = 0,
        Unarmed = 1,
        Rifle = 2,
        Assault = 3,
        Pistol = 4,
        Shotgun = 5,
        Automatic = 6,
        Other = 7,
        Homing = 8,
        Lobbed = 9,
        Gadget = 10
    };
    enum class FiringMode : std::int32_t { Bolt = 0, Semi = 1, Burst = 2, Auto = 3, Melee = 4 };

    std::string baseID; ///< the friendly id of its card
    bool hidden = false;
    std::string weaponTypeName = "unarmed";
    WeaponType weaponType = WeaponType::Unarmed;
    std::string firingModeName = "semi";
    FiringMode firingMode = FiringMode::Semi;
    std::string dualWieldID; ///< the weapon in the other hand, or empty
    bool dualWieldAltFire = true;

    float rateOfFire = 4; ///< shots per second
    float reloadTime = 2;
    float reloadTacTime = 2; ///< while there still is a shot in it
    bool hasTacticalReload = false;
    bool hasScopeOverlay = true;
    std::string scopeOverlayPrefab;
    std::string crosshairsOverlayPrefab;
    float opticalZoomMin = 2;
    float opticalZoomMax = 10;
    int clipCapacity = 10;
    float shotRange = 500; ///< in metres
    float shotDamage = 100;
    float shotAccuracy = 1; ///< from 0 to 1
    float shotRecoil = 0;   ///< from 0 to 1
    float maxThermalTime = 0;
    bool hasAimDrift = true;
    bool hasRecoil = true;
    float aimDriftTimeScale = 1;
    int numMissShots = 0;
    int torch = 0;

    std::string weaponTypeSettingsID;
    std::shared_ptr<const WeaponTypeSettings> weaponTypeSettings;
    std::shared_ptr<const ProjectileInfo> projectileInfo;
    std::shared_ptr<const ProjectileInfo> projectileInfoER; ///< of explosive rounds

    bool canOverheat = false;
    float overheatPerShot = 0.1F; ///< at 1 it must cool down
    float overheatCoolDownTime = 10;
    float invOverheatCoolDownTime = 0.1F; ///< 1 / overheatCoolDownTime, or 0

    // The ends of the names of animation sets, for who carries it. The first that exists is taken.
    std::vector<std::string> asSuffixUI;
    std::vector<std::string> asSuffixEnemy;
    std::vector<std::string> asSuffixPlayer;

    /// With the parts as the player has them now. The second is what flies in place of the weapon's own bullets, as skins of bullets name
    /// it, or empty. If there is no such weapon, it is the default rifle.
    static std::shared_ptr<WeaponStats> FromProfileWeapon(std::string_view weaponBaseID, std::string_view overrideProjectileID);
    static std::shared_ptr<WeaponStats> DefaultSniperRifle();
    static std::shared_ptr<WeaponStats> DefaultAutomaticRifle();
    /// In degrees.
    static float ConvertOpticalZoomToFOV(float defaultFOV, float opticalZoom);

    /// From lists such as "MG, STND_SA".
    void SetAnimSetSuffixes(std::string_view ui, std::string_view enemy, std::string_view player);
    static std::vector<std::string> SplitAndTrimSuffixes(std::string_view text);
    /// "ARMS_rifle" for the prefix "ARMS": the first controller that there is, or else the prefix alone if that may be. Empty for none.
    static std::string GetAnimSetName(std::string_view prefix, const std::vector<std::string>& suffixes, bool tryPrefixAlone);

    /// Those of the catalogue, or what suits most weapons if it has none of that id.
    void SetWeaponTypeSettings(std::string_view wtsID);
    /// Other bullets. Those of explosive rounds stay.
    void SetProjectileInfo(std::string_view overrideProjectileID);
    /// What flies now, or empty.
    std::string GetProjectileID() const;
    /// What the weapon fires by itself. The weapon may be null, like below.
    static ProjectileInfo CreateProjectileInfo(const WeaponCardDefinition* baseDef);
    /// Lays what that definition has over the shot. Weapons may refuse this, unless it is forced.
    static void OverrideProjectileInfo(ProjectileInfo& info, const WeaponCardDefinition* baseDef, std::string_view overrideProjectileID,
                                       bool forceOverride);

    /// To be called when the times are known.
    void Finalise() { invOverheatCoolDownTime = overheatCoolDownTime == 0 ? 0 : 1 / overheatCoolDownTime; }
    /// The heat belongs to whoever carries it, from 0 on.
    void UpdateHeat(float& heat, float dt) const;
    void UpdateHeatOnFire(float& heat, int shotsToFire) const;

    Map<std::string, std::string> AnalyticsWeaponData() const;
};
