/*
 * Fills the panel of one participant in an arena match, either from the player's own profile and
 * loadout or from an opponent's data, and later adds his place and points. The panel starts hidden
 * and populating it doesn't reveal it, so its user has to call Show as well. The glowing text
 * further down also starts hidden, but its Show sets text, colour and visibility together.
 */
#include "frontend/arena/XUICharacterArena.h"

#include "cards/HeroExperience.h"
#include "cards/LeagueManager.h"
#include "cards/MissionWords.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "frontend/arena/ArenaRows.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/players/ProfileIconManager.h"
#include "ui/widgets/players/XUIPanelNameStatus.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"
#include "ui/widgets/players/XUIPanelPlayerWeapon.h"
#include "ui/widgets/players/XUIProfileIcon.h"

using enum UIElement::VisibilityType;

void XUICharacterArena::WhenBound()
{
    profileIconUI->ShowBackground(false);
    Hide();
}

void XUICharacterArena::Show()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUICharacterArena::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

void XUICharacterArena::PopulateForPlayer(const std::string& weaponType)
{
    constexpr std::string_view arena = MissionWords::arenaMissionType;

    const ProfileManager& player = *ProfileManager::Instance();
    // A player without a league is shown with index 0.
    const LeagueItem* league = LeagueManager::GetPlayerLeague();
    infoUI->Populate({.name = player.GetPlayerName(),
                      .cartel = (*SocialServices::playerCartel)(),
                      .crowns = GetCrowns(player.MiscCards()),
                      .league = league ? league->index : 0,
                      .xp = GetHeroXP()});
    if (weaponUI)
        weaponUI->Populate(GetEquippedLocalWeaponByType(arena, weaponType));
    // His icon follows the squad card in his arena loadout, whereas an opponent's comes ready in
    // his data.
    profileIconUI->Show(ProfileIconManager::BuildCodex(GetLoadoutCard(arena, CardStore::SquadCardType).get()));
}

void XUICharacterArena::Populate(const MetaArenaScores& opponent)
{
    // The cartel's name alone decides whether he has one; an icon without a name still gives the
    // state None. An opponent without a name of his own gets question marks.
    const bool hasCartel = !opponent.cartelName.text.empty();
    infoUI->Populate({.name = opponent.name.text.empty() ? "????????" : opponent.name.text,
                      .cartel = PlayerCartel{.state = hasCartel ? PlayerCartel::State::Known : PlayerCartel::State::None,
                                             .name = opponent.cartelName.text,
                                             .iconCodex = opponent.cartelIcon},
                      .league = opponent.league,
                      .xp = opponent.xp});
    if (weaponUI)
        weaponUI->Populate(opponent.weapon);
    profileIconUI->Show(opponent.headPack);
}

void XUICharacterArena::SetScoreBackground(Color colour)
{
    constexpr float bright = 0.6f;
    SafeUI::SetColour(uiBorderArenaScore, colour);
    // Only the green part is taken as the measure of brightness. A ground with green 0.8 gets cBk,
    // while one with exactly 0.6 still gets cW. Without a score text, the colour goes to the
    // player's name instead, if its panel is found.
    const Color ink = colour.g > bright ? UIPalette::cBk : UIPalette::cW;
    if (uiTextBlockArenaScore) {
        uiTextBlockArenaScore->SetFontColour(ink);
        return;
    }
    if (auto* name = infoUI->GetSceneObject().GetComponentInChildren<XUIPanelNameStatus>(true)) // It's what stands on it.
        name->SetNameColour(ink);
}

void XUICharacterArena::ShowScore(int rank)
{
    SafeUI::SetText(uiTextBlockArenaScore, GetArenaRankText(rank));
}

void XUICharacterArena::ShowPoints(int points)
{
    SafeUI::SetText(uiTextBlockPoints, FormatNumber(points));
}

void XUIGlowText::Show(std::int64_t value, Color colour)
{
    // The number is formatted and passed to the overload for strings, so both ways set the colour
    // and make the text visible.
    Show(FormatNumber(value), colour);
}

void XUIGlowText::Show(const std::string& value, Color colour)
{
    uiTextBlockText->SetText(value);
    uiTextBlockText->SetFontColour(colour);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIGlowText::ShowBorder(bool show)
{
    // Show and this don't affect each other: a border keeps its state when the text changes, so it
    // has to be switched separately.
    SafeUI::SetVisibility(uiBorderGround, show ? Visible : Hidden);
}

void XUIGlowText::Hide()
{
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

#include "frontend/arena/XUICharacterArena.described.h"
