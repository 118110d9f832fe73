// TutorialTarget.h: what lessons can point at. Each screen registers its elements by their ids, static variables beside its code:
//
//     const TutorialTarget play("missionPlay", [](const TutorialTarget::Request&) -> TutorialPlace {
//         const auto* screen = MenuController::RawLogicMode<MenuMode_Map>();
//         return {screen ? screen->GetPlayButton() : nullptr, FocusOrientation::TopLeft};
//     });
//
// Then the finger of a lesson with the target "missionPlay" stands at the upper left of that button while it can be touched.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

class UIElement;

/// Where the finger stands at an element, and from where it points.
enum class FocusOrientation : std::int32_t {
    None, ///< there is no finger
    ScreenTop,
    ScreenMiddle,
    ScreenBottom,
    Right,
    Left,
    LeftUpDown, ///< it moves up and down there
    Top,
    TopLeft,
    TopLeftCorner,
    TopRight,
    TopRightCorner,
    Bottom,
    BottomRight,
    BottomRightMiddle,
    BottomRightCorner,
    BottomRightCorner2,
    BottomLeft,
    BottomLeftMiddle,
    LeftTop,
    LeftTopMiddle,
    LeftBottom,
    MiddleIsh,
    HideMessage,
    MiddleDrag ///< it drags the element to where it belongs
};

/// The side on which there is most room, by the quarter of the screen in which the element is.
FocusOrientation DetermineBestSide(const UIElement& element);

struct TutorialPlace {
    UIElement* element = nullptr; ///< null if there is nothing to point at now
    FocusOrientation side = FocusOrientation::TopRight;
    bool hidesMessage = false; ///< what the lesson says would stand in the way
};

class TutorialTarget
{
public:
    struct Request {
        std::span<const std::string_view> arguments;        ///< of "mission:mdeRifle:2" those are "mdeRifle" and "2"
        FocusOrientation side = FocusOrientation::TopRight; ///< for elements that leave it to the lesson
        bool isNew = false;                                 ///< nobody has looked for it just before: the screen may bring it into view
    };
    /// Asked in each frame, so it should take no memory.
    using Locate = TutorialPlace (*)(const Request& request);

    TutorialTarget(std::string_view id, Locate locate);
    ~TutorialTarget();
    TutorialTarget(const TutorialTarget&) = delete;

    /// By "back" or "mission:mdeRifle:2". Several may have the same id: the first with an element counts.
    static TutorialPlace Find(std::string_view id, FocusOrientation side = FocusOrientation::TopRight, bool isNew = false);

    /// Whether some screen has it. Without what follows the first colon.
    static bool IsKnown(std::string_view id);

private:
    static std::vector<const TutorialTarget*>& GetList();

    const std::string_view id;
    const Locate locate;
};
