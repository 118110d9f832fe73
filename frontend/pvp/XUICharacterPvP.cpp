#include "frontend/pvp/XUICharacterPvP.h"

#include "cards/LeagueManager.h"
#include "cards/MissionWords.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "pvp/lobby/MetaPvP.h"
#include "ui/framework/element/UIElement.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIPanelPlayerWeapon.h"

using enum UIElement::VisibilityType;

void XUICharacterPvP::PopulateForPlayer(const std::string& weaponType)
{
    profileID = {};
    weaponUI->Populate(GetEquippedLocalWeaponByType(MissionWords::pvpMissionType, weaponType));
}

void XUICharacterPvP::Populate(const MetaPvPProfile& profile)
{
    const LeagueItem* league = LeagueManager::GetFromTrophyCount(profile.trophy);
    const std::string cartel = profile.CartelName();
    profileID = profile.profileID;
    infoUI->Populate({.name = profile.ClientName(),
                      .cartel = PlayerCartel{.state = cartel.empty() ? PlayerCartel::State::None : PlayerCartel::State::Known,
                                             .name = cartel,
                                             .iconCodex = profile.cartelIcon},
                      .crowns = profile.IsBot() ? std::vector<CrownItem>() : GetCrowns(static_cast<std::uint64_t>(profile.crownBits)),
                      .league = league ? league->index : 0,
                      .xp = profile.xp});
    weaponUI->Populate(profile.ClientWeaponID());
}

void XUICharacterPvP::PopulateScore(std::int64_t score)
{
    uiTextBlockPvPScore->SetText(FormatNumber(score));
}

void XUICharacterPvP::Show(bool showScore)
{
    uiElementPvPScore->SetVisibility(showScore ? Visible : Collapsed);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUICharacterPvP::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

#include "frontend/pvp/XUICharacterPvP.described.h"
