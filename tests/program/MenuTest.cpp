/*
 * Loads the Menu scene and steps it frame by frame, noting how the opacity of five text rows
 * changes as they appear, and as Space sends them away and brings them back. Each frame becomes
 * one letter a row, so an expected string is the whole course of a fade.
 */
#include "core/Helper.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "engine/input/Input.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

TEST(MenuTest, RowsComeAndGoOneAfterTheOther)
{
    World::Reset();
    const LogCapture log;
    Files::packageFolder = "sample";
    UIManager::Create();
    const auto load = Scene::Load("Menu", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    const auto rows = World::FindSceneObject("Rows")->GetComponentsInChildren<UITextBlock>();
    // A letter for each row: "^" for one that shows, "-" for one that fades.
    const auto watch = [&] {
        std::string seen;
        // 25 frames of 0.05 s cover 1.25 s. A pattern equal to the last one is left out, so the
        // text holds the order of the changes, not how long each lasted.
        for (int i = 0; i < 25; ++i) {
            World::Frame(0.05f);
            std::string now;
            for (const UITextBlock* row : rows)
                now += row->GetFontColour().a == 0 ? '_' : row->GetFontColour().a < 1 ? '-' : '^';
            if (!seen.ends_with(now))
                seen += " " + now;
        }
        return seen;
    };
    const auto press = [] {
        for (const bool down : {true, false}) {
            Input::Send(KeyChange{KeyCode::Space, down});
            World::Frame(0.05f);
        }
    };
    const char* const comes = " _____ -____ --___ ---__ ^--__ ^---_ ^^--_ ^^--- ^^^-- ^^^^- ^^^^^";
    const char* const goes = " -^^^^ --^^^ ---^^ _--^^ _---^ __--^ __--- ___-- ____- _____";
    EXPECT_EQ(watch(), comes);
    press();
    // The two frames of the key press have already run, so the first pattern seen is a fade under
    // way, not "^^^^^".
    EXPECT_EQ(watch(), goes);
    press();
    EXPECT_EQ(watch(), comes);
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    Files::packageFolder.clear();
}

} // namespace
