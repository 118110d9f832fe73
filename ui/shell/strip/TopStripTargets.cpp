/*
 * Gives lessons the strip's back button to point at. Both registered targets share one finder,
 * which checks on each request whether the shop is open.
 */
#include "ui/shell/strip/TopStripTargets.h"

#include "flow/menus/MenuController.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

bool IsShopOpen()
{
    // Read afresh on each call; a shop that doesn't exist counts as closed.
    const IMenuOverlay* shop = *MenuController::shopFoldout;
    return shop && shop->IsOverlayEnabled();
}

TutorialPlace FindBackButton(bool hidesMessage)
{
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    return {strip ? strip->GetBackButton() : nullptr, FocusOrientation::BottomRightCorner, hidesMessage};
}

/// In the shop the button only closes that, which isn't what the message means.
TutorialPlace FindWayBack(const TutorialTarget::Request& /*request*/)
{
    return FindBackButton(IsShopOpen());
}

const TutorialTarget back("back", &FindWayBack);
const TutorialTarget home("home", &FindWayBack);

} // namespace

TutorialPlace FindWayOutOfShop()
{
    // Here closing the shop is exactly what is wanted, so the message stays.
    return IsShopOpen() ? FindBackButton(false) : TutorialPlace();
}
