/*
 * Fills three kinds of row for the leagues: a league with its trophy range and crate, the prompt
 * with the trophies needed to qualify, and the value after a reset. The league row does the most:
 * its Populate sets the active league apart by glow, colours and margin, and adds the way to the
 * next league. It also keeps the rewards, from which a click on the crate builds the tooltip.
 */
#include "frontend/leagues/LeagueRows.h"

#include "cards/LeagueManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/GridShares.h"

using enum UIElement::VisibilityType;

namespace
{

// The sprites count against the index: 2 gives League1 and 1 gives League2. Every other value, 0
// included, falls to League3.
const char* GetCrateSprite(std::int32_t chestIndex)
{
    switch (chestIndex) {
    case 2:
        return "Cardpack_League1";
    case 1:
        return "Cardpack_League2";
    default:
        return "Cardpack_League3";
    }
}

} // namespace

// ---- A league

void XUIPanelLeagueItem::WhenBound()
{
    // Read once, before Populate changes the margin. Populate starts from this value each time;
    // otherwise the inset would grow whenever the row is filled again.
    defaultMargin = GetSceneObject().RequireComponent<UIElement>().GetMargin();
    buttonCrate->WhenClicked(Bind<&XUIPanelLeagueItem::OnClickCrate>(this));
}

void XUIPanelLeagueItem::Populate(const LeagueItem& leagueItem, bool isActiveLeague, std::int64_t trophies)
{
    // Kept for OnClickCrate, which isn't handed a league.
    rewards = leagueItem.rewards;
    uiImageBackground->SetVertexColour(leagueItem.GetColourBG());
    SafeUI::SetSprite(uiImageLeagueIcon, leagueItem.GetIconAtlasSprite());
    SafeUI::SetSprite(uiImageCrateIcon, GetCrateSprite(leagueItem.chestIndex));
    uiTextBlockName->SetText(leagueItem.GetName());
    uiTextBlockName->SetFontColour(leagueItem.GetColourText());
    uiTextBlockTrophyRange->SetText(leagueItem.GetTrophyRangeAsText());

    uiGridGlow->SetVisibility(isActiveLeague ? Visible : Collapsed);
    // The timeline is optional, unlike the other parts, which are used without a test.
    if (timelineGlow)
        timelineGlow->GetSceneObject().SetActive(isActiveLeague);
    // Alpha is 25/255, about 0.1, for the active league and 15/255, about 0.06, for the others.
    uiBorderBGHighlight->SetVertexColour({1, 1, 1, (isActiveLeague ? 25.f : 15.f) / 255});
    for (const Ref<UIElement>& element : uiColouredElements)
        SafeUI::SetColourGeneric(element, isActiveLeague ? UIPalette::cY : UIPalette::cGyM);
    // With a default of 10 on both sides and an offset of 20, an inactive league gets 30 left and
    // right, so the active one looks wider.
    RectOffset margin = defaultMargin;
    if (!isActiveLeague) {
        margin.left += inactiveMarginOffset;
        margin.right += inactiveMarginOffset;
    }
    GetSceneObject().RequireComponent<UIElement>().SetMargin(margin);

    // Progress is only for the active league, and only if its range has a width; with min equal to
    // max both elements stay hidden.
    const bool hasNext = isActiveLeague && leagueItem.min < leagueItem.max;
    uiElementProgress->SetVisibility(hasNext ? Visible : Collapsed);
    uiTextBlockNext->SetVisibility(hasNext ? Visible : Collapsed);
    if (!hasNext)
        return;
    // max still belongs to this league, so the next one begins at max + 1. With min 1000, max 1999
    // and 1500 trophies, 500 are missing and the bar stands at 500 of 1000.
    uiTextBlockNext->SetText(TextManager::Msg("TX_PVP_League_InfoStrip_Next", {{"<VALUE>", FormatNumber(leagueItem.max + 1 - trophies)}}));
    ShowProgress(uiGridProgress, static_cast<float>(trophies - leagueItem.min), static_cast<float>(leagueItem.max + 1 - leagueItem.min));
}

void XUIPanelLeagueItem::OnClickCrate()
{
    RewardLines lines = BuildForRewards(rewards);
    // A crate whose rewards give no texts opens no tooltip.
    if (!lines.texts.empty())
        ModalDialog_ToolTip::Show({.uiFocus = buttonCrate->GetUI(),
                                   .texts = std::move(lines.texts),
                                   .sprites = std::move(lines.sprites),
                                   .layout = DialogLayout::RightItem});
}

// ---- The others

void XUIPanelLeagueNotQualifiedItem::Populate() const
{
    // May be null if no league has rewards; the prompt then names 0.
    const LeagueItem* first = LeagueManager::GetFirstRewardedLeague();
    uiTextBlockPrompt->SetText(
        UIPalette::Expand(TextManager::Msg("TX_PVP_League_NotQualified_Prompt", {{"<VALUE>", FormatNumber(first ? first->min : 0)}})));
}

void XUIPanelLeagueResetItem::WhenBound()
{
    buttonInfo->WhenClicked(Bind<&XUIPanelLeagueResetItem::OnClickInfo>(this));
}

void XUIPanelLeagueResetItem::Populate(std::int64_t trophyResetValue) const
{
    // Prompt and trophies swap columns for right-to-left languages. Both columns are set in either
    // case, so filling the row again after a change of language puts them right.
    const bool isRightToLeft = LanguageManager::Instance()->GameIsRightToLeftLanguage();
    uiTextBlockPrompt->SetColumn(isRightToLeft ? 1 : 0);
    uiElementTrophyLayout->SetColumn(isRightToLeft ? 0 : 1);
    uiTextBlockTrophies->SetText(FormatNumber(trophyResetValue));
}

void XUIPanelLeagueResetItem::OnClickInfo() const
{
    ModalDialog_ToolTip::Show(
        {.uiFocus = buttonInfo->GetUI(), .texts = {TextManager::Msg("TX_LEAGUE_ResetPrompt_ToolTip")}, .layout = DialogLayout::AboveItem});
}

#include "frontend/leagues/LeagueRows.described.h"
