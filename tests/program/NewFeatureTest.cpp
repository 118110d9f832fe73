/*
 * Adds features from within a single source file and checks that the program picks them up.
 * Objects at namespace scope register a service, a data table and a server message before any test
 * runs, while a screen, a foldout tab and a player menu option are registered by objects inside
 * the tests. The first test boots the program and looks for the service, the table's row and the
 * screen. The second follows a duel from its schedule to a map panel, the foldout page behind it,
 * and a challenge that ends in another player's post box.
 */
#include "core/Helper.h"
#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "data/DataTable.h"
#include "engine/Assets.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/map/MapPanels.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/social/PlayerMenu.h"
#include "missions/schedule/MatchScheduleManager.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "standin/MessageRegistration.h"
#include "standin/Post.h"
#include "tests/frontend/social/FoldoutPages.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

// Small features as somebody adds them, who touches no file but his own, and lists with one entry a line.

struct Postcard {
    REFLECTED(Postcard)

    std::string place;
    std::string picture;
};
// The field names are the keys of the JSON: the row {"place": "Harbour", "picture": "Boats"} fills
// both.
DESCRIBE(Postcard){.fields = {FIELD(place), FIELD(picture)}};

class PostcardManager final : public MonoSingletonAuto<PostcardManager>, public IGameFlow
{
    REFLECTED_OBJECT(PostcardManager)

public:
    Task<> OnBootStart(int /*bootCount*/) override
    {
        hasHeardOfStart = true;
        co_return;
    }

    // Set only by OnBootStart, so it tells a manager that merely exists from one that has also
    // been called at boot.
    bool hasHeardOfStart = false;
};
DESCRIBE(PostcardManager, MonoSingletonBase, IGameFlow){};

namespace
{

const ServiceRegistration<PostcardManager> service;
// Rows are found by their place, as in Find("Harbour"). The table is constructed before the test
// writes its file, so it can hold the row only after the program has started.
const DataTable<Postcard> postcards(ProfileManager::idBoot4, "Postcards.JSON", &Postcard::place);

class MenuMode_Postcards final : public MenuMode
{
protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/Cards.json"}; }
};

class NewFeatureTest : public ProgramTest
{
};

TEST_F(NewFeatureTest, RegistersItsServiceItsFileAndItsScreen)
{
    const MenuModeRegistration<MenuMode_Postcards> screen(MenuModes::storyBoard); // Other tests may want the mode.
    // The file has to be there before Start, because the table is read while the program boots.
    WriteDataFile("Postcards.JSON", R"([{"place": "Harbour", "picture": "Boats"}])");
    Start();
    ASSERT_TRUE(AwaitMenu());
    // NullableInstance is asked first, before anything here calls Instance, so the check is about
    // what the registration alone has brought about.
    ASSERT_TRUE(PostcardManager::NullableInstance()) << "Nobody has asked for it.";
    EXPECT_TRUE(PostcardManager::Instance()->hasHeardOfStart);
    ASSERT_TRUE(postcards.Find("Harbour"));
    EXPECT_EQ(postcards.Find("Harbour")->picture, "Boats");
    // The menu can be there while its transition still runs. The change to the new screen is asked
    // for only after that has ended.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::GenericTransitionActive(); }));
    MenuController::TransitionToMode(MenuModes::storyBoard);
    EXPECT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::storyBoard; }));
}

} // namespace

// ---- One that stands beside others: duels

/// Tells which one is on.
class DuelPage final : public XUIPanelPageBase
{
    REFLECTED_OBJECT(DuelPage)

public:
    Task<> PopulateAsync() override
    {
        const auto match = MatchScheduleManager::ScheduledMatch("Duels");
        // Without a scheduled match the text is empty, so a page that was filled too early can't
        // pass for one that shows "yard".
        shown = match ? match->friendlyID : "";
        co_return;
    }

    std::string shown;
};
DESCRIBE(DuelPage, XUIPanelPageBase){};

class XUIMapMiniPanel_Duel final : public XUIMapMiniPanel
{
    REFLECTED_OBJECT(XUIMapMiniPanel_Duel)

public:
    MapPlace GetPlace() const override { return place; }
    MapTile GetTile() const override { return {.sprite = sprite, .colour = colour, .name = title, .badge = badge}; }

    // Decides where the panel belongs, and is also what the test searches for when it wants the
    // duel's panel among the others.
    MapPlace place = MapPlace::Match;
    std::string title;
    std::string sprite;
    Color colour;
    std::int32_t badge = 0;

protected:
    // Carries the panel's values over to its widgets, which are found by name. The template
    // therefore needs a child for each name used here, with the right component on it.
    void WhenBound() override
    {
        Find<UITextBlock>("TextBlock: Title").SetText(title);
        Find<UITextBlock>("TextBlock: Text").SetText("League 2");
        Find<UIImage>("Image: Icon").SetAtlasSprite(sprite);
        Find<UIBorder>("Border: Colour").SetVertexColour(colour);
        Find<XUINotifyIcon>("Notify Icon").Show(badge, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
        // Opens the foldout at the page where the test has put its DuelPage, so a touch on the
        // panel leads to the duel.
        GetSceneObject().RequireComponent<XUIButtonHelper>().WhenClicked(
            Bind([] { MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Private); }));
    }

private:
    template<class T>
    T& Find(const char* name) const
    {
        // Searches only below this panel, so the same child names in its neighbours don't get in
        // the way. A missing name isn't handled: the result is dereferenced at once.
        return Helper::FindInChildren(&GetSceneObject(), name)->RequireComponent<T>();
    }
};
DESCRIBE(XUIMapMiniPanel_Duel, XUIMapMiniPanel){.fields = {FIELD(place), FIELD(title), FIELD(sprite), FIELD(colour), FIELD(badge)}};

namespace
{

// The server's side of the challenge. The first entry of u is the player who gets the post, and
// the menu option below puts the chosen player there.
const MessageRegistration challenge("TestDuel", [](ServerMessage& message) {
    SendPost(message, message.u.at(0).Text(), {.msgType = MetaMessageType::MsgTypeNewText, .strs = {{"A duel?"}}});
});

class NewSocialFeatureTest : public ScreenPictureTest
{
protected:
    NewSocialFeatureTest() : ScreenPictureTest(false)
    {
        // Comes before Start, so that the program meets the new server from its first request.
        RestartServer(); // The made-up players come with it.
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
    }

    // Returns the reference itself rather than the column, because ShowAllPanels has to put
    // another column in its place.
    static Ref<XUIMapColumn>& GetColumn()
    {
        return static_cast<UIElementCollection_Map*>(MenuMode_Map::GetInstance()->GetElements())->mapColumn;
    }
    /// As sample/menus/MapColumn.json has them, with a panel for each of several features.
    static void ShowAllPanels()
    {
        SceneObject& column = *Assets::Load<SceneObject>("menus/MapColumn.json");
        // Everything but the supply drop is removed at once, before the new panels are added. The
        // picture thus doesn't change with the date, and the only Match panel left is the duel's.
        for (const auto* real : column.GetComponentsInChildren<XUIMapMiniPanel>(true)) // These depend on the day.
            if (real->GetPlace() != MapPlace::SupplyDrop)
                World::DestroyImmediate(&real->GetSceneObject());
        // Fills in a panel under the loaded column. All of them get their values before the column
        // on show is made from it.
        const auto add = [&](MapPlace place, const char* title, const char* sprite, Color colour, std::int32_t badge = 0) {
            auto& panel = World::Instantiate(*Assets::Load<SceneObject>("templates/map/MiniPanel.json"), &column.GetTransform())
                              .AddComponent<XUIMapMiniPanel_Duel>();
            panel.place = place;
            panel.title = title;
            panel.sprite = sprite;
            panel.colour = colour;
            panel.badge = badge;
        };
        constexpr Color red{0.69f, 0.16f, 0.23f, 1}, green{0.08f, 0.46f, 0.52f, 1};
        add(MapPlace::Event, "Market days", "Event", {0.43f, 0.25f, 0.69f, 1});
        add(MapPlace::Event, "Raid", "Boss", red, 1);
        add(MapPlace::Event, "Hidden cans", "Target", green);
        add(MapPlace::Season, "Season", "Calendar", green, 2);
        add(MapPlace::Arena, "Arena", "Arena", {0.61f, 0.37f, 0.05f, 1});
        add(MapPlace::Match, "Duels", "Match", red);
        Ref<XUIMapColumn>& shown = GetColumn();
        // The parent has to be read before the old column is destroyed, since it is reached
        // through that column. The new one then takes over both the parent and the collection's
        // reference.
        Transform& parent = *shown->GetTransform().GetParent();
        World::DestroyImmediate(&shown->GetSceneObject());
        shown = &Widget::Make<XUIMapColumn>(column, parent);
    }

    const SocialTab tab{SocialPage::Private, {.title = "Duels", .sprite = "Match"}};
    // The first function decides whether the option is offered, here for a valid player only. The
    // second sends the request that the registration above answers.
    const PlayerMenuOption option{PlayerMenuOption::Place::Message, "Challenge",
                                  [](const PlayerMenuSubject& who) { return who.player.Valid(); },
                                  [](PlayerMenuSubject who) { SendRequest("TestDuel", {.u = CardMessage::Ids{who.player}}); }};
};

TEST_F(NewSocialFeatureTest, HasItsPlacesOnTheMapInTheFoldoutAndInMenusAboutPlayers)
{
    auto duel = std::make_shared<MatchDefinition>();
    duel->friendlyID = "yard";
    MatchScheduleManager::AddMatchDefinitions("Duels", {duel});
    // The item and the definition are tied by the same name, "yard", which is also the text the
    // page has to show in the end.
    MatchScheduleManager::AddMatchScheduleItems("Duels", {{.matchFID = "yard", .startDate = "2020-1-1", .durationHours = 1}});
    const auto& page = SetFoldoutPage<DuelPage>(SocialPage::Private);
    Touch("Button: Ground"); // Whatever lies over the map.
    ShowAllPanels();
    Run(1);
    ExpectPictures("frontend/map/MapColumn");

    const XUIMapColumn& column = *GetColumn();
    // Looks through the panels by what GetPlace returns. The end has to be ruled out before the
    // iterator is used.
    const auto panel = std::ranges::find(column.GetPanels(), MapPlace::Match, &XUIMapMiniPanel::GetPlace);
    ASSERT_NE(panel, column.GetPanels().end());
    Touch(column.FindElement(**panel)->GetSceneObject());
    // Waits for both, since the page could be filled without being on show, or be on show before
    // it is filled.
    ASSERT_TRUE(AwaitThat([&] { return page.shown == "yard" && page.GetSceneObject().IsActive(); }));

    const auto options = ListPlayerMenu({.player = MetaID("madeupAda")});
    const auto found = std::ranges::find(options, "Challenge", &ModalDialog_PopupMenu::Option::text);
    ASSERT_NE(found, options.end());
    // Runs the option directly instead of opening the menu. The request takes frames to arrive, so
    // the records are compared again and again until a post box turns up.
    found->action();
    const ServerRecords records(serverFolder.path);
    ASSERT_TRUE(AwaitThat([&] { return ServerRecords::Changes(records).Find<PostBox>("madeupAda").has_value(); }));
    EXPECT_EQ(ServerRecords::Changes(records).Find<PostBox>("madeupAda")->messages.at(0).Text(0), "A duel?");
}

} // namespace
