// XUITauntPanel.h: the button that opens the taunts, and the rows from which the player chooses. TauntManager makes it.
#pragma once

#include "ui/framework/element/UIElement.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/framework/lookup/Widget.h"

class UIBorder;
class UIStackPanel;
class XUIControlTip;
class XUITauntIcon;

class XUITauntPanel final : public Widget
{
    REFLECTED_OBJECT(XUITauntPanel)

public:
    Ref<UIElement> uiElementButtonRoot; ///< shows while it's closed
    Ref<UIElement> uiElementPanelRoot;
    Ref<UIBorder> uiBorderBackground;
    Ref<UIStackPanel> uiStackPanelUpper; ///< pictures, which may be in a scroll viewer; then two rows of texts
    Ref<UIStackPanel> uiStackPanelMid;
    Ref<UIStackPanel> uiStackPanelLower;

    /// With what the player can say.
    void Populate();
    /// Closed, on the side of his other hand. Or not at all.
    void Show(bool show);
    void ShowTauntPanel(bool open);
    bool IsPanelOpen() const { return isOpen; }
    void EnableButtons(bool enable);

    void EachFrame() override;
    void WhenDestroyed() override;

private:
    static constexpr int muteID = -1, hideID = -2, showID = -3;

    XUITauntIcon& AddControl(int id, const char* sprite, UIElement& row);
    void AddTaunts(bool usesTouch);
    void Add(XUITauntIcon& icon, UIElement& row);
    void Press(int id);
    void BindControlTips();
    std::vector<XUIControlTip*> GetControlTips() const { return controlTips; }

    std::vector<Ref<XUITauntIcon>> icons;
    std::vector<XUIControlTip*> controlTips;
    std::optional<UIHelperTouchDetectRegion> region; ///< fingers on it don't aim
    bool isOpen = false;
};
