// XUIButtonStarBarReward.h: a reward on a star bar. Touches go to the bar, which makes it.
#pragma once

#include "frontend/cards/StarBarRewards.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIBorder;
class UIElement;
class UIGrid;
class UIImage;

class XUIButtonStarBarReward final : public Widget
{
    REFLECTED_OBJECT(XUIButtonStarBarReward)

public:
    using State = StarBarRewardState;
    using RegionRewardInfo = StarBarManager::RegionRewardInfo;

    /// On the map it's smaller.
    void SetUsage(StarBarManager::Usage newUsage);
    /// In that column of the bar's grid. The amount is that of the bar.
    void Show(int columnIndex, const RegionRewardInfo& reward, std::int64_t amount);
    void Hide();
    /// The reward may have been collected.
    void Refresh();

    UIElement& GetUI() const;
    const std::optional<RegionRewardInfo>& GetRewardInfo() const { return rewardInfo; }
    State GetState() const { return state; }
    /// Empty for hidden ones.
    static std::string_view GetDefaultStateIcon(State state);

    Ref<UIImage> uiImageReward;
    Ref<UIImage> uiImageRewardShadow; ///< has the same picture
    Ref<UIBorder> uiBorderIndicator;  ///< shows where on the bar it is
    Ref<TimelineController> timeline; ///< with the ranges "Default" and "unlocked animation"

private:
    void ShowPicture(const std::string& sprite, Color colour) const;

    StarBarManager::Usage usage = StarBarManager::Usage::Unknown;
    std::optional<RegionRewardInfo> rewardInfo;
    std::int64_t collected = 0;
    State state = State::Hidden;
};
