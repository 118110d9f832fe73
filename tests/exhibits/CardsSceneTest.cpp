/*
 * Plays through the Cards scene as a player would, by touching rows of its lists, and checks the
 * profile that comes back from the server. FindRow looks up a row by its text, Touch scrolls to
 * its button and taps it, and AwaitThat waits for the answer, since requests take time. Lists are
 * refilled while the tests run, so rows are looked up anew before each use and not kept. Several
 * tests force a restart and then wait for the profile to become invalid and valid again, in that
 * order.
 */
#include "core/Helper.h"
#include "core/Restart.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "exhibits/cards/CardList.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// A player who touches what the exhibit of cards offers.
class CardsSceneTest : public ProgramTest
{
protected:
    CardsSceneTest()
    {
        // Set before the start, so that the lists are laid out for this size; Touch relies on the
        // height of 720 when it decides whether a button is in view.
        Screen::width = 1280;
        Screen::height = 720;
        Start("Cards");
        EXPECT_TRUE(AwaitThat([&] { return Scene::Find("Cards"); }));
        World::Frame(0.1f);
        World::Frame(0.1f);
    }

    /// The row behind the first one of that name which has the other, as the parts of a weapon stand behind it.
    static const SceneObject* FindRow(const char* list, std::string_view name, std::string_view behind = {})
    {
        // Without a name to come behind, rows count from the start.
        bool isThere = behind.empty();
        for (const UIElement* row : World::FindSceneObject(list)->RequireComponent<UIScrollViewer>().GetChild()->GetChildren()) {
            const std::string& text = Helper::FindInChildren<UITextBlock>(row, "Name")->GetText();
            if (isThere && text == name && row->GetIsVisibleInHierarchy())
                return &row->GetSceneObject();
            // Set only after the row itself was compared, so a row never counts as standing behind
            // itself: asking for Recruit behind Recruit gives the second one.
            isThere |= text == behind;
        }
        return nullptr;
    }
    static std::string Read(const SceneObject* row, const char* text) { return Helper::FindInChildren<UITextBlock>(row, text)->GetText(); }

    /// Scrolls down until the button can be touched.
    static void Touch(const char* list, const SceneObject* row)
    {
        // This leaves only Touch and not the test, which goes on to its next check.
        ASSERT_NE(row, nullptr);
        auto& viewer = World::FindSceneObject(list)->RequireComponent<UIScrollViewer>();
        const SceneObject& button = *Helper::FindInChildren(row, "Button");
        Vector3 point;
        // Goes down in steps of 200, at most 50 times, and works out the button's place after
        // each, until it lies between 60 and 640, clear of the edges of the screen.
        for (float y = 0; y > -10'000; y -= 200) {
            viewer.SetScrollPosition({0, y});
            World::Frame(0);
            World::Frame(0);
            point = Camera::GetMain()->WorldToScreen(button.GetTransform().GetPosition());
            if (point.y > 60 && point.y < 640)
                break;
        }
        UIRoot::ExpectTouch();
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            // The type needs the :: because the function Touch of this class hides it.
            Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
            World::Frame(0); // The lists are filled anew from time to time, which may move the button.
        }
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    const LogCapture log;
};

TEST_F(CardsSceneTest, EverythingIsHadByTouches)
{
    EXPECT_EQ(Player().WeaponPoints(), 125) << "that of a rifle with five parts";
    EXPECT_EQ(FindRow("Shop", ""), nullptr) << "Everything has a name.";
    Touch("Shop", FindRow("Shop", "Calm"));
    // The second copy is what makes the upgrade possible that the next touch asks for.
    EXPECT_TRUE(AwaitThat([] { return Player().Commodity("perkCalm_1_0") == 2; }));
    EXPECT_EQ(Player().Cash(), 900);
    Touch("Own", FindRow("Own", "Calm"));
    EXPECT_TRUE(AwaitThat([] { return Player().HasCard("perkCalm_2_0"); }));
    // Named in full, because this class has a Touch of its own which hides the one that finds a
    // button by name.
    ProgramTest::Touch("Reward");
    Input::Send(TypedText{"miscChest_1_0"});
    World::Frame(0);
    Press(KeyCode::Return);
    EXPECT_TRUE(AwaitThat([] { return Player().HasCard("miscChest_1_0"); }));
    // The chest takes three touches: the first starts its timed upgrade, the second finishes it
    // and makes it miscChest_1_1, and the third opens it.
    Touch("Own", FindRow("Own", "Chest"));
    EXPECT_TRUE(AwaitThat([] { return Player().FindCard("miscChest_1_0")->ValidTimeTillUpgrade(); }));
    Touch("Own", FindRow("Own", "Chest"));
    EXPECT_TRUE(AwaitThat([] { return Player().HasCard("miscChest_1_1"); }));
    Touch("Own", FindRow("Own", "Open chest"));
    EXPECT_TRUE(AwaitThat([] { return Player().Commodity("commodityCrystals") == 5; })) << "It was in the chest.";

    // The first level of a part is delivered at once, the second takes half a minute.
    Touch("Own", FindRow("Own", "– Barrel", "Fieldmouse"));
    EXPECT_TRUE(AwaitThat([] { return Player().Commodity("wpartRifleBarrel_0") == 1; }));
    Touch("Own", FindRow("Own", "– Barrel", "Fieldmouse"));
    EXPECT_TRUE(AwaitThat([] { return Player().FindCard("wpartRifleBarrel_0")->ValidTimeTillUpgrade(); }));
    // Kept as text, to see the shown time change. It also has to offer finishing at once for 0,
    // which the touch after the wait makes use of.
    const std::string left = Read(FindRow("Own", "– Barrel", "Fieldmouse"), "Action");
    EXPECT_TRUE(left.ends_with("now for 0")) << left;
    EXPECT_TRUE(AwaitThat([&] { return Read(FindRow("Own", "– Barrel", "Fieldmouse"), "Action") != left; })) << "It counts down.";
    Touch("Own", FindRow("Own", "– Barrel", "Fieldmouse"));
    EXPECT_TRUE(AwaitThat([] { return Player().Commodity("wpartRifleBarrel_0") == 2; }));

    // With the last one the button goes, and comes back with the next.
    for (const std::int64_t count : {2, 1, 0, 1, 0}) {
        // A count above what he has means buying, one below it means using. After the 2, he uses
        // one for 1 and one for 0, buys again for 1 and uses that for 0.
        const bool buys = count > Player().Commodity("commoditySlowMo");
        Touch(buys ? "Shop" : "Own", buys ? FindRow("Shop", "1 Slow motion") : FindRow("Own", "Slow motion"));
        EXPECT_TRUE(AwaitThat([&] { return Player().Commodity("commoditySlowMo") == count; })) << count;
    }

    const std::int64_t cash = Player().Cash();
    RestartServer();
    Restart::forced = true;
    // The old profile is still valid at first, so without waiting for its end the next line would
    // pass before the restart had happened.
    EXPECT_TRUE(AwaitThat([] { return !ProfileManager::ProfileValid(); }));
    EXPECT_TRUE(AwaitThat([] { return ProfileManager::ProfileValid(); }));
    EXPECT_EQ(Player().Cash(), cash) << "after a restart of both sides";
    EXPECT_EQ(Read(FindRow("Own", "– Barrel", "Fieldmouse"), "Details"), "Level 2 of 5");
}

TEST_F(CardsSceneTest, ButtonsWorkAgainAfterARestartThatLostTheirRequests)
{
    // Only the first such request is lost, so the second touch at the end of the test gets
    // through.
    SetFaults(R"({"faults": [{"message": "DebugRemoveAllCards", "failure": "RequestLost", "delay": 1, "times": 1}]})");
    Touch("Tests", FindRow("Tests", "All cards"));
    World::Frame(0);
    Restart::forced = true;
    EXPECT_TRUE(AwaitThat([] { return !ProfileManager::ProfileValid(); }));
    EXPECT_TRUE(AwaitThat([] { return ProfileManager::ProfileValid(); }));
    // The cash is still there, so the lost request has removed nothing; the button has to recover
    // without an answer to it.
    EXPECT_EQ(Player().Cash(), 1000);
    World::Frame(1);
    Touch("Tests", FindRow("Tests", "All cards"));
    EXPECT_TRUE(AwaitThat([] { return Player().Cash() == 0; }));
}

TEST_F(CardsSceneTest, WhatIsTakenAlongChangesMissions)
{
    WriteDataFile("Gacha.JSON", R"([{"name": "Supply", "commodities": ["commodityCash:200"]}])");
    const auto reads = [](const char* list, const char* row, std::string_view details) {
        // Waits for the row before reading it, since it may be missing while the list is filled.
        return AwaitThat([&] { return FindRow(list, row) && Read(FindRow(list, row), "Details") == details; });
    };
    EXPECT_TRUE(reads("Loadout", "Mila", "You")) << "A new player gets a squad.";
    EXPECT_TRUE(reads("Loadout", "More damage", "100 becomes 105"));
    // Touching a chosen figure takes it out, and the row for its bonus goes with it; touching Calm
    // puts that in and brings another bonus.
    Touch("Loadout", FindRow("Loadout", "Mila"));
    EXPECT_TRUE(reads("Loadout", "Mila", ""));
    EXPECT_EQ(FindRow("Loadout", "More damage"), nullptr);
    Touch("Loadout", FindRow("Loadout", "Calm"));
    EXPECT_TRUE(reads("Loadout", "Faster reload", "100 becomes 95"));
    // Touching this row goes on to the next type of mission, here from story to duels, where Mila
    // was never taken out.
    Touch("Loadout", FindRow("Loadout", "For missions: story"));
    EXPECT_TRUE(reads("Loadout", "Mila", "You")) << "Each type of mission has its own.";

    EXPECT_TRUE(reads("Loadout", "For missions: duels", "Open perk slots: 2 of 4"));
    // Both requests are made while the list is built, the offers first, and only then awaited one
    // after the other. The purchase opens a third slot.
    for (const auto& request : std::initializer_list<std::shared_ptr<RequestHandle>>{RequestOffers({"VIP"}), RequestOfferBuy("vip7")})
        ASSERT_TRUE(AwaitThat([&] { return request->ResponseComplete(); }));
    EXPECT_TRUE(reads("Loadout", "For missions: duels", "Open perk slots: 3 of 4"));

    EXPECT_TRUE(AwaitThat([] { return FindRow("Own", "Supply drops: 2"); })) << "One has come by itself.";
    Touch("Own", FindRow("Own", "Supply drops: 2"));
    // The file written above has 200 in a drop: 1000 + 200 = 1200.
    EXPECT_TRUE(AwaitThat([] { return Player().Cash() == 1200; }));
    EXPECT_EQ(Read(FindRow("Own", "Your experience"), "Details"), "Level 1, 40 of 50 experience");
}

TEST_F(CardsSceneTest, DevelopersGoOnAsWhoTheyWere)
{
    const auto countCards = [] { return Player().GetCards().size(); };
    // Waits for the rows as well, because the list of tests is filled only after the new profile
    // has come.
    const auto awaitRestart = [] {
        return AwaitThat([] { return !ProfileManager::ProfileValid(); }) && AwaitThat([] { return ProfileManager::ProfileValid(); }) &&
               AwaitThat([] { return FindRow("Tests", "All cards"); });
    };
    const std::size_t atFirst = countCards();
    // The first has no number, the second a misspelt name and the third a letter as its count.
    // Only the last counts: 1000 + 234 = 1234.
    for (const char* reward : {"commodityCash:many", "commodityCahs:100", "weaponRifle:x", "commodityCash:234"}) {
        ProgramTest::Touch("Reward");
        Input::Send(TypedText{reward});
        World::Frame(0);
        Press(KeyCode::Return);
    }
    EXPECT_TRUE(AwaitThat([] { return Player().Cash() == 1234; }));
    EXPECT_EQ(countCards(), atFirst) << "Mistyped ones bring nothing.";
    Touch("Tests", FindRow("Tests", "weaponRifle"));
    EXPECT_TRUE(AwaitThat([] { return !Player().HasCard("weaponRifle"); }));
    EXPECT_TRUE(FindRow("Tests", "commodityCash : 1234")) << "as expressions see it";

    // Counted after the rifle has gone, as the copy is made from this state and is compared with
    // it later.
    const std::size_t count = countCards();
    const MetaID first = Player().GetUID();
    // Keeps a copy of the player, which the removal of all cards below must leave as it is.
    Touch("Tests", FindRow("Tests", "Recruit"));
    EXPECT_TRUE(AwaitThat([] { return FindRow("Tests", "– this copy"); }));
    Touch("Tests", FindRow("Tests", "All cards"));
    EXPECT_TRUE(AwaitThat([] { return Player().Cash() == 0; }));
    EXPECT_LT(countCards(), 5);

    // The second Recruit row belongs to the copy. Going on as that one gives another ID but the
    // same cash and number of cards.
    Touch("Tests", FindRow("Tests", "Recruit", "Recruit"));
    EXPECT_TRUE(awaitRestart());
    EXPECT_NE(Player().GetUID(), first);
    EXPECT_EQ(Player().Cash(), 1234);
    EXPECT_EQ(countCards(), count);

    // Who he was without cards has been kept, too: the newest copy.
    EXPECT_TRUE(AwaitThat([] { return FindRow("Tests", "– this copy", "– this copy"); }));
    Touch("Tests", FindRow("Tests", "– what he has"));
    EXPECT_TRUE(AwaitThat([] { return Player().Cash() == 0; }));
    EXPECT_LT(countCards(), 5);
    // Each touch removes one copy: after the first there is no second row of that name, after the
    // next there is none at all.
    Touch("Tests", FindRow("Tests", "– this copy"));
    EXPECT_TRUE(AwaitThat([] { return !FindRow("Tests", "– this copy", "– this copy"); }));
    Touch("Tests", FindRow("Tests", "– this copy"));
    EXPECT_TRUE(AwaitThat([] { return !FindRow("Tests", "– this copy"); }));
}

} // namespace
