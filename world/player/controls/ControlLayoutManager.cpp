/*
 * Places the HUD's controls by the player's handedness and spacing, then lays his own offsets,
 * alpha and scale over them if a stored layout is active. Layouts are read from the preferences
 * into three slots, under keys that hold the screen's size, so a change of size needs a new read.
 * The index of the active slot decides which of them PerformLayout uses. Choosing a slot also
 * writes its settings back to SettingsManager, from where PerformLayout takes them through a new
 * LayoutGroup.
 */
#include "world/player/controls/ControlLayoutManager.h"

#include "core/Helper.h"
#include "core/StringHelper.h"
#include "data/PlayerPrefsHelper.h"

#include "engine/NumberText.h"
#include "engine/graphics/Screen.h"
#include "engine/platform/Preferences.h"
#include "platform/SettingsManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/XUIInGameControl.h"
#include "world/player/controls/HUD_ZoomSliderUI.h"

using LayoutGroup = ControlLayoutManager::LayoutGroup;
using LayoutItem = ControlLayoutManager::LayoutItem;
using enum UIElement::HorizontalAlignmentType;
using enum UIElement::VisibilityType;

namespace
{

constexpr int version = -1;

std::string GetKey(std::string_view what)
{
    // At 1920 by 1080, slot 0 is stored under "CtrlLayout_1920_1080_0", so each size has its own
    // slots and its own default.
    return fmt::format("CtrlLayout_{}_{}_{}", Screen::width, Screen::height, what);
}

/// Nothing if it can't be read, or has no items.
std::optional<LayoutGroup> ReadGroup(std::string_view text)
{
    // A text such as "-1|T~F~1|FIRE~10~-5~1~1.5" flips the controls but not the zoom, has spacing
    // 1, and moves FIRE by 10 and -5 with an alpha of 1 and a scale of 1.5.
    const std::vector<std::string_view> fields = StringHelper::Split(text, "|");
    if (fields.size() < 2 || FromText<int>(fields[0]) != version)
        return {};
    const std::vector<std::string_view> settings = StringHelper::Split(fields[1], "~");
    const auto spacing = settings.size() < 3 ? std::nullopt : FromText<int>(settings[2]);
    if (!spacing)
        return {};
    LayoutGroup group;
    group.flipControls = settings[0] == "T";
    group.flipZoomControl = settings[1] == "T";
    group.controlSpacing = *spacing;
    for (const std::string_view field : std::span(fields).subspan(2)) {
        const std::vector<std::string_view> parts = StringHelper::Split(field, "~");
        // A broken item is left out and the others are kept, while a broken head drops the whole
        // group.
        if (parts.size() != 5 || parts[0].empty())
            continue;
        const auto x = FromText<float>(parts[1]), y = FromText<float>(parts[2]);
        const auto alpha = FromText<float>(parts[3]), scale = FromText<float>(parts[4]);
        if (x && y && alpha && scale)
            group.layouts[std::string(parts[0])] = {*x, *y, *alpha, *scale};
    }
    return group.layouts.empty() ? std::nullopt : std::optional(std::move(group));
}

/// The settings are those that the player has now.
std::string WriteGroup(const LayoutGroup& group)
{
    // This is a fresh LayoutGroup, which its constructor fills from SettingsManager. The flags in
    // the group that was passed aren't written.
    const LayoutGroup current;
    std::string text =
        fmt::format("{}|{}~{}~{}", version, current.flipControls ? "T" : "F", current.flipZoomControl ? "T" : "F", current.controlSpacing);
    for (const auto& [id, item] : group.layouts)
        text += fmt::format("|{}~{}~{}~{}~{}", id, ToText(item.x), ToText(item.y), ToText(item.alpha), ToText(item.scale));
    return text;
}

// ---- The usual layout

/// How far the controls stand from the edge, by the player's spacing.
struct Margins {
    RectOffset zoomSlider, reload, thermal, powerUps, powerUpButtons;
};

Margins GetMargins(int spacing, bool isFlipped)
{
    constexpr RectOffset slider{0, 0, -32, 32};
    constexpr Margins usual[]{{{}, {8, 8, 0, 0}, {}, {0, 4, 0, 0}, {2, 2, 0, 0}},
                              {slider, {8, 32, 0, 0}, {0, 32, 0, 0}, {0, 24, 0, 0}, {2, 32, 0, 0}},
                              {slider, {8, 64, 0, 0}, {0, 64, 0, 0}, {0, 222, 0, 0}, {2, 32, 0, 0}}};
    if (spacing < 0 || spacing > 2)
        return {};
    Margins margins = usual[spacing];
    // The slider isn't mirrored here, as PlaceSlider sets its left and right itself. Spacing 0 is
    // the same for both hands.
    if (isFlipped && spacing > 0)
        for (RectOffset* margin : {&margins.reload, &margins.thermal, &margins.powerUps, &margins.powerUpButtons})
            std::swap(margin->left, margin->right);
    return margins;
}

/// Calls the function with the element of that name, if there is one.
template<class Function>
void ForChild(const UIElement& parent, std::string_view name, Function function)
{
    if (UIElement* child = Helper::FindInChildren<UIElement>(&parent, name))
        function(*child);
}

void PlaceSlider(HUD_ZoomSliderUI& slider, bool isMixed, RectOffset margin)
{
    // The left and right of the margin that was passed are replaced, as they depend on the edge at
    // which the slider hangs.
    margin.left = isMixed ? -21 : 0;
    margin.right = isMixed ? 0 : -21;
    slider.Layout(!isMixed, true);
    slider.uiGridHUDRoot->SetHorizontalAlignment(isMixed ? Left : Right);
    slider.uiGridHUDRoot->SetMargin(margin);
}

void PlaceFireRegion(UIElement& region, bool isFlipped)
{
    // The columns mirror about column 3: fire has 6 or 0, reload 5 or 1, thermal 4 or 2.
    region.SetColumn(isFlipped ? 0 : 6);
    ForChild(region, "Grid: Fire Layout Left", [&](UIElement& side) { side.SetVisibility(isFlipped ? Visible : Hidden); });
    ForChild(region, "Grid: Fire Layout Right", [&](UIElement& side) { side.SetVisibility(isFlipped ? Hidden : Visible); });
}

void PlaceReloadRegion(UIElement& region, bool isFlipped, RectOffset margin)
{
    region.SetColumn(isFlipped ? 1 : 5);
    region.SetMargin(margin);
    for (const char* name : {"Image: Arrow", "Image: Progress"})
        ForChild(region, name, [&](UIElement& image) {
            image.SetHorizontalAlignment(isFlipped ? Right : Left);
            // A scale of -1 across mirrors the picture, so one image serves both sides.
            image.SetScale({isFlipped ? -1.f : 1.f, 1});
        });
    ForChild(region, "Image: Oval", [&](UIElement& oval) {
        RectOffset ovalMargin = oval.GetMargin();
        ovalMargin.left = isFlipped ? -43 : -2;
        oval.SetMargin(ovalMargin);
        oval.SetAngle(isFlipped ? 34.68f : -34.68f);
    });
}

void PlacePauseButton(UIElement& button, bool isFlipped)
{
    button.SetHorizontalAlignment(isFlipped ? Right : Left);
    ForChild(button, "Image: Oval", [&](UIElement& oval) {
        RectOffset margin = oval.GetMargin();
        margin.left = isFlipped ? -25 : -80;
        margin.right = isFlipped ? -55 : 0;
        oval.SetMargin(margin);
        oval.SetAngle(isFlipped ? -45 : 45);
    });
}

} // namespace

LayoutGroup::LayoutGroup()
    : flipControls(SettingsManager::Instance()->GetFlipControls()), flipZoomControl(SettingsManager::Instance()->GetFlipZoomControl()),
      controlSpacing(SettingsManager::Instance()->GetControlSpacing())
{
}

// ---- What is stored

Task<> ControlLayoutManager::OnProfileReady(int /*bootCount*/)
{
    // OnCreate has read them once already, and this replaces what it found.
    RestoreLayouts();
    co_return;
}

void ControlLayoutManager::RestoreLayouts()
{
    for (std::size_t index = 0; index < layoutGroups.size(); ++index)
        layoutGroups[index] = ReadGroup(PlayerPrefsHelper::ReadString(GetKey(ToText(index)), ""));
    defaultGroupIndex = PlayerPrefsHelper::ReadInt(GetKey("DefIdx"), -1);
    // defaultGroupIndex may stay at -1 for no choice, but Enable needs a real slot in
    // lastGroupIndex, so -1 becomes 0 here and 7 would become 2.
    lastGroupIndex = std::clamp(defaultGroupIndex, 0, static_cast<int>(layoutGroups.size()) - 1);
    lastReadScreenWidth = Screen::width;
    lastReadScreenHeight = Screen::height;
}

void ControlLayoutManager::ValidateStoredLayouts()
{
    // Both are -1 until RestoreLayouts has run, and before that there is nothing to renew.
    if (lastReadScreenWidth > 0 && lastReadScreenHeight > 0 &&
        (lastReadScreenWidth != Screen::width || lastReadScreenHeight != Screen::height))
        RestoreLayouts();
}

int ControlLayoutManager::GetActiveGroup()
{
    // The upper bound is checked because the stored number is taken as it is. A negative one
    // passes through and means that no slot is active.
    const int index = Instance()->defaultGroupIndex;
    return canCustomiseControls && index < static_cast<int>(Instance()->layoutGroups.size()) ? index : -1;
}

void ControlLayoutManager::StoreDefault(int index)
{
    defaultGroupIndex = index;
    PlayerPrefsHelper::WriteInt(GetKey("DefIdx"), index);
    Preferences::Save();
}

void ControlLayoutManager::SetActiveGroup(int index)
{
    if (!canCustomiseControls)
        return;
    // Disable leaves lastGroupIndex alone, so that Enable can return to this slot. The index must
    // be from 0 to 2, as GetLayoutGroup uses it unchecked.
    StoreDefault(lastGroupIndex = index);
    // An empty slot still becomes the default, but then the settings stay as they are.
    if (const LayoutGroup* group = GetLayoutGroup(index)) {
        SettingsManager& settings = *SettingsManager::Instance();
        settings.SetFlipControls(group->flipControls);
        settings.SetFlipZoomControl(group->flipZoomControl);
        settings.SetControlSpacing(group->controlSpacing);
    }
}

void ControlLayoutManager::Disable()
{
    // The settings that the slot had brought stay in force, as only the stored index goes to -1.
    StoreDefault(-1);
}

void ControlLayoutManager::UpdateLayout(const LayoutGroup& newLayoutGroup)
{
    if (defaultGroupIndex < 0 || defaultGroupIndex >= static_cast<int>(layoutGroups.size()))
        return;
    layoutGroups[defaultGroupIndex] = newLayoutGroup;
    PlayerPrefsHelper::WriteString(GetKey(ToText(defaultGroupIndex)), WriteGroup(newLayoutGroup));
    StoreDefault(defaultGroupIndex); // The screen may have another size than when he chose it.
}

// ---- Where the controls are

UIElement* ControlLayoutManager::GetControlUI(std::span<XUIInGameControl* const> controls, std::string_view layoutID)
{
    const auto found = std::ranges::find(controls, layoutID, [](const XUIInGameControl* control) { return control->layoutID; });
    return found == controls.end() ? nullptr : (*found)->uiElement.Get();
}

void ControlLayoutManager::PerformLayout(HUDParts parts, std::span<XUIInGameControl* const> controls)
{
    // The parts are a copy, so the caller's own stay as they were. An id that no control has puts
    // null in place of what was passed.
    parts.fireRegion = GetControlUI(controls, "FIRE");
    parts.reloadRegion = GetControlUI(controls, "RELOAD");
    parts.thermal = GetControlUI(controls, "THERMAL");
    parts.powerUpButtons = {GetControlUI(controls, "POWERUP1"), GetControlUI(controls, "POWERUP2"), GetControlUI(controls, "POWERUP3")};
    PerformLayout(parts);
}

void ControlLayoutManager::PerformLayout(const HUDParts& parts)
{
    const LayoutGroup settings;
    const bool isFlipped = settings.flipControls;
    // Flipping the zoom counts relative to the controls: both flags or neither put the slider on
    // the right, and just one of them puts it on the left, with the buffs on the opposite side.
    const bool isMixed = settings.flipControls != settings.flipZoomControl;
    const Margins margins = GetMargins(settings.controlSpacing, isFlipped);
    if (parts.zoomSlider)
        PlaceSlider(*parts.zoomSlider, isMixed, margins.zoomSlider);
    if (parts.fireRegion)
        PlaceFireRegion(*parts.fireRegion, isFlipped);
    if (parts.reloadRegion)
        PlaceReloadRegion(*parts.reloadRegion, isFlipped, margins.reload);
    if (parts.thermal) {
        parts.thermal->SetColumn(isFlipped ? 2 : 4);
        parts.thermal->SetMargin(margins.thermal);
    }
    if (parts.buffs)
        parts.buffs->SetHorizontalAlignment(isMixed ? Right : Left);
    if (parts.pause)
        PlacePauseButton(*parts.pause, isFlipped);
    if (parts.arenaRanking)
        parts.arenaRanking->VisitChildren([&](UIElement& child) { child.SetColumn(isMixed ? 2 : 0); });
    if (parts.powerUps)
        parts.powerUps->SetMargin(margins.powerUps);
    for (UIElement* button : parts.powerUpButtons)
        if (button)
            button->SetMargin(margins.powerUpButtons);

    // The root is reached through the fire region, so without that region no offset, alpha or
    // scale is set.
    const UIRoot* root = parts.fireRegion ? parts.fireRegion->GetRoot() : nullptr;
    if (!root)
        return;
    // GetIsEnabled has to be asked first, since GetActiveGroup gives -1 when no slot holds, and
    // that is no index for GetLayoutGroup.
    const LayoutGroup* own = GetIsEnabled() ? Instance()->GetLayoutGroup(GetActiveGroup()) : nullptr;
    for (XUIInGameControl* control : root->GetSceneObject().GetComponentsInChildren<XUIInGameControl>(true)) {
        const LayoutItem* stored = own ? own->layouts.TryGet(control->layoutID) : nullptr;
        // A control without a stored item gets the plain one, with offset 0, alpha 1 and scale 1,
        // which also undoes what an earlier layout had set.
        const LayoutItem item = stored ? *stored : LayoutItem();
        control->SetOffset({item.x, item.y});
        control->SetAlpha(item.alpha);
        control->SetScale(item.scale);
    }
}

#include "world/player/controls/ControlLayoutManager.described.h"
