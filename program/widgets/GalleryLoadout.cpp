/*
 * Shows the loadout widgets in the gallery with a made-up player. On focus it gives him cards,
 * then fills the widgets for a rifle mission; losing focus cleans up the whole loadout, but the
 * cards stay.
 */
#include "program/widgets/GalleryLoadout.h"

#include "frontend/loadout/XUIPanelLoadout.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"

namespace
{

/// Nobody has logged in here.
void GiveCards()
{
    ProfileManager& player = *ProfileManager::Instance();
    // This card marks that the rest has been given, so coming back to the page adds nothing twice.
    if (player.HasCard("equipSquadStory"))
        return;
    for (const char* id : {"weaponRifle", "weaponRifleKestrel", "squadMila_1_0", "squadOtto_1_0", "perkCalm_1_0", "perkBounty_1_0"})
        player.AddCard(MetaCard{.fID = id, .iID = MetaID(id), .value = 1});
    player.AddCard(MetaCard{.fID = "commodityGearPts", .iID = MetaID("points"), .value = 160});
    player.AddCard(
        MetaCard{.fID = "equipSquadStory", .iID = MetaID("squad"), .assignedIIDs = {MetaID("squadMila_1_0"), MetaID("squadOtto_1_0")}});
    player.AddCard(
        MetaCard{.fID = "equipPerkStory", .iID = MetaID("perks"), .assignedIIDs = {MetaID("perkCalm_1_0"), MetaID("perkBounty_1_0")}});
    // The ids assigned here must be made from the same text as those of the cards above. The plain
    // rifle is owned but not equipped.
    player.AddCard(MetaCard{.fID = "equipWeaponStory", .iID = MetaID("weapons"), .assignedIIDs = {MetaID("weaponRifleKestrel")}});
}

} // namespace

void GalleryPageLoadout::OnGainFocus()
{
    GiveCards();
    const auto rifle = std::make_shared<MissionWeaponSpec>();
    rifle->type = "rifle";
    wholeLoadout->Populate({.missionType = "rifle", .requiredStats = rifle});
    player->Populate("rifle");
    partner->Populate("rifle");
    // The array weapons needs at least three entries, or at() throws.
    for (std::size_t i = 0; const char* missionType : {"arena", "pvp", "rifle"})
        weapons.at(i++)->Populate(missionType, "rifle");
}

void GalleryPageLoadout::OnLoseFocus()
{
    wholeLoadout->CleanUp();
}

#include "program/widgets/GalleryLoadout.described.h"
