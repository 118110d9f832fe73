// XUIActiveBuffPanel.h: tells the player that a buff has come into effect.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class TimelineController;
class UIImage;
class UITextBlock;
struct BuffDefinition;

class XUIActiveBuffPanel final : public Widget
{
    REFLECTED_OBJECT(XUIActiveBuffPanel)

public:
    Ref<UIImage> uiImageIcon;
    Ref<UITextBlock> uiTextBlockDesc;
    Ref<TimelineController> timeline; ///< fades the icon, which the text follows. It has the ranges "FadeIn" and "FadeOut"

    /// For some seconds. Also while it shows another.
    void Show(const BuffDefinition& buff, const std::string& text);
    /// Whether nobody reads it any more.
    bool IsFree() const;
    const std::string& GetBuffID() const { return buffID; }

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    XUIImageLoader iconLoader; ///< for icons that are materials
    std::string buffID;
    float time = 0; ///< until it is gone, in seconds
};
