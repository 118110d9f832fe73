// WeaponCardDefinition.h: weapons and gadgets. They grow by their parts, and by further copies, which the card's value counts.
#pragma once

#include "cards/CardDefinition.h"
#include "cards/PurchaseItem.h"
#include "player/CardAmount.h"

struct WeaponPartCardDefinition;

struct WeaponCardDefinition : CardDefinition {
    REFLECTED_OBJECT(WeaponCardDefinition)

    std::string rarity;          ///< only a word: what counts are the stars
    std::int32_t starRating = 0; ///< from 1, common, to 5, mythical
    std::string weaponType;      ///< by which missions and loadouts choose
    std::int32_t offerPoints = 0;
    std::vector<std::string> initialParts; ///< the first rank of the part in each slot
    std::string dualWieldID;               ///< of the weapon in the other hand; empty for none
    bool dualWieldAltFire = false;         ///< the two take turns
    std::int32_t minRegion = 0;            ///< these two: where it is offered
    std::int32_t maxRegion = 0;
    std::int32_t maxPVPWinStreak = 0; ///< these three: limits that it raises, if above 0
    std::int32_t maxArenaWinStreak = 0;
    std::int32_t maxKillingSpree = 0;
    std::string fireMode;
    float reloadTime = 0; ///< in seconds, like the next
    float reloadTacTime = 0;
    bool hasTacticalReload = false;
    float rof = 0; ///< shots in a second
    float opticalZoomMin = 0;
    std::vector<std::int32_t> deliveryTimes; ///< how long an upgrade of its parts takes at each level, in seconds
    std::vector<std::string> buffs;          ///< with their values: "buffDamage:10"
    std::vector<std::int32_t> burstShots;
    std::vector<float> burstDelay; ///< in seconds
    bool hideInMenu = false;
    bool recommended = false;
    bool vip = false; ///< only for VIPs
    bool ignoreBulletSkin = false;
    std::string projectileID;
    std::string weaponTypeSettingsID;
    std::int32_t weaponPoints = 0; ///< without its parts
    std::string wpnShotSound;
    bool wpnShotLooping = false;
    std::string animSetSuffixUI; ///< the names of its animations end so: in menus, of enemies and of the player
    std::string animSetSuffixEnemy;
    std::string animSetSuffixPlayer;
    std::vector<std::string> prefabs; ///< the templates of its models
    std::string cardIcon;
    std::string purchaseID; ///< the PurchaseItems that sell it
    std::string purchaseID2;
    std::string gachaID;                    ///< the event that can bring it
    std::vector<std::string> specialties;   ///< each has a text "TX_WEAPON_Statistic_" and that word
    std::vector<std::string> damageBonuses; ///< "AlienDamage=0.5"
    std::string offer;                      ///< such a word, too, with which it is offered
    std::string uiHintSoldOutDate;          ///< "2024-03-01": until then it isn't shown as sold out
    std::string levelBuffID;                ///< the WeaponLevelBuff that further copies strengthen

    /// The first rank of each, without those that there aren't.
    const std::vector<const WeaponPartCardDefinition*>& GetParts() const { return parts; }

    // ---- Bonuses, 0 if it has none of that name: as it is delivered, fully upgraded, and the latter only if the player's is

    float GetDamageBonus(std::string_view bonus) const;
    float GetDamageBonusFull(std::string_view bonus) const;
    float GetDamageBonusOrFull(std::string_view bonus) const;
    /// Of a bonus in the events of a theme, such as "Coins". An empty mission type is that of the mission being played.
    float GetEventBonus(std::string_view missionType, std::string_view bonus) const;
    float GetEventBonusFull(std::string_view missionType, std::string_view bonus) const;
    float GetEventBonusOrFull(std::string_view missionType, std::string_view bonus) const;

    // ---- Its parts. The thermal one counts neither for this nor for the points.

    /// Whether the player has the last rank of each part.
    bool IsFullyUpgraded() const;
    /// Whether any part has a second rank.
    bool IsWeaponUpgradable() const;

    // ---- Weapon points: without its parts, with them as they are delivered, with the best ones, and those of the player's weapon

    std::int64_t GetBaseWeaponPoints() const { return weaponPoints; }
    std::int64_t GetMinWeaponPoints() const;
    std::int64_t GetMaxWeaponPoints() const;
    std::int64_t GetCurrentWeaponPoints() const;
    std::int64_t GetCurrentWeaponPoints(const FindCardValue& find) const;

    /// Whether cash doesn't buy it.
    bool GetIsPremiumWeapon() const;
    /// Whether it counts as sold out while it isn't for sale.
    bool GetShowNoPurchaseAsSoldOut() const { return CountsAsSoldOut(uiHintSoldOutDate); }

    /// Calls the function while the buffs of this weapon are in force, and no others.
    void TempEquipWeaponBuffs(const std::function<void()>& del) const;
    /// How many trophies a victory brings with it.
    std::int32_t GetPVPBonus() const;
    /// By how much it multiplies damage to raid bosses.
    float GetRaidDamageBonus() const;

private:
    friend class CardCatalogue;

    std::vector<const WeaponPartCardDefinition*> parts;
};
