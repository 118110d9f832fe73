// WeaponManager.h: what weapons need in the world: the models of their parts, how they are held, and effects that belong to no bullet.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Reflect.h"
#include "engine/Task.h"

class IDataFileProvider;
class SceneObject;
struct WeaponCardDefinition;
struct WeaponPartCardDefinition;

/// How a part looks at one level. Paths of templates, empty for none.
struct WeaponPrefabSet {
    REFLECTED(WeaponPrefabSet)

    std::string friendlyID; ///< by which cards name it. In the file, only the first record of a set needs it.
    std::int32_t level = 0;
    std::string setType;
    std::string prefab;
    std::string scopeOverlayPrefab; ///< these two are of sights
    std::string crosshairsOverlayPrefab;

    /// Those that it has, in that order.
    std::vector<std::string> GetPrefabPaths() const;
};

/// How weapons of a type lie in the hands. Pairs are the values for the least steady weapon and the steadiest one, or those of the weakest
/// and the strongest recoil; those between are in proportion. Screen ratios are shares of its height, times are in seconds.
struct WeaponTypeSettings {
    REFLECTED(WeaponTypeSettings)

    std::string friendlyID;
    std::string parentBoneID; ///< the bone that carries it
    std::string ikMode;
    std::vector<float> ikNormalOffset_16_9; ///< three numbers each: in metres, for two shapes of screens
    std::vector<float> ikNormalOffset_4_3;
    float ikADSPitch = 0;                ///< in degrees, down the sights
    std::vector<float> ikADSOffset_16_9; ///< these two as well
    std::vector<float> ikADSOffset_4_3;
    float shotAccuracyAngleNormal = 0; ///< in degrees
    float shotAccuracyAngleADS = 0;
    std::vector<float> accuracyAimDriftAngle;
    std::vector<float> accuracyAimDriftSpeed;
    std::vector<float> recoilScreenRatio;
    std::vector<float> recoilInTime;
    std::vector<float> recoilOutTime;
    std::vector<float> recoilAimAdjustScreenRatio;
    bool setFireAnimSpeed = false; ///< the animation of a shot is as fast as the weapon fires

    /// Zero unless there are three numbers.
    Vector3 GetIKNormalOffset_16_9() const { return ToVector(ikNormalOffset_16_9); }
    Vector3 GetIKNormalOffset_4_3() const { return ToVector(ikNormalOffset_4_3); }
    Vector3 GetIKADSOffset_16_9() const { return ToVector(ikADSOffset_16_9); }
    Vector3 GetIKADSOffset_4_3() const { return ToVector(ikADSOffset_4_3); }

private:
    static Vector3 ToVector(const std::vector<float>& numbers)
    {
        return numbers.size() == 3 ? Vector3(numbers[0], numbers[1], numbers[2]) : Vector3();
    }
};

class WeaponManager
{
public:
    /// Requests both files. What each has takes the place of what was there.
    static void LoadData(IDataFileProvider& provider);
    static void SetPrefabSets(std::vector<WeaponPrefabSet> sets);
    static void SetWeaponTypeSettings(std::vector<WeaponTypeSettings> settings);

    /// How the part looks at each of its levels, in the order of the file. Valid as below.
    static std::vector<const WeaponPrefabSet*> GetPrefabSets(const WeaponPartCardDefinition& part);
    /// How the part looks at exactly that level. Null if nothing shows that. Valid until the file is loaded again.
    static const WeaponPrefabSet* GetPrefabSet(const WeaponPartCardDefinition& part, std::int64_t partLevel);
    /// How the weapon's part of that type looks, such as "sights", at the player's level. If he doesn't have the weapon, it
    /// is null, or with fallbackAllowed that of a new one.
    static const WeaponPrefabSet* GetWeaponPartPrefabSet(const WeaponCardDefinition& baseDef, std::string_view partType,
                                                         bool fallbackAllowed);
    /// Null if there are none of that id. Of several the last count.
    static std::shared_ptr<const WeaponTypeSettings> GetWeaponTypeSettings(std::string_view settingsID);

    /// Loads the effects that any mission may need, as far as the content packs have them, and gives back those from before.
    static Task<> LoadMiscWeaponsAsync();
    /// One of them, by its name or by a path that ends with it. Null if there is none.
    static const SceneObject* GetWeaponHitEffectPrefab(std::string_view weaponName);
};
