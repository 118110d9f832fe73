/*
 * Shows one statistic as a row that can be clicked, recoloured, flashed and folded away. State,
 * dimming, selection and flash are kept as separate fields, and Recolour works out the whole look
 * from them, so they may be set in any order. EachFrame drives the two things that take time, the
 * change of height and the fading flash. WhenBound has to come first, because it finds the button
 * that the handler methods use without a check.
 */
#include "ui/widgets/options/XUIPanelStatistic.h"

#include "engine/Time.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/GridShares.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

constexpr float alphaVisible = 0.99f;
constexpr Color colourBackgroundFlash = Color::white;

} // namespace

void XUIPanelStatistic::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    button->SetEventHandler(Bind<&XUIPanelStatistic::OnClick>(this));
    Recolour();
    // Forced, because isExpanded starts as true and the call would otherwise return before it sets
    // the height.
    Expand(true, true);
}

void XUIPanelStatistic::InstallEventHandlers()
{
    button->InstallEventHandlers();
}

void XUIPanelStatistic::RemoveEventHandlers()
{
    button->RemoveEventHandlers();
}

UIElement* XUIPanelStatistic::GetButtonElement() const
{
    return button->GetUI();
}

void XUIPanelStatistic::OnClick(UIControl& /*button*/)
{
    // A copy is called, so the handler may set another one while it runs.
    if (const auto action = onClickDel)
        action(id);
}

void XUIPanelStatistic::EachFrame()
{
    if (sizeDirection != Change::None)
        GoOn();
    if (flashTime > 0) {
        // Stops at exactly 0, and the Recolour of that same frame brings back the plain outline.
        // After that the row costs no more repaints.
        flashTime = std::max(flashTime - Time::delta, 0.f);
        Recolour();
    }
}

// ---- Colours

void XUIPanelStatistic::ShowState(State newState, bool force)
{
    // The new state is stored in either case; the comparison with the old one just saves a
    // repaint.
    if (std::exchange(state, newState) != newState || force)
        Recolour();
}

void XUIPanelStatistic::ShowDimmed(bool dimmed, bool force)
{
    if (std::exchange(isDimmed, dimmed) != dimmed || force)
        Recolour();
}

void XUIPanelStatistic::ShowSelected(bool selected, bool force)
{
    if (std::exchange(isSelected, selected) != selected || force)
        Recolour();
}

void XUIPanelStatistic::StartFlash()
{
    // Paints nothing itself: the next EachFrame does. Calling it during a flash starts the second
    // again.
    flashTime = 1;
}

// Starts from the plain colours and applies state, dimming and flash in that order. A later step
// works on the result of the earlier ones, so the order matters.
void XUIPanelStatistic::Recolour()
{
    Color outline = detail::Rgb(0xFFFFFF, 32);
    Color background = detail::Rgb(0xFFFFFF, 16);
    Color title = UIPalette::cBN;
    Color value = UIPalette::cW;
    if (state != State::None) {
        const Color colour = state == State::Suggested ? UIPalette::cY : UIPalette::cR;
        outline = SetAlpha(colour, alphaVisible);
        background = ScaleValue(colour, 0.25f);
        title = UIPalette::cW;
    }
    // Dims what the state has chosen, so a suggested or required row keeps its hue.
    if (isDimmed)
        for (Color* colour : {&outline, &background, &title, &value})
            *colour = ScaleValue(*colour, 0.5f);
    // Comes after the dimming, so that a dimmed row flashes just as brightly. At 1 the outline is
    // white, at 0.25 it is a quarter of the way from its own colour to white, and at 0 it is its
    // own again.
    outline = Lerp(outline, colourBackgroundFlash, flashTime);

    for (UIBorder* border : {uiBorderTitle.Get(), uiBorderValue.Get(), uiBorderDelta.Get()})
        SafeUI::SetColour(border, background);
    for (const auto* outlines : {&uiBorderTitleOutlines, &uiBorderValueOutlines, &uiBorderDeltaOutlines})
        for (const Ref<UIBorder>& border : *outlines)
            SafeUI::SetColour(border, outline);
    SafeUI::SetColour(uiTextBlockTitle, title);
    SafeUI::SetColour(uiTextBlockValue, value);
    SafeUI::SetColour(uiTextBlockDelta, value);
    SafeUI::SetColour(uiImageDelta, value);
    SafeUI::SetVisibility(uiElementSelection, isSelected ? VisibilityType::Visible : VisibilityType::Hidden);
    for (const Ref<UIImage>& block : uiImageProgressBlocks)
        SafeUI::SetAlphaGeneric(block, isDimmed ? 0.5f : 1);
}

// ---- Content

std::string XUIPanelStatistic::Format(const std::string& value) const
{
    // An empty value stays empty instead of becoming a template with nothing in it. ShowDelta
    // relies on the text alone to tell whether there is a change to show.
    return value.empty() || valueTemplate.empty() ? value : TextManager::Msg(valueTemplate, {{"<VALUE>", value}});
}

void XUIPanelStatistic::ShowTitle(const std::string& title)
{
    SafeUI::SetText(uiTextBlockTitle, title);
}

void XUIPanelStatistic::ShowValue(const std::string& value)
{
    SafeUI::SetText(uiTextBlockValue, Format(value));
}

void XUIPanelStatistic::ShowDelta(const std::string& delta, bool showIcon)
{
    SafeUI::SetText(uiTextBlockDelta, Format(delta));
    SafeUI::SetVisibility(uiElementDelta, delta.empty() ? VisibilityType::Hidden : VisibilityType::Visible);
    SafeUI::SetVisibility(uiImageDelta, showIcon ? VisibilityType::Visible : VisibilityType::Collapsed);
}

void XUIPanelStatistic::SetTexts(const std::string& value, const std::string& delta, bool showDeltaIcon)
{
    ShowValue(value);
    ShowDelta(delta, showDeltaIcon);
}

void XUIPanelStatistic::ShowProgress(int level)
{
    // A level of 2 lights blocks 0 and 1. One beyond the number of blocks lights them all, and 0
    // or less lights none.
    for (int i = 0; i < int(uiImageProgressBlocks.size()); ++i) {
        UIImage* block = uiImageProgressBlocks[std::size_t(i)];
        SafeUI::SetRGBGeneric(block, i < level ? UIPalette::cBN : UIPalette::cGyM);
        SafeUI::SetVisibility(block, VisibilityType::Visible);
    }
}

void XUIPanelStatistic::HideProgress()
{
    for (const Ref<UIImage>& block : uiImageProgressBlocks)
        SafeUI::SetVisibility(block, VisibilityType::Collapsed);
}

// ---- Height

void XUIPanelStatistic::SetHeight(float share)
{
    GetSceneObject().RequireComponent<UIElement>().SetHeight(share * defaultHeight);
}

float XUIPanelStatistic::GetHeightShare() const
{
    return GetShare(GetSceneObject().RequireComponent<UIElement>().GetHeight(), defaultHeight);
}

// isExpanded changes when the height has arrived, not when the change begins. So during a collapse
// an unforced Expand is ignored, while another Collapse just goes on from the present height.
void XUIPanelStatistic::SetVisualState(bool expanded, bool immediate, bool force)
{
    if (expanded == isExpanded && !force)
        return;
    // Also ends a change that is under way, so that GoOn can't move the height again afterwards.
    if (immediate || sizeAnimDuration <= 0) {
        SetHeight(expanded ? 1 : 0);
        sizeDirection = Change::None;
        isExpanded = expanded;
        return;
    }
    sizeDirection = expanded ? Change::Expanding : Change::Collapsing;
    const float share = GetHeightShare();
    // Turns the present height into time already spent. At 30 of 40 with 0.2 seconds, expanding
    // starts at 0.15 and has 0.05 to go, while collapsing starts at 0.05 and has 0.15 to go.
    sizeAnimTime = (expanded ? share : 1 - share) * sizeAnimDuration;
}

void XUIPanelStatistic::GoOn()
{
    const bool isExpanding = sizeDirection == Change::Expanding;
    sizeAnimTime += Time::delta;
    if (sizeAnimTime >= sizeAnimDuration) {
        // Forced, because after a forced turnabout isExpanded may already have the final value.
        // Without it the call would return early and sizeDirection would never become None.
        SetVisualState(isExpanding, true, true);
        return;
    }
    const float share = sizeAnimTime / sizeAnimDuration;
    SetHeight(isExpanding ? share : 1 - share);
}

#include "ui/widgets/options/XUIPanelStatistic.described.h"
