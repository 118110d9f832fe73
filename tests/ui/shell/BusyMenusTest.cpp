// The menus, when there is more in them than usual.
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/MessageBox.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUICommodityTotal.h"

namespace
{

// The constructor starts the whole program and waits for the map, so a test body may go straight
// to the menus.
class BusyMenusTest : public ProgramTest
{
protected:
    BusyMenusTest()
    {
        Start();
        // A constructor cannot use ASSERT_TRUE, which returns from its function. A failed wait is
        // recorded here and the test body still runs.
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
    }

    // Places are fractions of the screen, from 0 to 1. The whole rectangle has to fit, with its
    // edges allowed on the border, and an element that has no rectangle counts as out of sight.
    static bool IsOnScreen(const UIElement& element)
    {
        const std::optional<Rect> place = UIHelper::GetScreenRect(element);
        return place && place->x >= 0 && place->y >= 0 && place->GetRight() <= 1 && place->GetTop() <= 1;
    }
    static void DragUp()
    {
        for (float y = 200; y <= 500; y += 30) {
            // The y values are whole numbers that a float holds exactly: 200, 230 and so on to
            // 500, eleven touches in all. A step that missed 500 would leave the finger down, as
            // no Ended would be sent.
            const TouchPhase phase = y == 200 ? TouchPhase::Began : y == 500 ? TouchPhase::Ended : TouchPhase::Moved;
            Input::Send(::Touch{.fingerId = 1, .position = {640, y}, .phase = phase});
            World::Frame(0.02f);
        }
        Run(0.5f);
    }
    // Gives true only if the handler reports OK. A link that is refused with another response and
    // one that gets no response both give false. Leaving follows at once, because a link may keep
    // its work until then.
    static bool Follow(const char* link)
    {
        bool isAccepted = false;
        CustomLinkHandler handler;
        handler.Init(link, nullptr, Bind([&](LinkResponse response) { isAccepted = response == LinkResponse::OK; }));
        handler.OnLeaveUI();
        return isAccepted;
    }
};

TEST_F(BusyMenusTest, AnswersAndOptionsStayWithinReach)
{
    std::string news;
    // Forty times 33 characters make a prompt of 1,320, enough to push the buttons out if the text
    // were given all the height it wants.
    for (int i = 0; i < 40; ++i)
        news += "Every word of the server counts. ";
    auto* question = ModalDialog_GenericConfirmation::ShowTwoButton(
        {.title = "News", .prompts = {news}, .positivePrompt = "Yes", .negativePrompt = "No"});
    Run(1);
    EXPECT_TRUE(IsOnScreen(*question->buttonPositiveAction->GetUI()) && IsOnScreen(*question->buttonNegativeAction->GetUI()));
    ModalDialog_GenericConfirmation::ForceRemove();
    Run(0.5f);

    std::vector<ModalDialog_PopupMenu::Option> options;
    for (int i = 0; i < 30; ++i)
        options.push_back({fmt::format("Choice {}", i)});
    ASSERT_TRUE(ModalDialog_PopupMenu::Show({.atPosition = {0.5f, 0.5f}, .title = "Choose", .optionList = options}));
    Run(1);
    Set<std::string> reached;
    // The list is looked at before each drag, so its first position counts as well. The set keeps
    // a choice that stays visible over several drags from counting twice, and 30 entries mean that
    // each choice was once wholly on the screen.
    for (int drags = 0; drags < 8; ++drags) {
        for (const UITextBlock* text : World::FindAllLoaded<UITextBlock>())
            if (text->GetText().starts_with("Choice ") && IsOnScreen(*text))
                reached.insert(text->GetText());
        DragUp();
    }
    EXPECT_EQ(reached.size(), options.size());
}

TEST_F(BusyMenusTest, TheStripMakesRoomForWhatCountsMore)
{
    using View = MenuOverlay_TopStrip::View;

    MenuController::TransitionToMode(MenuModes::armory);
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    MenuOverlay_TopStrip& strip = *MenuOverlay_TopStrip::GetInstance();
    const UITextBlock& title = *strip.buttonTitle->GetUITextBlock();
    for (const View view : {View::PvP, View::Shop}) {
        SCOPED_TRACE(int(view));
        strip.SetupView(view, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip.SetupTitle(
            "test",
            {.text = "Tournament of the harbour", .usesState = true, .usesRank = view == View::PvP, .rank = "Rank", .rankValue = "1,204"});
        // The state belongs to the title that was set up under the same key, "test", so it comes
        // after SetupTitle.
        strip.PopulateTitleState("test", "Expires in 2d 03h");
        Run(1);
        // The bounds of the mesh show how wide the letters are really drawn, which the size of the
        // element would not tell. Projected to pixels, 25 letters must take more than 150, so a
        // title squeezed to fit fails.
        const Bounds ink = title.GetSceneObject().RequireComponent<MeshRenderer>().GetBounds();
        const Camera& camera = *title.GetRoot()->GetActiveCamera();
        const float width = camera.WorldToScreen(ink.GetMaximum()).x - camera.WorldToScreen(ink.GetMinimum()).x;
        EXPECT_GT(width / float(title.GetText().size()), 6) << "pixels for each letter";
    }
    // Nine digits in all four totals make them wide, and the shop button must still find room
    // beside them.
    for (XUICommodityTotal* each :
         {strip.commodityCashUI.Get(), strip.commodityHardUI.Get(), strip.commodityTrophiesUI.Get(), strip.commodityCrystalsUI.Get()})
        each->SetSource(Bind([]() -> std::int64_t { return 123'456'789; }));
    for (const View view : {View::PvP, View::Shop}) {
        strip.SetupView(view);
        Run(2);
        EXPECT_TRUE(IsOnScreen(*strip.GetShopButton())) << int(view);
    }

    // What is switched on there later shows, too.
    auto& page = UIElement::Create<UIGrid>(strip.GetSceneObject().RequireComponent<UIRoot>().GetChild());
    // The picture is created under a page that is already switched off, and a frame passes before
    // the page is switched on. Its renderer must then be there although its parent was inactive at
    // the start.
    page.GetSceneObject().SetActive(false);
    auto& picture = UIElement::Create<UIBorder>(&page);
    picture.SetFill(true);
    picture.SetWidth(100);
    picture.SetHeight(50);
    Run(0.1f);
    page.GetSceneObject().SetActive(true);
    Run(0.1f);
    EXPECT_TRUE(picture.GetSceneObject().GetComponent<MeshRenderer>());
}

TEST_F(BusyMenusTest, LinksLeadToPerksSquadsAndCards)
{
    for (const auto& [link, mode] : {std::pair("GOTO:CAMPAIGN:PERKS", MenuModes::perks), {"GOTO:CAMPAIGN:SQUADS", MenuModes::squad}}) {
        EXPECT_TRUE(Follow(link)) << link;
        EXPECT_TRUE(AwaitMode(mode));
        // Going home between the links lets the second one start from the map like the first.
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
    }
    for (const char* link :
         {"GOTO:CARD:nothing", "GOTO:ARENA:GEAR", "GOTO:ARENA:BULLET", "GOTO:PVP:GEAR", "GOTO:PVP:BULLET", "GOTO:LEADERBOARD"})
        EXPECT_FALSE(Follow(link)) << link;
    // A card's link opens a dialog and changes no mode, so the dialog is what is looked for.
    EXPECT_TRUE(Follow("GOTO:CARD:perkCalm_1_0"));
    Run(1);
    EXPECT_TRUE(World::FindObject<ModalDialogPrefabBase>());
}

TEST_F(BusyMenusTest, TheWayBackFromALinksLobbyLeadsToTheMap)
{
    ASSERT_TRUE(Follow("GOTO:CAMPAIGN:PERKS") && AwaitMode(MenuModes::perks));
    ASSERT_TRUE(Follow("GOTO:PVP:MAIN") && AwaitMode(MenuModes::pvp1v1Lobby));
    // The second link was followed from the perks, yet they must be gone from the stack, or going
    // back would lead there.
    EXPECT_EQ(std::ranges::count(MenuController::GetModeStack(), MenuModes::perks, &MenuModeData::mode), 0);
}

TEST_F(BusyMenusTest, AFullDiskIsToldOnce)
{
    const std::filesystem::path file = folder.path / "full";
    Preferences::Load(file);
    // A directory with something in it now stands where the file should go, so saving fails. It is
    // made after Load, which needs the path free of it.
    std::filesystem::create_directories(file / "something");
    Preferences::SetInt("choice", 1);
    Preferences::Save();
    ASSERT_TRUE(AwaitQuestion());
    MessageBox::Answer(0);
    Run(1);
    // The second save fails like the first, but the player has already been told, so no message
    // may be open afterwards.
    Preferences::SetInt("choice", 2);
    Preferences::Save();
    Run(1);
    EXPECT_FALSE(MessageBox::GetTop());
}

} // namespace
