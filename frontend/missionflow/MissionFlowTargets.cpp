// MissionFlowTargets.cpp: what lessons point at when a mission is over.
#include "frontend/missionflow/MenuMode_StoryBoard.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "ui/framework/element/UIElement.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Request = TutorialTarget::Request;

// The dialog is looked up anew on each request. While it isn't open the place holds null, and when
// a boss has the last word, GetContinueButton gives his button instead.
const TutorialTarget completeContinue("completeContinue", [](const Request&) -> TutorialPlace {
    const auto* dialog = ModalDialogPrefabBase::FindOpen<ModalDialog_MissionComplete>();
    return {dialog ? dialog->GetContinueButton() : nullptr, FocusOrientation::TopLeft};
});

// Here the side comes from the request and isn't fixed. If an advert gives a free retry,
// GetRestartButton points at the advert's button, as the paid one is hidden then.
const TutorialTarget restart("restart", [](const Request& request) -> TutorialPlace {
    const auto* dialog = ModalDialogPrefabBase::FindOpen<ModalDialog_MissionComplete>();
    return {dialog ? dialog->GetRestartButton() : nullptr, request.side};
});

/// From below: beside the field is the button that goes on.
const TutorialTarget enterName("enterName", [](const Request&) -> TutorialPlace {
    return {MenuMode_StoryBoard::GetEnterNameButton(), FocusOrientation::BottomRight};
});

// The screen's own static getter supplies the button, so nothing has to be looked up here.
const TutorialTarget storyContinue("storyContinue", [](const Request&) -> TutorialPlace {
    return {MenuMode_StoryBoard::GetContinueButton(), FocusOrientation::TopLeft};
});

} // namespace
