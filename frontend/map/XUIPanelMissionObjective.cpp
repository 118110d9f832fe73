#include "frontend/map/XUIPanelMissionObjective.h"

#include <cmath>

#include "cards/CommodityCalculator.h"
#include "cards/buffs/BuffManager.h"
#include "frontend/cards/XUIBuffedIcon.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

void XUIPanelMissionObjective::Populate(const std::string& title, const std::vector<std::string>& rewards, bool wasAchieved)
{
    const bool hasReward = !rewards.empty() && !wasAchieved;
    const auto visibility = hasReward ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed;
    uiTextBlockTitle->SetText(title);
    uiTextBlockTitle->SetFontColour(wasAchieved ? UIPalette::cGyM : UIPalette::cW);
    uiTextBlockCommodity->SetVisibility(visibility);
    uiImageCommodity->SetVisibility(visibility);
    uiBuffedIcon->SetVisibility(UIElement::VisibilityType::Collapsed);
    if (hasReward)
        ShowReward(rewards);
}

void XUIPanelMissionObjective::ShowReward(const std::vector<std::string>& rewards)
{
    const CommodityCalculator total(rewards);
    std::string commodity(total.FetchLargestTotal().friendlyID);
    for (const char* preferred : {"commodityCrystals", "commodityCash", "commodityGold"})
        if (total.HasTotal(preferred))
            commodity = preferred;
    const std::int64_t value = total.FetchTotalValue(commodity);
    std::int64_t shown = value;
    if (commodity == "commodityCash") {
        const BuffRehearsal rehearsal;
        shown = static_cast<std::int64_t>(
            std::ceil(BuffManager::Instance()->ModifyStat(static_cast<float>(value), BuffManager::MissionRewardHash)));
    }
    if (shown > value) {
        uiBuffedIcon->SetVisibility(UIElement::VisibilityType::Visible);
        uiBuffedIcon->EnableToolTip(TextManager::Msg("TX_MISSION_BuffedReward", {{"<VALUE>", FormatNumber(shown - value)}}),
                                    DialogLayout::LeftItem);
    }
    uiTextBlockCommodity->SetText(FormatNumber(shown));
    uiImageCommodity->SetAtlasSprite(GetCommodityAtlasSprite(commodity));
    uiImageCommodity->SetVertexColour(GetCommodityImageColour(commodity, false, false));
}

#include "frontend/map/XUIPanelMissionObjective.described.h"
