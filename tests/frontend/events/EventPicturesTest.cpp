/*
 * Visits a raid and a medal event in a single run and compares the boss, stage, difficulty and
 * score screens with their pictures. Before each picture it hides what changes by itself, such as
 * times, characters and other players' places.
 */
#include "engine/graphics/Camera.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "tests/frontend/events/EventVisit.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"

namespace
{

using Type = LeaderboardEventType;

TEST_F(EventVisitTest, LooksRight)
{
    // The fixture isn't a picture test itself, so this type makes the inherited function callable
    // from here. It's called without an object.
    struct Pictures : ScreenPictureTest {
        using ScreenPictureTest::ExpectPictures;
    };
    const auto hide = [](Component* element) {
        element->GetSceneObject().RequireComponent<UIElement>().SetVisibility(UIElement::VisibilityType::Hidden);
    };
    const auto expect = [](const char* name) {
        MenuOverlay_TopStrip::GetInstance()->Show(false); // It counts the time.
        Pictures::ExpectPictures(fmt::format("frontend/events/{}", name));
    };
    OpenWindow();
    Start();
    ASSERT_TRUE(EnterCartel());
    ASSERT_TRUE(GoThere(Type::RaidBoss));
    ASSERT_TRUE(ChooseStage(0));
    Run(4);
    hide(Elements().loadoutCharactersUI);
    hide(Elements().raidBossPanel->uiTextBlockTime);
    for (XUIButtonEventItemMini* stage : Elements().eventItemUIsLoadout)
        hide(stage->uiTextBlockValue);
    expect("Boss");
    // The first Escape leads from the stage to the overview, the second out of the event, so that
    // the other one can be opened.
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitState(InterfaceMode::Overview));
    Press(KeyCode::Escape);
    ASSERT_TRUE(GoThere(Type::KillCount));
    hide(Elements().leaderboardUI); // The others go on playing.
    Run(1);
    expect("Stages");
    ASSERT_TRUE(ChooseStage(0));
    hide(Elements().loadoutCharactersUI); // They are never still.
    expect("Difficulty");
    ASSERT_TRUE(Enter());
    const ModalDialog_MissionComplete* result = Fight();
    hide(result->uiTextBlockHeaderTitle2);
    // Walks over a copy, since SetEnabled can change the list of enabled cameras during the loop.
    // Only the camera of the UI stays on, which keeps the mission out of the picture.
    for (Camera* camera : std::vector(Camera::GetEnabled().begin(), Camera::GetEnabled().end()))
        camera->SetEnabled(camera == MenuController::MainUICamera());
    Pictures::ExpectPictures("frontend/events/Score");
}

} // namespace
