// WeaponCardDefinition.h: weapons and gadgets. They grow by their parts, and by further copies, which the card's value counts.
#pragma once

#include "cards/CardDefinition.h"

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
};
