// XUIPanelCartelChestReward.h: a level of a cartel's chest, and what it brings.
#pragma once

#include "frontend/events/RewardTable.h"
#include "ui/framework/lookup/Widget.h"

class UIImage;
class UIPanel;
class UITextBlock;
class XUIRewardLines;

class XUIPanelCartelChestReward final : public Widget
{
    REFLECTED_OBJECT(XUIPanelCartelChestReward)

public:
    /// Null if there is no such template.
    static XUIPanelCartelChestReward* Create(UIPanel& parent);

    /// Levels count from 0.
    void Populate(int index, const EventRewardTable::RewardGroup& group);
    /// Which one the cartel has reached.
    void PopulateProgress(int currentGroup) const;

    Ref<UITextBlock> uiTextBlockTop;
    Ref<UIImage> uiImageChest;
    Ref<UIImage> uiImageTick;
    Ref<UITextBlock> uiTextBlockBottom; ///< the points that it takes
    Ref<XUIRewardLines> rewardLines;

private:
    int groupIndex = -1;
};
