// XUIControlTip.h: names the keys of a control, above the button that does the same.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UITextBlock;
class XUIButtonHelper;
enum class Controls : std::int32_t;

/// Hidden until PlatformInputManager shows it.
class XUIControlTip final : public Widget
{
    REFLECTED_OBJECT(XUIControlTip)

public:
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderMain;
    Ref<UITextBlock> uiTextBlockMain;

    void Show(bool show);
    void SetVisibility(UIElement::VisibilityType visibility);
    UIElement* GetUIElement() const;

    void SetControlID(Controls control) { controlID = control; }
    /// The button that does the same, or null.
    void SetLinkToButton(XUIButtonHelper* button);
    XUIButtonHelper* GetLinkToButton() const;
    /// Free for who uses it.
    void SetUserID(int id) { userID = id; }
    int GetUserID() const { return userID; }

    /// Names the keys as they are now, one on each line.
    void Populate();
    /// In this frame.
    bool IsControlPressed() const;

protected:
    void WhenBound() override { Show(false); }

private:
    Controls controlID{};
    Ref<XUIButtonHelper> linkToButton;
    int userID = 0;
};
