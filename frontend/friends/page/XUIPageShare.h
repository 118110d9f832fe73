// XUIPageShare.h: the tab from which the player brings others into the game, and sees what that brings him.
#pragma once

#include "ui/framework/lookup/Widget.h"

class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUIPanelReward3D;
class XUIRemoteImageLoader;
class XUIStarBar;

class XUIPageShare final : public Widget
{
    REFLECTED_OBJECT(XUIPageShare)

public:
    void Show();
    /// The page closes.
    void CleanUp();

    Ref<XUIPanelReward3D> reward;
    Ref<UIImage> uiImageBackground;
    Ref<UITextBlock> uiTextBlockDetailsInfo1;
    Ref<UITextBlock> uiTextBlockDetailsInfo2;
    Ref<XUIButtonHelper> buttonInviteContact;
    Ref<XUIStarBar> starBar;

protected:
    void WhenBound() override;

private:
    std::shared_ptr<XUIRemoteImageLoader> imageRewardLoader;
};
