/*
 * Fills a carousel button from its item and blends its colour and text size according to its
 * distance from the selection.
 */
#include "ui/shell/strip/XUIButtonTopStripCarouselItem.h"

#include "ui/shell/strip/DynamicSetup.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

void XUIButtonTopStripCarouselItem::Populate(const TopStripItem& item)
{
    SetText(item.text);
    // An item without counts shows default ones.
    ShowNotify(item.notify.value_or(UINotifyCounts()));
}

void XUIButtonTopStripCarouselItem::SetText(const std::string& text)
{
    GetButtonUI().SetText(text);
}

void XUIButtonTopStripCarouselItem::ShowNotify(const UINotifyCounts& notify)
{
    if (XUINotifyIcon* icon = GetButtonUI().GetNotifyIcon())
        icon->Show(notify);
}

void XUIButtonTopStripCarouselItem::Skin(float distanceToSelected)
{
    const float distance = std::abs(distanceToSelected);
    const bool isNear = distance <= 1;
    // The first step blends from selected to default, the second from default to hidden. Distance
    // 0.5 gives a scale of 0.725, and 1.5 gives 0.675. From 2 on, the limit of 1 keeps it at
    // hidden.
    const float part = std::min(isNear ? distance : distance - 1, 1.f);
    XUIButtonHelper& button = GetButtonUI();
    button.SetTextColour(isNear ? Lerp(colourSelected, colourDefault, part) : Lerp(colourDefault, colourHidden, part));
    if (UITextBlock* text = button.GetUITextBlock())
        text->SetFontScale(isNear ? Lerp(textScaleSelected, textScaleDefault, part) : Lerp(textScaleDefault, textScaleHidden, part));
}

#include "ui/shell/strip/XUIButtonTopStripCarouselItem.described.h"
