/*
 * Turns a touch on a button into a whole number, and shows it with a puck and a bar behind it.
 * OnClick starts a drag, OnDrag converts the finger's place and hands it to SetPuckAbsolute, and
 * EndDrag closes it on release, on leaving, or when the slider is repopulated, disabled or loses
 * its handlers. The linked and limited settings tie the two positions together, whichever of them
 * is moved.
 */
#include "ui/widgets/options/XUISliderHelper.h"

#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextTokens.h"
#include "ui/widgets/options/GridShares.h"

void XUISliderHelper::Populate(Setup newSetup)
{
    // The positions stay as they are: they are fitted to the new range when they are next set.
    EndDrag();
    setup = std::move(newSetup);
}

void XUISliderHelper::SetDragHandlers(Callback<void()> onStart, Callback<void()> onEnd)
{
    onStartDrag = std::move(onStart);
    onEndDrag = std::move(onEnd);
}

void XUISliderHelper::SetVisibility(UIElement::VisibilityType visibility)
{
    SafeUI::SetVisibility(GetSceneObject().GetComponent<UIElement>(), visibility);
}

// ---- Places

void XUISliderHelper::SetBarAbsolute(int position)
{
    // The lower end is applied last, so it wins if the range is the wrong way round.
    positionBar = std::max(std::min(position, setup.rangeMax), setup.rangeMin);
    Layout(uiGridLayoutBar, positionBar);
    // A limited puck is pushed back by its bar: if the bar goes to 50 while the puck is at 60, the
    // puck goes to 50 too. onChangeDel isn't called for this, since only a drag reports changes.
    if (setup.linked || (setup.limited && positionBar < positionPuck)) {
        positionPuck = positionBar;
        UpdatePuck();
    }
}

bool XUISliderHelper::SetPuckAbsolute(int position)
{
    // The bar's limit comes before the range, so the result can't lie outside the range.
    if (setup.limited)
        position = std::min(position, positionBar);
    const int previous = std::exchange(positionPuck, std::max(std::min(position, setup.rangeMax), setup.rangeMin));
    UpdatePuck();
    if (setup.linked) {
        positionBar = positionPuck;
        Layout(uiGridLayoutBar, positionBar);
    }
    return positionPuck != previous;
}

void XUISliderHelper::Layout(UIGrid* grid, int position) const
{
    constexpr int behindPuck = 2;
    SetShare(grid, GetShare(float(position - setup.rangeMin), float(setup.rangeMax - setup.rangeMin)), behindPuck);
}

void XUISliderHelper::UpdatePuck()
{
    Layout(uiGridLayoutPuck, positionPuck);
    if (!uiTextBlockValue || setup.valueFormat.empty())
        return;
    std::string text = setup.valueFormat;
    ReplaceAll(text, "<VALUE>", FormatNumber(positionPuck));
    ReplaceAll(text, "<RANGE>", FormatNumber(setup.rangeMax));
    uiTextBlockValue->SetText(text);
}

// ---- Touches

void XUISliderHelper::InstallEventHandlers()
{
    // Clears first, so that installing twice doesn't call each handler twice. It also ends a drag.
    RemoveEventHandlers();
    if (!uiButton)
        return;
    uiButton->onClickEvent.Add(Bind<&XUISliderHelper::OnClick>(this));
    uiButton->onReleaseEvent.Add(Bind<&XUISliderHelper::OnEnd>(this));
    uiButton->onLeaveEvent.Add(Bind<&XUISliderHelper::OnEnd>(this));
    UIRoot::AddTouchEvent(UIRoot::TouchEvent::Drag, uiButton, Bind<&XUISliderHelper::OnDrag>(this));
}

void XUISliderHelper::RemoveEventHandlers()
{
    EndDrag();
    if (!uiButton)
        return;
    uiButton->ResetAllEvents();
    // The drag is registered with UIRoot and not with the button, so resetting the button's events
    // doesn't remove it.
    UIRoot::RemoveTouchEvent(UIRoot::TouchEvent::Drag, uiButton, Bind<&XUISliderHelper::OnDrag>(this));
}

void XUISliderHelper::OnClick(UIControl& /*button*/)
{
    dragActive = true;
    if (const auto action = onStartDrag)
        action();
}

void XUISliderHelper::EndDrag()
{
    // The flag is cleared before the handler runs and even if there is none. So each drag is
    // reported as ended once, also when the handler itself leads back here.
    if (const auto action = onEndDrag; std::exchange(dragActive, false) && action)
        action();
}

/// Only the touch that began on the button comes here.
void XUISliderHelper::OnDrag(Vector2 position)
{
    if (!dragActive || !uiGridLayoutPuck)
        return;
    const Rect track = UIHelper::GetRegionRect(*uiGridLayoutPuck);
    // The position counts from the button's left edge, the share from the track's. With the button
    // at 100, the track at 120 and a position of 70, the finger is 50 along the track; at a width
    // of 200 and a range of 0 to 100, that is 25.
    const float x = position.x + UIHelper::GetRegionRect(*uiButton).x - track.x;
    const float place = float(setup.rangeMin) + GetShare(x, track.width) * float(setup.rangeMax - setup.rangeMin);
    // Reports only when the rounded number differs, not for every movement of the finger.
    if (const auto action = setup.onChangeDel; SetPuckAbsolute(int(std::nearbyint(place))) && action)
        action();
}

#include "ui/widgets/options/XUISliderHelper.described.h"
