// TopStripTargets.cpp: what lessons point at on the strip.
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

TutorialPlace FindBackButton(const TutorialTarget::Request& /*request*/)
{
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    return {strip ? strip->GetBackButton() : nullptr, FocusOrientation::BottomRightCorner};
}

const TutorialTarget back("back", &FindBackButton);
const TutorialTarget home("home", &FindBackButton);

} // namespace
