/*
 * Draws a question with two buttons and compares the frame with a stored picture. Only the parts
 * that the dialog needs are set up: texts, the UI manager, and the menu controller with its
 * prefabs.
 */
#include "engine/Assets.h"
#include "engine/Files.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "tests/support/PictureTest.h"
#include "ui/framework/root/UIManager.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"

namespace
{

// Takes the place of the boot screen, so that nothing of it gets into the picture.
class EmptyScreen final : public MenuMode
{
};

class QuestionPictureTest : public PictureTest
{
protected:
    QuestionPictureTest() { Files::packageFolder = "sample"; }
    ~QuestionPictureTest() override { Files::packageFolder.clear(); }

    const MenuModeRegistration<EmptyScreen> boot{MenuModes::boot};
};

TEST_F(QuestionPictureTest, HasItsTextsAndButtons)
{
    TextManager::Init();
    UIManager::Create();
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuControllerAssets.json"));
    World::Instantiate(*Assets::Load<SceneObject>("menus/MenuController.json"));
    // Without the prefabs there would be no dialog to draw, so the test stops here.
    ASSERT_TRUE(MenuController::Instance() && MenuController::uiPrefabs());
    ModalDialog_GenericConfirmation::ShowTwoButton({.title = "Give up?",
                                                    .prompts = {"The truck gets away, and <C:Y>Mila<C:W> with it."},
                                                    .positivePrompt = "Give up",
                                                    .negativePrompt = "Play on"});
    // Gives the dialog 0.6 s to open, in equal steps so that the picture comes out the same.
    for (int frame = 0; frame < 30; ++frame)
        World::Frame(0.02f);
    ExpectFrame("ui/shell/Question.png");
}

} // namespace
