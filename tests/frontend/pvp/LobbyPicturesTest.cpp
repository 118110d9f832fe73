/*
 * Takes pictures of the screens on one walk from the lobby through a won match to the chest and
 * back to the map. Each step waits for its screen, and whatever moves or depends on the date is
 * stopped, hidden or timed before ExpectPictures looks. The constructor prepares window, data and
 * server before the game starts.
 */
#include <cmath>
#include <numbers>

#include "engine/Time.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/pvp/ModalDialog_PvPChestUnlock.h"
#include "frontend/pvp/XUIPanelMapDetails_PvP.h"
#include "frontend/pvp/XUIPvPChestGroup.h"
#include "tests/pvp/MatchVisit.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Makes the two helpers callable from a test that has another base.
struct ScreenPictures : ScreenPictureTest {
    using ScreenPictureTest::ExpectPictures;
    using ScreenPictureTest::SetScreen;
};

class LobbyPicturesTest : public MatchVisit
{
protected:
    LobbyPicturesTest()
    {
        OpenWindow();
        UseSample();
        for (const char* file : {"LiveTweaks.JSON", "ChallengeSeason.JSON"}) // Some hours bring more trophies, and the map counts down.
            Files::Replace(serverFolder.path / "content/data" / file, "[]");
        // Comes after the files are replaced, so that the new server starts with the emptied ones.
        RestartServer();
        Plan(R"({"players": ["madeupAda"], "killsAfter": [0]})");
        Start();
    }
    // Later tests expect the usual size.
    ~LobbyPicturesTest() override { ScreenPictures::SetScreen(1280, 720); }

    static void ExpectPictures(const char* name)
    {
        // Stopped before every picture, so that no caller has to think of it.
        StopTauntButton();
        ScreenPictures::ExpectPictures(fmt::format("frontend/pvp/{}", name));
    }
};

TEST_F(LobbyPicturesTest, FromTheMapToTheChest)
{
    ASSERT_TRUE(AwaitMenu() && AwaitMode(MenuModes::map));
    PVPManager::Instance()->SetScheduledMatchOverride1v1("yardStandard"); // Then always an hour is left.
    ASSERT_TRUE(OpenLobby() && AwaitThat([] { return GetLobby().GetIsValidForPurchaseConsuming(); }));
    Run(1);
    ExpectPictures("Lobby");
    Touch("Button: Action Right");
    ASSERT_TRUE(Wait([] { return GetElements().uiElementCountdown->GetVisibility() == UIElement::VisibilityType::Visible; }, 30));
    ExpectPictures("Found");
    ASSERT_TRUE(Wait([] { return GetMatch() && GetMatch()->MatchPlayModeActive(); }, 60));
    EXPECT_EQ(Finish(2), "Victory");
    Run(5);
    ExpectPictures("Result");
    Touch("Button: Action Right");
    ASSERT_TRUE(AwaitThat([] { return GetLobby().GetIsValidForPurchaseConsuming(); }));
    Run(0.5f);
    Touch(GetElements().chestGroupUI->buttonAction->GetSceneObject());
    ASSERT_TRUE(AwaitThat(&ModalDialog_PvPChestUnlock::IsOpen));
    Run(1);
    // Goes on until the time is just past a multiple of a full turn, so the chest always hangs
    // alike. A frame of 0.02 can't leap over the window of 0.03: at 12.56 the remainder is 6.277,
    // at 12.58 it is 0.014, and the loop ends.
    while (std::fmod(Time::unscaledTime, 2 * std::numbers::pi) > 0.03) // The chest swings.
        World::Frame(0.02f);
    ExpectPictures("Chest");
    ModalDialogPrefabBase::FindOpen<ModalDialog_PvPChestUnlock>()->DoAndroidBackButton({});
    Run(1);
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_TRUE(AwaitThat([] { return CastTo<XUIPanelMapDetails_PvP>(MenuMode_Map::GetInstance()->GetShownDetails()) != nullptr; }))
        << "He comes back to the details that led him away.";
    Run(1);
    World::FindObject<XUIPanelMapDetails_PvP>()->uiTextBlockTimer->SetVisibility(UIElement::VisibilityType::Hidden); // It's the month's.
    for (const char* moving : {"Ticker Tape", "Touch Controller"}) // The news and the map's windmills.
        World::FindSceneObject(moving)->SetActive(false);
    World::FindObject<XUIMapColumn>()->GetSceneObject().SetActive(false); // Its events count down.
    ExpectPictures("Details");
}

} // namespace
