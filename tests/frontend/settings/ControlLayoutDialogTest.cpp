/*
 * Moves the mission's controls about in the layout dialog and checks where they end up, in the
 * dialog and then in a mission. Drag sends the touches of one finger over several frames, and the
 * offsets of the controls tell what came of it. A layout passes from the dialog through its save
 * button to the chosen group, and from there to the next opening or to the mission. The dialog is
 * closed and opened again along the way, so it is looked up afresh instead of being kept. The
 * screen's size is shared by all tests in the process, so the fixture sets it before and after.
 */
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "frontend/settings/ModalDialog_ControlLayout.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/XUIInGameControl.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/buttons/XUIButtonSecondaryA.h"
#include "ui/widgets/options/XUISliderHelper.h"
#include "world/player/controls/ControlLayoutManager.h"

namespace
{

class ControlLayoutDialogTest : public MissionTest
{
protected:
    ControlLayoutDialogTest()
    {
        Screen::width = 1280; // An earlier test may have had a small window.
        Screen::height = 720;
    }
    ~ControlLayoutDialogTest() override
    {
        EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
        // The height needs no such care, as no test here changes it.
        Screen::width = 1280; // For later tests.
    }

    static ModalDialog_ControlLayout* FindDialog() { return World::FindObject<ModalDialog_ControlLayout>(); }
    static void Open()
    {
        ModalDialog_ControlLayout::Open();
        Run(0.5f);
    }
    // The ID must belong to a control of the open dialog, since the search result is dereferenced
    // without a check.
    static XUIInGameControl& FindControl(std::string_view id)
    {
        const auto controls = FindDialog()->GetSceneObject().GetComponentsInChildren<XUIInGameControl>(true);
        return **std::ranges::find(controls, id, &XUIInGameControl::layoutID);
    }
    /// From the middle of the element, by so many pixels, y upwards.
    static void Drag(const UIElement& element, Vector2 way)
    {
        const Vector3 start = element.GetRoot()->GetActiveCamera()->WorldToScreen(element.GetTransform().GetPosition());
        // The finger goes a tenth of the way before it goes all of it, so the drag starts with a
        // small move. For {-300, 200} the positions are 0, then {-30, 20}, then {-300, 200} twice,
        // the last to let go.
        for (const auto& [phase, share] : {std::pair(TouchPhase::Began, 0.f), std::pair(TouchPhase::Moved, 0.1f),
                                           std::pair(TouchPhase::Moved, 1.f), std::pair(TouchPhase::Ended, 1.f)}) {
            // The leading :: picks the type, as Touch is also the function that touches an object.
            Input::Send(::Touch{.fingerId = 1, .position = {start.x + way.x * share, start.y + way.y * share}, .phase = phase});
            World::Frame(0.01f);
        }
        Run(0.1f);
    }
    static void PressBack()
    {
        Press(KeyCode::Escape);
        Run(0.5f);
    }

    const LogCapture log;
};

TEST_F(ControlLayoutDialogTest, TheControlsAreWhereThePlayerPutsThem)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Set before Enable, and both before the dialog opens.
    ControlLayoutManager::canCustomiseControls = true;
    ControlLayoutManager::Instance()->Enable();
    Open();
    const ModalDialog_ControlLayout* dialog = FindDialog();
    const Vector2 usual = UIHelper::GetRegionRect(*FindControl("FIRE").uiElement).GetCenter();
    Drag(*FindControl("FIRE").uiElement, {-300, 200});
    const Rect place = UIHelper::GetRegionRect(*FindControl("FIRE").uiElement);
    // The limits are well below the 300 and 200 pixels of the drag, which leaves room for the grid
    // and for the scale between pixels and the canvas. In these rectangles y grows downwards, so a
    // move up makes it smaller.
    EXPECT_LT(place.GetCenter().x, usual.x - 200);
    EXPECT_LT(place.GetCenter().y, usual.y - 100);
    // std::remainder measures to the nearest multiple, so 9.97 gives -0.03 and passes, where fmod
    // would give 9.97.
    EXPECT_NEAR(std::remainder(place.x, 10), 0, 0.1f) << "It's on the grid.";
    // Moving one control leaves the others alone.
    EXPECT_EQ(FindControl("RELOAD").GetOffset(), Vector2::zero);
    const Vector2 chosen = FindControl("FIRE").GetOffset();

    // A finger that presses a button doesn't take the control along, nor does one that moves the slider.
    Drag(*dialog->buttonReset->GetUI(), {200, -200});
    Drag(dialog->sliderAlpha->uiButton->GetSceneObject().RequireComponent<UIElement>(), {-60, 0});
    EXPECT_EQ(FindControl("FIRE").GetOffset(), chosen);
    // The slider has worked on the control that was moved last, as that one is still selected.
    EXPECT_LT(FindControl("FIRE").GetAlpha(), 1);
    // Much farther than the screen is wide. The control's centre stops at the right edge of the
    // canvas, so half of it can still be reached.
    Drag(*FindControl("RELOAD").uiElement, {3000, 0});
    const Rect canvas = UIHelper::GetRegionRect(*dialog->uiElementCanvas);
    EXPECT_NEAR(UIHelper::GetRegionRect(*FindControl("RELOAD").uiElement).GetCenter().x, canvas.GetRight(), 1);

    // The back key asks, and the next one means no.
    PressBack();
    ASSERT_TRUE(ModalDialog_GenericConfirmation::IsActive());
    PressBack();
    EXPECT_FALSE(FindDialog());
    Open();
    // Neither the place nor the transparency was saved, so both are as they were at first.
    EXPECT_EQ(FindControl("FIRE").GetOffset(), Vector2::zero);
    EXPECT_EQ(FindControl("FIRE").GetAlpha(), 1);

    // The same drag from the same place as before, so it must lead to the same offset, which the
    // checks below compare with.
    Drag(*FindControl("FIRE").uiElement, {-300, 200});
    Touch(FindDialog()->buttonSave->GetSceneObject());
    Run(0.1f);
    // Another group has its own layout. Going there and back shows that saving filled the first
    // one and left the second empty.
    Touch(FindDialog()->buttonGroups.at(1)->GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(FindControl("FIRE").GetOffset(), Vector2::zero) << "This one is new.";
    Touch(FindDialog()->buttonGroups.at(0)->GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(FindControl("FIRE").GetOffset(), chosen);
    PressBack();
    EXPECT_FALSE(FindDialog()) << "There was nothing to save.";
    Open();
    EXPECT_EQ(FindControl("FIRE").GetOffset(), chosen);

    // What he saves holds for the window as it is then.
    Drag(*FindControl("FIRE").uiElement, {-100, 0});
    const Vector2 last = FindControl("FIRE").GetOffset();
    EXPECT_LT(last.x, chosen.x);
    // The width changes between the drag and the save, so the offset must still be right when it
    // is written for another width than it was made in.
    Screen::width = 1600;
    Run(0.1f);
    Touch(FindDialog()->buttonSave->GetSceneObject());
    Run(0.1f);
    PressBack();
    ASSERT_TRUE(Play());
    const UIElement& fire = World::FindSceneObject("Button: Fire Region")->RequireComponent<UIElement>();
    // The length of the difference compares both coordinates at once and allows for rounding.
    EXPECT_NEAR(Length(fire.GetOffset() - last), 0, 0.01f);
}

TEST_F(ControlLayoutDialogTest, ATouchSelectsAndTheNextOneDoesnt)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ControlLayoutManager::canCustomiseControls = true;
    ControlLayoutManager::Instance()->Enable();
    Open();
    // Returns the text as a copy, so a later touch doesn't change what an earlier one said.
    const auto touch = [](std::string_view id) {
        Touch(FindControl(id).GetSceneObject());
        Run(0.1f);
        return FindDialog()->uiTextBlockInfo->GetText();
    };
    EXPECT_EQ(touch("FIRE"), "Selected: Fire");
    EXPECT_EQ(touch("RELOAD"), "Selected: Reload");
    // Touching the selected control again lets go of it. With nothing selected there is no
    // transparency to show, hence the dash below.
    EXPECT_EQ(touch("RELOAD"), "Arrange controls");
    EXPECT_EQ(FindDialog()->uiTextBlockAlphaValue->GetText(), "-");
}

} // namespace
