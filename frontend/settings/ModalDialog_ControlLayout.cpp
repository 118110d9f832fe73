/*
 * Lets the player select, drag and fade copies of the mission controls, then stores their offsets,
 * opacity and scale as a layout. Button events change the selection, while EachFrame polls the
 * first touch and moves whatever is selected. The edits live in the controls themselves, and
 * isDirty tells that they may differ from the stored layout. Save gathers them into a group for
 * ControlLayoutManager; PerformLayout goes the other way and drops what wasn't saved. The buttons
 * that save, leave or change the layout clear the selection first, which also ends a drag.
 */
#include "frontend/settings/ModalDialog_ControlLayout.h"

#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/XUIInGameControl.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/options/XUISliderHelper.h"
#include "world/player/controls/ControlLayoutManager.h"
#include "world/player/controls/HUD_ZoomSliderUI.h"

namespace
{

constexpr float gridSize = 10; ///< these two in layout units
constexpr float tolerance = 5; ///< how far a finger may move that only touches

// A step is 5%: the lowest puck position, 2, gives 10%, and 20 gives 100%.
constexpr int alphaSteps = 20; ///< of the slider, which begins at the second one: a control never vanishes

// Divides by the definition scalar, so that places compare with offsets and the grid: with a
// scalar of 2, an x of 300 becomes 150.
Rect GetPlace(const UIElement& element)
{
    const Rect place = UIHelper::GetRegionRect(element);
    const float scale = 1 / UIManager::GetDefinitionScalar();
    return {place.x * scale, place.y * scale, place.width * scale, place.height * scale};
}

// The darkest channel decides: (0.9, 0.8, 0.7) counts as white, (1, 1, 0.5) doesn't. Tint
// overwrites the colour and keeps no copy, so a coloured part let in here would lose its own.
bool IsWhite(UIElement& element)
{
    const auto* image = CastTo<UIImage>(&element);
    const auto* border = CastTo<UIBorder>(&element);
    const auto* text = CastTo<UITextBlock>(&element);
    if (!image && !border && !text)
        return false;
    const Color colour = image ? image->GetVertexColour() : border ? border->GetVertexColour() : text->GetFontColour();
    return std::min({colour.r, colour.g, colour.b}) >= 0.7f;
}

Task<bool> Ask(std::string promptKey)
{
    return ModalDialog_GenericConfirmation::Ask({.title = "TX_DIALOG_ControlLayout_Title",
                                                 .prompts = {std::move(promptKey)},
                                                 .positivePrompt = "TX_GENERIC_YES",
                                                 .negativePrompt = "TX_GENERIC_NO",
                                                 .fader = DialogBasePayload::FaderType::Dark});
}

} // namespace

void ModalDialog_ControlLayout::Open()
{
    Show<ModalDialog_ControlLayout>(&UIPrefabContainer::prefabDialogControlPlacement, {},
                                    {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

void ModalDialog_ControlLayout::WhenBound()
{
    // The handlers hold indices into controlUIs, so its order has to stay as it is built here.
    for (XUIInGameControl* control : GetSceneObject().GetComponentsInChildren<XUIInGameControl>(true))
        AddControl(*control);
    for (std::size_t i = 0; i < buttonGroups.size(); ++i)
        buttonGroups[i]->GetButton().WhenClicked(
            Bind(this, [i](ModalDialog_ControlLayout& self) { self.OnClickGroup(static_cast<int>(i)); }));
    buttonExit->WhenClicked(Bind<&ModalDialog_ControlLayout::OnClickExit>(this));
    buttonSave->WhenClicked(Bind<&ModalDialog_ControlLayout::Save>(this));
    // Reset stores a group without layouts, and AskBefore then lays the controls out again from
    // that. Undo passes no action, so the layout stored last comes back.
    buttonReset->WhenClicked(Bind(this, [](ModalDialog_ControlLayout& self) {
        self.StartRoutine(
            self.AskBefore("TX_DIALOG_ControlLayout_ResetPrompt", Bind([] { ControlLayoutManager::Instance()->UpdateLayout({}); })));
    }));
    buttonUndo->WhenClicked(
        Bind(this, [](ModalDialog_ControlLayout& self) { self.StartRoutine(self.AskBefore("TX_DIALOG_ControlLayout_UndoPrompt", {})); }));
}

void ModalDialog_ControlLayout::AddControl(XUIInGameControl& control)
{
    const std::size_t index = controlUIs.size();
    controlUIs.push_back({.control = &control});
    for (UIElement* part : control.uiElement->GetSceneObject().GetComponentsInChildren<UIElement>(true))
        if (IsWhite(*part))
            controlUIs.back().tintUIList.emplace_back(part);
    // Without a drag button it can't be selected, but it stays in the list, so it's still laid out
    // and can be saved.
    if (!control.uiButtonDrag)
        return;
    // Release and leave share one handler. If both come for a touch, the second finds the same
    // state and changes nothing more.
    const auto release = Bind(this, [index](ModalDialog_ControlLayout& self, UIControl&) { self.OnReleaseControl(index); });
    control.uiButtonDrag->onClickEvent.Add(Bind(this, [index](ModalDialog_ControlLayout& self, UIControl&) { self.OnHoldControl(index); }));
    control.uiButtonDrag->onReleaseEvent.Add(release);
    control.uiButtonDrag->onLeaveEvent.Add(release);
}

void ModalDialog_ControlLayout::Populate()
{
    sliderAlpha->Populate({.rangeMin = 2, .rangeMax = alphaSteps, .onChangeDel = Bind<&ModalDialog_ControlLayout::OnChangeAlpha>(this)});
}

/// Its elements know their root from now on.
void ModalDialog_ControlLayout::OnShowStart()
{
    // The layout comes first, because ShowSelection reads the controls.
    PerformLayout();
    ShowSelection();
}

void ModalDialog_ControlLayout::PerformLayout()
{
    std::vector<XUIInGameControl*> controls;
    for (const UIEditControlItem& item : controlUIs)
        controls.push_back(item.control);
    ControlLayoutManager::PerformLayout(
        {.zoomSlider = hudZoomSliderUI, .buffs = uiElementBuffs, .arenaRanking = uiElementArenaRanking, .powerUps = uiElementPowerUps},
        controls);
    for (std::size_t i = 0; i < buttonGroups.size(); ++i)
        buttonGroups[i]->ShowHighlighted(static_cast<int>(i) == ControlLayoutManager::GetActiveGroup());
    // The controls now match what is stored, so Save and Undo go grey in the next frame.
    isDirty = false;
}

void ModalDialog_ControlLayout::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    buttonSave->EnableButton(isDirty);
    buttonUndo->EnableButton(isDirty);
    UpdateDrag();
    // The selected ones need a new colour in each frame for their pulse. The others got their
    // plain one from ShowSelection.
    for (const UIEditControlItem& item : controlUIs)
        if (item.isSelected)
            Tint(item);
}

// ---- What is selected

const ModalDialog_ControlLayout::UIEditControlItem* ModalDialog_ControlLayout::GetSelected() const
{
    // With several selected, this is the first in list order, not the one touched last. The info
    // text and the slider follow it.
    const auto found = std::ranges::find(controlUIs, true, &UIEditControlItem::isSelected);
    return found == controlUIs.end() ? nullptr : &*found;
}

void ModalDialog_ControlLayout::ClearSelection()
{
    // If a finger is still down, UpdateDrag starts afresh with a new anchor once something is
    // selected.
    dragState = DragState::None;
    for (UIEditControlItem& item : controlUIs)
        item.isSelected = false;
    ShowSelection();
}

void ModalDialog_ControlLayout::OnHoldControl(std::size_t index)
{
    UIEditControlItem& item = controlUIs[index];
    // Remembers the state before this touch, for OnReleaseControl. A first tap selects, and its
    // release leaves that alone; a second tap finds it selected, and its release deselects it
    // unless it was dragged.
    item.wasSelectedOnTap = item.isSelected;
    item.tapAnchor = item.control->GetOffset();
    if (item.isSelected)
        return;
    // Has to come before the new one is marked, or it would be cleared as well.
    if (!allowMultiSelect)
        ClearSelection();
    item.isSelected = true;
    ShowSelection();
}

void ModalDialog_ControlLayout::OnReleaseControl(std::size_t index)
{
    UIEditControlItem& item = controlUIs[index];
    // Measures how far the control moved, not the finger: an offset changed by 10 is a drag and
    // keeps the selection, one changed by 0 is a tap.
    if (!item.wasSelectedOnTap || Length(item.control->GetOffset() - item.tapAnchor) >= tolerance)
        return;
    item.isSelected = false;
    ShowSelection();
}

void ModalDialog_ControlLayout::ShowSelection()
{
    for (const UIEditControlItem& item : controlUIs)
        Tint(item);
    const UIEditControlItem* first = GetSelected();
    uiTextBlockInfo->SetText(first ? TextManager::Msg("TX_DIALOG_ControlLayout_Selected", {{"<VALUE>", first->control->GetDescription()}})
                                   : TextManager::Msg("TX_DIALOG_ControlLayout_Title"));
    const bool canAlpha = first && first->control->canAlpha;
    // A control with fixed opacity shows a full slider, and no selection an empty one.
    const float alpha = canAlpha ? first->control->GetAlpha() : first ? 1.f : 0.f;
    // Rounds, since a fraction such as 0.7 may not be exact: a product just under 14 would
    // otherwise be cut to step 13.
    sliderAlpha->SetPuckAbsolute(static_cast<int>(std::nearbyint(alpha * alphaSteps)));
    // Without its handlers the slider can't be moved, so OnChangeAlpha isn't reached from it while
    // the first selected control has a fixed opacity.
    canAlpha ? sliderAlpha->InstallEventHandlers() : sliderAlpha->RemoveEventHandlers();
    uiTextBlockAlphaValue->SetText(!first     ? "-"
                                   : canAlpha ? FormatAsPercentage(ToText(std::lround(alpha * 100)))
                                              : TextManager::Msg("TX_DIALOG_ControlLayout_Fixed"));
}

/// A selected one pulses, once in two seconds.
void ModalDialog_ControlLayout::Tint(const UIEditControlItem& item) const
{
    // Folds the time into a triangle: 0.5 gives 0.5, 1 gives 1 and 1.5 gives 0.5 again, so the
    // colour runs back without a jump.
    const double time = std::fmod(Time::unscaledTime, 2);
    const Color colour =
        item.isSelected ? Lerp(UIPalette::cBN, UIPalette::cW, static_cast<float>(time > 1 ? 2 - time : time)) * 2 : UIPalette::cW;
    for (const Ref<UIElement>& part : item.tintUIList)
        SafeUI::SetRGBGeneric(part, colour);
}

void ModalDialog_ControlLayout::OnChangeAlpha()
{
    // Step 13 becomes 0.65 and shows as 65%.
    const float alpha = float(sliderAlpha->GetPuckAbsolute()) / alphaSteps;
    for (const UIEditControlItem& item : controlUIs)
        if (item.isSelected) {
            item.control->SetAlpha(alpha);
            isDirty = true;
        }
    uiTextBlockAlphaValue->SetText(FormatAsPercentage(ToText(std::lround(alpha * 100))));
}

// ---- Dragging

bool ModalDialog_ControlLayout::IsTouchForeign(std::int32_t finger) const
{
    // A finger on the empty canvas isn't foreign, so the selected control can be dragged from
    // beside it, without the finger covering it. Nor is one foreign while a drag button of some
    // control is held.
    return UIRoot::HoldsFinger(finger) && std::ranges::none_of(controlUIs, [](const UIEditControlItem& item) {
               return item.control->uiButtonDrag && UIRoot::HoldsTouch(*item.control->uiButtonDrag);
           });
}

void ModalDialog_ControlLayout::UpdateDrag()
{
    const std::span<const Touch> touches = Input::GetTouches();
    // The state returns to None when the last finger lifts, so a touch judged foreign stays so
    // until then, unless the selection is cleared.
    if (!GetSelected() || touches.empty() || IsBusy()) {
        dragState = DragState::None;
        return;
    }
    const Vector2 point = UIHelper::GetTouchPositionToControlPoint(*uiElementCanvas, 0) * (1 / UIManager::GetDefinitionScalar());
    // Goes straight on to the checks below, so a touch on another button is recognised in its
    // first frame.
    if (dragState == DragState::None) {
        dragState = DragState::Initiated;
        dragAnchor = point;
    }
    if (dragState == DragState::Initiated) {
        if (IsTouchForeign(touches[0].fingerId)) {
            dragState = DragState::Foreign;
        } else if (Length(point - dragAnchor) > tolerance) {
            dragState = DragState::Active;
            // Taken once, when the drag begins. Nothing has been dragged since the touch began, so
            // these places belong to dragAnchor, and the control catches up with the tolerance
            // already covered.
            for (UIEditControlItem& item : controlUIs) {
                item.dragAnchorLocal = item.control->GetOffset();
                item.dragAnchorWorld = GetPlace(*item.control->uiElement);
            }
        }
    }
    if (dragState != DragState::Active)
        return;
    // The way counts from the anchor, not from the last frame. Otherwise snapping would swallow
    // small steps, and a slow drag would get nowhere.
    for (const UIEditControlItem& item : controlUIs)
        if (item.isSelected)
            Drag(item, point - dragAnchor);
    // After the loop, so that it sees the new offsets.
    if (hudZoomSliderUI)
        hudZoomSliderUI->LayoutFromPosition();
    isDirty = true;
}

/// Its corner stays on a grid, and its middle on the canvas.
void ModalDialog_ControlLayout::Drag(const UIEditControlItem& item, Vector2 delta) const
{
    const Rect canvas = GetPlace(*uiElementCanvas);
    const Rect& start = item.dragAnchorWorld;
    // Returns a shift, not a place, as offsets have an origin of their own. A corner at 43 dragged
    // by 12 reaches 55 and snaps to 50, so the shift is 7.
    const auto move = [](float corner, float way, float size, float low, float high) {
        const float snapped = std::floor((corner + way) / gridSize) * gridSize;
        // The canvas wins over the grid. With a size of 50 and a canvas from 0, a middle dragged
        // to -30 goes back to 0, which leaves the corner at -25 and half of the control outside.
        return std::clamp(snapped + size / 2, low, high) - size / 2 - corner;
    };
    item.control->SetOffset(item.dragAnchorLocal + Vector2{move(start.x, delta.x, start.width, canvas.x, canvas.GetRight()),
                                                           move(start.y, delta.y, start.height, canvas.y, canvas.GetTop())});
}

// ---- Its buttons

void ModalDialog_ControlLayout::Save()
{
    ClearSelection();
    ControlLayoutManager::LayoutGroup group;
    for (const UIEditControlItem& item : controlUIs) {
        const XUIInGameControl& control = *item.control;
        // Several controls may share a layoutID. One marked as master speaks for them, and if
        // there are more, the first in the list counts.
        if (control.isMasterControlForLayoutID && !group.layouts.contains(control.layoutID))
            group.layouts[control.layoutID] = {control.GetOffset().x, control.GetOffset().y, control.GetAlpha(), control.GetScale()};
    }
    ControlLayoutManager::Instance()->UpdateLayout(group);
    // No new layout is needed: the controls are already where the group has them.
    isDirty = false;
}

void ModalDialog_ControlLayout::OnClickExit()
{
    ClearSelection();
    if (isDirty)
        StartRoutine(Exit());
    else
        HideI();
}

Task<> ModalDialog_ControlLayout::Exit()
{
    // A no drops the changes, but the dialog closes either way.
    if (co_await Ask("TX_DIALOG_ControlLayout_ExitPrompt"))
        Save();
    HideI();
}

void ModalDialog_ControlLayout::OnClickGroup(int index)
{
    ClearSelection();
    // A tap on the active group just clears the selection; unsaved changes stay.
    if (index != ControlLayoutManager::GetActiveGroup())
        StartRoutine(SelectGroup(index));
}

Task<> ModalDialog_ControlLayout::SelectGroup(int index)
{
    // Asks just when there are changes. UpdateLayout is told no group, so saving has to come
    // before the switch. After a no, PerformLayout drops the changes.
    if (isDirty && co_await Ask("TX_DIALOG_ControlLayout_LayoutChangePrompt"))
        Save();
    ControlLayoutManager::Instance()->SetActiveGroup(index);
    PerformLayout();
}

/// If he agrees, and if there is an action, that is done first. Then the stored layout shows.
Task<> ModalDialog_ControlLayout::AskBefore(std::string promptKey, Callback<void()> action)
{
    ClearSelection();
    // After a no, the changes and isDirty stay as they were, though the selection is gone. The
    // prompt and the action are taken by value, as they have to outlive the wait.
    if (!co_await Ask(std::move(promptKey)))
        co_return;
    if (action)
        action();
    PerformLayout();
}

#include "frontend/settings/ModalDialog_ControlLayout.described.h"
