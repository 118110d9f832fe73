// ControlAssignment.h: what the player can do, and the keys by which he does it.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/Reflect.h"
#include "engine/input/KeyCode.h"

/// Data and scripts hold the numbers.
KNOWN_AS("PlatformInputManager+Controls")
enum class Controls : std::int32_t {
    None,
    Pause,
    Fire,
    Reload,
    ZoomIn,
    ZoomOut,
    Thermal,
    PowerupSM, ///< slow motion
    PowerupAP, ///< armour piercing
    PowerupSC, ///< scanner
    PowerupSU, ///< supercharge
    ShowTips,
    TauntMenu,
    TauntMute,
    TauntIcon1,
    TauntIcon2,
    TauntIcon3,
    TauntIcon4,
    TauntIcon5,
    TauntIcon6,
    TauntIcon7,
    TauntIcon8,
    TauntIcon9,
    TauntIcon10,
    TauntText1,
    TauntText2,
    TauntText3,
    TauntText4,
    TauntText5,
    TauntText6,
    TauntText7,
    TauntText8,
    TauntText9,
    TauntText10
};

/// In the frame in which a key went down it's pressed and held.
struct ControlState {
    bool pressed = false;
    bool held = false;
};

/// A control of "ControlDefinitions.JSON".
struct ControlDefinition {
    REFLECTED(ControlDefinition)

    std::string controlID;     ///< the name of one of Controls, in any case
    std::string baseControlID; ///< if this is the last one of a range, the first one, which comes before it in the file
    std::string keyCodes;      ///< see ControlAssignment
    bool showInControlsMenu = false;
    std::string controlName; ///< the key of a text

    TRANSIENT const ControlDefinition* rangeEndDefinition = nullptr; ///< the last one of the range that begins here

    /// None if there is no such control.
    Controls GetControlEnum() const { return controlEnum; }

private:
    friend class PlatformInputManager;
    TRANSIENT Controls controlEnum = Controls::None;
};

/// One direction of an axis, which counts as a key that is pressed in each frame in which it turns.
struct KeyCodeAxisDef {
    enum class AxisStatus { Zero, Pos, Neg };

    std::string_view codeName; ///< as data call it
    std::string_view axisName; ///< see Input::GetAxis
    AxisStatus isPressedStatus;
};

/// A control and its keys.
class ControlAssignment
{
public:
    static constexpr int maxInputDefs = 2;

    struct InputDef {
        const KeyCodeAxisDef* axisDef = nullptr;
        KeyCode code = KeyCode::None;

        bool Valid() const { return axisDef || code != KeyCode::None; }
    };

    ControlAssignment() = default;
    /// The names of up to two keys, as in "R|MouseWheelUp". An unknown one is logged.
    explicit ControlAssignment(std::string_view keyCodes);

    /// Reads the keys. Those of the mouse may belong to the pointer.
    void Update(bool mouseButtonsValid);

    /// In the player's language. Empty if it has no such key.
    std::string GetDisplayName(int index) const;
    /// All of them, as in "R | Space".
    std::string GetDisplayNameFull() const { return JoinDisplayNames(" | ").first; }
    /// One on each line, and how many there are.
    std::pair<std::string, int> GetDisplayNameFullMultiline() const { return JoinDisplayNames("\n"); }

    std::array<InputDef, maxInputDefs> inputDef;
    ControlState state;

private:
    std::pair<std::string, int> JoinDisplayNames(std::string_view separator) const;
};
