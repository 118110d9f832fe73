// XUICommodityXP.h: the counter of the player's level, with a bar that fills towards the next one.
#pragma once

#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/players/ExperienceFollower.h"

class UIGrid;
class XUINotifyIcon;

class XUICommodityXP final : public Widget
{
    REFLECTED_OBJECT(XUICommodityXP)

public:
    /// It stands still for so many seconds of real time, such as while a reward flies towards it.
    void SetUpdateDelay(float delay) { experience.Wait(delay); }
    void RemoveUpdateDelay() { experience.Wait(0); }
    /// Where rewards fly to.
    UIElement* GetAttractor() const;

    MARKED(SafeUIAttribute) Ref<UIImage> uiImage;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageMask; ///< as large as the icon
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridProgressLayout;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockLevel;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockAmount;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementAttractor;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageChest; ///< a reward waits

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void ShowLevel();
    void ShowAmount();
    void Pulse(float progress);

    ExperienceFollower experience;
    std::int32_t displayedXPLevel = -1;
    // What the amount shows. -1 for nothing yet.
    std::int64_t prevProgressToNextLevel = -1;
    std::int64_t prevRequiredXPForNextLevel = -1;
    Tween pulse;
};
