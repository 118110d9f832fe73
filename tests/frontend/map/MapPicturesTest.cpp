/*
 * Compares pictures of the way from the map into a mission: the details that open by themselves,
 * the bare map, and the loading screen. Each picture is taken only after things have had time to
 * come to rest, since anything still moving would make it differ from run to run.
 */
#include "flow/FlowServices.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/motion/UIMotions.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using MapPicturesTest = ScreenPictureTest;

} // namespace

TEST_F(MapPicturesTest, TheWayToAMissionLooksRight)
{
    OpenWindow(true);
    const MenuMode_Map& map = *MenuMode_Map::GetInstance();
    ASSERT_TRUE(AwaitThat([&] { return map.GetShownDetails() != nullptr; }));
    Run(3);
    const XUIMapPin& pin = *World::FindSceneObject("Pin Canvas")->GetComponentInChildren<XUIMapPin>();
    pin.uiRotate3D->GetSceneObject().SetActive(false); // It never stands still.
    ExpectPictures("frontend/map/MapDetails");
    // A touch on the ground closes the details, which leaves the map alone for the next picture.
    Touch("Button: Ground");
    Run(0.5f);
    ExpectPictures("frontend/map/Map");

    auto& screen = *World::FindSceneObject("UIRoot:Map")->GetComponentInChildren<XUIPanelMissionLoadingScreen>(true);
    FlowServices::checkAndSetStoryDone("TX_STORY_RegionMDE_First"); // It would come before the mission.
    Touch(pin.button->GetSceneObject());
    Run(0.5f);
    Touch("Button: Continue");
    // The button is enabled only when loading is done, so the picture can't catch a half-filled
    // bar.
    ASSERT_TRUE(AwaitThat([&] { return screen.buttonOverlayContinue->IsEnabled(); }));
    ExpectPictures("frontend/map/MapLoading");
}
