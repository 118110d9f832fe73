// EventTargets.cpp: what lessons about events with missions point at.
#include "flow/menus/MenuController.h"
#include "frontend/events/screen/MenuMode_EventMission.h"
#include "ui/shell/lessons/TutorialTarget.h"

namespace
{

// The mode is compared before the cast, so the screen's type is used only while that screen is the
// current one.
const MenuMode_EventMission* FindScreen()
{
    return MenuController::GetMode() == MenuModes::eventMission ? MenuController::RawLogicMode<MenuMode_EventMission>() : nullptr;
}

TutorialPlace PointAt(UIElement* element)
{
    // Without an element there is no side to determine, so a fixed one is given.
    return {element, element ? DetermineBestSide(*element) : FocusOrientation::TopRight};
}

// The screen is looked up anew at every request, so no pointer to it or its elements outlives it
// here.
const TutorialTarget stage("eventMissionType", [](const TutorialTarget::Request&) {
    const MenuMode_EventMission* screen = FindScreen();
    return PointAt(screen ? screen->GetNextMissionType() : nullptr);
});
const TutorialTarget play("eventMissionPlay", [](const TutorialTarget::Request&) {
    const MenuMode_EventMission* screen = FindScreen();
    return PointAt(screen ? screen->GetContinueButton() : nullptr);
});

} // namespace
