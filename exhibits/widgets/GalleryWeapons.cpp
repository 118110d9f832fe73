/*
 * Fills the widgets that describe weapons, with invented values for statistics and progress and
 * with real definitions for the weapons themselves. Everything happens in one pass without
 * handlers. Widgets are picked by fixed index, so each list must be long enough for the samples
 * written here.
 */
#include "exhibits/widgets/GalleryWeapons.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV3.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "frontend/armory/XUIPanelArmoryStat.h"
#include "frontend/armory/XUIPanelWeapon.h"
#include "frontend/armory/XUIPanelWeaponInfo.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/armory/XUIWeaponPartProgressBars.h"

Task<> GalleryPageWeapons::PopulateAsync()
{
    using enum CriteriaPanelData::State;

    // The samples differ only in their data, so the remaining arguments are the same for each row.
    const auto showRow = [&](std::size_t row, const CriteriaPanelData& data) { rows[row]->Show(data, 0, "", nullptr); };
    showRow(0, {.statID = WeaponStatID::Damage, .statValue = 148, .state = Required, .currentLevel = 2, .numUpgrades = 2});
    showRow(1, {.statID = WeaponStatID::Stability, .statValue = 0.62f, .state = Suggested, .currentLevel = 3, .numUpgrades = 1});
    // Fields left out keep their defaults: this row names no upgrades, and only the next one gives
    // a following value, 6 after 5.
    showRow(2, {.statID = WeaponStatID::Range, .statValue = 250, .state = Met, .currentLevel = 5});
    showRow(3, {.statID = WeaponStatID::Mag, .statValue = 5, .statValueNext = 6, .state = Met});
    // i moves on only when a definition is found, so a missing weapon leaves no gap: the next one
    // found takes its place.
    for (std::size_t i = 0; const char* id : {"weaponRifle", "weaponRifleHeavy"})
        if (const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(id)) {
            infos[i]->Populate(*weapon);
            cards[i]->Populate(*weapon);
            // The increment in the index takes effect before the argument is evaluated, as C++17
            // orders it. The first card found therefore sees i as 1 and is selected; the second
            // sees 2 and isn't.
            cards[i++]->SetSelected(i == 1);
        }
    // Uses the overload with plain text, for an entry without a definition. It needs a third
    // panel, or it would overwrite the second weapon.
    infos.back()->Populate("A surprise", "From region 3");
    signs[0]->ShowWeaponType("shotgun", true);
    signs[1]->Show({.weaponStat = WeaponStatID::Zoom}, false);
    bars[0]->Show({.level = 3, .highlightNext = true});
    bars[1]->Show({.level = 1, .indicatorLevel = 4, .state = Required});
    bars[2]->Show({.level = 2, .indicatorLevel = 3, .state = Suggested});
    tiles[0]->ShowTitle("Range");
    tiles[0]->SetValues("150m", "200m");
    tiles[0]->ShowState(Required);
    tiles[0]->ShowProgress(1, 3);
    tiles[1]->ShowTitle("Zoom");
    tiles[1]->SetValues("4×", "4×");
    tiles[1]->ShowProgress(5, -1);
    wallPanel->Populate({.weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifle"), .isSelected = true});
    co_return;
}

#include "exhibits/widgets/GalleryWeapons.described.h"
