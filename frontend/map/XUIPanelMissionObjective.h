// XUIPanelMissionObjective.h: what the player has to do in a mission, and what he still gets for it.
#pragma once

#include <string>
#include <vector>

#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class UITextBlock;
class XUIBuffedIcon;

struct ObjectiveStyle {
    bool useTeleTyper = false;   ///< texts with a typer come letter by letter, and the reward's icon with its number
    bool useBlackScheme = false; ///< for a light ground
};

class XUIPanelMissionObjective final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionObjective)

public:
    /// Of the rewards, such as "commodityCash:100", it shows the one that matters most. They are gone once it was achieved.
    void Populate(const std::string& title, const std::vector<std::string>& rewards, bool wasAchieved, ObjectiveStyle style = {});

    Ref<UITextBlock> uiTextBlockTitle;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderStrikeThrough; ///< over what was achieved. Without it that is grey
    Ref<UIImage> uiImageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<XUIBuffedIcon> uiBuffedIcon;

private:
    void ShowTitle(const std::string& title, bool wasAchieved, ObjectiveStyle style) const;
    void ShowReward(const std::vector<std::string>& rewards, ObjectiveStyle style);
    void FadeIconIn();

    Tween iconFade;
};
