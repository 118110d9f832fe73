/*
 * Brings up dialogs over the map, answers them by touch or key, and compares which callbacks were
 * called. The callbacks append words to one string, which Take returns and clears, so a check
 * covers just what happened since the last one. The constructor starts the program and waits for
 * the map. The destructor compares the number of logged errors with expectedErrors, so a test that
 * provokes errors has to set that number.
 */
#include "content/AssetManager.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "exhibits/menus/DialogExamples.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/ModalDialog_RegionCardUnlocks.h"
#include "frontend/settings/ModalDialog_ControlLayout.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIElementContainer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/WaitUIManager.h"
#include "ui/shell/XUIDownloadButton.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_ContentDownload.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/shell/dialogs/ModalDialog_RenamePlayer.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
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
        // A constructor can't use ASSERT, which returns from the function, so a failure here is
        // noted and the test's body still runs.
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }
    // The number has to match exactly: an expected error that doesn't come fails the test just as
    // an unexpected one does.
    ~DialogsTest() override { EXPECT_EQ(log.Count(LogLevel::Error), expectedErrors) << log.lines.back().second; }

    // The space after each word keeps several answers apart, as in "yes closed ". Only the pointer
    // is captured, so the text has to outlive the dialog, as literals do.
    Callback<void()> Note(const char* what)
    {
        return Bind([this, what] { heard += fmt::format("{} ", what); });
    }
    /// Once all that moves has come to rest.
    std::string Take()
    {
        Run(0.5f);
        // Emptying the string here is what lets a later check for "" prove that nothing more was
        // called.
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
    // This only fills the line. Return or a button has to follow before anything is sent.
    void Type(std::string text)
    {
        Touch("Button: Edit Text");
        Input::Send(TypedText{std::move(text)});
        Run(0.1f);
    }

    /// The first one of the newest question, without what isolates texts of players.
    static std::string ReadPrompt()
    {
        std::string shown = Confirmation::GetInstance()->uiTextBlockPrompts[0]->GetRichTextStrippedText();
        // All bytes outside ASCII go, accented letters included, so only plain texts can be
        // compared this way. The cast matters where char is signed: the byte 0xE2 would be -30
        // there and never reach 0x80.
        std::erase_if(shown, [](char byte) { return static_cast<unsigned char>(byte) >= 0x80; });
        return shown;
    }

    // As a member it exists before the constructor's body runs, so errors logged during Start
    // count too.
    const LogCapture log;
    std::string heard;
    int expectedErrors = 0;
};

TEST_F(DialogsTest, TheBackKeyAnswersAsEachLayoutHasIt)
{
    // The buttons stand in the order in which the loop below collects them, and the last column is
    // what Escape must call. It needn't belong to a visible button:
    // OneButtonPositiveWithBackAction shows only the positive one, yet Escape answers no.
    const struct {
        Layout layout;
        const char* buttons;
        const char* back;
    } cases[] = {{Layout::OneButtonPositive, "Positive", "yes "}, {Layout::OneButtonPositiveWithBackAction, "Positive", "no "},
                 {Layout::OneButtonNegative, "Negative", "no "},  {Layout::TwoButton, "Positive Negative", "no "},
                 {Layout::Purchase, "Negative Purchase", "no "},  {Layout::PurchaseWithPrompt, "Purchase", "no "}};
    for (const auto& each : cases) {
        const auto show = [&] {
            // Every layout gets the same full set of texts and actions, so that differences in
            // what is shown come from the layout alone.
            Confirmation::Show(each.layout, {.title = "Ask",
                                             .prompts = {"Sure?"},
                                             .positivePrompt = "Yes",
                                             .positiveAction = Note("yes"),
                                             .negativePrompt = "No",
                                             .negativeAction = Note("no"),
                                             .purchaseCommodity = "commodityCash:1",
                                             .purchaseAction = Note("buy")});
            EXPECT_EQ(Take(), "");
        };
        show();
        std::string buttons;
        // All three buttons exist in each layout, and a layout only hides some, so visibility is
        // asked and not existence.
        for (const auto& [name, object] : {std::pair("Positive", &Confirmation::GetInstance()->buttonPositiveAction->GetSceneObject()),
                                           std::pair("Negative", &Confirmation::GetInstance()->buttonNegativeAction->GetSceneObject()),
                                           std::pair("Purchase", &Confirmation::GetInstance()->buttonPurchaseAction->GetSceneObject())})
            if (object->RequireComponent<UIElement>().GetIsVisibleInHierarchy())
                buttons += fmt::format("{}{}", buttons.empty() ? "" : " ", name);
        EXPECT_EQ(buttons, each.buttons);
        EXPECT_EQ(PressAndTake(KeyCode::Escape), each.back);
        // Steps from name to name, which works because all three have eight letters. For "Positive
        // Negative" begin is 0 and yields "Positive", then the space at 8 yields the eight letters
        // from 9 on, "Negative", and the next search finds nothing. Searching from begin + 1 keeps
        // it from finding the same space again.
        for (std::size_t begin = 0; begin != std::string::npos; begin = buttons.find(' ', begin + 1)) {
            const std::string name = buttons.substr(begin ? begin + 1 : 0, 8);
            // The answer before has closed the dialog, so each button needs a new one.
            show();
            EXPECT_EQ(TouchAndTake(fmt::format("Button: {} Action", name)), name == "Positive"   ? "yes "
                                                                            : name == "Negative" ? "no "
                                                                                                 : "buy ");
        }
    }
    EXPECT_FALSE(Confirmation::IsActive());
}

TEST_F(DialogsTest, TheAnswerCountsThoughItsOwnerClosesIt)
{
    Confirmation* dialog = Confirmation::ShowTwoButton({.title = "Ask", .positivePrompt = "Yes", .positiveAction = Note("yes")});
    Run(0.5f);
    Touch("Button: Positive Action");
    // The owner closes the dialog before it has gone by itself. The answer already given must
    // still be called, and ahead of the callback for the closing.
    dialog->DoAndroidBackButton(Note("closed"));
    EXPECT_EQ(Take(), "yes closed ");
    ModalDialog_ToolTip* tip = ModalDialog_ToolTip::Show({.texts = {"Tip"}});
    Run(0.5f);
    tip->DoAndroidBackButton(Note("closed"));
    EXPECT_EQ(Take(), "closed ");
}

TEST_F(DialogsTest, ADialogLeavesNoTraceOnWaits)
{
    // The exception must not leave ShowTwoButton. It is logged once, and neither a half-made
    // dialog nor a wait may stay behind.
    Confirmation::ShowTwoButton({.onUpdate = Bind([](Confirmation&) { throw std::runtime_error("It can't be filled"); })});
    EXPECT_FALSE(Confirmation::IsActive() || UIHelper::IsWaitingForServer());
    expectedErrors = 1;

    Confirmation::ShowTwoButton({.title = "Ask"});
    Run(0.5f);
    // The wait begins while the dialog is up, and the dialog goes before the sign is due. Running
    // for 1.1 s gets just past the delay of 1 s given here. The scope needs its name, as an
    // unnamed one would end at once.
    const UIHelper::ServerWaitScope wait(1);
    Confirmation::ForceRemove();
    Run(1.1f);
    EXPECT_TRUE(WaitUIManager::Instance()->SpinnerUIIsShowing());
    const auto& root = MenuController::Instance()->UICommonElements()->uiElement_waitDialog->GetSceneObject().RequireComponent<UIRoot>();
    EXPECT_TRUE(root.GetActiveCamera()->IsActiveAndEnabled()) << "The camera of the dialog, on which the wait began, is off.";
}

TEST_F(DialogsTest, ShowsWhatPlayersWroteAsTheyWroteIt)
{
    Confirmation* first = Confirmation::ShowTwoButton({.title = "Ask", .positivePrompt = "Yes", .negativePrompt = "No"});
    // Tags in the prompt itself are formatting and vanish from the stripped text, while the same
    // tags in a player's name must stay readable as typed. The second prompt is a text key and
    // comes out as "OK". The third is set by onUpdate alone, at index 2.
    const Ref<Confirmation> second =
        Confirmation::ShowTwoButton({.title = "Ask",
                                     .prompts = {"<C:Y>Hello<C:W> <NAME>", "TX_GENERIC_OK"},
                                     .playerTexts = {{"<NAME>", "<C:Y>Mila<b>"}},
                                     .negativeAction = Note("no"),
                                     .onUpdate = Bind([](Confirmation& dialog) { dialog.SetPrompt("Later", 2); }),
                                     .additSetup = {.widthOverride = 700}});
    Run(0.5f);
    EXPECT_EQ(ReadPrompt(), "Hello <C:Y>Mila<b>");
    EXPECT_EQ(second->uiTextBlockPrompts[1]->GetText(), "OK");
    EXPECT_EQ(second->uiTextBlockPrompts[2]->GetText(), "Later");
    // The first dialog lies under the second. Closing it must not clear the instance, which
    // belongs to the newest one.
    first->DoAndroidBackButton();
    Run(0.5f);
    EXPECT_EQ(Confirmation::GetInstance(), second) << "Only its own end counts.";
    Confirmation::ForceRemove();
    // Removal by force is no answer, so the negative action stays silent. The Ref turns false once
    // its dialog is destroyed.
    EXPECT_EQ(Take(), "");
    EXPECT_FALSE(Confirmation::IsActive() || second);
}

TEST_F(DialogsTest, OnlyReturnAndItsButtonSendAText)
{
    // With a cost the sending button is "Button: Purchase", without one it is "Button: Action".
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
    // A touch beside the line ends the typing at most. It sends nothing, though a valid text is
    // there.
    EXPECT_EQ(TouchAndTake("TextBlock: Prompt"), "");
    EXPECT_EQ(TouchAndTake("Button: Cancel"), "cancelled ");
    ask("");
    Type("Hello you");
    // Nine characters were typed and maxLength is 8, so the last one is cut off.
    EXPECT_EQ(TouchAndTake("Button: Action"), "Hello yo ");
    ask("");
    Type("bad");
    // The validation refuses this text and the dialog stays open, which is why the next text can
    // be typed without asking anew.
    EXPECT_EQ(PressAndTake(KeyCode::Return), "");
    Type("good");
    EXPECT_EQ(PressAndTake(KeyCode::Return), "good ");

    ask("commodityCash:1");
    Type("paid");
    EXPECT_EQ(TouchAndTake("Button: Purchase"), "paid ");
    // The price is far beyond what the player owns. Return then brings a second dialog over the
    // first, so it takes two Escapes to get out: one for the notice, one to cancel the text.
    ask("commodityCrystals:100000000");
    Type("dear");
    EXPECT_EQ(PressAndTake(KeyCode::Return), "");
    EXPECT_TRUE(Confirmation::IsActive()) << "The player is told how much is missing.";
    PressAndTake(KeyCode::Escape);
    EXPECT_EQ(PressAndTake(KeyCode::Escape), "cancelled ");
}

TEST_F(DialogsTest, ANewNameStays)
{
    // A copy, since the profile's name changes below.
    const std::string old = ProfileManager::Instance()->GetProfile().name.text;
    ModalDialog_RenamePlayer::Show(Note("renamed"));
    Run(0.5f);
    Type("   ");
    EXPECT_EQ(TouchAndTake("Button: Purchase"), "");
    ASSERT_TRUE(Confirmation::IsActive()) << "That is no name.";
    PressAndTake(KeyCode::Escape);
    // Escape during typing ends only the typing. The dialog stays, or the next Type would find no
    // line to fill.
    Touch("Button: Edit Text");
    PressAndTake(KeyCode::Escape); // Which empties the line.
    // An accented letter and something that looks like a tag, both of which must come through
    // saving and loading unchanged.
    Type("Zoé<b>");
    TouchAndTake("Button: Purchase");
    ASSERT_TRUE(Confirmation::IsActive());
    TouchAndTake("Button: Positive Action");
    // Two dialogs follow each other: the first asks whether to go ahead, the second tells that it
    // is done. The callback waits for the second one's button, so nothing may be heard before.
    ASSERT_TRUE(AwaitThat([] { return Confirmation::IsActive(); }));
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(TouchAndTake("Button: Positive Action"), "renamed ");
    EXPECT_NE(ProfileManager::Instance()->GetProfile().name.text, old);
    // The name has just been changed, so a notice comes up in place of the dialog, and closing it
    // must not report another renaming.
    ModalDialog_RenamePlayer::ShowIfAllowed(Note("renamed"));
    Run(0.5f);
    ASSERT_TRUE(Confirmation::IsActive()) << "Not twice a day.";
    EXPECT_EQ(PressAndTake(KeyCode::Escape), "");

    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMenu());
    // Read after a new start, so this is the name that was kept and not the one left in memory.
    EXPECT_EQ(ProfileManager::Instance()->GetProfile().name.text, "Zoé<b>");
}

TEST_F(DialogsTest, AMenuShowsThemAll)
{
    std::set<std::string> chosen;
    // Opens the menu, touches the entry with this text and sees the menu close. A failed ASSERT
    // leaves only this lambda, but the text is entered last, so the count at the end of the test
    // would fall short as well.
    const auto choose = [&](const std::string& text) {
        ShowDialogExamples(World::FindSceneObject("Element: Region Bar")->RequireComponent<UIElement>());
        Run(0.4f);
        const auto* menu = World::FindObject<ModalDialog_PopupMenu>();
        ASSERT_TRUE(menu);
        const auto buttons = menu->uiGridOptionsLayout->GetSceneObject().GetComponentsInChildren<XUIButtonHelper>();
        EXPECT_EQ(buttons.size(), menu->payload.optionList.size());
        const auto found =
            std::ranges::find(buttons, text, [](const XUIButtonHelper* button) { return button->GetUITextBlock()->GetText(); });
        ASSERT_NE(found, buttons.end()) << text;
        Touch((*found)->GetSceneObject());
        Run(0.4f);
        EXPECT_FALSE(World::FindObject<ModalDialog_PopupMenu>());
        chosen.insert(text);
    };
    // Each call lets 0.2 s pass, so it belongs after the checks that depend on the present moment.
    const auto isDimmed = [] {
        Run(0.2f); // The light comes back after the dialog has gone.
        return MenuController::Instance()->GetUIHelper()->FaderActive();
    };
    const auto back = [&] { PressAndTake(KeyCode::Escape); };

    for (const char* side : {"at the top", "at the bottom", "on the left", "on the right"}) {
        choose(fmt::format("Tip {}", side));
        EXPECT_TRUE(World::FindObject<ModalDialog_ToolTip>());
        back();
        EXPECT_FALSE(World::FindObject<ModalDialog_ToolTip>());
    }

    choose("One question");
    EXPECT_TRUE(Confirmation::IsActive() && isDimmed());
    TouchAndTake("Button: Positive Action");
    EXPECT_FALSE(Confirmation::IsActive() || isDimmed());

    choose("Two questions");
    // The newest question is answered first. Escape may close that one alone, and the screen has
    // to stay dimmed until the one beneath has gone too.
    const Ref<Confirmation> second = Confirmation::GetInstance();
    back();
    EXPECT_FALSE(second);
    const Ref<Confirmation> first = World::FindObject<Confirmation>();
    ASSERT_TRUE(first);
    EXPECT_TRUE(isDimmed());
    TouchAndTake("Button: Negative Action");
    EXPECT_FALSE(first || isDimmed());

    choose("Type a line");
    Type("<b>Hello");
    PressAndTake(KeyCode::Return);
    ASSERT_TRUE(Confirmation::IsActive());
    EXPECT_EQ(ReadPrompt(), "<b>Hello");
    back();

    choose("Change your name");
    EXPECT_TRUE(World::FindObject<ModalDialog_RenamePlayer>());
    back();

    choose("Better weapons");
    EXPECT_TRUE(World::FindObject<ModalDialog_NewWeaponRequired>());
    back();
    choose("Perks of a region");
    EXPECT_TRUE(World::FindObject<ModalDialog_RegionCardUnlocks>());
    back();

    choose("Place the controls");
    EXPECT_TRUE(World::FindObject<ModalDialog_ControlLayout>());
    back();

    choose("Wait 1 s, then 3 s");
    const auto* sign = WaitUIManager::Instance();
    float signTime = 0;
    // The choice has already run for 0.4 s since the touch, and that is part of the wait. The
    // limit of 10 s keeps a wait that never ends from hanging the test.
    float time = 0.4f;
    for (; UIHelper::IsWaitingForServer() && time < 10; time += 0.02f) {
        World::Frame(0.02f);
        signTime += sign->SpinnerUIIsShowing() ? 0.02f : 0;
    }
    EXPECT_NEAR(time, 4, 0.2f);
    // The delay counts anew for each wait: the first is over after 1 s, before the sign is due,
    // and the second shows it for 3 - 2 = 1 s. One common delay would give 4 - 2 = 2 s.
    EXPECT_NEAR(signTime, 1, 0.1f) << "After the usual delay of two seconds.";
    // Four tips and eight other entries. Each further choice in this test raises the number.
    EXPECT_EQ(chosen.size(), 12u);

    // Dimming must be undone as often as it is done, so after a hundred dialogs the light has to
    // be back.
    for (int i = 0; i < 100; ++i) {
        Confirmation::ShowTwoButton({.title = "Ask", .positivePrompt = "Yes", .positiveAction = Note("yes"), .negativePrompt = "No"});
        Run(0.3f);
        ASSERT_EQ(TouchAndTake("Button: Positive Action"), "yes ") << i;
    }
    EXPECT_FALSE(isDimmed());
}

TEST_F(DialogsTest, ADownloadThatFailsCanBeTriedAgain)
{
    const std::filesystem::path content = serverFolder.path / "content";
    std::string packs = Files::Read(content / "packs.json").value();
    // The new packs go right behind the opening brace and end in a comma, as other entries follow.
    // There are two because a pack can be missing only once: the dialog fetches "bells", the
    // button further down "gates".
    packs.insert(packs.find('{') + 1, R"("bells": ["bells"], "gates": ["gates"], )");
    Files::ReplaceInCache(content / "packs.json", packs);
    for (const char* path : {"bells/Bell.json", "gates/Gate.json"})
        Files::ReplaceInCache(content / path, R"({"root": true, "g": [{"n": "Thing"}]})");
    // The program has already started with the old list in the fixture's constructor, so it has to
    // start again to learn of the new packs.
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    using Download = ModalDialog_ContentDownload;
    const auto show = [this] {
        Download::Show({"bells"}, Note("closed"));
        EXPECT_FALSE(Download::Show({"bells"}, {})) << "There is one at a time.";
        EXPECT_EQ(Take(), "");
    };
    const auto awaitEnd = [] { return AwaitThat([] { return !Download::GetInstance()->downloadBar->IsDownloading(); }); };

    show();
    EXPECT_EQ(TouchAndTake("Button: Negative Action"), "closed ") << "Nobody asks, as nothing has begun.";
    const char* fault = R"({"faults": [{"message": "content", "status": "404 Not Found"}]})";
    // The fault stays in force until the next SetFaults, so each download started before then
    // fails.
    SetFaults(fault);
    show();
    Touch("Button: Positive Action");
    EXPECT_TRUE(Download::GetInstance()->downloadBar->IsDownloading());
    EXPECT_TRUE(awaitEnd());
    EXPECT_FALSE(AssetManager::AssetExists("bells/Bell.json"));
    // After a failure nothing is running any more, so the dialog closes without a question, as it
    // did before the start.
    EXPECT_EQ(TouchAndTake("Button: Negative Action"), "closed ");

    SetFaults("{}");
    show();
    Touch("Button: Positive Action");
    // Now a download is under way, so Escape asks first. The question is then removed without an
    // answer, and the download has to go on to its end.
    Press(KeyCode::Escape);
    EXPECT_TRUE(Confirmation::IsActive());
    ModalDialog_GenericConfirmation::ForceRemove();
    EXPECT_TRUE(awaitEnd());
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json"));
    EXPECT_EQ(TouchAndTake("Button: Positive Action"), "closed ");
    EXPECT_FALSE(Download::IsActive());

    auto& button = Widget::Make<XUIDownloadButton>(*Assets::Load<SceneObject>("templates/widgets/DownloadButton.json"),
                                                   World::FindSceneObject("Map Column")->GetTransform());
    button.onClick = Note("play");
    button.downloadBar->onFailed = Bind([](const std::string& kindOfError) { EXPECT_EQ(kindOfError, "std::runtime_error"); });
    const auto session = std::make_shared<GameSession>(std::vector<std::string>{"gates"});
    // The task ends only when the session's pack is there. A failed attempt leaves it running, so
    // that another touch can try again.
    const auto download = World::StartTask(button.Download(session));
    for (const bool fails : {true, false}) {
        SetFaults(fails ? fault : "{}");
        Run(0.1f);
        EXPECT_EQ(button.GetButton()->GetUITextBlock()->GetTextFromManager(), "Download");
        Touch(button.GetSceneObject());
        EXPECT_TRUE(button.IsDownloading());
        EXPECT_TRUE(AwaitThat([&] { return !button.IsDownloading(); }));
        EXPECT_EQ(download.IsRunning(), fails);
        EXPECT_EQ(Confirmation::IsActive(), fails); // It tells that it has failed.
        Run(1);
        // Only the failure leaves a dialog to close. After the success Escape would go to the map
        // itself.
        if (fails)
            Press(KeyCode::Escape);
        Run(1);
    }
    EXPECT_TRUE(AssetManager::AssetExists("gates/Gate.json"));
    Touch(button.GetSceneObject());
    // Nothing was taken since the button was made, so this also shows that the two touches that
    // started downloads didn't call onClick.
    EXPECT_EQ(Take(), "play ");
    // One for the failed download in the dialog and one for that of the button.
    expectedErrors = 2;
}

} // namespace
