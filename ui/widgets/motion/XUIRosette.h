// XUIRosette.h: a small badge that draws the eye, such as "Sale" on the button of the shop.
#pragma once

#include "server/ServerTime.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;

/// Collapsed until somebody shows it. Of those on the screen, one plays its timeline at a time.
class XUIRosette final : public Widget
{
    REFLECTED_OBJECT(XUIRosette)

public:
    void SetVisibility(bool isVisible);
    bool IsVisible() const;
    void SetText(const std::string& text);

    /// From now on the content shows only at these times: from the beginning of one day to that of another, such as "1/12/2020",
    /// "3/12/2020". What is no pair of days is left out, and an odd number of texts altogether. Adds to the present ones if asked for.
    void AutoShow(const std::vector<std::string>& dates, bool combine);
    /// It stays as it is.
    void ResetAutoShow() { autoShowRanges.reset(); }

    /// Lets it pulse instead of fading.
    void AutoAnimate(bool isAnimating);
    void FadeIn() { activeAnimation = Animation::FadeIn; }
    void FadeOut() { activeAnimation = Animation::FadeOut; }
    void SetAlpha(float alpha);
    /// 0 without an image.
    float GetAlpha() const;

    Ref<UIElement> uiElementRosette;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImage;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlock;
    MARKED(SafeUIAttribute) Ref<TimelineController> timeline;

    void EachFrame() override;
    void WhenDisabled() override;

protected:
    void WhenBound() override;

private:
    enum class Animation { None, FadeIn, FadeOut };
    struct DateRange {
        ServerTime startTime;
        ServerTime endTime;
    };

    void TakeTurns();
    void Animate();

    std::int64_t id = 0;
    std::int64_t lastIDUpdateSecond = -1;
    std::optional<std::vector<DateRange>> autoShowRanges;
    Animation activeAnimation = Animation::None;
    bool autoAnimate = false;
};
