/*
 * Plays through a real interface scene with simulated touches and keys, and reads the results from
 * the sprites, colours and positions of its elements. The fixture loads the scene anew for each
 * test, and its helpers turn an object's place into a screen point, send a touch there and let a
 * frame pass. Several tests end by checking that nothing was logged on the way, so a warning fails
 * them too.
 */
#include "core/Helper.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

class InterfaceTest : public testing::Test
{
protected:
    InterfaceTest()
    {
        World::Reset();
        Screen::width = 1280; // Other tests may have changed it since.
        Screen::height = 720;
        Files::packageFolder = "sample";
        // The managers and the provider of data files have to exist before the scene loads, since
        // its elements may ask for them.
        UIManager::Create();
        Zub::InputManager::Create();
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
        const auto load = Scene::Load("Interface", SceneLoadMode::Replace);
        // Loading moves on with the frames, which take no time here. The frame after the loop is
        // the first in which time passes.
        while (!load->IsDone())
            World::Frame(0);
        World::Frame(0.1f);
    }
    // The folder is shared by the whole process and would otherwise stay set for the tests that
    // follow.
    ~InterfaceTest() override { Files::packageFolder.clear(); }

    static SceneObject& Find(std::string_view name) { return *World::FindSceneObject(name); }
    static Vector2 PlaceOf(const SceneObject& object)
    {
        const Vector3 point = Camera::GetMain()->WorldToScreen(object.GetTransform().GetPosition());
        return {point.x, point.y};
    }
    // A frame follows each touch, so two phases of one finger do not fall into the same frame.
    static void Touch(Vector2 point, TouchPhase phase)
    {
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
    static Color ColourOf(const SceneObject& button) { return button.GetComponentInChildren<UIBorder>()->GetVertexColour(); }

    // As a member it is built before the constructor's body runs, so it also hears what is logged
    // while the scene loads.
    const LogCapture log;
};

TEST_F(InterfaceTest, SpritesHaveTheirNamesAndBorders)
{
    UIAtlas& atlas = *Assets::Load<UIAtlas>("sprites/Interface.json");
    for (const char* colour : {"Orange", "Blue", "Green", "Yellow", "Grey", "Red"})
        for (const char* state : {"", " down"}) {
            const int index = atlas.GetSpriteIndex(fmt::format("Button_{}{}", colour, state));
            ASSERT_GE(index, 0) << colour << state;
            const RectOffset border = atlas.GetBorderSizeInPixels(*atlas.GetSpriteInfo(index), *atlas.GetSpriteUVs(index));
            // All twelve sprites, six colours in two states, are 24 pixels wide and high with a
            // border of 3 on each side.
            EXPECT_TRUE(border == (RectOffset{3, 3, 3, 3}));
            EXPECT_EQ(atlas.GetSizeInPixels(*atlas.GetSpriteUVs(index)), (Size{24, 24}));
        }
    ASSERT_TRUE(atlas.ContainsSprite("MET_Timer"));
    // Two names may stand for the same picture, so both must start at the same place in the atlas.
    EXPECT_EQ(atlas.GetNamedSpriteUVs("MET_Timer")->left, atlas.GetNamedSpriteUVs("Clock")->left);
}

TEST_F(InterfaceTest, AButtonShowsThatItIsHeld)
{
    const auto& face = Find("Play/PlayParts/Face").RequireComponent<UIBorder>();
    const Vector2 place = PlaceOf(face.GetSceneObject());
    Touch(place, TouchPhase::Began);
    EXPECT_EQ(face.GetAtlasSprite(), "Button_Orange down");
    Touch(place, TouchPhase::Ended);
    EXPECT_EQ(face.GetAtlasSprite(), "Button_Orange");
}

TEST_F(InterfaceTest, AScreenGetsTheColoursOfItsScheme)
{
    const auto& praise = Find("Praise").RequireComponent<UITextBlock>();
    // The colour arrives some time after the scene. The loop waits for it for up to 100 frames,
    // ten seconds of the game's time, and stops as soon as the text is no longer white.
    for (int i = 0; i < 100 && praise.GetFontColour() == Color::white; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(praise.GetFontColour(), (Color{1, 0.7f, 0, 1}));
}

TEST_F(InterfaceTest, ADialogTakesAllTouchesWhileItIsOpen)
{
    const SceneObject& tile = Find("FirstTile");
    const Color first = ColourOf(tile);
    Tap(tile);
    const Color second = ColourOf(tile);
    EXPECT_NE(second, first);

    Tap(Find("Open"));
    ASSERT_TRUE(World::FindSceneObject("Dialog"));
    // The tile has not moved, so this touch lands on the same point as before, but the dialog must
    // keep it from the tile.
    Tap(tile);
    EXPECT_EQ(ColourOf(tile), second) << "The dialog lies before it.";
    Tap(Find("DialogTile"));
    EXPECT_NE(ColourOf(Find("DialogTile")), first);

    Tap(Find("Close"));
    World::Frame(0.1f);
    EXPECT_FALSE(World::FindSceneObject("Dialog"));
    Tap(tile);
    EXPECT_NE(ColourOf(tile), second);
    // The message is put together only on failure, so the first line is not read while the list is
    // empty.
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(InterfaceTest, RowsAreDraggedIntoOrder)
{
    const auto& column = Find("Column").RequireComponent<UIStackPanel>();
    const Ref<UIElement> first = column.GetChildren()[0];
    const Vector2 start = PlaceOf(first->GetSceneObject());
    const Vector2 end = PlaceOf(column.GetChildren()[2]->GetSceneObject());
    // The finger stays one frame where it started, then goes two rows on in a single move, and
    // rests there for another frame before it lets go.
    Touch(start, TouchPhase::Began);
    Touch(start, TouchPhase::Moved);
    Touch(end, TouchPhase::Moved);
    Touch(end, TouchPhase::Moved);
    Touch(end, TouchPhase::Ended);
    // Two long frames let the rows come to rest before their order is read.
    World::Frame(1);
    World::Frame(1);
    // The row that was first is now the third, and it is still the same element, not a copy.
    EXPECT_EQ(column.GetChildren()[2], first);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(InterfaceTest, TheListScrollsUnderItsButtons)
{
    const auto& list = Find("List").RequireComponent<UIScrollViewer>();
    const auto rows = list.GetChild()->GetChildren();
    ASSERT_EQ(rows.size(), 1000u);
    const SceneObject& button = *Helper::FindInChildren(rows[3].Get(), "Button");
    const Color first = ColourOf(button);
    Tap(button);
    const Color second = ColourOf(button);
    EXPECT_NE(second, first);

    Vector2 finger = PlaceOf(button);
    Touch(finger, TouchPhase::Began);
    // Five moves of 60 pixels lift the finger by 300, and the position falls below zero as the
    // list moves up.
    for (int i = 0; i < 5; ++i)
        Touch(finger += Vector2{0, 60}, TouchPhase::Moved);
    const float held = list.GetScrollPosition().y;
    Touch(finger, TouchPhase::Ended);
    EXPECT_LT(held, -100);
    // The touch began on a button, but once it became a drag its release must not count as a tap.
    EXPECT_EQ(ColourOf(button), second) << "The list took the touch over.";
    World::Frame(0.1f);
    EXPECT_LT(list.GetScrollPosition().y, held) << "It coasts.";

    finger = PlaceOf(list.GetSceneObject());
    Touch(finger, TouchPhase::Began);
    // This time the finger goes down by 600 pixels, further than the list had scrolled, so it
    // passes its start at 0. That shows only while the finger holds it.
    for (int i = 0; i < 5; ++i)
        Touch(finger -= Vector2{0, 120}, TouchPhase::Moved);
    EXPECT_GT(list.GetScrollPosition().y, 20) << "It can be pulled beyond its end.";
    Touch(finger, TouchPhase::Ended);
    // Three seconds are enough for the list to spring back.
    for (int i = 0; i < 30; ++i)
        World::Frame(0.1f);
    EXPECT_NEAR(list.GetScrollPosition().y, 0, 0.1f);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(InterfaceTest, ALineCanBeTyped)
{
    const SceneObject& line = Find("Typed");
    const auto& text = *line.GetComponentInChildren<UITextBlock>();
    Tap(line);
    EXPECT_TRUE(text.GetHasCaretCursor());
    // The typed text is added at the end of what the line already holds. Return then ends the
    // typing, and the caret goes.
    Input::Send(TypedText{", please"});
    Input::Send(KeyChange{KeyCode::Return, true});
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FALSE(text.GetHasCaretCursor());
    EXPECT_EQ(text.GetText(), "Type here, please");
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
}

TEST_F(InterfaceTest, TheWindmillTurnsInItsPicture)
{
    const Camera* view = Find("Picture").RequireComponent<UIViewport3D>().GetViewCamera();
    ASSERT_TRUE(view);
    EXPECT_TRUE(view->target);
    // Follows the point at 1 on the x axis of the sails, as the picture's own camera sees it,
    // where the viewport runs from 0 to 1.
    const auto findTip = [&] { return view->WorldToViewport(Find("Windmill/Sails").GetTransform().TransformPoint({1, 0, 0})); };
    const Vector3 before = findTip();
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    const Vector3 after = findTip();
    EXPECT_GT(Distance(after, before), 0.05f);
    // The tip has to stay within the middle of the picture, from 0.2 to 0.8 both ways, so that the
    // mill is neither cut off nor out of view.
    EXPECT_TRUE((Rect{0.2f, 0.2f, 0.6f, 0.6f}.Contains({after.x, after.y}))) << after.x << " " << after.y;
}

} // namespace
