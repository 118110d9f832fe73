// XUIButtonSecondaryA.h: a button with an icon, a title, a value and a bar, such as those of profiles and settings.
#pragma once

#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/render/text/UIFont.h"

class UIGrid;
class XUIButtonHelper;
class XUINotifyIcon;

/// Stands beside an XUIButtonHelper, to which its owner listens. Parts that its template lacks are left out.
class XUIButtonSecondaryA final : public Widget
{
    REFLECTED_OBJECT(XUIButtonSecondaryA)

public:
    struct Colours {
        REFLECTED(Colours)

        Color background{0, 0, 0, 1};
        Color border{0, 0, 0, 1};
        Color image{0, 0, 0, 1};
        Color contents{0, 0, 0, 1};
        Color contentsDark{0, 0, 0, 1};
        Color glow{0, 0, 0, 1};
    };

    UIElement& GetUI() const { return GetSceneObject().RequireComponent<UIElement>(); }
    XUIButtonHelper& GetButton() const;
    XUINotifyIcon* GetNotifyIcon() const { return notifyIcon; }
    void SetActive(bool active) { GetSceneObject().SetActive(active); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI().SetVisibility(visibility); }

    void ShowHighlighted(bool highlighted);
    /// Only a look, which counts more than the highlight: its button still works.
    void ShowDisabled(bool disabled);
    bool IsHighlighted() const { return isHighlighted; }
    bool IsDisabled() const { return isDisabled; }

    // Empty for none.

    void SetTitle(const std::string& text);
    void SetValue(const std::string& text);
    void SetValueFontSpacing(UIFont::FontSpacing spacing);
    void SetTitleImage(const std::string& sprite);
    void SetValueImage(const std::string& sprite);
    void SetIcon(const std::string& atlasSprite);
    void SetIconText(const std::string& text);

    /// From 0 to 1.
    void ShowProgress(float normalised);
    /// The bar keeps its space.
    void HideProgress();
    void CollapseProgress();

    /// In stars.
    void SetRowHeights(float title, float info);

    /// Whatever its owner wants to know again. Those that weren't set are empty.
    void SetUserDataString(const std::string& data, int index);
    std::string GetUserDataString(int index) const;

    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridLayout; ///< the icon is in its first column, title and value in the rows 0 and 2
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageIcon;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockIcon;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageTitle;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitle;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageValue;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValue;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementProgress;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImageProgressFG;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;

    // What has the colours of the same names.
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsBackground;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsBorders;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsImages;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsContents;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsContentsDark;
    MARKED(SafeUIAttribute) std::vector<Ref<UIElement>> colouredElementsGlow;
    Colours coloursDefault;
    Colours coloursHighlight;
    float backgroundHighlightMultiplier = 1; ///< of the brightness
    float borderHighlightMultiplier = 1;

    void EachFrameLate() override;

protected:
    void WhenBound() override;

private:
    void RefreshColouring();

    bool isDisabled = false;
    bool isHighlighted = false;
    std::vector<std::string> userDataStrings;
};
