/*
 * Draws a ribbon button at some point between plain and highlighted. HighlightButton sets only the
 * goal; UpdateAnimation moves height towards it and derives depth, margins, colours, alpha and the
 * label's row from that one value, and GetButtonStarWidth gives the matching column width. Touches
 * take a separate path, in which the UIButton's events scale the top images and call the click
 * delegate.
 */
#include "ui/widgets/buttons/XUIButtonRibbonItem.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/widgets/XUIAudioHelper.h"

namespace
{

constexpr float depthHighlighted = 5;
constexpr float widthHighlighted = 1.5f; // In stars; the others have 1.
constexpr float rise = -26;              // In layout units, as the next one.
constexpr float shadowReach = -15;
constexpr Vector2 scalePressed{0.9f, 0.9f};
constexpr float alphaTopBorderOpaque = 0.99f;
constexpr Color colourTopImageDefault = detail::Rgb(0x2D2D2E);

int Round(float from, float to, float t)
{
    return int(std::nearbyint(Lerp(from, to, t)));
}

/// Gives one side of its margin, if there is an element.
void SetMargin(UIElement* element, std::int32_t RectOffset::* side, float to, float t)
{
    if (!element)
        return;
    RectOffset margin = element->GetMargin();
    // The way starts at 0, so whatever margin the element had on this side is replaced, while the
    // other three stay. With a rise of -26, a t of 0.5 gives -13.
    margin.*side = Round(0, to, t);
    element->SetMargin(margin);
}

} // namespace

void XUIButtonRibbonItem::WhenBound()
{
    if (backgroundAnimation)
        backgroundAnimation->SetActive(false);
}

void XUIButtonRibbonItem::SetClickDelegate(int newUserData, Callback<void(int userData)> onClick)
{
    userData = newUserData;
    onClickDelegate = std::move(onClick);
}

void XUIButtonRibbonItem::InstallEventHandlers()
{
    // Removing first keeps a second call from adding the handlers twice, which would run the
    // delegate twice for one touch.
    RemoveEventHandlers();
    uiButton->onReleaseEvent.Add(Bind<&XUIButtonRibbonItem::OnRelease>(this));
    uiButton->onClickEvent.Add(Bind<&XUIButtonRibbonItem::OnHold>(this));
    uiButton->onLeaveEvent.Add(Bind<&XUIButtonRibbonItem::OnLeave>(this));
}

void XUIButtonRibbonItem::RemoveEventHandlers()
{
    uiButton->ResetAllEvents();
    Press(false);
}

void XUIButtonRibbonItem::EnableButton(bool enableButton)
{
    isEnabled = enableButton;
    Press(false);
}

void XUIButtonRibbonItem::OnRelease(UIControl& /*control*/)
{
    if (!isEnabled)
        return;
    Press(false);
    XUIAudioHelper::Play(XUIAudioHelper::SFX::Select);
    // Called through a copy, so that the action can itself call SetClickDelegate while it runs.
    if (const auto action = onClickDelegate)
        action(userData);
}

void XUIButtonRibbonItem::OnHold(UIControl& /*control*/)
{
    Press(isEnabled);
}

void XUIButtonRibbonItem::OnLeave(UIControl& /*control*/)
{
    Press(false);
}

void XUIButtonRibbonItem::Press(bool pressed)
{
    for (UIImage* image : {uiImageTop.Get(), uiImageTopOutline.Get()})
        if (image)
            image->SetScale(pressed ? scalePressed : Vector2::one);
}

float XUIButtonRibbonItem::GetButtonStarWidth() const
{
    // An item that hasn't been animated yet counts as 0 and has 1 star; halfway there it has 1.25.
    return Lerp(1.f, widthHighlighted, height.value_or(0));
}

bool XUIButtonRibbonItem::UpdateAnimation(float step)
{
    const float previous = height.value_or(0);
    const float t = std::clamp(previous + (isHighlighted ? step : -step), 0.f, 1.f);
    // On the first call height is still empty, which differs from 0, so a button that isn't
    // highlighted also gets its colours and margins once.
    if (height == t)
        return false;
    height = t;
    GetUI().SetZIndex(Round(0, depthHighlighted, t));
    SetMargin(&GetUI(), &RectOffset::top, rise, t);
    SetMargin(uiBorderShadowLeft, &RectOffset::left, shadowReach, t);
    SetMargin(uiBorderShadowRight, &RectOffset::right, shadowReach, t);

    const Color main = Lerp(colourTopImageDefault, UIPalette::cBN, t);
    SafeUI::SetColour(uiImageTop, main);
    for (const Ref<UIBorder>& outline : uiBorderOutlines)
        SafeUI::SetColour(outline, main);
    SafeUI::SetColour(uiImageTopOutline, Lerp(UIPalette::cGyM, UIPalette::cW, t));
    SafeUI::SetColour(uiBorderBottom, Lerp(UIPalette::cGyVD, UIPalette::cBk, t));
    SafeUI::SetColour(uiBorderTop, SetAlpha(UIPalette::cGyVD, Lerp(alphaTopBorderOpaque, 0.f, t)));
    SafeUI::SetAlphaGeneric(uiTextBlockBottom, t);
    SafeUI::SetAlphaGeneric(uiImageSeparator, t);

    // The label's row grows from 0 to 1 star with t. A grid with fewer than two rows is left as it
    // is.
    if (std::vector<UIGridRow> rows = uiGridLayout->GetRowDefinitions(); rows.size() > 1) {
        rows[1].height = {UIGridUnitType::Star, t};
        uiGridLayout->SetRowDefinitions(rows);
    }
    return true;
}

void XUIButtonRibbonItem::EachFrameLate()
{
    if (!backgroundAnimation)
        return;
    backgroundAnimation->SetActive(isHighlighted && uiBorderTop);
    if (!isHighlighted || !uiBorderTop)
        return;
    const Rect whole = UIUtility::CalculateRenderRect2(GetUI(), false);
    const Rect top = UIUtility::CalculateRenderRect2(*uiBorderTop, false);
    // The animation is moved by the distance between the two centres and scaled to the rendered
    // size of the top border. The y is negated because layout y grows downwards, the transform's
    // the other way.
    const Vector2 way = top.GetCenter() - whole.GetCenter();
    Transform& transform = backgroundAnimation->GetTransform();
    transform.SetLocalPosition({way.x, -way.y, 1});
    transform.SetLocalScale({top.width, top.height, 1});
}

#include "ui/widgets/buttons/XUIButtonRibbonItem.described.h"
