/*
 * Populates the loadout panels for sample missions each time the page gains focus, and cleans up
 * the whole loadout when focus goes, so the two methods work as a pair.
 */
#include "exhibits/widgets/GalleryLoadout.h"

#include "frontend/loadout/XUIPanelLoadout.h"
#include "missions/data/MissionWeaponSpec.h"

void GalleryPageLoadout::OnGainFocus()
{
    const auto rifle = std::make_shared<MissionWeaponSpec>();
    rifle->type = "rifle";
    wholeLoadout->Populate({.missionType = "rifle", .requiredStats = rifle});
    player->Populate("rifle");
    partner->Populate("rifle");
    // The index advances with the mission types; fewer than three weapon panels would make at()
    // throw.
    for (std::size_t i = 0; const char* missionType : {"arena", "pvp", "rifle"})
        weapons.at(i++)->Populate(missionType, "rifle");
}

void GalleryPageLoadout::OnLoseFocus()
{
    wholeLoadout->CleanUp();
}

#include "exhibits/widgets/GalleryLoadout.described.h"
