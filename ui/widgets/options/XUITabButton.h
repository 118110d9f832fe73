// XUITabButton.h: a tab of an XUITabBar, which makes it of MenuController's prefabTabButton.
#pragma once

#include "ui/framework/lookup/Widget.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUINotifyIcon.h"

class UIAtlasSprite;
class UIBorder;
class UIButton;
class UIControl;
class XUITabBar;

/// Stands beside a UIButton.
class XUITabButton final : public Widget
{
    REFLECTED_OBJECT(XUITabButton)

public:
    enum class Style {
        Primary,  ///< stands on what it belongs to, and is open towards that while it's active
        Secondary ///< has a line below it
    };
    enum class Position { Left, Middle, Right };
    struct Colours {
        REFLECTED(Colours)

        Color background;
        Color outline;
        Color content;
        Color inactiveContent;
    };

    /// In the bar's grid. Ends all that listens to its button.
    void Setup(XUITabBar& owner, int tabIndex, int tabID, Style style, Position position);
    /// By the key of a text. Empty for none.
    void ShowName(const std::string& name);
    /// Null for none.
    void SetImage(UIAtlasSprite* image);
    void Show(bool isActiveTab);
    /// These show with the next Show.
    void SetColorsPrimary(const Colours& colours) { primary = colours; }
    void SetColorsSecondary(const Colours& colours) { secondary = colours; }

    int GetID() const { return tabID; }
    UIButton& GetUIButton() const;
    /// Null if its template has none.
    XUINotifyIcon* GetNotifyIcon() const { return notifyIcon; }

    Ref<UIBorder> uiBorderBackground;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderOutline;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderOutlineOverlay; ///< closes the outline of an inactive tab
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderPreOutline;     ///< pieces of line beside it
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderPostOutline;
    MARKED(SafeUIAttribute) Ref<UIImage> uiImage;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlock;
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;

    std::int32_t defaultBorderSize = 2;
    std::int32_t defaultPrePostSize = 2;
    Colours primary{UIPalette::cGyVD, UIPalette::cGyD, UIPalette::cW, UIPalette::cW * 0.5f};
    Colours secondary{UIPalette::cGyVD, UIPalette::cGyD, UIPalette::cO, UIPalette::cGyD};

private:
    void OnRelease(UIControl& button);
    void OnHold(UIControl& button);
    void OnLeave(UIControl& button);

    Ref<XUITabBar> owner;
    int tabID = 0;
    Style style = Style::Primary;
    Position position = Position::Left;
};
