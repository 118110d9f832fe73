/*
 * Fills full-size cards, captions and specialty rows with fixed samples that differ in the form of
 * their input: plain IDs, an ID with a suffix after a colon, or free text. Elements are reached by
 * unchecked index, so the page needs at least three cards, four captions and two specialties.
 */
#include "exhibits/widgets/GalleryLargeCards.h"

#include "cards/CardDefinitionManager.h"
#include "cards/FriendlyIDData.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "frontend/cards/XUICardInfoTypeA.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"

Task<> GalleryPageLargeCards::PopulateAsync()
{
    constexpr auto silent = XUIFullScreenCard::Usage::Unknown;

    cards[0]->Populate("perkFocus_3_0", silent);
    cards[0]->ShowEquipped();
    cards[0]->ShowRank(3, 5);
    cards[1]->Populate(FriendlyIDData("squadMila_1_0:4"), silent);
    cards[2]->Populate("weaponRifleHeavy", silent);

    captions[0]->Populate("perkFocus_3_0:4");
    captions[1]->Populate("commodityCash:1250");
    captions[2]->Populate("weaponRifleHeavy");
    captions[3]->PopulateAsText("A surprise", "From region 3");

    // Both specialty rows refer to this one weapon and differ in the specialty and the flag.
    const auto* rifle = CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifleBadger");
    specialties[0]->PopulateSpecialty("RobotDamage", rifle, true);
    specialties[1]->PopulateSpecialty("PvPTrophies", rifle, false);
    co_return;
}

#include "exhibits/widgets/GalleryLargeCards.described.h"
