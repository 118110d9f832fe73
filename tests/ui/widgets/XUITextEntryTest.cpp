/*
 * Drives a text entry by touches and keys, and checks both what it reports to its owner and what
 * it shows. EntryScreen loads the widget from its template and collects the callbacks in one
 * string; Type, Press and Take then run a frame and return that string followed by the shown text.
 * So "Mi, Mi" means one change to "Mi", with "Mi" on the line.
 */
#include "ui/widgets/XUITextEntry.h"

#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/input/Input.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

constexpr Vector2 middle = TouchScreen::middle;
constexpr Vector2 corner{10, 600};

/// The line of the sample, which writes down what it tells its owner.
struct EntryScreen : TouchScreen {
    EntryScreen()
    {
        // The folder has to be set before the template is loaded; the destructor empties it again
        // for later tests.
        Files::packageFolder = "sample";
        entry = &Widget::Make<XUITextEntry>(*Assets::Load<SceneObject>("templates/widgets/TextEntry.json"), desk.GetTransform());
        shown = entry->GetSceneObject().RequireComponent<XUIButtonHelper>().GetUITextBlock();
        entry->onReturn = Bind([this] { heard += fmt::format("return {}, ", entry->GetText()); });
        entry->onChange = Bind([this] { heard += fmt::format("{}, ", entry->GetText()); });
        entry->Show({.placeholder = "Name", .maxLength = 60});
        World::Frame(0.1f);
    }
    ~EntryScreen() { Files::packageFolder.clear(); }

    /// Then what was heard, and what the line shows.
    std::string Type(std::string typed)
    {
        Input::Send(TypedText{std::move(typed)});
        return Take();
    }
    std::string Press(KeyCode key)
    {
        Input::Send(KeyChange{key, true});
        Input::Send(KeyChange{key, false});
        return Take();
    }
    std::string Take()
    {
        World::Frame(0.1f);
        // Emptying the record here lets the next call report just what came after this one.
        return std::exchange(heard, "") + shown->GetText();
    }

    XUITextEntry* entry;
    UITextBlock* shown;
    std::string heard;
};

} // namespace

TEST(XUITextEntryTest, ATouchElsewhereLeavesWhatIsTyped)
{
    EntryScreen ui;
    EXPECT_EQ(ui.Take(), "Name");
    ui.Tap(middle);
    EXPECT_EQ(ui.Take(), "") << "The placeholder makes room.";
    EXPECT_EQ(ui.Type("Mi"), "Mi, Mi");
    ui.Tap(middle);
    EXPECT_TRUE(ui.entry->IsTyping());
    ui.Tap(corner);
    // No "return" was heard, so losing the focus keeps the text without submitting it.
    EXPECT_EQ(ui.Take(), "Mi");
    EXPECT_FALSE(ui.entry->IsTyping() || OSKHelper::Instance()->GetIsActive());
    ui.Tap(middle);
    EXPECT_EQ(ui.Type("la"), "Mila, Mila");
    EXPECT_EQ(ui.Press(KeyCode::Return), "return Mila, Mila");
    ui.Tap(middle);
    // Escape empties the entry: the change is heard as an empty text plus ", ", and then the
    // placeholder shows.
    EXPECT_EQ(ui.Press(KeyCode::Escape), ", Name");

    ui.Tap(middle);
    ui.Type("Zo");
    ui.entry->GetSceneObject().SetActive(false);
    EXPECT_FALSE(OSKHelper::Instance()->GetIsActive()) << "The keyboard goes with it.";
    EXPECT_EQ(ui.Take(), "Zo");
}

TEST(XUITextEntryTest, ALongTextShowsItsEnd)
{
    EntryScreen ui;
    const auto getEdges = [&] {
        World::Frame(0.1f);
        const float left = ui.shown->GetRenderOffset().x;
        // The second value is the room left between the end of the text and the right edge of its
        // parent; below zero the end would be cut off.
        return std::pair(left, ui.shown->GetParent()->GetFinalRect().width - left - ui.shown->GetRenderSize().width);
    };
    ui.entry->GetSceneObject().RequireComponent<UIElement>().SetWidth(200);
    ui.Tap(middle);
    ui.Type("i");
    const auto [left, right] = getEdges();
    EXPECT_TRUE(left > 0 && right > 100) << left << " " << right;
    // With the "i" this makes 51 letters, below the maxLength of 60 but wider than the entry, so
    // the start has to slide out on the left.
    ui.Type(std::string(50, 'm'));
    const auto [longLeft, longRight] = getEdges();
    EXPECT_TRUE(longLeft < -100 && longRight >= 0) << longLeft << " " << longRight;
    ui.Press(KeyCode::Return);
    ui.entry->Clear();
    EXPECT_EQ(getEdges().first, left) << "The placeholder is where it was.";
}
