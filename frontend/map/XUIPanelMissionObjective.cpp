/*
 * Shows one objective of a mission as a row: its title, and what it still pays. Populate resets
 * the row's reward parts, then hands over to ShowReward if something is left to earn, which in
 * turn starts FadeIconIn when the text is typed out. A row can be filled repeatedly, since the
 * fade of the previous filling is cancelled first.
 */
#include "frontend/map/XUIPanelMissionObjective.h"

#include <cmath>

#include "cards/CommodityCalculator.h"
#include "cards/buffs/BuffManager.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

// For titles still to be achieved, in rows that have no strike-through border.
constexpr Color colourTextBlackScheme{0, 58 / 255.f, 135 / 255.f, 1};

Color GetPlainColour(ObjectiveStyle style)
{
    return style.useBlackScheme ? UIPalette::cBk : UIPalette::cW;
}

} // namespace

void XUIPanelMissionObjective::Populate(const std::string& title, const std::vector<std::string>& rewards, bool wasAchieved,
                                        ObjectiveStyle style)
{
    ShowTitle(title, wasAchieved, style);
    // An achieved objective shows no reward, even if the list has some.
    const bool hasReward = !rewards.empty() && !wasAchieved;
    uiTextBlockCommodity->SetVisibility(hasReward ? Visible : Collapsed);
    uiImageCommodity->SetVisibility(hasReward ? Visible : Collapsed);
    uiBuffedIcon->SetVisibility(Collapsed);
    // A fade still running from the last filling would go on changing the icon's alpha.
    iconFade.Cancel();
    if (hasReward)
        ShowReward(rewards, style);
}

void XUIPanelMissionObjective::ShowTitle(const std::string& title, bool wasAchieved, ObjectiveStyle style) const
{
    uiTextBlockTitle->SetText(title);
    SafeUI::SetVisibility(uiBorderStrikeThrough, wasAchieved ? Visible : Collapsed);
    // A row with a strike-through border marks success by the line and keeps its plain colour.
    // Without one, the colour has to tell achieved from open.
    uiTextBlockTitle->SetFontColour(uiBorderStrikeThrough  ? GetPlainColour(style)
                                    : wasAchieved          ? UIPalette::cGyD
                                    : style.useBlackScheme ? colourTextBlackScheme
                                                           : UIPalette::cW);
    UITextTyper::UseTyper(*uiTextBlockTitle, style.useTeleTyper, true);
}

void XUIPanelMissionObjective::ShowReward(const std::vector<std::string>& rewards, ObjectiveStyle style)
{
    const CommodityCalculator total(rewards);
    std::string commodity(total.FetchLargestTotal().friendlyID);
    // The last match wins, so gold goes before cash and cash before crystals, whatever their
    // amounts. The largest total counts only if none of the three is there.
    for (const char* preferred : {"commodityCrystals", "commodityCash", "commodityGold"})
        if (total.HasTotal(preferred))
            commodity = preferred;
    const std::int64_t value = total.FetchTotalValue(commodity);
    std::int64_t shown = value;
    if (commodity == "commodityCash") {
        const BuffRehearsal rehearsal;
        // Rounded up, so a raised value of 250.5 shows as 251.
        shown = static_cast<std::int64_t>(
            std::ceil(BuffManager::Instance()->ModifyStat(static_cast<float>(value), BuffManager::MissionRewardHash)));
    }
    // The icon appears only if the buff adds something. For 1000 raised to 1250, the tooltip names
    // the difference, 250, while the text shows 1250.
    if (shown > value) {
        uiBuffedIcon->SetVisibility(Visible);
        uiBuffedIcon->EnableToolTip(TextManager::Msg("TX_MISSION_BuffedReward", {{"<VALUE>", FormatNumber(shown - value)}}),
                                    DialogLayout::LeftItem);
    }
    // Whatever else the objective pays follows the main amount after a plus sign, as the row has a
    // single icon.
    const std::string others = DescribeRewardsBeside(commodity, rewards);
    uiTextBlockCommodity->SetText(FormatNumber(shown) + (others.empty() ? "" : " + " + others));
    uiTextBlockCommodity->SetFontColour(GetPlainColour(style));
    UITextTyper::UseTyper(*uiTextBlockCommodity, style.useTeleTyper, true);
    uiImageCommodity->SetAtlasSprite(GetCommodityAtlasSprite(commodity));
    uiImageCommodity->SetVertexColour(GetCommodityImageColour(commodity, false, false));
    if (style.useTeleTyper)
        FadeIconIn();
}

// Lets the icon wait as long as the typer waits before its first letter, or one second if there is
// no typer.
void XUIPanelMissionObjective::FadeIconIn()
{
    constexpr float duration = 0.5f, usualDelay = 1; // In seconds.

    const auto setAlpha = [](XUIPanelMissionObjective& self, float alpha) { SafeUI::SetAlphaGeneric(self.uiImageCommodity, alpha); };
    const auto* typer = uiTextBlockCommodity->GetSceneObject().GetComponent<UITextTyper>();
    // Set at once, because the tween's first step may come only after the delay and the icon would
    // be visible until then.
    setAlpha(*this, 0);
    iconFade = Tween::Start<float>(uiImageCommodity->GetSceneObject(), {.to = 1,
                                                                        .duration = duration,
                                                                        .delay = typer ? typer->charInitalTimeOffset : usualDelay,
                                                                        .ease = Ease::InOutCubic,
                                                                        .step = Bind(this, setAlpha)});
}

#include "frontend/map/XUIPanelMissionObjective.described.h"
