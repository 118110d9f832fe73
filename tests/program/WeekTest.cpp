// What a player leaves open for days.
#include "core/EnumHelper.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "server/ServerClock.h"
#include "tests/support/ObjectsLeft.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

namespace
{

// Lets days pass in one running program and visits the same screens on each, to find objects that
// pile up. GoHome is the fixed point between visits: each one starts from the map with nothing
// open.
class WeekTest : public ProgramTest
{
protected:
    /// Closes what has opened by itself, such as the day's rewards.
    static bool GoHome()
    {
        // The condition does work of its own. Each poll closes what is open and holds back while a
        // dialog, a server call or a transition remains, so something that opens late is closed by
        // a later poll.
        return AwaitThat(
            [] {
                ModalDialogPrefabBase::OnExitUI();
                MenuOverlay_SocialFoldout::HideChatWindow();
                MenuOverlay_ShopFoldout::Leave();
                if (World::FindObject<ModalDialogPrefabBase>() || UIHelper::IsWaitingForServer() || MenuOverlay_SocialFoldout::IsOpen() ||
                    MenuOverlay_ShopFoldout::IsOpen() || MenuController::GenericTransitionActive() || MenuController::IsLeavingScreen())
                    return false;
                // Asked for only once nothing is in the way.
                if (MenuController::GetMode() != MenuModes::map)
                    MenuController::TransitionToHome();
                return MenuController::GetMode() == MenuModes::map;
            },
            0.1f);
    }
    void BeginNextDay()
    {
        ++day;
        // The offset counts from the real time, so it grows with the day: 172,800 seconds on day
        // 2. The server clock below keeps its own time and moves on by one day per call.
        SetFaults(fmt::format(R"({{"secondsAhead": {}}})", day * 86'400));
        ServerClock::SetServerTime(ServerClock::GetServerTime() + std::chrono::days(1));
        // Gives whatever opens on a new day time to appear before GoHome closes it.
        Run(2);
        EXPECT_TRUE(GoHome());
    }
    static void LookAround()
    {
        using enum MenuModes;
        for (const MenuModes mode : {loadout, perks, squad, armory, arenaMission, pvp1v1Lobby, leaderboard, cartel, challenge}) {
            SCOPED_TRACE(EnumHelper::EnumName(mode));
            MenuController::TransitionToMode(mode);
            EXPECT_TRUE(AwaitMode(mode));
            Run(0.3f);
            // Without the map as a starting point the next visit would mean little, so this ends
            // the round. A screen that isn't reached is only noted.
            ASSERT_TRUE(GoHome());
        }
        using enum StoreType;
        for (const StoreType page : {Offers, Gacha, Cash, Hard, Gift, Consumables_All, VIP}) {
            SCOPED_TRACE(EnumHelper::EnumName(page));
            World::StartTask(MenuOverlay_ShopFoldout::Visit(page));
            // The page alone could be set before its contents have arrived, so the server must
            // have answered too.
            EXPECT_TRUE(AwaitThat([=] { return !UIHelper::IsWaitingForServer() && MenuOverlay_ShopFoldout::GetPage() == page; }));
            Run(0.3f);
            ASSERT_TRUE(GoHome());
        }
        for (const SocialPage page : {SocialPage::Friends, SocialPage::Inbox, SocialPage::Global}) {
            SCOPED_TRACE(int(page));
            MenuOverlay_SocialFoldout::ShowChatWindow(page);
            EXPECT_TRUE(AwaitThat([=] { return !UIHelper::IsWaitingForServer() && MenuOverlay_SocialFoldout::GetPage() == page; }));
            Run(0.3f);
            ASSERT_TRUE(GoHome());
        }
    }

    int day = 0;
};

TEST_F(WeekTest, NoDayLeavesAnythingInTheWorld)
{
    WriteDataFile("LBEvents.JSON", "[]"); // The map would have more panels on some days.
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // What the first day loads stays. What is left behind grows each day.
    ObjectsLeft left;
    std::string growth;
    // BeginNextDay raises the counter, so the rounds run as day 0 to day 6.
    for (; day < 7; BeginNextDay()) {
        SCOPED_TRACE(day);
        // An ASSERT inside LookAround leaves only that function. This passes the failure on and
        // stops the test.
        ASSERT_NO_FATAL_FAILURE(LookAround());
        Run(1);
        // Day 0 can't pass, as it loads things that stay. After that, one day without growth is
        // enough, since a real leak would show each day.
        if (left.Count() <= 0 && day > 0)
            return;
        growth += left.Tell() + "; ";
    }
    // Reached only when none of days 1 to 6 came out even.
    FAIL() << "Each day leaves something: " << growth;
}

} // namespace
