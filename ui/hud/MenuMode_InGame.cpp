/*
 * Runs the screen of a mission and passes its events on to the parts for controls, power-ups,
 * film, messages, buffs, arena and score. Awake creates these parts, Begin and End frame a
 * mission, and Update drives them in each frame. hudVisible holds what the game wants, while the
 * elements show it only if no letterbox covers them; Update keeps the two in step. Pause, loss,
 * scorecard and shop all hide the HUD. Restart and Quit set the next session first and then leave
 * through LeaveMission.
 */
#include "ui/hud/MenuMode_InGame.h"

#include "ai/brain/AIBrainManager.h"
#include "core/ScopedFlag.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Shader.h"
#include "engine/sound/Sound.h"
#include "flow/LessonServices.h"
#include "flow/level/LevelController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/hud/XUIInGamePause.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/players/XUITopStripEnergy.h"
#include "world/player/PlayerController.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/player/controls/PlatformInputManager.h"

using enum UIElement::VisibilityType;

namespace
{

const MenuModeRegistration<MenuMode_InGame> inGame(MenuModes::inGame);

void SetTopStripEnabled(bool enabled)
{
    if (IMenuOverlay* strip = *MenuController::topStrip)
        strip->SetOverlayEnabled(enabled);
}

} // namespace

MenuMode_InGame* MenuMode_InGame::Get()
{
    auto* screen = MenuController::RawLogicMode<MenuMode_InGame>();
    // The parts are created in Awake, so a screen that isn't awake counts as none.
    return screen && screen->ModeAwake() ? screen : nullptr;
}

// ---- From beginning to end

void MenuMode_InGame::Awake()
{
    MenuMode::Awake();
    // Goes first: its constructor gives the buttons the power-ups whose keys the controls then
    // name.
    powerUps.emplace(elements);
    controls.emplace(elements); // Which also names the keys of power-ups.
    film.emplace(elements);
    messages.emplace(elements);
    buffs.emplace(elements);
    arena.emplace(elements);
    eventScore.emplace(elements);
    for (XUIInGamePowerUpButton* button : elements.buttonPowerUpList)
        button->onPurchase = Bind(this, [](MenuMode_InGame& self, XUIInGamePowerUpButton& pressed) {
            // SellPowerUp stops the game, so it starts only in a mission that can be paused.
            if (ShopServices::isOnSale(pressed.GetPowerup()->GetFacts().commodity) && GetPausableMission())
                self.StartCoroutine(self.SellPowerUp(&pressed));
        });
    elements.xuiButtonPause->WhenClicked(Bind<&MenuMode_InGame::Pause>(this));
    elements.buttonControlOptions->WhenClicked(Bind(this, [](MenuMode_InGame& self) {
        if (GetPausableMission())
            self.StartCoroutine(self.ChooseFiringHand());
    }));
    elements.pauseUI->Setup(Bind<&MenuMode_InGame::Restart>(this), Bind<&MenuMode_InGame::Quit>(this),
                            Bind<&MenuMode_InGame::Resume>(this));
    elements.buttonSkipCutsceneAction->WhenClicked(Bind(&HUDFilm::Skip));
    elements.uiButtonSkipCutsceneFullScreen->onReleaseEvent.Add(Bind([](UIControl&) { HUDFilm::OfferSkip(); }));
    elements.buttonThermal->onPress =
        Bind([](bool pressed, bool held) { GameHUDManager::Instance()->OnTouchDetectThermal(pressed, held); });
}

void MenuMode_InGame::Begin(int prevMode)
{
    // Any other kind of session leaves mission null. hasMission then keeps Update and ShowPause
    // idle, and tells End that there are no delegates to take back.
    const auto session = GameSessionController::ActiveSession();
    const auto mission = session ? std::dynamic_pointer_cast<MissionInstance>(session->MissionInstance()) : nullptr;
    hasMission = static_cast<bool>(mission);
    MenuMode::Begin(prevMode);
    SetTopStripEnabled(false);
    if (IMenuOverlay* foldout = *MenuController::socialFoldout)
        foldout->SetOverlayEnabled(false); // The lobby of a match has it, and comes right before this.
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->HideBackButton();
        strip->SetupView(MenuOverlay_TopStrip::View::Overview);
    }
    // Has to stay above the early return, since End restores both values with or without a
    // mission.
    PrepareRendering();
    elements.pauseUI->Hide();
    HideSniped();
    arena->HideScorecard();
    messages->Begin();
    film->Begin();
    film->HideLocation();
    if (!hasMission) {
        ApplyHUDVisibility(false);
        return;
    }
    MenuController::ResetModeStack();
    XUITopStripEnergy::RefreshValueStore();
    // End takes this and the tip provider away again with equal bindings, so both sides must name
    // the same method.
    MenuController::Instance()->PushBackButtonDelegate(Bind<&MenuMode_InGame::GoBack>(this));
    controls->Layout();
    doneBot1 = false;
    powerUps->Begin();
    buffs->Begin();
    arena->Begin(*mission);
    eventScore->Begin(*mission);
    // False skips the whole HUD for one mission only: the exchange sets the flag back to true for
    // the next one.
    if (std::exchange(initialHUDState, true))
        ShowWholeHUD();
    GameHUDManager::Instance()->ShowGlobalFader(0);
    ShowLocation(*mission);
    PlatformInputManager::Instance()->AddControlTipProvider(Bind<&MenuMode_InGame::GetControlTips>(this));
}

void MenuMode_InGame::PrepareRendering()
{
    constexpr float missionShadows = 80; // in metres
    constexpr int missionDetail = 200;
    MenuController::EnableUIReflectionProbe(false);
    shadowDistance = std::exchange(*RenderSettings::shadowDistance, missionShadows);
    shaderDetail = std::exchange(*Shader::maximumDetail, missionDetail);
}

void MenuMode_InGame::ShowLocation(const MissionInstance& mission)
{
    constexpr float duration = 5; // in seconds
    // Hashes of 12, 34 and 5 give TX_MISSION_12_34_5_Location. If there is no text under that key,
    // nothing shows.
    const std::string key = fmt::format("TX_MISSION_{}_{}_{}_Location", mission.regionHash, mission.missionHash, mission.stageHash);
    if (!mission.IsEvent() && !mission.IsArena() && !mission.IsPVP() && TextManager::GetHasMessage(key))
        film->ShowLocation(TextManager::Msg(key), duration);
}

void MenuMode_InGame::Update()
{
    if (!hasMission)
        return;
    GameHUDManager& hud = *GameHUDManager::Instance();
    hud.OnMenuModeUpdate();
    const bool hasPauseButton = GetPausableMission() && PlatformInputManager::Instance()->UsingTouchControls();
    elements.xuiButtonPause->SetVisibility(hasPauseButton ? Visible : Collapsed); // Otherwise there is a key for it.
    // Controls and power-ups are given what the elements show now; the film gets the wish,
    // hudVisible, instead.
    controls->Update(IsHUDVisible());
    powerUps->Update(IsHUDVisible());
    if (*PlayerController::finalKillShotActive && PauseManager::GamePaused())
        PauseManager::PauseGame(false, true);
    film->Update(hudVisible);
    messages->Update(hudVisible && !film->IsLetterboxVisible());
    buffs->Update();
    arena->Update(buffs->IsShowing());
    eventScore->Update();
    // Asked after the film's Update, so that a letterbox which begins or ends there counts in the
    // same frame. It's applied just on a difference, because ApplyHUDVisibility(true) starts the
    // fade from 0 each time.
    const bool isWanted = hudVisible && !film->IsLetterboxVisible();
    if (isWanted != IsHUDVisible())
        ApplyHUDVisibility(isWanted);
    // Tried again in each frame until ProcessEvent returns true, and then not again before the
    // next mission.
    if (!doneBot1 && hud.IsWaitingOnEvent("OnBot1") && LessonServices::lessonValue("pvpBot") == "1")
        doneBot1 = hud.ProcessEvent("OnBot1");
}

void MenuMode_InGame::End(int nextMode)
{
    if (std::exchange(hasMission, false)) {
        PlatformInputManager::Instance()->RemoveControlTipProvider(Bind<&MenuMode_InGame::GetControlTips>(this));
        MenuController::Instance()->PopBackButtonDelegate(Bind<&MenuMode_InGame::GoBack>(this));
    }
    // LeaveMission suspends the brains and relies on this to wake them.
    AIBrainManager::Instance()->globalBrainUpdateSuspended = false;
    ModalDialog_GenericConfirmation::ForceRemove();
    // A wait that ran on could end the next mission, because SnipedRoutine asks for the current
    // one only afterwards.
    snipedRoutine.Stop();
    controls->Reset();
    powerUps->End();
    buffs->End();
    arena->End();
    eventScore->End();
    ResetHUDState();
    // A late HideServerWaitDialog finds 0 and does nothing.
    serverWaits = 0;
    serverWait.reset();
    *RenderSettings::shadowDistance = shadowDistance;
    *Shader::maximumDetail = shaderDetail;
    MenuController::EnableUIReflectionProbe(true);
    MenuMode::End(nextMode);
}

/// The next visit to a level without a mission begins anew. That of a mission is loaded again at once.
Task<> MenuMode_InGame::ProcessExit_Async()
{
    const auto session = GameSessionController::ActiveSession();
    if (session && session->MissionInstance())
        co_return;
    // The local pointer keeps the session alive beyond its release, so that it can still be
    // awaited.
    GameSessionController::ReleaseSession(true);
    if (session)
        co_await session;
}

std::vector<XUIControlTip*> MenuMode_InGame::GetControlTips() const
{
    return controls->GetTips();
}

// ---- The HUD as a whole

void MenuMode_InGame::SetHUDVisibility(bool show)
{
    // The wish is kept even if it can't be met yet: hiding works at once, but showing during a
    // letterbox waits until Update sees that it's gone.
    hudVisible = show;
    if (hasMission && (!show || !film->IsLetterboxVisible()))
        ApplyHUDVisibility(show);
}

bool MenuMode_InGame::IsHUDVisible() const
{
    // What the elements show, not what was asked for: during a letterbox this is false while
    // hudVisible may stay true.
    return elements.uiElementHUD->GetVisibility() == Visible;
}

void MenuMode_InGame::ApplyHUDVisibility(bool show)
{
    constexpr float fadeTime = 1; // in seconds
    for (UIElement* element : {&*elements.uiElementHUD, &*elements.uiElementZoom, &*elements.uiButtonFireRegion,
                               &*elements.uiGrid_Objective, &*elements.uiButtonReloadRegion})
        element->SetVisibility(show ? Visible : Hidden);
    // In a lesson the other controls stay off even if the HUD comes back.
    controls->EnableInputs(show && !powerUps->IsInLesson());
    // Showing the HUD doesn't bring this button back; ShowControlOptions has to.
    if (!show)
        elements.buttonControlOptions->SetVisibility(Collapsed);
    powerUps->ApplyHUDVisibility(show);
    if (show)
        elements.uiElementHUD->GetSceneObject().RequireComponent<UIFader>().BeginFade(EasingFunctions::EaseType::Linear, 0, 1, fadeTime, 0);
}

void MenuMode_InGame::ShowWholeHUD()
{
    SetHUDVisibility(true);
    messages->ShowChatter(true);
    elements.pauseUI->Hide();
    HideSniped();
    arena->HideScorecard();
    elements.uiBlood->GetSceneObject().SetActive(false);
    SetTopStripEnabled(false);
}

// ---- Lessons

bool MenuMode_InGame::BeginPowerUpLesson(PowerUpType type)
{
    if (!hasMission || !powerUps->BeginLesson(type))
        return false;
    controls->EnableInputs(false);
    // Runs after BeginLesson, which sets the lesson by which the other buttons disappear. Passing
    // the present state keeps a hidden HUD hidden.
    powerUps->ApplyHUDVisibility(IsHUDVisible());
    return true;
}

void MenuMode_InGame::EndPowerUpLesson()
{
    if (!powerUps->IsInLesson())
        return;
    powerUps->EndLesson();
    controls->EnableInputs(IsHUDVisible());
    powerUps->ApplyHUDVisibility(IsHUDVisible());
}

void MenuMode_InGame::ShowControlOptions()
{
    const bool isOffered = MetaConstsManager::metaConsts->exp28Data.Value() == "swap" &&
                           PlatformInputManager::Instance()->UsingTouchControls() && !SettingsManager::GetIsFlipControlsDisabled();
    elements.buttonControlOptions->SetVisibility(isOffered ? Visible : Collapsed);
}

Task<> MenuMode_InGame::ChooseFiringHand()
{
    const bool wasPaused = PauseManager::GamePaused(); // By a lesson.
    PauseManager::PauseGame(true, false);
    co_await LessonServices::chooseFiringHand();
    controls->Layout();
    if (!wasPaused)
        PauseManager::PauseGame(false, false);
}

// ---- The pause

std::shared_ptr<MissionInstance> MenuMode_InGame::GetPausableMission()
{
    // The gate for pausing, selling and leaving: null once the mission is ending or if its type
    // can't be paused, as well as without a mission.
    const auto session = GameSessionController::ActiveSession();
    auto mission = session ? std::dynamic_pointer_cast<MissionInstance>(session->MissionInstance()) : nullptr;
    return mission && !mission->missionEnding && mission->CanPauseMissionType() ? mission : nullptr;
}

void MenuMode_InGame::ShowPause(bool show)
{
    if (!hasMission)
        return;
    MenuController::EnableUIReflectionProbe(show);
    if (!show) {
        controls->Layout();
        ShowWholeHUD();
        // ShowWholeHUD has just shown everything, so this must come after it.
        if (*PlayerController::finalKillShotActive) { // The pause came too late for its camera.
            SetHUDVisibility(false);
            messages->ShowChatter(false);
        }
        return;
    }
    SetHUDVisibility(false);
    messages->ShowChatter(false);
    HideSniped();
    arena->HideScorecard();
    elements.uiBlood->GetSceneObject().SetActive(false);
    SetTopStripEnabled(true);
    elements.pauseUI->Show();
}

void MenuMode_InGame::Pause()
{
    if (!GetPausableMission())
        return;
    if (PauseManager::GamePaused()) // A lesson has stopped it, which is over once he goes on from here.
        GameHUDManager::Instance()->ShowPauseHUD(true);
    PauseManager::PauseGame(true, true);
}

void MenuMode_InGame::GoBack()
{
    // The order decides: a film that can be skipped comes first, then nothing happens without a
    // pausable mission or during a restart. After that a HUD that is wanted means pause, a paused
    // game means resume, and the rest opens the exit dialog.
    if (film->IsSkipButtonVisible())
        HUDFilm::Skip();
    else if (!GetPausableMission() || isRestarting)
        return;
    else if (hudVisible)
        Pause();
    else if (PauseManager::GamePaused())
        Resume();
    else // A script hides the HUD, and may do so for long.
        MenuOverlay_TopStrip::ShowExitDialog();
}

void MenuMode_InGame::Resume()
{
    if (isRestarting)
        return;
    AIBrainManager::Instance()->globalBrainUpdateSuspended = false;
    PauseManager::PauseGame(false, true);
}

void MenuMode_InGame::Restart()
{
    if (const auto mission = GetPausableMission(); mission && !isRestarting)
        StartCoroutine(BuyRestart(mission));
}

Task<> MenuMode_InGame::BuyRestart(std::shared_ptr<MissionInstance> mission)
{
    // mission is taken by value, so that the coroutine itself keeps it alive through the wait.
    bool hasEnergy = false;
    {
        // Blocks Resume, Quit and a second Restart while the purchase waits. The inner scope
        // clears it before the checks below, also on an exception.
        const ScopedFlag restarts(isRestarting);
        hasEnergy = (co_await ShopServices::getEnergy(mission->MissionType(), mission->GetMissionData()->costsb)).has_value();
    }
    // Much can happen during the wait: the mission may have ended, another may run or another
    // screen may show. Then nothing restarts.
    if (!hasEnergy || GetPausableMission() != mission || MenuController::GetMode() != MenuModes::inGame)
        co_return;
    const auto session = std::make_shared<GameSession>(*mission);
    session->EnableFlowAnalytics();
    // Has to be set before LeaveMission, which reports the mission as complete and switches the
    // level's mode.
    GameSessionController::SetNextSession(session);
    LeaveMission(*mission, MenuModes::inGame, "restart");
}

void MenuMode_InGame::Quit()
{
    const auto mission = GetPausableMission();
    if (!mission || isRestarting)
        return;
    mission->showMissionComplete = false;
    GameSessionController::SetNextSession(MenuController::CreateUISession(mission->MissionLocation()));
    LeaveMission(*mission, MenuModes::armory, "quit",
                 ArmoryRequest{.missionType = mission->MissionType(), .mission = mission, .ending = ArmoryRequest::Ending::Lost});
}

void MenuMode_InGame::LeaveMission(MissionInstance& mission, MenuModes nextMode, const std::string& reason, std::any request)
{
    // Comes before the pause ends, so that the brains don't act again in the last moments. End or
    // Resume lifts it.
    AIBrainManager::Instance()->globalBrainUpdateSuspended = true;
    mission.quit = true;
    PauseManager::PauseGame(false, false);
    for (const char* preset : {"Mute_Music", "Mute_Sfx"})
        Sound::AddPreset(preset);
    Sound::Stop("Group/All");
    powerUps->StopAll();
    GameSessionController::OnMissionComplete(false, nextMode, reason, std::move(request));
    LevelController::SetMode(LevelController::Mode::ui);
}

// ---- Power-ups of which he has none

Task<> MenuMode_InGame::SellPowerUp(Ref<XUIInGamePowerUpButton> button)
{
    SetHUDVisibility(false);
    PauseManager::PauseGame(true, false);
    SetTopStripEnabled(true);
    // A standard exception from the shop or the dialog ends here, so the lines below still put
    // away the strip and end the pause.
    try {
        const std::string commodity(button->GetPowerup()->GetFacts().commodity);
        co_await ShopServices::openShop(StoreType::Consumables_All, commodity);
        powerUps->Refresh(true);
        // Counted anew after the shop, since the player may leave it without buying. The question
        // comes only if he now owns at least one, and a yes uses it at once.
        if (ProfileManager::Instance()->Commodity(commodity) > 0 &&
            co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_POWERUP_UseDialog_Title_" + commodity,
                                                           .prompts = {"TX_POWERUP_UseDialog_Message_" + commodity},
                                                           .positivePrompt = "TX_POWERUP_UseDialog_Apply",
                                                           .negativePrompt = "TX_POWERUP_UseDialog_Cancel",
                                                           .fader = DialogBasePayload::FaderType::Dark}))
            button->Use();
    } catch (const std::exception&) {
        Log::Exception("SellPowerUp"); // The game goes on all the same.
    }
    SetTopStripEnabled(false);
    // The mission may have ended while the shop was open.
    if (GetPausableMission())
        PauseManager::PauseGame(false, true);
}

// ---- The player has lost

void MenuMode_InGame::ShowSniped(const std::string& text, bool delay, bool canEndMission)
{
    // Both texts are set before the check, so a repeated call still changes the words but starts
    // neither sound nor routine anew.
    elements.uiElementSnipedText->SetText(text);
    SafeUI::SetText(elements.uiElementSnipedTextFXCopy, text);
    // The panel stays hidden during the first delay, so the running routine is asked for too.
    if (elements.uiElementSniped->GetVisibility() == Visible || snipedRoutine.IsRunning())
        return;
    powerUps->StopAll();
    Sound::Stop("Group/Music");
    Sound::AddPreset("MissionFail");
    Sound::Play("Hud/MissionFail");
    snipedRoutine = StartCoroutine(SnipedRoutine(delay, canEndMission));
}

void MenuMode_InGame::HideSniped()
{
    // Doesn't stop snipedRoutine: one that still waits shows the panel later.
    elements.uiElementSniped->SetVisibility(Hidden);
}

Task<> MenuMode_InGame::SnipedRoutine(bool delay, bool canEndMission)
{
    constexpr float firstDelay = 2, readingTime = 3; // in seconds
    // With the delay the mission ends 2 + 3 = 5 seconds after ShowSniped, without it after 3.
    if (delay)
        co_await Seconds{firstDelay};
    SetHUDVisibility(false);
    messages->ShowChatter(false);
    elements.pauseUI->Hide();
    arena->HideScorecard();
    elements.uiElementSniped->SetVisibility(Visible);
    const bool withBlood = SettingsManager::Instance()->GetShowBlood();
    elements.uiBorderSnipedBlood->SetVisibility(withBlood ? Visible : Hidden);
    elements.uiBorderSnipedNoBlood->SetVisibility(withBlood ? Hidden : Visible);
    elements.uiTimelineSnipedText->PlayRange("Play");
    SetTopStripEnabled(false);
    PauseManager::PauseGame(false, true); // Its panel has gone, by which the player would end it.
    // Then the panel stays until something else hides it.
    if (!canEndMission)
        co_return;
    co_await Seconds{readingTime};
    // Asked only after the wait: a mission that has gone or is already ending isn't reported
    // again.
    const MissionInstance* mission = MissionManager::Current();
    if (mission && !mission->missionEnding)
        GameSessionController::OnMissionComplete(false, MenuModes::noMode, "sniped:" + mission->killerEnemyID);
}

// ---- The scorecard

void MenuMode_InGame::ShowScorecard(bool finalScores)
{
    powerUps->StopAll();
    SetHUDVisibility(false);
    messages->ShowChatter(false);
    elements.pauseUI->Hide();
    arena->ShowScorecard(finalScores);
    SetTopStripEnabled(false);
    PauseManager::PauseGame(false, true); // Its panel has gone, by which the player would end it.
    // Interim scores keep the music and bring no sound of their own.
    if (!finalScores)
        return;
    Sound::Stop("Group/Music");
    Sound::AddPreset("ArenaComplete");
    Sound::Play("Hud/ArenaWin");
}

void MenuMode_InGame::HideScorecard()
{
    SetHUDVisibility(true);
    messages->ShowChatter(true);
    arena->HideScorecard();
}

// ---- Waiting for the server

void MenuMode_InGame::ShowServerWaitDialog(float visibilityDelaySecs)
{
    // Waits are counted, so they may overlap: two calls make one dialog with the delay of the
    // first, and it goes away at the second HideServerWaitDialog.
    if (serverWaits++ == 0)
        serverWait.emplace(visibilityDelaySecs);
}

void MenuMode_InGame::HideServerWaitDialog()
{
    // A surplus call at 0 is ignored, so the count never falls below 0.
    if (serverWaits > 0 && --serverWaits == 0)
        serverWait.reset();
}
