/*
 * Fills the board of one seat, either from a profile or for the local player, and shows or hides
 * it as a whole. Filling and showing are separate: neither Populate nor PopulateScore changes what
 * is visible.
 */
#include "frontend/pvp/XUICharacterPvP.h"

#include "cards/MissionWords.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "pvp/lobby/MetaPvP.h"
#include "pvp/lobby/SeatLook.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIPanelPlayerWeapon.h"

using enum UIElement::VisibilityType;

void XUICharacterPvP::PopulateForPlayer(const std::string& weaponType)
{
    // Clears the ID that an earlier Populate may have left, so that the board no longer passes for
    // that player.
    profileID = {};
    weaponUI->Populate(GetEquippedLocalWeaponByType(MissionWords::pvpMissionType, weaponType));
}

void XUICharacterPvP::Populate(const MetaPvPProfile& profile)
{
    profileID = profile.profileID;
    infoUI->Populate(GetPlayerInfo(profile));
    weaponUI->Populate(GetWeaponID(profile));
}

void XUICharacterPvP::PopulateScore(std::int64_t score)
{
    uiTextBlockPvPScore->SetText(FormatNumber(score));
}

void XUICharacterPvP::Show(bool showScore)
{
    // Only the score's visibility is set here, its number comes from PopulateScore.
    uiElementPvPScore->SetVisibility(showScore ? Visible : Collapsed);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUICharacterPvP::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

#include "frontend/pvp/XUICharacterPvP.described.h"
