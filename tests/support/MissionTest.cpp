/*
 * Leads a player through the whole program: from the menus into a mission, through its shooting,
 * and over the result back to the menus. Progress is made by polling: AwaitThat is given
 * conditions that look at the menu mode, the mission and the open dialogs, and some of them also
 * act, by firing or by closing a dialog. The state lies in the program's own managers, so most
 * methods here are static. Shooting and LeaveResult need a mission that Play, PlayWithFilm or
 * PlayArena has begun.
 */
#include "tests/support/MissionTest.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/missionflow/XUIMissionTally.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_LevelUp.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/arena/ArenaMatch.h"
#include "player/MissionRequests.h"
#include "program/MissionStart.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/Shell.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"

namespace
{

// A mission can be begun from the map or from the armoury, but not while one menu still changes
// into another.
bool IsInMenu()
{
    return MenuController::ValidInstance(false) && !MenuController::GenericTransitionActive() &&
           (MenuController::GetMode() == MenuModes::map || MenuController::GetMode() == MenuModes::armory);
}

// The mode alone isn't enough: the mission must exist, and be marked as started, before a test may
// rely on it.
bool IsPlaying()
{
    return MenuController::GetMode() == MenuModes::inGame && !MenuController::GenericTransitionActive() && MissionManager::Current() &&
           MissionManager::Current()->missionStarted;
}

/// Of the player.
bool IsShotUnderWay()
{
    // Whichever link is missing, player, rifle or shell, the answer is no, and ShootEnemies may
    // try a shot.
    const PlayerController* player = PlayerController::GetActivePlayer();
    const WeaponController* weapon = player ? player->GetWeapon() : nullptr;
    return weapon && weapon->lastFiredShell && weapon->lastFiredShell->IsActive();
}

} // namespace

void MissionTest::GiveEnergy() const
{
    const auto file = serverFolder.path / "content/server/NewPlayer.json";
    std::string player = Files::Read(file).value();
    // Two zeros after the number make 10 into 1000 and 5 into 500. Both texts must stand in the
    // file exactly like this, or the zeros land elsewhere.
    for (const std::string energy : {R"("commodityEnergy", "value": 10)", R"("commodityPvPEnergy", "value": 5)"})
        player.insert(player.find(energy) + energy.size(), "00");
    Files::ReplaceInCache(file, player);
}

bool MissionTest::Play(const std::string& set, const std::string& mission, const std::string& region)
{
    if (!Begin(set, mission, region))
        return false;
    if (CutsceneManager* films = CutsceneManager::Instance())
        films->SkipClicked();
    // Kept before the frames below run, so the result tells whether the film ended in time.
    const bool isOver = AwaitThat([] { return !CutsceneManager::IsPlaying(); });
    Run(0.1f); // Until its button has gone.
    return isOver;
}

bool MissionTest::Begin(const std::string& set, const std::string& mission, const std::string& region)
{
    // Only a program that hasn't been started has no mode yet. A second Play in the same test goes
    // on from the menu where the player is.
    if (*currentMenuMode == MenuModes::undefined)
        Start();
    // Each step runs only if the one before it succeeded, so the mission isn't asked for outside
    // the menus.
    return AwaitThat(&IsInMenu) && PlayMission(region, set, mission) && AwaitThat(&IsPlaying);
}

bool MissionTest::PlayArena()
{
    RestartServer(); // Which now has the sample's made-up players.
    Start();
    if (!AwaitMenu())
        return false;
    const auto request = RequestArenaGetScores("mdeArena", "1");
    // A request that is done may still have failed. Its value is read below only when there is no
    // error.
    if (!AwaitThat([&] { return !request->KeepWaiting(); }) || request->AckResponse())
        return false;
    MissionInstance arena("RegionMDE", "mdeArena", "1");
    arena.arenaMatch = std::make_shared<ArenaMatch>(ArenaMatch{.opponents = request->returnParam.value()});
    // The session is handed over before the change of mode, so that it's there when the game
    // begins.
    GameSessionController::SetNextSession(std::make_shared<GameSession>(arena));
    MenuController::TransitionToMode(MenuModes::inGame);
    return AwaitThat(&IsPlaying);
}

MissionInstance& MissionTest::GetMission()
{
    return *MissionManager::Current();
}

void MissionTest::ShootEnemies(int count)
{
    // Counted from the kills so far: after 3 kills, a count of 2 waits for the fifth.
    const int wanted = GetMission().numKills + count;
    AwaitThat([&] {
        if (GetMission().numKills >= wanted)
            return true;
        // One shell at a time, so that no second shot is fired while the first may still bring the
        // last kill that is wanted. A shot that misses is followed by another.
        if (!IsShotUnderWay())
            ShootOnce();
        return false;
    });
}

void MissionTest::ShootOnce()
{
    PlayerController* player = PlayerController::GetActivePlayer();
    if (!player || !player->GetWeapon() || CutsceneManager::IsPlaying())
        return;
    // The first who fits, in the list's order, is shot at, and the return ends the search. If
    // nobody fits, nothing is fired and the caller may try again later.
    for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
        if (brain->GetSceneObject().IsActive() && !brain->IsDead() && brain->IsEnemy(true, false) &&
            brain->hiddenTargetID.empty()) // Those of live events count for no task.
            return Shoot(*brain);
}

// The rifle's source is put about one unit from the head, 0.9 above and 0.5 to the side of it, so
// hardly anything can stand between. The active player must have a weapon, which ShootOnce checks
// first.
void MissionTest::Shoot(const AIBrain& brain)
{
    WeaponController& rifle = *PlayerController::GetActivePlayer()->GetWeapon();
    const Vector3 head = brain.OwnerChar()->GetHeadPos();
    rifle.SetSourcePosition(true, head + Vector3{0, 0.9f, -0.5f});
    rifle.SetTargetPosition(head);
    rifle.FireNow(*rifle.GetWeaponStats(), nullptr, HitTestType::Normal);
}

std::string MissionTest::LeaveResult()
{
    // In unscaled time, so slow motion doesn't make the wait longer. Once it is over, each poll
    // tries a shot until the result shows.
    const double patience = Time::unscaledTime + 15; // A thief who moved may have been hit elsewhere than in the head.
    if (!AwaitThat([&] {
            if (ModalDialog_MissionComplete::IsShowing())
                return true;
            if (Time::unscaledTime > patience)
                ShootOnce();
            return false;
        }))
        return {};
    const auto& result = *World::FindObject<ModalDialog_MissionComplete>();
    // The amounts are read only after these seconds, when they have been counted up.
    Run(2.5f);
    std::string text = result.uiTextBlockHeaderTitle->GetText() + ":";
    // Rows that aren't visible are left out. Each of the others adds a part such as " 30
    // Headshots,".
    for (const XUIMissionReward* row : result.missionTally->rewardBonuses)
        if (row->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible)
            text += fmt::format(" {} {},", row->uiTextBlockCommodity->GetText(), row->uiTextBlockPrompt->GetText());
    text += fmt::format(" {} Total", result.missionTally->uiTextBlockTotalCash->GetText());
    Touch(result.GetContinueButton()->GetSceneObject());
    // Which dialogs come, and when, depends on what the mission brought. So each poll closes
    // whatever is open, until the result itself has gone.
    AwaitThat([] {
        if (auto* level = ModalDialogPrefabBase::FindOpen<ModalDialog_LevelUp>())
            level->DoAndroidBackButton();
        if (auto* rewards = ModalDialogPrefabBase::FindOpen<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        // Looked up anew in each poll, as the dialog may have gone since the last one.
        const auto* open = ModalDialogPrefabBase::FindOpen<ModalDialog_MissionComplete>();
        const UIElement* missOut = open ? open->buttonMissOut->GetUI() : nullptr; // He doesn't want to double it by an advert.
        // The offer is dismissed only when it is visible and its root takes input.
        if (ModalDialog_GenericConfirmation::IsActive() ||
            (missOut && missOut->GetIsVisibleInHierarchy() && !missOut->GetRoot()->GetBlockInput()))
            Press(KeyCode::Escape);
        return !ModalDialog_MissionComplete::IsShowing();
    });
    // The result closes before the game has been left, so the change of menus is awaited too.
    AwaitThat([] { return MenuController::GetMode() != MenuModes::inGame && !MenuController::GenericTransitionActive(); });
    if (MenuController::GetMode() == MenuModes::armory)
        MenuController::TransitionToHome();
    return text;
}
