// What players see and touch in missions, and what ends there.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "devtools/TextFaults.h"
#include "engine/Files.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "exhibits/missions/HitMarks.h"
#include "flow/sessions/PauseManager.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"

namespace
{

// Shorthands for the singletons that a mission brings up, looked up anew on each call. They
// dereference what they get, so they may be used only after Play() has succeeded, and GetButton()
// only for a power that has a button in the HUD.
class HUDUseTest : public MissionTest
{
protected:
    static GameHUDManager& GetHUD() { return *GameHUDManager::Instance(); }
    static const UIElementCollection_InGame& Elements() { return MenuMode_InGame::Get()->Elements(); }
    static XUIInGamePowerUpButton& GetButton(PowerUpType type) { return *GetHUD().GetPowerupButton(type); }
};

// Slow motion is used three times: with its usual settings, with time stopped altogether, and with
// no duration at all. Each time it has to end by itself.
TEST_F(HUDUseTest, PowersEndAndLeaveTimeToFire)
{
    ASSERT_TRUE(Play());
    MetaConsts& consts = *MetaConstsManager::metaConsts;
    consts.breachSlowMoScale = 1; // The enemies' alert would slow time, too.
    Run(1);
    Press(KeyCode::Alpha3);
    // Both add up the 0.02 seconds that each frame is given, so they can be compared. The limit of
    // 20 stops the loop, should the timer never go away.
    float slow = 0, armed = 0;
    for (; GetButton(PowerUpType::SlowMo).HasTimer() && slow < 20; slow += 0.02f) {
        World::Frame(0.02f);
        const WeaponController* weapon = PlayerController::GetActivePlayer()->GetWeapon();
        // A frame counts only if he holds a weapon, it's a gun, and the fire control isn't
        // disabled. Having no weapon at all counts as unarmed.
        armed += weapon && weapon->IsGun() && !GetHUD().OnTouchDetectFire(false, false).isDisabled ? 0.02f : 0;
    }
    // If the power lasted 10 seconds, he must have been able to fire for more than 7 of them. As
    // the comparison is strict, it also fails if the timer never started, since 0 isn't greater
    // than 0.
    EXPECT_GT(armed, 0.7f * slow) << "of " << slow << " seconds";
    Run(3);

    // The old scale is kept, to be put back after this part.
    const float scale = std::exchange(consts.powerUpSlowMoScale, 0.f);
    GetButton(PowerUpType::SlowMo).Init();
    Press(KeyCode::Alpha3);
    Run(1);
    // At a scale of 0, an end counted in scaled time would never come. So the power has to measure
    // its duration in another way to be over after the 9 seconds below.
    EXPECT_EQ(Time::scale, 0);
    Run(9);
    EXPECT_EQ(Time::scale, 1) << "Time goes on, though it stood still.";
    consts.powerUpSlowMoScale = scale;

    // A duration of 0 is the other extreme: both powers must be out of use within the 3 seconds
    // that follow the key.
    consts.powerUpSuperchargeDuration = consts.powerUpSlowMoDuration = 0;
    for (const auto& [key, type] : {std::pair(KeyCode::Alpha2, PowerUpType::Supercharge), {KeyCode::Alpha3, PowerUpType::SlowMo}}) {
        GetButton(type).Init();
        Press(key);
        Run(3);
        EXPECT_FALSE(GetButton(type).InUse()) << int(type);
    }
    EXPECT_EQ(Time::scale, 1);
}

TEST_F(HUDUseTest, APairOfSuperchargedPistolsShowsNoNumbers)
{
    // Puts other text in place of the first match in a content file, by way of the file cache. The
    // text must match to the last space: if it isn't found, replace() gets npos and throws, so the
    // test can't go on with unchanged data.
    const auto change = [&](const char* name, std::string_view from, std::string_view to) {
        const auto file = serverFolder.path / "content" / name;
        std::string text = Files::Read(file).value();
        text.replace(text.find(from), from.size(), to);
        Files::ReplaceInCache(file, text);
    };
    // Both texts stop before the closing bracket of the second list, so whatever follows the first
    // entry there stays as it is.
    change("data/RegionMDE.JSON", R"("minWeaponSpec6": ["Type:rifle"], "recWeaponSpec6": ["Type:rifle")",
           R"("minWeaponSpec6": ["Type:pistol"], "recWeaponSpec6": ["Type:pistol")");
    // The pistol is added behind the rifle, so the new player has both. All this has to be done
    // before Play().
    change("server/NewPlayer.json", R"({"fID": "weaponRifle"})", R"({"fID": "weaponRifle"}, {"fID": "weaponPistol"})");
    ASSERT_TRUE(Play());
    Run(1);
    // Without the pistol in his hand, the text checked below would tell nothing about pistols.
    ASSERT_EQ(PlayerController::GetActivePlayer()->GetWeapon()->GetBaseID(), "weaponPistol");
    Press(KeyCode::Alpha2);
    Run(0.5f);
    EXPECT_EQ(Elements().uiTextBlock_ClipAmount->GetText(), "∞");
}

TEST_F(HUDUseTest, ThePauseOffersWhatItHasByAnyMeans)
{
    ASSERT_TRUE(Play());
    Run(1);
    // A whole tap: the finger goes down here, and the same fingerId ends it 0.1 seconds later.
    Input::Send(::Touch{.fingerId = 1, .position = {640, 360}});
    Run(0.1f);
    Input::Send(::Touch{.fingerId = 1, .position = {640, 360}, .phase = TouchPhase::Ended});
    Run(0.1f);
    EXPECT_TRUE(Elements().xuiButtonPause->GetUI()->GetIsVisibleInHierarchy()) << "He began with the mouse, and goes on by finger.";
    Press(KeyCode::Escape);
    Run(0.5f);
    ASSERT_TRUE(PauseManager::GamePaused());
    EXPECT_TRUE(MenuOverlay_TopStrip::GetInstance()->IsOverlayEnabled());
    EXPECT_FALSE(MenuOverlay_TopStrip::GetInstance()->GetShopButton()->GetIsVisibleInHierarchy()) << "It couldn't open.";
    Press(KeyCode::Escape);
    Run(0.5f);

    GetHUD().ShowAllButChatter(false); // As scripts do.
    Run(1);
    // Both must be false before the next key: the HUD is hidden, yet the game goes on. Escape then
    // has to bring up a question, though there is no HUD to pause from.
    ASSERT_FALSE(GetHUD().IsHUDVisible() || PauseManager::GamePaused());
    Press(KeyCode::Escape);
    Run(1);
    EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive());
}

TEST_F(HUDUseTest, NothingLiesOnTheScoresOfTheArena)
{
    ASSERT_TRUE(PlayArena());
    std::string faults;
    // Ten looks, half a second apart, cover the first 5 seconds. The faults are gathered in one
    // string, so that a failure shows all of them.
    for (int i = 0; i < 10; ++i) {
        Run(0.5f);
        faults += DescribeTextFaults();
    }
    EXPECT_EQ(faults, "");

    const auto& brains = AIBrainManager::Instance()->BrainList();
    const auto enemy = std::ranges::find_if(brains, [](const Ref<AIBrain>& each) { return each->IsEnemy(true, false); });
    // What follows dereferences the iterator, which the end of the list doesn't allow.
    ASSERT_NE(enemy, brains.end());
    PlayerController::GetActivePlayer()->GetAIBrain()->HitBrainWithKillDamage(DamageType::Normal, *enemy);
    Run(1);
    ASSERT_TRUE(GetHUD().IsScorecardShowing(false));
    for (const UIImage* arrow : World::FindObject<HitMarks>()->GetSceneObject().GetComponentsInChildren<UIImage>(true))
        EXPECT_FALSE(arrow->GetIsVisibleInHierarchy());
    const UITextBlock& tip = *Elements().uiTextBlockScorecardKillStreakTip;
    EXPECT_EQ(tip.GetText(), "") << "Once as much is nothing to promise.";
    // Called directly with a bonus that is worth a promise, rather than by way of another kill.
    // The space before 2.5 in the text below keeps a number such as 12.5 from matching.
    GetHUD().SetupRespawnKillStreak(3, 2.5f);
    EXPECT_NE(tip.GetText().find(" 2.5 times"), std::string::npos) << tip.GetText();
}

} // namespace
