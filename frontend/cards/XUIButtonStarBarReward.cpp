/*
 * Draws one reward on a star bar and keeps its picture and animation in step with what the player
 * has reached. Show stores the reward and the bar's amount; Refresh derives the state from both
 * and the usage, picks a picture and restarts the timeline. Hide drops the reward, after which
 * Refresh does nothing until the next Show. SetUsage doesn't redraw, so a new usage counts from
 * the next Show or Refresh.
 */
#include "frontend/cards/XUIButtonStarBarReward.h"

#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

struct Picture {
    std::string sprite;
    Color colour = Color::white;
};

/// Of what the player has reached.
Picture GetPicture(const StarBarManager::RegionRewardInfo& reward, StarBarRewardState state)
{
    // A reward pack goes before the list of rewards, even if that list has a commodity.
    if (reward.HasRewardPack())
        return {std::string(reward.GetRewardPackSetup().GetSprite())};
    const auto commodity = std::ranges::find_if(reward.rewards, [](const std::string& id) { return id.starts_with("commodity"); });
    if (commodity == reward.rewards.end())
        return {std::string(XUIButtonStarBarReward::GetDefaultStateIcon(state))};
    // "commodityCash:100" becomes "commodityCash". Without a colon, find gives npos and the whole
    // text is kept.
    const std::string type = commodity->substr(0, commodity->find(':'));
    return {GetCommodityAtlasSprite(type, {.ensure3D = true}), GetCommodityImageColour(type, true, false)};
}

} // namespace

void XUIButtonStarBarReward::SetUsage(StarBarManager::Usage newUsage)
{
    usage = newUsage;
    if (usage != StarBarManager::Usage::MissionsMap)
        return;
    GetUI().SetVerticalAlignment(UIElement::VerticalAlignmentType::Center);
    GetUI().SetWidth(NAN);
    uiBorderIndicator->SetVisibility(VisibilityType::Collapsed);
    if (auto* grid = CastTo<UIGrid>(&GetUI()); grid && grid->GetRowDefinitions().size() > 1) {
        // The rows are changed in a copy and handed back as a whole. Index 1 is the second row,
        // hence the check for more than one.
        std::vector<UIGridRow> rows = grid->GetRowDefinitions();
        rows[1].height = {UIGridUnitType::Pixel, 0};
        grid->SetRowDefinitions(rows);
    }
}

UIElement& XUIButtonStarBarReward::GetUI() const
{
    return GetSceneObject().RequireComponent<UIElement>();
}

void XUIButtonStarBarReward::Show(int columnIndex, const RegionRewardInfo& reward, std::int64_t amount)
{
    GetUI().SetColumn(std::uint16_t(columnIndex));
    GetUI().SetVisibility(VisibilityType::Visible);
    // Compared before rewardInfo is overwritten below. After Hide there is no reward to compare
    // with, so the next Show refreshes in any case.
    const bool isSame = rewardInfo && rewardInfo->region == reward.region && rewardInfo->index == reward.index &&
                        rewardInfo->stars == reward.stars && rewardInfo->rewards == reward.rewards &&
                        rewardInfo->cardPack == reward.cardPack;
    rewardInfo = reward;
    collected = amount;
    // Refresh sets the timeline back to 0, so calling it in each frame would hold the animation at
    // its start.
    if (!isSame || state != GetStarBarRewardState(usage, reward, amount)) // While the bar counts, it's shown in each frame.
        Refresh();
}

void XUIButtonStarBarReward::Hide()
{
    rewardInfo.reset();
    collected = 0;
    state = State::Hidden;
    GetUI().SetVisibility(VisibilityType::Collapsed);
}

void XUIButtonStarBarReward::Refresh()
{
    if (!rewardInfo)
        return;
    state = GetStarBarRewardState(usage, *rewardInfo, collected);
    // Only these two states show the reward itself. A locked one has the padlock and a collected
    // one the tick, both in plain white.
    const bool waits = state == State::Unlocked || state == State::Earned;
    const Picture picture = waits ? GetPicture(*rewardInfo, state) : Picture{std::string(GetDefaultStateIcon(state))};
    ShowPicture(picture.sprite, picture.colour);
    timeline->SetLocalTime(0);
    timeline->PlayRange(waits ? "unlocked animation" : "Default", true);
}

void XUIButtonStarBarReward::ShowPicture(const std::string& sprite, Color colour) const
{
    UIAtlas* atlas = UIAtlas::FindWithSprite(sprite);
    // Only the shadow may be absent here: the reward's own image is used after the loop without a
    // check.
    for (UIImage* image : {uiImageReward.Get(), uiImageRewardShadow.Get()}) {
        if (!image)
            continue;
        image->SetAtlas(atlas);
        image->SetAtlasSprite(sprite);
    }
    uiImageReward->SetVertexColour(colour);
    SafeUI::SetVisibility(uiImageRewardShadow, uiImageReward->GetVisibility());
}

std::string_view XUIButtonStarBarReward::GetDefaultStateIcon(State state)
{
    switch (state) {
    case State::Locked:
        return "MET_Icon_Padlock";
    case State::Unlocked:
    case State::Earned:
        return "MET_Icon_Cards";
    case State::Collected:
        return "Icon_Tick";
    default:
        return "";
    }
}

#include "frontend/cards/XUIButtonStarBarReward.described.h"
