/*
 * Fills counters, icons, weapons and player rows with samples. The last of the totals is the live
 * one: it gets a source that reads points from this page, and Earn, bound to the button, only
 * raises that number.
 */
#include "exhibits/widgets/GalleryPlayers.h"

#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/ProfileIconManager.h"
#include "ui/widgets/players/XUICommodityTotal.h"
#include "ui/widgets/players/XUICommodityXP.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIPanelPlayerWeapon.h"
#include "ui/widgets/players/XUIProfileIcon.h"
#include "ui/widgets/players/XUITopStripEnergy.h"

Task<> GalleryPagePlayers::PopulateAsync()
{
    // One commodity for each energy strip; a fourth strip would make at() throw.
    constexpr std::array commodities{"commodityEnergy", "commodityEventEnergy", "commodityPvPEnergy"};
    for (std::size_t i = 0; i < energies.size(); ++i) {
        energies[i]->Show(commodities.at(i));
        energies[i]->button->RemoveEventHandlers(); // They would be explained by dialogs, which only menus have.
    }
    // The source reads points whenever it is called, so it gives 12,450 at first and 13,450 after
    // one click. totals must not be empty.
    totals.back()->SetSource(Bind(this, [](const GalleryPagePlayers& self) { return self.points; }));
    buttonEarn->WhenClicked(Bind<&GalleryPagePlayers::Earn>(this));

    for (std::size_t i = 0; i < profileIcons.size(); ++i)
        profileIcons[i]->Show(ProfileIconManager::BuildCodex(int(i), int(i) + 1));
    playerWeapons.at(0)->Populate("weaponRifle");
    playerWeapons.at(1)->Populate("weaponRifleHeavy");

    // Each entry sets only the fields it is meant to show and leaves the others at their defaults.
    const PlayerInfo players[] = {
        {.name = "Ben <C:R>", .cartel = PlayerCartel{PlayerCartel::State::Known, "The Millers"}, .league = 1, .xp = 400, .isVIP = true},
        {.name = "Otto", .cartelRank = MetaCartelRank::Elder, .league = 3, .xp = 2000},
        {.name = "Jun", .cartel = PlayerCartel(), .hasBlackSpot = true},
        {.name = "Tolvo", .isHouse = true},
    };
    // Shifted by one because the first row isn't filled here: Tolvo, at index 3, goes to row 4.
    // Five rows are therefore needed, or at() throws.
    for (std::size_t i = 0; i < std::size(players); ++i)
        playerInfos.at(i + 1)->Populate(players[i]);
    co_return;
}

void GalleryPagePlayers::Earn()
{
    points += 1000;
}

#include "exhibits/widgets/GalleryPlayers.described.h"
