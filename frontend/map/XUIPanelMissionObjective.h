// XUIPanelMissionObjective.h: what the player has to do in a mission, and what he still gets for it.
#pragma once

#include <string>
#include <vector>

#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;
class XUIBuffedIcon;

class XUIPanelMissionObjective final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionObjective)

public:
    /// Of the rewards, such as "commodityCash:100", it shows the one that matters most. They are gone once it was achieved.
    void Populate(const std::string& title, const std::vector<std::string>& rewards, bool wasAchieved);

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UIImage> uiImageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<XUIBuffedIcon> uiBuffedIcon;

private:
    void ShowReward(const std::vector<std::string>& rewards);
};
