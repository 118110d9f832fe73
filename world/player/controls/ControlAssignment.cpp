/*
 * Turns key names from the data into at most two inputs for a control, reads them and names them
 * for the player. The constructor resolves each name to an axis direction or a key code. Update
 * then merges both inputs into one state, and the display functions look up a text for each valid
 * input.
 */
#include "world/player/controls/ControlAssignment.h"

#include <fmt/format.h>

#include "core/EnumHelper.h"
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "ui/text/TextManager.h"
#include "world/player/controls/PlatformInputManager.h"

namespace
{

bool IsMouseButton(KeyCode key)
{
    return key >= KeyCode::Mouse0 && key <= KeyCode::Mouse6;
}

bool IsPressed(const KeyCodeAxisDef& axis)
{
    const float value = Input::GetAxis(axis.axisName);
    switch (axis.isPressedStatus) {
    case KeyCodeAxisDef::AxisStatus::Zero:
        return value == 0;
    case KeyCodeAxisDef::AxisStatus::Pos:
        return value > 0;
    case KeyCodeAxisDef::AxisStatus::Neg:
        return value < 0;
    }
    return false;
}

ControlAssignment::InputDef ToInputDef(std::string_view name)
{
    if (name.empty())
        return {};
    // Axis names are tried first, so a name found there never reaches the key lookup. An unknown
    // name leaves an input that isn't Valid, which Update and the display names pass over.
    if (const KeyCodeAxisDef* axis = PlatformInputManager::GetKeycodeAxisDefinition(name))
        return {.axisDef = axis};
    const KeyCode code = Input::FindKey(name);
    if (code == KeyCode::None)
        Log::Error(fmt::format("PlatformInputManager: unknown input code {}", name));
    return {.code = code};
}

std::string GetName(const ControlAssignment::InputDef& input)
{
    if (input.axisDef)
        return std::string(input.axisDef->codeName);
    if (IsMouseButton(input.code))
        return fmt::format("Mouse{}", static_cast<int>(input.code) - static_cast<int>(KeyCode::Mouse0) + 1);
    const std::string name(EnumHelper::EnumName(input.code));
    // A name such as "Alpha1" becomes "1".
    return name.starts_with("Alpha") ? name.substr(5) : name;
}

} // namespace

ControlAssignment::ControlAssignment(std::string_view keyCodes)
{
    for (InputDef& input : inputDef) {
        // Without a separator find gives npos, so the rest of the string is the name.
        // "R|MouseWheelUp" gives R with end 1, then MouseWheelUp with end 12, and nothing is left.
        // Names after the second are ignored.
        const std::size_t end = std::min(keyCodes.find('|'), keyCodes.size());
        input = ToInputDef(keyCodes.substr(0, end));
        keyCodes.remove_prefix(std::min(end + 1, keyCodes.size()));
    }
}

void ControlAssignment::Update(bool mouseButtonsValid)
{
    state = {};
    for (const InputDef& input : inputDef) {
        if (input.axisDef) {
            const bool isPressed = IsPressed(*input.axisDef);
            // An axis gives only its present value, so pressed and held are the same for it while
            // the condition lasts.
            state.pressed |= isPressed;
            state.held |= isPressed;
        } else if (input.code != KeyCode::None && (mouseButtonsValid || !IsMouseButton(input.code))) {
            state.pressed |= Input::WentDown(input.code);
            state.held |= Input::IsHeld(input.code);
        }
    }
}

std::string ControlAssignment::GetDisplayName(int index) const
{
    if (index < 0 || index >= maxInputDefs || !inputDef[index].Valid())
        return {};
    const std::string name = GetName(inputDef[index]);
    const std::string key = "TX_OPTION_KeyCode_" + name;
    return TextManager::GetHasMessage(key) ? TextManager::Msg(key) : name;
}

std::pair<std::string, int> ControlAssignment::JoinDisplayNames(std::string_view separator) const
{
    std::string joined;
    int count = 0;
    for (int index = 0; index < maxInputDefs; ++index) {
        if (!inputDef[index].Valid())
            continue;
        if (count++ > 0)
            joined += separator;
        joined += GetDisplayName(index);
    }
    return {joined, count};
}

#include "world/player/controls/ControlAssignment.described.h"
