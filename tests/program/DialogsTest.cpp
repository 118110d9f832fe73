/*
 * Opens the modal dialogs one after another in a running game, answers them by touch or key, and
 * checks which answer comes back. The fixture starts the game and waits for the map. Callbacks
 * made by Note add a word to one shared string, and Take lets half a second pass, then hands that
 * string over and empties it, so a comparison covers just what was answered since the last. One
 * test also gives the server new packs and makes their download fail. On its way out the fixture
 * compares the logged errors with the number the test expects.
 */
#include "content/AssetManager.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/input/Input.h"
#include "flow/sessions/GameSession.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_ContentDownload.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

using Confirmation = ModalDialog_GenericConfirmation;
using Layout = Confirmation::Layout;

/// The player is on the first screen, and answers what comes up there.
class DialogsTest : public ProgramTest
{
protected:
    DialogsTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    ~DialogsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), expectedErrors) << log.lines.back().second; }

    // Keeps the pointer and not a copy of the text, so callers pass literals, which outlive any
    // dialog. The blank after each word keeps several answers apart: yes and then no would read
    // "yes no ".
    Callback<void()> Note(const char* what)
    {
        return Bind([this, what] { heard += fmt::format("{} ", what); });
    }
    /// Once all that moves has come to rest.
    std::string Take()
    {
        Run(0.5f);
        return std::exchange(heard, "");
    }
    std::string TouchAndTake(std::string_view name)
    {
        Touch(name);
        return Take();
    }
    std::string PressAndTake(KeyCode key)
    {
        Press(key);
        return Take();
    }
    void Type(std::string text)
    {
        // The text is meant for the entry that this touch opens, and the short run afterwards
        // gives it frames to arrive before a test presses anything else.
        Touch("Button: Edit Text");
        Input::Send(TypedText{std::move(text)});
        Run(0.1f);
    }

    // Made before the constructor's body runs, so errors logged by Start count as well.
    const LogCapture log;
    std::string heard;
    // Read when the fixture is destroyed, so a test that provokes errors can set it as its last
    // step.
    int expectedErrors = 0;
};

// Each layout is opened once for the back key and once more for each button it shows, because an
// answer closes the dialog.
TEST_F(DialogsTest, TheBackKeyAnswersAsEachLayoutHasIt)
{
    const struct {
        Layout layout;
        const char* buttons;
        // What has been heard after Escape. OneButtonPositive is the one layout in the table where
        // that means yes.
        const char* back;
    } cases[] = {{Layout::OneButtonPositive, "Positive", "yes "}, {Layout::OneButtonPositiveWithBackAction, "Positive", "no "},
                 {Layout::OneButtonNegative, "Negative", "no "},  {Layout::TwoButton, "Positive Negative", "no "},
                 {Layout::Purchase, "Negative Purchase", "no "},  {Layout::PurchaseWithPrompt, "Purchase", "no "}};
    for (const auto& each : cases) {
        const auto show = [&] {
            // Each layout gets the same prompts and actions, so that only the layout can decide
            // which buttons appear.
            Confirmation::Show(each.layout, {.title = "Ask",
                                             .prompts = {"Sure?"},
                                             .positivePrompt = "Yes",
                                             .positiveAction = Note("yes"),
                                             .negativePrompt = "No",
                                             .negativeAction = Note("no"),
                                             .purchaseCommodity = "commodityCash:1",
                                             .purchaseAction = Note("buy")});
            // Gives the dialog time to open and makes sure that showing it calls none of the
            // actions.
            EXPECT_EQ(Take(), "");
        };
        show();
        std::string buttons;
        // The order here has to be that of the names in the table: for Layout::Purchase the
        // positive button is hidden, and the text becomes "Negative Purchase".
        for (const auto& [name, object] : {std::pair("Positive", &Confirmation::GetInstance()->buttonPositiveAction->GetSceneObject()),
                                           std::pair("Negative", &Confirmation::GetInstance()->buttonNegativeAction->GetSceneObject()),
                                           std::pair("Purchase", &Confirmation::GetInstance()->buttonPurchaseAction->GetSceneObject())})
            if (object->RequireComponent<UIElement>().GetIsVisibleInHierarchy())
                buttons += fmt::format("{}{}", buttons.empty() ? "" : " ", name);
        EXPECT_EQ(buttons, each.buttons);
        EXPECT_EQ(PressAndTake(KeyCode::Escape), each.back);
        // Goes from blank to blank. For "Positive Negative" begin is 0, then 8, then npos, and the
        // names start at 0 and 9. Taking 8 characters works because each of the three names has
        // just that length.
        for (std::size_t begin = 0; begin != std::string::npos; begin = buttons.find(' ', begin + 1)) {
            const std::string name = buttons.substr(begin ? begin + 1 : 0, 8);
            show();
            EXPECT_EQ(TouchAndTake(fmt::format("Button: {} Action", name)), name == "Positive"   ? "yes "
                                                                            : name == "Negative" ? "no "
                                                                                                 : "buy ");
        }
    }
    EXPECT_FALSE(Confirmation::IsActive());
}

// Tags in a prompt are formatting, but the same tags in a player's text have to appear letter by
// letter. The second dialog also takes the place of the first.
TEST_F(DialogsTest, ShowsWhatPlayersWroteAsTheyWroteIt)
{
    Confirmation* first = Confirmation::ShowTwoButton({.title = "Ask", .positivePrompt = "Yes", .negativePrompt = "No"});
    // A Ref and not a plain pointer, as the end of the test asks it whether the dialog is gone.
    const Ref<Confirmation> second =
        Confirmation::ShowTwoButton({.title = "Ask",
                                     .prompts = {"<C:Y>Hello<C:W> <NAME>", "TX_GENERIC_OK"},
                                     .playerTexts = {{"<NAME>", "<C:Y>Mila<b>"}},
                                     .negativeAction = Note("no"),
                                     .onUpdate = Bind([](Confirmation& dialog) { dialog.SetPrompt("Later", 2); }),
                                     .additSetup = {.widthOverride = 700}});
    Run(0.5f);
    std::string shown = second->uiTextBlockPrompts[0]->GetRichTextStrippedText();
    // In UTF-8 each byte of a character beyond ASCII is at least 0x80, so whole characters go and
    // no halves are left; the expected text is plain ASCII.
    std::erase_if(shown, [](char byte) { return static_cast<unsigned char>(byte) >= 0x80; }); // Which isolate the name.
    EXPECT_EQ(shown, "Hello <C:Y>Mila<b>");
    EXPECT_EQ(second->uiTextBlockPrompts[1]->GetText(), "OK");
    // Only two prompts were given. This third one comes from onUpdate, which writes to index 2.
    EXPECT_EQ(second->uiTextBlockPrompts[2]->GetText(), "Later");
    first->DoAndroidBackButton();
    Run(0.5f);
    EXPECT_EQ(Confirmation::GetInstance(), second) << "Only its own end counts.";
    Confirmation::ForceRemove();
    // Removal by force is no answer, so the negative action isn't called.
    EXPECT_EQ(Take(), "");
    EXPECT_FALSE(Confirmation::IsActive() || second);
}

TEST_F(DialogsTest, OnlyReturnAndItsButtonSendAText)
{
    // Without a cost the text is sent by the button named Action, with one by the button named
    // Purchase.
    const auto ask = [this](std::string cost) {
        ModalDialog_GenericEnterText::Show({.titleText = "Motto",
                                            .messageText = "What do you say?",
                                            .maxLength = 8,
                                            .sendAction = Bind([this](const std::string& text) { heard += text + " "; }),
                                            .cancelAction = Note("cancelled"),
                                            .sendCost = std::move(cost),
                                            .validateTextFunc = Bind([](const std::string& text) { return text != "bad"; })});
        Run(0.5f);
    };
    ask("");
    EXPECT_EQ(TouchAndTake("Button: Action"), "") << "There is nothing to send.";
    Type("Hello you");
    EXPECT_EQ(TouchAndTake("TextBlock: Prompt"), "");
    EXPECT_EQ(TouchAndTake("Button: Cancel"), "cancelled ");
    ask("");
    Type("Hello you");
    // Nine characters were typed and maxLength is 8, so the last one is lost.
    EXPECT_EQ(TouchAndTake("Button: Action"), "Hello yo ");
    ask("");
    Type("bad");
    // The validation refuses this text and the dialog stays open. The next text arrives as "good"
    // and not as "badgood", so it replaces what was refused.
    EXPECT_EQ(PressAndTake(KeyCode::Return), "");
    Type("good");
    EXPECT_EQ(PressAndTake(KeyCode::Return), "good ");

    ask("commodityCash:1");
    Type("paid");
    EXPECT_EQ(TouchAndTake("Button: Purchase"), "paid ");
    // More than the player has. Return then brings up a confirmation over the text dialog, which
    // is why it takes two Escapes to reach "cancelled": the first closes the confirmation, the
    // second the text dialog.
    ask("commodityCash:100000000");
    Type("dear");
    EXPECT_EQ(PressAndTake(KeyCode::Return), "");
    EXPECT_TRUE(Confirmation::IsActive()) << "The player is told how much is missing.";
    PressAndTake(KeyCode::Escape);
    EXPECT_EQ(PressAndTake(KeyCode::Escape), "cancelled ");
}

TEST_F(DialogsTest, ANewNameStays)
{
    const std::string old = ProfileManager::Instance()->GetProfile().name.text;
    ModalDialog_RenamePlayer::Show(Note("renamed"));
    Run(0.5f);
    // Blanks alone are refused with a message, and the rename dialog stays open for another try.
    Type("   ");
    EXPECT_EQ(TouchAndTake("Button: Purchase"), "");
    ASSERT_TRUE(Confirmation::IsActive()) << "That is no name.";
    PressAndTake(KeyCode::Escape);
    Touch("Button: Edit Text");
    PressAndTake(KeyCode::Escape); // Which empties the line.
    Type("Zoé<b>");
    TouchAndTake("Button: Purchase");
    ASSERT_TRUE(Confirmation::IsActive());
    TouchAndTake("Button: Positive Action");
    // Two confirmations follow each other. The action is called only when the second has been
    // answered, hence the empty Take before the last touch.
    ASSERT_TRUE(AwaitThat([] { return Confirmation::IsActive(); }));
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(TouchAndTake("Button: Positive Action"), "renamed ");
    EXPECT_NE(ProfileManager::Instance()->GetProfile().name.text, old);

    // Starts the game a second time, so the name has to come back from where it was stored, with
    // its accent and its tag unchanged.
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMenu());
    EXPECT_EQ(ProfileManager::Instance()->GetProfile().name.text, "Zoé<b>");
}

TEST_F(DialogsTest, ADownloadThatFailsCanBeTriedAgain)
{
    const std::filesystem::path content = serverFolder.path / "content";
    std::string packs = Files::Read(content / "packs.json").value();
    // The added text ends with a comma, so it fits before whatever entry stood first: {"a": ...}
    // becomes {"bells": ["bells"], "gates": ["gates"], "a": ...}.
    packs.insert(packs.find('{') + 1, R"("bells": ["bells"], "gates": ["gates"], )");
    Files::ReplaceInCache(content / "packs.json", packs);
    for (const char* path : {"bells/Bell.json", "gates/Gate.json"})
        Files::ReplaceInCache(content / path, R"({"root": true, "g": [{"n": "Thing"}]})");
    // The fixture has already started the game once, before these packs were there.
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    using Download = ModalDialog_ContentDownload;
    const auto show = [this] {
        Download::Show({"bells"}, Note("closed"));
        EXPECT_FALSE(Download::Show({"bells"}, {})) << "There is one at a time.";
        EXPECT_EQ(Take(), "");
    };
    // Needs an open dialog, since it goes through GetInstance without asking whether there is one.
    const auto awaitEnd = [] { return AwaitThat([] { return !Download::GetInstance()->downloadBar->IsDownloading(); }); };

    show();
    EXPECT_EQ(TouchAndTake("Button: Negative Action"), "closed ") << "Nobody asks, as nothing has begun.";
    const char* fault = R"({"faults": [{"message": "content", "status": "404 Not Found"}]})";
    // From here on content is answered with a 404, until an empty object lifts the fault.
    SetFaults(fault);
    show();
    Touch("Button: Positive Action");
    EXPECT_TRUE(Download::GetInstance()->downloadBar->IsDownloading());
    EXPECT_TRUE(awaitEnd());
    EXPECT_FALSE(AssetManager::AssetExists("bells/Bell.json"));
    EXPECT_EQ(TouchAndTake("Button: Negative Action"), "closed ");

    SetFaults("{}");
    show();
    Touch("Button: Positive Action");
    // During a download the back key brings up a question first. Taking that away without an
    // answer leaves the download going, and it runs to its end.
    Press(KeyCode::Escape);
    EXPECT_TRUE(Confirmation::IsActive());
    ModalDialog_GenericConfirmation::ForceRemove();
    EXPECT_TRUE(awaitEnd());
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json"));
    EXPECT_EQ(TouchAndTake("Button: Positive Action"), "closed ");
    EXPECT_FALSE(Download::IsActive());

    auto& button = Widget::Make<XUIDownloadButton>(*Assets::Load<SceneObject>("templates/widgets/DownloadButton.json"),
                                                   World::FindSceneObject("UIRoot:Title/Rows")->GetTransform());
    button.onClick = Note("play");
    // Another pack, since bells is there by now and would leave nothing to download.
    const auto session = std::make_shared<GameSession>(std::vector<std::string>{"gates"});
    // This task lasts until a download has succeeded. After the round that fails it is still
    // running and the button can be touched again; after the next it has ended, and a touch goes
    // to onClick.
    const auto download = World::StartTask(button.Download(session));
    for (const bool fails : {true, false}) {
        SetFaults(fails ? fault : "{}");
        Run(0.1f);
        EXPECT_EQ(button.GetButton()->GetUITextBlock()->GetTextFromManager(), "Download");
        Touch(button.GetSceneObject());
        EXPECT_TRUE(button.IsDownloading());
        EXPECT_TRUE(AwaitThat([&] { return !button.IsDownloading(); }));
        EXPECT_EQ(download.IsRunning(), fails);
    }
    EXPECT_TRUE(AssetManager::AssetExists("gates/Gate.json"));
    Touch(button.GetSceneObject());
    EXPECT_EQ(Take(), "play ");
    // One failed download of bells and one of gates.
    expectedErrors = 2;
}

} // namespace
