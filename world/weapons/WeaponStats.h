// WeaponStats.h: what a weapon can do.
//
//     weapon.SetWeaponStats(WeaponStats::FromProfileWeapon("rifle_01", ""));
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct ProjectileInfo;
struct WeaponTypeSettings;

/// Whoever changes it makes a copy. Times are in seconds.
struct WeaponStats {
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

    /// With the parts as the player has them now. The second is the skin of his bullets, or empty.
    static std::shared_ptr<WeaponStats> FromProfileWeapon(std::string_view weaponBaseID, std::string_view overrideProjectileID);
    /// In degrees.
    static float ConvertOpticalZoomToFOV(float defaultFOV, float opticalZoom);
};
