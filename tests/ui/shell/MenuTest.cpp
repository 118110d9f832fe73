/*
 * Plays the sample's Menu scene in fixed time steps and reads back what its buttons do. The alpha
 * of the rows is turned into short strings that show the order of the fades, and the active
 * children of Lit are counted between touches. A single line in the log fails the test.
 */
#include "core/Helper.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

TEST(MenuTest, AGraphAnswersTheButtons)
{
    World::Reset();
    const LogCapture log;
    Files::packageFolder = "sample";
    UIManager::Create();
    const auto load = Scene::Load("Menu", SceneLoadMode::Replace);
    // Frames of no length finish the load without using up time of the first fade.
    while (!load->IsDone())
        World::Frame(0);
    const auto rows = World::FindSceneObject("Rows")->GetComponentsInChildren<UITextBlock>();
    // A letter for each row: "^" for one that shows, "-" for one that fades.
    const auto watch = [&] {
        // An underscore is a row that is fully hidden. A state is added when it differs from the
        // last one, so 25 frames of 0.05 s shrink to the eleven states of comes.
        std::string seen;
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
    const auto push = [](const char* button) {
        World::FindSceneObject(button)->GetComponent<UIButton>()->ForceReleaseEvent();
        World::Frame(0.05f);
        World::Frame(0.05f);
    };
    const char* const comes = " _____ -____ --___ ---__ ^--__ ^---_ ^^--_ ^^--- ^^^-- ^^^^- ^^^^^";
    // The state with all rows shown is missing here, because push has already run two frames.
    const char* const goes = " -^^^^ --^^^ ---^^ _--^^ _---^ __--^ __--- ___-- ____- _____";
    EXPECT_EQ(watch(), comes);
    push("Button: Menu");
    EXPECT_EQ(watch(), goes);
    push("Button: Menu");
    EXPECT_EQ(watch(), comes);

    // Each touch lights one badge more, up to all of them.
    std::string badges;
    // Counted before the touch: 2 is the state at the start, and 0 is what a touch makes of five.
    for (int i = 0; i < 5; ++i) {
        const auto lit = World::FindSceneObject("Lit")->GetTransform().GetChildren();
        badges += ToText(std::ranges::count_if(lit, [](const Transform* badge) { return badge->GetSceneObject().IsActiveSelf(); }));
        push("Button: Rank");
    }
    EXPECT_EQ(badges, "23450");
    EXPECT_TRUE(log.lines.empty()) << log.lines[0].second;
    Files::packageFolder.clear();
}

} // namespace
