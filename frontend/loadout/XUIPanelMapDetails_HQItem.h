// XUIPanelMapDetails_HQItem.h: a large button with an icon, a label and a badge. Menus that lead on to other screens consist of them.
//
//     perksUI->WhenClicked(Bind([] { MenuController::TransitionToMode(MenuModes::perks); }));
//     perksUI->SetEnabled(hasPerks);
#pragma once

#include "engine/Callback.h"
#include "engine/Math.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;

class XUIPanelMapDetails_HQItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMapDetails_HQItem)

public:
    void WhenClicked(Callback<void()> handler) const;
    /// Otherwise touches do nothing.
    void SetEnabled(bool enabled);
    void SetSelected(bool selected);
    XUINotifyIcon* GetNotifyIcon() const;

    Ref<XUIButtonHelper> button;
    Ref<UIImage> uiImage;
    Ref<UITextBlock> uiTextBlock;
    Ref<UIBorder> uiBorderEdge;

    // A template may have others. Selected ones are those of an enabled item.
    Color colourDisabled_Image{0.33f, 0.4f, 0.54f, 1};
    Color colourDisabled_Text{0.33f, 0.4f, 0.54f, 1};
    Color colourDisabled_Edge{0, 0, 0, 0};
    Color colourEnabled_Image = Color::white;
    Color colourEnabled_Text = Color::white;
    Color colourEnabled_Edge{0, 0, 0, 0};
    Color colourSelected_Image{1, 0.7f, 0, 1};
    Color colourSelected_Text{1, 0.7f, 0, 1};
    Color colourSelected_Edge{1, 0.7f, 0, 1};

protected:
    void WhenBound() override { Skin(); }

private:
    void Skin() const;

    bool isEnabled = true;
    bool isSelected = false;
};
