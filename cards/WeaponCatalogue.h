// WeaponCatalogue.h: which weapons and skins there are, and their texts.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "cards/kinds/WeaponPartCardDefinition.h"

struct BulletSkinCardDefinition;
struct WeaponSkinCardDefinition;

/// The types of parts and what each changes, in the order in which screens show them.
inline constexpr std::array<std::string_view, 6> partIDList{"ammo", "grip", "magsize", "barrel", "thermal", "sights"};
inline constexpr std::array partWeaponStatIDList{WeaponStatID::Damage, WeaponStatID::Stability, WeaponStatID::Mag,
                                                 WeaponStatID::Range,  WeaponStatID::Thermal,   WeaponStatID::Zoom};

/// "Premium rifle". Empty, like the next, if there is no such weapon.
std::string GetResolvedWeaponTypeTextWithPremium(std::string_view id);
/// The regions of the campaign that it is for.
std::string GetResolvedWeaponRegionText(std::string_view id);

/// For a region of the campaign, or null. Who has a premium weapon of those that are recommended gets to see such ones only.
const WeaponCardDefinition* GetRecommendedWeapon(std::int32_t region, std::string_view weaponType);
/// What the server wants to be shown in place of a weapon that is missing. Empty for none.
std::string FallbackWeaponID(std::string_view wepID);
/// "Epic" for the type "rifle" and "rifleCommonEpic".
std::string StripTypeAndRarity(std::string_view type, std::string_view strip);

/// Empty if there is none.
std::string GetBulletSkinProjectileIDFromFriendlyID(std::string_view bsFriendlyID);
/// Those that change the bullets.
std::vector<std::string> GetAllBulletSkinCardNames();

/// Whether cash doesn't buy it.
bool GetIsPremiumBulletSkin(const BulletSkinCardDefinition& skinDef);
bool GetIsPremiumWeaponSkin(const WeaponSkinCardDefinition& skinDef);
