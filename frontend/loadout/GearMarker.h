// GearMarker.h: a marker beside a figure or a weapon that names what is worn there. A line leads from it to the edge of the screen.
//
//     marker->attachTransform = &skin->...;
//     marker->Show({.header = "Head", .footer = "Helmet", .rarity = "Rare", .rarityColour = ...});
//     marker->WhenClicked(Bind(this, [slot](MenuMode_Gear& self) { self.ShowSlot(slot); }));
#pragma once

#include "engine/Callback.h"
#include "engine/Math.h"
#include "ui/widgets/motion/FloatHUDBase.h"

class UIBorder;
class UIControl;
class UIGrid;
class UIImage;
class UITextBlock;
class XUIButtonHelper;
class XUINotifyIcon;

/// The figure can also be turned by it: see FigureView::IsDragging.
class GearMarker final : public FloatHUDBase
{
    REFLECTED_OBJECT(GearMarker)

public:
    struct Content {
        std::string header;
        std::string footer;
        Color footerColour = Color::white;
        std::string rarity; ///< its name
        Color rarityTextColour = Color::white;
        Color rarityColour = Color::white;
        std::string weaponRaritySprite; ///< lies behind the name in place of that colour, for weapons
    };
    void Show(const Content& content);
    /// Either of its buttons.
    void WhenClicked(Callback<void()> handler) { onClick = std::move(handler); }
    /// Null without one.
    XUINotifyIcon* GetNotifyIcon() const { return notifyIcon; }

    // ---- Its groups fade and hide together. Nothing happens if there is no such group

    /// With the first one, the badge fades, too.
    void SetGroupAlpha(std::size_t group, float alpha);
    void SetGroupVisibility(std::size_t group, UIElement::VisibilityType visibility);
    /// Not while it's collapsed.
    void EnableGroupButtons(std::size_t group, bool enable);

    bool isLeftAligned = false; ///< the line leads to the left edge
    float smallModeGap = 0;     ///< in layout units, between the line and the rarity

    Ref<UIRoot> uiRootMarker;    ///< floats at the point
    Ref<UIGrid> uiGridStretch;   ///< the line, which is one unit long
    Ref<UIGrid> uiGridOffsetter; ///< stands at the edge
    Ref<UITextBlock> uiTextBlockHeader;
    Ref<UITextBlock> uiTextBlockFooter;
    Ref<UIBorder> uiBorderGradient;
    Ref<UIBorder> uiBorderRarity; ///< either this one or the next shows
    Ref<UITextBlock> uiTextBlockRarity;
    Ref<UIBorder> uiBorderWeaponRarity;
    Ref<UITextBlock> uiTextBlockWeaponRarity;
    Ref<XUIButtonHelper> buttonRectAction; ///< reaches to the edge
    Ref<XUIButtonHelper> buttonCircAction; ///< at the point itself
    Ref<UIImage> uiImageOuterCircle;       ///< shrinks while one of them is held
    MARKED(SafeUIAttribute) Ref<XUINotifyIcon> notifyIcon;
    std::vector<Ref<UIElement>> uiElementGroups;

protected:
    void WhenBound() override;
    void UpdateUI() override;

private:
    void Shrink(bool isHeld) const;

    Callback<void()> onClick;
};
