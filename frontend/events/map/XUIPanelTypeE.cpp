/*
 * Runs a panel with two contents laid over each other: the default one, and a score that fades in
 * by turns. WhenBound has to come first, since it binds the pictures and captures the alpha states
 * that the fades use. Either ShowScores starts a cycle through BeginCycle; EachFrame then counts
 * scoreTimer down, lets ShowNextScore pick the turn and calls ShowScore again each frame until the
 * highscore is known. Turn 0 stands for the default content, so scoreTurn is one above the index
 * in scoreBoards. Energy has a timer of its own, and progress gives way to a hunt for hidden
 * targets.
 */
#include "frontend/events/map/XUIPanelTypeE.h"

#include "cards/CardDefinitionManager.h"
#include "cards/LeagueManager.h"
#include "cards/StarBarManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "engine/Time.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/boards/LeaderboardItem.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/XUICartelIcon.h"
#include "frontend/chat/XUIBragButton.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/screen/EventBar.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// In sprites of any atlas.
void ShowSprite(UIImage& image, const std::string& sprite)
{
    // Collapsed rather than Hidden, so that an image without a sprite leaves no gap in the layout.
    image.SetVisibility(sprite.empty() ? Collapsed : Visible);
    SafeUI::SetSprite(&image, sprite);
}

/// That whose targets the panel counts, or null. One of cartels only if any member can take part, whenever he has come.
LiveEvent FindHunt()
{
    LiveEvent hunt = FindHiddenTargetEvent();
    return hunt && (hunt->cat == LeaderboardCategory::Personal || hunt->clanHop) ? hunt : nullptr;
}

} // namespace

void XUIPanelTypeE::WhenBound()
{
    XUIPanelNotifying::WhenBound();
    picture->Bind(*uiImageMain, *uiImageMainPrevious);
    imageLoaderOverlay.Bind(uiImageMainOverlay, true);
    alphaDefault.Capture(uiElementContentDefault->GetSceneObject());
    alphaScore.Capture(uiElementContentScore->GetSceneObject());
    // IsScoreShown goes by this visibility, so the first ShowScore finds no score on view and
    // fades it in.
    uiElementContentScore->SetVisibility(Hidden);
    HideProgress();
    ShowZone(-1);
    ShowInfoImage("");
    SetFooter("");
}

// ---- Texts and pictures

void XUIPanelTypeE::SetTitle(const std::string& text)
{
    uiTextBlockTitle->SetText(text);
    uiTextBlockTitleOverlay->SetText(text);
}

void XUIPanelTypeE::ShowInfo(const std::string& text)
{
    uiTextBlockInfo->SetText(text);
}

void XUIPanelTypeE::ShowInfoImage(const std::string& sprite)
{
    ShowSprite(*uiImageInfo, sprite);
}

void XUIPanelTypeE::ShowZone(int regionIndex)
{
    // Regions are shown from 1, so index 0 reads as 1. For -1 the text is still set, but it isn't
    // seen because the block is collapsed.
    uiTextBlockZone->SetVisibility(regionIndex < 0 ? Collapsed : Visible);
    uiTextBlockZone->SetText(TextManager::Msg("TX_MISSION_Region_ShortSingle", {{"<MIN>", FormatNumber(regionIndex + 1)}}));
}

void XUIPanelTypeE::SetFooter(const std::string& text)
{
    uiTextBlockFooter->SetText(text);
    uiTextBlockFooter->SetVisibility(text.empty() ? Collapsed : Visible);
}

void XUIPanelTypeE::ColourImage(bool showAsGreyed)
{
    // Both pictures get the colour, since either can be on view during a crossfade. SetRGB starts
    // from the colour each one has, so that its alpha isn't lost.
    for (UIImage* image : {uiImageMain.Get(), uiImageMainPrevious.Get()})
        if (image)
            image->SetVertexColour(SetRGB(image->GetVertexColour(), showAsGreyed ? colourOff : Color::white));
}

void XUIPanelTypeE::ShowOverlayImage(const std::string& path, const std::string& fallback)
{
    imageLoaderOverlay.LoadFromPath(path, {}, fallback);
}

// Also runs when the panel is destroyed. The fade is cancelled before the alphas go back to 1, or
// its next step would overwrite them.
void XUIPanelTypeE::CleanUp()
{
    fade.Cancel();
    alphaDefault.SetAlpha(1);
    alphaScore.SetAlpha(1);
    imageLoaderOverlay.CleanUp();
    picture->CleanUp();
    if (imageProgress)
        imageProgress->CleanUp();
}

// ---- Energy

void XUIPanelTypeE::PopulateEnergy(const std::string& commodity, bool showAsGreyed)
{
    // An unknown commodity returns before anything is changed, so the one set earlier goes on
    // being counted.
    const auto* definition = CardDefinitionManager::CardDefinition<CommodityCardDefinition>(commodity);
    if (!definition)
        return;
    // Has to be set before ShowEnergy, which reads it. Once it isn't empty, EachFrame keeps the
    // amount up to date; the cap is written only here.
    energyCommodity = commodity;
    const Color colour = ConvertArrayToColour(definition->colour).value_or(Color::white);
    uiTextBlockFooterEnergyValue->SetFontColour(showAsGreyed ? SetToGrey(colour) : colour);
    uiTextBlockFooterEnergyTotal->SetText(TextManager::Msg("TX_ENERGY_CapAndDivider", {{"<VALUE>", FormatNumber(definition->produceCap)}}));
    ShowSprite(*uiImageFooterEnergy, showAsGreyed ? "MET_Stamina_Empty" : "MET_" + commodity);
    ShowEnergy();
}

void XUIPanelTypeE::ShowEnergy()
{
    // EachFrame counts this down, so the amount is read about once a second and not in every
    // frame.
    energyMonitorTimer = 1;
    const float amount = ProfileManager::Instance()->CommodityProduction(energyCommodity);
    // Rounded down, so that a unit still being produced doesn't count: 7.9 shows as 7.
    uiTextBlockFooterEnergyValue->SetText(FormatNumber(static_cast<std::int64_t>(std::floor(amount))));
}

// ---- Progress

void XUIPanelTypeE::ShowProgress(const std::string& text, const std::string& sprite, bool showAsGreyed)
{
    // A hunt replaces both the text and the sprite that the caller gave; only the grey look is
    // still the caller's choice.
    const LiveEvent hunt = FindHunt();
    std::string shownText = text, shownSprite = sprite;
    if (hunt) {
        const EventBar bar = GetEventBar(*hunt);
        const StarBarManager::Rewards* rewards = StarBarManager::GetForRegion(bar.usage, bar.region);
        // The stars of the last reward serve as the total. With 3 targets found and a last reward
        // at 10 the text is "3/10"; without rewards the total is 0.
        const std::int32_t total = rewards && !rewards->empty() ? rewards->back().stars : 0;
        shownText = fmt::format("{}/{}", GetFoundTargets(*hunt).size(), total);
        shownSprite = hunt->GetTrackedCommodityAtlasSprite(false);
    }
    uiTextBlockProgress->SetText(shownText);
    uiTextBlockProgress->SetFontColour(showAsGreyed ? UIPalette::cGyM : UIPalette::cGyL);
    UIImage& image = *imageProgress->GetImage();
    // Gives back the picture shown before, as this can be called many times over the life of the
    // panel.
    imageProgress->CleanUp();
    image.SetVisibility(shownSprite.empty() ? Collapsed : Visible);
    imageProgress->Show(shownSprite, hunt ? "MenuMode_MissionSelect:HiddenTargetImage" : "");
    image.SetVertexColour(showAsGreyed ? colourOff : Color::white);
    uiElementProgress->SetVisibility(Visible);
}

void XUIPanelTypeE::HideProgress()
{
    // Hidden and not Collapsed, so the rest of the layout keeps its place.
    uiElementProgress->SetVisibility(Hidden);
}

// ---- The best

void XUIPanelTypeE::ShowScores(std::shared_ptr<const MatchDefinition> match)
{
    // The same match again leaves the cycle alone, so a caller may repeat this without setting the
    // timer back. Null while boards take turns also ends here, and they go on.
    if (match == scoreMatch)
        return;
    scoreMatch = std::move(match);
    // A match and boards exclude each other, and ShowScore prefers the match. If null replaces a
    // match, scoreBoards is already empty, so the count becomes 0 and the cycle stops.
    if (scoreMatch)
        scoreBoards.clear();
    BeginCycle(scoreMatch ? 1 : scoreBoards.size());
}

void XUIPanelTypeE::ShowScores(std::vector<std::string> boards)
{
    if (boards.empty())
        return;
    // Without this ShowScore would go on showing the match. Unlike a repeated match, a repeated
    // list starts the cycle anew.
    scoreMatch = nullptr;
    scoreBoards = std::move(boards);
    BeginCycle(scoreBoards.size());
}

// Starts at turn 0 with the default content's time. Dropping a pending score matters: ShowScore
// uses scoreTurn - 1 as an index, which would wrap around at turn 0. A count of 0 keeps EachFrame
// from ever moving on.
void XUIPanelTypeE::BeginCycle(std::size_t count)
{
    scoreCount = count;
    scoreTurn = 0;
    isScorePending = false;
    scoreTimer = static_cast<float>(MetaConstsManager::metaConsts->uiMainMenuPanelTimer_Default);
}

void XUIPanelTypeE::EachFrame()
{
    if (!energyCommodity.empty() && (energyMonitorTimer -= Time::unscaledDelta) < 0)
        ShowEnergy();
    // The timer is reduced inside the condition, after the other checks, so it stands still while
    // the UI waits for the server.
    if (scoreCount > 0 && !UIHelper::IsWaitingForServer() && (scoreTimer -= Time::unscaledDelta) <= 0)
        ShowNextScore();
    // Comes after ShowNextScore, so a highscore that is already known shows in the same frame. The
    // timer runs on meanwhile, and a score that arrives late is on view for a shorter time.
    if (isScorePending)
        isScorePending = !ShowScore();
}

void XUIPanelTypeE::ShowNextScore()
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // There is one turn more than there are scores. With two boards the turns go 0, 1, 2, 0, where
    // 1 is scoreBoards[0] and 2 is scoreBoards[1].
    scoreTurn = (scoreTurn + 1) % (scoreCount + 1);
    scoreTimer = static_cast<float>(scoreTurn > 0 ? consts.uiMainMenuPanelTimer_Score : consts.uiMainMenuPanelTimer_Default);
    isScorePending = scoreTurn > 0;
    if (scoreTurn == 0)
        HideScore(false);
}

bool XUIPanelTypeE::ShowScore()
{
    const auto board = scoreMatch ? nullptr : LeaderboardItem::Find(scoreBoards[scoreTurn - 1]);
    const Highscore best = scoreMatch ? GetHighscore_Arena(*scoreMatch) : board ? GetHighscore_Leaderboard(board->code) : nullptr;
    // Nothing has been touched so far, so until the score is known the panel keeps what it showed
    // before, be it the default content or the previous board.
    if (!best)
        return false;
    const bool isOfCartels = board && board->cat == LeaderboardCategory::Cartel;
    uiTextBlockScorePrompt->SetText(TextManager::Msg(scoreMatch    ? "TX_MAINMENU_ScorePanel_Title_TopScore"
                                                     : isOfCartels ? "TX_MAINMENU_ScorePanel_Title_TopCartel"
                                                                   : "TX_MAINMENU_ScorePanel_Title_TopPlayer"));
    uiTextBlockScoreValue->SetText(FormatNumber(best->value));
    // A match has no board and so no commodity; the empty sprite collapses the image.
    ShowSprite(*uiImageScoreValue, board ? GetCommodityAtlasSprite(board->commodity) : "");
    if (board)
        uiImageScoreValue->SetVertexColour(GetCommodityImageColour(board->commodity, true, false));
    if (isOfCartels)
        ShowCartel(*best);
    else
        ShowPlayer(*best);
    // From one board to the next only the texts change; the fade is just for coming from the
    // default content.
    if (!IsScoreShown())
        Fade(true);
    return true;
}

// Uses the same widgets as ShowPlayer, so each of the two must set or hide all that the other may
// have left, here the league shield and the brag button.
void XUIPanelTypeE::ShowCartel(const MetaLBSlot& best)
{
    const std::string most = FormatNumber(MetaConstsManager::metaConsts->cartelMaxMembers);
    uiTextBlockName->SetText(UITextBlock::EscapeTags(best.cartelName.text, true));
    uiTextBlockCartel->SetText(UIPalette::Expand(
        TextManager::Msg("TX_MAINMENU_ScorePanel_CartelMemberCount", {{"<VALUE>", FormatNumber(best.numMembers)}, {"<MAX>", most}})));
    uiTextBlockCartel->SetFontColour(UIPalette::cW);
    ShowSprite(*uiImagePlayerLeague, "");
    buttonBrag->Hide();
    cartelIcon->Show(best.cartelIcon);
}

void XUIPanelTypeE::ShowPlayer(const MetaLBSlot& best)
{
    const bool hasCartel = !best.cartelName.text.empty();
    // Names are escaped so that tags in them show as plain text and don't format it.
    uiTextBlockName->SetText(UITextBlock::EscapeTags(best.name.text, true));
    uiTextBlockCartel->SetText(hasCartel ? UITextBlock::EscapeTags(best.cartelName.text, true) : TextManager::Msg("TX_GENERIC_NOCARTEL"));
    uiTextBlockCartel->SetFontColour(hasCartel ? UIPalette::cBN : UIPalette::cGyD);
    cartelIcon->Show(hasCartel ? best.cartelIcon : CartelEmblem::emptyIconCodex);
    ShowSprite(*uiImagePlayerLeague, LeagueManager::GetShield(best.league));
    ShowBrag(best);
}

void XUIPanelTypeE::ShowBrag(const MetaLBSlot& best) const
{
    // Bragging needs both: the player is the best himself, and he has a valid cartel to tell.
    if (!GetIsPlayer(best, LeaderboardCategory::Personal) || !CartelHelpers::GetIsPlayerCartelValid()) {
        buttonBrag->Hide();
        return;
    }
    // Names both the record of the last brag and the message. A match with missionUID X and
    // missionStage 2 gives "Arena_X:2"; all boards share "PvP_Player".
    const std::string subject = scoreMatch ? fmt::format("Arena_{}:{}", scoreMatch->missionUID, scoreMatch->missionStage) : "PvP_Player";
    buttonBrag->Show("UILeaderboardLastBrag_" + subject, {"TX_CARTELMESSAGE_Brag_TopLeaderboard_" + subject});
}

void XUIPanelTypeE::HideScore(bool immediate)
{
    if (!IsScoreShown())
        return;
    if (!immediate) {
        Fade(false);
        return;
    }
    fade.Cancel();
    // The fade to the score took this alpha down to 0, so without the reset the default content
    // would be visible but fully transparent.
    alphaDefault.SetAlpha(1);
    uiElementContentDefault->SetVisibility(Visible);
    uiElementContentScore->SetVisibility(Hidden);
}

void XUIPanelTypeE::Fade(bool toScore)
{
    constexpr float duration = 0.5f; // In seconds.

    // Two fades at once would write the same alphas, and the older one could hide the content that
    // is now wanted.
    fade.Cancel();
    // Both have to be visible while they blend; the one that has faded out is hidden at the end.
    // At a score of 0.25 the default content has an alpha of 0.75.
    uiElementContentDefault->SetVisibility(Visible);
    uiElementContentScore->SetVisibility(Visible);
    const auto step = [](XUIPanelTypeE& self, float score) {
        self.alphaDefault.SetAlpha(1 - score);
        self.alphaScore.SetAlpha(score);
    };
    const auto end = [toScore](XUIPanelTypeE& self) {
        (toScore ? self.uiElementContentDefault : self.uiElementContentScore)->SetVisibility(Hidden);
    };
    fade = Tween::Start<float>(GetSceneObject(), {.from = toScore ? 0.f : 1.f,
                                                  .to = toScore ? 1.f : 0.f,
                                                  .duration = duration,
                                                  .ease = Ease::OutQuad,
                                                  .time = TweenTime::Real,
                                                  .step = Bind(this, step),
                                                  .done = Bind(this, end)});
}

#include "frontend/events/map/XUIPanelTypeE.described.h"
