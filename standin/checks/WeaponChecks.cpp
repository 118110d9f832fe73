/*
 * Checks weapons, their parts, skins and projectiles against each other and against texts, sounds
 * and assets. Prefab sets and type settings are checked record by record. The rest runs in one
 * function, because weapons and bullet skins need the list that CheckProjectiles returns, and
 * parts need the prefab sets. A mistake is reported under the current mistakes.file and
 * mistakes.id, and the checks then go on, so one run can show several.
 */
#include "cards/ThemeManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/kinds/BulletSkinCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/kinds/WeaponSkinCardDefinition.h"
#include "core/EnumHelper.h"
#include "data/ZubJson.h"
#include "standin/ContentCheck.h"
#include "world/characters/AnimBoneID.h"
#include "world/characters/IKMode.h"
#include "world/weapons/ProjectileManager.h"
#include "world/weapons/WeaponManager.h"

namespace
{

constexpr const char* weaponFile = "SniperWeapon.JSON";
constexpr const char* partFile = "SniperWeaponPart.JSON";
constexpr const char* bulletSkinFile = "BulletSkinCards.JSON";
constexpr const char* weaponSkinFile = "WeaponSkinCards.JSON";
constexpr const char* projectileFile = "ProjectileDefs.JSON";
constexpr const char* prefabSetFile = "SniperPrefabSets.JSON";
constexpr const char* typeSettingsFile = "SniperWeaponTypeSettings.JSON";
constexpr int mostBlasts = 16; ///< further ones hit nothing

/// A definition has numbers only from its direct base: what stands further up is lost on the way.
template<class Number>
void ExpectInherited(ContentMistakes& mistakes, std::span<const ProjectileDef> all, const ProjectileDef& def, const char* field,
                     Number ProjectileTraits::* number)
{
    // Level 0 is the definition itself and level 1 its direct base. If A is based on B and B on C,
    // and only C has a number, the walk finds it at level 2 and reports that A stays at 0.
    const ProjectileDef* each = &def;
    for (std::size_t level = 0; each && level < all.size(); ++level) { // Bases may lead round a circle.
        if (each->*number != 0) {
            if (level > 1)
                mistakes.Report(field, fmt::format("it is 0, as that of {} only reaches those based on it directly", each->friendlyID));
            return;
        }
        const auto base = std::ranges::find(all, each->baseID, &ProjectileDef::friendlyID);
        // A missing or unknown base ends the walk quietly; CheckProjectiles looks up baseID
        // itself.
        each = each->baseID.empty() || base == all.end() ? nullptr : &*base;
    }
}

/// All projectiles, once they were checked.
std::vector<ProjectileDef> CheckProjectiles(ContentMistakes& mistakes)
{
    mistakes.file = projectileFile;
    std::vector<ProjectileDef> all;
    // The file may be missing. Then the list is empty and there is nothing to go through here.
    if (std::filesystem::exists(mistakes.folder / projectileFile))
        all = FromJsonFile<ZubJson::ListWrapper<ProjectileDef>>(mistakes.folder / projectileFile, {.handWritten = true}).data;
    for (const ProjectileDef& def : all) {
        mistakes.id = def.friendlyID;
        // The record finds itself, too, so a count of 1 is normal. Each one of several with the
        // same id gets the report.
        if (std::ranges::count(all, def.friendlyID, &ProjectileDef::friendlyID) > 1)
            mistakes.Report("friendlyID", "several have it");
        mistakes.Expect(all, "baseID", "projectile", def.baseID, &ProjectileDef::friendlyID);
        // Follows the bases by name; the text gets empty at a definition without a base or at an
        // unknown one. What is left after the walk means a circle: with A on B and B on A, it
        // stops as soon as it's back at A. If the chain runs into a circle that def isn't part of,
        // the limit of all.size() steps ends it.
        std::string_view base = def.baseID;
        for (std::size_t i = 0; i < all.size() && !base.empty() && base != def.friendlyID; ++i) {
            const auto next = std::ranges::find(all, base, &ProjectileDef::friendlyID);
            base = next == all.end() ? std::string_view() : std::string_view(next->baseID);
        }
        if (!base.empty())
            mistakes.Report("baseID", "it leads round a circle");
        ExpectInherited(mistakes, all, def, "bulletLifetime", &ProjectileTraits::bulletLifetime);
        ExpectInherited(mistakes, all, def, "blastDamageCount", &ProjectileTraits::blastDamageCount);
        // These are pointers to text members, so def.*asset reads one name after the other.
        // "PF:spark" is looked up as "spark", and an empty name is allowed.
        for (const auto asset : projectileAssets) {
            const std::string& name = def.*asset;
            if (!name.empty() && !name.starts_with("PF:"))
                mistakes.Report("assets", fmt::format("{} must begin with PF:", name));
            else if (!name.empty())
                mistakes.ExpectAsset("assets", name.substr(3));
        }
        mistakes.ExpectSound("fireSound", def.fireSound);
        mistakes.ExpectSound("hitFleshSound", def.hitFleshSound);
        if (def.blastCount > mostBlasts)
            mistakes.Report("blastCount", fmt::format("more than {} can't hit", mostBlasts));
    }
    return all;
}

const RecordCheck<WeaponPrefabSet> prefabSets(prefabSetFile, [](ContentMistakes& mistakes, const WeaponPrefabSet& set) {
    mistakes.id = set.friendlyID;
    for (const std::string& path : set.GetPrefabPaths())
        mistakes.ExpectAsset("prefab", path);
});

const RecordCheck<WeaponTypeSettings> typeSettings(typeSettingsFile, [](ContentMistakes& mistakes, const WeaponTypeSettings& settings) {
    mistakes.id = settings.friendlyID;
    mistakes.ExpectValueOf<AnimBoneID>("parentBoneID", "bone", settings.parentBoneID);
    mistakes.ExpectValueOf<IKMode>("ikMode", "mode", settings.ikMode);
    // An offset of another length, even an empty one, is reported. The report names the group, not
    // which of the four it is.
    for (const auto* offset :
         {&settings.ikNormalOffset_16_9, &settings.ikNormalOffset_4_3, &settings.ikADSOffset_16_9, &settings.ikADSOffset_4_3})
        if (offset->size() != 3)
            mistakes.Report("offsets", "each needs three numbers");
    for (const auto* pair : {&settings.accuracyAimDriftAngle, &settings.accuracyAimDriftSpeed, &settings.recoilScreenRatio,
                             &settings.recoilInTime, &settings.recoilOutTime, &settings.recoilAimAdjustScreenRatio})
        if (pair->size() != 2)
            mistakes.Report("pairs", "each needs two numbers");
});

/// Each level that a player can reach needs a record of its own.
void CheckPrefabSet(ContentMistakes& mistakes, const WeaponPartCardDefinition& part, std::span<const WeaponPrefabSet> sets)
{
    mistakes.id = part.friendlyID;
    if (part.prefabSet.empty())
        return;
    // Both ends are included: a part that begins at level 1 and whose top rank has level 10 needs
    // ten records.
    for (std::int32_t level = part.level; level <= part.GetTopRank().level; ++level) {
        // It stays outside the lambda because a record without an id belongs to the last id before
        // it. With records "A" at level 1 and "" at level 2, both count for A. So the order of the
        // records matters, and the search starts anew for each level.
        std::string_view id;
        const bool has = std::ranges::any_of(sets, [&](const WeaponPrefabSet& set) {
            if (!set.friendlyID.empty())
                id = set.friendlyID;
            return id == part.prefabSet && set.level == level;
        });
        if (!has)
            mistakes.Report("prefabSet", fmt::format("{} has no level {}", part.prefabSet, level));
    }
}

/// Whoever pays for a level shall see what it brings.
void CheckLevels(ContentMistakes& mistakes, const WeaponPartCardDefinition& part)
{
    // The last rank has no next one, so there is nothing to buy, and GetNext() couldn't be
    // followed below.
    if (!part.GetNext())
        return;
    const WeaponStatID stat = part.GetStatID();
    // Compares the texts that are shown, not the numbers behind them: 10.1 and 10.2 are the same
    // to the player if both appear as 10.
    const auto show = [&](std::int32_t level) { return FormatStatValue(stat, part.GetStat(stat, level), true, false); };
    // The last step leads to the next card's own level: from 1 with the next card at 4, the steps
    // to 2, 3 and 4 are compared.
    for (std::int32_t level = part.level; level < part.GetNext()->level; ++level)
        if (show(level) == show(level + 1))
            mistakes.Report("levelUpID", fmt::format("level {} brings nothing: {} stays", level + 1, show(level)));
}

const ContentCheck weapons([](ContentMistakes& mistakes) {
    const std::vector<ProjectileDef> projectiles = CheckProjectiles(mistakes);
    const auto& settings = mistakes.Read<WeaponTypeSettings>(typeSettingsFile);
    // CheckProjectiles has left the name of its own file here.
    mistakes.file = weaponFile;
    for (const WeaponCardDefinition& weapon : mistakes.content.catalogue.GetAll<WeaponCardDefinition>()) {
        mistakes.id = weapon.friendlyID;
        mistakes.Expect(projectiles, "projectileID", "projectile", weapon.projectileID, &ProjectileDef::friendlyID);
        mistakes.Expect(settings, "weaponTypeSettingsID", "type settings", weapon.weaponTypeSettingsID, &WeaponTypeSettings::friendlyID);
        mistakes.ExpectSound("wpnShotSound", weapon.wpnShotSound);
        for (const std::string& path : weapon.prefabs)
            mistakes.ExpectAsset("prefabs", path);
        // An empty type would ask for the bare prefix as a text.
        if (!weapon.weaponType.empty()) {
            mistakes.ExpectText("TX_WeaponType_" + weapon.weaponType, "weaponType");
            mistakes.ExpectText("TX_WeaponTypePremium_" + weapon.weaponType, "weaponType");
        }
        if (const ThemeManager::Theme theme = ThemeManager::GetWeaponTheme(weapon); theme != ThemeManager::Theme::Unknown) {
            mistakes.ExpectText(ThemeManager::GetWeaponTypePremiumPrefix(theme) + weapon.weaponType, "weaponType");
            mistakes.ExpectText(ThemeManager::GetTextKey_WeaponStat(theme, "Damage"));
        }
        if (!weapon.offer.empty())
            mistakes.ExpectText("TX_WEAPON_Statistic_" + weapon.offer);
        for (const std::string& specialty : weapon.specialties)
            mistakes.ExpectText("TX_WEAPON_Statistic_" + specialty);
    }
    mistakes.file = weaponSkinFile;
    for (const WeaponSkinCardDefinition& skin : mistakes.content.catalogue.GetAll<WeaponSkinCardDefinition>()) {
        mistakes.id = skin.friendlyID;
        mistakes.ExpectAsset("skinImage", skin.skinImage + ".json");
    }
    mistakes.file = bulletSkinFile;
    for (const BulletSkinCardDefinition& skin : mistakes.content.catalogue.GetAll<BulletSkinCardDefinition>()) {
        mistakes.id = skin.friendlyID;
        mistakes.Expect(projectiles, "projectileID", "projectile", skin.projectileID, &ProjectileDef::friendlyID);
        // An unknown projectile has just been looked up by Expect, so it's passed over here.
        // "projectileNone" may do without a bulletKillShot.
        const auto bullet = std::ranges::find(projectiles, skin.projectileID, &ProjectileDef::friendlyID);
        if (bullet != projectiles.end() && bullet->bulletKillShot.empty() && bullet->friendlyID != "projectileNone")
            mistakes.Report("projectileID",
                            fmt::format("{} has no bulletKillShot, so there is nothing to see when it's won", bullet->friendlyID));
    }
    const auto& sets = mistakes.Read<WeaponPrefabSet>(prefabSetFile);
    mistakes.file = partFile;
    for (const WeaponPartCardDefinition& part : mistakes.content.catalogue.GetAll<WeaponPartCardDefinition>()) {
        // This must come first: it sets mistakes.id even for a part without a prefab set, and
        // CheckLevels and the lines after it rely on that.
        CheckPrefabSet(mistakes, part, sets);
        CheckLevels(mistakes, part);
        mistakes.ExpectText("TX_WeaponPart_" + part.wpart, "wpart");
        mistakes.ExpectText(fmt::format("TX_WeaponPart_{}_longdesc", part.wpart), "wpart");
        mistakes.ExpectSound("prtShotSound", part.prtShotSound);
    }
});

} // namespace
