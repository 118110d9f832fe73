/*
 * Loads the sample's interface scene without the rest of the game and sends it raw touches. The
 * fixture builds a new world, creates the two managers and then loads the scene; tests find
 * objects by name, turn their positions into screen points and touch there, one frame for each
 * phase. Success shows in a tile's colour or in the order of a panel's children.
 */
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "program/interface/ColouredRectangle.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"

namespace
{

class InterfaceTest : public testing::Test
{
protected:
    InterfaceTest()
    {
        World::Reset();
        Files::packageFolder = "sample";
        UIManager::Create();
        Zub::InputManager::Create();
        const auto load = Scene::Load("Interface", SceneLoadMode::Replace);
        // Frames of no length let the loading go on while the game's time stands still.
        while (!load->IsDone())
            World::Frame(0);
        World::Frame(0.1f);
    }
    // The folder is static and would otherwise stay set for the tests that follow.
    ~InterfaceTest() override { Files::packageFolder.clear(); }

    static SceneObject& Find(std::string_view name) { return *World::FindSceneObject(name); }
    static Vector2 PlaceOf(const SceneObject& object)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(object.GetTransform().GetPosition());
        return {point.x, point.y};
    }
    static void Touch(Vector2 point, TouchPhase phase)
    {
        // The type is named from the global scope, as the method of the same name hides it here.
        Input::Send(::Touch{.fingerId = 1, .position = point, .phase = phase});
        World::Frame(0.1f);
    }
    static void Tap(const SceneObject& object)
    {
        const Vector2 point = PlaceOf(object);
        Touch(point, TouchPhase::Began);
        Touch(point, TouchPhase::Ended);
        World::Frame(0.1f);
    }
    static Color ColourOf(const SceneObject& button) { return button.GetComponentInChildren<ColouredRectangle>()->GetColour(); }

    const LogCapture log;
};

TEST_F(InterfaceTest, ADialogTakesAllTouchesWhileItIsOpen)
{
    const SceneObject& tile = Find("FirstTile");
    const Color first = ColourOf(tile);
    Tap(tile);
    const Color second = ColourOf(tile);
    EXPECT_NE(second, first);

    Tap(Find("Open"));
    ASSERT_TRUE(World::FindSceneObject("Dialog"));
    // The same place that changed the colour before the dialog opened, so only the dialog can be
    // what keeps the touch away.
    Tap(tile);
    EXPECT_EQ(ColourOf(tile), second) << "The dialog lies before it.";
    Tap(Find("DialogTile"));
    EXPECT_NE(ColourOf(Find("DialogTile")), first);

    Tap(Find("Close"));
    EXPECT_FALSE(World::FindSceneObject("Dialog"));
    Tap(tile);
    EXPECT_NE(ColourOf(tile), second);
    // The message is evaluated only if the check fails, so there is a first line to read.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(InterfaceTest, RowsAreDraggedIntoOrder)
{
    const auto& column = Find("Column").RequireComponent<UIStackPanel>();
    // Held by reference and not by index, since the index is what the drag changes, here from 0 to
    // 2.
    const Ref<UIElement> first = column.GetChildren()[0];
    const Vector2 start = PlaceOf(first->GetSceneObject());
    const Vector2 end = PlaceOf(column.GetChildren()[2]->GetSceneObject());
    Touch(start, TouchPhase::Began);
    Touch(start, TouchPhase::Moved);
    Touch(end, TouchPhase::Moved);
    Touch(end, TouchPhase::Moved);
    Touch(end, TouchPhase::Ended);
    // Two long frames, so that the rows have settled before their order is read.
    World::Frame(1);
    World::Frame(1);
    EXPECT_EQ(column.GetChildren()[2], first);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

} // namespace
