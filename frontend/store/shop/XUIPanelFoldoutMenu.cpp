/*
 * Lays out and moves a set of tabs that is either wide or narrow. Resize switches the layout at
 * once through Arrange and lets only the width glide, while StartTransitionIn slides the whole
 * element in from the side. Each motion has its own tween, so both can run together without
 * stopping one another.
 */
#include "frontend/store/shop/XUIPanelFoldoutMenu.h"

#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

constexpr float duration = 0.15f; // of all its motions, in seconds

/// They also happen in missions that are paused.
TweenValues<float> GetMotion(float from, float to, Callback<void(float)> step)
{
    return {.from = from, .to = to, .duration = duration, .ease = Ease::InOutCubic, .time = TweenTime::Real, .step = std::move(step)};
}

} // namespace

void XUIPanelFoldoutMenu::SetSelected(std::size_t index)
{
    for (std::size_t i = 0; i < tabs.size(); ++i)
        tabs[i]->SetSelected(i == index);
}

void XUIPanelFoldoutMenu::Resize(bool fullWidth, bool immediate)
{
    // A motion still under way would go on setting the width against this one. The new one starts
    // from the current width, so folding back at 210 goes on from 210 without a jump.
    growth.Cancel();
    isFull = fullWidth;
    // Arrange reads isFull, so that has to be set before.
    Arrange();
    UIElement& ui = GetUI();
    const float width = isFull ? widthFull : widthMini;
    if (immediate)
        ui.SetWidth(width);
    else
        growth = Tween::Start<float>(
            GetSceneObject(), GetMotion(ui.GetWidth(), width, Bind(&ui, [](UIElement& self, float value) { self.SetWidth(value); })));
}

void XUIPanelFoldoutMenu::StartTransitionIn(bool immediate)
{
    constexpr float beyondTheEdge = 500;
    slide.Cancel();
    UIElement& ui = GetUI();
    // Set before the tween's first step, so that the menu isn't seen in place for a moment. 500 is
    // more than widthFull, so even the wide menu starts beyond the edge.
    ui.SetOffset({immediate ? 0 : beyondTheEdge, 0});
    if (!immediate)
        slide = Tween::Start<float>(
            GetSceneObject(), GetMotion(beyondTheEdge, 0, Bind(&ui, [](UIElement& self, float value) { self.SetOffset({value, 0}); })));
}

void XUIPanelFoldoutMenu::Arrange() const
{
    using Horizontal = UIElement::HorizontalAlignmentType;
    using Vertical = UIElement::VerticalAlignmentType;
    for (const Ref<XUIPanelMapDetails_HQItem>& item : tabs) {
        UIImage& image = *item->uiImage;
        image.SetHorizontalAlignment(isFull ? Horizontal::Left : Horizontal::Center);
        image.SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Top);
        image.SetMargin(isFull ? RectOffset{.left = 18} : RectOffset{.top = 8});
        UITextBlock& text = *item->uiTextBlock;
        text.SetFontScale(isFull ? 0.8f : 0.6f);
        text.SetTextHorizontalAlignment(isFull ? UITextBlock::TextHorizontalAlignmentType::LeftDirectional
                                               : UITextBlock::TextHorizontalAlignmentType::Center);
        text.SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Bottom);
        text.SetMargin(isFull ? RectOffset{.left = 72, .right = 48} : RectOffset{.left = 4, .right = 4, .bottom = 6});
        if (XUINotifyIcon* badge = item->GetNotifyIcon()) {
            badge->GetUIElement()->SetVerticalAlignment(isFull ? Vertical::Center : Vertical::Top);
            badge->GetUIElement()->SetMargin({.right = isFull ? 14 : 2});
        }
    }
}

#include "frontend/store/shop/XUIPanelFoldoutMenu.described.h"
