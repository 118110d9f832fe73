/*
 * Draws progress as a two-column grid whose first column is the filled part, with an optional text
 * and other colours once the next step is ready. Show sets the bar's colour anew and drops the
 * colours that SetGreyedOut had saved, so greying has to come after Show. The effect for an
 * increase is independent of both.
 */
#include "frontend/cards/XUIPanelCardProgressBar.h"

#include "timeline/TimelineController.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/options/GridShares.h"

namespace
{

constexpr float smallestShare = 0.05f; ///< so that one sees that there is something

std::string MakeText(std::int64_t level, std::int64_t maxLevel, CardProgress::State state, std::string_view textTemplate)
{
    if (textTemplate.empty())
        return "";
    if (state == CardProgress::State::Maxed)
        return TextManager::Msg("TX_MINICARD_MaxLevel");
    std::string text(textTemplate);
    // The bracket before LEVEL keeps this from matching inside <MAXLEVEL>, so the order of the two
    // replacements doesn't matter.
    ReplaceAll(text, "<LEVEL>", FormatNumber(level));
    ReplaceAll(text, "<MAXLEVEL>", FormatNumber(maxLevel));
    return text;
}

} // namespace

void XUIPanelCardProgressBar::Show(const CardProgress& progress, std::string_view textTemplate)
{
    Show(progress.level, progress.maxLevel, progress.state, textTemplate);
}

void XUIPanelCardProgressBar::Show(double level, std::int64_t maxLevel, CardProgress::State state, std::string_view textTemplate)
{
    // Show computes no colour for the background, so the saved one has to be put back before it is
    // dropped. The bar's own colour is set again below.
    if (defaultColours)
        uiBorderProgressBarBG->SetVertexColour(defaultColours->progressBarBG);
    defaultColours.reset();

    const float share = GetShare(float(level), float(maxLevel));
    // A share of 0.01 is drawn as 0.05, whereas 0 stays 0 and the bar is hidden.
    SetShare(uiGridProgressBarLayout, share > 0 ? std::max(share, smallestShare) : 0);
    uiBorderProgressBar->SetVisibility(share > 0 ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden); // It has edges.
    const bool isReady = CardProgress{.state = state}.GetIsReady();
    uiBorderProgressBar->SetVertexColour(SetAlpha(isReady ? UIPalette::cCpMax : UIPalette::cCp, 254 / 255.f));
    uiTextBlockProgress->SetFontColour(isReady ? UIPalette::cBk : UIPalette::cW);
    if (goProgressBarFull)
        goProgressBarFull->SetActive(isReady);
    // The text counts finished steps only: a level of 3.7 of 10 reads "3/10", while the bar is
    // already drawn for 3.7.
    const std::string text = MakeText(std::int64_t(std::floor(level)), maxLevel, state, textTemplate);
    uiTextBlockProgress->SetText(text);
    uiTextBlockProgress->SetVisibility(text.empty() ? UIElement::VisibilityType::Collapsed : UIElement::VisibilityType::Visible);
    SetVisibility(UIElement::VisibilityType::Visible);
}

void XUIPanelCardProgressBar::SetGreyedOut(bool grey)
{
    // Saved only by the first call after a Show. A second call would otherwise take the grey for
    // the default.
    if (!defaultColours)
        defaultColours = Colours{uiBorderProgressBarBG->GetVertexColour(), uiBorderProgressBar->GetVertexColour()};
    uiBorderProgressBarBG->SetVertexColour(grey ? SetToGrey(defaultColours->progressBarBG) : defaultColours->progressBarBG);
    uiBorderProgressBar->SetVertexColour(grey ? SetToGrey(defaultColours->progressBar) : defaultColours->progressBar);
}

void XUIPanelCardProgressBar::PlayIncreaseVFX() const
{
    if (!timelineCardIncrease)
        return;
    // Rewound first, so that an effect that has played before starts from its beginning.
    timelineCardIncrease->SetLocalTime(0);
    timelineCardIncrease->GetSceneObject().SetActive(true);
}

void XUIPanelCardProgressBar::CleanUp() const
{
    if (timelineCardIncrease)
        timelineCardIncrease->GetSceneObject().SetActive(false);
}

void XUIPanelCardProgressBar::SetVisibility(UIElement::VisibilityType visibility) const
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

#include "frontend/cards/XUIPanelCardProgressBar.described.h"
