// XUIPanelTypeB.h: a large panel of a menu, with a header that may tell how much of an energy the player has, a picture that goes over into
// the next one, progress, and a footer of two lines.
#pragma once

#include "ui/widgets/panels/XUIPanelNotifying.h"
#include "ui/widgets/pictures/PictureCrossfade.h"

class XUIPanelTypeB final : public XUIPanelNotifying
{
    REFLECTED_OBJECT(XUIPanelTypeB)

public:
    // ---- The header: only its title, or beside it either of the other two

    void PopulateHeader(const std::string& title);
    /// By its friendly id. From now on it tells how much there is. What has no card changes nothing.
    void PopulateHeaderEnergy(const std::string& commodity, bool showAsGreyed);
    void PopulateHeaderSubText(const std::string& subText);

    // ---- The picture: see PictureCrossfade

    void LoadDynamicImage(const std::string& path) { picture->Load(path); }
    /// When the panel isn't shown any more. It has its own picture again.
    void ReleaseDynamicImage() { picture->CleanUp(); }
    void ColourImage(bool showAsGreyed);

    // ---- Progress, from 0 to 1

    void ShowProgress(float ratio, bool showAsGreyed);
    void HideProgress();

    // ---- The footer. What is empty takes no space.

    void ShowFooter(const std::string& text1, const std::string& text2, const std::string& icon);
    void SetFooterText1(const std::string& text);
    void SetFooterText2(const std::string& text);
    /// A sprite of the image's atlas. The footer shows from now on.
    void SetFooterIcon(const std::string& icon);
    void HideFooter();

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeaderTitle;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeaderSubLeft;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockHeaderSubRight;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageHeader;
    Ref<UIImage> uiImageMain;
    Ref<UIImage> uiImageMainPrevious;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementProgress;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageProgress;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockProgress;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementFooter;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageFooter;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockFooterLine1;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockFooterLine2;

    void EachFrame() override;
    void WhenDestroyed() override { ReleaseDynamicImage(); }

protected:
    void WhenBound() override;

private:
    void ShowEnergy();

    Color colourSubText;          ///< an energy has one of its own
    std::string energyCommodity;  ///< empty for none
    float energyMonitorTimer = 0; ///< in seconds, until it looks again
    std::shared_ptr<PictureCrossfade> picture = std::make_shared<PictureCrossfade>();
};
