// WeaponPartCardDefinition.h: the parts of weapons, which players upgrade one by one.
#pragma once

#include "cards/CardDefinition.h"

struct WeaponCardDefinition;

KNOWN_AS("WeaponManager+WeaponStatID")
enum class WeaponStatID : std::int32_t {
    Damage = 0,
    Stability = 1, ///< from 0 to 1
    Range = 2,     ///< in metres
    Zoom = 3,
    Mag = 4,     ///< shots before it must be reloaded
    Thermal = 5, ///< for so many seconds the player sees what is warm
    MissShots = 6,
    Zone = 7, ///< no part changes it
    None = 8
};

/// One rank of a part. The card's value counts the levels that it has gained in this rank.
struct WeaponPartCardDefinition : CardDefinition {
    REFLECTED_OBJECT(WeaponPartCardDefinition)

    std::string baseWeaponID;
    std::string wpart;       ///< "ammo", "grip", "magsize", "barrel", "thermal" or "sights"
    std::int32_t level = 0;  ///< at which the rank begins
    float costIncrement = 0; ///< by how many per cent each level makes an upgrade dearer
    float range = 0;         ///< from here on: what the part gives its weapon at that level; 0 for what it doesn't change
    float zoom = 0;
    float damage = 0;
    float accuracy = 0; ///< from 0 to 1
    std::int32_t mag = 0;
    float thermal = 0; ///< in seconds
    std::int32_t weaponPoints = 0;
    std::int32_t numMissShots = 0;
    std::string prefabSet;    ///< its models
    std::string prtShotSound; ///< in place of the weapon's own
    std::vector<std::string> perks;

    /// At the beginning of the rank. 0 for what it doesn't change.
    float GetStat(WeaponStatID statID) const;
    /// At a level of this rank or of a later one. It stays the same from the last rank on.
    float GetStat(WeaponStatID statID, std::int32_t partLevel) const;
    /// The first that it changes, or Damage.
    WeaponStatID GetStatID() const;

    /// Null if there is none.
    const WeaponCardDefinition* GetBaseWeapon() const { return baseWeapon; }
    const WeaponPartCardDefinition* GetNext() const { return static_cast<const WeaponPartCardDefinition*>(CardDefinition::GetNext()); }
    const WeaponPartCardDefinition& GetTopRank() const;

private:
    friend class CardCatalogue;

    const WeaponCardDefinition* baseWeapon = nullptr;
};
