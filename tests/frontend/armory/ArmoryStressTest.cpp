/*
 * Plays the armoury with random touches against a server that now and then declines, and checks
 * that the player's cards come through unharmed. Each round takes sixty random steps, leads back
 * to the map, looks for what was left behind, and then goes in and out of the armoury once more in
 * good order. At the end the game restarts, and its cards are compared with those from before. The
 * random choices share one seeded generator, so an added or removed draw changes all that follow.
 */
#include <random>

#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// An impatient player, and a server that often says no.
class ArmoryStressTest : public ProgramTest
{
protected:
    // Both ends belong to the distribution, so 10 gives 0 to 9. The count must be at least 1,
    // which is why ChooseButton deals with an empty list itself.
    int Choose(int count) { return std::uniform_int_distribution(0, count - 1)(random); }

    /// Anything of the armoury, or of a dialog above it, that can be seen.
    SceneObject* ChooseButton()
    {
        std::vector<SceneObject*> buttons;
        for (const UIButton* button : World::FindAllLoaded<UIButton>()) {
            const UIRoot* root = button->IsActiveAndEnabled() ? button->GetRoot() : nullptr;
            if (!root || !root->GetActiveCamera() || !button->GetIsVisibleInHierarchy())
                continue;
            const Vector3 place = root->GetActiveCamera()->WorldToScreen(button->GetTransform().GetPosition());
            // 60 / 640 is 0.09375: on a screen 960 high, buttons at a y of 870 or more are left
            // out.
            constexpr float strip = 60.f / 640; // It would lead away.
            if (place.x > 0 && place.y > 0 && place.x < static_cast<float>(Screen::width) &&
                place.y < static_cast<float>(Screen::height) * (1 - strip))
                buttons.push_back(&button->GetSceneObject());
        }
        return buttons.empty() ? nullptr : buttons[static_cast<std::size_t>(Choose(static_cast<int>(buttons.size())))];
    }
    static bool Open()
    {
        if (MenuMode_Armory::GetInstance())
            return true;
        // Asked until it holds: a transition that wasn't taken is requested again, and one under
        // way is left alone.
        return AwaitThat([] {
            if (!MenuController::IsLeavingScreen() && MenuController::GetMode() != MenuModes::armory)
                MenuController::TransitionToMode(MenuModes::armory);
            return MenuMode_Armory::GetInstance() != nullptr;
        });
    }
    /// Without the sum of all weapons' points: parts get better as time passes, and the server adds them up anew when it next answers.
    static Map<std::string, std::int64_t> GetCards()
    {
        Map<std::string, std::int64_t> cards;
        // A card of value 3 with a levelUpTime counts as 4, and so it does once it has value 4 and
        // no time. A level that ends between two calls therefore makes no difference.
        for (const SharedCard& card : ProfileManager::Instance()->GetCards())
            if (card->fID != ProfileManager::commodityWeaponPointsS)
                cards[card->fID] += card->value + (card->levelUpTime ? 1 : 0); // The clocks of game and server differ here.
        return cards;
    }

    std::mt19937 random{68};
    const LogCapture log;
};

TEST_F(ArmoryStressTest, WhoPressesEverythingTwiceHasWhatHeHasPaidFor)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    std::string declined = R"({"faults": [)";
    // No entry says how many times it applies. The doubled braces are fmt's way to write single
    // ones.
    for (const char* message : {"StartLevelUp", "LevelUp", "FinishLevelUp", "PurchaseItem", "AssignIIDs"})
        declined += fmt::format(R"({}{{"message": "{}", "error": "GracefulFail:no"}})", declined.ends_with('[') ? "" : ", ", message);
    declined += "]}";
    std::vector<std::size_t> objects;
    for (int round = 0; round < 4; ++round) {
        SCOPED_TRACE(round);
        for (int step = 0; step < 60; ++step) {
            ASSERT_TRUE(Open());
            // A refusal holds for one step, as the next step sets the faults anew.
            SetFaults(Choose(10) == 0 ? declined : "{}");
            // No frame runs between the two calls, so the second weapon is asked for before the
            // first can have been seen.
            if (Choose(8) == 0)
                for (const char* weapon : {"weaponRifleHeavy", "weaponRifle"})
                    MenuMode_Armory::GetInstance()->ShowWeapon(weapon);
            const Ref<SceneObject> button = ChooseButton();
            // The button is tested before each press, since the first may have closed the dialog
            // that it belongs to.
            for (int press = 0; press < 2; ++press)
                if (button && button->IsActive())
                    Touch(*button);
            Run(static_cast<float>(Choose(20)) * 0.02f);
            if (Choose(20) == 0)
                MenuController::TransitionToHome();
        }
        SetFaults("{}");
        if (round == 1) // Whatever is under way.
            MenuController::ForceRestart();
        ASSERT_TRUE(AwaitThat([] {
            if (MenuController::MenuRunning() && !MenuController::IsLeavingScreen() && MenuController::GetMode() != MenuModes::map)
                MenuController::TransitionToHome();
            return MenuController::MenuRunning() && MenuController::GetMode() == MenuModes::map;
        }));
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(3);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_FALSE(World::FindObject<WeaponInstance>());
        ASSERT_TRUE(Open());
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        Run(1);
        // Escape is pressed again on each try, so a dialog in between costs one more press and
        // doesn't end the test.
        ASSERT_TRUE(AwaitThat([] { // On the way he may be offered a new level.
            if (MenuController::GetMode() == MenuModes::armory && !MenuController::IsLeavingScreen())
                Press(KeyCode::Escape);
            return MenuController::GetMode() == MenuModes::map;
        })) << "The back key leads back.";
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(1);
        objects.push_back(World::FindAllLoaded<SceneObject>().size());
    }
    // Compared with the first round and not with the start, so what the first visit loads for good
    // isn't held against it: 1000 objects then allow 1049 now.
    EXPECT_LT(objects.back(), objects.front() + 50) << "Some rows stay for the next visit.";
    const auto cards = GetCards();

    MenuController::ForceRestart();
    // The old controller has to be gone first, or the old map could pass for the new one.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::NullableInstance(); }));
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    const auto kept = GetCards();
    for (const auto& [card, value] : cards)
        EXPECT_EQ(kept.contains(card) ? *kept.TryGet(card) : -1, value) << card;
    // The loop finds cards that were lost or changed, with -1 for a lost one; the size finds those
    // that were added.
    EXPECT_EQ(kept.size(), cards.size());
    for (const auto& [level, text] : log.lines)
        EXPECT_TRUE(level != LogLevel::Error || text.find("GracefulFail") != std::string::npos) << text;
}

} // namespace
