/*
 * Fills the panel between rounds from the match's two profiles, then plays its intro or outro.
 * Populate_1v1_BestOf3 gives each board its player and score and sets the markers, while
 * ShowIntro, ShowOutro and Hide control the timeline and the visibility of the whole element. The
 * previous kill counts outlive a round, so that a marker flashes only when it is newly won.
 */
#include "pvp/hud/XUIInGamePvPRound.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardNames.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "core/EnumHelper.h"
#include "engine/NumberText.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/lobby/SeatLook.h"
#include "pvp/match/PVPMatch.h"
#include "timeline/TimelineController.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/players/XUIPanelPlayerInfo.h"

using enum UIElement::VisibilityType;

// ---- A player

void XUIMatchBoard::Populate(const MetaPvPProfile& profile, int score)
{
    uiBorderTeam->SetVertexColour(profile.IsMe() ? UIPalette::cArenaPlr1 : UIPalette::cArenaEnm1);
    infoUI->Populate(GetPlayerInfo(profile));
    uiTextBlockScore->SetText(ToText(score));
    ShowWeapon(GetWeaponID(profile));
}

void XUIMatchBoard::ShowWeapon(const std::string& weaponID)
{
    // The same weapon isn't loaded again. An empty ID always goes on, because shownWeapon starts
    // empty too and the texts and picture must still be cleared the first time.
    if (std::exchange(shownWeapon, weaponID) == weaponID && !weaponID.empty())
        return;
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weaponID);
    uiTextBlockWeapon->SetText(weapon ? TextManager::Msg(GetNameKey(*weapon)) : "");
    uiTextBlockRarity->SetText(
        weapon ? TextManager::Msg(fmt::format(
                     "TX_RARITY_{}", EnumHelper::EnumName(CardDefinitionManager::GetCatalogue().GetRarity(weaponID, CardRarity::Common))))
               : "");
    picture.LoadFromPath(weapon ? weapon->cardIcon : "");
}

// ---- The round

void XUIInGamePvPRound::Populate_1v1_BestOf3(const PVPMatch& match)
{
    const MetaPvPProfile *me = match.MyProfile(), *opponent = match.OpponentProfile1v1();
    // Without both profiles the panel keeps what it showed before.
    if (!me || !opponent)
        return;
    const int round = match.UIMatchRound();
    // Counts left from an earlier match would otherwise keep the first new markers from flashing.
    if (round == 1)
        previousKillsLeft = previousKillsRight = 0;
    // A player's score is the number of deaths of the other one.
    boardPlayerInfo->Populate(*me, opponent->deaths);
    boardOpponentInfo->Populate(*opponent, me->deaths);
    const auto nameRound = [](int number) { return TextManager::Msg("TX_PVP_Round", {{"<NUM>", ToText(number)}}); };
    uiTextBlockRoundType->SetText(match.Definition()->ResolvedModeTitle());
    uiTextBlockModeInfo->SetText(match.Definition()->ResolvedRoundHUDInfo());
    uiTextBlockRoundNumber->SetText(match.FinalRound() ? TextManager::Msg("TX_PVP_FinalRound") : nameRound(round));
    uiTextBlockPrevRoundNumber->SetText(round == 1 ? "" : nameRound(round - 1));
    // ShowMarkers only turns markers on, so all are hidden first. The timeline also goes back to
    // its default before a new range may play.
    for (UIImage* marker : uiImagesScoreMarkers)
        marker->SetVisibility(Hidden);
    timelineScoreMarkers->PlayRange("Default", true);
    ShowMarkers(opponent->deaths, previousKillsLeft, true);
    ShowMarkers(me->deaths, previousKillsRight, false);
}

// With three markers, two wins of the player take indices 0 and 1, and one win of the opponent
// takes index 2. Wins beyond the number of markers are not drawn.
void XUIInGamePvPRound::ShowMarkers(int count, int& previousCount, bool isPlayer)
{
    const std::string sprite = isPlayer ? "Alpha_Win" : "Alpha_Lose";
    const int length = static_cast<int>(uiImagesScoreMarkers.size());
    for (int i = 0; i < std::min(count, length); ++i) {
        const int index = isPlayer ? i : length - 1 - i;
        UIImage& marker = *uiImagesScoreMarkers[static_cast<std::size_t>(index)];
        // The atlas is set before the sprite that is looked up in it. If none has the sprite, the
        // marker keeps its atlas.
        if (UIAtlas* atlas = UIAtlas::FindWithSprite(sprite))
            marker.SetAtlas(atlas);
        marker.SetAtlasSprite(sprite);
        marker.SetVertexColour(isPlayer ? UIPalette::cGain : UIPalette::cLoss);
        marker.SetVisibility(Visible);
        // Only the newest marker plays its range. Raising previousCount, which refers to the
        // caller's field, keeps it from flashing again when the panel is filled twice with the
        // same score.
        if (i == count - 1 && previousCount < count) {
            timelineScoreMarkers->PlayRange(fmt::format("Range_{}", index), true);
            previousCount = count;
        }
    }
}

void XUIInGamePvPRound::ShowIntro(const PVPMatch& match)
{
    timelineRound->PlayRange("Intro", true);
    timelineRoundTypeHighlight->PlayRange(match.UIMatchRound() == 1 ? "Intro" : "Show", true);
    // The widget's own element is switched, so its scene object must have a UIElement.
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIInGamePvPRound::ShowOutro()
{
    timelineRound->PlayRange("Outro", true);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Visible);
}

void XUIInGamePvPRound::Hide()
{
    timelineRound->PlayRange("Default", true);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Hidden);
}

void XUIInGamePvPRound::ShowWaitingForOpponent(bool show)
{
    uiElementWaitingForOpponent->SetVisibility(show ? Visible : Hidden);
}

// This follows the element's visibility, not the timeline. ShowOutro turns it on as well, so the
// panel counts as showing during the outro, and Hide turns it off.
bool XUIInGamePvPRound::IsShowing() const
{
    return GetSceneObject().RequireComponent<UIElement>().GetVisibility() == Visible;
}

#include "pvp/hud/XUIInGamePvPRound.described.h"
